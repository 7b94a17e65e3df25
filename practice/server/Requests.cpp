/*
 * Builds at program start the table that tells, for a record identifier, which fields the record
 * has, where they stand and which values they may take. Small helpers return one RequestField
 * each, with kind, width and allowed values filled in, and a few wrappers add a count, a container
 * or nested fields to such a field. Fields refer to each other by name, so the one that holds a
 * count or a container has to stand earlier in the same list. The code only describes records and
 * never reads one.
 */
#include "practice/server/Requests.h"

namespace
{
using Kind = RequestField::Kind;
using Values = std::vector<RequestField::Range>;
using Fields = std::vector<RequestField>;

// Allowed beside the known ids where a four-byte field may point to nothing: the target in 21000
// and 26231, and the unused bag slots in 23202.
constexpr uint32_t Nobody = UINT32_MAX;
// The same for slots of two bytes. The constant has to fit the width of its field: two bytes can
// never hold UINT32_MAX, so Nobody would allow nothing there.
constexpr uint16_t NoSlot = UINT16_MAX;
// The same for slots of one byte, as in 22200, where 60 places are always sent and those without a
// piece can hold 255.
constexpr uint8_t NoByte = UINT8_MAX;

// Without a list every value from 0 to 255 passes. A list is a set of ranges with both ends
// included, so {{1, 255}} shuts out zero alone, while {1, 2} means two single values and not a
// range.
RequestField Byte(size_t offset, const char* name, Values allowed = {})
{
    return {offset, name, Kind::Number, 1, std::move(allowed)};
}

// Two bytes, so 65535 is the highest value that can arrive. The counts in 25303 and 28506 give
// {{1, 65535}} just to keep out zero.
RequestField Word(size_t offset, const char* name, Values allowed = {})
{
    return {offset, name, Kind::Number, 2, std::move(allowed)};
}

// Four bytes. A narrower limit goes into the list: 22002 takes a count of 1 to 60,000, while 22003
// has the same layout and takes 1 only.
RequestField Number(size_t offset, const char* name, Values allowed = {})
{
    return {offset, name, Kind::Number, 4, std::move(allowed)};
}

// Eight bytes, but the offset need not be a multiple of eight: 22403 has its first lot at 12 and
// the second at 20. Whoever reads by this table cannot count on alignment.
RequestField Long(size_t offset, const char* name, Values allowed = {})
{
    return {offset, name, Kind::Number, 8, std::move(allowed)};
}

// Takes 0 or 1. Answers that are sent as 1 or 2 use YesOrNo instead; the two are not
// interchangeable, since a flag refuses 2 and YesOrNo refuses 0.
RequestField Flag(size_t offset, const char* name)
{
    // The double braces matter: {{0, 1}} is one range from 0 to 1. Here {0, 1} would allow the
    // same, but with {0, 3} the values 1 and 2 would be lost.
    return Byte(offset, name, {{0, 1}});
}

// The limit of four billion lies a little below the 4,294,967,295 that four bytes can hold, so a
// small negative amount, which wraps to a value near the top, is refused: -1 arrives as
// 4,294,967,295.
RequestField Money(size_t offset, const char* name)
{
    return Number(offset, name, {{0, 4'000'000'000}});
}

// Seconds since 1970.
RequestField Time(size_t offset)
{
    // From the start of 2000 to the start of 2100, in UTC. The lower end equals FirstDay in
    // Server.cpp, so the calendar time that a repeating game gets at its frame zero is just within
    // the range.
    return Long(offset, "time", {{946'684'800, 4'102'444'800}});
}

// The units become the field's Count, at one byte each. In record 1 the password begins at 132
// with 512 units, so the next field stands at 644. Zero units, as in 22340, mark a text that goes
// on to the end of the record.
RequestField Text8(size_t offset, const char* name, size_t units)
{
    return {offset, name, Kind::Text8, 1, {}, units};
}

// Units are two bytes wide, so the room taken is twice the number given: an account of 64 units at
// 4 ends at 132, where the next field begins. Forgetting the factor shifts every offset worked out
// from it.
RequestField Text16(size_t offset, const char* name, size_t units)
{
    return {offset, name, Kind::Text16, 2, {}, units};
}

// A coordinate of its own kind, without a list of values. Record 15005 describes its x and z with
// Number instead, so there they count as plain numbers with any value allowed.
RequestField Place(size_t offset, const char* name)
{
    return {offset, name, Kind::Place, 4, {}};
}

// Common base of the id helpers. For an id the list does not limit the values but adds to them:
// what the game has heard of passes anyway, and others names extra values such as 0 or Nobody. An
// empty list therefore means known ids only, whereas for a number it means everything.
RequestField Id(Kind kind, size_t offset, const char* name, Values others = {}, size_t size = 4)
{
    return {offset, name, kind, size, std::move(others)};
}

// For records that name the player by his object in the world. Role names him by his role instead;
// both fields are called "player", but their kinds differ, so one must not be put in place of the
// other.
RequestField Self(size_t offset)
{
    return Id(Kind::Self, offset, "player");
}

// Accepts the player's own role. Where a record also names somebody else's, that one is an
// OtherRole, as in 24612, which has the player at 8 and the member at 12.
RequestField Role(size_t offset)
{
    return Id(Kind::Role, offset, "player");
}

// The name is up to the caller, since records use objects in several parts: as a target, an owner
// or somebody asked. Only the targets of 21000 and 26231 may also be Nobody.
RequestField Object(size_t offset, const char* name, Values others = {})
{
    return Id(Kind::Object, offset, name, std::move(others));
}

RequestField OtherRole(size_t offset, const char* name)
{
    return Id(Kind::OtherRole, offset, name);
}

// Pass {0} where the record may do without one. In 21501 that is needed because the same record
// serves the bag, which nobody keeps; 21514 always concerns the storage and leaves the list empty.
RequestField Npc(size_t offset, Values others = {})
{
    return Id(Kind::Npc, offset, "npc", std::move(others));
}

// Chat in 20800 allows 0 beside the known guilds, so a player without a guild can still speak. The
// guild's own records leave that out.
RequestField Guild(size_t offset, Values others = {})
{
    return Id(Kind::Guild, offset, "guild", std::move(others));
}

// Takes known unions only and has no room for extra values. Record 24605 can carry either a guild
// or a union in one place and so describes it as a plain Number.
RequestField Union(size_t offset)
{
    return Id(Kind::Union, offset, "union");
}

// No value is added for a player without a team, here or at the two places that use it, 20800 and
// 25606.
RequestField Team(size_t offset)
{
    return Id(Kind::Team, offset, "team");
}

RequestField Pet(size_t offset)
{
    return Id(Kind::Pet, offset, "pet");
}

RequestField Quest(size_t offset)
{
    return Id(Kind::Quest, offset, "quest");
}

// Unlike the other ids made here by default, it takes two bytes: in 21000 the skill stands at 12
// and the level follows at 14. The four skills of 26102 take up 12 to 19 and may be 0 for an empty
// place.
RequestField Skill(size_t offset, Values others = {})
{
    return Id(Kind::Skill, offset, "skill", std::move(others), 2);
}

// One byte, looked up in the container that an earlier field names. The container argument must
// repeat that field's name exactly. Record 22201 has two such pairs: "reel" at 6 belongs to
// "reelContainer" at 5, and "slot" at 8 to "container" at 7.
RequestField Slot(size_t offset, const char* name = "slot", const char* container = "container", Values others = {})
{
    RequestField field = Id(Kind::Slot, offset, name, std::move(others), 1);
    // Only the pointer is kept, here as for names and counts. The table hands in string literals,
    // which live as long as the program; a temporary string would leave the field pointing at
    // freed memory.
    field.Container = container;
    return field;
}

// Of the bag; in four bytes, if the record has no other size.
RequestField InBag(size_t offset, size_t size = 4, Values others = {})
{
    // Container stays null, which marks the slot as one of the bag. Where an empty place is
    // allowed, size and constant go together: 1 with NoByte, 2 with NoSlot, 4 with Nobody.
    return Id(Kind::Slot, offset, "slot", std::move(others), size);
}

// A plain number, not an id: by default 1 or 2. Records whose extra thing may be left out also
// take 0, as "aidContainer" in 28603 does next to its flag "hasAid". Give it another name when a
// record has more than one, so that each slot finds its own.
RequestField Container(size_t offset, Values allowed = {1, 2}, const char* name = "container")
{
    return Byte(offset, name, std::move(allowed));
}

// A fixed number of values in a row, each Size bytes after the last: five bytes from 10 in 22105
// end where the next field begins, at 15. A literal 0 would fit this and the overload below
// equally well and not compile.
RequestField Times(size_t count, RequestField field)
{
    field.Count = count;
    return field;
}

// The number comes from the record itself. Count keeps its 1 and CountIn takes its place. With a
// count of 3, the tongs of 22101 stand at 14, 15 and 16. The counting field should limit itself,
// as that one does with 1 to 100.
RequestField Times(const char* count, RequestField field)
{
    field.CountIn = count;
    return field;
}

// Offsets of the inner fields start again at 0 for each entry. In 23100 the entries begin at 88
// and are 12 bytes long, so the price at 8 of the second one stands at 88 + 12 + 8 = 108. One
// entry is described here; Times says how many there are.
RequestField Entries(size_t offset, size_t size, Fields fields)
{
    RequestField entry{offset, "entry", Kind::Entries, size, {}};
    entry.Fields = std::move(fields);
    return entry;
}

// Single and double braces differ here: Callings holds the four values 1, 2, 4 and 8, while Levels
// is one range from 1 to 100. These lists have to stay above Requests, because its initializer
// copies them and objects of one file are built from top to bottom.
const Values BagOrStorage = {1, 2, 4, 5}, Sexes = {1, 2}, Races = {1, 2, 4}, Callings = {1, 2, 4, 8},
             Levels = {{1, 100}}, YesOrNo = {1, 2}, Relations = {{0, 3}}, Shrines = {{101, 255}};
// Counted in units of two bytes, so a name takes 64: in 20910 the first stands at 4, the other at
// 68 and the kind at 132.
constexpr size_t NameUnits = 32;
}

// Keyed by record identifier. An empty list, as for 10011, still lists the record but names no
// field in it. Each identifier may stand here once, since a map keeps only one of two equal keys
// and says nothing about the other. Offsets count from the start of the record. It is built during
// static initialization, so static objects of other files must not read it while they are being
// built.
const std::map<uint16_t, Fields> Requests = {
    // Login, roles and keep-alive
    {1,
     {Text16(4, "account", 64), Text8(132, "password", 512), Text8(644, "adapter", 64), Text8(708, "from", 32),
      Number(740, "patch")}},
    {5,
     {Text16(4, "account", 64), Text8(132, "adapter", 48), Word(180, "groupField"), Byte(182, "group"),
      Byte(183, "line")}},
    {6, // the handover, given back
     {Text8(4, "address", 32), Text8(36, "ticket", 25), Number(64, "port", {{0, 65535}}), Byte(68, "group"),
      Byte(69, "insists", {4}), Byte(70, "line"), Text16(72, "account", 64)}},
    {10000, {Text16(4, "account", 64), Text8(132, "ticket", 25), Byte(157, "one", {1})}},
    {10003,
     {Text16(4, "name", NameUnits), Byte(68, "sex", Sexes), Byte(69, "race", Races), Byte(70, "job", Callings),
      Number(72, "head"), Number(76, "top"), Byte(80, "portrait", {{1, 6}})}},
    {10004, {Text16(4, "account", 64), Text16(132, "name", NameUnits)}},
    {10005, {Text16(4, "name", NameUnits), {68, "ticket", Kind::Ticket, 26, {}}}},
    {10201, {Number(4, "end of a frame", {{0, 1}})}},
    // Changing the server line
    {10500, {Role(8)}},
    {10502, {Role(8), Byte(12, "line")}},
    {10507, {Text16(4, "account", 64), Text8(132, "ticket", 25)}},
    // Maps
    {10011, {}},
    {10050, {}},
    {10051, {}},
    // Game objects
    {15005, {Number(8, "x"), Number(12, "z")}}, // whoever knows his way says what can be
    {20603, {Self(4), Number(8, "mode", {{0, 2}})}},
    {20611, {Id(Kind::Drop, 4, "drop")}},
    {20614, {}},
    {28602,
     {Word(6, "hole", {{0, 6}}), Container(8), Slot(9), Container(10, {0, 1, 2}, "aidContainer"),
      Slot(11, "aid", "aidContainer"), Npc(12)}},
    {28603,
     {Word(6, "hole", {{0, 6}}), Flag(8, "hasAid"), Container(9, {0, 1, 2}, "aidContainer"),
      Slot(10, "aid", "aidContainer"), Npc(12)}},
    {28604, {Word(6, "hole", {{0, 6}}), Container(8), Slot(9), Npc(12)}},
    // Skills and status effects
    {21000,
     {Self(4), Object(8, "target", {Nobody}), Skill(12), Byte(14, "level", Levels), Place(16, "x"), Place(20, "z"),
      Place(24, "aimX"), Place(28, "aimZ")}},
    {21009, {Self(4)}},
    {21014, {Skill(4)}},
    {21015, {Word(4, "skill", {{5000, 5004}})}},
    {25002, {Self(4), Word(8, "status")}},
    {26231,
     {Pet(4), Object(8, "target", {Nobody}), Skill(12), Byte(14, "level", Levels), Place(16, "x"), Place(20, "z"),
      Place(24, "aimX"), Place(28, "aimZ")}},
    // Items and equipment. Who keeps the storage is named, and nobody for a bag
    {21501, {Container(5, BagOrStorage), Slot(6), Npc(8, {0})}},
    {21502, {Container(5, BagOrStorage), Slot(6, "from"), Slot(7, "to"), Npc(8, {0})}},
    {21503, {Container(5, BagOrStorage), Slot(6, "from"), Slot(7, "to"), Npc(8, {0})}},
    {21504, {Container(4, BagOrStorage), Slot(5, "from"), Slot(6, "to"), Byte(7, "count", {{1, 255}}), Npc(8, {0})}},
    {21506, {Container(5, BagOrStorage), Slot(6, "from"), Slot(7, "to"), Npc(12, {0})}},
    {21510, {Container(5), Slot(6)}},
    {21512, {Container(5), Slot(6), Byte(7, "worn", {{0, 12}}), Byte(8, "operation", {{1, 3}})}},
    {21514,
     {Container(5, {4, 5}, "storage"), Slot(6, "storageSlot", "storage"), Container(7, {1, 2}, "bag"),
      Slot(8, "bagSlot", "bag"), Npc(12)}},
    {21515, {Flag(4, "in"), Npc(8), Money(12, "amount")}},
    {21516, {Container(5, BagOrStorage), Npc(8, {0})}},
    {21590, {Number(8, "crystals")}},
    {22000, {Container(5), Slot(6)}},
    {22001,
     {Container(5), Slot(6), Container(7, {1, 2}, "materialContainer"), Slot(8, "material", "materialContainer"),
      Npc(12)}},
    {22002, {Container(5), Slot(6), Number(8, "count", {{1, 60'000}}), Npc(12)}},
    {22003, {Container(5), Slot(6), Number(8, "count", {1}), Npc(12)}},
    {22100,
     {Container(5), Slot(6), Byte(7, "hole", {{0, 2}}), Container(8, {1, 2}, "gemContainer"),
      Slot(9, "gem", "gemContainer"), Container(10, {1, 2}, "settingContainer"), Byte(11, "count", {{1, 100}}), Npc(12),
      Times("count", Slot(16, "setting", "settingContainer"))}},
    {22101,
     {Container(5), Slot(6), Byte(7, "hole", {{0, 3}}), Container(8, {1, 2}, "tongContainer"),
      Byte(9, "count", {{1, 100}}), Npc(10), Times("count", Slot(14, "tongs", "tongContainer"))}},
    {22102,
     {Container(5), Slot(6), Container(7, {1, 2}, "drillContainer"), Byte(8, "count", {{1, 100}}), Npc(9),
      Times("count", Slot(13, "drill", "drillContainer"))}},
    {22103,
     {Container(5), Slot(6), Container(7, {1, 2}, "materialContainer"), Slot(8, "material", "materialContainer"),
      Npc(12)}},
    {22104,
     {Container(5), Slot(6), Byte(7, "hole"), Container(8, {1, 2}, "materialContainer"), Byte(9, "count", {{1, 100}}),
      Npc(10), Times("count", Slot(18, "material", "materialContainer"))}},
    {22105,
     {Container(5), Slot(6), Flag(7, "hasFlux"), Container(8, {0, 1, 2}, "fluxContainer"),
      Slot(9, "flux", "fluxContainer"), Times(5, Byte(10, "gemContainer", {1, 2})),
      Times(5, Byte(15, "gem", {{0, 59}})), Npc(20)}},
    {22200,
     {Byte(5, "one", {1}), Container(6), Times(60, Slot(7, "pieces", "container", {NoByte})),
      Byte(67, "count", {{1, 60}}), Npc(68)}},
    {22201,
     {Container(5, {1, 2}, "reelContainer"), Slot(6, "reel", "reelContainer"), Container(7, {1, 2, 6}), Slot(8)}},
    {22220, {Container(5, {1, 2, 3, 6}), Slot(6), Npc(8)}},
    {22221, {Npc(8)}},
    {22250, {Container(5), Slot(6), Npc(8)}},
    {22301, {Container(5, {1, 4}), Byte(6, "count", {{1, 80}}), Npc(8, {0})}}, // the bag has a button for it
    {22302, {Container(5), Slot(6), Npc(8)}},
    {22340, {Text8(4, "text", 0)}},
    {22341, {Container(5), Slot(6), Number(8, "choice")}},
    // Trade and commerce
    {22400,
     {Container(5), Slot(6), Byte(7, "count", {{1, 255}}), Byte(8, "duration", {1, 2}), Money(12, "price"), Npc(16)}},
    {22401, {Npc(12), Times(2, Long(16, "lot"))}},
    {22402, {Npc(12), Times(2, Long(16, "lot"))}},
    {22403, {Npc(8), Times(2, Long(12, "lot"))}},
    {22404, {Npc(8), Times(2, Long(12, "lot"))}},
    {22408,
     {Byte(4, "kind"), Byte(5, "subKind"), Byte(6, "lowestLevel", {{0, 100}}), Byte(7, "highestLevel", {{0, 100}}),
      Byte(8, "grade", {{0, 7}}), Id(Kind::Thing, 12, "thing", {0}), Byte(16, "column", {{0, 5}}),
      Byte(17, "direction", {1, 2}), Npc(20)}},
    {22409, {Number(4, "page", {{1, 10'000}}), Npc(8)}},
    {23100,
     {Text16(4, "name", 40), Byte(84, "count"),
      Times("count", Entries(88, 12,
                             {Flag(0, "isPet"), Byte(1, "cell", {{0, 24}}), Word(2, "count"), Number(4, "slotOrPet"),
                              Money(8, "price")}))}},
    {23102, {}},
    {23104, {Byte(4, "kind", {0}), Byte(5, "cell", {{0, 24}}), Word(6, "count"), InBag(8), Money(12, "price")}},
    {23106, {Long(8, "entry")}},
    {23108, {Word(4, "count"), Money(8, "price"), Long(16, "entry")}},
    {23110, {Text16(4, "name", 40)}},
    {23112, {Object(4, "owner"), Word(8, "count"), Long(16, "entry")}},
    {23115, {Object(4, "owner")}},
    {24100, {Self(4), Object(8, "asked")}},
    {24101, {}},
    {24102, {Object(4, "asker"), Self(8), Byte(12, "answer", YesOrNo)}},
    {24103, {Container(4, {1}), Slot(5), Byte(6, "place", {{0, 4}})}},
    {24104, {Byte(4, "place", {{0, 4}})}},
    {24107, {Money(4, "amount")}},
    {24109, {}},
    {24110, {}},
    {24112, {Number(8, "place", {{0, 2}}), Pet(12)}},
    {24113, {Number(8, "place", {{0, 2}}), Pet(12)}},
    {25300, {Byte(4, "mall", {1, 2})}},
    {25301, {Byte(4, "mall", {1, 2})}},
    {25303,
     {Byte(4, "mall", {1, 2}), Word(6, "version"), Byte(8, "tab"), Word(10, "index"), Word(12, "count", {{1, 65535}})}},
    {28500, {Npc(4)}},
    {28502, {Npc(4)}},
    {28504, {Npc(4), Word(8, "version"), Byte(10, "tab"), Word(12, "index"), Word(14, "count", {{1, 65535}})}},
    {28506, {Npc(8), Container(12), Slot(13), Word(14, "count", {{1, 65535}})}},
    {28508, {Npc(4), Byte(8, "index", {{0, 5}})}},
    // Quests and guides
    {22271, {}},
    {22321, {}},
    {22322, {}},
    {23200, {Npc(4)}},
    {23202,
     {Npc(4), Number(8, "menu"), Times(8, Number(12, "path")), Times(4, InBag(44, 4, {Nobody})),
      Times(4, Number(76, "shown"))}},
    {23903, {Npc(4), Quest(8)}},
    {23904, {Npc(4, {0}), Quest(12), Container(21, {0, 1, 2}), Slot(22)}}, // a thing may offer it instead
    {23905, {Npc(4), Quest(8), Number(12, "choice", {{0, 3}})}},
    {23908, {Quest(8)}},
    {23909, {}},
    {23912, {Npc(4), Quest(8)}},
    {27501, {Number(4, "chain"), Number(8, "step", {{0, 50}})}},
    {28800, {Number(4, "count", {{0, 250}}), Times("count", Number(8, "activity"))}},
    {29000, {InBag(4)}},
    // Social and chat
    {20800,
     {Role(8), Team(12), Guild(16, {0}), Byte(20, "channel", {{1, 5}, 7}), Time(22), Word(30, "length", {{0, 1536}}),
      Times("length", {32, "line", Kind::Chat, 1, {}})}},
    {20801, {Byte(4, "channels")}},
    {20804, {Number(4, "line"), Time(8)}},
    {20905, {Role(4), Byte(12, "state", {{0, 3}})}},
    {20906, {Role(4), Text16(12, "signature", 50)}},
    {20910, {Text16(4, "name", NameUnits), Text16(68, "other", NameUnits), Byte(132, "kind", Relations), Role(136)}},
    {20911,
     {Text16(4, "asker", NameUnits), Text16(68, "name", NameUnits), Byte(132, "kind", Relations),
      OtherRole(136, "asker"), Byte(140, "answer", YesOrNo)}},
    {20912, {Role(4), OtherRole(8, "other"), Byte(12, "kind", Relations)}},
    {24600, {Guild(4)}},
    {24602, {Union(4)}},
    {24605, // its text is counted in bytes
     {Number(4, "guildOrUnion"), Role(8), Byte(12, "kind", {{0, 2}}), Word(13, "length", {{2, 2000}}),
      Times("length", {15, "text", Kind::Text16, 1, {}})}},
    {24612, {Guild(4), Role(8), OtherRole(12, "member")}},
    {24613, {Union(4), Guild(8), Role(12)}},
    {24614, {Guild(4), Role(8), OtherRole(12, "chairman")}},
    {24615, {Guild(4), Role(8), OtherRole(12, "member"), Byte(16, "duty", {{1, 3}})}},
    {24616, {Guild(4), Role(8), Byte(12, "shrine", Shrines), Byte(13, "index"), OtherRole(16, "owner")}},
    {24618, {Role(4), Npc(8), InBag(12, 2, {NoSlot}), Text16(16, "name", NameUnits)}},
    {24619, {Role(4), Text16(8, "invited", NameUnits), Guild(72)}},
    {24620, {OtherRole(4, "inviter"), Role(8), Guild(76), Byte(80, "answer", {20, 26})}},
    {24621, {Role(4), Text16(8, "name", NameUnits), Guild(72)}},
    {24622,
     {Role(4), Text16(8, "name", NameUnits), OtherRole(72, "applicant"), Guild(76), Byte(80, "answer", {40, 44})}},
    {24623, {Role(4), Npc(8), InBag(12, 2, {NoSlot}), Text16(16, "name", NameUnits)}},
    {24624, {Role(4), Guild(8), Union(12)}},
    {24625, {Role(4), OtherRole(8, "applicant"), Guild(12), Union(16), Byte(20, "answer", {90, 96})}},
    {24626, {Role(4), Guild(72), Union(76)}},
    {24627, {OtherRole(4, "inviter"), Guild(12), Union(16), Byte(20, "answer", {70, 76})}},
    {24629, {Role(4), Guild(8), Byte(12, "building"), Byte(13, "index"), InBag(14, 2, {NoSlot})}},
    {24630, {Role(4), Guild(8), Byte(12, "building"), InBag(14, 2, {NoSlot})}},
    {24631, {Role(4), Guild(8), Id(Kind::Thing, 12, "thing", {}, 2), InBag(14, 2), Byte(16, "count", {{1, 255}})}},
    {24632, {Role(4), Guild(8), Byte(12, "building"), Byte(13, "index"), Byte(14, "mode", {1, 2})}},
    {24633,
     {Role(4), Guild(8), Byte(12, "index", {{0, 1}}), Id(Kind::Thing, 20, "thing", {}, 2), InBag(22, 2),
      Byte(24, "count", {{1, 255}})}},
    {24634, {Guild(4), Role(8), Byte(12, "shrine", Shrines), Byte(13, "index")}},
    {24635, {Guild(4), Role(8), Byte(12, "shrine", Shrines), Byte(13, "index")}},
    {24636, {Guild(4), Role(8), Byte(12, "shrine", Shrines), Byte(13, "index")}},
    // Pets
    {26201, {InBag(4, 1), Object(8, "target")}},
    {26203, {InBag(4, 1), InBag(5, 1, {NoByte})}},
    {26205, {Pet(4)}},
    {26210, {Pet(4), Times(5, Word(8, "points"))}},
    {26214, {Pet(4), Text16(8, "name", 20)}},
    {26216, {Pet(4)}},
    {26219, {Pet(4)}},
    {26221, {Pet(4), Number(8, "activity", {{1, 3}}), Id(Kind::Thing, 12, "thing", {0})}},
    {26224, {Pet(4)}},
    {26226, {Pet(4), InBag(8)}},
    {26227, {Npc(4), Pet(8), InBag(12)}},
    {26229, {Npc(4), Pet(8), InBag(12), Number(16, "skill", {{1, 10}})}},
    {26232, {Pet(4), Id(Kind::Thing, 8, "aid", {0}), Word(12, "count")}},
    // Automation, mounts and instances
    {25606, {Role(4), Team(8), Word(12, "constant", {200})}},
    {26100, {Flag(4, "on")}},
    {26102,
     {Flag(4, "usesSkills"), Flag(5, "usesItem"), Flag(6, "pauses"), Flag(7, "returns"), Word(8, "leastEnergy"),
      Word(10, "radius", {{0, 30}}), Times(4, Skill(12, {0})), Times(4, Word(20, "pause")),
      Id(Kind::Thing, 28, "item", {0}, 2)}},
    {27200, {Byte(4, "mode", {1, 2, 4, 8, 16})}},
    {28002, {Byte(4, "grid", {{0, 9}})}},
    {28004, {Byte(4, "grid", {{0, 9}})}},
    {28006, {Byte(4, "grid", {{0, 9}})}},
    {29600,
     {Times(6, Entries(4, 16,
                       {Flag(0, "on"), Number(4, "interval"), Number(8, "percent", {{0, 100}}),
                        Id(Kind::Thing, 12, "thing", {0})}))}},
    {29601, {InBag(4)}},
    // Shortcuts: a thing or a skill
    {29500, {Times(24, Entries(4, 8, {Byte(0, "kind", {{0, 2}}), Number(4, "id")}))}},
};
