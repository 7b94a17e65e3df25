#pragma once

#include "core/message/RecordReceiver.h"
#include "Lib_Base/Inc/GameManager.h"
#include "Lib_Base/Inc/Singleton.h"
#include "logic/artifact/Artifact.h"
#include "logic/world/map/IMapEvent.h"
#include "records/ArtifactRecords.h"

// Brings companions into the world, and takes them out with their players.
class ArtifactObjectManager final : public GameManager,
                                    public RecordReceiver,
                                    public IMapEvent,
                                    public Singleton<ArtifactObjectManager>
{
public:
    void SetUp() override;

    Artifact* FindCompanion(uint32_t player) const; // null for none

private:
    void OnCompanion(const CompanionNotice& notice);
    void OnSkill(const CompanionSkill& skill);
    void OnObjectRemoved(uint32_t object) override;
};
