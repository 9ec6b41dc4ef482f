/*
 * Checks that a template can fill a component's fields from a JSON record. BuildRifle registers a
 * template that builds a small tree and reads the record into a Rifle, then it creates an
 * instance. Texts in the record become enum values, resources found by their path, or objects and
 * components found by their path below the root.
 */
#include "engine/scene/template.h"
#include "engine/base/json.h"
#include "tests/support/world_test.h"

namespace {

enum class Burst { Single, Triple };

class Barrel : public Component {};

class Rifle : public Component {
 public:
  float spread = 0.4f;
  Burst burst = Burst::Single;
  std::shared_ptr<TextResource> manual;
  std::vector<std::shared_ptr<Template>> shells;
  Ref<SceneObject> sight;
  Ref<Barrel> barrel;
  Ref<Rifle> self;
  // Names the fields that a record can set. A field that the record leaves out keeps its default,
  // such as 0.4 for `spread`.
  FIELDS(Rifle, spread, burst, manual, shells, sight, barrel, self)
};

using TunedTemplate = WorldTest;

// Needs a registered "Shell". The children are added before the record is read, because it names
// them by path.
SceneObject& BuildRifle(const Json& record) {
  const auto rifle = Template::Register("Rifle", [&](SceneObject& root) {
    root.AddChild("Body").AddChild("Barrel").Add<Barrel>();
    Instantiate(*Resources::Load<Template>("Shell"), &root);  // one template inside another
    record.get_to(root.Add<Rifle>());
  });
  return Instantiate(*rifle);
}

TEST_F(TunedTemplate, ARecordSetsResourcesChildrenAndValues) {
  const auto manual = std::make_shared<TextResource>("aim first");
  Resources::Add("Texts/Rifle", manual);
  const auto shell = Template::Register("Shell", [](SceneObject&) {});
  const SceneObject& first = BuildRifle({{"burst", "Triple"},
                                         {"manual", "Texts/Rifle"},
                                         {"shells", {"Shell"}},
                                         {"sight", "Body"},
                                         {"barrel", "Body/Barrel"},
                                         {"self", "."}});
  const Rifle& rifle = *first.Get<Rifle>();
  EXPECT_EQ(rifle.spread, 0.4f);
  EXPECT_EQ(rifle.burst, Burst::Triple);
  EXPECT_EQ(rifle.manual, manual);
  EXPECT_EQ(rifle.shells, std::vector{shell});
  // The references lead into the new instance itself, and "." stands for its root.
  EXPECT_EQ(rifle.sight, first.FindChild("Body"));
  EXPECT_EQ(rifle.barrel, first.GetBelow<Barrel>());
  EXPECT_EQ(rifle.self.Get(), &rifle);
}

TEST_F(TunedTemplate, AWrongPathIsLoggedAndTheRestApplies) {
  Template::Register("Shell", [](SceneObject&) {});
  ExpectError("There is no TextResource at Texts/Lost");
  // Body exists, but the Barrel sits on its child, so this path finds no such component.
  ExpectError("The template has no Barrel at Body");
  const Rifle& rifle =
      *BuildRifle({{"manual", "Texts/Lost"}, {"barrel", "Body"}, {"spread", 2}}).Get<Rifle>();
  EXPECT_EQ(rifle.manual, nullptr);
  EXPECT_EQ(rifle.barrel, nullptr);
  EXPECT_EQ(rifle.spread, 2);
}

}
