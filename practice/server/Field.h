#pragma once

#include "practice/server/Area.h"
#include "practice/server/Hero.h"
#include "practice/server/Server.h"
#include "records/ObjectRecords.h"

#include <algorithm>
#include <memory>

class PracticeMemory;

// The world around the player, and where he is himself. What happens in it is up to its areas. Every operation may be
// called from any thread.
class PracticeField : public std::enable_shared_from_this<PracticeField>
{
public:
    explicit PracticeField(PracticeServer& server);
    ~PracticeField();

    // There is one of each kind. They hear what happens in the order in which they were added, and may use those before
    // them from the beginning.
    template <typename Area>
    void Add()
    {
        Areas.push_back(std::make_unique<Area>(*this));
    }
    template <typename Area>
    Area& Get() const
    {
        const auto isIt = [](const auto& area) { return dynamic_cast<Area*>(area.get()) != nullptr; };
        return static_cast<Area&>(**std::ranges::find_if(Areas, isIt));
    }
    void ForEachArea(const auto& act)
    {
        std::ranges::for_each(Areas, [&](const auto& area) { act(*area); });
    }

    // The records that areas answer. A test that holds one back on the server's side has it answered later.
    void On(uint16_t identifier, PracticeServer::Answer answer);
    const std::map<uint16_t, PracticeServer::Answer>& GetAnswers() const { return Answers; }
    void Answer(const NetMessage& request) { Answers.at(request.GetIdentifier())(request); }

    // Brings a role into the world, to where it was last. The number of a role is its own for good.
    void Enter(uint32_t roleId, const RoleRecord& role);
    // How that role is by now.
    void Update(uint32_t roleId, RoleRecord& role);
    // The player is elsewhere at once: his game loads the map, even if it is the same.
    void MovePlayer(uint16_t map, const glm::vec2& place);

    // What is to outlive the server.
    PracticeMemory& GetMemory() { return *Memory; }
    // What an earlier one has written at that time of it. False when it makes no sense: then, nothing has changed.
    bool Remember(std::span<const std::byte> kept, uint64_t time);

    PracticeHero& GetHero(uint32_t roleId, const RoleRecord& role);
    std::map<uint32_t, PracticeHero>& GetHeroes() { return Heroes; } // by role
    PracticeHero& GetPlayer() { return GetHero(Role, {}); }
    uint32_t GetRole() const { return Role; }
    const std::u16string& GetName() const { return Name; }
    uint32_t GetPlayerId() const; // of his object: another one on each line
    bool IsPlayerHere() { return Visit != 0 && Visit == Server.GetConnection(); } // on his map

    // Reports of his game.
    void OnLineEntered();
    void OnMapReady();
    void OnWalked(const WalkReport& report);

    // Whether his game can have heard of it.
    bool IsKnown(const RequestId& id);

    PracticeServer& GetServer() const { return Server; }
    // Not when the field has gone by then.
    void Later(uint32_t milliseconds, std::function<void()> action);
    // Only if the player is still where he is now, and has not come anew.
    void LaterHere(uint32_t milliseconds, std::function<void()> action);
    template <typename Kind>
    void Tell(Kind record)
    {
        if (Server.GetConnection() != 0) // nobody hears it while there is no game
        {
            Server.Send(std::move(record));
        }
    }
    // Nothing while the player is on his way to a map.
    template <typename Kind>
    void TellOnMap(Kind record)
    {
        if (IsPlayerHere())
        {
            Tell(std::move(record));
        }
    }

private:
    void PutPlayerBack();
    void TellNumbers();

    PracticeServer& Server;
    std::map<uint16_t, PracticeServer::Answer> Answers; // by the records' identifiers
    std::vector<std::unique_ptr<PracticeArea>> Areas;
    std::map<uint32_t, PracticeHero> Heroes; // of all roles that have come
    const std::unique_ptr<PracticeMemory> Memory;
    uint32_t Role = 0;
    std::u16string Name;
    uint32_t PlayerId = 1000;
    uint32_t Visit = 0;    // the connection on which he has come to his map; 0 on the way there
    uint32_t Arrivals = 0; // at any map
};

// Plays the meadow. The server keeps it.
std::shared_ptr<PracticeField> ServeField(PracticeServer& server);
