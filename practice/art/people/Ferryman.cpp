/*
 * Builds the ferryman as one Figure: clothes, head, hat and beard, feet and an oar, with the way
 * he carries it. MakeFerryman makes a Body from his Build first, and clothes, feet and oar take
 * their places from its joints, while head and hair count from the fixed middle of the head. The
 * same Build goes into the Figure, so both must change together.
 */
#include "practice/art/people/Looks.h"
#include "practice/art/people/VillagerFigures.h"

#include <cmath>
#include <glm/geometric.hpp>

namespace
{
constexpr glm::vec3 Indigo(0.24f, 0.33f, 0.50f), Linen(0.93f, 0.88f, 0.76f), Skin(0.80f, 0.55f, 0.40f),
    Grey(0.74f, 0.73f, 0.70f), Coral(0.88f, 0.42f, 0.26f);
const Tone Jacket{Indigo, 0, 0.9f}, Shirt{Linen, 0, 0.7f}, Sash{Coral, 0.03f, 0.7f},
    Bare = MakeSkin(Skin), Wood{{0.66f, 0.48f, 0.31f}, 0.1f, 0.9f};

// Sleeves and trousers are rolled up.
Part MakeClothes(const Body& body)
{
    Sculpt trunk, sleeve, leg, hem;
    AddTorso(trunk, body, Jacket, 0.108f);
    trunk.Add(MakeDrum({0, 1.335f, 0.0f}, {0.186f, 0.048f, 0.164f}, 0.018f), Sash, 0.004f);
    trunk.Relief = Crease;
    // The front opening of the jacket, on the side that looks to -z. `across` counts from its
    // edge, which lies 0.075 from the middle and widens downwards; the 0.016 beyond it is a trim
    // of linen. Inside, skin shows in a V: 0.1 down it reaches 0.10 to the side and fills the
    // opening, 0.15 down only 0.05, with the shirt around it.
    trunk.Paint = [](const glm::vec3& point, const glm::vec3&, Tone& tone)
    {
        const float down = 1.87f - point.y, across = std::abs(point.x) - 0.075f - down * 0.04f;
        if (point.z < 0.04f && point.y > 1.39f && across < 0.016f)
        {
            tone = across > 0 ? Shirt : down < 0.20f && std::abs(point.x) < 0.20f - down ? Bare : Shirt;
        }
    };
    const glm::vec3 shoulder = body.Get(Bone::ArmL), elbow = body.Get(Bone::ForearmL), wrist = body.Get(Bone::HandL),
                    way = glm::normalize(wrist - shoulder);
    sleeve.Add(MakeLimb(shoulder, elbow - way * 0.05f, 0.094f, 0.106f), Jacket);
    sleeve.Add(MakeLimb(elbow - way * 0.05f, elbow - way * 0.01f, 0.104f, 0.100f), Shirt, 0.006f);
    sleeve.Add(MakeLimb(elbow, wrist, 0.070f, 0.052f), Bare, 0.008f);
    // Creases end at the elbow, since the bare forearm belongs to the same Sculpt. The lambda
    // copies elbow and way, as it is called after this function has returned.
    sleeve.Relief = [=](const glm::vec3& point) { return glm::dot(point - elbow, way) < 0 ? Crease(point) * 1.5f : 0; };

    const glm::vec3 knee = body.Get(Bone::ShinL), ankle = body.Get(Bone::FootL);
    leg.Add(MakeLimb(body.Get(Bone::ThighL) + glm::vec3(0, 0.05f, 0), knee, 0.128f, 0.122f), Shirt);
    leg.Add(MakeLimb(knee, glm::mix(knee, ankle, 0.16f), 0.126f, 0.122f), Shirt, 0.01f);
    leg.Add(MakeLimb(knee, ankle, 0.082f, 0.056f), Bare, 0.006f);
    leg.Relief = [=](const glm::vec3& point) { return point.y > knee.y - 0.1f ? Crease(point) * 1.5f : 0; };
    hem.Add(MakeLimb({0, 1.31f, 0}, {0, 0.98f, 0.01f}, 0.172f, 0.250f, {1.06f, 1, 1}), Jacket);
    hem.Relief = [](const glm::vec3& point) { return Fold(point, 1.31f, 0.95f, 0.016f); };
    // The linen band is tested first, so the hanging end of the sash stops above it.
    hem.Paint = [](const glm::vec3& point, const glm::vec3&, Tone& tone) {
        tone = point.y < 1.005f ? Shirt : std::abs(point.x - 0.06f) < 0.035f && point.z < 0 ? Sash : tone;
    };
    // Only the left sleeve and leg are modelled; `true` mirrors them.
    return {"FerrymanClothes",
            512,
            512,
            {{trunk, body.CoverTrunk(0.18f)},
             {sleeve, body.CoverArm(0.1f), true},
             {leg, body.CoverLeg(0.11f, 0.95f), true},
             {hem, body.CoverSkirt(1.31f, 0.97f, 0.22f)}}};
}

Part MakeHatAndBeard()
{
    Part part = MakeHair("FerrymanHair", {Grey, 0.016f, 0.110f, true});
    part.Lumps.push_back(MakeStrawHat());
    part.Lumps.push_back(MakeBeard(Grey, 0.10f));
    return part;
}

Part MakeOar(const Body& body)
{
    const glm::vec3 grip = body.GetGrip(-1);
    // Forward is -z, so the oar lies level through the right hand.
    const auto at = [&](float forward) { return grip + glm::vec3(0, 0, -forward); };
    Sculpt oar;
    oar.Add(MakeLimb(at(-0.86f), at(0.75f), 0.026f, 0.028f), Wood);
    // The blade starts 0.03 before the shaft ends, so that the two melt together.
    oar.Add(MakeLimb(at(0.72f), at(1.22f), 0.060f, 0.105f, {1, 0.22f, 1}), Wood, 0.03f);
    oar.Add(MakeLimb(at(0.56f), at(0.64f), 0.036f, 0.036f), Sash, 0.004f);
    return {"Oar", 128, 256, {{oar, CoverLying(at(-0.86f), at(1.24f), 0.05f, 30, 10, HangFrom(Bone::HandR))}}};
}
}

Figure MakeFerryman()
{
    const Build shape{0.280f, 0.125f, 1.03f, {0.255f, 0.152f}};
    const Body body(shape);
    const Face face{Skin, {0.28f, 0.40f, 0.46f}, Grey * 0.85f, {0.68f, 0.38f, 0.30f}, false, -0.08f};
    return {shape,
            {MakeClothes(body),
             MakeHead("FerrymanHead", face),
             MakeHatAndBeard(),
             {"FerrymanFeet", 128, 128, {MakeFist(body, Bare), MakeFoot(body, Bare)}}},
            {MakeOar(body)},
            {Carry::Waves, {0.42f, -0.58f, 0.44f}, {0.30f, -0.76f, 0.22f}, {0.06f, 1, 0.05f}, {}, 0.25f, 1},
            Grounds::Dawn,
            {2, -24, -4}};
}
