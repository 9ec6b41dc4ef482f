/*
 * Polls the pace in each frame and, when a pause is over, plays a clip from a new point on the
 * edge of a rectangle centred on the owner.
 */
#include "game/match/arena/ambience_controller.h"

#include "engine/base/random.h"
#include "engine/scene/scene_object.h"
#include "engine/sound/audio_source.h"

void AmbienceController::AfterFrame() {
  if (_ambienceDistance.pace.IsDue()) PlayAmbienceClip();
}

void AmbienceController::PlayAmbienceClip(int index) {
  if (_ambienceDistance.ambienceClip.empty() || !_ambienceDistance.audioSource) return;
  AudioSource& source = *_ambienceDistance.audioSource;
  source.clip = _ambienceDistance.pace.Next(_ambienceDistance.ambienceClip, index);
  source.Play();
  PlayPositionUpate();
}

void AmbienceController::PlayPositionUpate() {
  if (!_ambienceDistance.ambienceDistanceRoot) return;
  Random& random = Random::Shared();
  const int side = random.Between(0, 3);
  // Sides 0 and 1 fix z, 2 and 3 fix x. For side 3 and an area 100 m wide, x is 50 m beyond the
  // centre and z within 50 m of it.
  const int fixed = side < 2 ? 2 : 0, free = 2 - fixed;  // indices of the two horizontal axes
  Vec3 place = Owner().Position();
  const Vec3 reach = AreaLevel / 2.0f;
  place[fixed] += side % 2 ? reach[fixed] : -reach[fixed];
  place[free] += random.Between(-reach[free], reach[free]);
  _ambienceDistance.ambienceDistanceRoot->SetPosition(place);
}
