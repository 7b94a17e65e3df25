/*
 * Declares two tabs that join the team window and listen to TeamLogic, where a change of the team
 * or showing the tab leads to a later Refresh of its table.
 */
#pragma once

#include "logic/team/ITeamUI.h"
#include "UILogic/window/LayoutWindow.h"
#include "UILogic/window/RowTable.h"

// Players whom the player sees, with their teams.
class NearbyPlayersTab final : public LayoutWindow, public ITeamUI
{
public:
    void SetUp(LayoutWindow& team);

private:
    // The order is fixed by the check boxes, whose distance from the first one is cast to this
    // type: 0 is InTeam, 1 Alone and 2 All.
    enum class Filter
    {
        InTeam,
        Alone,
        All
    };

    bool OnClick(int32_t id) override;
    bool OnWidgetEvent(const UI::GUIEvent& event) override;
    void OnShown() override { RefreshLater(); }
    void Refresh() override;
    void OnTeamChanged() override { RefreshLater(); }

    void SetFilter(Filter filter);
    void ShowButtons() const;

    RowTable Players;
    Filter Wanted = Filter::All;
};

// Players who would like to join the player's team.
class ApplicantsTab final : public LayoutWindow, public ITeamUI
{
public:
    void SetUp(LayoutWindow& team);

private:
    bool OnClick(int32_t id) override;
    bool OnWidgetEvent(const UI::GUIEvent& event) override;
    void OnShown() override { RefreshLater(); }
    void Refresh() override;
    void OnTeamChanged() override { RefreshLater(); }

    void ShowButtons() const;

    RowTable Applicants;
};
