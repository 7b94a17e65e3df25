#pragma once

#include "Lib_Base/Inc/GameManager.h"
#include "Lib_Base/Inc/Singleton.h"
#include "logic/prologue/PrologueScreen.h"
#include "UILogic/window/LayoutWindow.h"

// What the scenes of the prologue lay over the picture: dark, and a picture until the player presses a key. It lies
// over all other windows and keeps the mouse from them.
class ContinueUI final : public GameManager, public LayoutWindow, public IPrologueEvent, public Singleton<ContinueUI>
{
public:
    void SetUp() override;

private:
    void FitPicture();
    void OnPrologueScreenChanged(const PrologueScreen& screen) override;
};
