/*
 * Takes the player's arrival and mall requests without doing anything.
 */
#include "practice/trade/Malls.h"

#include "practice/Field.h"

void PracticeMalls::OnPlayerCame() {}

void PracticeMalls::OnRequest(const NetMessage&) {}
