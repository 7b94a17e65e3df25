/*
 * Hands control of the player to scripted scenes on the prologue map and gives it back afterwards.
 * Records and a Lua call start them, and the current control of DataStreamControlManager tells
 * whether the player is free for one. Arrival leads back to the user's control, Victory leads on
 * to Journey, and Journey leads back to the user. Their veils share one Screen, so one scene can
 * lift the darkness that another has left.
 */
#include "logic/prologue/PrologueSceneManager.h"

#include "core/message/DataStreamControlManager.h"
#include "core/message/SendRecord.h"
#include "core/script/LuaSystem.h"
#include "logic/prologue/AutoScenes.h"
#include "logic/world/control/ObjectWalk.h"
#include "logic/world/map/MapManager.h"

namespace
{
// In milliseconds: after 15 seconds the waiting in Journey is over even if no MapDescribed has
// come.
constexpr uint64_t LongestJourney = 15'000;

template <typename... Each>
AutoControl::Scenes Make(std::unique_ptr<Each>... scenes)
{
    // An initializer list would have to copy its elements, which unique_ptr forbids, so they are
    // moved in one by one, in the order given.
    AutoControl::Scenes all;
    (all.push_back(std::move(scenes)), ...);
    return all;
}

DataStreamControlManager& GetControls()
{
    return DataStreamControlManager::Instance();
}
}

PrologueSceneManager::PrologueSceneManager()
    : Arrival("A", &Journey,
              Make(std::make_unique<AutoSceneDark>(Screen), std::make_unique<AutoSceneInformationA>(Screen),
                   std::make_unique<AutoSceneUndark>(Screen)),
              []() -> IDataStreamControl& { return GetControls().GetUserControl(); }),
      Victory("B", &Journey,
              Make(std::make_unique<AutoSceneDark>(Screen), std::make_unique<AutoSceneEffect>("t_pm_xuzhang_00.eff")),
              [this]() -> IDataStreamControl&
              {
                  // Goes out when this function is called, not while the manager is built, and
                  // before Journey waits for MapDescribed. Victory leaves the picture dark; the
                  // AutoSceneUndark of Journey lifts that.
                  SendRecord(PrologueEnded());
                  return Journey;
              }),
      Journey("C", nullptr,
              Make(std::make_unique<AutoSceneWaiting>(MapDescribed::Identifier, LongestJourney),
                   std::make_unique<AutoSceneUndark>(Screen)),
              []() -> IDataStreamControl& { return GetControls().GetUserControl(); })
{
}

void PrologueSceneManager::SetUp()
{
    Receive(&PrologueSceneManager::OnWorldEntry);
    Receive(&PrologueSceneManager::OnPrologueEnded);
    LuaSystem::Instance().Bind("PrologueAPI.prologue_startFly",
                               [] { return Instance().StartFlight() ? std::optional(1) : std::nullopt; });
}

void PrologueSceneManager::OnWorldEntry(const WorldEntry& entry)
{
    if (entry.Map == Map && entry.IsPrologue)
    {
        GetControls().SetControl(&Arrival);
    }
}

void PrologueSceneManager::OnPrologueEnded(const PrologueEnded&)
{
    DataStreamControlManager& controls = GetControls();
    const IDataStreamControl* current = controls.GetCurrentControl();
    // While Victory plays, another record is dropped: the scene neither starts again nor is
    // answered twice.
    if (MapManager::Instance().GetCurMapID() != Map || current == &Victory)
    {
        return;
    }
    if (current == &controls.GetUserControl())
    {
        controls.SetControl(&Victory);
    }
    else
    {
        SendRecord(PrologueEnded()); // there is no time for the scene, but the server waits
    }
}

bool PrologueSceneManager::StartFlight()
{
    DataStreamControlManager& controls = GetControls();
    // Worked out before SetControl, which replaces the very control that is compared here.
    const bool isFree = MapManager::Instance().GetCurMapID() == Map &&
                        controls.GetCurrentControl() == &controls.GetUserControl() && GetMainPlayer().CanAct();
    if (isFree)
    {
        controls.SetControl(&Flight);
    }
    return isFree;
}
