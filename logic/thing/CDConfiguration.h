#pragma once

#include "Lib_Base/Inc/CountDownTimer.h"
#include "Lib_Base/Inc/GameManager.h"
#include "Lib_Base/Inc/Singleton.h"

#include <map>

// The cool-downs of skills and things, each under its number. Those that several share stand in CDConfiguration.xml and
// in the tables of things; that of a single skill is the skill's number above FirstOfSkill.
class CDConfiguration final : public GameManager, public Singleton<CDConfiguration>
{
public:
    static constexpr uint32_t FirstOfSkill = 10'000;

    void SetUp() override;

    // How long one takes that several share; the first word holds.
    void Register(uint32_t id, uint32_t milliseconds) { Times.try_emplace(id, milliseconds); }
    uint32_t GetConfigTime(uint32_t id) const; // 0 for an unknown one

    // From now on, whatever was left.
    void Start(uint32_t id, uint32_t milliseconds)
    {
        Timers[id].Start(int32_t(std::min<uint32_t>(milliseconds, INT32_MAX)));
    }
    void StartSeconds(uint32_t id, uint32_t seconds)
    {
        Start(id, std::min<uint32_t>(seconds, INT32_MAX / 1000) * 1000);
    }
    void StartConfigured(uint32_t id) { Start(id, GetConfigTime(id)); }

    uint32_t GetRemaining(uint32_t id) const; // milliseconds
    uint32_t GetRemainingSeconds(uint32_t id) const { return (GetRemaining(id) + 999) / 1000; }

private:
    std::map<uint32_t, uint32_t> Times; // milliseconds
    std::map<uint32_t, CMSTimer> Timers;
};
