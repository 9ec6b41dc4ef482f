/*
 * Moves its object one step for each held key, so opposite keys cancel out and two directions add
 * up to a diagonal.
 */
#include "game/match/player/spectator_camera.h"

#include "engine/input/input.h"
#include "engine/scene/scene_object.h"
#include "engine/time/time.h"

void kv_SpectatorCamera::EachFrame() {
  constexpr std::pair<Key, Vec3> kWays[] = {{Key::A, -kRight},  {Key::D, kRight}, {Key::S, -kForward},
                                            {Key::W, kForward}, {Key::E, kUp},    {Key::Q, -kUp}};
  // Set anew in each frame, so a speed assigned elsewhere doesn't last.
  speed = Input::Held(Key::LeftShift) || Input::Held(Key::RightShift) ? 40 : 20;
  for (const auto& [key, way] : kWays) {
    if (Input::Held(key)) Owner().Move(way * static_cast<float>(speed) * Time::FrameTime());
  }
}
