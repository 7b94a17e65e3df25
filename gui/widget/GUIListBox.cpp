/*
 * Stacks rows in a scroll area and keeps at most one of them chosen. Items holds the rows from top
 * to bottom, and Layout places them whenever a row comes, goes or changes its height, or the list
 * its gap or size. A click on a row arrives in GUIListBox::OnEvent, which moves the choice, runs
 * the script and hands the notice on. Rows leave by being closed, and RemoveChild then takes them
 * out of Items.
 */
#include "gui/widget/GUIListBox.h"

#include "gui/draw/GUIRenderManager.h"
#include "gui/widget/GUIManager.h"

#include <algorithm>

namespace UI
{
void GUIListItem::Init(std::string_view texture, std::string_view maskTexture)
{
    SetTexture(texture);
    Mask = maskTexture.empty() ? nullptr : &GUIRenderManager::Instance().LoadTexture(maskTexture);
    Changed();
}

void GUIListItem::SetMaskPos(GUIPoint position)
{
    MaskPos = position;
    Changed();
}

int32_t GUIListItem::GetIndex() const
{
    return List ? int32_t(std::ranges::find(List->Items, this) - List->Items.begin()) : -1;
}

void GUIListItem::SetRect(const GUIRect& rect)
{
    bool isOtherHeight = rect.GetHeight() != LocalRect.GetHeight();
    IGUIElement::SetRect(rect);
    // A change of place or width alone moves no other row. After a change of height, Layout also
    // puts this row back under the one before it and gives it the common width.
    if (List && isOtherHeight)
    {
        List->Layout(size_t(GetIndex()));
    }
}

void GUIListItem::Render(const View& view) const
{
    IGUIElement::Render(view);
    const bool isChosen = List && List->Chosen.Get() == this;
    if (Mask && (IsHovered() || isChosen))
    {
        ColorRecord light = GetImageColor();
        // At an image alpha of 0.5, a chosen row is lit with 0.5 and one that is only hovered with
        // 0.2.
        light.Alpha *= isChosen ? 1 : 0.4f;
        view.Canvas.AddQuad(*Mask, view.Place, view.Place.MovedTo(MaskPos), light, view.Clip);
    }
}

void GUIListBox::Init(std::string_view texture, std::string_view scrollTexture, int32_t itemHeight)
{
    SetTexture(texture);
    GetScrollBar().Init(scrollTexture, false);
    ItemHeight = std::max(itemHeight, 1);
}

GUIListItem& GUIListBox::InsertItem(size_t index)
{
    auto& item =
        GUIManager::Instance().Add<GUIListItem>(GUIRect::FromEdges(0, 0, GetRowWidth(), float(ItemHeight)), this);
    item.List = this;
    Items.insert(Items.begin() + ptrdiff_t(index), &item);
    Layout(index);
    return item;
}

// From that row on.
void GUIListBox::Layout(size_t first)
{
    // Needs first <= Items.size(). With rows 20 high and a gap of 2, the tops are 0, 22 and 44.
    float top = first == 0 ? 0 : Items[first - 1]->GetLocalRect().Bottom + float(Gap);
    for (size_t i = first; i < Items.size(); ++i)
    {
        Items[i]->LocalRect = Items[i]->LocalRect.MovedTo({0, top}); // Changed() is called once for all
        top = Items[i]->LocalRect.Bottom + float(Gap);
    }
    // Only now is it known whether there is a scroll bar. When it has come, or gone, all rows are of another width.
    const float width = GetRowWidth();
    for (GUIListItem* item : Items)
    {
        item->LocalRect.Right = item->LocalRect.Left + width;
    }
    Changed();
}

void GUIListBox::RemoveItem(int32_t index)
{
    if (GUIListItem* item = GetListItem(index))
    {
        item->Close();
    }
}

void GUIListBox::ClearItem()
{
    while (!Items.empty())
    {
        // From the back, so no remaining row has to move. The loop ends only because Close leads
        // to RemoveChild, which shortens Items.
        Items.back()->Close();
    }
}

GUIListItem* GUIListBox::GetListItem(int32_t index) const
{
    // A negative index becomes a huge size_t and fails the same test as one past the end.
    return size_t(index) < Items.size() ? Items[size_t(index)] : nullptr;
}

int32_t GUIListBox::FindRow(int32_t id) const
{
    auto found = std::ranges::find(Items, id, &IGUIElement::GetID);
    return found == Items.end() ? -1 : int32_t(found - Items.begin());
}

int32_t GUIListBox::GetActiveList() const
{
    return Chosen ? Chosen->GetIndex() : -1;
}

int32_t GUIListBox::GetActiveId() const
{
    // Rows are made with the id -1, so -1 can also mean a chosen row that was given no other.
    return Chosen ? Chosen->GetID() : -1;
}

void GUIListBox::ActiveList(int32_t index)
{
    Chosen = GetListItem(index);
    Changed();
}

void GUIListBox::ScrollTo(int32_t index)
{
    // Of 5 rows, index 9 means row 4. In an empty list the index becomes -1, and nothing scrolls.
    if (const GUIListItem* item = GetListItem(std::min(index, GetListCount() - 1)))
    {
        const GUIRect& row = item->GetLocalRect();
        ScrollToHeight(BottomAligned ? row.Bottom - LocalRect.GetHeight() : row.Top);
    }
}

void GUIListBox::SetItemOffset(int32_t gap)
{
    Gap = gap;
    Layout(0);
}

void GUIListBox::SetBottomAligned(bool aligned)
{
    BottomAligned = aligned;
    Changed();
}

void GUIListBox::SetRect(const GUIRect& rect)
{
    IGUIElement::SetRect(rect);
    Layout(0);
}

void GUIListBox::SetVisible(bool visible)
{
    IGUIElement::SetVisible(visible);
    if (!visible)
    {
        ScrollToTop(); // where the player finds it again
    }
}

void GUIListBox::RemoveChild(IGUIElement& child)
{
    GUIScrollArea::RemoveChild(child);
    auto item = std::ranges::find(Items, &child);
    if (item == Items.end())
    {
        return;
    }
    (*item)->List = nullptr;
    // The index is now that of the row that followed. After the last row it equals Items.size(),
    // and Layout only adapts the widths.
    size_t index = size_t(Items.erase(item) - Items.begin());
    Layout(index);
}

float GUIListBox::GetContentHeight() const
{
    return Items.empty() ? 0 : Items.back()->GetLocalRect().Bottom;
}

float GUIListBox::GetScroll() const
{
    const float free = LocalRect.GetHeight() - GetContentHeight(), scroll = GUIScrollArea::GetScroll();
    if (BottomAligned)
    {
        return free > 0 ? free : scroll;
    }
    // The upper edge cuts no row, unless the last one is at the lower edge.
    auto first =
        std::ranges::lower_bound(Items, -scroll, {}, [](const GUIListItem* item) { return item->GetLocalRect().Top; });
    // Snaps to the next row top, but not past the end. With five rows of 20 in a list 50 high,
    // free is -50: a scroll of -30 becomes -40, and -45 becomes -50 instead of -60.
    return first == Items.end() ? scroll : std::max(-(*first)->GetLocalRect().Top, std::min(free, 0.0f));
}

bool GUIListBox::OnEvent(const GUIEvent& event)
{
    if (!event.Is(GUINotice::RowClicked))
    {
        return GUIScrollArea::OnEvent(event);
    }
    // The script may close this list, so the click is delivered only if the list is still there.
    ElementRef self(*this);
    GUIEvent click = event;
    if (event.Element == Chosen.Get())
    {
        click.Notice = GUINotice::RowClickedAgain;
    }
    else
    {
        Chosen = As<GUIListItem>(event.Element);
        Changed();
        FireScriptEvent(ScriptEvent::Selected);
    }
    if (self)
    {
        Deliver(click);
    }
    return true;
}
}
