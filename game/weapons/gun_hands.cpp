/*
 * Dresses a weapon in another skin by working out each material's name and loading it from the
 * weapon type's folder, and tells which characters hold their gun in the other hand.
 */
#include "game/weapons/gun_hands.h"

#include "engine/base/text.h"
#include "engine/picture/renderers.h"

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

bool ChangeGunSkin(SceneObject& model, const std::string& skinPrefix, const std::string& weaponType) {
  const auto renderers = model.GetAllBelow<MeshRenderer>(true);
  for (MeshRenderer* const renderer : renderers) {
    const auto worn = renderer->SharedMaterial();
    if (!worn) continue;
    std::string name = Replace(worn->Name(), Material::kCopyMark, "");
    // Cuts the old skin's ending before adding the new one: "rifle_skin2" with "_skin5" becomes
    // "rifle_skin5". A name without "_skin" is kept whole, as find then gives npos.
    name = name.substr(0, name.find("_skin")) + skinPrefix;
    const auto skin = Resources::Load<Material>("Materials/Weapons/" + weaponType + "/" + name);
    // Without such a material the renderer keeps the one it wears, and the result is still true.
    if (skin) renderer->SetMaterial(skin);
  }
  return !renderers.empty();
}
