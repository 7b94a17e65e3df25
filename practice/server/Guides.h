#pragma once

#include "practice/server/Area.h"
#include "records/ActivityRecords.h"
#include "records/GuideRecords.h"
#include "records/ThingRecord.h"

#include <map>

// What the server has for new players, and what is on: guides, gifts, activities, time that counts twice, and
// treasures.
class PracticeGuides final : public PracticeArea
{
public:
    explicit PracticeGuides(PracticeField& field);

    void OnRemembered(uint64_t asleep) override;
    void OnPlayerCame() override; // to his map
    void OnCaveCleared() { ++GetProgress().Caves; }

    // How often his fights count.
    uint32_t GetFightFactor() { return GetProgress().DoubledUntil != 0 ? 2 : 1; }

private:
    struct Gift
    {
        uint32_t Seconds, Money;
        std::vector<int32_t> Things;                     // their numbers
        std::array<std::vector<int32_t>, 4> ClassThings; // by calling
    };
    struct Progress
    {
        void Pass(auto& fields) { fields(Chains, Gift, GiftTime, Doubled, DoubledUntil); }

        std::map<uint32_t, uint8_t> Chains; // the step of each
        uint16_t Caves = 0;                 // that he has cleared
        uint32_t Gift = 1;
        uint64_t GiftTime = 0;     // at which he can have it; 0 before he has heard of it
        uint32_t Doubled = 600;    // seconds that he has left while it is off
        uint64_t DoubledUntil = 0; // 0 while it is off
        uint32_t DoubledNews = 0;  // that he has had
    };
    Progress& GetProgress();

    void OnStepReached(const GuideStepRequest& request);
    void GiveGift(const RookieGiftRequest&);
    void TellCounts(const ActivityRequest& request);
    void OnDoublingBegun(const BeginDoubleExpRequest&) { SetDoubled(true); }
    void OnDoublingPaused(const StopDoubleExpRequest&) { SetDoubled(false); }
    void Dig(const DigRequest& request);

    void TellGift();
    uint32_t GetSecondsUntil(uint64_t time) const;
    uint32_t GetDoubledLeft(); // seconds
    void SetDoubled(bool isDoubled);
    void TellDoubled();

    std::map<uint32_t, Gift> Gifts;
    std::map<uint32_t, Progress> All; // by role
};
