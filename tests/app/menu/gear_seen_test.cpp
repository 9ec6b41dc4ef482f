// What players put on in the menu is what others see in the next match.
#include "engine/picture/renderers.h"
#include "engine/ui/scroll_view.h"
#include "engine/ui/slider.h"
#include "game/account/character/customization.h"
#include "game/account/own.h"
#include "game/match/hud/pause_screen.h"
#include "game/match/player/player_sync.h"
#include "game/match/rules/room_menu.h"
#include "game/menu/equipment/armor_page.h"
#include "game/menu/equipment/customization_page.h"
#include "game/menu/equipment/skins.h"
#include "tests/app/menu/squad_games.h"

namespace {

const std::string kVest = "Kestrun::BodyArmor::Armor2", kDesert = "Kestrun::BodySkin::Armor2::Desert",
                  kParting = "Kestrun::Hair::Hair2";
constexpr float kTone = 20;  // of the hair; the highest value is 100

// Both games run the same steps: Ann changes her gear in the menu, and Bob looks at her avatar in
// the match. The helpers for Ann wait in both games, so that Bob doesn't get ahead.
class GearSeenTest : public SquadGames {
 protected:
  void AnnPresses(const char* name) {
    if (isAnn) Press(name);
    Play(0.6f);
  }
  template <class Tile>
  void AnnChooses(const std::string& uid) {
    const auto shows = [&](const Tile* tile) { return UidOf(*tile) == uid; };
    const auto tiles = isAnn ? FindAll<Tile>() : std::vector<Tile*>();
    // In Bob's game the list is empty, so nothing is found, and the check below expects just that.
    // In Ann's game the item must exist.
    const auto found = std::ranges::find_if(tiles, shows);
    ASSERT_EQ(found != tiles.end(), isAnn) << uid;
    if (isAnn) Tap(**found);
    Play(0.6f);
  }
  // The three kinds of rows give access to their item in different ways; these overloads let
  // AnnChooses treat them alike.
  static std::string UidOf(const GearItem<ArmorGear>& row) { return row.DataItem()->Uid; }
  static std::string UidOf(const SkinItem& tile) { return tile.DataItem()->Uid; }
  static std::string UidOf(const CustomizationItem& row) { return row.DataItem->Uid; }

  // Marks the vest as built and raises the level, so that it can be equipped without collecting
  // blueprints first.
  void GiveVest() {
    Progress().CurrentLevel = 9;
    Own::Profile()->Items.Get(kVest)->Assembled = true;
    ItemProgress::Store(kVest, true);
  }
  static bool WearsMaterial(const kv_PlayerSync& avatar, const std::string& ending) {
    return std::ranges::any_of(avatar.Owner().GetAllBelow<SkinnedRenderer>(), [&](const auto* piece) {
      // A renderer may have no material, so that is checked before its name is read.
      return piece->SharedMaterial() && piece->SharedMaterial()->Name().ends_with(ending);
    });
  }
  // Avatars carry the nickname of their player as object name, which is how the other one is
  // recognised. The result is null while nobody else is in the room or the avatar doesn't exist
  // yet.
  static const kv_PlayerSync* OtherAvatar() {
    const auto isOther = [](const PlayerPtr& player) { return player != Rooms::LocalPlayer(); };
    const auto players = Rooms::Players();
    const auto other = std::ranges::find_if(players, isOther);
    for (const kv_PlayerSync* avatar : FindAll<kv_PlayerSync>()) {
      if (other != players.end() && avatar->Owner().name == (*other)->nickname) return avatar;
    }
    return nullptr;
  }
};

TEST_F(GearSeenTest, OthersSeeNewGearInTheNextMatch) {
  EnterMenu();
  if (isAnn) GiveVest();
  AnnPresses("btnEquipment");
  AnnPresses("BodyArmor");
  AnnChooses<GearItem<ArmorGear>>(kVest);
  AnnPresses("btnEquip");
  AnnPresses("SkinsToggleButton");
  AnnChooses<SkinItem>(kDesert);
  AnnPresses("btnUnlock");
  AnnPresses("btnBack");
  AnnPresses("btnCustomization");
  AnnPresses("looks_hair");
  AnnChooses<CustomizationItem>(kParting);
  AnnPresses("btnGetNowCredits");
  // Set after the hairstyle was bought and before the page is left, so the tone has to be kept
  // without another button.
  if (isAnn) Find<EquipmentCustomizationController>()->View().HairSlider->SetValue(kTone);
  AnnPresses("btnBack");
  AnnPresses("btnBack");

  InviteBob();
  if (isBob) Press("btnAccept");
  Play(4);
  AnnPresses("btnStart");
  Play(24);  // the match waits for more players
  Press("deploy");
  std::optional<BaseCustomizationSet> look;
  bool isDusty = false;
  // Looks once a second, because Bob's game may not have the avatar at first. The latest look is
  // kept, even if the avatar is gone in a later second.
  for (int second = 0; second < 5; ++second) {
    Play(1);
    const kv_PlayerSync* ann = OtherAvatar();
    if (isAnn || !ann) continue;
    look = Customization::DeserializeSet(ann->customization->CurrentSetName());
    isDusty = WearsMaterial(*ann, "_skin_desert");
  }
  // Ann checks the sleeves of her own view and leaves; everything below runs only in Bob's game.
  if (isAnn) {
    const auto sleeves = FindByName("sleeves")->Get<Renderer>()->SharedMaterial();
    EXPECT_EQ(sleeves->Name(), "m_Customization_Set_BodyArmor_Armor2_skin_desert") << "on her own arms";
    return;
  }
  ASSERT_TRUE(look) << "Bob's game didn't receive Ann's look";
  // The look also holds items that Ann didn't change, so the three new ones only have to be among
  // them.
  EXPECT_THAT(look->ActiveItems, testing::IsSupersetOf({kVest, kDesert, kParting}));
  // The slider goes up to 100, but the look stores a fraction: 20 arrives as 0.2.
  EXPECT_NEAR(look->HairColorFactor, kTone / 100, 0.001f);
  EXPECT_TRUE(isDusty);
}

}
