/*
 * Takes the player from the launcher's parameters to an accepted or refused login. The request
 * goes out through LogoLogic, a timed box covers the wait, and the answer closes that box. A
 * refusal, or the end of the wait, also closes the connection.
 */
#include "core/session/AccountLogin.h"

#include "core/config/ClientConfig.h"
#include "core/config/Password.h"
#include "core/session/LogoLogic.h"
#include "Lib_Base/Inc/MessageTextManager.h"
#include "platform/Text.h"

namespace
{
constexpr uint32_t LongestWait = 10; // seconds

enum BoxId : uint32_t
{
    Notice,
    Refusal,
    Waiting
};

void ShowBox(BoxId id, const char* key, IMessageBoxEvent* sink)
{
    GetMessageBox().Show(id, IMessageBox::None, GetMessageText(key), sink);
}

// Several results share a text, and those without a case of their own are told as a wrong version.
const char* GetRefusalKey(LoginAnswer::Result result)
{
    using enum LoginAnswer::Result;
    switch (result)
    {
    case WrongAccount: return "AccountError";
    case AccountUnusable:
    case AccountRefused: return "AccountUnuse";
    case AddressUnusable: return "IPUnuse";
    case AdapterUnknown: return "MACNotMatch";
    default: return "VersionError";
    }
}
}

void AccountLogin::SetUp()
{
    // The receiver is registered before the request goes out, so that the answer finds it.
    Receive(&AccountLogin::OnAnswer);
    const ClientConfig& config = ClientConfig::Instance();
    std::string digest = WideToUtf8(config.GetParameter(u"key"));
    // Without a digest from the launcher, that of an empty password is sent.
    Login(config.GetParameter(u"userid"), digest.empty() ? DigestPassword(u"") : digest,
          WideToAnsi(config.GetParameter(u"from")));
}

void AccountLogin::Login(const std::u16string& account, const std::string& passwordDigest, const std::string& origin)
{
    if (!LogoLogic::Instance().Login(account, passwordDigest, origin))
    {
        ShowBox(Notice, "ServerNotOpen", this);
        return;
    }
    GetMessageBox().ShowTimed(Waiting, IMessageBox::None, GetMessageText("VerifyAccount"), u"{%}", LongestWait, this);
}

void AccountLogin::OnAnswer(const LoginAnswer& answer)
{
    GetMessageBox().Close();
    if (answer.Given != LoginAnswer::Result::Accepted)
    {
        LogoLogic::Instance().CloseConnection();
        ShowBox(Refusal, GetRefusalKey(answer.Given), this);
    }
}

// No box has a button that tries again: the launcher has to start the game anew.
void AccountLogin::OnMessageBoxResult(const MessageBoxResult& result)
{
    // Only the waiting box still has a connection to close here. Whichever box reports, the notice
    // follows, even after the notice itself.
    if (result.BoxId == Waiting)
    {
        LogoLogic::Instance().CloseConnection();
    }
    GetMessageBox().Close();
    ShowBox(Notice, "RefreshBrowser", this);
}
