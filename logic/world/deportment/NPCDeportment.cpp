/*
 * Alternates between a long idle and one stretch, whose end leads back to Stand and a new random
 * waiting time.
 */
#include "logic/world/deportment/NPCDeportment.h"

#include "Lib_Base/Inc/RandomGen.h"
#include "logic/world/object/GameObject.h"
#include "platform/Clock.h"

void NPCDeportment::Stand()
{
    constexpr uint32_t least = 10'000, most = 20'000;
    StandsUntil = Clock::Milliseconds() + least + nsTool::RandomGen::Random(most - least + 1);
    GetOwner()->PlayAction(ObjectAction::Idle);
}

void NPCDeportment::OnSlowTick()
{
    // The check for Idle keeps a stretch that is still playing from being started again.
    if (GetOwner()->GetAction() == ObjectAction::Idle && Clock::Milliseconds() >= StandsUntil)
    {
        GetOwner()->PlayActionOnce(ObjectAction::Idle2);
    }
}
