/*
 * Puts the wish of another player before this one as a question, and turns the same wish away for
 * a while after a no. The callbacks of the open question own the wish and Asked only watches it,
 * so it tells whether that question is still kept.
 */
#include "logic/social/Petitions.h"

#include "core/message/AskPlayer.h"
#include "core/message/MessageBox.h"
#include "core/message/TellPlayer.h"
#include "logic/social/RelationManager.h"
#include "logic/world/object/GameObjectManager.h"
#include "logic/world/status/PreattackModeManager.h"

constexpr int32_t PeaceSeconds = 60;

bool Petitions::Ask(const Petition& petition, std::function<void(bool accepts)> answer)
{
    const Wish wish{petition.Asker, petition.Key};
    if (const auto asked = Asked.lock(); asked && *asked == wish && GetMessageBox().IsVisible())
    {
        return true; // he is impatient
    }
    // Whatever is left after this is still within its 60 seconds.
    std::erase_if(Refused, [](const auto& entry) { return entry.second.IsTimeUp(); });
    if (Refused.contains(wish) || RelationManager::Instance().FindRelation(RelationKind::Blocked, petition.Asker))
    {
        return false;
    }
    GetPlayerNotices().ShowMessage(petition.Text, IPlayerNotices::Chat); // where he finds it later
    if (PreattackModeManager::Instance().GetState(GetMainPlayer().GetId()))
    {
        return false; // a question takes the keys that he fights with
    }
    const auto asked = std::make_shared<const Wish>(wish);
    const auto decide = [this, asked, answer = std::move(answer)](bool accepts)
    {
        // Cleared before the answer goes out, so that its receiver can already bring the next
        // petition.
        Asked.reset();
        if (!accepts)
        {
            Refused[*asked].Start(PeaceSeconds);
        }
        answer(accepts);
    };
    const bool isAsked = AskForOthers(petition.Text, std::bind_front(decide, true), std::bind_front(decide, false));
    if (isAsked)
    {
        Asked = asked;
    }
    return isAsked;
}

void Petitions::Withdraw()
{
    // WithdrawQuestion names no question, so it is called only while one from here is kept.
    if (!Asked.expired())
    {
        Asked.reset();
        WithdrawQuestion();
    }
}
