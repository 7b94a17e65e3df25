#pragma once

#include "practice/formats/Image.h"
#include "practice/formats/MeshFile.h"

// What stands on the ground of a scene: it throws a shadow, is in people's way and can be seen on the map.
struct SceneThing
{
    const PracticeMesh* Mesh;
    const PracticeImage* Texture; // the sun shines through its transparent parts
    glm::mat4 Place;              // from the mesh into the scene
    float FootRadius;             // of what touches the ground
};
