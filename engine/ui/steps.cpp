#include "engine/ui/steps.h"

#include "engine/ui/button.h"
#include "engine/ui/deliberate.h"
#include "engine/ui/pointer.h"
#include "engine/ui/scroll_view.h"
#include "engine/ui/shown.h"
#include "engine/ui/slider.h"

namespace {

constexpr float kSliderStep = 0.05f;  // share of its range
constexpr float kAside = 2;           // distances to the side count twice
// Pixels. A control must be nearer by more than this to be chosen instead of one behind it. This way, a card
// is chosen before a button at its edge.
constexpr float kNearer = 0.5f;

// For a slider, returns its handle, because a press there doesn't change the value.
Vec2 AimAt(const SceneObject& control) {
  const Slider* slider = control.Get<Slider>();
  return (slider && slider->handle ? slider->handle->ScreenRect() : ScreenRectOf(control)).Centre();
}

bool CanBeUsed(const SceneObject& control) {
  const Button* button = control.Get<Button>();
  return !button || button->interactable;
}

// Which controls to prefer: first those inside the current one, such as the buttons in a row, if they are
// straight ahead; then all others ahead.
enum class Turn { Carried, Ahead, Elsewhere };
struct Way {
  Turn turn;
  float length;  // pixels
  auto operator<=>(const Way&) const = default;
};

// Empty if a step in this direction never leads there.
std::optional<Way> WayTo(const Rect& control, const std::optional<Rect>& own, Vec2 from, Vec2 direction) {
  const Vec2 way = glm::clamp(from, control.Min(), control.Max()) - from;
  const float ahead = glm::dot(way, direction), aside = glm::length(way - direction * ahead);
  const float length = std::abs(ahead) + kAside * aside;
  if (!own) return Way{ahead > 0 ? Turn::Ahead : Turn::Elsewhere, length};
  const bool isCarried = own->Contains(control.Centre());
  // Example: the cross in the upper corner of a friend's card, which removes the friend, is above, not to the
  // right.
  if (ahead <= 0 || (isCarried && ahead < aside)) return {};
  return Way{isCarried && ahead > kAside * aside ? Turn::Carried : Turn::Ahead, length};
}

}

Vec2 StepFrom(Vec2 from, Vec2 direction) {
  const SceneObject* current = Pointer::ControlAt(from);
  if (Slider* slider = current ? current->Get<Slider>() : nullptr; slider && direction.x != 0) {
    slider->SetValue(slider->Value() + direction.x * kSliderStep * (slider->Highest() - slider->Lowest()));
    return AimAt(*current);
  }
  // The next control may be in the same list, but scrolled out of view. In that case, the list scrolls to it.
  ScrollView* const list = current ? current->GetAbove<ScrollView>() : nullptr;
  const auto isScrolledAway = [list](const SceneObject& control, Vec2 aim) {
    return list && control.IsBelow(list->Owner()) && !list->ScreenRect().Contains(aim);
  };
  const auto own = current ? std::optional(ScreenRectOf(*current)) : std::nullopt;
  const SceneObject* next = nullptr;
  Way nearest{Turn::Elsewhere, std::numeric_limits<float>::infinity()};
  EachShown([&](const ShownObject& shown) {
    SceneObject& control = shown.object;
    if (&control == current || !Pointer::IsControl(control) || !CanBeUsed(control)) return;
    const auto way = WayTo(ScreenRectOf(control), own, from, direction);
    const Vec2 aim = AimAt(control);
    if (!way || *way >= nearest) return;
    if (Pointer::ControlAt(aim) != &control && !isScrolledAway(control, aim)) return;
    nearest = {way->turn, way->length - kNearer};
    next = &control;
  });
  if (!next) return from;
  DoubleClicks::ForgetAll();  // the next press is for this control, even if a list scrolls it to the same
                              // place
  if (list && next->IsBelow(list->Owner())) list->Reveal(*next);
  return AimAt(*next);
}
