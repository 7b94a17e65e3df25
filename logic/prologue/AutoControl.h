#pragma once

#include "core/message/IDataStreamControl.h"
#include "logic/prologue/IAutoScene.h"

#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <vector>

// Base of the controls that play something while the player cannot act. What he does ends with it. Where the server
// puts him meanwhile, he comes to afterwards; only another line, or the world anew, does not wait.
class ScriptedControl : public IDataStreamControl
{
public:
    void Enter() override;
    void OnNetMessage(const NetMessage& message) override;

protected:
    // The second one is in force when he is led away too early. Without it, he may go at any time.
    ScriptedControl(const std::string& name, IDataStreamControl* whenLedAway)
        : IDataStreamControl("Auto Data Stream Control " + name), WhenLedAway(whenLedAway)
    {
    }
    ~ScriptedControl() = default;

    // It is over: that one follows, and gets what has waited.
    void GoOn(IDataStreamControl& next);

private:
    IDataStreamControl* const WhenLedAway;
    std::optional<NetMessage> Placement;
};

// Plays one scene after the other.
class AutoControl final : public ScriptedControl
{
public:
    using Scenes = std::vector<std::unique_ptr<IAutoScene>>;
    // Says what follows the last one.
    using Ending = std::function<IDataStreamControl&()>;

    AutoControl(const std::string& name, IDataStreamControl* whenLedAway, Scenes scenes, Ending ending)
        : ScriptedControl(name, whenLedAway), All(std::move(scenes)), End(std::move(ending))
    {
    }

    void Enter() override;
    void Leave() override;
    void Update() override;
    void SlowTick() override;
    void Step() override;
    bool OnWindowMessage(uint32_t message, uintptr_t wParam, intptr_t lParam) override;

private:
    IAutoScene* GetScene() const { return Current < All.size() ? All[Current].get() : nullptr; }

    const Scenes All;
    const Ending End;
    size_t Current = 0;
};
