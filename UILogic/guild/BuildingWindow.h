#pragma once

#include "logic/guild/ConsortiaConfig.h"
#include "logic/guild/ConsortiaNoticeRegister.h"
#include "records/BuildingKinds.h"
#include "UILogic/window/LayoutWindow.h"

// What the windows of all buildings have in common: what one is for or does, how long its next level takes, what that
// costs and what else it needs. What the guild is short of is red.
std::u16string DescribeBuilding(BuildingKind kind, uint8_t level);
void ShowBuildTime(std::span<const UI::ElementRef<>> hoursMinutesSeconds, uint32_t seconds);
void ShowCosts(std::span<const UI::ElementRef<>> texts, const ResourceSet& costs);
std::u16string WriteThousands(uint32_t number); // 1,000,000

// A building of the player's guild: its level, what it does, and what the next one takes.
class BuildingWindow final : public LayoutWindow, public IConsortiaNoticeEvent
{
public:
    // Where a layout has what only some buildings have: 0 for nowhere.
    struct Layout
    {
        BuildingKind Kind;
        const char* File;
        int32_t Window;
        int32_t FirstCost;
        int32_t FirstStock = 0; // texts for so many resources of the guild, from that one on
        size_t FirstResource = 0, ResourceCount = 0;
        int32_t Production = 0; // of that resource
    };
    void SetUp(const Layout& layout);
    void OpenFor(uint8_t index);

private:
    bool OnClick(int32_t id) override;
    void OnShown() override { RefreshLater(); }
    void Refresh() override;
    void OnConsortiaDataChanged() override { RefreshLater(); }
    void ShowStock(const BuildingLevelRecord* level) const;

    Layout Place{};
    BuildingId Building;
};
