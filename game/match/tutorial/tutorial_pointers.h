// Pointers that guide new players: to places in their first match, and to buttons in the menu. Also plays the
// film before that match.
#pragma once

#include "engine/base/math.h"
#include "engine/scene/scene_object.h"

class CutScene_Tutor;
class Image;
class Sprite;
class Template;

// Marks a target that is in view. Belongs on an Image whose position is relative to the middle of the screen.
class OnScreenTargetCanvas : public Component {
 public:
  void SwitchTarget(SceneObject* place);  // null: hides the mark
  void SetOffset(Vec3 offset) { _targetOffset = offset; }

 protected:
  void WhenCreated() override;
  void AfterFrame() override;  // runs after the camera has moved

 private:
  bool IsWorthMarking() const;
  Ref<Image> _renderer;
  Ref<SceneObject> target;
  Vec3 _targetOffset{0};  // metres
};

// Points from the screen's edge to a target that is out of view. The sprites must point upwards.
class OffScreenTargetCanvas : public Component {
 public:
  // Set when the scene is built.
  std::vector<std::shared_ptr<Sprite>> AnimSprite;  // an animation
  float Updatetimer = 0.2f, WeitAfterLoop = 0.2f;   // seconds per sprite, and for the last one
  float OffsetScreen = 1;  // how far out the pointer is placed; 1: at the screen's edge
  // The range of its position, in canvas units above the middle; keeps it off other widgets.
  float lowest = -kInfinity, highest = kInfinity;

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
  std::size_t i = 0;  // index of the next sprite
};

// Keeps the film's time, and reports its end. The scene decides what each moment shows.
class PlayVideoClip : public Component {
 public:
  float length = 0;  // seconds; set when the scene is built

  void SetTutor(CutScene_Tutor* director);      // sets the object to notify when the film ends
  void OnStart();                               // starts the film
  float Position() const { return position_; }  // seconds

 protected:
  void EachFrame() override;

 private:
  void EndReached();
  bool isPlaying_ = false;
  float position_ = 0;
  Ref<CutScene_Tutor> tutor;
};

// Points to the menu's buttons that lead to a battle, once no popup covers them.
class CutScene_TutorUI : public Component {
 public:
  enum class CutScenePart {
    Part_Weit,
    Part_WeitCloseNamePopup,
    Part_SelectCharacter,
    Part_GoInBattleGround,
    Part_Complete
  };

  // Set when the scene is built.
  CutScenePart _cutScenePart = CutScenePart::Part_Weit;
  std::vector<Ref<SceneObject>> BlockPopup;         // popups that must be closed first
  std::vector<Ref<SceneObject>> DisableGameObject;  // hidden at the start
  std::vector<Ref<SceneObject>> GoInBattleGroundButton, SpecGoInBattleGroundButton;
  // Templates of the pointers. The second one is for SpecGoInBattleGroundButton.
  std::shared_ptr<Template> LookAtMeButton, LookAtMeButtonSpecial;

  void AfterStart();  // creates the pointers, still hidden
  static void HelpersActive(const std::vector<Ref<SceneObject>>& helpers, bool active);
  bool CheckSpecButtom(const SceneObject& button) const;
  bool ActivePopup() const;

 protected:
  void AfterFrame() override;

 private:
  std::vector<Ref<SceneObject>> GoInBattleGroundElelents;     // the pointers
  CutScenePart _cutScenePartBlock = CutScenePart::Part_Weit;  // the part whose pointers are shown
};
