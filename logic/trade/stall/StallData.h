#pragma once

#include "logic/thing/Thing.h"
#include "records/PetRecord.h"

#include <array>
#include <deque>
#include <optional>
#include <utility>

// Something that is for sale: a thing or a pet.
struct StallEntry
{
    uint64_t Id = 0;     // the server's, while the stall is open
    uint32_t Price = 0;  // of one
    uint16_t Count = 0;  // of them
    uint64_t Number = 0; // of the thing or pet, when it is the player's own
    std::shared_ptr<const Thing> Sample{};
    std::shared_ptr<const PetRecord> Pet{};

    uint64_t GetTotal(uint32_t count) const { return uint64_t(Price) * count; }
    std::u16string GetName() const { return Pet ? Pet->Name : Sample->GetName(); }
    // The same things for the same price, as a buyer has seen them.
    bool IsLike(const StallEntry& other) const;
};

struct StallSale
{
    std::u16string Name;
    uint16_t Count;
    uint32_t Price; // of one
    int64_t Time;
};

// What a stall has and has sold.
class StallData
{
public:
    // The last cells are those of pets.
    static constexpr int32_t CellCount = 25, FirstPet = 20;

    // Null for an empty cell, and where there is none.
    const StallEntry* Get(int32_t cell) const;
    StallEntry* Get(int32_t cell) { return const_cast<StallEntry*>(std::as_const(*this).Get(cell)); }
    // -1 when it is gone.
    int32_t Find(uint64_t id) const;

    int32_t FindPet(uint64_t number) const; // the cell of an own pet; the same
    int32_t FindFreePetCell() const;

    // In place of what lies there. Nothing happens where it cannot lie.
    void Put(int32_t cell, StallEntry entry);
    void Remove(int32_t cell);
    void Clear() { Cells = {}; }
    // With the last one the cell is empty.
    void TakeAway(int32_t cell, uint16_t count);

    void AddSale(StallSale sale);
    // The latest at the end.
    const std::deque<StallSale>& GetSales() const { return Sales; }

private:
    std::array<std::optional<StallEntry>, CellCount> Cells;
    std::deque<StallSale> Sales;
};
