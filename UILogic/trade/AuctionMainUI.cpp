/*
 * Runs the auction window: a page of lots that others sell, the player's own lots, and a cell from
 * which he offers a thing. Clicks and edits become requests to AuctionManager, and Refresh() draws
 * what its store and sale slot hold afterwards. Each list keeps in LotRows a copy of the lots it
 * shows, so that a chosen or hovered row can be turned back into its lot by index. Sale gathers
 * the offer while the player edits it, and Sell() sends it. SetUp() must come first, as the other
 * methods use the widgets that it finds.
 */
#include "UILogic/trade/AuctionMainUI.h"

#include "core/message/TellPlayer.h"
#include "gui/layout/MakeWidget.h"
#include "gui/layout/UILoader.h"
#include "gui/widget/GUIManager.h"
#include "gui/widget/GUIText.h"
#include "Lib_Base/Inc/MessageTextManager.h"
#include "Lib_Base/Inc/TimeTools.h"
#include "platform/VirtualKeys.h"
#include "UILogic/tooltip/CoinText.h"
#include "UILogic/tooltip/ShowIcon.h"
#include "UILogic/tooltip/SuspendMng.h"
#include "UILogic/window/ListRow.h"

#include <algorithm>

namespace
{
// The numbers are those of the widgets in the layout. GoldText, UnitGold, TotalGold and TaxGold
// each name the first of three widgets with consecutive numbers, which together show one sum.
// Names with First begin a run, too.
constexpr int32_t WindowId = 130000, TabBar = 130021, GoldText = 130010;

// What others sell
constexpr int32_t FoundList = 130001, FirstFoundRow = 130024, NameEdit = 130002, LowestLevel = 130003,
                  HighestLevel = 130023, SearchButton = 130004, GradeText = 130005, GradeButton = 130006,
                  PreviousPage = 130007, NextPage = 130008, PageText = 130009, BuyButton = 130014,
                  FirstFoundHeader = 130015, KindTree = 130300, GradeMenuId = 130500, FirstGrade = 130501,
                  GradeCount = 8;
// What the player sells
constexpr int32_t OwnList = 130201, FirstOwnRow = 130230, FirstOwnHeader = 130202, OwnActionButton = 130208,
                  CollectButton = 130222;
constexpr int32_t SaleCell = 130212, SaleName = 130213, SaleCount = 130214, More = 130228, Fewer = 130229,
                  UnitGold = 130215, TotalGold = 130218, TaxGold = 130223, SellButton = 130207, DurationText = 130227,
                  DurationButton = 130226, DurationMenuId = 130400, FirstDuration = 130401, DurationCount = 2;

// Both lists have as many headers, and their order is that of AuctionColumn from 1 on: header
// 130017 is 130017 - 130015 + 1, column 3.
constexpr int32_t HeaderCount = 5;
constexpr int32_t SaleTab = 1;

bool IsAmong(int32_t id, int32_t first, int32_t count)
{
    return id >= first && id < first + count;
}

// Its seller can have it back.
bool IsUnsold(const AuctionLot& lot)
{
    return lot.Status == AuctionLotStatus::Stopped || lot.Status == AuctionLotStatus::Expired;
}

std::u16string DescribeTime(const AuctionLot& lot)
{
    switch (lot.Status)
    {
    case AuctionLotStatus::Stopped: return GetMessageText("Auction_Stop");
    case AuctionLotStatus::Expired: return GetMessageText("Auction_Expire");
    case AuctionLotStatus::Sold: return GetMessageText("Auction_Sale");
    default: return TimeTools::FormatHoursWords(lot.Seconds);
    }
}

// Filled by position, so both lists must pass their widgets in this order.
struct LotCells
{
    UI::ElementRef<> Picture, Name, Level, Price, Time;
};

void ShowLot(const AuctionLot& lot, const LotCells& cells)
{
    if (const Thing* thing = lot.Offered.get())
    {
        const ThingAttribute& kind = thing->GetAttributes();
        ShowIcon(*cells.Picture, kind.Texture, kind.Icon);
        // The picture is too small for a number, and who overlooks it pays for ten and gets one.
        cells.Name->SetText(thing->GetCount() > 1 ? Format(u"%u × ", thing->GetCount()) + kind.Name : kind.Name);
        cells.Level->SetText(Format(u"%u", kind.PlayLv));
    }
    if (auto* price = UI::As<UI::GUIText>(cells.Price.Get()))
    {
        // Only the lookup of pictures changes, so that coins can stand in the price; the other
        // rules stay as the widget has them.
        UI::TextRules rules = price->GetRules();
        rules.FindPicture = FindCoin;
        price->SetRules(rules);
    }
    cells.Price->SetText(GetMoneyText(lot.Price));
    cells.Time->SetText(DescribeTime(lot));
}

// 0 for an edit without a number.
uint8_t ReadLevel(const UI::IGUIElement& edit)
{
    // Read in 64 bits and limited before the cast, which would otherwise wrap: 300 becomes 255 and
    // not 44, and -5 becomes 0.
    const int64_t level = ParseNumber<int64_t>(WideToUtf8(edit.GetText())).value_or(0);
    return uint8_t(std::clamp<int64_t>(level, 0, UINT8_MAX));
}
}

const AuctionLot* AuctionMainUI::LotRows::GetChosen() const
{
    // With no row chosen the index is -1, which as size_t is larger than any size and so gives
    // null. The pointer leads into Lots and is valid only until the next Take().
    const auto index = size_t(List->GetActiveList());
    return index < Lots.size() ? &Lots[index] : nullptr;
}

const AuctionLot* AuctionMainUI::LotRows::AskChosen() const
{
    const AuctionLot* chosen = GetChosen();
    if (!chosen)
    {
        TellPlayer("NoSelectWarning");
    }
    return chosen;
}

// Replaces the lots and returns where the chosen one stands now, or -1 when it is gone or none was
// chosen. If the lot of row 2 comes first in the new ones, the result is 0. The caller must make
// that row the active one, or the choice would stay on an index that now means another lot.
int32_t AuctionMainUI::LotRows::Take(std::vector<AuctionLot> lots)
{
    const AuctionLot* chosen = GetChosen();
    const auto same =
        std::ranges::find_if(lots, [=](const AuctionLot& lot) { return chosen && IsSameOffer(*chosen, lot); });
    // Worked out before the move, which empties the vector that the iterator belongs to and frees
    // the old lots that the chosen pointer leads into.
    const int32_t index = same == lots.end() ? -1 : int32_t(same - lots.begin());
    Lots = std::move(lots);
    return index;
}

void AuctionMainUI::SetUp()
{
    Load("Auction_Template.xml");
    Open("AuctionUI.xml", WindowId, AuctionManager::Instance(), AuctionManager::House, HandKind::Auction);
    // The two menus are windows of their own and do not close with this one; CloseMenus() has to
    // do that.
    GradeMenu = LayoutWindow::Open("AuctionUI.xml", GradeMenuId, Placing::AsDrawn);
    DurationMenu = LayoutWindow::Open("AuctionUI.xml", DurationMenuId, Placing::AsDrawn);
    Tabs = Find<UI::GUITabBar>(TabBar);
    Kinds = Find<UI::GUITree>(KindTree);
    Found.List = Find<UI::GUIListBox>(FoundList);
    Own.List = Find<UI::GUIListBox>(OwnList);
    Unit.Widgets = FindAll(UnitGold, 3);
    Total.Widgets = FindAll(TotalGold, 3);
    for (const int32_t edit : {NameEdit, LowestLevel, HighestLevel})
    {
        Find(edit)->SetEventReceiver(this); // the Enter key, too
    }
    AddCell(SaleCell, AuctionManager::SaleSlot);
    // These four buttons act through their requests and therefore have no case in OnClick().
    AddRequest(BuyButton, [this] { Buy(); });
    AddRequest(SellButton, [this] { Sell(); });
    AddRequest(OwnActionButton, [this] { TakeBack(); });
    AddRequest(CollectButton, [this] { CollectMoney(); });
    Balances.Add(Currency::Money, FindAll(GoldText, 3));
}

// As if he had never been here.
void AuctionMainUI::OnShown()
{
    Find(NameEdit)->SetText(u"");
    Find(LowestLevel)->SetText(u"0");
    Find(HighestLevel)->SetText(u"99");
    Kinds->CollapseAll();
    OwnOrder = AuctionColumn::None;
    Direction = 1;
    Choose(FirstGrade);
    Choose(FirstDuration);
    // After both calls of Choose(): their ShowSale() turns to the sale tab when it finds a new
    // thing in the cell, and the window should open on the first tab.
    Tabs->SelectTab(0);
    RefreshLater();
}

void AuctionMainUI::OnHidden()
{
    CloseMenus();
    WorkWindow::OnHidden();
}

void AuctionMainUI::Refresh()
{
    ShowFound();
    ShowOwn();
    ShowSale();
    // The pointer may rest on a row whose lot has just changed, so the tooltip is made again
    // without waiting for it to move.
    ShowTip(UI::GUIManager::Instance().GetHoverElement());
}

void AuctionMainUI::ShowFound()
{
    const AuctionStore& store = AuctionManager::Instance().GetStore();
    const std::span<const AuctionLot> results = store.GetResults();
    const int32_t chosen = Found.Take({results.begin(), results.end()});
    // The rows of this list are fixed in the layout, one for each lot of a full page; those beyond
    // the results are hidden.
    for (size_t i = 0; i < AuctionStore::PageSize; ++i)
    {
        const UI::ElementRef<> row = Find(FirstFoundRow + int32_t(i));
        row->SetVisible(i < Found.Lots.size());
        if (i < Found.Lots.size())
        {
            const UI::ElementRef<> frame = row->FindChild("ItemBtn");
            frame->SetCanHover(false); // the pointer means the lot
            ShowLot(Found.Lots[i], {TakePicture(*frame), row->FindChild("ItemText"), row->FindChild("LvText"),
                                    row->FindChild("PriceText"), row->FindChild("TimeText")});
            const UI::ElementRef<> seller = row->FindChild("SellerText");
            seller->SetText(Found.Lots[i].Seller);
        }
    }
    Found.List->ActiveList(chosen);
    // Page 0 stands for no results to leaf through: the text is empty then, and there is no
    // previous page. On page 1 there is none either.
    const uint32_t page = store.GetPage();
    Find(PageText)->SetText(page ? Format(u"%u/%u", page, store.GetPageCount()) : u"");
    Find(PreviousPage)->SetEnable(page > 1);
    Find(NextPage)->SetEnable(store.HasNextPage());
}

void AuctionMainUI::ShowOwn()
{
    // Before ClearItem(), as Take() asks the list which row is chosen.
    const int32_t chosen = Own.Take(AuctionManager::Instance().GetStore().GetOwnLots(OwnOrder));
    Own.List->ClearItem();
    for (int32_t id = FirstOwnRow; const AuctionLot& lot : Own.Lots)
    {
        UI::GUIListItem& row = AddRow(*Own.List, "T_ChatHistoryFont", {}, id++);
        const auto add = [&](std::string_view look) { return MakeWidget(UILoader::Instance().GetTemplate(look), row); };
        // Braces are evaluated from left to right, so the cells are also added to the row in the
        // order of the columns.
        ShowLot(lot, {add("T_AuctionPerUI_ItemPic"), add("T_AuctionPerUI_ItemName"), add("T_AuctionPerUI_ItemLv"),
                      add("T_AuctionPerUI_ItemPrice"), add("T_AuctionPerUI_ItemTime")});
    }
    // The choice must be back before ShowOwnAction(), which reads it for the text of the button.
    Own.List->ActiveList(chosen);
    ShowOwnAction();
}

void AuctionMainUI::ShowOwnAction()
{
    // The same test as in TakeBack(), so the text matches what the button does for an unsold lot.
    // Without a choice it reads Auction_DownSell.
    const AuctionLot* lot = Own.GetChosen();
    Find(OwnActionButton)->SetText(GetMessageText(lot && IsUnsold(*lot) ? "Auction_Retrieval" : "Auction_DownSell"));
}

// Nobody has said a price yet for something else that lies there.
void AuctionMainUI::ShowSale()
{
    const Thing* thing = AuctionManager::Instance().GetThing(AuctionManager::SaleSlot);
    const uint64_t number = thing ? thing->GetNumber() : 0;
    const uint32_t most = thing ? AuctionManager::GetMostForSale(*thing) : 0;
    // The offer starts anew when another thing lies in the cell, or when less can be sold than was
    // offered. With 10 offered and only 4 left, the count becomes 4 and both prices are cleared. A
    // smaller count that the player has set, such as 3 of 10, stays. An empty cell gives 0 for
    // both number and count.
    if (Sale.Thing != number || Sale.Count > most)
    {
        Sale.Thing = number;
        Sale.Count = most;
        Unit.Clear();
        Total.Clear();
        if (thing)
        {
            Tabs->SelectTab(SaleTab);
        }
    }
    Find(SaleName)->SetText(thing ? thing->GetName() : u"");
    Find(SaleCount)->SetText(thing ? Format(u"%u", Sale.Count) : u"");
    const MoneyTexts tax{FindAll(TaxGold, 3)};
    // The tax depends on the duration, which is why Choose() comes through here as well.
    thing ? tax.Show(AuctionManager::Instance().GetTax(Sale.Duration)) : tax.Clear();
}

// Of what one costs.
void AuctionMainUI::ShowTotal()
{
    constexpr uint64_t most = 99'999'999;
    const uint64_t unit = Unit.Get(), total = std::min(unit * Sale.Count, most);
    // There is nothing to price without a count, and the division below needs one above 0.
    if (Sale.Count == 0)
    {
        return;
    }
    if (total != unit * Sale.Count)
    {
        // The total is capped, so the price of one must follow it down. At 30,000,000 each, 4
        // would cost 120,000,000; the total becomes 99,999,999 and the unit 24,999,999, rounded
        // down.
        Unit.Show(total / Sale.Count);
    }
    Total.Show(total);
}

// Finds the lot by the list that the row belongs to and its index there. The result is true when
// the row stands for a lot, and OnWidgetEvent() then ends the event. A row of another list, or one
// beyond the lots, gives false.
bool AuctionMainUI::ShowTip(UI::IGUIElement* pointed) const
{
    const auto* row = UI::As<UI::GUIListItem>(pointed);
    const LotRows* rows = !row                                   ? nullptr
                          : row->GetParent() == Found.List.Get() ? &Found
                          : row->GetParent() == Own.List.Get()   ? &Own
                                                                 : nullptr;
    const size_t index = rows ? size_t(row->GetIndex()) : 0;
    if (!rows || index >= rows->Lots.size())
    {
        return false;
    }
    SuspendMng::Instance().Show(rows->Lots[index].Offered.get(), row->GetRect(), true);
    return true;
}

// The chosen kind is lit, and its branch alone is open.
void AuctionMainUI::ChooseKind(UI::GUITreeNode& kind)
{
    // Collapsing comes first, as it would close the new branch as well. A node that the click has
    // just closed is opened again by the loop, which goes from the node up to the root.
    Kinds->CollapseAll();
    Kinds->SetSelected(&kind);
    for (UI::GUITreeNode* node = &kind; node; node = node->GetParentNode())
    {
        node->SetExpanded(true);
    }
    Kinds->Layout();
}

void AuctionMainUI::Search(AuctionColumn order)
{
    std::vector<int32_t> kinds = Kinds->GetSelectedPath();
    AuctionSearch search{.Name = Find(NameEdit)->GetText(), .Grade = Grade, .Order = order, .Direction = Direction};
    // Tested before resize(), which makes the path look chosen by filling it with zeros.
    if (search.Name.empty() && kinds.empty())
    {
        TellPlayer("Auction_NoSearch");
        return;
    }
    std::ranges::reverse(kinds); // from the top
    // Exactly two levels are sent. A selected path of 7 below 2 arrives as 7, 2 and is turned
    // round to kind 2 and sub-kind 7; a top kind 2 alone becomes 2 and 0, and with only a name
    // both are 0.
    kinds.resize(2);
    search.Kind = uint8_t(kinds[0]);
    search.SubKind = uint8_t(kinds[1]);
    search.LowestLevel = ReadLevel(*Find(LowestLevel));
    search.HighestLevel = ReadLevel(*Find(HighestLevel));
    AuctionManager::Instance().Search(search);
}

void AuctionMainUI::Buy()
{
    if (const AuctionLot* lot = Found.AskChosen())
    {
        AuctionManager::Instance().Buy(*lot);
    }
}

void AuctionMainUI::Sell()
{
    // The price sent is that of all together, not of one. Thing, count and duration are already in
    // Sale from ShowSale(), StepCount() and Choose().
    Sale.Price = Total.Get();
    AuctionManager::Instance().Sell(Sale);
}

void AuctionMainUI::TakeBack()
{
    const AuctionLot* lot = Own.AskChosen();
    // A lot on sale is stopped first and can be retrieved later. For one that is sold, neither
    // request is sent.
    if (lot && lot->Status == AuctionLotStatus::OnSale)
    {
        AuctionManager::Instance().StopSale(lot->Key);
    }
    else if (lot && IsUnsold(*lot))
    {
        AuctionManager::Instance().Retrieve(lot->Key);
    }
}

void AuctionMainUI::CollectMoney()
{
    if (const AuctionLot* lot = Own.AskChosen())
    {
        AuctionManager::Instance().CollectMoney(lot->Key);
    }
}

void AuctionMainUI::StepCount(int32_t by)
{
    const Thing* thing = AuctionManager::Instance().GetThing(AuctionManager::SaleSlot);
    // Steps only while the thing that the count was made for still lies in the cell.
    if (thing && thing->GetNumber() == Sale.Thing)
    {
        const auto most = int64_t(AuctionManager::GetMostForSale(*thing));
        // Widened to a signed type, so that 1 with a step of -1 gives 0 and is raised to 1 again
        // instead of wrapping. The clamp needs an upper limit of at least 1.
        Sale.Count = uint32_t(std::clamp<int64_t>(int64_t(Sale.Count) + by, 1, most));
        ShowSale();
        if (Unit.Get() != 0) // else he has said what all together cost
        {
            ShowTotal();
        }
    }
}

// It hangs below the text.
void AuctionMainUI::ToggleMenu(UI::IGUIElement& menu, int32_t text)
{
    const UI::GUIRect place = Find(text)->GetRect();
    // Read before CloseMenus() hides both menus; otherwise a second click on the button would open
    // the menu again instead of closing it.
    const bool isOpen = menu.IsVisible();
    CloseMenus();
    menu.SetPosition({place.Left, place.Bottom});
    menu.SetVisible(!isOpen);
    UI::GUIManager::Instance().Top(menu);
}

// Of a menu: its text stands beside the arrow then.
void AuctionMainUI::Choose(int32_t entry)
{
    // The numbers of the grades lie above those of the durations, so one comparison tells them
    // apart, but only for entries of these two menus. Grades count from 0 and durations from 1:
    // entry 130503 is grade 2, and 130402 is duration 2.
    const bool isGrade = entry >= FirstGrade;
    Find(isGrade ? GradeText : DurationText)->SetText(Find(entry)->GetText());
    (isGrade ? Grade : Sale.Duration) = uint8_t(isGrade ? entry - FirstGrade : entry - FirstDuration + 1);
    CloseMenus();
    ShowSale();
}

void AuctionMainUI::CloseMenus()
{
    GradeMenu->SetVisible(false);
    DurationMenu->SetVisible(false);
}

bool AuctionMainUI::OnClick(int32_t id)
{
    // Any other click closes an open menu. These two buttons leave that to ToggleMenu(), which
    // must still see whether its menu was open.
    if (id != GradeButton && id != DurationButton)
    {
        CloseMenus();
    }
    // ShowFound() enables PreviousPage only above page 1, which keeps the unsigned page - 1 from
    // reaching 0 or wrapping.
    const uint32_t page = AuctionManager::Instance().GetStore().GetPage();
    switch (id)
    {
    case GradeButton: ToggleMenu(*GradeMenu, GradeText); return true;
    case DurationButton: ToggleMenu(*DurationMenu, DurationText); return true;
    case SearchButton: Search(AuctionColumn::None); return true;
    case PreviousPage: AuctionManager::Instance().RequestPage(page - 1); return true;
    case NextPage: AuctionManager::Instance().RequestPage(page + 1); return true;
    case More: StepCount(1); return true;
    case Fewer: StepCount(-1); return true;
    default: break;
    }
    if (IsAmong(id, FirstGrade, GradeCount) || IsAmong(id, FirstDuration, DurationCount))
    {
        Choose(id);
        return true;
    }
    if (IsAmong(id, FirstFoundHeader, HeaderCount))
    {
        // Each click on a header turns the direction round, whichever column it is; after
        // OnShown() the first click gives 2. The search button keeps the last direction but sends
        // no column.
        Direction = Direction == 2 ? 1 : 2;
        Search(AuctionColumn(id - FirstFoundHeader + 1));
        return true;
    }
    if (IsAmong(id, FirstOwnHeader, HeaderCount))
    {
        // Own lots are sorted from the store without a new search, and the column is kept for
        // later refreshes.
        OwnOrder = AuctionColumn(id - FirstOwnHeader + 1);
        ShowOwn();
        return true;
    }
    return WorkWindow::OnClick(id);
}

bool AuctionMainUI::OnWidgetEvent(const UI::GUIEvent& event)
{
    using enum UI::GUINotice;
    // Only a tooltip that was shown ends the event here; everything below also goes on to
    // WorkWindow.
    if (event.Is(Hovered) && ShowTip(event.Element))
    {
        return true;
    }
    if (event.Is(Left) && UI::As<UI::GUIListItem>(event.Element))
    {
        SuspendMng::Instance().HideAll();
    }
    // A new price for one gives a new total. The reverse does not happen: a total typed by hand
    // leaves the price of one as it is.
    if (event.Is(TextChanged) && IsAmong(event.Element->GetID(), UnitGold, 3))
    {
        ShowTotal();
    }
    if (event.Is(TextChanged) && IsAmong(event.Element->GetID(), TotalGold, 3) &&
        Total.Get() == CurrencyManager::MostMoney)
    {
        Total.Show(CurrencyManager::MostMoney); // he sells for what he reads
    }
    if (event.IsRelease(VK_RETURN))
    {
        Search(AuctionColumn::None);
    }
    if (event.Is(NodeToggled))
    {
        ChooseKind(*UI::As<UI::GUITreeNode>(event.Element));
    }
    // Comes for rows of either list, which does no harm, as ShowOwnAction() looks only at the
    // choice among the own lots.
    if (event.Is(RowClicked))
    {
        ShowOwnAction();
    }
    // A menu was placed on the screen when it opened and would stay behind there.
    if (event.Is(TabChanged) || event.Is(WindowDragged))
    {
        CloseMenus();
    }
    return WorkWindow::OnWidgetEvent(event);
}
