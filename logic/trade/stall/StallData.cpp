/*
 * Holds the cells of a stall and a bounded list of its sales. Lookups answer an unknown cell or
 * number with null or -1, and changes to such a cell do nothing, so cell numbers need no check
 * beforehand. Things and pets never mix, because Put compares the kind of entry with the side of
 * FirstPet.
 */
#include "logic/trade/stall/StallData.h"

#include <algorithm>

bool StallEntry::IsLike(const StallEntry& other) const
{
    // Both entries need a Sample, which is used unchecked here. The ids may differ.
    return Price == other.Price && Count == other.Count && Sample->GetRecord() == other.Sample->GetRecord();
}

const StallEntry* StallData::Get(int32_t cell) const
{
    return cell >= 0 && cell < CellCount && Cells[size_t(cell)] ? &*Cells[size_t(cell)] : nullptr;
}

int32_t StallData::Find(uint64_t id) const
{
    const auto found = std::ranges::find_if(Cells, [=](const auto& entry) { return entry && entry->Id == id; });
    return found == Cells.end() ? -1 : int32_t(found - Cells.begin());
}

int32_t StallData::FindPet(uint64_t number) const
{
    const auto found =
        std::ranges::find_if(Cells, [=](const auto& entry) { return entry && entry->Pet && entry->Number == number; });
    return found == Cells.end() ? -1 : int32_t(found - Cells.begin());
}

int32_t StallData::FindFreePetCell() const
{
    const auto free = std::find(Cells.begin() + FirstPet, Cells.end(), std::nullopt);
    return free == Cells.end() ? -1 : int32_t(free - Cells.begin());
}

void StallData::Put(int32_t cell, StallEntry entry)
{
    const bool isForPets = cell >= FirstPet;
    if (cell >= 0 && cell < CellCount && isForPets == (entry.Pet != nullptr))
    {
        Cells[size_t(cell)] = std::move(entry);
    }
}

void StallData::Remove(int32_t cell)
{
    if (Get(cell))
    {
        Cells[size_t(cell)].reset();
    }
}

void StallData::TakeAway(int32_t cell, uint16_t count)
{
    StallEntry* entry = Get(cell);
    // Of 5, taking 3 leaves 2; taking 5 or more empties the cell, so Count cannot wrap below zero.
    if (entry && entry->Count > count)
    {
        entry->Count = uint16_t(entry->Count - count);
    }
    else
    {
        Remove(cell);
    }
}

void StallData::AddSale(StallSale sale)
{
    constexpr size_t most = 100;
    Sales.push_back(std::move(sale));
    if (Sales.size() > most)
    {
        Sales.pop_front();
    }
}
