/*
 * Checks how a preview icon turns a picture's name into a resource path and what it does without a
 * picture, and that a rarity view activates one effect at most.
 */
#include "game/menu/parts/item_widgets.h"

#include "engine/scene/find.h"
#include "engine/storage/picture.h"
#include "engine/ui/image.h"
#include "tests/support/log_lines.h"
#include "tests/support/world_test.h"

namespace {

// The sprite needs no texture, because the tests compare pointers only.
std::shared_ptr<Sprite> AddPicture(const std::string& path) {
  auto sprite = std::make_shared<Sprite>(nullptr);
  Resources::Add("Textures/GUI/" + path, sprite);
  return sprite;
}

TEST_F(WorldTest, APictureIsLookedForInItsKindsFolder) {
  auto& icon = Create("Icon").Add<PreviewIcon>();
  auto& image = icon.Owner().Add<Image>();
  // The beginning of the name selects the folder. "image_skin_empty" is an exception among the
  // skins, and an unknown kind falls back to the general customization folder.
  const std::pair<std::string, std::string> places[]{
      {"image_skin_empty", "Images_Items/Skins/image_skin_empty"},
      {"image_skin_red", "Images_Items/Skins/Customization/image_skin_red"},
      {"image_feature_fire", "Images_Items/Features/image_feature_fire"},
      {"image_killsign_00", "Images_Killsigns/image_killsign_00"},
      {"image_made_up", "Images_Items/Customization/image_made_up"},
  };
  for (const auto& [name, path] : places) {
    const auto picture = AddPicture(path);
    icon.UpdateView(name, false);
    EXPECT_EQ(image.sprite, picture) << name;
  }

  const auto before = image.sprite;
  const LogLines warnings(Log::Kind::Warning);
  // With false, a missing picture leaves the old one in place. With true, as below, it is cleared.
  icon.UpdateView("image_missing", false);
  icon.UpdateView("", false);
  EXPECT_EQ(image.sprite, before);
  EXPECT_THAT(warnings.With("icon can not be null"), testing::SizeIs(1));
  icon.UpdateView("image_missing", true);
  EXPECT_EQ(image.sprite, nullptr);
}

TEST_F(WorldTest, OnlyTheItemsOwnRarityShows) {
  auto& view = Create("Rarity").Add<RarityView>();
  for (int i = 0; i < 4; ++i) view.rarityFXes.emplace_back(&view.Owner().AddChild("effect"));
  // Going from 2 to 0 shows that the earlier effect is switched off. 7 is beyond the four effects
  // and must show none.
  for (const int current : {2, 0, 7}) {
    view.UpdateView(current);
    for (int i = 0; i < 4; ++i) EXPECT_EQ(view.rarityFXes[i]->ActiveSelf(), i == current);
  }
}

}
