/*
 * Puts the practice world together: it creates the field, adds the areas that play its parts,
 * peoples the meadow and the shore, and connects some of the server's records with the field. The
 * areas come before the people, because these are handed to one of them, and the server is
 * connected when the field is complete. Records that concern a single area are not listed here, as
 * an area registers its own in its constructor.
 */
#include "practice/land/MeadowPlaces.h"
#include "practice/server/Cave.h"
#include "practice/server/companions/Helpers.h"
#include "practice/server/companions/Mounts.h"
#include "practice/server/companions/Pets.h"
#include "practice/server/companions/Souls.h"
#include "practice/server/Drops.h"
#include "practice/server/Feuds.h"
#include "practice/server/Field.h"
#include "practice/server/Fight.h"
#include "practice/server/Fighters.h"
#include "practice/server/Guides.h"
#include "practice/server/Neighbours.h"
#include "practice/server/People.h"
#include "practice/server/Prologue.h"
#include "practice/server/Quests.h"
#include "practice/server/Services.h"
#include "practice/server/social/Chat.h"
#include "practice/server/social/Guilds.h"
#include "practice/server/social/Relations.h"
#include "practice/server/social/Teams.h"
#include "practice/server/Talks.h"
#include "practice/server/things/Bags.h"
#include "practice/server/things/Outfit.h"
#include "practice/server/things/Purse.h"
#include "practice/server/things/Shortcuts.h"
#include "practice/server/things/Things.h"
#include "practice/server/things/Uses.h"
#include "practice/server/trade/Auction.h"
#include "practice/server/trade/Exchange.h"
#include "practice/server/trade/Malls.h"
#include "practice/server/trade/Shop.h"
#include "practice/server/trade/Stalls.h"

std::shared_ptr<PracticeField> ServeField(PracticeServer& server)
{
    auto field = std::make_shared<PracticeField>(server);
    field->Add<PracticeFeuds>();
    field->Add<PracticeFighters>();
    field->Add<PracticeFight>();
    field->Add<PracticeNeighbours>();
    field->Add<PracticeDrops>();
    field->Add<PracticeThings>();
    field->Add<PracticePurse>();
    field->Add<PracticeShortcuts>();
    field->Add<PracticeOutfit>();
    field->Add<PracticeBags>();
    field->Add<PracticeUses>();
    field->Add<PracticeQuests>();
    field->Add<PracticeTalks>();
    field->Add<PracticeServices>();
    field->Add<PracticeShop>();
    field->Add<PracticeExchange>();
    field->Add<PracticeStalls>();
    field->Add<PracticeMalls>();
    field->Add<PracticeAuction>();
    field->Add<PracticeChat>();
    field->Add<PracticeRelations>();
    field->Add<PracticeTeams>();
    field->Add<PracticeGuilds>();
    field->Add<PracticePets>();
    field->Add<PracticeMounts>();
    field->Add<PracticeSouls>();
    field->Add<PracticeHelpers>();
    field->Add<PracticeCave>();
    field->Add<PracticePrologue>();
    // The cave asks for the guides too, but only when its last wolf has fallen, so they may be
    // added after it.
    field->Add<PracticeGuides>();

    // These are there from the beginning. The wolves of the cave are sent by PracticeCave while a
    // round goes on.
    field->Get<PracticeNeighbours>().Add(MakeMeadowPeople());
    field->Get<PracticeNeighbours>().Add(MakeShorePeople());
    // Each of these functions holds its own share of the field, which therefore lives on as long
    // as one of them is kept, even if the caller lets go of the result.
    server.SetKnownIds([field](const RequestId& id) { return field->IsKnown(id); });
    server.On<LineEntryAnswer>([field](const LineEntryAnswer&) { field->OnLineEntered(); });
    server.On<MapReadyRequest>([field](const MapReadyRequest&) { field->OnMapReady(); });
    server.On<WalkReport>([field](const WalkReport& report) { field->OnWalked(report); });
    server.On<SpecialSkillRequest>([field](const SpecialSkillRequest&)
                                   { field->MovePlayer(MeadowPlaces::Map, MeadowPlaces::Arrival); }); // the way home
    return field;
}
