/*
 * Compares the chat records with their bytes, above all the message, whose texts and links follow
 * its fixed part, each with its size in front.
 */
#include "records/ChatRecord.h"
#include "tests/records/RecordBytes.h"

TEST(ChatRecords, HaveTheirBytes)
{
    const ChatField link = {std::byte(0x31), std::byte(0x32)};
    // 0x18 counts the 24 bytes after it: target, speaker and text with 6 each, and the links with
    // 6. A text of one letter has size 4, with its closing zero.
    ExpectBytes("01000000 02000000 03000000 04000000 07 -1 0500000000000000 "
                "1800 0400 4200 0000 0400 4300 0000 0400 4400 0000 0400 0200 3132",
                ChatMessage{.Line = {.Id = 1,
                                     .Channel = ChatChannel::Private,
                                     .Text = u"D",
                                     .Speaker = u"C",
                                     .Target = u"B",
                                     .Time = 5,
                                     .Links = {link}},
                            .Role = 2,
                            .Team = 3,
                            .Guild = 4});
    ExpectBytes("01 -1", ChatFilterRequest{.Channels = 1});
    // 20802 is 0x5142, hence 4251.
    ExpectBytes("4251 -2 d0000000 03000000", ChatAnswer{.Request = 20802, .Result = {ChatResult::BlockedByTarget, 3}});
    ExpectBytes("01000000 0200000000000000", ChatLinksRequest{.Line = 1, .Time = 2});
    ExpectBytes("01000000 -8 01 -1 0400 0200 3132", ChatLinkData{.Line = 1, .Links = {link}});
}
