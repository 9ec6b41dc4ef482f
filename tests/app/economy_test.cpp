/*
 * Gathers every complaint about the economy's content into one text, so that a failure shows all
 * of them at once.
 */
#include "content/economy/check.h"
#include "tests/support/world_test.h"

class EconomyTest : public WorldTest {};

TEST_F(EconomyTest, TheShippedOneHasNoFaults) {
  std::string lines;
  const EconomyContent content = ReadEconomy();
  for (const Complaint& complaint : CheckEconomy(content)) lines += complaint.Line() + "\n";
  EXPECT_EQ(lines, "");
  EXPECT_THAT(MissingItems(content.backend), testing::IsEmpty());
}
