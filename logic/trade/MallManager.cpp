/*
 * Runs the malls: fetches their goods, opens and closes them for the listeners, and checks and
 * sends purchases. Open asks only for the version when a whole list is kept, otherwise for the
 * list itself; OnVersion and OnGoods then lead to ShowMall. Wanted is the mall that the player has
 * chosen, IsOpen whether the listeners have been told that it is open, and answers for another
 * mall do not open anything.
 */
#include "logic/trade/MallManager.h"

#include "core/message/SendRecord.h"
#include "core/message/TellPlayer.h"
#include "Lib_Base/Inc/Format.h"
#include "logic/bag/BagManage.h"
#include "logic/thing/ThingAttributeManager.h"
#include "logic/world/map/MapManager.h"
#include "logic/world/object/GameObjectManager.h"

namespace
{
// In the order of the records, from 1 on. Each has a text for those who have too little of it.
constexpr std::array Currencies{Currency::Money, Currency::BindMoney, Currency::Crystal, Currency::BindCrystal};

// The numbers of texts, "MallError_5" and so on.
enum MallError
{
    None = 0,
    TooPoor = 1, // up to 4, as the currencies
    BagFull = 5,
    NotHere = 6,
    NoSuchGoods = 20,
    NotEquipment = 21,
    WrongClass = 22,
    WrongRace = 23,
    WrongSex = 24
};

// Shows the text of an error, if there is one, so that a check can report and return its result in
// one call.
bool Accept(int error)
{
    if (error != None)
    {
        TellPlayer(Format("MallError_%d", error));
    }
    return error == None;
}

int FindBuyError(const Goods* goods, uint32_t count)
{
    constexpr int32_t prologue = 99; // its map
    if (MapManager::Instance().GetCurMapID() == prologue)
    {
        return NotHere;
    }
    if (!goods)
    {
        return NoSuchGoods;
    }
    // Multiplied in 64 bits, as price times count can exceed 32.
    if (!CurrencyManager::Instance().CanPay(uint64_t(goods->Price) * count, goods->PaidWith))
    {
        // Crystal stands at index 2, so too few of them give 1 + 2 = 3, "MallError_3".
        return TooPoor + int(std::ranges::find(Currencies, goods->PaidWith) - Currencies.begin());
    }
    // The count is of purchases, not pieces: 3 of a sample of 20 need room for 60.
    return BagManage::Instance().HasRoomFor(*goods->Sample, count * goods->Sample->GetCount()) ? None : BagFull;
}

int FindTryError(const Equipment* piece)
{
    if (!piece)
    {
        return NotEquipment;
    }
    const RoleLook& look = GetMainPlayer().GetLook();
    const EquipBaseAttribute& needs = piece->GetAttributes();
    // These are sets of bits, and one in common is enough. The first that has none decides the
    // text.
    return !(look.Job & needs.CharacterClass) ? WrongClass
           : !(look.Race & needs.Race)        ? WrongRace
           : !(look.Sex & needs.Sex)          ? WrongSex
                                              : None;
}
}

void MallManager::SetUp()
{
    Receive(&MallManager::OnGoods);
    Receive(&MallManager::OnVersion);
    Receive(&MallManager::OnBought);
}

GoodsList* MallManager::FindList(MallType mall)
{
    // Malls count from 1; a 0 wraps to a huge index and gives null.
    const size_t index = size_t(mall) - 1;
    return index < Lists.size() ? &Lists[index] : nullptr;
}

const GoodsList& MallManager::GetGoods(MallType mall) const
{
    // Unlike FindList, this throws for a mall that has no list.
    return Lists.at(size_t(mall) - 1);
}

void MallManager::Open(MallType mall)
{
    // The earlier mall is closed first, while Wanted still names it, so that its listeners hear of
    // it.
    Close(Wanted);
    Wanted = mall;
    GetGoods(mall).IsWhole() ? SendRecord(MallVersionRequest{mall}) : RequestList(mall);
}

void MallManager::Close(MallType mall)
{
    if (mall != Wanted)
    {
        return; // the player has gone on to the other one
    }
    // An answer that arrives after this no longer opens the mall.
    Wanted = MallType::None;
    // A mall closed before its goods came was never announced, so nobody is told. IsOpen is
    // already false when the listeners run.
    if (std::exchange(IsOpen, false))
    {
        Listeners.Notify([=](IMallEvent& listener) { listener.OnMallOpened(mall, false); });
    }
}

void MallManager::RequestList(MallType mall)
{
    // Both callers have been through GetGoods with this mall, so the pointer is not null here.
    if (FindList(mall)->Await())
    {
        SendRecord(MallGoodsRequest{mall});
    }
}

void MallManager::ShowMall()
{
    IsOpen = true;
    // The mall is copied, so a listener that changes Wanted does not alter what the next one
    // hears.
    Listeners.Notify([mall = Wanted](IMallEvent& listener) { listener.OnMallOpened(mall, true); });
}

void MallManager::OnGoods(const MallGoods& part)
{
    GoodsList* goods = FindList(part.Mall);
    if (goods && goods->IsWhole() && !IsOpen && part.Mall == Wanted)
    {
        // Without a request under way, Add would refuse the parts.
        goods->Await(); // asked for its version, the server may also say all of it again
    }
    const bool isWhole = goods && goods->Add({.Version = part.Version,
                                              .Tab = part.Tab,
                                              .Entries = MakeGoods(part.Page, Currencies),
                                              .IsLast = part.IsLast,
                                              .First = part.First,
                                              .IsDamaged = part.Page.Lost != 0});
    // The list of another mall is still kept for later. If this one is open already, the listeners
    // are told again and can show the new goods.
    if (isWhole && part.Mall == Wanted)
    {
        ShowMall();
    }
}

// The server may also say it while he looks: what he sees is out of date then.
void MallManager::OnVersion(const MallVersion& version)
{
    if (version.Mall != Wanted || Wanted == MallType::None)
    {
        return;
    }
    const GoodsList& goods = GetGoods(Wanted);
    // An open mall stays open with its old goods until the new list is whole.
    if (!goods.IsWhole() || goods.GetVersion() != version.Version)
    {
        RequestList(Wanted);
    }
    else if (!IsOpen)
    {
        ShowMall();
    }
}

bool MallManager::CheckBuy(MallType mall, const GoodsKey& key, uint32_t count) const
{
    return Accept(FindBuyError(GetGoods(mall).Find(key), count));
}

void MallManager::Buy(MallType mall, const GoodsKey& key, uint32_t count)
{
    // The record holds the count in 16 bits, so a larger one has to be stopped before the cast.
    if (count != 0 && count <= UINT16_MAX && CheckBuy(mall, key, count))
    {
        // The index fits as well: Find has just matched it, and a list takes no more than 10,000
        // goods.
        SendRecord(MallBuyRequest{mall, GetGoods(mall).GetVersion(), key.Tab, uint16_t(key.Index), uint16_t(count)});
    }
}

const Equipment* MallManager::FindPieceToTry(MallType mall, const std::optional<GoodsKey>& key) const
{
    const Goods* goods = key ? GetGoods(mall).Find(*key) : nullptr;
    const Equipment* piece = goods ? goods->Sample->AsEquipment() : nullptr;
    // No key and goods that have changed meanwhile give the same text. The piece belongs to the
    // list's sample, so it should not be kept beyond the next list.
    return Accept(goods ? FindTryError(piece) : NoSuchGoods) ? piece : nullptr;
}

void MallManager::OnBought(const MallPurchase& purchase)
{
    // Only the message is made here; the list of goods stays as it is.
    TellPlayer("MallBuyingSuccess", {{u"{%Thing}", ThingAttributeManager::Instance().GetThingName(purchase.Thing)},
                                     {u"{%Count}", Format(u"%u", purchase.Count)}});
}
