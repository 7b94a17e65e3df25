#pragma once

#include "Lib_Base/Inc/Register.h"
#include "Lib_Base/Inc/Singleton.h"
#include "records/ConsortiaRecords.h"

// Somebody waits for the player's word.
struct ConsortiaNotice
{
    enum class Kind : uint8_t // in the order of their texts, "COE_" with that number
    {
        Application,      // of somebody who would like to join the player's guild
        Invitation,       // into a guild
        UnionApplication, // of a guild that would like to join the player's alliance
        UnionInvitation,  // into an alliance
        NameGuild,        // an NPC, who founds it then
        NameUnion
    };
    Kind What;
    uint32_t Asker;        // the role of who asks, or the NPC
    uint32_t Id = 0;       // of that guild or alliance
    std::u16string Name{}; // of whom or what the text speaks
};

class IConsortiaNoticeEvent : public virtual ListenerBase
{
public:
    // Whatever there is to know of guilds, alliances, members and buildings.
    virtual void OnConsortiaDataChanged() {}
    // Of the player's own wish. The name is that of whom or what it was about.
    virtual void OnConsortiaResult(ConsortiaResult, const std::u16string& /*name*/) {}
    virtual void OnConsortiaNotice(const ConsortiaNotice&) {}
    // What has happened in the player's guild, in words.
    virtual void OnConsortiaNews(const std::u16string&) {}

protected:
    ~IConsortiaNoticeEvent() = default;
};

// Through which the windows hear of guilds.
class ConsortiaNoticeRegister final : public Singleton<ConsortiaNoticeRegister>
{
public:
    void AddListener(IConsortiaNoticeEvent* listener) { Listeners.Add(listener); }
    void RemoveListener(IConsortiaNoticeEvent* listener) { Listeners.Remove(listener); }

    void NotifyDataChanged();
    void NotifyResult(ConsortiaResult result, const std::u16string& name = {});
    void NotifyNotice(const ConsortiaNotice& notice);
    void NotifyNews(const std::u16string& news);

private:
    Register<IConsortiaNoticeEvent> Listeners;
};

// For a wish that has been checked: whoever cannot do it reads why. True when nothing is in its way.
inline bool IsPossible(ConsortiaResult checked, ConsortiaResult success, const std::u16string& name = {})
{
    if (checked != success)
    {
        ConsortiaNoticeRegister::Instance().NotifyResult(checked, name);
    }
    return checked == success;
}
