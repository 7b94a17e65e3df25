/*
 * Holds the widget tree together and passes input, scripts, ticks and drawing through it. New
 * widgets come from the pools and go under a parent or the manager itself, which keeps its
 * children twice: in drawing order and by age for searches. The focused element gets input first,
 * unless a modal screen keeps keys from it; then comes the widget under the pointer or, for keys,
 * the hot keys and windows. Handlers may close widgets or move the focus, so elements are held by
 * ElementRef across such calls. Each top-level element has a canvas that is filled again only when
 * needed.
 */
#include "gui/widget/GUIManager.h"

#include "core/config/FrameInfo.h"
#include "core/script/LuaSystem.h"
#include "engine/scene/render/ScenePipeline.h"
#include "gui/draw/GUIRenderManager.h"
#include "gui/text/GlyphCache.h"
#include "gui/widget/GUIButtonEx.h"
#include "gui/widget/GUIChatEditEx.h"
#include "gui/widget/GUICheckBox.h"
#include "gui/widget/GUIContainer.h"
#include "gui/widget/GUIListBox.h"
#include "gui/widget/GUIMessageBox.h"
#include "gui/widget/GUIModalScreen.h"
#include "gui/widget/GUIMultilineEdit.h"
#include "gui/widget/GUIRichText.h"
#include "gui/widget/GUITabBar.h"
#include "gui/widget/GUITree.h"
#include "gui/widget/GUIWindow.h"
#include "platform/VirtualKeys.h"
#include "platform/Window.h"
#include "Show/GraphicsManager.h"

#include <algorithm>
#include <cmath>
#include <ranges>

namespace UI
{
GUIManager::GUIManager()
{
    GUIRenderManager::BeginAnew();
    WidgetPools::BeginAnew();
}

GUIManager::~GUIManager()
{
    // The reverse of the constructor's order: widgets hold pointers to textures of the render
    // manager, so they go first.
    WidgetPools::Destroy();
    GUIRenderManager::Destroy();
}

void GUIManager::PutIn(IGUIElement& widget, const GUIRect& rect, IGUIElement& parent, int32_t id)
{
    // Set directly and before AddChild: no SetRect override runs on a widget that has no parent
    // yet, and AddChild finds place and id already valid.
    widget.LocalRect = rect;
    widget.Id = id;
    parent.AddChild(widget);
}

void GUIManager::MakeModal(IGUIElement& window, bool sparesLine)
{
    // Only a top-level window gets a screen. A second call does nothing, since the window's parent
    // is then the screen.
    if (window.GetParent() == this)
    {
        GUIModalScreen& screen = Add<GUIModalScreen>(GetLocalRect());
        // From now on the screen is what is sorted among the top-level elements, so it has to take
        // over the window's layer.
        screen.SetLayer(window.GetLayer());
        screen.SetSparesLine(sparesLine);
        screen.AddChild(window);
    }
}

template <typename Widget>
Widget& GUIManager::AddInLayer(const GUIRect& rect, bool modal, int32_t layer, IGUIElement* parent, int32_t id)
{
    if (modal)
    {
        // The screen goes under the given parent, or the root, and then becomes the parent of the
        // window itself. It covers the whole area of the manager, whatever the size of the window.
        parent = &Add<GUIModalScreen>(GetLocalRect(), parent);
        parent->SetLayer(layer);
    }
    Widget& window = Add<Widget>(rect, parent, id);
    window.SetLayer(layer);
    return window;
}

GUIText& GUIManager::AddText(const GUIRect& rect, IGUIElement* parent, int32_t id)
{
    return Add<GUIText>(rect, parent, id);
}

GUIRichText& GUIManager::AddRichText(const GUIRect& rect, IGUIElement* parent, int32_t id)
{
    return Add<GUIRichText>(rect, parent, id);
}

GUIButton& GUIManager::AddButton(const GUIRect& rect, IGUIElement* parent, int32_t id)
{
    return Add<GUIButton>(rect, parent, id);
}

GUIButtonEx& GUIManager::AddButtonEx(const GUIRect& rect, IGUIElement* parent, int32_t id)
{
    return Add<GUIButtonEx>(rect, parent, id);
}

GUICheckBox& GUIManager::AddCheckBox(const GUIRect& rect, IGUIElement* parent, int32_t id)
{
    return Add<GUICheckBox>(rect, parent, id);
}

GUIEdit& GUIManager::AddEditBox(const GUIRect& rect, IGUIElement* parent, int32_t id)
{
    return Add<GUIEdit>(rect, parent, id);
}

GUIChatEditEx& GUIManager::AddChatEditBox(const GUIRect& rect, IGUIElement* parent, int32_t id)
{
    return Add<GUIChatEditEx>(rect, parent, id);
}

GUIMultilineEdit& GUIManager::AddMultilineEditBox(const GUIRect& rect, IGUIElement* parent, int32_t id)
{
    return Add<GUIMultilineEdit>(rect, parent, id);
}

GUIScrollBar& GUIManager::AddScrollBar(const GUIRect& rect, IGUIElement* parent, int32_t id)
{
    return Add<GUIScrollBar>(rect, parent, id);
}

GUITabBar& GUIManager::AddTabBar(const GUIRect& rect, IGUIElement* parent, int32_t id)
{
    return Add<GUITabBar>(rect, parent, id);
}

GUIListBox& GUIManager::AddListBox(const GUIRect& rect, IGUIElement* parent, int32_t id)
{
    return Add<GUIListBox>(rect, parent, id);
}

GUIContainer& GUIManager::AddContainer(const GUIRect& rect, IGUIElement* parent, int32_t id)
{
    return Add<GUIContainer>(rect, parent, id);
}

GUITree& GUIManager::AddTree(const GUIRect& rect, IGUIElement* parent, int32_t id)
{
    return Add<GUITree>(rect, parent, id);
}

GUIWindow& GUIManager::AddWindow(const GUIRect& rect, bool modal, int32_t layer, IGUIElement* parent, int32_t id)
{
    return AddInLayer<GUIWindow>(rect, modal, layer, parent, id);
}

GUIMessageBox& GUIManager::AddMessageBox(const GUIRect& rect, bool modal, int32_t layer, IGUIElement* parent,
                                         int32_t id)
{
    return AddInLayer<GUIMessageBox>(rect, modal, layer, parent, id);
}

GUIIEWindow& GUIManager::AddIEWindow(const GUIRect& rect, bool modal, int32_t layer, IGUIElement* parent, int32_t id)
{
    return AddInLayer<GUIIEWindow>(rect, modal, layer, parent, id);
}

void GUIManager::AddChild(IGUIElement& child)
{
    IGUIElement::AddChild(child);
    if (child.Parent == this)
    {
        // A child that is added again is listed once and counts as the youngest. Top then moves it
        // to its place among the layers.
        std::erase(ByAge, &child);
        ByAge.push_back(&child);
        Top(child);
    }
}

void GUIManager::RemoveChild(IGUIElement& child)
{
    IGUIElement::RemoveChild(child);
    std::erase(ByAge, &child);
}

void GUIManager::Top(IGUIElement& element)
{
    if (element.Parent == this)
    {
        std::erase(Children, &element);
        // Children must stay sorted by layer for this search. Among layers 0, 0, 1, 2, another
        // element of layer 1 goes to index 3, behind its equals and thus drawn after them. Bottom
        // would put it at index 2.
        Children.insert(std::ranges::upper_bound(Children, element.Layer, {}, &IGUIElement::Layer), &element);
    }
}

void GUIManager::Bottom(IGUIElement& element)
{
    if (element.Parent == this)
    {
        std::erase(Children, &element);
        Children.insert(std::ranges::lower_bound(Children, element.Layer, {}, &IGUIElement::Layer), &element);
    }
}

void GUIManager::Focus(IGUIElement& element)
{
    // An element that already has the focus gets no second notice, and its window is not raised
    // again.
    if (FocusElement.Get() == &element || !element.IsInside(*this)) // nobody types into what is gone
    {
        return;
    }
    ElementRef next(element);
    KillFocus();
    if (!next || FocusElement) // whoever heard of it has closed this one, or chosen another
    {
        return;
    }
    FocusElement = next;
    IGUIElement* window = &element;
    // Climbs to the top-level element, the only kind that Top can move.
    while (window->Parent && window->Parent != this)
    {
        window = window->Parent;
    }
    if (window->CanHover) // a transparent ground for other widgets stays below
    {
        Top(*window);
    }
    element.OnEvent({.Element = &element, .Notice = GUINotice::FocusGot});
}

void GUIManager::KillFocus()
{
    // The focus is empty before the notice goes out. A handler that calls KillFocus again finds
    // nothing to do, and Focus can tell afterwards whether the handler has chosen another element.
    if (ElementRef<> last = std::exchange(FocusElement, {}))
    {
        last->OnEvent({.Notice = GUINotice::FocusLost});
    }
}

void GUIManager::KillFocus(const IGUIElement& element)
{
    if (FocusElement.Get() == &element)
    {
        KillFocus();
    }
}

bool GUIManager::OnInputEvent(const GUIEvent& event)
{
    if (FocusElement && !FocusElement->IsInside(*this))
    {
        KillFocus(); // somebody has taken it out of the tree
    }
    // A copy, because the handler may move the focus, and the code below must still know who was
    // asked first.
    ElementRef focus = FocusElement;
    switch (event.Kind)
    {
    case GUIEventKind::Mouse:
    {
        // Relies on the order of MouseAction: the presses come first, up to MiddleDown.
        const bool isPress = event.Mouse <= MouseAction::MiddleDown;
        // The focused element is asked wherever the pointer is. If it takes the event, Pointer and
        // the hovered element stay as they were.
        if (focus && focus->OnEvent(event))
        {
            PressPoint = isPress ? event.GetPoint() : PressPoint;
            return true;
        }
        Pointer = event.GetPoint();
        UpdateHover();
        // Must follow UpdateHover, which forgets the press point when another element comes under
        // the pointer. A new press sets it, and a movement beyond the reach clears it.
        PressPoint = isPress ? Pointer : IsRestingAt(PressPoint) ? PressPoint : std::nullopt;
        if (!IsMouseOverGUI())
        {
            return false;
        }
        // Over a widget, presses and the actions from Wheel on count as taken even if the widget
        // ignores them. The others count only if it takes them.
        bool isForWidget = event.Mouse <= MouseAction::MiddleDown || event.Mouse >= MouseAction::Wheel;
        // The focused element has already refused this event above and is not asked a second time.
        bool hadItsTurn = HoverElement.Get() == focus.Get();
        return (!hadItsTurn && HoverElement->OnEvent(event)) || isForWidget; // nobody means the world behind it
    }
    case GUIEventKind::Key: return OnKey(event);
    default: return false;
    }
}

void GUIManager::OnInputLost(const GUIEvent& last)
{
    ForgetKeys();
    // Only an element that takes text keeps the focus. It gets a made-up release of the left
    // button at the last known place, since the real one may never arrive.
    if (!FocusElement || !FocusElement->GetTextInput())
    {
        return KillFocus();
    }
    GUIEvent release = last;
    release.Kind = GUIEventKind::Mouse;
    release.Mouse = MouseAction::LeftUp;
    FocusElement->OnEvent(release);
}

// A hand is never quite still.
bool GUIManager::IsRestingAt(const std::optional<GUIPoint>& point) const
{
    constexpr float reach = 8;
    // Each axis counts for itself: 7 to the side and 7 down is still resting, 8 to the side is
    // not. Without a point the answer is false.
    return point && std::max(std::abs(Pointer.X - point->X), std::abs(Pointer.Y - point->Y)) < reach;
}

void GUIManager::UpdateHover()
{
    ElementRef<> next = HitTest(Pointer);
    if (next.Get() == HoverElement.Get())
    {
        return;
    }
    // The press was meant for the element that the pointer has just left.
    PressPoint.reset();
    auto tell = [](ElementRef<> element, GUINotice notice, ScriptEvent script)
    {
        if (element)
        {
            element->OnEvent({.Element = element.Get(), .Notice = notice});
        }
        // Asked again, since the notice may have closed the element before its script could run.
        if (element)
        {
            element->FireScriptEvent(script);
        }
    };
    // HoverElement changes before anybody is told, so a handler that asks for it gets the new one.
    // The old element hears first.
    tell(std::exchange(HoverElement, next), GUINotice::Left, ScriptEvent::Left);
    tell(next, GUINotice::Hovered, ScriptEvent::Hovered);
}

// The highest that is shown, unless the player types into something above it, or into a line that it spares.
IGUIElement* GUIManager::FindModalScreen() const
{
    const IGUIElement* focused = FocusElement ? &FocusElement->GetTopLevel() : nullptr;
    for (IGUIElement* window : Children | std::views::reverse)
    {
        const auto* screen = As<GUIModalScreen>(window);
        const bool takesKeys = screen && screen->IsShown() && !(screen->DoesSpareLine() && IsTyping());
        // The search goes from the top down. If the focused window is an ordinary one above the
        // screen, it ends there with null and the keys reach the focus. If it is below, the screen
        // is found first.
        if (takesKeys || window == focused)
        {
            return screen ? window : nullptr;
        }
    }
    return nullptr;
}

// Whatever a modal window does with a key, nobody behind it gets it. The release of a key belongs to its press: who
// ends his line with Enter may still hold its last letter.
bool GUIManager::OnKey(const GUIEvent& event)
{
    IGUIElement* screen = FindModalScreen();
    const bool isForFocus = FocusElement && (!screen || FocusElement->IsInside(*screen));
    // Repeats do not count: a key that is held while the focus changes still belongs to whoever
    // got its first press.
    if (event.IsDown && !event.Repeats)
    {
        FreeKeys[uint8_t(event.Key)] = !isForFocus;
    }
    const bool isTaken = isForFocus ? FocusElement->OnEvent(event) : OnFreeKey(event, screen ? *screen : *this);
    return isTaken || screen;
}

// One that no widget has the focus for. It acts when it is released.
bool GUIManager::OnFreeKey(const GUIEvent& event, IGUIElement& reached)
{
    // The modifiers are added above the key code: Ctrl+Shift+A is 0x41 + 0x400 + 0x800 = 0xC41.
    // Hot keys must be registered with the same sum.
    const int32_t hotKey =
        int32_t(event.Key) + (event.Alt ? 0x1000 : 0) + (event.Shift ? 0x800 : 0) + (event.Ctrl ? 0x400 : 0);
    if (event.IsCharacter || event.IsDown)
    {
        // A press only reports whether the key is a hot key; the action waits for the release.
        return event.IsDown && reached.HasHotKey(hotKey);
    }
    // The bit is also missing after ForgetKeys, so a key held since before then does nothing when
    // it is released.
    if (!FreeKeys[uint8_t(event.Key)])
    {
        return true; // for whoever has taken its press
    }
    FreeKeys[uint8_t(event.Key)] = false;
    if (event.Key == VK_ESCAPE || event.Key == VK_RETURN)
    {
        // Goes through a copy from the highest window down, because a handler may close, open or
        // raise windows and so change Children. Closed ones are skipped, and the first that
        // answers ends the search.
        for (ElementRef<> window : std::vector<ElementRef<>>(Children.rbegin(), Children.rend()))
        {
            if (window && (event.Key == VK_ESCAPE ? window->OnEscape() : window->OnEnterKey()))
            {
                return true;
            }
        }
        return false;
    }
    // Asked before the action, which may close the element that was reached.
    const bool isHotKey = reached.HasHotKey(hotKey);
    reached.OnHotKey(hotKey);
    return isHotKey;
}

// A handler may lead to others, and goes on with its own widget.
void GUIManager::RunScript(IGUIElement& element, const std::string& source)
{
    ElementRef<> outer = std::exchange(ScriptElement, element);
    bool isInner = std::exchange(IsScriptRunning, true);
    LuaSystem::Instance().DoString(source);
    IsScriptRunning = isInner;
    // Only an inner script puts the former element back. After the outermost one, ScriptElement
    // stays, so that GetScriptElement still gives the one that ran last.
    if (isInner)
    {
        ScriptElement = outer;
    }
}

void GUIManager::UpdateAll()
{
    UpdateHover(); // a window may have opened or closed below a resting mouse
    // By index, since an Update may add elements and make the vector move its storage. Those added
    // get their turn in the same pass. Dead entries are erased only after the loop, so that no
    // index shifts.
    for (size_t i = 0; i < UpdateList.size(); ++i)
    {
        if (ElementRef<> element = UpdateList[i])
        {
            element->Update();
        }
    }
    std::erase_if(UpdateList, [](const ElementRef<>& element) { return !element; });
}

void GUIManager::AddUpdateElement(IGUIElement& element)
{
    // An element is listed once, so it gets one Update in each tick however often it is added.
    if (std::ranges::find(UpdateList, &element, &ElementRef<>::Get) == UpdateList.end())
    {
        UpdateList.push_back(element);
    }
}

void GUIManager::Render()
{
    // Closed widgets, the text input place and the effects are dealt with even when there is no
    // pipeline to draw with.
    WidgetPools::Instance().RenewClosed();
    PlaceTextInput();
    Effects.Update(CurrentFrame.Elapsed);
    QZ3D::ScenePipeline* pipeline = GraphicsManager::Instance().GetPipeline();
    if (!pipeline)
    {
        return;
    }
    // On false, all windows are marked before the loop below, which then fills their canvases
    // again in this same frame.
    if (!GUIRenderManager::Instance().BeginFrame())
    {
        RebuildAll();
    }
    QZ3D::qzOverlayFlushQueue& queue = *pipeline->GetFlushQueue("ui_system_effect");
    queue.ClearsDepth = !Effects.IsEmpty();
    for (IGUIElement* window : Children)
    {
        if (Visible && window->Visible)
        {
            // The queue is filled from the lowest window to the highest, with each window's
            // effects right after its canvas.
            Draw(*window);
            window->Canvas->Show(window->GetPosition(), queue);
            Effects.Show(*window, queue);
        }
    }
    GlyphCache::Instance().Send(); // those of texts over the world, too
}

void GUIManager::Draw(IGUIElement& window)
{
    if (!window.Canvas)
    {
        window.Canvas = std::make_unique<GUICanvas>();
        window.IsDrawn = false;
    }
    // The flag is set before the tree is drawn, and also when only the canvas was outdated.
    if (!std::exchange(window.IsDrawn, true) || window.Canvas->IsOutdated())
    {
        window.Canvas->Clear();
        // The canvas holds places relative to the window: for one at (100, 50) the origin is
        // (-100, -50). Render adds the position through Show, so the content does not depend on
        // where the window stands.
        window.RenderTree(*window.Canvas, GUIPoint() - window.GetPosition(), GUIRect::Everywhere());
    }
}

void GUIManager::RebuildAll()
{
    for (IGUIElement* window : Children)
    {
        // Only marks them; the canvas is filled when Draw next comes to the window.
        window->IsDrawn = false;
    }
}

void GUIManager::PlaceTextInput()
{
    IGUIElement* focus = FocusElement.Get();
    std::optional<GUIRect> place = focus && focus->IsOnScreen() ? focus->GetTextInput() : std::nullopt;
    // The window is told only of changes. An empty place means that nobody takes text, or that the
    // one who does is not on the screen.
    if (place == TextInput)
    {
        return;
    }
    TextInput = place;
    if (Window* window = GameWindow::Get())
    {
        auto toArea = [](const GUIRect& rect)
        {
            // Converts from the picture to the window; fractions are cut off first, so 10.8
            // becomes 10.
            return CurrentFrame.Place.ToWindow(
                {int32_t(rect.Left), int32_t(rect.Top), int32_t(rect.Right), int32_t(rect.Bottom)});
        };
        window->SetTextInput(place ? std::optional(toArea(*place)) : std::nullopt);
    }
}
}
