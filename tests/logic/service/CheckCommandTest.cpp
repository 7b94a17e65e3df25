/*
 * Checks the yes or no answers that CheckThing gives about a thing, with or without a second thing
 * or a number to compare it with. The fixture writes small tables into the game folder and has the
 * managers read them, so that the ids used here have a kind. MakeSword and MakeItem then build
 * things from records, and a single table of questions runs over them.
 */
#include "core/config/ClientConfig.h"
#include "Lib_Base/Inc/Format.h"
#include "Lib_Base/Inc/XMLBase.h"
#include "logic/service/BijouBesetInfo.h"
#include "logic/service/CheckCommand.h"
#include "logic/thing/Thing.h"
#include "logic/thing/ThingAttributeManager.h"
#include "tests/GameFolder.h"

#include <gtest/gtest.h>

using enum CheckCmdType;

namespace
{
constexpr uint32_t Potion = 8001, AnyGems = 8120, RedGems = 8121, Ruby = 9201, FineRuby = 9202, Topaz = 9401,
                   Sword = 20001, Ring = 20040;

// A sword with so many holes, and gems in those that are marked.
std::unique_ptr<Thing> MakeSword(uint8_t holes, const char* gems = "")
{
    EquipmentRecord piece;
    piece.Id = Sword;
    piece.SlotNum = holes;
    for (size_t hole = 0; gems[hole]; ++hole)
    {
        // Another letter, as the '-' in "r-r", leaves its hole empty. The numbers are those of
        // rows in AppendAttribute.
        piece.Slots[hole].BijouAttribId = gems[hole] == 'r' ? 1201 : gems[hole] == 't' ? 1401 : 0;
    }
    return Thing::Create(piece);
}

std::unique_ptr<Thing> MakeItem(uint32_t id)
{
    ItemRecord item;
    item.Id = id;
    // A ruby, 9201, gets 1201 * 10 + 300,000 = 312,010: the same 1201 that MakeSword puts into a
    // hole, so a loose gem and a set one can be compared.
    item.SpecialFlag = id == Potion ? 0 : (id - 8000) * 10 + 300'000;
    return Thing::Create(item);
}

class CheckCommandTest : public testing::Test
{
protected:
    CheckCommandTest()
    {
        Write("ItemBaseAttribute", R"(<A ID="8001" ItemType="1"/><A ID="9201" ItemType="200"/>
            <A ID="9202" ItemType="200"/><A ID="9401" ItemType="200"/>
            <A ID="8120" ItemType="201" SpecialValue="100000000"/>
            <A ID="8121" ItemType="201" SpecialValue="112010000"/>)");
        Write("EquipBaseAttribute", R"(<A ID="20001" EquipType="1"/>)");
        // Matching holds 1 and 2 for the rubies but only 1 for the topaz, which is what sets them
        // apart when BijouAllowed is asked with 2.
        Write("AppendAttribute", R"(<A ID="1201" Type="2" Matching="1,2"/><A ID="1202" Type="2" Matching="1,2"/>
            <A ID="1401" Type="4" Matching="1"/>)");
        // Reads the files written above, so it must come after them.
        ThingAttributeManager::BeginAnew().SetUp();
        XMLBase drills;
        // Row 3 is for the third hole and row 4 for the fourth: a sword with two holes takes 8111
        // next.
        drills.Parse(R"(<T><RelateAperture><A ApertureIndex="3" DrillItemID="8111"/>
            <A ApertureIndex="4" DrillItemID="8114"/></RelateAperture></T>)",
                     "drills");
        BijouBesetInfo::BeginAnew().Read(drills);
    }
    ~CheckCommandTest() override
    {
        // These are shared by the whole program and would otherwise be seen by later tests.
        ThingAttributeManager::Destroy();
        BijouBesetInfo::Destroy();
    }

private:
    void Write(const std::string& name, const std::string& rows) const
    {
        Folder.Write(ClientConfig::Instance().GetSysSettingsPath() + "Thing/" + name + ".xml", "<T>" + rows + "</T>");
    }

    GameFolder Folder;
};
}

TEST_F(CheckCommandTest, EachQuestionHasItsAnswer)
{
    // These own the things that the cases only point to. gap has a free hole between two gems, and
    // soul has its gem in the fourth hole alone.
    const auto potion = MakeItem(Potion), ruby = MakeItem(Ruby), fineRuby = MakeItem(FineRuby), topaz = MakeItem(Topaz),
               anyGems = MakeItem(AnyGems), redGems = MakeItem(RedGems), plain = MakeSword(0), two = MakeSword(2, "r"),
               three = MakeSword(3, "rrr"), gap = MakeSword(4, "r-r"), full = MakeSword(4, "rrr"),
               soul = MakeSword(4, "---r");
    // The fourth hole stands apart: full counts as having three gems though it is empty there, and
    // the ruby in soul is no match for another. Values that name no question get no for an answer.
    const struct
    {
        CheckCmdType Question;
        const Thing* Asked;
        CheckOperand Other;
        bool Answer;
    } cases[] = {
        {AnyItem, potion.get(), {}, true},
        {AnyItem, plain.get(), {}, false},
        {AnyItem, nullptr, {}, false},
        {AnyEquipment, plain.get(), {}, true},
        {AnyEquipment, potion.get(), {}, false},
        {Bijou, ruby.get(), {}, true},
        {Bijou, potion.get(), {}, false},
        {Formula, anyGems.get(), {}, true},
        {PlayerRestoreHp, potion.get(), {}, true},
        {PlayerRestoreMp, potion.get(), {}, false},
        {BijouUnderFormula, anyGems.get(), ruby.get(), true},
        {BijouUnderFormula, anyGems.get(), fineRuby.get(), false}, // of another level
        {BijouUnderFormula, anyGems.get(), two.get(), false},
        {BijouUnderFormula, redGems.get(), ruby.get(), true},
        {BijouUnderFormula, redGems.get(), topaz.get(), false},
        {EquipWithBijou, plain.get(), {}, false},
        {EquipWithBijou, two.get(), {}, true},
        {EquipWithBijou, soul.get(), {}, true},
        {EquipWithCavity, plain.get(), {}, false},
        {EquipWithCavity, two.get(), {}, true},
        {EquipWithHideCavity, three.get(), {}, false},
        {EquipWithHideCavity, gap.get(), {}, true},
        {ItemUpdateHide, potion.get(), {}, false},
        {CavityItem, two.get(), 8111u, true},
        {CavityItem, two.get(), 8110u, false},
        {CavityItem, three.get(), 8114u, false}, // only the soul's is left
        {BijouAllowed, ruby.get(), 2u, true},
        {BijouAllowed, topaz.get(), 2u, false},
        {EquipWithThreeBijou, two.get(), {}, false},
        {EquipWithThreeBijou, three.get(), {}, true},
        {EquipWithThreeBijou, gap.get(), {}, false},
        {EquipWithThreeBijou, full.get(), {}, true},
        {EquipSameBijou, fineRuby.get(), two.get(), true},
        {EquipSameBijou, topaz.get(), two.get(), false},
        {EquipSameBijou, ruby.get(), soul.get(), false}, // which is no plain hole
        {CheckCmdType(25), potion.get(), {}, false},
        {CheckCmdType(UINT32_MAX), plain.get(), {}, false},
    };
    for (const auto& [question, asked, other, answer] : cases)
    {
        EXPECT_EQ(CheckThing(question, asked, other), answer)
            << Format("%u of %u", uint32_t(question), asked ? asked->GetId() : 0);
    }
}
