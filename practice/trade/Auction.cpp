/*
 * Takes the player's arrival and auction requests without doing anything.
 */
#include "practice/trade/Auction.h"

#include "practice/Field.h"

void PracticeAuction::OnPlayerCame() {}

void PracticeAuction::OnRequest(const NetMessage&) {}
