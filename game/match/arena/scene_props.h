// Small components of levels and avatars.
#pragma once

#include "game/match/rules/photon_helper.h"

class Material;
class Template;
class TextMesh;
class kv_UpperAnimations;

// Kills players and bots that enter it.
class DeathTrigger : public Component {
 protected:
  void WhenTriggerEntered(Collider& other) override;
};

// Makes the mini map follow this object, if it belongs to the local player.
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

// Stops the animation while the renderer isn't visible.
class kv_OnVisible : public Component {
 public:
  Ref<kv_UpperAnimations> Upper;

 protected:
  void WhenEnabled() override;

 private:
  void OnSeen(bool seen);
};

// Creates copies of a template at regular intervals.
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
  float seconds = 1;  // how long the object stays active each time

 protected:
  void WhenEnabled() override;

 private:
  void Hide();
};

class InactiveAfter : public Component {
 public:
  float inactiveAfter = 15;  // seconds of activity until the object is deactivated

 protected:
  void EachFrame() override;

 private:
  float time = 0;
};

class PictureFrameSetup : public Component {
 public:
  std::shared_ptr<Material> Horizontal, Vertical;
  int RandomPicture = -1;  // index of the picture to show; -1: a random one
  std::vector<Ref<SceneObject>> Pictures;

 protected:
  void WhenStarted() override;
};

// A tool for building levels: scatters objects over the ground.
class DebrisDropRandom : public Component {
 public:
  bool DropNow = false;     // creates an object in each frame
  bool SortingNow = false;  // moves all of DebrisSorting to new places, once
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
