/*
 * Pins the byte layout of the records for quests, for talks and menus of NPCs, and for guides,
 * gifts and other activities. Longer runs of numbers come from Count, so that the position of a
 * number in the bytes can be told from its value. The last test works the other way round: it
 * writes a record, cuts it at many lengths and expects that the reading side refuses each piece.
 */
#include "Lib_Base/Inc/Format.h"
#include "records/ActivityRecords.h"
#include "records/GuideRecords.h"
#include "records/QuestRecords.h"
#include "records/TalkRecords.h"
#include "tests/records/RecordBytes.h"

#include <numeric>

namespace
{
// After the quest, its state and OrderValue come four targets of six bytes: a four-byte number,
// the flag 01 and a count. The first, {3, true, 2}, is 03000000 01 02.
const std::string Description = "01000000 06 02000000 03000000 01 02 04000000 01 03 05000000 01 04 06000000 01 05";

QuestDescription MakeDescription()
{
    return {.Quest = 1,
            .State = QuestState::Submitted,
            .OrderValue = 2,
            .Targets = {{{3, true, 2}, {4, true, 3}, {5, true, 4}, {6, true, 5}}}};
}

// Gives the numbers from first to last, both included, so Count(3, 10) has eight. The size is
// reckoned without a sign: last may be at most one below first, which gives an empty list, and
// anything lower wraps round to a huge size.
std::vector<uint32_t> Count(uint32_t first, uint32_t last)
{
    std::vector<uint32_t> numbers(last - first + 1);
    std::iota(numbers.begin(), numbers.end(), first);
    return numbers;
}
}

TEST(QuestRecords, HaveTheirBytes)
{
    using enum QuestState;
    ExpectBytes("01 " + Description, QuestList{{MakeDescription()}});
    ExpectBytes("01 01 " + Description, QuestListUpdate{.ReplacesAcceptable = true, .Quests = {MakeDescription()}});
    ExpectBytes("-2", QuestListRequest());
    // The count is one byte, and an entry takes nine: the quest, its state and four more bytes.
    // Submitted is 06 and Acceptable is 01.
    ExpectBytes("01000000 02 02000000 06 -4 03000000 01 -4",
                GivenQuests{.Npc = 1, .Quests = {{2, Submitted}, {3, Acceptable}}});
    ExpectBytes("01000000 01 02000000 04 -4", TakenQuests{.Npc = 1, .Quests = {{2, InProgress}}});
    ExpectBytes("01000000 02000000 -20", QuestOfferRequest{.Npc = 1, .Quest = 2});
    // The place of the thing is written as two bytes, the container (02 for the quest bag) and the
    // place in it.
    ExpectBytes("01000000 02000000 03000000 04000000 05000000 06000000 02 07 -2",
                QuestOffer{.Npc = 1, .Quest = 2, .Targets = {3, 4, 5, 6}, .Thing = {ContainerType::QuestBag, 7}});
    ExpectBytes("01000000 -4 02000000 -5 02 03 -1",
                AcceptQuestRequest{.Npc = 1, .Quest = 2, .Thing = {ContainerType::QuestBag, 3}});
    ExpectBytes("-4 01000000 02000000 03000000 -4", QuestAccepted{.Responder = 1, .Quest = 2, .OrderValue = 3});
    ExpectBytes("01000000 02000000 03000000", SubmitQuestRequest{.Npc = 1, .Quest = 2, .Choice = 3});
    ExpectBytes("-4 01000000 03000000", QuestSubmitted{.Quest = 1, .Choice = 3});
    ExpectBytes("01000000 03 -4 01 02", QuestProgress{.Quest = 1, .Target = 3, .IsDone = true, .Count = 2});
    ExpectBytes("01000000 02000000 03000000 06 04000000",
                QuestStateNotice{.Giver = 1, .Responder = 2, .Quest = 3, .State = Submitted, .OrderValue = 4});
    ExpectBytes("-4 01000000", GiveUpQuestRequest{.Quest = 1});
    ExpectBytes("01000000 02000000", QuestGivenUp{.Giver = 1, .Quest = 2});
    ExpectBytes("01000000 02 -2", QuestRefusal{.Quest = 1, .Reason = 2});
    ExpectBytes("01000000 02000000 03000000 04000000 05000000",
                QuestTargetsNotice{.Quest = 1, .Targets = {2, 3, 4, 5}});
    ExpectBytes("01000000 02000000", QuestTalk{.Npc = 1, .Quest = 2});
}

TEST(TalkRecords, HaveTheirBytes)
{
    ExpectBytes("01000000 -40", TalkRequest{.Npc = 1});
    ExpectBytes("01000000 02000000 03000000 44:32", NPCTalk{.Npc = 1, .Services = 2, .Function = 3, .Greeting = "D"});
    // The path has eight places (3 to 10) and the slots have four (0b to 0e). Shown comes after a
    // gap of 16 bytes and is written in hex below, so its numbers can be compared with the string
    // directly.
    ExpectBytes("01000000 02000000 03000000 04000000 05000000 06000000 07000000 08000000 09000000 0a000000 0b000000 "
                "0c000000 0d000000 0e000000 -16 13000000 14000000 15000000 16000000",
                MenuRequest{.Npc = 1,
                            .Function = 2,
                            .Path = Count(3, 10),
                            .Slots = {11, 12, 13, 14},
                            .Shown = {0x13, 0x14, 0x15, 0x16}});
    std::string numbers;
    // Options and Texts follow each other without a gap, ten numbers and then twenty, so one run
    // from 5 to 34 covers both. The format writes a number as one byte and three zeros, which
    // holds for numbers below 256.
    for (const uint32_t number : Count(5, 34))
    {
        numbers += Format(" %02x000000", number);
    }
    ExpectBytes(
        "01000000 02000000 03 01 -2" + numbers,
        NPCMenu{.Npc = 1, .Function = 2, .Result = 3, .IsNew = true, .Options = Count(5, 14), .Texts = Count(15, 34)});
}

TEST(TalkRecords, AListEndsBeforeTheFirstEmptyPlace)
{
    std::string empty;
    // One of the eight places of the path is taken, so seven are left, and the four slots were not
    // set. These eleven are filled with ffffffff, not with zeros; Shown, which is not set either,
    // is zeros.
    for (int place = 0; place < 7 + 4; ++place) // and no things in the menu
    {
        empty += " ffffffff";
    }
    ExpectBytes("01000000 02000000 03000000" + empty + " -16 00000000 00000000 00000000 00000000",
                MenuRequest{.Npc = 1, .Function = 2, .Path = {3}});
}

TEST(ActivityRecords, HaveTheirBytes)
{
    ExpectBytes("02000000 01000000 02 -3 03000000 04 -3", GuideList{{{1, 2}, {3, 4}}});
    ExpectBytes("01000000 32000000", GuideStepRequest{.Chain = 1, .Step = 50});
    ExpectBytes("01 -3 01000000 02000000", RookieGiftState{.IsWaiting = true, .Number = 1, .Seconds = 2});
    ExpectBytes("-2", RookieGiftRequest());
    ExpectBytes("01", RookieGiftAnswer{.IsGiven = true});
    ExpectBytes("01 -3 01000000 02000000", DoubleExpState{.IsOn = true, .UserSeconds = 1, .SystemSeconds = 2});
    ExpectBytes("-2", BeginDoubleExpRequest());
    ExpectBytes("-2", StopDoubleExpRequest());
    ExpectBytes("", DoubleExpUsedUp());
    ExpectBytes("02000000 01000000 02000000", ActivityRequest{{1, 2}});
    // An entry takes eight bytes, with the count of the activity in two of them and two more after
    // it.
    ExpectBytes("02000000 01000000 0200 -2 03000000 0400 -2", ActivityCounts{{{1, 2}, {3, 4}}});
    ExpectBytes("3b000000", DigRequest{.Slot = 59});
    ExpectBytes("06", DigAnswer{.Result = 6});
    ExpectBytes("03000000", PlayTimeNotice{PlayStage::Overtired});
}

// The game would act on numbers that nobody has sent.
TEST(ActivityRecords, ReachNobodyWhenTheyAreCut)
{
    const auto expectWhole = [](const auto& record)
    {
        const std::vector<std::byte> bytes = WriteRecord(record);
        // Starts with the bare header and stops one byte short of the whole message. For
        // DoubleExpState, whose content is 12 bytes, that makes 12 pieces with 0 to 11 bytes of
        // content. A record without content would not enter the loop, so it would prove nothing
        // here.
        for (size_t size = NetMessage::HeaderSize; size < bytes.size(); ++size)
        {
            const NetMessage message(std::span<const std::byte>(bytes).first(size));
            // The type of record is a reference to const, and As needs the plain type. The
            // identifier and the length are printed on failure, because one lambda serves several
            // records and many lengths.
            EXPECT_FALSE((message.As<std::remove_cvref_t<decltype(record)>>())) << record.Identifier << ", " << size;
        }
    };
    // Default values are enough, as what counts here is the length of the message and not what it
    // holds.
    expectWhole(RookieGiftState());
    expectWhole(RookieGiftAnswer());
    expectWhole(DoubleExpState());
    expectWhole(DigAnswer());
    expectWhole(PlayTimeNotice());
}
