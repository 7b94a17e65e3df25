/*
 * Tells which chat records belong to a private talk and which of them stand for a server notice,
 * and builds the two-line row.
 */
#include "UILogic/chat/TalkRow.h"

#include "gui/text/ColorMarkup.h"
#include "records/ChatRecord.h"

bool IsOfTalk(const ChatRecord& line, const std::u16string& partner)
{
    return IsPrivateTalk(line.Channel) && (line.Speaker == partner || line.Target == partner);
}

const char* GetTalkNotice(const ChatRecord& line)
{
    switch (line.Channel)
    {
    case ChatChannel::PrivateSaved: return "SystemWarningMsgSave";
    case ChatChannel::PrivateFull: return "SystemWarningMsgFull";
    default: return nullptr;
    }
}

ChatRow MakeTalkRow(const std::u16string& head, const std::u16string& words)
{
    // The reset code ends the head's colour, so that the words below do not take it over.
    std::u16string text(TalkHeadColour);
    text.append(head).append(u"\n").append(ResetColorCode).append(words);
    return {.Text = std::move(text), .Color = {}, .Indent = 12};
}
