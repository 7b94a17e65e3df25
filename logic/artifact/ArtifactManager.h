#pragma once

#include "Lib_Base/Inc/Singleton.h"
#include "logic/artifact/ArtifactConfig.h"
#include "logic/service/WorkService.h"
#include "logic/skill/SkillMgr.h"

// A hole of the player's artifact.
struct ArtifactHole
{
    explicit ArtifactHole(ByteReader& reader);
    ArtifactHole() = default;

    bool IsOpen = false;
    uint16_t Level = 0;
    uint32_t Soul = 0; // the thing in it; 0 for none
    uint32_t SoulValue = 0;
};
using ArtifactHoles = std::array<ArtifactHole, ArtifactHoleCount>;

struct ArtifactNotice
{
    static constexpr uint16_t Identifier = 28600;
    explicit ArtifactNotice(ByteReader& reader);
    ArtifactHoles Holes;
};

struct ArtifactHoleChange
{
    static constexpr uint16_t Identifier = 28601;
    explicit ArtifactHoleChange(ByteReader& reader);
    uint16_t Index;
    ArtifactHole Hole;
};

// What has become of a wish about a soul or a hole.
template <uint16_t Number>
struct ArtifactAnswer
{
    static constexpr uint16_t Identifier = Number;
    explicit ArtifactAnswer(ByteReader& reader)
    {
        reader.Skip(4);
        IsTold = reader.Read<bool>();
        IsDone = reader.Read<bool>();
        reader.Skip(2);
        HasAid = reader.Read<uint8_t>() != 0;
    }
    bool IsTold, IsDone; // the second of an inlay alone
    bool HasAid;         // of a removal alone
};

// All that his artifact gives the player, and a number that says how strong it is.
struct ArtifactGains
{
    static constexpr uint16_t Identifier = 28607;
    explicit ArtifactGains(ByteReader& reader);
    std::array<uint32_t, SoulGainCount> Values;
};
struct ArtifactPower
{
    static constexpr uint16_t Identifier = 28608;
    explicit ArtifactPower(ByteReader& reader);
    uint32_t Value;
};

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
    // What that window's work on the hole costs; 0 while nothing can be done.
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
    void OnInlaid(const ArtifactAnswer<28602>& answer);
    void OnRemoved(const ArtifactAnswer<28603>& answer);
    void OnRaised(const ArtifactAnswer<28604>& answer);
    void OnGains(const ArtifactGains& gains);
    void OnPower(const ArtifactPower& power);
    void GiveSkills();

    ArtifactHoles Holes;
    std::array<uint32_t, SoulGainCount> Gains{};
    uint32_t Power = 0;
};
