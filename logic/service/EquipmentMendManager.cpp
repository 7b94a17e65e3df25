/*
 * Mends equipment for money, either one piece or all that the player wears. The cost comes from
 * the lost durability and is worked out by the same function for both. Requests go straight to
 * ThingContainers, which gets the places to lock along with them; the handlers of the answers free
 * those places again. Both ways need an NPC, and 0 stands for none.
 */
#include "logic/service/EquipmentMendManager.h"

#include "core/message/TellPlayer.h"
#include "logic/thing/CurrencyManager.h"

#include <algorithm>

namespace
{
constexpr const char *TooPoor = "ME_MendError_2", *NothingToMend = "ME_MendError_3", *Mended = "ME_MendSucceed";

// Of what he wears.
struct WornPieces
{
    std::vector<ThingPlace> Places; // of all that can wear off
    bool IsAnyDamaged = false, IsAnyLocked = false;
};

bool IsDamaged(const Equipment& piece)
{
    const EquipmentRecord& record = piece.GetHead();
    return record.CurrentDurable < record.MaxDurable;
}

template <typename Call>
void ForEachWorn(Call call)
{
    ThingContainers::Instance()
        .Get(ContainerType::Worn)
        .ForEachThing(
            [&](const ThingPlace& place, const Thing& thing)
            {
                const Equipment* piece = thing.AsEquipment();
                if (piece && piece->HasDurability())
                {
                    call(place, *piece);
                }
            });
}

WornPieces FindWorn()
{
    WornPieces worn;
    ForEachWorn(
        [&](const ThingPlace& place, const Equipment& piece)
        {
            // Undamaged pieces are listed too, so MendAll locks all worn pieces with durability
            // and OnAllMended frees the same kind.
            worn.Places.push_back(place);
            worn.IsAnyDamaged |= IsDamaged(piece);
            worn.IsAnyLocked |= piece.IsLocked();
        });
    return worn;
}

bool CanPay(uint32_t price)
{
    return CurrencyManager::Instance().CanPay(price, PaymentMode::Mending);
}

// Null when it can be mended.
const char* CheckMend(const Equipment& piece)
{
    return !IsDamaged(piece) ? NothingToMend : CanPay(EquipmentMendManager::GetMendCost(piece)) ? nullptr : TooPoor;
}

double GetExactCost(const Equipment& piece)
{
    const EquipmentRecord& record = piece.GetHead();
    const int32_t loss = std::max(record.MaxDurable - record.CurrentDurable, 0);
    // A piece at 40 of 100 with a MendRadix of 2.5 costs 60 * 2.5 = 150. The clamp keeps the
    // result within what the later casts to uint32_t can take.
    return std::clamp(loss * double(piece.GetAttributes().MendRadix), 0.0, double(CurrencyManager::MostMoney));
}
}

void EquipmentMendManager::SetUp()
{
    Receive(&EquipmentMendManager::OnMended);
    Receive(&EquipmentMendManager::OnAllMended);
}

float EquipmentMendManager::GetCondition(const Equipment& piece)
{
    const EquipmentRecord& record = piece.GetHead();
    // The cast makes 30 of 120 come out as 0.25 and not as 0. A maximum of 0 is caught, as it
    // would divide by zero.
    return record.MaxDurable ? float(record.CurrentDurable) / record.MaxDurable : 0;
}

uint32_t EquipmentMendManager::GetMendCost(const Equipment& piece)
{
    return uint32_t(GetExactCost(piece));
}

// Whole coins, piece by piece, as the server counts.
uint32_t EquipmentMendManager::GetMendAllCost() const
{
    uint32_t cost = 0;
    // The cast drops the fraction after each piece, not once at the end: two pieces of 7.5 give 7
    // and then 14, where a plain sum would give 15. The cap is applied before the cast.
    ForEachWorn([&](const ThingPlace&, const Equipment& piece)
                { cost = uint32_t(std::min(cost + GetExactCost(piece), double(CurrencyManager::MostMoney))); });
    return cost;
}

void EquipmentMendManager::MendOne(uint32_t npc, const ThingPlace& place)
{
    const Thing* thing = FindThing(place);
    const Equipment* piece = thing ? thing->AsEquipment() : nullptr;
    // These cases end without a text; the player reads a reason only from CheckMend.
    if (!piece || piece->IsLocked() || IsStorage(place.Container) || npc == 0)
    {
        return;
    }
    if (const char* why = CheckMend(*piece))
    {
        TellPlayer(why);
        return;
    }
    ThingContainers::Instance().Ask(MendRequest{place, npc}, ThingLockState::Mend, {place});
}

bool EquipmentMendManager::CanMendAll() const
{
    const WornPieces worn = FindWorn();
    // The locked piece need not be the damaged one: one of each is enough to stop, without a text.
    // If nothing is damaged, a lock does not matter and he reads that there is nothing to mend.
    if (worn.IsAnyDamaged && worn.IsAnyLocked)
    {
        return false; // until something else has been done with it
    }
    const char* why = !worn.IsAnyDamaged ? NothingToMend : CanPay(GetMendAllCost()) ? nullptr : TooPoor;
    if (why)
    {
        TellPlayer(why);
    }
    return !why;
}

void EquipmentMendManager::MendAll(uint32_t npc)
{
    if (npc != 0 && CanMendAll())
    {
        ThingContainers::Instance().Ask(MendAllRequest{npc}, ThingLockState::Mend, FindWorn().Places);
    }
}

void EquipmentMendManager::OnMended(const MendAnswer& answer)
{
    // Freed before the result is looked at, or a failed mending would leave the piece locked.
    ThingContainers::Instance().Free(answer.Thing, ThingLockState::Mend);
    if (answer.IsDone)
    {
        TellPlayer(Mended);
    }
}

void EquipmentMendManager::OnAllMended(const MendAllAnswer& answer)
{
    // The places are gathered anew by the function that chose them for the request, and are freed
    // after a failure too.
    for (const ThingPlace& place : FindWorn().Places)
    {
        ThingContainers::Instance().Free(place, ThingLockState::Mend);
    }
    if (answer.IsDone)
    {
        TellPlayer(Mended);
    }
}
