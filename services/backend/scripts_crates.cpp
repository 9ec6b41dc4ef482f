// Crates. The game draws their contents, so each row is checked against what the crate can contain.
#include "services/backend/grants.h"

namespace {

constexpr const char* kFreeCrate = "Crate_free_1";

// One drawn item as the game reports it. ReadRows stores the general type here, so a crate's slot
// types must go through General before they are compared with it.
struct Row {
  std::string itemId;
  CratesSlotTypes type = CratesSlotTypes::None;
  int count = 0;
};

bool IsBlueprint(CratesSlotTypes type) {
  return type == CratesSlotTypes::Blueprint || type == CratesSlotTypes::ArmorBlueprint ||
         type == CratesSlotTypes::WeaponBlueprint;
}
bool IsSkin(CratesSlotTypes type) {
  return type == CratesSlotTypes::Skin || type == CratesSlotTypes::ArmorSkin ||
         type == CratesSlotTypes::WeaponSkin;
}

// Games send all kinds of blueprints and skins under the general type.
CratesSlotTypes General(CratesSlotTypes type) {
  return IsBlueprint(type) ? CratesSlotTypes::Blueprint : IsSkin(type) ? CratesSlotTypes::Skin : type;
}

// Joins three parallel lists into rows: index i of each list describes the same item.
std::vector<Row> ReadRows(Call& call) {
  const auto itemIds = call.arguments.Texts("itemIDs"), types = call.arguments.Texts("types");
  const auto counts = call.arguments.Ints("counts", 1, 1'000'000);
  // The loop below uses one index for all three lists, so a shorter one would be read past its
  // end.
  if (itemIds.size() != types.size() || types.size() != counts.size()) {
    Refuse(BackendError::kInvalidParameters, "The lists differ in length");
  }
  std::vector<Row> rows;
  for (std::size_t i = 0; i < types.size(); ++i) {
    const auto type = EnumFrom<CratesSlotTypes>(types[i]);
    // Relies on Refuse not returning, since the type is dereferenced right after.
    if (!type || *type == CratesSlotTypes::None)
      Refuse(BackendError::kInvalidParameters, "Unknown kind of item");
    rows.push_back({itemIds[i], General(*type), counts[i]});
  }
  return rows;
}

int SlotsOf(const CrateInitSettings& crate, CratesSlotTypes type) {
  return static_cast<int>(std::count_if(crate.SlotTypes.begin(), crate.SlotTypes.end(),
                                        [type](CratesSlotTypes slot) { return General(slot) == type; }));
}

// The highest total that all slots of this type can give.
int HighestSum(const CrateInitSettings& crate, CratesSlotTypes type) {
  // For example, two blueprint slots whose best options hold 10 and 20 give 30. Each slot is
  // looked up under its own type, not the general one, and adds nothing if no option has an item
  // for it.
  int sum = 0;
  for (const CratesSlotTypes slot : crate.SlotTypes) {
    if (General(slot) != type) continue;
    int highest = 0;
    for (const CrateOption& option : crate.Options) {
      if (const CrateOptionItem* item = option.GetItemByType(slot))
        highest = std::max(highest, item->ItemCount);
    }
    sum += highest;
  }
  return sum;
}

// Needs an exact match of type, item and count in a single option. CheckRows calls this only for
// types that General leaves unchanged, so the option's type can be compared directly.
bool IsOffered(const CrateInitSettings& crate, const Row& row) {
  return std::any_of(crate.Options.begin(), crate.Options.end(), [&](const CrateOption& option) {
    return std::any_of(option.Items.begin(), option.Items.end(), [&](const CrateOptionItem& item) {
      return item.ItemType == row.type && item.ItemID == row.itemId && item.ItemCount == row.count;
    });
  });
}

// Says only whether the player can still use blueprints of this item: it is unlocked at his level,
// and he has fewer than it needs. CheckRows limits the amount.
bool NeedsBlueprints(Call& call, const Row& row) {
  const auto item = FindBuildable(call, row.itemId);
  const int level = call.player.Read<PlayerSettingsData::PlayerProgress>("Progress").CurrentLevel;
  return item && level >= item->levelToUnlock && OwnedBlueprints(call, *item) < item->blueprintsNeeded;
}

bool IsMissingSkin(Call& call, const Row& row) {
  const CatalogItem* skin = call.server.economy.Find(row.itemId);
  return skin && KindOf(*skin) == ItemKind::Skin && row.count == 1 && !call.player.Owned(row.itemId);
}

// Checks the whole draw before GrantRows changes anything, with running tallies for each type.
// Blueprints and skins may be split over rows freely, so their total is limited: if the slots can
// give 30, rows of 10 and 20 pass, and one more is refused. Other types are limited by the number
// of rows: with two slots for credits, a third row of credits is refused.
void CheckRows(Call& call, const CrateInitSettings& crate, const std::vector<Row>& rows) {
  std::map<CratesSlotTypes, int> rowsOf, sumOf;
  std::set<std::string> skins;
  for (const Row& row : rows) {
    ++rowsOf[row.type];
    sumOf[row.type] += row.count;
    // Nothing has been granted yet, so the player doesn't own a skin from an earlier row. The set
    // catches a skin that is listed twice.
    const bool isPossible = IsBlueprint(row.type) ? NeedsBlueprints(call, row)
                            : IsSkin(row.type) ? IsMissingSkin(call, row) && skins.insert(row.itemId).second
                                               : IsOffered(crate, row);
    const bool hasRoom = IsBlueprint(row.type) || IsSkin(row.type)
                             ? sumOf[row.type] <= HighestSum(crate, row.type)
                             : rowsOf[row.type] <= SlotsOf(crate, row.type);
    if (!isPossible || !hasRoom) Refuse(BackendError::kRefused, "The crate doesn't hold this");
  }
}

// Call only after CheckRows: it has made sure that FindBuildable finds the item of each blueprint
// row, which is dereferenced here without a test.
void GrantRows(Call& call, const std::vector<Row>& rows) {
  for (const Row& row : rows) {
    if (IsBlueprint(row.type)) {
      GrantBlueprints(call, *FindBuildable(call, row.itemId), row.count);
    } else if (row.type == CratesSlotTypes::Credits || row.type == CratesSlotTypes::Golds) {
      call.player.Credit(row.type == CratesSlotTypes::Golds ? "GD" : "CS", row.count);
    } else if (IsSkin(row.type) || row.type == CratesSlotTypes::Weapon) {
      Grant(call, call.server.Item(row.itemId));
    } else {
      // For the remaining types, the name of the type itself says which goods to grant, and the
      // row's item ID isn't used.
      GrantGoods(call, std::string(EnumName(row.type)), row.count);
    }
  }
}

const CatalogItem& CrateOf(Call& call) {
  const CatalogItem& item = call.server.Item(call.arguments.Text("crateId"));
  if (KindOf(item) != ItemKind::Crate) Refuse(BackendError::kInvalidParameters, "Not a crate");
  return item;
}

// Shared by all three kinds of opening; the callers decide beforehand whether the player may open
// the crate. The checks set only upper limits, so an empty draw would pass them and has to be
// refused separately.
void Open(Call& call, const CatalogItem& item, bool mayBeEmpty) {
  const auto crate = CustomData<CrateInitSettings>(item);
  const std::vector<Row> rows = ReadRows(call);
  if (rows.empty() && !mayBeEmpty) Refuse(BackendError::kRefused, "Nothing was drawn");
  CheckRows(call, crate, rows);
  GrantRows(call, rows);
}

// The amount to pay comes from the catalog item, not from the request.
Json AddCrateItems(Call& call) {
  const CatalogItem& item = CrateOf(call);
  const auto price = FirstPrice(item);
  if (!price) Refuse(BackendError::kRefused, "The crate isn't for sale");
  CheckShownPrice(call, item);
  call.player.Pay(price->code, price->amount);
  Open(call, item, false);
  return true;
}

Json AddFreeCrateItems(Call& call) {
  const CatalogItem& item = CrateOf(call);
  if (item.ItemId != kFreeCrate) Refuse(BackendError::kRefused, "The crate isn't free");
  // An instance of the crate in the player's possession stands for the wait: while he owns it, the
  // next free crate is refused.
  if (call.player.Owned(item.ItemId)) Refuse(BackendError::kRefused, "The free crate isn't due yet");
  Open(call, item, false);
  // The same end goes into the instance, which is checked above, and into the progress, so that
  // both agree.
  const DateTime end = EndOfWait(call.server, item);
  call.player.AddInstance(item, end);
  call.player.Change<PlayerSettingsData::PlayerProgress>(
      "Progress", [&](auto& progress) { progress.FreeCrateTime = end; });
  return true;
}

// Uses the first catalog item with the tag. If there is none or its data can't be read, the list
// is empty, and no league's crate is due.
std::vector<LeagueData> Leagues(Call& call) {
  for (const CatalogItem& item : call.server.economy.items) {
    if (item.HasTag("RangeOfLeague")) {
      return ReadJson<std::vector<LeagueData>>(item.CustomData, item.ItemId)
          .value_or(std::vector<LeagueData>());
    }
  }
  return {};
}

// Marks the league as opened, so that its popup and this crate don't appear again.
Json AddLeagueCrateItems(Call& call) {
  const CatalogItem& item = CrateOf(call);
  const int rating = call.player.Statistic("Rating");
  for (const LeagueData& league : Leagues(call)) {  // lowest first, like the popup: several may share a crate
    // The mark belongs to the league, not to the crate. If leagues from ratings 0 and 1000 share a
    // crate, a player with 1200 can open it twice: the first call marks the lower league, the
    // second one the higher.
    const std::string mark = "league:" + league.Name;
    const bool isDue = league.WelcomeReward == item.ItemId && rating >= league.InitialRating;
    if (!isDue || call.player.Private(mark.c_str()) != 0) continue;
    // An empty draw is accepted here, and the league is marked as opened all the same.
    Open(call, item, true);
    // This private mark is what the loop checks; the flag in the progress isn't read here.
    call.player.SetPrivate(mark.c_str(), 1);
    call.player.Change<PlayerSettingsData::PlayerProgress>(
        "Progress", [&](auto& changed) { changed.LeagueWasOpened.Set(league.Name, true); });
    return true;
  }
  Refuse(BackendError::kRefused, "No league's crate is due");
}

}

// Maps the operation names to the functions above, which can't be reached by name from other
// source files.
void AddCrateScripts(Operations& scripts) {
  scripts["addCrateItems"] = {AddCrateItems};
  scripts["addFreeCrateItems"] = {AddFreeCrateItems};
  scripts["addLeagueCrateItems"] = {AddLeagueCrateItems};
}
