// Makes an object visible: a mesh with its materials.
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
  bool still = false;  // never moves, so its shadow can be drawn in advance
  bool lightProbes = true;
  MaterialValues values;  // replace the materials' values, only for this renderer

  // Shared materials belong to the resources. OwnMaterials() replaces them with copies for this renderer, so
  // that changes to these don't affect others. The list can contain null.
  using Materials = std::vector<std::shared_ptr<Material>>;
  const Materials& SharedMaterials() const { return materials_; }
  const Materials& OwnMaterials();
  void SetMaterials(Materials materials);
  std::shared_ptr<Material> SharedMaterial() const;  // the first one, or null
  std::shared_ptr<Material> OwnMaterial();
  void SetMaterial(std::shared_ptr<Material> material);

  virtual Bounds WorldBounds() const = 0;
  bool Seen() const;      // by any camera, using the cameras' poses in the last frame
  Event<bool>& OnSeen();  // raised once for each change; checked in each frame after the first call

 protected:
  Renderer();
  ~Renderer() override;
  void WhenEnabled() override;
  void WhenDisabled() override;

 private:
  friend class Material;
  friend class Sight;  // checks what is seen (picture/culling.cpp)
  Event<bool> onSeen_;
  Materials materials_;
  std::uint64_t number_;  // its number among all renderers ever created
  bool seen_ = false;     // the value when onSeen_ was last raised
  bool watched_ = false;  // OnSeen() has been called
};

class MeshRenderer : public Renderer {
 public:
  std::shared_ptr<Mesh> mesh;  // null: nothing is shown
  Bounds WorldBounds() const override;

 private:
  mutable Bounds bounds_;  // calculated for the following versions of the pose and the mesh
  mutable std::uint64_t poseVersion_ = 0, meshVersion_ = 0;
};

class SkinnedRenderer : public Renderer {
 public:
  int bonesPerVertex = 4;  // 1, 2 or 4
  bool updatesOffScreen = false;

  const std::shared_ptr<Mesh>& SharedMesh() const { return mesh_; }
  void SetMesh(std::shared_ptr<Mesh> mesh);  // null removes it
  const std::vector<Ref<SceneObject>>& Bones() const { return bones_; }
  void SetBones(std::vector<Ref<SceneObject>> bones);  // the mesh finds its bones among them by name

  // The object that moves a bone of the mesh, given its index in Mesh::Bones(). If there is none, the
  // renderer's own object.
  const SceneObject& BoneOf(std::size_t index) const;
  // Copies the mesh in its current pose, in this object's space. The number and order of vertices stay the
  // same.
  void Bake(Mesh& into) const;
  Bounds WorldBounds() const override;

 private:
  void BindBones();
  std::shared_ptr<Mesh> mesh_;
  std::vector<Ref<SceneObject>> bones_;
  std::vector<Ref<SceneObject>> bound_;  // one for each bone of the mesh
};
