#pragma once

#include "practice/server/Area.h"
#include "practice/server/Figures.h"

// Which players may attack each other: the modes that they have chosen, and what they are guilty of.
class PracticeFeuds final : public PracticeArea
{
public:
    explicit PracticeFeuds(PracticeField& field);

    void OnPlayerCame() override;

    PKMode GetMode() { return GetPlayer().Mode; }
    // Of the player or another one.
    void SetPK(uint32_t object, const PracticePK& pk);
    void TellPK(uint32_t object, const PracticePK& pk);
    // The player has killed him, and is known for it unless the victim had it coming.
    void Blame(const PracticePerson& victim);
    // As long as one of the reasons holds, nobody may attack the player.
    void Protect(ProtectionNotice::Reason reason, bool on);

private:
    void ChooseMode(const PKModeRequest& request);

    PracticePK& GetPlayer();

    std::map<uint32_t, PracticePK> Players; // by role
};
