/*
 * Builds a small economy and plays the clients of a backend under test. A Game sends its
 * operations through Ask, which numbers them and passes them to the test; Script, Result, Read and
 * Write build on it. Peek bypasses that numbering, and the questions about balances, items and
 * statistics go through it. Serve stands for the network: a Fate decides whether a request reaches
 * the backend and whether its answer comes back.
 */
#include "tests/support/shop.h"

#include "services/backend/records/player_settings_data.h"

namespace {

// The ID doubles as the display name. Custom data is kept as JSON text, so an item without any
// holds the text of an empty object.
CatalogItem Item(std::string id, std::string itemClass, std::vector<std::string> tags,
                 const Json& data = Json::object(), PriceTable prices = {}) {
  CatalogItem item;
  item.ItemId = item.DisplayName = std::move(id);
  item.ItemClass = std::move(itemClass);
  item.Tags = std::move(tags);
  item.CustomData = JsonText(data);
  item.VirtualCurrencyPrices = std::move(prices);
  return item;
}

// Takes and returns the item by value, so that calls can be nested: market_1 is made by Item,
// filled by Holding and given its duration by Lasting.
CatalogItem Holding(CatalogItem item, std::vector<std::string> ids, PriceTable currencies = {}) {
  item.Container = CatalogItem::Contents{std::make_shared<std::vector<std::string>>(std::move(ids)),
                                         std::move(currencies)};
  return item;
}

// For example, boost_damage lasts 3600 seconds, which is an hour, and market_1 86400, which is a
// day.
CatalogItem Lasting(CatalogItem item, std::uint32_t seconds) {
  item.Consumption = CatalogItem::Consumable{{}, seconds, {}};
  return item;
}

}

Economy SmallEconomy() {
  Economy economy;
  EconomyRules& rules = economy.rules;
  rules.startBalances = {{"GD", 1000}, {"CS", 500}};
  rules.productPrefix = "store.";
  rules.renamePrice = 200;
  rules.highestReward = {{"Golds", 50}, {"Parts", 20}, {"Blueprint", 5}, {"MedKit", 5}};
  rules.levelRewards = {{10, 100}, {20, 200}};
  rules.dailyRewards = {{5, 0, {}}, {0, 50, {}}, {0, 0, {{"parts_small", "", CratesSlotTypes::Part, 1}}}};
  rules.highestWave = 200;
  rules.highestScore = 100'000;
  rules.highestKills = rules.highestDeaths = rules.highestRating = 200;

  // Braces become a JSON object only if each element is a pair that starts with a string. The
  // outer list holds two objects, so it becomes an array. The rifle and the armour share it.
  const Json upgrades = {{{"UpgradeNowPrice", 30}}, {{"UpgradeNowPrice", 60}}};
  economy.items = {
      Item("rifle", "Weapon", {"Weapon"},
           {{"GunID", 16},
            {"TrialPrice", 15},
            {"AccelerateNowPrice", 120},
            {"BlueprintsNeeded", 10},
            {"Upgrade", upgrades}},
           {{"GD", 300}}),
      Item("Kestrun::BodyArmor::Armor2", "BodyArmor", {"BodyPartItem"},
           {{"BlueprintsNeeded", 4}, {"LevelToUnlock", 3}, {"Upgrade", upgrades}}, {{"GD", 0}, {"CS", 80}}),
      Item("skin_a", "Skin", {"Skin"}, Json::object(), {{"GD", 40}}),
      Item("skin_b", "Skin", {"Skin"}, Json::object(), {{"GD", 40}}),
      Item("blueprints", "Blueprints", {}, Json::object(), {{"GD", 8}}),
      Item("parts_small", "Parts", {"ContainerItem"},
           {{"isPack", true}, {"packItemID", "Part"}, {"packItemCount", 5}}),
      Item("medkit_pack_big", "Medikit", {"ContainerItem"},
           {{"isPack", true}, {"packItemID", "MedKit"}, {"packItemCount", 10}, {"slotPrice", 70}},
           {{"GD", 50}}),
      Item("grenade_pack_big", "Grenade", {"ContainerItem"},
           {{"isPack", true}, {"packItemID", "Grenade"}, {"packItemCount", 10}, {"slotPrice", 70}},
           {{"GD", 50}}),
      Lasting(Item("boost_damage", "Boost", {"Boost"}, {{"BoostType", 0}}, {{"GD", 20}}), 3600),
      Item("free_pack", "Pack", {"Pack"}, {{"IsFree", true}}),
      Item("sold_pack", "Pack", {"Pack"}),
      Item("store.gold_pile", "Golds", {}),
      Lasting(Holding(Item("market_1", "BMContainer", {"Container", "BlackMarket"}, Json::object(),
                           {{"GD", 100}}),
                      {"parts_small", "blueprints", "Kestrun::BodyArmor::Armor2"}),
              86400),
      Item("free_currency", "Null", {}),
      Item("Crate_gold", "Crate", {"Crate"},
           {{"SlotTypes", {9, 4, 10}},
            {"Options",
             {{{"Probability", 100},
               {"Items",
                {{{"ItemID", "item_gold"}, {"ItemType", 9}, {"ItemCount", 25}},
                 {{"ItemID", "blueprints"}, {"ItemType", 4}, {"ItemCount", 6}},
                 {{"ItemID", "skins"}, {"ItemType", 10}, {"ItemCount", 1}}}}}}}},
           {{"GD", 90}}),
      Item("Crate_free_1", "Crate", {"Crate"},
           {{"SlotTypes", {8}},
            {"Options",
             {{{"Probability", 100},
               {"Items", {{{"ItemID", "item_credits"}, {"ItemType", 8}, {"ItemCount", 30}}}}}}}}),
      Item("Leagues", "", {"RangeOfLeague"},
           {{{"Name", "Bronze"}},
            {{"Name", "Silver"}, {"InitialRating", 100}, {"WelcomeReward", "Crate_gold"}}}),
      Holding(Item("TournamentRewardsPrizesSkins", "", {}, {{"Wins", 3}}), {"skin_a", "skin_b"}),
      Holding(Item("prize_gold", "", {"Container", "GameOn"}), {"skin_a"}, {{"CS", 500}}),
  };
  // Index 11, counted from zero, is store.gold_pile. An item inserted or removed above it shifts
  // the index, and the 500 GD would go to a different item. The bundle holds currency only, so its
  // list of items is empty.
  economy.items[11].Bundle =
      CatalogItem::Contents{std::make_shared<std::vector<std::string>>(), {{"GD", 500}}};
  // Stays after the last change to the items, so that the index is built from the finished list,
  // bundle included.
  economy.Index();
  return economy;
}

// The process, identity and installation derive from the name, so different names give separate
// players. Signing in comes first because the requests after it carry the ticket it returns.
BackendTest::Game BackendTest::Player(const std::string& name) {
  Game game = NewGame("process of " + name);
  game.SignIn("identity of " + name, "phone of " + name);
  game.Ask("SetDisplayName", {{"name", name}});
  PlayerSettingsData::PlayerProgress progress;
  progress.CurrentLevel = 1;
  progress.TrainingCompleted = true;
  game.Write("Progress", progress);
  game.Write("Slots", {{"MedKit", 1}, {"Grenade", 1}});
  return game;
}

// RequestLost and Busy return before the backend sees the request, so nothing changes there. With
// any other fate the request is handled, even if the caller gets no usable answer.
HttpAnswer BackendTest::Serve(const BackendRequest& request, Fate fate) {
  if (fate == Fate::RequestLost) return {.error = "no way"};
  if (fate == Fate::Busy) {
    // The status 429 appears twice: in the HTTP answer and in the backend's own error within the
    // body.
    const BackendAnswer busy{BackendError{429, BackendError::kTooManyRequests, "Too many requests", {}},
                             nullptr};
    return {.status = 429, .body = JsonText(Json(busy))};
  }
  const std::string answer = JsonText(Json(Running().Handle(request)));
  if (fate == Fate::Answered) return {.status = 200, .body = answer};
  if (fate == Fate::Unreadable) return {.status = 502, .body = "a proxy's page"};
  // The restart comes after Handle, so the request has been carried out when the backend goes
  // down. The caller sees the same lost answer as when only the connection fails.
  if (fate == Fate::Killed) Restart();
  return {.error = "lost"};
}

// The ticket travels in a header and is put back into the request here. The request must have a
// body, since it is dereferenced unchecked.
BackendRequest BackendTest::Read(const HttpRequest& request) {
  auto asked = Json::parse(*request.body).get<BackendRequest>();
  asked.ticket = request.Header("X-Ticket");
  return asked;
}

// The login itself goes out with the ticket held so far. The ID and ticket from the answer then
// replace the old ones, and later requests use them.
BackendTest::Game& BackendTest::Game::SignIn(const std::string& identity, const std::string& installation) {
  const BackendAnswer answer = Ask("Login", {{"identity", Identity{IdentityKind::Custom, identity, {}}},
                                             {"create", true},
                                             {"installation", installation}});
  const auto login = answer.result.get<LoginAnswer>();
  id = login.playFabId;
  ticket = login.sessionTicket;
  return *this;
}

// Each call takes a new number, so asking the same thing twice makes two separate requests from
// this process, not one that is repeated.
BackendAnswer BackendTest::Game::Ask(const std::string& operation, Json arguments) {
  ++number_;
  return test_.Answer({operation, ticket, std::move(arguments), process_, number_});
}

BackendAnswer BackendTest::Game::Script(const std::string& name, Json arguments) {
  return Ask("RunScript", {{"name", name}, {"arguments", std::move(arguments)}});
}

// An error fails the test but doesn't stop it, so the caller still gets the result that came with
// the answer.
Json BackendTest::Game::Result(const std::string& script, Json arguments) {
  const BackendAnswer answer = Script(script, std::move(arguments));
  EXPECT_FALSE(answer.error) << script << ": " << (answer.error ? answer.error->Text() : "");
  return answer.result;
}

// Refreshes the texts that Write sends as its bases. Without this, a Game knows only what it read
// or wrote itself.
void BackendTest::Game::Read() {
  held_ = Ask("PlayerData", {{"parts", 0}}).result.get<PlayerDataAnswer>().userData;
}

// Sends the new text together with the one this Game last held for the key. If another Game has
// changed the key since, the base is out of date until Read is called.
void BackendTest::Game::Write(const std::string& key, const Json& value) {
  const std::string text = JsonText(value);
  const BackendAnswer answer =
      Ask("WriteUserData",
          {{"texts", {{key, text}}}, {"bases", {{key, held_.Get(key)}}}, {"keysToRemove", Json::array()}});
  EXPECT_FALSE(answer.error) << key;
  // Makes this text the base of the next write: after writing A and then B, the second request
  // names A as its base.
  held_.Set(key, text);
}

// Uses the player's ticket but an empty process and the number 0, and leaves number_ and held_
// alone. Tests can therefore look at the state between two requests without disturbing the game's
// sequence or its bases.
PlayerDataAnswer BackendTest::Game::Peek() {
  return test_.Answer({"PlayerData", ticket, {{"parts", 0}}, "", 0}).result.get<PlayerDataAnswer>();
}

int BackendTest::Game::Balance(const std::string& code) {
  return Peek().balances.Get(code);
}

bool BackendTest::Game::Owns(const std::string& itemId) {
  // Keeps the list in a variable so that begin and end belong to the same answer; two calls of
  // Peek would give iterators of different lists.
  const auto items = Peek().inventory;
  return std::any_of(items.begin(), items.end(),
                     [&](const InventoryItem& item) { return item.ItemId == itemId; });
}

int BackendTest::Game::Statistic(const std::string& name) {
  // The loop binds directly to a member of the temporary answer, which keeps the answer alive
  // until the loop ends.
  for (const StatisticValue& one : Peek().statistics) {
    if (one.name == name) return one.value;
  }
  // A statistic that is missing looks the same as one whose value is 0.
  return 0;
}

// Converts the whole answer to JSON, so that a test can compare a player's state before and after
// in one step.
Json BackendTest::Game::Everything() {
  Json all = Peek();
  return all;
}
