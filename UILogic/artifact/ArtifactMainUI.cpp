/*
 * Shows the player's artifact: its holes as cells, the gains and power as numbers, and the soul in
 * the first hole as a model that can be turned. A refresh reads everything from the artifact's
 * manager, while the turning goes on in Step(). The model is exchanged only when another one is
 * due.
 */
#include "UILogic/artifact/ArtifactMainUI.h"

#include "core/script/LuaSystem.h"
#include "Lib_Base/Inc/Format.h"
#include "logic/thing/ThingAttributeManager.h"
#include "logic/world/object/GameObjectManager.h"
#include "UILogic/skill/SkillViewUI.h"

namespace
{
constexpr int32_t SkillsButton = 1000001, PowerText = 1000003, TurnBack = 1000004, TurnForth = 1000005,
                  ExplainButton = 1000006, FirstHole = 1000100, FirstValue = 1000200, FirstLabel = 1000300,
                  PowerLabel = 1000309;

// Fighters with weapons read about attacks, the others about magic.
enum Callings : uint8_t
{
    Warrior = 1,
    Bowman = 2
};
// Where the two pairs begin among the gains: 2 and 3 are for attacks, 4 and 5 for magic.
constexpr int32_t FirstAttack = 2, FirstMagic = 4;
}

// The soul's own picture goes before that of its thing. A closed hole, or one whose soul has no
// thing, stays without a picture but keeps its level and its tip.
CellView ShowHole(size_t index)
{
    const ArtifactHole& hole = ArtifactManager::Instance().GetHole(index);
    const ThingAttribute* thing = ThingAttributeManager::Instance().FindThingAttribute(hole.Soul);
    const SoulConfig* soul = ArtifactConfig::Instance().FindSoul(hole.Soul);
    const bool hasPicture = soul && !soul->Texture.empty();
    CellView view = {.Count = hole.Level, .IsClosed = !hole.IsOpen, .Tip = ArtifactHoleTip{index}};
    if (hole.IsOpen && thing)
    {
        view.Icon = hasPicture ? soul->Texture : thing->Texture;
        view.IconRect = hasPicture ? soul->Icon : thing->Icon;
    }
    return view;
}

void ArtifactMainUI::SetUp()
{
    Open("ArtifactMainUI.xml", "ArtifactMainWindow");
    Cells.Add(FindAll(FirstHole, int32_t(ArtifactHoleCount)));
    Figure.emplace(Find("ArtifactModelShow"));
    Turner = {Find<UI::GUIButton>(TurnBack), Find<UI::GUIButton>(TurnForth)};
    SetHints({{FirstLabel, "AS_SP_M_Note0"},
              {FirstLabel + 1, "AS_SP_M_Note1"},
              {FirstLabel + 2, "AS_SP_M_Note2"},
              {FirstLabel + 3, "AS_SP_M_Note3"},
              {FirstLabel + 4, "AS_SP_M_Note4"},
              {FirstLabel + 5, "AS_SP_M_Note5"},
              {FirstLabel + 6, "AS_SP_M_Note6"},
              {FirstLabel + 7, "AS_SP_M_Note7"},
              {FirstLabel + 8, "AS_SP_M_Note8"},
              {PowerLabel, "AS_SP_M_SuperPower"},
              {ExplainButton, "AS_SP_M_Explain"},
              {SkillsButton, "AS_SP_M_ShowSkill"}});
    ArtifactManager::Instance().AddListener(this);
    LuaSystem::Instance().Bind("UIShow.ShowArtifactUI", [] { Instance().Toggle(); });
    LuaSystem::Instance().Bind("UIShow.OpenArtifactUI", [] { Instance().Show(); });
}

void ArtifactMainUI::Step()
{
    // A hidden figure keeps its angle.
    if (IsShown())
    {
        Figure->Turn(Turner.GetTurn());
    }
}

void ArtifactMainUI::Refresh()
{
    const ArtifactManager& artifact = ArtifactManager::Instance();
    const bool usesWeapon = GetMainPlayer().GetLook().Job & (Warrior | Bowman);
    for (int32_t i = 0; i < int32_t(SoulGainCount); ++i)
    {
        // Rounds down to the even number, so 4 and 5 both give 4. For a warrior or bowman that
        // pair is hidden, for others 2 and 3; the rest is shown to everybody.
        const int32_t pair = i / 2 * 2;
        const bool isOther = pair == (usesWeapon ? FirstMagic : FirstAttack);
        Find(FirstLabel + i)->SetVisible(!isOther);
        Find(FirstValue + i)->SetVisible(!isOther);
        Find(FirstValue + i)->SetText(Format(u"%u", artifact.GetGains()[size_t(i)]));
    }
    Find(PowerText)->SetText(Format(u"%u", artifact.GetPower()));
    Find("ArtifactName")->SetText(ArtifactConfig::Instance().GetSoulName(artifact.GetHole(0).Soul));
    FindOptional("NoSoul")->SetVisible(artifact.GetHole(0).Soul == 0);
    Cells.RefreshAll();
    ShowFigure();
}

void ArtifactMainUI::ShowFigure()
{
    const ArtifactHole& main = ArtifactManager::Instance().GetHole(0);
    const SoulConfig::Model* model =
        ArtifactConfig::Instance().FindSoulModel(main.Soul, main.Level, GetMainPlayer().GetLook().Race);
    // Records are compared by address. The same model is left alone, so a refresh for some other
    // reason does not turn the figure back to its first angle. The new one is noted before the
    // test for none, so an empty figure is cleared once.
    if (std::exchange(Shown, model) == model)
    {
        return;
    }
    if (!model)
    {
        return Figure->Clear();
    }
    HVObjectDesc look;
    look.Kind = HVObjectDesc::NormalModel;
    look.SubKind = 5;
    look.ModelFile = model->File;
    Figure->Show(look, model->Scale, model->OffsetY);
    Figure->SetAngle(ModelPreview::HalfAside);
}

CellView ArtifactMainUI::GetCell(int32_t id) const
{
    // The holes have consecutive ids: 1000103 is hole 3.
    return ShowHole(size_t(id - FirstHole));
}

// The buttons for turning are not handled here, as Turner is asked about them in Step().
bool ArtifactMainUI::OnClick(int32_t id)
{
    if (id == SkillsButton)
    {
        SkillViewUI::Instance().ShowSouls();
    }
    return id == SkillsButton;
}
