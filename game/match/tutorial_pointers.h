// What shows a newcomer the way: to places in his first match, and to buttons in the menu. And the film
// before that match.
#pragma once

#include "engine/base/math.h"
#include "engine/scene/scene_object.h"

class CutScene_Tutor;
class Image;
class Sprite;
class Template;
class VideoPlayer;

// A mark over a target in the player's sight. On the picture, which is placed from the middle of the screen.
class OnScreenTargetCanvas : public Component {
 public:
  void SwitchTarget(SceneObject* place);  // none: there is no mark
  void SetOffset(Vec3 offset) { _targetOffset = offset; }

 protected:
  void WhenCreated() override;
  void AfterFrame() override;  // once the eyes have moved

 private:
  bool IsWorthMarking() const;
  Ref<Image> _renderer;
  Ref<SceneObject> target;
  Vec3 _targetOffset{0};  // metres
};

// At the edge of the screen, pointing to a target that can't be seen. The picture points upwards.
class OffScreenTargetCanvas : public Component {
 public:
  // Set when the scene is put together.
  std::vector<std::shared_ptr<Sprite>> AnimSprite;  // shown in turn
  float Updatetimer = 0.2f, WeitAfterLoop = 0.2f;   // seconds for each, and more after the last one
  float OffsetScreen = 1;                           // along which share of the screen it runs
  float lowest = -kInfinity;                        // above what lies below, in units from the middle

  void SwitchTarget(SceneObject* place) { _target = place; }
  bool IsShown() const;

  static float Vector2dSignedAngle(Vec2 v1, Vec2 v2);  // radians
  float RectangleRadius(Vec2 size, float angle) const;

 protected:
  void WhenStarted() override;
  void AfterFrame() override;

 private:
  void Animate();
  void Hide();
  Ref<Image> _renderer;
  Ref<SceneObject> _target;
  Vec3 _targetOffset{0};
  float updatetimer = 0;
  std::size_t i = 0;  // the next sprite
};

class PlayVideoClip : public Component {
 public:
  Ref<VideoPlayer> videoPlayer;  // before the camera that sees the film

  void SetTutor(CutScene_Tutor* director);  // is told the end
  void OnStart();                           // plays it

 protected:
  void WhenEnabled() override;

 private:
  void EndReached();
  Ref<CutScene_Tutor> tutor;
};

// Points to the menu's buttons that lead into a battle, as soon as no popup is in the way.
class CutScene_TutorUI : public Component {
 public:
  enum class CutScenePart {
    Part_Weit,
    Part_WeitCloseNamePopup,
    Part_SelectCharacter,
    Part_GoInBattleGround,
    Part_Complete
  };

  // Set when the scene is put together.
  CutScenePart _cutScenePart = CutScenePart::Part_Weit;
  std::vector<Ref<SceneObject>> BlockPopup;         // it waits until these are closed
  std::vector<Ref<SceneObject>> DisableGameObject;  // switched off at the start
  std::vector<Ref<SceneObject>> GoInBattleGroundButton, SpecGoInBattleGroundButton;
  std::shared_ptr<Template> LookAtMeButton,
      LookAtMeButtonSpecial;  // pointers, the second for special buttons

  void AfterStart();  // makes the pointers, still hidden
  static void HelpersActive(const std::vector<Ref<SceneObject>>& helpers, bool active);
  bool CheckSpecButtom(const SceneObject& button) const;
  bool ActivePopup() const;

 protected:
  void AfterFrame() override;

 private:
  std::vector<Ref<SceneObject>> GoInBattleGroundElelents;     // the pointers
  CutScenePart _cutScenePartBlock = CutScenePart::Part_Weit;  // whose pointers are shown
};
