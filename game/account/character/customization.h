// Builds the character that a look describes: models, meshes, materials, colours and tattoos.
#pragma once

#include "engine/base/event.h"
#include "game/account/character/player_settings_storage.h"
#include "services/backend/records/customization_records.h"

class PerRendererData;
class SkinnedMeshManager;
class SkinnedRenderer;
class Template;
class Texture;

class Customization : public PlayerSettingsFollower {
 public:
  // Set when the scene is built.
  Ref<SceneObject> networkModelContainer;                // for the full body; null: this object
  Ref<SceneObject> localModelContainer;                  // for the first-person model; null: there is none
  std::shared_ptr<Texture> hairGradient, beardGradient;  // only the first row is used
  bool isPreview = false;
  bool lightProbesOff = false;
  Ref<SkinnedMeshManager> skinnedMeshManager;

  // By name: one for each loadout, and "preview".
  OrderedMap<std::string, std::shared_ptr<CustomizationSet>> Sets;
  Event<std::string> OnCharacterChanged;  // the character's name
  inline static Event<> OnSkinChanged;
  inline static Event<std::string> OnSkinPreviewChanged;

  // The catalogue of characters, loaded on first use and completed with the backend's data.
  // Null if its file is missing.
  static std::shared_ptr<CustomizationCharacterData> CharacterData();
  // If null, the next use loads it again.
  static void SetCharacterData(std::shared_ptr<CustomizationCharacterData> data);
  // The character that a look shows: the first in the catalogue whose ID it contains, or null.
  static std::shared_ptr<CustomizationCharacter> CharacterOf(const BaseCustomizationSet& look);
  static void FillCharacterItems(CustomizationCharacter& character,
                                 const std::vector<std::shared_ptr<BodyPartItem>>& items);

  // Convert looks to and from text. DeserializeSet returns nothing if the text is the name of a set instead.
  static std::optional<BaseCustomizationSet> DeserializeSet(const std::string& text);
  static std::string StringifySet(CustomizationSet& set);  // first adds the current loadout's armour

  void Setup(const std::string& setName, bool updateAnyway, bool network, bool AI);
  void ChangeSet(const std::string& setName, bool updateNetwork);  // also saves it in the current loadout
  std::string CurrentLoadoutSet() const;
  std::string StringifyCurrentSet();
  const std::string& CurrentSetName() const { return currentSetName; }
  Color GetHairColor(float value) const;
  Color GetBeardColor(float value) const;

 private:
  static void ApplyLoadoutArmorSet(std::vector<std::string>& activeItems);
  void OnDataLoaded(const std::shared_ptr<PlayerSettingsData>& settings) override;

  std::shared_ptr<CustomizationSet> SetOfLook(const BaseCustomizationSet& look, const std::string& setName,
                                              bool network, bool AI);
  std::shared_ptr<CustomizationSet> NamedSet(const std::string& setName);
  void Keep(const std::shared_ptr<CustomizationSet>& set, const std::string& setName, bool network, bool AI);
  void FillSets(std::size_t loadouts);
  void Show(CustomizationSet& set, bool network);
  void LoadCharacter();
  void PreparePreview();
  std::shared_ptr<Template> LoadTemplate(const char* variant);
  void Dress(const CustomizationSet& set, const std::string& objectName,
             const CustomizationSet::CustomizationObject& object, const std::string& foreignPrefix,
             bool network);
  void Tint(PerRendererData& data, const CustomizationSet& set) const;
  void PutMaterials(SkinnedRenderer& renderer, const CustomizationSet& set,
                    const CustomizationSet::CustomizationObject& object, const std::string& foreignPrefix,
                    PerRendererData* data);

  Ref<SceneObject> networkModel, localModel;
  OrderedMap<std::string, std::shared_ptr<Template>> previewCache;
  std::string currentCharacterName, currentSetName = "default_customization_set";
  bool setuped = false;
  std::vector<std::shared_ptr<SkinDataItem>> skinItems;
};
