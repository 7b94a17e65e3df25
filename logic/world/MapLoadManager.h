#pragma once

#include "core/message/IDataStreamControl.h"
#include "core/message/MessageBox.h"

#include <deque>
#include <glm/vec3.hpp>
#include <optional>

// Brings the player to another map. It is in force from his entry into the world, and from each change of the map, until
// the new one is there. Records that put him somewhere wait until then; all others go to the message bus.
class MapLoadManager final : public IDataStreamControl, public IMessageBoxEvent
{
public:
    struct Change
    {
        uint32_t Map;
        glm::vec3 Place;
    };

    // The map is loaded once the player has seen that something happens, in one of the next slow ticks. During another
    // change, this one follows it.
    void Begin(const Change& change);

    void Enter() override;
    void Leave() override;
    void Update() override { IsSeen = true; }
    void SlowTick() override;
    bool OnWindowMessage(uint32_t message, uintptr_t wParam, intptr_t lParam) override;
    void OnNetMessage(const NetMessage& message) override;

private:
    void OnMessageBoxResult(const MessageBoxResult& result) override;

    bool LoadMap() const;
    void Finish();
    void GoOn();
    void TellMissing();

    std::optional<Change> Now, Next;
    bool IsSeen = false;   // a frame has been shown since it began
    uint64_t NextTry = 0;  // while the map is missing
    IDataStreamControl* Before = nullptr; // in force again afterwards

    std::optional<NetMessage> Entry, Line; // of the change that is under way
    std::deque<NetMessage> Placements;     // where the player goes after it
};
