#pragma once

#include "practice/art/people/Puppet.h"
#include "practice/art/people/Wrap.h"

// The skeleton that all people share. What they hold and carry hangs on slots, whose numbers the game knows; no skin
// does, so that they may stand for another bone in another role.
namespace Bone
{
enum : uint32_t
{
    Hips,
    Waist,
    Chest,
    Head,
    ArmR,
    ForearmR,
    HandR,
    ArmL,
    ForearmL,
    HandL,
    ThighR,
    ShinR,
    SlotA,
    SlotB,
    FootR,
    ThighL,
    ShinL,
    SlotC,
    SlotD,
    SlotE,
    SlotF,
    FootL,
    Tail, // long hair or a cape
    TailEnd,
    SkirtFrontR, // over each thigh
    SkirtFrontL,
    SkirtBackR,
    SkirtBackL,
    HemFrontR, // of long robes, from the knees down
    HemFrontL,
    HemBackR,
    HemBackL,
    BowTips, // a bowstring while it is drawn, and the arrow on it
    Nock,
    Count
};
}

// Half of what the trunk measures. Women have a bust.
struct Girth
{
    float Chest = 0.23f, Waist = 0.14f, Bust = 0;
};

// What differs from person to person.
struct Build
{
    float Shoulders = 0.275f, Hips = 0.125f; // from the middle to the joint
    float Stretch = 1;                       // of the arms
    Girth Trunk{};
};

uint32_t MirrorBone(uint32_t bone);

class Body
{
public:
    explicit Body(const Build& build);

    const Girth& GetGirth() const { return Trunk; }
    glm::vec3 Get(uint32_t bone) const { return Joints[bone].Place; }
    void SetJoint(uint32_t bone, uint32_t parent, const glm::vec3& place) { Joints[bone] = {parent, place}; }
    const std::vector<Joint>& GetJoints() const { return Joints; }
    glm::vec3 GetGrip(float side = 1) const; // the middle of a fist; the left one is at 1

    // Nets of the left side.
    Net CoverArm(float radius) const;
    Net CoverSleeve(const glm::vec3& end) const;             // a wide one, open there
    Net CoverForearm(float radius, float from = 0.3f) const; // open, over the wrist
    Net CoverLeg(float radius, float start) const;           // trousers, from that height
    Net CoverShaft(float top, float radius) const;           // of a boot, closed around the knee
    // And of the middle.
    Net CoverTrunk(float radius) const;
    Net CoverSkirt(float top, float hem, float radius) const;

    static constexpr glm::vec3 HeadMiddle{0, 2.205f, 0};

private:
    Girth Trunk;
    std::vector<Joint> Joints;
};

Net CoverHead();

// Pieces that most people have.
void AddShoulders(Sculpt& trunk, const Body& body, const Tone& tone, float thick); // from the neck to both arms
void AddTorso(Sculpt& trunk, const Body& body, const Tone& tone, float shoulder);  // and hips; that thick at the arms
// Of the left side, with their radius at the body.
void AddArm(Sculpt& sleeve, const Body& body, const Tone& tone, float radius);
void AddLeg(Sculpt& leg, const Body& body, const Tone& tone, float radius);
// Both hands and both feet, in their nets.
Lump MakeFist(const Body& body, const Tone& tone); // around what it holds
Lump MakeFoot(const Body& body, const Tone& tone);
float Crease(const glm::vec3& point);                                 // a relief for cloth
float Fold(const glm::vec3& point, float top, float hem, float deep); // for skirts and long sleeves
float Coil(const glm::vec3& fromMiddle);                              // for hair in a knot, from -1 to 1
float Strand(const glm::vec3& point);                                 // for hair
