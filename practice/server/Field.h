#pragma once

#include "practice/server/Cave.h"
#include "practice/server/companions/Helpers.h"
#include "practice/server/companions/Mounts.h"
#include "practice/server/companions/Pets.h"
#include "practice/server/companions/Souls.h"
#include "practice/server/Drops.h"
#include "practice/server/Fight.h"
#include "practice/server/Guides.h"
#include "practice/server/Prologue.h"
#include "practice/server/Server.h"
#include "practice/server/Services.h"
#include "practice/server/social/Chat.h"
#include "practice/server/social/Guilds.h"
#include "practice/server/social/Relations.h"
#include "practice/server/social/Teams.h"
#include "practice/server/trade/Auction.h"
#include "practice/server/trade/Exchange.h"
#include "practice/server/trade/Malls.h"
#include "practice/server/trade/Shop.h"
#include "practice/server/trade/Stalls.h"
#include "practice/Villagers.h"

#include <map>
#include <memory>

// The world around the player: who stands and walks on his map, and where he is himself. Every operation may be called
// from any thread.
class PracticeField : public std::enable_shared_from_this<PracticeField>
{
public:
    explicit PracticeField(PracticeServer& server) : Server(server) {}

    // Brings a role into the world, to where it was last. The number of a role is its own for good.
    void Enter(uint32_t roleId, const RoleRecord& role);
    // A new one comes to the prologue first.
    void BeginPrologue(uint32_t roleId, const RoleRecord& role);

    void Add(std::vector<std::unique_ptr<PracticeFigure>> figures);
    // Out of the player's view, and into it again.
    void Hide(uint32_t figure);
    void Show(uint32_t figure);

    // The player is elsewhere at once: his game loads the map, even if it is the same.
    void MovePlayer(uint16_t map, const glm::vec2& place);

    // Of the player or another one.
    void SetPK(uint32_t object, const PracticePK& pk);
    // As long as one of the reasons holds, nobody may attack a player.
    void Protect(ProtectionNotice::Reason reason, bool on);
    // A good or bad state of the player or somebody else, by its number in Status.xml.
    void GiveStatus(uint32_t object, uint16_t status, uint32_t seconds)
    {
        Fighters.GiveStatus(object, status, seconds);
    }

    // Takes that much of his health, and all of it kills him.
    void Hurt(uint32_t object, uint32_t loss) { Fighters.Hurt(object, loss); }

    // How that role is by now.
    void Update(uint32_t roleId, RoleRecord& role);

    uint32_t GetPlayerId(); // of his object: another one on each line
    // Whether his game can have heard of it.
    bool IsKnown(const RequestId& id);

    // What the game asks and tells.
    void OnMapReady(const NetMessage& request);
    void OnWalked(const NetMessage& request);
    void OnModeWanted(const NetMessage& request);
    void OnLineEntered();
    PracticeFighters& GetFighters() { return Fighters; }
    PracticeFight& GetFights() { return Fights; }
    PracticeThings& GetThings() { return Things; }
    PracticeDrops& GetDrops() { return Drops; }
    PracticeQuests& GetQuests() { return Quests; }
    PracticeTalks& GetTalks() { return Talks; }
    PracticeServices& GetServices() { return Services; }
    PracticeShop& GetShop() { return Shop; }
    PracticeAuction& GetAuction() { return Auction; }
    PracticeChat& GetChat() { return Chat; }
    // Those that answer requests of their own.
    void ForEachArea(const auto& act)
    {
        act(Quests);
        act(Talks);
        act(Things);
        act(Services);
        act(Shop);
        act(Exchange);
        act(Stalls);
        act(Malls);
        act(Auction);
        act(Chat);
        act(Relations);
        act(Teams);
        act(Guilds);
        act(Pets);
        act(Mounts);
        act(Souls);
        act(Helpers);
        act(Cave);
        act(Prologue);
        act(Guides);
    }

private:
    friend PracticeFighters;
    friend PracticeFight;
    friend PracticeThings;
    friend PracticeDrops;
    friend PracticeQuests;
    friend PracticeTalks;
    friend PracticeServices;
    friend PracticeShop;
    friend PracticeExchange;
    friend PracticeStalls;
    friend PracticeMalls;
    friend PracticeAuction;
    friend PracticeChat;
    friend PracticeRelations;
    friend PracticeTeams;
    friend PracticeGuilds;
    friend PracticeVillage;
    friend PracticePets;
    friend PracticeMounts;
    friend PracticeSouls;
    friend PracticeHelpers;
    friend PracticeCave;
    friend PracticePrologue;
    friend PracticeGuides;

    PracticeHero& GetHero(uint32_t roleId, const RoleRecord& role);
    PracticeHero& GetPlayer() { return GetHero(Role, {}); }
    PracticePerson* FindPerson(uint32_t id); // null when he cannot be seen, or is dead
    // The other players, wherever they are. Null for none of them.
    std::vector<PracticePerson*> GetPeople() const;
    PracticePerson* FindRole(uint32_t role) const;
    PracticePerson* FindPresent(const std::u16string& name) const; // null when he is away, too
    bool IsPlayerHere() { return Visit != 0 && Visit == Server.GetConnection(); }
    bool IsSeen(const PracticeFigure& figure);

    // Not when the field has gone by then.
    void Later(uint32_t milliseconds, std::function<void()> action);
    void Tell(PracticeRecord record);
    void PutPlayerBack();
    void TellNumbers();
    void TellPK(uint32_t object, const PracticePK& pk);
    void TellWalk(const PracticeFigure& figure);
    void Arrive(PracticeFigure& figure);
    void GoOnLater(PracticeFigure& figure);
    void GoOn(PracticeFigure& figure);
    void Stop(PracticeFigure& figure) { figure.Walk = ++Walks; } // once it has ended its line

    PracticeServer& Server;
    std::map<uint32_t, std::unique_ptr<PracticeFigure>> Figures; // by id
    std::map<uint32_t, PracticeHero> Heroes;                     // of all roles that have come
    uint32_t Walks = 0;                                          // that have begun
    uint32_t Role = 0;
    std::u16string Name;
    uint32_t PlayerId = 1000;
    PracticePK PlayerPK;
    uint32_t Visit = 0; // the connection on which he has come to his map; 0 on the way there
    PracticeFighters Fighters{*this};
    PracticeFight Fights{*this};
    PracticeThings Things{*this};
    PracticeDrops Drops{*this};
    PracticeQuests Quests{*this};
    PracticeTalks Talks{*this};
    PracticeServices Services{*this};
    PracticeShop Shop{*this};
    PracticeExchange Exchange{*this};
    PracticeStalls Stalls{*this};
    PracticeMalls Malls{*this};
    PracticeAuction Auction{*this};
    PracticeChat Chat{*this};
    PracticeRelations Relations{*this};
    PracticeTeams Teams{*this};
    PracticeGuilds Guilds{*this};
    PracticePets Pets{*this};
    PracticeMounts Mounts{*this};
    PracticeSouls Souls{*this};
    PracticeHelpers Helpers{*this};
    PracticeCave Cave{*this};
    PracticePrologue Prologue{*this};
    PracticeGuides Guides{*this};
};

// Plays the meadow. The server keeps it.
std::shared_ptr<PracticeField> ServeField(PracticeServer& server);
