#pragma once

#include <cstdint>

// Where a line was said, or what it is, by its number on the wire. The player writes to the first five.
enum class ChatChannel : uint8_t
{
    Whisper = 1, // from somebody to the player alone
    Team,
    Guild,
    Camp,
    Local,
    Reserved,
    Private, // as a whisper, in the window of a private talk
    System,
    World,
    GMCall,
    OwnWhisper, // what the player has said to somebody alone
    OwnPrivate, // the same in that window
    PrivateSaved,
    PrivateFull // notices of the server in it
};

// What the player reads, a bit for each channel. Some share one, and those that have none are shown with any other.
constexpr uint8_t AllChannels = 0xFF;
constexpr uint8_t GetFilterBits(ChatChannel channel)
{
    switch (channel)
    {
    case ChatChannel::Whisper:
    case ChatChannel::OwnWhisper: return 0x01;
    case ChatChannel::Team: return 0x02;
    case ChatChannel::Guild: return 0x04;
    case ChatChannel::Camp: return 0x08;
    case ChatChannel::Local: return 0x10;
    case ChatChannel::System:
    case ChatChannel::Reserved: return 0x20;
    case ChatChannel::World: return 0x40;
    default: return AllChannels;
    }
}
constexpr bool PassesFilter(ChatChannel channel, uint8_t filter)
{
    return filter & GetFilterBits(channel);
}

// The player speaks to one other, whom he names.
constexpr bool IsToSomebody(ChatChannel channel)
{
    return channel == ChatChannel::Whisper || channel == ChatChannel::Private;
}

// Belongs to the windows of private talks, and to no other.
constexpr bool IsPrivateTalk(ChatChannel channel)
{
    return channel == ChatChannel::Private ||
           (channel >= ChatChannel::OwnPrivate && channel <= ChatChannel::PrivateFull);
}
