#include "practice/server/Login.h"

#include "practice/server/Lines.h"
#include "practice/server/Record.h"

namespace
{
void SendLoginAnswer(PracticeServer& server, LoginAnswers::Login answer)
{
    PracticeRecord record(3);
    record.At(4).Write(answer);
    server.Send(record.Finish());
}

void SendGroup(PracticeServer& server, const PracticeGroup& group, bool isLast)
{
    PracticeRecord record(7);
    record.At(0x04).WriteText16(group.Name, 32);
    record.At(0x44).Write(uint16_t(group.Lines.size()));
    record.At(0x46).Write(group.Field);
    record.At(0x48).Write(group.Id);
    record.At(0x49).Write(isLast);
    record.At(0x4A).Write(group.Preference);
    WriteLines(record, 0x4C, group);
    server.Send(record.Finish());
}

struct Choice
{
    std::u16string Account;
    uint8_t Group, Line;
};

void SendHandover(PracticeServer& server, const Choice& choice, LoginAnswers::Handover answer)
{
    PracticeRecord record(6);
    record.At(4).WriteText8("127.0.0.1", 32);
    record.At(36).WriteText8(PracticeTicket, 25);
    record.At(64).Write(uint32_t(server.GetPort()));
    record.At(68).Write(choice.Group);
    record.At(69).Write(answer);
    record.At(70).Write(choice.Line);
    record.At(72).WriteText16(choice.Account, 64);
    server.Send(record.Finish());
}

void AnswerLogin(PracticeServer& server, LoginAnswers::Login answer, uint8_t lastGroup)
{
    SendLoginAnswer(server, answer);
    if (answer == LoginAnswers::Login::Accepted)
    {
        for (const PracticeGroup& group : PracticeGroups)
        {
            SendGroup(server, group, group.Id == lastGroup);
        }
    }
}

void AnswerChoice(PracticeServer& server, const NetMessage& request, LoginAnswers::Handover answer, uint8_t& group)
{
    Choice choice;
    choice.Account = request.GetReader(4).ReadText16(64);
    choice.Group = request.GetReader(182).Read<uint8_t>();
    choice.Line = request.GetReader(183).Read<uint8_t>();
    group = choice.Group;
    const bool isOpen = FindPracticeGroup(choice.Group).IsOpen(choice.Line);
    SendHandover(server, choice, isOpen ? answer : LoginAnswers::Handover::LineFull);
}

// The client gives the handover back to put an end to the game that its account is in.
void AnswerInsisting(PracticeServer& server, const NetMessage& request)
{
    Choice choice;
    choice.Account = request.GetReader(72).ReadText16(64);
    choice.Group = request.GetReader(68).Read<uint8_t>();
    choice.Line = request.GetReader(70).Read<uint8_t>();
    SendHandover(server, choice, LoginAnswers::Handover::Accepted);
}
}

void ServeLogin(PracticeServer& server, LoginAnswers answers, std::shared_ptr<uint8_t> lastGroup)
{
    server.On(1, [=, &server](const NetMessage&) { AnswerLogin(server, answers.ToLogin, *lastGroup); });
    server.On(5,
              [=, &server](const NetMessage& request) { AnswerChoice(server, request, answers.ToChoice, *lastGroup); });
    server.On(6, [&server](const NetMessage& request) { AnswerInsisting(server, request); });
}

bool CheckTicket(PracticeServer& server, const NetMessage& request)
{
    if (request.GetReader(132).ReadText8(25) != PracticeTicket)
    {
        server.HangUp();
        return false;
    }
    return true;
}
