#pragma once

#include "core/message/MessageBox.h"
#include "core/message/RecordReceiver.h"
#include "Lib_Base/Inc/GameManager.h"
#include "Lib_Base/Inc/Singleton.h"

// What the server tells the scripts. They decide what the player reads of it.
struct ScriptNote
{
    static constexpr uint16_t Identifier = 10300;
    explicit ScriptNote(ByteReader& reader);

    uint16_t First;
    uint8_t Second;
    std::u16string Title, Text;
};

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
