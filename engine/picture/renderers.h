// What makes an object visible: a mesh with its materials.
#pragma once

#include "engine/base/event.h"
#include "engine/picture/material.h"
#include "engine/picture/mesh.h"
#include "engine/scene/scene_object.h"

class Renderer : public Component {
 public:
  enum class Shadows { Off, On, Only };

  Shadows castsShadows = Shadows::On;
  bool receivesShadows = true;
  bool lightProbes = true;
  MaterialValues values;  // override the materials for this renderer alone

  // The shared materials are those of the resources. Reading the renderer's own ones makes copies for it,
  // once; a change to them shows on this renderer alone. Slots may be empty.
  using Materials = std::vector<std::shared_ptr<Material>>;
  const Materials& SharedMaterials() const { return materials_; }
  const Materials& OwnMaterials();
  void SetMaterials(Materials materials);
  std::shared_ptr<Material> SharedMaterial() const;  // the first one, or none
  std::shared_ptr<Material> OwnMaterial();
  void SetMaterial(std::shared_ptr<Material> material);

  virtual Bounds WorldBounds() const = 0;
  bool Seen() const;      // by any camera, from where the cameras stood in the last frame
  Event<bool>& OnSeen();  // each change, once. Whoever asks for it has the renderer looked at in each frame.

 protected:
  Renderer();
  ~Renderer() override;
  void WhenEnabled() override;
  void WhenDisabled() override;

 private:
  friend class Material;
  friend class Sight;  // tells what is seen (picture/culling.cpp)
  Event<bool> onSeen_;
  Materials materials_;
  std::uint64_t number_;  // counts the renderers ever made
  bool seen_ = false;     // as last told
  bool watched_ = false;  // somebody may hear of it
};

class MeshRenderer : public Renderer {
 public:
  std::shared_ptr<Mesh> mesh;  // none: nothing is shown
  Bounds WorldBounds() const override;

 private:
  mutable Bounds bounds_;  // of this pose and shape
  mutable std::uint64_t poseVersion_ = 0, meshVersion_ = 0;
};

class SkinnedRenderer : public Renderer {
 public:
  int bonesPerVertex = 4;  // 1, 2 or 4
  bool updatesOffScreen = false;

  const std::shared_ptr<Mesh>& SharedMesh() const { return mesh_; }
  void SetMesh(std::shared_ptr<Mesh> mesh);  // may be none
  const std::vector<Ref<SceneObject>>& Bones() const { return bones_; }
  void SetBones(std::vector<Ref<SceneObject>> bones);  // the mesh finds its own among them by name

  // The object that carries a bone of the mesh, by its place in Mesh::Bones(); its own object without it.
  const SceneObject& BoneOf(std::size_t place) const;
  // The mesh in its present pose, in the space of this object: as many vertices, in the same order.
  void Bake(Mesh& into) const;
  Bounds WorldBounds() const override;

 private:
  void BindBones();
  std::shared_ptr<Mesh> mesh_;
  std::vector<Ref<SceneObject>> bones_;
  std::vector<Ref<SceneObject>> bound_;  // one for each bone of the mesh
};
