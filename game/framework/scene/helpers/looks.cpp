/*
 * Changes how objects look: Sequence changes textures on a timer, while VertexColor and
 * RandomMaterial choose once, at creation or start.
 */
#include "game/framework/scene/helpers/looks.h"

#include "engine/base/random.h"
#include "engine/time/time.h"

void SceneHelpers::Sequence::WhenStarted() {
  renderer_ = Get<Renderer>();
  left_ = WeitTime;
}

void SceneHelpers::Sequence::AfterFrame() {
  left_ -= Time::FrameTime();
  // The time also runs down while the sequence is inactive, so the next picture appears at once
  // when it is activated.
  if (left_ > 0 || !SequenceActive || !renderer_) return;
  const auto material = renderer_->OwnMaterial();
  for (const SequenceSettings& book : sequence) {
    if (book.textures.empty()) continue;
    // Checked before use, because next_ was raised after the last picture: with three textures it
    // runs 0, 1, 2, and 3 becomes 0.
    if (next_ >= book.textures.size()) next_ = 0;
    if (material) material->SetTexture(book.Slot, book.textures[next_]);
  }
  ++next_;
  left_ = WeitTime;
}

void VertexColor::WhenCreated() {
  constexpr std::array kChannels{0.125f, 0.375f, 0.675f, 0.875f};
  constexpr float kDarkest = 0.2f, kLightest = 0.999f;
  auto* renderer = Get<MeshRenderer>();
  if (!renderer || !renderer->mesh) return;
  renderer->SetMaterial(InGameMaterial);
  Random& random = Random::Shared();
  for (float* part : {&ColorObject.r, &ColorObject.g, &ColorObject.b})
    *part = random.Between(kDarkest, kLightest);
  ColorObject.a = 1;
  // Channel 2 gives 0.675, which is stored as 172. Numbers above 3 give 1, stored as 255.
  const float alpha = ChannelMask < kChannels.size() ? kChannels[ChannelMask] : 1;
  const auto byte = [](float part) { return static_cast<std::uint8_t>(std::lround(part * 255)); };
  const Color32 color{byte(ColorObject.r), byte(ColorObject.g), byte(ColorObject.b), byte(alpha)};
  // Other objects may share the mesh and would take on the tint without this copy.
  renderer->mesh = renderer->mesh->Copy();
  renderer->mesh->SetColors(std::vector(static_cast<std::size_t>(renderer->mesh->VertexCount()), color));
}

void RandomMaterial::WhenStarted() {
  if (!targetRenderer || materials.empty()) return;
  const int drawn = Random::Shared().Below(0, static_cast<int>(materials.size()));
  targetRenderer->SetMaterial(materials[static_cast<std::size_t>(drawn)]);
}
