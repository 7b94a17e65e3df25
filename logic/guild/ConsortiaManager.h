#pragma once

#include "Lib_Base/Inc/GameManager.h"
#include "Lib_Base/Inc/Singleton.h"
#include "logic/guild/MainConsortia.h"
#include "logic/talk/NPCTalkManager.h"

#include <optional>

// All guilds that the player has heard of, his own, and who belongs to which. Somebody at an NPC founds new ones.
class ConsortiaManager final : public GameManager,
                               public RecordReceiver,
                               public INPCTalkInjector,
                               public Singleton<ConsortiaManager>
{
public:
    void SetUp() override;
    void SlowTick() override;

    MainConsortia& GetMainConsortia() { return Own; }
    const MainConsortia& GetMainConsortia() const { return Own; }

    // Nothing for one that nobody has heard of.
    std::optional<Consortia> FindConsortia(uint32_t id) const;
    std::u16string GetConsortiaName(uint32_t id) const;
    // The player's own first, and the others as they became known.
    std::vector<Consortia> CollectConsortias() const;

    // Asks for news of a guild, now and then.
    void RequestConsortiaDetail(uint32_t id) const;

    // The player reads why not. True when the server is asked.
    bool CreateConsortia(const std::u16string& name, uint32_t npc) const;
    bool InviteMember(const std::u16string& name) const;
    bool ApplyToJoin(uint32_t guild) const;
    void AnswerInvitation(uint32_t inviter, uint32_t guild, bool accepts) const;
    void AnswerApplication(uint32_t applicant, bool accepts) const;

    // For UnionManager: that guild belongs to the alliance now, or to none.
    void SetUnion(uint32_t guild, uint32_t alliance, const std::u16string& name);

private:
    void OnList(const ConsortiaList& list);
    void OnPlayer(const PlayerConsortiaInfo& info);
    void OnWords(const ConsortiaWords& words);
    void OnChairmanChanged(const ConsortiaChairmanChange& change);
    void OnMemberLeft(const ConsortiaMemberLeft& left);
    void OnFounded(const ConsortiaFounding& founded);
    void OnInvitation(const ConsortiaInvitation& invitation);
    void OnInvitationAnswer(const ConsortiaInvitationAnswer& answer);
    void OnApplication(const ConsortiaApplication& application);
    void OnApplicationAnswer(const ConsortiaApplicationAnswer& answer);
    void OnEnded(const ConsortiaEnded& ended);

    // Of a player, be he in view or not.
    struct Membership
    {
        uint32_t Guild = 0;
        std::u16string Name{}; // of the guild, once it is known
    };

    std::vector<NPCTalkEntry> GetTalkEntries(uint32_t npc, uint32_t services) override;
    void OnTalkEntrySelected(uint32_t npc, uint32_t entry) override;

    ConsortiaResult CheckFounder() const;
    ConsortiaResult CheckCreation(const std::u16string& name) const;
    Consortia* FindOther(uint32_t id);
    Consortia* GetOrAddOther(uint32_t id); // null when there are too many
    void Join(uint32_t guild);
    void Leave();
    void TellChanged();
    void NamePlayers();

    MainConsortia Own;
    std::vector<Consortia> Others;
    std::map<uint32_t, Membership> Players; // by role
    CMSTimer NamesPause;
    bool AreNamesOld = false; // of their guilds
};

inline MainConsortia& GetGuild()
{
    return ConsortiaManager::Instance().GetMainConsortia();
}
