#include "UILogic/quest/QuestPage.h"

#include "Lib_Base/Inc/Format.h"
#include "Lib_Base/Inc/MessageTextManager.h"
#include "logic/object/GameObjectManager.h"
#include "logic/thing/ThingInfo.h"
#include "UILogic/cell/ThingCell.h"
#include "UILogic/CoinText.h"
#include "UILogic/quest/QuestLink.h"

#include <algorithm>

namespace
{
constexpr float SectionGap = 10, Indent = 8;

bool IsForPlayer(const QuestRewardRecord& reward, size_t thing)
{
    const uint8_t job = GameObjectManager::Instance().GetMainPlayer().GetLook().Job;
    return reward.VariableThing[thing] != 0 && (!reward.ClassCompatible || job == 1 << thing);
}
}

void QuestPage::Open(UI::ElementRef<UI::GUIContainer> area, Links links)
{
    Column = TextColumn(area);
    LinkUse = links;
}

void QuestPage::Clear()
{
    Column.Clear();
    Things.clear();
    Choices.clear();
    Chosen.reset();
    Quest = 0;
}

void QuestPage::Begin(uint32_t quest)
{
    Clear();
    Quest = quest;
}

void QuestPage::AddHeading(const char* key)
{
    Column.Skip(SectionGap);
    Column.AddText(GetMessageText(key), "T_Column");
}

void QuestPage::AddText(const std::u16string& text)
{
    Column.AddText(LinkUse == Links::Lead ? text : UI::GetPlainText(text, {.Links = true}), "T_Text", Indent);
}

void QuestPage::AddTalk(const std::u16string& text)
{
    Column.AddText(UI::GetPlainText(text, {.Links = true}), "T_NPC_QUEST");
}

void QuestPage::AddDescription()
{
    if (const QuestLocaleRecord* locale = CQuestConifg::Instance().GetLocale(Quest))
    {
        AddHeading("QuestDescription");
        AddText(locale->QuestDescription);
    }
}

void QuestPage::AddTargets()
{
    const QuestEntry* entry = QstManager::Instance().FindQuest(Quest);
    const QuestLocaleRecord* locale = CQuestConifg::Instance().GetLocale(Quest);
    if (!entry || !locale)
    {
        return;
    }
    AddHeading("QuestTarget");
    AddText(entry->IsAccepted() ? locale->QuestTargetDescription2 : locale->QuestTargetDescription1);
    for (size_t i = 0; entry->IsAccepted() && i < MostQuestTargets && entry->Targets[i].Config; ++i)
    {
        AddText(GetTargetLine(entry->Targets[i], i));
    }
}

void QuestPage::AddRewards()
{
    const QuestRecord* config = CQuestConifg::Instance().GetQuest(Quest);
    const QuestRewardRecord* reward = config ? CQuestConifg::Instance().GetReward(config->RewardID) : nullptr;
    AddHeading("QuestReward");
    if (!reward)
    {
        AddText(u"? ? ? ?");
        return;
    }
    const auto addNumber = [&](const char* key, uint32_t number)
    {
        if (number > 0)
        {
            AddText(GetMessageText(key) + Format(u"%u", number));
        }
    };
    addNumber("RewardExp", reward->Exp);
    addNumber("RewardSuperPower", reward->SuperPower);
    addNumber("RewardEquipmentEnergy", reward->EquipEnergy);
    if (reward->Money > 0)
    {
        AddText(GetMessageText("RewardMoney") + GetMoneyText(reward->Money));
    }
    if (reward->BindMoney > 0)
    {
        AddText(GetMessageText("RewardBindMoney") + GetMoneyText(reward->BindMoney, true));
    }
    if (reward->ConstantThing[0] != 0)
    {
        AddText(GetMessageText("RewardThings"));
        std::ranges::for_each(reward->ConstantThing, [this](uint32_t thing) { AddThing(thing); });
    }
    AddChoice(*reward);
}

void QuestPage::AddThing(uint32_t number)
{
    if (number != 0)
    {
        UI::IGUIElement& cell = Column.AddWidget("T_CheckCell");
        cell.SetID(int32_t(Things.size()));
        Things.push_back(number);
        Cells.Add(cell);
    }
}

void QuestPage::AddChoice(const QuestRewardRecord& reward)
{
    for (uint32_t i = 0; i < reward.VariableThing.size(); ++i)
    {
        if (IsForPlayer(reward, i))
        {
            if (Choices.empty())
            {
                AddText(GetMessageText("VariableReward"));
            }
            Choices.emplace_back(int32_t(Things.size()), i);
            AddThing(reward.VariableThing[i]);
        }
    }
    if (Choices.size() == 1)
    {
        Chosen = Choices[0].first;
        Cells.RefreshAll();
    }
}

std::optional<uint32_t> QuestPage::GetChoice() const
{
    const auto choice = std::ranges::find_if(Choices, [this](const auto& each) { return each.first == Chosen; });
    return choice != Choices.end() ? std::optional(choice->second) : Choices.empty() ? std::optional(0u) : std::nullopt;
}

CellView QuestPage::GetCell(int32_t id) const
{
    CellView view = ShowThing(size_t(id) < Things.size() ? ThingInfo::Instance().Find(Things[size_t(id)]) : nullptr);
    view.IsChosen = Chosen == id;
    return view;
}

void QuestPage::OnCellClick(int32_t id, bool)
{
    if (std::ranges::any_of(Choices, [=](const auto& each) { return each.first == id; }))
    {
        Chosen = id;
        Cells.RefreshAll();
    }
}

bool QuestPage::OnEvent(const UI::GUIEvent& event)
{
    const std::optional<QuestSpot> spot =
        event.Is(UI::GUINotice::TextClicked) ? FindQuestSpot(event.Element->GetName()) : std::nullopt;
    if (spot)
    {
        QstManager::Instance().GoToQuestPlace(Quest, *spot);
        return true;
    }
    return Cells.OnEvent(event);
}
