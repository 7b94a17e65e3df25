/*
 * Follows what the player's pets are at, and asks the server to begin or end it. Requests change
 * nothing here: Activities and the pets are updated when OnBegun() and OnEnded() hear from the
 * server, and PetEventHub then tells the listeners. The manager listens there, too, and drops
 * activities whose pet is gone or at nothing. PetActivity works out the time left and the award
 * from start and length.
 */
#include "logic/pet/PetActivityManager.h"

#include "core/message/AskPlayer.h"
#include "core/message/SendRecord.h"
#include "core/message/TellPlayer.h"
#include "Lib_Base/Inc/FindMapValue.h"
#include "Lib_Base/Inc/Format.h"
#include "Lib_Base/Inc/MessageTextManager.h"
#include "Lib_Base/Inc/TimeTools.h"
#include "logic/activity/AddictionSystem.h"
#include "logic/pet/PetSysManager.h"

#include <algorithm>

using enum PetActivityKind;

namespace
{
// The texts for work, and those for training.
struct ActivityTexts
{
    const char *Locked, *Dead, *Works, *Trains, *OnQuest, *Tired, *Stop, *Done, *Cancelled, *Award;
};
// The texts go by position, so they must follow the order of the members.
constexpr ActivityTexts WorkTexts = {
    "PetSys_WorkLock",        "PetSys_WorkDead",    "PetSys_DrillWork", "PetSys_WorkDrill",  "PetSys_WorkQuest",
    "PetSys_WorkEnergyUnder", "Pet_SysWorkStopMsg", "PetSys_WorkEnd",   "PetSys_WorkCancel", "PetSys_WorkAward"};
constexpr ActivityTexts TrainingTexts = {
    "PetSys_DrillLock",        "PetSys_DrillDead",    "PetSys_DrillWork", "PetSys_WorkDrill",   "PetSys_DrillQuest",
    "PetSys_DrillEnergyUnder", "Pet_SysDrillStopMsg", "PetSys_DrillEnd",  "PetSys_DrillCancel", "PetSys_DrillAward"};

const ActivityTexts& GetTexts(PetActivityKind kind)
{
    // Quest gets the texts for work here, so AskStop() and OnEnded() rule it out first.
    return kind == Training ? TrainingTexts : WorkTexts;
}
}

uint32_t PetActivity::GetSecondsLeft() const
{
    // Held between 0 and Seconds, so a time before Start or past the end can't make the
    // subtraction wrap. Of 3600 seconds, 1800 are left after 1800, and 0 after 4000.
    const int64_t passed = std::clamp<int64_t>(TimeTools::GetServerTime() - Start, 0, Seconds);
    return Seconds - uint32_t(passed);
}

uint32_t PetActivity::GetAward(uint32_t seconds) const
{
    constexpr uint32_t period = 600;
    const PetConfig& rules = PetConfig::Instance();
    const uint32_t gain = Kind == Work       ? rules.GetWorkEnergyPerPeriod(Item)
                          : Kind == Training ? rules.GetTrainingExpPerPeriod(Item)
                                             : 0;
    // The division comes first and drops a period that is not over: 1500 seconds are 2 periods, so
    // a reduced gain of 30 brings 60.
    return seconds / period * AddictionSystem::Instance().Reduce(gain);
}

void PetActivityManager::SetUp()
{
    Receive(&PetActivityManager::OnBegun);
    Receive(&PetActivityManager::OnEnded);
    PetEventHub::Instance().Add(this);
}

// It may have gone, or come back, without a word about its activity.
void PetActivityManager::OnPetsChanged()
{
    std::erase_if(Activities,
                  [](const auto& each)
                  {
                      const PetData* pet = PetSysManager::Instance().FindPet(each.first);
                      return !pet || pet->Activity == None;
                  });
}

const PetActivity* PetActivityManager::FindActivity(uint32_t pet) const
{
    return FindMapValue(Activities, pet);
}

bool PetActivityManager::CanStart(PetActivityKind kind, uint32_t id) const
{
    constexpr uint8_t leastEnergy = 10;
    constexpr size_t most = 20;
    const PetData* pet = PetSysManager::Instance().FindPet(id);
    if (!pet)
    {
        return false;
    }
    const ActivityTexts& texts = GetTexts(kind);
    // The first reason that fits is the one told, so a locked pet that is also dead reads as
    // locked. Energy of 10 is enough, 9 is not.
    const char* why = Activities.size() >= most        ? "PetSys_ActivityOverNum"
                      : pet->State == PetState::Locked ? texts.Locked
                      : pet->HP == 0                   ? texts.Dead
                      : pet->Activity == Work          ? texts.Works
                      : pet->Activity == Training      ? texts.Trains
                      : pet->Activity == Quest         ? texts.OnQuest
                      : pet->Energy < leastEnergy      ? texts.Tired
                                                       : nullptr;
    if (why)
    {
        TellPlayer(why);
    }
    return !why;
}

void PetActivityManager::RequestStart(PetActivityKind kind, uint32_t pet, uint32_t item)
{
    if (CanStart(kind, pet))
    {
        SendRecord(BeginPetActivityRequest{.Pet = pet, .Kind = kind, .Item = item});
    }
}

void PetActivityManager::AskStop(uint32_t pet)
{
    if (const PetActivity* activity = FindActivity(pet); activity && activity->Kind != Quest)
    {
        // The answer may come late, when the entry is gone or replaced. So the question keeps the
        // id and the start, not the pointer, and looks again.
        AskPlayer(GetMessageText(GetTexts(activity->Kind).Stop),
                  [this, pet, start = activity->Start]
                  {
                      const PetActivity* now = FindActivity(pet);
                      if (now && now->Start == start) // else it is at something new
                      {
                          SendRecord(EndPetActivityRequest{pet});
                      }
                  });
    }
}

void PetActivityManager::OnBegun(const PetActivityBegun& begun)
{
    const Ref pet(PetSysManager::Instance().FindPet(begun.Pet)); // whoever hears that it goes may change the list
    const bool isKnown = begun.Kind == Work || begun.Kind == Training || begun.Kind == Quest;
    if (!pet || !isKnown)
    {
        return;
    }
    // Comes before State and Activity are set, so that changes made during the recall do not
    // overwrite them.
    PetSysManager::Instance().Recall(begun.Pet);
    pet->State = PetState::Busy;
    pet->Activity = begun.Kind;
    Activities[begun.Pet] = {begun.Kind, begun.Item, TimeTools::GetServerTime(), begun.Seconds};
    // Comes last: OnPetsChanged() of this manager hears it, too, and would drop the entry if the
    // pet still stood at None.
    PetEventHub::Instance().NotifyChanged();
}

void PetActivityManager::OnEnded(const PetActivityEnded& ended)
{
    // Out of the map before listeners hear of it, yet the node still tells the kind. It is empty
    // when no beginning was known; the player then reads nothing.
    const auto activity = Activities.extract(ended.Pet);
    if (PetData* pet = PetSysManager::Instance().FindPet(ended.Pet))
    {
        pet->State = pet->State == PetState::Busy ? PetState::Idle : pet->State;
        pet->Activity = None;
        if (!activity.empty() && activity.mapped().Kind != Quest)
        {
            const ActivityTexts& texts = GetTexts(activity.mapped().Kind);
            TellPlayer(ended.IsComplete ? texts.Done : texts.Cancelled, {{u"{%name}", pet->Name}});
            // Told after a cancel as well, with the server's number and not that of GetAward().
            TellPlayer(texts.Award, {{u"{%name}", pet->Name}, {u"{%value}", Format(u"%u", ended.Award)}});
        }
    }
    PetEventHub::Instance().NotifyChanged();
}
