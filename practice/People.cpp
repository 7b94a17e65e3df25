/*
 * Builds the figures that people the practice map: a fixed cast for the meadow, and a crowd of
 * whatever size is asked for. Nothing here is random. Names, looks, levels, seats and walks of the
 * crowd are worked out from a guest's number, so the same count gives the same crowd again.
 * MakeCrowd takes each guest's role from MakeGuest, which in turn lets MakeRole add what depends
 * on the calling. Both makers hand the figures over to the caller as owned pointers.
 */
#include "practice/People.h"

#include "practice/MeadowPlaces.h"

#include <cmath>
#include <glm/gtc/constants.hpp>

using Figures = std::vector<std::unique_ptr<PracticeFigure>>;

namespace
{
// Role::GetLook in Roles.cpp tests for the same numbers 1, 2 and 8, so a change here must be made
// there too.
constexpr uint8_t Warrior = 1, Bowman = 2, Mage = 4, Poet = 8;

// Wolves count up from 3001 and guests from 5001. The crowd has the last range because its size is
// open.
constexpr uint32_t FirstMonster = 3001, Lin = 4001, Mei = 4002, FirstGuest = 5001;

constexpr glm::vec2 SquareMiddle(0, 0);

glm::vec2 GetDirection(float angle)
{
    return {std::sin(angle), std::cos(angle)};
}

// The lengths of the lists have no common divisor, so that a name comes again only after all others.
std::u16string MakeName(size_t number)
{
    // 13 first and 16 second words make 208 names. Number 13 is "Quiet Wind", and number 208 is
    // "Quiet Heron" again, like number 0.
    constexpr const char16_t* first[] = {u"Quiet", u"Red",  u"Little",   u"Swift", u"Old",    u"Merry", u"Grey",
                                         u"Wild",  u"Jade", u"Northern", u"Lucky", u"Silver", u"Young"};
    constexpr const char16_t* second[] = {u"Heron",   u"Willow", u"Cloud 云", u"Plum",    u"River", u"Fox",
                                          u"Lantern", u"Pine",   u"Crane",    u"Moon 月", u"Reed",  u"Tiger",
                                          u"Tea",     u"Wind",   u"Stone",    u"Carp"};
    return std::u16string(first[number % std::size(first)]) + u" " + second[number % std::size(second)];
}

// After 16 of them, every calling of every people has come.
RoleRecord MakeGuest(size_t number)
{
    constexpr RoleLook peoples[] = {{1, 1}, {2, 1}, {1, 2}, {2, 4}};
    constexpr uint8_t callings[] = {Warrior, Bowman, Mage, Poet};
    RoleLook look = peoples[number % 4];
    // The people changes with each number and the calling after every four, so guest 6 has the
    // third people and is a bowman.
    look.Job = callings[number / 4 % 4];
    look.Face = uint8_t(1 + number % 6);
    // 7 and 60 share no divisor, so the levels 1 to 60 all come once before one repeats. Guest 9
    // has 1 + 63 % 60 = 4.
    RoleRecord role = MakeRole(MakeName(number), uint8_t(1 + number * 7 % 60), look);
    role.Parts[AvatarPart::Head].Id = look.Face;
    role.Parts[AvatarPart::Top].Id = uint16_t(100 * (1 + number % 5) + 1 + number % 9); // hair and its colour
    return role;
}
}

// Head and Top are not set here, so MakeGuest adds them afterwards.
RoleRecord MakeRole(std::u16string name, uint8_t level, const RoleLook& look)
{
    RoleRecord role = {std::move(name), level, look};
    role.Parts[AvatarPart::RightHold].Id = 1;
    role.Parts[AvatarPart::Shoulder].Id = look.Job == Warrior;
    role.Parts[AvatarPart::Shield].Id = look.Job == Poet;
    role.Parts[AvatarPart::Back] = look.Job == Bowman ? AvatarPartLook{1, 2} : AvatarPartLook{};
    return role;
}

Figures MakeMeadowPeople()
{
    using namespace MeadowPlaces;
    Figures all;
    // Counted up before use, so the four get the types 1 to 4 in the order of this list.
    uint32_t type = 0;
    for (const glm::vec2& place : {Smith, Keeper, Jeweller, Trainer})
    {
        all.push_back(std::make_unique<PracticeNPC>(++type, place, SquareMiddle));
    }
    uint32_t id = FirstMonster;
    for (const glm::vec2& place : YoungWolves)
    {
        all.push_back(std::make_unique<PracticeMonster>(id++, PracticeMonster::Kind{1, 2, 60}, place));
    }
    for (const glm::vec2& place : Wolves)
    {
        all.push_back(std::make_unique<PracticeMonster>(id++, PracticeMonster::Kind{2, 5, 120}, place));
    }
    all.push_back(std::make_unique<PracticePerson>(Lin, MakeRole(u"Lin", 12, {2, 1, Mage, 2}), PondWalk[0], Arrival));
    // He stands at the first point already. His way therefore begins with the second and ends with
    // the first, which closes the round.
    all.back()->Way.assign(std::begin(PondWalk) + 1, std::end(PondWalk));
    all.back()->Way.push_back(PondWalk[0]);
    all.push_back(
        std::make_unique<PracticePerson>(Mei, MakeRole(u"Mei", 18, {2, 4, Poet, 3}), StandingPlayer, Arrival));
    return all;
}

// They talk in groups of three, far enough from each other that their names can be read. Every fifth visits the next
// group now and then.
Figures MakeCrowd(size_t count)
{
    constexpr size_t together = 3, visitors = 5;
    constexpr float squareRadius = 7, groupRadius = 1.5f, goldenAngle = 2.39996f;
    // Rounded up, so 7 people make 3 groups. At least 2 keeps the divisions below from zero and
    // gives a visitor another group to go to.
    const size_t groups = std::max<size_t>((count + together - 1) / together, 2);
    const auto getMiddle = [&](size_t group)
    {
        // The root spreads the groups evenly over the area of the square instead of crowding them
        // in its middle. With 2 groups the distances are 3.5 and about 6.06.
        const float distance = squareRadius * std::sqrt((float(group % groups) + 0.5f) / float(groups));
        return SquareMiddle + distance * GetDirection(float(group % groups) * goldenAngle);
    };
    Figures all;
    for (size_t i = 0; i < count; ++i)
    {
        const size_t group = i / together;
        const glm::vec2 middle = getMiddle(group);
        const glm::vec2 seat = groupRadius * GetDirection(glm::two_pi<float>() * float(i % together) / together);
        all.push_back(std::make_unique<PracticePerson>(FirstGuest + uint32_t(i), MakeGuest(i), middle + seat, middle));
        if (i % visitors == visitors - 1)
        {
            // Seats lie at 0, 120 and 240 degrees. The opposite of a seat falls between two seats
            // of the other group, so the visitor does not stand on anyone there. Then he goes back
            // to his own.
            all.back()->Way = {getMiddle(group + 1) - seat, middle + seat};
            // From 2000 to 5600 by group, so that visitors of neighbouring groups do not set out
            // in step.
            all.back()->Rest = 2000 + uint32_t(group) % 7 * 600;
        }
    }
    return all;
}
