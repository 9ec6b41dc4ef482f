// The meshes of a character: they take blood marks, burn away after death, and bend more simply from afar.
#pragma once

#include "game/scene/per_renderer_data.h"

class CharacterParts;

class SkinnedMeshManager : public Component {
 public:
  // Set by the template.
  int BoneLayer = 0;              // the mask of the layers on which the hit boxes are
  Ref<SceneObject> transformObj;  // the character's root
  float DecalDist = 0.02f;        // the radius of a mark, in the mesh's units

  // A vertex count of 0 means that the mesh takes no marks; data may be none. The renderer's mesh must be its
  // own copy then.
  void AddSkinnedMeshes(SkinnedRenderer& renderer, PerRendererData* data, int vertexCount);
  void AddDamage(Vec3 hitPoint);  // in the world; leaves a mark while blood and decals are on
  bool IsDead() const { return isDead; }
  void SetIsDead(bool dead);
  CharacterParts* BonePartSource();  // looked for below when none was set
  void SetBonePartSource(CharacterParts* parts);

  struct Entry {
    Ref<SkinnedRenderer> renderer;
    Ref<PerRendererData> data;
  };
  const std::vector<Entry>& Meshes() const { return meshes_; }  // those that take marks

 private:
  std::vector<Entry> meshes_;
  Ref<CharacterParts> bonePartSource;
  bool isDead = false;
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
