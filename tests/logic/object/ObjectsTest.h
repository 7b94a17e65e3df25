/*
 * Builds the records that a server would send and passes them to the game through MessageSubject,
 * so that objects appear and vanish by the same road as in play. Time stands under the test's
 * control and moves by Play, which runs the steps and the slow tick of all objects. The managers
 * are begun anew for each test, and the hero gets his number by hand, since no record of entry is
 * sent.
 */
#pragma once

#include "core/message/MessageSubject.h"
#include "logic/object/GameObjectManager.h"
#include "logic/object/GameObjectPropertyManager.h"
#include "platform/Clock.h"
#include "practice/Figures.h"
#include "tests/GameFolder.h"

#include <gtest/gtest.h>

// Objects as records bring them, in a world without content.
class ObjectsTest : public testing::Test
{
protected:
    static constexpr uint32_t Self = 1, Wolf = 2, Lin = 3, Han = 4;

    ObjectsTest()
    {
        // The clock is set before the managers are set up, so that none of them starts from real
        // time.
        Clock::SetByHand(1000, 1'000'000'000);
        Objects.SetUp();
        Numbers.SetUp();
        Objects.GetMainPlayer().SetId(Self);
    }

    static void Send(std::span<const std::byte> record) { MessageSubject::Instance().SetMessage(NetMessage(record)); }

    static void BringMonster(uint32_t id)
    {
        Send(PracticeMonster(id, {.Type = 1, .Level = 5, .MaxHP = 100}, {1, 2}).DescribeArrival(0).Finish());
    }
    static PracticeRecord DescribePlayer(uint32_t id, uint32_t role = 600)
    {
        PracticePerson person(id, {3, 4}, {3, 5});
        person.RoleId = role;
        person.Role.Name = u"Lin";
        return person.DescribeArrival(0);
    }
    // Two players brought with the default share role 600, so a test that tells them apart by role
    // has to pass another.
    static void BringPlayer(uint32_t id, uint32_t role = 600) { Send(DescribePlayer(id, role).Finish()); }
    static void BringNPC(uint32_t id)
    {
        PracticeRecord record(15001);
        record.At(8).Write(id);
        Send(record.Finish(32));
    }
    static void TakeAway(uint32_t id)
    {
        PracticeRecord record(15003);
        // The number stands at 4 in this record, but at 8 in the one that brings an NPC.
        record.At(4).Write(id);
        Send(record.Finish());
    }

    // A slow tick with its steps.
    void Play()
    {
        // Three steps of 20 let 60 pass before the slow tick.
        for (int i = 0; i < 3; ++i)
        {
            Clock::Sleep(20);
            Objects.Step();
        }
        Objects.SlowTick();
    }

    GameFolder Folder;
    GameObjectManager& Objects = GameObjectManager::BeginAnew();
    GameObjectPropertyManager& Numbers = GameObjectPropertyManager::BeginAnew();
};
