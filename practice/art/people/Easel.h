#pragma once

#include "practice/art/people/Wrap.h"

struct Motif
{
    Part Piece;
    glm::mat3 View;      // from the picture (to the right, up, away) to the figure
    glm::vec3 Dye{1.0f}; // of hair
};

struct Ground
{
    glm::vec3 Light, Dark;
};

// The head and shoulders of a person in the manner of the icons: on a ground, with an ink line around each piece, lit
// from the upper left.
PracticeImage PaintPortrait(const std::vector<Motif>& motifs, const Ground& ground);
