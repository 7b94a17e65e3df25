#pragma once

#include "core/message/MessageBox.h"
#include "core/message/RecordReceiver.h"
#include "Lib_Base/Inc/GameManager.h"
#include "Lib_Base/Inc/Singleton.h"
#include "records/SessionRecords.h"

// Lets scripts tell the player something, and ask him: the table "INFO". They hear of the server's notes in
// "OnScriptNote", and of his answer in "OnMsgBoxCallBack".
class InfomationScript final : public GameManager,
                               public RecordReceiver,
                               public IMessageBoxEvent,
                               public Singleton<InfomationScript>
{
public:
    void SetUp() override;

private:
    void OnNote(const ScriptNote& note);
    void OnMessageBoxResult(const MessageBoxResult& result) override;
};
