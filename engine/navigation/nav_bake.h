// Converts blocks to the polygons on which a character can stand.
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

NavPolygons BakePolygons(const std::vector<NavBlock>& blocks);  // empty if there is nowhere to stand
