#pragma once

#include "Lib_Base/Inc/Singleton.h"
#include "logic/world/object/ObjectLook.h"

#include <map>
#include <optional>
#include <span>
#include <string>
#include <vector>

enum class ItemType : uint16_t;
class Item;

// The needs of a pet, which food for pets fills.
enum class PetNeed : uint32_t
{
    HP = 0,
    MP = 1,
    Energy = 3,
    Loyalty = 4
};
// Nothing for what is no food for pets.
std::span<const PetNeed> GetFedNeeds(ItemType type);

// The skill that a book teaches, and the pets that can read it.
struct PetSkillBook
{
    uint32_t Group = 0; // of the skill
    uint8_t Level = 0;
    int32_t Kind = -1, Type = -1; // -1 for any
    uint32_t LeastLevel = 0;
};
std::optional<PetSkillBook> ReadPetSkillBook(const Item& book); // nothing for another thing

// The tables of pets: how they look, and what work, training and refining bring.
class PetConfig final : public Singleton<PetConfig>
{
public:
    PetConfig();

    struct Model
    {
        uint32_t Level = 0; // from which a pet looks so
        ObjectLook Look;
        std::string Face; // for RoleIndividualUI::GetFaceTexture
    };
    struct Placement
    {
        uint32_t Level = 0;
        float Scale = 1, Height = 0;
    };
    // Null for a kind that the table does not have.
    const Model* FindModel(uint32_t kind, uint32_t level) const { return FindByLevel(Models, kind, level); }
    // In windows.
    const Placement* FindUIModel(uint32_t kind, uint32_t level) const { return FindByLevel(Placements, kind, level); }

    // The gain of ten minutes with that thing; 0 is none.
    uint32_t GetWorkEnergyPerPeriod(uint32_t item) const { return GetGain(WorkItems, item, 2); }
    uint32_t GetTrainingExpPerPeriod(uint32_t item) const { return GetGain(TrainingItems, item, 200); }

    uint32_t GetArtificeRate(uint32_t kind) const;  // of a hundred
    uint32_t GetArtificeCost(uint32_t level) const; // of the pet
    // Of the player when a pet was refined, and gave a skill or none.
    const std::string& GetArtificeEffect(bool gaveSkill) const { return gaveSkill ? SkillEffect : NoSkillEffect; }

private:
    struct Gain
    {
        uint32_t Percent = 0, Number = 0; // that it adds
    };
    using Gains = std::map<uint32_t, Gain>;

    // Tables have the highest level first.
    template <typename Entry>
    static const Entry* FindByLevel(const std::map<uint32_t, std::vector<Entry>>& table, uint32_t kind, uint32_t level)
    {
        const auto found = table.find(kind);
        if (found == table.end())
        {
            return nullptr;
        }
        const auto entry =
            std::ranges::find_if(found->second, [level](const Entry& each) { return each.Level <= level; });
        return entry == found->second.end() ? nullptr : &*entry;
    }
    static uint32_t GetGain(const Gains& items, uint32_t item, uint32_t usual);
    void ReadModels();

    std::map<uint32_t, std::vector<Model>> Models; // by kind
    std::map<uint32_t, std::vector<Placement>> Placements;
    Gains WorkItems, TrainingItems;
    std::map<uint32_t, uint32_t> Rates, Costs;
    std::string SkillEffect, NoSkillEffect;
};
