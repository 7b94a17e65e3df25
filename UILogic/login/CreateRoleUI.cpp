#include "UILogic/login/CreateRoleUI.h"

#include "core/message/AskPlayer.h"
#include "core/message/MessageBox.h"
#include "gui/widget/GUICheckBox.h"
#include "gui/widget/GUIContainer.h"
#include "gui/widget/GUIText.h"
#include "Lib_Base/Inc/Format.h"
#include "Lib_Base/Inc/MessageTextManager.h"
#include "Lib_Base/Inc/RandomGen.h"
#include "Lib_Base/Inc/Strings.h"
#include "logic/social/WordFilter.h"
#include "platform/VirtualKeys.h"
#include "session/AdapterStateLogic.h"
#include "Show/object/RoleAvatarConfig.h"
#include "UILogic/login/AdapterRoleUI.h"
#include "UILogic/login/SelectRoleUI.h"
#include "UILogic/tooltip/SuspendMng.h"
#include "UILogic/window/RoleIndividualUI.h"
#include "UILogic/window/RoleTexts.h"

namespace
{
enum PeopleIndex : size_t
{
    Men,
    Women,
    Giants,
    Elves
};

struct People
{
    uint8_t Sex, Race;
    const char *Description, *Tooltip;
};
constexpr People Peoples[] = {{1, 1, "RA_MaleDiscrip", "RA_MaleHover"},
                              {2, 1, "RA_FemaleDiscrip", "RA_FemaleHover"},
                              {1, 2, "RA_GiantDiscrip", "RA_GiantsHover"},
                              {2, 4, "RA_ElfDiscrip", "RA_ElfHover"}};

bool IsMan(const RoleLook& role)
{
    return role.Sex == Peoples[Men].Sex && role.Race == Peoples[Men].Race;
}

struct Calling
{
    uint8_t Job;
    PeopleIndex People;
    const char* Description;
};
constexpr Calling Callings[] = {{1, Giants, "RA_WarriorDiscrip"},
                                {2, Men, "RA_BowmanDiscrip"},
                                {4, Elves, "RA_MageDiscrip"},
                                {8, Women, "RA_PoetDiscrip"}};

struct FeatureRow
{
    uint32_t Count;
    const char* TextKey; // with the model and the value; null for a picture
};
constexpr FeatureRow FeatureRows[] = {
    {6, "HairStyle_%d_%d"}, {9, "HairColor_%d_%d"}, {6, "FaceShape_%d_%d"}, {6, nullptr}};
constexpr uint16_t FirstHair = 101; // style and colour: both 1
constexpr uint16_t HoodStyle = 6;

enum WidgetId : int32_t
{
    ReturnButton = 190243,
    CreateButton,
    TurnForth,
    TurnBack,
    FirstPeople = 190256,
    FirstCalling = FirstPeople + int32_t(std::size(Peoples)),
    FirstFeature = 190270, // for each: its button back, its button forth, its value
    AnyButton = 190290
};
constexpr int32_t WidgetsOfFeature = 3;

const char* GetRefusalKey(RoleAnswer::Result result)
{
    using enum RoleAnswer::Result;
    switch (result)
    {
    case WrongLength: return "NameDemand";
    case ForbiddenName: return "NameIllegal";
    case HasRole: return "OnlyOneRole";
    case NameTaken: return "NameRegistered";
    default: return "GetRoleFaild";
    }
}

// The key of what is wrong with a name; null for nothing.
const char* FindFault(const std::u16string& name)
{
    constexpr size_t shortest = 4, longest = 16;
    const size_t width = GetTextDisplayWidth(name);
    if (width < shortest || width > longest)
    {
        return "NameDemand";
    }
    const bool hasMarkup = name.find_first_of(u"{}|&") != name.npos; // others would read it as something else
    return hasMarkup || WordFilter::Instance().HasForbiddenWord(name) ? "NameIllegal" : nullptr;
}
}

void CreateRoleUI::SetUp()
{
    Fasten(*Open("RoleCreateUI.xml", "RoleCreateBackground"));
    GetWindow()->SetTexture("");
    for (const char* window : {"HeroChoiceWin", "HeroIntro", "JobIntro"})
    {
        Fasten(*Find(window));
    }
    for (const char* words : {"RaceInfoContent", "ProfInfoContent"})
    {
        constexpr float indent = 10;
        Find(words)->SetTextOffset(UI::GUIRect::FromEdges(indent, 0, indent, 0));
    }
    AdapterRoleUI::KeepApart(*FindOptional("CallingWin"), *FindOptional("NameWin"));
    Open("RoleCreateUI.xml", "HeroNameEdit"); // which hears Enter
    Name = Find<UI::GUIEdit>("HeroNameEdit");
    Name->SetKeepFocus(true);
    Name->SetClipboard(true); // and the input method
    NameHint = FindOptional("NameHint");
    Turner = {Find<UI::GUIButton>(TurnBack), Find<UI::GUIButton>(TurnForth)};
    Receive(&CreateRoleUI::OnAnswer);
}

void CreateRoleUI::Begin()
{
    Role = {};
    Role.Look.Face = 1;
    Name->Clear();
    Show();
    ChooseCalling(0);
    Name->SetEdit(true);
}

void CreateRoleUI::Step()
{
    if (IsShown())
    {
        AdapterRoleUI::Instance().Rotate(Turner.GetTurn());
        NameHint->SetVisible(Name->IsTextEmpty());
    }
}

void CreateRoleUI::ChooseCalling(size_t calling)
{
    const Calling& chosen = Callings[calling];
    for (size_t i = 0; i < std::size(Callings); ++i)
    {
        Find<UI::GUICheckBox>(FirstCalling + int32_t(i))->SetChecked(i == calling);
    }
    if (Role.Look.Job == chosen.Job)
    {
        return;
    }
    if (IsMan(Role.Look))
    {
        Role.Parts[AvatarPart::Top] = {}; // others don't keep the hood
    }
    Role.Look.Job = chosen.Job;
    FindOptional("JobHeading")->SetText(RoleTexts::GetCalling(chosen.Job));
    Explain("Container1", "ProfInfoContent", chosen.Description);
    ShowPeople(chosen.People);
    Dress();
    ShowFeatures();
    AdapterRoleUI::Instance().ShowRole(Role.Look, Role.Parts);
}

// Those that the calling does not belong to are out of reach.
void CreateRoleUI::ShowPeople(size_t people)
{
    Role.Look.Sex = Peoples[people].Sex;
    Role.Look.Race = Peoples[people].Race;
    FindOptional("HeroHeading")->SetText(Find(FirstPeople + int32_t(people))->GetText());
    Explain("Container", "RaceInfoContent", Peoples[people].Description);
    for (size_t i = 0; i < std::size(Peoples); ++i)
    {
        auto button = Find<UI::GUICheckBox>(FirstPeople + int32_t(i));
        button->SetChecked(i == people);
        button->SetEnable(i == people);
    }
}

void CreateRoleUI::Explain(std::string_view area, std::string_view words, const char* textKey)
{
    constexpr float rim = 18;
    auto text = Find<UI::GUIText>(words);
    text->SetText(GetMessageText(textKey));
    UI::GUIRect place = text->GetLocalRect();
    place.Bottom = place.Top + float(text->GetTextHeight()) + rim;
    text->SetRect(place);
    Find<UI::GUIContainer>(area)->ScrollToTop();
}

// In what the calling begins with. Face and hair stay those that the player has chosen, but men wear its hood.
void CreateRoleUI::Dress()
{
    const RoleAvatarConfig::Avatar* avatar = RoleAvatarConfig::Instance().FindAvatarMax(MakeRoleModelKey(Role.Look));
    if (!avatar)
    {
        return;
    }
    const AvatarParts before = std::exchange(Role.Parts, avatar->Look.Parts);
    const uint16_t hair = before[AvatarPart::Top].Id, face = before[AvatarPart::Head].Id;
    Role.Parts[AvatarPart::Top].Id = hair == 0 ? FirstHair : hair;
    Role.Parts[AvatarPart::Head].Id = face == 0 ? 1 : face;
    SetFeature(Feature::HairStyle, IsMan(Role.Look) ? HoodStyle : GetFeature(Feature::HairStyle));
}

uint32_t CreateRoleUI::GetModel() const
{
    return MakeRoleModelKey(Role.Look).Kind;
}

bool CreateRoleUI::HasSpecialHair() const
{
    return RoleAvatarConfig::Instance().FindSpecialHead(GetModel(), uint8_t(GetFeature(Feature::HairStyle)));
}

uint32_t CreateRoleUI::GetFeature(Feature feature) const
{
    const uint32_t hair = Role.Parts[AvatarPart::Top].Id;
    switch (feature)
    {
    case Feature::HairStyle: return hair / 100;
    case Feature::HairColor: return hair % 100;
    case Feature::FaceShape: return Role.Parts[AvatarPart::Head].Id;
    case Feature::Portrait: break;
    }
    return Role.Look.Face;
}

void CreateRoleUI::SetFeature(Feature feature, uint32_t value)
{
    uint16_t& hair = Role.Parts[AvatarPart::Top].Id;
    switch (feature)
    {
    case Feature::HairStyle: hair = uint16_t(value * 100 + hair % 100); break;
    case Feature::HairColor: hair = uint16_t(hair / 100 * 100 + value); break;
    case Feature::FaceShape: Role.Parts[AvatarPart::Head].Id = uint16_t(value); break;
    case Feature::Portrait: Role.Look.Face = uint8_t(value); break;
    }
    if (HasSpecialHair())
    {
        hair = uint16_t(hair / 100 * 100 + 1);
    }
}

// After the last comes the first.
void CreateRoleUI::StepFeature(Feature feature, int32_t step)
{
    const uint32_t count = FeatureRows[size_t(feature)].Count;
    SetFeature(feature, (GetFeature(feature) - 1 + count + uint32_t(step)) % count + 1);
    ShowFeatures();
    AdapterRoleUI::Instance().ChangeParts(Role.Parts);
}

void CreateRoleUI::ChooseAnyFeatures()
{
    for (size_t i = 0; i < std::size(FeatureRows); ++i)
    {
        SetFeature(Feature(i), 1 + nsTool::RandomGen::Random(FeatureRows[i].Count));
    }
    ShowFeatures();
    AdapterRoleUI::Instance().ChangeParts(Role.Parts);
}

void CreateRoleUI::ShowFeatures()
{
    for (size_t i = 0; i < std::size(FeatureRows); ++i)
    {
        auto value = Find(FirstFeature + WidgetsOfFeature * int32_t(i) + 2);
        if (const char* key = FeatureRows[i].TextKey)
        {
            value->SetText(GetMessageText(Format(key, GetModel(), GetFeature(Feature(i)))));
        }
        else
        {
            RoleIndividualUI::ShowFace(*value, RoleIndividualUI::GetPortraitTexture(Role.Look));
        }
    }
    const int32_t colour = FirstFeature + WidgetsOfFeature * int32_t(Feature::HairColor);
    for (int32_t id = colour; id < colour + WidgetsOfFeature; ++id)
    {
        Find(id)->SetEnable(!HasSpecialHair());
    }
}

bool CreateRoleUI::OnClick(int32_t id)
{
    switch (id)
    {
    case ReturnButton: AdapterRoleUI::Instance().ShowSelection(); return true;
    case CreateButton: Create(); return true;
    case AnyButton: ChooseAnyFeatures(); break;
    default: break;
    }
    const int32_t widget = id - FirstFeature;
    if (0 <= widget && widget < WidgetsOfFeature * int32_t(std::size(FeatureRows)))
    {
        StepFeature(Feature(widget / WidgetsOfFeature), widget % WidgetsOfFeature == 0 ? -1 : 1);
    }
    Name->SetEdit(true); // whatever he changes, he can go on typing
    return true;
}

bool CreateRoleUI::OnWidgetEvent(const UI::GUIEvent& event)
{
    if (event.Kind == UI::GUIEventKind::Key)
    {
        const bool isEnter = event.IsRelease(VK_RETURN);
        if (isEnter)
        {
            Create();
        }
        return isEnter;
    }
    if (event.Is(UI::GUINotice::Hovered))
    {
        ShowTooltip(*event.Element);
    }
    if (event.Is(UI::GUINotice::Left))
    {
        SuspendMng::Instance().HideAll();
    }
    if (event.Is(UI::GUINotice::Checked))
    {
        Find<UI::GUICheckBox>(event.Element->GetID())->SetChecked(true); // something is always chosen
        const int32_t calling = event.Element->GetID() - FirstCalling;
        if (0 <= calling && calling < int32_t(std::size(Callings)))
        {
            ChooseCalling(size_t(calling));
        }
        Name->SetEdit(true);
    }
    return false;
}

void CreateRoleUI::ShowTooltip(const UI::IGUIElement& button)
{
    const size_t people = size_t(button.GetID() - FirstPeople), calling = size_t(button.GetID() - FirstCalling);
    if (people < std::size(Peoples))
    {
        SuspendMng::Instance().ShowText(GetMessageText(Peoples[people].Tooltip), button.GetRect());
    }
    else if (calling < std::size(Callings))
    {
        SuspendMng::Instance().ShowText(RoleTexts::GetCalling(Callings[calling].Job), button.GetRect());
    }
}

void CreateRoleUI::Create()
{
    const std::u16string typed = Name->GetText(), name = typed.substr(0, typed.find_last_not_of(u' ') + 1);
    if (const char* fault = typed.empty() ? "RoleName" : FindFault(name))
    {
        Complain(fault);
        return;
    }
    Role.Name = name;
    IsAsked = true;
    Name->SetEdit(false);
    AdapterStateLogic::Instance().CreateRole(Role);
    AdapterRoleUI::Instance().WaitForServer("CreateRole");
}

// Afterwards he goes on with the name.
void CreateRoleUI::Complain(const char* textKey)
{
    Name->SetEdit(false);
    InformPlayer(GetMessageText(textKey), [this] { Name->SetEdit(true); });
}

void CreateRoleUI::OnAnswer(const RoleAnswer& answer)
{
    if (answer.Request != CreateRoleRequest::Identifier || !std::exchange(IsAsked, false))
    {
        return;
    }
    GetMessageBox().Close();
    if (answer.Given != RoleAnswer::Result::Created)
    {
        Complain(GetRefusalKey(answer.Given));
        return;
    }
    SelectRoleUI::Instance().AddRoleEntry(AdapterStateLogic::Instance().GetPendingRole());
    AdapterRoleUI::Instance().ShowSelection();
    SelectRoleUI::Instance().EnterGame();
}
