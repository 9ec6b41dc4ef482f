#include "engine/ui/steps.h"

#include "engine/ui/button.h"
#include "engine/ui/pointer.h"
#include "engine/ui/scroll_view.h"
#include "engine/ui/shown.h"
#include "engine/ui/slider.h"

namespace {

constexpr float kSliderStep = 0.05f;  // of its range
constexpr float kAside = 2;           // what lies aside counts as that much farther away

// On a slider its handle: a press there changes nothing.
Vec2 AimAt(const SceneObject& control) {
  const Slider* slider = control.Get<Slider>();
  return (slider && slider->handle ? slider->handle->ScreenRect() : ScreenRectOf(control)).Centre();
}

bool CanBeUsed(const SceneObject& control) {
  const Button* button = control.Get<Button>();
  return !button || button->interactable;
}

// How far away it is for a step in this direction; none behind or beside the pointer.
std::optional<float> WayTo(const Rect& control, Vec2 from, Vec2 direction) {
  const Vec2 way = glm::clamp(from, control.Min(), control.Max()) - from;
  const float ahead = glm::dot(way, direction), aside = glm::length(way - direction * ahead);
  if (ahead <= 0) return {};
  return ahead + kAside * aside;
}

}

Vec2 StepFrom(Vec2 from, Vec2 direction) {
  const SceneObject* current = Pointer::ControlAt(from);
  if (Slider* slider = current ? current->Get<Slider>() : nullptr; slider && direction.x != 0) {
    slider->SetValue(slider->Value() + direction.x * kSliderStep * (slider->Highest() - slider->Lowest()));
    return AimAt(*current);
  }
  // What its list has scrolled out of sight comes into view when it is the next one.
  ScrollView* const list = current ? current->GetAbove<ScrollView>() : nullptr;
  const auto isScrolledAway = [list](const SceneObject& control, Vec2 aim) {
    return list && control.IsBelow(list->Owner()) && !list->ScreenRect().Contains(aim);
  };
  const SceneObject* next = nullptr;
  float nearest = std::numeric_limits<float>::infinity();
  EachShown([&](const ShownObject& shown) {
    SceneObject& control = shown.object;
    if (&control == current || !Pointer::IsControl(control) || !CanBeUsed(control)) return;
    const Rect rect = ScreenRectOf(control);
    const auto way = current ? WayTo(rect, from, direction) : glm::distance(rect.Centre(), from);
    const Vec2 aim = AimAt(control);
    if (!way || *way >= nearest) return;
    if (Pointer::ControlAt(aim) != &control && !isScrolledAway(control, aim)) return;
    nearest = *way;
    next = &control;
  });
  if (!next) return from;
  if (list && next->IsBelow(list->Owner())) list->Reveal(*next);
  return AimAt(*next);
}
