#include "logic/world/CameraManager.h"

void CameraManager::SetUp() {}

void CameraManager::Update() {}

void CameraManager::ApplyPreset() {}

bool CameraManager::OnWindowMessage(uint32_t, uintptr_t, intptr_t)
{
    return false;
}
