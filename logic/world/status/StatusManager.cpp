/*
 * Keeps the statuses of one object and what follows from them: effects, look, mount and a stop to
 * walking. Notices go through Take, which adds or renews an entry and starts its effect.
 * ShowConsequences then works out look and mount from the whole list, so it must run after a
 * change to it. Entries point into StatusConfig, and so does the status look handed to the owner.
 */
#include "logic/world/status/StatusManager.h"

#include "Lib_Base/Inc/Color.h"
#include "Lib_Base/Inc/MessageTextManager.h"
#include "logic/world/control/ObjectWalk.h"
#include "logic/world/effect/FloatText.h"
#include "logic/world/effect/SkillManifestConfig.h"
#include "logic/world/object/GameObject.h"
#include "logic/world/object/MountConfig.h"
#include "logic/world/status/StatusConfig.h"
#include "Show/object/HVObject.h"

#include <algorithm>
#include <cmath>

std::optional<uint32_t> Status::GetSecondsLeft() const
{
    const uint64_t now = Clock::Milliseconds();
    // The later of End and now keeps the unsigned difference from wrapping, so an overdue status
    // has 0 seconds. 1999 ms left count as 1.
    return End == Endless ? std::nullopt : std::optional(uint32_t((std::max(End, now) - now) / 1000));
}

float Status::GetPartLeft() const
{
    const uint64_t now = Clock::Milliseconds();
    const float left = End == Endless ? 0.0f : float(std::max(End, now) - now) / 1000.0f;
    // A notice may grant more than the usual time: 30 seconds left of a usual 20 still give 1, and
    // 5 give 0.25.
    return Level->Time != 0 ? std::min(left / float(Level->Time), 1.0f) : 0.0f;
}

void StatusManager::AddStatus(const StatusNotice& notice)
{
    if (notice.Seconds == 0)
    {
        ShowFloatText(Owner, GetMessageText("Immunity"), FloatTextLane::Rising, GetColorByIndex(4));
        return;
    }
    Take(notice);
    ShowConsequences();
}

void StatusManager::SetStatuses(std::span<const StatusNotice> notices)
{
    for (const Status& status : std::exchange(Statuses, {}))
    {
        StopEffect(status);
    }
    for (const StatusNotice& notice : notices)
    {
        Take(notice);
    }
    // Once for the whole list, so that a look or mount found in both lists isn't taken off and put
    // on again.
    ShowConsequences();
}

void StatusManager::Take(const StatusNotice& notice)
{
    const StatusRecord* record = StatusConfig::Instance().FindStatus(notice.Status);
    if (!record)
    {
        return;
    }
    // The address of the record identifies a status, as the config has one record for each id.
    auto status = std::ranges::find(Statuses, record, &Status::Record);
    if (status == Statuses.end())
    {
        status = Statuses.insert(status, {.Record = record});
    }
    status->Level = &record->GetLevel(notice.Level);
    status->End = notice.Seconds < 0 ? Status::Endless : Clock::Milliseconds() + 1000 * uint64_t(notice.Seconds);
    // Turns is shared by all managers, but numbers are compared within one. A renewed status gets
    // a new one and so becomes the latest, though its place in the list stays.
    status->Turn = ++Turns;
    ShowEffect(*status);
}

void StatusManager::ShowEffects()
{
    std::ranges::for_each(Statuses, [this](Status& status) { ShowEffect(status); });
}

void StatusManager::ShowEffect(Status& status)
{
    // Or a renewed status would leave its earlier effect running with no number to stop it by.
    StopEffect(status);
    const glm::vec2 place = Owner.GetGroundPosition();
    status.Effect = EffectManager::Instance().CreateEffectChain(
        status.Level->Effects, {.Source = Owner.GetId(), .Target = Owner.GetId(), .Position = {place.x, 0, place.y}});
}

void StatusManager::StopEffect(const Status& status)
{
    if (status.Effect != 0)
    {
        EffectManager::Instance().StopEffect(status.Effect);
    }
}

void StatusManager::RemoveStatus(uint16_t status)
{
    const auto found = std::ranges::find(Statuses, StatusConfig::Instance().FindStatus(status), &Status::Record);
    if (found != Statuses.end())
    {
        StopEffect(*found);
        Statuses.erase(found);
        ShowConsequences();
    }
}

// Of those that change his look, the latest one shows.
void StatusManager::ShowConsequences()
{
    const Status* latest = nullptr;
    for (const Status& status : Statuses)
    {
        if (status.Level->ChangesLook && (!latest || status.Turn > latest->Turn))
        {
            latest = &status;
        }
    }
    const StatusLevel* look = latest ? latest->Level : nullptr;
    // Levels have addresses of their own, so a new level of the same status also renews the look,
    // while an unchanged one isn't set again.
    if (std::exchange(Look, look) != look)
    {
        Owner.SetLook(LookLayer::Status, look ? [look](HVObjectDesc& desc) { look->ChangeLook(desc); } : LookChange());
    }
    ShowMount();
    if (CannotAct())
    {
        ObjectWalk::Instance().StopWalk(Owner);
    }
}

// Getting off, he stops. Whoever leaves the world has no model any more, and nothing to stop.
void StatusManager::ShowMount()
{
    const RideClientConfig* mount = nullptr;
    for (const Status& status : Statuses)
    {
        const bool isRiding = status.Record->SpecialFlag == StatusRecord::Riding;
        mount = isRiding ? MountConfig::Instance().FindByRideStatus(status.Record->Id) : mount;
    }
    if (std::exchange(Mount, mount) == mount)
    {
        return;
    }
    Owner.SetLook(LookLayer::Mount, mount ? [mount](HVObjectDesc& desc) { mount->ChangeLook(desc); } : LookChange());
    if (!mount && Owner.GetModel())
    {
        ObjectWalk::Instance().StopWalk(Owner);
    }
}

void StatusManager::ShowStatusNumber(uint16_t status, uint8_t level, uint8_t kind, float value)
{
    enum Kind : uint8_t
    {
        HP = 46,
        PartOfHP,
        MP,
        PartOfMP
    };
    const StatusRecord* record = StatusConfig::Instance().FindStatus(status);
    // GetLevel would take the nearest level, so one beyond the table is turned away here.
    if (!record || level == 0 || level > record->Levels.size() || kind < HP || kind > PartOfMP)
    {
        return;
    }
    const bool isHP = kind == HP || kind == PartOfHP, isPart = kind == PartOfHP || kind == PartOfMP;
    const auto held = float(isHP ? Owner.GetHP() : Owner.GetMP());
    // A share counts from what he has now, not from his maximum: -0.1 with 500 HP is a loss of 50.
    const float gain = isPart ? value * held : value;
    if (!(std::abs(gain) >= 1.0f)) // also when it is no number
    {
        return;
    }
    // Below the largest int32_t, about 2.147e9, so the cast and the change of sign can't overflow.
    constexpr float most = 2e9f;
    // A hit counts losses as positive, so a gain of -50 becomes 50. With 40 HP held he dies of it.
    const SkillHit hit = {.Target = Owner.GetId(),
                          .What = SkillHit::Kind::Normal,
                          .Value = -int32_t(std::clamp(gain, -most, most)),
                          .DamageType = uint8_t(isHP ? 0 : 1),
                          .Dies = isHP && held + gain <= 0,
                          .IsHelpful = record->IsHelpful};
    SkillManifestConfig::Instance().Play(record->GetLevel(level).Series,
                                         {Owner.GetId(), Owner.GetId(), Owner.GetPosition()}, std::span(&hit, 1));
}

const Status* StatusManager::FindStatus(uint16_t status) const
{
    const auto found = std::ranges::find(Statuses, StatusConfig::Instance().FindStatus(status), &Status::Record);
    return found == Statuses.end() ? nullptr : &*found;
}

uint16_t StatusManager::GetCombinedKinds() const
{
    uint16_t kinds = 0;
    for (const Status& status : Statuses)
    {
        // Others than the player add 0, so CannotAct and CannotUseSkills are false for them.
        kinds |= Owner.GetType() == GameObjectType::Player ? status.Level->Kinds : 0;
    }
    return kinds;
}

bool StatusManager::CannotAct() const
{
    return GetCombinedKinds() & (StatusLevel::Helpless | StatusLevel::Rooted);
}

bool StatusManager::CannotUseSkills() const
{
    return GetCombinedKinds() & (StatusLevel::Helpless | StatusLevel::Silenced);
}
