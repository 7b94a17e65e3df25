#pragma once

#include "core/message/RecordReceiver.h"
#include "Lib_Base/Inc/GameManager.h"
#include "Lib_Base/Inc/Singleton.h"
#include "logic/thing/ThingContainers.h"
#include "records/ThingUseRecords.h"

// Treasure boxes are opened by scripts of the content, which also show what was in them.
class TreasureBoxManager final : public GameManager, public RecordReceiver, public Singleton<TreasureBoxManager>
{
public:
    void SetUp() override;

private:
    static bool OpenTreasureBox(const ThingPlace& place, uint32_t parameter);
    static bool SendScriptText(const std::string& text);

    void OnAnswer(const BoxAnswer& answer);
    void OnText(const BoxText& text);
};
