/*
 * Takes a supply kit from a key press to the ground. The key throws a marker, which after its
 * delay raises an event with its position and then disappears. The event is passed on to all
 * games, where each creates its own falling object; on arrival, this leaves the kit and destroys
 * itself. No position is sent during the fall, so the games agree on a kit only through the point
 * of the call.
 */
#include "game/match/weapons/supply_drops.h"

#include "engine/base/text.h"
#include "engine/physics/casts.h"
#include "engine/physics/rigid_body.h"
#include "engine/picture/camera.h"
#include "engine/scene/find.h"
#include "engine/scene/template.h"
#include "engine/sound/audio_source.h"
#include "engine/time/time.h"
#include "engine/ui/canvas.h"
#include "engine/ui/frame_label.h"
#include "game/framework/core/app_controller.h"
#include "game/match/event_handler.h"
#include "game/match/player/player_damage_manager.h"
#include "game/match/weapons/kits.h"
#include "game/match/weapons/pooled.h"

namespace {

// Position relative to the marker, and size, in pixels.
constexpr Vec2 kLabelOffset{7, -7}, kLabelSize{100, 30};
constexpr float kApproach = 2.2f;  // share of the remaining distance per second, at speed 1
constexpr float kArrived = 0.02f;  // metres
constexpr int kShake = 3;

}

// --- calling a kit ---

void kv_InstanceEventKit::EachFrame() {
  if (Input::InPlay::Pressed(MedKitKey)) Drop(MedkitAmount, kv_CallEventKit::KitType::Medit, MedKitMsn);
  if (Input::InPlay::Pressed(AmmoKey)) Drop(AmmoKitAmount, kv_CallEventKit::KitType::Ammo, AmmoKitMsn);
}

// `amount` refers to the caller's own counter, so each marker uses up one kit of that type.
// InstancePoint must be set whenever Kit is.
void kv_InstanceEventKit::Drop(int& amount, kv_CallEventKit::KitType type, const std::string& text) const {
  if (!Kit || amount <= 0) return;
  --amount;
  SceneObject& marker = Instantiate(*Kit, InstancePoint->Position(), kNoTurn);
  if (auto* const call = marker.Get<kv_CallEventKit>()) {
    call->m_type = type;
    call->m_text = text;
  }
  if (auto* const body = marker.Get<RigidBody>()) body->AddForce(Owner().Forward() * ForceImpulse);
  PlayAt(SpawnSound, Owner().Position());
}

void kv_CallEventKit::WhenStarted() {
  if (WaitForCall > 0) {
    StartRoutine(WaitCall(WaitForCall));
  } else {
    CallNow = true;
  }
}
Routine kv_CallEventKit::WaitCall(float seconds) {
  co_await Seconds(seconds);
  CallNow = true;
}

// WhenStarted or WaitCall sets CallNow, and the next physics step consumes it. Position and type
// are read before the marker is destroyed.
void kv_CallEventKit::EachPhysicsStep() {
  if (!std::exchange(CallNow, false)) return;
  if (m_type == KitType::Medit || m_type == KitType::Ammo)
    kv_EventHandler::KitAirEvent(Owner().Position(), static_cast<int>(m_type));
  Destroy(&Owner());
}

void kv_CallEventKit::EachFrame() {
  const Camera* const view = ShowUI ? AppController::Instance()->PlayerCamera() : nullptr;
  if (!view) return;
  const Vec3 at = view->ToScreen(Owner().Position());
  // Points behind the camera have no sensible place on the screen.
  if (at.z <= 0) return;
  // Screen positions count upwards from the bottom, labels downwards from the top. On a screen
  // 1080 pixels high, a marker at (500, 1000) gets its label at (507, 73).
  const Vec2 corner = Vec2(at.x, Screen::Size().y - at.y) + kLabelOffset;
  FrameLabel({corner.x, corner.y, kLabelSize.x, kLabelSize.y}, m_text, Color::White, true);
}

// --- creating the kit ---

void kv_AirInstantiator::WhenEnabled() {
  kv_EventHandler::OnKitAir.Hear(this, &kv_AirInstantiator::SendNewPoint);
}
void kv_AirInstantiator::ListCalls(CallList& calls) {
  calls.Add("SyncKitCall", &kv_AirInstantiator::SyncKitCall);
}

void kv_AirInstantiator::SendNewPoint(Vec3 point, int type) {
  Call(&kv_AirInstantiator::SyncKitCall, To::All, Kept::No, point, type);
}
// Each call creates an object in all games, so the number of calls is limited.
void kv_AirInstantiator::SyncKitCall(Vec3 point, int type, const CallInfo& info) {
  // Calls without a sender share the number 0. The limit is checked last, so calls with an invalid
  // point don't count towards it. A point that isn't finite would keep the drop from ever getting
  // within kArrived of its target.
  const std::string caller = ToText(info.sender ? info.sender->actorNumber : 0);
  if (!m_Instance || !IsFinite(point) || !calls_.Take(caller, Time::RealNow())) return;
  auto* const drop = Instantiate(*m_Instance, Owner().Position(), kNoTurn).Get<kv_AirInstance>();
  if (drop) drop->SepUp(point, m_SpeedIntance, type);
  if (auto* const source = Get<AudioSource>()) source->Play();
}

// --- falling ---

void kv_AirInstance::SepUp(Vec3 point, float speed, int type) {
  m_Position = point;
  m_speed = speed;
  m_type = type;
  InfoRecive = true;
}

// Waits for SepUp, then covers a share of the remaining distance in each frame, so the fall slows
// down towards the end. At speed 1 and 60 frames per second the share is about 0.037, and 100
// metres take almost 4 seconds. The clamps keep a long frame from overshooting the point.
void kv_AirInstance::EachFrame() {
  if (!InfoRecive) return;
  const float share = m_speed * Clamp01(Time::FrameTime() * kApproach);
  Owner().SetLocalPosition(Lerp(Owner().LocalPosition(), m_Position, Clamp01(share)));
  if (Distance(Owner().LocalPosition(), m_Position) <= kArrived) Arrive();
}

void kv_AirInstance::Arrive() {
  LeaveKit();
  if (ImpactEffect) Instantiate(*ImpactEffect, Owner().Position(), kNoTurn);
  PlayAt(ImpactSound, Owner().Position());
  if (!std::exchange(AlredyShake, true)) Shake();
  Destroy(&Owner());
}

// The name is the same in all games, because it contains the position of the call. The player who takes the
// kit sends this name.
void kv_AirInstance::LeaveKit() const {
  // The name uses m_Position and not the object's own position, which may be up to kArrived away
  // from it and depends on each game's frame times. kv_ItemManager::RemoveKit compares the whole
  // name, so a difference would leave the kit lying in some games. Other types leave no kit.
  std::shared_ptr<Template> kit;
  if (Brings(kv_CallEventKit::KitType::Medit)) kit = MedKit;
  if (Brings(kv_CallEventKit::KitType::Ammo)) kit = AmmoKit;
  if (!kit) return;
  Instantiate(*kit, Owner().Position(), kNoTurn).name =
      Join({"Kit", ToText(m_Position.x), ToText(m_Position.y), ToText(m_Position.z)}, " ");
}

void kv_AirInstance::Shake() const {
  std::vector<Ref<Collider>> around;
  Physics::Overlap(Owner().Position(), m_Radius, around);
  for (const Ref<Collider>& one : around) {
    if (auto* const health = one->Owner().GetAbove<kv_PlayerDamageManager>()) health->SendShake(kShake);
  }
}

// --- checking for kits ---

bool IsAmmoCalled() {
  // Looks at each stage in turn: a marker still waiting, a drop still falling, and a box on the
  // ground. Ammunition boxes that belong to the level don't count.
  constexpr auto kAmmo = kv_CallEventKit::KitType::Ammo;
  return std::ranges::any_of(FindAll<kv_CallEventKit>(),
                             [](auto* marker) { return marker->m_type == kAmmo; }) ||
         std::ranges::any_of(FindAll<kv_AirInstance>(), [](auto* drop) { return drop->Brings(kAmmo); }) ||
         std::ranges::any_of(FindAll<kv_AmmoKit>(), [](auto* box) { return box->typekit == Kit::Dropped; });
}
