/*
 * Binds functions by which Lua scripts look at the player's things and set their locks. A script
 * gets a number from a slot and asks with it later. Each call looks the number up anew, so a thing
 * that has moved is still found and one that is gone is noticed.
 */
#include "logic/thing/ThingScriptList.h"

#include "core/script/LuaSystem.h"
#include "logic/thing/ThingAttributeManager.h"
#include "logic/thing/ThingContainers.h"

namespace
{
// Null for one that is gone.
const Thing* FindByNumber(uint64_t number)
{
    const std::optional<ThingPlace> place = ThingContainers::Instance().FindPlace(number);
    return place ? FindThing(*place) : nullptr;
}
}

void ThingScriptList::SetUp()
{
    LuaSystem& scripts = LuaSystem::Instance();
    scripts.Bind("ThingScriptList.GetThingFromTC",
                 [](uint8_t container, int32_t slot)
                 {
                     const Thing* thing = FindThing({ContainerType(container), slot});
                     return thing ? thing->GetNumber() : 0;
                 });
    scripts.Bind("ThingScriptList.GetThingID",
                 [](uint64_t number)
                 {
                     const Thing* thing = FindByNumber(number);
                     return thing ? thing->GetId() : 0;
                 });
    scripts.Bind("ThingScriptList.GetThingState",
                 [](uint64_t number)
                 {
                     // Lies outside the lock states, because 0 would already mean Free.
                     constexpr uint32_t noThing = 1000;
                     const Thing* thing = FindByNumber(number);
                     return thing ? uint32_t(thing->GetLockState()) : noThing;
                 });
    scripts.Bind("ThingScriptList.SetThingStateInTC",
                 [](uint8_t container, int32_t slot, uint32_t state)
                 {
                     // The number is compared before the cast, so no state beyond the enum gets
                     // through. A state added after Guild must become the new bound.
                     constexpr auto last = uint32_t(ThingLockState::Guild);
                     const ThingPlace place = {ContainerType(container), slot};
                     return state <= last && ThingContainers::Instance().SetThingState(place, ThingLockState(state));
                 });
    scripts.Bind("ThingScriptList.GetThingNameByID",
                 [](uint32_t id)
                 {
                     // Asks by the Id of a kind, not by a running number, so the player need not
                     // own one.
                     const std::u16string& name = ThingAttributeManager::Instance().GetThingName(id);
                     return name.empty() ? std::nullopt : std::optional(name);
                 });
}
