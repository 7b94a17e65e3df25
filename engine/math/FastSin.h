#pragma once

namespace QZ3D
{
// From a table with one entry for each tenth of a degree: for geometry that is built anew in every frame.
float FastSin(float angle);
}
