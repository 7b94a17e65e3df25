#pragma once

#include "core/message/NetMessage.h"
#include "logic/social/ChatRecord.h"

#include <map>

class PracticeField;
class PracticeRecord;

// A line as the game hears it, without what its links lead to: it asks for that when it wants it.
PracticeRecord MakeChatRecord(const ChatRecord& line, uint32_t speaker = 0);

// What the player says, and what he hears. Whoever is near or is spoken to answers: Lin does what she is asked for.
class PracticeChat
{
public:
    explicit PracticeChat(PracticeField& field) : Field(field) {}

    void OnRoleEntered()
    {
        Filter = AllChannels; // his game begins anew
        IsGreeted = false;
    }
    void OnPlayerCame();

    // What the game asks.
    static constexpr uint16_t Requests[] = {20800, 20801, 20804};
    void OnRequest(const NetMessage& request);

    void Say(ChatRecord line); // to the player, if he wants to hear it

private:
    bool IsLinNear() const; // who answers what is said to all
    void Hear(ChatRecord line);
    void Answer(const ChatRecord& line);
    void TellLinks(int32_t line);

    PracticeField& Field;
    int32_t Lines = 0; // that were said
    std::map<int32_t, std::vector<ChatField>> Links;
    uint8_t Filter = AllChannels;
    bool IsGreeted = false;
};
