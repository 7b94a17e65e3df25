/*
 * Makes the people of each map: villagers from the shared list, monsters at fixed places, and
 * players with their roles, looks and ways. The figures are handed to the caller, who owns them.
 * Ids are given out from a separate start for each kind of crowd, and everything made follows from
 * the arguments, so that the same call gives the same people.
 */
#include "practice/server/People.h"

#include "practice/land/CavePlaces.h"
#include "practice/land/MeadowPlaces.h"
#include "practice/land/ShorePlaces.h"
#include "practice/land/Villagers.h"

#include <algorithm>
#include <cmath>
#include <glm/geometric.hpp>
#include <limits>

using Figures = std::vector<std::unique_ptr<PracticeFigure>>;

namespace
{
// One bit each: the choice of a quest's reward shifts the calling to find which of the things is
// meant for it.
constexpr uint8_t Warrior = 1, Bowman = 2, Mage = 4, Poet = 8;

// Each start leaves room up to the next: the meadow can have 100 monsters, from 3001 to 3100,
// before its ids meet those of the shore.
constexpr uint32_t FirstMonster = 3001, FirstAtShore = 3101, FirstInCave = 3201, FirstGuest = 5001;

constexpr PracticeMonster::Kind YoungWolf{PracticeMonster::YoungWolf, 2, 60}, Wolf{PracticeMonster::Wolf, 5, 120},
    Boar{PracticeMonster::Boar, 4, 90}, OldBoar{PracticeMonster::OldBoar, 8, 170},
    CaveWolf{PracticeMonster::CaveWolf, 5, 120};

constexpr glm::vec2 SquareMiddle(0, 0);

Figures MakeVillagers(uint16_t map, const glm::vec2& lookedAt)
{
    Figures all;
    for (const Villager& villager : GetVillagers())
    {
        if (villager.Map == map)
        {
            all.push_back(std::make_unique<PracticeNPC>(villager.GetType(), villager.Place, lookedAt));
        }
    }
    return all;
}

// The lengths of the lists have no common divisor, so that a name comes again only after all others.
std::u16string MakeName(size_t number)
{
    constexpr const char16_t* first[] = {u"Quiet", u"Red",  u"Little",   u"Swift", u"Old",    u"Merry", u"Grey",
                                         u"Wild",  u"Jade", u"Northern", u"Lucky", u"Silver", u"Young"};
    constexpr const char16_t* second[] = {u"Heron",   u"Willow", u"Cloud 云", u"Plum",    u"River", u"Fox",
                                          u"Lantern", u"Pine",   u"Crane",    u"Moon 月", u"Reed",  u"Tiger",
                                          u"Tea",     u"Wind",   u"Stone",    u"Carp"};
    // With 13 and 16 words there are 208 names. Number 17 takes the words at 4 and 1 and becomes
    // Old Willow.
    return std::u16string(first[number % std::size(first)]) + u" " + second[number % std::size(second)];
}

// After 16 of them, every calling of every people has come.
RoleRecord MakeGuest(size_t number)
{
    constexpr RoleLook peoples[] = {{1, 1}, {2, 1}, {1, 2}, {2, 4}};
    constexpr uint8_t callings[] = {Warrior, Bowman, Mage, Poet};
    RoleLook look = peoples[number % 4];
    // The calling changes only after all four peoples have had it. Guest 6 is of the third people
    // and a bowman, at level 1 + 42 % 60 = 43; the levels stay within 1 and 60.
    look.Job = callings[number / 4 % 4];
    look.Face = uint8_t(1 + number % 6);
    RoleRecord role = MakeRole(MakeName(number), uint8_t(1 + number * 7 % 60), look);
    role.Parts[AvatarPart::Head].Id = look.Face;
    // Guest 6 gets 100 * 2 + 1 + 6 = 207.
    role.Parts[AvatarPart::Top].Id = uint16_t(100 * (1 + number % 5) + 1 + number % 9); // hair and its colour
    return role;
}
}

RoleRecord MakeRole(std::u16string name, uint8_t level, const RoleLook& look)
{
    RoleRecord role = {std::move(name), level, look};
    role.Parts[AvatarPart::RightHold].Id = 1;
    // The comparison becomes the id of the part: 1 for the calling that wears it, 0 for the
    // others.
    role.Parts[AvatarPart::Shoulder].Id = look.Job == Warrior;
    role.Parts[AvatarPart::Shield].Id = look.Job == Poet;
    role.Parts[AvatarPart::Back] = look.Job == Bowman ? AvatarPartLook{1, 2} : AvatarPartLook{};
    return role;
}

Figures MakeMeadowPeople()
{
    using namespace MeadowPeople;
    using namespace MeadowPlaces;
    Figures all = MakeVillagers(Map, SquareMiddle);
    uint32_t id = FirstMonster;
    for (const glm::vec2& place : YoungWolves)
    {
        all.push_back(std::make_unique<PracticeMonster>(id++, YoungWolf, place));
    }
    for (const glm::vec2& place : Wolves)
    {
        all.push_back(std::make_unique<PracticeMonster>(id++, Wolf, place));
    }
    for (const glm::vec2& place : MeadowPlaces::Boars)
    {
        all.push_back(std::make_unique<PracticeMonster>(id++, Boar, place));
    }
    RoleRecord lin = MakeRole(u"Lin", 12, {2, 1, Mage, 2});
    lin.Parts[AvatarPart::Head].Id = 2; // as her portrait shows her
    lin.Parts[AvatarPart::Top].Id = 203;
    all.push_back(std::make_unique<PracticePerson>(Lin, lin, PondWalk[0], Arrival));
    // She starts at the first corner, so the way begins with the second and has the first at its
    // end, which closes the round.
    all.back()->Way.assign(std::begin(PondWalk) + 1, std::end(PondWalk));
    all.back()->Way.push_back(PondWalk[0]);
    all.push_back(
        std::make_unique<PracticePerson>(Mei, MakeRole(u"Mei", 18, {2, 4, Poet, 3}), StandingPlayer, Arrival));
    return all;
}

Figures MakeShorePeople()
{
    using namespace ShorePlaces;
    Figures all = MakeVillagers(Map, Arrival);
    uint32_t id = FirstAtShore;
    for (const glm::vec2& place : Boars)
    {
        all.push_back(std::make_unique<PracticeMonster>(id++, Boar, place));
    }
    for (const glm::vec2& place : OldBoars)
    {
        all.push_back(std::make_unique<PracticeMonster>(id++, OldBoar, place));
    }
    // The figures are made above without naming a map, so all of them, villagers included, are put
    // on the shore's here.
    for (const std::unique_ptr<PracticeFigure>& figure : all)
    {
        figure->Map = Map;
    }
    return all;
}

Figures MakeCaveWolves(uint32_t time)
{
    Figures all;
    // Times 0 and 8 both begin at 3201, and each time between begins after the wolves of the one
    // before. Eight times the number of wolves must not exceed 800, or the ids would reach Lin's
    // 4001.
    uint32_t id = FirstInCave + time % 8 * uint32_t(std::size(CavePlaces::Wolves));
    for (const glm::vec2& place : CavePlaces::Wolves)
    {
        all.push_back(std::make_unique<PracticeMonster>(id++, CaveWolf, place));
        all.back()->Map = CavePlaces::Map;
    }
    return all;
}

// Evenly, as the seeds of a sunflower, so that their names can be read and Mei has room. Each looks at who stands next
// to him, and every fifth crosses the square now and then.
Figures MakeCrowd(size_t count)
{
    constexpr float radius = 7.8f, goldenAngle = 2.39996f;
    std::vector<glm::vec2> places;
    for (size_t i = 0; i < count; ++i)
    {
        const float angle = float(i) * goldenAngle;
        // The root spreads the guests evenly over the area, not along the radius. Of four, the
        // first stands about 2.8 from the middle and the last about 7.3; the added half keeps the
        // first off the middle itself and the last inside the circle.
        places.push_back(SquareMiddle + radius * std::sqrt((float(i) + 0.5f) / float(count)) *
                                            glm::vec2(-std::sin(angle), std::cos(angle)));
    }
    Figures all;
    for (size_t i = 0; i < count; ++i)
    {
        const glm::vec2 place = places[i];
        // His own place counts as the farthest, or each would be his own nearest neighbour. All
        // places have to be known before this search, hence the two loops.
        const auto getDistance = [&](const glm::vec2& other)
        { return other == place ? std::numeric_limits<float>::max() : glm::distance(place, other); };
        const glm::vec2 next = count == 1 ? SquareMiddle : *std::ranges::min_element(places, {}, getDistance);
        all.push_back(std::make_unique<PracticePerson>(FirstGuest + uint32_t(i), MakeGuest(i), place, next));
        if (i % 5 == 4)
        {
            // Through the middle to the opposite side and back: from (3, 2) to (-3, -2). The rests
            // differ so that the walkers do not set out together; guest 4 rests 4400 and guest 9
            // rests 3200 milliseconds.
            all.back()->Way = {SquareMiddle + SquareMiddle - place, place};
            all.back()->Rest = 2000 + uint32_t(i) % 7 * 600;
        }
    }
    return all;
}
