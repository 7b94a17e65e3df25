#pragma once

#include "gui/widget/GUIEditBase.h"
#include "Lib_Base/Inc/GameManager.h"
#include "Lib_Base/Inc/Singleton.h"
#include "logic/guild/ConsortiaNoticeRegister.h"
#include "logic/thing/ThingContainers.h"
#include "records/BuildingKinds.h"
#include "UILogic/window/LayoutWindow.h"

#include <array>

// Things from the player's bag that shorten the work on buildings, or open the second site.
class BuildingHelpUI final : public LayoutWindow, public IContainerEvent
{
public:
    enum class Use
    {
        Speed,
        Queue
    };
    void SetUp();
    void OpenFor(Use use);

private:
    struct Row
    {
        UI::ElementRef<> Icon, Text;
        UI::ElementRef<UI::GUIEditBase> Number;
        ThingPlace Place;
        uint64_t Thing = 0; // its number; another one may lie there by now
    };

    bool OnWidgetEvent(const UI::GUIEvent& event) override;
    void Refresh() override;
    void OnThingsChanged() override { RefreshLater(); }
    void ShowRow(Row& row, const ThingPlace& place) const;
    void Act(const std::string& button, const Row& row) const;

    Use For = Use::Speed;
    std::array<Row, 12> Rows;
};

// What the player's guild builds, and what comes after that. The times run while he looks.
class ConsortiaBuildUp final : public GameManager,
                               public LayoutWindow,
                               public IConsortiaNoticeEvent,
                               public Singleton<ConsortiaBuildUp>
{
public:
    void SetUp() override;
    void SlowTick() override;

private:
    bool OnClick(int32_t id) override;
    void OnShown() override { RefreshLater(); }
    void OnHidden() override { Help.Hide(); }
    void Refresh() override;
    void OnConsortiaDataChanged() override { RefreshLater(); }

    static constexpr size_t RowCount = 4; // two sites, and two orders that wait
    BuildingId GetBuilding(size_t row) const;
    void ShowRow(size_t row) const;
    void AskToCancel(const BuildingId& building) const;

    BuildingHelpUI Help;
    int64_t Second = 0; // for which the times were written
};
