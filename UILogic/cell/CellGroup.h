#pragma once

#include "logic/drag/HandShow.h"
#include "logic/thing/ThingContainers.h"
#include "logic/world/control/PickMode.h"
#include "UILogic/cell/CoolDownIcon.h"
#include "UILogic/tooltip/TooltipData.h"

// What a cell shows, for the moment of the call: nobody keeps one.
struct CellView
{
    std::string Icon{}; // empty: an empty cell
    UI::GUIRect IconRect{};
    uint32_t Count = 1;     // written from 2 on
    bool IsCovered = false; // locked, carried, not learned
    bool IsClosed = false;  // nothing can lie there yet
    bool IsChosen = false;
    TooltipData Tip{};    // the thing, skill … itself
    bool IsInRow = false; // the tooltip leaves the cells beside it free
};

// A window with cells says what is in them; a cell is known by the id of its frame.
class ICellOwner
{
public:
    virtual CellView GetCell(int32_t id) const = 0;
    // How much of its cool-down is left: from 1, which is all, to 0.
    virtual float GetCoolDown(int32_t /*id*/) const { return 0; }
    // What the player takes out of it. Without a kind it stays there.
    virtual HandSource GetHandSource(int32_t /*id*/) const { return {}; }
    // Where something lands that he drops on it. Without a kind nothing does.
    virtual HandTarget GetHandTarget(int32_t /*id*/) const { return {}; }
    virtual void OnCellClick(int32_t /*id*/, bool /*rightButton*/) {}

protected:
    ~ICellOwner() = default;
};

// The cells of a window: each frame gets its picture, count, covers and sweep, shows its tooltip, and can be carried
// from and dropped on.
class CellGroup final : public IHandEvent, public IContainerEvent, public IThingShow
{
public:
    explicit CellGroup(ICellOwner& owner);

    // A button, or a check box, from which nothing can be carried. Its first child is the picture, if it has any. One
    // that is closed later leaves by itself.
    void Add(UI::ElementRef<> frame);
    void Add(const std::vector<UI::ElementRef<>>& frames)
    {
        std::ranges::for_each(frames, [this](const UI::ElementRef<>& frame) { Add(frame); });
    }

    // Something else is in it now.
    void Refresh(int32_t id);
    void RefreshAll();
    // The frame; false when there is none with that id.
    UI::ElementRef<> Find(int32_t id) const;

    // What happens in the window. True when it was for a cell.
    bool OnEvent(const UI::GUIEvent& event);

    // In each slow tick, for all windows. What the player carries goes back with the window that it comes from.
    static void UpdateAll();

private:
    struct Cell
    {
        UI::ElementRef<> Frame, Icon, Cover, Lock, Mark;
        CoolDownIcon CoolDown;
    };

    Cell* FindCell(const UI::IGUIElement* frame);
    void Draw(Cell& cell);
    void ForgetClosed();
    bool OnRightButton();
    void Take(UI::IGUIElement& frame, bool isSplit) const;
    void OnHandChanged() override { RefreshAll(); }
    void OnThingsChanged() override;
    std::optional<ThingPlace> FindShownThing(const UI::IGUIElement& widget) override;
    void Update();
    static void DropOn(const UI::IGUIElement* element);

    ICellOwner& Owner;
    std::vector<Cell> Cells;
};
