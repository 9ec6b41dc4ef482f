/*
 * Checks that a list of reused rows hands each row its record before activating it, by letting the
 * rows note what they see.
 */
#include "game/menu/parts/rows.h"

#include "engine/scene/find.h"
#include "tests/support/world_test.h"

namespace {

// Appends its record at each activation, so `seen` is a history.
struct Line : Component {
  std::string record, seen;

 protected:
  void WhenEnabled() override { seen += record; }
};

TEST_F(WorldTest, RowsHaveTheirRecordWheneverTheyAreActivated) {
  Rows<Line> rows;
  rows.row = Template::Register("Line", [](SceneObject& row) { row.Add<Line>(); });
  rows.content = &Create("List");
  const auto show = [&](const std::vector<std::string>& records) {
    rows.Fit(records, [](Line& row, const std::string& record) { row.record = record; });
    std::vector<std::string> seen;
    for (const auto& row : rows.Shown()) seen.push_back(row->seen);
    return seen;
  };
  using testing::ElementsAre;
  EXPECT_THAT(show({"a", "b"}), ElementsAre("a", "b"));
  EXPECT_THAT(show({"c"}), ElementsAre("a"));
  // The first row stayed active, so it notes no "c". The second was hidden and is activated again
  // with its new record: "b" becomes "bd".
  EXPECT_THAT(show({"c", "d"}), ElementsAre("a", "bd"));
  rows.content->SetActive(false);
  // Under an inactive list, the new third row isn't enabled and notes nothing until the list
  // returns.
  EXPECT_THAT(show({"c", "d", "e"}), ElementsAre("a", "bd", ""));
  rows.content->SetActive(true);
  EXPECT_THAT(show({"c", "d", "e"}), ElementsAre("ac", "bdd", "e"));
}

}
