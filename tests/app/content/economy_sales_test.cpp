// The game's real economy with the backend service: everything on offer can be bought.
#include "content/economy/economy.h"
#include "engine/base/names.h"
#include "engine/storage/database.h"
#include "services/backend/server.h"
#include "tests/support/world_test.h"

// Buys things from a backend server that runs inside the test, with the game's economy and a
// database in memory. The constructor logs in a new player, stores the starting profile and adds
// money, so that the tests can go straight to the purchases. Their requests pass through Ask,
// which fails the test on a refusal, so a test needs no check of its own to show that something
// was granted.
class EconomySalesTest : public WorldTest {
 protected:
  EconomySalesTest()
      : server_(data_, economy_, clock, dice_,
                {.applicationVersion = "1",
                 .developer = true,
                 .requestsInTenSeconds = 0,
                 .avatarAddresses = {},
                 .tournaments = {}}) {
    // The login is sent before ticket_ is set; the requests after it carry the ticket it returns.
    ticket_ = Ask("Login", {{"identity", Identity{IdentityKind::Custom, "buyer", {}}},
                            {"create", true},
                            {"installation", "phone"}})
                  .at("sessionTicket");
    Json texts = Json::object();
    for (const char* key : {"Progress", "Slots", "Items", "Weapons"})
      texts[key] = JsonText(Json(content_.newPlayer).at(key));
    Ask("WriteUserData", {{"texts", texts}, {"keysToRemove", Json::array()}});
    for (const char* code : {"GD", "CS"}) Ask("AddCurrency", {{"code", code}, {"amount", 1'000'000}});
  }

  // Sends a request. If it is refused, the test fails.
  Json Ask(const std::string& operation, Json arguments) {
    const BackendAnswer answer =
        server_.Handle({operation, ticket_, std::move(arguments), "game", ++number_});
    // The message is evaluated only on failure, when there is an error to print. asked_ still
    // holds the arguments of the latest script.
    EXPECT_FALSE(answer.error) << operation << ": " << answer.error->Text() << " " << asked_;
    return answer.result;
  }
  Json Script(const std::string& name, Json arguments) {
    // Taken first, because the next line moves the arguments away.
    asked_ = JsonText(arguments);
    return Ask("RunScript", {{"name", name}, {"arguments", std::move(arguments)}});
  }

  // Members are built in the order of their declaration: economy_ refers into content_, and
  // server_ is built from economy_, data_ and dice_, so it has to come after them.
  const EconomyContent content_ = LoadEconomy();
  const Economy& economy_ = content_.backend;

 private:
  Database data_ = Database::InMemory();
  Random dice_{5};
  BackendServer server_;
  std::string ticket_, asked_;
  int number_ = 0;
};

TEST_F(EconomySalesTest, EveryProductIsGranted) {
  for (const CatalogItem& item : economy_.items) {
    if (!item.ItemId.starts_with("com.")) continue;
    Ask("GrantStorePurchase", {{"product", item.ItemId}, {"receipt", "paid"}, {"transaction", item.ItemId}});
  }
  Script("getFreePack", {{"packId", "pack_welcome"}, {"catalogVersion", "Alpha_13"}});
}

TEST_F(EconomySalesTest, ABoostExtendsOthersOfItsKind) {
  const std::string boosts = "com.orvanta.inc.kestrunshooter.";
  for (const char* product : {"doublexp01", "doublexp03"}) {
    const std::string id = boosts + product;
    Ask("GrantStorePurchase", {{"product", id}, {"receipt", "paid"}, {"transaction", id}});
  }
  const Json data = Ask("PlayerData", {{"parts", PlayerDataParts::All}});
  const auto held = data.at("inventory").get<std::vector<InventoryItem>>();
  std::vector<int> days;
  // Whole hours divided by 24 drop the remainder: 24 hours give 1 day, but 23.9 give 0. So the
  // clock must not advance between the purchases and this check.
  for (const InventoryItem& item : held)
    days.push_back(static_cast<int>((*item.Expiration - clock.Utc()).TotalHours()) / 24);
  // The second boost begins where the first ends, so it runs out after 1 + 5 = 6 days.
  EXPECT_THAT(days, testing::ElementsAre(1, 6));
}

// Fills crates as the game does: one item of the drawn option for each slot. Blueprints and skins are left
// out, because they depend on the player.
TEST_F(EconomySalesTest, EveryPossibleCrateContentIsGranted) {
  for (const CatalogItem& item : economy_.items) {
    if (item.ItemClass != "Crate" || item.VirtualCurrencyPrices.Empty()) continue;
    const auto crate = Json::parse(item.CustomData).get<CrateInitSettings>();
    for (const CrateOption& option : crate.Options) {
      // The three lists run in parallel: entry 0 of each belongs to the same slot. A slot that is
      // left out must therefore be missing from all of them.
      Json ids = Json::array(), types = Json::array(), counts = Json::array();
      for (const CratesSlotTypes slot : crate.SlotTypes) {
        const std::string type(EnumName(slot));
        if (type.ends_with("Blueprint") || type.ends_with("Skin")) continue;
        ids.push_back(option.GetItemByType(slot)->ItemID);
        types.push_back(type);
        counts.push_back(option.GetItemByType(slot)->ItemCount);
      }
      Script("addCrateItems", {{"crateId", item.ItemId},
                               {"itemIDs", ids},
                               {"types", types},
                               {"counts", counts},
                               {"catalogVersion", "Alpha_13"}});
    }
  }
}
