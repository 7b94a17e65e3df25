/*
 * Has unknown equipment appraised in three ways: one piece laid in a window, all free pieces in
 * the bag at once, or one piece picked for a reel. The first two send the same request and are
 * answered in OnAppraised, the third in OnReelUsed. The checks return a text key, or null when
 * nothing stands in the way. The last two ways wait for the player between their start and the
 * request, so they look up the things again before sending it.
 */
#include "logic/service/EquipmentAppraisalManager.h"

#include "core/message/AskPlayer.h"
#include "core/message/TellPlayer.h"
#include "Lib_Base/Inc/Format.h"
#include "Lib_Base/Inc/Strings.h"
#include "logic/bag/UseItemManager.h"
#include "logic/thing/CurrencyManager.h"
#include "logic/thing/EquipmentAppraisalConfig.h"
#include "logic/world/control/PickMode.h"

#include <algorithm>

namespace
{
constexpr int32_t AllByNpc = 1; // an entry of his talk without a window

// The unknown pieces in the bag, and the price for all of them.
struct AllPieces
{
    std::vector<ThingPlace> Places;
    uint64_t Cost = 0;
    bool IsTooDear = false;
};

std::optional<uint32_t> GetPrice(const Thing& piece)
{
    return EquipmentAppraisalConfig::Instance().GetAppraisalMoney(piece.GetAttributes().PlayLv);
}

bool CanPay(uint64_t price)
{
    return CurrencyManager::Instance().CanPay(price, PaymentMode::Appraisal);
}

AllPieces FindAll()
{
    AllPieces all;
    ThingContainers::Instance()
        .Get(ContainerType::NormalBag)
        .ForEachThing(
            [&](const ThingPlace& place, const Thing& thing)
            {
                const Equipment* piece = thing.AsEquipment();
                if (piece && !piece->IsAppraised() && !piece->IsLocked())
                {
                    const std::optional<uint32_t> price = GetPrice(thing);
                    all.Places.push_back(place);
                    // A piece without a price adds nothing to the sum, which would then look
                    // payable; the flag on the next line marks the whole lot as too dear instead.
                    all.Cost += price.value_or(0);
                    all.IsTooDear |= !price;
                }
            });
    all.IsTooDear |= !CanPay(all.Cost);
    return all;
}

// The texts have its name, if there is one.
void TellOf(const Thing* thing, const char* key)
{
    const Equipment* piece = thing ? thing->AsEquipment() : nullptr;
    std::u16string name = thing ? thing->GetName() : u"";
    // A piece at 7 gets "(+7)" after its name; at 0 the name stands alone.
    if (piece && piece->GetConso() != 0)
    {
        name += Format(u"(+%u)", piece->GetConso());
    }
    TellPlayer(key, {{u"{%Equipment}", name}});
}

// Both say why a reel does not tell of that thing.
const char* CheckTarget(const Thing* thing)
{
    const Equipment* piece = thing ? thing->AsEquipment() : nullptr;
    return !piece ? "EAR_11" : piece->IsLocked() ? "EAR_6" : piece->IsAppraised() ? "EAR_12" : nullptr;
}

const char* CheckReel(const Thing& thing, const Thing& piece)
{
    const Item* reel = thing.AsItem();
    if (!reel || reel->GetItemType() != ItemType::AppraisalReel)
    {
        return "EAR_7";
    }
    // The division drops the rest: a SpecialValue of 6050 gives 60, so the reel does for a PlayLv
    // of 60 and is refused for 61.
    const int32_t level = ToInt(reel->GetAttributes().SpecialValue) / 100;
    return level >= piece.GetAttributes().PlayLv ? nullptr : "EAR_9";
}
}

EquipmentAppraisalManager::EquipmentAppraisalManager()
    : WorkService(AppraisesThings, {{"AppraisalByNPC", OneByNpc}, {"AppraisalAllByNPC", AllByNpc}},
                  ThingLockState::Appraisal)
{
}

void EquipmentAppraisalManager::SetUp()
{
    WorkService::SetUp();
    Receive(&EquipmentAppraisalManager::OnAppraised);
    Receive(&EquipmentAppraisalManager::OnReelUsed);
    UseItemManager::Instance().SetReelUse([](const ThingPlace& reel) { return Instance().BeginReel(reel); });
}

bool EquipmentAppraisalManager::Refuse(const char* key, const Thing* thing) const
{
    TellOf(thing, key);
    return false;
}

const char* EquipmentAppraisalManager::Check(const Thing& thing, int32_t) const
{
    const Equipment* piece = thing.AsEquipment();
    return !piece ? "EAR_3" : piece->IsAppraised() ? "EAR_4" : nullptr;
}

uint64_t EquipmentAppraisalManager::GetCost() const
{
    const Thing* piece = GetThing(PieceSlot);
    return piece ? GetPrice(*piece).value_or(0) : 0;
}

void EquipmentAppraisalManager::RequestAppraisal()
{
    const Thing* piece = GetThing(PieceSlot);
    // GetCost gives 0 both for no piece and for no price, so its sum alone cannot tell that a
    // price is missing; GetPrice is asked as well.
    const char* why = !piece ? "EAR_3" : !GetPrice(*piece) || !CanPay(GetCost()) ? "EAR_5" : Check(*piece, PieceSlot);
    if (why)
    {
        Refuse(why, piece);
        return;
    }
    Ask(AppraiseRequest{{GetPlaces(PieceSlot)}, GetNpc()});
}

void EquipmentAppraisalManager::Begin(int32_t entry, uint32_t npc)
{
    // The entry for all pieces has no window to open, so it goes straight to the question.
    entry == AllByNpc ? AskForAll(npc) : Open(entry, npc);
}

void EquipmentAppraisalManager::AskForAll(uint32_t npc)
{
    const AllPieces all = FindAll();
    if (all.Places.empty())
    {
        Refuse("EAR_10", nullptr);
        return;
    }
    // The sum that he is shown travels with the callback, for AppraiseAll to compare with the sum
    // at that time.
    AskPlayer(FillText("AppraisalAllConfirm", {{u"{%MoneyText}", DescribeMoney(all.Cost)}}),
              [=, this, price = all.Cost] { AppraiseAll(npc, price); });
}

void EquipmentAppraisalManager::AppraiseAll(uint32_t npc, uint64_t price)
{
    const AllPieces all = FindAll(); // by now
    const char* why = !IsNearNpc(npc) ? "EAR_2" : all.Places.empty() ? "EAR_10" : all.IsTooDear ? "EAR_5" : nullptr;
    if (why)
    {
        Refuse(why, nullptr);
        return;
    }
    // He never pays more than he agreed to. If he agreed to 300 and it is 450 by now, he is asked
    // again; at 200 the request goes out.
    if (all.Cost > price)
    {
        AskForAll(npc); // more has come since he was asked
        return;
    }
    // These pieces lie in no window, so they are held here until the answer.
    Hold(AllSlot, all.Places);
    Ask(AppraiseRequest{{all.Places}, npc});
}

bool EquipmentAppraisalManager::BeginReel(const ThingPlace& reel)
{
    // It is held as long as the mode lasts.
    const auto lock = std::make_shared<ThingLock>(reel, ThingLockState::Appraisal);
    if (!*lock)
    {
        return false;
    }
    // The callback shares ownership of the lock, so the reel stays held after this method has
    // returned.
    PickMode::Instance().Begin(GameCursor::Appraise,
                               [this, lock](const ThingPlace& piece)
                               {
                                   // The lock is asked where the reel is at the moment of the
                                   // pick, and this must be read before the lock is cleared. It is
                                   // cleared before UseReel, because that holds the same reel
                                   // again for its request.
                                   if (const std::optional<ThingPlace> place = lock->GetPlace())
                                   {
                                       *lock = {};
                                       UseReel(*place, piece);
                                   }
                               });
    return true;
}

void EquipmentAppraisalManager::UseReel(const ThingPlace& reel, const ThingPlace& piece)
{
    const Thing *scroll = FindThing(reel), *thing = FindThing(piece);
    const char* ofThing = CheckTarget(thing);
    // CheckTarget refuses null, so it must come before CheckReel, which dereferences the thing.
    // Its result is kept to choose whose name the text gets: the piece's when the target is wrong,
    // the reel's otherwise.
    if (const char* why = ofThing ? ofThing : CheckReel(*scroll, *thing))
    {
        Refuse(why, ofThing ? thing : scroll);
        return;
    }
    Hold(ReelSlot, std::array{reel, piece});
    Ask(ReelRequest{reel, piece});
}

// Pieces that were held only for the answer are free.
void EquipmentAppraisalManager::StopWaiting()
{
    // Both slots are emptied without asking which request was under way. PieceSlot is left alone,
    // so the piece in the window is not taken out here.
    Remove(AllSlot);
    Remove(ReelSlot);
    WorkService::StopWaiting();
}

void EquipmentAppraisalManager::OnAppraised(const AppraisalAnswer& answer)
{
    if (!Settle())
    {
        return;
    }
    const std::vector<ThingPlace>& pieces = answer.Pieces.Places;
    if (!answer.IsDone)
    {
        // The list may be empty, and back() needs an element. A failure names just the last piece,
        // while a success names each of them.
        TellOf(pieces.empty() ? nullptr : FindThing(pieces.back()), "EAR_-1");
        return;
    }
    for (const ThingPlace& piece : pieces)
    {
        TellOf(FindThing(piece), "EAR_1");
    }
    Remove(PieceSlot);
}

void EquipmentAppraisalManager::OnReelUsed(const ReelAnswer& answer)
{
    if (Settle())
    {
        TellOf(FindThing(answer.Piece), answer.IsDone ? "EAR_1" : "EAR_-1");
    }
}
