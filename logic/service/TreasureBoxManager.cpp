/*
 * Ties the scripts for treasure boxes to the records that go to the server and come from it. A
 * script opens a box or sends a text through the two bound functions; the answer frees the box
 * again, and a text that arrives is handed on to TBScriptMsg.
 */
#include "logic/service/TreasureBoxManager.h"

#include "core/message/SendRecord.h"
#include "core/script/LuaSystem.h"
#include "platform/Text.h"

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
    // IsBag and the item type are checked here because container and slot are bare numbers from a
    // script.
    if (!thing || !IsBag(place.Container) || !thing->AsItem() ||
        thing->AsItem()->GetItemType() != ItemType::TreasureBox)
    {
        return false;
    }
    return ThingContainers::Instance().Ask(OpenBoxRequest{place, parameter}, ThingLockState::TreasureBox, {place});
}

bool TreasureBoxManager::SendScriptText(const std::string& text)
{
    std::string sent = Utf8ToAnsi(text);
    // Measured after the conversion, as the limit is for the bytes that are sent: a letter of two
    // bytes in UTF-8 may take one here.
    const bool fits = sent.size() <= BoxText::LongestText;
    if (fits)
    {
        SendRecord(BoxText{std::move(sent)});
    }
    return fits;
}

void TreasureBoxManager::OnAnswer(const BoxAnswer& answer)
{
    // Whatever the answer says, the lock ends, under the same state with which it was asked for.
    ThingContainers::Instance().Free(answer.Box, ThingLockState::TreasureBox);
}

// The text stays an argument, whatever is in it.
void TreasureBoxManager::OnText(const BoxText& text)
{
    LuaSystem::Instance().Call("TBScriptMsg", AnsiToUtf8(text.Text));
}
