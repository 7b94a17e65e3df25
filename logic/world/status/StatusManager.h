#pragma once

#include "records/StatusRecords.h"

#include <optional>
#include <span>

class GameObject;
struct StatusLevel;
struct StatusRecord;
struct RideClientConfig;

// One that somebody has. The server takes it away: its time is only for the player to see.
struct Status
{
    static constexpr uint64_t Endless = UINT64_MAX;

    std::optional<uint32_t> GetSecondsLeft() const; // whole ones; nothing without an end
    float GetPartLeft() const;                      // of its usual time, from 0 to 1; 0 without an end

    // As StatusConfig has them; somebody's status always has both.
    const StatusRecord* Record = nullptr;
    const StatusLevel* Level = nullptr;
    uint64_t End = Endless; // on the clock
    uint64_t Turn = 0;      // the later it took effect, the greater
    uint32_t Effect = 0;    // what is seen of it
};

// The good and bad states of an object, and their consequences. Nothing happens for a status that the table does
// not have.
class StatusManager
{
public:
    explicit StatusManager(GameObject& owner) : Owner(owner) {}

    // Also anew, with another level or time. With no time at all, he has resisted it, and that is seen.
    void AddStatus(const StatusNotice& notice);
    // All that he has, in place of those before.
    void SetStatuses(std::span<const StatusNotice> notices);
    void RemoveStatus(uint16_t status);
    void ClearAllStatus() { SetStatuses({}); }
    // Anew: those before have ended with the id that he had.
    void ShowEffects();

    // A status takes or gives something. The kind says what the value means, as the server counts.
    void ShowStatusNumber(uint16_t status, uint8_t level, uint8_t kind, float value);

    // As they came.
    const std::vector<Status>& GetStatuses() const { return Statuses; }
    const Status* FindStatus(uint16_t status) const;

    // Restrictions of the player; others have none.
    uint16_t GetCombinedKinds() const; // the bits of all
    bool CannotAct() const;
    bool CannotUseSkills() const;
    bool IsRiding() const { return Mount; }

private:
    void Take(const StatusNotice& notice);
    void ShowEffect(Status& status);
    static void StopEffect(const Status& status);
    void ShowConsequences();
    void ShowMount();

    static inline uint64_t Turns = 0;

    GameObject& Owner;
    std::vector<Status> Statuses;
    const StatusLevel* Look = nullptr;       // whose look he has
    const RideClientConfig* Mount = nullptr; // that he rides
};
