/*
 * Writes a small table of hit texts and checks which text, lane and color each kind of hit puts
 * over its target. ShowHit looks up the row by attacker, skill, target and hit, and the result
 * comes back through the float text listener, which keeps it in Last. The message texts are loaded
 * first, since rows with a type text take their words from them.
 */
#include "Lib_Base/Inc/MessageTextManager.h"
#include "logic/world/effect/FightInfoConfig.h"
#include "logic/world/effect/FloatText.h"
#include "tests/logic/world/object/ObjectsTest.h"

namespace
{
// Compared as a whole, so a wrong lane or color fails a case just as a wrong text does.
struct Written
{
    bool operator==(const Written&) const = default;
    std::u16string Text;
    FloatTextLane Lane;
    uint32_t Color;
};

class FightInfoConfigTest : public ObjectsTest, protected IFloatTextEvent
{
protected:
    void OnFloatText(const GameObject&, std::u16string_view text, FloatTextLane lane, uint32_t color) override
    {
        Last = {std::u16string(text), lane, color};
    }
    // Empty when nothing was written, which is the expected result for some hits.
    std::optional<Written> Last;
};
}

TEST_F(FightInfoConfigTest, WritesEachHitAsTheTableSays)
{
    const std::string texts = ClientConfig::Instance().GetLocalizationPath();
    Folder.Write(texts + "Text/Message.xml",
                 "<Texts><Text name='Critical' string='Hard '/><Text name='Miss' string='Miss'/>"
                 "<Text name='Dodge' string='Dodge'/></Texts>");
    MessageTextManager::Instance().LoadAll(texts);
    // ObjectType is a set of bits: 5 is 4 + 1 and covers the wolf and the player himself, but not
    // Lin with 2. Of two rows that fit the same hit the first holds, so the critical hit zooms as
    // Pos 2 says. Colors are hexadecimal with or without 0x.
    Folder.Write(ClientConfig::Instance().GetSysSettingsPath() + "Skill/FightInfo.xml", R"(<Table>
        <All ObjectType="511">
            <Skills SkillType="1">
                <Target ObjectType="5">
                    <Hit HitType="0" DamageType="0" Positive="0" Pos="2" TypeText="1" TypeColor="ff000001"
                         ValueText="1" ValueColor="0xFF000002" Sign="1"/>
                    <Hit HitType="0" DamageType="0" Positive="0" Pos="0"/>
                    <Hit HitType="1" DamageType="0" Positive="1" ValueText="1" ValueColor="FF000003" Sign="1"/>
                    <Hit HitType="1" DamageType="0" Positive="0" ValueText="1" ValueColor="FF000004"/>
                    <Hit HitType="2" DamageType="0" Positive="0" Pos="1" TypeText="1" TypeColor="FF000005"/>
                    <Hit HitType="3" DamageType="0" Positive="0"/>
                    <Hit DamageType="1" Positive="0" ValueText="1"/>
                </Target>
                <Target><Hit HitType="1" DamageType="0" Positive="0" ValueText="1"/></Target>
            </Skills>
            <Plain SkillType="0">
                <Target ObjectType="4"><Hit HitType="1" DamageType="0" Positive="0" ValueText="1"/></Target>
            </Plain>
        </All>
        <Lin ObjectType="2">
            <Plain SkillType="0">
                <Target ObjectType="4"><Hit HitType="1" DamageType="0" Positive="0" ValueText="1" ValueColor="9"/></Target>
            </Plain>
        </Lin>
    </Table>)");
    FightInfoConfig table;
    table.SetUp();
    FloatTextList::Instance().Add(this);
    BringMonster(Wolf);
    BringPlayer(Lin);
    using enum SkillHit::Kind;
    using enum FloatTextLane;
    // Sign='1' turns 120 into -120 and a gain of 30 into +30. The last flag, not the sign of the
    // value, picks the Positive row: INT32_MIN comes without it and takes the row with 0. Its
    // magnitude, 2147483648, does not fit into int32_t and has to be formed in a wider or unsigned
    // type. A missed blow reads Dodge when the player is the target, and a row without TypeText
    // and ValueText writes nothing.
    const struct
    {
        SkillHit Hit;
        std::optional<Written> Expected;
    } hits[] = {
        {{Wolf, Critical, 120}, Written{u"Hard -120", Zooming, 0xFF000002}},
        {{Wolf, Normal, -30, 0, false, false, true}, Written{u"+30", Rising, 0xFF000003}},
        {{Wolf, Normal, INT32_MIN}, Written{u"2147483648", Rising, 0xFF000004}},
        {{Wolf, Missed, 0, 1}, Written{u"Miss", Sliding, 0xFF000005}},
        {{Self, Missed, 0}, Written{u"Dodge", Sliding, 0xFF000005}},
        {{Wolf, Immune, 0}, {}},
        {{Wolf, Normal, 7, 1}, {}},
        {{Lin, Normal, 7}, {}},
        {{Wolf, Normal, 7, 0, false, true}, Written{u"7", Rising, 0}}, // the larger set of attackers holds
        {{Wolf, SkillHit::Kind(9), 7}, {}},
    };
    for (const auto& [hit, expected] : hits)
    {
        // Otherwise the text of the hit before would pass for that of a silent one.
        Last.reset();
        table.ShowHit(Objects.FindObject(Lin), *Objects.FindObject(hit.Target), hit);
        EXPECT_EQ(Last, expected) << &hit - &hits[0].Hit;
    }
}
