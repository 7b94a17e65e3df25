/*
 * Checks how a role's sex, race and job become a model key, and what RoleAvatarConfig reads from
 * its two XML files. The second test writes both files into a GameFolder before it builds the
 * config, then looks entries up by tribe and work or by tribe and hair style.
 */
#include "Show/object/RoleAvatarConfig.h"
#include "tests/GameFolder.h"

#include <gtest/gtest.h>

TEST(RoleAvatarConfigTest, RolesHaveTheirModels)
{
    constexpr struct
    {
        RoleLook Role;
        // The first number comes from sex and race together, the second from the job: 1, 2, 4 and
        // 8 give 1 to 4. What fits no case gives 5, as {2, 2, 1} does for its first number.
        RoleModelKey Key;
    } roles[] = {
        {{1, 1, 1}, {1, 1}}, {{2, 1, 2}, {2, 2}}, {{1, 2, 4}, {3, 3}},  {{2, 4, 8}, {4, 4}},
        {{2, 2, 1}, {5, 1}}, {{1, 4, 1}, {5, 1}}, {{1, 1, 16}, {1, 5}}, {{0, 0, 0}, {5, 5}},
    };
    for (const auto& [role, key] : roles)
    {
        EXPECT_EQ(MakeRoleModelKey(role), key) << int(role.Sex) << int(role.Race) << int(role.Job);
    }
}

TEST(RoleAvatarConfigTest, KnowsHowNewRolesLook)
{
    GameFolder folder;
    folder.Write(
        "GameObjects/AvatarBase/AvatarMax.xml",
        "<AvatarMax>"
        "<RoleAvatar Tribe='1' Work='1' BodyID='9'/>"
        "<RoleAvatar Tribe='1' Work='1' BodyID='1' TopID='70000' ShieldLevel='3' ActionID='7' ActionEndID='8'/>"
        "<RoleAvatar Tribe='4' Work='2' HeadID='2'/>"
        "</AvatarMax>");
    folder.Write("GameObjects/AvatarBase/SpecialHeadConfig.xml",
                 "<SpecialHeadConfig><SpecialHair Tribe='3' HairStyle='5'/></SpecialHeadConfig>");
    const RoleAvatarConfig config;
    const RoleAvatarConfig::Avatar* warrior = config.FindAvatarMax({1, 1});
    ASSERT_TRUE(warrior);
    AvatarParts parts;
    // Two entries name tribe 1 and work 1; the later one, with BodyID 1, is found.
    parts[AvatarPart::Body].Id = 1;
    // 70000 - 65536 = 4464.
    parts[AvatarPart::Top].Id = 4464; // the low bits
    parts[AvatarPart::Shield].Level = 3;
    EXPECT_EQ(warrior->Look, BuildRoleDesc({.Sex = 1, .Race = 1, .Job = 1}, parts));
    EXPECT_EQ(warrior->EntryAction, 7u);
    EXPECT_EQ(config.FindAvatarMax({4, 2})->IdleAction, 8u) << "as the one before";
    EXPECT_FALSE(config.FindAvatarMax({2, 1}));
    EXPECT_TRUE(config.FindSpecialHead(3, 5));
    EXPECT_FALSE(config.FindSpecialHead(1, 5));
}
