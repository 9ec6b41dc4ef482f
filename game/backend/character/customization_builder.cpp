// Puts a character together from the set that it wears.
#include "engine/base/text.h"
#include "engine/scene/find.h"
#include "engine/storage/picture.h"
#include "game/backend/account/playfab_manager.h"
#include "game/backend/character/customization.h"
#include "game/backend/character/customization_factory.h"
#include "game/scene/skinned_mesh_manager.h"

namespace {

// The template and material folders end in a slash because the rest of the path is joined on
// directly. The mesh folder has none, since PutMesh puts in the slashes itself.
constexpr const char* kTemplates = "Prefabs/Character/";
constexpr const char* kMaterials = "Materials/Character/Customization/";
constexpr const char* kMeshes = "Models/Character/Customization";
// Used in two places: to find the character's id among a look's active items, and to recognise
// earlier models in a container.
constexpr const char* kCharacterPrefix = "Character_";
// Followed by the loadout's index, so loadout 1 owns the set "custom1". Setup, Keep and FillSets
// must build the name in the same way.
constexpr const char* kLoadoutSet = "custom";
constexpr const char* kPreviewSet = "preview";

bool Contains(std::string_view text, std::string_view part) {
  return text.find(part) != text.npos;
}

// The first match wins. The pointer leads into the given vector, so it holds only until that
// vector changes; null means no match.
const std::string* FindWith(const std::vector<std::string>& ids, std::string_view part) {
  const auto found =
      std::find_if(ids.begin(), ids.end(), [part](const std::string& id) { return Contains(id, part); });
  return found == ids.end() ? nullptr : &*found;
}

// An entry of the same key is replaced, so whatever is merged last wins.
template <class Map>
void Merge(Map& into, const Map& from) {
  // NamedSet merges a character into itself. Without this check the loop would write to the map
  // that it walks through.
  if (&into == &from) return;
  for (const auto& [key, value] : from) into.Set(key, value);
}

// The skin replaces the end of each skinnable material: ".../m_Customization_Set1_skin0" → "..._skin3".
void ApplySkin(const std::vector<std::shared_ptr<SkinDataItem>>& skins, const BodyPartItem& item,
               CustomizationSet& set, const char* skinMark) {
  const std::string* skinId = FindWith(set.ActiveItems, skinMark);
  // A skin counts only if the worn piece lists it, so one left over from another piece changes
  // nothing.
  if (!skinId || std::find(item.Skins.begin(), item.Skins.end(), *skinId) == item.Skins.end()) return;
  const auto skin =
      std::find_if(skins.begin(), skins.end(), [&](const auto& one) { return one->Uid == *skinId; });
  if (skin == skins.end()) return;
  for (const auto& [name, object] : item.Objects) {
    // The change goes into the set's copy of the object, which MergeObjects has just merged in;
    // the catalogue's item keeps its own materials. A name without "_skin" is kept whole and gets
    // the suffix added.
    for (std::string& material : set.Objects[name].Materials) {
      if (Contains(material, "m_Customization_Set"))
        material = material.substr(0, material.find("_skin")) + (*skin)->Prefix;
    }
  }
}

// Takes from one body part the items that the set has active. An item's objects must be merged
// before its skin is applied, because the skin rewrites the materials in the set.
void MergeObjects(const std::vector<std::shared_ptr<SkinDataItem>>& skins,
                  const CustomizationCharacter::BodyPart& part, CustomizationSet& set) {
  for (const auto& item : part.Items) {
    if (std::find(set.ActiveItems.begin(), set.ActiveItems.end(), item->Uid) == set.ActiveItems.end())
      continue;
    Merge(set.Objects, item->Objects);
    if (Contains(item->Uid, "BodyArmor::")) {
      ApplySkin(skins, *item, set, "::BodySkin::");
    } else if (Contains(item->Uid, "LegsArmor::")) {
      ApplySkin(skins, *item, set, "::LegsSkin::");
    }
    Merge(set.Tattoos, item->Tattoos);
  }
}

// The character's own objects come first and the parts follow in the listed order, so a worn piece
// replaces the bare body's object of the same name.
void MergeCharacter(const std::vector<std::shared_ptr<SkinDataItem>>& skins,
                    const CustomizationCharacter& character, CustomizationSet& set) {
  Merge(set.Objects, character.Objects);
  Merge(set.Tattoos, character.Tattoos);
  for (const auto* part : {&character.Hair, &character.Beard, &character.Accessories, &character.BodyArmor,
                           &character.LegsArmor}) {
    MergeObjects(skins, *part, set);
  }
}

// The first folder of a material that belongs to neither this set nor "#": other sets lend their materials.
std::string ForeignPrefix(const CustomizationSet& set) {
  for (const auto& [name, object] : set.Objects) {
    for (const std::string& material : object.Materials) {
      // A material without a slash counts as a folder as a whole.
      const std::string folder = material.substr(0, material.find('/'));
      if (folder != set.Name && folder != "#") return folder;
    }
  }
  return {};
}

// Reads one pixel of the gradient's first row, four bytes each. The factor is clamped and scaled
// to the last column: with a width of 256, 0.5 gives 127.5 and so column 127, and 1 gives 255,
// still inside the row. Without a gradient the colour is white.
Color ColorAt(const std::shared_ptr<Texture>& gradient, float value) {
  if (!gradient || gradient->Width() == 0) return Color::White;
  const int last = gradient->Width() - 1;
  const int x = static_cast<int>(static_cast<float>(last) * std::clamp(value, 0.0f, 1.0f));
  const std::uint8_t* pixel = &gradient->Pixels()[static_cast<std::size_t>(x) * 4];
  return {pixel[0] / 255.0f, pixel[1] / 255.0f, pixel[2] / 255.0f, pixel[3] / 255.0f};
}

void DestroyCharacters(SceneObject& container) {
  // Walks over a copy of the list, since taking a child from its parent changes the list itself.
  for (SceneObject* child : std::vector(container.Children())) {
    if (!Contains(child->name, kCharacterPrefix)) continue;
    child->SetParent(nullptr);
    Destroy(child);
  }
}

}

Color Customization::GetHairColor(float value) const {
  return ColorAt(hairGradient, value);
}
Color Customization::GetBeardColor(float value) const {
  return ColorAt(beardGradient, value);
}

void Customization::WhenEnabled() {
  if (playerSettingsStorage) playerSettingsStorage->OnDataLoaded.Add(this, &Customization::OnDataLoaded);
}

void Customization::WhenDisabled() {
  if (playerSettingsStorage) playerSettingsStorage->OnDataLoaded.Remove(this, &Customization::OnDataLoaded);
}

// A new profile may change a set without changing its name, hence the forced update. A preview is
// left as it is, because it shows a look of its own choice.
void Customization::OnDataLoaded(const std::shared_ptr<PlayerSettingsData>&) {
  if (currentSetName != kPreviewSet) Setup(CurrentLoadoutSet(), true, false, false);
}

std::string Customization::CurrentLoadoutSet() const {
  const auto settings = PlayFabManager::Instance()->PlayerSettings();
  // A negative index turns into a huge number here, so the one comparison with the size below
  // refuses it too.
  const auto index = settings ? static_cast<std::size_t>(settings->CurrentLoadout) : 0;
  return settings && index < settings->Loadouts.size() ? settings->Loadouts[index]->CustomizationSet
                                                       : std::string();
}

std::string Customization::StringifyCurrentSet() {
  const auto set = Sets.Get(currentSetName);
  return set ? StringifySet(*set) : std::string();
}

// Does nothing without a profile, with a loadout index out of range or with a name that Sets
// doesn't hold.
void Customization::ChangeSet(const std::string& setName, bool updateNetwork) {
  const auto settings = PlayFabManager::Instance()->PlayerSettings();
  const auto index = settings ? static_cast<std::size_t>(settings->CurrentLoadout) : 0;
  if (!settings || index >= settings->Loadouts.size() || !Sets.Contains(setName)) return;
  // Must come before the next line: StringifyCurrentSet looks up the set by this name.
  currentSetName = setName;
  settings->Loadouts[index]->CustomizationSet = StringifyCurrentSet();
  PlayFabManager::Instance()->SetUserData("Loadouts", JsonText(settings->Loadouts), updateNetwork);
}

// --- choosing what to show ---

void Customization::Setup(const std::string& wanted, bool updateAnyway, bool network, bool AI) {
  if (!PlayFabManager::IsAlive() || !PlayFabManager::Instance()->PlayerSettings()) return;
  const auto look = DeserializeSet(wanted);
  const int loadout = PlayFabManager::Instance()->PlayerSettings()->CurrentLoadout;
  // A local look is filed under its loadout, so with loadout 1 it becomes "custom1". A look from
  // the network keeps its whole text as its name, and a text that is no look is a set's name
  // already.
  const std::string setName = look && !network ? kLoadoutSet + std::to_string(loadout) : wanted;
  // The flag matters for the first call: currentSetName starts with a default name, and asking for
  // just that one would otherwise show nothing.
  if (setuped && setName == currentSetName && !updateAnyway) return;
  setuped = true;
  if (Sets.Empty()) FillSets();
  // Needed before a set is built, as merging the armour looks up its skins here. A failure is only
  // logged and the character is still put together.
  if (!PlayFabManager::Instance()->TryGetItemInitSettings("Skin", skinItems)) {
    Log::Warning("Customization.Setup() can't load skinItems");
  }
  // A look whose character the catalogue doesn't know falls back to the set stored under the same
  // name.
  auto set = look ? SetOfLook(*look, setName, network, AI) : nullptr;
  if (!set) set = NamedSet(setName);
  if (set) Show(*set, network);
}

// The look of a catalogue character, or none when the catalogue doesn't know him.
std::shared_ptr<CustomizationSet> Customization::SetOfLook(const BaseCustomizationSet& look,
                                                           const std::string& setName, bool network,
                                                           bool AI) {
  auto set = std::make_shared<CustomizationSet>();
  look.CopyTo(*set);
  // The armour has to be in the active items before MergeCharacter, which picks the pieces by
  // them. Looks from the network keep the armour that they came with.
  if (!network) ApplyLoadoutArmorSet(set->ActiveItems);
  const auto character = CharacterOf(*set);
  if (!character) return nullptr;
  // Material paths start with the set's name, so it must be the character's id and not the name
  // that the set is filed under.
  set->Name = character->Uid;
  MergeCharacter(skinItems, *character, *set);
  Keep(set, setName, network, AI);
  return set;
}

// Decides where a built look is remembered. A local one replaces the set of its name; failing
// that, a bot's goes into "custom0" if there is one; any other network look leaves only its name.
// In the remaining case nothing is stored, but SetOfLook still returns the set to be shown.
void Customization::Keep(const std::shared_ptr<CustomizationSet>& set, const std::string& setName,
                         bool network, bool AI) {
  const std::string first = std::string(kLoadoutSet) + "0";
  if (!network && Sets.Contains(setName)) {
    currentSetName = setName;
    Sets.Set(setName, set);
  } else if (AI && Sets.Contains(first)) {
    currentSetName = first;
    Sets.Set(first, set);
  } else if (network) {
    currentSetName = setName;
  }
}

std::shared_ptr<CustomizationSet> Customization::NamedSet(const std::string& setName) {
  const auto set = Sets.Get(setName);
  if (!set) {
    Log::Warning("Customization.Setup() unknow setName = " + setName);
    return nullptr;
  }
  currentSetName = setName;
  // A set without active items names no character to build, so the tutorial's character stands in,
  // while currentSetName stays the one asked for.
  if (set->ActiveItems.empty()) {
    const auto catalogue = CharacterData();
    return catalogue ? catalogue->TutorCharacter : nullptr;
  }
  // A catalogue character is a set as well, so source and target are the same object. Its own
  // objects are skipped by Merge, and the parts' active items are added to it.
  if (const auto character = std::dynamic_pointer_cast<CustomizationCharacter>(set)) {
    MergeCharacter(skinItems, *character, *character);
  }
  return set;
}

// Gives each loadout a set to be filed under; Keep stores a local look only under a name that
// exists here.
void Customization::FillSets() {
  if (const auto settings = PlayFabManager::Instance()->PlayerSettings()) {
    for (std::size_t i = 0; i < settings->Loadouts.size(); ++i) {
      const std::string name = kLoadoutSet + std::to_string(i);
      if (!Sets.Contains(name)) Sets.Set(name, std::make_shared<CustomizationSet>(name));
    }
  }
}

// --- models ---

void Customization::Show(CustomizationSet& set, bool network) {
  if (!networkModelContainer) networkModelContainer = &Owner();
  const std::string* character = FindWith(set.ActiveItems, kCharacterPrefix);
  const std::string& name = character ? *character : set.Name;
  if (name != currentCharacterName) {
    // Set before LoadCharacter, which builds the template's path and the model's name from it.
    // Listeners hear of the change only once the new model is in place.
    currentCharacterName = name;
    LoadCharacter();
    OnCharacterChanged.Raise(name);
  }
  const auto firstChild = [](const Ref<SceneObject>& container) {
    return container && !container->Children().empty() ? container->Children().front() : nullptr;
  };
  // Without a loaded model, one that already stands in the container is dressed.
  if (!networkModel) networkModel = firstChild(networkModelContainer);
  if (!localModel) localModel = firstChild(localModelContainer);
  const std::string foreign = ForeignPrefix(set);
  for (const auto& [objectName, object] : set.Objects) Dress(set, objectName, object, foreign, network);
}

// Each old model goes only after its replacement's template was found, so a missing template
// leaves the previous model standing. Body and arms are handled apart, and either may be missing.
void Customization::LoadCharacter() {
  if (const auto body = LoadTemplate("_Network")) {
    DestroyCharacters(*networkModelContainer);
    networkModel = &Instantiate(*body, networkModelContainer.Get());
    networkModel->name = currentCharacterName;
    if (isPreview) PreparePreview();
  }
  const auto arms = localModelContainer ? LoadTemplate("_Local") : nullptr;
  if (!arms) return;
  DestroyCharacters(*localModelContainer);
  localModel = &Instantiate(*arms, localModelContainer.Get());
  localModel->name = currentCharacterName;
}

void Customization::PreparePreview() {
  for (SceneObject* child : networkModel->Children()) {
    // Set ahead of the renderer check, so that children without a skinned renderer get the
    // container's layer too.
    child->layer = networkModelContainer->layer;
    auto* renderer = child->Get<SkinnedRenderer>();
    if (!renderer) continue;
    renderer->bonesPerVertex = 4;
    if (lightProbesOff) renderer->lightProbes = false;
  }
}

// A menu shows many characters one after another, so each preview keeps its own.
std::shared_ptr<Template> Customization::LoadTemplate(const char* variant) {
  // For a character "Character_A" the body's path is
  // "Prefabs/Character/Character_A/p_Character_A_Network".
  const std::string path = kTemplates + currentCharacterName + "/p_" + currentCharacterName + variant;
  if (!isPreview) return CustomizationFactory::GetCharacter(path);
  if (const auto* known = previewCache.Find(path)) return *known;
  return previewCache.Set(path, Resources::Load<Template>(path));
}

// --- one object of the model ---

namespace {

// How many vertices take damage marks: those of a mesh that belongs to this character alone.
int PutMesh(SkinnedRenderer& renderer, const std::string& path, bool isShared) {
  // A path of one part names a mesh directly. In a longer one the last part is the mesh's name and
  // the others are its folder: "Set1\Body\torso" looks for "torso" in
  // "Models/Character/Customization/Set1/Body".
  const auto segments = Split(Replace(path, "\\", "/"), "/");
  if (segments.size() == 1) {
    renderer.SetMesh(CustomizationFactory::GetMesh(std::string(kMeshes) + "/" + path));
    return 0;
  }
  std::string folder = kMeshes;
  for (std::size_t i = 0; i + 1 < segments.size(); ++i) folder += "/" + segments[i];
  for (const auto& mesh : CustomizationFactory::GetMeshes(folder)) {
    if (mesh->Name() != segments.back()) continue;
    // Marks are made on a mesh of the character's own, hence the copy. A shared mesh is handed out
    // as it is and reports 0 vertices.
    renderer.SetMesh(isShared ? mesh : mesh->Copy());
    return isShared ? 0 : mesh->VertexCount();
  }
  // Nothing of that name was found: the renderer keeps the mesh it had and takes no marks.
  return 0;
}

bool IsMaterial(const Material& material, const std::string& setName, const std::string& path) {
  std::string name = material.Name();
  // A copy's name has a mark at its end; without cutting it off, a copy that is already worn would
  // never match its path.
  if (name.ends_with(Material::kCopyMark)) name.resize(name.size() - Material::kCopyMark.size());
  return setName + "/" + name == path;
}

// Prefers a material that the renderer already wears to a fresh one from the factory. "#" stands
// for the folder, which PutMaterials first fills with the set's name and then with the foreign
// one.
std::shared_ptr<Material> FindMaterial(const SkinnedRenderer& renderer, const CustomizationSet& set,
                                       const std::string& text, const std::string& replacement) {
  const std::string path = Replace(text, "#", replacement);
  for (const auto& worn : renderer.SharedMaterials()) {
    if (worn && IsMaterial(*worn, set.Name, path)) return worn;
  }
  return CustomizationFactory::GetMaterial(kMaterials + path);
}

// Takes four values at most and leaves the missing ones at 0: two values 0.5 and 1 give (0.5, 1,
// 0, 0).
Vec4 TattooOf(const CustomizationSet& set, const std::string& objectName) {
  Vec4 tattoo{0};
  const auto values = set.Tattoos.Get(objectName);
  for (std::size_t i = 0; i < std::min<std::size_t>(values.size(), 4); ++i)
    tattoo[static_cast<int>(i)] = values[i];
  return tattoo;
}

}

void Customization::Dress(const CustomizationSet& set, const std::string& objectName,
                          const CustomizationSet::CustomizationObject& object,
                          const std::string& foreignPrefix, bool network) {
  const auto& model = object.IsLocal ? localModel : networkModel;
  SceneObject* child = model ? model->FindChild(objectName) : nullptr;
  auto* renderer = child ? child->Get<SkinnedRenderer>() : nullptr;
  // A set may name objects that this model lacks, or local ones where there are no arms; they are
  // skipped.
  if (!renderer) return;
  auto* data = child->Get<PerRendererData>();
  if (data) data->SetMeshRender(renderer);

  const int vertexCount = PutMesh(*renderer, object.Mesh, isPreview || object.IsLocal);
  PutMaterials(*renderer, set, object, foreignPrefix, data);
  const Vec4 tattoo = TattooOf(set, objectName);
  // A zero tattoo is normally not written. A preview changes looks on the same model, so there a
  // zero must clear what the last look left behind.
  if (data && (tattoo != Vec4(0) || (isPreview && data->DataVector != Vec4(0)))) data->DataVector = tattoo;

  // An object without materials or mesh is hidden, which is how a set takes something off.
  const bool isShown = !object.Materials.empty() && renderer->SharedMesh();
  renderer->SetEnabled(isShown);
  // Only the full body in a match takes marks, on direct children of the model with a mesh copy of
  // their own. Previews, arms and shared meshes drop out through their count of 0 as well.
  const bool takesMarks =
      isShown && network && !isPreview && child->Parent() == networkModel.Get() && vertexCount > 0;
  if (takesMarks && skinnedMeshManager) skinnedMeshManager->AddSkinnedMeshes(*renderer, data, vertexCount);
}

void Customization::PutMaterials(SkinnedRenderer& renderer, const CustomizationSet& set,
                                 const CustomizationSet::CustomizationObject& object,
                                 const std::string& foreignPrefix, PerRendererData* data) {
  Renderer::Materials materials;
  for (const std::string& text : object.Materials) {
    auto material = FindMaterial(renderer, set, text, set.Name);
    // The second try looks in the folder of the set that lends its materials. A text without "#"
    // gives the same path both times.
    if (!material && !foreignPrefix.empty()) material = FindMaterial(renderer, set, text, foreignPrefix);
    if (material && data && Contains(material->shader, "OverlayColor")) {
      const std::string& name = renderer.Owner().name;
      // Hair is tested first, and without a gradient it keeps its colour; it isn't tried as a
      // beard.
      if (Contains(name, "hair")) {
        if (hairGradient) data->SetDataColor(GetHairColor(set.HairColorFactor));
      } else if (Contains(name, "beard") && beardGradient) {
        data->SetDataColor(GetBeardColor(set.BeardColorFactor));
      }
    }
    // A missing material is added as an empty entry, so the ones after it keep their places on the
    // mesh.
    materials.push_back(std::move(material));
  }
  // Comes after the loop, because FindMaterial searches the materials that the renderer still
  // wears.
  renderer.SetMaterials(std::move(materials));
}
