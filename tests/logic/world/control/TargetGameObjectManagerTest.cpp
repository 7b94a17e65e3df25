/*
 * Checks which of several objects the mouse means, how a click or a key makes one the target, and
 * when the target is lost. The fixture listens to the target manager itself: a notice is written
 * to Heard, and then Inside runs, with which a test can act in the midst of the notice. Clicks and
 * hovering are told to the listeners of ShowLayerEventList, keys go through Lua. The target
 * manager is begun anew for each test, while the object manager is the current instance.
 */
#include "core/script/LuaSystem.h"
#include "Lib_Base/Inc/BehaviorMutexRegistry.h"
#include "logic/fight/PKSysLogic.h"
#include "logic/world/control/TargetGameObjectManager.h"
#include "logic/world/object/GameObjectManager.h"

#include <functional>
#include <gtest/gtest.h>

namespace
{
using enum MouseButton;

class TargetGameObjectManagerTest : public testing::Test, protected TargetGameObjectEvent
{
protected:
    TargetGameObjectManagerTest()
    {
        Objects.GetMainPlayer().SetId(1);
        SetFightRules(&PKSysLogic::BeginAnew());
        Targets.SetUp();
        Targets.AddListener(this);
    }

    template <typename Kind>
    Kind& Place(uint32_t id, float x = 0, GameObjectType type = Kind::ClassType)
    {
        Kind& object = *Objects.Obtain<Kind>(id, type);
        object.Set(ObjectProperty::MaxHP, 10);
        object.Set(ObjectProperty::HP, 10);
        object.SetPosition({x, 0, 0});
        return object;
    }

    // What the view tells of the objects below the mouse.
    std::string Click(MouseButton button, std::vector<uint32_t> objects)
    {
        // Only what this click causes is returned; notices from before are dropped.
        Heard.clear();
        ShowLayerEventList::Instance().Notify([&](ShowLayerEvent& listener)
                                              { listener.OnMouseObjects(button, objects, {}); });
        return Heard;
    }
    void Hover(std::vector<uint32_t> objects)
    {
        ShowLayerEventList::Instance().Notify([&](ShowLayerEvent& listener)
                                              { listener.OnHoverObjectsChanged(objects); });
    }
    uint32_t GetTarget() const
    {
        const GameObject* target = Targets.GetTargetObject();
        // 0 stands for no target, so the tests give no object that id.
        return target ? target->GetId() : 0;
    }

    void OnTargetChanged() override
    {
        Heard += "target " + std::to_string(GetTarget()) + " ";
        // This runs after the text is written, so a test can remove the target while the manager
        // is still telling of it.
        Inside();
    }
    void OnTargetClickedAgain() override
    {
        Heard += "again ";
        Inside();
    }

    // Another one comes with its id.
    void Replace(uint32_t id)
    {
        Objects.RemoveObject(id);
        Place<Monster>(id);
    }

    GameObjectManager& Objects = GameObjectManager::Instance();
    TargetGameObjectManager& Targets = TargetGameObjectManager::BeginAnew();
    std::string Heard;
    // It does nothing by default, because calling an empty std::function would throw.
    std::function<void()> Inside = [] {};
};
}

TEST_F(TargetGameObjectManagerTest, TheMouseMeansOneOfSeveral)
{
    enum : uint32_t
    {
        // The others count on from 1, so Keeper is 6; 77 and 78 below are ids that no object has.
        Self = 1,
        Other,
        Wolf,
        Boss,
        DeadWolf,
        Keeper
    };
    Place<ProxyPlayer>(Other);
    Place<Monster>(Wolf);
    Place<Monster>(Boss, 0, GameObjectType::Boss);
    Place<Monster>(DeadWolf).Set(ObjectProperty::HP, 0);
    Place<NPC>(Keeper);
    // An NPC goes before the rest, then whoever may be attacked: in Global mode that includes the
    // other player, in Peace only monsters. Among equals the last hit wins, so Wolf and Boss
    // change places with their order. A dead monster is meant only if nothing else that exists was
    // hit.
    struct
    {
        std::vector<uint32_t> Hits;
        PKMode Mode;
        uint32_t Meant;
    } const cases[] = {
        {{Wolf, Keeper, Other, Self}, PKMode::Global, Keeper}, {{Wolf, Other, Self, DeadWolf}, PKMode::Global, Other},
        {{Other, Self, Boss, Wolf}, PKMode::Peace, Wolf},      {{Other, Self, Wolf, Boss}, PKMode::Peace, Boss},
        {{DeadWolf, Self, Other}, PKMode::Peace, Other},       {{77, DeadWolf, 78}, PKMode::Peace, DeadWolf},
        {{77}, PKMode::Peace, ShowLayerEvent::NoObject},
    };
    for (const auto& [hits, mode, meant] : cases)
    {
        Objects.GetMainPlayer().Set(ObjectProperty::PKMode, uint32_t(mode));
        Hover(hits);
        EXPECT_EQ(Targets.GetPickedObjectID(), meant) << testing::PrintToString(hits);
    }
    const BehaviorMutexKey follow;
    // While this key is in the list, monsters are passed over, living or dead, so the player
    // himself remains.
    BehaviorMutexRegistry::Instance().GetList(GuardedAction::PickMonster).Add(follow);
    Hover({DeadWolf, Self, Wolf});
    EXPECT_EQ(Targets.GetPickedObjectID(), Self);
}

TEST_F(TargetGameObjectManagerTest, AClickSelectsWhoIsNear)
{
    // The limit is 30 units and includes 30 itself; 30.01 is just beyond it.
    Place<Monster>(2, 30);
    Place<Monster>(3, 30.01f);
    EXPECT_EQ(Click(LeftUp, {2}), "");
    EXPECT_EQ(Click(LeftDown, {2}), "target 2 ");
    EXPECT_EQ(Click(LeftDown, {3}), ""); // the old one stays
    EXPECT_EQ(Click(RightDown, {2}), "again ");
    Targets.SlowTick();
    EXPECT_EQ(GetTarget(), 2u);

    // Now it is too far on the other side. A click on the present target does not look at the
    // distance, so it still counts; the next slow tick lets the target go.
    Objects.FindObject(2)->SetPosition({-30.01f, 0, 0});
    EXPECT_EQ(Click(RightDown, {2}), "again ");
    Heard.clear();
    Targets.SlowTick();
    EXPECT_EQ(Heard, "target 0 ");

    Targets.SelectTarget(&Place<Monster>(4));
    // Unlike a click on something too far away, which leaves the old target in place, this call
    // gives up target 4 and leaves none.
    Targets.SelectTarget(Objects.FindObject(3));
    EXPECT_EQ(GetTarget(), 0u);
}

// Whatever hears of it may end the object, and another one may come with its id at once.
TEST_F(TargetGameObjectManagerTest, NothingOfAnObjectIsLeftForTheNextOneWithItsId)
{
    Place<Monster>(2);
    Hover({2});
    Click(LeftDown, {2});
    Heard.clear();
    Replace(2);
    // The target is gone at once for whoever asks, but the listeners are told at the slow tick,
    // and only once although two follow.
    EXPECT_EQ(GetTarget(), 0u);
    EXPECT_EQ(Targets.GetPickedObjectID(), ShowLayerEvent::NoObject);
    Targets.SlowTick();
    Targets.SlowTick();
    EXPECT_EQ(Heard, "target 0 ");

    int leaves = 1;
    // The counter lets only the first notice replace the object. The first click leaves no target,
    // the second selects the new object and keeps it, and after the counter is set again, the
    // repeated click loses that one too.
    Inside = [&] { leaves-- > 0 ? Replace(2) : void(); };
    EXPECT_EQ(Click(LeftDown, {2}), "target 2 ");
    EXPECT_EQ(GetTarget(), 0u);
    EXPECT_EQ(Click(LeftDown, {2}), "target 2 ");
    leaves = 1;
    EXPECT_EQ(Click(LeftDown, {2}), "again ");
    EXPECT_EQ(GetTarget(), 0u);

    struct Leaving : IGameObjectManagerEvent
    {
        // This selects the object just as it is being removed; the choice must not pass to the
        // next one with its id.
        void OnObjectRemoved(GameObject& object) override { TargetGameObjectManager::Instance().SelectTarget(&object); }
    } leaving;
    Objects.AddListener(&leaving);
    Replace(2);
    EXPECT_EQ(GetTarget(), 0u);
}

TEST_F(TargetGameObjectManagerTest, AKeySelectsOneAfterTheOther)
{
    // Of the monsters, 3 is too far away and 5 is dead, so the key goes from 2 to 4 to 6 and
    // begins again at 2. The NPC and the other player take turns under the key for friends.
    Place<Monster>(2);
    Place<Monster>(3, 100);
    Place<Monster>(4);
    Place<Monster>(5).Set(ObjectProperty::HP, 0);
    Place<Monster>(6);
    Place<NPC>(7);
    Place<ProxyPlayer>(8);
    auto press = [this](const char* key)
    {
        LuaSystem::Instance().Call(std::string("Common.") + key);
        // 999 shows that the script returned no number, which 0 could not, as that means no
        // target.
        return LuaSystem::Instance().Call<uint32_t>("Common.GetPlayerTargetID").value_or(999);
    };
    for (uint32_t expected : {2, 4, 6, 2})
    {
        EXPECT_EQ(press("SelEnemy"), expected);
    }
    for (uint32_t expected : {8, 7, 8})
    {
        EXPECT_EQ(press("SelFriend"), expected);
    }
    Objects.ClearAll();
    EXPECT_EQ(press("SelEnemy"), 0u);
}
