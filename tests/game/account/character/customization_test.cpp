// Builds characters from small test models, meshes and materials.
#include "game/account/character/customization.h"

#include "engine/picture/material.h"
#include "engine/scene/find.h"
#include "engine/scene/template.h"
#include "game/account/character/customization_factory.h"
#include "game/framework/scene/skinned_mesh_manager.h"
#include "tests/game/account/store_test.h"

namespace {

using Object = CustomizationSet::CustomizationObject;

// Puts together a tiny set of models, materials, a prefab and character data, hands looks to
// Customization as text, and reads the result back from the renderers. The names tie the parts
// together: a piece names the prefab's child that it dresses, along with the paths of its mesh and
// materials. Some tests follow a look on to the backend or try the resource cache and the parser
// on their own.
constexpr const char* kCharacter = "Character_01";
constexpr const char* kSkin = "Kestrun::BodySkin::Red";
// The "#" stands for the folder of a character, so this piece loads its material from Character_01
// when that character wears it.
const std::string kVestMaterial = "#/m_Customization_Set1_skin0";

std::shared_ptr<BodyPartItem> Piece(const std::string& uid, const std::string& child, const Object& object) {
  auto piece = std::make_shared<BodyPartItem>();
  piece->Uid = uid;
  piece->Objects = {{child, object}};
  return piece;
}

class CustomizationTest : public StoreTest {
 protected:
  void SetUp() override {
    CatalogItem skin;
    skin.ItemId = kSkin;
    skin.Tags = {"Skin"};
    // The prefix replaces the ending of the material's name: "m_Customization_Set1_skin0" becomes
    // "m_Customization_Set1_skin3". Both materials are registered below.
    skin.CustomData = R"({"Prefix": "_skin3"})";
    economy.items.push_back(skin);
    economy.Index();
    SignIn();
    Load();

    const std::string models = "Models/Character/Customization/";
    for (const char* path : {"Bodies/slim", "vest", "hair"}) {
      const auto mesh = std::make_shared<Mesh>();
      mesh->AddBox(Vec3(0), Vec3(1));
      Resources::Add(models + path, mesh);
    }
    // Character_02/none is left out on purpose of this list, so the body's second slot stays
    // empty. The curls alone get a hair shader, which takes its colour from the gradient.
    for (const char* path : {"Character_01/body", "Character_01/m_Customization_Set1_skin0",
                             "Character_01/m_Customization_Set1_skin3", "Character_02/curls"}) {
      const auto material = std::make_shared<Material>();
      if (std::string_view(path).ends_with("curls")) material->shader = "Hair OverlayColor";
      Resources::Add(std::string("Materials/Character/Customization/") + path, material);
    }
    // The children must have the names that the character data uses, or the pieces would find no
    // renderer to dress.
    Template::Register("Prefabs/Character/Character_01/p_Character_01_Network", [](SceneObject& root) {
      for (const char* name : {"Body", "Vest", "hair_1"}) {
        SceneObject& child = root.AddChild(name);
        child.Add<SkinnedRenderer>();
        child.Add<PerRendererData>();
      }
    });
    Customization::SetCharacterData(Characters());
    builder.skinnedMeshManager = &builder.Owner().Add<SkinnedMeshManager>();
    builder.OnCharacterChanged.Add([this](const std::string&) { ++characters; });
    builder.hairGradient = std::make_shared<Texture>(2, 1, Color::Black);
    // A pixel takes four bytes, so this turns the second and last pixel white and leaves the first
    // one black.
    std::fill_n(builder.hairGradient->Pixels().begin() + 4, 4, std::uint8_t{255});
  }

  static std::shared_ptr<CustomizationCharacterData> Characters() {
    auto all = std::make_shared<CustomizationCharacterData>();
    const auto one = all->Characters.emplace_back(std::make_shared<CustomizationCharacter>());
    one->Uid = kCharacter;
    // The second material has no resource. It matters for its folder, from which the hair then
    // takes its own material.
    one->Objects = {{"Body", {{"#/body", "Character_02/none"}, "Bodies/slim", false}}};
    // Five values for a vector of four: the renderer receives 1 to 4.
    one->Tattoos = {{"Body", {1, 2, 3, 4, 5}}};
    one->BodyArmor.Items = {Piece(kOwnBody, "Vest", {{kVestMaterial}, "vest", false})};
    one->BodyArmor.Items[0]->Skins = {kSkin};
    one->Hair.Items = {Piece("Kestrun::Hair::Curls", "hair_1", {{"#/curls"}, "hair", false})};
    all->TutorCharacter->Name = kCharacter;
    // The tutorial's character wears the vest's mesh as its body, which tells it apart from the
    // ordinary character with the slim body.
    all->TutorCharacter->Objects = {{"Body", {{"#/body"}, "vest", false}}};
    return all;
  }
  // Looks the renderer up anew on each call, below the avatar's first child. A character must have
  // been built before, and the child must exist.
  SkinnedRenderer& Shown(const std::string& child) {
    return *builder.Owner().Children().front()->FindChild(child)->Get<SkinnedRenderer>();
  }
  // Returns the path from the character's folder on, such as "Character_01/body". The search
  // includes the underscore and so passes over the "Character/" earlier in the path. An empty slot
  // gives "none".
  std::string MaterialOf(const std::string& child, std::size_t slot = 0) {
    const auto material = Shown(child).SharedMaterials().at(slot);
    return material ? material->Path().substr(material->Path().find("Character_")) : "none";
  }
  static std::string Look(std::vector<std::string> items) {
    BaseCustomizationSet look;
    look.ActiveItems = std::move(items);
    look.HairColorFactor = 7;  // beyond the end of the colour gradient
    return JsonText(look);
  }
  Customization& builder = Create("Avatar").Add<Customization>();
  int characters = 0;
};

TEST_F(CustomizationTest, OtherPlayersHaveTheReceivedLook) {
  const std::string look = Look({kCharacter, kOwnBody, kSkin, "Kestrun::Hair::Curls"});
  builder.Setup(look, false, true, false);
  EXPECT_EQ(MaterialOf("Body"), "Character_01/body");
  EXPECT_EQ(MaterialOf("Body", 1), "none");
  EXPECT_EQ(MaterialOf("Vest"), "Character_01/m_Customization_Set1_skin3");
  // The hair's material comes from the set that the body names.
  EXPECT_EQ(MaterialOf("hair_1"), "Character_02/curls");
  // A factor of 7 is limited to the end of the gradient, whose last pixel is white.
  EXPECT_EQ(Shown("hair_1").values.GetColor("_Color"), Color::White);
  EXPECT_EQ(Shown("Body").Owner().Get<PerRendererData>()->DataVector, Vec4(1, 2, 3, 4));

  // Only the body belongs to this character alone, so only the body gets bullet holes.
  const auto body = Shown("Body").SharedMesh();
  EXPECT_NE(body, Resources::Load<Mesh>("Models/Character/Customization/Bodies/slim"));
  EXPECT_EQ(Shown("Vest").SharedMesh(), Resources::Load<Mesh>("Models/Character/Customization/vest"));
  ASSERT_EQ(builder.skinnedMeshManager->Meshes().size(), 1u);

  builder.Setup(look, false, true, false);
  EXPECT_EQ(Shown("Body").SharedMesh(), body);  // the same look isn't built again
  builder.Setup(Look({kCharacter, kOwnBody}), false, true, false);
  // The local pointer keeps the old mesh alive, so a rebuilt mesh can't turn up at the same
  // address and pass for the old one.
  EXPECT_NE(Shown("Body").SharedMesh(), body);
  EXPECT_EQ(MaterialOf("Vest"), "Character_01/m_Customization_Set1_skin0");
  // Three calls, but the character stayed the same, so the event came only for the first.
  EXPECT_EQ(characters, 1);

  builder.Setup(Look({"Character_77"}), false, true, false);  // an unknown character changes nothing
  EXPECT_EQ(builder.Owner().Children().size(), 1u);
}

TEST_F(CustomizationTest, ThePlayersOwnLookIncludesTheLoadoutsArmour) {
  // The look names other armour than the loadout has. The vest appears all the same, since the
  // loadout decides.
  builder.Setup(Look({kCharacter, "Kestrun::BodyArmor::Other"}), true, false, false);
  EXPECT_EQ(builder.CurrentSetName(), "custom1");
  EXPECT_EQ(MaterialOf("Vest"), "Character_01/m_Customization_Set1_skin0");
  // A look without hair may either switch the renderer off or take its mesh away; both pass.
  EXPECT_FALSE(Shown("hair_1").Enabled() && Shown("hair_1").SharedMesh());

  builder.ChangeSet("custom1", true);
  PlayFrame();
  // Reads from the backend, so this shows that the set was sent and not just changed in memory.
  // Index 1 belongs to "custom1".
  const auto stored = OtherDevice().Stored<std::vector<PlayerSettingsData::LoadoutData>>("Loadouts");
  const auto look = Customization::DeserializeSet(stored.at(1).CustomizationSet);
  ASSERT_TRUE(look);
  EXPECT_EQ(look->ActiveItems, (std::vector<std::string>{kCharacter, kOwnBody, kOwnLegs}));
  EXPECT_EQ(builder.StringifyCurrentSet(), stored[1].CustomizationSet);
}

TEST_F(CustomizationTest, WithoutALookTheTutorialsCharacterIsShown) {
  builder.Setup("custom0", true, false, false);
  EXPECT_EQ(Shown("Body").SharedMesh()->Name(), "vest");
  // A name that matches no set falls back to the first one.
  builder.Setup("unknown", true, false, false);
  EXPECT_EQ(builder.CurrentSetName(), "custom0");
}

// The resource may be added by a later download. Folders are only searched once.
TEST_F(CustomizationTest, OnlyMissingFoldersAreRemembered) {
  EXPECT_FALSE(CustomizationFactory::GetMesh("late/hat"));
  EXPECT_TRUE(CustomizationFactory::GetMeshes("late").empty());
  Resources::Add("late/hat", std::make_shared<Mesh>());
  // The failed search for this mesh wasn't remembered, so the mesh is found as soon as it exists.
  // The empty result for the folder is kept until Clear().
  EXPECT_TRUE(CustomizationFactory::GetMesh("late/hat"));
  // The path is taken, but by a mesh, so asking for a material there finds nothing.
  EXPECT_FALSE(CustomizationFactory::GetMaterial("late/hat"));
  EXPECT_TRUE(CustomizationFactory::GetMeshes("late").empty());
  CustomizationFactory::Clear();
  EXPECT_EQ(CustomizationFactory::GetMeshes("late").size(), 1u);
}

TEST_F(CustomizationTest, OnlyACompleteObjectCountsAsALook) {
  EXPECT_FALSE(Customization::DeserializeSet(""));
  EXPECT_FALSE(Customization::DeserializeSet("default_set"));
  EXPECT_FALSE(Customization::DeserializeSet("{"));
  EXPECT_FALSE(Customization::DeserializeSet(R"({"ActiveItems": 5})"));
  // Valid JSON, but the number is far beyond the range of an integer.
  EXPECT_FALSE(Customization::DeserializeSet(R"({"AnimControllerGroup": 1e300})"));
  // Missing fields aren't an error; they keep their defaults.
  const auto empty = Customization::DeserializeSet("{}");
  ASSERT_TRUE(empty);
  EXPECT_EQ(empty->AnimControllerGroup, -1);
}

}
