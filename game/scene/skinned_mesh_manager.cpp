/*
 * Joins a character's mesh manager to the parts that list its bones. CharacterParts reports itself
 * to its manager on creation; if the manager is asked before that, BonePartSource searches below
 * and keeps what it finds.
 */
#include "game/scene/skinned_mesh_manager.h"

void SkinnedMeshManager::AddSkinnedMeshes(SkinnedRenderer& renderer, PerRendererData* data, int vertexCount) {
  if (vertexCount > 0) meshes_.push_back({&renderer, data});
}

void SkinnedMeshManager::AddDamage(Vec3) {}

void SkinnedMeshManager::SetIsDead(bool dead) {
  isDead = dead;
}

CharacterParts* SkinnedMeshManager::BonePartSource() {
  if (!bonePartSource) bonePartSource = Owner().GetBelow<CharacterParts>(true);
  return bonePartSource.Get();
}

void SkinnedMeshManager::SetBonePartSource(CharacterParts* parts) {
  bonePartSource = parts;
}

void CharacterParts::WhenCreated() {
  // A manager that is already set wins; the parent's is the fallback, and without either the parts
  // stay unreported.
  if (!DecalScript && Owner().Parent()) DecalScript = Owner().Parent()->Get<SkinnedMeshManager>();
  if (DecalScript) DecalScript->SetBonePartSource(this);
}

const std::vector<Ref<SceneObject>>& CharacterParts::CurBone(const SkinnedRenderer& curSkin) const {
  // Static, because a reference to it is returned and must outlive the call.
  static const std::vector<Ref<SceneObject>> kNullBone;
  const auto part = std::find_if(BonePartSource.begin(), BonePartSource.end(),
                                 [&](const BonePart& one) { return one.RootSkin.Get() == &curSkin; });
  return part == BonePartSource.end() ? kNullBone : part->Bone;
}
