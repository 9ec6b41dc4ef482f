// Builds the character that a look describes: its models, meshes, materials, colours and tattoos.
#pragma once

#include "engine/base/event.h"
#include "game/backend/character/player_settings_storage.h"
#include "services/backend/records/customization_records.h"

class PerRendererData;
class SkinnedMeshManager;
class SkinnedRenderer;
class Template;
class Texture;

class Customization : public PlayerSettingsFollower {
 public:
  // Set when the scene is built.
  Ref<SceneObject> networkModelContainer;                // of the full body; empty: this object
  Ref<SceneObject> localModelContainer;                  // of the first-person model; empty: there is none
  std::shared_ptr<Texture> hairGradient, beardGradient;  // the first row counts
  bool isPreview = false;
  bool lightProbesOff = false;
  Ref<SkinnedMeshManager> skinnedMeshManager;

  // By name: one for each loadout, and "preview".
  OrderedMap<std::string, std::shared_ptr<CustomizationSet>> Sets;
  Event<std::string> OnCharacterChanged;  // its name
  inline static Event<> OnSkinChanged;
  inline static Event<std::string> OnSkinPreviewChanged;

  // The catalogue of characters, loaded on first use and completed from the backend's; none when it is
  // missing.
  static std::shared_ptr<CustomizationCharacterData> CharacterData();
  static void SetCharacterData(
      std::shared_ptr<CustomizationCharacterData> data);  // none: the next use loads it anew
  // Whom a look shows: the first of the catalogue whose id it holds, or none.
  static std::shared_ptr<CustomizationCharacter> CharacterOf(const BaseCustomizationSet& look);
  static void FillCharacterItems(CustomizationCharacter& character,
                                 const std::vector<std::shared_ptr<BodyPartItem>>& items);

  // Looks as text. None for a text that is no look: it is a set's name then.
  static std::optional<BaseCustomizationSet> DeserializeSet(const std::string& text);
  static std::string StringifySet(CustomizationSet& set);  // puts the current loadout's armour into the set

  void Setup(const std::string& setName, bool updateAnyway, bool network, bool AI);
  void ChangeSet(const std::string& setName, bool updateNetwork);  // stores it in the current loadout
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
