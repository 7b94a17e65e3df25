#pragma once

#include "logic/social/ChatRecord.h"
#include "practice/server/Area.h"

#include <map>

class PracticeRecord;

// A line as the game hears it, without what its links lead to: it asks for that when it wants it.
PracticeRecord MakeChatRecord(const ChatRecord& line, uint32_t speaker = 0);

// What the player says, and what he hears. Whoever is near or is spoken to answers: Lin does what she is asked for.
class PracticeChat final : public PracticeArea
{
public:
    explicit PracticeChat(PracticeField& field);

    void OnPlayerEntered() override;
    void OnPlayerCame() override;

    void Say(ChatRecord line); // to the player, if he wants to hear it

private:
    void Hear(const NetMessage& request);
    void SetFilter(const NetMessage& request);
    void TellLinks(const NetMessage& request);

    bool IsLinNear() const; // who answers what is said to all
    void Answer(const ChatRecord& line);

    int32_t Lines = 0; // that were said
    std::map<int32_t, std::vector<ChatField>> Links;
    uint8_t Filter = AllChannels;
    bool IsGreeted = false;
};
