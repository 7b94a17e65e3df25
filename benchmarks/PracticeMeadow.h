#pragma once

#include "core/config/ClientConfig.h"
#include "core/config/FrameInfo.h"
#include "core/message/MessageSubject.h"
#include "game/StateMachineManager.h"
#include "logic/world/object/GameObjectManager.h"
#include "platform/Clock.h"
#include "practice/folder/World.h"
#include "practice/server/World.h"
#include "tests/GameFolder.h"
#include "tests/GlWindow.h"

// The player stands in the meadow of the practice world, alone, and all that begins with the world is there.
class PracticeMeadow
{
public:
    // The function may change its files before they are read.
    explicit PracticeMeadow(const std::function<void(const GameFolder& world)>& change = {}, int width = 640,
                            int height = 480)
        : Screen(width, height)
    {
        AnySingleton::StartNextGame();
        Clock::SetByHand(1000, 1'000'000'000);
        WriteWorld(".", Server.GetPort());
        ServeWorld(Server);
        ClientConfig::Instance().Reload();
        if (change)
        {
            change(Folder);
        }
        ClientConfig::Instance().SetParameter(u"userid", u"somebody");
        ClientConfig::Instance().SetParameter(u"autoenter", u"1");
        Machine.StartUp();
        while (!Objects().GetMainPlayer().CanAct()) // the numbers come after the map
        {
            PlayFrame();
        }
        Objects().ClearAll();
    }
    ~PracticeMeadow()
    {
        Machine.Shutdown();
        StateMachineManager::Destroy();
        AnySingleton::StartNextGame(); // other benchmarks begin anew
        Clock::RunByItself();
    }

    // 20 ms of the game's time.
    void PlayFrame()
    {
        Machine.Frame();
        Clock::Sleep(FrameInfo::StepTime);
    }

    static void Bring(std::span<const std::byte> record) { MessageSubject::Instance().SetMessage(NetMessage(record)); }
    static GameObjectManager& Objects() { return GameObjectManager::Instance(); }

private:
    GameFolder Folder;
    PracticeServer Server;
    GlWindow Screen;

protected:
    StateMachineManager& Machine = StateMachineManager::Instance();
};
