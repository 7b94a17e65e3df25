#pragma once

#include "Lib_Base/Inc/GameManager.h"
#include "Lib_Base/Inc/Singleton.h"
#include "logic/thing/ThingAttributes.h"

#include <unordered_map>

class XMLBase;

// The rows of a table, by id. One that is damaged is left out, and the log names it with the table.
void ReadThings(const XMLBase& table, const std::string& name, std::unordered_map<uint32_t, ItemBaseAttribute>& things);
void ReadThings(const XMLBase& table, const std::string& name,
                std::unordered_map<uint32_t, EquipBaseAttribute>& things);

// The tables of things, read once. A row that is damaged costs the things of its id and no others.
class ThingAttributeManager final : public GameManager, public Singleton<ThingAttributeManager>
{
public:
    void SetUp() override;

    // Null for an id that the tables do not have, as with all that follow. Good as long as the manager lives.
    const ItemBaseAttribute* FindItemAttribute(uint32_t id) const;
    const EquipBaseAttribute* FindEquipAttribute(uint32_t id) const;
    const ThingAttribute* FindThingAttribute(uint32_t id) const; // of either kind
    const AppendAttribute* FindAppendAttribute(uint16_t id) const;
    const std::unordered_map<uint16_t, SuitAttribute>& GetSuitTable() const { return Suits; }

    // Empty for an unknown one.
    const std::u16string& GetThingName(uint32_t id) const;
    // The first of that name, exactly; 0 without one.
    uint32_t FindThingByName(std::u16string_view name) const;
    // Each item with a cool-down of its own has one under this number; 0 for the others.
    static uint32_t GetOwnCoolDown(const ItemBaseAttribute& item) { return item.CDTime ? item.Id + FirstOfItem : 0; }

private:
    static constexpr uint32_t FirstOfItem = 100'000;

    void Load();

    bool IsLoaded = false;
    std::unordered_map<uint32_t, ItemBaseAttribute> Items;
    std::unordered_map<uint32_t, EquipBaseAttribute> Equipment;
    std::unordered_map<uint16_t, AppendAttribute> AppendAttributes;
    std::unordered_map<uint16_t, SuitAttribute> Suits;
};
