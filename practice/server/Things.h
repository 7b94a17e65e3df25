#pragma once

#include "core/message/NetMessage.h"
#include "logic/shortcut/DefaultShortcuts.h"
#include "logic/thing/CurrencyManager.h"
#include "logic/thing/ThingPlace.h"
#include "practice/server/Record.h"
#include "practice/server/ThingTable.h"

#include <deque>
#include <map>

class PracticeField;
struct PracticeHero;

// What a role owns.
struct PracticeBelongings
{
    PracticeBelongings();

    // Null for a slot that is not open.
    ThingRecord* Find(const ThingPlace& place);

    std::map<ContainerType, std::vector<ThingRecord>> Slots; // that are open
    std::map<ContainerType, uint8_t> Enlarged;               // by so many places that he has bought
    std::map<Currency, uint32_t> Money;
    std::deque<ThingRecord> Sold; // that he can have back
    ShortcutGroups Shortcuts;
};

// The things of the player. He moves, uses and wears them as far as that can be, and his game hears whatever becomes of
// them.
class PracticeThings
{
public:
    explicit PracticeThings(PracticeField& field);

    const PracticeThingTable& GetTable() const { return Table; }
    // Whoever looks at them from another thread pauses the server.
    const PracticeBelongings& GetBelongings();

    // What a new role has.
    void GiveFirst(PracticeHero& hero);
    // How he looks, and how strong he is, with what he wears.
    void Dress(PracticeHero& hero);

    void OnPlayerCame(); // to his map

    // What the game asks and tells.
    static constexpr uint16_t Requests[] = {21501, 21502, 21503, 21504, 21506, 21510,
                                            21512, 21514, 21515, 21516, 29500};
    void OnRequest(const NetMessage& request);

    // For rewards, shops and all others who change what the player has, from any thread. What cannot be done as a whole
    // is not done, and the answer is false.
    bool HasRoomFor(const ThingRecord& thing);
    bool Give(const ThingRecord& thing) { return Give(std::vector{thing}); }
    bool Give(const std::vector<ThingRecord>& things);
    uint32_t Count(uint32_t thing); // in its bag
    bool Take(uint32_t thing, uint32_t count = 1);
    void TakeOut(const ThingPlace& place, uint32_t count); // of what lies there
    bool Pay(Currency currency, uint32_t amount);
    bool PayWithBound(uint32_t amount); // with bound money as far as it goes, and other money
    void Earn(Currency currency, uint32_t amount);
    bool CanEarn(Currency currency, uint64_t amount); // or it is more than anybody can carry
    // So many of that thing, for the price of each.
    bool Buy(uint32_t thing, uint16_t count, uint32_t price, Currency currency);
    void TellSale(uint16_t identifier, uint32_t thing, uint32_t count);
    // From now on that lies there, or nothing. The slot must be open.
    void Change(const ThingPlace& place, const ThingRecord& thing);
    bool HasClosedSlots(ContainerType type, uint32_t count);
    void Enlarge(ContainerType type, uint32_t count);

private:
    // Those of a request, in one container. Null where there is none, and for the second one when it is the first
    // again.
    struct SlotPair
    {
        ThingRecord *First, *Second;
    };
    SlotPair FindSlots(const NetMessage& request, size_t offset = 5);
    // In a bag, or in a storage: the request ends with its keeper, and the player has to be with him.
    ThingRecord* FindSlot(const NetMessage& request, const ThingPlace& place);
    ThingRecord* FindInBag(const ThingPlace& place);
    bool IsWithKeeper(uint32_t npc);

    void Destroy(const NetMessage& request);
    void Exchange(const NetMessage& request, bool isSecondEmpty);
    void Split(const NetMessage& request);
    void Merge(const NetMessage& request);
    void Tidy(const NetMessage& request);
    void Transfer(const NetMessage& request);
    void MoveMoney(const NetMessage& request);
    void Use(const NetMessage& request);
    void Wear(const NetMessage& request);
    void KeepShortcuts(const NetMessage& request);

    bool IsFor(const PracticeHero& hero, const ThingAttribute& thing) const;
    bool CanUse(const PracticeHero& hero, const ItemBaseAttribute& item) const;
    bool CanWear(const PracticeHero& hero, const ThingRecord& thing, int32_t slot) const;

    void Join(ItemRecord& from, ItemRecord& to) const;
    bool Add(std::vector<ThingRecord>& slots, ThingRecord thing) const;
    void Put(const ThingPlace& place, const ThingRecord& thing);
    void PutAll(ContainerType type, const std::vector<ThingRecord>& things);

    void TellCapacity(ContainerType type);
    void TellSlots(ContainerType type);
    void TellThing(uint16_t identifier, const ThingPlace& place, const ThingRecord& thing);
    void TellMoney(Currency currency);
    void TellStrength();
    void TellLook();

    PracticeField& Field;
    const PracticeThingTable Table;
    const DefaultShortcuts FirstShortcuts;
};
