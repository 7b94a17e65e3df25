#pragma once

#include "core/message/RecordReceiver.h"
#include "Lib_Base/Inc/GameManager.h"
#include "Lib_Base/Inc/Singleton.h"
#include "logic/trade/GoodsList.h"

class IMallEvent : public virtual ListenerBase
{
public:
    // The player sees what a mall has, or no longer. He sees something new when it is open already.
    virtual void OnMallOpened(MallType mall, bool isOpen) = 0;

protected:
    ~IMallEvent() = default;
};

// Both malls, where the player buys wherever he is. He sees one of them at a time.
class MallManager final : public GameManager, public RecordReceiver, public Singleton<MallManager>
{
public:
    void SetUp() override;

    void AddListener(IMallEvent* listener) { Listeners.Add(listener); }

    // In place of the other one, as soon as the server has said what it has.
    void Open(MallType mall);
    void Close(MallType mall);
    // What the buttons outside of the malls do.
    void Toggle() { IsOpen ? Close(Wanted) : Open(MallType::Common); }

    const GoodsList& GetGoods(MallType mall) const;

    // The player reads why not.
    bool CheckBuy(MallType mall, const GoodsKey& key, uint32_t count) const;
    void Buy(MallType mall, const GoodsKey& key, uint32_t count);
    // The piece of equipment to try on; null, and he reads why, for all that does not fit him.
    const Equipment* FindPieceToTry(MallType mall, const std::optional<GoodsKey>& key) const;

private:
    GoodsList* FindList(MallType mall);
    void RequestList(MallType mall);
    void ShowMall();
    void OnGoods(const MallGoods& part);
    void OnVersion(const MallVersion& version);
    void OnBought(const MallPurchase& purchase);

    std::array<GoodsList, 2> Lists;
    MallType Wanted = MallType::None; // from his click on
    bool IsOpen = false;              // he sees it; before, it is on its way
    Register<IMallEvent> Listeners;
};
