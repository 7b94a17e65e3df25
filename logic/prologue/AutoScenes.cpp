/*
 * Scenes that end by time, by a key, with an effect or through a message. Each start sets the
 * scene's state anew, so nothing from an earlier run counts. Fade and picture measure their
 * progress with a SceneClock in Update and end when it reaches 1. The picture also waits in
 * between, and there OnWindowMessage moves it on instead of the clock.
 */
#include "logic/prologue/AutoScenes.h"

#include "logic/prologue/PrologueScreen.h"
#include "logic/world/effect/EffectManager.h"
#include "logic/world/object/GameObjectManager.h"
#include "platform/Clock.h"
#include "platform/WindowMessages.h"

#include <cmath>

void SceneClock::Start()
{
    Begin = Clock::Milliseconds();
}

float SceneClock::GetPart(uint64_t milliseconds) const
{
    // 500 of 2000 ms give 0.25. The cap makes the end exactly 1, which the comparisons in the
    // scenes rely on.
    return std::min(float(Clock::Milliseconds() - Begin) / float(milliseconds), 1.0f);
}

void AutoSceneFade::Start()
{
    From = Screen.GetDarkness();
    // When the screen is already as dark as wanted, the scene is over at once instead of lasting
    // two seconds.
    Running = From != Goal;
    Clock.Start();
}

void AutoSceneFade::Update()
{
    constexpr uint64_t time = 2000;
    if (!Running)
    {
        return;
    }
    const float part = Clock.GetPart(time);
    // At 1 this gives exactly the goal, so a later fade to the same goal finds nothing to do.
    Screen.SetDarkness(std::lerp(From, Goal, part));
    Running = part < 1;
}

AutoSceneDark::AutoSceneDark(PrologueScreen& screen) : AutoSceneFade(screen, PrologueScreen::Dark) {}

void AutoSceneInformationA::Start()
{
    Now = Phase::Comes;
    IsPressed = false;
    Clock.Start();
}

void AutoSceneInformationA::Stop()
{
    Now = Phase::Over;
    Screen.AwaitKey(false);
    Screen.SetPicture(0);
}

void AutoSceneInformationA::Update()
{
    constexpr uint64_t coming = 2500, going = 800;
    if (Now == Phase::Comes)
    {
        const float part = Clock.GetPart(coming);
        Screen.SetPicture(part);
        Screen.AwaitKey(part == 1);
        // From here the clock no longer matters: the picture stays until a key or button has been
        // pressed and let go.
        Now = part == 1 ? Phase::Stays : Now;
    }
    else if (Now == Phase::Goes)
    {
        const float part = Clock.GetPart(going);
        Screen.SetPicture(1 - part);
        Now = part == 1 ? Phase::Over : Now;
    }
}

// He presses it and lets it go: what he still holds would go on in the game, and what he has held since before the
// picture is no answer to it.
void AutoSceneInformationA::OnWindowMessage(uint32_t message)
{
    const bool isReleased = message == WM_KEYUP || message == WM_LBUTTONUP;
    // Only a press while the picture stays is counted. The release need not be of the same key:
    // after a press, the first release of a key or the left button ends the wait.
    IsPressed |= Now == Phase::Stays && (message == WM_KEYDOWN || message == WM_LBUTTONDOWN);
    if (IsPressed && isReleased)
    {
        IsPressed = false;
        Now = Phase::Goes;
        Screen.AwaitKey(false);
        // The 800 ms of fading out count from the release, not from the start of the scene.
        Clock.Start();
    }
}

void AutoSceneEffect::Start()
{
    Effect = EffectManager::Instance().CreateEffect({File, EffectKind::Screen}, {GetMainPlayer().GetId()});
}

void AutoSceneEffect::Stop()
{
    // The id is cleared, so a repeated stop does not name an effect that is already gone.
    EffectManager::Instance().StopEffect(std::exchange(Effect, 0));
}

bool AutoSceneEffect::IsRunning() const
{
    return EffectManager::Instance().IsPlaying(Effect);
}

void AutoSceneWaiting::Start()
{
    // Cleared before attaching, so that an arrival from an earlier run does not count and a new
    // one is not wiped out.
    HasCome = false;
    Clock.Start();
    MessageSubject::Instance().Attach(Record, this);
}
