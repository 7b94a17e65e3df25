/*
 * Takes a map's tool, place and words out of a thing's description, and asks the server to dig
 * there. RequestDig checks here all that it can before it locks the map and sends its slot. That
 * lock is also the sign that an answer is still awaited, until OnAnswer lets go of it and tells
 * the listeners.
 */
#include "logic/activity/LostTreasuryMng.h"

#include "core/message/SendRecord.h"
#include "Lib_Base/Inc/Strings.h"
#include "logic/bag/BagManage.h"
#include "platform/Text.h"

#include <algorithm>

std::optional<TreasureMap> TreasureMap::Read(const Thing& thing)
{
    const Item* item = thing.AsItem();
    const ItemType type = item ? item->GetItemType() : ItemType::None;
    const std::u16string& text = thing.GetAttributes().Description;
    const size_t end = text.find(u';');
    if ((type != ItemType::TreasureMap && type != ItemType::ReadTreasureMap) || end == text.npos)
    {
        return {};
    }
    const std::vector<float> numbers = ParseCommaFloatList(WideToUtf8(text.substr(0, end)));
    // Written as a negation so that NaN fails it too. The limits also keep the casts below within
    // the range of uint32_t.
    if (numbers.size() != 4 ||
        std::ranges::any_of(numbers, [](float number) { return !(number > -1e6f && number < 1e6f); }))
    {
        return {};
    }
    // "12,3,40.5,60;By the well" gives tool 12, map 3, the place (40.5, 60) and the words "By the
    // well". A negative tool or map becomes 0.
    return TreasureMap{uint32_t(std::max(numbers[0], 0.0f)),
                       uint32_t(std::max(numbers[1], 0.0f)),
                       {numbers[2], numbers[3]},
                       text.substr(end + 1)};
}

void LostTreasuryMng::SetUp()
{
    Receive(&LostTreasuryMng::OnAnswer);
}

LostTreasuryMng::Result LostTreasuryMng::RequestDig(const ThingPlace& place)
{
    const Thing* thing = place.Container == ContainerType::NormalBag ? FindThing(place) : nullptr;
    const std::optional<TreasureMap> map = thing ? TreasureMap::Read(*thing) : std::nullopt;
    if (!map)
    {
        return Result::NoMap;
    }
    if (thing->IsLocked() || Map)
    {
        return Result::Busy;
    }
    // The number in the description is not enough: the first such thing that is found must also be
    // a digging tool.
    const std::vector<ThingPlace> tools = BagManage::Instance().FindThings(map->Tool);
    const Item* tool = tools.empty() ? nullptr : FindThing(tools.front())->AsItem();
    if (!tool || tool->GetItemType() != ItemType::DiggingTool)
    {
        return Result::NoTool;
    }
    if (ThingContainers::Instance().FindFreeSlot(ContainerType::NormalBag) < 0)
    {
        return Result::BagFull;
    }
    // Held before the request goes out; a second RequestDig ends as Busy until the answer is
    // there.
    Map = ThingLock(place, ThingLockState::Use);
    SendRecord(DigRequest{uint32_t(place.Slot)});
    return Result::Sent;
}

void LostTreasuryMng::OnAnswer(const DigAnswer& answer)
{
    // Emptied before the listeners hear of it, so that one which asks to dig again is not turned
    // away for the old lock.
    Map = {};
    Listeners.Notify([&](ILostTreasuryEvent& listener) { listener.OnDigResult(answer.Result); });
}
