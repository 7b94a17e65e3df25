/*
 * Binds the INFO functions that scripts call to the player's notices, the chat, the countdowns and
 * the message box. In the other direction, server notes and the answers of the message box are
 * handed to script functions. Arguments that a script may leave out are filled in here before they
 * are passed on.
 */
#include "UILogic/InfomationScript.h"

#include "core/message/TellPlayer.h"
#include "core/script/LuaSystem.h"
#include "logic/chat/ChatLogic.h"
#include "UILogic/CountDownNoticeManager.h"

namespace
{
// What a script leaves out is empty, or 0.
using Text = std::optional<std::u16string>;
using Number = std::optional<uint32_t>;

constexpr auto Show = [](const Text& text, const Number& areas, const Number& chatType = 0, const Number& speaker = 0)
{
    // Areas and chat type keep only their low 8 bits, so 256 arrives as 0.
    GetPlayerNotices().ShowMessage(text.value_or(u""), uint8_t(areas.value_or(0)), uint8_t(chatType.value_or(0)),
                                   speaker.value_or(0));
};
}

void InfomationScript::SetUp()
{
    Receive(&InfomationScript::OnNote);
    LuaSystem& scripts = LuaSystem::Instance();
    scripts.Bind("INFO.ShowPublicText", [](const Text& text) { Show(text, IPlayerNotices::Line); });
    scripts.Bind("INFO.ShowChatText", [](const std::u16string& text) { ChatLogic::Instance().AddSystemMessage(text); });
    scripts.Bind("INFO.ShowDynamicText", [](const Text& text) { Show(text, IPlayerNotices::Scrolling); });
    scripts.Bind("INFO.ShowAnnouncement", [](const Text& text) { Show(text, IPlayerNotices::Announcement); });
    scripts.Bind("INFO.ShowInformation", Show);
    // Without an interval the 0 is passed on, and Add() raises it to one second. A negative total
    // adds nothing.
    scripts.Bind(
        "INFO.ShowCountDonw",
        [](const Text& text, const std::optional<int32_t>& total, const std::optional<int32_t>& interval)
        { CountDownNoticeManager::Instance().Add(text.value_or(u""), total.value_or(0), interval.value_or(0)); });
    scripts.Bind("INFO.ShowMessageBox",
                 [](const Number& buttons, const Text& text)
                 {
                     // Bits other than the two buttons are dropped. If none is left, the box gets
                     // the first button, so that it can be answered.
                     const uint32_t wanted = buttons.value_or(0) & IMessageBox::Both;
                     const auto choice = IMessageBox::Buttons(wanted != 0 ? wanted : IMessageBox::First);
                     GetMessageBox().Show(0, choice, text.value_or(u""), &Instance()); // nobody else would close it
                 });
}

void InfomationScript::OnNote(const ScriptNote& note)
{
    LuaSystem::Instance().Call("OnScriptNote", note.First, note.Second, note.Title, note.Text);
}

void InfomationScript::OnMessageBoxResult(const MessageBoxResult& result)
{
    // Closed before the script hears of it: a box that is still visible refuses the next one,
    // which the script may want to open in its callback.
    GetMessageBox().Close();
    LuaSystem::Instance().Call("OnMsgBoxCallBack", result.Button & MessageBoxResult::FirstButton);
}
