// The model that shows a set: its template, meshes, materials and colours.
#include "engine/base/text.h"
#include "engine/physics/colliders.h"
#include "engine/scene/find.h"
#include "engine/storage/picture.h"
#include "game/account/character/customization.h"
#include "game/account/character/customization_factory.h"
#include "game/framework/scene/skinned_mesh_manager.h"

namespace {

constexpr const char* kTemplates = "Prefabs/Character/";
constexpr const char* kMaterials = "Materials/Character/Customization/";
constexpr const char* kMeshes = "Models/Character/Customization";
constexpr const char* kCharacterPrefix = "Character_";

bool Contains(std::string_view text, std::string_view part) {
  return text.find(part) != text.npos;
}

// The result points into the list, so it is valid only while the list doesn't change.
const std::string* FindWith(const std::vector<std::string>& ids, std::string_view part) {
  const auto found =
      std::find_if(ids.begin(), ids.end(), [part](const std::string& id) { return Contains(id, part); });
  return found == ids.end() ? nullptr : &*found;
}

// A set may use materials of another set, in that set's folder. Returns the first such folder. "#" isn't one:
// it stands for this set.
std::string ForeignPrefix(const CustomizationSet& set) {
  for (const auto& [name, object] : set.Objects) {
    for (const std::string& material : object.Materials) {
      // Without a slash, the whole text is the folder. For a set "A" with the materials "#/m1",
      // "A/m2" and "B/m3", the result is "B".
      const std::string folder = material.substr(0, material.find('/'));
      if (folder != set.Name && folder != "#") return folder;
    }
  }
  return {};
}

Color ColorAt(const std::shared_ptr<Texture>& gradient, float value) {
  if (!gradient || gradient->Width() == 0) return Color::White;
  const int last = gradient->Width() - 1;
  // The value is clamped, so that x stays within the row. In a gradient 256 pixels wide, 0.5 gives
  // 127.5, which becomes pixel 127.
  const int x = static_cast<int>(static_cast<float>(last) * std::clamp(value, 0.0f, 1.0f));
  // Each pixel takes four bytes: red, green, blue and alpha.
  const std::uint8_t* pixel = &gradient->Pixels()[x * 4];
  return {pixel[0] / 255.0f, pixel[1] / 255.0f, pixel[2] / 255.0f, pixel[3] / 255.0f};
}

void DestroyCharacters(SceneObject& container) {
  // Iterates over a copy, because detaching a child changes the container's list.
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

// Loads a new model only if the character differs from the one shown, then dresses each object of
// the set. A change of clothes alone therefore keeps the model.
void Customization::Show(CustomizationSet& set, bool network) {
  if (!networkModelContainer) networkModelContainer = &Owner();
  const std::string* character = FindWith(set.ActiveItems, kCharacterPrefix);
  const std::string& name = character ? *character : set.Name;
  if (name != currentCharacterName) {
    // LoadCharacter() builds its paths from this name, so it must be set first.
    currentCharacterName = name;
    LoadCharacter();
    OnCharacterChanged.Raise(name);
  }
  const auto firstChild = [](const Ref<SceneObject>& container) {
    return container && !container->Children().empty() ? container->Children().front() : nullptr;
  };
  // If no template was loaded, a model that is already in the container is used.
  if (!networkModel) networkModel = firstChild(networkModelContainer);
  if (!localModel) localModel = firstChild(localModelContainer);
  const std::string foreign = ForeignPrefix(set);
  for (const auto& [objectName, object] : set.Objects) Dress(set, objectName, object, foreign, network);
}

// Replaces the body and, if there is a container for them, the first-person arms. Where a template
// is missing, the old model stays.
void Customization::LoadCharacter() {
  if (const auto body = LoadTemplate("_Network")) {
    // The old model goes before the new one gets its name, since characters are recognised by that
    // name and the new one would be destroyed as well.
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
  // The preview is shown in a widget, so nothing in the world may collide with it.
  for (Collider* part : networkModel->GetAllBelow<Collider>(true)) part->SetEnabled(false);
  for (SceneObject* child : networkModel->Children()) {
    child->layer = networkModelContainer->layer;
    auto* renderer = child->Get<SkinnedRenderer>();
    if (!renderer) continue;
    renderer->bonesPerVertex = 4;
    if (lightProbesOff) renderer->lightProbes = false;
  }
}

// The menu shows many characters one after another, so a preview keeps the templates it has loaded.
std::shared_ptr<Template> Customization::LoadTemplate(const char* variant) {
  // For "Character_X" and "_Local" this is "Prefabs/Character/Character_X/p_Character_X_Local".
  const std::string path = kTemplates + currentCharacterName + "/p_" + currentCharacterName + variant;
  if (!isPreview) return CustomizationFactory::GetCharacter(path);
  if (const auto* known = previewCache.Find(path)) return *known;
  // A failed load is remembered as null, so a preview doesn't look for that template again.
  return previewCache.Set(path, Resources::Load<Template>(path));
}

// --- one object of the model ---

namespace {

// Returns how many vertices can show damage marks. A mesh that is shared with other characters can't show
// any.
int PutMesh(SkinnedRenderer& renderer, const std::string& path, bool isShared) {
  // "Set1\Hair\h1" becomes the folder "Set1/Hair" and the mesh name "h1". The whole folder is
  // loaded, and the mesh is picked by name.
  const auto segments = Split(Replace(path, "\\", "/"), "/");
  if (segments.size() == 1) {
    // A missing file sets no mesh, and Dress() then hides the object.
    renderer.SetMesh(CustomizationFactory::GetMesh(std::string(kMeshes) + "/" + path));
    return 0;
  }
  std::string folder = kMeshes;
  for (std::size_t i = 0; i + 1 < segments.size(); ++i) folder += "/" + segments[i];
  for (const auto& mesh : CustomizationFactory::GetMeshes(folder)) {
    if (mesh->Name() != segments.back()) continue;
    // An avatar that takes marks needs its own copy, or the marks would appear on everyone with
    // this mesh.
    renderer.SetMesh(isShared ? mesh : mesh->Copy());
    return isShared ? 0 : renderer.SharedMesh()->VertexCount();
  }
  // If no name matches, the renderer keeps its former mesh.
  return 0;
}

bool IsMaterial(const Material& material, const std::string& setName, const std::string& path) {
  std::string name = material.Name();
  // A renderer's own copy of a material has a mark at the end of its name, which must go before
  // the comparison.
  if (name.ends_with(Material::kCopyMark)) name.resize(name.size() - Material::kCopyMark.size());
  return setName + "/" + name == path;
}

std::shared_ptr<Material> FindMaterial(const SkinnedRenderer& renderer, const CustomizationSet& set,
                                       const std::string& text, const std::string& replacement) {
  // "#/m1" with the replacement "A" becomes "A/m1".
  const std::string path = Replace(text, "#", replacement);
  for (const auto& worn : renderer.SharedMaterials()) {
    // A material that is already worn is reused, so a renderer's own copy isn't exchanged for the
    // loaded original.
    if (worn && IsMaterial(*worn, set.Name, path)) return worn;
  }
  return CustomizationFactory::GetMaterial(kMaterials + path);
}

Vec4 TattooOf(const CustomizationSet& set, const std::string& objectName) {
  Vec4 tattoo{0};
  const auto values = set.Tattoos.Get(objectName);
  // Takes at most four values; if there are fewer, the rest stay 0.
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
  // A set may name objects that this model lacks; they are skipped.
  if (!renderer) return;
  auto* data = child->Get<PerRendererData>();

  // Previews and first-person arms take no marks, so they can share meshes.
  const int vertexCount = PutMesh(*renderer, object.Mesh, isPreview || object.IsLocal);
  PutMaterials(*renderer, set, object, foreignPrefix, data);
  const Vec4 tattoo = TattooOf(set, objectName);
  // A zero tattoo is written only in a preview, to clear the one left by the look shown before.
  // Elsewhere, the model's own value stays.
  if (data && (tattoo != Vec4(0) || (isPreview && data->DataVector != Vec4(0)))) data->DataVector = tattoo;

  // Must follow PutMesh(), which may have changed the mesh. An object without materials is hidden.
  const bool isShown = !object.Materials.empty() && renderer->SharedMesh();
  renderer->SetEnabled(isShown);
  // Only the full body of a networked avatar qualifies, and only with a mesh of its own, for which
  // PutMesh() returned a count above 0.
  const bool takesMarks =
      isShown && network && !isPreview && child->Parent() == networkModel.Get() && vertexCount > 0;
  if (takesMarks && skinnedMeshManager) skinnedMeshManager->AddSkinnedMeshes(*renderer, data, vertexCount);
}

void Customization::Tint(PerRendererData& data, const CustomizationSet& set) const {
  const std::string& name = data.Owner().name;
  const bool isHair = Contains(name, "hair"), isBeard = !isHair && Contains(name, "beard");
  // Without a gradient the colour is left alone; GetHairColor() would give white.
  if (isHair && hairGradient) data.SetDataColor(GetHairColor(set.HairColorFactor));
  if (isBeard && beardGradient) data.SetDataColor(GetBeardColor(set.BeardColorFactor));
}

void Customization::PutMaterials(SkinnedRenderer& renderer, const CustomizationSet& set,
                                 const CustomizationSet::CustomizationObject& object,
                                 const std::string& foreignPrefix, PerRendererData* data) {
  Renderer::Materials materials;
  for (const std::string& text : object.Materials) {
    auto material = FindMaterial(renderer, set, text, set.Name);
    // "#" first stands for the set's own folder. If nothing is found there, the folder that the
    // set borrows from is tried.
    if (!material && !foreignPrefix.empty()) material = FindMaterial(renderer, set, text, foreignPrefix);
    if (material && data && Contains(material->shader, "OverlayColor")) Tint(*data, set);
    // Missing materials are added as null, so that the others keep their positions.
    materials.push_back(std::move(material));
  }
  // Set only after the loop, because FindMaterial() still searches the materials worn until now.
  renderer.SetMaterials(std::move(materials));
}
