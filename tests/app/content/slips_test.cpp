// Typing errors in content files: they either disable only the entry that has them, or stop the game at
// startup with the file and place.
#include "app/services.h"
#include "content/content.h"
#include "content/economy/economy.h"
#include "content/levels/check.h"
#include "content/models/model_book.h"
#include "engine/base/known_members.h"
#include "engine/storage/files.h"
#include "engine/storage/resources.h"
#include "game/account/purchases/in_apps.h"
#include "game/match/weapons/weapon_factory.h"
#include "tests/support/world_test.h"

namespace {

using testing::HasSubstr;

// Changes a single value in a content file that is held in memory and then runs the code that
// reads it. A Slip describes the change, With() applies it to the current text, and Replace()
// registers the result under the same name, where later readers find it. Mistakes in weapons must
// only remove the weapon concerned, while those in the economy, models and levels must end in an
// exception that names the file and the place.
struct Slip {
  std::string file, place;  // place: a JSON pointer
  Json value;               // null removes the member
  std::string fault;
};

std::string TextOf(const std::string& file) {
  return Resources::Load<TextResource>(file)->text;
}
// Relies on Resources::Add taking the place of an entry with the same name. The files on the disk
// stay as they are.
void Replace(const std::string& file, std::string text) {
  Resources::Add(file, std::make_shared<TextResource>(std::move(text)));
}

// Starts from the text that is registered at the moment, so several calls with Replace() in
// between add up their mistakes.
std::string With(const Slip& slip) {
  Json file = Json::parse(TextOf(slip.file));
  const Json::json_pointer place(slip.place);
  // A member can only be erased through its parent: for "/16/FireRate" that is "/16" and the key
  // FireRate. This works for members of objects, but not for elements of lists, and null can't be
  // set as a value.
  if (slip.value.is_null()) {
    file[place.parent_pointer()].erase(place.back());
  } else {
    // Also adds a member that doesn't exist yet, which is how misspelt names such as Dammage get
    // into the file.
    file[place] = slip.value;
  }
  return file.dump();
}

class SlipsTest : public WorldTest {
 protected:
  // Checks that each of these mistakes alone stops the game at startup.
  static void EachEnds(const std::vector<Slip>& slips, const std::function<void()>& start) {
    for (const Slip& slip : slips) {
      const std::string whole = TextOf(slip.file);
      Replace(slip.file, With(slip));
      // Only a std::runtime_error counts as a proper end. The JSON library's own exceptions aren't
      // derived from it, so one that gets through unchanged fails the test.
      try {
        start();
        ADD_FAILURE() << slip.file << slip.place << " is wrong, but the game starts";
      } catch (const std::runtime_error& end) {
        EXPECT_THAT(end.what(), HasSubstr("content/" + slip.file + ".json: ")) << slip.place;
        EXPECT_THAT(end.what(), HasSubstr(slip.fault));
      }
      // Without this, the next start would stop at the old mistake and never reach the new one.
      Replace(slip.file, whole);
    }
  }
};

TEST_F(SlipsTest, AMistakeInAWeaponRemovesOnlyThatWeapon) {
  const std::string file = "Configs/Weapons";
  // Parsed before the changes, so it still has the right ids and the full number of weapons for
  // the comparisons below.
  const Json whole = Json::parse(TextOf(file));
  // The store's banners sell skins of the first of these weapons.
  const std::vector<Slip> slips{{file, "/9/GunID", "five", {}},           {file, "/12/Type", "Snipper", {}},
                                {file, "/13/Template", "KS_Rifle_9", {}}, {file, "/15/Damage", "much", {}},
                                {file, "/16/FireRate", nullptr, {}},      {file, "/19/Dammage", 5, {}}};
  // Here all six mistakes are in the file at once, unlike in EachEnds.
  for (const Slip& slip : slips) Replace(file, With(slip));
  // The seventh weapon has a correct entry in the table, but its model has a wrong palette. This
  // shows that a mistake in models/guns costs only the weapon that uses it.
  const std::string look = whole[21]["Template"];
  Replace("models/guns", With({"models/guns", "/guns/" + look + "/palette", "KQ", {}}));
  StartServices({"", Files::PlayerFolder() / "services", false});
  RegisterContent();
  // Six weapons are lost through the table and one through its model, so seven are missing in
  // total.
  EXPECT_EQ(WeaponFactory::GetGunSettings().value().size(), whole.size() - slips.size() - 1);
  // Place 20 is untouched and lies between two broken entries. It must survive, while the other
  // places must give no weapon.
  for (const std::size_t place : {9, 12, 13, 15, 16, 19, 20, 21})
    EXPECT_EQ(WeaponFactory::GetGun(whole[place]["GunID"]) != nullptr, place == 20) << place;
  // A banner goes together with the weapon whose skin it sells, and the banner of another weapon
  // stays.
  EXPECT_FALSE(InApps::Find(std::string(InApps::kPrefix) + "bannerskinflamesrf401"));
  EXPECT_TRUE(InApps::Find(std::string(InApps::kPrefix) + "bannerskinflamesrf202"));
}

// The expected texts show how exact the messages have to be: they name the entry by its position
// or its name, then the member, then what was expected there.
TEST_F(SlipsTest, AMistakeInSomethingEssentialStopsTheGame) {
  EachEnds(
      {{"Configs/Bots", "/Bots/3/Name", 7, "Bots[3]: Name: expected a text"},
       {"Configs/Universes", "/0/Tags", nullptr, "KESTRUN needs a Name and Tags"},
       {"Configs/KillSignColors", "/5", 7, "[5]: expected a text"},
       {"Configs/PlayerState", "/Loadouts/0/Meele", 4, "Loadouts[0]: has the unknown member Meele"},
       {"Configs/Customize/Character", "/Characters/0/Melee", nullptr, "Character_01: has no melee weapon"},
       {"economy/rules", "/renamePrize", 5, "has the unknown member renamePrize"},
       {"economy/upgrades", "/Weapons/1/Parts", "many", "Weapons[1]: Parts: expected a whole number"},
       {"economy/goods", "/0/Items/item_gold/PreviewIcon", 7, "item_gold"},
       {"economy/products", "/SkinBanners/Money", "much", "SkinBanners: Money: expected a number"}},
      LoadEconomy);
}

// In the case with two colours, main refers to coal and coal back to main, so looking up either
// would never end. This has to be noticed as a mistake of its own.
TEST_F(SlipsTest, AMistakeInAModelStopsTheGame) {
  EachEnds(
      {{"models/props", "/props/Barrel/parts/0/colour", "reed", "Barrel: parts[0]: there is no colour reed"},
       {"models/props", "/props/Barrel/parts/0/boqs", 1, "Barrel: parts[0]: has the unknown member boqs"},
       {"models/props", "/props/Barrel/parts", nullptr, "props: Barrel: lacks the member parts"},
       {"models/props", "/props/Barrel/colours", {{"main", "coal"}, {"coal", "main"}}, "refers to itself"},
       {"models/gun_moves", "/holds/Pair/moves/fire/length", "long",
        "moves: fire: length: expected a number"},
       {"models/effects", "/effects/MuzzleFlash/particles/0/sise", 1,
        "particles[0]: has the unknown member"}},
      [] { ModelBook::Shared(); });
}

TEST_F(SlipsTest, AMistakeInALevelStopsTheGame) {
  // Belongs to the size "large": that block is logged and left out, and CheckPlans then stops
  // because the level has errors. Outside such a check, a level with this mistake would only lack
  // the block.
  ExpectError("levels/castle: blocks[4] is left out: size: expected a list");
  // Runs while the files are still whole, so only CheckPlans meets the mistakes.
  RegisterContent();
  EachEnds({{"levels/castle", "/blocks/4/size", nullptr, "blocks[4] lacks the member size"},
            {"levels/castle", "/blocks/4/size", "large", "has the errors"},
            {"levels/castle", "/blocks/4/layer", "Cellar", "blocks[4] has the unknown layer Cellar"},
            {"levels/castle", "/objects/0/template", "Props/Barell",
             "objects[0]: template: there is no Props/Barell"},
            {"levels/abbey", "/spawns", Json::array(), "0 spawns for All, but 8 are needed"}},
           CheckPlans);
}

}
