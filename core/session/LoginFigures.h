#pragma once

#include "Lib_Base/Inc/GameManager.h"
#include "Lib_Base/Inc/Singleton.h"
#include "Lib_Base/Inc/TimerManager.h"
#include "Show/GraphicsManager.h"

// Who stands in the picture behind the login, and what flies through it: "GameObjects/Login/Figures.xml". Without that
// table nobody does.
class LoginFigures final : public GameManager, public ITimer, public Singleton<LoginFigures>
{
public:
    void SetUp() override;
    void Release() override;

private:
    struct Effect
    {
        std::string File;
        HVEffectDesc Motion;
    };

    void AddFigure(const class XMLRow& row);
    void AddEffect(const XMLRow& row);
    void OnTimer(int32_t effect, uintptr_t) override;

    std::vector<HVObjectPtr> Figures;
    std::vector<Effect> Effects;
};
