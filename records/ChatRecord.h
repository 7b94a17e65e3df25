#pragma once

#include "records/ChatChannel.h"
#include "records/Fields.h"

#include <string>
#include <vector>

// A piece of the area in which chat lines carry what has any length. A line has one for each of its links: the thing,
// the skill or the place behind the words.
using ChatField = std::vector<std::byte>;
ChatField ToChatField(std::u16string_view text);

// They stand one after the other, each behind its size.
std::vector<std::byte> WriteChatFields(std::span<const ChatField> fields);

// A line of the chat. Links stand in its text as {[Sword]|c25ffffff|cffffffff}.
struct ChatRecord
{
    int32_t Id = 0; // the server's; below 0 for a line that only this game knows
    ChatChannel Channel = ChatChannel::System;
    std::u16string Text{};
    std::u16string Speaker{}, Target{}; // empty for nobody
    int64_t Time = 0;
    bool IsNews = false; // stands among the system's lines, whatever its channel
    std::vector<ChatField> Links{};
};

// Whether that makes a link of the words before it: "|c" and the digit of its kind.
template <typename Unit>
bool BeginsLinkData(std::basic_string_view<Unit> text)
{
    return text.size() > 2 && text[0] == '|' && text[1] == 'c' && '0' <= text[2] && text[2] <= '9';
}

// The names, the text and the links of a line, after the size of all that. Others write it: what is too long or not
// whole is missing.
struct ChatContent
{
    static constexpr size_t MostText = 159, MostName = 31, MostLinkBytes = 1024;
    void Read(ByteReader& bytes) const;
    void Write(ByteWriter& bytes) const;

    ChatRecord& Line;
};

// Somebody says something.
struct ChatMessage
{
    static constexpr uint16_t Identifier = 20800;
    void Pass(auto& fields)
    {
        fields(As::OneOf(Line.Id, {0}), As::OwnRole(Role), As::Team(Team), As::Guild(Guild, {0}),
               As::OneOf(Line.Channel, {{1, 5}, 7}), Unused{1}, As::Time(Line.Time), ChatContent{Line});
    }

    ChatRecord Line;                        // without a number: the server gives it one
    uint32_t Role = 0, Team = 0, Guild = 0; // of who says it
};

// The player chooses what he hears.
struct ChatFilterRequest
{
    static constexpr uint16_t Identifier = 20801;
    void Pass(auto& fields) { fields(Channels, Unused{1}); }

    uint8_t Channels = AllChannels;
};

// What became of a line of the player, in the server's words or the game's own.
struct ChatResult
{
    enum Code : uint32_t
    {
        Forbidden = 198,
        WhisperRefused,
        TargetOffline,
        NoGuild = 203,
        NoWorldItem,
        NoTeam,
        WorldTooSoon, // with the seconds that are left
        WorldFull,
        BlockedByTarget
    };
    uint32_t Given = 0;
    uint32_t Value = 0;
};

struct ChatAnswer
{
    static constexpr uint16_t Identifier = 20803;
    // Some servers leave it out.
    struct LastNumber
    {
        void Read(ByteReader& bytes) const { Value = bytes.Left() >= sizeof Value ? bytes.Read<uint32_t>() : 0; }
        void Write(ByteWriter& bytes) const { bytes.Write(Value); }

        uint32_t& Value;
    };
    void Pass(auto& fields) { fields(Request, Unused{2}, Result.Given, LastNumber{Result.Value}); }

    uint16_t Request = ChatMessage::Identifier;
    ChatResult Result;
};

// The player wants to know what the links of a line lead to.
struct ChatLinksRequest
{
    static constexpr uint16_t Identifier = 20804;
    void Pass(auto& fields) { fields(Line, As::Time(Time)); }

    int32_t Line = 0;
    int64_t Time = 0; // of that line
};

// Each link of a line behind its size, after the size of all that. A damaged area ends with its last whole piece.
struct ChatLinkList
{
    void Read(ByteReader& bytes) const;
    void Write(ByteWriter& bytes) const;

    std::vector<ChatField>& Links;
};

struct ChatLinkData
{
    static constexpr uint16_t Identifier = 20805;
    void Pass(auto& fields)
    {
        fields(Line, Unused{8}, IsKnown, Unused{1}, ChatLinkList{Links});
        IsKnown ? void() : Links.clear();
    }

    int32_t Line = 0;
    bool IsKnown = true; // to the server
    std::vector<ChatField> Links{};
};
