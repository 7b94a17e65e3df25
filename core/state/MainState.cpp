/*
 * Hands update, slow tick and step to the data-stream control instead of the base's call lists.
 */
#include "core/state/MainState.h"

#include "core/message/DataStreamControlManager.h"

void MainState::Update()
{
    DataStreamControlManager::Instance().Update();
}

void MainState::SlowTick()
{
    DataStreamControlManager::Instance().SlowTick();
}

void MainState::Step()
{
    DataStreamControlManager::Instance().Step();
}
