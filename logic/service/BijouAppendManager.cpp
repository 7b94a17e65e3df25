/*
 * Runs the work on gems: drilling plain holes and the soul hole, setting, removing, extending and
 * blending gems, and renewing hidden attributes. Things lie in numbered slots of the WorkService.
 * Check() decides whether a thing fits a slot, and the Request functions run the same checks again
 * over all slots they need before they look at money and materials and send with Ask(). The
 * answers come back to the On functions, which settle the work and tell the player. Checks return
 * the id of the text that says what is wrong, or null when all is right.
 */
#include "logic/service/BijouAppendManager.h"

#include "core/message/AskPlayer.h"
#include "core/message/TellPlayer.h"
#include "Lib_Base/Inc/Format.h"
#include "Lib_Base/Inc/MessageTextManager.h"
#include "logic/bag/BagManage.h"
#include "logic/service/BijouBesetInfo.h"
#include "logic/service/CheckCommand.h"
#include "logic/service/Gem.h"
#include "logic/thing/CurrencyManager.h"

#include <algorithm>

using enum CheckCmdType;

namespace
{
// Holes count from 0, so the number of plain holes is also the index of the one that comes after
// them. It is used both ways: as a count against GetSlotNum() and as an index for GetAperture().
constexpr size_t SoulHole = BijouAppendManager::PlainHoles;

const BijouBesetInfo& Table()
{
    return BijouBesetInfo::Instance();
}

bool IsGemSlot(int32_t slot)
{
    return slot >= AppendGem && slot < AppendGem + BijouAppendManager::PlainHoles;
}

const char* CheckCavityPiece(const Equipment* piece)
{
    if (!piece)
    {
        return "BijouApp_CavityNoEquip";
    }
    if (!piece->IsAppraised())
    {
        return "BijouApp_CavityNoApprisal";
    }
    return piece->GetSlotNum() < SoulHole ? nullptr : "BijouApp_CavityAllActive";
}

const char* CheckSoulPiece(const Equipment* piece)
{
    if (!piece)
    {
        return "BijouApp_OpenSoulNoEquip";
    }
    // Exactly that many holes: with fewer, a plain hole has to be drilled first, and with one more
    // the soul hole is already open. Both cases get the same text as a piece in which gems are
    // missing.
    const bool canOpen = CheckThing(EquipWithThreeBijou, piece) && piece->GetSlotNum() == SoulHole;
    return canOpen ? nullptr : "BijouApp_OpenSoulMustHaveBijou";
}

const char* CheckAppendPiece(const Equipment* piece)
{
    if (!piece)
    {
        return "BijouApp_AppendNoEquip";
    }
    if (!CheckThing(EquipWithCavity, piece))
    {
        return "BijouApp_AppendNoCavity";
    }
    return CheckThing(EquipWithThreeBijou, piece) ? "BijouApp_AppendTreeBijou" : nullptr;
}

const char* CheckAppendGem(const Thing& gem, const Equipment& piece, size_t hole)
{
    if (!CheckThing(Bijou, &gem))
    {
        return "BijouApp_AppendNoBijou";
    }
    // The count comes first, so that HasBijou() is asked only about a hole that the piece has. A
    // hole not yet drilled and one already filled give the same text.
    if (hole >= piece.GetSlotNum() || piece.HasBijou(hole))
    {
        return "BijouApp_AppendNoCavity";
    }
    if (!CheckThing(BijouAllowed, &gem, uint32_t(piece.GetEquipType())))
    {
        return "BijouApp_AppendBijouNotAllowed";
    }
    return CheckThing(EquipSameBijou, &gem, &piece) ? "BijouApp_AppendNoSameAttrib" : nullptr;
}
}

// The number beside each name is its BijouAppKind. GetMaterial() turns GetWindow() back into that
// type, so the two have to stay in step.
BijouAppendManager::BijouAppendManager()
    : WorkService(WorksOnGems,
                  {{"BijouApp_CavityStr", int32_t(BijouAppKind::Cavity)},
                   {"BijouApp_AppendStr", int32_t(BijouAppKind::Append)},
                   {"BijouApp_RemoveStr", int32_t(BijouAppKind::Remove)},
                   {"BijouApp_SoulStr", int32_t(BijouAppKind::Soul)},
                   {"BijouApp_BlendStr", int32_t(BijouAppKind::Blend)}},
                  ThingLockState::Gem)
{
}

// Each kind of request that this class sends has the handler of its answer named here. A new
// request needs its line too, or nobody here would settle it.
void BijouAppendManager::SetUp()
{
    WorkService::SetUp();
    BijouBesetInfo::Instance().Load();
    Receive(&BijouAppendManager::OnAppended);
    Receive(&BijouAppendManager::OnRemoved);
    Receive(&BijouAppendManager::OnCavity);
    Receive(&BijouAppendManager::OnHideUpdated);
    Receive(&BijouAppendManager::OnExtended);
    Receive(&BijouAppendManager::OnBlended);
}

// The slot that has to be filled before this one, or the slot itself when it depends on none. The
// second gem slot for setting, AppendGem + 1, gives AppendPiece, and BlendGem + 2 gives
// BlendFormula, while CavityPiece gives CavityPiece.
int32_t BijouAppendManager::GetBase(int32_t slot) const
{
    switch (slot)
    {
    case HideItem: return HidePiece;
    case CavityDrill: return CavityPiece;
    case SoulDrill: return SoulPiece;
    case ExtendMaterial: return ExtendThing;
    case AppendSetting: return AppendPiece;
    case RemoveTongs: return RemovePiece;
    case BlendFlux: return BlendFormula;
    default: return IsGemSlot(slot) ? int32_t(AppendPiece) : slot >= BlendGem ? int32_t(BlendFormula) : slot;
    }
}

const char* BijouAppendManager::Check(const Thing& thing, int32_t slot) const
{
    const int32_t base = GetBase(slot);
    // What follows relies on this: CheckAppendGem() takes the piece by reference, and the drill
    // and the gems to blend are judged by what lies in the slot they depend on.
    if (base != slot && !GetThing(base))
    {
        return GetMissingText(base);
    }
    if (IsGemSlot(slot))
    {
        return CheckAppendGem(thing, *GetPiece(AppendPiece), size_t(slot - AppendGem));
    }
    const Equipment* piece = thing.AsEquipment();
    switch (slot)
    {
    case CavityPiece: return CheckCavityPiece(piece);
    case SoulPiece: return CheckSoulPiece(piece);
    case AppendPiece: return CheckAppendPiece(piece);
    // CheckKind() takes the level of the chosen gem to know which item is the right one, so it
    // must not be asked while there is no gem.
    case AppendSetting: return GetChosenGem() ? CheckKind(thing, slot) : "BijouApp_AppendNoBijou";
    case ExtendThing:
    case ExtendMaterial:
        // Both slots share one test: equipment has to carry a gem, and anything else has to be a
        // gem itself.
        return CheckThing(piece ? EquipWithBijou : Bijou, &thing) ? nullptr : "BijouApp_AttriExWrongType";
    case RemoveTongs: return ""; // they come by themselves
    case BlendFlux: return thing.AsItem() && thing.AsItem()->GetItemType() == ItemType::Flux ? nullptr : "";
    default: return slot >= BlendGem ? CheckBlendGem(thing) : CheckKind(thing, slot);
    }
}

// For slots with just one reason to refuse: a wrong thing gets the same text as an empty slot. A
// slot that is not in the list is always refused.
const char* BijouAppendManager::CheckKind(const Thing& thing, int32_t slot) const
{
    const bool isRight = [&]
    {
        switch (slot)
        {
        case HidePiece: return CheckThing(EquipWithHideCavity, &thing);
        case HideItem: return CheckThing(ItemUpdateHide, &thing);
        case CavityDrill: return CheckThing(CavityItem, GetPiece(CavityPiece), thing.GetId());
        case SoulDrill: return thing.GetId() == Table().GetAperture(SoulHole).DrillItemID;
        case AppendSetting: return thing.GetId() == Table().GetBijouLevel(GetGemLevel(*GetChosenGem())).BesetItemID;
        case RemovePiece: return CheckThing(EquipWithBijou, &thing);
        case BlendFormula: return CheckThing(Formula, &thing);
        default: return false;
        }
    }();
    return isRight ? nullptr : GetMissingText(slot);
}

const char* BijouAppendManager::CheckBlendGem(const Thing& thing) const
{
    if (!CheckThing(Bijou, &thing) || !CheckThing(BijouUnderFormula, GetItem(BlendFormula), &thing))
    {
        return "BijouApp_BlendNotRightBijou";
    }
    for (int32_t other = BlendGem; other < BlendGem + GemsToBlend; ++other)
    {
        // Empty slots are passed over, so the gems can be put in in any order. When CheckAll()
        // looks at a gem that already lies in its slot, it is also compared with itself, which
        // changes nothing.
        const Item* gem = GetItem(other);
        if (gem && GetGemAttributeId(*gem) != GetGemAttributeId(*thing.AsItem()))
        {
            return "BijouApp_BlendNotSameAttribute";
        }
    }
    return nullptr;
}

// A new piece for removing or extending starts with its first filled plain hole chosen, so that
// the player need not click when there is only one. The soul hole is not looked at.
void BijouAppendManager::OnPut(int32_t slot)
{
    const Equipment* piece = GetPiece(slot);
    if (slot != RemovePiece && slot != ExtendThing)
    {
        return;
    }
    // The old choice belonged to the piece before. It stays empty for a loose gem, which has no
    // holes, and for a piece without gems in its plain holes.
    Hole.reset();
    for (size_t hole = 0; piece && !Hole && hole < size_t(PlainHoles); ++hole)
    {
        if (piece->HasBijou(hole))
        {
            ChooseHole(hole);
        }
    }
}

void BijouAppendManager::ChooseHole(size_t hole)
{
    // This has to come before the tongs are looked for: GetTongsId() goes by the level of the gem
    // in the chosen hole.
    Hole = hole;
    if (GetPiece(RemovePiece))
    {
        Hold(RemoveTongs, {}); // or they would count as taken
        Hold(RemoveTongs, BagManage::Instance().FindThings(GetTongsId()));
    }
    TellChanged();
}

// The first gem slot that is filled decides, and its distance from AppendGem is the hole: a gem in
// AppendGem + 1 goes into hole 1. Without any gem it is the first slot, so that CheckAll() can say
// that the gem is missing.
int32_t BijouAppendManager::GetChosenGemSlot() const
{
    int32_t slot = AppendGem;
    while (slot < AppendGem + PlainHoles && !GetThing(slot))
    {
        ++slot;
    }
    return slot < AppendGem + PlainHoles ? slot : int32_t(AppendGem);
}

// 0 without a gem in the chosen hole.
uint32_t BijouAppendManager::GetChosenLevel() const
{
    const Equipment* piece = GetPiece(RemovePiece);
    const AppendAttribute* gem = piece && Hole ? piece->GetBijouAttribute(*Hole) : nullptr;
    return gem ? gem->AppLv : 0;
}

uint32_t BijouAppendManager::GetTongsId() const
{
    // With no gem chosen this asks for level 0, and so does GetMaterialCount(), so the table has
    // to have an answer for it as well.
    return Table().GetBijouLevel(GetChosenLevel()).PryItemID;
}

bool BijouAppendManager::HasAllHoles(BijouAppKind kind) const
{
    const bool isSoul = kind == BijouAppKind::Soul;
    const Equipment* piece = GetPiece(isSoul ? SoulPiece : CavityPiece);
    // The soul hole counts as one more: a piece with all its plain holes open is finished for
    // Cavity but not for Soul.
    return piece && piece->GetSlotNum() >= SoulHole + isSoul;
}

// The piece in which a hole can still be drilled. Null for an empty slot as well as for a finished
// piece, so that price, material and chance all become 0 and nobody looks up a hole beyond the
// last one.
const Equipment* BijouAppendManager::FindDrilled(BijouAppKind kind) const
{
    return HasAllHoles(kind) ? nullptr : GetPiece(kind == BijouAppKind::Soul ? SoulPiece : CavityPiece);
}

uint32_t BijouAppendManager::GetCost(BijouAppKind kind) const
{
    const Equipment *drilled = FindDrilled(kind), *set = GetPiece(AppendPiece), *emptied = GetPiece(RemovePiece);
    const Item* gem = GetChosenGem();
    switch (kind)
    {
    case BijouAppKind::Cavity:
    case BijouAppKind::Soul:
        // The number of open holes is the index of the next one: a piece with one hole pays for
        // hole 1, its second. GetMaterialCount(), GetMaterial() and GetProbability() count in the
        // same way.
        return drilled ? Table().GetDrillMoney(drilled->GetSlotNum(), drilled->GetAttributes().PlayLv) : 0;
    case BijouAppKind::Append:
        return set && gem ? Table().GetBesetMoney(GetGemLevel(*gem), set->GetAttributes().PlayLv) : 0;
    case BijouAppKind::Remove:
        return emptied ? Table().GetPryMoney(GetChosenLevel(), emptied->GetAttributes().PlayLv) : 0;
    default: return 0;
    }
}

uint32_t BijouAppendManager::GetMaterialCount(BijouAppKind kind) const
{
    const Equipment* drilled = FindDrilled(kind);
    const Item* gem = GetChosenGem();
    switch (kind)
    {
    case BijouAppKind::Cavity:
    case BijouAppKind::Soul: return drilled ? Table().GetAperture(drilled->GetSlotNum()).DrillItemNum : 0;
    case BijouAppKind::Append: return gem ? Table().GetBijouLevel(GetGemLevel(*gem)).BesetItemNum : 0;
    case BijouAppKind::Remove: return Table().GetBijouLevel(GetChosenLevel()).PryItemNum;
    default: return 0;
    }
}

WorkService::Material BijouAppendManager::GetMaterial() const
{
    const auto kind = BijouAppKind(GetWindow());
    const Equipment* drilled = FindDrilled(kind);
    const Item* gem = GetChosenGem();
    switch (kind)
    {
    case BijouAppKind::Cavity:
    case BijouAppKind::Soul:
        return {drilled ? Table().GetAperture(drilled->GetSlotNum()).DrillItemID : 0, GetMaterialCount(kind)};
    case BijouAppKind::Append:
        return {gem ? Table().GetBijouLevel(GetGemLevel(*gem)).BesetItemID : 0, GetMaterialCount(kind)};
    case BijouAppKind::Remove: return {GetTongsId(), GetMaterialCount(kind)};
    default: return {};
    }
}

uint32_t BijouAppendManager::GetProbability(BijouAppKind kind) const
{
    const Equipment* drilled = FindDrilled(kind);
    return drilled ? Table().GetAperture(drilled->GetSlotNum()).DrillProbability : 0;
}

const char* BijouAppendManager::GetMissingText(int32_t slot) const
{
    switch (slot)
    {
    case HidePiece: return "BijouApp_NeedEquipForAppendHide";
    case HideItem: return "BijouApp_NeedItemForAppendHide";
    case CavityPiece: return "BijouApp_CavityNoEquip";
    case CavityDrill: return "BijouApp_CavityNoItem";
    case SoulPiece: return "BijouApp_OpenSoulNoEquip";
    case SoulDrill: return "BijouApp_OpenSoulNoItem";
    case ExtendThing: return "BijouApp_AttriExNeedEquipApp";
    case ExtendMaterial: return "BijouApp_AttribExItemNumNotEnough";
    case AppendPiece: return "BijouApp_AppendNoEquip";
    case AppendSetting: return "BijouApp_AppendNoItem";
    case RemovePiece: return "BijouApp_RemoveNeedEquipApp";
    case BlendFormula: return "BijouApp_BlendNoformula";
    default: return slot >= BlendGem ? "BijouApp_BlendNoBijou" : "BijouApp_AppendNoBijou";
    }
}

// The slots are checked in the order given, and the first thing wrong is what the player hears. So
// a piece stands before what depends on it.
const char* BijouAppendManager::CheckAll(std::initializer_list<int32_t> slots) const
{
    for (const int32_t slot : slots)
    {
        const Thing* thing = GetThing(slot);
        if (const char* why = thing ? Check(*thing, slot) : GetMissingText(slot))
        {
            return why;
        }
    }
    return nullptr;
}

// Of all but tongs, the server expects stacks for one more than it takes, if there are any.
std::vector<ThingPlace> BijouAppendManager::FindStacks(int32_t slot, uint32_t count) const
{
    std::vector<ThingPlace> stacks = GetPlaces(slot), enough;
    if (stacks.empty())
    {
        return {};
    }
    // The stacks from the slot stay in front, as the first one decides which item and which
    // container count.
    std::ranges::copy(BagManage::Instance().FindThings(FindThing(stacks.front())->GetId()), std::back_inserter(stacks));
    // For 3 settings, 4 are wanted: after a stack of 3 the next one is added as well. When there
    // is no other, the stack of 3 still passes, because the last line asks only for the count
    // itself. For 3 tongs, one stack of 3 is the end.
    const uint32_t wanted = count + (slot != RemoveTongs);
    uint32_t found = 0;
    for (const ThingPlace& stack : stacks)
    {
        // At least one stack is taken even when the count is 0, since callers read an empty list
        // as too few.
        if (stack.Container == stacks.front().Container && (enough.empty() || found < wanted))
        {
            enough.push_back(stack);
            found += FindThing(stack)->GetCount();
        }
    }
    return found >= count ? enough : std::vector<ThingPlace>();
}

// Checks, then asks if there is a question, then sends. The check comes first so that nobody has
// to answer a question about something that cannot be done.
void BijouAppendManager::Request(Work work, const char* question)
{
    if (const char* why = (this->*work.Check)())
    {
        Refuse(why);
    }
    else if (question)
    {
        AskPlayer(GetMessageText(question),
                  [=, this]
                  {
                      if (GetWindow() != NoWindow) // he is still there
                      {
                          // Without the question this time, so that it goes on to send. The check
                          // runs once more, because things and money may have changed while he was
                          // thinking.
                          Request(work, nullptr);
                      }
                  });
    }
    else
    {
        (this->*work.Send)();
    }
}

// Plain holes and the soul hole differ only in slots, price and texts, and the piece slot tells
// which is meant. After CheckAll() the piece is sure to have a hole left to drill, so the price
// and the count are real ones and not the 0 for no piece.
void BijouAppendManager::RequestHole(BijouWorkSlot piece, BijouWorkSlot drill)
{
    const bool isSoul = piece == SoulPiece;
    const BijouAppKind kind = isSoul ? BijouAppKind::Soul : BijouAppKind::Cavity;
    if (const char* why = CheckAll({piece, drill}))
    {
        Refuse(why);
        return;
    }
    if (!CurrencyManager::Instance().CanPay(GetCost(kind), PaymentMode::Holes))
    {
        Refuse(isSoul ? "BijouApp_OpenSoulNoMoney" : "BijouApp_CavityNoMoney");
        return;
    }
    const std::vector<ThingPlace> drills = FindStacks(drill, GetMaterialCount(kind));
    if (drills.empty())
    {
        Refuse(isSoul ? "BijouApp_OpenSoulNotEnoughItem" : "BijouApp_CavityNotEnoughItem");
        return;
    }
    Ask(DrillRequest{GetPlaces(piece).front(), {drills, GetNpc()}});
}

void BijouAppendManager::RequestAppend()
{
    const Item* gem = GetChosenGem();
    const Equipment* piece = GetPiece(AppendPiece);
    // Only a bound gem in a piece that is not yet bound needs the question. Either slot may still
    // be empty here, as CheckAppend() runs only inside Request().
    const bool binds = gem && piece && gem->GetHead().IsBound && !piece->GetHead().IsBound;
    Request({&BijouAppendManager::CheckAppend, &BijouAppendManager::SendAppend},
            binds ? "BijouApp_AppendBind" : nullptr);
}

const char* BijouAppendManager::CheckAppend() const
{
    if (const char* why = CheckAll({AppendPiece, GetChosenGemSlot(), AppendSetting}))
    {
        return why;
    }
    if (!CurrencyManager::Instance().CanPay(GetCost(BijouAppKind::Append), PaymentMode::Inlay))
    {
        return "BijouApp_AppendNotEnoughMoney";
    }
    return FindStacks(AppendSetting, GetMaterialCount(BijouAppKind::Append)).empty() ? "BijouApp_AppendItemNotEnough"
                                                                                     : nullptr;
}

// Only after CheckAppend() has passed, which Request() sees to: front() needs filled slots. The
// stacks are looked for again here, since the check returns nothing but a text.
void BijouAppendManager::SendAppend()
{
    const int32_t gem = GetChosenGemSlot();
    Ask(SetGemRequest{.Piece = GetPlaces(AppendPiece).front(),
                      .Hole = uint8_t(gem - AppendGem),
                      .Gem = GetPlaces(gem).front(),
                      .Settings = {FindStacks(AppendSetting, GetMaterialCount(BijouAppKind::Append)), GetNpc()}});
}

// It can be had again, but the soul sleeps until then.
void BijouAppendManager::RequestRemove()
{
    const Equipment* piece = GetPiece(RemovePiece);
    const bool endsSoul = piece && piece->HasFullBijouSet();
    Request({&BijouAppendManager::CheckRemove, &BijouAppendManager::SendRemove},
            endsSoul ? "BijouApp_RemoveSure" : nullptr);
}

const char* BijouAppendManager::CheckRemove() const
{
    // The tongs are left out, as the player does not put them in himself. When there are none,
    // their slot is empty and FindStacks() further down reports it.
    if (const char* why = CheckAll({RemovePiece}))
    {
        return why;
    }
    // Level 0 means that no hole is chosen or that it has no gem. Past this point Hole has a
    // value, on which the lines below and SendRemove() rely.
    if (GetChosenLevel() == 0)
    {
        return "BijouApp_RemoveChooseAttri";
    }
    if (FindStacks(RemoveTongs, GetMaterialCount(BijouAppKind::Remove)).empty())
    {
        return "BijouApp_RemoveNotEnoughItem";
    }
    if (!CurrencyManager::Instance().CanPay(GetCost(BijouAppKind::Remove), PaymentMode::Removal))
    {
        return "BijouApp_RemoveNoMoney";
    }
    // The gem that comes out needs room in the bag for its kind. Its id comes from colour and
    // level, and a kind that is not known is taken to go into the normal bag. A whole free slot is
    // asked for; stacks that have room do not count.
    const uint32_t gem = GetGemId(GetPiece(RemovePiece)->GetBijouColour(*Hole), GetChosenLevel());
    const ThingAttribute* kind = ThingAttributeManager::Instance().FindThingAttribute(gem);
    const ContainerType bag = kind ? kind->BagFlag : ContainerType::NormalBag;
    return ThingContainers::Instance().Get(bag).GetFreeSlotCount() > 0 ? nullptr : "BijouApp_RemoveBagFull";
}

void BijouAppendManager::SendRemove()
{
    Ask(RemoveGemRequest{.Piece = GetPlaces(RemovePiece).front(),
                         .Hole = uint8_t(*Hole),
                         .Tongs = {FindStacks(RemoveTongs, GetMaterialCount(BijouAppKind::Remove)), GetNpc()}});
}

const char* BijouAppendManager::CheckBlend() const
{
    const char* why = CheckAll({BlendFormula, BlendGem, BlendGem + 1, BlendGem + 2, BlendGem + 3, BlendGem + 4});
    // Flux is optional: without it the result of the other slots stands, and with it the flux has
    // to be right as well.
    return why || !GetThing(BlendFlux) ? why : CheckAll({BlendFlux});
}

void BijouAppendManager::RequestBlend()
{
    bool isBound = false;
    // From the flux to the last gem in one go, so this leans on the order of the slot numbers. One
    // bound thing among them is enough for the question.
    for (int32_t slot = BlendFlux; slot < BlendGem + GemsToBlend; ++slot)
    {
        const Thing* thing = GetThing(slot);
        isBound |= thing && thing->GetHead().IsBound;
    }
    Request({&BijouAppendManager::CheckBlend, &BijouAppendManager::SendBlend},
            isBound ? "BijouApp_BlendBind" : nullptr);
}

void BijouAppendManager::SendBlend()
{
    const std::vector<ThingPlace> flux = GetPlaces(BlendFlux);
    BlendRequest request{.Formula = GetPlaces(BlendFormula).front(), .HasFlux = !flux.empty(), .Npc = GetNpc()};
    // An empty slot has no place to take, so the flux stays at its default and HasFlux tells the
    // server not to count on it.
    if (request.HasFlux)
    {
        request.Flux = flux.front();
    }
    for (int32_t i = 0; i < GemsToBlend; ++i)
    {
        request.Gems[size_t(i)] = GetPlaces(BlendGem + i).front();
    }
    Ask(request);
}

void BijouAppendManager::RequestExtend()
{
    const char* why = CheckAll({ExtendThing, ExtendMaterial});
    // Only a piece needs a chosen hole. A loose gem has none and is sent with hole 0.
    if (!why && !Hole && GetPiece(ExtendThing))
    {
        why = "BijouApp_AttriExChooseBijou";
    }
    if (why)
    {
        Refuse(why);
        return;
    }
    Ask(ExtendGemRequest{.Thing = GetPlaces(ExtendThing).front(),
                         .Hole = uint8_t(Hole.value_or(0)),
                         .Material = {{GetPlaces(ExtendMaterial).front()}, GetNpc()}});
}

void BijouAppendManager::RequestUpdateHide()
{
    if (const char* why = CheckAll({HidePiece, HideItem}))
    {
        Refuse(why);
        return;
    }
    Ask(RenewSoulRequest{GetPlaces(HidePiece).front(), GetPlaces(HideItem).front(), GetNpc()});
}

void BijouAppendManager::OnAppended(const SetGemAnswer& answer)
{
    // Settle() stands on the left so that it also runs when the server has refused; otherwise the
    // work would stay open. The other handlers keep to this order too.
    if (Settle() && answer.IsDone)
    {
        TellPlayer("BijouApp_AppendSuc");
        const int32_t slot = GetChosenGemSlot();
        const Equipment* piece = GetPiece(AppendPiece);
        if (piece && piece->HasBijou(size_t(slot - AppendGem)))
        {
            Remove(slot); // what is left of its stack has nothing to do there
        }
    }
}

void BijouAppendManager::OnRemoved(const RemoveGemAnswer& answer)
{
    if (Settle() && answer.IsDone)
    {
        TellPlayer("BijouApp_RemoveSuc");
        Hole.reset(); // a second click shall not cost him the next gem
        Hold(RemoveTongs, {});
        TellChanged();
    }
}

void BijouAppendManager::OnCavity(const DrillAnswer& answer)
{
    const Thing* thing = FindThing(answer.Piece);
    const Equipment* piece = thing ? thing->AsEquipment() : nullptr;
    // Settle() comes first here as well, so that the work is settled even when the piece is no
    // longer in its place.
    if (!Settle() || !piece)
    {
        return;
    }
    const size_t holes = piece->GetSlotNum();
    if (answer.Given == DrillAnswer::Result::Done)
    {
        // The answer does not say which kind of hole it was, so the count of holes after the work
        // has to. A success with more than SoulHole holes was the soul hole, while one with
        // exactly that many was the last plain one.
        TellPlayer(holes > SoulHole ? "BijouApp_OpenSoulSuc" : "BijouApp_CavitySuc");
    }
    else
    {
        // A failure adds no hole, so a piece that has exactly all its plain holes can only have
        // been tried for the soul hole.
        TellPlayer(holes == SoulHole ? "BijouApp_OpenSoulFailed" : "BijouApp_CavityFailed");
    }
}

void BijouAppendManager::OnHideUpdated(const RenewSoulAnswer& answer)
{
    if (Settle() && answer.IsDone)
    {
        TellPlayerAnyway("BijouApp_UpdateHideAttribSuc");
    }
}

void BijouAppendManager::OnExtended(const ExtendGemAnswer& answer)
{
    if (!Settle() || answer.Given == ExtendGemAnswer::Result::Failed)
    {
        return;
    }
    // Only a new value comes with a number to show; any other success gets the plain text.
    answer.Given == ExtendGemAnswer::Result::NewValue
        ? TellPlayerAnyway("BijouApp_AttribExNewValueWarn", {{u"{%NewValue}", Format(u"%u", answer.Value)}})
        : TellPlayerAnyway("BijouApp_AttriExSuc");
}

void BijouAppendManager::OnBlended(const BlendAnswer& answer)
{
    if (Settle())
    {
        // A failure is told here too, while setting, removing and renewing pass over it in
        // silence.
        TellPlayer(answer.IsDone ? "BijouApp_BlendSuc" : "BijouApp_BlendUnknowError");
    }
}
