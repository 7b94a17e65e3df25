#include "core/session/AccountLogin.h"

#include "core/config/ClientConfig.h"
#include "core/config/Password.h"
#include "core/message/MessageSubject.h"
#include "core/session/LogoLogic.h"
#include "core/session/StateRecords.h"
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

enum class LoginResult : uint8_t
{
    WrongAccount,
    Accepted,
    AccountUnusable,
    AddressUnusable = 4,
    AccountRefused = 6,
    AdapterUnknown
};

void ShowBox(BoxId id, const char* key, IMessageBoxEvent* sink)
{
    GetMessageBox().Show(id, IMessageBox::None, GetMessageText(key), sink);
}

const char* GetRefusalKey(LoginResult result)
{
    switch (result)
    {
    case LoginResult::WrongAccount: return "AccountError";
    case LoginResult::AccountUnusable:
    case LoginResult::AccountRefused: return "AccountUnuse";
    case LoginResult::AddressUnusable: return "IPUnuse";
    case LoginResult::AdapterUnknown: return "MACNotMatch";
    default: return "VersionError";
    }
}
}

void AccountLogin::SetUp()
{
    MessageSubject::Instance().Attach(LoginAnswer, this);
    const ClientConfig& config = ClientConfig::Instance();
    std::string digest = WideToUtf8(config.GetParameter(u"key"));
    Login(config.GetParameter(u"userid"), digest.empty() ? DigestPassword(u"") : digest,
          WideToAnsi(config.GetParameter(u"from")));
}

void AccountLogin::Release()
{
    MessageSubject::Instance().DetachAll(this);
    GetMessageBox().Forget(this);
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

void AccountLogin::Update(const NetMessage& message)
{
    ByteReader reader = message.GetReader();
    auto result = reader.Read<LoginResult>();
    if (!CheckWhole(message, reader))
    {
        return;
    }
    GetMessageBox().Close();
    if (result != LoginResult::Accepted)
    {
        LogoLogic::Instance().CloseConnection();
        ShowBox(Refusal, GetRefusalKey(result), this);
    }
}

// No box has a button that tries again: the launcher has to start the game anew.
void AccountLogin::OnMessageBoxResult(const MessageBoxResult& result)
{
    if (result.BoxId == Waiting)
    {
        LogoLogic::Instance().CloseConnection();
    }
    GetMessageBox().Close();
    ShowBox(Notice, "RefreshBrowser", this);
}
