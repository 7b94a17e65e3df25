/*
 * Keeps the list of villagers and answers when the player talks to one of them. Talk sends what a
 * villager offers, and Choose replies to each step in the keeper's menu with the next options and
 * texts. The menu's state is not stored, as the request carries the whole path. Healing is the one
 * choice that changes the player. The quests use FindVillager to turn names from their tables into
 * numbers.
 */
#include "practice/Villagers.h"

#include "logic/quest/NPCTalkManager.h"
#include "practice/Field.h"

#include <algorithm>

namespace
{
constexpr uint32_t HasQuests = GivesQuests | TakesQuests;
// The names must be those that the quest tables use, or FindVillager does not find them.
constexpr Villager Villagers[] = {{2001, "Smith", HasQuests},
                                  {2002, "Keeper", HasQuests | KeepsThings | HasFunction, 1},
                                  {2003, "Jeweller", HasQuests},
                                  {2004, "Trainer", HasQuests}};

// What his scripts in People.lua know by numbers.
namespace KeeperMenu
{
enum Option : uint32_t
{
    HealMe = 1,
    Sights = 2,
    Cave = 21,
    Tower = 22
};
enum Text : uint32_t
{
    Healed = 1,
    TooPoor = 2,
    AboutCave = 3,
    AboutTower = 4,
    WhereTo = 5
};
}
}

std::span<const Villager> GetVillagers()
{
    return Villagers;
}

// Returns 0 for an unknown name, a number that no villager has.
uint32_t FindVillager(const std::string& name)
{
    const auto found = std::ranges::find(Villagers, name, &Villager::Name);
    return found == std::end(Villagers) ? 0 : found->Npc;
}

void PracticeTalks::OnRequest(const NetMessage& request)
{
    request.GetIdentifier() == 23200 ? Talk(request.GetReader().Read<uint32_t>()) : Choose(request);
}

void PracticeTalks::Talk(uint32_t npc)
{
    // A number that is not in the list gets no answer.
    const auto villager = std::ranges::find(Villagers, npc, &Villager::Npc);
    if (villager != std::end(Villagers))
    {
        PracticeRecord record(23200);
        record.At(4).Write(npc);
        record.At(8).Write(villager->Services);
        record.At(12).Write(villager->Function);
        record.At(16).WriteText8(villager->Name, 32);
        Field.Tell(std::move(record));
    }
}

// The path is all that the player has chosen, and begins with the menu's own number.
void PracticeTalks::Choose(const NetMessage& request)
{
    using namespace KeeperMenu;
    constexpr uint32_t none = UINT32_MAX;
    std::array<uint32_t, 10> path{};
    ByteReader reader = request.GetReader();
    reader.ReadInto(std::span<uint32_t>(path));
    const auto [npc, function, first, second, third] = std::tuple(path[0], path[1], path[2], path[3], path[4]);
    std::vector<uint32_t> options = {HealMe, Sights}, texts;
    // The deepest choice decides. With Sights second and Cave third, the answer is AboutCave, and
    // both sights remain as options.
    switch (third != none ? third : second)
    {
    // Heal runs right here and takes the money, so it must be called once per request.
    case HealMe: texts = {Heal() ? Healed : TooPoor}; break;
    case Sights:
        options = {Cave, Tower};
        texts = {WhereTo};
        break;
    case Cave:
    case Tower:
        options = {Cave, Tower};
        texts = {third == Cave ? AboutCave : AboutTower};
        break;
    default: break;
    }
    // The record has room for 10 options and 20 texts; unused places are filled with none.
    options.resize(10, none);
    texts.resize(20, none);
    PracticeRecord record(23203);
    record.At(4).Write(npc);
    record.At(8).Write(function);
    const bool isDeed = second == HealMe || third != none; // it leads no deeper
    record.At(12).Write(uint8_t(isDeed ? 255 : 0));
    record.At(13).Write(first != none && second == none);
    ByteWriter& numbers = record.At(16);
    numbers.WriteBytes(std::as_bytes(std::span(options)));
    numbers.WriteBytes(std::as_bytes(std::span(texts)));
    Field.Tell(std::move(record));
}

bool PracticeTalks::Heal()
{
    constexpr uint32_t price = 20;
    PracticeStrength& strength = Field.GetPlayer().Strength;
    // The order matters: for a dead player the test stops before Pay, so he loses no money.
    const bool isPaid = !strength.IsDead() && Field.Things.Pay(Currency::Money, price);
    if (isPaid)
    {
        strength.HP = strength.MaxHP;
        Field.Fighters.TellHealth(Field.PlayerId, strength);
    }
    return isPaid;
}
