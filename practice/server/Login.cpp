/*
 * Answers a client's login, offers it the groups and turns its choice of a line into a handover to
 * this same server's port. The handlers that ServeLogin registers hold their own copies of the
 * answers and of the shared pointer, so a choice noted in one shows as the last group at the next
 * accepted login. The ticket in the handover is the one that CheckTicket compares.
 */
#include "practice/server/Login.h"

#include "practice/server/Lines.h"

namespace
{
void AnswerLogin(PracticeServer& server, LoginAnswers::Login answer, uint8_t lastGroup)
{
    server.Send(LoginAnswer{answer});
    if (answer == LoginAnswers::Login::Accepted)
    {
        for (ServerGroupRecord group : PracticeGroups)
        {
            // The loop takes each group by value because the table is const and the mark differs
            // from player to player.
            group.IsLastLogin = group.Id == lastGroup;
            server.Send(std::move(group));
        }
    }
}

void SendHandover(PracticeServer& server, const std::u16string& account, uint8_t group, uint8_t line,
                  LoginAnswers::Handover answer)
{
    server.Send(GameServerAnswer{.Address = "127.0.0.1",
                                 .Ticket = PracticeTicket,
                                 .Port = server.GetPort(),
                                 .Group = group,
                                 .Given = answer,
                                 .Line = line,
                                 .Account = account});
}
}

void ServeLogin(PracticeServer& server, LoginAnswers answers, std::shared_ptr<uint8_t> lastGroup)
{
    server.On<LoginRequest>([=, &server](const LoginRequest&) { AnswerLogin(server, answers.ToLogin, *lastGroup); });
    server.On<LineChoice>(
        [=, &server](const LineChoice& choice)
        {
            *lastGroup = choice.Group;
            // An open line gets the configured answer; a closed one, or one that there is not,
            // gets LineFull whatever that answer is.
            const bool isOpen = FindPracticeLine(choice.Group, choice.Line).IsOpen();
            SendHandover(server, choice.Account, choice.Group, choice.Line,
                         isOpen ? answers.ToChoice : LoginAnswers::Handover::LineFull);
        });
    // The client gives the handover back to put an end to the game that its account is in.
    server.On<GameServerAnswer>(
        [&server](const GameServerAnswer& handover)
        { SendHandover(server, handover.Account, handover.Group, handover.Line, LoginAnswers::Handover::Accepted); });
}

bool CheckTicket(PracticeServer& server, const LoginTicket& ticket)
{
    if (ticket != PracticeTicket)
    {
        server.HangUp();
    }
    return ticket == PracticeTicket;
}
