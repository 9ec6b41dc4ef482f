// Small components of levels and avatars.
#pragma once

#include "game/match/photon_helper.h"

class Material;
class Template;
class TextMesh;
class kv_UpperAnimations;

// Kills whoever comes in.
class DeathTrigger : public Component {
 protected:
  void WhenTriggerEntered(Collider& other) override;
};

// The mini map follows the local player's.
class MiniMapMarker : public kv_PhotonHelper {
 protected:
  void WhenStarted() override;
};

class MiniMapScene : public Component {
 public:
  std::shared_ptr<Template> MiniMapPrefab;

 protected:
  void WhenStarted() override;
};

// Whoever isn't seen isn't animated.
class kv_OnVisible : public Component {
 public:
  Ref<kv_UpperAnimations> Upper;

 protected:
  void WhenEnabled() override;

 private:
  void OnSeen(bool seen);
};

// Makes one copy after the other.
class spawnObj : public Component {
 public:
  std::shared_ptr<Template> Player;
  float Weit = 5;  // seconds between them

 protected:
  void WhenStarted() override;
  void EachPhysicsStep() override;

 private:
  float weit = 5;
};

class HideAfter : public Component {
 public:
  float seconds = 1;  // from each time that it is shown

 protected:
  void WhenEnabled() override;

 private:
  void Hide();
};

class InactiveAfter : public Component {
 public:
  float inactiveAfter = 15;  // seconds in which it was active

 protected:
  void EachFrame() override;

 private:
  float time = 0;
};

class PictureFrameSetup : public Component {
 public:
  std::shared_ptr<Material> Horizontal, Vertical;
  int RandomPicture = -1;  // -1: any
  std::vector<Ref<SceneObject>> Pictures;

 protected:
  void WhenStarted() override;
};

// Scatters things over the ground while a level is made.
class DebrisDropRandom : public Component {
 public:
  bool DropNow = false;     // one more each frame
  bool SortingNow = false;  // places those below anew, once
  Vec3 AreaLevel{100, 10, 100};
  std::vector<Ref<SceneObject>> Ground;
  std::vector<std::shared_ptr<Template>> DebrisDrop;
  std::vector<Ref<SceneObject>> DebrisSorting;

 protected:
  void EachFrame() override;

 private:
  void Drop();
  void Sort();
  std::optional<Vec3> GroundWithin(Vec2 reach) const;
};

class SnapObject : public Component {};
class AnimatorEvents : public Component {};

struct EventID {
  static constexpr std::uint8_t LoadSyncLevel = 1, PlayerJoinPre = 2;
};
