#pragma once

#include "practice/server/Area.h"
#include "records/AuctionRecords.h"

#include <deque>

// Lots of others, and those of the player, which somebody buys after a while.
class PracticeAuction final : public PracticeArea
{
public:
    explicit PracticeAuction(PracticeField& field);

    void OnRemembered(uint64_t asleep) override;
    void OnPlayerCame() override; // to his map

    // Somebody does, if it is still for sale. It happens by itself after a while.
    void BuyFromPlayer(const AuctionLotKey& key);

private:
    struct Lot
    {
        void Pass(auto& fields) { fields(Key, Thing, Price, Seconds, Seller, Role, Status); }

        AuctionLotKey Key;
        ThingRecord Thing;
        uint32_t Price = 0, Seconds = 0;
        std::u16string Seller;
        uint32_t Role = 0; // of the seller, when a player is one
        AuctionLotStatus Status = AuctionLotStatus::OnSale;
    };

    void OnSaleWanted(const AuctionSaleRequest& request);
    void OnBuyerCame(const AuctionBuyRequest& request);
    void OnStopWanted(const AuctionStopRequest& request);
    void OnLotWanted(const RetrieveLotRequest& request);
    void OnMoneyWanted(const CollectMoneyRequest& request);
    void Search(const AuctionSearchRequest& request);
    void Turn(const AuctionPageRequest& request) { TellPage(request.Page); }

    void AddOthers();
    Lot& Add(const ThingRecord& thing, uint32_t price, uint32_t seconds, const std::u16string& seller, uint32_t role);
    // Null for a lot that there is not, and for one of somebody else.
    Lot* FindOwn(const AuctionLotKey& key);
    void Remove(const Lot& lot);
    bool Sell(const AuctionSaleRequest& request);
    uint32_t Buy(const AuctionLotKey& key);
    uint32_t Stop(const AuctionLotKey& key);
    bool GiveBack(Lot& lot);
    bool PayOut(Lot& lot);
    void TellPage(uint32_t page);
    template <typename Notice>
    void TellOwn(const Lot& lot);

    std::deque<Lot> Lots;
    std::vector<AuctionLotKey> Found; // by the last search
    uint32_t Told = 0;                // the player who knows his lots
};
