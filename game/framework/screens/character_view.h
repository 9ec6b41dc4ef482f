// Showing a character in the menus: turned by dragging, seen by a camera that knows the screen's shape.
#pragma once

#include "engine/ui/widget.h"

class Camera;

class CharacterSwipeForRotation : public Widget {
 public:
  float sensitivity = 0.5f;  // degrees a pixel
  Event<> OnCharacterAreaClick;

  SceneObject* Character() const { return character.Get(); }
  void SetCharacter(SceneObject* newCharacter);  // gets its rotation back when this is disabled

 protected:
  bool Listens(Gesture gesture) const override { return gesture != Gesture::Hover; }
  void WhenDragged(const PointerEvent& event) override;
  void WhenTapped(const PointerEvent& event) override;
  void WhenDisabled() override;

 private:
  Quat originalRotation = kNoTurn;
  Ref<SceneObject> character;
};

// Stands between two poses, each made for one aspect (width by height) of the screen.
class MixCameraPosition : public Component {
 public:
  Vec3 firstPosition{0}, secondPosition{0};
  float firstAspect = 0, secondAspect = 0;
  float firstRotationY = 0, secondRotationY = 0;  // degrees

 protected:
  void WhenCreated() override;
  void EachFrame() override;

 private:
  Ref<Camera> cam;
};
