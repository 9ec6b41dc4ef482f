// Everything described in content/models can be created. Wrong colours or shapes log an error, which fails
// the test.
#include "content/content.h"
#include "content/models/model_book.h"
#include "engine/animation/animator.h"
#include "engine/picture/renderers.h"
#include "engine/scene/find.h"
#include "engine/scene/template.h"
#include "tests/support/world_test.h"

namespace {

// Goes through the tables of the ModelBook and loads what each entry should have produced, by the
// resource path that belongs to its name. Loading alone isn't enough: the tests also create copies
// and look for meshes, materials and clips that have a length. The fixture registers the content
// first, since the paths lead nowhere before that.
class ModelsTest : public WorldTest {
 protected:
  ModelsTest() { RegisterContent(); }
};

TEST_F(ModelsTest, AllClothesHaveAMeshAndMaterial) {
  for (const auto& [name, cloth] : ModelBook::Shared().All("clothes").items()) {
    // A name has three parts, and the material's path repeats them in another form: "A/B/C"
    // becomes "A/m_Customization_Set_B_C". Each cloth needs this material and a second one ending
    // in _skin_camo.
    const auto first = name.find('/'), last = name.rfind('/');
    const std::string material = name.substr(0, first) + "/m_Customization_Set_" +
                                 name.substr(first + 1, last - first - 1) + "_" + name.substr(last + 1);
    EXPECT_TRUE(Resources::Load<Mesh>("Models/Character/Customization/" + name)) << name;
    for (const char* skin : {"", "_skin_camo"})
      EXPECT_TRUE(Resources::Load<Material>("Materials/Character/Customization/" + material + skin)) << name;
  }
  // An unknown name must give nothing. If Resources made up a material for any path, the checks
  // above would always pass.
  EXPECT_FALSE(Resources::Load<Material>("Materials/Character/Customization/Kestrun/m_Nothing"));
}

TEST_F(ModelsTest, FiguresWearTheirCharactersClothes) {
  for (const auto& [name, figure] : ModelBook::Shared().All("characters").items()) {
    const auto found = Resources::Load<Template>("Prefabs/Character/" + name + "/p_" + name + "_Network");
    // Stops the test here, because the template is used in the next line.
    ASSERT_TRUE(found) << name;
    const SceneObject& copy = Instantiate(*found);
    // Characters without clothes of their own give an empty object. It is kept in a variable
    // because items() only refers to the object and would outlive a temporary one.
    const Json wears = figure.value("wears", Json::object());
    for (const auto& [piece, cloth] : wears.items())
      EXPECT_TRUE(copy.FindChild(piece)->Get<SkinnedRenderer>()->SharedMesh()) << name << " " << piece;
    for (const auto& clip : copy.Get<Animator>()->Controller()->Clips())
      EXPECT_GT(clip->length, 0) << clip->Name() << " has no length";
    const Bounds body = copy.FindChild("body")->Get<SkinnedRenderer>()->WorldBounds();
    EXPECT_GT(body.reach.y, 0.8f) << name;
    EXPECT_TRUE(Resources::Load<Template>("Prefabs/Character/" + name + "/p_" + name + "_Local"));
  }
}

TEST_F(ModelsTest, EveryWeaponInTheTableHasItsTemplates) {
  ExpectError("The game has no backend yet");  // guns ask the catalogue for their values
  // With an empty table, the loop below would check nothing and pass.
  EXPECT_FALSE(ModelBook::Shared().All("guns").empty());
  for (const auto& [name, gun] : ModelBook::Shared().All("guns").items()) {
    const auto found = Resources::Load<Template>("Prefabs/Weapons/AI/" + name);
    ASSERT_TRUE(found) << name;
    const auto renderers = Instantiate(*found).GetAllBelow<MeshRenderer>();
    // One renderer with vertices is enough, since a weapon may also have parts without a shape.
    EXPECT_TRUE(std::any_of(renderers.begin(), renderers.end(), [](const MeshRenderer* one) {
      return one->mesh->VertexCount() > 0;
    })) << name;
    EXPECT_TRUE(renderers.front()->SharedMaterial()) << name;
  }
  for (const auto& [name, prop] : ModelBook::Shared().All("props").items())
    EXPECT_TRUE(Instantiate(*Resources::Load<Template>("Props/" + name)).Get<MeshRenderer>()->mesh) << name;
}

}
