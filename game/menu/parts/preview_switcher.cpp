/*
 * Moves the one preview character between named places in the scene, each with its own optional
 * background and canvas distance. Switch() finds both the new place and the one of the call before
 * by name, then moves the character and exchanges the backgrounds.
 */
#include "game/menu/parts/preview_switcher.h"

#include "engine/ui/canvas.h"

// Skips entries without a transform. The result points into `positions`, so it must not outlive a
// change of that list.
PreviewCharacterPositionSwitcher::PreviewPostion* PreviewCharacterPositionSwitcher::PositionOf(
    const std::string& name) {
  const auto found = std::find_if(positions.begin(), positions.end(), [&](const PreviewPostion& one) {
    return one.transform && one.transform->name == name;
  });
  return found == positions.end() ? nullptr : &*found;
}

PreviewCharacterPositionSwitcher::PreviewPostion* PreviewCharacterPositionSwitcher::Switch(
    const std::string& name) {
  PreviewPostion* position = PositionOf(name);
  // Stores the new name and looks up the old one in a single step.
  const PreviewPostion* previous = PositionOf(std::exchange(lastName, name));
  // For an unknown name the character stays where it is.
  if (!position) return nullptr;
  // Remembers the parent that the character is about to leave.
  last = character->Parent();
  character->SetParent(position->transform.Get(), Keep::LocalPose);
  character->SetLocalEulerAngles({});    // the page that is closing hasn't turned it back yet
  position->transform->SetActive(true);  // a page hides it when the player leaves for the store
  if (position->bgTransform) position->bgTransform->SetActive(true);
  if (auto* canvas = Get<Canvas>()) canvas->planeDistance = position->planeDistance;
  // Two places may share a background, and the same place may be chosen twice; hiding it then
  // would undo the activation above.
  if (previous && previous->bgTransform && previous->bgTransform != position->bgTransform)
    previous->bgTransform->SetActive(false);
  return position;
}
