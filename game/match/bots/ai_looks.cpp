/*
 * Composes random looks as JSON text. DrawKestrun and DrawMonster fill a Look from weighted
 * tables, then Write finds the character in the catalogue, adds skins that suit the drawn armor
 * and joins everything. If the catalogue or the character isn't available, the text is still
 * written, but without skins and without the extra fields for monsters. Each call draws anew, so a
 * caller that needs a lasting look must keep the text.
 */
#include "game/match/bots/ai_looks.h"

#include "engine/base/random.h"
#include "engine/base/text.h"
#include "game/account/character/customization.h"

namespace {

// An item, and the highest random number that selects it.
struct Throw {
  // Limits must ascend within a table, because Draw takes the first entry that isn't below the
  // thrown number.
  int upTo;
  const char* item;
};

std::string Draw(const char* slot, std::span<const Throw> table) {
  // The last limit is also the highest number thrown, so the search always finds an entry; the
  // table must not be empty. In kHair, a 33 is above 16 and 32 but not above 48, and gives Hair2.
  const int thrown = Random::Shared().Between(1, table.back().upTo);
  const auto drawn =
      std::find_if(table.begin(), table.end(), [&](const Throw& each) { return thrown <= each.upTo; });
  return std::string(slot) + drawn->item;
}

constexpr Throw kHair[] = {{16, "NoHair"}, {32, "Hair1"}, {48, "Hair2"},
                           {64, "Hair3"},  {80, "Hair4"}, {99, "Hair5"}};
constexpr Throw kBeard[] = {{16, "NoBeard"}, {32, "Beard1"}, {48, "Beard2"},
                            {64, "Beard3"},  {80, "Beard4"}, {99, "Beard5"}};
constexpr Throw kBodyArmor[] = {{25, "Armor1"}, {50, "Armor2"}, {75, "Armor3"}, {99, "Armor4"}};
// The gaps between the limits are the weights: Armor1 has 50 numbers, Armor2 has 25 and Armor3 has
// 24.
constexpr Throw kLegsArmor[] = {{50, "Armor1"}, {75, "Armor2"}, {99, "Armor3"}};
// Each head armor has a single number, while 11 to 32 all mean none.
constexpr Throw kAccessory[] = {{1, "HeadArmor30"},  {2, "HeadArmor0"},  {3, "HeadArmor1"},
                                {4, "HeadArmor14"},  {5, "HeadArmor20"}, {6, "HeadArmor22"},
                                {7, "HeadArmor23"},  {8, "HeadArmor25"}, {9, "HeadArmor26"},
                                {10, "HeadArmor27"}, {32, "NoAccessory"}};

// These two come from different families, so they are written in full and drawn with an empty
// slot.
constexpr Throw kMonsterHair[] = {{50, "Sundral::Hair::NoHair"}, {99, "Quorl::Hair::MorkinHair1"}};
constexpr Throw kMonsterArmor[] = {{50, "NoArmorMorkin"}, {99, "Armor1Morkin"}};
constexpr Throw kBossAccessory[] = {
    {1, "NoAccessory"}, {2, "HeadArmor1"},  {3, "HeadArmor14"}, {4, "HeadArmor20"}, {5, "HeadArmor22"},
    {6, "HeadArmor23"}, {7, "HeadArmor25"}, {8, "HeadArmor26"}, {9, "HeadArmor27"}, {10, "HeadArmor30"}};

struct Look {
  std::string character, accessory, hair, beard, bodyArmor, legsArmor;
};

Look DrawKestrun() {
  const char* character = Random::Shared().Between(0, 1) == 0 ? "Character_01" : "Character_02";
  // A second throw can override either of the two characters above.
  if (Random::Shared().Between(0, 99) >= 81) character = "Character_20";
  // The values must stand in the order of Look's fields, as they are assigned by position.
  return {character,
          Draw("Kestrun::Accessory::", kAccessory),
          Draw("Kestrun::Hair::", kHair),
          Draw("Kestrun::Beard::", kBeard),
          Draw("Kestrun::BodyArmor::", kBodyArmor),
          Draw("Kestrun::LegsArmor::", kLegsArmor)};
}

Look DrawMonster(MorkinType kind) {
  // For the boss, only the accessory is random; the rest is a fixed outfit.
  if (kind == MorkinType::BossCorran) {
    return {"Character_14",
            Draw("Quorl::Accessory::", kBossAccessory),
            "Quorl::Hair::CorranHair1",
            "Quorl::Beard::NoBeard",
            "Quorl::BodyArmor::Armor5Corran",
            "Quorl::LegsArmor::Armor5Corran"};
  }
  // Kinds not named here get Character_17.
  return {kind == MorkinType::Female     ? "Character_18"
          : kind == MorkinType::Monster1 ? "Character_24"
                                         : "Character_17",
          "Sundral::Accessory::NoAccessory",
          Draw("", kMonsterHair),
          "Sundral::Beard::NoBeard",
          Draw("Quorl::BodyArmor::", kMonsterArmor),
          "Sundral::LegsArmor::NoArmor"};
}

std::shared_ptr<CustomizationCharacter> FindCharacter(const std::string& name) {
  const auto catalogue = Customization::CharacterData();
  if (!catalogue) return nullptr;
  const auto found = std::find_if(catalogue->Characters.begin(), catalogue->Characters.end(),
                                  [&](const auto& character) { return character->Name == name; });
  return found == catalogue->Characters.end() ? nullptr : *found;
}

const std::vector<std::string>& SkinsOf(const CustomizationCharacter::BodyPart& part,
                                        const std::string& item) {
  // Returned for an unknown item, so that the reference stays valid after the call. Otherwise, the
  // result refers to the catalogue's own list.
  static const std::vector<std::string> none;
  const auto found =
      std::find_if(part.Items.begin(), part.Items.end(), [&](const auto& each) { return each->Uid == item; });
  return found == part.Items.end() ? none : (*found)->Skins;
}

// The legs get the skin with the same number as the body's, if they have one.
std::vector<std::string> DrawSkins(const CustomizationCharacter& character, const Look& look) {
  const auto& body = SkinsOf(character.BodyArmor, look.bodyArmor);
  const auto& legs = SkinsOf(character.LegsArmor, look.legsArmor);
  const auto drawOf = [](const std::vector<std::string>& skins) {
    return Random::Shared().Below(0, static_cast<int>(skins.size()));
  };
  std::vector<std::string> skins;
  int drawn = -1;
  // Remembers the number for the legs. If the body draws skin 3, legs with five skins also get 3,
  // but legs with three skins draw again from their own. The same happens if the body has no skins
  // and drawn is still -1.
  if (!body.empty()) skins.push_back(body[drawn = drawOf(body)]);
  if (legs.empty()) return skins;
  if (drawn < 0 || drawn >= std::ssize(legs)) drawn = drawOf(legs);
  skins.push_back(legs[drawn]);
  return skins;
}

std::string Write(const Look& look, bool isMonster) {
  // The character comes first, then the worn items; skins are appended after them.
  std::vector<std::string> items{look.character, look.accessory, look.hair,
                                 look.beard,     look.bodyArmor, look.legsArmor};
  const auto character = FindCharacter(look.character);
  if (character) {
    for (std::string& skin : DrawSkins(*character, look)) items.push_back(std::move(skin));
  }
  // Drawn once and used for both, so that hair and beard have the same colour.
  const std::string colour = Format("{0:0.0}", Random::Shared().Share());
  // The separator closes one string and opens the next, and the text around it supplies the
  // outermost quotes: a and b become ["a", "b"].
  std::string text = "{\"ActiveItems\":[\"" + Join(items, "\", \"") + "\"], \"HairColorFactor\":" + colour +
                     ", \"BeardColorFactor\":" + colour;
  if (isMonster && character) {
    // JSON accepts true and false only in lower case.
    text += ", \"IsFemaleGender\":" + ToLower(ToText(character->IsFemaleGender)) +
            ", \"AnimControllerGroup\":" + ToText(character->AnimControllerGroup);
  }
  return text + "}";
}

}

std::string AILooks::Kestrun() {
  return Write(DrawKestrun(), false);
}
std::string AILooks::Monster(MorkinType kind) {
  return Write(DrawMonster(kind), true);
}
