#pragma once

#include "gui/widget/ElementRef.h"
#include "gui/widget/GUIEffectList.h"
#include "Lib_Base/Inc/Singleton.h"

#include <bitset>

namespace UI
{
class GUIButton;
class GUIButtonEx;
class GUIChatEditEx;
class GUICheckBox;
class GUIContainer;
class GUIEdit;
class GUIIEWindow;
class GUIListBox;
class GUIMessageBox;
class GUIMultilineEdit;
class GUIRichText;
class GUIScrollBar;
class GUITabBar;
class GUIText;
class GUITree;
class GUIWindow;

// The root of all widgets, as large as the picture: makes them, brings input to them and draws them. Its children are
// the top-level elements, from the lowest layer to the highest and in each layer in the order in which they were
// raised. Logic thread only.
class GUIManager final : public IGUIElement, public Singleton<GUIManager>
{
public:
    GUIManager();
    ~GUIManager();

    GUIElementType GetType() const override { return GUIElementType::UIManager; }

    // What a widget is made from: a place in its parent, which is the root when none is given.

    GUIText& AddText(const GUIRect& rect, IGUIElement* parent = nullptr, int32_t id = -1);
    GUIRichText& AddRichText(const GUIRect& rect, IGUIElement* parent = nullptr, int32_t id = -1);
    GUIButton& AddButton(const GUIRect& rect, IGUIElement* parent = nullptr, int32_t id = -1);
    GUIButtonEx& AddButtonEx(const GUIRect& rect, IGUIElement* parent = nullptr, int32_t id = -1);
    GUICheckBox& AddCheckBox(const GUIRect& rect, IGUIElement* parent = nullptr, int32_t id = -1);
    GUIEdit& AddEditBox(const GUIRect& rect, IGUIElement* parent = nullptr, int32_t id = -1);
    GUIChatEditEx& AddChatEditBox(const GUIRect& rect, IGUIElement* parent = nullptr, int32_t id = -1);
    GUIMultilineEdit& AddMultilineEditBox(const GUIRect& rect, IGUIElement* parent = nullptr, int32_t id = -1);
    GUIScrollBar& AddScrollBar(const GUIRect& rect, IGUIElement* parent = nullptr, int32_t id = -1);
    GUITabBar& AddTabBar(const GUIRect& rect, IGUIElement* parent = nullptr, int32_t id = -1);
    GUIListBox& AddListBox(const GUIRect& rect, IGUIElement* parent = nullptr, int32_t id = -1);
    GUIContainer& AddContainer(const GUIRect& rect, IGUIElement* parent = nullptr, int32_t id = -1);
    GUITree& AddTree(const GUIRect& rect, IGUIElement* parent = nullptr, int32_t id = -1);
    // A modal one lies on a screen of its own that keeps the pointer from everything behind.
    GUIWindow& AddWindow(const GUIRect& rect, bool modal = false, int32_t layer = 0, IGUIElement* parent = nullptr,
                         int32_t id = -1);
    GUIMessageBox& AddMessageBox(const GUIRect& rect, bool modal = false, int32_t layer = 0,
                                 IGUIElement* parent = nullptr, int32_t id = -1);
    GUIIEWindow& AddIEWindow(const GUIRect& rect, bool modal = false, int32_t layer = 0, IGUIElement* parent = nullptr,
                             int32_t id = -1);
    // The same for a window that is there. It may let the player end the line that he is writing.
    void MakeModal(IGUIElement& window, bool sparesLine = false);
    // Any class of widget; those above do the same. One with an Update of its own gets it.
    template <typename Widget>
    Widget& Add(const GUIRect& rect, IGUIElement* parent = nullptr, int32_t id = -1)
    {
        Widget& widget = WidgetPools::Instance().Take<Widget>();
        PutIn(widget, rect, parent ? *parent : *this, id);
        if constexpr (!std::is_same_v<decltype(&Widget::Update), decltype(&IGUIElement::Update)>)
        {
            AddUpdateElement(widget);
        }
        return widget;
    }

    // Null when there is none. Of several, that in the oldest top-level element, whatever has been raised since.
    IGUIElement* FindElementByID(int32_t id) const { return FindChildByID(id); }
    IGUIElement* FindElement(std::string_view name) const { return FindChild(name); }

    // Top-level elements: above or below all others of their layer.
    void Top(IGUIElement& element);
    void Bottom(IGUIElement& element);
    void AddChild(IGUIElement& child) override;
    void RemoveChild(IGUIElement& child) override;

    // The element that gets all input first. Its window comes to the top, unless it is no more than a ground for
    // others.
    void Focus(IGUIElement& element);
    void KillFocus();
    void KillFocus(const IGUIElement& element); // if it has the focus
    IGUIElement* GetFocusElement() const { return FocusElement.Get(); }
    // The player types into it.
    // The player sees the land alone: nothing is drawn over it, and nobody in it can be meant.
    static bool IsHidden() { return Exists() && !Instance().IsVisible(); }
    bool IsTyping() const { return FocusElement && FocusElement->GetTextInput(); }

    GUIPoint GetPointer() const { return Pointer; }
    // Under the pointer: null, or the root where nothing else is.
    IGUIElement* GetHoverElement() const { return HoverElement.Get(); }
    bool IsMouseOverGUI() const { return HoverElement && HoverElement.Get() != this; }
    // The player has pressed a button of the mouse there, and the pointer still rests: he knows what it is.
    bool IsHoverPressed() const { return PressPoint.has_value(); }

    // True when somebody has taken it.
    bool OnInputEvent(const GUIEvent& event);
    // The player has gone to another program, where he may release what he holds: it is off. He types on when he is
    // back.
    void OnInputLost(const GUIEvent& last);
    // Keys that are held now mean nothing to what has just appeared.
    void ForgetKeys() { FreeKeys.reset(); }
    bool OnEvent(const GUIEvent&) override { return false; }

    // In each slow tick, elements of the update list get their Update().
    void UpdateAll();
    void AddUpdateElement(IGUIElement& element);

    // Draws what the player sees, and ends what was closed.
    void Render();
    // Everything is drawn anew, after the device has lost it.
    void RebuildAll();

    GUIEffectList& GetEffects() { return Effects; }

    // The element whose script runs, or ran last.
    IGUIElement* GetScriptElement() const { return ScriptElement.Get(); }
    void RunScript(IGUIElement& element, const std::string& source);

private:
    const std::vector<IGUIElement*>& GetSearched() const override { return ByAge; }
    void PutIn(IGUIElement& widget, const GUIRect& rect, IGUIElement& parent, int32_t id);
    template <typename Widget>
    Widget& AddInLayer(const GUIRect& rect, bool modal, int32_t layer, IGUIElement* parent, int32_t id);
    void UpdateHover();
    bool IsRestingAt(const std::optional<GUIPoint>& point) const;
    IGUIElement* FindModalScreen() const;
    bool OnKey(const GUIEvent& event);
    bool OnFreeKey(const GUIEvent& event, IGUIElement& reached);
    void Draw(IGUIElement& window);
    void PlaceTextInput();

    std::vector<IGUIElement*> ByAge; // the children
    GUIEffectList Effects;
    ElementRef<> FocusElement, HoverElement, ScriptElement;
    GUIPoint Pointer{-1, -1}; // outside until the mouse moves
    std::optional<GUIPoint> PressPoint;
    bool IsScriptRunning = false;
    std::vector<ElementRef<>> UpdateList;
    std::optional<GUIRect> TextInput; // as the window knows it
    std::bitset<256> FreeKeys;        // pressed while no widget had the focus
};
}
