// Kits that lie in a level or were dropped into it: who touches one takes it.
#pragma once

#include "services/rooms/network_component.h"

class AudioClip;

// Takes kits out of play for everybody. One for each scene, with a view of its own.
class kv_ItemManager : public NetworkComponent {
 public:
  float TimeToRespawn = 20;  // seconds until a level's kit is back

  void DisableNew(int id);           // one of the level's
  void DestroyGO(std::string name);  // a dropped one; it is called the same everywhere

 protected:
  void ListCalls(CallList& calls) override;
};

class kv_MedicalKit : public Component {
 public:
  enum Kind { OfLevel = 1, Dropped = 2 };

  float m_amount = 0;  // health
  int m_id = 0;
  int typekit = OfLevel;
  Ref<kv_ItemManager> m_manager;

 protected:
  void WhenTriggerEntered(Collider& other) override;

 private:
  bool Alredy = false;  // taken
};

class kv_AmmoKit : public Component {
 public:
  int m_amount = 0;  // clips
  int m_id = 0;
  int typekit = kv_MedicalKit::OfLevel;
  std::shared_ptr<AudioClip> PickSound;
  Ref<kv_ItemManager> m_manager;

 protected:
  void WhenTriggerEntered(Collider& other) override;

 private:
  bool Ready = false;  // taken
};
