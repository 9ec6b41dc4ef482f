/*
 * Hands out instances of templates and takes them back, so that they are switched off and on
 * rather than rebuilt. A pool has one shelf per template; Take moves an instance from its idle
 * list to its live list, and PutBack moves it the other way. ReturnAllDue runs in the animation
 * phase of each frame, puts back what is due and drops pools whose group has been destroyed.
 * Objects are held by Ref, so one destroyed elsewhere shows up as an empty Ref and is sorted out
 * later.
 */
#include "engine/pools/pool.h"

#include "engine/base/log.h"
#include "engine/scene/find.h"
#include "engine/scene/frame.h"
#include "engine/sound/audio_source.h"
#include "engine/time/time.h"

namespace {

constexpr double kNotSet = 0;

struct NamedPool {
  std::string name;
  std::unique_ptr<Pool> pool;
};
std::vector<NamedPool>& All() {
  static std::vector<NamedPool> pools;
  return pools;
}

void ReturnAllDue() {
  // Pools are erased only here, before the loop. The loop uses an index because hooks run by
  // ReturnDue may create pools, which can move the vector's elements.
  std::erase_if(All(), [](const NamedPool& one) { return one.pool->Gone(); });
  for (std::size_t i = 0; i < All().size(); ++i) All()[i].pool->ReturnDue();
}

}

Pool::Pool(const std::string& name, const PoolLimits& limits) : group_(&Create(name)), limits_(limits) {}

SceneObject& Pool::Group() const {
  return *group_;
}

PoolLimits& Pool::For(const Template& what) {
  return ShelfOf(what).limits;
}

Pool::Shelf& Pool::ShelfOf(const Template& what) {
  const auto found =
      std::find_if(shelves_.begin(), shelves_.end(), [&](const Shelf& shelf) { return shelf.what == &what; });
  // A deque keeps references to its elements valid when another is added at the end, so a Shelf&
  // survives hooks that use a new template.
  return found != shelves_.end() ? *found : shelves_.emplace_back(Shelf{&what, limits_});
}

SceneObject& Pool::Take(const Template& what, Vec3 position, Quat rotation) {
  Shelf& shelf = ShelfOf(what);
  Instance instance = Fetch(shelf);
  SceneObject& object = *instance.object;
  // The instance is listed as live before it is activated, so hooks that run on activation can
  // already return it.
  shelf.live.push_back(std::move(instance));
  object.SetPose(position, rotation);
  object.SetActive(true);
  return object;
}

// Returns an inactive instance: an idle one, or the oldest one in use if the limit is reached, or a new one.
Pool::Instance Pool::Fetch(Shelf& shelf) {
  const auto gone = [](const Instance& instance) { return !instance.object || instance.object->Ending(); };
  std::erase_if(shelf.live, gone);
  if (!std::exchange(shelf.stocked, true)) {
    for (int i = 0; i < shelf.limits.preload; ++i) shelf.idle.push_back(Make(*shelf.what));
  }
  // With a limit of 3 and 3 in use, the oldest goes back to the idle list, where it is the next to
  // be taken. A negative limit counts as none.
  const std::size_t limit = static_cast<std::size_t>(std::max(0, shelf.limits.limit));
  while (limit > 0 && shelf.live.size() >= limit) PutBack(shelf, 0);
  std::erase_if(shelf.idle, gone);
  if (shelf.idle.empty()) return Make(*shelf.what);
  const Instance instance = shelf.idle.back();
  shelf.idle.pop_back();
  return {instance.object, kNotSet, 0, false};
}

Pool::Instance Pool::Make(const Template& what) const {
  SceneObject& copy = Instantiate(what, &Group(), [](SceneObject& made) { made.SetActive(false); });
  return {&copy, kNotSet, Time::Now(), false};
}

void Pool::Return(SceneObject& instance, float after) {
  for (Shelf& shelf : shelves_) {
    for (std::size_t i = 0; i < shelf.live.size(); ++i) {
      if (shelf.live[i].object.Get() != &instance) continue;
      if (after <= 0) return PutBack(shelf, i);
      shelf.live[i].returnAt = Time::Now() + after;
      return;
    }
  }
}

// Deactivating the instance runs its hooks, which may use the pool or destroy the instance.
void Pool::PutBack(Shelf& shelf, std::size_t live) {
  // The Ref is copied because the entry is erased before the hooks run. A hook that returns the
  // same instance then finds no live entry, so it can't be put back twice.
  const Ref<SceneObject> object = shelf.live[live].object;
  shelf.live.erase(shelf.live.begin() + static_cast<std::ptrdiff_t>(live));
  if (object) object->SetActive(false);
  if (!object || Gone()) return;
  if (object->Parent() != &Group()) object->SetParent(&Group());
  shelf.idle.push_back({object, kNotSet, Time::Now(), false});
}

const Template* Pool::TemplateOf(const SceneObject& instance) const {
  const auto holds = [&](const std::vector<Instance>& instances) {
    return std::any_of(instances.begin(), instances.end(),
                       [&](const Instance& one) { return one.object.Get() == &instance; });
  };
  for (const Shelf& shelf : shelves_) {
    if (holds(shelf.live) || holds(shelf.idle)) return shelf.what;
  }
  return nullptr;
}

void Pool::ReturnDue() {
  for (std::size_t i = 0; i < shelves_.size() && !Gone(); ++i) {
    Shelf& shelf = shelves_[i];
    for (std::size_t j = 0; j < shelf.live.size();) {
      IsDue(shelf.live[j]) ? PutBack(shelf, j) : void(++j);
    }
    const PoolLimits& limits = shelf.limits;
    // With keepIdle 2 and five idle instances, up to three are destroyed, starting with the front
    // one, which has been idle longest.
    while (limits.keepIdle > 0 && shelf.idle.size() > static_cast<std::size_t>(limits.keepIdle) &&
           Time::Now() >= shelf.idle.front().idleSince + limits.idleSeconds) {
      ::Destroy(shelf.idle.front().object.Get());
      shelf.idle.erase(shelf.idle.begin());
    }
  }
}

bool Pool::IsDue(Instance& instance) {
  if (instance.returnAt != kNotSet) return Time::Now() >= instance.returnAt;
  const SceneObject* object = instance.object.Get();
  const AudioSource* source = object ? object->Get<AudioSource>() : nullptr;
  if (!source) return false;
  const bool sounds = source->IsPlaying();
  // Remembers that a sound was playing, so an instance that hasn't started to play yet isn't
  // mistaken for one that has finished.
  instance.sounded |= sounds;
  return instance.sounded && !sounds;
}

void StartPools() {
  Frame::At(Phase::Animation, ReturnAllDue);  // after the timers
}

Pool& Pools::Create(const std::string& name, const PoolLimits& limits) {
  if (Pool* living = Find(name)) return *living;
  return *All().emplace_back(NamedPool{name, std::make_unique<Pool>(name, limits)}).pool;
}

Pool* Pools::Find(std::string_view name) {
  for (const NamedPool& one : All()) {
    if (one.name == name && !one.pool->Gone()) return one.pool.get();
  }
  return nullptr;
}

void Pools::Destroy(std::string_view name) {
  if (Pool* pool = Find(name)) DestroyNow(&pool->Group());
}
