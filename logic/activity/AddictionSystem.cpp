/*
 * Keeps the stage that the server's last notice gave, tells the player of it, and lets scripts and
 * other code ask for it or cut a gain by it.
 */
#include "logic/activity/AddictionSystem.h"

#include "core/message/TellPlayer.h"
#include "core/script/LuaSystem.h"
#include "Lib_Base/Inc/Format.h"

using enum PlayStage;

void AddictionSystem::SetUp()
{
    Receive(&AddictionSystem::OnNotice);
    LuaSystem::Instance().Bind("Common.GetManageredState", [] { return uint32_t(Instance().GetPlayInfo()); });
}

void AddictionSystem::OnNotice(const PlayTimeNotice& notice)
{
    // Whatever else the server sends counts as Fresh, so Unknown lasts only until the first
    // notice.
    Stage = notice.Stage == Tired || notice.Stage == Overtired ? notice.Stage : Fresh;
    TellPlayer(Format("Addiction_Stage%u", uint32_t(Stage)));
}

uint32_t AddictionSystem::Reduce(uint32_t gain) const
{
    // Whole numbers round down: of a gain of 5 a tired player keeps 2, an overtired one nothing.
    return Stage == Tired ? gain / 2 : Stage == Overtired ? 0 : gain;
}
