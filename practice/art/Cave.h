/*
 * Declares the function that plans the cave with its models.
 */
#pragma once

#include "practice/art/Scene.h"

Scene PlanCave();
