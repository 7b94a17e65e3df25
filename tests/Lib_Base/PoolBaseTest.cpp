/*
 * Checks which memory a pooled class gets: a freed slot is used again for the same class, but the
 * memory of a larger derived class does not become a slot.
 */
#include "Lib_Base/Inc/PoolBase.h"

#include <gtest/gtest.h>
#include <memory>
#include <set>
#include <string>
#include <vector>

namespace
{
struct Monster : PoolBase<Monster, 4>
{
    explicit Monster(int number) : Name("a monster with a long name, number " + std::to_string(number)) {}
    // Virtual, so that deleting a Boss through a Monster pointer runs the right destructor and
    // passes on the size of a Boss.
    virtual ~Monster() = default;
    std::string Name;
};

struct Boss : Monster
{
    using Monster::Monster;
    char Strength[64] = {};
};
}

TEST(PoolBase, GivesBackWhileOthersAreWalked)
{
    std::vector<std::unique_ptr<Monster>> all;
    std::set<const Monster*> places;
    for (int i = 0; i < 10; ++i)
    {
        all.push_back(std::make_unique<Monster>(i));
        places.insert(all.back().get());
    }
    for (auto& monster : all)
    {
        if (monster->Name.ends_with('3') || monster->Name.ends_with('7'))
        {
            const Monster* place = monster.get();
            monster.reset();
            // The name of number 70 ends in 0, so 3 and 7 turn into 0 in the row of last digits
            // below.
            monster = std::make_unique<Monster>(70);
            EXPECT_EQ(monster.get(), place);
        }
    }
    std::string ends;
    for (const auto& monster : all)
    {
        ends += monster->Name.back();
        places.insert(monster.get());
    }
    EXPECT_EQ(ends, "0120456089");
    // Still ten, since the replacements brought no new address.
    EXPECT_EQ(places.size(), 10u);
}

TEST(PoolBase, ALargerClassDoesNotFillASlot)
{
    std::unique_ptr<Monster> monster = std::make_unique<Monster>(1);
    std::unique_ptr<Monster> boss = std::make_unique<Boss>(2);
    const Monster* place = monster.get();
    monster.reset();
    // The boss goes last, so its memory would be a likely next choice if the pool had kept it.
    boss.reset();
    EXPECT_EQ(std::make_unique<Monster>(3).get(), place);
}

#ifdef __SANITIZE_ADDRESS__
TEST(PoolBase, TheSanitizerSeesAUseAfterTheEnd)
{
    auto* monster = new Monster(1);
    delete monster;
    // The sanitizer gives this name to memory that was marked by hand, as a pool has to do with a
    // freed slot.
    EXPECT_DEATH(puts(monster->Name.c_str()), "use-after-poison");
}
#endif
