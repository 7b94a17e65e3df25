#pragma once

#include "practice/art/Scene.h"

// What the screens before the game show: a terrace with a mosaic, and a gate to a lake.
Scene PlanLoginScene();
