// Games write complete records as they last knew them. What the service has granted in the meantime must not
// be lost.
#include "tests/support/shop.h"

#include "engine/base/text.h"
#include "services/backend/merge.h"
#include "services/backend/records/player_settings_data.h"

namespace {

using Progress = PlayerSettingsData::PlayerProgress;

// The service merges three versions of a record. Numbers that count something get the game's
// difference added to the stored value: stored + (written - held). For other values, the side that
// changed them wins, and the game wins if both did.
TEST(MergeUserData, CombinesTheChangesOfGameAndService) {
  struct Case {
    // held is what the game last received, stored is what the service has now, and written is what
    // the game sends. All are JSON texts.
    const char *what, *key, *held, *stored, *written, *expected;
  };
  // Grenades: 15 + (9 - 10) = 14, and 2 + (1 - 10) would be -7, so 0. Levels and choices aren't
  // added up: if both sides go from 5 to 6, the result is 6, not 7. An entry missing in held
  // counts from zero, so two new Amounts of 2 and 1 make 3. An item that the service has removed
  // stays gone even if the game still sends it. Weapons are matched by GunID, not by their place
  // in the array.
  const Case cases[] = {
      {"nothing changed by the game", "Progress", R"({"a":1})", R"({"a":2})", R"({"a":1})", R"({"a":2})"},
      {"nothing granted", "Progress", R"({"a":1})", R"({"a":1})", R"({"a":3})", R"({"a":3})"},
      {"another order of members is no change", "Progress", R"({"a":1,"b":2})", R"({"a":9,"b":2})",
       R"({"b":2,"a":1})", R"({"a":9,"b":2})"},
      {"one thrown, five bought", "Progress", R"({"Grenades":10})", R"({"Grenades":15})", R"({"Grenades":9})",
       R"({"Grenades":14})"},
      {"never below nothing", "Progress", R"({"Grenades":10})", R"({"Grenades":2})", R"({"Grenades":1})",
       R"({"Grenades":0})"},
      {"each side its own member", "Progress", R"({"a":"x","b":"x"})", R"({"a":"y","b":"x"})",
       R"({"a":"x","b":"z"})", R"({"a":"y","b":"z"})"},
      {"both a text", "Progress", R"({"a":"x"})", R"({"a":"y"})", R"({"a":"z"})", R"({"a":"z"})"},
      {"an item granted", "Items", R"({"m":{"Amount":1}})", R"({"m":{"Amount":1},"n":{"Amount":2}})",
       R"({"m":{"Amount":0}})", R"({"m":{"Amount":0},"n":{"Amount":2}})"},
      {"an item given up", "Items", R"({"m":1,"n":2})", R"({"m":1,"n":2,"o":3})", R"({"m":1})",
       R"({"m":1,"o":3})"},
      {"an item taken away", "Items", R"({"m":1,"n":2})", R"({"m":1})", R"({"m":3,"n":2})", R"({"m":3})"},
      {"an item that both have made", "Items", R"({})", R"({"m":{"Trial":5.5,"Amount":2,"Skin":""}})",
       R"({"m":{"Trial":0.0,"Amount":1,"Skin":"x"}})", R"({"m":{"Trial":5.5,"Amount":3,"Skin":"x"}})"},
      {"one level, raised by both", "Items", R"({"m":{"UpgradeLevel":1}})", R"({"m":{"UpgradeLevel":2}})",
       R"({"m":{"UpgradeLevel":2}})", R"({"m":{"UpgradeLevel":2}})"},
      {"a level, reached by two games", "Progress", R"({"CurrentLevel":5})", R"({"CurrentLevel":6})",
       R"({"CurrentLevel":6})", R"({"CurrentLevel":6})"},
      {"the same choice in two games", "CurrentLoadout", "0", "1", "1", "1"},
      {"another choice in each of two games", "CurrentLoadout", "0", "2", "1", "1"},
      {"gone into a cup with both", "Tournament", R"({"careerLoadout":-1})", R"({"careerLoadout":0})",
       R"({"careerLoadout":0})", R"({"careerLoadout":0})"},
      {"weapons by gun, whatever their order", "Weapons",
       R"([{"GunID":1,"Blueprints":0},{"GunID":2,"Blueprints":0}])",
       R"([{"GunID":1,"Blueprints":4},{"GunID":2,"Blueprints":0}])",
       R"([{"GunID":2,"Blueprints":7},{"GunID":1,"Blueprints":0}])",
       R"([{"GunID":1,"Blueprints":4},{"GunID":2,"Blueprints":7}])"},
      {"a weapon that both have made", "Weapons", "[]", R"([{"GunID":5,"Blueprints":2}])",
       R"([{"GunID":5,"Blueprints":0}])", R"([{"GunID":5,"Blueprints":2}])"},
  };
  for (const Case& one : cases) {
    // The texts are parsed here, so a typing error in the table shows up as an exception and not
    // as a failed comparison.
    const Json merged =
        MergeUserData(one.key, Json::parse(one.held), Json::parse(one.stored), Json::parse(one.written));
    EXPECT_TRUE(SameValue(merged, Json::parse(one.expected))) << one.what << ": " << merged;
  }
}

class MergeTest : public BackendTest {};

TEST_F(MergeTest, UserDataIsLimitedInSize) {
  Game game = Player("Ann");
  Json wide = Json::object();
  // 501 members are one too many. Without the last one, the same record is accepted below.
  for (int i = 0; i < 501; ++i) wide[std::to_string(i)] = i;
  EXPECT_TRUE(
      game.Ask("WriteUserData", {{"texts", {{"Own", JsonText(wide)}}}, {"keysToRemove", Json::array()}})
          .error);
  wide.erase("500");
  // The empty base says that the game knew of no members. Whatever is stored then counts as
  // granted in the meantime and is kept, and the new members join it.
  const auto add = [&](const std::string& key, const Json& members) {  // to the stored record
    return game.Ask(
        "WriteUserData",
        {{"texts", {{key, JsonText(members)}}}, {"bases", {{key, "{}"}}}, {"keysToRemove", Json::array()}});
  };
  EXPECT_FALSE(add("Own", wide).error);
  // The text sent has a single member, but merged with the 500 stored ones it makes 501. The limit
  // holds for the result, not for what is sent.
  EXPECT_TRUE(add("Own", {{"one more", 1}}).error);
  wide["one more"] = 1;  // a record that is already too large: the game can still make it smaller
  data.Run("UPDATE user_data SET text = ? WHERE key = 'Own'", JsonText(wide));
  // The base holds all 501 members and the text just one, so the merge takes the other 500 away.
  EXPECT_FALSE(game.Ask("WriteUserData", {{"texts", {{"Own", R"({"0":0})"}}},
                                          {"bases", {{"Own", JsonText(wide)}}},
                                          {"keysToRemove", Json::array()}})
                   .error);
  // Clears Own away, so that it plays no part in the sizes tested next.
  game.Ask("WriteUserData", {{"texts", Json::object()}, {"keysToRemove", {"Own"}}});
  const std::string text = "\"" + std::string(30'000, 'x') + "\"";
  std::string answers;
  // The texts are equally long and three of them are accepted, so the fourth can't be refused for
  // its own size. It is the sum that grows too large.
  for (const char* key : {"a", "b", "c", "d"}) {
    const auto answer =
        game.Ask("WriteUserData", {{"texts", {{key, text}}}, {"keysToRemove", Json::array()}});
    answers += answer.error ? "refused " : "stored ";
  }
  EXPECT_EQ(answers, "stored stored stored refused ");
}

TEST_F(MergeTest, AGrantSurvivesAPushOfOlderData) {
  Game game = Player("Ann");
  // Gives the game a state from before the reward, against which its later write is merged.
  game.Read();
  game.Script("matchEnded", {{"score", 10}, {"kills", 1}, {"deaths", 0}, {"victory", true}, {"rating", 5}});
  EXPECT_EQ(game.Result("getReward", {{"id", 4'000'003}, {"itemId", ""}, {"gunId", -1}, {"box", 0}}), 2);
  // The merge must also work if the service has lost everything it held only in memory.
  Restart();
  // Takes the stored record and sets Parts back, which imitates a game that has played on with its
  // older copy.
  Progress mine = game.Stored<Progress>("Progress");
  mine.Parts = 0;  // the game doesn't know the granted parts yet
  mine.TimeInBattle = 60;
  game.Write("Progress", mine);
  // The game held 0 parts and wrote 0, so it changed nothing: 3 + (0 - 0) = 3.
  EXPECT_EQ(game.Stored<Progress>("Progress").Parts, 3);
  EXPECT_EQ(game.Stored<Progress>("Progress").TimeInBattle, 60);
}

TEST_F(MergeTest, WritesAreMergedWithTheLastReceivedData) {
  Game game = Player("Ann");
  game.Read();
  game.Script("matchEnded", {{"score", 0}, {"kills", 0}, {"deaths", 0}, {"victory", false}, {"rating", 0}});
  game.Script("getReward", {{"id", 4'000'003}, {"itemId", ""}, {"gunId", -1}, {"box", 0}});
  // Asked past Read, so the game goes on with what it had before. If the service took its last
  // sent answer as the base, the write would look like 3 spent parts, 3 + (0 - 3) = 0, and the
  // reward would be lost.
  game.Ask("PlayerData", {{"parts", 0}});  // the answer contains 3 parts, but the game hasn't received it yet
  Progress old = game.Stored<Progress>("Progress");
  old.Parts = 0;
  old.MedKits = 9;
  game.Write("Progress", old);
  EXPECT_EQ(game.Stored<Progress>("Progress").Parts, 3);
  EXPECT_EQ(game.Stored<Progress>("Progress").MedKits, 9);
}

TEST_F(MergeTest, GamesCantChangeWhatOnlyTheServiceDecides) {
  Game game = Player("Ann");
  game.Read();
  game.Write("Slots", {{"MedKit", 9}, {"Grenade", 9}});
  // The additional parentheses keep the macro from splitting its argument at the comma between the
  // template arguments.
  EXPECT_EQ((game.Stored<OrderedMap<std::string, int>>("Slots").Get("MedKit")), 1);
  Progress progress = game.Stored<Progress>("Progress");
  progress.NicknameChanged = true;
  // A game may add recent players. It doesn't touch HasNewRecentPlayers, yet the flag is expected
  // to be set afterwards, so the service derives it from the list.
  progress.RecentPlayers = {{"Bob", "B"}};
  game.Write("Progress", progress);
  EXPECT_FALSE(game.Stored<Progress>("Progress").NicknameChanged);
  EXPECT_TRUE(game.Stored<Progress>("Progress").HasNewRecentPlayers);
}

TEST_F(MergeTest, RemovingARecordDoesntResetWhatTheServiceDecides) {
  using Slots = OrderedMap<std::string, int>;
  Game game = Player("Ann");
  // Removes the record and writes it in a second request. By then no stored record is left to
  // merge with, so the service must know its own values from elsewhere or refuse to forget them.
  const auto writeAnew = [&](const char* key, const Json& value) {
    game.Ask("WriteUserData", {{"texts", Json::object()}, {"keysToRemove", {key}}});
    game.Write(key, value);
  };
  writeAnew("Slots", {{"MedKit", 9}, {"Grenade", 9}});
  EXPECT_EQ(game.Stored<Slots>("Slots").Get("MedKit"), 1);
  // Buys a slot, which raises MedKit from 1 to 2. The 9 written after the removal must neither be
  // taken over nor bring back the 1.
  game.Result("buyConsumablesPack", {{"type", "MedKit"}, {"slot", true}});
  writeAnew("Slots", {{"MedKit", 9}, {"Grenade", 9}});
  EXPECT_EQ(game.Stored<Slots>("Slots").Get("MedKit"), 2);
  EXPECT_EQ(game.Stored<Slots>("Slots").Get("Grenade"), 2);

  EXPECT_EQ(game.Result("canChangeNickname"), 0);
  game.Ask("SetDisplayName", {{"name", "Anna"}});
  // A new Progress says that the name was never changed. If the service believed it, the next
  // renaming would be free again, with 0 instead of 1.
  writeAnew("Progress", Progress());
  EXPECT_EQ(game.Result("canChangeNickname"), 1);
}

TEST_F(MergeTest, OneBadTextRefusesTheWholeWrite) {
  Game game = Player("Ann");
  const Json before = game.Everything();
  // Well-formed, unlike the text before it in the list, but nested 100,000 deep. It must lead to
  // an ordinary refusal and not exhaust the stack.
  const std::string nested = std::string(100'000, '[') + std::string(100'000, ']');
  for (const auto& [key, text] :
       std::vector<std::pair<std::string, std::string>>{{"Progress", "{"},
                                                        {"Progress", "[]"},
                                                        {"Items", R"({"m":{"Amount":"many"}})"},
                                                        {"CurrentLoadout", "\"1\""},
                                                        {"Own", std::string(200'000, '[')},
                                                        {"Own", nested}}) {
    // Each bad text travels with a good one for Tournament and the removal of Slots. Neither may
    // take effect, or a refused write would leave half of its changes behind.
    const auto answer = game.Ask(
        "WriteUserData", {{"texts", {{"Tournament", "{}"}, {key, text}}}, {"keysToRemove", {"Slots"}}});
    // Only the first 100 characters are printed, as some of the texts are 200,000 long.
    ASSERT_TRUE(answer.error) << key << text.substr(0, 100);
    EXPECT_EQ(answer.error->code, 1000);
    EXPECT_EQ(game.Everything(), before) << key << text.substr(0, 100);
  }
}

}
