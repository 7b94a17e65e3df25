/*
 * Loads the guide chains from the XML table and runs those that the server lists. OnList only
 * notes in Due where chains have to begin; SlowTick creates them in Running, advances them and
 * lets them point, while frames and widget events are passed straight on. Running chains refer to
 * the records in Chains, so these must stay as they are after loading.
 */
#include "UILogic/guide/RookieGuideManager.h"

#include "core/config/ClientConfig.h"
#include "Lib_Base/Inc/FindMapValue.h"
#include "Lib_Base/Inc/XMLBase.h"
#include "UILogic/window/LayoutWindow.h"

#include <algorithm>

void RookieGuideManager::SetUp()
{
    Receive(&RookieGuideManager::OnList);
    LayoutWindow::GetCommonListeners().Add(this);
    XMLBase table;
    table.Load(ClientConfig::Instance().GetLocalizationPath() + "Text/RookieGuide.xml");
    for (const XMLRow& row : table.GetRows("Chain"))
    {
        uint32_t id = 0;
        row.Read("ID", id);
        // Rows with the same ID add their steps to one chain.
        GuideChainRecord& chain = Chains[id];
        row.Read("Module", chain.Module);
        row.Read("BindID", chain.BindID);
        for (const XMLRow& each : row.GetRows("Step"))
        {
            // A step that names no thing is about that of the step before.
            const uint32_t before = chain.Module == "Quest" || chain.Steps.empty() ? 0 : chain.Steps.back().BindID;
            GuideStepRecord& step = chain.Steps.emplace_back();
            step.BindID = before;
            each.Read("Type", step.Type);
            each.Read("BindID", step.BindID);
            each.Read("Tips", step.Tips);
            each.Read("StringParam", step.StringParam);
            std::array<float, 2> place{};
            // The same field is read as text and as two numbers, since its meaning depends on the
            // kind of step.
            each.Read("StringParam", place);
            step.Place = {place[0], place[1]};
        }
    }
}

void RookieGuideManager::OnList(const GuideList& list)
{
    for (const auto& [id, step] : list.Chains)
    {
        // Unknown chains are dropped here, so that Chains.at cannot throw in SlowTick.
        if (Chains.contains(id))
        {
            Due[id] = step;
        }
    }
}

void RookieGuideManager::SlowTick()
{
    for (const auto& [id, step] : std::exchange(Due, {}))
    {
        if (const GuideChain* before = FindMapValue(Running, id))
        {
            before->ClosePopUp();
            // try_emplace would keep the old chain and ignore the new step.
            Running.erase(id);
        }
        Running.try_emplace(id, id, Chains.at(id), step);
    }
    // All chains advance before one points: a chain must notice that its pop-up has closed before
    // another opens the shared window. Finished ones go in between, because Point needs a current
    // step.
    for (auto& [id, chain] : Running)
    {
        chain.Advance();
    }
    std::erase_if(Running, [](const auto& entry) { return entry.second.IsOver(); });
    for (auto& [id, chain] : Running)
    {
        chain.Point();
    }
}

void RookieGuideManager::Update()
{
    for (auto& [id, chain] : Running)
    {
        chain.Follow();
    }
}

void RookieGuideManager::OnUIEvent(LayoutWindow&, const UI::GUIEvent& event)
{
    for (auto& [id, chain] : Running)
    {
        chain.OnUIEvent(event);
    }
}
