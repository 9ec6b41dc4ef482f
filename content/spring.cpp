/*
 * Makes an object pop up by animating its scale through a WidgetAnimator.
 */
#include "content/spring.h"

#include "engine/ui/widget_animator.h"

void Spring(SceneObject& object) {
  constexpr float kSeconds = 0.3f;
  auto& animator = object.Add<WidgetAnimator>();
  const auto show = [object = Ref(&object)](float progress) {
    // The sine term lifts the middle of the curve: 0.85 at half time, about 1.01 at 0.86, then
    // exactly 1.
    const float size = progress + 0.35f * std::sin(progress * std::numbers::pi_v<float>);
    object->SetLocalScale({size, size, 1});
  };
  animator.Add("Open", {.seconds = kSeconds, .show = show, .moments = {{1, "Opened"}}, .leadsIn = true});
  animator.At("Opened").Add([animator = Ref(&animator)] { animator->SetBool("Open", false); });
  animator.SetBool("Open", true);
}
