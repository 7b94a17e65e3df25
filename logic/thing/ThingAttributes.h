#pragma once

#include "gui/draw/GUIRect.h"
#include "logic/thing/AttributeBlock.h"
#include "records/AvatarParts.h"
#include "records/ThingPlace.h"

#include <string>
#include <vector>

// How the time of a thing counts that does not last for good.
enum class ThingTimeMode : uint8_t
{
    Lasting = 0,
    Until = 1,      // a moment, told as a date
    Remaining = 2,  // a moment, told as what is left until then
    Seconds = 3,    // what is left
    SecondsToo = 4, // the same
    OnlineOnly = 5  // while the player is in the game
};

enum class ThingBinding : uint8_t
{
    Free = 0,
    WhenPickedUp = 1,
    WhenWorn = 2
};

// What all things of an id have in common. Names are those of the tables; masks have a bit for each calling, people and
// sex that may use the thing, and so 0 is for nobody.
struct ThingAttribute
{
    uint32_t Id = 0;
    std::u16string Name, Description;
    std::string Texture; // with its icon
    UI::GUIRect Icon;    // in it

    ContainerType BagFlag = ContainerType::None; // the bag that takes it
    uint8_t CharacterClass = 0, Race = 0, Sex = 0;
    uint8_t PlayLv = 0; // from which it can be used
    uint8_t Quality = 0;

    ThingBinding BindType = ThingBinding::Free;
    bool AbolishBind = false;                         // it can be freed again
    bool Destroy = true, Storage = true, Sale = true; // it may be thrown away, stored, sold
    ThingTimeMode TimeMode = ThingTimeMode::Lasting;
    uint64_t ExpiredTime = 0;

    uint8_t SaleCurrencyType = 0; // 0: has no price
    uint32_t SaleCurrencyNum = 0; // for one
    uint8_t AuctionType1 = 0, AuctionType2 = 0;
    uint32_t AuctionBaseTax = 0;

    uint16_t TidyOrder = 0;
    uint8_t PickUpType = 0;
    uint32_t DisplayType = 0; // which tooltip it has
    uint16_t DropMode = 0;    // how it lies on the ground
};

// What an item is. There are others, which nothing in the game asks for.
enum class ItemType : uint16_t
{
    None = 0,
    HealingPotion = 1,
    Food = 2, // heals slowly
    ManaPotion = 10,
    Tea = 11,         // brings mana back slowly
    FightEnergy = 20, // for automatic fighting
    EnergyBox = 100,
    Gem = 200,
    Formula = 201,
    Flux = 202,
    Soul = 300, // for an artifact
    SoulThread = 301,
    SoulShears = 302,
    SoulStone = 303,
    PetMeat = 402, // heals it
    PetBerries = 403,
    PetBroth = 404, // gives energy
    PetTreat = 405, // and loyalty
    PetWorkFood = 407,
    PetDrillToy = 408,
    PetNest = 410, // an egg hatches better in it
    PetSkillBook = 411,
    PetSkillLock = 412,
    PetSkillPearl = 413,
    PetBowl = 414, // of meat and berries
    AppraisalReel = 600,
    ReadTreasureMap = 1000, // somebody has read it to the player
    TreasureMap = 1001,
    DiggingTool = 1002,
    ChasePlace = 1003, // tells of a place on some map
    PlaceToken = 1004,
    BattleHelpTicket = 1010,
    BagSack = 1020, // enlarges it
    StorageSack = 1030,
    TreasureBox = 1040
};

struct ItemBaseAttribute : ThingAttribute
{
    ItemType Type = ItemType::None;
    bool UseMode = false; // it can be used at all
    uint8_t UseConsume = 0;
    uint16_t ItemUseType = 0;          // how
    uint16_t Overlap = 0;              // the largest stack
    uint32_t CDType1 = 0, CDType2 = 0; // cool-downs that it shares with others; 0 for none
    uint32_t CDTime = 0;               // milliseconds, of its own
    uint32_t UseSpecialLimit = 0;
    uint32_t StateLimit = 0;
    uint16_t SkillId = 0, SkillLv = 0;
    std::string ClientScript; // a function
    std::string SpecialValue;
};

struct EquipBaseAttribute : ThingAttribute
{
    static constexpr size_t LevelCount = 16; // how often it can be made stronger, and not at all
    static constexpr uint16_t NoModel = 65535;

    uint16_t EquipType = 0; // which slot takes it
    uint8_t Suit = 0;
    uint8_t SkillFlag = 0;
    uint16_t EquipSkillId = 0, EquipSkillLv = 0; // that its wearer has
    uint16_t ConsoType = 0;
    uint16_t HolySoulType = 0;
    uint8_t DurableSubMinValue = 0, DurableSubMaxValue = 0;
    float MendRadix = 0;
    std::array<uint16_t, 11> Models; // by AvatarPart, that it shows on its wearer
    std::array<uint8_t, LevelCount> EffId{};
    // What it gives at each level. Most pieces have two or three of these.
    struct Strength
    {
        explicit Strength(AttributeKind kind) : Kind(kind) {}
        AttributeKind Kind;
        std::array<int32_t, LevelCount> Values{};
    };
    std::vector<Strength> Strengths;

    EquipBaseAttribute() { Models.fill(NoModel); }

    // What is seen of somebody who puts it on.
    AvatarParts Dress(AvatarParts parts) const
    {
        for (size_t part = 0; part < Models.size(); ++part)
        {
            if (Models[part] != NoModel)
            {
                parts[part] = {Models[part]};
            }
        }
        return parts;
    }
};

// What a gem adds to the piece that it is set into, by the id of its kind.
struct AppendAttribute
{
    struct Addition
    {
        AttributeKind Kind{};
        uint8_t ValueKind = 0; // 1 plain, 2 hundredths of a percent
        float MinValue = 0, MaxValue = 0;
        std::vector<float> Subsection;
        std::vector<int32_t> SubOdds;
    };
    uint16_t Id = 0;
    uint16_t Type = 0;
    uint16_t AppLv = 0;
    std::vector<int32_t> Matching; // the types of equipment that take it
    std::vector<Addition> Additions;
};

// Pieces that give more when they are worn together.
struct SuitAttribute
{
    struct Addition
    {
        AttributeKind Kind{};
        uint8_t ValueKind = 0;
        float Value = 0;
    };
    struct Activation
    {
        uint8_t Pieces = 0; // worn at once
        std::vector<Addition> Additions;
    };
    uint16_t Id = 0;
    uint16_t Amount = 0;
    std::vector<int32_t> EquipIds;
    std::vector<Activation> Activations;
};
