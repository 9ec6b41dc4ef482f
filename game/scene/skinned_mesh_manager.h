// The meshes of a character that take damage marks.
#pragma once

#include "game/scene/per_renderer_data.h"

class SkinnedMeshManager : public Component {
 public:
  struct Entry {
    Ref<SkinnedRenderer> renderer;
    Ref<PerRendererData> data;
  };
  // A vertex count of 0 means that the mesh takes no marks.
  void AddSkinnedMeshes(SkinnedRenderer& renderer, PerRendererData* data, int vertexCount) {
    if (vertexCount > 0) meshes_.push_back({&renderer, data});
  }
  const std::vector<Entry>& Meshes() const { return meshes_; }

 private:
  std::vector<Entry> meshes_;
};
