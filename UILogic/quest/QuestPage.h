#pragma once

#include "logic/quest/QstManager.h"
#include "UILogic/cell/CellGroup.h"
#include "UILogic/TextColumn.h"

// What an area of a window says of a quest, section by section.
class QuestPage final : public ICellOwner
{
public:
    enum class Links
    {
        Lead, // to the place that they name
        AreWords
    };
    void Open(UI::ElementRef<UI::GUIContainer> area, Links links);
    void Clear();

    // The sections. All after Begin() are about the same quest.
    void Begin(uint32_t quest);
    void AddTalk(const std::u16string& text);
    void AddDescription();
    void AddTargets();
    void AddRewards();

    // 0 when he has none.
    uint32_t GetQuest() const { return Quest; }
    // Of the things from which he gets one, as records count them; nothing while he has yet to choose.
    std::optional<uint32_t> GetChoice() const;

    bool OnEvent(const UI::GUIEvent& event);

private:
    CellView GetCell(int32_t id) const override;
    void OnCellClick(int32_t id, bool rightButton) override;

    void AddHeading(const char* key);
    void AddText(const std::u16string& text);
    void AddThing(uint32_t number);
    void AddChoice(const QuestRewardRecord& reward);

    TextColumn Column;
    Links LinkUse = Links::Lead;
    CellGroup Cells{*this};
    uint32_t Quest = 0;
    std::vector<uint32_t> Things;                      // of ThingInfo, by cell
    std::vector<std::pair<int32_t, uint32_t>> Choices; // the cell of each, and its number among them
    std::optional<int32_t> Chosen;                     // cell
};
