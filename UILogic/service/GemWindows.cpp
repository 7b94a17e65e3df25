/*
 * Fills the windows for work on gems and on the holes that hold them. All of them share one
 * manager, which keeps the things in the slots, the costs, the chances and the chosen hole; the
 * windows keep none of it and read it anew whenever they draw. Cells tied to a slot are drawn by
 * the base class, while cells that stand for a hole of the piece are drawn here. Widgets of holes
 * have ids in a row, so an id less the first one gives the hole, and that has to be checked
 * against the range before it is used.
 */
#include "UILogic/service/GemWindows.h"

#include "gui/widget/GUICheckBox.h"
#include "Lib_Base/Inc/MessageTextManager.h"
#include "logic/service/BijouAppendManager.h"
#include "logic/service/Gem.h"
#include "UILogic/tooltip/ThingTooltip.h"

namespace
{
BijouAppendManager& GetGems()
{
    return BijouAppendManager::Instance();
}

CellView ShowKind(const ThingAttribute* kind)
{
    // Null gives a default view, so the result of a lookup can be passed on without a test.
    return kind ? CellView{.Icon = kind->Texture, .IconRect = kind->Icon, .Tip = kind->Name} : CellView();
}

const ThingAttribute* FindGemIn(const Equipment& piece, size_t hole)
{
    // The piece knows a gem by colour and level, not by the id of a thing, so the id is found from
    // both. A hole without a gem looks up id 0, and callers take null as no gem.
    const AppendAttribute* gem = piece.GetBijouAttribute(hole);
    const uint32_t id = gem ? GetGemId(piece.GetBijouColour(hole), gem->AppLv) : 0;
    return ThingAttributeManager::Instance().FindThingAttribute(id);
}

std::u16string DescribeHole(const Equipment& piece, size_t hole)
{
    const ThingAttribute* gem = FindGemIn(piece, hole);
    return (gem ? gem->Name + u" " : u"") + DescribeSlot(piece, hole);
}

// A hole with its gem, or that is free, or that is not there yet.
CellView ShowHole(const Equipment* piece, size_t hole)
{
    if (!piece)
    {
        return {};
    }
    // This comes before the gem is looked up. A piece with two slots shows holes 0 and 1, and hole
    // 2 is closed with a hint.
    if (hole >= piece->GetSlotNum())
    {
        return {.IsClosed = true, .Tip = GetMessageText("BijouApp_AttribExNotOpenSlot")};
    }
    CellView view = ShowKind(FindGemIn(*piece, hole));
    // Replaces the bare name that ShowKind() has set, because a free hole needs a description too.
    view.Tip = DescribeHole(*piece, hole);
    return view;
}

// Of the next hole. A piece that has them all may still lie there.
std::u16string WriteChance(BijouAppKind kind)
{
    return GetGems().HasAllHoles(kind) ? u"N/A" : Format(u"%u%%", GetGems().GetProbability(kind));
}
}

void BijouCavityUI::SetUp()
{
    constexpr int32_t window = 210100, piece = 210101, drill = 210103, button = 210104, gold = 210105;
    Open("BijouCavityUI.xml", window, GetGems(), int32_t(BijouAppKind::Cavity), HandKind::BijouSys);
    AddCell(piece, CavityPiece);
    AddCell(drill, CavityDrill);
    // Another widget has the number between both sets of coins.
    AddPrice({gold, gold + 1, gold + 2, 210108, 210109, 210110, 210112, 210113, 210114}, PaymentMode::Holes);
    AddRequest(button, [] { GetGems().RequestCavity(); });
}

void BijouCavityUI::Refresh()
{
    // The short form of AddPrice() would count from 210108 to 210113 and so take this text for the
    // first bound coin.
    constexpr int32_t chance = 210111;
    ShowPrice(GetGems().GetCost(BijouAppKind::Cavity));
    ShowText(chance, WriteChance(BijouAppKind::Cavity));
}

void BijouSoulUI::SetUp()
{
    constexpr int32_t window = 210150, piece = 210151, stone = 210152, button = 210156, close = 210157, gold = 210158,
                      coins = 210161;
    Open("BijouSoulUI.xml", window, GetGems(), int32_t(BijouAppKind::Soul), HandKind::BijouSys);
    SetCloseButtons({close});
    AddCell(piece, SoulPiece);
    AddCell(stone, SoulDrill);
    AddPrice(gold, coins, PaymentMode::Holes);
    AddRequest(button, [] { GetGems().RequestOpenSoul(); });
}

void BijouSoulUI::Refresh()
{
    constexpr int32_t state = 210153, chance = 210154;
    // Without a piece a key is chosen as well, but the next line then shows an empty text instead.
    const char* key = GetGems().HasAllHoles(BijouAppKind::Soul) ? "BijouApp_OpenSoulAlready" : "BijouApp_OpenSoulNever";
    ShowText(state, GetGems().GetPiece(SoulPiece) ? GetMessageText(key) : u"");
    ShowText(chance, WriteChance(BijouAppKind::Soul));
    ShowPrice(GetGems().GetCost(BijouAppKind::Soul));
}

namespace
{
constexpr int32_t FirstSetGem = 210508; // one for each plain hole
}

void BijouAppendUI::SetUp()
{
    constexpr int32_t piece = 210500, setting = 210501, button = 210506, gold = 210502, coins = 210512;
    OpenFirst("BijouAppendUI.xml", GetGems(), int32_t(BijouAppKind::Append), HandKind::BijouSys);
    AddCell(piece, AppendPiece);
    // Cells and slots count up together, so the third cell, 210510, shows the slot AppendGem + 2.
    for (int32_t hole = 0; hole < BijouAppendManager::PlainHoles; ++hole)
    {
        AddCell(FirstSetGem + hole, AppendGem + hole);
    }
    AddCell(setting, AppendSetting);
    // AddPrice() looks for its texts with Find() and not with FindOptional(), so it is called only
    // for a layout that has them.
    if (FindOptional(gold))
    {
        AddPrice(gold, coins, PaymentMode::Inlay);
    }
    AddRequest(button, [] { GetGems().RequestAppend(); });
}

void BijouAppendUI::Refresh()
{
    ShowPrice(GetGems().GetCost(BijouAppKind::Append));
}

CellView BijouAppendUI::GetCell(int32_t id) const
{
    const int32_t hole = id - FirstSetGem;
    // The range is tested before the slot is asked. The cell of the piece, 210500, gives hole -8
    // and goes to the base class. So does a hole whose slot has a gem waiting to be set; without
    // one, the cell shows what the piece itself has there.
    const bool isHole = hole >= 0 && hole < BijouAppendManager::PlainHoles && !GetGems().GetThing(AppendGem + hole);
    return isHole ? ShowHole(GetGems().GetPiece(AppendPiece), size_t(hole)) : WorkWindow::GetCell(id);
}

namespace
{
constexpr int32_t TongsCell = 210601, FirstChoice = 210608; // one for each plain hole
}

void BijouRemoveUI::SetUp()
{
    constexpr int32_t window = 210614, piece = 210600, button = 210606, close = 210607, gold = 210603, coins = 210615;
    Open("BijouRemoveUI.xml", window, GetGems(), int32_t(BijouAppKind::Remove), HandKind::BijouSys);
    SetCloseButtons({close});
    AddCell(piece, RemovePiece);
    // Neither this cell nor those of the choices has a slot, so nothing from the bag is offered to
    // them, and GetCell() draws them.
    AddCell(TongsCell);
    for (int32_t hole = 0; hole < BijouAppendManager::PlainHoles; ++hole)
    {
        AddCell(FirstChoice + hole);
    }
    AddPrice(gold, coins, PaymentMode::Removal);
    AddRequest(button, [] { GetGems().RequestRemove(); });
}

CellView BijouRemoveUI::GetCell(int32_t id) const
{
    const Equipment* piece = GetGems().GetPiece(RemovePiece);
    if (id == TongsCell)
    {
        // Drawn from the kind and not from a thing in a slot, so there is a picture even before
        // the tongs are there. The cover goes once they are.
        CellView view = ShowKind(ThingAttributeManager::Instance().FindThingAttribute(GetGems().GetTongsId()));
        view.IsCovered = !GetGems().GetThing(RemoveTongs); // he sees what he needs
        return view;
    }
    // Has to come before the subtraction: a smaller id would wrap to a huge hole number when cast
    // to size_t.
    if (id < FirstChoice)
    {
        return WorkWindow::GetCell(id);
    }
    const auto hole = size_t(id - FirstChoice);
    CellView view = ShowHole(piece, hole);
    // The choice alone is not enough. It may point to a hole that has no gem, and that one must
    // not be marked.
    view.IsChosen = piece && piece->HasBijou(hole) && GetGems().GetChosenHole() == hole;
    return view;
}

void BijouRemoveUI::OnCellClick(int32_t id, bool rightButton)
{
    const Equipment* piece = GetGems().GetPiece(RemovePiece);
    const auto hole = size_t(id - FirstChoice);
    // The id is tested first, because for a smaller one the hole has wrapped and means nothing.
    // Both mouse buttons choose a hole with a gem; all other clicks go to the base class.
    if (id >= FirstChoice && piece && piece->HasBijou(hole))
    {
        GetGems().ChooseHole(hole);
    }
    else
    {
        WorkWindow::OnCellClick(id, rightButton);
    }
}

void BijouRemoveUI::Refresh()
{
    constexpr int32_t needed = 210602, firstLine = 210631, linesOfHole = 5;
    const Equipment* piece = GetGems().GetPiece(RemovePiece);
    for (int32_t hole = 0; hole < BijouAppendManager::PlainHoles; ++hole)
    {
        const ThingAttribute* gem = piece ? FindGemIn(*piece, size_t(hole)) : nullptr;
        // Each hole has five ids, of which two are written here: hole 2 has its name in 210641 and
        // its description in 210642.
        ShowText(firstLine + hole * linesOfHole, gem ? gem->Name : u"");
        ShowText(firstLine + hole * linesOfHole + 1, gem ? DescribeSlot(*piece, size_t(hole)) : u"");
    }
    const uint32_t count = GetGems().GetMaterialCount(BijouAppKind::Remove);
    // A count of 0 leaves the text empty, just as a price of 0 does.
    ShowText(needed, count ? Format(u"%u", count) : u"");
    ShowPrice(GetGems().GetCost(BijouAppKind::Remove));
}

void BijouBlendUI::SetUp()
{
    constexpr int32_t window = 210400, formula = 210401, button = 210402, close = 210403, firstGem = 210407,
                      flux = 210420;
    Open("BijouBlendUI.xml", window, GetGems(), int32_t(BijouAppKind::Blend), HandKind::BijouSys);
    SetCloseButtons({close});
    // A thing from the bag is offered to the formula first, then to the gems in their order, and
    // to the flux last.
    AddCell(formula, BlendFormula);
    for (int32_t gem = 0; gem < BijouAppendManager::GemsToBlend; ++gem)
    {
        AddCell(firstGem + gem, BlendGem + gem);
    }
    AddCell(flux, BlendFlux);
    AddRequest(button, [] { GetGems().RequestBlend(); });
}

namespace
{
// Checks have the ids 210305 to 210308 and entries 210310 to 210313, so the id alone tells which
// of them was used.
constexpr int32_t FirstCheck = 210305, FirstEntry = 210310, Holes = 4;
}

void BijouAttribExtendUI::SetUp()
{
    constexpr int32_t thing = 210300, material = 210301, button = 210303, close = 210304;
    OpenFirst("BijouAttriExUI.xml", GetGems(), int32_t(BijouAppKind::Extend), HandKind::BijouSys);
    SetCloseButtons({close});
    AddCell(thing, ExtendThing);
    AddCell(material, ExtendMaterial);
    AddRequest(button, [] { GetGems().RequestExtend(); });
}

void BijouAttribExtendUI::Refresh()
{
    constexpr int32_t needed = 210314;
    // The slot takes a piece with holes or a loose gem, so both are asked for, and each may be
    // null.
    const Equipment* piece = GetGems().GetPiece(ExtendThing);
    const Item* gem = GetGems().GetItem(ExtendThing);
    for (int32_t hole = 0; hole < Holes; ++hole)
    {
        // A loose gem is treated as if it lay in hole 0; the other three lines then stay empty and
        // disabled.
        const bool hasGem = (piece && piece->HasBijou(size_t(hole))) || (gem && hole == 0);
        std::u16string text;
        if (piece)
        {
            const bool isOpen = size_t(hole) < piece->GetSlotNum();
            // A free hole has a description but stays disabled, as hasGem is false for it.
            text = isOpen ? DescribeHole(*piece, size_t(hole)) : GetMessageText("BijouApp_AttribExNotOpenSlot");
        }
        else if (hasGem)
        {
            text = gem->GetName();
        }
        ShowText(FirstEntry + hole, text);
        Find(FirstEntry + hole)->SetEnable(hasGem);
        const auto check = Find<UI::GUICheckBox>(FirstCheck + hole);
        check->SetEnable(hasGem);
        // As long as nothing is chosen, hole 0 counts as the choice. A hole without a gem is never
        // checked, whatever the choice says.
        check->SetChecked(hasGem && GetGems().GetChosenHole().value_or(0) == size_t(hole));
    }
    FindOptional(needed)->SetText(piece || gem ? Format(u"%u", GetGems().GetMaterialCount(BijouAppKind::Extend)) : u"");
}

bool BijouAttribExtendUI::OnClick(int32_t id)
{
    // A click on the text chooses like the check beside it. An id below the first entry gives a
    // negative number and goes on to the base class, which knows the buttons.
    const int32_t hole = id - FirstEntry;
    const bool isEntry = hole >= 0 && hole < Holes;
    if (isEntry)
    {
        GetGems().ChooseHole(size_t(hole));
    }
    return isEntry || WorkWindow::OnClick(id);
}

bool BijouAttribExtendUI::OnWidgetEvent(const UI::GUIEvent& event)
{
    // Any other notice becomes -1, which is no check, so it still reaches the base class and its
    // cells.
    const int32_t hole = event.Is(UI::GUINotice::Checked) ? event.Element->GetID() - FirstCheck : -1;
    const bool isCheck = hole >= 0 && hole < Holes;
    if (isCheck)
    {
        GetGems().ChooseHole(size_t(hole));
    }
    return isCheck || WorkWindow::OnWidgetEvent(event);
}

void BijouUpdateHideAttribUI::SetUp()
{
    constexpr int32_t piece = 210200, item = 210201, close = 210204, button = 210205;
    OpenFirst("BijouUpdateHideUI.xml", GetGems(), int32_t(BijouAppKind::UpdateHide), HandKind::BijouSys);
    SetCloseButtons({close});
    AddCell(piece, HidePiece);
    AddCell(item, HideItem);
    AddRequest(button, [] { GetGems().RequestUpdateHide(); });
}

void BijouUpdateHideAttribUI::Refresh()
{
    constexpr int32_t attribute = 210207;
    const Equipment* piece = GetGems().GetPiece(HidePiece);
    // Plain holes count from 0, so their number is also the index of the hole right after them.
    FindOptional(attribute)->SetText(piece ? DescribeHole(*piece, BijouAppendManager::PlainHoles) : u"");
}
