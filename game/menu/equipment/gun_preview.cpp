#include "game/menu/equipment/gun_preview.h"

#include "engine/base/names.h"
#include "engine/picture/renderers.h"
#include "engine/time/time.h"
#include "game/account/catalogue/find_item.h"
#include "game/account/own.h"
#include "game/match/weapons/gun_hands.h"
#include "game/match/weapons/weapon_factory.h"

namespace {

constexpr float kLength = 2;    // metres; the displayed length of a gun that is as long as kRifle
constexpr float kRifle = 1.5f;  // metres; the length of most rifles
// 0: all guns are shown at the same size; 1: all keep their real proportions.
constexpr float kEvenness = 0.3f;
constexpr float kHeightCounts = 2.3f;  // the view is this many times wider than it is high
// A model that is this many times higher than deep must be a blade, which points upwards.
constexpr float kBlade = 1.8f;
constexpr float kDegreesAPixel = 0.5f;  // how far the gun turns while it is dragged
constexpr float kSwingBack = 10;        // share of the remaining rotation per second
constexpr float kAtRest = 0.1f;         // degrees

Bounds ExtentOf(const SceneObject& gun) {
  Vec3 min(kInfinity), max(-kInfinity);
  for (const MeshRenderer* part : gun.GetAllBelow<MeshRenderer>(true)) {
    if (!part->mesh) continue;
    for (const Vec3& vertex : part->mesh->Vertices()) {
      const Vec3 at = gun.ToLocal(part->Owner().ToWorld(vertex));
      min = glm::min(min, at), max = glm::max(max, at);
    }
  }
  return min.x > max.x ? Bounds() : Bounds::Between(min, max);
}

}

void GunPreview::WhenCreated() {
  originalRotation = Owner().LocalRotation();
  LayOut();
}

// The origin of a gun's model is the hand that holds it, and blades point upwards. This centres the model,
// lays it across the view, and enlarges small ones.
void GunPreview::LayOut() {
  const Bounds extent = ExtentOf(Owner());
  const Vec3 size = extent.reach * 2.0f;
  const bool stands = size.y > kBlade * size.z;
  const float high = stands ? size.z : size.y, wide = stands ? size.y : size.z;
  const float length = std::max({size.x, wide, kHeightCounts * high});
  if (length <= 0) return;
  const float scale = kLength / length * std::pow(length / kRifle, kEvenness);
  const Quat turn = stands ? Euler(78, 0, 0) : Euler(-6, 0, 0);
  for (SceneObject* piece : Owner().Children()) {
    piece->SetLocalPose(turn * (piece->LocalPosition() - extent.centre) * scale,
                        turn * piece->LocalRotation());
    piece->SetLocalScale(piece->LocalScale() * scale);
  }
}

void GunPreview::EachFrame() {
  if (AutoRotation) Owner().Turn(rotationVelocity * Time::FrameTime());
}

void GunPreview::UpdateView(int gunId, const SkinDataItem& skin) {
  if (const kv_Gun* gun = WeaponFactory::GunOf(gunId))
    ChangeGunSkin(Owner(), skin.Prefix, std::string(EnumName(gun->typeOfGun)));
}

void GunPreview::UpdateView(int gunId) {
  const auto profile = Own::Profile();
  const auto state = profile ? profile->WeaponOf(gunId) : nullptr;
  if (!state) return;
  if (const auto skin = FindItem<SkinDataItem>(state->SkinUid)) UpdateView(gunId, *skin);
}

GunPreview* DragWeaponPreview::GetPreview() const {
  return preview ? preview->Get<GunPreview>() : nullptr;
}

void DragWeaponPreview::WhenDragged(const PointerEvent& event) {
  dragging = true;
  GunPreview* gun = GetPreview();
  if (!gun) return;
  gun->AutoRotation = false;
  const Vec3 middle = preview->Position();
  preview->TurnAround(middle, kUp, -event.movement.x * kDegreesAPixel);
  preview->TurnAround(middle, kRight, event.movement.y * kDegreesAPixel);
}

void DragWeaponPreview::EachFrame() {
  GunPreview* gun = GetPreview();
  if (dragging || !gun || gun->AutoRotation) return;
  const Quat rest = gun->OriginalRotation(),
             turn = Slerp(preview->LocalRotation(), rest, Time::FrameTime() * kSwingBack);
  gun->AutoRotation = Angle(turn, rest) <= kAtRest;
  preview->SetLocalRotation(gun->AutoRotation ? rest : turn);
}
