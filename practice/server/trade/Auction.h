#pragma once

#include "core/message/NetMessage.h"
#include "logic/trade/AuctionStore.h"

#include <deque>

class PracticeField;

// Lots of others, and those of the player, which somebody buys after a while.
class PracticeAuction
{
public:
    explicit PracticeAuction(PracticeField& field);

    void OnPlayerCame(); // to his map

    // What the game asks.
    static constexpr uint16_t Requests[] = {22400, 22401, 22402, 22403, 22404, 22408, 22409};
    void OnRequest(const NetMessage& request);

    // Somebody does, if it is still for sale. It happens by itself after a while.
    void BuyFromPlayer(const AuctionLotKey& key);

private:
    struct Lot
    {
        AuctionLotKey Key;
        ThingRecord Thing;
        uint32_t Price, Seconds;
        std::u16string Seller;
        uint32_t Role = 0; // of the seller, when a player is one
        AuctionLotStatus Status = AuctionLotStatus::OnSale;
    };

    Lot& Add(const ThingRecord& thing, uint32_t price, uint32_t seconds, const std::u16string& seller, uint32_t role);
    // Null for a lot that there is not, and for one of somebody else.
    Lot* FindOwn(ByteReader& request);
    void Remove(const Lot& lot);
    bool Sell(ByteReader& request);
    uint32_t Buy(const AuctionLotKey& key);
    uint32_t Stop(const AuctionLotKey& key);
    bool GiveBack(Lot& lot);
    bool PayOut(Lot& lot);
    void Search(ByteReader& request);
    void TellPage(uint32_t page);
    void TellOwn(uint16_t identifier, const Lot& lot);

    PracticeField& Field;
    std::deque<Lot> Lots;
    std::vector<AuctionLotKey> Found; // by the last search
    uint32_t Told = 0;                // the player who knows his lots
};
