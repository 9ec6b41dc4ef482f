/*
 * Gives renderers their materials, bounds and bones. While enabled, a renderer is registered with
 * Sight, which checks what cameras see. A skinned renderer matches the bone names of its mesh to
 * objects whenever either is replaced, and its pose and bounds are then calculated from these
 * matches. Bounds in the world are boxes along the world's axes, so they can be larger than the
 * shape.
 */
#include "engine/picture/renderers.h"

#include "engine/picture/culling.h"

namespace {

// The bounding box of a box that is moved, turned and scaled with an object.
Bounds InWorld(const Bounds& local, const SceneObject& object) {
  const Quat turn = object.Rotation();
  // A negative scale makes this negative too, but the absolute values below remove the sign.
  const Vec3 reach = local.reach * object.WorldScale();
  return {object.ToWorld(local.centre), glm::abs(turn * Vec3(reach.x, 0, 0)) +
                                            glm::abs(turn * Vec3(0, reach.y, 0)) +
                                            glm::abs(turn * Vec3(0, 0, reach.z))};
}

// Converts many points from one object's space to another's.
struct Passage {
  Vec3 origin;
  glm::mat3 axes;

  // The origin and three unit steps describe the whole conversion. If the origin lands at (5, 0,
  // 0) and (1, 0, 0) lands at (5, 2, 0), the first column is (0, 2, 0), and (3, 0, 0) lands at (5,
  // 6, 0).
  Passage(const SceneObject& from, const SceneObject& to) : origin(to.ToLocal(from.ToWorld(Vec3(0)))) {
    for (int i = 0; i < 3; ++i) {
      Vec3 axis{0};
      axis[i] = 1;
      axes[i] = to.ToLocal(from.ToWorld(axis)) - origin;
    }
  }
};

}

Renderer::Renderer() {
  static std::uint64_t made = 0;
  number_ = ++made;
}

Renderer::~Renderer() {
  if (watched_) Sight::Unwatch(*this);
}

void Renderer::WhenEnabled() {
  Sight::Add(*this);
}
void Renderer::WhenDisabled() {
  Sight::Remove(*this);
  seen_ = false;
}

Event<bool>& Renderer::OnSeen() {
  // The old value is returned, so only the first call starts the watch.
  if (!std::exchange(watched_, true)) Sight::Watch(*this);
  return onSeen_;
}

const Renderer::Materials& Renderer::OwnMaterials() {
  for (auto& material : materials_) {
    // Materials that already belong to this renderer stay, so changes made to them survive another
    // call.
    if (material && !material->BelongsTo(*this)) material = material->CopyFor(*this);
  }
  return materials_;
}
void Renderer::SetMaterials(Materials materials) {
  materials_ = std::move(materials);
}
std::shared_ptr<Material> Renderer::SharedMaterial() const {
  return materials_.empty() ? nullptr : materials_.front();
}
std::shared_ptr<Material> Renderer::OwnMaterial() {
  // This replaces all materials with own copies, not only the first one.
  return OwnMaterials().empty() ? nullptr : materials_.front();
}
void Renderer::SetMaterial(std::shared_ptr<Material> material) {
  if (materials_.empty()) materials_.emplace_back();
  materials_.front() = std::move(material);
}

Bounds MeshRenderer::WorldBounds() const {
  const std::uint64_t pose = Owner().PoseVersion(), shape = mesh ? mesh->Version() : 0;
  // The bounds are recalculated only if the object or the mesh has changed. No mesh counts as
  // version 0.
  if (pose != poseVersion_ || shape != meshVersion_) {
    bounds_ = InWorld(mesh ? mesh->Extent() : Bounds(), Owner());
    poseVersion_ = pose, meshVersion_ = shape;
  }
  return bounds_;
}

void SkinnedRenderer::SetMesh(std::shared_ptr<Mesh> mesh) {
  mesh_ = std::move(mesh);
  BindBones();
}
void SkinnedRenderer::SetBones(std::vector<Ref<SceneObject>> bones) {
  bones_ = std::move(bones);
  BindBones();
}

void SkinnedRenderer::BindBones() {
  bound_.assign(mesh_ ? mesh_->Bones().size() : 0, {});
  for (std::size_t index = 0; index < bound_.size(); ++index) {
    // The first object with the right name wins. Names are compared only here, so renaming an
    // object later has no effect until the mesh or the bones are set again.
    const auto found = std::find_if(bones_.begin(), bones_.end(), [&](const Ref<SceneObject>& bone) {
      return bone && bone->name == mesh_->Bones()[index];
    });
    if (found != bones_.end()) bound_[index] = *found;
  }
}

const SceneObject& SkinnedRenderer::BoneOf(std::size_t index) const {
  const SceneObject* bone = index < bound_.size() ? bound_[index].Get() : nullptr;
  // Also reached if the bound object no longer exists or the mesh has gained bones since it was
  // bound.
  return bone ? *bone : Owner();
}

void SkinnedRenderer::Bake(Mesh& into) const {
  if (!mesh_) {
    into = Mesh();
    return;
  }
  into.triangles_ = mesh_->triangles_;
  into.colors_ = mesh_->colors_;
  into.vertices_ = mesh_->vertices_;
  into.normals_ = mesh_->normals_;
  // The result is in this object's space, so it must not be moved by bones again.
  into.bones_.clear(), into.vertexBones_.clear();
  for (std::size_t bone = 0; bone < bound_.size(); ++bone) {
    const Passage passage(BoneOf(bone), Owner());
    for (std::size_t i = 0; i < into.vertices_.size(); ++i) {
      if (mesh_->vertexBones_[i] != bone) continue;
      // Reads from the source mesh, in the bone's space. Without any bones, the copied vertices
      // are already right.
      into.vertices_[i] = passage.origin + passage.axes * mesh_->vertices_[i];
      into.normals_[i] = Normalize(passage.axes * mesh_->normals_[i]);
    }
  }
  into.Measure();
}

Bounds SkinnedRenderer::WorldBounds() const {
  if (!mesh_ || bound_.empty()) return InWorld(mesh_ ? mesh_->Extent() : Bounds(), Owner());
  Vec3 min(kInfinity), max(-kInfinity);
  for (std::size_t index = 0; index < bound_.size(); ++index) {
    const Vec3 at = BoneOf(index).Position();
    min = glm::min(min, at), max = glm::max(max, at);
  }
  const Vec3 scale = glm::abs(Owner().WorldScale());
  // A bone can turn its vertices in any direction, so the reach is added on all sides. With bones
  // at heights 1 and 2, a bone reach of 0.3 and a scale of 2, the box is from 0.4 to 2.6 high.
  const float reach = mesh_->BoneReach() * std::max({scale.x, scale.y, scale.z});
  return Bounds::Between(min - Vec3(reach), max + Vec3(reach));
}
