#pragma once

#include "Lib_Base/Inc/ByteReader.h"
#include "logic/social/ChatChannel.h"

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
    std::u16string Text;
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

// Somebody says something.
struct ChatMessage
{
    static constexpr uint16_t Identifier = 20800;
    static constexpr size_t MostText = 159, MostName = 31, MostLinkBytes = 1024;
    explicit ChatMessage(ByteReader& reader);
    ChatRecord Line;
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
    uint32_t Given;
    uint32_t Value = 0;
};

struct ChatAnswer
{
    static constexpr uint16_t Identifier = 20803;
    explicit ChatAnswer(ByteReader& reader);
    uint16_t Request;
    ChatResult Result;
};

// What the links of a line lead to; nothing when the server does not know either.
struct ChatLinkData
{
    static constexpr uint16_t Identifier = 20805;
    explicit ChatLinkData(ByteReader& reader);
    int32_t Line;
    std::vector<ChatField> Links;
};
