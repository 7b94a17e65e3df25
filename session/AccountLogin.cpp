/*
 * Runs one login at a time from its start to the answer, with a message box open meanwhile.
 * Login() tells the listeners, hands the account to LogoLogic and shows the box. An accepted
 * answer just closes it. A refusing answer, a lost connection and a result of the box itself all
 * end in Refuse().
 */
#include "session/AccountLogin.h"

#include "core/config/ClientConfig.h"
#include "core/config/Password.h"
#include "core/message/AskPlayer.h"
#include "core/message/NetClient.h"
#include "Lib_Base/Inc/MessageTextManager.h"
#include "platform/Text.h"
#include "platform/WindowMessages.h"
#include "session/LogoLogic.h"

namespace
{
constexpr uint32_t LongestWait = 10; // seconds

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
    // Accepted would end up here too, but OnAnswer() sorts it out before.
    default: return "VersionError";
    }
}
}

void AccountLogin::SetUp()
{
    Receive(&AccountLogin::OnAnswer);
    MessageSubject::Instance().AddWindowReceiver(this);
    const ClientConfig& config = ClientConfig::Instance();
    if (const std::u16string account = config.GetParameter(u"userid"); !account.empty())
    {
        std::string digest = WideToUtf8(config.GetParameter(u"key"));
        Login(account, digest.empty() ? DigestPassword(u"") : digest, WideToAnsi(config.GetParameter(u"from")));
    }
}

void AccountLogin::Login(const std::u16string& account, const std::string& passwordDigest, const std::string& origin)
{
    // Comes first, so that no listener hears of a failure before the beginning.
    Listeners.Notify([](IAccountLoginEvent& listener) { listener.OnLoginBegan(); });
    LogoLogic::Instance().Login(account, passwordDigest, origin);
    GetMessageBox().Close(); // a script may have complained, and without this one the login would never be given up
    // This object receives the box's result, and OnMessageBoxResult() then gives the login up.
    GetMessageBox().ShowTimed(0, IMessageBox::None, GetMessageText("VerifyAccount"), u"{%}", LongestWait, this);
}

void AccountLogin::OnAnswer(const LoginAnswer& answer)
{
    answer.Given == LoginAnswer::Result::Accepted ? GetMessageBox().Close() : Refuse(GetRefusalKey(answer.Given));
}

bool AccountLogin::OnWindowMessage(uint32_t message, uintptr_t, intptr_t)
{
    if (message == WM_CONNECTION_LOST)
    {
        // Tells a server that broke off from one that never answered.
        Refuse(NetClient::Instance().WasReached() ? "DisconnectServer" : "ServerNotOpen");
    }
    return message == WM_CONNECTION_LOST;
}

void AccountLogin::Refuse(std::string_view textKey)
{
    // The connection and the waiting box go before the reason is shown. OnFailureRead() follows
    // only from InformPlayer's callback, after OnLoginFailed().
    LogoLogic::Instance().CloseConnection();
    GetMessageBox().Close();
    Listeners.Notify([](IAccountLoginEvent& listener) { listener.OnLoginFailed(); });
    InformPlayer(GetMessageText(textKey),
                 [this] { Listeners.Notify([](IAccountLoginEvent& listener) { listener.OnFailureRead(); }); });
}
