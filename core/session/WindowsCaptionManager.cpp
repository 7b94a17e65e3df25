/*
 * Rewrites the window's title when a role list or a change of line arrives. The records are mere
 * signals: server name and line come from ClientConfig, which must hold the new choice by then.
 */
#include "core/session/WindowsCaptionManager.h"

#include "core/config/ClientConfig.h"
#include "core/message/MessageSubject.h"
#include "core/session/StateRecords.h"
#include "Lib_Base/Inc/Format.h"
#include "Lib_Base/Inc/MessageTextManager.h"
#include "Lib_Base/Inc/Strings.h"
#include "platform/Window.h"

void WindowsCaptionManager::SetUp()
{
    MessageSubject::Instance().Attach(RoleList, this);
    MessageSubject::Instance().Attach(LineEntered, this);
}

void WindowsCaptionManager::Update(const NetMessage&)
{
    const ClientConfig& config = ClientConfig::Instance();
    std::u16string line =
        ReplaceAll(GetMessageText("LineIDNum"), u"{%LineIDNum%}", Format(u"%d", config.GetSelectedLine()));
    // Without a window the text is dropped.
    if (Window* window = GameWindow::Get())
    {
        window->SetTitle(u"Game Client (" + config.GetSelectedServerName() + u" : " + line + u")");
    }
}
