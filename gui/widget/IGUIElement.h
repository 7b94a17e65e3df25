#pragma once

#include "gui/widget/ElementLook.h"
#include "gui/widget/GUIElementType.h"
#include "gui/widget/GUIEvent.h"
#include "gui/widget/ScriptEvent.h"

#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

namespace UI
{
class WidgetPool;

// Base of everything in the interface: a place in its parent, children, events and scripts; its picture and its text
// are its look. GUIManager makes them, and Close() ends them; whoever keeps one keeps an ElementRef. Logic thread only.
class IGUIElement : public IEventReceiver, public ElementLook
{
public:
    IGUIElement();
    IGUIElement(const IGUIElement&) = delete;
    IGUIElement& operator=(const IGUIElement&) = delete;
    virtual ~IGUIElement();

    virtual GUIElementType GetType() const { return GUIElementType::Element; }

    // What nearly every widget begins with: a picture, empty for none, and the look of its text.
    void Init(std::string_view texture, const GUIFont* font = nullptr, const ColorRecord& color = {});
    // Ends it, with its children: they are out of everything at once, while what still runs in them runs on whole
    // members until the frame ends.
    void Close();
    bool IsReleased() const { return Released; }
    // Another one for each use of its memory.
    uint32_t GetLife() const { return Life; }

    const std::string& GetName() const { return Name; }
    void SetName(std::string_view name) { Name = name; }
    int32_t GetID() const { return Id; }
    void SetID(int32_t id) { Id = id; }
    // For whoever owns it.
    int32_t GetUserID() const { return UserId; }
    void SetUserID(int32_t id) { UserId = id; }

    // The tree. Later children lie above earlier ones.

    IGUIElement* GetParent() const { return Parent; }
    const std::vector<IGUIElement*>& GetChildren() const { return Children; }
    // Null when there is none, as with all that follow.
    IGUIElement* GetChild(int32_t index) const;
    IGUIElement* FindChildByID(int32_t id) const; // at any depth
    IGUIElement* FindChild(std::string_view name) const;
    bool IsInside(const IGUIElement& other) const; // or the same

    // It leaves the parent that it had.
    virtual void AddChild(IGUIElement& child);
    virtual void RemoveChild(IGUIElement& child);
    void Detach();

    // The place.

    const GUIRect& GetLocalRect() const { return LocalRect; } // in the parent
    GUIRect GetRect() const;                                  // on the screen
    GUIPoint GetPosition() const { return LocalRect.GetPosition(); }
    virtual void SetRect(const GUIRect& rect);
    void SetPosition(GUIPoint position) { SetRect(LocalRect.MovedTo(position)); }
    // In whole pixels. A step that leaves the move limit is not taken.
    void Move(GUIPoint delta);
    void SetMoveRect(const GUIRect& limit) { MoveRect = limit; } // in the parent; empty for no limit
    // Stretches it from its upper left corner, and its children likewise.
    void OnScale(float x, float y);
    // As large as its content, for those that can be.
    virtual void Auto() {}
    void SetAuto(bool isAuto) { IsAuto = isAuto; }

    // Hidden means hidden with everything inside.
    bool IsVisible() const { return Visible; }
    virtual void SetVisible(bool visible);
    // Visible with all its parents, and not scrolled away.
    bool IsOnScreen() const;
    bool IsEnable() const { return Enabled; }
    virtual void SetEnable(bool enable);
    // Whether the pointer can be on it.
    void SetCanHover(bool canHover) { CanHover = canHover; }
    // The topmost at that point of the parent; null for none.
    virtual IGUIElement* HitTest(GUIPoint point);

    void SetImageColor(const ColorRecord& color); // of its children, too

    // Of top-level elements: 0 to 3, higher ones lie above; showing one hides the others of its group.

    int32_t GetLayer() const { return Layer; }
    void SetLayer(int32_t layer);
    void SetPhyle(int32_t group) { Phyle = group; }

    // Events.

    // Whom it tells; without one, its parent. Only windows need it, and edits whose focus matters.
    void SetEventReceiver(IEventReceiver* receiver) { Receiver = receiver; }
    IEventReceiver* GetEventReceiver() const { return Receiver; }
    bool OnEvent(const GUIEvent& event) override { return Deliver(event); }
    // Keys that nobody else wants, for top-level elements. True when it has taken it.
    virtual bool OnEscape() { return false; }
    virtual bool OnEnterKey() { return false; }
    // In the slow tick, for those in the manager's update list.
    virtual void Update();
    // Where text appears while the element has the focus, on the screen; nothing when it takes none.
    virtual std::optional<GUIRect> GetTextInput() const { return std::nullopt; }

    // Scripts.

    // Lua source, or the bare name of a function; empty for none.
    void RegisterScriptEvent(ScriptEvent event, std::string_view source);
    void FireScriptEvent(ScriptEvent event);
    void FireScriptEventTree(ScriptEvent event);
    // Pictures that it draws itself, and scripts count as its first children.
    virtual int32_t GetPieceCount() const { return 0; }
    // The text that scripts register with an event's number alone.
    void SetDefaultHandler(std::string_view source) { DefaultHandler = source; }
    const std::string& GetDefaultHandler() const { return DefaultHandler; }
    // Virtual key code + 0x1000 for Alt, 0x800 for Shift, 0x400 for Ctrl.
    void SetHotKey(int32_t key) { HotKey = key; }
    // Its own, or one of its children.
    bool HasHotKey(int32_t key) const;
    void OnHotKey(int32_t key);
    // After a layout has been loaded.
    void NotifyLoaded() { FireScriptEventTree(ScriptEvent::Load); }

    const std::string& GetEffectName() const { return EffectName; }
    void SetEffectName(std::string_view name) { EffectName = name; }
    // Plays that effect over the element's middle. Without a loop it ends by itself. See GUIEffectList.
    void BindEffect(float scale = 1, bool loop = true);
    void UnbindEffect();

    // Its window is drawn anew.
    void Changed() override { GetTopLevel().IsDrawn = false; }
    // The window, or whatever else stands in the root, that it belongs to.
    IGUIElement& GetTopLevel();
    // The same, but the window on a modal screen in place of the screen.
    IGUIElement& GetWindow();
    void UpdateRenderBuffer() { Changed(); } // as scripts and windows call it

protected:
    // Draws the element itself, without its children: its picture, then its text.
    virtual void Render(const View& view) const;

    // Nothing of the children is seen outside this element.
    virtual bool ClipsChildren() const { return false; }
    // How far down its children are moved from their places. Each is asked whether it goes along: nothing for one that
    // is scrolled away.
    virtual float GetScroll() const { return 0; }
    virtual std::optional<float> GetChildShift(const IGUIElement& /*child*/, float scroll) const { return scroll; }

    // Hands an event to the receiver, else to the parent. The element may be gone afterwards: ask an ElementRef.
    bool Deliver(const GUIEvent& event);
    bool Notify(GUINotice notice);
    bool Notify(GUINotice notice, const GUIEvent& input); // with the pointer's place
    bool HasFocus() const;
    // Calls it for every child there is now, as long as it is still one. Calls may add, move and close any of them.
    void ForEachChild(const std::function<void(IGUIElement& child)>& call);

    GUIRect LocalRect;
    bool Visible = true, Enabled = true, CanHover = true, IsAuto = false;

private:
    friend class GUIManager;
    friend class WidgetPool;
    friend class WidgetPools;

    // The children as one looks for them.
    virtual const std::vector<IGUIElement*>& GetSearched() const { return Children; }
    void RenderTree(GUICanvas& canvas, GUIPoint corner, const GUIRect& clip) const;
    GUIPoint GetDrawnSize() const override { return {LocalRect.GetWidth() / Scale.X, LocalRect.GetHeight() / Scale.Y}; }

    WidgetPool* Pool = nullptr;
    uint32_t Life = 0;
    bool Released = false;

    std::string Name;
    int32_t Id = -1, UserId = -1;
    IGUIElement* Parent = nullptr;
    std::vector<IGUIElement*> Children;
    IEventReceiver* Receiver = nullptr;

    GUIRect MoveRect;
    GUIPoint Scale{1, 1};

    std::vector<std::pair<ScriptEvent, std::string>> Handlers;
    std::string DefaultHandler, EffectName;
    int32_t HotKey = -1, Layer = 0, Phyle = -1;

    // Of a top-level element: what it shows, and whether that is still right.
    std::unique_ptr<GUICanvas> Canvas;
    bool IsDrawn = false;
};
}
