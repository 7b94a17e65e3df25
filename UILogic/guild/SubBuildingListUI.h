#pragma once

#include "gui/widget/GUIContainer.h"
#include "logic/guild/ConsortiaNoticeRegister.h"
#include "records/BuildingKinds.h"
#include "UILogic/window/LayoutWindow.h"

#include <vector>

// Buildings of the player's guild, and what each is at. A click opens its own window.
class SubBuildingListUI final : public LayoutWindow, public IConsortiaNoticeEvent
{
public:
    // Defined here, so that tables of other sources can hold them.
    inline static const std::vector<BuildingKind> Shrines = {BuildingKind(102), BuildingKind(103), BuildingKind(104),
                                                             BuildingKind(105)};
    // But for the hall, whose window asks for them.
    inline static const std::vector<BuildingKind> AllKinds = {
        BuildingKind::WarDrum,    BuildingKind::Storage, BuildingKind::TrainingGround,
        BuildingKind::QuestBoard, BuildingKind::Embassy, BuildingKind(102),
        BuildingKind(103),        BuildingKind(104),     BuildingKind(105),
        BuildingKind::Wood,       BuildingKind::Ore,     BuildingKind::Crystal,
        BuildingKind::Food};

    void SetUp();
    // Where there is only one to choose, its window opens at once.
    void ShowKinds(const std::vector<BuildingKind>& kinds);

private:
    struct Row
    {
        BuildingId Building;
        UI::ElementRef<> Item, State;
    };

    bool OnClick(int32_t id) override;
    void Refresh() override;
    void OnConsortiaDataChanged() override { RefreshLater(); }
    void AddRow(const BuildingId& building);

    UI::ElementRef<UI::GUIContainer> Area;
    std::vector<BuildingKind> Kinds;
    std::vector<Row> Rows;
};
