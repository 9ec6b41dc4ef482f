// Shows a character in the menus. Players turn it by dragging; the camera adapts to the shape of the screen.
#pragma once

#include "engine/ui/widget.h"

class Camera;

class CharacterSwipeForRotation : public Widget {
 public:
  float sensitivity = 0.5f;  // degrees per pixel
  Event<> OnCharacterAreaClick;

  SceneObject* Character() const { return character.Get(); }
  void SetCharacter(SceneObject* newCharacter);  // its rotation is restored when this component is disabled

 protected:
  bool Listens(Gesture gesture) const override { return gesture != Gesture::Hover; }
  void WhenDragged(const PointerEvent& event) override;
  void WhenTapped(const PointerEvent& event) override;
  void WhenDisabled() override;

 private:
  Quat originalRotation = kNoTurn;
  Ref<SceneObject> character;
};

// Places the camera between two poses, each made for one aspect ratio (width / height) of the screen.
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
