/*
 * Turns a menu character with the drag and moves the camera with the screen's shape.
 */
#include "game/widgets/character_view.h"

#include "engine/picture/camera.h"

void CharacterSwipeForRotation::SetCharacter(SceneObject* newCharacter) {
  character = newCharacter;
  // Taken before any drag, since WhenDisabled() goes back to it. Setting the same character again
  // makes its present turn the original.
  if (character) originalRotation = character->Rotation();
}

void CharacterSwipeForRotation::WhenDragged(const PointerEvent& event) {
  // At 0.5 degrees per pixel, a drag of 40 pixels to the right turns it by -20 degrees.
  if (character) character->Turn({0, -event.movement.x * sensitivity, 0});
}

void CharacterSwipeForRotation::WhenTapped(const PointerEvent& event) {
  if (!event.wasDragged) OnCharacterAreaClick.Raise();
}

void CharacterSwipeForRotation::WhenDisabled() {
  if (character) character->SetRotation(originalRotation);
}

void MixCameraPosition::WhenCreated() {
  cam = Get<Camera>();
}

void MixCameraPosition::EachFrame() {
  // With aspects 1.5 and 2.0, a screen of 1.75 gives 0.5, halfway between the poses.
  const float t = InverseLerp(firstAspect, secondAspect, cam->Aspect());
  Vec3 angles = Owner().LocalEulerAngles();
  angles.y = Lerp(firstRotationY, secondRotationY, t);
  Owner().SetLocalPose(Lerp(firstPosition, secondPosition, t), Euler(angles));
}
