#pragma once

#include "Lib_Base/Inc/Register.h"

struct TeamInvitation;

class ITeamUI : public virtual ListenerBase
{
public:
    // Something is new about the player's team, its applicants, or the teams of others.
    virtual void OnTeamChanged() {}
    // Somebody asks the player, and waits for the answer.
    virtual void OnTeamInvitation(const TeamInvitation&) {}
    // The leader does: all shall walk behind him.
    virtual void OnFollowWanted() {}

protected:
    ~ITeamUI() = default;
};
