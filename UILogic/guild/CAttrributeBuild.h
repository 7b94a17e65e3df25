#pragma once

#include "logic/guild/ConsortiaNoticeRegister.h"
#include "records/BuildingKinds.h"
#include "UILogic/window/LayoutWindow.h"
#include "UILogic/window/RowTable.h"

// The members who could keep a shrine, and what each would add to it. The chairman chooses one.
class ShrineKeeperUI final : public LayoutWindow, public IConsortiaNoticeEvent
{
public:
    void SetUp();
    void OpenFor(const BuildingId& shrine);

private:
    bool OnClick(int32_t id) override;
    void Refresh() override;
    void OnConsortiaDataChanged() override { RefreshLater(); }

    BuildingId Shrine;
    RowTable Members;
};

// A shrine of the player's guild. It adds to what its members can do, and so does the one who keeps it.
class CAttrributeBuild final : public LayoutWindow, public IConsortiaNoticeEvent
{
public:
    void SetUp();
    void OpenFor(const BuildingId& shrine);

private:
    bool OnClick(int32_t id) override;
    void OnHidden() override { Keepers.Hide(); }
    void Refresh() override;
    void OnConsortiaDataChanged() override { RefreshLater(); }

    BuildingId Shrine;
    ShrineKeeperUI Keepers;
};
