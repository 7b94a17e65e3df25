/*
 * Rewrites the window title when a role list or a line entry arrives. The messages are just the
 * signal: server and line come from CurrentSession.
 */
#include "session/WindowsCaptionManager.h"

#include "core/message/GameSession.h"
#include "Lib_Base/Inc/Format.h"
#include "Lib_Base/Inc/MessageTextManager.h"
#include "Lib_Base/Inc/Strings.h"
#include "platform/Window.h"

void WindowsCaptionManager::SetUp()
{
    Receive(&WindowsCaptionManager::OnRoles);
    Receive(&WindowsCaptionManager::OnLineEntry);
}

void WindowsCaptionManager::ShowPlace()
{
    std::u16string line = ReplaceAll(GetMessageText("LineIDNum"), u"{%LineIDNum%}", Format(u"%d", CurrentSession.Line));
    // Without a window the title is left alone.
    if (Window* window = GameWindow::Get())
    {
        window->SetTitle(u"Game Client (" + CurrentSession.Server + u" : " + line + u")");
    }
}
