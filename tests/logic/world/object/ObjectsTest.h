/*
 * Provides the fixture that the object tests build on: a folder with a tiny map, new managers for
 * objects and their numbers, and helpers that send records as the server would. The records go
 * through the shared message subject to the managers. Time stands still unless a test moves it,
 * which makes steps and waiting exact. The tables are written before the managers are set up, and
 * the main player gets his id last.
 */
#pragma once

#include "core/config/ClientConfig.h"
#include "core/message/MessageSubject.h"
#include "logic/world/object/GameObjectManager.h"
#include "logic/world/object/GameObjectPropertyManager.h"
#include "platform/Clock.h"
#include "Show/GraphicsManager.h"
#include "tests/GameFolder.h"
#include "tests/records/TellGame.h"

#include <gtest/gtest.h>

// Objects as records bring them, all in the middle of a map. Its tables have one NPC, which greets with action 6.
class ObjectsTest : public testing::Test
{
protected:
    // The ids are distinct and none is 0. Self belongs to the main player, who is there without a
    // record.
    static constexpr uint32_t Self = 1, Wolf = 2, Lin = 3, Han = 4;

    ObjectsTest()
    {
        Clock::SetByHand(1000, 1'000'000'000);
        const std::string texts = ClientConfig::Instance().GetLocalizationPath() + "Scene/";
        Folder.Write(texts + "SceneMap.xml", "<Maps><Map Name='Hill'/></Maps>");
        Folder.Write(texts + "Hill/NPC.Xml", "<Localization><NPC Name='Han' Talk='Hey!'/></Localization>");
        Folder.Write("GameObjects/Hill/NPC.xml", "<NPCInfo><NPC Type='0' Name='Han' TalkID='6'/></NPCInfo>");
        Objects.ClearAll(); // those of another test
        Objects.SetUp();
        Numbers.SetUp();
        Objects.GetMainPlayer().SetId(Self);
    }

    static void Send(std::span<const std::byte> record) { MessageSubject::Instance().SetMessage(NetMessage(record)); }

    static void BringMonster(uint32_t id) { TellGame(MonsterArrival{.Id = id, .HP = 100, .MaxHP = 100}); }
    // A different role under the same id counts as another player, which is what the parameter is
    // for.
    static void BringPlayer(uint32_t id, uint32_t role = 600)
    {
        TellGame(PlayerArrival{.Name = u"Lin", .Id = id, .RoleId = role, .HP = 100, .MaxHP = 100, .Speed = 0.09f});
    }
    static void BringNPC(uint32_t id) { TellGame(NPCArrival{.Id = id}); }
    static void TakeAway(uint32_t id) { TellGame(ObjectLeft{id}); }

    // A frame with its steps and a slow tick.
    void Play()
    {
        // Three steps of 20 ms are the 60 ms that the frame below is drawn with.
        for (int i = 0; i < 3; ++i)
        {
            Clock::Advance(20);
            Objects.Step();
        }
        GraphicsManager::Instance().Render(60);
        Objects.SlowTick();
    }

    // Comes first, so that the folder exists before the managers begin. Members are built in the
    // order of their declaration.
    GameFolder Folder;
    GameObjectManager& Objects = GameObjectManager::BeginAnew();
    GameObjectPropertyManager& Numbers = GameObjectPropertyManager::BeginAnew();
};
