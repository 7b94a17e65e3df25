/*
 * Puts the login scene together from the functions of Landscape, the common models and a fixed
 * table of placements. The result is only a plan; a SceneWriter turns it into files. Unlike the
 * three maps in Main.cpp, it gets no block map and no map pictures.
 */
#include "practice/art/LoginScene.h"

#include "practice/art/Landscape.h"

namespace
{
constexpr Placement Placements[] = {
    {GateModel, Landscape::Gate, 0.95f, 0.05f},
    {Lantern, {-2.6f, 4.6f}, 1.25f, 0.1f},
    {Lantern, {1.3f, 4.6f}, 1.25f, -0.1f},
    {Jetty, {-1.6f, 17.0f}, 1, -0.35f},
    {Boat, {-1.3f, 20.6f}, 1.15f, -0.5f, -0.16f},
    // Trees on both sides, whose crowns reach into the view.
    {Oak, {-8.8f, 4.6f}, 1.05f, 0.4f},
    {Linden, {-7.4f, 9.4f}, 0.95f, 0.5f},
    {Cherry, {5.6f, 8.8f}, 0.95f, 0.3f},
    {Oak, {10.2f, 6.4f}, 1.1f, -0.6f},
    {Linden, {9.6f, 12.4f}, 1.0f, -0.3f},
    {Linden, {13.0f, 10.0f}, 1.1f, 0.1f},
    {Oak, {-13.5f, 7.5f}, 1.1f, -0.2f},
    {Cherry, {-4.6f, 12.4f}, 0.8f, -0.6f},
    // Beside the view. Only what they throw into it is seen: a shadow and petals.
    {Oak, {-10.4f, 0.2f}, 1.0f, -0.4f},
    {Cherry, {8.6f, -1.6f}, 1.0f, 0.2f},
    // Small ones on the islands, which look the further away for it.
    {Linden, {-11.8f, 30.5f}, 0.32f, 0.6f},
    {Oak, {-9.4f, 31.0f}, 0.30f, 0.1f},
    {Oak, {-13.4f, 30.4f}, 0.28f, -0.5f},
    {Cherry, {-8.2f, 30.2f}, 0.30f, 0.5f},
    {Bush, {-6.4f, 4.2f}, 1.0f, 0.5f},
    {Bush, {-5.6f, 9.6f}, 0.9f, -0.5f},
    {Bush, {4.0f, 10.6f}, 0.8f, 0.1f},
    {Bush, {7.4f, 5.4f}, 1.1f, -0.3f},
    {Bush, {-1.4f, 12.0f}, 0.75f, 0.7f},
    {Boulder, {-5.2f, 5.6f}, 0.8f, 0.3f, 0.15f},
    {Stone, {-4.4f, 4.9f}, 0.42f, 0.6f, 0.08f},
    {Boulder, {6.6f, 3.6f}, 0.7f, -0.5f, 0.12f},
    {Stone, {5.8f, 3.0f}, 0.36f, 0.4f, 0.05f},
    {Boulder, {-7.5f, 16.0f}, 1.2f, -0.3f, 0.3f},
    {Stone, {-5.5f, 17.6f}, 0.8f, 0.2f, 0.2f},
    {Boulder, {5.5f, 19.5f}, 1.3f, 0.6f, 0.3f},
    {Stone, {-3.8f, -3.4f}, 0.45f, -0.4f, 0.1f},
};
}

Scene PlanLoginScene()
{
    // Grass and slabs share RingOutside, so both follow when the ring changes. The slabs get the
    // path as a function together with the length up to which it may be asked.
    return {
        .Name = "Login",
        .Ground = Landscape::Shape,
        .Columns = 96,
        .Rows = 112,
        .CellSize = 1,
        .FogStart = 16,
        .FogEnd = 56,
        .Shaded = {{-15, 23}, 32},
        .Grass = {{{-16, -7}, {16, 17}, Landscape::RingOutside, 2600}},
        .Slabs = {Landscape::RingInside, Landscape::RingOutside, 34, Landscape::GetPointOfPath, Landscape::PathLength},
        .Models = BuildCommonModels(),
        .Placements = {std::begin(Placements), std::end(Placements)}};
}
