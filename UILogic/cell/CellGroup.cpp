#include "UILogic/cell/CellGroup.h"

#include "gui/layout/MakeWidget.h"
#include "gui/layout/UILoader.h"
#include "gui/widget/GUIManager.h"
#include "Lib_Base/Inc/Format.h"
#include "UILogic/tooltip/SuspendMng.h"

#include <algorithm>

using UI::GUINotice;

namespace
{
class CellGroups : public Singleton<CellGroups>
{
public:
    Register<CellGroup> All;
};

// The pointer goes through it to the frame, which alone is a cell for everybody.
UI::ElementRef<> AddLayer(UI::IGUIElement& frame, std::string_view look, const UI::GUIRect& place)
{
    UI::IGUIElement* layer = MakeWidget(UILoader::Instance().GetTemplate(look), frame);
    if (layer)
    {
        layer->SetRect(place);
        layer->SetCanHover(false);
        layer->SetVisible(false);
    }
    return layer;
}
}

CellGroup::CellGroup(ICellOwner& owner) : Owner(owner)
{
    CellGroups::Instance().All.Add(this);
}

void CellGroup::Add(UI::ElementRef<> frame)
{
    constexpr float rim = 5;
    const UI::GUIRect size = frame->GetLocalRect().MovedTo({});
    Cell cell;
    cell.Frame = frame;
    cell.Icon = AddLayer(*frame, "T_Item", size.WithoutRim(rim));
    cell.Icon->SetVertexBase(true);
    cell.CoolDown = CoolDownIcon(*cell.Icon);
    cell.Cover = AddLayer(*frame, "T_ItemDisable", size);
    cell.Lock = AddLayer(*frame, "T_ItemLock", size);
    cell.Mark = AddLayer(*frame, "T_ItemChosen", size);
    Draw(Cells.emplace_back(cell));
}

const CellGroup::Cell* CellGroup::FindCell(const UI::IGUIElement* frame) const
{
    const auto found =
        std::ranges::find_if(Cells, [=](const Cell& cell) { return frame && cell.Frame.Get() == frame; });
    return found == Cells.end() ? nullptr : &*found;
}

UI::ElementRef<> CellGroup::Find(int32_t id) const
{
    const auto found = std::ranges::find_if(Cells, [=](const Cell& cell) { return cell.Frame->GetID() == id; });
    return found == Cells.end() ? UI::ElementRef<>() : found->Frame;
}

void CellGroup::Refresh(int32_t id)
{
    if (const Cell* cell = FindCell(Find(id).Get()))
    {
        Draw(*cell);
    }
}

void CellGroup::RefreshAll()
{
    std::ranges::for_each(Cells, [this](const Cell& cell) { Draw(cell); });
}

void CellGroup::Draw(const Cell& cell)
{
    const CellView view = Owner.GetCell(cell.Frame->GetID());
    cell.Icon->SetVisible(!view.Icon.empty());
    cell.Icon->SetTexture(view.Icon);
    cell.Icon->SetTextureRect(view.IconRect);
    cell.Icon->SetText(view.Count > 1 ? Format(u"%u", view.Count) : u"");
    cell.Cover->SetVisible(view.IsCovered);
    cell.Lock->SetVisible(view.IsClosed);
    cell.Mark->SetVisible(view.IsChosen);
    if (SuspendMng::Instance().IsVisible() && UI::GUIManager::Instance().GetHoverElement() == cell.Frame.Get())
    {
        ShowTip(cell);
    }
}

void CellGroup::ShowTip(const Cell& cell) const
{
    SuspendMng::Instance().Show(Owner.GetCell(cell.Frame->GetID()).Tip, cell.Frame->GetRect());
}

bool CellGroup::OnEvent(const UI::GUIEvent& event)
{
    if (event.Is(GUINotice::Dropped))
    {
        DropOn(event.Element);
        return true;
    }
    const Cell* cell = event.Kind == UI::GUIEventKind::Notice ? FindCell(event.Element) : nullptr;
    if (!cell)
    {
        return false;
    }
    const int32_t id = cell->Frame->GetID();
    switch (event.Notice)
    {
    case GUINotice::Hovered: ShowTip(*cell); break;
    case GUINotice::Left: SuspendMng::Instance().HideAll(); break;
    case GUINotice::DragStarted: Take(*cell, event); break;
    case GUINotice::RightClicked: Owner.OnCellClick(id, true); break;
    case GUINotice::Clicked:
        HandShow::Instance().IsHolding() ? DropOn(cell->Frame.Get()) : Owner.OnCellClick(id, false);
        break;
    default: return false;
    }
    return true;
}

void CellGroup::Take(const Cell& cell, const UI::GUIEvent& event) const
{
    const int32_t id = cell.Frame->GetID();
    HandSource source = Owner.GetHandSource(id);
    if (source.Kind != HandKind::None)
    {
        CellView view = Owner.GetCell(id);
        source.Icon = std::move(view.Icon);
        source.IconRect = view.IconRect;
        source.Count = view.Count;
        source.IsSplit = (source.IsSplit || event.Shift) && view.Count > 1;
        SuspendMng::Instance().HideAll();
        HandShow::Instance().Take(std::move(source));
    }
}

// Onto a cell of whichever window. Elsewhere it stays on the cursor for the next click.
void CellGroup::DropOn(const UI::IGUIElement* element)
{
    CellGroups::Instance().All.NotifyUntil(
        [=](const CellGroup& group)
        {
            const Cell* cell = group.FindCell(element);
            if (cell)
            {
                HandShow::Instance().Drop(group.Owner.GetHandTarget(cell->Frame->GetID()));
            }
            return cell != nullptr;
        });
}

void CellGroup::Update()
{
    for (Cell& cell : Cells)
    {
        if (cell.Icon->IsOnScreen())
        {
            cell.CoolDown.SetProgress(Owner.GetCoolDown(cell.Frame->GetID()));
        }
    }
}

void CellGroup::UpdateAll()
{
    CellGroups::Instance().All.Notify([](CellGroup& group) { group.Update(); });
}
