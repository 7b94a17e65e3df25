/*
 * Takes the player's arrival and stall requests without doing anything.
 */
#include "practice/trade/Stalls.h"

#include "practice/Field.h"

void PracticeStalls::OnPlayerCame() {}

void PracticeStalls::OnRequest(const NetMessage&) {}
