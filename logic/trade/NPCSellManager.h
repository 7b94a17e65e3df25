#pragma once

#include "core/message/RecordReceiver.h"
#include "Lib_Base/Inc/GameManager.h"
#include "Lib_Base/Inc/Singleton.h"
#include "logic/talk/NPCTalkManager.h"
#include "logic/talk/NpcVisit.h"
#include "logic/trade/GoodsList.h"
#include "records/ContainerRecords.h"

#include <deque>

// The player reads what he has got for it.
void TellSold(const std::u16string& name, uint32_t count, uint64_t price, Currency currency);

class INPCSellEvent : public virtual ListenerBase
{
public:
    // The player sees what a merchant has, or no longer.
    virtual void OnShopOpened(bool isOpen) = 0;
    // What he has sold, and can have back.
    virtual void OnBuyBackChanged() = 0;

protected:
    ~INPCSellEvent() = default;
};

// Merchants among the NPCs. What the player sells them, they keep for a while: the last six things can be bought back.
class NPCSellManager final : public GameManager,
                             public RecordReceiver,
                             public INPCTalkInjector,
                             public Singleton<NPCSellManager>
{
public:
    void SetUp() override;
    void Release() override;

    void AddListener(INPCSellEvent* listener) { Listeners.Add(listener); }

    void Close();
    uint32_t GetNpc() const { return IsOpen ? Visit.GetNpc() : 0; }
    // Of the merchant whom he is with; an empty one without him.
    const GoodsList& GetGoods() const;
    // The latest at the end. Null for what the tables do not have.
    const std::deque<std::unique_ptr<const Thing>>& GetBuyBackList() const { return BuyBackList; }

    // The player reads why not.
    void Buy(const GoodsKey& key, uint32_t count);
    void Sell(const ThingPlace& place); // the whole stack
    void BuyBack(size_t index);

private:
    std::vector<NPCTalkEntry> GetTalkEntries(uint32_t npc, uint32_t services) override;
    void OnTalkEntrySelected(uint32_t npc, uint32_t entry) override;

    void RequestList(uint32_t npc);
    void OpenShop(uint32_t npc);
    void OnGoods(const ShopGoods& part);
    void OnVersion(const ShopVersion& version);
    void OnBought(const ShopPurchase& purchase);
    void OnSold(const ShopSale& sale);
    void OnSaleAnswer(const ShopSellAnswer& answer);

    void OnAdded(const ThingAdded& added);
    void OnRemoved(const ThingRemoved& removed);
    void OnContent(const ContainerContent& content);
    void TellBuyBack();

    std::map<uint32_t, GoodsList> Shops; // by NPC
    std::deque<std::unique_ptr<const Thing>> BuyBackList;
    // Things on their way into that list or out of it, since when. Until all have arrived, the server may count them
    // differently, and would give back another one.
    std::map<ThingPlace, uint64_t> BuyBackMoves;
    uint64_t LastBuyBack = 0; // when
    NpcVisit Visit{[this] { Close(); }};
    bool IsOpen = false; // he sees it; before, it is on its way
    Register<INPCSellEvent> Listeners;
};
