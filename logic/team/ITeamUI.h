#pragma once

#include "Lib_Base/Inc/Register.h"

struct TeamInvitation;

class ITeamUI : public virtual ListenerBase
{
public:
    // Whatever there is to know of the player's team, of those who would like to join it, and of the teams of others.
    virtual void OnTeamChanged() {}
    // Somebody asks the player, and waits for the answer.
    virtual void OnTeamInvitation(const TeamInvitation&) {}
    // The leader does: all shall walk behind him.
    virtual void OnFollowWanted() {}

protected:
    ~ITeamUI() = default;
};
