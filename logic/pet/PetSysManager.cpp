/*
 * Owns the list of the player's pets and moves each between its states: idle, called out, busy or
 * locked. Requests check what is known here and send; the server's answers then change the list,
 * the world and the listeners. Pets are looked up by id each time, since an answer may replace the
 * whole list. Things used in a request stay in Used until its answer comes. One pet is out at a
 * time, so calling another recalls the first.
 */
#include "logic/pet/PetSysManager.h"

#include "core/message/AskPlayer.h"
#include "core/message/LongestAnswer.h"
#include "core/message/SendRecord.h"
#include "core/message/TellPlayer.h"
#include "Lib_Base/Inc/BehaviorMutexRegistry.h"
#include "logic/artifact/ArtifactConfig.h"
#include "logic/pet/PetEventHub.h"
#include "logic/thing/CurrencyManager.h"
#include "logic/world/control/TargetGameObjectManager.h"
#include "logic/world/effect/EffectManager.h"
#include "logic/world/map/MapManager.h"
#include "logic/world/object/GameObjectManager.h"

#include <algorithm>

namespace
{
constexpr uint8_t Full = 100; // energy and loyalty

bool Lacks(const PetData& pet, PetNeed need)
{
    switch (need)
    {
    case PetNeed::HP: return pet.HP < pet.MaxHP;
    case PetNeed::MP: return pet.MP < pet.MaxMP;
    case PetNeed::Energy: return pet.Energy < Full;
    case PetNeed::Loyalty: return pet.Loyalty < Full;
    // A need without a measure here never counts as lacking, so nothing can be fed for it.
    default: return false;
    }
}

// Tells the player why not.
bool IsRefused(const char* why)
{
    // Null means that nothing stands against it. Callers therefore write the condition and its
    // text as one expression, and a true result has already told the player.
    if (why)
    {
        TellPlayer(why);
    }
    return why;
}
}

void PetSysManager::SetUp()
{
    Receive(&PetSysManager::OnList);
    Receive(&PetSysManager::OnCatchAnswer);
    Receive(&PetSysManager::OnReleased);
    Receive(&PetSysManager::OnGained);
    Receive(&PetSysManager::OnCalledOut);
    Receive(&PetSysManager::OnDismissed);
    Receive(&PetSysManager::OnRefined);
    MapManager::Instance().AddListener(this);
    UseItemManager::Instance().AddUseItemCheck(this);
    Objects.SetUp();
    Scripts.SetUp();
}

void PetSysManager::Release()
{
    Pets.clear();
    // The things held for an open request go free together with the list, as its answer would find
    // no pets.
    FreeThings();
}

PetData* PetSysManager::FindPet(uint32_t id) const
{
    // The pointer is good only while the pet is in the list. Whoever needs it across a
    // notification holds a Ref instead.
    const auto found = std::ranges::find(Pets, id, [](const Ref<PetData>& pet) { return pet->Id; });
    return found == Pets.end() ? nullptr : found->Get();
}

uint32_t PetSysManager::GetMainPetId() const
{
    const auto found = std::ranges::find(Pets, PetState::CalledOut, [](const Ref<PetData>& pet) { return pet->State; });
    // No state is kept beside the list: the pet that is out is the first one marked so, and 0
    // means none.
    return found == Pets.end() ? 0 : (*found)->Id;
}

void PetSysManager::RequestHatch(ThingLock egg, ThingLock nest)
{
    // The places are read before the locks are moved into Used. The egg must have one, while a
    // missing nest is sent as NoNest.
    const std::optional<ThingPlace> eggPlace = egg.GetPlace(), nestPlace = nest.GetPlace();
    if (eggPlace && !IsRefused(Pets.size() >= MostPets ? "PetSys_BirthFull" : nullptr))
    {
        SendRecord(HatchPetRequest{.Egg = uint8_t(eggPlace->Slot),
                                   .Nest = nestPlace ? uint8_t(nestPlace->Slot) : HatchPetRequest::NoNest});
        Hold(std::move(egg));
        Hold(std::move(nest));
    }
}

void PetSysManager::RequestCatch(const ThingPlace& trap)
{
    const GameObject* target = TargetGameObjectManager::Instance().GetTargetObject();
    if (IsRefused(target ? nullptr : "PetSys_NoTarget"))
    {
        return;
    }
    const uint32_t prey = target->GetId();
    // The request goes out only if the trap could be locked. Otherwise nothing is sent, and no
    // text is shown here.
    if (ThingLock held(trap, ThingLockState::Pet); held)
    {
        SendRecord(CatchPetRequest{.Snare = uint8_t(trap.Slot), .Prey = prey});
        Hold(std::move(held));
    }
}

void PetSysManager::Hold(ThingLock thing)
{
    // A request may hold several things: hatching adds the egg and then the nest.
    Used.push_back(std::move(thing));
    TimerManager::Instance().AddTimer(this, 0, LongestAnswer, false, 0);
}

// A listener may ask for the next thing.
void PetSysManager::FreeThings()
{
    TimerManager::Instance().RemoveTimers(this);
    // The timers go first and the list is emptied before its things are freed at the end of this
    // scope. If a listener then calls Hold, its thing lands in a new list with a timer of its own,
    // and neither is touched here.
    const auto freed = std::exchange(Used, {});
}

void PetSysManager::OnCatchAnswer(const CatchAnswer& answer)
{
    FreeThings();
    if (answer.Given != CatchAnswer::Caught) // else the pet comes, and tells its name
    {
        TellPlayer("PetSys_Escaped");
    }
}

void PetSysManager::OnGained(const PetGained& gained)
{
    constexpr size_t most = UINT8_MAX; // as a list of them has
    // The egg and the nest are freed whatever the answer says.
    FreeThings();
    if (gained.Given == PetGained::Done && !FindPet(gained.Pet.Id) && Pets.size() < most)
    {
        Pets.emplace_back(new PetData(gained.Pet));
        TellPlayer("PetSys_BirthSuc", {{u"{%name}", gained.Pet.Name}});
        PetEventHub::Instance().NotifyChanged();
    }
}

// It comes after the map, too. One that is out is seen again, and one that is on offer stays so for whoever holds it:
// nobody else can free it.
void PetSysManager::OnList(const PetListNotice& list)
{
    std::vector<Ref<PetData>> pets;
    for (const ListedPet& listed : list.Pets)
    {
        const Ref<PetData>& pet = pets.emplace_back(new PetData(listed));
        // The old list is still in place during this loop, and the locks are looked up there. It
        // must not be replaced any earlier.
        const PetData* before = FindPet(pet->Id);
        const bool isHeld = before && before->State == PetState::Locked;
        if (pet->State == PetState::Idle || pet->State == PetState::Locked)
        {
            // Whether a pet is locked is decided by the old list, not by the notice. One that is
            // idle in the notice but locked here stays locked at the same place; one that is
            // locked in the notice but not here becomes idle. Other states are taken as they come.
            pet->State = isHeld ? PetState::Locked : PetState::Idle;
            pet->LockPlace = isHeld ? before->LockPlace : 0;
        }
    }
    if (const uint32_t out = GetMainPetId())
    {
        // Recall finds the pet in the old list, so it has to come before the exchange. It removes
        // the old object, and ShowMainPet then makes one from the new data.
        Recall(out);
    }
    Pets = std::move(pets);
    ShowMainPet();
    PetEventHub::Instance().NotifyCalled(GetMainPetId());
}

const char* PetSysManager::CheckRelease(const PetData& pet) const
{
    // The first reason counts. A pet that is out and also at work is refused for the work.
    return pet.State == PetState::Locked               ? "PetSys_StallNoFree"
           : pet.Activity == PetActivityKind::Quest    ? "PetSys_QuestNoFree"
           : pet.Activity == PetActivityKind::Training ? "PetSys_DrillNoFree"
           : pet.Activity == PetActivityKind::Work     ? "PetSys_WorkNoFree"
           : pet.State == PetState::CalledOut          ? "PetSys_CallNoFree"
                                                       : nullptr;
}

void PetSysManager::AskReleasePet(uint32_t id)
{
    const PetData* pet = FindPet(id);
    if (pet && !IsRefused(CheckRelease(*pet)))
    {
        // Only the id is kept for the answer, as the pet may have left or changed by then.
        // RequestRelease looks it up and checks it once more.
        AskPlayer(FillText("Pet_SysFreePetMsg", {{u"{%name}", pet->Name}}), [this, id] { RequestRelease(id); });
    }
}

void PetSysManager::RequestRelease(uint32_t id)
{
    const PetData* pet = FindPet(id);
    if (pet && !IsRefused(CheckRelease(*pet)))
    {
        SendRecord(ReleasePetRequest{id});
    }
}

void PetSysManager::OnReleased(const PetReleased& released)
{
    if (const PetData* pet = FindPet(released.Pet))
    {
        // The name is copied because erasing the pet may destroy its data before the text is made.
        // Recall comes before the erasing too, since it needs to find the pet.
        const std::u16string name = pet->Name;
        Recall(released.Pet);
        std::erase_if(Pets, [&](const Ref<PetData>& each) { return each->Id == released.Pet; });
        TellPlayer("PetSys_FreeSuc", {{u"{%wname}", name}});
        PetEventHub::Instance().NotifyChanged();
    }
}

const char* PetSysManager::CheckCallOut(const PetData& pet) const
{
    constexpr uint8_t leastLoyalty = 50;
    const bool isBusy = pet.State == PetState::Busy || pet.State == PetState::Locked;
    // Both limits include their value: a loyalty of 50 will do and 49 will not, and a player of
    // exactly the level that the pet asks for may call it.
    return pet.Loyalty < leastLoyalty                    ? "PetSys_CallLoyalless"
           : GetMainPlayer().GetLevel() < pet.CarryLevel ? "PetSys_YourLvDonw"
           : isBusy                                      ? "PetSys_CallBusy"
           : pet.HP == 0                                 ? "PetSys_FightDead"
                                                         : nullptr;
}

void PetSysManager::RequestCallOut(uint32_t id)
{
    const PetData* pet = FindPet(id);
    // While something forbids commands to pets, the request is dropped without a text.
    const bool mayCommand = BehaviorMutexRegistry::Instance().GetList(GuardedAction::CommandPet).IsEmpty();
    if (pet && mayCommand && !IsRefused(CheckCallOut(*pet)))
    {
        SendRecord(CallPetOutRequest{id});
    }
}

void PetSysManager::RequestRecall()
{
    if (const uint32_t id = GetMainPetId())
    {
        // The pet stays out until the server's answer reaches OnDismissed.
        SendRecord(DismissPetRequest{id});
    }
}

void PetSysManager::OnCalledOut(const PetCalledOut& called)
{
    const Ref pet(FindPet(called.Pet)); // whoever hears of the other one may change the list
    if (IsRefused(pet ? nullptr : "PetSys_ServerErr"))
    {
        return;
    }
    // This also holds when the called pet is the one already out: it is recalled and shown again.
    if (const uint32_t out = GetMainPetId())
    {
        Recall(out);
    }
    pet->State = PetState::CalledOut;
    ShowMainPet();
    PetEventHub::Instance().NotifyCalled(called.Pet);
}

void PetSysManager::ShowMainPet()
{
    if (const uint32_t id = GetMainPetId())
    {
        Objects.ShowOwn(Ref(FindPet(id)));
    }
}

// Also that of another player.
void PetSysManager::OnDismissed(const PetDismissed& dismissed)
{
    // For an id that is not in the player's list this does nothing, and the lookup below deals
    // with pets of others.
    Recall(dismissed.Pet);
    if (GameObjectManager::Instance().Find<ProxyPet>(dismissed.Pet))
    {
        GameObjectManager::Instance().RemoveObject(dismissed.Pet);
    }
}

void PetSysManager::Recall(uint32_t id)
{
    PetData* pet = FindPet(id);
    // The check makes a second recall harmless and keeps a busy or locked pet in its state.
    if (pet && pet->State == PetState::CalledOut)
    {
        // The state changes before the listeners hear of it, so that GetMainPetId no longer names
        // this pet when they ask.
        pet->State = PetState::Idle;
        GameObjectManager::Instance().RemoveObject(id);
        PetEventHub::Instance().NotifyCalled(id);
    }
}

void PetSysManager::RequestRestore(uint32_t id, PetNeed need)
{
    const PetData* pet = FindPet(id);
    // The need is checked before the bag, so no food is spent on a pet that is full. The pet does
    // not have to be out.
    if (!pet || IsRefused(Lacks(*pet, need) ? nullptr : "PetSys_TooFull"))
    {
        return;
    }
    std::optional<uint32_t> slot;
    ThingContainers::Instance()
        .Get(ContainerType::NormalBag)
        .ForEachThing(
            [&](const ThingPlace& place, const Thing& thing)
            {
                const Item* item = thing.AsItem();
                // Things that are not items, and items that are locked, feed nothing and are
                // passed over.
                const std::span<const PetNeed> fed =
                    item && !item->IsLocked() ? GetFedNeeds(item->GetItemType()) : std::span<const PetNeed>();
                // The first fitting food is kept, and later ones no longer change the slot.
                if (!slot && std::ranges::find(fed, need) != fed.end())
                {
                    slot = uint32_t(place.Slot);
                }
            });
    if (!IsRefused(slot ? nullptr : "PetSys_BagNoFood"))
    {
        SendRecord(FeedPetRequest{.Pet = id, .Food = *slot});
    }
}

// Food for a pet is for the one that is out, and only when it lacks something of that.
bool PetSysManager::CanUseItem(const Item& item)
{
    const std::span<const PetNeed> fed = GetFedNeeds(item.GetItemType());
    const PetData* pet = GetMainPet();
    // An item that feeds no need is not the concern of this check and passes. One need lacking is
    // enough: food for HP and MP may be used when only MP is low.
    return fed.empty() ||
           !IsRefused(!pet ? "PetSys_NoCalledPet"
                      : std::ranges::any_of(fed, [pet](PetNeed need) { return Lacks(*pet, need); }) ? nullptr
                                                                                                    : "PetSys_TooFull");
}

const char* PetSysManager::CheckArtifice(const PetData& pet) const
{
    constexpr uint32_t leastLevel = 10;
    const uint32_t cost = PetConfig::Instance().GetArtificeCost(pet.Level);
    const CurrencyManager& money = CurrencyManager::Instance();
    // A free slot in the bag is asked for in advance, and -1 means that there is none.
    const bool hasRoom = ThingContainers::Instance().FindFreeSlot(ContainerType::NormalBag) != -1;
    return pet.State == PetState::Locked                                                ? "PetSys_ArtifaceLock"
           : !hasRoom                                                                   ? "PetSys_BagFull"
           : pet.Level < leastLevel                                                     ? "PetSys_PetLvlLimit"
           : pet.State != PetState::Idle                                                ? "Pet_SysPetBusy"
           : cost > money.Get(Currency::Money) && cost > money.Get(Currency::BindMoney) ? "PetSys_MoneyNoEnough"
                                                                                        : nullptr;
}

void PetSysManager::AskArtifice(uint32_t id, uint32_t aid, uint16_t aidCount)
{
    const PetData* pet = FindPet(id);
    if (pet && !IsRefused(CheckArtifice(*pet)))
    {
        AskPlayer(FillText("Pet_SysRefineMsg", {{u"{%name}", pet->Name}}),
                  [=, this] { RequestArtifice(id, aid, aidCount); });
    }
}

void PetSysManager::RequestArtifice(uint32_t id, uint32_t aid, uint16_t aidCount)
{
    const PetData* pet = FindPet(id);
    if (pet && !IsRefused(CheckArtifice(*pet)))
    {
        SendRecord(RefinePetRequest{.Pet = id, .Aid = aid, .AidCount = aidCount});
    }
}

void PetSysManager::OnRefined(const PetRefined& refined)
{
    if (refined.Given != PetRefined::Done)
    {
        return TellPlayer("PetSys_RateFail");
    }
    TellPlayerAnyway("PetSys_Succ");
    // The effect depends on whether the soul is one that ArtifactConfig knows. It follows the
    // player and not the pet.
    const bool gaveSkill = ArtifactConfig::Instance().FindSoul(refined.Soul) != nullptr;
    EffectManager::Instance().CreateEffect({PetConfig::Instance().GetArtificeEffect(gaveSkill), EffectKind::Follow},
                                           {GetMainPlayer().GetId()});
}

bool PetSysManager::LockPet(uint32_t id, uint8_t place)
{
    PetData* pet = FindPet(id);
    // Only an idle pet can be locked, so one that is already held cannot be taken for a second
    // place. PetLock keeps the id only when this returns true.
    const bool isFree = pet && pet->State == PetState::Idle;
    if (isFree)
    {
        pet->State = PetState::Locked;
        pet->LockPlace = place;
        PetEventHub::Instance().NotifyChanged();
    }
    return isFree;
}

void PetSysManager::UnlockPet(uint32_t id)
{
    PetData* pet = FindPet(id);
    // The place is not compared here; PetLock does that before it calls. A pet in another state is
    // left alone, so freeing twice changes nothing.
    if (pet && pet->State == PetState::Locked)
    {
        pet->State = PetState::Idle;
        pet->LockPlace = 0;
        PetEventHub::Instance().NotifyChanged();
    }
}
