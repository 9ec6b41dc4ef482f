// Records there and back, and what odd texts do to them.
#include <gmock/gmock.h>

#include "engine/base/json.h"

using testing::ElementsAre;

namespace {

enum class Slot { Head = 1, Body = 2, Legs = 7 };

struct Item {
  std::string name;
  int amount = 3;
  FIELDS(Item, name, amount)
  bool operator==(const Item&) const = default;
};

struct Weapon : Item {
  float spread = 0.4f;
  FIELDS_AFTER(Item, Weapon, spread)
  bool operator==(const Weapon&) const = default;
};

struct Everything {
  bool flag = true;
  std::int64_t large = 0;
  std::uint8_t small = 0;
  double precise = 0;
  Slot slot = Slot::Head;
  DateTime date;
  Vec3 place{0};
  std::optional<int> maybe;
  std::shared_ptr<Item> shared;
  std::vector<Weapon> list;
  std::vector<bool> flags;
  OrderedMap<Slot, std::string> worn;
  OrderedMap<std::string, Item> byName;
  FIELDS(Everything, flag, large, small, precise, slot, date, place, maybe, shared, list, flags, worn, byName)
};

Everything Filled() {
  Everything all;
  all.flag = false;
  all.large = 9'007'199'254'740'993;  // a double can't hold it
  all.small = 255;
  all.precise = 0.1 + 0.2;
  all.slot = Slot::Legs;
  all.date = DateTime(2024, 5, 6, 7, 8, 9, DateTime::Kind::Utc);
  all.place = {1, 2.5f, 0.1f};
  all.maybe = 0;
  all.shared = std::make_shared<Item>(Item{"кепка", 1});
  all.list = {{{"rifle", 2}, 0.7f}, {}};
  all.flags = {true, false};
  all.worn = {{Slot::Legs, "boots"}, {Slot::Body, "vest"}};
  all.byName = {{"b", {"x", 1}}, {"a", {"y", 2}}};
  return all;
}

constexpr std::string_view kFilledText =
    R"({"flag":false,"large":9007199254740993,"small":255,"precise":0.30000000000000004,"slot":7,)"
    R"("date":"2024-05-06T07:08:09Z","place":[1.0,2.5,0.1],"maybe":0,"shared":{"name":"кепка","amount":1},)"
    R"("list":[{"name":"rifle","amount":2,"spread":0.7},{"name":"","amount":3,"spread":0.4}],)"
    R"("flags":[true,false],"worn":{"7":"boots","2":"vest"},)"
    R"("byName":{"b":{"name":"x","amount":1},"a":{"name":"y","amount":2}}})";

TEST(Records, KeepEveryKindOfFieldThereAndBack) {
  const Json written = Filled();
  EXPECT_EQ(JsonText(written), kFilledText);

  Everything read;
  Json::parse(kFilledText).get_to(read);
  EXPECT_EQ(JsonText(read), kFilledText);
  EXPECT_EQ(read.large, 9'007'199'254'740'993);
  EXPECT_EQ(read.list[0].spread, 0.7f);
  EXPECT_EQ(read.worn.begin()->first, Slot::Legs);
}

}
