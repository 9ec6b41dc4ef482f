#include "game/match/weapons/kits.h"

#include "engine/physics/colliders.h"
#include "engine/picture/renderers.h"
#include "engine/scene/find.h"
#include "engine/time/time.h"
#include "game/match/event_handler.h"
#include "game/match/player/player_damage_manager.h"
#include "game/match/weapons/pooled.h"

namespace {

constexpr float kTakenWithin = 0.2f, kRises = 3;  // seconds; metres per second

// The shape of a kit that has just been taken: it rises and shrinks, instead of vanishing before the player's
// eyes.
class TakenKit : public Component {
 private:
  void EachFrame() override {
    left_ -= Time::FrameTime() / kTakenWithin;
    if (left_ <= 0) return Destroy(&Owner());
    Owner().SetLocalScale(Vec3(left_));
    Owner().SetPosition(Owner().Position() + kUp * kRises * Time::FrameTime());
  }
  float left_ = 1;
};

void ShowTaken(const SceneObject& kit) {
  SceneObject& shape = Create("TakenKit");
  shape.SetPose(kit.Position(), kit.Rotation());
  for (const MeshRenderer* const part : kit.GetAllBelow<MeshRenderer>()) {
    SceneObject& copied = shape.AddChild(part->Owner().name);
    copied.SetPose(part->Owner().Position(), part->Owner().Rotation());
    auto& copy = copied.Add<MeshRenderer>();
    copy.mesh = part->mesh;
    copy.SetMaterials(part->SharedMaterials());
  }
  shape.Add<TakenKit>();
}

}

// --- in all games ---

void kv_ItemManager::ListCalls(CallList& calls) {
  calls.Add("HideKit", &kv_ItemManager::HideKit);
  calls.Add("RemoveKit", &kv_ItemManager::RemoveKit);
}

void kv_ItemManager::DisableNew(int id) {
  Call(&kv_ItemManager::HideKit, To::All, Kept::No, id);
}
void kv_ItemManager::DestroyGO(std::string name) {
  Call(&kv_ItemManager::RemoveKit, To::All, Kept::No, name);
}

void kv_ItemManager::HideKit(int id) {
  if (id < 0 || id >= std::ssize(levelKits) || !levelKits[id] || !levelKits[id]->ActiveSelf()) return;
  ShowTaken(*levelKits[id]);
  levelKits[id]->SetActive(false);
  StartRoutine(Respawn(levelKits[id]));
}
Routine kv_ItemManager::Respawn(Ref<SceneObject> kit) {
  co_await Seconds(TimeToRespawn);
  if (kit) kit->SetActive(true);
}

// Only destroys dropped kits: the name comes from another game, which must not be able to destroy anything
// else.
void kv_ItemManager::RemoveKit(std::string name) {
  for (Kit* const kit : FindAll<Kit>()) {
    if (kit->typekit != Kit::Dropped || kit->Owner().name != name) continue;
    ShowTaken(kit->Owner());
    Destroy(&kit->Owner());
  }
}

// --- the kits ---

void Kit::WhenCreated() {
  if (!m_manager) m_manager = Find<kv_ItemManager>();
}

void Kit::GoAway() const {
  if (!m_manager) return;
  if (typekit == OfLevel) m_manager->DisableNew(m_id);
  if (typekit == Dropped) m_manager->DestroyGO(Owner().name);
}

void kv_MedicalKit::WhenTriggerEntered(Collider& other) {
  if (other.Owner().tag == "Player") StartRoutine(Serve(other.Owner().Root().Get<kv_PlayerDamageManager>()));
}
void kv_MedicalKit::WhenTriggerLeft(Collider& other) {
  if (other.Owner().tag == "Player") StopRoutines();
}

// Players with full health don't take the kit. If they lose health while touching it, they take it then.
Routine kv_MedicalKit::Serve(Ref<kv_PlayerDamageManager> visitor) {
  co_await Until([visitor] { return !visitor || visitor->health < visitor->maxHealth; });
  if (!visitor || visitor->IsDead()) co_return;
  kv_EventHandler::PickUpEvent(m_amount);  // kv_PlayerDamageManager hears it, and heals the player
  GoAway();
}

void kv_AmmoKit::WhenTriggerEntered(Collider& other) {
  if (other.Owner().tag != "Player" || std::exchange(Ready, true)) return;
  kv_EventHandler::OnAmmo(m_amount);
  PlayAt(PickSound, Owner().Position());
  GoAway();
}
