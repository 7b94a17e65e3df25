#include "core/session/WindowsCaptionManager.h"

#include "core/config/ClientConfig.h"
#include "core/message/MessageSubject.h"
#include "Lib_Base/Inc/Format.h"
#include "Lib_Base/Inc/MessageTextManager.h"
#include "Lib_Base/Inc/Strings.h"
#include "platform/Window.h"

namespace
{
constexpr uint16_t ServerEntered = 10002;
constexpr uint16_t LineEntered = 10007;
}

void WindowsCaptionManager::SetUp()
{
    MessageSubject::Instance().Attach(ServerEntered, this);
    MessageSubject::Instance().Attach(LineEntered, this);
}

void WindowsCaptionManager::Update(const NetMessage&)
{
    const ClientConfig& config = ClientConfig::Instance();
    std::u16string line =
        ReplaceAll(GetMessageText("LineIDNum"), u"{%LineIDNum%}", Format(u"%d", config.GetSelectedLine()));
    if (Window* window = GameWindow::Get())
    {
        window->SetTitle(u"Game Client (" + config.GetSelectedServerName() + u" : " + line + u")");
    }
}
