#pragma once

#include "core/message/IDataStreamControl.h"
#include "core/message/MessageBox.h"
#include "Show/map/MapContent.h"

#include <future>

// Brings the player to another map. It is in force from his entry into the world, and from each change of the map,
// until the new one is there. Records that put him somewhere wait until then; all others go to the message bus.
class MapLoadManager final : public IDataStreamControl, public IMessageBoxEvent
{
public:
    struct Change
    {
        uint32_t Map;
        glm::vec3 Place;
    };

    // During another change, this one follows it.
    void Begin(const Change& change);
    bool IsOnTheWay() const { return Now.has_value(); }

    void Enter() override;
    void Leave() override;
    void SlowTick() override;
    bool OnWindowMessage(uint32_t message, uintptr_t wParam, intptr_t lParam) override;
    void OnNetMessage(const NetMessage& message) override;

private:
    void Start(const Change& change);
    void LookForScene();
    void ReadScene();
    bool TakeScene();
    void AwaitMap();
    void Finish();
    void GoOn();

    bool Tell(const char* text, IMessageBox::Buttons buttons);
    void OnMessageBoxResult(const MessageBoxResult& result) override;

    std::optional<Change> Now, Next;
    std::string Shown;                            // the scene
    std::future<std::optional<MapContent>> Scene; // while one is read
    std::string Read;                             // which one that is
    bool IsMissing = false;
    uint64_t Patience = 0; // how long the player waits without a word, or until the missing map is looked for again

    std::optional<NetMessage> Entry, Line; // belong on the new map
    std::vector<NetMessage> Placements;    // lead on from there; one of each kind
    IDataStreamControl* Before = nullptr;  // in force again afterwards
};
