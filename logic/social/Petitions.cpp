#include "logic/social/Petitions.h"

#include "core/message/AskPlayer.h"
#include "core/message/MessageBox.h"
#include "core/message/TellPlayer.h"
#include "logic/object/GameObjectManager.h"
#include "logic/skill/PreattackModeManager.h"
#include "logic/social/RelationManager.h"

constexpr int32_t PeaceSeconds = 60;

bool Petitions::Ask(const Petition& petition, std::function<void(bool accepts)> answer)
{
    const Wish wish{petition.Asker, petition.Key};
    if (wish == Asked && GetMessageBox().IsVisible())
    {
        return true; // he is impatient
    }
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
    const auto decide = [this, wish, answer = std::move(answer)](bool accepts)
    {
        Asked = {};
        if (!accepts)
        {
            Refused[wish].Start(PeaceSeconds);
        }
        answer(accepts);
    };
    const bool isAsked = AskPlayer(petition.Text, std::bind_front(decide, true), std::bind_front(decide, false));
    if (isAsked)
    {
        Asked = wish;
    }
    return isAsked;
}
