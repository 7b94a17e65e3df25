/*
 * Writes small tables into a temporary game folder, builds the object tables from them and
 * compares what their lookups answer. The first test has several scenes claim the same type
 * numbers, so that the order of the scenes decides, and it differs for monsters and NPCs. The
 * second asks the experience and name height tables for keys inside and outside their rows. In
 * both, the files have to be written before the table under test is constructed, because it gets
 * no arguments and is asked right away.
 */
#include "core/config/ClientConfig.h"
#include "Lib_Base/Inc/Format.h"
#include "logic/world/object/ExpEnergy.h"
#include "logic/world/object/GameObjectInfoRegistry.h"
#include "logic/world/object/PlayerNameHeight.h"
#include "tests/GameFolder.h"

#include <gtest/gtest.h>

TEST(GameObjectInfoRegistry, ScenesSettleTypesInTheirOrder)
{
    GameFolder folder;
    const std::string texts = ClientConfig::Instance().GetLocalizationPath() + "Scene/";
    // The order of the maps is the order in which the scenes count, so Hill comes before Sea. The
    // map without a name stands between them to show that it does not end the list.
    folder.Write(texts + "SceneMap.xml", "<Maps><Map Name='Hill'/><Map/><Map Name='Sea'/><Map Name='Lost'/></Maps>");
    folder.Write(texts + "Hill/Monster.Xml",
                 "<Localization><Monster Name='Wolf' ShowName='狼'/><Monster ShowName='?'/></Localization>");
    folder.Write(texts + "Sea/Monster.Xml", "<Localization><Monster Name='Shark' ShowName='Shark'/></Localization>");
    folder.Write(texts + "Hill/NPC.Xml",
                 "<Localization><NPC Name='Han' ShowName='Old Han' DesigName='Smith' Talk='Hot!'/></Localization>");
    folder.Write(texts + "Sea/NPC.Xml", "<Localization><NPC Name='Lan' ShowName='Young Lan'/></Localization>");

    // Wolf is complete, Ghost has no text in Hill/Monster.Xml, and the last entry has a text but
    // no type, which must not make it type 0.
    folder.Write("GameObjects/Hill/MonsterType.xml", R"(<MonsterInfo>
        <Monster Type="7" Name="Wolf">
            <FileName>Monster_WOLF.idx</FileName><FaceImg>Wolf.DDS</FaceImg><NameHeight>1.5</NameHeight>
            <Scale>2</Scale><CRange>4</CRange><ShowType>3</ShowType>
            <AabbMinY>0.25</AabbMinY><AabbMaxX>1</AabbMaxX><AabbMaxY>0.75</AabbMaxY>
            <Model IsAvatar="0" Tribe="2" BodyID="9"/>
        </Monster>
        <Monster Type="8" Name="Ghost"/>
        <Monster Name="Wolf"/>
    </MonsterInfo>)");
    // Type 7 is claimed a second time here and must stay the wolf of Hill. Type 9 is new and is
    // described by the parts of an avatar instead of a file.
    folder.Write("GameObjects/Sea/MonsterType.xml", R"(<MonsterInfo>
        <Monster Type="7" Name="Shark"/>
        <Monster Type="9" Name="Shark"><Model IsAvatar="1" Tribe="3" Work="4" BodyID="5" ShieldLevel="6"/></Monster>
    </MonsterInfo>)");
    // The root has another name than MonsterInfo, so type 10 must not be taken from it, although
    // its entry looks complete.
    folder.Write("GameObjects/Lost/MonsterType.xml", "<Others><Monster Type='10' Name='Wolf'/></Others>");
    folder.Write("GameObjects/Hill/NPC.xml", R"(<NPCInfo>
        <NPC Type="7" Name="Han"><FileName>han.idx</FileName><Range>3</Range><TalkID>6</TalkID></NPC></NPCInfo>)");
    // This entry gives neither a file nor a TalkID. As the later scene only adds to an NPC type,
    // both must remain from Hill, while name and range become those of Sea.
    folder.Write("GameObjects/Sea/NPC.xml", R"(<NPCInfo>
        <NPC Type="7" Name="Lan"><Range>5</Range></NPC></NPCInfo>)");

    const GameObjectInfoRegistry types;
    const CfgMonsterInfo* wolf = types.FindMonsterInfo(7);
    ASSERT_TRUE(wolf);
    EXPECT_EQ(wolf->Name, "Wolf"); // the first scene has settled it
    EXPECT_EQ(wolf->ShownName, u"狼");
    EXPECT_EQ(wolf->FaceImg, "wolf.dds");
    EXPECT_EQ(wolf->ShowType, 3);
    EXPECT_EQ(wolf->Range, 4);
    // File names are compared in lower case, whatever the table writes.
    EXPECT_EQ(wolf->Model.ModelFile.Get(), "monster_wolf.idx");
    EXPECT_EQ(wolf->Model.Kind, HVObjectDesc::NormalModel);
    // With IsAvatar at 0 the BodyID of 9 must not reach the parts.
    EXPECT_EQ(wolf->Model[AvatarPart::Body].Id, 0);
    EXPECT_EQ(wolf->Model.NameHeight, 1.5f);
    // (0.25 + 0.75) / 2 is 0.5, and the scale of 2 makes it 1.0.
    EXPECT_EQ(wolf->Model.BodyHeight, 1.0f); // the middle of its box, as large as it is shown

    const CfgMonsterInfo* shark = types.FindMonsterInfo(9);
    ASSERT_TRUE(shark);
    EXPECT_EQ(shark->Model.Kind, 3u);
    EXPECT_EQ(shark->Model.SubKind, 4u);
    EXPECT_EQ(shark->Model[AvatarPart::Body].Id, 5);
    EXPECT_EQ(shark->Model[AvatarPart::Shield].Level, 6);
    for (uint32_t type : {0, 8, 10}) // without a type, a text, or the right file
    {
        EXPECT_FALSE(types.FindMonsterInfo(type)) << type;
    }

    const CfgNPCInfo* lan = types.FindNPCInfo(7);
    ASSERT_TRUE(lan);
    EXPECT_EQ(lan->ShownName, u"Young Lan"); // the last scene says more of the same type
    EXPECT_EQ(lan->Range, 5);
    EXPECT_EQ(lan->TalkID, 6u);
    EXPECT_EQ(lan->Model.ModelFile.Get(), "han.idx");
    EXPECT_EQ(types.FindNPCTypeByName("Lan"), 7);
    // Wolf is the name of a monster, and the answer for a name that no NPC has is -1.
    EXPECT_EQ(types.FindNPCTypeByName("Wolf"), -1);
    // The text of Han can still be found by his name, although Lan has taken over his type.
    ASSERT_TRUE(types.GetLocalName("Han"));
    EXPECT_EQ(types.GetLocalName("Han")->DesigName, u"Smith");
}

TEST(ObjectTables, AnswerForWhatTheyLack)
{
    GameFolder folder;
    std::string rows;
    // One row more than the 100 levels that count: level 101 would have 1010, but the test expects
    // 1000 for it.
    for (int level = 1; level <= 101; ++level)
    {
        rows += Format("<Level NextExp='%d'/>", level * 10);
    }
    folder.Write(ClientConfig::Instance().GetSysSettingsPath() + "ExpEnergy.xml",
                 "<ExpEnergy>" + rows + "</ExpEnergy>");
    folder.Write("GameObjects/AvatarBase/PlayerNameHeight.xml",
                 "<T><PlayerNameHeight AvatarTribe='1' AvatarWork='2' NameHeight='2.5'/></T>");
    const ExpEnergy levels;
    // Pairs of a level and its answer. Levels outside 1 to 100 get the number of level 100,
    // including 0, which must not reach in front of the first row.
    const uint32_t expected[][2] = {{1, 10}, {100, 1000}, {0, 1000}, {101, 1000}, {UINT32_MAX, 1000}};
    for (auto [level, exp] : expected)
    {
        EXPECT_EQ(levels.GetLevelExp(level), exp) << level;
    }
    const PlayerNameHeight heights;
    EXPECT_EQ(heights.GetHeight(1, 2), 2.5f);
    // Tribe and work must both match, and -1 says that there is no such row.
    EXPECT_EQ(heights.GetHeight(1, 3), -1.0f);
    EXPECT_EQ(heights.GetHeight(2, 2), -1.0f);
}
