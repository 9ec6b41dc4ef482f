// Kits from the air: a dropped marker calls one, and everybody sees it come down.
#pragma once

#include "engine/input/input.h"
#include "engine/net/rate_limit.h"
#include "services/rooms/network_component.h"

class AudioClip;
class Template;

// A marker. It calls a kit to where it lies, and is gone.
class kv_CallEventKit : public Component {
 public:
  enum class KitType { Medit, Ammo };

  float WaitForCall = 3;  // seconds
  bool ShowUI = true;     // its text is seen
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

// Drops markers at the press of a key.
class kv_InstanceEventKit : public Component {
 public:
  // Set by the template.
  Key MedKitKey = Key::H, AmmoKey = Key::J;
  std::shared_ptr<Template> Kit;  // with a kv_CallEventKit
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

// Sends the kits that are called anywhere. One for each scene; they start from its place.
class kv_AirInstantiator : public NetworkComponent {
 public:
  std::shared_ptr<Template> m_Instance;  // with a kv_AirInstance
  float m_SpeedIntance = 100;

 protected:
  void WhenEnabled() override;
  void ListCalls(CallList& calls) override;

 private:
  void SendNewPoint(Vec3 point, int type);
  void SyncKitCall(Vec3 point, int type, const CallInfo& info);

  RateLimit calls_{12, 24};  // of each player, who has six kits in a life
};

// A kit on its way down.
class kv_AirInstance : public Component {
 public:
  // Set by the template.
  std::shared_ptr<Template> MedKit, AmmoKit, ImpactEffect;
  std::shared_ptr<AudioClip> ImpactSound;
  float m_Radius = 7;  // metres in which its landing is felt

  void SepUp(Vec3 point, float speed, int type);  // a kv_CallEventKit::KitType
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

bool IsAmmoCalled();  // a box is on its way, or lies there
