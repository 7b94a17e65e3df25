#pragma once

#include "practice/art/people/Person.h"

struct Face
{
    glm::vec3 Skin{0.93f, 0.72f, 0.58f};
    glm::vec3 Eyes{0.36f, 0.24f, 0.16f};
    glm::vec3 Brows{0.20f, 0.13f, 0.10f};
    glm::vec3 Lips{0.74f, 0.38f, 0.33f};
    bool Soft = false;     // larger eyes, lashes, thin brows, a narrow chin
    float BrowTilt = 0.2f; // stern above 0

    // What makes it one of its own, for those who see it from afar.
    float Breadth = 1; // of the jaw
    float Nose = 1;    // its size
    float EyeSize = 1;
    float EyeOpen = 1; // half closed below 1
    float BrowThick = 1;
    float BrowLift = 0;
    float Smile = 0; // up to 1
    float Blush = 1;
    enum class Mark
    {
        None,
        Freckles,
        Scar,
        Strokes, // of red paint, on both cheeks
        Shadow   // of paint over the eyes
    };
    Mark Sign = Mark::None;
    enum class Beard
    {
        None,
        Full,
        Moustache,
        Goatee,
        Long // thin and old, as is the moustache over it
    };
    Beard Growth = Beard::None; // of the colour of the brows
};

// A head with its neck and a painted face.
Part MakeHead(const std::string& name, const Face& face);

// Hair that covers the skull down to a hairline; locks are added to it. The strands run away from the crown.
struct Hair
{
    glm::vec3 Colour;
    float Volume = 0.022f;   // over the skull
    float Forehead = 0.085f; // height of the hairline over the eyes
    bool Short = false;      // leaves ears and neck free
};
Part MakeHair(const std::string& name, const Hair& hair);
void AddLock(Part& part, const glm::vec3& colour, const glm::vec3& from, const glm::vec3& to, float thick,
             float end = 0.006f);

// Around the mouth, and that long below the chin.
Lump MakeBeard(const glm::vec3& colour, float length);
