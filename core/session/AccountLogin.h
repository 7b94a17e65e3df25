#pragma once

#include "core/message/MessageBox.h"
#include "core/message/RecordReceiver.h"
#include "core/session/LoginRecords.h"
#include "Lib_Base/Inc/GameManager.h"
#include "Lib_Base/Inc/Singleton.h"

// Logs in and tells the player in the message box how it goes. With each entry into the logo state it does so by
// itself, with what the launcher has handed over.
class AccountLogin final : public GameManager,
                           public RecordReceiver,
                           public IMessageBoxEvent,
                           public Singleton<AccountLogin>
{
public:
    void SetUp() override;

    void Login(const std::u16string& account, const std::string& passwordDigest, const std::string& origin);

    void OnMessageBoxResult(const MessageBoxResult& result) override;

private:
    void OnAnswer(const LoginAnswer& answer);
};
