#pragma once

#include "logic/guild/ConsortiaNoticeRegister.h"
#include "records/ConsortiaRecords.h"
#include "UILogic/guild/EditableWords.h"
#include "UILogic/window/LayoutWindow.h"
#include "UILogic/window/RowTable.h"

// The parts of the guild window that list something. Each follows what the player has chosen in it.
class ConsortiaTab : public LayoutWindow, public IConsortiaNoticeEvent
{
protected:
    static constexpr std::string_view Font = "T_Consortia"; // of all rows

    // What he is about to do needs one: he reads that without it.
    static bool IsChosen(uint32_t id);
    // Of the wish that leads to that success: each has ten numbers of its own.
    static bool IsAmong(ConsortiaResult result, ConsortiaResult success)
    {
        return uint8_t(result) / 10 == uint8_t(success) / 10;
    }
    // Numbers and words in texts whose ids are given with them.
    struct Detail
    {
        int32_t Widget;
        std::u16string Text;
    };
    void ShowDetails(std::initializer_list<Detail> details) const;

private:
    void OnShown() override { RefreshLater(); }
    void OnConsortiaDataChanged() override { RefreshLater(); }
};

// The members of the player's guild.
class ConsortiaMemberTab final : public ConsortiaTab
{
public:
    void SetUp(LayoutWindow& guild);

private:
    bool OnClick(int32_t id) override;
    bool OnWidgetEvent(const UI::GUIEvent& event) override;
    void Refresh() override;

    void ShowMember() const;
    void ShowButtons() const;
    void Act(int32_t button, uint32_t member) const;

    RowTable Members;
    EditableWords Notice;
};

// All guilds that the player has heard of.
class ConsortiaGuildTab final : public ConsortiaTab
{
public:
    void SetUp(LayoutWindow& guild);
    // Those that wait for an answer no longer do so.
    void EnableRequests() const;

private:
    bool OnClick(int32_t id) override;
    bool OnWidgetEvent(const UI::GUIEvent& event) override;
    void Refresh() override;
    void OnConsortiaResult(ConsortiaResult result, const std::u16string& name) override;

    void ShowGuild();

    RowTable Guilds;
    EditableWords Declaration;
};

// Alliances of guilds.
class ConsortiaUnionTab final : public ConsortiaTab
{
public:
    void SetUp(LayoutWindow& guild);
    void EnableRequests() const;

private:
    bool OnClick(int32_t id) override;
    bool OnWidgetEvent(const UI::GUIEvent& event) override;
    void Refresh() override;
    void OnConsortiaResult(ConsortiaResult result, const std::u16string& name) override;

    void ShowUnion();

    RowTable Unions, Guilds;
    EditableWords Notice;
};
