// The meshes of a character: shows blood marks on them, burns them away after death, and simplifies their
// skinning at a distance.
#pragma once

#include "game/framework/scene/per_renderer_data.h"

class Camera;
class CharacterParts;

class SkinnedMeshManager : public Component {
 public:
  // Set by the template.
  int BoneLayer = 0;              // mask of the layers with hit boxes
  Ref<SceneObject> transformObj;  // the character's root
  float DecalDist = 0.1f;         // the radius of a mark, in metres

  // If vertexCount isn't 0, the mesh can show blood marks, and must be the renderer's own copy. `data` may be
  // null.
  void AddSkinnedMeshes(SkinnedRenderer& renderer, PerRendererData* data, int vertexCount);
  void AddDamage(Vec3 hitPoint);  // in world space; only leaves a mark if blood and decals are enabled
  bool IsDead() const { return isDead; }
  void SetIsDead(bool dead);
  CharacterParts* BonePartSource();  // searches the objects below if none is set
  void SetBonePartSource(CharacterParts* parts);

  bool inSight = true;  // if false, the skinning isn't adjusted

  // A mesh that can show blood marks.
  struct DamageManager {
    Ref<SkinnedRenderer> SkinnedMesh;
    std::shared_ptr<Mesh> BufferMesh;  // the mesh in its pose at the last hit
    int VertexCount = 0;
    std::vector<Color32> Colors;
    std::vector<Ref<SceneObject>> MyBone;
  };
  const std::vector<DamageManager>& Meshes() const { return SkinnedMeshDamageManager; }

 protected:
  void AfterFrame() override;

 private:
  void Paint(DamageManager& entry, Vec3 hitPoint) const;
  void Burn();
  void UpdateSkinning();

  std::vector<DamageManager> SkinnedMeshDamageManager;
  std::vector<Ref<SkinnedRenderer>> SkinQualityMeshes;
  std::vector<Ref<::PerRendererData>> PerRendererData;
  Ref<CharacterParts> _bonePartSource;
  Ref<Camera> _camera;
  float _burn = -0.5f;  // 1: burnt away
  float timer = 0;      // seconds until the next mark is possible
  int oldBone = 0;      // bones per vertex, as last set
  bool isDead = false, updateDecal = false;
};

// The bones that move each of the character's meshes.
class CharacterParts : public Component {
 public:
  struct BonePart {
    Ref<SkinnedRenderer> RootSkin;
    std::vector<Ref<SceneObject>> Bone;
  };
  std::vector<BonePart> BonePartSource;
  Ref<SkinnedMeshManager> DecalScript;  // null: the one on the parent

  const std::vector<Ref<SceneObject>>& CurBone(const SkinnedRenderer& curSkin) const;  // empty if unknown

 protected:
  void WhenCreated() override;
};
