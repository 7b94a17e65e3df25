#pragma once

#include "practice/server/Area.h"
#include "practice/server/Figures.h"
#include "records/PetRecords.h"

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

    void OnRemembered(uint64_t asleep) override;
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
        void Pass(auto& fields)
        {
            ListedPet listed{Like, Id, Item};
            fields(listed, Strength, Begin);
            Like = listed;
            Id = listed.Id;
            Item = listed.ActivityItem;
        }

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
    static ListedPet Describe(const PracticePet& pet);

private:
    std::vector<PracticePet>& GetPets(); // of the player's role
    PracticePet* Find(uint32_t id);
    void Gain(uint32_t kind);
    void Learn(PracticePet& pet, uint32_t experience);

    void Catch(const CatchPetRequest& request);
    void Hatch(const HatchPetRequest& request);
    void Release(const ReleasePetRequest& request);
    void Release(PracticePet& pet);
    void CallOut(const CallPetOutRequest& request);
    void Dismiss(const DismissPetRequest& request);
    void Dismiss(PracticePet& pet);
    void Assign(const AssignPetPointsRequest& request);
    void Rename(const RenamePetRequest& request);
    void Begin(const BeginPetActivityRequest& request);
    void EndLater(uint32_t role, PracticePet& pet);
    void End(const EndPetActivityRequest& request);
    void End(PracticePet& pet, bool isComplete);
    void Feed(const FeedPetRequest& request);
    void Feed(PracticePet& pet, const ItemBaseAttribute& food);
    void Teach(const TeachPetRequest& request);
    void Protect(const LockPetSkillRequest& request);
    void Fight(const PetSkillRequest& request);
    void Refine(const RefinePetRequest& request);

    void TellAll();
    uint32_t GetTimeLeft(const PracticePet& pet) const; // of what it is at
    void TellBusy(const PracticePet& pet);
    void TellSkill(const PracticePet& pet, size_t index);
    void TellValue(uint32_t pet, PetValue::Kind kind, uint32_t value);
    bool Succeeds() { return ++Attempts % 2 == 0; }

    std::map<uint32_t, std::vector<PracticePet>> Pets; // by role
    uint32_t LastPet = 6000, Activities = 0, Attempts = 0;
};
