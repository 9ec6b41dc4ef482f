/*
 * Tracks effects without updating them each frame. Particles stores a state and a starting time;
 * Age follows from the clock, and CurrentState from the age. GoOnAs carries the age over when the
 * state changes. Lines and particle renderers supply bounds for culling, and BirdFlock merely
 * records the last fright for others to read.
 */
#include "engine/picture/effects.h"

#include "engine/time/time.h"

template <class F>
void Particles::OnAll(bool withChildren, F&& use) {
  if (!withChildren) return use(*this);
  for (Particles* each : Owner().GetAllBelow<Particles>(true)) use(*each);
}

void Particles::Play(bool withChildren) {
  OnAll(withChildren, [](Particles& each) { each.PlayAlone(); });
}
void Particles::Pause(bool withChildren) {
  OnAll(withChildren, [](Particles& each) {
    // A stopped effect stays stopped; if it became paused, the next Play would go on from its old
    // age instead of restarting.
    if (each.CurrentState() != State::Stopped) each.GoOnAs(State::Paused);
  });
}
void Particles::StopEmitting(bool withChildren) {
  OnAll(withChildren, [](Particles& each) {
    const State state = each.CurrentState();
    if (state == State::Stopped || state == State::Ceasing) return;
    each.ceasedAt_ = each.Age();
    each.GoOnAs(State::Ceasing);
  });
}

void Particles::PlayAlone() {
  const State state = CurrentState();
  if (state == State::Stopped || state == State::Ceasing) {
    // Age() returns age_ only when the effect isn't running. Without this line, GoOnAs would
    // overwrite the new age with that of a ceasing effect.
    state_ = State::Stopped;
    age_ = isOld ? look.lifetime : 0;
    ++starts_;
  }
  GoOnAs(State::Playing);
}
void Particles::GoOnAs(State state) {
  // Must come before state_ changes, because Age() depends on it. An age of 3 at time 10 sets
  // begunAt_ to 7, so the age is 5 at time 12.
  age_ = Age();
  begunAt_ = Time::Now() - age_;
  state_ = state;
}

void Particles::WhenEnabled() {
  if (playsAtStart) PlayAlone();
}
void Particles::WhenDisabled() {
  GoOnAs(State::Stopped);
}

float Particles::Age() const {
  const bool ages = state_ == State::Playing || state_ == State::Ceasing;
  return ages ? static_cast<float>(Time::Now() - begunAt_) : age_;
}
Particles::State Particles::CurrentState() const {
  if (state_ == State::Stopped || state_ == State::Paused) return state_;
  // The age at which the last particle is made; it then lives for one more lifetime. With a
  // duration of 1 and a lifetime of 1, the effect stops after 2 seconds. A loop ends only after
  // StopEmitting.
  const float lastMade = state_ == State::Ceasing ? ceasedAt_ : look.loops ? kInfinity : look.duration;
  return Age() > lastMade + look.lifetime ? State::Stopped : state_;
}

Bounds ParticleRenderer::WorldBounds() const {
  const Particles* particles = Get<Particles>();
  if (!particles) return {Owner().Position(), Vec3(0)};
  const Particles::Look& look = particles->look;
  const float way = look.speed * look.lifetime + look.sway;
  // With the default look, this is 0 + 1 + 0.1, so 1.1 m in each direction.
  return {Owner().Position(), Vec3(Length(look.area) / 2 + way + std::max(look.size, look.sizeAtEnd))};
}

void Line::SetPointCount(int count) {
  // A negative count would become a huge size when converted, so it counts as 0.
  points_.resize(static_cast<std::size_t>(std::max(count, 0)));
}
Vec3 Line::Point(int index) const {
  return index >= 0 && index < PointCount() ? points_[index] : Vec3(0);
}
void Line::SetPoint(int index, Vec3 position) {
  if (index >= 0 && index < PointCount()) points_[index] = position;
}
Bounds Line::WorldBounds() const {
  if (points_.empty()) return {Owner().Position(), Vec3(0)};
  Vec3 min = points_.front(), max = min;
  for (const Vec3 point : points_) min = glm::min(min, point), max = glm::max(max, point);
  return Bounds::Between(min - Vec3(width / 2), max + Vec3(width / 2));
}

void BirdFlock::Scare(float shortest, float longest) {
  // The rising count distinguishes two frights with the same limits. Limits of 3 and 1 become 3
  // and 3.
  fright_ = {fright_.count + 1, shortest, std::max(shortest, longest)};
}
