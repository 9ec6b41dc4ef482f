// Kits that lie in a level or were dropped into it: who touches one takes it.
#pragma once

#include "services/rooms/network_component.h"

class AudioClip;
class kv_PlayerDamageManager;

// Takes kits out of play for everybody. One for each scene, with a view of its own.
class kv_ItemManager : public NetworkComponent {
 public:
  float TimeToRespawn = 20;                 // seconds until a level's kit is back
  std::vector<Ref<SceneObject>> levelKits;  // a kit's id is its place

  void DisableNew(int id);           // one of the level's
  void DestroyGO(std::string name);  // a dropped one; it is called the same everywhere

 protected:
  void ListCalls(CallList& calls) override;

 private:
  void HideKit(int id);
  void RemoveKit(std::string name);
  Routine Respawn(Ref<SceneObject> kit);
};

class Kit : public Component {
 public:
  enum Kind { OfLevel = 1, Dropped = 2 };

  int m_id = 0;
  int typekit = OfLevel;
  Ref<kv_ItemManager> m_manager;  // the scene's

 protected:
  void WhenCreated() override;
  void GoAway() const;
};

class kv_MedicalKit : public Kit {
 public:
  float m_amount = 0;  // health

 protected:
  void WhenTriggerEntered(Collider& other) override;
  void WhenTriggerLeft(Collider& other) override;

 private:
  Routine Serve(Ref<kv_PlayerDamageManager> visitor);
};

class kv_AmmoKit : public Kit {
 public:
  int m_amount = 0;  // clips
  std::shared_ptr<AudioClip> PickSound;

 protected:
  void WhenEnabled() override { Ready = false; }
  void WhenTriggerEntered(Collider& other) override;

 private:
  bool Ready = false;  // taken
};
