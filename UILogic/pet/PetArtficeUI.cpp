/*
 * Lets the player refine a pet at an NPC, with pearls that raise the chance of success. A talk
 * entry leads to the NPC and opens the window with the bag beside it. Pearls come from bag clicks,
 * drops or the plus button, and all these ways go through SetAidCount, while Refresh cuts the
 * number to what is useful and held. Refine then sends pet, pearl kind and number to
 * PetSysManager.
 */
#include "UILogic/pet/PetArtficeUI.h"

#include "Lib_Base/Inc/Format.h"
#include "Lib_Base/Inc/MessageTextManager.h"
#include "logic/bag/BagManage.h"
#include "logic/pet/PetSysManager.h"
#include "logic/thing/ThingAttributeManager.h"
#include "logic/world/object/GameObjectManager.h"
#include "UILogic/cell/ContainerCommands.h"

#include <numeric>

namespace
{
constexpr int32_t PearlCell = 416501, PlusButton = 416502, MinusButton = 416503, RefineButton = 416504, ListId = 416508;
constexpr uint32_t PearlGain = 10; // of a hundred

uint32_t GetRate(const PetData& pet)
{
    // Limited to 100, so that the subtraction from 100 in Refresh cannot wrap below zero.
    return std::min(PetConfig::Instance().GetArtificeRate(pet.Kind), 100u);
}

uint32_t Sum(std::span<const uint16_t> numbers)
{
    // The start value 0u makes the sum 32 bits wide, so it does not overflow at the 16 bits of the
    // single numbers.
    return std::accumulate(numbers.begin(), numbers.end(), 0u);
}
}

void PetArtficeUI::SetUp()
{
    Open("PetRefineryUI.xml", "PetRefineryUI");
    OpenBeside("PetRefineryUI.xml", ListId);
    Pets = PetList(Find<UI::GUIListBox>(ListId));
    Price.Widgets = {Find("GoldText"), Find("SilverText"), Find("CopperText")};
    Cells.Add(Find(PearlCell));
    AddSlotCommands(
        HandKind::PetArtfice, [this](const ThingPlace& place, int32_t) { AddAid(place); },
        [this](int32_t) { SetAidCount(0); });
    PetEventHub::Instance().Add(this);
    ThingContainers::Instance().AddListener(this);
    NPCTalkManager::Instance().AddInjector(this);
}

std::vector<NPCTalkEntry> PetArtficeUI::GetTalkEntries(uint32_t, uint32_t services)
{
    return services & WorksOnSouls ? std::vector<NPCTalkEntry>{{.Id = 0, .Label = GetMessageText("Pet_Artfice")}}
                                   : std::vector<NPCTalkEntry>();
}

void PetArtficeUI::OnTalkEntrySelected(uint32_t npc, uint32_t)
{
    if (const NPC* found = GameObjectManager::Instance().FindNPC(npc))
    {
        // The window opens once the player is near enough. The callback keeps the id of the NPC
        // and not the pointer, which may be out of date by then.
        ApproachNpc(*found, Reach, [=, this] { OpenAt(npc); });
    }
}

void PetArtficeUI::OpenAt(uint32_t npc)
{
    // If the visit cannot begin, neither window nor bag is opened and no listener is left behind.
    if (Visit.Begin(npc))
    {
        ItemBagsUI::Instance().AddListener(this);
        BagManage::Instance().ShowBag(true);
        SetAidCount(0);
        Show();
    }
}

void PetArtficeUI::OnHidden()
{
    Visit.Finish();
    ItemBagsUI::Instance().RemoveListener(this);
}

// Pearls are for one pet, and never more than are there or make it certain.
void PetArtficeUI::Refresh()
{
    Pets.Refresh();
    const PetData* pet = Pets.GetChosen();
    const uint32_t id = pet ? pet->Id : 0;
    // Has to come before the limits below: pearls laid out for one pet are dropped when another,
    // or none, is chosen.
    if (std::exchange(Chosen, id) != id)
    {
        AidCount = 0;
    }
    // Rounded up to whole pearls: a rate of 65 lacks 35, and (35 + 9) / 10 gives 4, while a rate
    // of 100 needs none. The result is never above 10.
    const uint32_t needed = pet ? (100 - GetRate(*pet) + PearlGain - 1) / PearlGain : 0;
    AidCount = std::min({AidCount, needed, BagManage::Instance().CountThings(Aid)});
    ShowPet(pet);
    Cells.RefreshAll();
}

void PetArtficeUI::ShowPet(const PetData* pet) const
{
    // Without a pet the numbers are left blank, not written as 0.
    const auto write = [&](const char* widget, uint32_t number)
    { Find(widget)->SetText(pet ? Format(u"%u", number) : u""); };
    const PetRecord none;
    const PetRecord& shown = pet ? *pet : none;
    ShowPetFace(*Find("PetPic"), pet);
    Find("NameText")->SetText(shown.Name);
    write("LvText", shown.Level);
    write("PropertyTotalText", Sum(shown.Attributes) + Sum(shown.ExtraAttributes));
    write("QualTotalText", Sum(shown.SkillAttributes));
    // Capped again, since the last pearl may overshoot: 65 and four pearls would make 105.
    const uint32_t rate = pet ? std::min(GetRate(*pet) + AidCount * PearlGain, 100u) : 0;
    Find("SuccessText")->SetText(Format(u"%u%%", rate));
    Price.Show(pet ? PetConfig::Instance().GetArtificeCost(pet->Level) : 0);
}

CellView PetArtficeUI::GetCell(int32_t) const
{
    // Aid keeps its kind at a count of 0, so the count decides whether the cell shows a pearl.
    const ThingAttribute* pearl = AidCount ? ThingAttributeManager::Instance().FindThingAttribute(Aid) : nullptr;
    return pearl ? CellView{.Icon = pearl->Texture, .IconRect = pearl->Icon, .Count = AidCount, .Tip = pearl->Name}
                 : CellView();
}

void PetArtficeUI::SetAidCount(uint32_t count)
{
    AidCount = count;
    RefreshLater();
}

void PetArtficeUI::AddAid(const ThingPlace& place)
{
    const Thing* thing = FindThing(place);
    const Item* item = thing ? thing->AsItem() : nullptr;
    if (item && item->GetItemType() == ItemType::PetSkillPearl)
    {
        // The exchange stores the new kind and yields the old one. With two of kind 7 laid out,
        // another 7 makes three, while a 9 starts again at one.
        const bool isSame = std::exchange(Aid, item->GetId()) == item->GetId();
        SetAidCount(isSame ? AidCount + 1 : 1);
    }
}

void PetArtficeUI::OnCellClick(int32_t, bool rightButton)
{
    if (rightButton && AidCount > 0)
    {
        SetAidCount(AidCount - 1);
    }
}

bool PetArtficeUI::OnBagSlotAction(const ThingPlace& place, Action action)
{
    if (action == Action::RightClick)
    {
        AddAid(place);
    }
    // Claims each right click, even on a thing that is no pearl.
    return action == Action::RightClick;
}

bool PetArtficeUI::OnWidgetEvent(const UI::GUIEvent& event)
{
    if (event.Is(UI::GUINotice::RowClicked))
    {
        // Redrawn at once, so that the chosen pet, its chance and its price change together with
        // the row.
        Refresh();
        return true;
    }
    return Cells.OnEvent(event);
}

bool PetArtficeUI::OnClick(int32_t id)
{
    const PetData* pet = Pets.GetChosen();
    switch (id)
    {
    case PlusButton: SetAidCount(AidCount + 1); break;
    // Takes off 1 or 0, as the unsigned count would wrap below zero.
    case MinusButton: SetAidCount(AidCount - (AidCount > 0)); break;
    case RefineButton:
        if (pet)
        {
            // Without pearls the kind is sent as 0, although Aid may still remember the last one.
            PetSysManager::Instance().AskArtifice(pet->Id, AidCount ? Aid : 0, uint16_t(AidCount));
        }
        break;
    default: return false;
    }
    return true;
}
