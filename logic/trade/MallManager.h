#pragma once

#include "core/message/RecordReceiver.h"
#include "Lib_Base/Inc/GameManager.h"
#include "Lib_Base/Inc/Singleton.h"
#include "logic/trade/GoodsRecords.h"

// As records number them.
enum class MallType : uint8_t
{
    None = 0,
    Common = 1, // mostly for money
    Welfare = 2 // for crystals
};

class IMallEvent : public virtual ListenerBase
{
public:
    // The player sees what a mall has, or no longer. He sees something new when it is open already.
    virtual void OnMallOpened(MallType mall, bool isOpen) = 0;

protected:
    ~IMallEvent() = default;
};

// A part of what a mall has.
struct MallGoodsNotice : GoodsRecord
{
    static constexpr uint16_t Identifier = 25302;
    explicit MallGoodsNotice(ByteReader& reader);
    MallType Mall;
    uint16_t First; // the number of its first entry in the tab
};

struct MallVersion
{
    static constexpr uint16_t Identifier = 25300;
    explicit MallVersion(ByteReader& reader)
    {
        reader.Skip(4);
        Mall = reader.Read<MallType>();
        reader.Skip(3);
        Version = uint16_t(reader.Read<uint32_t>()); // the lists have no more of it
    }
    MallType Mall;
    uint16_t Version;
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
    // What he can try on; null for everything else.
    const Equipment* FindPieceToTry(MallType mall, const std::optional<GoodsKey>& key) const;

private:
    GoodsList* FindList(MallType mall);
    void RequestList(MallType mall);
    void ShowMall();
    void OnGoods(const MallGoodsNotice& notice);
    void OnVersion(const MallVersion& version);
    void OnBought(const SaleNotice<25304>& notice);

    std::array<GoodsList, 2> Lists;
    MallType Wanted = MallType::None; // from his click on
    bool IsOpen = false;              // he sees it; before, it is on its way
    Register<IMallEvent> Listeners;
};
