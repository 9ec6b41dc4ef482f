/*
 * Builds plates and ring timers for the match screens, leaving colours, places and durations to
 * the callers.
 */
#include "content/match/screen/match_look.h"

#include "game/widgets/gameplay_timer.h"

Image& MatchLook::Plate(SceneObject& parent, const std::string& name, const Place& place, Color color) {
  return Ground(parent, name, place, color);
}

GameplayTimer& MatchLook::RingTimer(SceneObject& parent, const std::string& name, const Place& place,
                                    int seconds, Color color) {
  Image& ring = Picture(parent, name, place, "Sprites/ring", color);
  // Filling around the centre makes progress shorten the arc instead of cutting the picture
  // straight.
  ring.fillFrom = Image::Fill::Around;
  auto& timer = ring.With<GameplayTimer>();
  timer.progressImage = &ring;
  timer.InitialValue = seconds;
  ring.Owner().SetActive(false);
  return timer;
}
