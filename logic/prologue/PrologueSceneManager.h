#pragma once

#include "core/message/RecordReceiver.h"
#include "Lib_Base/Inc/GameManager.h"
#include "Lib_Base/Inc/Singleton.h"
#include "logic/prologue/AutoControlFly.h"
#include "logic/prologue/PrologueScreen.h"
#include "records/WorldRecords.h"

// The first map that a new hero comes to. Scenes play there when he arrives, when he has won, and when he leaves it.
class PrologueSceneManager final : public GameManager, public RecordReceiver, public Singleton<PrologueSceneManager>
{
public:
    static constexpr int32_t Map = 99;

    PrologueSceneManager();

    void SetUp() override;

    PrologueScreen& GetScreen() { return Screen; }

    // He flies away. False anywhere else, and while something else is going on.
    bool StartFlight();

private:
    void OnWorldEntry(const WorldEntry& entry);
    void OnPrologueEnded(const PrologueEnded&);

    PrologueScreen Screen;
    AutoControl Arrival, Victory, Journey;
    AutoControlFly Flight;
};
