/*
 * Builds the figure of a broad, bearded man with a leather apron and a hammer. MakeSmith makes one
 * Body from the build and passes it to the makers of clothes, gloves, boots and hammer, so that
 * they measure from the same joints. These makers fill Sculpts with shapes, some with Relief and
 * Paint on top, and pair them with the nets that cover them. The front is towards negative z
 * throughout.
 */
#include "practice/art/people/Head.h"
#include "practice/art/people/VillagerFigures.h"

#include <cmath>
#include <glm/geometric.hpp>

namespace
{
constexpr glm::vec3 Hide(0.44f, 0.29f, 0.19f), Shirt(0.62f, 0.55f, 0.44f), Skin(0.82f, 0.57f, 0.43f),
    Grey(0.47f, 0.42f, 0.39f), Iron(0.42f, 0.44f, 0.47f);
const Tone Leather{Hide, 0.12f, 1}, Linen{Shirt, 0, 0.9f}, Metal{Iron, 0.7f, 0.6f},
    Boot{{0.25f, 0.18f, 0.15f}, 0.15f, 0.9f}, Brass{{0.80f, 0.62f, 0.34f}, 0.8f, 0.3f}, Bare = MakeSkin(Skin);

Part MakeBody(const Body& body)
{
    Sculpt trunk, arm, leg, apron;
    trunk.Add(MakeBall({0, 1.20f, 0.01f}, {0.245f, 0.18f, 0.205f}), Linen);
    // The large forms melt over 0.08, which fills a seam by up to a quarter of that, 0.02. Belt
    // and buckle below use 0.004 and 0.003 to keep their edges.
    trunk.Add(MakeBall({0, 1.40f, -0.035f}, {0.270f, 0.20f, 0.235f}), Linen, 0.08f);
    trunk.Add(MakeBall({0, 1.67f, 0}, {0.335f, 0.215f, 0.222f}), Linen, 0.08f);
    AddShoulders(trunk, body, Linen, 0.125f);
    trunk.Add(MakeDrum({0, 1.285f, -0.015f}, {0.278f, 0.040f, 0.248f}, 0.015f), Boot, 0.004f);
    trunk.Add(MakeBox({0, 1.285f, -0.262f}, {0.05f, 0.045f, 0.016f}, 0.012f), Brass, 0.003f);
    auto isApron = [](const glm::vec3& point) {
        // The bib narrows above 1.5: at a height of 1.7 its half width is 0.20 - 0.2 * 0.30 =
        // 0.14.
        return point.z < -0.02f && std::abs(point.x) < 0.20f - std::max(point.y - 1.5f, 0.0f) * 0.30f &&
               point.y < 1.76f;
    };
    // Without a test of z, the straps run over the shoulders and down the back as far as 1.70.
    auto isStrap = [](const glm::vec3& point)
    { return point.y > 1.70f && std::abs(std::abs(point.x) - 0.125f) < 0.024f; };
    trunk.Relief = [=](const glm::vec3& point)
    { return Crease(point) * 1.4f + (isApron(point) || isStrap(point) ? 0.010f : 0); };
    trunk.Paint = [=](const glm::vec3& point, const glm::vec3&, Tone& tone)
    {
        // Starts near the top edge of the belt, so that belt and buckle keep their own tones; the
        // relief has no such limit.
        if (point.y > 1.32f && (isApron(point) || isStrap(point)))
        {
            tone = Leather;
        }
    };
    glm::vec3 shoulder = body.Get(Bone::ArmL), elbow = body.Get(Bone::ForearmL), wrist = body.Get(Bone::HandL),
              way = glm::normalize(wrist - shoulder);
    // The shirt ends with this ball at the shoulder; the shapes further down are bare skin. They
    // overlap at the joints, so the arm has no gaps.
    arm.Add(MakeBall(shoulder + way * 0.03f, {0.125f, 0.150f, 0.128f}, {0, 0, 45}), Linen);
    arm.Add(MakeLimb(shoulder + way * 0.05f, elbow, 0.098f, 0.080f), Bare, 0.01f);
    arm.Add(MakeBall(glm::mix(shoulder, elbow, 0.60f) - glm::vec3(0, 0, 0.025f), {0.088f, 0.115f, 0.088f}, {0, 0, 45}),
            Bare, 0.03f);
    arm.Add(MakeLimb(elbow + way * 0.02f, glm::mix(elbow, wrist, 0.5f), 0.098f, 0.092f), Bare, 0.03f);
    arm.Add(MakeLimb(glm::mix(elbow, wrist, 0.5f), wrist, 0.090f, 0.062f), Bare, 0.02f);
    AddLeg(leg, body, {{0.33f, 0.32f, 0.33f}, 0, 0.9f}, 0.122f);
    leg.Relief = Crease;
    // A cone that widens from 0.245 at the waist to 0.30 below, a little flatter from front to
    // back. It is linen all round until Paint turns the front into leather.
    apron.Add(MakeLimb({0, 1.28f, -0.01f}, {0, 0.66f, 0}, 0.245f, 0.30f, {1, 1, 0.93f}), Linen);
    auto isFront = [](const glm::vec3& point) { return point.z < 0.03f; };
    apron.Relief = [=](const glm::vec3& point)
    { return Fold(point, 1.28f, 0.6f, isFront(point) ? 0.006f : 0.018f) + (isFront(point) ? 0.012f : 0); };
    apron.Paint = [=](const glm::vec3& point, const glm::vec3&, Tone& tone)
    {
        bool seam = std::abs(point.y - 0.72f) < 0.006f || std::abs(point.z - 0.0f) < 0.006f;
        // The nested absolute values draw the upright edges of two pockets, at 0.12 - 0.075 =
        // 0.045 and 0.12 + 0.075 = 0.195 on either side, from 0.94 to 1.10 in height.
        bool pocket =
            std::abs(std::abs(std::abs(point.x) - 0.12f) - 0.075f) < 0.005f && std::abs(point.y - 1.02f) < 0.08f;
        tone = !isFront(point) ? tone : seam || pocket ? Boot : Leather;
    };
    return {"SmithBody",
            512,
            512,
            {{trunk, body.CoverTrunk(0.24f)},
             {arm, body.CoverArm(0.1f), true},
             {leg, body.CoverLeg(0.11f, 0.94f), true},
             {apron, body.CoverSkirt(1.28f, 0.67f, 0.27f)}}};
}

Part MakeGlovesAndBoots(const Body& body)
{
    glm::vec3 elbow = body.Get(Bone::ForearmL), wrist = body.Get(Bone::HandL), ankle = body.Get(Bone::FootL);
    glm::vec3 top = glm::mix(ankle, body.Get(Bone::ShinL), 0.72f);
    Sculpt cuff, shaft;
    // The cuff starts at 0.62 of the way from elbow to wrist, and its net below is given the same
    // share; change both together.
    cuff.Add(MakeLimb(glm::mix(elbow, wrist, 0.62f), wrist, 0.100f, 0.076f), Leather);
    Lump fist = MakeFist(body, Leather);
    // Thickens the bare fist into a glove.
    fist.Body.Add(MakeBall(body.GetGrip(), {0.068f, 0.088f, 0.084f}, {0, 0, 45}), Leather, 0.01f);
    shaft.Add(MakeLimb(top, ankle, 0.125f, 0.092f), Boot);
    shaft.Add(MakeDrum(top, {0.135f, 0.030f, 0.135f}, 0.015f), Leather, 0.003f);
    Lump foot = MakeFoot(body, Boot);
    foot.Body.Add(
        MakeLimb({ankle.x, 0.07f, ankle.z + 0.01f}, {ankle.x * 1.08f, 0.06f, ankle.z - 0.22f}, 0.088f, 0.080f), Boot,
        0.01f);
    // Has to follow the limb just added, which dips to 0.07 - 0.088 = -0.018, below the ground.
    foot.Body.CutGround();
    return {"SmithBoots",
            256,
            128,
            {{cuff, body.CoverForearm(0.09f, 0.62f), true}, fist, {shaft, body.CoverShaft(0.48f, 0.115f), true}, foot}};
}

Part MakeHairAndBeard()
{
    Part part = MakeHair("SmithHair", {Grey, 0.010f, 0.135f, true});
    // The beard joins the part of the hair, so portraits, which take only the first three parts,
    // show it too.
    part.Lumps.push_back(MakeBeard(Grey, 0.22f));
    return part;
}

Part MakeHammer(const Body& body)
{
    // The hammer is built round the grip of the right hand and hangs from that hand's bone, so it
    // follows it through every pose.
    glm::vec3 grip = body.GetGrip(-1);
    auto at = [&](float forward) { return grip + glm::vec3(0, 0, -forward); };
    Sculpt shaft, head;
    shaft.Add(MakeLimb(at(-0.14f), at(0.55f), 0.024f, 0.022f), {{0.60f, 0.43f, 0.28f}, 0.1f, 0.9f});
    head.Add(MakeBox(at(0.52f), {0.070f, 0.150f, 0.068f}, 0.018f), Metal);
    // The band is 0.008 wider than the head on each side; otherwise it would be hidden inside.
    head.Add(MakeBox(at(0.52f), {0.078f, 0.040f, 0.076f}, 0.014f), Brass, 0.003f);
    return {"Hammer",
            128,
            128,
            {{shaft, CoverLying(at(-0.14f), at(0.5f), 0.025f, 6, 7, HangFrom(Bone::HandR))},
             {head,
              {at(0.52f) - glm::vec3(0, 0.09f, 0), at(0.52f) + glm::vec3(0, 0.09f, 0), 0.08f, 13, 12,
               HangFrom(Bone::HandR)}}}};
}
}

Figure MakeSmith()
{
    Build shape{0.365f, 0.15f, 1.06f};
    Body body(shape);
    Face face{Skin, {0.30f, 0.28f, 0.25f}, Grey * 0.75f, {0.62f, 0.34f, 0.28f}, false, 0.10f};
    // Body, head and hair must stay the first three parts, in this order, because PaintVillager
    // picks them by index. The ground and the angles at the end are for the portrait too.
    return {shape,
            {MakeBody(body), MakeHead("SmithHead", face), MakeHairAndBeard(), MakeGlovesAndBoots(body)},
            {MakeHammer(body)},
            {Carry::Waves, {0.34f, -0.66f, 0.46f}, {0.42f, -0.78f, 0.14f}, {0.25f, 0.75f, 0.6f}, {}, 0.4f, 1},
            Grounds::Fire,
            {4, -24, 2}};
}
