/*
 * Plays up to 300 frames in which random records, mouse messages and calls hit a running world,
 * and checks after each frame that its objects are still consistent. SendAny builds records from
 * the table of forms, and UseMouse and Act do the rest. Listeners and the Moody behaviour call
 * ActInside, which may remove the very object they are told of or start another Act within the
 * first. Random choices come from Dice, which starts from the seed of the test run. Afterwards one
 * test proves that the player can still walk, and the other ends the game in the middle.
 */
#include "core/config/ClientConfig.h"
#include "core/message/MessageBox.h"
#include "engine/gfx/gfxRenderer.h"
#include "Lib_Base/Inc/Format.h"
#include "logic/skill/SkillMgr.h"
#include "logic/world/control/ObjectWalk.h"
#include "logic/world/control/TargetGameObjectManager.h"
#include "logic/world/deportment/OncePerformState.h"
#include "logic/world/deportment/WalkCloseState.h"
#include "logic/world/effect/SkillManifestConfig.h"
#include "logic/world/map/MapManager.h"
#include "logic/world/object/GameObjectDeadHandler.h"
#include "logic/world/object/GameObjectPropertyManager.h"
#include "platform/Files.h"
#include "practice/formats/MapFile.h"
#include "practice/land/MeadowPlaces.h"
#include "practice/server/Field.h"
#include "records/Places.h"
#include "session/ChangeLineLogic.h"
#include "Show/GraphicsManager.h"
#include "tests/EmptyOpenGl.h"
#include "tests/UILogic/RandomGame.h"

#include <bit>

namespace
{
// A record of the world, and where it has what it needs to make sense; 0 for what it does not have.
struct RecordForm
{
    // The numbers after the size are offsets in bytes. 0 can stand for a missing one because the
    // record's own size is written there.
    uint16_t Identifier, Size;
    uint16_t Id = 0, Place = 0, Map = 0, Count = 0, Skill = 0, Target = 0, Status = 0, Quest = 0;
};
// A form that is listed twice is drawn twice as often. In the first one, the id is at 4 and the
// place at 12; its three floats end at 23, and the map follows at 24. Each offset plus the size of
// its value must stay within the size of the record, as nothing checks it when writing. No size
// may be below 4, see the cut in SendAny.
constexpr RecordForm Forms[] = {
    {10006, 71, 4, 12, 24},
    {10007, 31},
    {10009, 6},
    {10011, 4},
    {10300, 80},
    {10508, 24, 4, 12, 8},
    {15000, 176, 68, 96},
    {15000, 176, 68, 96},
    {15001, 32, 8, 12},
    {15002, 44, 8, 20},
    {15002, 44, 8, 20},
    {15003, 8, 4},
    {15004, 24, 8},
    {15005, 20, 4, 8},
    {15005, 20, 4, 8},
    {15008, 24, 0, 8, 22},
    {15009, 52, 4},
    {15010, 74, 4},
    {16000, 16, 4},
    {16002, 12, 4},
    {16003, 12, 4},
    {16004, 12, 4},
    {16005, 12, 4},
    {16006, 12, 4},
    {16007, 12},
    {20200, 124},
    {20201, 140},
    {20202, 156, 4},
    {20203, 16, 4},
    {20605, 56, 4},
    {20602, 24, 4},
    {20606, 13},
    {20607, 4},
    {20608, 20, 4, 8},
    {21000, 36, 4, 24, 0, 0, 12, 8},
    {21001, 15, 4, 0, 0, 8, 10},
    {21003, 15, 4, 0, 0, 8, 10},
    {21006, 56, 4, 0, 0, 40, 29, 42},
    {21006, 56, 4, 0, 0, 40, 29, 42},
    {21007, 24, 4, 0, 0, 10, 8, 12},
    {21009, 8, 4},
    {21014, 6, 0, 0, 0, 0, 4},
    {22004, 20, 8},
    {22270, 16},
    {22271, 5},
    {22320, 16},
    {22323, 4},
    {23101, 120},
    {23103, 9, 4},
    {23103, 9, 4},
    {23105, 32},
    {23109, 32},
    {23111, 30, 4},
    {23113, 24, 4},
    {23114, 28, 4},
    {23114, 28, 4},
    {23116, 142, 4},
    {23122, 24},
    {23123, 8, 4},
    {23200, 48, 4},
    {23203, 136, 4},
    {23900, 45, 0, 0, 0, 8, 0, 0, 0, 9},
    {23901, 22, 4, 0, 0, 8, 0, 0, 0, 9},
    {23902, 22, 4, 0, 0, 8, 0, 0, 0, 9},
    {23903, 32, 4, 0, 0, 0, 0, 0, 0, 8},
    {23903, 32, 4, 0, 0, 0, 0, 0, 0, 8},
    {23904, 24, 0, 0, 0, 0, 0, 8, 0, 12},
    {23905, 16, 0, 0, 0, 0, 0, 0, 0, 8},
    {23906, 15, 0, 0, 0, 0, 0, 0, 0, 4},
    {23907, 21, 4, 0, 0, 0, 0, 8, 0, 12},
    {23907, 21, 4, 0, 0, 0, 0, 8, 0, 12},
    {23908, 12, 4, 0, 0, 0, 0, 0, 0, 8},
    {23909, 43, 0, 0, 0, 4, 0, 0, 0, 6},
    {23910, 12, 0, 0, 0, 0, 0, 0, 0, 4},
    {23911, 24, 0, 0, 0, 0, 0, 0, 0, 4},
    {23912, 12, 4, 0, 0, 0, 0, 0, 0, 8},
    {20610, 204, 12, 20, 0, 9},
    {20610, 204, 12, 20, 0, 9},
    {20612, 8, 4},
    {20613, 131},
    {25000, 16, 4, 0, 0, 8, 0, 0, 9},
    {25001, 16, 4, 0, 0, 0, 0, 0, 8},
    {25002, 12, 4, 0, 0, 0, 0, 0, 8},
    {25003, 16, 4, 0, 0, 0, 0, 0, 8},
    {25004, 16, 4, 0, 0, 0, 0, 0, 8},
    {26217, 8, 4},
    {26218, 84, 8, 0, 0, 0, 0, 4},
    {26218, 84, 8, 0, 0, 0, 0, 4},
    {26220, 8, 4},
    {27201, 6},
    {27202, 8},
    {27204, 9, 4},
    {27205, 10, 4},
    {27206, 9, 4},
    {27207, 12},
    {27208, 72},
    {27209, 8, 0, 0, 0, 0, 0, 0, 4},
    {27500, 16, 0, 0, 0, 4, 0, 0, 0, 8},
    {28605, 16, 4},
    {28605, 16, 4},
    {28606, 12, 4, 0, 0, 0, 8},
    {28801, 32},
    {29001, 5},
    {29500, 196},
    {29501, 8},
};

// Some of the practice world, and many that only have a name.
constexpr uint32_t StatusCount = 40;

std::string AddStatuses(std::string table)
{
    std::string statuses;
    // Adds 34 statuses, 7 to 40. Odd ones get style 1 and even ones style 0, and the time is the
    // id itself, so that they differ.
    for (uint32_t id = 7; id <= StatusCount; ++id)
    {
        statuses += Format("<Status ID='%u' Name='%u' Style='%u' ClickCancel='1' FilePathName='UI/Icon/Icons.dds' "
                           "IconPos='0,0' IconSize='64,64'><OverlapEffect Time='%u'/></Status>",
                           id, id, id % 2, id);
    }
    // The table must contain the closing tag: without it, find gives npos and insert throws.
    return table.insert(table.find("</Statuses>"), statuses);
}

// A server that says anything at any time, a player who clicks anywhere, and listeners and behaviours that begin and
// end things in each of their calls.
class WorldAtRandomTest : public Screen,
                          public RandomGame,
                          public IGameObjectManagerEvent,
                          public IGameObjectPropertyEvent,
                          public ISkillEvent,
                          public IMapEvent,
                          public TargetGameObjectEvent
{
protected:
    WorldAtRandomTest()
    {
        // The files are written before the world is entered, so that they are there when maps and
        // statuses are loaded.
        Folder.Write("Localization/zh_cn/Scene/SceneMap.xml",
                     "<Maps><Map ID='1' Name='Meadow'/><Map ID='2' Name='Field'/><Map ID='3' Name='Broken'/></Maps>");
        const std::string field = MakeMapFile(PracticeMap(8, 8, 8.0f));
        Folder.Write("Mod/Scene/Field/Field.map", field);
        // Half of a good file: it begins as a map and ends too early.
        Folder.Write("Mod/Scene/Broken/Broken.map", field.substr(0, field.size() / 2));
        const std::string statuses = ClientConfig::Instance().GetSysSettingsPath() + "Status.xml";
        Folder.Write(statuses, AddStatuses(*Files::ReadText(statuses)));
        Screen::Window.SetReceiver([this](auto... message) { Machine.OnMessage(message...); });
        EXPECT_TRUE(GraphicsManager::Instance().Init(Screen::Window));
        EnterWorld();
        // Listening begins only after the world has been entered, so the way into it is not
        // disturbed.
        Objects().AddListener(this);
        GameObjectPropertyManager::Instance().AddListener(this);
        SkillMgr::Instance().AddListener(this);
        MapManager::Instance().AddListener(this);
        TargetGameObjectManager::Instance().AddListener(this);
    }

    static GameObjectManager& Objects() { return GameObjectManager::Instance(); }
    static Player& GetHero() { return Objects().GetMainPlayer(); }

    // Whole steps from -30 to 29 in both directions, at height 0.
    glm::vec3 AnyPlace() { return {float(Any(60)) - 30, 0, float(Any(60)) - 30}; }
    // Of seven draws, three give the first map, two the second, one the broken one and one a map
    // that the list does not have.
    uint32_t AnyMap() { return AnyOf({1u, 1u, 1u, 2u, 2u, 3u, 4u}); }
    // The player's, nobody's, that of whom something has just been told, or of somebody who may be there.
    uint32_t AnyId()
    {
        // The last object that was told of comes up in two of seven draws, and ids from 2000 to
        // 2007 in two more. All entries are computed in order, even those that are not drawn, so
        // each call throws the dice equally often.
        return AnyOf({GetHero().GetId(), 0u, ShowLayerEvent::NoObject, Latest, Latest, 2000 + Any(8), 2000 + Any(8)});
    }
    // Mostly 1 to 4 and 101 to 106, the latter twice as often, and now and then 1001 or 9.
    uint16_t AnySkill() { return uint16_t(AnyOf({1 + Any(4), 101 + Any(6), 101 + Any(6), 1001u, 9u})); }
    GameObject* FindAny() { return Objects().FindObject(AnyId()); }

    void SendAny()
    {
        const RecordForm form = AnyOf(Forms);
        if (form.Map != 0 && Any(5) != 0)
        {
            return; // on each map, something has to happen
        }
        std::vector<std::byte> record(form.Size);
        // Writes as many bytes as the type of the value has. The casts below therefore matter: a
        // map takes two bytes, and without its cast four would be written, over its neighbour.
        auto write = [&](size_t offset, auto value) { std::memcpy(&record[offset], &value, sizeof value); };
        // Fills whole groups of four bytes; a rest stays zero. Of 71 bytes, 68 are filled and
        // three are not.
        for (size_t offset = 0; offset + sizeof(uint32_t) <= record.size(); offset += sizeof(uint32_t))
        {
            // Floats are written as their bits, so that a field read as a float may get a usable
            // speed, or no number at all.
            constexpr uint32_t speed = std::bit_cast<uint32_t>(0.09f), notANumber = 0x7FC00000;
            write(offset,
                  AnyOf({0u, 0u, 0u, 1u, 2u, 100u, 100u, speed, speed, notANumber, UINT32_MAX, Any(UINT32_MAX)}));
        }
        // Size, identifier and the known fields come after the random filling, which would
        // otherwise overwrite them.
        write(0, form.Size);
        write(2, form.Identifier);
        form.Id ? write(form.Id, AnyId()) : void();
        form.Place ? write(form.Place, AnyPlace()) : void();
        form.Map ? write(form.Map, uint16_t(AnyMap())) : void();
        form.Count ? write(form.Count, uint8_t(1)) : void();
        form.Skill ? write(form.Skill, AnySkill()) : void();
        form.Target ? write(form.Target, AnyId()) : void();
        form.Quest ? write(form.Quest, 1 + Any(5)) : void();
        form.Status ? write(form.Status, uint16_t(1 + Any(StatusCount))) : void();
        // One record in ten may be shorter than the size it states. The smallest form has 4 bytes,
        // which leaves Any(1), so the dice are never asked for one of zero.
        record.resize(Any(10) == 0 ? NetMessage::HeaderSize + Any(form.Size - 3) : form.Size);
        // One in four is sent twice, so the same news also arrives when it is already known.
        for (uint32_t times = AnyOf({1, 1, 1, 2}); times > 0; --times)
        {
            Machine.GetCurrentState()->OnNetMessage(NetMessage(record));
        }
    }

    // Often on somebody.
    void UseMouse()
    {
        const GameObject* object = FindAny();
        const auto name = object && object->GetModel() ? object->GetModel()->GetScreenPosition() : std::nullopt;
        // A name outside the 640 by 480 pixels, or exactly on the left or upper edge, does not
        // count as seen.
        const bool isSeen = name && name->x > 0 && name->x < 640 && name->y > 0 && name->y < 480;
        // Aims 20 pixels below the name, where the figure is. Without a name in sight, one throw
        // in three goes anywhere, up to 20 pixels outside the window, and the others go to some
        // part of the interface.
        const UI::GUIPoint point = isSeen        ? UI::GUIPoint{name->x, name->y + 20}
                                   : Any(3) == 0 ? UI::GUIPoint{float(Any(680)) - 20, float(Any(520)) - 20}
                                                 : AnyPointOnScreen();
        // The position is set along with the message, so that code asking the window for the
        // cursor gets the same point.
        Screen::Window.Cursor = {int32_t(point.X), int32_t(point.Y)};
        const auto message = AnyOf<uint32_t>(
            {WM_MOUSEMOVE, WM_LBUTTONDOWN, WM_LBUTTONUP, WM_RBUTTONDOWN, WM_RBUTTONUP, WM_KILLFOCUS, WM_MOUSEWHEEL});
        // One notch up or down in the high word; for other messages this stays 0.
        const uintptr_t wheel = message == WM_MOUSEWHEEL ? uintptr_t(PackWords(0, AnyOf({-120, 120}))) : 0;
        Machine.OnMessage(message, wheel, PackWords(Screen::Window.Cursor.X, Screen::Window.Cursor.Y));
    }

    // A behaviour that may act in each of its calls. Through ActInside its owner may be removed or
    // given another behaviour while this one is still running.
    struct Moody final : DeportmentState
    {
        explicit Moody(WorldAtRandomTest& test) : Test(test) {}
        uint32_t GetType() const override { return 1; }
        void Enter() override { Act(); }
        void Exit() override { Act(); }
        void OnSlowTick() override { Act(); }
        void OnFixedStep() override { Act(); }
        void OnActionEnded(ObjectAction) override { Act(); }
        void Act() { Test.ActInside(GetOwner()->GetId()); }
        WorldAtRandomTest& Test;
    };

    // On another map or line, or with another device.
    void BeginAnew()
    {
        // Half of the draws change the map, a quarter the line and a quarter recover the device.
        switch (Any(4))
        {
        case 0: ChangeLineLogic::Instance().RequestChangeLine(uint8_t(1 + Any(2))); break;
        case 1: QZ3D::RecoverDevice(); break;
        default: MapManager::Instance().ChangeMap(AnyMap(), AnyPlace()); break;
        }
    }

    // What other parts of the game may do at any time.
    void Act() override
    {
        Stay();
        GameObject* object = FindAny();
        // Without an object only 0 to 9 are drawn, so the cases from 10 on, which use it, cannot
        // be reached. The numbers 5 to 9 have no case and send a record: five draws in ten without
        // an object, and five in 22 with one.
        switch (Any(object ? 22 : 10))
        {
        case 0: Objects().RemoveObject(AnyId()); break;
        case 1: TargetGameObjectManager::Instance().SelectNext(Any(2) == 0); break;
        case 2:
        {
            const glm::vec3 place = AnyPlace();
            // The callback may act as well, whether or not the walk has arrived.
            ObjectWalk::Instance().WalkTo({place.x, place.z}, ObjectWalk::ThisMap,
                                          [this](bool) { ActInside(GetHero().GetId()); });
            break;
        }
        // Changing everything is rare, one in ten of these draws, so that there is time for things
        // to happen on one map.
        case 3: Any(10) == 0 ? BeginAnew() : void(); break;
        case 4: PressAnyKey(); break;
        case 10: TargetGameObjectManager::Instance().SelectTarget(object); break;
        case 11: ObjectWalk::Instance().StopWalk(*object); break;
        case 12: object->SetDeportment(Ref<DeportmentState>(new Moody(*this))); break;
        case 13: object->SetDeportment(nullptr); break;
        case 14: object->PlayActionOnce(ObjectAction(Any(30))); break;
        case 15: object->ShowModel(); break;
        case 16: object->GetIntonate().Start(1, uint8_t(Any(3))); break;
        case 17: GameObjectDeadHandler::Instance().MakeDead(*object); break;
        case 18: OncePerformState::BeHit(*object); break;
        case 19: object->SetDeportment(Ref(new OncePerformState({ObjectAction::Walk, ObjectAction::Attack}))); break;
        case 20:
        {
            const glm::vec3 place = AnyPlace();
            GetHero().SetDeportment(
                Ref(new WalkCloseState({place.x, place.z}, 5, [this] { ActInside(GetHero().GetId()); })));
            break;
        }
        case 21:
            SkillMgr::Instance().UseSkill(AnySkill(), {.Target = object, .WalksCloser = true, .IsTold = true});
            break;
        default: SendAny(); break;
        }
    }
    // Takes the place of the method without an argument in RandomGame: here, half of the calls
    // that do something remove the object that has just been told of.
    void ActInside(uint32_t object)
    {
        constexpr uint32_t deepest = 3;
        // Act can set off listeners that end up here again. At a depth of three the chain stops,
        // and one call in ten goes on until then.
        if (Depth < deepest && Any(10) == 0)
        {
            // Set before acting, so that AnyId often picks the object whose event is still being
            // handled.
            Latest = object;
            ++Depth;
            Any(2) == 0 ? void(Objects().RemoveObject(object)) : Act();
            --Depth;
        }
    }

    // Here and below, the id is read before anything happens, and the object is not touched
    // afterwards, since it may be gone by then.
    void OnObjectAdded(GameObject& object) override { ActInside(object.GetId()); }
    void OnObjectRemoved(GameObject& object) override { ActInside(object.GetId()); }
    void OnPropertyChanged(uint32_t object, ObjectProperty) override { ActInside(object); }
    void OnSkillLearned(uint16_t, uint8_t) override { ActInside(Latest); }
    void OnSkillCast(GameObject& caster, uint16_t, std::span<const uint32_t>) override { ActInside(caster.GetId()); }
    void OnMapUnloading() override { ActInside(Latest); }
    void OnMapLoaded(const glm::vec3&) override { ActInside(Latest); }
    void OnMainPlayerStep() override { ActInside(Latest); }
    // Needs at least one object, as an empty span has no front.
    void OnObjectSteps(std::span<const uint32_t> objects) override { ActInside(objects.front()); }
    void OnPlayerMoved(uint32_t player) override { ActInside(player); }
    void OnTargetChanged() override { ActInside(Latest); }

    // What must hold between frames: each object stands on the map, is found under its own id, and
    // has the same model as the graphics keep under that id.
    void Check()
    {
        Objects().ForEach(
            [&](GameObject& object)
            {
                const uint32_t id = object.GetId();
                const glm::vec3& place = object.GetPosition();
                EXPECT_TRUE(IsOnMap(place.x, place.z)) << id;
                EXPECT_EQ(Objects().FindObject(id), &object) << id;
                EXPECT_EQ(GraphicsManager::Instance().FindObject(id), object.GetModel()) << id;
            });
    }

    void DoAnything()
    {
        // Stops after the first frame with a failure, since later ones would only report what
        // follows from it.
        for (int frame = 0; frame < 300 && !HasFailure(); ++frame)
        {
            UseMouse();
            // Two at a time, so that a second change may come before any frame has dealt with the
            // first.
            Act();
            Act();
            GetMessageBox().Close();                       // else nobody hears of the mouse
            Clock::Sleep(AnyOf({3, 16, 20, 20, 50, 200})); // from a fast machine to a very slow one
            Machine.Frame();
            Check();
        }
        // Moody behaviours and callbacks of walks are no listeners and would go on. The largest
        // depth silences them, because ActInside does nothing from three on.
        StopListening();
        Depth = UINT32_MAX; // from now on, nobody does anything else
    }

    // The object of the last event in which something was done; 0 before the first. Events that
    // name no object pass it on.
    uint32_t Latest = 0;
};
}

// Whatever has happened, the next map finds a player who can walk.
TEST_F(WorldAtRandomTest, TheGameOutlivesEverybody)
{
    const EmptyOpenGl empty;
    DoAnything();
    // Takes away what may still hold the player after the random frames: a behaviour, statuses and
    // a walk.
    GetHero().SetDeportment(nullptr);
    GetHero().GetStatusManager().ClearAllStatus();
    ObjectWalk::Instance().StopWalk(GetHero());
    // One step aside in both directions, about 1.4 from the arrival, so that the walk below has
    // some way to go.
    const glm::vec2 place = MeadowPlaces::Arrival + glm::vec2(1, -1);
    World->MovePlayer(1, place);
    PlayUntil(
        [&]
        {
            const Player& hero = GetHero();
            // Records sent before may still have their effect, so everything has to be true in the
            // same frame: place, freedom to act, normal speed, a loaded map and no effect playing.
            return hero.GetGroundPosition() == place && hero.CanAct() && hero.GetSpeed() == WalkSpeed &&
                   !MapManager::Instance().IsChangingMap() && SkillManifestConfig::Instance().GetPlayingCount() == 0;
        });
    bool hasArrived = false;
    // Keeps the outcome and not just the call: a walk that is broken off gives false, and the wait
    // below is not fulfilled.
    EXPECT_TRUE(ObjectWalk::Instance().WalkTo(MeadowPlaces::Arrival, ObjectWalk::ThisMap,
                                              [&](bool arrived) { hasArrived = arrived; }));
    PlayUntil([&] { return hasArrived; });
}

TEST_F(WorldAtRandomTest, TheGameMayEndAtAnyTime)
{
    const EmptyOpenGl empty;
    DoAnything();
    // Leaves the world with no state to follow, while objects, behaviours and walks of the random
    // frames may still be there. Nothing is compared afterwards; the test is that the game can be
    // taken down from here.
    Machine.SetState(nullptr);
}
