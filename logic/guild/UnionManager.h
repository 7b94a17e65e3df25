#pragma once

#include "core/message/RecordReceiver.h"
#include "Lib_Base/Inc/GameManager.h"
#include "Lib_Base/Inc/Singleton.h"
#include "logic/guild/Consortia.h"
#include "logic/talk/NPCTalkManager.h"
#include "records/UnionRecords.h"

// An alliance, as far as it is known.
struct Union : UnionRecord
{
    std::u16string Notice;
    int64_t RefreshTime = 0; // when the server has told of it
};

// Alliances of guilds. The one that has founded an alliance leads it, by its chairman.
class UnionManager final : public GameManager,
                           public RecordReceiver,
                           public INPCTalkInjector,
                           public Singleton<UnionManager>
{
public:
    void SetUp() override;

    const std::vector<Union>& GetUnionList() const { return Unions; } // as they became known
    const Union* FindUnion(uint32_t id) const;                        // null for none
    std::vector<Consortia> CollectConsortias(uint32_t alliance) const;
    bool LeadsUnion() const; // the player, that of his guild

    // Asks for news of an alliance, now and then.
    void RequestUnionDetail(uint32_t id) const;

    // The player reads why not. True when the server is asked.
    bool CreateUnion(const std::u16string& name, uint32_t npc) const;
    bool InviteConsortia(uint32_t guild) const;
    bool ApplyToUnion(uint32_t id) const;
    void KickConsortia(uint32_t guild) const;
    void QuitUnion() const;
    void AnswerUnionApplication(uint32_t applicant, uint32_t guild, bool accepts) const;
    void AnswerUnionInvitation(uint32_t inviter, uint32_t alliance, bool accepts) const;

private:
    void OnList(const UnionList& list);
    void OnWords(const ConsortiaWords& words);
    void OnGuildLeft(const UnionGuildLeft& left);
    void OnFounded(const UnionFounding& founded);
    void OnApplication(const UnionApplication& application);
    void OnApplicationAnswer(const UnionApplicationAnswer& answer);
    void OnInvitation(const UnionInvitation& invitation);
    void OnInvitationAnswer(const UnionInvitationAnswer& answer);

    std::vector<NPCTalkEntry> GetTalkEntries(uint32_t npc, uint32_t services) override;
    void OnTalkEntrySelected(uint32_t npc, uint32_t entry) override;

    ConsortiaResult CheckFounder() const;
    ConsortiaResult CheckCreation(const std::u16string& name) const;
    ConsortiaResult CheckInvitation(const Consortia& guild) const;

    std::vector<Union> Unions;
};
