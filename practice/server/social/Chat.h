#pragma once

#include "practice/server/Area.h"
#include "records/ChatRecord.h"

#include <map>

// The player's chat. People of the practice world answer what he says to them alone, and Lin what he says to all. They
// do what they are asked for.
class PracticeChat final : public PracticeArea
{
public:
    explicit PracticeChat(PracticeField& field);

    void OnPlayerEntered() override;
    void OnPlayerCame() override;

    void Say(ChatRecord line); // to the player, if he wants to hear it

private:
    void Hear(const ChatMessage& message);
    void SetFilter(const ChatFilterRequest& request) { Filter = request.Channels; }
    void TellLinks(const ChatLinksRequest& request);

    bool IsLinNear() const; // she answers what is said to all
    void Answer(const ChatRecord& line);

    int32_t Lines = 0; // that were said
    std::map<int32_t, std::vector<ChatField>> Links;
    uint8_t Filter = AllChannels;
    bool IsGreeted = false;
};
