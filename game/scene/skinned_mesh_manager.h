// The meshes of a character: they take blood marks, burn away after death, and bend more simply from afar.
#pragma once

#include "game/scene/per_renderer_data.h"

class Camera;
class CharacterParts;

class SkinnedMeshManager : public Component {
 public:
  // Set by the template.
  int BoneLayer = 0;              // the mask of the layers on which the hit boxes are
  Ref<SceneObject> transformObj;  // the character's root
  float DecalDist = 0.1f;         // the radius of a mark, in metres

  // A vertex count of 0 means that the mesh takes no marks; data may be none. The renderer's mesh must be its
  // own copy then.
  void AddSkinnedMeshes(SkinnedRenderer& renderer, PerRendererData* data, int vertexCount);
  void AddDamage(Vec3 hitPoint);  // in the world; leaves a mark while blood and decals are on
  bool IsDead() const { return isDead; }
  void SetIsDead(bool dead);
  CharacterParts* BonePartSource();  // looked for below when none was set
  void SetBonePartSource(CharacterParts* parts);

  bool inSight = true;  // else its skinning rests as it is

  // One that takes marks.
  struct DamageManager {
    Ref<SkinnedRenderer> SkinnedMesh;
    std::shared_ptr<Mesh> BufferMesh;  // in its pose at the last hit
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
  float _burn = -0.5f;  // 1: gone
  float timer = 0;      // seconds of the present slot: each has one mark
  int oldBone = 0;      // bones for each vertex, as last set
  bool isDead = false, updateDecal = false;
};

// Which bones bend which of the character's meshes.
class CharacterParts : public Component {
 public:
  struct BonePart {
    Ref<SkinnedRenderer> RootSkin;
    std::vector<Ref<SceneObject>> Bone;
  };
  std::vector<BonePart> BonePartSource;
  Ref<SkinnedMeshManager> DecalScript;  // none: the one on the parent

  const std::vector<Ref<SceneObject>>& CurBone(const SkinnedRenderer& curSkin) const;  // none: empty

 protected:
  void WhenCreated() override;
};
