/*
 * Builds the widget that a UITemplate describes and hangs it below a parent. MakeWidget finds the
 * row for the type in Kinds and calls its maker, which creates the widget, sets what is special to
 * it and mostly ends in Finish. Finish applies the common looks, then visibility and enabling, and
 * the script handlers last. Tabs and tree nodes go their own way, because their owners create them
 * and decide when they are seen. A null result means that the type has no maker or that the parent
 * is of the wrong type.
 */
#include "gui/layout/MakeWidget.h"

#include "gui/draw/GUIRenderManager.h"
#include "gui/widget/GUIButtonEx.h"
#include "gui/widget/GUIChatEditEx.h"
#include "gui/widget/GUICheckBox.h"
#include "gui/widget/GUIContainer.h"
#include "gui/widget/GUIListBox.h"
#include "gui/widget/GUIManager.h"
#include "gui/widget/GUIMultilineEdit.h"
#include "gui/widget/GUITabBar.h"
#include "gui/widget/GUIText.h"
#include "gui/widget/GUITree.h"
#include "gui/widget/GUIWindow.h"

#include <algorithm>

using namespace UI;

namespace
{
GUIManager& Manager()
{
    return GUIManager::Instance();
}

void Register(IGUIElement& widget, const UITemplate& look)
{
    for (const auto& [event, source] : look.Handlers)
    {
        widget.RegisterScriptEvent(event, source);
        // A handler for updates also needs its widget on the manager's list of those to update.
        if (event == ScriptEvent::Update)
        {
            Manager().AddUpdateElement(widget);
        }
        if (event == ScriptEvent::HotKey)
        {
            // The key is set only along with a handler, so a HotKey without OnHotKey has no effect
            // here.
            widget.SetHotKey(look.HotKey);
        }
    }
}

// What every widget can have.
void Dress(IGUIElement& widget, const UITemplate& look)
{
    widget.SetTexturePos(look.TexturePos);
    // The texture rectangle counts only together with VertexBase; alone it is ignored.
    if (look.VertexBase)
    {
        widget.SetVertexBase(true);
        widget.SetTextureRect(look.TextureRect);
    }
    widget.SetImageColor(look.ImageColor);
    widget.SetImageRotCenter(look.RotCenter);
    widget.SetImageRotation(look.Rotation);
    widget.SetFont(look.Font);
    widget.SetFontColor(look.FontColor);
    widget.SetTextFormat(look.TextFormat);
    widget.SetTextWeight(look.TextWeight);
    widget.SetOutLine(look.OutLine);
    widget.SetTextOffset(look.TextOffset);
    widget.SetAuto(look.AutoSize);
    widget.SetText(look.Text);
    widget.SetEffectName(look.Effect);
    if (look.Scale != GUIPoint{1, 1})
    {
        widget.OnScale(look.Scale.X, look.Scale.Y);
    }
}

// The common end for widgets that decide themselves whether they are visible. MakeTab and
// MakeTreeNode call Dress and Register directly instead, and so leave look.Visible unused.
IGUIElement* Finish(IGUIElement& widget, const UITemplate& look)
{
    Dress(widget, look);
    widget.SetVisible(look.Visible);
    widget.SetEnable(look.Enable);
    Register(widget, look); // last: nobody has opened or closed anything yet
    return &widget;
}

// A picture over a button, such as a sign.
void AddTopPicture(IGUIElement& widget, const UITemplate& look)
{
    // Without a texture no child is made at all.
    if (!look.TopTexture.empty())
    {
        GUIText& picture = Manager().AddText(look.TopRect, &widget);
        picture.SetTexture(look.TopTexture);
        picture.SetTexturePos(look.TopPos);
    }
}

// BtnRect and BtnPos describe the thumb here, but the close button in MakeWindow: a layout uses
// the same attributes for both.
void PlaceThumb(GUIScrollBar& bar, const UITemplate& look)
{
    bar.SetThumbSize(look.BtnRect);
    bar.GetThumb()->SetTexturePos(look.BtnPos);
}

void PlaceScrollBar(GUIScrollArea& area, const UITemplate& look)
{
    GUIScrollBar& bar = area.GetScrollBar();
    // Always upright: the second argument is the one that MakeScrollBar fills from
    // look.Horizontal.
    bar.Init(look.ScrollTexture, false);
    bar.SetRect(look.ScrollRect);
    bar.SetTexturePos(look.ScrollPos);
    // A layout without ScrollRect gets an area whose bar exists but stays hidden.
    bar.SetVisible(!look.ScrollRect.IsEmpty());
    area.SetCanHover(bar.IsVisible()); // one that does not scroll leaves the pointer to the world behind it
    PlaceThumb(bar, look);
}

IGUIElement* MakeText(const UITemplate& look, IGUIElement& parent)
{
    GUIText& text = Manager().AddText(look.Rectangle, &parent, look.Id);
    text.SetTexture(look.Texture);
    text.SetCanHover(look.CanHovered);
    return Finish(text, look);
}

// Shared by both kinds of button; what only GUIButtonEx has is set before this call.
IGUIElement* SetUpButton(GUIButton& button, const UITemplate& look)
{
    button.SetTexture(look.Texture);
    button.SetUserID(look.UserId);
    AddTopPicture(button, look);
    return Finish(button, look);
}

IGUIElement* MakeButton(const UITemplate& look, IGUIElement& parent)
{
    return SetUpButton(Manager().AddButton(look.Rectangle, &parent, look.Id), look);
}

IGUIElement* MakeButtonEx(const UITemplate& look, IGUIElement& parent)
{
    GUIButtonEx& button = Manager().AddButtonEx(look.Rectangle, &parent, look.Id);
    button.SetLastTime(look.LastTime);
    return SetUpButton(button, look);
}

IGUIElement* MakeCheckBox(const UITemplate& look, IGUIElement& parent)
{
    GUICheckBox& box = Manager().AddCheckBox(look.Rectangle, &parent, look.Id);
    box.SetTexture(look.Texture);
    AddTopPicture(box, look);
    return Finish(box, look);
}

// Shared by all three kinds of edit box. Right alignment is left to SetUpLine, since
// MakeMultilineEdit comes here directly.
IGUIElement* SetUpEdit(GUIEditBase& edit, const UITemplate& look)
{
    edit.SetTexture(look.Texture);
    edit.SetMaxText(look.MaxText);
    edit.SetResponseMouse(look.ResponseMouse);
    edit.SetPassword(look.Password);
    edit.SetNumberOnly(look.Number);
    edit.SetClipboard(look.Ctrl);
    return Finish(edit, look);
}

IGUIElement* SetUpLine(GUIEdit& edit, const UITemplate& look)
{
    edit.SetRightAlign(look.Right);
    return SetUpEdit(edit, look);
}

IGUIElement* MakeEdit(const UITemplate& look, IGUIElement& parent)
{
    return SetUpLine(Manager().AddEditBox(look.Rectangle, &parent, look.Id), look);
}

IGUIElement* MakeChatEdit(const UITemplate& look, IGUIElement& parent)
{
    return SetUpLine(Manager().AddChatEditBox(look.Rectangle, &parent, look.Id), look);
}

IGUIElement* MakeMultilineEdit(const UITemplate& look, IGUIElement& parent)
{
    return SetUpEdit(Manager().AddMultilineEditBox(look.Rectangle, &parent, look.Id), look);
}

IGUIElement* MakeScrollBar(const UITemplate& look, IGUIElement& parent)
{
    GUIScrollBar& bar = Manager().AddScrollBar(look.Rectangle, &parent, look.Id);
    // A bar of its own takes its picture from Texture; one inside a list, container or tree takes
    // it from ScrollTexture.
    bar.Init(look.Texture, look.Horizontal);
    PlaceThumb(bar, look);
    return Finish(bar, look);
}

IGUIElement* MakeListBox(const UITemplate& look, IGUIElement& parent)
{
    GUIListBox& list = Manager().AddListBox(look.Rectangle, &parent, look.Id);
    list.Init(look.Texture, look.ScrollTexture, look.Height);
    list.SetItemOffset(look.ItemOffset);
    PlaceScrollBar(list, look);
    return Finish(list, look);
}

IGUIElement* MakeListItem(const UITemplate& look, IGUIElement& parent)
{
    // An item can only be made by its list, so below any other parent there is none, and nothing
    // has been created by then.
    auto* list = As<GUIListBox>(&parent);
    if (!list)
    {
        return nullptr;
    }
    GUIListItem& item = list->AddItem();
    // AddItem takes no ID, unlike the manager's functions, so it must be set by hand. The
    // Rectangle of the look is not used for items.
    item.SetID(look.Id);
    item.Init(look.Texture, look.MaskTexture);
    item.SetMaskPos(look.MaskPos);
    return Finish(item, look);
}

IGUIElement* MakeContainer(const UITemplate& look, IGUIElement& parent)
{
    GUIContainer& container = Manager().AddContainer(look.Rectangle, &parent, look.Id);
    container.SetTexture(look.Texture);
    PlaceScrollBar(container, look);
    return Finish(container, look);
}

IGUIElement* MakeTabBar(const UITemplate& look, IGUIElement& parent)
{
    GUITabBar& bar = Manager().AddTabBar(look.Rectangle, &parent, look.Id);
    bar.SetTexture(look.Texture);
    return Finish(bar, look);
}

// Looks and handlers are those of its button; the page only holds what lies on it.
IGUIElement* MakeTab(const UITemplate& look, IGUIElement& parent)
{
    auto* bar = As<GUITabBar>(&parent);
    if (!bar)
    {
        return nullptr;
    }
    GUITab& page = bar->AddTab(look.Texture, look.Id);
    // Adding the page also makes its button, which is found by the index of the page.
    GUIButton& button = *bar->GetTabButton(page.GetIndex());
    button.SetRect(look.Rectangle);
    AddTopPicture(button, look);
    Dress(button, look);
    Register(button, look);
    // The bar is told, not the button alone, and only for a tab that starts disabled.
    if (!look.Enable)
    {
        bar->SetTabEnable(page.GetIndex(), false);
    }
    // The page is returned although the button got the looks, so that children of the tab land on
    // the page.
    return &page;
}

IGUIElement* MakeTree(const UITemplate& look, IGUIElement& parent)
{
    GUITree& tree = Manager().AddTree(look.Rectangle, &parent, look.Id);
    tree.SetTexture(look.Texture);
    PlaceScrollBar(tree, look);
    return Finish(tree, look);
}

// The tree decides whether it is seen.
IGUIElement* MakeTreeNode(const UITemplate& look, IGUIElement& parent)
{
    // Below another node the tree is that node's tree. Directly below the tree there is no node
    // above, and AddNode gets null for it.
    auto* above = As<GUITreeNode>(&parent);
    GUITree* tree = above ? above->GetTree() : As<GUITree>(&parent);
    if (!tree)
    {
        return nullptr;
    }
    // Only the size of the rectangle counts; its position is not passed on.
    GUITreeNode& node = tree->AddNode(above, look.Rectangle.GetWidth(), look.Rectangle.GetHeight());
    node.SetID(look.Id);
    // The user ID of a node comes from Index, where buttons take it from UserId.
    node.SetUserID(look.Index);
    node.SetTexture(look.Texture);
    Dress(node, look);
    Register(node, look);
    return &node;
}

void InitWindow(GUIWindow& window, const UITemplate& look)
{
    // The nine-part frame needs both a corner size and a texture. With WinRect at 0 or no texture,
    // the window is set up with its plain picture, if it has one.
    if (look.Frame.Corner <= 0 || look.Texture.empty())
    {
        return window.Init(look.Texture, look.Font, look.FontColor);
    }
    // The look is const and holds no loaded picture, so a copy is completed. The pointer stays
    // good because the render manager keeps its pictures as long as it lives.
    GUIFrame frame = look.Frame;
    frame.Texture = &GUIRenderManager::Instance().LoadTexture(look.Texture);
    window.InitFrame(frame, look.Font, look.FontColor);
}

IGUIElement* MakeWindow(const UITemplate& look, IGUIElement& parent)
{
    GUIWindow& window = Manager().AddWindow(look.Rectangle, look.Modal, look.Layer, &parent, look.Id);
    InitWindow(window, look);
    window.SetCanHover(look.WindowCanHovered);
    window.SetUseEsc(look.UseEsc || look.Modal); // nothing else may lead to what is behind
    window.SetMoveRect(look.MoveRect);
    window.SetDefaultHandler(look.OnEvent);

    // The window brings its own close button, which is only fitted here, not created.
    GUIButton& cross = *window.GetCloseButton();
    cross.SetRect(look.BtnRect);
    cross.SetTexturePos(look.BtnPos);
    if (look.BtnPos.X < 0) // the window's picture has none
    {
        cross.Init("", look.Font, look.FontColor);
        cross.SetTextFormat(TextCentre | TextMiddle);
        cross.SetText(u"×");
    }
    cross.SetID(look.CloseId);
    // No BtnRect means no visible close button.
    cross.SetVisible(!look.BtnRect.IsEmpty());

    Finish(window, look);
    window.SetPhyle(look.Phyle); // the others of its group stay as they are
    return &window;
}

// Ties a type to its maker. HoldsChildren tells whether the type may have elements below it.
struct Kind
{
    GUIElementType Type;
    IGUIElement* (*Make)(const UITemplate& look, IGUIElement& parent);
    bool HoldsChildren;
};

// A new widget type needs a row here; without one HasWidget denies it and MakeWidget gives null.
// Element has no row on purpose of the lookup in MakeWidget, which replaces it first.
constexpr Kind Kinds[] = {
    {GUIElementType::Text, MakeText, false},
    {GUIElementType::Button, MakeButton, true},
    {GUIElementType::CheckBox, MakeCheckBox, false},
    {GUIElementType::MultilineEditBox, MakeMultilineEdit, false},
    {GUIElementType::EditBox, MakeEdit, false},
    {GUIElementType::ListItem, MakeListItem, true},
    {GUIElementType::ListBox, MakeListBox, true},
    {GUIElementType::ScrollBar, MakeScrollBar, false},
    {GUIElementType::Tab, MakeTab, true},
    {GUIElementType::TabBar, MakeTabBar, true},
    {GUIElementType::Container, MakeContainer, true},
    {GUIElementType::Window, MakeWindow, true},
    {GUIElementType::ChatEditBoxEx, MakeChatEdit, false},
    {GUIElementType::TreeControl, MakeTree, true},
    {GUIElementType::TreeNode, MakeTreeNode, true},
    {GUIElementType::ButtonEx, MakeButtonEx, true},
};

// Points into the constant table, so the result stays valid; null for a type without a row.
const Kind* FindKind(GUIElementType type)
{
    auto kind = std::ranges::find(Kinds, type, &Kind::Type);
    return kind == std::end(Kinds) ? nullptr : kind;
}
}

bool HasWidget(GUIElementType type)
{
    return FindKind(type);
}

bool HoldsChildren(GUIElementType type)
{
    const Kind* kind = FindKind(type);
    // A type without a row holds nothing.
    return kind && kind->HoldsChildren;
}

IGUIElement* MakeWidget(const UITemplate& look, IGUIElement& parent, GUIElementType otherwise)
{
    // Element names no widget of its own and leaves the choice to the caller's type; every other
    // type in the look wins over that.
    const Kind* kind = FindKind(look.Type == GUIElementType::Element ? otherwise : look.Type);
    return kind ? kind->Make(look, parent) : nullptr;
}
