#include "practice/People.h"

#include "practice/MeadowPlaces.h"

#include <cmath>
#include <glm/gtc/constants.hpp>

using Figures = std::vector<std::unique_ptr<PracticeFigure>>;

namespace
{
constexpr uint8_t Warrior = 1, Bowman = 2, Mage = 4, Poet = 8;
constexpr uint8_t Callings[] = {Warrior, Bowman, Mage, Poet};

// Roles keep their number, while their objects get others.
constexpr uint32_t FirstMonster = 3001, Lin = 4001, Mei = 4002, FirstGuest = 5001, RolesFrom = 600'000;

constexpr glm::vec2 SquareMiddle(0, 0);

struct People
{
    uint8_t Race, Sex;
};
constexpr People Peoples[] = {{1, 1}, {1, 2}, {2, 1}, {4, 2}};

// Number counts through their looks.
std::unique_ptr<PracticePerson> MakePerson(uint32_t id, std::u16string name, uint8_t level, const People& people,
                                           uint8_t job, size_t number, const glm::vec2& place,
                                           const glm::vec2& lookedAt)
{
    auto person = std::make_unique<PracticePerson>(id, place, lookedAt);
    person->RoleId = RolesFrom + id;
    person->Role = {
        std::move(name), level, {people.Sex, people.Race, job, uint8_t(1 + number % 6)}, GetFirstClothes(job)};
    person->Role.Parts[AvatarPart::Head].Id = uint16_t(1 + number % 6);
    person->Role.Parts[AvatarPart::Top].Id = uint16_t(100 * (1 + number % 5) + 1 + number % 9); // hair and its colour
    return person;
}

// No two are the same before all of them have come.
std::u16string MakeName(size_t number)
{
    constexpr const char16_t* first[] = {u"Quiet", u"Red",  u"Little",   u"Swift", u"Old",    u"Merry", u"Grey",
                                         u"Wild",  u"Jade", u"Northern", u"Lucky", u"Silver", u"Young"};
    constexpr const char16_t* second[] = {u"Heron",   u"Willow", u"Cloud 云", u"Plum",    u"River", u"Fox",
                                          u"Lantern", u"Pine",   u"Crane",    u"Moon 月", u"Reed",  u"Tiger",
                                          u"Tea",     u"Wind",   u"Stone",    u"Carp"};
    return std::u16string(first[number % std::size(first)]) + u" " + second[number % std::size(second)];
}
}

AvatarParts GetFirstClothes(uint8_t job)
{
    AvatarParts parts;
    parts[AvatarPart::RightHold].Id = 1;
    parts[AvatarPart::Shoulder].Id = job == Warrior;
    parts[AvatarPart::Shield].Id = job == Poet;
    parts[AvatarPart::Back] = job == Bowman ? AvatarPartLook{1, 2} : AvatarPartLook{};
    return parts;
}

Figures MakeMeadowPeople()
{
    using namespace MeadowPlaces;
    Figures all;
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
    all.push_back(MakePerson(Lin, u"Lin", 12, Peoples[1], Mage, 1, PondWalk[0], PondWalk[1]));
    all.back()->Way.assign(std::begin(PondWalk) + 1, std::end(PondWalk));
    all.back()->Way.push_back(PondWalk[0]);
    all.push_back(MakePerson(Mei, u"Mei", 18, Peoples[3], Poet, 2, StandingPlayer, Arrival));
    return all;
}

// They stand in groups of four. To each group belongs one who walks on to the next.
Figures MakeCrowd(size_t count)
{
    constexpr size_t together = 5;
    constexpr float squareRadius = 6.5f, groupRadius = 1.3f, goldenAngle = 2.39996f;
    const size_t groups = (count + together - 1) / together;
    const auto getGroup = [&](size_t number)
    {
        const size_t group = number % groups;
        const float angle = float(group) * goldenAngle;
        return SquareMiddle + squareRadius * std::sqrt((float(group) + 0.5f) / float(groups)) *
                                  glm::vec2(std::sin(angle), std::cos(angle));
    };
    Figures all;
    for (size_t i = 0; i < count; ++i)
    {
        const size_t group = i / together, seat = i % together;
        const float angle = glm::two_pi<float>() * float(seat) / together + float(group);
        const glm::vec2 offset = groupRadius * glm::vec2(std::sin(angle), std::cos(angle));
        const glm::vec2 middle = getGroup(group);
        all.push_back(MakePerson(FirstGuest + uint32_t(i), MakeName(i), uint8_t(1 + i * 7 % 60), Peoples[i % 4],
                                 Callings[i / 4 % 4], i, middle + offset, middle));
        if (seat == together - 1)
        {
            all.back()->Way = {getGroup(group + 1) + offset, middle + offset};
            all.back()->Rest = 2000 + uint32_t(group) % 7 * 600;
        }
    }
    return all;
}
