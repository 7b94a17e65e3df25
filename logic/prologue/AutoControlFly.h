#pragma once

#include "logic/prologue/AutoControl.h"
#include "logic/prologue/AutoFly.h"

// The player flies. He may look around, and do nothing else.
class AutoControlFly final : public ScriptedControl
{
public:
    AutoControlFly();

    void Enter() override;
    void Leave() override;
    void Update() override;
    void SlowTick() override;
    void Step() override { Flight.Step(); }
    bool OnWindowMessage(uint32_t message, uintptr_t wParam, intptr_t lParam) override;

private:
    AutoFly Flight;
    glm::vec3 Departure{0.0f};
};
