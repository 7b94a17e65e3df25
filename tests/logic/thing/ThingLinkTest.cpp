/*
 * Turns records into link text and back again, then feeds the reader damaged texts. An entry
 * stands in brackets and # divides entries: 1 begins an item, 2 a piece of equipment, and empty
 * brackets are an empty thing. The reader gives the things it could make and, apart from them,
 * whether the text was whole; Read joins both into one short string.
 */
#include "logic/thing/ThingLink.h"
#include "tests/logic/thing/ThingsTest.h"

#include <random>

namespace
{
class ThingLinkTest : public ThingsTest
{
protected:
    static ItemRecord MakePotions()
    {
        ItemRecord potions;
        potions.Id = Potion;
        potions.IsBound = true;
        potions.ExpiredTime = UINT64_MAX;
        potions.Guid = {0, 10, 255, 4294967295};
        potions.Count = 20;
        potions.ServerFlag = 7;
        potions.SpecialFlag = UINT32_MAX;
        return potions;
    }
    // With another value in each field.
    static EquipmentRecord MakeSword(const std::u16string& name = u"")
    {
        EquipmentRecord sword;
        sword.Id = Sword;
        sword.Guid = {1, 2, 3, 4};
        sword.Name = name;
        // The running number makes neighbouring fields differ, so two swapped fields show up: the
        // bytes get 1 to 5, the next four fields 6000 to 9000, and the first slot 10, 11, 10000
        // and 10010.
        uint8_t next = 1;
        for (uint8_t* value : {&sword.MaxConso, &sword.Conso, &sword.Quality, &sword.MaxDurable, &sword.CurrentDurable})
        {
            *value = next++;
        }
        for (uint16_t* value : {&sword.StarPoint, &sword.AppraisalScores, &sword.Fraction, &sword.Energy})
        {
            *value = uint16_t(1000 * next++);
        }
        for (EquipmentSlot& slot : sword.Slots)
        {
            slot = {next, uint8_t(next + 1), uint16_t(1000 * next), uint16_t(1001 * next)};
            next += 2;
        }
        std::ranges::for_each(sword.AppraisalAttriType, [&](uint8_t& type) { type = next++; });
        return sword;
    }

    // "p20 - s", and "!" when something in it cannot be.
    static std::string Read(std::string_view text)
    {
        std::vector<std::unique_ptr<Thing>> things;
        const bool isWhole = ThingFromLinkText(text, things);
        std::string all;
        for (const auto& thing : things)
        {
            all += thing ? WideToUtf8(thing->GetName()) + Format("%u ", thing->GetCount()) : "- ";
        }
        return all + (isWhole ? "" : "!");
    }
};
}

TEST_F(ThingLinkTest, ThingsComeBackAsTheyWere)
{
    const std::vector<ThingRecord> things = {MakePotions(), {}, MakeSword(u"Ab"), MakeSword()};
    const std::string text = ThingToLinkText(things).value();
    // The start is spelled out because a change made to writer and reader alike would still pass
    // the comparisons below. In the Guid, 10 and 255 are written in hexadecimal.
    EXPECT_TRUE(
        text.starts_with("[1,8001,1,18446744073709551615,0-a-ff-ffffffff,20,7,4294967295]#[]#[2,20001,0,0,1-2-3-4,"))
        << text;
    std::vector<std::unique_ptr<Thing>> read;
    ASSERT_TRUE(ThingFromLinkText(text, read));
    ASSERT_EQ(read.size(), things.size());
    EXPECT_EQ(read[0]->GetRecord(), things[0]);
    EXPECT_FALSE(read[1]);
    // The bytes of the name are 41 00 62 00, so reading stops after the A.
    EXPECT_EQ(read[2]->GetRecord(), ThingRecord(MakeSword(u"A"))); // a zero byte ends it
    EXPECT_EQ(read[3]->GetRecord(), things[3]);

    // No things give an empty text, one empty thing gives brackets, and 101 things are too many.
    EXPECT_EQ(ThingToLinkText({}), "");
    EXPECT_EQ(ThingToLinkText(std::vector<ThingRecord>(1)), "[]");
    EXPECT_TRUE(ThingToLinkText(std::vector<ThingRecord>(100, MakeSword(u"紫紫紫紫紫紫紫紫紫紫紫紫紫紫紫紫"))));
    EXPECT_FALSE(ThingToLinkText(std::vector<ThingRecord>(101)));
}

// The bytes of a name may be those that end it, its entry or the text.
TEST_F(ThingLinkTest, NoNameBreaksTheText)
{
    // Each name stands beside what comes back of it. The lower byte goes first: U+2341 is 41 23,
    // and 23 is the #, so A is left; the 5D of U+5D41 is the closing bracket. Ten characters come
    // back as eight.
    const std::pair<std::u16string, std::u16string> names[] = {
        {u"紫劍", u"紫劍"},
        {u"紫\u5D41紫", u"紫A"},
        {u"\u2341", u"A"},
        {u"#]", u""},
        {u"紫紫紫紫紫紫紫紫紫紫", u"紫紫紫紫紫紫紫紫"}, // is longer than what is read
    };
    for (const auto& [name, expected] : names)
    {
        SCOPED_TRACE(WideToUtf8(name));
        std::vector<std::unique_ptr<Thing>> read;
        ASSERT_TRUE(
            ThingFromLinkText(*ThingToLinkText(std::vector<ThingRecord>{MakeSword(name), MakePotions()}), read));
        ASSERT_EQ(read.size(), 2u);
        EXPECT_EQ(read[0]->GetRecord(), ThingRecord(MakeSword(expected)));
    }
}

TEST_F(ThingLinkTest, WhatCannotBeIsTold)
{
    // In the second text 3 is no kind of thing: its entry is left out and marks the result, yet
    // the potions after it are read. The fourth lacks its last two numbers and passes.
    const std::pair<std::string, const char*> texts[] = {
        {"[]#[]", "- - "},
        {"[3,1]#[1,8001,0,0,0-0-0-0,2,0,0]", "p2 !"},
        {"[1,8001,2,0,0-0-0-0,2,0,0]#[1,9,0,0,0-0-0-0,2,0,0]#[]", "p2 !"},
        {"[1,8001,0,0,0-0-0-0,2]", "p2 "},
        {"[1,8001,0,0,0-0-0-0,0,0,0]", "!"}, // none of it
        {"[1,99999999999999999999,0,0,0-0-0-0,2,0,0]", "!"},
        {"[1,8001,0,0,0-0-0-0,2,0,0", "!"},
        {"[x]#[]", "!"},
        {"", "!"},
        {"[]", "!"},
        {"[2,20001," + std::string(400, '0') + "]", "!"},
        {"[1,8001,0,0,0-0-0-0,2,0,0]" + std::string(31'000, '#'), "!"},
    };
    for (const auto& [text, expected] : texts)
    {
        EXPECT_EQ(Read(text), expected) << text.substr(0, 100);
    }
}

// Other players write it. The text ends where its memory ends, so that the sanitizer sees a read past it.
TEST_F(ThingLinkTest, NoTextDoesHarm)
{
    const std::string whole = *ThingToLinkText(std::vector<ThingRecord>{MakePotions(), MakeSword(u"紫"), {}});
    for (size_t size = 0; size < whole.size(); ++size)
    {
        const std::vector<char> text(whole.begin(), whole.begin() + ptrdiff_t(size));
        const std::string read = Read({text.data(), text.size()});
        // Whatever was read before the cut must be the beginning of the full list.
        EXPECT_TRUE(std::string("p20 s1 - ").starts_with(read.substr(0, read.find('!')))) << size;
    }
    // The fixed seed gives the same texts in each run.
    std::mt19937 random(1);
    for (int i = 0; i < 20'000; ++i)
    {
        std::vector<char> text(whole.begin(), whole.end());
        for (int change = 0; change < 4; ++change)
        {
            // Marks of the format in about half of the changes keep many texts close to valid
            // ones; the others may be any byte.
            constexpr std::string_view marks = "[]#|,-0129";
            text[random() % text.size()] = random() % 2 ? marks[random() % marks.size()] : char(random());
        }
        Read({text.data(), text.size()});
    }
}
