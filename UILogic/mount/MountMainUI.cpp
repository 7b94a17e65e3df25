/*
 * Shows the player's mounts in cells, with the texts, stars and turning figure of the chosen one,
 * and in a second window the price of its next level. A click on a cell changes the chosen index
 * and redraws the page from MountGridManager. The buttons send requests to that manager and change
 * no mount here themselves; both windows listen to it, so a result arrives through a later
 * Refresh. SetUp has to run first, as it finds the widgets and creates the figure that Step and
 * Refresh use.
 */
#include "UILogic/mount/MountMainUI.h"

#include "core/message/AskPlayer.h"
#include "Lib_Base/Inc/Format.h"
#include "Lib_Base/Inc/MessageTextManager.h"
#include "logic/thing/ThingAttributeManager.h"
#include "platform/Clock.h"
#include "platform/WindowMessages.h"
#include "UILogic/tooltip/ThingTooltip.h"

namespace
{
// Cells, stars and equip texts are reached by adding an index to a first id, so these ids have to
// run on without gaps in the layout: the ten stars are 420001 to 420010.
constexpr int32_t PageId = 420174, FirstCell = 420051, FirstStar = 420001, StarCount = 10;
constexpr int32_t HighestText = 420151, TurnBack = 420152, TurnForth = 420153, NameText = 420154,
                  DescriptionText = 420155, RideText = 420156, RideHead = 420157, EquipHead = 420158,
                  EquippedMark = 420160, FirstEquipText = 420161, StrengthenButton = 420171, EquipButton = 420172,
                  AbandonButton = 420173, Model = 420175;
constexpr int32_t IntensifyWindow = 420200, CostsText = 420201, IntensifyButton = 420202;

const MountConfig& GetRules()
{
    return MountConfig::Instance();
}
}

void MountMainUI::SetUp()
{
    Open("PetInfoUI.xml", PageId, Placing::AsDrawn);
    Cells.Add(FindAll(FirstCell, int32_t(MountGridCount)));
    Figure.emplace(Find(Model));
    Turner = {Find<UI::GUIButton>(TurnBack), Find<UI::GUIButton>(TurnForth)};
    SetHints({{RideHead, "Mount_RideMountingTip"},
              {EquipHead, "Mount_RideArmTip"},
              {StrengthenButton, "Mount_IntensifyBtn"},
              {EquipButton, "Mount_EquipBtn"},
              {AbandonButton, "Mount_AbandonBtn"}});
    MountGridManager::Instance().AddListener(this);
}

void MountMainUI::Step()
{
    // Figure is filled in SetUp and not checked here, so SetUp has to come before the first step
    // with the window shown.
    if (IsShown())
    {
        Figure->Turn(Turner.GetTurn());
    }
}

// The chosen cell may hold no mount. Each part below copes with that by itself, so the page is
// cleared by the same path that fills it.
void MountMainUI::Refresh()
{
    const MountGrid& grid = MountGridManager::Instance().GetGrid(Chosen);
    ShowMark();
    ShowTexts(grid);
    ShowFigure(grid);
    Cells.RefreshAll();
}

// On the one that is ready, in the corner of its cell.
void MountMainUI::ShowMark() const
{
    const std::optional<size_t> ready = MountGridManager::Instance().GetEquippedGrid();
    const UI::ElementRef<> mark = Find(EquippedMark);
    mark->SetVisible(ready.has_value());
    if (ready)
    {
        // Measured back from the right and bottom edges of the cell, with a gap of 2: a cell
        // ending at 100 and a mark 16 wide give a left edge of 82.
        const UI::GUIRect cell = Find(FirstCell + int32_t(*ready))->GetLocalRect(), size = mark->GetLocalRect();
        mark->SetPosition({cell.Right - size.GetWidth() - 2, cell.Bottom - size.GetHeight() - 2});
    }
}

void MountMainUI::ShowTexts(const MountGrid& grid) const
{
    const MountConfig::Description none;
    const MountConfig::Description* about = GetRules().FindMountDescription(grid.Mount);
    const MountConfig::LevelTexts nothing;
    const MountConfig::LevelTexts* gains = GetRules().FindLevelDescription(grid.Mount, grid.Level);
    // Mount is tested first, so that an empty cell is not reported as having reached the highest
    // level.
    const bool isHighest = grid.Mount != 0 && grid.Level >= GetRules().GetMaxStrengthenLevel(grid.Mount);
    Find(NameText)->SetText((about ? *about : none).Name);
    Find(DescriptionText)->SetText((about ? *about : none).Text);
    Find(HighestText)->SetText(isHighest ? GetMessageText("Mount_NoIntensify") : u"");
    Find(RideText)->SetText((gains ? *gains : nothing)[0]);
    // The first text is for riding; the others go to the equip widgets, one place lower: text 1 to
    // 420161, text 2 to 420162.
    for (size_t i = 1; i < nothing.size(); ++i)
    {
        Find(FirstEquipText + int32_t(i) - 1)->SetText((gains ? *gains : nothing)[i]);
    }
    // Level 3 lights stars 0, 1 and 2; a level of ten or more lights all ten.
    for (int32_t i = 0; i < StarCount; ++i)
    {
        Find(FirstStar + i)->SetVisible(grid.Mount != 0 && i < grid.Level);
    }
}

void MountMainUI::ShowFigure(const MountGrid& grid)
{
    const RideClientConfig* ride = GetRules().FindRideClientConfig(grid.Mount, grid.Level);
    // The same entry means the same model at the same level, so the figure is left alone. Without
    // this, each refresh would load it again and undo the angle the player has turned it to.
    if (std::exchange(Shown, ride) == ride)
    {
        return;
    }
    if (!ride)
    {
        return Figure->Clear();
    }
    HVObjectDesc look;
    look.Kind = HVObjectDesc::MountModel;
    look.SubKind = 5;
    look.ModelFile = ride->ModelFile;
    const MountConfig::Placement usual;
    const MountConfig::Placement* placement = GetRules().FindUIModelConfig(grid.Mount, grid.Level);
    Figure->Show(look, (placement ? *placement : usual).Scale, (placement ? *placement : usual).OffsetY);
    // A newly shown figure starts from the same angle, however the last one was turned.
    Figure->SetAngle(ModelPreview::HalfAside);
}

CellView MountMainUI::GetCell(int32_t id) const
{
    // Inverts the id arithmetic of FirstCell, so the result is also the index of the grid in
    // MountGridManager.
    const auto index = size_t(id - FirstCell);
    const MountGrid& grid = MountGridManager::Instance().GetGrid(index);
    const RideClientConfig* ride = GetRules().FindRideClientConfig(grid.Mount, grid.Level);
    const MountConfig::Description* about = GetRules().FindMountDescription(grid.Mount);
    CellView view = {.IsClosed = !grid.IsOpen, .IsChosen = index == Chosen};
    if (ride)
    {
        view.Icon = ride->Texture;
        view.IconRect = ride->Icon;
    }
    // A cell with a mount describes it; one without gives its number, counted from 1, and whether
    // it is open.
    view.Tip = about ? about->Name + u"\n" + about->Text
                     : GetMessageText("Mount_Grid") + Format(u"%u", uint32_t(index + 1)) +
                           GetMessageText(grid.IsOpen ? "Mount_Grid_Opened" : "Mount_Grid_NoOpen");
    return view;
}

void MountMainUI::OnCellClick(int32_t id, bool)
{
    // Empty and closed cells can be chosen as well, with either mouse button, so the button
    // handlers test for a mount where they need one.
    Chosen = size_t(id - FirstCell);
    Refresh();
}

bool MountMainUI::OnClick(int32_t id)
{
    MountGridManager& mounts = MountGridManager::Instance();
    const MountGrid& grid = mounts.GetGrid(Chosen);
    const MountConfig::Description* about = GetRules().FindMountDescription(grid.Mount);
    switch (id)
    {
    case EquipButton: mounts.RequestEquip(Chosen); return true;
    case AbandonButton:
        if (about && mounts.HasMount(Chosen))
        {
            // The question is answered later, when another cell may be chosen or the mount gone.
            // The index and mount are therefore copied, and the grid is read again before the
            // request: if another mount has taken the place meanwhile, nothing is abandoned.
            AskPlayer(GetMessageText("Mount_Grid_SureAbandon") + about->Name,
                      [index = Chosen, mount = grid.Mount]
                      {
                          MountGridManager& now = MountGridManager::Instance();
                          if (now.GetGrid(index).Mount == mount)
                          {
                              now.RequestAbandon(index);
                          }
                      });
        }
        return true;
    case StrengthenButton:
        if (mounts.HasMount(Chosen))
        {
            MountIntensifyUI::Instance().OpenFor(Chosen);
        }
        return true;
    default: return false;
    }
}

void MountIntensifyUI::SetUp()
{
    Open("MountIntensifyUI.xml", IntensifyWindow);
    // The price text depends on the level of the mount, the money and the things in the bag, so a
    // change in any of the three has to redraw it.
    MountGridManager::Instance().AddListener(this);
    CurrencyManager::Instance().AddListener(this);
    BagManage::Instance().AddListener(this);
}

void MountIntensifyUI::OpenFor(size_t grid)
{
    constexpr uint8_t highest = 24;
    const MountGrid& mount = MountGridManager::Instance().GetGrid(grid);
    // At the highest level there is no next price, so the player gets a prompt and the window is
    // not opened.
    if (mount.Level >= GetRules().GetMaxStrengthenLevel(mount.Mount))
    {
        return MountGridManager::ShowPrompt(highest);
    }
    Grid = grid;
    RefreshLater();
    Show();
}

// A line each; red is what the player lacks.
void MountIntensifyUI::Refresh()
{
    const MountGrid& mount = MountGridManager::Instance().GetGrid(Grid);
    const RideStrConfig* costs = GetRules().FindStrengthenConfig(mount.Mount, mount.Level);
    // There is no price when the mount has left the grid or has reached a level without an entry,
    // so the window closes itself, even right after a successful request.
    if (!costs)
    {
        return Hide();
    }
    const auto colour = [](bool isThere) { return isThere ? TooltipColour::Plain : TooltipColour::Lacking; };
    std::u16string text =
        colour(CurrencyManager::Instance().CanPay(costs->Silver, Currency::Money)) + DescribeMoney(costs->Silver);
    for (const RideStrConfig::Material& material : costs->Materials)
    {
        // The held amount is written as it is, not cut to the need: 7 held of 5 needed reads 7/5
        // and counts as enough.
        const uint32_t held = BagManage::Instance().CountThings(material.Item);
        text += u"\n" +
                (colour(held >= material.Count) + ThingAttributeManager::Instance().GetThingName(material.Item)) +
                Format(u" %u/%u", held, material.Count);
    }
    Find(CostsText)->SetText(text);
}

// The second click of a double one would pay for the next level, whose costs nobody has read yet.
bool MountIntensifyUI::OnClick(int32_t id)
{
    const uint64_t now = Clock::Milliseconds();
    // Asked is set by each click on the button, refused ones included, so a run of quick clicks
    // sends one request. With a DoubleClickTime of 500, clicks at 1000, 1300 and 1700 leave gaps
    // of 300 and 400, and the last two are dropped. The id is tested first, so other buttons do
    // not touch Asked.
    if (id == IntensifyButton && now - std::exchange(Asked, now) >= DoubleClickTime)
    {
        MountGridManager::Instance().RequestStrengthen(Grid);
    }
    return id == IntensifyButton;
}
