/*
 * Shows a shrine with its level, bonus, keeper and next costs, and in a second window the members
 * who could keep it. The main window owns the second one, opens it for its own shrine and hides it
 * when it closes or turns to another shrine. What a shrine adds is found by the distance of its
 * kind from the first shrine, for members and levels alike. Clicks pass orders to the
 * BuildingManager, and notices of changed guild data make both windows refresh.
 */
#include "UILogic/guild/CAttrributeBuild.h"

#include "core/message/TellPlayer.h"
#include "gui/layout/UILoader.h"
#include "Lib_Base/Inc/Format.h"
#include "Lib_Base/Inc/MessageTextManager.h"
#include "logic/guild/ConsortiaManager.h"
#include "logic/world/object/GameObjectManager.h"
#include "UILogic/guild/BuildingWindow.h"

namespace
{
constexpr int32_t WindowId = 391800, BuildButton = 391804, RenewButton = 391805, ChooseButton = 391806,
                  LeaveButton = 391807, Picture = 391808, LevelText = 391809, BonusText = 391810, OwnText = 391811,
                  SumText = 391812, OwnerText = 391813, FirstCost = 391815, FirstTime = 391825;
constexpr int32_t CloseButton = 391851, AssignButton = 391856, MemberList = 391858;

// Of what a shrine of that kind adds.
size_t GetAttribute(const BuildingId& shrine)
{
    // The shrine kinds must follow one another in the order of the values. A kind before
    // FirstShrine wraps round to a huge number, which GetValue turns into 0.
    return size_t(shrine.Kind) - size_t(BuildingKind::FirstShrine);
}

uint32_t GetValue(const BuildingId& shrine, const ShrineValues& values)
{
    const size_t attribute = GetAttribute(shrine);
    return attribute < values.size() ? values[attribute] : 0;
}
}

void ShrineKeeperUI::SetUp()
{
    Open("ConsortiaSetManger.xml", "SettingWin");
    SetCloseButtons({CloseButton});
    CloseWithEscape();
    Members = RowTable(Find<UI::GUIListBox>(MemberList), {{0, 125}, {136, 235}}, "T_Consortia");
    ConsortiaNoticeRegister::Instance().AddListener(this);
}

// They come one by one.
void ShrineKeeperUI::OpenFor(const BuildingId& shrine)
{
    Shrine = shrine;
    // Refresh lists the candidates known so far, and each notice of changed data asks for it
    // again.
    GetGuild().GetBuildingManager().RequestCandidates(shrine);
    RefreshLater();
    Show();
}

void ShrineKeeperUI::Refresh()
{
    std::vector<RowTable::Row> rows;
    for (const auto& [role, values] : GetGuild().GetBuildingManager().GetCandidateTable())
    {
        // A candidate who is not found among the members is left out. The role is the id of the
        // row, so the choice can be read back in OnClick.
        if (const ConsortiaMember* member = GetGuild().FindMember(role))
        {
            rows.push_back({role, {member->Name, Format(u"%u", GetValue(Shrine, values))}});
        }
    }
    Members.Show(std::move(rows));
}

bool ShrineKeeperUI::OnClick(int32_t id)
{
    const uint32_t chosen = Members.GetChosenId();
    // An id of 0 means that no row is chosen. The click still counts as handled, but the window
    // stays open.
    if (id == AssignButton && chosen != 0)
    {
        GetGuild().GetBuildingManager().AssignOwner(Shrine, chosen);
        Hide();
    }
    return id == AssignButton;
}

void CAttrributeBuild::SetUp()
{
    Load("AttrributeBuild_Template.xml");
    Open("ConsortiaAttribute.xml", WindowId);
    Keepers.SetUp();
    ConsortiaNoticeRegister::Instance().AddListener(this);
}

void CAttrributeBuild::OpenFor(const BuildingId& shrine)
{
    // The list there belongs to the previous shrine, and an assignment made from it would go to
    // that one.
    Keepers.Hide();
    Shrine = shrine;
    RefreshLater();
    Show();
}

void CAttrributeBuild::Refresh()
{
    if (!GetGuild().HasConsortia())
    {
        return Hide();
    }
    const ConsortiaConfig& rules = ConsortiaConfig::Instance();
    const BuildingManager& buildings = GetGuild().GetBuildingManager();
    // Null when the guild has no such building; the uses below depend on that check.
    const BuildingManager::Building* building = buildings.FindBuilding(Shrine);
    const uint8_t level = buildings.GetLevel(Shrine), most = rules.GetMaxLevel(Shrine.Kind);
    const BuildingLevelRecord* now = rules.FindBuildingLevel(Shrine.Kind, level);
    const BuildingLevelRecord* next = rules.FindBuildingLevel(Shrine.Kind, level + 1u);
    // The templates are numbered from 0 for the first shrine, and the spelling of the name must
    // match the layout's.
    if (const UITemplate* look =
            UILoader::Instance().FindTemplate(Format("T_AttrBulidTextture_%u", uint32_t(GetAttribute(Shrine)))))
    {
        Find(Picture)->SetTexture(look->Texture);
        Find(Picture)->SetVertexBase(true);
        Find(Picture)->SetTextureRect(look->TextureRect);
    }
    GetWindow()->SetText(rules.GetBuildingName(Shrine.Kind));
    Find(LevelText)->SetText(
        FillText("BuildingLvl", {{u"{%level}", Format(u"%u", level)}, {u"{%max_level}", Format(u"%u", most)}}));
    Find("ContentText")->SetText(DescribeBuilding(Shrine.Kind, level));

    // The keeper himself has nothing of what he adds.
    const bool isOwner = buildings.IsOwner(Shrine), isBuilt = building && level != 0;
    const ConsortiaMember* owner = building ? GetGuild().FindMember(building->Owner) : nullptr;
    // The bonus comes from the level's record, the other part from the values stored with the
    // building. With 50 and 12, a member sees 50, 12 and 62, while the keeper sees 50, 0 and 50.
    const uint32_t bonus = isBuilt && now ? GetValue(Shrine, now->ShrineValues) : 0;
    const uint32_t own = isBuilt && !isOwner ? GetValue(Shrine, building->Values) : 0;
    Find(OwnerText)->SetText(owner ? owner->Name : u"");
    Find(BonusText)->SetText(Format(u"%u", bonus));
    Find(OwnText)->SetText(Format(u"%u", own));
    // Added in 64 bits, so that two large values cannot wrap round.
    Find(SumText)->SetText(Format(u"%u", uint64_t(bonus) + own));

    ShowBuildTime(FindAll(FirstTime, 3), next ? next->Seconds : 0);
    ShowCosts(FindAll(FirstCost, 4), next ? next->Cost : ResourceSet());
    // Unlike the hall, a shrine can be begun from level 0. Costs that cannot be paid do not
    // disable the button.
    Find(BuildButton)->SetEnable(level < most && !buildings.IsOrdered(Shrine));
    Find(BuildButton)->SetText(GetMessageText(level == 0 ? "BuildBuilding" : "UpgradeBuilding"));
    // Choosing needs a finished first level and the right to do it; the two buttons after it
    // depend only on being the keeper.
    Find(ChooseButton)->SetEnable(isBuilt && GetGuild().May(ConsortiaAction::ChooseOwner));
    Find(RenewButton)->SetEnable(isOwner);
    Find(LeaveButton)->SetEnable(isOwner);
}

bool CAttrributeBuild::OnClick(int32_t id)
{
    BuildingManager& buildings = GetGuild().GetBuildingManager();
    switch (id)
    {
    case BuildButton: buildings.Advance(Shrine); return true;
    case RenewButton: buildings.RenewOwnValues(Shrine); return true;
    // Only this case opens a window; the others ask the BuildingManager to act on the shrine of
    // the last OpenFor.
    case ChooseButton: Keepers.OpenFor(Shrine); return true;
    case LeaveButton: buildings.StepDown(Shrine); return true;
    default: return false;
    }
}
