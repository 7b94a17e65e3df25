#pragma once

#include "logic/quest/QstManager.h"
#include "UILogic/cell/CellGroup.h"
#include "UILogic/window/TextColumn.h"

// What an area of a window says of a quest: what it is about, what to do, and what it is worth.
class QuestPage final : public ICellOwner
{
public:
    enum class Kind
    {
        Talk,     // with an NPC, who takes it back, too. Links lead nowhere: who follows one leaves him.
        Accepted, // in the quest book
        New
    };
    void Open(UI::ElementRef<UI::GUIContainer> area, Kind kind);

    // False, and it is empty, for a quest that the player does not have, or that has no texts. One that was open
    // already stays as far as he has read it, with what he has chosen.
    bool Show(uint32_t quest);
    void Clear() { Show(0); }

    // 0 when he has none.
    uint32_t GetQuest() const { return Quest; }
    // Of the things from which he gets one, as records count them; nothing while he has yet to choose.
    std::optional<uint32_t> GetChoice() const { return Choice; }

    bool OnEvent(const UI::GUIEvent& event);

private:
    struct Reward
    {
        uint32_t Thing; // of ThingInfo
        std::optional<uint32_t> Choice = {};
    };

    CellView GetCell(int32_t id) const override;
    void OnCellClick(int32_t id, bool rightButton) override;

    // It has several, each with a font of its own: the letter is that of its template.
    void BeginSection(const char* heading, char letter);
    void AddText(const std::u16string& text);
    void AddTargets(const QuestEntry& entry, const QuestLocaleRecord& locale);
    void AddRewards(const QuestEntry& entry);
    void AddThings(const QuestRewardRecord& reward, bool canChoose);
    void AddCells(const char* heading, const std::vector<Reward>& things);

    TextColumn Column;
    std::string Font; // of the section
    Kind Use = Kind::Talk;
    CellGroup Cells{*this};
    uint32_t Quest = 0;
    std::vector<Reward> Rewards; // by cell
    std::optional<uint32_t> Choice;
};
