/*
 * Fills the maps of PetConfig from XML in its constructor, and answers lookups from them without
 * touching the files again. The tables for models and placements have paths of their own; the
 * others come through Load from the pet folder of the system settings. What a table lacks gives a
 * plain value in place of an error: no gain beyond the usual, a rate of 0, a cost of 0. Two free
 * functions need no table: one maps food to needs, the other takes the numbers of a skill book
 * from the item itself.
 */
#include "logic/world/object/PetConfig.h"

#include "core/config/ClientConfig.h"
#include "Lib_Base/Inc/FindMapValue.h"
#include "Lib_Base/Inc/XMLBase.h"
#include "logic/thing/Thing.h"

namespace
{
XMLBase Load(const char* name)
{
    XMLBase table;
    table.Load(ClientConfig::Instance().GetSysSettingsPath() + "Pet/" + name);
    return table;
}

// Numbers by numbers.
std::map<uint32_t, uint32_t> ReadNumbers(const char* file, const char* rows, const char* key, const char* value)
{
    std::map<uint32_t, uint32_t> numbers;
    const XMLBase table = Load(file);
    for (const XMLRow& row : table.GetRows(rows))
    {
        uint32_t index = 0;
        row.Read(key, index);
        // The entry is made with 0 before its value is read, and a later row with the same key
        // reads into the same entry.
        row.Read(value, numbers[index]);
    }
    return numbers;
}
}

std::span<const PetNeed> GetFedNeeds(ItemType type)
{
    using enum PetNeed;
    // These are static because the returned span only points at them; local arrays would be gone
    // when the caller looks.
    static constexpr PetNeed meat[] = {HP}, berries[] = {MP}, bowl[] = {HP, MP}, broth[] = {Energy},
                             treat[] = {Loyalty};
    switch (type)
    {
    case ItemType::PetMeat: return meat;
    case ItemType::PetBerries: return berries;
    case ItemType::PetBowl: return bowl;
    case ItemType::PetBroth: return broth;
    case ItemType::PetTreat: return treat;
    default: return {};
    }
}

std::optional<PetSkillBook> ReadPetSkillBook(const Item& book)
{
    const std::vector<int32_t> numbers = ParseCommaList(book.GetAttributes().SpecialValue);
    // The count is checked before the indexing below, which needs all five. "7,2,-1,3,40" is level
    // 2 of group 7, for pets of any kind with type 3, from level 40.
    if (book.GetItemType() != ItemType::PetSkillBook || numbers.size() != 5)
    {
        return {};
    }
    return PetSkillBook{.Group = uint32_t(numbers[0]),
                        .Level = uint8_t(numbers[1]),
                        .Kind = numbers[2],
                        .Type = numbers[3],
                        .LeastLevel = uint32_t(numbers[4])};
}

PetConfig::PetConfig()
{
    ReadModels();
    // Both item tables have the same shape and differ in the file and the names of two columns, so
    // one reader serves them.
    const auto readGains = [](const char* file, const char* percent, const char* number)
    {
        Gains gains;
        const XMLBase table = Load(file);
        for (const XMLRow& row : table.GetRows("Item1"))
        {
            uint32_t item = 0;
            row.Read("ItemID", item);
            row.Read(percent, gains[item].Percent);
            row.Read(number, gains[item].Number);
        }
        return gains;
    };
    WorkItems = readGains("PetWorkItemConfig.xml", "EnergyPer", "EnergyNum");
    TrainingItems = readGains("PetExerciseItemConfig.xml", "PetExpPer", "PetExpNum");
    Rates = ReadNumbers("PetArtufice.xml", "PetArtufice", "PetID", "SuccRates");
    Costs = ReadNumbers("PetArtuficeCost.xml", "PetMoney", "PetLevel", "Money");
    const XMLBase table = Load("PetArtuficeEffect.xml");
    for (const XMLRow& row : table.GetRows("Effect"))
    {
        // Every row reads into the same two strings, so of several rows the last value read stays.
        row.Read("SkillEffectFile", SkillEffect);
        row.Read("NoSkillEffectFile", NoSkillEffect);
    }
}

void PetConfig::ReadModels()
{
    const auto forEachModel = [](const char* file, auto read)
    {
        XMLBase table;
        table.Load(file);
        for (const XMLRow& root : table.GetRoots("PetModel"))
        {
            for (const XMLRow& pet : root.GetRows("Pet"))
            {
                uint32_t kind = 0;
                // A pet without a readable ID is left out with all its models, or they would be
                // filed under kind 0.
                if (pet.Read("ID", kind))
                {
                    std::ranges::for_each(pet.GetRows("Model"), [&](const XMLRow& row) { read(kind, row); });
                }
            }
        }
    };
    forEachModel("./GameObjects/Pet/PetModelConfig.xml",
                 [this](uint32_t kind, const XMLRow& row)
                 {
                     // Rows stay in the order of the file, and FindByLevel takes the first whose
                     // level is not above the pet's. With 60, 30, 0 a pet of level 45 gets the row
                     // of 30; with 0 first it would get that one at any level.
                     Model& model = Models[kind].emplace_back();
                     row.Read("Level", model.Level);
                     std::string file;
                     row.Read("ModelFile", file);
                     model.Look.Model.ModelFile = file;
                     model.Look.ReadSize(row);
                     row.Read("FaceFile", model.Face);
                 });
    forEachModel("./GameObjects/Pet/PetMainUIModel.xml",
                 [this](uint32_t kind, const XMLRow& row)
                 {
                     Placement& placement = Placements[kind].emplace_back();
                     row.Read("Level", placement.Level);
                     row.Read("UIModelScale", placement.Scale);
                     row.Read("UIPosY", placement.Height);
                 });
}

uint32_t PetConfig::GetGain(const Gains& items, uint32_t item, uint32_t usual)
{
    const Gain* gain = FindMapValue(items, item);
    // Whole numbers throughout, so it multiplies before it divides. A usual 200 with 25 percent
    // and 10 more is 200 * 125 / 100 + 10 = 260, but a usual 2 with 30 percent stays 260 / 100 =
    // 2.
    return gain ? usual * (100 + gain->Percent) / 100 + gain->Number : usual;
}

uint32_t PetConfig::GetArtificeRate(uint32_t kind) const
{
    const uint32_t* rate = FindMapValue(Rates, kind);
    return rate ? *rate : 0;
}

uint32_t PetConfig::GetArtificeCost(uint32_t level) const
{
    // The level has to match a row exactly, unlike in FindByLevel: no lower row steps in.
    const uint32_t* cost = FindMapValue(Costs, level);
    return cost ? *cost : 0;
}
