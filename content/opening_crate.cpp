#include "content/opening_crate.h"

#include "content/pieces.h"
#include "engine/storage/picture.h"
#include "game/widgets/item_widgets.h"
#include "game/widgets/opening_crate.h"

using namespace Pieces;

namespace {

constexpr Vec3 kFoot{0, -0.4f, 0};  // metres, relative to the middle

// Draws white rays around a bright middle.
std::shared_ptr<Texture> PaintRays() {
  constexpr int kSide = 256, kRays = 9;
  auto picture = std::make_shared<Texture>(kSide, kSide);
  auto pixel = picture->Pixels().begin();
  for (int row = 0; row < kSide; ++row) {
    for (int column = 0; column < kSide; ++column) {
      const Vec2 at = (Vec2(column, row) + 0.5f) / (kSide / 2.0f) - 1.0f;
      const float fade = Clamp01(1 - glm::length(at));
      const float ray = 0.5f + 0.5f * std::cos(std::atan2(at.y, at.x) * kRays);
      pixel = std::fill_n(pixel, 3, std::uint8_t{255});
      *pixel++ = static_cast<std::uint8_t>(255 * Clamp01(fade * (fade + ray)));
    }
  }
  return picture;
}

RarityView& AddLight(SceneObject& crate, float side) {
  static const auto rays = std::make_shared<Sprite>(PaintRays());
  RarityView& light = Rarity(crate, "Light", {Anchor::Center, {0, 0}, Vec2(side)});
  for (const auto& color : light.rarityFXes) color->Get<Image>()->sprite = rays;
  return light;
}

// Adds the object that holds the crate's 3D model. Models below a widget are drawn inside its rectangle.
SceneObject& AddStand(SceneObject& crate) {
  SceneObject& view = crate.AddChild("View");
  PlaceOf(view) = Place();
  SceneObject& stand = view.AddChild("Stand");
  // Seen from the same direction as in its picture.
  stand.SetLocalPose(kFoot, glm::inverse(Euler(18, 150, 0)));
  return stand;
}

}

OpeningCrate& AddOpeningCrate(SceneObject& parent, float side) {
  SceneObject& crate = parent.AddChild("OpeningCrate");
  PlaceOf(crate) = {Anchor::Center, {0, 0}, Vec2(side)};
  auto& opening = crate.Add<OpeningCrate>();
  opening.light = &AddLight(crate, 2 * side);
  opening.stand = &AddStand(crate);
  opening.sound = &Sounding(crate, "open");
  crate.Add<Widget>().OnTapped.Add(&opening, &OpeningCrate::Finish);
  return opening;
}
