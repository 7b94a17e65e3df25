/*
 * Runs the common and the welfare mall on one base; they differ in type, layout, first id and
 * purses. The manager's event shows or hides a window. A left click on goods chooses them and, if
 * CheckBuy agrees, opens the question for the count, whose answer goes back to the manager as a
 * purchase. Apart from the purses, both layouts must number their widgets alike, since the ids are
 * offsets from the first one.
 */
#include "UILogic/trade/MallWindows.h"

#include "gui/layout/UILoader.h"
#include "UILogic/trade/ChargeUI.h"
#include "UILogic/trade/MallTryOnUI.h"
#include "UILogic/trade/NPCTradeConfirmUI.h"

// From the first id of the window.
constexpr int32_t WindowId = 1, TryOnButton = 38, ChargeButton = 37, OtherMallButton = 40;

MallUIBase::MallUIBase(MallType mall, std::string_view layout, int32_t firstId, std::vector<Purse> purses)
    : GoodsWindow({.TabBar = firstId + 2,
                   .FirstRow = firstId + 10,
                   .RowCount = 16,
                   .FirstCell = firstId + 50,
                   .PreviousPage = firstId + 32,
                   .NextPage = firstId + 33,
                   .PageText = firstId + 30,
                   .PageCountText = firstId + 31,
                   .FirstPage = firstId + 34,
                   .LastPage = firstId + 35,
                   .TabTexts = "MallTab_"}),
      Mall(mall), Layout(layout), First(firstId), Purses(std::move(purses))
{
}

// Sums of money take three texts in a row, 221170 to 221172 and 221173 to 221175; crystals need
// only 221139.
CommonMallUI::CommonMallUI()
    : MallUIBase(MallType::Common, "MallUI.xml", 221100,
                 {{Currency::Money, 70, 3}, {Currency::BindMoney, 73, 3}, {Currency::Crystal, 39, 1}})
{
}

WelfareMallUI::WelfareMallUI()
    : MallUIBase(MallType::Welfare, "BenefitsMallUI.xml", 221200,
                 {{Currency::Crystal, 39, 1}, {Currency::BindCrystal, 41, 1}})
{
}

void MallUIBase::SetUp()
{
    OpenGoods(Layout, First + WindowId);
    PlaceInMiddle();
    SetHints({{First + ChargeButton, "Mall_Charge"}});
    MallManager::Instance().AddListener(this);
    for (const Purse& purse : Purses)
    {
        Balances.Add(purse.Kind, FindAll(First + purse.FirstText, purse.TextCount));
    }
}

void MallUIBase::OnMallOpened(MallType mall, bool isOpen)
{
    // Both windows listen to the same manager, so each passes over news of the other mall.
    if (mall != Mall)
    {
        return;
    }
    if (!isOpen)
    {
        Hide();
        return;
    }
    ShowGoods();
    Show();
}

// The question and the try-on belong to this mall and go with it. The manager is told here, so it
// also learns of it when the player closes the window himself.
void MallUIBase::OnHidden()
{
    NPCTradeConfirmUI::Instance().Hide();
    MallTryOnUI::Instance().Hide();
    MallManager::Instance().Close(Mall);
}

void MallUIBase::OnGoodsClick(const Goods& goods, bool rightButton)
{
    Chosen = MakeKey(goods);
    // Repaints all cells, because the mark also has to leave the one chosen before.
    Cells.RefreshAll();
    if (!rightButton && MallManager::Instance().CheckBuy(Mall, *Chosen, 1))
    {
        // Mall and key are copied into the function: turning the page resets Chosen, and the
        // answer must still be for the goods that the question showed.
        NPCTradeConfirmUI::Instance().Open(goods, [mall = Mall, key = *Chosen](uint32_t count)
                                           { MallManager::Instance().Buy(mall, key, count); });
    }
}

// The layouts have one picture for each coin, which takes the look of what is paid around its middle.
void MallUIBase::ShowCoin(const UI::IGUIElement& row, size_t coin, bool isShown, Currency paidWith)
{
    constexpr const char *names[] = {"Gold", "Silver", "Copper"}, *plain[] = {"GoldPic", "SilverPic", "CopperPic"},
                         *bound[] = {"BindGoldPic", "BindSilverPic", "BindCopperPic"};
    // Prices in crystals come with only the last coin shown, so one look is enough for all three
    // places.
    const char* look = paidWith == Currency::Money       ? plain[coin]
                       : paidWith == Currency::BindMoney ? bound[coin]
                       : paidWith == Currency::Crystal   ? "T_Crystal"
                                                         : "T_BindCrystal";
    const UITemplate& picture = UILoader::Instance().GetTemplate(look);
    const UI::GUIRect source = picture.GetSource();
    const UI::ElementRef<> element = row.FindChild(names[coin]);
    const UI::GUIRect before = element->GetLocalRect();
    // Pictures differ in size: one 16 wide in a place 20 wide moves 2 to the right. The middle
    // stays where it was, so repeated changes do not make the picture wander.
    element->SetRect(source.MovedTo({before.Left + (before.GetWidth() - source.GetWidth()) / 2,
                                     before.Top + (before.GetHeight() - source.GetHeight()) / 2}));
    element->SetTexture(picture.Texture);
    element->SetTexturePos(picture.TexturePos);
    element->SetVisible(isShown);
}

void MallUIBase::TryOn()
{
    if (const Equipment* piece = MallManager::Instance().FindPieceToTry(Mall, Chosen))
    {
        // Placed before TryOn shows it, so that it appears beside the mall from the start.
        MallTryOnUI::Instance().PlaceBeside(GetWindow()->GetRect());
        MallTryOnUI::Instance().TryOn(*piece);
    }
}

bool MallUIBase::OnClick(int32_t id)
{
    // Taking off the first id lets one switch serve both malls: 221138 and 221238 both give 38.
    switch (id - First)
    {
    case TryOnButton: TryOn(); return true;
    case ChargeButton: ChargeUI::Instance().Toggle(); return true;
    case OtherMallButton:
        MallManager::Instance().Open(Mall == MallType::Common ? MallType::Welfare : MallType::Common);
        return true;
    default: return GoodsWindow::OnClick(id);
    }
}

bool MallUIBase::OnWidgetEvent(const UI::GUIEvent& event)
{
    if (event.Is(UI::GUINotice::WindowDragged))
    {
        // Keeps the try-on window at the side of the mall while it is dragged, and lets it change
        // sides when the room runs out.
        MallTryOnUI::Instance().PlaceBeside(GetWindow()->GetRect());
    }
    return GoodsWindow::OnWidgetEvent(event);
}
