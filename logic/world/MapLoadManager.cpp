/*
 * Takes over the net messages while the map changes, holds back those that belong to the new
 * place, loads the scene and then hands them on. Begin puts this control in force and tells the
 * server, SlowTick loads, and Finish enters the map and either starts the change that waits or
 * gives control back. When a map cannot be loaded and nothing else leads on, the player reads so
 * while loading is tried again, and his answer closes the game.
 */
#include "logic/world/MapLoadManager.h"

#include "core/message/DataStreamControlManager.h"
#include "core/message/MessageRecord.h"
#include "core/message/MessageSubject.h"
#include "core/message/NetClient.h"
#include "core/message/WorldRecords.h"
#include "Lib_Base/Inc/Format.h"
#include "Lib_Base/Inc/Log.h"
#include "Lib_Base/Inc/MessageTextManager.h"
#include "Lib_Base/Inc/Output.h"
#include "Lib_Base/Inc/Strings.h"
#include "logic/route/CRouteCalc.h"
#include "logic/world/MapManager.h"
#include "platform/Clock.h"
#include "platform/Window.h"
#include "platform/WindowMessages.h"
#include "Show/GraphicsManager.h"

namespace
{
constexpr uint16_t ChangeBegins = 10050, ChangeEnds = 10051;

// Its bytes alone, without all that came with it.
NetMessage Keep(const NetMessage& message)
{
    return NetMessage(message.GetData());
}

void Replay(std::optional<NetMessage>& message)
{
    // The slot is empty before the message goes out, so it is replayed once, even if a receiver
    // leads back here.
    if (auto held = std::exchange(message, std::nullopt))
    {
        MessageSubject::Instance().SetMessage(*held);
    }
}

void Send(uint16_t notice)
{
    NetClient::Instance().Send(MessageRecord(notice).Finish());
}
}

void MapLoadManager::Enter()
{
    PrintLine("Enter Map Load Manager Control...");
}

void MapLoadManager::Leave()
{
    GetMessageBox().Forget(this);
    PrintLine("Exit Map Load Manager Control...");
}

bool MapLoadManager::OnWindowMessage(uint32_t message, uintptr_t wParam, intptr_t lParam)
{
    MessageSubject::Instance().PostWindowMessage(message, wParam, lParam);
    return false;
}

void MapLoadManager::OnNetMessage(const NetMessage& message)
{
    if (const auto* entry = message.As<WorldEntry>())
    {
        Entry = Keep(message);
        // Without this, Begin would only queue the map of a new entry behind the change under way.
        Now.reset();
        Begin({entry->Map, entry->Place});
    }
    else if (message.As<LineEntry>())
    {
        Line = Keep(message);
    }
    else if (message.As<MapPlacement>() || message.As<MapTransfer>())
    {
        Placements.push_back(Keep(message));
    }
    else
    {
        MessageSubject::Instance().SetMessage(message);
    }
}

void MapLoadManager::Begin(const Change& change)
{
    if (Now)
    {
        // There is one place to wait in, so a later change replaces an earlier one.
        Next = change;
        return;
    }
    Now = change;
    IsSeen = false;
    NextTry = 0;
    DataStreamControlManager& controls = DataStreamControlManager::Instance();
    // When one change follows another, this control is still in force; storing it in Before would
    // make it return to itself.
    if (controls.GetCurrentControl() != this)
    {
        Before = controls.GetCurrentControl();
        controls.SetControl(this);
    }
    Send(ChangeBegins);
    MapManager::Instance().LeaveMap(change.Map);
}

void MapLoadManager::SlowTick()
{
    if (!Now || !IsSeen || Clock::Milliseconds() < NextTry)
    {
        return;
    }
    // A waiting change or placement may still lead the player away, so then even a failed load is
    // finished.
    const bool isOnlyWay = !Next && Placements.empty();
    if (LoadMap() || !isOnlyWay)
    {
        Finish();
    }
    else
    {
        TellMissing();
    }
}

bool MapLoadManager::LoadMap() const
{
    const MapConfig* map = MapManager::Instance().FindMapConfig(Now->Map);
    if (!map)
    {
        LogSys("There is no map %u", Now->Map);
        return false;
    }
    LogSys("Loading Map %s ...", map->Name.c_str());
    if (!GraphicsManager::Instance().LoadSceneMap(map->Name))
    {
        return false;
    }
    // Read only after the scene has loaded, so a failure leaves the former block map in use.
    CRouteCalc::Instance().LoadBlockMap("./Mod/Scene/" + map->Name + "/" + map->Name + ".aq");
    LogSys("Loading Map OK.");
    return true;
}

// Whoever hears of all this may ask for the next change, or for another control.
void MapLoadManager::Finish()
{
    const glm::vec3 place = Now->Place;
    // The entry goes out before the map is entered, the line only afterwards.
    Replay(Entry);
    MapManager::Instance().EnterMap(place);
    Replay(Line);
    Send(ChangeEnds);
    // Now stays set up to here, so that a change asked for by a receiver above lands in Next and
    // does not start in the middle of this one.
    Now.reset();
    if (const std::optional<Change> next = std::exchange(Next, std::nullopt))
    {
        Begin(*next);
    }
    else
    {
        GoOn();
    }
}

void MapLoadManager::GoOn()
{
    DataStreamControlManager& controls = DataStreamControlManager::Instance();
    // A receiver may have put another control in force meanwhile, which then stays.
    if (controls.GetCurrentControl() == this)
    {
        controls.SetControl(Before ? Before : &controls.GetUserControl());
    }
    // The first one may begin another change, which the others wait for again.
    for (const NetMessage& placement : std::exchange(Placements, {}))
    {
        // The member was emptied before the loop, so a placement that comes back here joins a new
        // list and not the one being walked through.
        controls.OnNetMessage(placement);
    }
}

void MapLoadManager::TellMissing()
{
    constexpr uint64_t timeBetweenTries = 10'000;
    NextTry = Clock::Milliseconds() + timeBetweenTries;
    // Loading is tried again every ten seconds, but a box that is already up is not shown anew.
    if (GetMessageBox().GetSink() != this)
    {
        // A map without a config has no caption, so its number stands in the text.
        const MapConfig* map = MapManager::Instance().FindMapConfig(Now->Map);
        GetMessageBox().Show(0, IMessageBox::First,
                             ReplaceAll(GetMessageText("Map_Missing"), u"{%Map}",
                                        map ? map->Caption : Format(u"%u", Now->Map)),
                             this);
    }
}

// There is no way on but to come back with the map.
void MapLoadManager::OnMessageBoxResult(const MessageBoxResult&)
{
    GetMessageBox().Close();
    if (Window* window = GameWindow::Get())
    {
        // Posted whatever he answers; the window gets it through its message queue.
        window->Post(WM_CLOSE, 0, 0);
    }
}
