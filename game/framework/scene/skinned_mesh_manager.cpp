/*
 * Registers a character's renderers and then works on them in two ways. AddDamage finds the bone
 * at a hit and hands each mesh moved by that bone to Paint, which writes the mark into the vertex
 * colours. AfterFrame drives the rest: it burns a dead character's parts, reopens the slot for the
 * next mark and picks the bones per vertex by distance. The mark and skinning work share one
 * timer, and both stop once _burn reaches 1.
 */
#include "game/framework/scene/skinned_mesh_manager.h"

#include "engine/physics/casts.h"
#include "engine/picture/camera.h"
#include "engine/picture/screen.h"
#include "engine/time/time.h"
#include "game/framework/core/app_controller.h"
#include "game/framework/scene/quality_controller.h"

namespace {

constexpr float kSlot = 0.05f;      // seconds
constexpr float kHitReach = 0.1f;   // metres from the hit to the bone's box
constexpr float kBurnSpeed = 0.1f;  // per second, for each part
constexpr float kNear = 8;          // metres within which two bones per vertex are used instead of one
// Maximum distance between the vertices around a hit, in radii of a mark, so that each mark covers some.
constexpr float kBetweenCorners = 1;
constexpr Color32 kBlood{0, 0, 0, 0};

// Does nothing if it is already in the list: when a character changes clothes, all parts are registered
// again.
template <class T>
void AddOnce(std::vector<Ref<T>>& list, T& one) {
  if (std::find(list.begin(), list.end(), Ref<T>(&one)) == list.end()) list.emplace_back(&one);
}

}

void SkinnedMeshManager::AddSkinnedMeshes(SkinnedRenderer& renderer, ::PerRendererData* data,
                                          int vertexCount) {
  // A renderer has at most one entry. Registering it again with a vertexCount of 0 therefore takes
  // the blood marks away from it.
  std::erase_if(SkinnedMeshDamageManager, [&](const DamageManager& entry) {
    return entry.SkinnedMesh == Ref<SkinnedRenderer>(&renderer);
  });
  if (vertexCount > 0 && renderer.SharedMesh()) {
    const CharacterParts* parts = BonePartSource();
    // The bones are copied here, so later changes to CharacterParts don't reach this entry until
    // the renderer is registered again. With no bones known, no hit ever matches the entry.
    SkinnedMeshDamageManager.push_back({&renderer, std::make_shared<Mesh>(), vertexCount,
                                        renderer.SharedMesh()->Colors(),
                                        parts ? parts->CurBone(renderer) : std::vector<Ref<SceneObject>>()});
  }
  if (data) AddOnce(PerRendererData, *data);
  if (renderer.Bones().size() > 1) {
    AddOnce(SkinQualityMeshes, renderer);
    // 0 is neither of the two values that UpdateSkinning sets, so its next run can't return early
    // and also reaches the new renderer.
    oldBone = 0;
  }
}

void SkinnedMeshManager::AddDamage(Vec3 hitPoint) {
  const QualityController& quality = *QualityController::Instance();
  if (!HasScreen() || !quality.UseGlobalBlood() || !quality.UseDecal()) return;
  // A hit point of exactly zero counts as no hit. updateDecal limits the marks to one per slot of
  // the timer.
  if (hitPoint == Vec3(0) || !transformObj || isDead || updateDecal) return;
  std::vector<Ref<Collider>> hitBones;
  Physics::Overlap(hitPoint, kHitReach, hitBones, {static_cast<LayerMask>(BoneLayer), true, {}});
  if (hitBones.empty()) return;
  // Set only after a bone was found, so a miss doesn't use up the slot.
  updateDecal = true;
  const Ref<SceneObject> bone(&hitBones.front()->Owner());
  for (DamageManager& entry : SkinnedMeshDamageManager) {
    // Several meshes can share a bone, such as a body and the clothes over it, and then each of
    // them is painted.
    if (std::find(entry.MyBone.begin(), entry.MyBone.end(), bone) != entry.MyBone.end())
      Paint(entry, hitPoint);
  }
}

// The meshes have large triangles, so this adds vertices around the hit, where the mark needs them.
void SkinnedMeshManager::Paint(DamageManager& entry, Vec3 hitPoint) const {
  if (!entry.SkinnedMesh || !entry.SkinnedMesh->SharedMesh()) return;
  Mesh& mesh = *entry.SkinnedMesh->SharedMesh();
  entry.SkinnedMesh->Bake(*entry.BufferMesh);
  std::vector<Vec3> places = entry.BufferMesh->Vertices();
  // Entry and mesh must agree on the number of vertices; if the mesh was exchanged since it was
  // registered, no mark is made.
  if (std::ssize(places) != entry.VertexCount) return;
  const Vec3 hit = entry.SkinnedMesh->Owner().ToLocal(hitPoint);
  // Distances are measured on the baked pose, but the refined mesh is the renderer's own, so the
  // added vertices stay for later hits. The places must grow along with the mesh, because the loop
  // below uses their indices for the colours.
  mesh.RefineAround(hit, DecalDist, DecalDist * kBetweenCorners, places);
  entry.VertexCount = mesh.VertexCount();
  // Read again after refining, since the old list has no colours for the new vertices.
  entry.Colors = mesh.Colors();
  for (std::size_t i = 0; i < places.size(); ++i) {
    if (Distance(places[i], hit) < DecalDist) entry.Colors[i] = kBlood;
  }
  mesh.SetColors(entry.Colors);
}

void SkinnedMeshManager::AfterFrame() {
  if (isDead && _burn < 1) Burn();
  // With frames of 0.02 s the timer goes from 0.05 to 0.03, 0.01 and -0.01, and the fourth frame
  // opens the next slot.
  if (timer > 0 || _burn >= 1) {
    timer -= Time::FrameTime();
    return;
  }
  timer = kSlot;
  updateDecal = false;
  if (inSight) UpdateSkinning();
}

// Progresses once for each part, so a body with many parts burns faster.
void SkinnedMeshManager::Burn() {
  for (const Ref<::PerRendererData>& data : PerRendererData) {
    // _burn starts at -0.5, which delays the visible part. With five parts it rises by 0.5 a
    // second: 0 is reached after one second and 1 after three. The limit of 1 is what AfterFrame
    // tests for.
    _burn = std::min(_burn + Time::FrameTime() * kBurnSpeed, 1.0f);
    if (data) data->SetDataBurn(_burn);
  }
}

void SkinnedMeshManager::UpdateSkinning() {
  if (SkinQualityMeshes.empty() || !transformObj) return;
  // Without a camera the character counts as far away. A camera fetched in the next line is first
  // used in the following slot.
  const bool isNear = _camera && Distance(_camera->Owner().Position(), transformObj->Position()) <= kNear;
  if (!_camera) _camera = AppController::Instance()->PlayerCamera();
  const int bones = isNear ? 2 : 1;
  // Stores the new value and leaves if it is the old one, so the renderers are touched only when
  // the character crosses the distance or a renderer was added.
  if (std::exchange(oldBone, bones) == bones) return;
  for (const Ref<SkinnedRenderer>& renderer : SkinQualityMeshes) {
    if (renderer) renderer->bonesPerVertex = bones;
  }
}

void SkinnedMeshManager::SetIsDead(bool dead) {
  // Death only sets the flag here; AfterFrame then advances the burning.
  isDead = dead;
  if (dead) return;
  for (const Ref<::PerRendererData>& data : PerRendererData) {
    if (data) data->SetDataBurn(0);
  }
}

CharacterParts* SkinnedMeshManager::BonePartSource() {
  // The result is kept, but a failed search is repeated at the next call.
  if (!_bonePartSource) _bonePartSource = Owner().GetBelow<CharacterParts>(true);
  return _bonePartSource.Get();
}

void SkinnedMeshManager::SetBonePartSource(CharacterParts* parts) {
  _bonePartSource = parts;
}

void CharacterParts::WhenCreated() {
  if (!DecalScript && Owner().Parent()) DecalScript = Owner().Parent()->Get<SkinnedMeshManager>();
  // Saves the manager its search. Only renderers registered after this get their bones from here.
  if (DecalScript) DecalScript->SetBonePartSource(this);
}

const std::vector<Ref<SceneObject>>& CharacterParts::CurBone(const SkinnedRenderer& curSkin) const {
  // Static, so that the returned reference stays valid after the call.
  static const std::vector<Ref<SceneObject>> kNullBone;
  const auto part = std::find_if(BonePartSource.begin(), BonePartSource.end(),
                                 [&](const BonePart& one) { return one.RootSkin.Get() == &curSkin; });
  return part == BonePartSource.end() ? kNullBone : part->Bone;
}
