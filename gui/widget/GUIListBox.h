#pragma once

#include "gui/widget/GUIScrollBar.h"
#include "gui/widget/GUIText.h"

namespace UI
{
// A row of a list; its owner puts the content in. The mask lights it.
class GUIListItem final : public IGUIElement
{
public:
    GUIElementType GetType() const override { return GUIElementType::ListItem; }
    void Init(std::string_view texture, std::string_view maskTexture);
    void SetMaskPos(GUIPoint position);

    int32_t GetIndex() const; // -1 outside a list

    bool OnEvent(const GUIEvent& event) override;

protected:
    void Render(const View& view) const override;

private:
    friend class GUIListBox;

    GUITexture* Mask = nullptr;
    GUIPoint MaskPos;
    bool Lit = false, Pressed = false;
};

// Rows, of which one can be chosen.
class GUIListBox final : public IGUIElement
{
public:
    GUIListBox() { CanHover = false; }

    GUIElementType GetType() const override { return GUIElementType::ListBox; }
    void Init(std::string_view texture, std::string_view scrollTexture, int32_t itemHeight);

    GUIListItem& AddItem() { return InsertItem(int32_t(Items.size())); }
    GUIListItem& AddItemToFront() { return InsertItem(0); }
    void RemoveItem(int32_t index);
    void ClearItem();
    int32_t GetListCount() const { return int32_t(Items.size()); }
    GUIListItem* GetListItem(int32_t index) const; // null when there is none
    int32_t FindRow(int32_t id) const;             // the index of the row with that id, or -1

    int32_t GetActiveList() const; // the index of the chosen row; -1 for none
    int32_t GetActiveId() const;   // and its id
    void ActiveList(int32_t index); // chooses it and tells nobody; -1 for none

    GUIScrollBar* GetScrollBar() const { return ScrollBar; } // null before Init
    void ScrollTo(int32_t first);                            // that row stands at the top, or at the bottom
    int32_t GetItemHeight() const { return ItemHeight; }
    void SetItemHeight(int32_t height);
    void SetItemOffset(int32_t gap);
    // The newest rows stand at the bottom.
    void SetBottomAligned(bool aligned);

    void SetRect(const GUIRect& rect) override;
    void SetVisible(bool visible) override;
    void RemoveChild(IGUIElement& child) override;
    bool OnEvent(const GUIEvent& event) override;

protected:
    bool ClipsChildren() const override { return true; }
    std::optional<GUIPoint> GetChildShift(const IGUIElement& child) const override;

private:
    GUIListItem& InsertItem(int32_t index);

    std::vector<GUIListItem*> Items;
    GUIScrollBar* ScrollBar = nullptr;
};
}
