/*
 * Gives tests of NPC services their tools: filling the bag, putting things into a window, pressing
 * its buttons, and reading texts and locks. Carry changes the server's bag and waits for the
 * client's; Fill, Press and ExpectTold then act and read as a player would. Keep, TakeKept and
 * Answer let a test hold back a request and decide when it is answered. The server's handler
 * writes Kept, so the test pauses the server whenever it takes or looks at it there.
 */
#pragma once

#include "core/message/MessageBox.h"
#include "logic/service/WorkService.h"
#include "platform/VirtualKeys.h"
#include "practice/server/Services.h"
#include "practice/server/things/Things.h"
#include "tests/UILogic/service/ServiceGame.h"
#include "UILogic/bag/ItemBagsUI.h"

// An NPC works on the player's things.
class WorkGame : public ServiceGame
{
protected:
    static constexpr UI::GUIPoint Ground{650, 60}; // outside of all windows

    // Things in the bag from its first slot on, and nothing after them.
    void Carry(const std::vector<ThingRecord>& things)
    {
        // Slots behind the things are touched just where something lies. The list has to fit into
        // the bag and must not end with an empty record, since GetBag stops at the last filled
        // slot and the wait would not be met.
        const int32_t slots = ThingContainers::Instance().Get(ContainerType::NormalBag).GetSlotCount();
        for (int32_t slot = 0; slot < slots; ++slot)
        {
            const bool isThing = size_t(slot) < things.size();
            if (isThing || FindThing(Bag(slot)))
            {
                World->Get<PracticeThings>().Change(Bag(slot), isThing ? things[size_t(slot)] : ThingRecord());
            }
        }
        PlayUntil([&] { return GetBag() == things; });
    }
    // And puts each into its slot of the open window; in Nowhere it stays in the bag.
    static constexpr int32_t Nowhere = -1;
    using PutThings = std::vector<std::pair<ThingRecord, int32_t>>;
    void CarryAndPut(WorkService& service, const PutThings& things)
    {
        std::vector<ThingRecord> bag;
        std::ranges::transform(things, std::back_inserter(bag), &std::pair<ThingRecord, int32_t>::first);
        Carry(bag);
        // The thing at index i lies in bag slot i after Carry. Put is called on the service
        // directly, without the mouse.
        for (size_t i = 0; i < things.size(); ++i)
        {
            EXPECT_TRUE(things[i].second == Nowhere || service.Put(Bag(int32_t(i)), things[i].second));
        }
    }
    static std::vector<ThingRecord> GetBag()
    {
        std::vector<ThingRecord> things;
        const ThingContainer& bag = ThingContainers::Instance().Get(ContainerType::NormalBag);
        bag.ForEachThing(
            [&](const ThingPlace& place, const Thing& thing)
            {
                // Growing to the slot's number leaves empty records for gaps: things in slots 0
                // and 2 give three entries. This relies on ascending slots, as a lower one would
                // cut off those before it.
                things.resize(size_t(place.Slot) + 1);
                things.back() = thing.GetRecord();
            });
        return things;
    }
    ThingRecord Make(uint32_t id, uint16_t count = 1) const
    {
        return World->Get<PracticeThings>().GetTable().Make(id, count);
    }
    // With so many holes, and these gems in them; none for 0.
    ThingRecord MakePiece(uint32_t id, uint8_t holes, const std::vector<uint32_t>& gems = {}) const
    {
        // The id has to be equipment, or std::get throws, and there must not be more gems than the
        // record has slots.
        auto piece = std::get<EquipmentRecord>(Make(id));
        piece.SlotNum = holes;
        for (size_t hole = 0; hole < gems.size(); ++hole)
        {
            const uint32_t gem = gems[hole];
            // The colour is the hundreds digit of the id and the attribute is the id less 8000:
            // 9301 gives 3 and 1301. A 0 gives 0 for both, an empty hole.
            piece.Slots[hole].BijouColour = uint8_t(gem % 1000 / 100);
            piece.Slots[hole].BijouAttribId = uint16_t(gem ? gem - 8000 : 0);
        }
        return piece;
    }
    ThingRecord MakeUnknown(uint32_t id) const
    {
        auto piece = std::get<EquipmentRecord>(Make(id));
        // With this score the piece counts as not appraised yet.
        piece.AppraisalScores = 30;
        return piece;
    }

    static std::string ListLocked()
    {
        std::string locked;
        // Entries come by container in this order, each with a space before it, such as " 1/0
        // 1/2". Tests compare the whole string, so the order matters.
        for (ContainerType type : {ContainerType::NormalBag, ContainerType::QuestBag, ContainerType::Worn})
        {
            ThingContainers::Instance().Get(type).ForEachThing(
                [&](const ThingPlace& place, const Thing& thing)
                { locked += thing.IsLocked() ? Format(" %d/%d", int(type), place.Slot) : ""; });
        }
        return locked;
    }
    void SetMoney(uint32_t amount)
    {
        // Bind money would count as well, so it is set to 0 and the amount is all he has. This
        // overload hides the one with a currency, which therefore needs its class name.
        ServiceGame::SetMoney(Currency::BindMoney, 0);
        ServiceGame::SetMoney(Currency::Money, amount);
    }

    // Nobody answers these until the test does.
    void Keep(uint16_t identifier)
    {
        // Takes the place of the server's own answer. A second request overwrites one that was not
        // taken.
        Server.On(identifier, [this](const NetMessage& request) { Kept.emplace(request.GetData()); });
    }
    NetMessage TakeKept()
    {
        // The pause is held for one look at a time, so that the server can go on and deliver the
        // request between them.
        PlayUntil(
            [this]
            {
                const auto pause = Server.Pause();
                return Kept.has_value();
            });
        const auto pause = Server.Pause();
        // Leaves Kept empty, so a test can tell afterwards whether another request has come.
        return *std::exchange(Kept, {});
    }
    void Answer(const NetMessage& request)
    {
        const auto pause = Server.Pause();
        // Gives the answer that the practice world would have given; the server rests while the
        // test uses the world.
        World->Answer(request);
    }

    UI::GUIPoint PointAt(int32_t cell) { return Middle(Widget(cell)); }
    static UI::GUIPoint PointAt(const ThingPlace& place) { return Middle(*ItemBagsUI::Instance().FindCell(place)); }

    // He means these things of his bag, one after the other.
    void Fill(std::initializer_list<int32_t> slots)
    {
        for (int32_t slot : slots)
        {
            RightClick(PointAt(Bag(slot)));
        }
    }
    // Then he reads these texts.
    template <typename Button, typename... Keys>
    void Press(Button button, Keys... keys)
    {
        PlayFor(500); // or it is a double click
        Click(Widget(button));
        ExpectTold(keys...);
    }
    template <typename... Keys>
    void ExpectTold(Keys... keys)
    {
        PlayUntil([this] { return !Told.empty(); });
        // The texts of all keys are joined in their order, and at least one key is needed for the
        // fold to compile. The wait ends at the first text, so the others have to come along with
        // it.
        EXPECT_EQ(TakeTold(), (GetMessageText(keys) + ...));
    }
    static bool IsAsked() { return GetMessageBox().IsVisible(); }
    std::u16string ReadAll(std::initializer_list<int32_t> widgets)
    {
        PlayFor(60); // until the window is up to date
        std::u16string all;
        for (int32_t widget : widgets)
        {
            all += (widget == *widgets.begin() ? u"" : u" ") + Read(widget);
        }
        return all;
    }

    // Holds at most one request, written by Keep's handler and emptied by TakeKept.
    std::optional<NetMessage> Kept;
};
