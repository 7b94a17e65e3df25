#pragma once

#include "practice/server/Field.h"

// Receives the player on the game server, keeps the roles of his account as long as the server runs, and brings one of
// them into the field.
void ServeRoles(PracticeServer& server, std::shared_ptr<PracticeField> field);
