/*
 * Shows the talk that ChatLogic keeps with one partner. OpenFor fills the rows when the name
 * changes, and OnChatRecord appends the later lines of that talk as they come. Forgetting removes
 * the talk from ChatLogic as well as from the list.
 */
#include "UILogic/chat/ChatRecordUI.h"

#include "Lib_Base/Inc/MessageTextManager.h"
#include "Lib_Base/Inc/TimeTools.h"
#include "UILogic/chat/P2PChatUI.h"
#include "UILogic/chat/TalkRow.h"

namespace
{
constexpr int32_t WindowId = 891001, RecordList = 891002, ForgetButton = 891003;
}

void ChatRecordUI::SetUp()
{
    Open("ChatRecordUI.xml", WindowId);
    PlaceInMiddle();
    constexpr int32_t anyHeight = 1; // each row is as high as its words
    Rows = ChatList(FindList(RecordList, anyHeight), "T_ChatRecordFont");
    ChatLogic::Instance().AddListener(this);
}

void ChatRecordUI::OpenFor(const std::u16string& name)
{
    // OnChatRecord goes on adding while the window is hidden, so the same name needs no new
    // filling.
    if (std::exchange(Partner, name) != name)
    {
        Rows.Clear();
        for (const ChatRecord& line : ChatLogic::Instance().GetPrivateList(name))
        {
            Add(line);
        }
    }
    Show();
}

void ChatRecordUI::Add(const ChatRecord& line)
{
    const char* notice = GetTalkNotice(line);
    // Whoever is not the partner is the player himself.
    const std::u16string speaker = line.Speaker == Partner ? Partner : GetMessageText("Me");
    Rows.Add(MakeTalkRow(TimeTools::FormatDateTime(line.Time),
                         notice ? GetMessageText(notice) : speaker + u": " + line.Text));
}

void ChatRecordUI::OnChatRecord(const ChatRecord& line)
{
    if (IsOfTalk(line, Partner))
    {
        Add(line);
    }
}

void ChatRecordUI::OnFrame()
{
    if (IsShown())
    {
        Rows.Update();
    }
}

bool ChatRecordUI::OnClick(int32_t id)
{
    if (id != ForgetButton)
    {
        return false;
    }
    ChatLogic::Instance().RemovePrivateList(Partner);
    Rows.Clear();
    // The talk window draws from the same private list and would go on showing the removed lines.
    P2PChatUI::Instance().RefreshLater();
    return true;
}
