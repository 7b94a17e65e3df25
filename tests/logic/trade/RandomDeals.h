/*
 * Makes random moves in trades, stalls, malls and the auction, and answers the requests that come
 * of them with refusals. A call of Deal does one small step, so a window that one call opens is
 * used by later ones. What was seen in a stall or at the auction stays in SeenInStall and SeenLot
 * between calls, and a purchase may therefore aim at something that has changed or gone since.
 * RefuseDeal is the server's side: it finds the type of a request and sends the matching answer.
 */
#pragma once

#include "core/message/MessageBox.h"
#include "logic/pet/PetSysManager.h"
#include "logic/trade/AuctionManager.h"
#include "logic/trade/CurrencyConversionMgr.h"
#include "logic/trade/MallManager.h"
#include "logic/trade/stall/StallManager.h"
#include "logic/trade/TradeManager.h"
#include "records/StallRecords.h"
#include "tests/logic/thing/RandomThings.h"
#include "UILogic/trade/StallProviderUI.h"

// Trades with other players, stalls, malls and the auction, in any order and at once. What the player wants is what he
// has seen some time before.
class RandomDeals : public RandomThings
{
protected:
    // When Mei is farther away than Near and nothing is open that would hold the hero, the whole
    // step goes into moving him or her together again.
    void Deal()
    {
        const GameObject* mei = GameObjectManager::Instance().FindProxyPlayerByName(u"Mei");
        if (mei && GetGroundDistance(*mei, GetMainPlayer()) > Near && !IsDealing())
        {
            World->MovePlayer(1, Amid);
            return;
        }
        // Of seven choices, two trade with Mei, two go to the auction, and the own stall, her
        // stall and the mall get one each.
        switch (Any(7))
        {
        case 0:
        case 1: TradeWithMei(); break;
        case 2: KeepStall(); break;
        case 3: mei ? LookAtStall(mei->GetId()) : void(); break;
        case 4: BuyInMall(); break;
        default: BidAtAuction(); break;
        }
    }
    // With somebody who would not follow him.
    static bool IsDealing() { return TradeManager::Instance().IsOpen() || StallManager::Instance().GetOwn().IsOpen(); }
    // For a player who has fallen and cannot close a window.
    static void EndDeals()
    {
        // None of these is asked first whether it is open.
        StallProviderUI::Instance().Hide();
        StallManager::Instance().GetOwn().Close();
        TradeManager::Instance().Cancel();
        AuctionManager::Instance().Close();
    }

    // False for a request of another kind. Some are answered only by what happens.
    bool RefuseDeal(const NetMessage& request)
    {
        // The plus turns each lambda into a function pointer. Refuse deduces the types of request
        // and answer from that pointer, which it could not do from the lambda itself.
        Refuse(
            request,
            +[](const ConversionRequest& asked) {
                return ConversionAnswer{false, asked.Crystals};
            });
        // An answer made without arguments, here and below, relies on its default values to
        // refuse.
        Refuse(
            request, +[](const AuctionSaleRequest&) { return LotOffered(); });
        Refuse(
            request, +[](const AuctionBuyRequest&) { return LotBought(); });
        Refuse(
            request, +[](const AuctionStopRequest&) { return LotStopped(); });
        Refuse(
            request, +[](const RetrieveLotRequest&) { return LotRetrieved(); });
        Refuse(
            request, +[](const CollectMoneyRequest&) { return MoneyCollected(); });
        Refuse(
            request, +[](const OpenStallRequest&)
                     { return StallOpened{.Name = {}, .Result = StallOpened::NotNow, .Entries = {}}; });
        Refuse(
            request, +[](const PutIntoStallRequest&) { return StallThingPut(); });
        Refuse(
            request, +[](const TakeFromStallRequest&) { return StallThingTaken(); });
        Refuse(
            request, +[](const StallPriceRequest&) { return StallPriceChanged(); });
        Refuse(
            request,
            +[](const BuyFromStallRequest& asked) {
                return StallPurchase{asked.Owner, StallPurchase::Gone};
            });
        // A request to trade is refused with the invitation record, which goes back to the asker
        // with a result in it.
        Refuse(
            request,
            +[](const TradeRequest& asked) {
                return TradeInvitation{asked.Asker, asked.Asked, TradeInvitation::Result::Refused};
            });
        Refuse(
            request,
            +[](const OfferThingRequest& asked) {
                return TradeThingAnswer{asked.Place, asked.Slot, TradeResult::Refused};
            });
        Refuse(
            request,
            +[](const TakeThingBackRequest& asked) {
                return TradeRemovalAnswer{asked.Slot, TradeResult::Refused};
            });
        Refuse(
            request,
            +[](const OfferMoneyRequest& asked) {
                return TradeMoneyAnswer{asked.Amount, TradeResult::Refused};
            });
        Refuse(
            request,
            +[](const OfferPetRequest& asked) {
                return PetOffered{false, asked.Slot, asked.Pet};
            });
        Refuse(
            request,
            +[](const TakePetBackRequest& asked) {
                return PetTakenBack{false, asked.Slot, asked.Pet};
            });
        // True even when nothing was sent, as for a request that has no refusal above. It tells
        // the caller whose request it was, not that it was answered.
        return IsDeal(request.GetIdentifier());
    }
    // Both ends of each range belong to it: 22411 is a deal, 22412 is not. A new kind of request
    // needs its identifier in here, or RefuseDeal returns false for it.
    static bool IsDeal(uint16_t identifier)
    {
        return identifier == 21590 || (identifier >= 22400 && identifier <= 22411) ||
               (identifier >= 23100 && identifier <= 23123) || (identifier >= 24100 && identifier <= 24116) ||
               (identifier >= 25300 && identifier <= 25304);
    }

private:
    // The distance at which a trade can still be asked for: the trade tests let 8 pass and refuse
    // 8.01.
    static constexpr float Near = 8;

    // Nothing happens when the request is of another kind.
    template <typename Request, typename Answer>
    void Refuse(const NetMessage& request, Answer (*refuse)(const Request&))
    {
        if (const Request* asked = request.As<Request>())
        {
            Server.Send(refuse(*asked));
        }
    }

    // Of the player, who calls back the one that is out: it could not be given away.
    uint32_t AnyPet()
    {
        const std::vector<Ref<PetData>>& pets = PetSysManager::Instance().GetPetList();
        PetSysManager::Instance().RequestRecall();
        // 0 means that he has no pet. The check comes first because there is nothing to choose
        // from in an empty list.
        return pets.empty() ? 0 : pets[Any(uint32_t(pets.size()))]->Id;
    }

    void TradeWithMei()
    {
        TradeManager& trade = TradeManager::Instance();
        if (!trade.IsOpen())
        {
            Any(4) == 0 ? trade.Accept() : trade.RequestTrade(u"Mei");
            return;
        }
        // Eight of twenty choices confirm, and four offer materials. Trade.Cancel comes once in a
        // hundred steps (1/20 of 1/5), so an open trade has time to get to its end.
        switch (Any(20))
        {
        case 0: Any(5) == 0 ? trade.Cancel() : trade.Refuse(); break;
        case 1:
        // Any(6) can also give 5, one past the last slot; Any(4) for pets gives 3 in the same way.
        case 2: trade.Remove(int32_t(Any(6))); break;
        case 3: trade.Put(AnyPlace(), int32_t(Any(6))); break;
        case 4:
        case 5:
        case 6:
        case 7: trade.Put(AnyPlaceOf(AnyMaterial()), trade.FindFreeSlot()); break;
        case 8: trade.PutPet(AnyPet()); break;
        case 9: Any(3) == 0 ? trade.RemovePet(Any(4)) : trade.PutPet(AnyPet()); break;
        case 10:
        // The inner choice sets the bound, the outer one the amount: no money at all, up to 1'999,
        // or up to 1'999'999, which may be more than he has.
        case 11: trade.Lock(Any(AnyOf({1u, 2000u, 2'000'000u}))); break;
        default: trade.Confirm(); break;
        }
    }

    void KeepStall()
    {
        OwnStall& stall = StallManager::Instance().GetOwn();
        // Half of the time one of the first three cells, so that steps meet in the same cell often
        // enough to change or remove what an earlier one put there.
        const auto cell = int32_t(Any(AnyOf({3u, 26u})));
        // Null for an empty cell, and then there is nothing to change or remove.
        const StallEntry* entry = stall.GetData().Get(cell);
        const OwnStall::Offer offer = {Any(5), Any(300)};
        switch (Any(12))
        {
        case 0: entry ? stall.ChangeOffer(cell, entry->Number, offer) : void(); break;
        case 1: entry ? stall.Remove(cell, entry->Number) : void(); break;
        case 2: stall.Rename(AnyOf<std::u16string>({u"", u"{gems|1}", u"Cheap", std::u16string(60, u'w')})); break;
        case 3: Any(4) == 0 ? stall.Close() : void(); break;
        case 4: StallProviderUI::Instance().Toggle(); break;
        case 5:
        case 6: stall.Open(stall.GetName()); break;
        case 7: stall.PutPet(AnyPet(), Any(300)); break;
        default: stall.Put(AnyPlaceOf(AnyMaterial()), cell, offer); break;
        }
    }

    void LookAtStall(uint32_t owner)
    {
        VisitedStall& stall = StallManager::Instance().GetVisited();
        // Owner 0 means that he looks at no stall yet. This call just visits, and the ones after
        // it look and buy.
        if (stall.GetOwner() == 0)
        {
            stall.Visit(owner);
            return;
        }
        const StallEntry* entry = stall.GetData().Get(AnyOf({int32_t(Any(6)), StallData::FirstPet}));
        // Renewed about every second time that there is an entry. Otherwise the old copy stays,
        // and Buy gets what he saw earlier.
        SeenInStall = entry && Any(2) == 0 ? *entry : SeenInStall;
        // Count 0 is the state before he has seen anything.
        SeenInStall.Count != 0 ? stall.Buy(SeenInStall, Any(4)) : void();
    }

    void BuyInMall()
    {
        MallManager& malls = MallManager::Instance();
        const auto mall = AnyOf({MallType::Common, MallType::Welfare});
        const auto tab = uint8_t(1 + Any(3));
        const std::span<const Goods> goods = malls.GetGoods(mall).GetGoods(tab);
        // Also keeps the choice below from an empty list.
        if (goods.empty() || Any(10) == 0)
        {
            malls.Open(mall);
            return;
        }
        const Goods& wanted = goods[Any(uint32_t(goods.size()))];
        // The count is below 3 or below 70'000, and the latter can be more than 16 bits hold.
        Any(6) == 0 ? CurrencyConversionMgr::Instance().Convert(Any(20))
                    : malls.Buy(mall, {tab, wanted.Index, wanted.Sample->GetId(), wanted.Price, wanted.PaidWith},
                                Any(AnyOf({3u, 70'000u})));
    }

    void BidAtAuction()
    {
        AuctionManager& auction = AuctionManager::Instance();
        if (auction.GetWindow() == WorkService::NoWindow)
        {
            Visit("Keeper", auction, AuctionManager::House);
            return;
        }
        const std::span<const AuctionLot> found = auction.GetStore().GetResults();
        // A copy, so it stays usable after the results of another search have replaced these.
        SeenLot = found.empty() || Any(2) == 0 ? SeenLot : found[Any(uint32_t(found.size()))];
        // Null while the sale slot is empty. The default case then puts something in, and a later
        // call offers it for sale.
        const Thing* thing = auction.GetThing(AuctionManager::SaleSlot);
        switch (Any(10))
        {
        case 0: auction.Search({.Name = {}, .Kind = uint8_t(Any(3)), .HighestLevel = 99}); break;
        case 1: auction.RequestPage(1 + Any(4)); break;
        case 2:
        case 3: auction.Buy(SeenLot); break;
        case 4:
        case 5:
        case 6: LookAfterLot(); break;
        default:
            thing ? auction.Sell({thing->GetNumber(), Any(5), uint8_t(1 + Any(2)), Any(2000)})
                  : void(auction.Put(AnyPlaceOf(AnyMaterial()), AuctionManager::SaleSlot));
            break;
        }
    }
    void LookAfterLot()
    {
        AuctionManager& auction = AuctionManager::Instance();
        const std::vector<AuctionLot> own = auction.GetStore().GetOwnLots();
        // Without lots of his own he tries it with the one he saw last, which may be somebody
        // else's or still the empty default.
        const AuctionLot lot = own.empty() ? SeenLot : own[Any(uint32_t(own.size()))];
        switch (Any(3))
        {
        case 0: auction.StopSale(lot.Key); break;
        case 1: auction.Retrieve(lot.Key); break;
        default: auction.CollectMoney(lot.Key); break;
        }
    }

    StallEntry SeenInStall;
    AuctionLot SeenLot;
};
