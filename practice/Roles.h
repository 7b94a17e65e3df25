#pragma once

#include "practice/Server.h"

// Receives the player on the game server, keeps the roles of his account as long as the server runs, and brings one of
// them into the world.
void ServeRoles(PracticeServer& server);
