#pragma once

#include "practice/formats/MeshFile.h"

// What a swung sword leaves in the air, along a blade that points forwards from its grip. WriteEffects paints it.
PracticeMesh::Ribbon MakeTrail();
