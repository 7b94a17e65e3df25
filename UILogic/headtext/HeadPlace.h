#pragma once

#include "gui/draw/GUIRect.h"

#include <optional>

class GameObject;

// Where the head of somebody is in the picture. What stands over it lies above that of all who are farther away.
struct HeadPlace
{
    UI::GUIPoint Point;
    float Distance; // from the camera
    float Opacity;  // fainter far behind the player
};

// Nothing for whoever is not shown or behind the camera.
std::optional<HeadPlace> FindHeadPlace(const GameObject& object);
