#include "practice/server/World.h"

#include "practice/server/Lines.h"
#include "practice/server/Memory.h"
#include "practice/server/Roles.h"

std::shared_ptr<PracticeField> ServeWorld(PracticeServer& server, LoginAnswers answers)
{
    // One source for each area of the game.
    auto group = std::make_shared<uint8_t>(); // where the player is, or was last
    ServeLogin(server, answers, group);
    auto field = ServeField(server);
    field->GetMemory().KeepShared("group", group);
    ServeRoles(server, field);
    ServeLines(server, group);
    return field;
}
