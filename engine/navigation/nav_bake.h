// Turns blocks into the polygons on which a figure can stand.
#pragma once

#include <recastnavigation/Recast.h>

#include "engine/navigation/nav_mesh.h"

struct NavPolygons {
  struct Free {
    void operator()(rcPolyMesh* mesh) const { rcFreePolyMesh(mesh); }
    void operator()(rcPolyMeshDetail* mesh) const { rcFreePolyMeshDetail(mesh); }
  };
  std::unique_ptr<rcPolyMesh, Free> flat;
  std::unique_ptr<rcPolyMeshDetail, Free> heights;

  explicit operator bool() const { return flat && heights && flat->npolys > 0; }
};

NavPolygons BakePolygons(const std::vector<NavBlock>& blocks);  // empty when nobody can stand anywhere
