// Records are written and read without loss. Unusual texts can't do any harm.
#include <gmock/gmock.h>

#include "engine/base/json.h"

namespace {

// The numbers have gaps, so a position written in place of the value would be noticed.
enum class Slot { Head = 1, Body = 2, Legs = 7 };

struct Item {
  std::string name;
  // The default isn't zero, which tells a field that kept its default from one that was reset.
  int amount = 3;
  FIELDS(Item, name, amount)
  bool operator==(const Item&) const = default;
};

struct Weapon : Item {
  float spread = 0.4f;
  // Fields of the base are written before the added ones, so a weapon's text starts like that of
  // an item.
  FIELDS_AFTER(Item, Weapon, spread)
  bool operator==(const Weapon&) const = default;
};

// Has no comparison of its own, so the tests compare its JSON text and a few chosen fields.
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

// Gives the fields values that differ from their defaults, so that a field lost on the way shows
// up. Both maps are filled against their sorted order, with 7 before 2 and "b" before "a", to
// reveal any sorting.
Everything Filled() {
  Everything all;
  all.flag = false;
  all.large = 9'007'199'254'740'993;  // a double can't represent this number
  all.small = 255;
  // The sum isn't quite 0.3 and needs 17 digits to be read back as the same double.
  all.precise = 0.1 + 0.2;
  all.slot = Slot::Legs;
  all.date = DateTime(2024, 5, 6, 7, 8, 9, DateTime::Kind::Utc);
  all.place = {1, 2.5f, 0.1f};
  // A zero that is present must not be mistaken for a missing value.
  all.maybe = 0;
  all.shared = std::make_shared<Item>(Item{"кепка", 1});
  all.list = {{{"rifle", 2}, 0.7f}, {}};
  all.flags = {true, false};
  all.worn = {{Slot::Legs, "boots"}, {Slot::Body, "vest"}};
  all.byName = {{"b", {"x", 1}}, {"a", {"y", 2}}};
  return all;
}

// Enumerators appear as numbers, also as map keys, where JSON demands text. Floats take the
// shortest form that reads back as the same float, so 0.7f is 0.7 and not 0.699999988.
constexpr std::string_view kFilledText =
    R"({"flag":false,"large":9007199254740993,"small":255,"precise":0.30000000000000004,"slot":7,)"
    R"("date":"2024-05-06T07:08:09Z","place":[1.0,2.5,0.1],"maybe":0,"shared":{"name":"кепка","amount":1},)"
    R"("list":[{"name":"rifle","amount":2,"spread":0.7},{"name":"","amount":3,"spread":0.4}],)"
    R"("flags":[true,false],"worn":{"7":"boots","2":"vest"},)"
    R"("byName":{"b":{"name":"x","amount":1},"a":{"name":"y","amount":2}}})";

TEST(Records, KeepEveryKindOfFieldInJson) {
  const Json written = Filled();
  EXPECT_EQ(JsonText(written), kFilledText);

  Everything read;
  Json::parse(kFilledText).get_to(read);
  EXPECT_EQ(JsonText(read), kFilledText);
  // On a detour through double this would end in 992.
  EXPECT_EQ(read.large, 9'007'199'254'740'993);
  EXPECT_EQ(read.list[0].spread, 0.7f);
  EXPECT_EQ(read.worn.begin()->first, Slot::Legs);
}

TEST(Records, ReadUnusualTexts) {
  // Missing and null fields keep their defaults, unknown ones are ignored, and the last of two
  // equal names wins. A number must fit its field: 5.0 is whole and becomes 5, but 1.5 isn't, and
  // 2147483648 is one more than an int holds. Text and true aren't converted to numbers. One bad
  // field rejects the whole record.
  const struct {
    std::string_view text, expected;  // the record as it is written again; empty if the text is rejected
  } cases[] = {
      {R"({})", R"({"name":"","amount":3,"spread":0.4})"},
      {R"({"spread":1,"unknown":[{}],"amount":5.0,"name":"a"})", R"({"name":"a","amount":5,"spread":1.0})"},
      {R"({"name":null,"amount":null,"spread":null})", R"({"name":"","amount":3,"spread":0.4})"},
      {R"({"amount":1,"amount":2})", R"({"name":"","amount":2,"spread":0.4})"},
      {R"({"amount":-2147483648})", R"({"name":"","amount":-2147483648,"spread":0.4})"},
      {R"({"amount":2147483648})", ""},
      {R"({"amount":99999999999999999999999})", ""},
      {R"({"amount":1.5})", ""},
      {R"({"amount":"1"})", ""},
      {R"({"amount":true})", ""},
      {R"({"name":1})", ""},
      {R"({"spread":1e300})", ""},
      {R"({"spread":1e999})", ""},
      {R"([])", ""},
      {R"({"amount":1)", ""},
      {"{\"name\":\"\xFF\"}", ""},
      {"", ""},
  };
  for (const auto& [text, expected] : cases) {
    const std::optional<Weapon> read = ReadJson<Weapon>(text, "odd text");
    EXPECT_EQ(read ? JsonText(*read) : "", expected) << text;
  }
  // A reader that calls itself for each bracket could run out of stack here.
  EXPECT_FALSE(ReadJson<Json>(std::string(100'000, '['), "deep text"));
  // The names all differ and the text is valid JSON, so it is refused for its size alone.
  std::string wide = "{\"\":0";
  for (int i = 0; i < 100'000; ++i) wide += ",\"" + std::to_string(i) + "\":0";
  EXPECT_FALSE(ReadJson<Json>(wide + "}", "wide text"));  // reading it would take many seconds
}

TEST(Records, NullClearsFieldsThatCanBeEmptyAndKeepsOthers) {
  Everything all = Filled();
  Json nulls;
  // Builds an object that has every field of the record, each set to null, without listing the
  // names again.
  EachField(all, [&nulls](std::string_view name, auto&) { nulls[std::string(name)] = nullptr; });
  nulls.get_to(all);
  EXPECT_FALSE(all.maybe || all.shared || !all.list.empty() || !all.worn.Empty() || !all.byName.Empty());
  EXPECT_EQ(all.large, 9'007'199'254'740'993);
  EXPECT_EQ(all.slot, Slot::Legs);
  EXPECT_EQ(all.date.Year(), 2024);
  EXPECT_EQ(all.place.y, 2.5f);
}

TEST(Records, ListsAndSingleValuesAreDocumentsToo) {
  const Json list = std::vector<Item>{{"a", 1}, {"b", 2}};
  EXPECT_EQ(JsonText(list), R"([{"name":"a","amount":1},{"name":"b","amount":2}])");
  EXPECT_EQ(list.get<std::vector<Item>>().back(), (Item{"b", 2}));
  EXPECT_EQ(ReadJson<int>("2", "a number"), 2);
  EXPECT_EQ(JsonText(std::vector{0.4f}), "[0.4]");
}

TEST(Records, SayWhereATextIsWrong) {
  // The message matters here, not just the type of the exception: it gives the path to the field
  // and the kind of value found, but doesn't reveal the value "secret".
  try {
    Json::parse(R"({"byName":{"a":{"amount":"secret"}}})").get<Everything>();
    FAIL();
  } catch (const Json::exception& problem) {
    EXPECT_STREQ(problem.what(),
                 "byName: a: amount: expected a whole number within the field's range, found string");
  }
}

TEST(Records, AreWrittenWithoutNullsAndInvalidBytes) {
  // Only members of objects are dropped. The null in the list stays, since removing it would shift
  // the elements after it.
  EXPECT_EQ(JsonText(WithoutNulls(Json::parse(R"({"a":null,"b":[{"c":null,"d":0},null]})"))),
            R"({"b":[{"d":0},null]})");
  // Writing replaces an invalid byte, whereas reading a text with one fails.
  EXPECT_EQ(JsonText(Item{"a\xFF", 1}), "{\"name\":\"a\uFFFD\",\"amount\":1}");
}

TEST(OrderedMaps, KeepTheOrderOfInsertion) {
  for (const int size : {5, 100}) {  // the smaller map is searched linearly, the larger one has an index
    OrderedMap<std::string, int> map;
    for (int i = size; i > 0; --i) map.Set(std::to_string(i), i);
    // Replaces the value where it stands. With size 5 the order becomes 5, 4, 2, 1 once "3" is
    // erased, so the second entry from the end is still "2".
    map.Set("2", -2);
    EXPECT_TRUE(map.Erase("3"));
    EXPECT_FALSE(map.Erase("3"));
    EXPECT_EQ(map.Size(), static_cast<std::size_t>(size - 1));
    EXPECT_EQ(map.begin()->first, std::to_string(size));
    EXPECT_EQ((map.end() - 2)->second, -2);
    // This entry lies behind the erased one and has moved forward, so an index must have been
    // updated to find it.
    EXPECT_EQ(map.Get("1", 7), 1);
    EXPECT_EQ(map.Get("3", 7), 7);
  }
}

}
