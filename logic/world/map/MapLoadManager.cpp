#include "logic/world/map/MapLoadManager.h"

#include "core/message/DataStreamControlManager.h"
#include "core/message/MessageSubject.h"
#include "core/message/SendRecord.h"
#include "core/message/TellPlayer.h"
#include "Lib_Base/Inc/Format.h"
#include "Lib_Base/Inc/Log.h"
#include "Lib_Base/Inc/MessageTextManager.h"
#include "Lib_Base/Inc/Strings.h"
#include "logic/route/CRouteCalc.h"
#include "logic/world/map/MapManager.h"
#include "platform/Clock.h"
#include "platform/Window.h"
#include "platform/WindowMessages.h"
#include "records/WorldRecords.h"
#include "Show/GraphicsManager.h"

using namespace std::chrono_literals;

namespace
{
constexpr uint64_t SilentTime = 500, TimeBetweenTries = 10'000;

// The player is asked first, if there is one.
void LeaveGame()
{
    if (Window* window = GameWindow::Get())
    {
        window->Post(WM_CLOSE, 0, 0);
    }
}

// The player's new id holds at once: records that name him do not wait for the map. Whatever else had it has left.
void SetPlayerId(uint32_t id)
{
    GameObjectManager::Instance().RemoveObject(id);
    GetMainPlayer().SetId(id);
}

// Its bytes alone, without all that came with it.
NetMessage Keep(const NetMessage& message)
{
    return NetMessage(message.GetData());
}

void Replay(std::optional<NetMessage>& message)
{
    if (const auto held = std::exchange(message, std::nullopt))
    {
        MessageSubject::Instance().SetMessage(*held);
    }
}

// One that the table lacks is missing like one without its files.
MapConfig GetConfig(uint32_t map)
{
    const MapConfig* known = MapManager::Instance().FindMapConfig(map);
    return known ? *known : MapConfig{.Name = Format("%u", map), .Caption = Format(u"%u", map)};
}

// He may go there next.
void PrefetchNeighbours(uint32_t map)
{
    std::vector<std::string> scenes;
    for (const RouteLink& link : CRouteCalc::Instance().GetMapLinks(map))
    {
        scenes.push_back(GetConfig(link.Map).Name);
    }
    ResourceDownloadManager::Instance().PrefetchMaps(scenes);
}
}

void MapLoadManager::OnNetMessage(const NetMessage& message)
{
    if (const auto* entry = message.As<WorldEntry>())
    {
        Entry = Keep(message);
        SetPlayerId(entry->PlayerId);
        GetMainPlayer().SetRoleId(entry->RoleId);
        Placements.clear(); // he is no more where they would lead him from
        Start({entry->Map, entry->Place});
    }
    else if (message.As<LineEntry>())
    {
        Line = Keep(message);
    }
    else if (message.As<MapPlacement>() || message.As<MapTransfer>())
    {
        if (const auto* transfer = message.As<MapTransfer>())
        {
            SetPlayerId(transfer->PlayerId);
        }
        // The latest one says where he is. He does not have to see all places that the server has thought of before.
        std::erase_if(Placements,
                      [&](const NetMessage& earlier) { return earlier.GetIdentifier() == message.GetIdentifier(); });
        Placements.push_back(Keep(message));
    }
    else
    {
        IDataStreamControl::OnNetMessage(message);
    }
}

void MapLoadManager::Begin(const Change& change)
{
    if (Now)
    {
        Next = change;
        return;
    }
    DataStreamControlManager& controls = DataStreamControlManager::Instance();
    if (controls.GetCurrentControl() != this)
    {
        Before = controls.GetCurrentControl();
        controls.SetControl(this);
    }
    Start(change);
}

void MapLoadManager::Start(const Change& change)
{
    Now = change;
    IsMissing = false;
    LookForScene();
    SendRecord(MapChangeBegun());
    MapManager::Instance().LeaveMap(change.Map);
}

void MapLoadManager::LookForScene()
{
    StopDownload();
    Patience = Clock::Milliseconds() + SilentTime;
    // Where it was missing a moment ago, the server has the last word.
    if (std::exchange(IsMissing, false))
    {
        Download();
    }
    else if (!Scene.valid()) // else that comes to its end first: waiting for it here would hold up the frame
    {
        ReadScene();
    }
}

void MapLoadManager::Download()
{
    IsDownloading = true;
    ResourceDownloadManager::Instance().DownloadMap(GetConfig(Now->Map).Name, *this);
}

// It goes on, but nobody here waits for it.
void MapLoadManager::StopDownload()
{
    StopListening();
    if (std::exchange(IsDownloading, false))
    {
        ResourceDownloadManager::Instance().PrefetchMaps({Read});
    }
}

void MapLoadManager::OnProgress(uint32_t percent)
{
    Tell(GetProgressText("Map_Loading", percent), IMessageBox::None);
}

void MapLoadManager::OnFinished(bool whole)
{
    IsDownloading = false;
    if (whole)
    {
        ReadScene();
    }
    else
    {
        IsMissing = true;
        Patience = Clock::Milliseconds() + TimeBetweenTries;
    }
}

void MapLoadManager::ReadScene()
{
    Read = GetConfig(Now->Map).Name;
    if (!ResourceDownloadManager::Instance().IsMapDownloaded(Read))
    {
        Download();
    }
    else if (Read != Shown)
    {
        LogSys("Loading Map %s ...", Read.c_str());
        Scene = std::async(std::launch::async, ReadMap, Read);
    }
}

void MapLoadManager::SlowTick()
{
    if (!Now || (Scene.valid() && !TakeScene()))
    {
        return;
    }
    const bool isThere = !IsMissing && !IsDownloading;
    if (isThere || Next || !Placements.empty()) // he does not stay on a map that is missing
    {
        Finish();
    }
    else if (IsMissing)
    {
        AwaitMap();
    }
    else if (Clock::Milliseconds() >= Patience && GetMessageBox().GetSink() != this)
    {
        Tell(GetMessageText("Map_Loading"), IMessageBox::None);
    }
}

// False while it is still read.
bool MapLoadManager::TakeScene()
{
    if (!GameWindow::IsRepeatable() && Scene.wait_for(0s) != std::future_status::ready)
    {
        if (Clock::Milliseconds() >= Patience)
        {
            Tell(GetMessageText("Map_Loading"), IMessageBox::None);
        }
        return false;
    }
    const std::optional<MapContent> scene = Scene.get();
    if (Read != GetConfig(Now->Map).Name)
    {
        ReadScene(); // that one was for a change that is no more
        return !Scene.valid();
    }
    IsMissing = !scene;
    if (scene)
    {
        Shown = Read;
        GraphicsManager::Instance().ShowSceneMap(Shown, *scene);
        CRouteCalc::Instance().LoadBlockMap("./Mod/Scene/" + Shown + "/" + Shown + ".aq");
        LogSys("Loading Map OK.");
    }
    else
    {
        Patience = Clock::Milliseconds() + TimeBetweenTries;
    }
    return true;
}

// Somebody may bring its files.
void MapLoadManager::AwaitMap()
{
    if (!Tell(GetMessageText("Map_Missing"), IMessageBox::First) && !GetMessageBox().IsVisible())
    {
        LeaveGame(); // nobody is there to be told
    }
    else if (Clock::Milliseconds() >= Patience)
    {
        LookForScene();
    }
}

// A listener may ask for the next change, or for another control.
void MapLoadManager::Finish()
{
    GetMessageBox().Forget(this);
    const glm::vec3 place = Now->Place;
    Replay(Entry);
    if (!IsMissing && !IsDownloading) // else he only passes through
    {
        MapManager::Instance().EnterMap(place);
    }
    StopDownload();
    PrefetchNeighbours(Now->Map);
    Replay(Line);
    SendRecord(MapChangeEnded());
    Now.reset();
    if (Next)
    {
        Begin(*std::exchange(Next, std::nullopt));
    }
    else
    {
        GoOn();
    }
}

void MapLoadManager::GoOn()
{
    DataStreamControlManager& controls = DataStreamControlManager::Instance();
    if (controls.GetCurrentControl() == this)
    {
        controls.SetControl(Before ? Before : &controls.GetUserControl());
    }
    // The first one may begin another change, which the others wait for again.
    for (const NetMessage& placement : std::exchange(Placements, {}))
    {
        controls.OnNetMessage(placement);
    }
}

// In a box that stays until he is there. False when he cannot be told now.
bool MapLoadManager::Tell(const std::u16string& text, IMessageBox::Buttons buttons)
{
    const std::u16string shown = ReplaceAll(text, u"{%Map}", GetConfig(Now->Map).Caption);
    IMessageBox& box = GetMessageBox();
    if (box.GetSink() == this && box.GetBoxId() == buttons)
    {
        box.SetText(shown);
        return true;
    }
    box.Forget(this);
    return box.Show(buttons, buttons, shown, this);
}

void MapLoadManager::OnMessageBoxResult(const MessageBoxResult&)
{
    GetMessageBox().Close();
    LeaveGame();
}
