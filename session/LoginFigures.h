#pragma once

#include "Lib_Base/Inc/GameManager.h"
#include "Lib_Base/Inc/Singleton.h"
#include "Lib_Base/Inc/TimerManager.h"
#include "Show/GraphicsManager.h"

class XMLRow;

// Where the role stands that the player chooses or makes, unless the table of the figures says so.
struct RoleStand
{
    glm::vec3 Place{-0.091789f, 1.28f, -5.15465f};
    float Scale = 1.0f;
};
RoleStand ReadRoleStand();

// The figures and effects in the picture behind the login, from the table "GameObjects/Login/Figures.xml". Without that
// table there are none.
class LoginFigures final : public GameManager, public ITimer, public ShowLayerEvent, public Singleton<LoginFigures>
{
public:
    void SetUp() override;

private:
    struct Effect
    {
        std::string File;
        HVEffectDesc Motion;
        std::string Hit; // plays once where it has flown to; empty for none
    };

    void AddFigure(const XMLRow& row);
    void AddEffect(const XMLRow& row);
    void OnTimer(int32_t effect, uintptr_t) override;
    void OnEffectFinished(uint32_t effect, uint32_t source) override;

    std::vector<HVObjectPtr> Figures; // with them go their effects
    std::vector<Effect> Effects;
};
