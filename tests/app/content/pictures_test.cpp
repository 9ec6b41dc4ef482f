// All pictures that the economy refers to are in content/pictures.json.
#include "game/account/catalogue/pictures.h"
#include "content/content.h"
#include "content/economy/economy.h"
#include "engine/storage/files.h"
#include "engine/storage/picture.h"
#include "engine/window/widgets/outline.h"
#include "tests/support/world_test.h"

namespace {

// Collects the values of all members "PreviewIcon" and "UniverseIcon", at any depth.
void Collect(const Json& in, std::set<std::string>& names) {
  // Ends the recursion at texts, numbers and null. It also covers a value that couldn't be parsed,
  // which is neither a list nor an object.
  if (!in.is_structured()) return;
  // For a list, items() gives the positions as names, so objects inside lists are searched too.
  for (const auto& [member, value] : in.items()) {
    // An icon member that holds something other than a text isn't taken as a name, but searched
    // like any other value.
    if ((member == "PreviewIcon" || member == "UniverseIcon") && value.is_string()) {
      names.insert(value.get<std::string>());
    } else {
      Collect(value, names);
    }
  }
}

// Gathers names from three sources: the custom data of the catalogue's items, the characters, and
// the locked universes, whose names themselves serve as names of pictures.
std::set<std::string> NamedByTheEconomy() {
  const EconomyContent content = ReadEconomy();
  std::set<std::string> names;
  // Custom data that isn't valid JSON gives a discarded value instead of an exception, and Collect
  // ignores it.
  for (const CatalogItem& item : content.backend.items)
    if (!item.CustomData.empty()) Collect(Json::parse(item.CustomData, nullptr, false), names);
  Collect(Json(content.characters), names);
  for (const std::string& universe : content.characters.LockedUniverses) names.insert(universe);
  names.erase("");
  return names;
}

TEST(PicturesTest, EveryPictureNamedByTheEconomyExists) {
  Resources::AddFileKinds();
  // Missing names are collected first, so a single run lists all of them.
  std::string missing;
  const auto names = NamedByTheEconomy();
  for (const std::string& name : names) {
    if (!PictureOf(name)) missing += name + "\n";
  }
  EXPECT_EQ(missing, "");
  // Guards against a collection that finds nothing, with which the test would pass without
  // checking a picture.
  EXPECT_GT(names.size(), 100u);
}

// PictureOf gets only the part of the path after the last slash and must lead back to the whole
// path. Two pictures with the same last part in different folders would therefore fail here,
// because one name can't lead to both.
TEST(PicturesTest, EachPictureIsFoundByItsName) {
  Resources::AddFileKinds();
  const Json pictures = DrawnPictures();
  for (const auto& [path, look] : pictures.items()) {
    const auto picture = PictureOf(path.substr(path.rfind('/') + 1));
    EXPECT_EQ(picture ? picture->Path() : "none", path);
  }
}

TEST(PicturesTest, OutlinesAddAndCutShapes) {
  // The polygon covers only the left half, x from 10 to 50, and its mirror image reaches to 90.
  // The circle then cuts a hole into both. The line is drawn four times, each turned by a quarter,
  // so its third or second copy lies around (90, 50). It names no colour and is expected to be
  // white.
  const Json shapes = Json::parse(R"([
    { "polygon": [[10, 10], [50, 10], [50, 90], [10, 90]], "mirror": true, "colour": "#ff0000" },
    { "circle": [50, 50, 20], "cut": true }, { "line": [[50, 0], [50, 20]], "width": 10, "repeat": 4 } ])");
  const Texture picture = DrawOutline(shapes, 100);
  const auto at = [&](int x, int y) {
    // Pixels are stored in rows of 100 with four bytes each, so (90, 50) begins at byte 20360.
    const auto* pixel = &picture.Pixels()[(y * 100 + x) * 4];
    return std::vector<int>(pixel, pixel + 4);
  };
  const std::vector<int> red{255, 0, 0, 255}, white{255, 255, 255, 255}, clear{0, 0, 0, 0};
  EXPECT_EQ(at(20, 20), red);
  EXPECT_EQ(at(80, 80), red) << "the mirrored half is missing";
  EXPECT_EQ(at(50, 50), clear) << "the hole is missing";
  EXPECT_EQ(at(90, 50), white) << "the line must be turned by 90 degrees";
  EXPECT_EQ(at(3, 3), clear);
}

TEST(PicturesTest, OutlinesHaveTheAreaOfTheirShape) {
  // The areas come from geometry. The line is 94.3 long and 0.8 wide, which gives about 76. The
  // ring's width lies inside its radius: pi * (30² - 29.5²) is 93.5. The box has 50 * 40 = 2000,
  // less 85.8 for four corners rounded with the radius 10.
  const std::pair<const char*, float> areas[]{{R"({ "polygon": [[10, 10], [90, 30], [20, 80]] })", 2700},
                                              {R"({ "line": [[10, 20], [90, 70]], "width": 0.8 })", 76},
                                              {R"({ "circle": [40, 50, 30] })", 2827.4f},
                                              {R"({ "ring": [40, 50, 30, 0.5] })", 93.5f},
                                              {R"({ "box": [20, 30, 50, 40, 10] })", 1914.2f}};
  for (const auto& [shape, area] : areas) {
    const Texture picture = DrawOutline(Json::array({Json::parse(shape)}), 100);
    float sum = 0;
    // Adds up the opacity, the fourth byte of each pixel. A pixel on an edge counts in part, so
    // even a line thinner than a pixel has a measurable area.
    for (std::size_t i = 3; i < picture.Pixels().size(); i += 4) sum += picture.Pixels()[i] / 255.0f;
    EXPECT_NEAR(sum, area, area * 0.03f) << shape;
  }
}

class ModelsOfPicturesTest : public WorldTest {};

TEST_F(ModelsOfPicturesTest, ModelsUsedByPicturesExist) {
  RegisterContent();
  const Json pictures = DrawnPictures();
  const auto check = [](const std::string& name, const Json& look) {
    for (const char* member : {"model", "mesh", "material"}) {
      if (!look.contains(member)) continue;
      EXPECT_TRUE(Resources::LoadAny(look[member].get<std::string>())) << name << ": " << member;
    }
  };
  for (const auto& [name, look] : pictures.items()) {
    EXPECT_TRUE(Resources::Load<Sprite>(name)) << name;
    // Outlines are drawn from their own shapes, so there are no models to look for.
    if (look.contains("outline")) continue;
    check(name, look);
    // Further objects in the same picture have the same members as the main one, so the same check
    // applies.
    const Json others = look.value("with", Json::array());
    for (const Json& other : others) check(name, other);
  }
}

}
