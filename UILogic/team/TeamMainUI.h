#pragma once

#include "Lib_Base/Inc/GameManager.h"
#include "Lib_Base/Inc/Singleton.h"
#include "logic/social/Petitions.h"
#include "logic/team/TeamLogic.h"
#include "UILogic/team/TeamTabs.h"
#include "UILogic/window/ChoiceMenu.h"
#include "UILogic/window/ModelPreview.h"

#include <array>

// The player's team: who belongs to it, who could, and what the leader decides. Invitations to other teams are answered
// here, too.
class TeamMainUI final : public GameManager, public LayoutWindow, public ITeamUI, public Singleton<TeamMainUI>
{
public:
    void SetUp() override;

private:
    // A member: his figure, and what there is to know of him.
    struct Card
    {
        UI::ElementRef<> Row, Light, Name, Calling, Place;
        std::unique_ptr<ModelPreview> Figure = {};
        AvatarParts Worn = {}; // as the figure shows them
        uint32_t Role = 0;     // 0 for nobody
    };

    bool OnClick(int32_t id) override;
    std::u16string GetHint(const UI::IGUIElement& element) const override;
    void OnShown() override { RefreshLater(); }
    void OnHidden() override;
    void Refresh() override;

    void OnTeamChanged() override { RefreshLater(); }
    void OnTeamInvitation(const TeamInvitation& invitation) override;
    void OnFollowWanted() override;

    void ShowCard(Card& card, const TeamMember* member) const;
    void ShowButtons();
    void Rename();

    std::array<Card, TeamInfo::MostMembers> Cards;
    uint32_t Chosen = 0; // a role
    ChoiceMenu PickMenu, CommonMenu;
    NearbyPlayersTab Nearby;
    ApplicantsTab Applicants;
    Petitions Wishes;
};
