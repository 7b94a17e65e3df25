/*
 * Ties classes to the windows that layout files make. Open finds or loads a window and makes the
 * class its receiver; from then on OnEvent hands events to intercepters, listeners, the class, its
 * parts and at last the hints. CheckShown compares what is seen now with WasShown and calls
 * OnShown, OnHidden or a Refresh that was asked for; it runs on events and from UpdateAll. One
 * register, shared by the classes, knows the opened windows and what each layout has made, until
 * LeaveAll destroys it.
 */
#include "UILogic/window/LayoutWindow.h"

#include "gui/layout/UILoader.h"
#include "gui/widget/GUIContainer.h"
#include "gui/widget/GUIManager.h"
#include "gui/widget/GUIModalScreen.h"
#include "gui/widget/GUIWindow.h"
#include "Lib_Base/Inc/Log.h"
#include "Lib_Base/Inc/MessageTextManager.h"
#include "UILogic/tooltip/SuspendMng.h"
#include "UILogic/window/ListRow.h"

#include <algorithm>
#include <map>
#include <set>

namespace
{
// Shared by the classes with a window. UpdateAll and LeaveAll ask whether it exists first, so that
// they do not create it just to find it empty.
class LayoutWindows : public Singleton<LayoutWindows>
{
public:
    Register<LayoutWindow> Opened;
    Register<IUIEventListener> Listeners;
    // Load looks here for windows that are gone, so these references must be able to turn null
    // when a widget is closed.
    std::map<std::string, std::vector<UI::ElementRef<>>, std::less<>> Made; // by layout
    std::set<std::string> Missing;                                          // as the log says
};

using WidgetKey = LayoutWindow::WidgetKey;

UI::IGUIElement* FindIn(const UI::IGUIElement& parent, WidgetKey key)
{
    const int32_t* id = std::get_if<int32_t>(&key);
    return id ? parent.FindChildByID(*id) : parent.FindChild(std::get<std::string_view>(key));
}

std::string ToText(WidgetKey key)
{
    const int32_t* id = std::get_if<int32_t>(&key);
    return id ? std::to_string(*id) : std::string(std::get<std::string_view>(key));
}

// False for a widget inside a window, which a class may open as well. Such a widget is neither
// moved by Open nor closed by Leave.
bool IsWindowOfItsOwn(UI::IGUIElement& element)
{
    return &element.GetWindow() == &element;
}

// Of a layout that has been loaded, and of no class yet.
bool IsFree(const UI::ElementRef<>& window)
{
    return window && !window->GetEventReceiver();
}

constexpr UI::GUIRect DrawnFor = UI::GUIRect::FromEdges(0, 0, 1024, 768);

void PlaceInPicture(UI::IGUIElement& element)
{
    // An element as large as the whole drawn picture is stretched over the screen, and its
    // children are placed one by one by the same rule. Anything else keeps its size and is just
    // moved.
    if (element.GetLocalRect() != DrawnFor)
    {
        element.SetPosition(LayoutWindow::FindCorner(element.GetLocalRect()));
        return;
    }
    element.SetRect(UI::GUIManager::Instance().GetLocalRect());
    std::ranges::for_each(element.GetChildren(), [](UI::IGUIElement* child) { PlaceInPicture(*child); });
}

bool IsVisibleBelowRoot(const UI::IGUIElement* element)
{
    // Climbs to the element right below the root, stopping at a hidden one. An element outside the
    // tree runs out of parents and ends as null, which counts as not visible, as does null itself.
    while (element && element->IsVisible() && element->GetParent() != &UI::GUIManager::Instance())
    {
        element = element->GetParent();
    }
    return element && element->IsVisible();
}

// What a layout has made stays hidden until somebody shows it.
void Keep(std::string_view layout, const std::optional<std::vector<UI::ElementRef<>>>& windows)
{
    std::vector<UI::ElementRef<>>& made = LayoutWindows::Instance().Made[std::string(layout)];
    // A file that could not be loaded gives no windows, but its entry in Made is there all the
    // same.
    for (const UI::ElementRef<>& window : windows.value_or(std::vector<UI::ElementRef<>>()))
    {
        window->SetVisible(false);
        made.push_back(window);
    }
}
}

Register<IUIEventListener>& LayoutWindow::GetCommonListeners()
{
    return LayoutWindows::Instance().Listeners;
}

void LayoutWindow::Load(std::string_view layout)
{
    const auto [place, isNew] = LayoutWindows::Instance().Made.try_emplace(std::string(layout));
    std::vector<UI::ElementRef<>>& made = place->second;
    // Loaded again when one of its windows is gone. A layout that gave none passes this test too,
    // since all_of holds for an empty list, so its file is not read again and again.
    if (!isNew && std::ranges::all_of(made, &UI::ElementRef<>::Get))
    {
        return;
    }
    for (const UI::ElementRef<>& window : made)
    {
        // Those that belong to a class stay open, although they leave the list. The others would
        // exist twice after the load.
        if (IsFree(window)) // it comes anew
        {
            window->Close();
        }
    }
    made.clear();
    Keep(layout, UILoader::Instance().Load("UI/XML/" + std::string(layout)));
}

UI::ElementRef<> LayoutWindow::Open(std::string_view layout, WidgetKey window, Placing placing)
{
    const UI::GUIManager& manager = UI::GUIManager::Instance();
    // Three tries in order: a window that is already there, the layout file, and then the built-in
    // layout of the same name. The log hears of it when they all fail.
    if (!FindIn(manager, window))
    {
        Load(layout);
    }
    UI::IGUIElement* found = FindIn(manager, window);
    if (!found) // that file may be for something else
    {
        Keep(layout, UILoader::Instance().LoadBuiltIn("UI/XML/" + std::string(layout)));
        found = FindIn(manager, window);
    }
    if (!found)
    {
        LogSys("%.*s has no window %s", int(layout.size()), layout.data(), ToText(window).c_str());
        return {};
    }
    return Open(*found, placing);
}

UI::ElementRef<> LayoutWindow::OpenFirst(std::string_view layout, Placing placing)
{
    Load(layout);
    const auto& made = LayoutWindows::Instance().Made.find(layout)->second;
    // Several classes can share a layout this way: each call gets the first window without a
    // receiver, and opening it takes it from the next one. With none left, the result is empty.
    const auto window = std::ranges::find_if(made, IsFree);
    return window == made.end() ? UI::ElementRef<>() : Open(**window, placing);
}

void LayoutWindow::OpenBeside(std::string_view layout, WidgetKey widget)
{
    const UI::GUIManager& manager = UI::GUIManager::Instance();
    if (!FindIn(manager, widget))
    {
        Load(layout);
    }
    UI::IGUIElement* found = FindIn(manager, widget);
    // Inside a window that this class already has, the widget needs nothing more.
    if (!found ||
        std::ranges::any_of(Windows, [&](const UI::ElementRef<>& window) { return found->IsInside(*window); }))
    {
        return;
    }
    // The window around it belongs to another class and stays with it; this one takes over the
    // widget alone, where it is drawn.
    if (!IsFree(found->GetWindow()))
    {
        Open(*found, Placing::AsDrawn);
        return;
    }
    // A free window is taken as a whole. It follows the first one from here on: CheckShown shows
    // and hides it, and Show raises it.
    Beside.push_back(Open(found->GetWindow(), Placing::InPicture));
    Beside.back()->SetVisible(IsShown());
}

void LayoutWindow::Join(LayoutWindow& window)
{
    // A copy: windows that the other class opens later are not in it, so that class has to open
    // its own first. The receiver stays the same, and events reach this object through Parts.
    Windows = window.Windows;
    WasShown = IsShown();
    window.Parts.Add(this);
    LayoutWindows::Instance().Opened.Add(this);
}

UI::ElementRef<> LayoutWindow::Open(UI::IGUIElement& widget, Placing placing)
{
    widget.SetEventReceiver(this);
    LayoutWindows::Instance().Opened.Add(this);
    std::erase_if(Windows, [](const UI::ElementRef<>& window) { return !window; }); // a script may have closed it
    Windows.emplace_back(widget);
    // Read after the window is in the list, so that one which is visible already does not count as
    // newly shown at the next check.
    WasShown = IsShown();
    if (placing == Placing::InPicture && IsWindowOfItsOwn(widget))
    {
        PlaceInPicture(widget);
    }
    return widget;
}

// Its middle keeps its share of the width. Of its upper and lower edge, the one that is nearer to the picture's keeps
// its share of the height: windows of different heights stay in line.
UI::GUIPoint LayoutWindow::FindCorner(const UI::GUIRect& place)
{
    const UI::GUIRect picture = UI::GUIManager::Instance().GetLocalRect();
    const float wider = picture.GetWidth() / DrawnFor.GetWidth(), higher = picture.GetHeight() / DrawnFor.GetHeight();
    const float middle = place.Left + place.GetWidth() / 2;
    const float right = DrawnFor.Right - place.Right, below = DrawnFor.Bottom - place.Bottom;
    // In a picture of 2048 by 1536, both factors are 2. A window of 200 by 100 drawn at 100, 100
    // has its middle at 200, so it goes to 400 - 100 = 300; its top is nearer to the edge than its
    // bottom and goes to 200. Drawn at a top of 600 it has 68 below it, and goes to 1536 - 136 -
    // 100 = 1300.
    UI::GUIPoint corner{middle * wider - place.GetWidth() / 2,
                        place.Top < below ? place.Top * higher
                                          : picture.GetHeight() - below * higher - place.GetHeight()};
    // In a small picture that share may lie outside.
    corner.X = std::clamp(corner.X, 0.0f, std::max(picture.GetWidth() - place.GetWidth(), 0.0f));
    // The inner max keeps the upper bound from falling below 0 when the window is higher than the
    // picture, as clamp needs its bounds in order.
    corner.Y = std::clamp(corner.Y, 0.0f, std::max(picture.GetHeight() - place.GetHeight(), 0.0f));
    constexpr float rim = 8; // what lies so near to an edge of the picture stays there
    // After the clamp, as the distance to the rim is kept unscaled: a window of 200 drawn 4 from
    // the right edge goes to 2048 - 4 - 200 = 1844. When both edges are near, the left one wins.
    if (std::min(place.Left, right) <= rim)
    {
        corner.X = place.Left <= rim ? place.Left : picture.GetWidth() - right - place.GetWidth();
    }
    if (std::min(place.Top, below) <= rim)
    {
        corner.Y = place.Top <= rim ? place.Top : picture.GetHeight() - below - place.GetHeight();
    }
    return UI::Floor(corner);
}

void LayoutWindow::PlaceInMiddle()
{
    const UI::GUIRect picture = UI::GUIManager::Instance().GetLocalRect(), place = GetWindow()->GetLocalRect();
    GetWindow()->SetPosition(
        UI::Floor({(picture.GetWidth() - place.GetWidth()) / 2, (picture.GetHeight() - place.GetHeight()) / 2}));
}

void LayoutWindow::PlaceLike(const LayoutWindow& other)
{
    const UI::GUIRect picture = UI::GUIManager::Instance().GetLocalRect(), place = GetWindow()->GetLocalRect();
    const UI::GUIPoint corner = other.GetWindow()->GetPosition();
    // The max comes last, so a window larger than the picture starts at 0 and keeps its upper left
    // corner in view.
    GetWindow()->SetPosition({std::max(std::min(corner.X, picture.GetWidth() - place.GetWidth()), 0.0f),
                              std::max(std::min(corner.Y, picture.GetHeight() - place.GetHeight()), 0.0f)});
}

void LayoutWindow::Fasten(UI::IGUIElement& window)
{
    window.SetEnable(false);
    if (auto* framed = UI::As<UI::GUIWindow>(&window); framed && framed->GetCloseButton())
    {
        framed->SetUseEsc(false);
        framed->GetCloseButton()->SetVisible(false);
    }
    if (UI::As<UI::GUIModalScreen>(window.GetParent()))
    {
        UI::GUIManager::Instance().AddChild(window); // nobody would ever reach what is behind
    }
}

void LayoutWindow::SetCloseButtons(std::initializer_list<int32_t> ids)
{
    CloseButtons = ids;
    for (const int32_t id : ids)
    {
        const UI::ElementRef<UI::GUIButton> button = FindOptional<UI::GUIButton>(id);
        auto* window = UI::As<UI::GUIWindow>(&button->GetWindow());
        if (window && window->GetCloseButton() && window->GetCloseButton()->GetRect().IsEmpty())
        {
            window->TakeCloseButton(*button); // it has no cross of its own
        }
    }
}

void LayoutWindow::CloseWithEscape()
{
    if (auto* window = UI::As<UI::GUIWindow>(GetWindow().Get()))
    {
        window->SetUseEsc(true);
    }
}

void LayoutWindow::Leave()
{
    // WasShown is reset by hand, so leaving a window does not call OnHidden.
    WasShown = NeedsRefresh = false;
    Pointed = {};
    Beside.clear();
    // The list is emptied before anything closes. The windows of Beside are in it as well, since
    // Open adds them, so they are closed here too.
    for (const UI::ElementRef<>& window : std::exchange(Windows, {}))
    {
        if (!window || window->GetEventReceiver() != this) // another class may have opened it since
        {
            continue;
        }
        // Before Close, so that the class does not hear of the closing.
        window->SetEventReceiver(nullptr);
        if (IsWindowOfItsOwn(*window))
        {
            window->Close();
        }
    }
}

std::vector<UI::ElementRef<>> LayoutWindow::FindAll(int32_t first, int32_t count) const
{
    std::vector<UI::ElementRef<>> widgets;
    for (int32_t id = first; id < first + count; ++id)
    {
        // One entry for each id, in order: the widget of id first + i is found at index i.
        widgets.push_back(Find(id));
    }
    return widgets;
}

UI::IGUIElement* LayoutWindow::FindElement(WidgetKey key) const
{
    // In the order in which they were opened; the first window that has the key wins.
    for (const UI::ElementRef<>& window : Windows)
    {
        if (UI::IGUIElement* found = FindIn(*window, key))
        {
            return found;
        }
    }
    // Names are often the same in several windows.
    return !Windows.empty() && std::holds_alternative<int32_t>(key) ? FindIn(UI::GUIManager::Instance(), key) : nullptr;
}

UI::ElementRef<UI::GUIListBox> LayoutWindow::FindList(WidgetKey key, int32_t rowHeight)
{
    UI::IGUIElement* area = FindElement(key);
    // A real list, or nothing at all, is left to Find. What follows is for an area of another
    // type, which is replaced by a list.
    if (!area || UI::As<UI::GUIListBox>(area))
    {
        return Find<UI::GUIListBox>(key);
    }
    // The list takes over place, parent and id, and below also name and texture, so a later search
    // by the same key finds it in place of the area.
    UI::GUIListBox& list =
        UI::GUIManager::Instance().AddListBox(area->GetLocalRect(), area->GetParent(), area->GetID());
    list.Init("", "", rowHeight);
    list.SetName(area->GetName());
    list.SetTexture(area->GetTexture());
    list.SetTexturePos(area->GetTextureRect().GetPosition());
    if (auto* scrolled = UI::As<UI::GUIContainer>(area))
    {
        list.TakeScrollBar(*scrolled);
    }
    // Last, as the list has been reading from the area and may have taken its scroll bar.
    area->Close();
    return list;
}

void LayoutWindow::ReportMissing(WidgetKey key) const
{
    if (Windows.empty())
    {
        return; // everything is missing, as the log says
    }
    const std::string line = Windows[0]->GetName() + " has no widget " + ToText(key);
    if (LayoutWindows::Instance().Missing.insert(line).second) // many are asked for in each tick
    {
        LogSys("%s of the class that its window expects", line.c_str());
    }
}

bool LayoutWindow::IsShown() const
{
    return IsVisibleBelowRoot(GetWindow().Get());
}

void LayoutWindow::Show()
{
    GetWindow()->SetVisible(true);
    for (UI::IGUIElement* element = GetWindow().Get(); element; element = element->GetParent())
    {
        UI::GUIManager::Instance().Top(*element); // which only those at the top of the tree heed
    }
    // After the first window, so that they lie over it where they overlap.
    std::ranges::for_each(Beside, [](const UI::ElementRef<>& each) { UI::GUIManager::Instance().Top(*each); });
}

void LayoutWindow::Hide()
{
    GetWindow()->SetVisible(false);
}

bool LayoutWindow::OnEvent(const UI::GUIEvent& event)
{
    // An intercepter that returns true ends the event here: neither the listeners nor the class
    // hear of it. Listeners, in contrast, are told and cannot stop it.
    if (Intercepters.NotifyUntil([&](IUIEventIntercepter& each) { return each.Intercept(*this, event); }))
    {
        return true;
    }
    auto tell = [&](IUIEventListener& listener) { listener.OnUIEvent(*this, event); };
    GetCommonListeners().Notify(tell);
    Listeners.Notify(tell);
    if (event.Is(UI::GUINotice::Shown) || event.Is(UI::GUINotice::Hidden))
    {
        // Before the class acts on the event, so OnShown or OnHidden has run when OnWidgetEvent
        // sees it. Parts have no event of their own and are checked along with it.
        CheckShown();
        Parts.Notify([](LayoutWindow& part) { part.CheckShown(); });
    }
    // The first to return true ends the chain. A class that returns true for a hover therefore
    // gets no hint for that widget.
    return OnCloseButton(event) || Act(event) ||
           Parts.NotifyUntil([&](LayoutWindow& part) { return part.Act(event); }) || OnPointer(event);
}

bool LayoutWindow::Act(const UI::GUIEvent& event)
{
    // A click that OnClick does not know still goes to OnWidgetEvent.
    return (event.Is(UI::GUINotice::Clicked) && OnClick(event.Element->GetID())) || OnWidgetEvent(event);
}

bool LayoutWindow::OnCloseButton(const UI::GUIEvent& event)
{
    const bool closes = event.Is(UI::GUINotice::Clicked) &&
                        std::ranges::find(CloseButtons, event.Element->GetID()) != CloseButtons.end();
    if (closes)
    {
        // The window in which the button lies, which need not be the first one of this class.
        event.Element->GetWindow().SetVisible(false);
    }
    return closes;
}

bool LayoutWindow::OnPointer(const UI::GUIEvent& event)
{
    if (event.Is(UI::GUINotice::Hovered))
    {
        Pointed = event.Element;
        // Forgotten, so that a neighbour with the same words counts as new and gets its hint at
        // its own place.
        Hint.clear();
        return RenewHint();
    }
    if (event.Is(UI::GUINotice::Left))
    {
        Pointed = {};
        return RenewHint();
    }
    return false;
}

void LayoutWindow::SetHints(std::initializer_list<WidgetHint> hints)
{
    Hints = hints;
    for (const WidgetHint& hint : Hints)
    {
        FindOptional(hint.Widget)->SetCanHover(true); // a picture or a text may have one, too
    }
}

std::u16string LayoutWindow::GetHint(const UI::IGUIElement& element) const
{
    const auto hint = std::ranges::find(Hints, element.GetID(), &WidgetHint::Widget);
    return hint == Hints.end() ? u"" : GetMessageText(hint->TextKey);
}

// False when nothing has changed.
bool LayoutWindow::RenewHint()
{
    std::u16string hint = Pointed ? GetHint(*Pointed) : u"";
    if (Pointed && hint.empty())
    {
        // The first part with words for the widget ends the search, and its words stay in hint.
        Parts.NotifyUntil([&](const LayoutWindow& part) { return !(hint = part.GetHint(*Pointed)).empty(); });
    }
    if (Pointed && hint.empty())
    {
        // Last choice: without a hint of its own, the widget shows those of its texts that are cut
        // off.
        hint = GetCutTexts(*Pointed);
    }
    // UpdateAll comes here again while the mouse rests on a widget. Comparing with the last words
    // renews a hint whose text has changed and leaves an equal one alone.
    const bool isNew = std::exchange(Hint, hint) != hint;
    if (isNew)
    {
        SuspendMng::Instance().ShowText(hint, GetHintPlace(*Pointed));
    }
    return isNew;
}

// Not every road to a hidden window brings an event: what it lies in may be hidden, or a script may have closed it.
void LayoutWindow::CheckShown()
{
    const bool isShown = IsShown();
    // WasShown changes before the calls, so a check that happens inside OnShown or OnHidden does
    // not report the same change twice.
    if (std::exchange(WasShown, isShown) != isShown)
    {
        std::ranges::for_each(Beside, [=](const UI::ElementRef<>& window) { window->SetVisible(isShown); });
        isShown ? OnShown() : OnHidden();
    }
    // A refresh asked for while hidden waits here until one of the windows is seen. That may be
    // another than the first, which alone decides IsShown.
    if (NeedsRefresh && std::ranges::any_of(Windows, IsVisibleBelowRoot, &UI::ElementRef<>::Get))
    {
        // Before the call, so that Refresh may ask for the next one, as a window does that changes
        // with time.
        NeedsRefresh = false;
        Refresh();
    }
}

void LayoutWindow::UpdateAll()
{
    if (LayoutWindows::Exists())
    {
        LayoutWindows::Instance().Opened.Notify(
            [](LayoutWindow& window)
            {
                window.CheckShown();
                if (window.Pointed)
                {
                    window.RenewHint();
                }
            });
    }
}

void LayoutWindow::LeaveAll()
{
    if (LayoutWindows::Exists())
    {
        // The classes let go first, so the closing of what the layouts have made does not reach
        // them.
        LayoutWindows::Instance().Opened.Notify([](LayoutWindow& window) { window.Leave(); });
        for (const auto& [layout, made] : LayoutWindows::Instance().Made)
        {
            std::ranges::for_each(made, [](const UI::ElementRef<>& window) { window->Close(); });
        }
        LayoutWindows::Destroy();
    }
}
