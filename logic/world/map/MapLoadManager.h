#pragma once

#include "core/message/IDataStreamControl.h"
#include "core/message/MessageBox.h"
#include "MapLoader/ResourceDownloadManager.h"
#include "Show/map/MapContent.h"

#include <future>

// Brings the player to another map. It is in force from his entry into the world, and from each change of the map,
// until the new one is there, which may have to be downloaded first. Records that put him somewhere wait until then;
// all others go to the message bus.
class MapLoadManager final : public IDataStreamControl, public IMessageBoxEvent, public IResourceLoadProgressEvent
{
public:
    MapLoadManager() : IDataStreamControl("Map Load Manager Control") {}

    struct Change
    {
        uint32_t Map;
        glm::vec3 Place;
    };

    // During another change, this one follows it.
    void Begin(const Change& change);
    bool IsOnTheWay() const { return Now.has_value(); }

    void SlowTick() override;
    void OnNetMessage(const NetMessage& message) override;

private:
    void Start(const Change& change);
    void LookForScene();
    void Download();
    void StopDownload();
    void ReadScene();
    bool TakeScene();
    void AwaitMap();
    void Finish();
    void GoOn();

    bool Tell(const std::u16string& text, IMessageBox::Buttons buttons);
    void OnMessageBoxResult(const MessageBoxResult& result) override;
    void OnProgress(uint32_t percent) override;
    void OnFinished(bool whole) override;

    std::optional<Change> Now, Next;
    std::string Shown;                            // the scene
    std::future<std::optional<MapContent>> Scene; // while one is read
    std::string Read;                             // which one that is
    bool IsDownloading = false, IsMissing = false;
    uint64_t Patience = 0; // how long the player waits without a word, or until the missing map is looked for again

    std::optional<NetMessage> Entry, Line; // belong on the new map
    std::vector<NetMessage> Placements;    // lead on from there; one of each kind
    IDataStreamControl* Before = nullptr;  // in force again afterwards
};
