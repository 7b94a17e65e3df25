/*
 * Checks what the XML reader makes of well-formed, careless, damaged and very large files. Load
 * writes the text to a.xml and reads it with File, and Show turns the elements that were kept into
 * one line, so that whole trees compare as strings. A Load that returns false does not mean an
 * empty tree: what was read before the damage stays, and several tests check both.
 */
#include "Lib_Base/Inc/XMLBase.h"
#include "tests/GameFolder.h"

#include <gtest/gtest.h>

namespace
{
class XMLBaseTest : public testing::Test
{
protected:
    // Whether all of it is read.
    bool Load(std::string_view content)
    {
        Folder.Write("a.xml", std::string(content));
        return File.Load("a.xml");
    }

    // The elements as the parser has them, each as name[attribute=value](elements in it).
    std::string Show() const { return Show(File.GetRoots()); }

    // Goes down into each row by calling itself. Text between elements is not shown, and an
    // element without others in it gets no round brackets.
    static std::string Show(const std::vector<XMLRow>& rows)
    {
        std::string shown;
        for (const XMLRow& row : rows)
        {
            shown += row.GetName();
            for (auto [name, value] : row.GetAttributes())
            {
                shown.append("[").append(name).append("=").append(value).append("]");
            }
            std::string inside = Show(row.GetRows());
            shown += inside.empty() ? "" : "(" + inside + ")";
        }
        return shown;
    }

    GameFolder Folder;
    XMLBase File;
};
}

TEST_F(XMLBaseTest, RowsReadTheirFields)
{
    enum class Kind : uint8_t
    {
        None,
        Boss
    };
    // The defaults differ from what the file gives, so a field that Read leaves alone is noticed.
    struct Monster
    {
        int32_t Id = -1;
        uint8_t Level = 7;
        uint32_t Color = 0;
        float Scale = 1;
        double Experience = 0;
        bool Shown = true, Fights = false;
        Kind Sort = Kind::None;
        std::string File;
        std::u16string Name;
        std::array<int16_t, 3> Place = {9, 9, 9};
        std::vector<int32_t> Skills;
        std::vector<float> Values;
    } monster;
    // Most fields are attributes, but Experience and File are elements inside the row; Read finds
    // both by name.
    ASSERT_TRUE(Load("<Info><Boss Type=' 12' Level='260' Color='0xFF00ff80' Scale='1.5f' Shown='0' Fights='1' Sort='1' "
                     "Name='狼 &amp; 😀\nhowls' Place='-1,,3,4' Skills='5,6' Values='0.5,2'>"
                     "<Experience> 3000000001 </Experience><File>\n wolf.idx </File></Boss><Boss Type='x'/></Info>"));
    XMLRow row = File.GetRows("Boss")[0];
    // The list is complete before the loop body first runs, so all fields are read even if one of
    // them fails.
    for (bool given :
         {row.Read("Type", monster.Id), row.Read("Level", monster.Level), row.Read("Color", monster.Color),
          row.Read("Scale", monster.Scale), row.Read("Experience", monster.Experience),
          row.Read("Shown", monster.Shown), row.Read("Fights", monster.Fights), row.Read("Sort", monster.Sort),
          row.Read("File", monster.File), row.Read("Name", monster.Name), row.Read("Place", monster.Place),
          row.Read("Skills", monster.Skills), row.Read("Values", monster.Values)})
    {
        EXPECT_TRUE(given);
    }
    EXPECT_EQ(monster.Id, 12);
    // 260 does not fit into a byte and keeps its low eight bits: 260 - 256 = 4.
    EXPECT_EQ(monster.Level, 4);
    EXPECT_EQ(monster.Color, 0xFF00FF80);
    EXPECT_EQ(monster.Scale, 1.5f);
    EXPECT_EQ(monster.Experience, 3000000001);
    EXPECT_FALSE(monster.Shown);
    EXPECT_TRUE(monster.Fights);
    EXPECT_EQ(monster.Sort, Kind::Boss);
    EXPECT_EQ(monster.File, "wolf.idx");
    // The line break stays as it is, where standard XML would turn one in an attribute into a
    // blank.
    EXPECT_EQ(monster.Name, u"狼 & 😀\nhowls");
    // The gap leaves the 9 that was there, and the fourth number is beyond the array and dropped.
    EXPECT_EQ(monster.Place, (std::array<int16_t, 3>{-1, 9, 3}));
    EXPECT_EQ(monster.Skills, (std::vector{5, 6}));
    EXPECT_EQ(monster.Values, (std::vector{0.5f, 2.f}));

    EXPECT_FALSE(row.Read("None", monster.Id));
    // Text that is no number counts like a missing field: Read returns false and the variable
    // keeps its value.
    EXPECT_FALSE(File.GetRows()[1].Read("Type", monster.Id));
    EXPECT_EQ(monster.Id, 12);
}

TEST_F(XMLBaseTest, RowsHoldRows)
{
    ASSERT_TRUE(Load("<!-- x --><A><Map ID='1'><Pos/>text<Way/></Map><Npc/><Map ID='2'/></A><B/>"));
    EXPECT_EQ(Show(), "A(Map[ID=1](PosWay)NpcMap[ID=2])B");
    // The Map elements lie inside A, so GetRows finds them there, while GetRoots looks at the top
    // level only.
    EXPECT_EQ(Show(File.GetRows("Map")), "Map[ID=1](PosWay)Map[ID=2]");
    EXPECT_EQ(Show(File.GetRoots("B")), "B");
    EXPECT_TRUE(File.GetRoots("Map").empty());
}

TEST_F(XMLBaseTest, ReadsEachEncodingAsUtf8)
{
    // The bytes count more than the declaration: the third text is UTF-8 though it says GB2312,
    // and the fifth is GB2312 though it says UTF-8. The last two are UTF-16 in either byte order,
    // and need their length of 24 because a zero byte would end the text early.
    const std::string_view cases[] = {
        "<a b='中文'/>",
        "\xEF\xBB\xBF<?xml version='1.0' encoding='utf-8'?><a b='中文'/>",
        "<?xml version='1.0' encoding='GB2312'?><a b='中文'/>",
        "<?xml version='1.0' encoding='GB2312'?><a b='\xD6\xD0\xCE\xC4'/>",
        "<?xml version='1.0' encoding='UTF-8'?><a b='\xD6\xD0\xCE\xC4'/>",
        "<a b='\xD6\xD0\xCE\xC4'/>",
        {"\xFF\xFE<\0a\0 \0b\0=\0'\0\x2D\x4E\x87\x65'\0/\0>\0", 24},
        {"\xFE\xFF\0<\0a\0 \0b\0=\0'\x4E\x2D\x65\x87\0'\0/\0>", 24},
    };
    for (std::string_view content : cases)
    {
        EXPECT_TRUE(Load(content)) << content;
        EXPECT_EQ(Show(), "a[b=中文]") << content;
    }
    EXPECT_TRUE(Load("<a b='中文' c='\xE4\xB8'/>")); // one that was cut off does not spoil the others
    EXPECT_TRUE(Show().starts_with("a[b=中文]"));
}

// What people write by hand, and what always worked.
TEST_F(XMLBaseTest, AcceptsCarelessFiles)
{
    // Each spelling must give the same tree. Among them are attributes without a blank between or
    // without quotes, a bare ampersand, a tag whose name is a digit, an end tag inside CDATA, an
    // end tag too many, and a comment cut off after the last element.
    for (const char* content : {
             "<a><b c='1' d='x&y'/></a>",
             "<a><b c='1'd='x&y'></b ></a >",
             "<a><b c = 1 d=x&y/></a>",
             "<? xml version='1.0'><a><b c='1' d='x&y'/></a>",
             "<a><!- old -><1 x='<'/><--x--><![CDATA[</a>]]><b c='1'd='x&y'/></a>",
             "<!DOCTYPE a><a><b c='1' d='x&y'/></a></a>\n<!-- the en",
         })
    {
        EXPECT_TRUE(Load(content)) << content;
        EXPECT_EQ(Show(), "a(b[c=1][d=x&y])") << content;
    }
    EXPECT_TRUE(Load("<a b='1' b='2'/>"));
    int32_t first = 0;
    EXPECT_TRUE(File.GetRoots()[0].Read("b", first));
    // Of two attributes with the same name the first one counts.
    EXPECT_EQ(first, 1);
}

TEST_F(XMLBaseTest, KeepsWhatIsWholeOfADamagedFile)
{
    const std::string whole =
        "<?xml version='1.0'?>\n<!-- x --><a>\n<b name='&#x4E2D;中' c='1'>t</b><![CDATA[ z ]]><d/></a>";
    // Cuts the text after each byte. No part of it is a whole file, so Load is false each time,
    // but what was complete before the cut must be there.
    for (size_t size = 0; size < whole.size(); ++size)
    {
        EXPECT_FALSE(Load(whole.substr(0, size))) << size;
        bool hasName = size >= whole.find(" c=");
        EXPECT_EQ(Show().starts_with("a(b[name=中中]"), hasName) << size;
        // An attribute is kept as soon as its closing quote is read, even if the cut comes before
        // the end of its tag.
        EXPECT_EQ(Show().find("[c=") != std::string::npos, size >= whole.find(">t<")) << size;
    }
    for (const char* content : {"<a><b/><c d></a>", "<a><b/><c d='1></a>", "<a><b/></c></a>", "<a><b/><c></a>"})
    {
        EXPECT_FALSE(Load(content)) << content;
        EXPECT_TRUE(Show().starts_with("a(b")) << content;
    }
}

TEST_F(XMLBaseTest, ReportsWhatItCannotReadAndWhere)
{
    Folder.Write("empty.xml", "");
    Folder.Write("cut.xml", "<a>\n <b/>\n <c></d>\n</a>");
    // The start of the expected message for each path. A file that is not there has no line
    // number, and the wrong end tag of cut.xml is in its third line, after b was read.
    const std::pair<std::string, std::string> cases[] = {
        {"missing.xml", "\n"}, {"empty.xml", " in line 1: No document element found\n"}, {"cut.xml", " in line 3: "}};
    for (const auto& [path, problem] : cases)
    {
        EXPECT_TRUE(Load("<a/>"));
        testing::internal::CaptureStderr();
        EXPECT_FALSE(File.Load(path));
        std::string line = testing::internal::GetCapturedStderr();
        EXPECT_TRUE(line.starts_with("XML Load Failed " + path + problem)) << line;
        EXPECT_EQ(Show().starts_with("a(b"), path == "cut.xml");
    }
}

TEST_F(XMLBaseTest, SurvivesHostileFiles)
{
    std::string deep;
    std::string wide = "<a";
    for (int i = 0; i < 100'000; ++i)
    {
        deep += "<a>";
        wide += " b='&'";
    }
    EXPECT_FALSE(Load(deep));
    // Show takes three characters for each level, a letter and two brackets, so this bounds the
    // depth that is kept to fewer than 670 of the 100,000 levels. Code that calls itself for each
    // level, as Show does, relies on such a bound.
    EXPECT_LT(Show().size(), 2000u);
    EXPECT_FALSE(Load(wide));
    // The same tag is accepted once it is closed, and c is still found behind 100,000 attributes
    // of one name.
    EXPECT_TRUE(Load(wide + "c=1/>"));
    int32_t last = 0;
    EXPECT_TRUE(File.GetRoots()[0].Read("c", last));
    EXPECT_EQ(last, 1);
}
