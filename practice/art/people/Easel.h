#pragma once

#include "practice/art/people/Wrap.h"

#include <filesystem>

struct Motif
{
    Part Piece;
    glm::mat3 View;                         // from the picture (to the right, up, away) to the figure
    glm::vec3 Dye{1.0f};                    // of hair
    glm::vec3 Middle{-0.02f, 2.18f, 0.02f}; // of the picture; here between the eyes and the chin of a person
};

struct Ground
{
    glm::vec3 Light, Dark;
};

// As behind the icons.
namespace Grounds
{
constexpr Ground Water{{0.31f, 0.55f, 0.53f}, {0.09f, 0.20f, 0.23f}},
    Fire{{0.65f, 0.28f, 0.18f}, {0.23f, 0.07f, 0.05f}}, Night{{0.29f, 0.42f, 0.59f}, {0.08f, 0.14f, 0.22f}},
    Leaf{{0.49f, 0.60f, 0.30f}, {0.13f, 0.21f, 0.10f}}, Dawn{{0.78f, 0.60f, 0.34f}, {0.29f, 0.16f, 0.07f}},
    Stone{{0.60f, 0.60f, 0.55f}, {0.18f, 0.20f, 0.18f}};
}

// The head and shoulders of somebody in the manner of the icons: on a ground, with an ink line around each piece, lit
// from the upper left. Writes it into that file of the game folder.
void WritePortrait(const std::filesystem::path& file, const std::vector<Motif>& motifs, const Ground& ground);
