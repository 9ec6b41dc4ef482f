/*
 * Turns gun ids into templates and gun settings, and keeps what it has loaded. The four getters
 * join a variant's prefix and the id into a key; GetPrefab finds the key's path in a fixed table
 * and loads the resource if it isn't kept yet. GunOf and GetGunByType go a step further and read
 * the kv_Gun of an inactive copy. Clear drops the kept resources, but neither these copies nor the
 * parsed gun settings.
 */
#include "game/backend/catalogue/weapon_factory.h"

#include "engine/base/text.h"
#include "engine/scene/find.h"
#include "engine/storage/picture.h"

namespace {

struct Weapon {
  int gunId;
  // The same in the four variants; just the folder differs.
  const char* templateName;
};
// In the order in which a weapon of some type is looked for.
constexpr std::array<Weapon, 54> kWeapons{{{3, "Grenade"},
                                           {38, "Medikit"},
                                           {4, "KS_Knife_001"},
                                           {12, "KS_Machete_001"},
                                           {24, "KS_Katana_001"},
                                           {0, "KS_Pistols_001"},
                                           {15, "KS_Pistols_002"},
                                           {18, "KS_Pistols_003"},
                                           {1, "KS_Rifle_001"},
                                           {16, "KS_Rifle_002"},
                                           {19, "KS_Rifle_003"},
                                           {2, "KS_ShotGun_001"},
                                           {17, "KS_ShotGun_002"},
                                           {20, "KS_ShotGun_003"},
                                           {8, "Sundral_Knife_001"},
                                           {13, "Sundral_Baton_001"},
                                           {14, "Sundral_Baton_002"},
                                           {5, "Sundral_Pistols_001"},
                                           {9, "Sundral_Pistols_002"},
                                           {11, "Sundral_Pistols_003"},
                                           {6, "Sundral_Rifle_001"},
                                           {10, "Sundral_Rifle_002"},
                                           {7, "Sundral_Rifle_003"},
                                           {34, "QUORL_Knuckles"},
                                           {25, "QUORL_Saw_001"},
                                           {26, "QUORL_Saw_002"},
                                           {27, "QUORL_Saw_003"},
                                           {35, "QUORL_Corran_Blightpaw_001"},
                                           {36, "QUORL_Corran_MechHand_001"},
                                           {37, "QUORL_Corran_SlashyHand_001"},
                                           {21, "QUORL_Grimstave_001"},
                                           {22, "QUORL_Grimstave_002"},
                                           {23, "QUORL_Grimstave_003"},
                                           {44, "QUORL_Grimstave_004"},
                                           {31, "QUORL_Hammer_001"},
                                           {32, "QUORL_Cleaver_001"},
                                           {33, "QUORL_Axe_001"},
                                           {39, "QUORL_Pistols_001"},
                                           {40, "QUORL_Pistols_002"},
                                           {41, "QUORL_Pistols_003"},
                                           {42, "QUORL_Pistols_004"},
                                           {28, "QUORL_Rifle_001"},
                                           {29, "QUORL_Rifle_002"},
                                           {30, "QUORL_Rifle_003"},
                                           {43, "QUORL_Rifle_004"},
                                           {45, "VK_Knife_001"},
                                           {48, "VK_Knife_002"},
                                           {51, "VK_Knife_003"},
                                           {46, "VK_Pistols_001"},
                                           {49, "VK_Pistols_002"},
                                           {52, "VK_Pistols_003"},
                                           {47, "VK_Rifle_001"},
                                           {50, "VK_Rifle_002"},
                                           {53, "VK_Rifle_003"}}};

constexpr const char* kSettings = "gun_settings";
constexpr const char* kPreviewFolder = "Textures/GUI/Images_Items/";

// Template keys and paths, the four variants one after another.
const OrderedMap<std::string, std::string>& Paths() {
  // Built at the first call: 4 variants of 54 weapons and the settings make 217 keys.
  static const OrderedMap<std::string, std::string> paths = [] {
    OrderedMap<std::string, std::string> all;
    for (const auto& [prefix, folder] : std::initializer_list<std::pair<std::string, std::string>>{
             {"gun_", ""}, {"networkgun_", "Network/"}, {"previewgun_", "Preview/"}, {"aigun_", "AI/"}}) {
      for (const Weapon& weapon : kWeapons) {
        // For {19, "KS_Rifle_003"} and "aigun_" the key is "aigun_19" and the path
        // "Prefabs/Weapons/AI/KS_Rifle_003".
        all.Set(prefix + std::to_string(weapon.gunId), "Prefabs/Weapons/" + folder + weapon.templateName);
      }
    }
    all.Set(kSettings, "Configs/Weapons");
    return all;
  }();
  return paths;
}

// Holds both the table's keys and the names of preview pictures, so what comes out has to be cast
// to the kind that is wanted.
std::unordered_map<std::string, std::shared_ptr<Resource>> loaded;
// Empty until the packaged list has been read successfully.
std::optional<std::vector<std::shared_ptr<GunInitSettings>>> settings;

// A hidden copy that tells what a template makes. It is kept, since a weapon is a lot to build.
kv_Gun* SpecimenOf(const std::string& key, const Template& gun) {
  static Ref<SceneObject> shelf;
  if (!shelf) {
    shelf = &Create("Weapon specimens");
    // Switched off before the first copy is put under it, so that no copy becomes active, not even
    // for a moment.
    shelf->SetActive(false);
    KeepAcrossScenes(*shelf);
  }
  SceneObject* copy = shelf->FindChild(key);
  if (!copy) {
    copy = &Instantiate(gun, shelf.Get());
    // The next call finds the copy by this name; without it, each call would build another one.
    copy->name = key;
  }
  return copy->Get<kv_Gun>();
}

// An unknown id and a resource that isn't a template both come out as null.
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

// A missing resource is looked for again the next time.
std::shared_ptr<Resource> WeaponFactory::GetPrefab(const std::string& key) {
  // Nothing outside the table is loaded here: id -1 makes "gun_-1", which is logged and gives
  // null.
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
  // The same key as in GetGunByType, so both share one specimen.
  return gun ? SpecimenOf("gun_" + std::to_string(GunID), *gun) : nullptr;
}

std::string WeaponFactory::GetTemplateName(int GunID) {
  const auto found = std::find_if(kWeapons.begin(), kWeapons.end(),
                                  [GunID](const Weapon& weapon) { return weapon.gunId == GunID; });
  return found == kWeapons.end() ? std::string() : found->templateName;
}

kv_Gun* WeaponFactory::GetGunByType(kv_Gun::weaponType type) {
  // Goes in the table's order, so the "gun_" templates are tried before the other variants.
  // Templates passed on the way are loaded and copied too, which makes a first search slow, and
  // one for a type that no weapon has goes through them all. The settings' entry fails the cast
  // and is skipped.
  for (const auto& [key, path] : Paths()) {
    const auto gun = std::dynamic_pointer_cast<Template>(GetPrefab(key));
    kv_Gun* const specimen = gun ? SpecimenOf(key, *gun) : nullptr;
    if (specimen && specimen->typeOfGun == type) return specimen;
  }
  return nullptr;
}

std::optional<std::vector<std::shared_ptr<GunInitSettings>>> WeaponFactory::GetGunSettings() {
  if (!settings) {
    const auto text = std::dynamic_pointer_cast<TextResource>(GetPrefab(kSettings));
    // A missing or unreadable list leaves this empty, so the next call tries again.
    if (text) settings = ReadJson<std::vector<std::shared_ptr<GunInitSettings>>>(text->text, text->Path());
  }
  // The vector is a copy but its entries are shared: a change to one of them shows for later
  // callers, too.
  return settings;
}

// Keys come from other players, too: only those of pictures that exist are kept.
std::shared_ptr<Sprite> WeaponFactory::GetPreviewGunSprite(const std::string& key) {
  if (key.empty()) {
    Log::Write("Key can not be null");
    return nullptr;
  }
  // A key that belongs to a template fails this cast and gives null.
  if (const auto found = loaded.find(key); found != loaded.end())
    return std::dynamic_pointer_cast<Sprite>(found->second);
  auto sprite = Resources::Load<Sprite>(kPreviewFolder + key);
  if (sprite) loaded[key] = sprite;
  return sprite;
}

void WeaponFactory::Clear() {
  // Resources that a caller still holds live on; the next request loads them anew.
  loaded.clear();
}
