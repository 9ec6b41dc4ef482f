// Kits for health and ammunition, placed in a level or dropped from the air. Players take them by touching
// them.
#pragma once

#include "services/rooms/network_component.h"

class AudioClip;
class kv_PlayerDamageManager;

// Removes taken kits in all games. Each scene needs one, with its own NetworkView.
class kv_ItemManager : public NetworkComponent {
 public:
  float TimeToRespawn = 20;                 // seconds until a kit of the level reappears
  std::vector<Ref<SceneObject>> levelKits;  // a kit's id is its index here

  void DisableNew(int id);           // hides one of the level's kits
  void DestroyGO(std::string name);  // destroys a dropped kit; it has the same name in all games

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
  Ref<kv_ItemManager> m_manager;  // found automatically if not set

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
  bool Ready = false;  // already taken
};
