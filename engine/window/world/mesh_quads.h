// Divides a mesh into quads, which have fewer corners than its triangles and take less time to draw.
#pragma once

#include "engine/picture/mesh.h"

// Four vertices, whose triangles are 0 1 2 and 0 2 3. The last two are equal if it is only a triangle.
using MeshQuad = std::array<std::uint32_t, 4>;

// Leaves out triangles without an area. Quads that face the same way are neighbours, so that those behind a
// mesh can be left out together.
std::vector<MeshQuad> QuadsOf(const Mesh& mesh);
