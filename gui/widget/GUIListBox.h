#pragma once

#include "gui/widget/GUIRow.h"
#include "gui/widget/GUIScrollArea.h"

namespace UI
{
class GUIListBox;

// A row of a list; its owner puts the content in. The mask lights it while it is chosen or under the pointer.
class GUIListItem final : public GUIRow
{
public:
    GUIElementType GetType() const override { return GUIElementType::ListItem; }
    void Init(std::string_view texture, std::string_view maskTexture);
    void SetMaskPos(GUIPoint position);

    int32_t GetPieceCount() const override { return Mask ? 1 : 0; }
    int32_t GetIndex() const; // -1 outside a list

    void SetRect(const GUIRect& rect) override;

private:
    friend class GUIListBox;

    void Render(const View& view) const override;
    void OnClicked(const GUIEvent& release) override { Notify(GUINotice::RowClicked, release); }

    GUIListBox* List = nullptr;
    GUITexture* Mask = nullptr;
    GUIPoint MaskPos;
};

// Rows below each other, of which one can be chosen.
class GUIListBox final : public GUIScrollArea
{
public:
    GUIListBox() { CanHover = false; }

    GUIElementType GetType() const override { return GUIElementType::ListBox; }
    void Init(std::string_view texture, std::string_view scrollTexture, int32_t itemHeight);

    GUIListItem& AddItem() { return InsertItem(Items.size()); }
    GUIListItem& AddItemToFront() { return InsertItem(0); }
    void RemoveItem(int32_t index);
    void ClearItem();
    int32_t GetListCount() const { return int32_t(Items.size()); }
    GUIListItem* GetListItem(int32_t index) const; // null when there is none
    int32_t FindRow(int32_t id) const;             // the index of the row with that id, or -1

    int32_t GetActiveList() const;  // the index of the chosen row; -1 for none
    int32_t GetActiveId() const;    // its id
    void ActiveList(int32_t index); // chooses it and tells nobody; -1 for none

    // The row stands at the top then, if there is enough below it, and in a bottom-aligned list at the bottom. Behind
    // the last one, that is meant.
    void ScrollTo(int32_t index);
    int32_t GetItemHeight() const { return ItemHeight; }
    void SetItemHeight(int32_t height) { ItemHeight = height; } // of rows to come
    void SetItemOffset(int32_t gap);
    // Rows that do not fill the list stand at its bottom.
    void SetBottomAligned(bool aligned);

    void SetRect(const GUIRect& rect) override;
    void SetVisible(bool visible) override;
    void RemoveChild(IGUIElement& child) override;
    bool OnEvent(const GUIEvent& event) override;

protected:
    float GetScroll() const override;

private:
    friend class GUIListItem;

    GUIListItem& InsertItem(size_t index);
    void Layout(size_t first);
    float GetContentHeight() const override;

    std::vector<GUIListItem*> Items;
    ElementRef<GUIListItem> Chosen;
    int32_t ItemHeight = 1, Gap = 0;
    bool BottomAligned = false;
};
}
