#pragma once

#include "gui/widget/ElementRef.h"
#include "gui/widget/GUIListBox.h"
#include "UILogic/window/WindowEvents.h"

#include <string_view>
#include <variant>

// Base of the windows of the game: the code behind widgets that a layout file describes. Those of a GameManager end
// with its state. Logic thread only.
class LayoutWindow : public UI::IEventReceiver, public virtual ListenerBase
{
public:
    // A widget's id, or the name of its element in the layout.
    using WidgetKey = std::variant<int32_t, std::string_view>;

    // Layouts are drawn for a picture of 1024 x 768. In another one, a window moves to the same part of it. One of that
    // size fills the picture instead, and what lies on it moves.
    enum class Placing
    {
        InPicture,
        AsDrawn // beside something else that stays where it is
    };
    // Where the corner of something lies that is drawn at that place, but is no window.
    static UI::GUIPoint FindCorner(const UI::GUIRect& place);

    // Its widget is visible, and so is all that it lies in. That somebody hides the whole interface does not count.
    bool IsShown() const;
    void Show(); // above the others
    void Hide();
    void Toggle() { IsShown() ? Hide() : Show(); }

    bool AddIntercepter(IUIEventIntercepter* intercepter) { return Intercepters.Add(intercepter); }
    void RemoveIntercepter(IUIEventIntercepter* intercepter) { Intercepters.Remove(intercepter); }
    bool AddListener(IUIEventListener* listener) { return Listeners.Add(listener); }
    void RemoveListener(IUIEventListener* listener) { Listeners.Remove(listener); }
    // Those who hear the events of all windows.
    static Register<IUIEventListener>& GetCommonListeners();

    // Takes it off its widgets, and ends those that are windows of their own: the next Open() makes them anew.
    void Leave();

    // For the loop of the game: in each slow tick, and before the widgets end.
    static void UpdateAll();
    static void LeaveAll();

    bool OnEvent(const UI::GUIEvent& event) final;

protected:
    LayoutWindow() = default;
    ~LayoutWindow() { Leave(); }

    // Finds the widget, loads the layout of UI/XML if it is not there yet, and hears of all that happens in it. The
    // first one is the window itself. More may follow, and a widget in another window's layout will do, such as a tab
    // page. Whatever a layout says, its windows are hidden until somebody shows them.
    UI::ElementRef<> Open(std::string_view layout, WidgetKey window, Placing placing = Placing::InPicture);
    // The same for a widget that is there.
    UI::ElementRef<> Open(UI::IGUIElement& widget, Placing placing = Placing::InPicture);
    // The same for the first window of a layout that calls it as it likes.
    UI::ElementRef<> OpenFirst(std::string_view layout, Placing placing = Placing::InPicture);
    // For widgets that the layout may have in a window beside the first one: that window is seen whenever the first one
    // is. If it belongs to somebody else, the widget alone joins this class.
    void OpenBeside(std::string_view layout, WidgetKey widget);
    // For a part of another window, such as what one of its pages shows. Only the layout knows where in that window its
    // widgets lie, so it finds them anywhere there, and hears of all that the window itself has no use for.
    void Join(LayoutWindow& window);

    // Makes the windows of a layout of UI/XML, or its templates, unless all of them are there.
    static void Load(std::string_view layout);

    void PlaceInMiddle();
    // Where that one lies, as far as there is room: what follows a window is found where the player looks.
    void PlaceLike(const LayoutWindow& other);
    // For what nobody closes or drags, whatever the layout says.
    static void Fasten(UI::IGUIElement& window);

    // The first one; false before it was opened.
    UI::ElementRef<> GetWindow() const { return Windows.empty() ? UI::ElementRef<>() : Windows[0]; }

    // In what was opened; one with an id may also lie elsewhere in the interface. The log names one that is missing or
    // of another class.
    template <typename Widget = UI::IGUIElement>
    UI::ElementRef<Widget> Find(WidgetKey key) const
    {
        auto* widget = UI::As<Widget>(FindElement(key));
        if (!widget)
        {
            ReportMissing(key);
        }
        return widget;
    }

    // The same for what a layout need not have.
    template <typename Widget = UI::IGUIElement>
    UI::ElementRef<Widget> FindOptional(WidgetKey key) const
    {
        return UI::As<Widget>(FindElement(key));
    }

    // A list, or one in place of the area that the layout has there.
    UI::ElementRef<UI::GUIListBox> FindList(WidgetKey key, int32_t rowHeight);

    // So many whose ids follow each other.
    std::vector<UI::ElementRef<>> FindAll(int32_t first, int32_t count) const;

    // Buttons that do the same as the cross of the window that they lie in.
    void SetCloseButtons(std::initializer_list<int32_t> ids);
    // So does Escape, whatever the layout says.
    void CloseWithEscape();

    // The texts, by their keys, that the player reads while the pointer is on these widgets of what was opened.
    struct WidgetHint
    {
        int32_t Widget;
        const char* TextKey;
    };
    void SetHints(std::initializer_list<WidgetHint> hints);
    // The same for those whose texts change: it is asked anew in each slow tick. Empty for
    // nothing, but a row that has no room for its texts tells them.
    virtual std::u16string GetHint(const UI::IGUIElement& element) const;
    // On the screen, what the hint is about.
    virtual UI::GUIRect GetHintPlace(const UI::IGUIElement& element) const { return element.GetRect(); }

    // Leads to one Refresh(), in the next slow tick in which the window, or another that was opened, is shown: however
    // many records come until then, they fill a list once.
    void RefreshLater() { NeedsRefresh = true; }

private:
    // Somebody has clicked a widget with that id. True when it is dealt with.
    virtual bool OnClick(int32_t /*id*/) { return false; }
    // All other events.
    virtual bool OnWidgetEvent(const UI::GUIEvent&) { return false; }
    // Whatever has led to it: the player, a script, what the window lies in.
    virtual void OnShown() {}
    virtual void OnHidden() {}
    virtual void Refresh() {}

    UI::IGUIElement* FindElement(WidgetKey key) const;
    void ReportMissing(WidgetKey key) const;
    void CheckShown();
    bool Act(const UI::GUIEvent& event);
    bool OnCloseButton(const UI::GUIEvent& event);
    bool OnPointer(const UI::GUIEvent& event);
    bool RenewHint();

    std::vector<UI::ElementRef<>> Windows;
    std::vector<UI::ElementRef<>> Beside; // those of them that are seen with the first
    Register<LayoutWindow> Parts;         // that have joined it
    bool WasShown = false, NeedsRefresh = false;
    UI::ElementRef<> Pointed; // of its widgets
    std::u16string Hint;      // about that one
    std::vector<WidgetHint> Hints;
    std::vector<int32_t> CloseButtons;
    Register<IUIEventIntercepter> Intercepters;
    Register<IUIEventListener> Listeners;
};
