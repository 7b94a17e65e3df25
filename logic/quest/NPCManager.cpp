/*
 * Walks the player through an NPC's menu, one request and one answer at a time. A choice extends a
 * copy of Path, AskFor sends that copy and keeps it as AskedFor, and Path takes it over when
 * OnMenu gets the answer. Scripts draw each level and call back through the NPCFUN functions,
 * which may happen while a handler here is still running. Reset ends the visit and clears
 * everything that belongs to it.
 */
#include "logic/quest/NPCManager.h"

#include "core/message/SendRecord.h"
#include "core/script/LuaSystem.h"
#include "Lib_Base/Inc/Format.h"
#include "Lib_Base/Inc/MessageTextManager.h"
#include "logic/thing/ThingInfo.h"

#include <algorithm>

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
                     // Checked here because the numbers come from scripts; a wrong slot or an
                     // unknown thing changes nothing.
                     if (slot < SlotCount && ThingInfo::Instance().Find(thing))
                     {
                         Instance().Shown[slot] = thing;
                         Instance().Listeners.Notify([](INPCFunEvent& listener) { listener.OnFunSlotChanged(); });
                     }
                 });
    scripts.Bind("NPCFUN.SetFlowThing",
                 [](const std::optional<std::vector<uint32_t>>& values)
                 {
                     std::vector<uint32_t> things = values.value_or(std::vector<uint32_t>());
                     // Makes the list fit the array exactly: missing values become 0 and surplus
                     // ones are cut off, so the copy cannot run past the end. No list at all
                     // clears every slot.
                     things.resize(SlotCount);
                     std::ranges::copy(things, Instance().FlowThings.begin());
                 });
}

std::vector<NPCTalkEntry> NPCManager::GetTalkEntries(uint32_t, uint32_t services)
{
    const int32_t offered = NPCTalkManager::Instance().GetFunction();
    if (!(services & HasFunction) || offered < 1)
    {
        return {};
    }
    // Function 12 takes its label from SysNpc_ItemText_12. Its number is also the entry's id,
    // which OnTalkEntrySelected gets back as the function.
    return {{.Id = uint32_t(offered), .Label = GetMessageText(Format("SysNpc_ItemText_%d", offered)), .Front = true}};
}

void NPCManager::OnTalkEntrySelected(uint32_t npc, uint32_t entry)
{
    // Also stops the timer of an earlier request, which would otherwise make AskFor drop this one.
    Reset();
    if (Visit.Begin(npc))
    {
        Function = entry;
        AskFor({entry});
    }
}

void NPCManager::SendChoice()
{
    std::vector<uint32_t> path = Path;
    // The selection is an index into Options, not the value that is sent. With Path {7}, Options
    // {40, 50} and selection 1, the path becomes {7, 50}. Without a valid selection it stays {7},
    // and the same level is asked for again.
    if (Selection && *Selection < Options.size())
    {
        path.push_back(Options[*Selection]);
    }
    // The script gets the chosen value, or 0 if nothing was added to the path.
    const uint32_t option = path.size() > Path.size() ? path.back() : 0;
    // A question that could not be asked counts as refused.
    const bool isAsked =
        !NeedsMessage || LuaSystem::Instance().Call("Set_MessageBox", Function, uint32_t(Path.size()), option);
    // HasMessage is read after the call, since the script can set it through NPCFUN.HaveMessage
    // while it opens the question.
    if (isAsked && !HasMessage)
    {
        AskFor(std::move(path));
    }
}

void NPCManager::StepBack()
{
    // Path itself stays as it is until the server answers. From {7, 50} this asks for {7}, from
    // {7} for the empty path.
    std::vector<uint32_t> path = Path;
    if (!path.empty())
    {
        path.pop_back();
    }
    AskFor(std::move(path));
}

void NPCManager::AskFor(std::vector<uint32_t> path)
{
    // Requests made while an answer is awaited are dropped, not queued. OnMenu and Reset stop the
    // timer, and after 5 seconds it runs out by itself.
    if (!Visit || !Patience.IsTimeUp())
    {
        return;
    }
    constexpr int32_t milliseconds = 5000;
    Patience.Start(milliseconds);
    // The path is copied here because it is still needed for AskedFor below.
    MenuRequest request{.Npc = Visit.GetNpc(), .Function = Function, .Path = path, .Shown = FlowThings};
    for (size_t i = 0; i < SlotCount; ++i)
    {
        request.Slots[i] = Placed[i] ? uint32_t(Placed[i].GetPlace()->Slot) : MenuNumbers::None;
    }
    SendRecord(std::move(request));
    AskedFor = std::move(path);
}

void NPCManager::OnMenu(const NPCMenu& menu)
{
    if (menu.IsNew)
    {
        // The server can open a menu without being asked. AskedFor is set as if the function had
        // just been chosen, so the code below treats both cases alike.
        Reset();
        Visit.Begin(menu.Npc);
        Function = menu.Function;
        AskedFor = {Function};
    }
    if (!Visit || Visit.GetNpc() != menu.Npc)
    {
        return; // the player has left him meanwhile
    }
    // Comes before the scripts run: they may set a selection or flow things for the new level,
    // which would be lost if this came later.
    ResetSelection();
    Patience.Stop();
    // A refused choice leads back to the level it was made on: with Path {7} and AskedFor {7, 50},
    // the 50 is taken off again.
    if (menu.Result == NPCMenu::Refused && AskedFor != Path && !AskedFor.empty()) // else that is said again
    {
        AskedFor.pop_back();
    }
    // Path and Options are in place before the scripts are called, because these may send a choice
    // or step back at once.
    Path = AskedFor;
    Options = menu.Options;
    LuaSystem& scripts = LuaSystem::Instance();
    // Kept in a variable, since a script that ends the visit also empties Path.
    const auto depth = uint32_t(Path.size());
    scripts.Call("Set_NpcFun_UI", menu.Function, depth, menu.Options);
    if (Visit) // the script may have ended it
    {
        scripts.Call("Set_NpcFun_Text", menu.Function, depth, menu.Options, menu.Texts);
    }
}

void NPCManager::ResetSelection()
{
    Selection.reset();
    FlowThings = {};
    // Empty locks take the place of the old ones, which gives the things in the bag free again.
    // Shown is left alone and lasts until Reset.
    Placed = {};
    Listeners.Notify([](INPCFunEvent& listener) { listener.OnFunSlotChanged(); });
}

void NPCManager::Reset()
{
    Visit.Finish();
    Function = 0;
    NeedsMessage = HasMessage = false;
    Options.clear();
    Path.clear();
    AskedFor.clear();
    Patience.Stop();
    Shown = {};
    // Last of the clearing, because it notifies the listeners, and they should find everything
    // else empty already.
    ResetSelection();
    Listeners.Notify([](INPCFunEvent& listener) { listener.OnFunClose(); });
}

void NPCManager::PlaceThing(const ThingPlace& place, size_t slot)
{
    // Just the normal bag will do: the request carries a slot number without its container, so a
    // place elsewhere could not be told apart.
    if (slot >= SlotCount || !Visit || place.Container != ContainerType::NormalBag)
    {
        return;
    }
    // If the thing cannot be locked, what lay in the slot before stays there.
    if (ThingLock thing(place, ThingLockState::Villager); thing)
    {
        Placed[slot] = std::move(thing);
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
    // Looked up by its place each time, so no pointer to a thing is kept between calls.
    return slot < SlotCount && Placed[slot] ? FindThing(*Placed[slot].GetPlace()) : nullptr;
}

const Thing* NPCManager::GetShownItem(size_t slot) const
{
    return slot < SlotCount ? ThingInfo::Instance().Find(Shown[slot]) : nullptr;
}
