/*
 * Validates the parsed model book in three steps, with CheckBook as the entry point. First, each
 * entry goes through the Check that Lists() assigns to its list; these checks are built from
 * Member tables and nested with templates such as ListOf and Named. Then the names that code
 * relies on are looked up, and finally CheckColours follows the models into the shapes they use.
 * Faults travel as exceptions; CheckBook turns those of guns into warnings and erases the guns.
 * The order matters, because the colour step indexes by names that the first step has proved to
 * exist.
 */
#include "content/models/book_check.h"

#include "content/content_file.h"
#include "content/models/model_book.h"
#include "engine/base/text.h"
#include "engine/picture/effects.h"
#include "engine/storage/resources.h"

namespace {

using json_binding::AtPlace, json_binding::ThrowWrongKind, json_binding::WrongKind;

constexpr float kLargest = 500;  // metres
constexpr int kDeepest = 8;      // levels of shapes that use other shapes

// Throws a description of the problem if the value is invalid.
using Check = void (*)(const Json& value, const Json& lists);
// A permitted member of an object. The check runs only if the member is present; isNeeded makes
// its absence a fault.
struct Member {
  std::string_view name;
  Check check;
  bool isNeeded = false;
};
constexpr bool kNeeded = true;

// Compares in both directions: the first loop rejects members that the table doesn't know, the
// second finds needed ones that are absent. A null is rejected as well, so it can't stand in for
// leaving a member out.
void CheckMembers(const Json& entry, std::span<const Member> members, const Json& lists) {
  if (!entry.is_object()) ThrowWrongKind("an object", entry);
  for (const auto& [name, value] : entry.items()) {
    const auto known = std::ranges::find(members, name, &Member::name);
    if (known == members.end()) throw WrongKind("has the unknown member " + name);
    AtPlace(name, [&, &value = value] {
      if (value.is_null()) throw WrongKind("is empty");
      known->check(value, lists);
    });
  }
  for (const Member& member : members) {
    if (member.isNeeded && !entry.contains(member.name))
      throw WrongKind("lacks the member " + std::string(member.name));
  }
}
// Turns a table into a plain function, so that it fits the Check pointer and can be nested in
// ListOf or Named. The table is a template argument and therefore must have static storage, like
// the constants below.
template <const auto& members>
void Record(const Json& value, const Json& lists) {
  CheckMembers(value, members, lists);
}

// Applies one check to each element, with its index as the place. An empty list passes.
template <Check check>
void ListOf(const Json& value, const Json& lists) {
  if (!value.is_array()) ThrowWrongKind("a list", value);
  for (std::size_t i = 0; i < value.size(); ++i) AtPlace(i, [&] { check(value[i], lists); });
}
// For objects whose member names are free, such as colours: only the values are checked, not the
// names.
template <Check check>
void Named(const Json& value, const Json& lists) {
  if (!value.is_object()) ThrowWrongKind("an object", value);
  for (const auto& [name, one] : value.items()) AtPlace(name, [&, &one = one] { check(one, lists); });
}

// Reads the value only for the exception that a wrong type causes; the result is dropped.
template <class T>
void Is(const Json& value, const Json&) {
  ReadStrictly<T>(value);
}
// Both limits are included: 0 and 500 pass, -1 and 501 don't.
void Length(const Json& value, const Json&) {
  const auto metres = ReadStrictly<float>(value);
  if (metres < 0 || metres > kLargest) throw WrongKind("isn't a valid length");
}
template <int count>
void Lengths(const Json& value, const Json& lists) {
  ListOf<Length>(value, lists);
  if (value.size() != count) throw WrongKind("needs " + std::to_string(count) + " numbers");
}
// Zero is rejected, too: the Flash of an effect's lamp divides by this time.
void Seconds(const Json& value, const Json&) {
  if (ReadStrictly<float>(value) <= 0) throw WrongKind("must be above 0");
}
// Takes one length or a pair of them: both 0.2 and [0.2, 0.1] pass.
void Top(const Json& value, const Json& lists) {
  if (value.is_array()) return Lengths<2>(value, lists);
  Length(value, lists);
}
// Takes true, false, the word "shots" or three lengths. Another string ends up in Lengths and
// fails there because it isn't a list.
void Solid(const Json& value, const Json& lists) {
  if (!value.is_boolean() && value != "shots") Lengths<3>(value, lists);
}
// Builds the same path from which AddAnimator in figures.cpp loads the controller, so a misspelt
// name is found here and not when a figure is built.
void Moves(const Json& value, const Json&) {
  const std::string path = "Animators/" + ReadStrictly<std::string>(value);
  if (!Resources::Has(path)) throw WrongKind("there is no " + path);
}
// Wants # and exactly six hexadecimal digits. "#fff" fails by its size, "#40c0fg" by the search,
// which starts at 1 to skip the #.
void Code(const Json& value, const Json&) {
  const auto text = ReadStrictly<std::string>(value);
  if (text.size() != 7 || text[0] != '#' || text.find_first_not_of("0123456789abcdefABCDEF", 1) != text.npos)
    throw WrongKind("isn't a colour like #40c0ff");
}

// These are arrays with names because a string literal can't be a template argument, which NameIn
// needs.
constexpr char kShapes[] = "shapes", kSkeleton[] = "skeleton", kBodies[] = "bodies", kClothes[] = "clothes",
               kPalettes[] = "palettes", kHolds[] = "holds", kProps[] = "props";
// Checks a reference to an entry of another list. It searches the whole book, so the order of
// definitions doesn't matter, and a list that is absent counts as one without the name.
template <const char* list>
void NameIn(const Json& value, const Json& lists) {
  const auto name = ReadStrictly<std::string>(value);
  if (!lists.contains(list) || !lists[list].contains(name))
    throw WrongKind("there is no " + name + " among the " + list);
}

constexpr Check kFlag = Is<bool>, kNumber = Is<float>, kText = Is<std::string>, kVector = Is<Vec3>,
                kColours = Named<Is<std::string>>;

// No member is marked as needed, because a part needs one of several shapes. Part checks that
// after the table.
constexpr std::array kPart{
    Member{"box", Lengths<3>}, Member{"rod", Lengths<2>},      Member{"sphere", Length},
    Member{"top", Top},        Member{"capsule", Lengths<2>},  Member{"at", kVector},
    Member{"turn", kVector},   Member{"colour", kText},        Member{"bone", NameIn<kSkeleton>},
    Member{"mirror", kFlag},   Member{"use", NameIn<kShapes>}, Member{"scale", Length},
    Member{"sides", Is<int>},  Member{"colours", kColours},    Member{"crown", kFlag},
};
void Part(const Json& value, const Json& lists) {
  CheckMembers(value, kPart, lists);
  // Counts the shapes present: box with top gives 1 and passes, box with rod gives 2 and fails,
  // and a part with only a position gives 0 and fails.
  int shapes = 0;
  for (const char* shape : {"box", "rod", "sphere", "capsule", "use"}) shapes += value.contains(shape);
  if (shapes != 1) throw WrongKind("needs one of box, rod, sphere, capsule and use");
}
constexpr Check kParts = ListOf<Part>;

// AddSkeleton reads "at" without a default, so it is needed. A bone without "above" is attached to
// the skeleton itself.
constexpr std::array kBone{Member{"above", NameIn<kSkeleton>}, Member{"at", kVector, kNeeded},
                           Member{"turn", kVector}, Member{"box", Lengths<3>}, Member{"boxAt", kVector}};
constexpr std::array kCharacter{Member{"body", NameIn<kBodies>, kNeeded},
                                Member{"colours", kColours, kNeeded},
                                Member{"wears", Named<NameIn<kClothes>>},
                                Member{"hairTone", kNumber},
                                Member{"size", Length},
                                Member{"animator", Moves}};
constexpr std::array kCloth{Member{"parts", kParts, kNeeded}, Member{"colours", kColours}};
constexpr std::array kSkin{Member{"pattern", kNumber}, Member{"first", Code}, Member{"second", Code},
                           Member{"smoothness", kNumber}, Member{"metal", kNumber}};
constexpr std::array kGun{Member{"palette", NameIn<kPalettes>, kNeeded},
                          Member{"colours", kColours},
                          Member{"muzzle", kVector},
                          Member{"body", kParts, kNeeded},
                          Member{"two", kFlag},
                          Member{"breechblock", kParts},
                          Member{"magazine", kParts},
                          Member{"sight", kNumber}};
constexpr std::array kUniverse{Member{"light", Code, kNeeded}};

// Checks a key of a hand's path: its time in seconds, and up to six numbers.
void Key(const Json& value, const Json& lists) {
  // From one to seven numbers pass: [0.2] is a time alone, while an empty list or eight numbers
  // fail.
  ListOf<kNumber>(value, lists);
  if (value.empty() || value.size() > 7) throw WrongKind("needs a time in seconds and up to six numbers");
}
constexpr Check kWay = ListOf<Key>;
constexpr std::array kMove{Member{"length", Seconds, kNeeded},
                           Member{"loop", kFlag},
                           Member{"free", kFlag},
                           Member{"right", kWay},
                           Member{"left", kWay},
                           Member{"breechblock", kWay},
                           Member{"magazine", kWay}};
constexpr std::array kStances{Member{"hold", Key}, Member{"ready", Key}};
// Even a hold that names another in "like" needs "moves", but the object may be empty.
constexpr std::array kHold{Member{"like", NameIn<kHolds>}, Member{"own", Record<kStances>},
                           Member{"others", Record<kStances>}, Member{"pair", kFlag},
                           Member{"moves", Named<Record<kMove>>, kNeeded}};

// Serves only as a type for Is: the value is read into it and discarded, so FIELDS takes the place
// of a Member table. Break below works the same way.
struct Ride {
  Vec3 way{0};
  float seconds = 1, turn = 0;
  FIELDS(Ride, way, seconds, turn)
};
struct Break {
  int health = 0;
  std::string HitType, DestroyFx, DestroyPrefab;
  bool IsDestructible = true;
  FIELDS(Break, health, HitType, DestroyFx, DestroyPrefab, IsDestructible)
};
constexpr std::array kPropEffect{Member{"effect", kText, kNeeded}, Member{"at", kVector, kNeeded}};
constexpr std::array kProp{Member{"parts", kParts, kNeeded},
                           Member{"colours", kColours},
                           Member{"material", Named<kNumber>},
                           Member{"surface", kText},
                           Member{"solid", Solid},
                           Member{"tag", kText},
                           Member{"climbed", kFlag},
                           Member{"moves", Is<Ride>},
                           Member{"breaks", Is<Break>},
                           Member{"effects", ListOf<Record<kPropEffect>>},
                           Member{"with", ListOf<NameIn<kProps>>}};
constexpr std::array kDebris{Member{"parts", kParts, kNeeded},   Member{"colours", kColours},
                             Member{"surface", kText},           Member{"material", Named<kNumber>},
                             Member{"effect", kText, kNeeded},   Member{"sound", kText, kNeeded},
                             Member{"seconds", Seconds, kNeeded}};

// Adds to the look of the particles what AddParticles in effects.cpp reads from the same record.
// The budget has the type that AddBudget takes for its metres.
struct Cloud : Particles::Look {
  Vec3 at{0}, turn{0};
  float glow = 0;
  std::uint8_t budget = 0;
  FIELDS_AFTER(Particles::Look, Cloud, at, turn, glow, budget)
};
constexpr std::array kLamp{Member{"color", Is<Color>}, Member{"intensity", kNumber}, Member{"range", Length},
                           Member{"seconds", Seconds}};
constexpr std::array kEffect{Member{"particles", ListOf<Is<Cloud>>}, Member{"lamp", Record<kLamp>},
                             Member{"parts", kParts}, Member{"colours", kColours}, Member{"glow", kNumber}};

// The fields of guns and bullets are checked in weapons.cpp and shots.cpp.
void Anything(const Json&, const Json&) {}

// A list of the book, and the entries in it that the code refers to by name.
struct List {
  // The name must match the key in the book exactly, since CheckBook finds the check by it.
  std::string_view name;
  Check check;
  std::vector<std::string_view> needed = {};
};
// A new list in the book needs a line here, or its entries are rejected. The needed names protect
// code that looks them up without a test: AddGunPlaces dereferences the bones "RightHand" and
// "LeftHand", and BuildCrate uses "chestBox" and "chestLid".
const std::vector<List>& Lists() {
  static const std::vector<List> lists{
      {"colours", Is<std::string>},
      {"hairTones", Code},
      {"skeleton", Record<kBone>, {"RightHand", "LeftHand", "RightUpperArm", "LeftUpperArm"}},
      {"shapes", kParts, {"chestBox", "chestLid"}},
      {"bodies", kParts},
      {"characters", Record<kCharacter>},
      {"clothes", Record<kCloth>},
      {"skins", Record<kSkin>},
      {"palettes", kColours},
      {"guns", Record<kGun>},
      {"gunKinds", Anything, {"All"}},
      {"gunExceptions", Anything},
      {"bullets", Anything, {"All"}},
      {"universes", Record<kUniverse>, {"KS"}},
      {"holds", Record<kHold>, {"All", "StaffShown", "RifleShown"}},
      {"props",
       Record<kProp>,
       {"MedKit", "AmmoBox", "Flare", "Crate", "BreakableCrate", "BreakablePane", "ExplodingBarrel",
        "Platform", "PictureFrame", "GuideRing", "ShootingTarget"}},
      {"debris", Record<kDebris>},
      {"effects",
       Record<kEffect>,
       {"MuzzleFlash", "MuzzleSmoke", "ShellPistol", "ShellRifle", "ShellShotgun", "Bolt", "BoltBurst",
        "Explosion", "HitOnSelf", "KitGlow", "FlareSmoke", "Landing", "Drop", "GuideGlow", "RiseDig",
        "RiseBurst", "RiseHeave"}},
  };
  return lists;
}

// A call without template arguments means this function, not the template above. The name must
// exist, because indexing a constant Json by an absent key is undefined and doesn't throw.
const Json& Named(const Json& list, const Json& name) {
  return list[name.get<std::string>()];
}

// Checks that all colours exist. A shape gets its colours from the model that uses it, so this starts at the
// models.
void CheckColours(const Json& parts, const Palette& palette, const Json& lists, int depth = 0) {
  // Also ends the recursion for a shape that uses itself, directly or through others. The model's
  // own parts are at depth 0, so eight nested levels pass and the ninth throws.
  if (depth > kDeepest) throw WrongKind("shapes are nested too deeply");
  for (std::size_t i = 0; i < parts.size(); ++i) {
    AtPlace(i, [&] {
      const Json& part = parts[i];
      const auto own = part.find("colours");
      if (!part.contains("use")) {
        // Called only for the exception if the colour is unknown. A part that names no colour asks
        // for "main", so the palette must have that one.
        palette.Find(part.value("colour", std::string("main")));
      } else if (own == part.end()) {
        CheckColours(Named(lists["shapes"], part["use"]), palette, lists, depth + 1);
      } else {
        // The part's own colours apply to this shape and to those nested in it; its siblings keep
        // the palette that was passed in.
        CheckColours(Named(lists["shapes"], part["use"]), Palette(*own, palette), lists, depth + 1);
      }
    });
  }
}
void CheckColours(std::string_view list, const Json& entry, const Json& lists) {
  // Colours are strings, and shapes and bodies are lists, so they stop here. The latter two are
  // checked through the models that use them.
  if (!entry.is_object()) return;
  static const Json none = Json::object();
  // Three layers build on each other: the book's common colours, the gun's palette and the entry's
  // own colours. For entries other than guns, the middle layer is empty.
  const Palette common(lists["colours"]);
  const Palette ofGun(list == "guns" ? Named(lists["palettes"], entry["palette"]) : none, common);
  const Palette own(entry.contains("colours") ? entry["colours"] : none, ofGun);
  for (const char* parts : {"parts", "body", "breechblock", "magazine"}) {
    // The type matters for "body": in a gun it is a list of parts, but in a character it is the
    // name of a body, which is resolved below.
    if (entry.contains(parts) && entry[parts].is_array())
      AtPlace(parts, [&] { CheckColours(entry[parts], own, lists); });
  }
  if (list == "characters") CheckColours(Named(lists["bodies"], entry["body"]), own, lists);
}

}

std::string PlaceInBook(const BookFiles& files, const std::string& list, const std::string& name) {
  // An entry without a known file still gets a readable place, such as "content/models: holds:
  // All".
  const auto file = files.find({list, name});
  return (file == files.end() ? "content/models" : PlaceOfFile(file->second)) + ": " + list + ": " + name;
}

void CheckBook(Json& lists, const BookFiles& files) {
  // Collects the guns to erase after each pass, because erasing them inside the loops would
  // disturb the iteration.
  std::set<std::string> faultyGuns;
  const auto inEachEntry = [&](const auto& check) {
    for (const auto& [list, entries] : lists.items()) {
      for (const auto& [name, entry] : entries.items()) {
        try {
          Within(PlaceInBook(files, list, name), [&, &list = list, &entry = entry] { check(list, entry); });
        } catch (const std::runtime_error& fault) {
          // A fault outside the guns leaves CheckBook here and ends the whole check.
          if (list != "guns") throw;
          if (faultyGuns.insert(name).second) Log::Warning(fault.what());
        }
      }
    }
  };
  inEachEntry([&](const std::string& name, const Json& entry) {
    const auto list = std::ranges::find(Lists(), name, &List::name);
    if (list == Lists().end()) throw WrongKind("there is no such list");
    list->check(entry, lists);
  });
  for (const List& list : Lists()) {
    for (const std::string_view name : list.needed) {
      if (!lists.contains(list.name) || !lists[list.name].contains(name))
        throw std::runtime_error(Format("content/models: there is no {0} among the {1}", name, list.name));
    }
  }
  // Must precede the colour pass, which looks up a gun's palette without testing that the gun
  // names an existing one.
  for (const std::string& gun : faultyGuns) lists["guns"].erase(gun);
  inEachEntry([&](const std::string& list, const Json& entry) { CheckColours(list, entry, lists); });
  // Removes the guns whose colours failed. For those erased before, this does nothing.
  for (const std::string& gun : faultyGuns) lists["guns"].erase(gun);
}
