/*
 * Checks what small item widgets show after they are filled again: a picture, a tint and a rarity
 * effect. The tests fill the same widget several times, because what is left over from the
 * previous item matters most.
 */
#include "game/widgets/item_widgets.h"

#include "engine/scene/find.h"
#include "engine/storage/picture.h"
#include "engine/ui/image.h"
#include "game/menu/parts/reward_item_data.h"
#include "tests/support/log_lines.h"
#include "tests/support/world_test.h"

namespace {

TEST_F(WorldTest, OnlyMissingWeaponPicturesClearTheImage) {
  auto& icon = Create("Icon").Add<PreviewIcon>();
  auto& image = icon.Owner().Add<Image>();
  icon.UpdateView("image_killsign_00", false);
  const auto before = image.sprite;
  ASSERT_TRUE(before);
  const LogLines warnings(Log::Kind::Warning);
  icon.UpdateView("image_missing", false);
  icon.UpdateView("", false);
  EXPECT_EQ(image.sprite, before);
  // Two calls had no picture to show, but only one warning is expected.
  EXPECT_THAT(warnings.With("icon can not be null"), testing::SizeIs(1));
  icon.UpdateView("image_missing", true);
  EXPECT_EQ(image.sprite, nullptr);
}

TEST_F(WorldTest, RewardsWithoutAColourArentTinted) {
  auto& tile = Create("Reward").Add<RewardItemData>();
  tile.Image = &tile.Owner().AddChild("Picture").Add<Image>();
  ShopItemsData coloured;
  coloured.itemSpriteColor = Color(1, 0.5f, 0, 1);
  tile.OnFillItem(coloured);
  EXPECT_EQ(tile.Image->tint, *coloured.itemSpriteColor);
  // The tile still has the colour of the item before. Filling it without a colour must reset the
  // tint to white.
  tile.OnFillItem({});
  EXPECT_EQ(tile.Image->tint, Color::White);
}

TEST_F(WorldTest, OnlyTheItemsOwnRarityIsShown) {
  auto& view = Create("Rarity").Add<RarityView>();
  for (int i = 0; i < 4; ++i) view.rarityFXes.emplace_back(&view.Owner().AddChild("effect"));
  // From 2 to 0 the old effect must go out. 7 is beyond the four effects, so none is lit.
  for (const int current : {2, 0, 7}) {
    view.UpdateView(current);
    for (int i = 0; i < 4; ++i) EXPECT_EQ(view.rarityFXes[i]->ActiveSelf(), i == current);
  }
}

}
