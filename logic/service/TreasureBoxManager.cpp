#include "logic/service/TreasureBoxManager.h"

#include "core/message/SendRecord.h"
#include "core/script/LuaSystem.h"
#include "logic/thing/ContainerRecords.h"
#include "platform/Text.h"

BoxAnswer::BoxAnswer(ByteReader& reader)
{
    reader.Skip(5);
    Box = ReadThingPlace(reader);
}

BoxText::BoxText(ByteReader& reader)
{
    reader.Skip(4);
    Text = AnsiToUtf8(reader.ReadText8(reader.Left()));
}

void TreasureBoxManager::SetUp()
{
    Receive(&TreasureBoxManager::OnAnswer);
    Receive(&TreasureBoxManager::OnText);
    LuaSystem& scripts = LuaSystem::Instance();
    scripts.Bind("ThingScriptList.OpenTreasureBox",
                 [](uint8_t container, int32_t slot, uint32_t parameter) {
                     return OpenTreasureBox({ContainerType(container), slot}, parameter);
                 });
    scripts.Bind("ThingScriptList.SendScriptText", [](std::string text) { return SendScriptText(text); });
}

bool TreasureBoxManager::OpenTreasureBox(const ThingPlace& place, uint32_t parameter)
{
    const Thing* thing = FindThing(place);
    if (!thing || !IsBag(place.Container) || !thing->AsItem() ||
        thing->AsItem()->GetItemType() != ItemType::TreasureBox)
    {
        return false;
    }
    MessageRecord record = BeginWish(BoxAnswer::Identifier, place);
    record.WriteZeros(1);
    record.Write(parameter);
    return ThingContainers::Instance().Ask(std::move(record), ThingLockState::TreasureBox, {place});
}

bool TreasureBoxManager::SendScriptText(const std::string& text)
{
    const std::string sent = Utf8ToAnsi(text);
    if (sent.size() > BoxText::LongestText)
    {
        return false;
    }
    MessageRecord record(BoxText::Identifier);
    record.WriteText8(sent, sent.size() + 1);
    SendRecord(std::move(record));
    return true;
}

void TreasureBoxManager::OnAnswer(const BoxAnswer& answer)
{
    ThingContainers::Instance().Free(answer.Box, ThingLockState::TreasureBox);
}

// The text stays an argument, whatever is in it.
void TreasureBoxManager::OnText(const BoxText& text)
{
    LuaSystem::Instance().Call("TBScriptMsg", text.Text);
}
