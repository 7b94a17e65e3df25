#pragma once

#include "core/message/RecordReceiver.h"
#include "Lib_Base/Inc/GameManager.h"
#include "Lib_Base/Inc/Singleton.h"
#include "logic/thing/ThingContainers.h"

// It is open, or stays closed.
struct BoxAnswer
{
    static constexpr uint16_t Identifier = 22341;
    explicit BoxAnswer(ByteReader& reader);
    ThingPlace Box;
};

// What the server and the scripts of the content tell each other of it.
struct BoxText
{
    static constexpr uint16_t Identifier = 22340;
    static constexpr size_t LongestText = 1499; // bytes
    explicit BoxText(ByteReader& reader);
    std::string Text; // UTF-8
};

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
