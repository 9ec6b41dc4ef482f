#include "game/framework/core/back_key.h"

#include "engine/input/input.h"
#include "engine/picture/screen.h"
#include "engine/ui/input_field.h"
#include "game/framework/core/popup_manager.h"
#include "services/panels/panel.h"

void BackKey::AfterFrame() {
  std::erase_if(takers_, [](const Taker& taker) { return taker.IsDisabled(); });
  if (!Input::Pressed(Key::Escape) || InputField::TakesKeys()) return;
  if (Panel* panel = Panel::Top()) return panel->Decline();
  if (takers_.empty()) return;
  const auto height = [](const Taker& taker) {
    return std::pair(dynamic_cast<PopupView*>(taker.page.Get()) != nullptr, taker.since);
  };
  const Taker upper = *std::ranges::max_element(takers_, {}, height);
  Guarded(upper.page.Get(), upper.back);
  KeepPicture();  // what appears instead, such as the next popup, only comes in the next frame
}
