#pragma once

#include "logic/world/object/PetRecord.h"
#include "practice/server/Area.h"
#include "practice/server/Figures.h"

#include <map>
#include <optional>

struct ItemBaseAttribute;
struct PracticeFighter;

// The player's pets, and Mei's fox. What can fail does so every second time.
class PracticePets final : public PracticeArea
{
public:
    static constexpr uint32_t Fox = 1, Wolf = 2; // kinds

    explicit PracticePets(PracticeField& field);

    void OnPlayerCame() override;
    bool IsKnown(const RequestId& id) override;

    // The one that is out, where the player is.
    std::optional<PracticeFighter> FindFighter(uint32_t id);
    // It has fallen, and waits for food.
    void GoHomeLater(uint32_t id);
    // It has helped to bring down somebody of that level.
    void LearnFrom(uint8_t level);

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

    // One that nobody has yet.
    PracticePet MakePet(uint32_t kind, uint8_t level);
    // Null for one that he does not have, or that has something to do.
    PracticePet* FindIdle(uint32_t id);
    // Some leave him, and others come. Not when he would have too many.
    bool CanExchange(size_t given, size_t gained);
    void Exchange(const std::vector<uint32_t>& given, const std::vector<PracticePet>& gained);
    // As records of pets have it.
    static void WriteListed(ByteWriter& writer, const PracticePet& pet);

private:
    std::vector<PracticePet>& GetPets(); // of the player's role
    PracticePet* Find(uint32_t id);
    void Gain(uint32_t kind);
    void Learn(PracticePet& pet, uint32_t experience);

    PracticePet* ReadPet(const NetMessage& request, size_t offset = 4);
    void Catch(const NetMessage& request);
    void Hatch(const NetMessage& request);
    void Release(const NetMessage& request);
    void Release(PracticePet& pet);
    void CallOut(const NetMessage& request);
    void Dismiss(const NetMessage& request);
    void Dismiss(PracticePet& pet);
    void Assign(const NetMessage& request);
    void Rename(const NetMessage& request);
    void Begin(const NetMessage& request);
    void End(const NetMessage& request);
    void End(PracticePet& pet, bool isComplete);
    void Feed(const NetMessage& request);
    void Feed(PracticePet& pet, const ItemBaseAttribute& food);
    void Teach(const NetMessage& request);
    void Protect(const NetMessage& request);
    void Fight(const NetMessage& request);
    void Refine(const NetMessage& request);

    void TellAll();
    uint32_t GetTimeLeft(const PracticePet& pet) const; // of what it is at
    void TellBusy(const PracticePet& pet);
    void TellSkill(const PracticePet& pet, size_t index);
    void TellValue(uint32_t pet, uint8_t kind, uint32_t value);
    void TellNotice(uint16_t identifier, uint32_t pet);
    bool Succeeds() { return ++Attempts % 2 == 0; }

    std::map<uint32_t, std::vector<PracticePet>> Pets; // by role
    uint32_t LastPet = 6000, Activities = 0, Attempts = 0;
};
