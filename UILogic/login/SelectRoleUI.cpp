#include "UILogic/login/SelectRoleUI.h"

#include "core/message/AskPlayer.h"
#include "core/message/GameSession.h"
#include "core/message/MessageBox.h"
#include "gui/widget/GUICheckBox.h"
#include "Lib_Base/Inc/Format.h"
#include "Lib_Base/Inc/MessageTextManager.h"
#include "Lib_Base/Inc/Strings.h"
#include "platform/VirtualKeys.h"
#include "platform/WindowMessages.h"
#include "session/AdapterStateLogic.h"
#include "session/LoginServerManage.h"
#include "UILogic/login/AdapterRoleUI.h"
#include "UILogic/window/RoleIndividualUI.h"
#include "UILogic/window/RoleTexts.h"

namespace
{
constexpr int32_t MostRoles = 4;

enum WidgetId : int32_t
{
    LogoButton = 190225,
    EnterButton,
    DeleteButton = 190229,
    CreateButton,
    ServersButton = 190232,
    PlaceText,
    TurnForth = 190235,
    TurnBack,
    // Each entry has one of every kind.
    Frame = 190340,
    Portrait = Frame + MostRoles,
    Name = Portrait + MostRoles,
    Level = Name + MostRoles,
    Calling = Level + MostRoles,
    Ring = Calling + MostRoles
};

// Of a deletion.
const char* GetRefusalKey(RoleAnswer::Result result)
{
    using enum RoleAnswer::Result;
    switch (result)
    {
    case CannotDelete: return "CanNotDeleteRole";
    case CannotDelete1:
    case CannotDelete2: return "CanNotDeleteRole1";
    default: return "DeleteRoleError";
    }
}
}

void SelectRoleUI::SetUp()
{
    Fasten(*Open("SelectRoleUI.xml", "SelectRoleBackground"));
    Fasten(*Find("PlayerWin"));
    Find(ServersButton)->SetVisible(false);
    AdapterRoleUI::KeepApart(*Find("PlayerWin"), *FindOptional("EnterWin"));
    Turner = {Find<UI::GUIButton>(TurnBack), Find<UI::GUIButton>(TurnForth)};
    std::u16string place = ReplaceAll(GetMessageText("RA_ServerLine"), u"{%Server}", CurrentSession.Server);
    Find(PlaceText)->SetText(ReplaceAll(place, u"{%Line}", Format(u"%d", CurrentSession.Line)));
    Receive(&SelectRoleUI::OnRoles);
    Receive(&SelectRoleUI::OnAnswer);
    MessageSubject::Instance().AddWindowReceiver(this);
    Begin();
    FindOptional("NobodyText")->SetVisible(false); // as long as the server has not said so
}

void SelectRoleUI::Begin()
{
    Show();
    ShowRoles();
    Choose(int32_t(Roles.size()) - 1);
}

void SelectRoleUI::AddRoleEntry(const RoleRecord& role)
{
    if (Roles.size() < MostRoles)
    {
        Roles.push_back(role);
    }
}

void SelectRoleUI::OnRoles(const RoleList& list)
{
    GetMessageBox().Close();
    if (!list.Roles.empty())
    {
        Roles = list.Roles;
        Choose(0);
    }
    ShowRoles();
}

void SelectRoleUI::ShowRoles()
{
    FindOptional("NobodyText")->SetVisible(Roles.empty());
    for (int32_t i = 0; i < MostRoles; ++i)
    {
        const bool isThere = i < int32_t(Roles.size());
        for (int32_t part : {Frame, Portrait, Name, Level, Calling, Ring})
        {
            Find(part + i)->SetVisible(isThere);
        }
        if (isThere)
        {
            ShowEntry(i);
        }
    }
}

void SelectRoleUI::ShowEntry(int32_t index)
{
    const RoleRecord& role = Roles[size_t(index)];
    RoleIndividualUI::ShowFace(*Find(Portrait + index), RoleIndividualUI::GetPortraitTexture(role.Look));
    Find(Name + index)->SetText(role.Name);
    Find(Level + index)->SetText(Format(u"%d", role.Level));
    Find(Calling + index)->SetText(RoleTexts::GetCalling(role.Look.Job));
}

// -1 for nobody.
void SelectRoleUI::Choose(int32_t index)
{
    Chosen = index;
    for (int32_t i = 0; i < MostRoles; ++i)
    {
        Find<UI::GUICheckBox>(Frame + i)->SetChecked(i == Chosen);
    }
    Turner.SetVisible(Chosen != -1);
    for (int32_t button : {EnterButton, DeleteButton})
    {
        Find(button)->SetEnable(Chosen != -1);
    }
    if (!IsShown())
    {
        return; // the figure is the one that the player makes
    }
    if (Chosen == -1)
    {
        AdapterRoleUI::Instance().ClearModel();
        return;
    }
    const RoleRecord& role = Roles[size_t(Chosen)];
    AdapterStateLogic::Instance().SetSelectedRole(role);
    AdapterRoleUI::Instance().ShowRole(role.Look, role.Parts);
}

void SelectRoleUI::Step()
{
    if (IsShown())
    {
        AdapterRoleUI::Instance().Rotate(Turner.GetTurn());
    }
}

bool SelectRoleUI::OnWindowMessage(uint32_t message, uintptr_t wParam, intptr_t)
{
    const bool enters = message == WM_KEYUP && wParam == VK_RETURN && IsShown();
    if (enters)
    {
        EnterGame();
    }
    return enters;
}

bool SelectRoleUI::OnClick(int32_t id)
{
    switch (id)
    {
    case LogoButton: AdapterStateLogic::Instance().ReturnToLogo(); break;
    case ServersButton: AdapterStateLogic::Instance().ReturnToServerList(); break;
    case EnterButton: EnterGame(); break;
    case DeleteButton: AskToDelete(); break;
    case CreateButton: AskToCreate(); break;
    default: break;
    }
    return true;
}

bool SelectRoleUI::OnWidgetEvent(const UI::GUIEvent& event)
{
    if (event.Is(UI::GUINotice::Checked))
    {
        const int32_t index = event.Element->GetID() - Frame;
        const bool isOther = 0 <= index && index < int32_t(Roles.size()) && index != Chosen;
        isOther ? Choose(index) : Find<UI::GUICheckBox>(event.Element->GetID())->SetChecked(true);
    }
    return false;
}

void SelectRoleUI::EnterGame()
{
    if (Chosen == -1)
    {
        InformPlayer(GetMessageText("NoSelcetedRole"));
        return;
    }
    AdapterStateLogic::Instance().EnterGame();
    AdapterRoleUI::Instance().WaitForServer("EnterGame");
}

void SelectRoleUI::AskToDelete()
{
    if (Chosen == -1)
    {
        InformPlayer(GetMessageText("PleaseSelectDelRole"));
        return;
    }
    const RoleRecord& chosen = Roles[size_t(Chosen)];
    AskPlayer(ReplaceAll(GetMessageText("DeleteRole"), u"{%Name}", chosen.Name) + u"\n" + GetMessageText("DeleteRole1"),
              [this, role = chosen]
              {
                  AdapterStateLogic::Instance().DeleteRole(role);
                  Deletions.push_back(role.Name);
              });
}

void SelectRoleUI::AskToCreate()
{
    Roles.empty() ? AdapterRoleUI::Instance().ShowCreation() : InformPlayer(GetMessageText("OneAccountOneRole"));
}

void SelectRoleUI::OnAnswer(const RoleAnswer& answer)
{
    if (answer.Request != CreateRoleRequest::Identifier && answer.Given == RoleAnswer::Result::NoRoles)
    {
        LoginServerManage::Instance().GiveUp("GetRoleFaild");
    }
    else if (answer.Request == DeleteRoleRequest::Identifier && !Deletions.empty())
    {
        OnDeletion(answer.Given);
    }
    else if (answer.Request == EnterWorldRequest::Identifier && AdapterStateLogic::IsRefusal(answer))
    {
        GetMessageBox().Close();
        InformPlayer(GetMessageText("GetRoleFaild"));
    }
}

// The server answers one after the other.
void SelectRoleUI::OnDeletion(RoleAnswer::Result result)
{
    const std::u16string name = Deletions.front();
    Deletions.pop_front();
    if (result == RoleAnswer::Result::Deleted)
    {
        std::erase_if(Roles, [&](const RoleRecord& role) { return role.Name == name; });
        ShowRoles();
        Choose(int32_t(Roles.size()) - 1);
        return;
    }
    GetMessageBox().Close();
    InformPlayer(GetMessageText(GetRefusalKey(result)));
}
