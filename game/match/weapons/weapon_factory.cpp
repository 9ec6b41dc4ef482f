/*
 * Finds weapon templates by a text key made of a variant's prefix and a gun ID. A table built once
 * from the packaged weapon list turns the key into a path, and GetPrefab loads the resource and
 * keeps it. Callers who need a weapon's values get them from an inactive copy, which is built on
 * first use and shared by later calls.
 */
#include "game/match/weapons/weapon_factory.h"

#include "engine/base/text.h"
#include "engine/scene/find.h"
#include "engine/storage/json_kind.h"
#include "engine/storage/picture.h"

namespace {

constexpr const char* kSettings = "gun_settings";
constexpr const char* kSettingsPath = "Configs/Weapons";

struct Weapon {
  int GunID = -1;
  std::string Template;  // "KS_Rifle_001"
  FIELDS(Weapon, GunID, Template)
};

// A missing file gives an empty list; then kSettings is the only key in Paths().
std::vector<Weapon> ReadWeapons() {
  return Resources::ReadFile<std::vector<Weapon>>(kSettingsPath).value_or(std::vector<Weapon>());
}

// The keys and paths of the templates, grouped by variant. GetGunByType searches them in this order.
const OrderedMap<std::string, std::string>& Paths() {
  static const OrderedMap<std::string, std::string> paths = [] {
    OrderedMap<std::string, std::string> all;
    const auto weapons = ReadWeapons();
    for (const auto& [prefix, folder] : std::initializer_list<std::pair<std::string, std::string>>{
             {"gun_", ""}, {"networkgun_", "Network/"}, {"previewgun_", "Preview/"}, {"aigun_", "AI/"}}) {
      // For example, GunID 7 with Template "KS_Rifle_001" gives the key "networkgun_7" and the
      // path "Prefabs/Weapons/Network/KS_Rifle_001".
      for (const Weapon& weapon : weapons)
        all.Set(prefix + std::to_string(weapon.GunID), "Prefabs/Weapons/" + folder + weapon.Template);
    }
    all.Set(kSettings, kSettingsPath);
    return all;
  }();
  return paths;
}

std::unordered_map<std::string, std::shared_ptr<Resource>> loaded;
std::optional<std::vector<std::shared_ptr<GunInitSettings>>> settings;

// An inactive copy of a template's weapon, for reading its values. It is kept, because building a weapon
// takes a long time.
kv_Gun* SpecimenOf(const std::string& key, const Template& gun) {
  static Ref<SceneObject> shelf;
  if (!shelf) {
    shelf = &Create("Weapon specimens");
    // Copies are placed below this inactive object, so it must be inactive before the first one is
    // made.
    shelf->SetActive(false);
    KeepAcrossScenes(*shelf);
  }
  SceneObject* copy = shelf->FindChild(key);
  if (!copy) {
    copy = &Instantiate(gun, shelf.Get());
    // The name is what FindChild looks for on the next call; without it, each call would build
    // another copy.
    copy->name = key;
  }
  return copy->Get<kv_Gun>();
}

// Gives null if nothing was loaded, and also if the resource is not a Template.
std::shared_ptr<Template> TemplateOf(const char* prefix, int gunId) {
  return std::dynamic_pointer_cast<Template>(WeaponFactory::GetPrefab(prefix + std::to_string(gunId)));
}

}

std::shared_ptr<Template> WeaponFactory::GetGun(int GunID) {
  return TemplateOf("gun_", GunID);
}
std::shared_ptr<Template> WeaponFactory::GetNetworkGun(int GunID) {
  return TemplateOf("networkgun_", GunID);
}
std::shared_ptr<Template> WeaponFactory::GetPreviewGun(int GunID) {
  return TemplateOf("previewgun_", GunID);
}
std::shared_ptr<Template> WeaponFactory::GetAIGun(int GunID) {
  return TemplateOf("aigun_", GunID);
}

// The next call looks for missing resources again.
std::shared_ptr<Resource> WeaponFactory::GetPrefab(const std::string& key) {
  const std::string* path = Paths().Find(key);
  if (!path) {
    Log::Write(Format("UnitFactory does not have string key {0}", key));
    return nullptr;
  }
  if (const auto found = loaded.find(key); found != loaded.end()) return found->second;
  auto resource = Resources::LoadAny(*path);
  if (resource) loaded[key] = resource;
  return resource;
}

kv_Gun* WeaponFactory::GunOf(int GunID) {
  const auto gun = GetGun(GunID);
  return gun ? SpecimenOf("gun_" + std::to_string(GunID), *gun) : nullptr;
}

// Loads templates and builds copies until one matches, so the first call may be slow. First-person
// guns come first in Paths(), so they are preferred to the other variants.
kv_Gun* WeaponFactory::GetGunByType(kv_Gun::weaponType type) {
  for (const auto& [key, path] : Paths()) {
    // The entry for kSettings is read as a TextResource, not a Template, so the cast gives null
    // and the loop passes over it.
    const auto gun = std::dynamic_pointer_cast<Template>(GetPrefab(key));
    kv_Gun* const specimen = gun ? SpecimenOf(key, *gun) : nullptr;
    if (specimen && specimen->typeOfGun == type) return specimen;
  }
  return nullptr;
}

std::optional<std::vector<std::shared_ptr<GunInitSettings>>> WeaponFactory::GetGunSettings() {
  // The list is parsed once. If the resource is missing, the next call tries again. Callers get a
  // copy of the list, but share the GunInitSettings objects in it.
  if (!settings) {
    const auto text = std::dynamic_pointer_cast<TextResource>(GetPrefab(kSettings));
    if (text) settings = ReadJson<std::vector<std::shared_ptr<GunInitSettings>>>(text->text, text->Path());
  }
  return settings;
}

// Drops only the loaded resources. The path table, the parsed settings and the copies on the shelf
// remain.
void WeaponFactory::Clear() {
  loaded.clear();
}
