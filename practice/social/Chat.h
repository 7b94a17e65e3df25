#pragma once

#include "core/message/NetMessage.h"
#include "logic/social/ChatRecord.h"

#include <map>

class PracticeField;
class PracticePerson;

// What the player says, and what he hears. Whoever is near or is spoken to answers: Lin does what she is asked for.
class PracticeChat
{
public:
    explicit PracticeChat(PracticeField& field) : Field(field) {}

    void OnPlayerCame();

    // What the game asks.
    static constexpr uint16_t Requests[] = {20800, 20801, 20804};
    void OnRequest(const NetMessage& request);

    // Tells the player a line, without what its links lead to: his game asks for that when he wants it.
    void Say(ChatRecord line);

private:
    void Hear(ChatRecord line);
    void Answer(const ChatRecord& line);
    void TellLinks(uint32_t line);

    PracticeField& Field;
    uint32_t Lines = 0; // that were said
    std::map<uint32_t, std::vector<ChatField>> Links;
    uint8_t Filter = AllChannels;
    bool IsGreeted = false;
};
