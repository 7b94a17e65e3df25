#pragma once

#include "Lib_Base/Inc/Singleton.h"
#include "logic/artifact/ArtifactConfig.h"
#include "logic/service/WorkService.h"
#include "logic/skill/SkillMgr.h"

// The player's artifact: seven holes for souls, whose skills he has then. Somebody sets souls, takes them out, and
// raises holes for him.
class ArtifactManager final : public WorkService, public ISkillSource, public Singleton<ArtifactManager>
{
public:
    static constexpr int32_t Inlaying = 2, Removing = 3, Raising = 4; // windows
    enum Slot : int32_t
    {
        Soul,
        InlayAid,
        RemovalAid,
        Stone
    };

    ArtifactManager();

    void SetUp() override;
    void Release() override;

    const ArtifactHole& GetHole(size_t index) const { return Holes.at(index); }
    const std::array<uint32_t, SoulGainCount>& GetGains() const { return Gains; }
    uint32_t GetPower() const { return Power; }
    // Skills of the soul in it.
    std::vector<uint16_t> GetHoleSkills(size_t index) const;

    const char* Check(const Thing& thing, int32_t slot) const override;
    // The price of that window's work on the hole; 0 while nothing can be done.
    uint32_t GetCost(int32_t window, size_t hole) const;
    // The player reads why not. He is asked before a soul gets lost.
    void Request(int32_t window, size_t hole);

private:
    const char* CheckInlay(const ArtifactHole& hole, size_t index) const;
    const char* CheckRemoval(const ArtifactHole& hole) const;
    const char* CheckRaising(const ArtifactHole& hole, size_t index) const;
    void Send(int32_t window, size_t index);
    SkillUse CheckUse(uint16_t skill) const override;

    void OnNotice(const ArtifactNotice& notice);
    void OnHoleChanged(const ArtifactHoleChange& change);
    void OnInlaid(const SoulInlaid& answer);
    void OnRemoved(const SoulRemoved& answer);
    void OnRaised(const HoleRaised& answer);
    void OnGains(const ArtifactGains& gains);
    void OnPower(const ArtifactPower& power);
    void GiveSkills();

    ArtifactHoles Holes;
    std::array<uint32_t, SoulGainCount> Gains{};
    uint32_t Power = 0;
};
