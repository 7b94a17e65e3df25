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
    if (petition.Text == Asked && GetMessageBox().IsVisible())
    {
        return true; // he is impatient
    }
    std::erase_if(Refused, [](const auto& entry) { return entry.second.IsTimeUp(); });
    if (Refused.contains(petition.Text) ||
        RelationManager::Instance().FindByName(RelationKind::Blocked, petition.Asker))
    {
        return false;
    }
    TellPlayerText(petition.Key, petition.Text);
    if (PreattackModeManager::Instance().GetState(GetMainPlayer().GetId()))
    {
        return false; // a question takes the keys that he fights with
    }
    const auto decide = [this, text = petition.Text, answer = std::move(answer)](bool accepts)
    {
        Asked.clear();
        if (!accepts)
        {
            Refused[text].Start(PeaceSeconds);
        }
        answer(accepts);
    };
    const bool isAsked = AskPlayer(petition.Text, std::bind_front(decide, true), std::bind_front(decide, false));
    if (isAsked)
    {
        Asked = petition.Text;
    }
    return isAsked;
}
