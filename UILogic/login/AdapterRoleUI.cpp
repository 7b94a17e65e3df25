/*
 * Keeps the one figure that the screens for choosing and making a role share, and switches between
 * those screens. ShowRole builds the figure anew and starts its entry action, whose animation
 * event leads on to the idle action. ChangeParts and Rotate work on the figure that is there and
 * do nothing without one. WaitForServer puts up a timed box whose result gives up the login.
 */
#include "UILogic/login/AdapterRoleUI.h"

#include "Lib_Base/Inc/MessageTextManager.h"
#include "session/LoginFigures.h"
#include "session/LoginServerManage.h"
#include "Show/GraphicsManager.h"
#include "Show/object/RoleAvatarConfig.h"
#include "UILogic/login/CreateRoleUI.h"
#include "UILogic/login/SelectRoleUI.h"

#include <algorithm>
#include <glm/gtc/constants.hpp>

namespace
{
constexpr float Lean = 0.11f; // back, towards the camera that looks down
// Indexed by the Kind of the model key, so each kind that ShowRole lets through needs an entry
// here.
constexpr float ScaleByModel[] = {1.0f, 1.02f, 1.02f, 0.9f, 1.1f};
constexpr uint32_t StandAction = 1;
constexpr uint32_t AnswerSeconds = 20;
}

void AdapterRoleUI::SetUp()
{
    const RoleStand stand = ReadRoleStand();
    Place = stand.Place;
    Scale = stand.Scale;
}

void AdapterRoleUI::ShowSelection()
{
    CreateRoleUI::Instance().Hide();
    SelectRoleUI::Instance().Begin();
}

void AdapterRoleUI::ShowCreation()
{
    SelectRoleUI::Instance().Hide();
    CreateRoleUI::Instance().Begin();
}

void AdapterRoleUI::KeepApart(const UI::IGUIElement& window, UI::IGUIElement& box)
{
    constexpr float gap = 8;
    const UI::GUIPoint place = box.GetPosition();
    // With the window's right edge at 300, a box at 250 moves to 308, while one at 400 stays. Its
    // height on the screen is kept.
    box.SetPosition({std::max(place.X, window.GetLocalRect().Right + gap), place.Y});
}

void AdapterRoleUI::ShowRole(const RoleLook& role, const AvatarParts& parts)
{
    Model.reset(); // with whatever it did
    constexpr RoleModelKey nobody;
    const RoleModelKey key = MakeRoleModelKey(role);
    if (key.Kind == nobody.Kind || key.SubKind == nobody.SubKind)
    {
        return;
    }
    const RoleAvatarConfig::Avatar* avatar = RoleAvatarConfig::Instance().FindAvatarMax(key);
    // Must be set before the entry action plays, since OnAnimationEvent goes on with it.
    IdleAction = avatar ? avatar->IdleAction : StandAction;

    GraphicsManager& graphics = GraphicsManager::Instance();
    Model = graphics.CreateObject(graphics.MakePreviewId());
    Model->Create(BuildRoleDesc(role, parts));
    Model->SetGroundSnap(false);
    Model->SetPosition(Place);
    Model->SetScale(Scale * ScaleByModel[key.Kind]);
    Model->SetPitch(Lean);
    Model->SetDirection(glm::pi<float>());
    // Without an avatar there is no entry: the figure stands from the start, and no event is
    // tracked.
    Model->PlayAction(avatar ? avatar->EntryAction : StandAction, !avatar);
    if (avatar)
    {
        Model->AddTrackEvent(*this, avatar->EntryAction);
    }
}

void AdapterRoleUI::OnAnimationEvent(uint32_t, uint32_t)
{
    Model->PlayAction(IdleAction, true);
}

void AdapterRoleUI::ChangeParts(const AvatarParts& parts)
{
    if (Model)
    {
        // All but the parts is taken from the present description, so the caller need not know the
        // role.
        HVObjectDesc look = Model->GetDesc();
        look.Parts = parts;
        Model->Create(look);
    }
}

void AdapterRoleUI::Rotate(float radians)
{
    if (Model && radians != 0)
    {
        Model->SetDirection(Model->GetDirection() + radians);
    }
}

void AdapterRoleUI::WaitForServer(const char* textKey)
{
    // The box has no buttons, and its result comes to OnMessageBoxResult, which gives up whatever
    // the result says.
    GetMessageBox().ShowTimed(0, IMessageBox::None, GetMessageText(textKey), u"{%time}", AnswerSeconds, this);
}

void AdapterRoleUI::OnMessageBoxResult(const MessageBoxResult&)
{
    LoginServerManage::Instance().GiveUp("QuestGameServerInfoFailed");
}
