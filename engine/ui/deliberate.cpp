#include "engine/ui/deliberate.h"

#include "engine/time/time.h"
#include "engine/ui/canvas.h"
#include "engine/ui/pointer.h"

namespace {

constexpr float kReaction = 0.25f;      // seconds
constexpr float kLongestSeries = 1.5f;  // seconds; even impatient players then see the change, and mean it
constexpr float kReach = 0.08f;         // share of the screen's height; both clicks are within this distance

double now = 0;  // seconds that the player has seen
double uncoveredAt = 0;

struct Click {
  Vec2 position{0};
  Ref<SceneObject> control;          // what it hit
  PressSeries series;                // while it lasts, presses there belong to the same double click
  std::vector<Pointer::Area> areas;  // what could be pressed near it at the start

  Ref<SceneObject> ControlThenAt(Vec2 point) const {
    const auto contains = [point](const Pointer::Area& area) { return area.rect.Contains(point); };
    const auto top = std::find_if(areas.rbegin(), areas.rend(), contains);
    return top == areas.rend() ? nullptr : top->control;
  }
  void Forget(const Ref<SceneObject>& changed) {
    if (control == changed) control = nullptr;
    for (Pointer::Area& area : areas) {
      if (area.control == changed) area.control = nullptr;
    }
  }
};
std::vector<Click> clicks;  // one for each place, because players may use two thumbs

float Reach() {  // pixels
  return kReach * Screen::Size().y;
}
auto IsNear(Vec2 point) {
  return [point](const Click& click) { return glm::distance(click.position, point) <= Reach(); };
}

}

bool Deliberate::IsNew() const {
  return now - std::max(enabledAt_, uncoveredAt) < kReaction;
}
void Deliberate::WhenUncovered() {
  uncoveredAt = now;
}
void Deliberate::WhenEnabled() {
  enabledAt_ = now;
  // It may show something else than when it was last pressed: a popup for each new level, for example.
  for (Click& click : clicks) click.Forget(&Owner());
}

bool DoubleClicks::Ignores(Vec2 screenPoint) {
  const Ref<SceneObject> control = Pointer::ControlAt(screenPoint);
  const auto* deliberate = control ? control->Get<Deliberate>() : nullptr;
  if (deliberate && deliberate->IsNew()) return true;
  const auto first = std::ranges::find_if(clicks, IsNear(screenPoint));
  if (first == clicks.end()) return false;
  if (control && control == first->control) return control->Get<Priced>();
  const auto leadsBack = [](const Ref<SceneObject>& one) { return one && one->Get<BackButton>(); };
  if (leadsBack(control) && leadsBack(first->control)) return false;
  if (first->control == Ref(Pointer::ControlAt(first->position))) return false;
  // The player may be pressing several controls in a row, each of which disappears, such as "Add" in a list.
  return !control || control != first->ControlThenAt(screenPoint);
}

void DoubleClicks::EachFrame() {
  now += Time::SeenFrameTime();
  std::erase_if(clicks, [](const Click& click) { return click.series.HasEnded(); });
}

bool DoubleClicks::Press(Vec2 screenPoint) {
  const bool counts = !Ignores(screenPoint);
  const Ref<SceneObject> control = Pointer::ControlAt(screenPoint);
  const auto first = std::ranges::find_if(clicks, IsNear(screenPoint));
  if (counts || first == clicks.end()) {
    Forget(screenPoint);
    Click& click = clicks.emplace_back(screenPoint);
    click.series.Begin();
    if (counts) click.control = control, click.areas = Pointer::AreasNear(screenPoint, Reach());
  } else {
    const bool isNew = control && control != first->control && control->Get<Deliberate>();
    first->series.Prolong(isNew ? kSeconds : PressSeries::kImpatience);
  }
  return counts;
}

void DoubleClicks::Forget(Vec2 screenPoint) {
  std::erase_if(clicks, IsNear(screenPoint));
}
void DoubleClicks::ForgetAll() {
  clicks.clear();
}

void PressSeries::Begin(float pause) {
  start_ = now, end_ = now + pause;
}
void PressSeries::Prolong(float pause) {
  if (HasEnded()) start_ = now;
  end_ = std::max(end_, std::min(now + pause, start_ + kLongestSeries));
}
bool PressSeries::HasEnded() const {
  return end_ <= now;
}
