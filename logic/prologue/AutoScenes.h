#pragma once

#include "core/message/MessageSubject.h"
#include "logic/prologue/IAutoScene.h"

#include <string>

class PrologueScreen;

// How far something is that takes so long.
class SceneClock
{
public:
    void Start();
    float GetPart(uint64_t milliseconds) const; // 1 once it is over

private:
    uint64_t Begin = 0;
};

// The picture becomes darker or lighter.
class AutoSceneFade : public IAutoScene
{
public:
    void Start() override;
    void Update() override;
    bool IsRunning() const override { return Running; }

protected:
    AutoSceneFade(PrologueScreen& screen, float goal) : Screen(screen), Goal(goal) {}

private:
    PrologueScreen& Screen;
    const float Goal;
    float From = 0;
    SceneClock Clock;
    bool Running = false;
};

class AutoSceneDark final : public AutoSceneFade
{
public:
    explicit AutoSceneDark(PrologueScreen& screen);
};

class AutoSceneUndark final : public AutoSceneFade
{
public:
    explicit AutoSceneUndark(PrologueScreen& screen) : AutoSceneFade(screen, 0) {}
};

// A picture, until the player presses a key or clicks.
class AutoSceneInformationA final : public IAutoScene
{
public:
    explicit AutoSceneInformationA(PrologueScreen& screen) : Screen(screen) {}

    void Start() override;
    void Stop() override;
    void Update() override;
    void OnWindowMessage(uint32_t message) override;
    bool IsRunning() const override { return Now != Phase::Over; }

private:
    enum class Phase
    {
        Comes,
        Stays,
        Goes,
        Over
    };
    PrologueScreen& Screen;
    SceneClock Clock;
    Phase Now = Phase::Over;
    bool IsPressed = false;
};

// An effect over the whole picture.
class AutoSceneEffect final : public IAutoScene
{
public:
    explicit AutoSceneEffect(std::string file) : File(std::move(file)) {}

    void Start() override;
    void Stop() override;
    bool IsRunning() const override;

private:
    const std::string File;
    uint32_t Effect = 0;
};

// Waits until the server has sent that record, but not for ever.
class AutoSceneWaiting final : public IAutoScene, public MessageObserver
{
public:
    AutoSceneWaiting(uint16_t record, uint64_t longest) : Record(record), Longest(longest) {}

    void Start() override;
    void Stop() override { StopListening(); }
    bool IsRunning() const override { return !HasCome && Clock.GetPart(Longest) < 1; }

private:
    void OnRecord(const NetMessage&) override { HasCome = true; }

    const uint16_t Record;
    const uint64_t Longest; // milliseconds
    SceneClock Clock;
    bool HasCome = false;
};
