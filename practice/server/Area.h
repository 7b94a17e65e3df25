#pragma once

#include "practice/server/RequestInspection.h"

#include <functional>

class PracticeField;
class PracticeMonster;
struct PracticeHero;

// One part of what the practice world plays with the player: his things, his quests, his team. It answers the records
// that it has named in its constructor, and hears what happens to him. Areas.cpp has the list of all of them.
class PracticeArea
{
public:
    explicit PracticeArea(PracticeField& field) : Field(field) {}
    virtual ~PracticeArea() = default;
    PracticeArea(const PracticeArea&) = delete;
    PracticeArea& operator=(const PracticeArea&) = delete;

    // An earlier server has known what this area keeps, so many milliseconds ago. Some of it may be no longer possible.
    virtual void OnRemembered(uint64_t /*asleep*/) {}
    virtual void OnRoleBegun(PracticeHero& /*hero*/) {} // for good: it has nothing yet
    virtual void OnPlayerEntered() {}                   // the world, as one of his roles
    virtual void OnPlayerCame() {}                      // to his map
    virtual void OnPlayerWalked() {}
    virtual void OnPlayerFell() {}
    virtual void OnKilled(const PracticeMonster& /*prey*/) {} // by the player or his pet

    // Whether the player's game can have heard of an id that this area gives out.
    virtual bool IsKnown(const RequestId& /*id*/) { return false; }

protected:
    // Answers the records of that kind from now on. One that is damaged reaches nobody.
    template <typename Self, typename Kind>
    void On(void (Self::*answer)(const Kind&))
    {
        On<Kind>([this, answer](const Kind& request) { (static_cast<Self*>(this)->*answer)(request); });
    }
    template <typename Kind>
    void On(std::function<void(const Kind&)> answer)
    {
        Answer(Kind::Identifier, ReadFor<Kind>(std::move(answer)));
    }

    PracticeField& Field;

private:
    void Answer(uint16_t identifier, std::function<void(const NetMessage&)> answer);
};
