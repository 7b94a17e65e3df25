/*
 * Draws cells from what their owner says and turns mouse events on them into tooltips, clicks and
 * carrying. Draw asks the owner for a fresh CellView, so a change in the content shows only after
 * a refresh. OnEvent sorts the events of a window: Take puts the owner's HandSource on the cursor,
 * and DropOn searches the groups of all windows for the cell that was hit. UpdateAll moves the
 * cool-downs on between refreshes and empties the hand when the window it was filled from is no
 * longer on screen.
 */
#include "UILogic/cell/CellGroup.h"

#include "gui/draw/GUIRenderManager.h"
#include "gui/layout/UILoader.h"
#include "gui/text/TextLayout.h"
#include "gui/widget/GUICheckBox.h"
#include "gui/widget/GUIManager.h"
#include "gui/widget/GUIText.h"
#include "Lib_Base/Inc/Format.h"
#include "UILogic/tooltip/ShowIcon.h"
#include "UILogic/tooltip/SuspendMng.h"

#include <algorithm>

using UI::GUINotice;

namespace
{
// Shared by all windows, since what is taken in one may be dropped in another. Take sets Source,
// and UpdateAll watches it.
struct CellGroups : Singleton<CellGroups>
{
    Register<CellGroup> All;
    UI::ElementRef<> Source; // the window that the player has taken something from
};

// Its text says how many there are. The pointer goes through all layers to the frame, which alone is a cell for
// everybody.
UI::ElementRef<> MakeIcon(UI::IGUIElement& frame)
{
    UI::IGUIElement& picture = TakePicture(frame);
    const UITemplate& look = UILoader::Instance().GetTemplate("T_Item");
    picture.Init("", look.Font, look.FontColor);
    picture.SetTextWeight(look.TextWeight);
    picture.SetOutLine(look.OutLine);
    picture.SetTextFormat(UI::TextRight | UI::TextBottom);
    picture.SetCanHover(false);
    return picture;
}

// As large as the frame.
UI::ElementRef<> AddCover(UI::IGUIElement& frame, const UITemplate& look)
{
    // The cover is a child of the frame, so its place counts from the frame's corner: a frame of
    // 36 by 36 at (120, 40) gets a cover of 36 by 36 at (0, 0).
    UI::GUIText& cover = UI::GUIManager::Instance().AddText(frame.GetLocalRect().MovedTo({}), &frame);
    cover.SetTexture(look.Texture);
    cover.SetVertexBase(!look.GetSource().IsEmpty()); // or it is as large in the texture, too
    cover.SetTextureRect(look.GetSource());
    cover.SetImageColor(look.ImageColor);
    cover.SetVisible(false);
    return cover;
}

// Of the chosen one: a light, unless the content has something better.
UI::ElementRef<> AddMark(UI::IGUIElement& frame)
{
    if (const UITemplate* look = UILoader::Instance().FindTemplate("T_ItemChosen"))
    {
        return AddCover(frame, *look);
    }
    // The empty look gives only size and place; white at 0.3 then brightens what lies below.
    const UI::ElementRef<> light = AddCover(frame, {});
    light->SetTexture(&UI::GUIRenderManager::Instance().GetWhite());
    light->SetImageColor({1, 1, 1, 0.3f});
    return light;
}

void ShowTip(const UI::IGUIElement& frame, const CellView& view)
{
    SuspendMng::Instance().Show(view.Tip, frame.GetRect(), view.IsInRow);
}
}

// This can run while the owner is still being built, as in ContainerWindow, so it only keeps the
// reference. Asking the owner for anything here would be too early.
CellGroup::CellGroup(ICellOwner& owner) : Owner(owner)
{
    CellGroups::Instance().All.Add(this);
}

void CellGroup::Add(UI::ElementRef<> frame)
{
    if (!frame) // the layout does not have it
    {
        return;
    }
    HandShow::Instance().AddListener(this);
    ThingContainers::Instance().AddListener(this);
    PickMode::Instance().AddThingShow(this);
    ForgetClosed();
    UILoader& looks = UILoader::Instance();
    Cell cell;
    cell.Frame = frame;
    // The picture comes before the covers, because the first child of a frame counts as its
    // picture.
    cell.Icon = MakeIcon(*frame);
    cell.CoolDown = CoolDownIcon(*cell.Icon);
    cell.Cover = AddCover(*frame, looks.GetTemplate("T_ItemDisable"));
    cell.Lock = AddCover(*frame, looks.GetTemplate("T_ItemLock"));
    cell.Mark = AddMark(*frame);
    // Draws the stored cell and not the local one, so that the state of its sweep is kept.
    Draw(Cells.emplace_back(cell));
}

// A reference turns false when its element is gone. Draw reads the id from the frame, so
// RefreshAll calls this first. Erasing moves the other cells, so no pointer from FindCell may be
// kept across it.
void CellGroup::ForgetClosed()
{
    std::erase_if(Cells, [](const Cell& cell) { return !cell.Frame; });
}

CellGroup::Cell* CellGroup::FindCell(const UI::IGUIElement* frame)
{
    // Null never matches. Otherwise, with nothing under the pointer, a cell whose frame is gone
    // would be found.
    const auto found =
        std::ranges::find_if(Cells, [=](const Cell& cell) { return frame && cell.Frame.Get() == frame; });
    return found == Cells.end() ? nullptr : &*found;
}

// Not what lies elsewhere, as in a shop.
std::optional<ThingPlace> CellGroup::FindShownThing(const UI::IGUIElement& widget)
{
    const CellView view = FindCell(&widget) ? Owner.GetCell(widget.GetID()) : CellView();
    // A tip can also be a text or something else; just a thing that is really there has a number
    // to look up.
    const Thing* const* thing = std::get_if<const Thing*>(&view.Tip);
    return thing && *thing ? ThingContainers::Instance().FindPlace((*thing)->GetNumber()) : std::nullopt;
}

UI::ElementRef<> CellGroup::Find(int32_t id) const
{
    const auto found =
        std::ranges::find_if(Cells, [=](const Cell& cell) { return cell.Frame && cell.Frame->GetID() == id; });
    return found == Cells.end() ? UI::ElementRef<>() : found->Frame;
}

void CellGroup::Refresh(int32_t id)
{
    // An unknown id gives an empty reference, which FindCell turns down, so nothing happens.
    if (Cell* cell = FindCell(Find(id).Get()))
    {
        Draw(*cell);
    }
}

void CellGroup::RefreshAll()
{
    ForgetClosed();
    std::ranges::for_each(Cells, [this](Cell& cell) { Draw(cell); });
}

void CellGroup::Draw(Cell& cell)
{
    const int32_t id = cell.Frame->GetID();
    const CellView view = Owner.GetCell(id);
    cell.Icon->SetVisible(!view.Icon.empty());
    ShowIcon(*cell.Icon, view.Icon, view.IconRect);
    // A single thing has no number: 1 leaves the text empty, 2 writes "2".
    cell.Icon->SetText(view.Count > 1 ? Format(u"%u", view.Count) : u"");
    cell.Cover->SetVisible(view.IsCovered);
    cell.Lock->SetVisible(view.IsClosed);
    cell.Mark->SetVisible(view.IsChosen);
    if (auto* box = UI::As<UI::GUICheckBox>(cell.Frame.Get()))
    {
        box->SetChecked(view.IsChosen);
    }
    // The sweep of what was there before goes with it, without the pictures of its end.
    const float coolDown = Owner.GetCoolDown(id);
    coolDown > 0 ? cell.CoolDown.SetProgress(coolDown) : cell.CoolDown.Hide();
    // While he carries something no new tooltip opens, but one that is already there follows the
    // content of its cell.
    const bool mayTell = SuspendMng::Instance().IsVisible() || !HandShow::Instance().IsHolding();
    if (mayTell && UI::GUIManager::Instance().GetHoverElement() == cell.Frame.Get())
    {
        ShowTip(*cell.Frame, view);
    }
}

// A tooltip may compare what the pointer is on with what the player wears.
void CellGroup::OnThingsChanged()
{
    const UI::IGUIElement* frame = UI::GUIManager::Instance().GetHoverElement();
    // Only an open tooltip is renewed here. Cells whose slot has changed are drawn again by
    // ContainerWindow.
    if (SuspendMng::Instance().IsVisible() && FindCell(frame))
    {
        ShowTip(*frame, Owner.GetCell(frame->GetID()));
    }
}

// A check box has no use for it.
bool CellGroup::OnRightButton()
{
    const UI::IGUIElement* frame = UI::GUIManager::Instance().GetHoverElement();
    const bool isBox = FindCell(frame) && frame->GetType() == UI::GUIElementType::CheckBox;
    // Other cells report a right click as a notice of their own, which OnEvent handles. For a
    // check box the raw release of the button has to do, together with what the pointer is on.
    if (isBox)
    {
        Owner.OnCellClick(frame->GetID(), true);
    }
    return isBox;
}

bool CellGroup::OnEvent(const UI::GUIEvent& event)
{
    // Comes before the test for a cell of this group, since the drop may have ended in another
    // window or on no cell at all.
    if (event.Is(GUINotice::Dropped))
    {
        DropOn(event.Element);
        return true;
    }
    // Does not return here: no case below takes this notice, so the answer is false and others can
    // still use it.
    if (event.Is(GUINotice::Shown))
    {
        RefreshAll(); // hidden cells keep the cool-downs of then
    }
    if (event.Is(UI::MouseAction::RightUp))
    {
        return OnRightButton();
    }
    const bool isOfCell = event.Kind == UI::GUIEventKind::Notice && FindCell(event.Element);
    if (!isOfCell)
    {
        return false;
    }
    UI::IGUIElement& frame = *event.Element;
    const int32_t id = frame.GetID();
    const bool isHolding = HandShow::Instance().IsHolding();
    switch (event.Notice)
    {
    case GUINotice::Hovered: ShowTip(frame, Owner.GetCell(id)); return true;
    case GUINotice::Left: SuspendMng::Instance().HideAll(); return true;
    case GUINotice::DragStarted:
        if (!isHolding) // else he moves on with what he carries
        {
            Take(frame, event.Shift);
        }
        return true;
    case GUINotice::Checked: Refresh(id); [[fallthrough]]; // it is ticked when the cell is chosen, not by a click
    // With something on the cursor a click is a drop. That is how he puts down what a drag has
    // left there.
    case GUINotice::Clicked: isHolding ? DropOn(&frame) : Owner.OnCellClick(id, false); return true;
    case GUINotice::RightClicked: Owner.OnCellClick(id, true); return true;
    default: return false;
    }
}

void CellGroup::Take(UI::IGUIElement& frame, bool isSplit) const
{
    HandSource source = Owner.GetHandSource(frame.GetID());
    if (source.Kind == HandKind::None)
    {
        return;
    }
    CellView view = Owner.GetCell(frame.GetID());
    source.Icon = std::move(view.Icon);
    source.IconRect = view.IconRect;
    // A split needs at least two: with a count of 1 the whole thing is taken, even with Shift
    // held.
    source.IsSplit = (source.IsSplit || isSplit) && view.Count > 1;
    CellGroups::Instance().Source = frame.GetTopLevel();
    // Before the hand is filled, as that has the cells drawn again: with the tooltip gone and the
    // hand full, Draw opens no new one.
    SuspendMng::Instance().HideAll();
    HandShow::Instance().Take(std::move(source));
}

// Onto a cell of whichever window. Elsewhere it stays on the cursor for the next click.
void CellGroup::DropOn(const UI::IGUIElement* element)
{
    CellGroups::Instance().All.NotifyUntil(
        [=](CellGroup& group)
        {
            const bool isHere = group.FindCell(element);
            if (isHere && element->IsEnable())
            {
                HandShow::Instance().Drop(group.Owner.GetHandTarget(element->GetID()));
            }
            // The group that has the cell ends the search, also when the cell is disabled. Then
            // nothing is dropped, and the thing stays on the cursor.
            return isHere;
        });
}

void CellGroup::Update()
{
    for (Cell& cell : Cells)
    {
        if (cell.Icon->IsOnScreen())
        {
            // Once nothing is left, each of these calls shows the next picture of the end, so the
            // slow tick sets their pace.
            cell.CoolDown.SetProgress(Owner.GetCoolDown(cell.Frame->GetID()));
        }
    }
}

void CellGroup::UpdateAll()
{
    CellGroups& groups = CellGroups::Instance();
    // Exists comes first, so that a tick before there is a hand passes without one.
    if (HandShow::Exists() && HandShow::Instance().IsHolding() && !groups.Source->IsOnScreen())
    {
        HandShow::Instance().Clear();
    }
    groups.All.Notify([](CellGroup& group) { group.Update(); });
}
