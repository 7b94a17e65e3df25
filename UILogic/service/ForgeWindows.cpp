/*
 * Ties the widget ids of the energy and strengthening layouts to slots and requests of the one
 * forge manager. Each SetUp() opens its layout first and then adds cells, gauge, price and
 * buttons; each Refresh() writes the values that depend on what lies in the slots. No cost or
 * chance is worked out here: they are read from the manager, and a button only sends it a request.
 * The energy gauge goes its own way, as it follows the player's properties and not the slots.
 */
#include "UILogic/service/ForgeWindows.h"

#include "core/message/AskPlayer.h"
#include "Lib_Base/Inc/MessageTextManager.h"
#include "logic/service/EquipmentForgeManager.h"
#include "logic/world/object/GameObjectManager.h"

namespace
{
EquipmentForgeManager& GetForge()
{
    return EquipmentForgeManager::Instance();
}

std::u16string Write(uint64_t amount)
{
    return Format(u"%llu", static_cast<unsigned long long>(amount));
}

// More than he can hold is lost.
void ImportEnergy()
{
    // The answer comes through a callback, so the lambda captures nothing and asks for the manager
    // again.
    if (GetForge().IsTooMuchEnergy())
    {
        AskPlayer(GetMessageText("EquipImportEnergyOver"), [] { GetForge().RequestImport(); });
    }
    else
    {
        GetForge().RequestImport();
    }
}
}

void EnergyWindow::AddEnergy(int32_t bar, int32_t text)
{
    // Only the size counts here. The rectangle is moved to where the bar already stands, so the
    // layout decides the place and this code the extent.
    constexpr UI::GUIRect full = UI::GUIRect::FromEdges(0, 0, 240, 22);
    Find(bar)->SetRect(full.MovedTo(Find(bar)->GetPosition()));
    Bar = GaugeBar(Find(bar));
    Text = Find(text);
    GameObjectPropertyManager::Instance().AddListener(this);
    // The listener hears of changes only, so the values of the start are shown here.
    ShowEnergy();
}

void EnergyWindow::OnPropertyChanged(uint32_t object, ObjectProperty property)
{
    // The maximum counts too: 50/100 becomes 50/120 without any change of the energy itself.
    const bool isEnergy = property == ObjectProperty::Energy || property == ObjectProperty::MaxEnergy;
    if (isEnergy && object == GetMainPlayer().GetId())
    {
        ShowEnergy();
    }
}

void EnergyWindow::ShowEnergy()
{
    const Player& player = GetMainPlayer();
    Bar.Show(player.GetEnergy(), player.GetMaxEnergy());
    Text->SetText(Format(u"%u/%u", player.GetEnergy(), player.GetMaxEnergy()));
}

void EquipBaseAttribIntensifyUI::SetUp()
{
    constexpr int32_t window = 200200, cell = 200201, bar = 200202, button = 200204, energy = 200206, close = 200207,
                      gold = 200208, coins = 200211;
    Open("EquipStrengthenUI.xml", window, GetForge(), int32_t(ForgeWork::Strengthen), HandKind::IntensifyAttribUI);
    SetCloseButtons({close});
    AddCell(cell, StrengthenedPiece);
    AddEnergy(bar, energy);
    AddPrice(gold, coins, PaymentMode::Strengthening);
    AddRequest(button, [] { GetForge().RequestStrengthen(); });
}

void EquipBaseAttribIntensifyUI::Toggle()
{
    constexpr auto window = int32_t(ForgeWork::Strengthen);
    // The manager is asked what is open, not the widget. With another forge window open, this one
    // is opened in its place.
    GetForge().GetWindow() == window ? GetForge().Close() : GetForge().Open(window);
}

void EquipBaseAttribIntensifyUI::Refresh()
{
    constexpr int32_t energyCost = 200203, chance = 200205;
    // Without a next level the texts tell two cases apart: they are empty without a piece, and N/A
    // for a piece that cannot go further.
    const BaseConsolidateInfo::Level* next = GetForge().FindNextLevel();
    std::u16string none;
    if (GetForge().GetThing(StrengthenedPiece))
    {
        none = u"N/A";
    }
    ShowText(energyCost, next ? Write(next->Energy) : none);
    // A probability of 0 is written like a missing level and not as 0%.
    ShowText(chance, next && next->Probability ? Format(u"%u%%", next->Probability) : none);
    ShowPrice(next ? next->Money : 0);
}

void EquipIntensifyNumAppendUI::SetUp()
{
    constexpr int32_t window = 200300, piece = 200301, material = 200302, button = 200303, close = 200304;
    Open("EquipUpgradeUI.xml", window, GetForge(), int32_t(ForgeWork::RaiseLimit), HandKind::IntensifyAttribUI);
    SetCloseButtons({close});
    AddCell(piece, LimitPiece);
    AddCell(material, LimitMaterial);
    AddRequest(button, [] { GetForge().RequestRaiseLimit(); });
}

void EquipEnergyImportUI::SetUp()
{
    constexpr int32_t window = 200100, cell = 200101, bar = 200102, more = 200103, fewer = 200104, button = 200106,
                      energy = 200107, close = 200108;
    Open("EnergyImportUI.xml", window, GetForge(), int32_t(ForgeWork::ImportEnergy), HandKind::IntensifyAttribUI);
    SetCloseButtons({close});
    AddCell(cell, FullBox);
    AddEnergy(bar, energy);
    AddRequest(button, ImportEnergy);
    AddRequest(more, [] { GetForge().SetBoxCount(GetForge().GetBoxCount() + 1); });
    // The count is unsigned, so it is raised to 1 before 1 is taken away: 3 gives 2, and 0 stays 0
    // instead of wrapping to the largest number.
    AddRequest(fewer, [] { GetForge().SetBoxCount(std::max(GetForge().GetBoxCount(), 1u) - 1); });
}

void EquipEnergyImportUI::Refresh()
{
    constexpr int32_t amount = 200105, count = 200109;
    // Without a box both texts are emptied, or the numbers of the last box would stay.
    const bool hasBox = GetForge().GetThing(FullBox) != nullptr;
    ShowText(amount, hasBox ? Write(GetForge().GetBoxEnergy(FullBox)) : u"");
    ShowText(count, hasBox ? Write(GetForge().GetBoxCount()) : u"");
}

void EquipEnergyExportUI::SetUp()
{
    constexpr int32_t window = 200000, cell = 200001, bar = 200002, button = 200004, energy = 200005, close = 200006;
    Open("EnergyExportUI.xml", window, GetForge(), int32_t(ForgeWork::ExportEnergy), HandKind::IntensifyAttribUI);
    SetCloseButtons({close});
    AddCell(cell, EmptyBox);
    AddEnergy(bar, energy);
    AddRequest(button, [] { GetForge().RequestExport(); });
}

void EquipEnergyExportUI::Refresh()
{
    constexpr int32_t amount = 200003;
    // The slot is tested first, so that an empty one shows no amount at all rather than a number.
    ShowText(amount, GetForge().GetThing(EmptyBox) ? Write(GetForge().GetBoxEnergy(EmptyBox)) : u"");
}
