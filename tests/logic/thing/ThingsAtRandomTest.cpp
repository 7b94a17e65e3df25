/*
 * Plays rounds of random acts against a practice server and then checks that the game's
 * containers, money, quests and shortcuts agree with what the server holds. Requests go through
 * Serve on the server's thread, which answers, refuses, delays or drops them. Records coming back
 * reach OnRecord, which may deliver them a second time or in a garbled form, and the listener
 * callbacks lead to more acts in the middle of a change. IsHonest and IsLying steer these
 * disturbances: each round has to end them and let time pass before Compare can expect both sides
 * to agree.
 */
#include "core/message/MessageBox.h"
#include "core/script/LuaSystem.h"
#include "gui/widget/GUITabBar.h"
#include "logic/activity/LostTreasuryMng.h"
#include "logic/activity/RookieGiftManager.h"
#include "logic/bag/BagManage.h"
#include "logic/bag/EquipManage.h"
#include "logic/bag/StorageManager.h"
#include "logic/drag/HandShow.h"
#include "logic/quest/NPCManager.h"
#include "logic/quest/QstManager.h"
#include "logic/service/BijouAppendManager.h"
#include "logic/service/EnlargeThingContainerMgr.h"
#include "logic/service/EquipmentAppraisalManager.h"
#include "logic/service/EquipmentForgeManager.h"
#include "logic/service/EquipmentMendManager.h"
#include "logic/service/MapAppraisalManager.h"
#include "logic/thing/CurrencyManager.h"
#include "logic/trade/NPCSellManager.h"
#include "logic/world/object/GameObjectDeadHandler.h"
#include "logic/world/object/GameObjectManager.h"
#include "platform/VirtualKeys.h"
#include "practice/land/MeadowPlaces.h"
#include "practice/land/Villagers.h"
#include "practice/server/Fighters.h"
#include "practice/server/Neighbours.h"
#include "practice/server/Quests.h"
#include "practice/server/Services.h"
#include "practice/server/things/Purse.h"
#include "practice/server/things/Things.h"
#include "session/ChangeLineLogic.h"
#include "tests/logic/trade/RandomDeals.h"
#include "tests/records/RawRecord.h"
#include "tests/SteppingScreen.h"
#include "UILogic/hud/BottomBarUI.h"
#include "UILogic/hud/MainOptionUI.h"
#include "UILogic/quest/NPCFunUI.h"

#include <algorithm>
#include <functional>
#include <set>

namespace
{
// A player who does anything with his things and quests at any time, in windows and out of them, people who come and
// go, and a server that refuses, is late, forgets to answer, says everything twice, and lies.
class ThingsAtRandomTest : public SteppingScreen,
                           public RandomDeals,
                           public MessageObserver,
                           public IContainerEvent,
                           public IQuestEvent
{
protected:
    ThingsAtRandomTest()
    {
        EnterWorld();
        // Puts Serve in front of each request the world can answer, apart from those of fights.
        // Serve later hands the request back to the world through Answer, so the rules of the game
        // stay in one place and only the manner of answering changes.
        for (const auto& [identifier, answer] : World->GetAnswers())
        {
            if (!IsOfFight(identifier))
            {
                Server.On(identifier, [this](const NetMessage& request) { Serve(request); });
            }
        }
        // Ranges of records, both ends included, that OnRecord is to hear of. A record outside
        // them is neither repeated nor garbled by this class, except for the shortcut notice
        // attached below.
        for (const auto& [first, last] : {std::pair(21500, 21590),
                                          {22000, 22411},
                                          {23101, 23123},
                                          {23200, 23203},
                                          {23900, 23912},
                                          {24100, 24116},
                                          {25300, 25304},
                                          {28500, 28508},
                                          {29001, 29001}})
        {
            for (int identifier = first; identifier <= last; ++identifier)
            {
                MessageSubject::Instance().Attach(uint16_t(identifier), this);
            }
        }
        MessageSubject::Instance().Attach(ShortcutNotice::Identifier, this);
    }
    // The handlers set in the constructor hold a pointer to this object and use ServersRandom and
    // IsHonest, which are destroyed right after this body, so the server has to stop here and not
    // in a base class.
    ~ThingsAtRandomTest() override { Server.HangUp(); } // it would still ask this one

    // The server is always honest about it.
    static bool IsOfFight(uint16_t identifier)
    {
        constexpr uint16_t fights[] = {20603, 20611, 20614, 21000, 21009, 21014, 25002, 27200};
        return std::ranges::find(fights, identifier) != std::end(fights);
    }

    // On the server's thread. What was asked on an earlier connection is forgotten.
    void Serve(const NetMessage& request)
    {
        // A notice that came late could put an older shortcut over a newer one, so these skip the
        // moods and are answered at once.
        const bool isToKeep = request.GetIdentifier() == ShortcutNotice::Identifier; // the last one counts
        // Of forty moods, 0 to 23 answer at once, 24 to 29 refuse, 30 to 38 answer late and 39
        // does nothing, which is the forgotten request. The draw comes from ServersRandom because
        // this runs on the server's thread, and a generator shared with the acts would be a data
        // race.
        const uint32_t mood = IsHonest || isToKeep ? 0 : uint32_t(ServersRandom() % 40);
        if (mood < 24)
        {
            Answer(request);
        }
        else if (mood < 30)
        {
            Refuse(request);
        }
        else if (mood < 39)
        {
            // One entry for each mood from 30 to 38: mood 30 waits 20, mood 38 waits 12'000. The
            // longest entry has to stay below the 15'000 that the test waits at the end of a
            // round, or answers would still be on their way when Compare runs.
            constexpr uint32_t delays[] = {20, 20, 60, 60, 100, 200, 200, 500, 12'000};
            // The request is copied into the closure, as the reference is gone by the time it
            // runs. The connection is remembered with it, so an answer that outlives a hang-up is
            // dropped and does not reach the next connection.
            Server.After(delays[mood - 30],
                         [this, request, connection = Server.GetConnection()]
                         {
                             if (connection == Server.GetConnection())
                             {
                                 Answer(request);
                             }
                         });
        }
    }
    void Refuse(const NetMessage& request)
    {
        // The identifiers are tested from the highest down, and each branch returns. With the
        // limit of 22000 first, a quest request such as 23904 would be refused as a service.
        if (RefuseDeal(request) || request.GetIdentifier() > 28000)
        {
            return; // merchants only forget
        }
        if (request.GetIdentifier() > 23000)
        {
            constexpr uint8_t notCompletable = 45;
            RawRecord refusal(QuestRefusal::Identifier);
            // The refusal repeats a number from the request. It stands at offset 12 in request
            // 23904 and at offset 8 in the others of this branch, and goes to offset 4 of the
            // refusal.
            refusal.At(4).Write(request.GetReader(request.GetIdentifier() == 23904 ? 12 : 8).Read<uint32_t>());
            refusal.At(8).Write(notCompletable);
            return Server.Send(refusal.Finish(12));
        }
        if (request.GetIdentifier() > 22000)
        {
            return World->Get<PracticeServices>().Answer(request, false);
        }
        // What is left is tried against each type in turn. A refusal carries true as its first
        // value and repeats the places of the wish, so that it can be matched with what was asked.
        // A request of none of these types gets no answer at all, like a forgotten one.
        RefuseAs<UseRequest>(request, [](const auto& wish) { return ItemUseAnswer{true, wish.Place}; });
        RefuseAs<DestroyRequest>(request, [](const auto& wish) { return ThingRemoved{true, wish.Place}; });
        RefuseAs<MoveRequest>(request, [](const auto& wish) { return ThingMoved{true, wish.Way}; });
        RefuseAs<ExchangeRequest>(request, [](const auto& wish) { return ThingsExchanged{true, wish.Way}; });
        RefuseAs<MergeRequest>(request, [](const auto& wish) { return ThingsMerged{true, wish.Way}; });
        RefuseAs<SplitRequest>(request, [](const auto& wish) { return ThingSplit{true, wish.Way, wish.Count}; });
        RefuseAs<TidyRequest>(request, [](const auto& wish) { return ContainerTidied{true, wish.Container}; });
        RefuseAs<EquipRequest>(request, [](const auto& wish) { return EquipAnswer{true, wish.InBag, wish.WornSlot}; });
        RefuseAs<TransferRequest>(request,
                                  [](const auto& wish) {
                                      return ThingTransferred{true, wish.Stored, wish.Carried};
                                  });
    }
    template <typename Request>
    void RefuseAs(const NetMessage& request, auto makeAnswer)
    {
        // As gives null for a request of another type, which lets Refuse call this for one type
        // after another without testing the identifier first.
        if (const Request* wish = request.As<Request>())
        {
            Server.Send(makeAnswer(*wish));
        }
    }
    void Answer(const NetMessage& request)
    {
        constexpr uint16_t destroy = DestroyRequest::Identifier, use = UseRequest::Identifier;
        const uint16_t identifier = request.GetIdentifier();
        // The requests in this range rearrange what he has, apart from destroying and using, which
        // may lower a count. A new request placed within the range falls under the check below
        // unless canChange lets it out.
        const bool isOfThings =
            (identifier >= destroy && identifier <= 21516) || identifier == ShortcutNotice::Identifier;
        const bool canChange = identifier == destroy || identifier == use || !isOfThings;
        // Taken before the world answers, since the answer changes the belongings in place. Moving
        // 5 of a stack of 20 elsewhere gives 15 and 5, still 20 under the same id, so a difference
        // means that a thing was lost or doubled on the server.
        const std::map<uint32_t, uint32_t> before = CountThings();
        World->Answer(request);
        EXPECT_TRUE(canChange || before == CountThings()) << identifier;
    }
    // That the server has, by their id; under 0, his coins.
    std::map<uint32_t, uint32_t> CountThings()
    {
        const PracticeBelongings& owned = World->Get<PracticeThings>().GetBelongings();
        // Carried and stored coins are added up, so that bringing 300 of them to the storage
        // leaves the entry under 0 as it was.
        std::map<uint32_t, uint32_t> counts = {
            {0, owned.Money.at(Currency::Money) + owned.Money.at(Currency::StoredMoney)}};
        for (const auto& [type, slots] : owned.Slots)
        {
            for (const ThingRecord& thing : slots)
            {
                // An empty slot is passed over before its head is read, and so adds no entry that
                // would make two equal states differ.
                IsEmpty(thing) ? 0 : counts[GetHead(thing)->Id] += GetCount(thing);
            }
        }
        return counts;
    }

    void OnRecord(const NetMessage& message) override
    {
        // A message set again from here can come back to this observer. The flag is already true
        // then, so the repeat is not repeated in its turn, which could otherwise go on without
        // end.
        if (!std::exchange(IsRepeating, true))
        {
            // One record in three is delivered a second time, unchanged, so whoever handles it has
            // to bear hearing the same thing twice.
            Any(3) == 0 && !IsOfBuyBack(message) ? MessageSubject::Instance().SetMessage(message) : void();
            const uint16_t identifier = message.GetIdentifier();
            const bool isOfThings = identifier < 23000 || IsDeal(identifier); // quests are told only once
            // The garbled form is delivered in addition to the true record and changes nothing on
            // the server. That is why the game can be put right later by hearing the server's
            // state again.
            IsLying&& isOfThings&& Any(5) == 0 ? MessageSubject::Instance().SetMessage(Garble(message)) : void();
            IsRepeating = false;
        }
    }
    // What has come there and gone is told once: nothing says which of them it was.
    static bool IsOfBuyBack(const NetMessage& message)
    {
        const ThingAdded* added = message.As<ThingAdded>();
        const ThingRemoved* removed = message.As<ThingRemoved>();
        return (added && added->Place.Container == ContainerType::BuyBack) ||
               (removed && removed->Place.Container == ContainerType::BuyBack);
    }
    // Says something else, mostly of other places, and may end anywhere.
    NetMessage Garble(const NetMessage& message)
    {
        std::vector<std::byte> record(message.GetData().begin(), message.GetData().end());
        // The bytes after the header. The header itself is neither changed nor cut below.
        const auto body = uint32_t(record.size() - NetMessage::HeaderSize);
        for (uint32_t changes = body != 0 ? Any(4) : 0; changes > 0; --changes)
        {
            // Half of the choices fall within the first 8 bytes of the body. With a body of 20,
            // the offset is either 0 to 19 or 0 to 7; with a body of 4, both choices give 0 to 3,
            // so the write stays inside the record.
            const uint32_t offset = Any(AnyOf({body, std::min(body, 8u)}));
            // Small values are preferred because they often pass for another valid place or kind
            // and get further into the handlers than a random byte would.
            record[NetMessage::HeaderSize + offset] = std::byte(AnyOf({0u, 1u, 2u, 6u, Any(45), Any(256)}));
        }
        // One record in three loses 0 to body - 1 bytes at its end, so at least one byte of the
        // body stays. An empty body is left alone, as there is nothing to draw an offset or a
        // length from.
        record.resize(record.size() - (body != 0 && Any(3) == 0 ? Any(body) : 0));
        return NetMessage(record);
    }
    // These five run inside the notification of a container or of the quest manager. What
    // ActInside sets off therefore meets code that has not finished its own change yet.
    void OnSlotChanged(const ThingPlace&) override { ActInside(); }
    void OnLockChanged(const ThingPlace&, bool) override { ActInside(); }
    void OnQuestStateChanged(uint32_t, QuestState) override { ActInside(); }
    void OnQuestTargetChanged(uint32_t, size_t) override { ActInside(); }
    void OnQuestOfferedByItem(const ThingPlace&, uint32_t) override { ActInside(); }

    // Mostly in the windows with things, or on a button of those with quests.
    UI::GUIPoint AnyPoint()
    {
        constexpr int32_t tabs = 110060, tidy = 110033, split = 110034, all = 330101, ok = 330103;
        constexpr int32_t accept = 350002, complete = 350004, giveUp = 360008, firstGiven = 370060;
        // The cells are drawn anew at each call: bag cells 110100 to 110119, worn cells 900005 to
        // 900018, storage cells 111100 to 111144 and storage buttons 111001 to 111003.
        const int32_t bagCell = 110100 + int32_t(Any(20)), wornCell = 900005 + int32_t(Any(14)),
                      storageCell = 111100 + int32_t(Any(45)), storageButton = 111001 + int32_t(Any(3));
        // One time in twenty it is a tab of the storage, otherwise one of twenty entries.
        // Repeating an entry makes it likelier: the bag cell has four and the storage cell three.
        // Tidying gets its entry in one case of five only, as it would undo the disorder the other
        // acts make.
        const UI::IGUIElement* widget =
            Any(20) == 0 ? UI::As<UI::GUITabBar>(Interface.FindElement("StorageTabs"))->GetTabButton(int32_t(Any(2)))
                         : Interface.FindElementByID(
                               AnyOf({bagCell,     bagCell,     bagCell,     bagCell,
                                      storageCell, storageCell, storageCell, storageButton,
                                      wornCell,    wornCell,    tabs,        Any(5) == 0 ? tidy : bagCell,
                                      split,       all,         ok,          0,
                                      accept,      complete,    giveUp,      firstGiven + int32_t(Any(4))}));
        // A window that is closed leaves its widgets absent or off the screen. The point then
        // falls anywhere, which also brings clicks beside the windows and drops onto the ground.
        if (!widget || !widget->IsOnScreen())
        {
            return AnyPointOnScreen();
        }
        const UI::GUIRect rect = widget->GetRect();
        return {rect.Left + float(Any(uint32_t(rect.GetWidth()))), rect.Top + rect.GetHeight() / 2};
    }
    void UseMouse()
    {
        // In one case of four the button goes up where it went down, which makes a click;
        // otherwise it is mostly a drag from one widget to another. Both points are chosen before
        // the first message, so a window opened by the press does not change where the release
        // goes.
        const UI::GUIPoint from = AnyPoint(), to = Any(4) == 0 ? from : AnyPoint();
        const bool isRight = Any(4) == 0;
        const std::pair<uint32_t, UI::GUIPoint> messages[] = {{WM_MOUSEMOVE, from},
                                                              {isRight ? WM_RBUTTONDOWN : WM_LBUTTONDOWN, from},
                                                              {WM_MOUSEMOVE, to},
                                                              {isRight ? WM_RBUTTONUP : WM_LBUTTONUP, to}};
        for (const auto& [message, point] : messages)
        {
            Machine.OnMessage(message, 0, PackWords(int32_t(point.X), int32_t(point.Y)));
        }
    }

    // Somebody does something for him, or begins to talk with him; some come and go.
    void MeetAnybody()
    {
        const Villager& villager = GetVillagers()[Any(uint32_t(GetVillagers().size()))];
        const GameObject* npc = GameObjectManager::Instance().FindNPC(villager.Npc);
        const std::vector<NPCTalkEntry> entries =
            NPCTalkManager::Instance().CollectTalkEntries(villager.Npc, villager.Services);
        // Someone who is away is brought back, and someone present leaves one time in ten, even if
        // he is being talked with or a window of his is open.
        if (!npc || Any(10) == 0)
        {
            npc ? World->Get<PracticeNeighbours>().Hide(villager.Npc)
                : World->Get<PracticeNeighbours>().Show(villager.Npc);
        }
        else if (entries.empty() || Any(2) == 0)
        {
            NPCTalkManager::Instance().TalkTo(*npc);
        }
        else
        {
            const NPCTalkEntry& entry = entries[Any(uint32_t(entries.size()))];
            // Chooses the entry directly, without a talk before it, so its injector may be called
            // when nobody has been spoken to.
            entry.Injector->OnTalkEntrySelected(villager.Npc, entry.Id);
        }
    }
    void GoOnWithQuests()
    {
        constexpr uint32_t firstWolf = 3001, wolves = 6;
        QstManager& quests = QstManager::Instance();
        // Quest 1 to 5 and villager 2001 to 2004 are drawn independently, so he also asks people
        // for quests they do not have to give.
        const uint32_t quest = 1 + Any(5), villager = 2001 + Any(4);
        switch (Any(8))
        {
        case 0:
        case 1: quests.AcceptQuest(villager, quest); break;
        case 2: quests.CompleteQuest(villager, quest, Any(4)); break;
        // Giving up is kept to one case in four here, or 1 in 32 of these calls, so that quests
        // last long enough to be completed.
        case 3: Any(4) == 0 ? void(quests.GiveUpQuest(quest)) : quests.RequestQuestList(); break;
        case 4: quests.GoToQuestPlace(quest, QuestSpot(Any(8))); break;
        // Values 5 to 7 come here, three of eight: wolves 3001 to 3006 are hurt by 0 to 999, which
        // moves the quests on that count them.
        default: World->Get<PracticeFighters>().Hurt(firstWolf + Any(wolves), Any(1000)); break;
        }
    }

    // What he puts in, takes out and asks for. Some windows are opened in a talk, others here.
    void WorkOnThings()
    {
        EquipmentForgeManager& forge = EquipmentForgeManager::Instance();
        BijouAppendManager& gems = BijouAppendManager::Instance();
        EquipmentAppraisalManager& appraisal = EquipmentAppraisalManager::Instance();
        MapAppraisalManager& maps = MapAppraisalManager::Instance();
        EnlargeThingContainerMgr& places = EnlargeThingContainerMgr::Instance();
        // One row for each kind of work: the service, the window it needs, the slots to fill and
        // the request that ends it. A new kind of work needs only a row here. The closures refer
        // to the locals above and must not outlive this call.
        const struct
        {
            WorkService& Service;
            int32_t Window;
            std::vector<int32_t> Slots;
            std::function<void()> Request;
        } works[] = {
            {forge, int32_t(ForgeWork::Strengthen), {StrengthenedPiece}, [&] { forge.RequestStrengthen(); }},
            {forge, int32_t(ForgeWork::RaiseLimit), {LimitPiece, LimitMaterial}, [&] { forge.RequestRaiseLimit(); }},
            {forge, int32_t(ForgeWork::ImportEnergy), {FullBox}, [&] { forge.RequestImport(); }},
            {forge, int32_t(ForgeWork::ExportEnergy), {EmptyBox}, [&] { forge.RequestExport(); }},
            {gems, int32_t(BijouAppKind::Cavity), {CavityPiece, CavityDrill}, [&] { gems.RequestCavity(); }},
            {gems, int32_t(BijouAppKind::Soul), {SoulPiece, SoulDrill}, [&] { gems.RequestOpenSoul(); }},
            {gems,
             int32_t(BijouAppKind::Append),
             {AppendPiece, AppendGem, AppendGem + 1, AppendSetting},
             [&] { gems.RequestAppend(); }},
            {gems, int32_t(BijouAppKind::Remove), {RemovePiece}, [&] { gems.RequestRemove(); }},
            {gems,
             int32_t(BijouAppKind::Blend),
             {BlendFormula, BlendFlux, BlendGem, BlendGem + 1, BlendGem + 2, BlendGem + 3, BlendGem + 4},
             [&] { gems.RequestBlend(); }},
            {appraisal,
             EquipmentAppraisalManager::OneByNpc,
             {EquipmentAppraisalManager::PieceSlot},
             [&] { appraisal.RequestAppraisal(); }},
            {maps, MapAppraisalManager::ReadMap, {MapAppraisalManager::MapSlot}, [&] { maps.RequestAppraisal(); }}};
        const auto& [service, window, slots, request] = works[Any(uint32_t(std::size(works)))];
        // Values 0 to 9 are single steps out of order: taking out, closing, putting things into
        // slots of other windows, asking with nothing put in. The other ten go through the whole
        // work, without which a request would hardly ever be complete enough to succeed.
        switch (Any(20))
        {
        case 0: service.Remove(slots[Any(uint32_t(slots.size()))]); break;
        case 1: Any(5) == 0 ? service.Close() : void(); break;
        case 2: gems.ChooseHole(Any(4)); break;
        case 3: appraisal.BeginReel(AnyPlaceOf(AnyOf({8101u, AnyMaterial()}))); break;
        case 4: places.RequestSlots(AnyOf({ContainerType::NormalBag, ContainerType::NormalStorage}), Any(4)); break;
        case 5: places.RequestStorageByItem(); break;
        case 6: service.Put(AnyPlaceOf(AnyMaterial()), int32_t(Any(22))); break;
        case 7: service.Offer(AnyPlaceOf(AnyMaterial()), slots); break;
        case 8:
        case 9: request(); break;
        default:
            // A window that is already open stays, even if it belongs to another work of the same
            // service. The slots and the request of the chosen work are then tried against the
            // wrong window.
            service.GetWindow() == WorkService::NoWindow ? service.Open(window) : void();
            std::ranges::for_each(slots, [&, &service = service](int32_t slot) { PutWhatFits(service, slot); });
            // Sent even if a slot found nothing that fits, so incomplete requests are made too.
            request();
            break;
        }
    }
    static void PutWhatFits(WorkService& service, int32_t slot)
    {
        // The places are gathered first and the thing is put in after the walk, because putting
        // may change or lock things in the very container being walked through.
        std::vector<ThingPlace> fitting;
        ThingContainers::Instance()
            .Get(ContainerType::NormalBag)
            .ForEachThing(
                [&](const ThingPlace& place, const Thing& thing)
                {
                    // Check yields something false when the thing fits, hence the negation. If the
                    // slot is already taken, no thing passes and the list stays empty, so what
                    // lies there is not replaced.
                    if (!thing.IsLocked() && !service.GetThing(slot) && !service.Check(thing, slot))
                    {
                        fitting.push_back(place);
                    }
                });
        fitting.empty() ? false : service.Put(fitting.front(), slot);
    }
    void DealWithMerchants()
    {
        NPCSellManager& merchants = NPCSellManager::Instance();
        const uint32_t npc = FindVillager("Smith");
        const auto tab = uint8_t(Any(4));
        const std::span<const Goods> goods = merchants.GetGoods().GetGoods(tab);
        // Null when the tab has no goods, as it may be before a merchant has shown any. The
        // purchase below then uses made-up goods.
        const Goods* wanted = goods.empty() ? nullptr : &goods[Any(uint32_t(goods.size()))];
        // He does not walk away from a deal with another player, nor open a second shop over the
        // first. The requests below are made whether or not a shop is open.
        if (merchants.GetNpc() == 0 && Any(4) == 0 && !IsDealing())
        {
            Visit("Smith", merchants, 1, MeadowPlaces::Smith - glm::vec2(2, 3));
        }
        switch (Any(6))
        {
        case 0: merchants.BuyBack(Any(7)); break;
        case 1: EquipmentMendManager::Instance().MendOne(npc, AnyPlace()); break;
        case 2: EquipmentMendManager::Instance().MendAll(npc); break;
        case 3: merchants.Sell(AnyPlaceOf(AnyThing())); break;
        default:
            // A count of 0 is among the choices. The made-up goods name an index, a thing and a
            // price that need not belong together, which the server has to turn down.
            wanted
                ? merchants.Buy({tab, wanted->Index, wanted->Sample->GetId(), wanted->Price, wanted->PaidWith}, Any(5))
                : merchants.Buy({tab, Any(20), AnyMaterial(), Any(1000)}, Any(5));
            break;
        }
    }

    void UseMenu(uint32_t thing)
    {
        if (!NPCFunUI::Instance().IsShown())
        {
            return;
        }
        NPCManager& menu = NPCManager::Instance();
        Any(4) == 0 ? menu.RemovePlacedThing(Any(5)) : menu.PlaceThing(AnyPlaceOf(thing), Any(5));
        menu.SetSelection(Any(3));
        // Sent in one case of four, so several things can be placed or removed over a number of
        // calls before the script asks for the work.
        Any(4) == 0 ? void(LuaSystem::Instance().Call("NPCFUN.NpcFun_SendMsg")) : void();
    }

    void Act() override
    {
        Stay();
        ThingContainers& containers = ThingContainers::Instance();
        PracticeThings& servers = World->Get<PracticeThings>();
        // Drawn once for the whole act, so that a move between two places of it, as in case 3, can
        // meet two stacks of the same thing and merge them.
        const uint32_t thing = AnyThing();
        if (IsDealing() && Any(4) == 0)
        {
            Deal(); // the other one does not wait for ever
            return;
        }
        // Values 57 to 74 fall to the mouse, and so do four fifths of case 0. A new case takes its
        // share from these as long as 75 stays; raising 75 makes the other acts rarer.
        switch (Any(75))
        {
        case 0: Any(5) == 0 ? void(containers.RequestTidy(AnyPlace().Container)) : UseMouse(); break;
        case 1: containers.RequestMove(AnyPlace(), AnyPlace()); break;
        case 2: containers.RequestMove(AnyPlace(), GetFreePlace()); break;
        case 3: containers.RequestMove(AnyPlaceOf(thing), AnyPlaceOf(thing)); break;
        case 4: containers.RequestSplit(AnyPlaceOf(thing), GetFreePlace(), Any(10)); break;
        case 5: containers.RequestDestroy(AnyPlace()); break;
        case 6: BagManage::Instance().RequestUse(AnyPlace()); break;
        case 7: BagManage::Instance().UseThingById(thing); break;
        case 8: EquipManage::Instance().Equip(AnyPlace(), int32_t(Any(14)) - 1); break;
        case 9: EquipManage::Instance().Unequip(int32_t(Any(13)), int32_t(Any(20)) - 1); break;
        // Given by the server without a request from the game, so bag slots fill up while the game
        // still waits for answers about them.
        case 10: servers.Give(servers.GetTable().Make(thing, uint16_t(1 + Any(20)))); break;
        case 11:
        case 12: servers.Take(thing, 1 + Any(5)); break;
        case 13:
            World->Get<PracticeFighters>().Hurt(GameObjectManager::Instance().GetMainPlayer().GetId(), Any(60));
            break;
        case 14: PressAnyKey(); break;
        // About one act in 750. The end of a round costs him his open windows and requests, and
        // with more frequent travel few works would ever be finished.
        case 15: Any(10) == 0 ? World->MovePlayer(1, MeadowPlaces::Arrival) : void(); break;
        case 16: GameObjectDeadHandler::Instance().RequestRevive(ReviveMode::SafePlace); break;
        case 17:
            World->Get<PracticeFighters>().GiveStatus(GameObjectManager::Instance().GetMainPlayer().GetId(), 1 + Any(6),
                                                      Any(30));
            break;
        case 18:
            // Kind and number are drawn separately, so a shortcut may carry a number that belongs
            // to the other kind. Groups 0 to 2 are written, while Compare looks at group 1.
            BottomBarUI::Instance().SetShortcut(Any(3), Any(13),
                                                {ShortcutKind(1 + Any(2)), AnyOf({thing, 101 + Any(9)})});
            break;
        case 19: Visit("Keeper", StorageManager::Instance(), 0); break;
        case 20: StorageManager::Instance().RequestTransfer(AnyPlace(), AnyPlace()); break;
        case 21: StorageManager::Instance().RequestTransfer(AnyPlace(), {AnyPlace().Container, -1}); break;
        case 22: StorageManager::Instance().DepositMoney(Any(20'000)); break;
        case 23: StorageManager::Instance().DrawMoney(Any(20'000)); break;
        case 24: Any(3) == 0 ? Visit("Jeweller", NPCManager::Instance(), 2) : void(); break;
        case 25:
        case 26: UseMenu(AnyOf({thing, 8011u})); break;
        case 27:
            Any(5) == 0 ? World->Get<PracticeNeighbours>().Hide(FindVillager(AnyOf({"Keeper", "Jeweller"}))) : void();
            break;
        case 28:
        case 29: MeetAnybody(); break;
        case 30:
        case 31:
        case 32: GoOnWithQuests(); break;
        case 33: servers.Give(servers.GetTable().Make(AnyMaterial(), uint16_t(1 + Any(9)))); break;
        case 34: World->Get<PracticePurse>().Earn(AnyOf({Currency::Money, Currency::BindMoney}), Any(5000)); break;
        case 35:
        case 36: DealWithMerchants(); break;
        case 37:
        case 38:
        case 39:
        case 40:
        case 41:
        case 42:
        case 43:
        case 44: WorkOnThings(); break;
        case 45:
        case 46:
        case 47:
        case 48:
        case 49:
        case 50:
        case 51:
        case 52:
        case 53:
        case 54: Deal(); break;
        case 55: LostTreasuryMng::Instance().RequestDig(AnyPlaceOf(8103)); break;
        case 56: RookieGiftManager::Instance().RequestDraw(); break;
        default: UseMouse(); break;
        }
    }

    // The right button and Escape lead out of everything.
    void PutAllDown()
    {
        // Away from his things first: a right click would use one.
        for (const uint32_t message : {WM_MOUSEMOVE, WM_RBUTTONDOWN, WM_RBUTTONUP})
        {
            Machine.OnMessage(message, 0, PackWords(1, 1));
        }
        EXPECT_FALSE(HandShow::Instance().IsHolding());
        // A fallen player keeps the choice of where to rise in front of him, so the windows are
        // closed directly and Escape is not tried.
        if (GameObjectDeadHandler::Instance().HasMainPlayerFallen())
        {
            EndDeals();
            EquipmentForgeManager::Instance().Close();
            BijouAppendManager::Instance().Close();
            EquipmentAppraisalManager::Instance().Close();
            MapAppraisalManager::Instance().Close();
            return; // he has to choose first where he gets up
        }
        const MainOptionUI& menu = MainOptionUI::Instance();
        bool hasOpenedMenu = false; // as it does when nothing else is open
        for (int presses = 0; presses < 40 && !hasOpenedMenu; ++presses)
        {
            // Only a change from hidden to shown counts. If the menu is open at the start and
            // nothing else is, the first press closes it, the second opens it and ends the loop,
            // and the press after the loop closes it again. The limit of 40 keeps a window that
            // will not close from hanging the test.
            const bool wasShown = menu.IsShown();
            PressKey(VK_ESCAPE);
            hasOpenedMenu = !wasShown && menu.IsShown();
        }
        EXPECT_TRUE(hasOpenedMenu);
        PressKey(VK_ESCAPE);
        EXPECT_FALSE(menu.IsShown());
    }

    void LoseConnection()
    {
        if (Any(2) == 0)
        {
            ChangeLineLogic::Instance().RequestChangeLine(uint8_t(1 + Any(2)));
            return;
        }
        Server.HangUp();
        PlayFor(100);
        GetMessageBox().Close();
        ReturnToWorld();
    }

    void Compare()
    {
        // Held until the end of the function, so that the server's thread does not change the
        // belongings while they are read and compared.
        const auto pause = Server.Pause();
        std::set<ThingGuid> guids;
        for (const auto& [type, slots] : World->Get<PracticeThings>().GetBelongings().Slots)
        {
            EXPECT_EQ(ThingContainers::Instance().Get(type).GetSlotCount(), int32_t(slots.size())) << int(type);
            for (size_t i = 0; i < slots.size(); ++i)
            {
                const Thing* thing = FindThing({type, int32_t(i)});
                // An empty slot in the game has no thing and stands for a default record, which
                // must equal the server's empty slot.
                EXPECT_TRUE((thing ? thing->GetRecord() : ThingRecord()) == slots[i]) << int(type) << ":" << i;
                // A lock that remains means that a request was never brought to an end, by its
                // answer or otherwise. The text after it is built only on failure, when the thing
                // cannot be null.
                EXPECT_FALSE(thing && thing->IsLocked())
                    << int(type) << ":" << i << " by " << int(thing->GetLockState());
                // The set spans all containers, so a thing that stands in the bag and in the
                // storage at once is found as well.
                EXPECT_TRUE(IsEmpty(slots[i]) || guids.insert(GetHead(slots[i])->Guid).second) << int(type) << ":" << i;
            }
        }
        for (const Ref<PetData>& pet : PetSysManager::Instance().GetPetList())
        {
            EXPECT_NE(pet->State, PetState::Locked) << pet->Id;
        }
        for (const auto& [currency, balance] : World->Get<PracticeThings>().GetBelongings().Money)
        {
            EXPECT_EQ(CurrencyManager::Instance().Get(currency), balance) << int(currency);
        }
        const auto& sold = World->Get<PracticeThings>().GetBelongings().Sold;
        const auto& shown = NPCSellManager::Instance().GetBuyBackList();
        // Length and order have to agree too, because buying back names an entry by its position.
        EXPECT_TRUE(std::ranges::equal(shown, sold, {}, [](const auto& thing) { return thing->GetRecord(); }));
        for (const auto& [id, quest] : World->Get<PracticeQuests>().GetAll())
        {
            const QuestEntry* entry = QstManager::Instance().FindQuest(id);
            // A quest the game no longer lists counts as submitted, so one missing there fails
            // unless the server has it submitted as well. Its target counts are not looked at
            // then.
            EXPECT_EQ(entry ? entry->State : QuestState::Submitted, quest.State) << id;
            for (size_t i = 0; entry && i < MostQuestTargets; ++i)
            {
                EXPECT_EQ(entry->Targets[i].Count, quest.Counts[i]) << id << ":" << i;
            }
        }
        const ShortcutGroups& shortcuts = World->Get<PracticeThings>().GetBelongings().Shortcuts;
        for (size_t i = 0; i < shortcuts[1].size(); ++i)
        {
            EXPECT_EQ(BottomBarUI::Instance().GetShortcut(1, i), shortcuts[1][i]) << i;
        }
    }

    // For the server's thread alone. It is seeded from the generator of the acts, so the same seed
    // gives it the same sequence.
    std::mt19937 ServersRandom{Random()};
    // Atomic because the test sets it while the server's thread reads it in Serve.
    std::atomic<bool> IsHonest = false;
    bool IsRepeating = false, IsLying = false;
};
}

TEST_F(ThingsAtRandomTest, WhatThePlayerSeesIsWhatHeHas)
{
    // Stops after a round that failed, since the next would start from a state that is already
    // wrong and report its consequences.
    for (int round = 0; round < 4 && !HasFailure(); ++round)
    {
        ThingContainers::Instance().AddListener(this);
        QstManager::Instance().AddListener(this);
        IsHonest = false;
        IsLying = Any(2) == 0;
        FillBag();
        for (int frame = 0; frame < 150; ++frame)
        {
            // Four acts without time passing between them, so later ones are made before the
            // answers to the earlier ones can be handled. A round makes 600 acts this way, besides
            // those made inside notifications.
            for (int act = 0; act < 4; ++act)
            {
                Act();
            }
            // The steps average 65, far less than many of the delays in Serve, so answers arrive
            // among much later acts. A deal sometimes gets 300 more, to give the other side time
            // to move.
            PlayFor(AnyOf({20, 20, 20, 200}) + (IsDealing() ? AnyOf({0, 0, 300}) : 0));
        }
        ThingContainers::Instance().RemoveListener(this); // they would hear of the end of the game
        QstManager::Instance().RemoveListener(this);
        Any(2) == 0 ? LoseConnection() : void();
        // Has to come before the wait: a request made during it could otherwise be forgotten or
        // delayed past its end.
        IsHonest = true;
        PlayFor(15'000); // until the last answer has come, and nobody waits for others
        GetMessageBox().Close();
        StallManager::Instance().GetOwn().Close();
        PutAllDown();
        // A change on his arrival may have crossed what the server said of the bar then.
        BottomBarUI::Instance().SetShortcut(1, 0, {ShortcutKind(1), 200 + uint32_t(round)});
        // Putting everything down and setting the shortcut can send requests of their own, so the
        // first wait does not cover them.
        PlayFor(15'000); // until the last answer has come, and nobody waits for others
        // The flag is cleared before he travels, or the records that are to correct the lies could
        // be garbled themselves.
        if (std::exchange(IsLying, false))
        {
            World->MovePlayer(1, MeadowPlaces::Arrival); // where he hears of everything anew
            PlayFor(2000);
        }
        Compare();
    }
}
