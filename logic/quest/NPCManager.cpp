#include "logic/quest/NPCManager.h"

#include "core/message/MessageRecord.h"
#include "core/message/NetClient.h"
#include "core/script/LuaSystem.h"
#include "Lib_Base/Inc/Format.h"
#include "Lib_Base/Inc/MessageTextManager.h"
#include "logic/thing/ThingInfo.h"

#include <algorithm>

namespace
{
constexpr uint32_t None = UINT32_MAX; // in records

std::vector<uint32_t> ReadNumbers(ByteReader& reader, size_t most)
{
    std::vector<uint32_t> numbers(most);
    reader.ReadInto(std::span(numbers));
    numbers.erase(std::ranges::find(numbers, None), numbers.end());
    return numbers;
}
}

NPCMenu::NPCMenu(ByteReader& reader)
{
    constexpr uint8_t refused = 255;
    reader.Skip(4);
    Npc = reader.Read<uint32_t>();
    Function = reader.Read<uint32_t>();
    IsRefused = reader.Read<uint8_t>() == refused;
    IsNew = reader.Read<bool>();
    reader.Skip(2);
    Options = ReadNumbers(reader, 10);
    Texts = ReadNumbers(reader, 20);
}

void NPCManager::SetUp()
{
    Receive(&NPCManager::OnMenu);
    NPCTalkManager::Instance().AddInjector(this);
    NPCTalkManager::Instance().AddListener(this);
    BindScripts();
}

void NPCManager::BindScripts()
{
    LuaSystem& scripts = LuaSystem::Instance();
    scripts.Bind("NPCFUN.NpcFun_SendMsg", [] { Instance().SendChoice(); });
    scripts.Bind("NPCFUN.StepBack", [] { Instance().StepBack(); });
    scripts.Bind("NPCFUN.HaveMessage", [](bool has) { Instance().HasMessage = has; });
    scripts.Bind("NPCFUN.NeedMessage", [](bool needs) { Instance().NeedsMessage = needs; });
    scripts.Bind("NPCFUN.SetUIValue", [](uint32_t option) { Instance().SetSelection(option); });
    scripts.Bind("NPCFUN.GetNpcId", [] { return Instance().Visit.GetNpc(); });
    scripts.Bind("NPCFUN.ShowItem",
                 [](uint32_t thing, uint32_t slot)
                 {
                     if (slot < SlotCount)
                     {
                         Instance().Shown[slot] = thing;
                         Instance().Listeners.Notify([](INPCFunEvent& listener) { listener.OnFunSlotChanged(); });
                     }
                 });
    scripts.Bind("NPCFUN.SetFlowThing",
                 [](const std::vector<uint32_t>& things)
                 {
                     Instance().FlowThings = {};
                     std::copy_n(things.begin(), std::min(things.size(), SlotCount), Instance().FlowThings.begin());
                 });
}

std::vector<NPCTalkEntry> NPCManager::GetTalkEntries(uint32_t, uint32_t services)
{
    if (!(services & HasFunction) || Offered == 0)
    {
        return {};
    }
    return {{.Id = Offered, .Label = GetMessageText(Format("SysNpc_ItemText_%u", Offered)), .Front = true}};
}

void NPCManager::OnTalkEntrySelected(uint32_t npc, uint32_t entry)
{
    Reset();
    if (Visit.Begin(npc))
    {
        Function = entry;
        Path = {entry};
        SendChoice();
    }
}

void NPCManager::SendChoice()
{
    const uint32_t* option = Selection && *Selection < Options.size() ? &Options[*Selection] : nullptr;
    if (NeedsMessage && !Path.empty())
    {
        LuaSystem::Instance().Call("Set_MessageBox", Function, Path.size(), option ? *option : 0u);
    }
    if (HasMessage || !Visit)
    {
        return;
    }
    if (option)
    {
        Path.push_back(*option);
    }
    MessageRecord record(23202);
    record.Write(Visit.GetNpc());
    record.Write(Function);
    constexpr size_t depth = 8;
    for (size_t i = 0; i < depth; ++i)
    {
        record.Write(i < Path.size() ? Path[i] : None);
    }
    for (const ThingLock& thing : Placed)
    {
        record.Write(thing ? thing.GetPlace()->Slot : -1);
    }
    record.WriteZeros(16);
    std::ranges::for_each(FlowThings, [&](uint32_t thing) { record.Write(thing); });
    NetClient::Instance().Send(record.Finish());
}

void NPCManager::StepBack()
{
    if (!Path.empty())
    {
        Path.pop_back();
    }
    Selection.reset();
    SendChoice();
}

void NPCManager::OnMenu(const NPCMenu& menu)
{
    ResetSelection();
    if (menu.IsNew)
    {
        Reset();
        if (!Visit.Begin(menu.Npc))
        {
            return;
        }
        Function = menu.Function;
        Path = {Function};
    }
    if (!Visit)
    {
        return; // he has left meanwhile
    }
    if (menu.IsRefused && !Path.empty())
    {
        Path.pop_back();
    }
    Options = menu.Options;
    Texts = menu.Texts;
    TellScripts();
}

void NPCManager::TellScripts() const
{
    LuaSystem& scripts = LuaSystem::Instance();
    const std::vector<uint32_t> options = Options, texts = Texts; // a script may end the menu
    const auto depth = uint32_t(Path.size());
    const uint32_t function = Function;
    scripts.Call("Set_NpcFun_UI", function, depth, options);
    scripts.Call("Set_NpcFun_Text", function, depth, options, texts);
}

void NPCManager::ResetSelection()
{
    Selection.reset();
    FlowThings = {};
    Placed = {};
    Listeners.Notify([](INPCFunEvent& listener) { listener.OnFunSlotChanged(); });
}

void NPCManager::Reset()
{
    Visit.Finish();
    Function = 0;
    NeedsMessage = HasMessage = false;
    Options.clear();
    Texts.clear();
    Path.clear();
    Shown = {};
    ResetSelection();
    Listeners.Notify([](INPCFunEvent& listener) { listener.OnFunClose(); });
}

void NPCManager::PlaceThing(const ThingPlace& place, size_t slot)
{
    if (slot < SlotCount && place.Container == ContainerType::NormalBag)
    {
        Placed[slot] = {}; // it may be the same thing
        Placed[slot] = ThingLock(place, ThingLockState::Villager);
        Listeners.Notify([](INPCFunEvent& listener) { listener.OnFunSlotChanged(); });
    }
}

void NPCManager::RemovePlacedThing(size_t slot)
{
    if (slot < SlotCount)
    {
        Placed[slot] = {};
        Listeners.Notify([](INPCFunEvent& listener) { listener.OnFunSlotChanged(); });
    }
}

const Thing* NPCManager::GetPlacedThing(size_t slot) const
{
    return slot < SlotCount && Placed[slot] ? FindThing(*Placed[slot].GetPlace()) : nullptr;
}

const Thing* NPCManager::GetShownItem(size_t slot) const
{
    return slot < SlotCount ? ThingInfo::Instance().Find(Shown[slot]) : nullptr;
}
