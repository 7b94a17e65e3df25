/*
 * Runs the windows that work on one hole of the artifact. Each SetUp gives Open its layout, widget
 * base, service and aid slot, and Open adds the cells, price and button at fixed distances from
 * that base. A click on a hole sets Chosen, which the highlight, the price and the request then
 * read.
 */
#include "UILogic/artifact/ArtifactWorkWindows.h"

#include "UILogic/artifact/ArtifactMainUI.h"

constexpr int32_t FirstHole = 10, AidCell = 20, SoulCell = 21, Gold = 30, Button = 40; // from the window's id on

void ArtifactWorkWindow::Open(const Kind& kind)
{
    Place = kind;
    WorkWindow::Open(kind.File, kind.Window, ArtifactManager::Instance(), kind.Number, kind.Hand);
    for (int32_t i = 0; i < int32_t(ArtifactHoleCount); ++i)
    {
        AddCell(kind.Window + FirstHole + i);
    }
    if (kind.Number == ArtifactManager::Inlaying)
    {
        AddCell(kind.Window + SoulCell, ArtifactManager::Soul);
    }
    AddCell(kind.Window + AidCell, kind.Aid);
    AddPrice(kind.Window + Gold);
    // Place and Chosen are read when the request is made, so it names the hole chosen by then.
    AddRequest(kind.Window + Button, [this] { ArtifactManager::Instance().Request(Place.Number, Chosen); });
}

CellView ArtifactWorkWindow::GetCell(int32_t id) const
{
    // In window 1000400, cell 1000412 is hole 2. AidCell would come out as 10, so there can be at
    // most ten holes.
    const int32_t hole = id - Place.Window - FirstHole;
    if (hole < 0 || hole >= int32_t(ArtifactHoleCount))
    {
        return WorkWindow::GetCell(id);
    }
    CellView view = ShowHole(size_t(hole));
    view.IsChosen = size_t(hole) == Chosen;
    return view;
}

void ArtifactWorkWindow::OnCellClick(int32_t id, bool rightButton)
{
    const int32_t hole = id - Place.Window - FirstHole;
    if (hole < 0 || hole >= int32_t(ArtifactHoleCount))
    {
        return WorkWindow::OnCellClick(id, rightButton);
    }
    Chosen = size_t(hole);
    RefreshCells();
    // Refresh shows the price, which depends on the hole.
    RefreshLater();
}

void ArtifactWorkWindow::Refresh()
{
    ShowPrice(ArtifactManager::Instance().GetCost(Place.Number, Chosen));
}

void ArtifactInlayUI::SetUp()
{
    Open({"ArtifactInlayUI.xml", 1000400, ArtifactManager::Inlaying, HandKind::ArtifactInlay,
          ArtifactManager::InlayAid});
}

void ArtifactRemoveUI::SetUp()
{
    Open({"ArtifactRemoveUI.xml", 1000500, ArtifactManager::Removing, HandKind::ArtifactRemove,
          ArtifactManager::RemovalAid});
}

void ArtifactUpgradeUI::SetUp()
{
    Open({"ArtifactUpgradeUI.xml", 1000600, ArtifactManager::Raising, HandKind::ArtifactUpgrade,
          ArtifactManager::Stone});
}
