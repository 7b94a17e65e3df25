#pragma once

#include "logic/world/object/PetRecord.h"
#include "practice/server/Figures.h"

#include <map>
#include <optional>

class NetMessage;
class PracticeField;
struct ItemBaseAttribute;
struct PracticeFighter;

// The player's pets, and Mei's fox. What can fail does so every second time.
class PracticePets
{
public:
    static constexpr uint32_t Fox = 1, Wolf = 2; // kinds

    explicit PracticePets(PracticeField& field) : Field(field) {}

    void OnPlayerCame(); // to his map

    // The one that is out, where the player is.
    std::optional<PracticeFighter> FindFighter(uint32_t id);
    // It has fallen, and waits for food.
    void GoHomeLater(uint32_t id);
    // It has helped to bring down somebody of that level.
    void OnKilled(uint8_t level);

    // The one that is out does, if it is food for pets.
    void Eat(const ItemBaseAttribute& food);

    struct PracticePet
    {
        uint32_t Id = 0;
        PetRecord Like;
        PracticeStrength Strength;
        uint32_t Item = 0;     // that helps with what it is at
        uint64_t Begin = 0;    // of that, in the server's time
        uint32_t Activity = 0; // its number
    };

    bool HasPet(uint32_t id) { return Find(id) != nullptr; }

    // One that nobody has yet.
    PracticePet MakePet(uint32_t kind, uint8_t level);
    // Null for one that he does not have, or that has something to do.
    PracticePet* FindIdle(uint32_t id);
    // Some leave him, and others come. Not when he would have too many.
    bool CanExchange(size_t given, size_t gained);
    void Exchange(const std::vector<uint32_t>& given, const std::vector<PracticePet>& gained);
    // As records of pets have it.
    static void WriteListed(ByteWriter& writer, const PracticePet& pet);

    // What the game asks.
    static constexpr uint16_t Requests[] = {26201, 26203, 26205, 26210, 26214, 26216, 26219,
                                            26221, 26224, 26226, 26227, 26229, 26231, 26232};
    void OnRequest(const NetMessage& request);

private:
    std::vector<PracticePet>& GetPets(); // of the player's role
    PracticePet* Find(uint32_t id);
    void Gain(uint32_t kind);
    void Learn(PracticePet& pet, uint32_t experience);

    void Catch(const NetMessage& request);
    void Hatch(const NetMessage& request);
    void Release(PracticePet& pet);
    void CallOut(PracticePet& pet);
    void Dismiss(PracticePet& pet);
    void Assign(PracticePet& pet, const NetMessage& request);
    void Rename(PracticePet& pet, const NetMessage& request);
    void Begin(PracticePet& pet, const NetMessage& request);
    void End(PracticePet& pet, bool isComplete);
    void Feed(PracticePet& pet, int32_t slot);
    void Feed(PracticePet& pet, const ItemBaseAttribute& food);
    void Teach(PracticePet& pet, int32_t slot);
    void Protect(PracticePet& pet, const NetMessage& request);
    void Fight(PracticePet& pet, const NetMessage& request);
    void Refine(PracticePet& pet, const NetMessage& request);

    void TellAll();
    uint32_t GetTimeLeft(const PracticePet& pet) const; // of what it is at
    void TellBusy(const PracticePet& pet);
    void TellSkill(const PracticePet& pet, size_t index);
    void TellValue(uint32_t pet, uint8_t kind, uint32_t value);
    void TellNotice(uint16_t identifier, uint32_t pet);
    bool Succeeds() { return ++Attempts % 2 == 0; }

    PracticeField& Field;
    std::map<uint32_t, std::vector<PracticePet>> Pets; // by role
    uint32_t LastPet = 6000, Activities = 0, Attempts = 0;
};
