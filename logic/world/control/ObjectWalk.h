#pragma once

#include "core/message/RecordReceiver.h"
#include "Lib_Base/Inc/GameManager.h"
#include "Lib_Base/Inc/Singleton.h"
#include "logic/route/RouteTable.h"
#include "logic/world/map/IMapEvent.h"
#include "records/ObjectRecords.h"
#include "Show/ShowLayerEvent.h"

#include <functional>

class GameObject;

// Leads the player where he wants to go, round what is in his way and over several maps; and others where the server
// says. A click on the ground is such a wish. While the button is held he follows the cursor, and after two seconds
// he does so until the next click.
class ObjectWalk final : public GameManager,
                         public RecordReceiver,
                         public ShowLayerEvent,
                         public IMapEvent,
                         public Singleton<ObjectWalk>
{
public:
    // Hears once how a walk ends.
    using Notice = std::function<void(bool arrived)>;
    static constexpr int32_t ThisMap = -1;

    void SetUp() override;
    void Step() override;
    void SlowTick() override;
    void Release() override;

    // In place of the walk before. False when there is no way, or he may not walk now. The notice hears of it in each
    // case, in this call or later.
    bool WalkTo(const glm::vec2& place, int32_t map = ThisMap, Notice notice = {});
    // The same for what a map or a link says: also in place of what he wanted to do somewhere, or of following the
    // cursor. Before somebody who stands there he stops.
    bool LeadTo(const glm::vec2& place, int32_t map = ThisMap, Notice notice = {});

    // Where it is. The player gives up what he was on the way to, and no longer follows the cursor.
    void StopWalk(GameObject& object);

    // Where the player's way ends on this map; nothing while he has none.
    std::optional<glm::vec2> GetGoal() const { return Current ? std::optional(Current->End) : std::nullopt; }

    // Whether he is alive and free to do so.
    bool CanMainPlayerWalk() const;
    // He keeps walking after the cursor, although the button is up.
    bool IsStillMoveActive() const { return StillMove && CanMainPlayerWalk(); }

private:
    // The place that the player is on his way to.
    struct Errand
    {
        glm::vec2 Goal;
        std::vector<RouteLink> Links; // to the goal's map, the next one last
        Notice Heard;
        bool IsLed = false;
        glm::vec2 End{};            // of his steps on this map
        bool HasChangedMap = false; // since then
    };

    void OnWalkNotice(const WalkNotice& notice);
    void OnMapDescribed(const MapDescribed&);
    bool OnWindowMessage(uint32_t message, uintptr_t wParam, intptr_t lParam) override;
    void OnMouseObject(MouseButton button, uint32_t object, const glm::vec3& ground) override;
    void OnMapLoaded(const glm::vec3& place) override;
    void OnLineChanged(uint8_t line) override;

    void WalkToClick(const glm::vec3& ground);
    void FollowHeldButton();
    void StopFollowing();
    bool SetOut();
    bool HasMetSomebody() const;
    void EndErrand(bool arrived);

    std::optional<Errand> Current;
    bool GroundPressed = false;      // by the latest press of the button
    std::optional<uint32_t> HeldFor; // milliseconds, on the ground
    bool StillMove = false;
    std::optional<uint64_t> MarkedSince; // where he was sent by a click
};
