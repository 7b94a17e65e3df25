#pragma once

#include "core/message/MessageBox.h"
#include "core/message/RecordReceiver.h"
#include "Lib_Base/Inc/GameManager.h"
#include "Lib_Base/Inc/Singleton.h"
#include "records/LoginRecords.h"

class IAccountLoginEvent : public virtual ListenerBase
{
public:
    virtual void OnLoginBegan() = 0;
    virtual void OnLoginFailed() = 0; // the player reads why
    virtual void OnFailureRead() = 0; // and goes on

protected:
    ~IAccountLoginEvent() = default;
};

// Logs in and tells the player in the message box how it goes. When the launcher has handed over an account, it does so
// by itself with each entry into the logo state.
class AccountLogin final : public GameManager,
                           public RecordReceiver,
                           public IMessageBoxEvent,
                           public Singleton<AccountLogin>
{
public:
    void SetUp() override;

    void AddListener(IAccountLoginEvent* listener) { Listeners.Add(listener); }

    // The password comes as its digest.
    void Login(const std::u16string& account, const std::string& passwordDigest, const std::string& origin);
    // Ends the login, if there is one, and says why.
    void Refuse(std::string_view textKey);

    bool OnWindowMessage(uint32_t message, uintptr_t wParam, intptr_t lParam) override;
    void OnMessageBoxResult(const MessageBoxResult&) override { Refuse("RefreshBrowser"); }

private:
    void OnAnswer(const LoginAnswer& answer);

    Register<IAccountLoginEvent> Listeners;
};
