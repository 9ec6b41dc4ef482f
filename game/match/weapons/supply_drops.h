// Kits that are dropped from the air. Players call them with a marker, and all games show them falling.
#pragma once

#include "engine/input/input.h"
#include "engine/net/rate_limit.h"
#include "services/rooms/network_component.h"

class AudioClip;
class Template;

// A marker on the ground. Calls a kit to its position, then destroys itself.
class kv_CallEventKit : public Component {
 public:
  enum class KitType { Medit, Ammo };

  float WaitForCall = 3;  // seconds until it calls the kit
  bool ShowUI = true;     // displays m_text next to the marker
  std::string m_text = "Kit";
  KitType m_type = KitType::Medit;

 protected:
  void WhenStarted() override;
  void EachPhysicsStep() override;
  void EachFrame() override;

 private:
  Routine WaitCall(float seconds);
  bool CallNow = false;
};

// Creates markers when the player presses a key.
class kv_InstanceEventKit : public Component {
 public:
  // Set by the template.
  Key MedKitKey = Key::H, AmmoKey = Key::J;
  std::shared_ptr<Template> Kit;  // contains a kv_CallEventKit
  Ref<SceneObject> InstancePoint;
  std::shared_ptr<AudioClip> SpawnSound;
  int MedkitAmount = 3, AmmoKitAmount = 3;
  float ForceImpulse = 500;
  std::string MedKitMsn = "Medkit", AmmoKitMsn = "AmmoKit";

 protected:
  void EachFrame() override;

 private:
  void Drop(int& amount, kv_CallEventKit::KitType type, const std::string& text) const;
};

// Creates the falling kits in all games. Each scene needs one; kits start from its position.
class kv_AirInstantiator : public NetworkComponent {
 public:
  std::shared_ptr<Template> m_Instance;  // contains a kv_AirInstance
  float m_SpeedIntance = 100;

 protected:
  void WhenEnabled() override;
  void ListCalls(CallList& calls) override;

 private:
  void SendNewPoint(Vec3 point, int type);
  void SyncKitCall(Vec3 point, int type, const CallInfo& info);

  RateLimit calls_{12, 24};  // limits the calls of each player, who can call six kits per life
};

// A falling kit.
class kv_AirInstance : public Component {
 public:
  // Set by the template.
  std::shared_ptr<Template> MedKit, AmmoKit, ImpactEffect;
  std::shared_ptr<AudioClip> ImpactSound;
  float m_Radius = 7;  // metres within which the camera shakes when it lands

  void SepUp(Vec3 point, float speed, int type);  // type: a kv_CallEventKit::KitType
  bool Brings(kv_CallEventKit::KitType type) const { return m_type == static_cast<int>(type); }

 protected:
  void EachFrame() override;

 private:
  void Arrive();
  void LeaveKit() const;
  void Shake() const;

  Vec3 m_Position{0};
  float m_speed = 100;
  int m_type = 0;
  bool InfoRecive = false, AlredyShake = false;
};

bool IsAmmoCalled();  // an ammunition kit has been called, is falling, or is on the ground
