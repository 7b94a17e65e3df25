#include "UILogic/guild/ConsortiaConfirmUI.h"

#include "core/message/AskPlayer.h"
#include "core/message/MessageBox.h"
#include "core/message/TellPlayer.h"
#include "Lib_Base/Inc/Format.h"
#include "logic/guild/ConsortiaManager.h"
#include "logic/guild/UnionManager.h"

using enum ConsortiaResult;
using Kind = ConsortiaNotice::Kind;

namespace
{
// What he has to read before he goes on: why he cannot do what he has just tried. All else is no reason to stand in the
// way of a fight: the first result of each ten is good news, and others answer when they like.
bool NeedsBox(ConsortiaResult result)
{
    constexpr ConsortiaResult refusals[] = {InvitationRefused, ApplicationRefused, GuildInvitationRefused,
                                            UnionApplicationRefused};
    return uint8_t(result) % 10 != 0 && std::ranges::find(refusals, result) == std::end(refusals);
}

void Answer(const ConsortiaNotice& notice, bool accepts)
{
    const ConsortiaManager& guilds = ConsortiaManager::Instance();
    const UnionManager& unions = UnionManager::Instance();
    switch (notice.What)
    {
    case Kind::Application: return guilds.AnswerApplication(notice.Asker, accepts);
    case Kind::Invitation: return guilds.AnswerInvitation(notice.Asker, notice.Id, accepts);
    case Kind::UnionApplication: return unions.AnswerUnionApplication(notice.Asker, notice.Id, accepts);
    case Kind::UnionInvitation: return unions.AnswerUnionInvitation(notice.Asker, notice.Id, accepts);
    default: return;
    }
}
}

void ConsortiaConfirmUI::OnConsortiaResult(ConsortiaResult result, const std::u16string& name)
{
    const std::string key = Format("CR_%d", uint8_t(result));
    const TextWord word = {u"{%name}", name};
    NeedsBox(result) && !GetMessageBox().IsVisible() ? InformPlayer(FillText(key, {word}))
                                                     : TellPlayerAnyway(key, {word});
}

// Asks the player about a wish of others. When he cannot be asked now, an invitation is refused at once; an application
// stays open, as another officer may answer it.
void ConsortiaConfirmUI::OnConsortiaNotice(const ConsortiaNotice& notice)
{
    if (notice.What > Kind::UnionInvitation)
    {
        return;
    }
    const std::string key = Format("COE_%d", uint8_t(notice.What));
    const std::u16string text =
        FillText(key, {{u"{%name}", notice.Name}, {u"{%consortia}", notice.Name}, {u"{%union}", notice.Name}});
    const auto answer = [notice](bool accepts) { Answer(notice, accepts); };
    const bool isInvitation = notice.What == Kind::Invitation || notice.What == Kind::UnionInvitation;
    if (!Wishes.Ask({notice.Asker, key, text}, answer) && isInvitation)
    {
        answer(false);
    }
}
