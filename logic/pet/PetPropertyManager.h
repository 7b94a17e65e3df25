#pragma once

#include "core/message/RecordReceiver.h"
#include "Lib_Base/Inc/GameManager.h"
#include "Lib_Base/Inc/Singleton.h"
#include "logic/world/object/GameObjectPropertyManager.h"
#include "records/PetRecords.h"

// Keeps the numbers and names of the player's pets as the server has them.
class PetPropertyManager final : public GameManager,
                                 public RecordReceiver,
                                 public IGameObjectPropertyEvent,
                                 public Singleton<PetPropertyManager>
{
public:
    void SetUp() override;

    // So many of its free points for each attribute. The player reads why not.
    void RequestAssignPotential(uint32_t pet, const std::array<uint16_t, 5>& points);
    void RequestRename(uint32_t pet, const std::u16string& name);

private:
    void OnValue(const PetValue& value);
    void OnMaxima(const PetMaxima& maxima);
    void OnLevelUp(const PetLevelUp& levelUp);
    void OnPointsAssigned(const PetPointsAssigned& assigned);
    void OnExtraAttribute(const PetExtraAttribute& extra);
    void OnRenamed(const PetRenamed& renamed);
    void OnPropertyChanged(uint32_t object, ObjectProperty property) override;
};
