#pragma once

#include "Lib_Base/Inc/GameManager.h"
#include "Lib_Base/Inc/Singleton.h"
#include "logic/drag/HandShow.h"
#include "logic/pet/PetActivityManager.h"
#include "UILogic/bag/ItemBagsUI.h"
#include "UILogic/cell/CellGroup.h"
#include "UILogic/window/LayoutWindow.h"

#include <array>

enum class ItemType : uint16_t;

// Base of the windows that send a pet to something: with a thing that helps, and what it has brought so far.
class PetActivityWindow : public LayoutWindow, public ICellOwner, public IBagUIEvent
{
public:
    // Only when the pet is free for that, or at it. The player reads why not.
    void OpenFor(uint32_t pet);
    // Shows that one from now on, if it is open.
    void Follow(uint32_t pet);

protected:
    PetActivityWindow(PetActivityKind kind, HandKind hand, ItemType helper) : Kind(kind), Hand(hand), Helper(helper) {}
    ~PetActivityWindow() = default;

    struct Layout
    {
        WidgetKey Window;
        int32_t Cell;
        std::array<WidgetKey, 3> Texts; // time left, award so far, award in the end
        int32_t Start, Stop;
    };
    void Open(std::string_view file, const Layout& layout);

private:
    bool OnClick(int32_t id) override;
    bool OnWidgetEvent(const UI::GUIEvent& event) override { return Cells.OnEvent(event); }
    void OnShown() override { ItemBagsUI::Instance().AddListener(this); }
    void OnHidden() override;
    void Refresh() override;

    CellView GetCell(int32_t id) const override;
    HandSource GetHandSource(int32_t) const override { return {.Kind = Item ? Hand : HandKind::None}; }
    HandTarget GetHandTarget(int32_t) const override { return {Hand, 0}; }
    void OnCellClick(int32_t id, bool rightButton) override;
    bool OnBagSlotAction(const ThingPlace& place, Action action) override;

    const PetActivity* FindActivity() const; // of this kind
    bool Offer(const ThingPlace& place);     // false for a thing that does not help

    const PetActivityKind Kind;
    const HandKind Hand;
    const ItemType Helper;
    Layout Ids;
    uint32_t Pet = 0;
    uint32_t Item = 0; // the kind of thing that will help; 0 for none
    CellGroup Cells{*this};
};

class PetWorkUI final : public GameManager, public PetActivityWindow, public Singleton<PetWorkUI>
{
public:
    PetWorkUI();
    void SetUp() override;
};

class PetDrillUI final : public GameManager, public PetActivityWindow, public Singleton<PetDrillUI>
{
public:
    PetDrillUI();
    void SetUp() override;
};

// Which pets are busy, and for how long.
class PetExamineJobUI final : public GameManager,
                              public LayoutWindow,
                              public ICellOwner,
                              public Singleton<PetExamineJobUI>
{
public:
    void SetUp() override;

private:
    bool OnClick(int32_t id) override;
    bool OnWidgetEvent(const UI::GUIEvent& event) override;
    void OnShown() override { RefreshLater(); }
    void Refresh() override;
    CellView GetCell(int32_t id) const override; // its face
    void ShowRow(int32_t row, uint32_t pet, const PetActivity* activity) const;

    size_t Page = 0;
    std::vector<uint32_t> Rows; // pets
    CellGroup Cells{*this};
};
