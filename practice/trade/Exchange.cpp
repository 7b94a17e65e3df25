/*
 * Takes the player's arrival and exchange requests without doing anything.
 */
#include "practice/trade/Exchange.h"

#include "practice/Field.h"

void PracticeExchange::OnPlayerCame() {}

void PracticeExchange::OnRequest(const NetMessage&) {}
