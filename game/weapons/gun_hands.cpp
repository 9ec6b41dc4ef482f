#include "game/weapons/gun_hands.h"

GunHands GunHands::Find(const SceneObject&, const std::string&) {
  return {};
}
bool GunHands::AreSwapped(const std::string& characterName) {
  return characterName == "Character_13" || characterName == "Character_14";
}
GunHalves HalvesOf(const SceneObject&) {
  return {};
}
void PutIntoHands(kv_Gun&, const GunHands&) {}
void HangInto(Ref<SceneObject>, Ref<SceneObject>) {}
void ChangeGunSkin(SceneObject&, const std::string&, const std::string&) {}
