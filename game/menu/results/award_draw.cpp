// Draws the content of a box: one of the awards in its row of the table, and for blueprints, the item that
// they belong to.
#include "engine/base/random.h"
#include "game/account/character/customization.h"
#include "game/account/own.h"
#include "game/account/playfab_manager.h"
#include "game/menu/results/award_boxes.h"

namespace {

using Item = AwardBox::AwardItem;
using Target = Item::AwardItemBlueprintsData;
using Page = MatchResultsRewardsController;

constexpr int kTrainingItem = 4;
constexpr int kSureItem = 3;  // the last award of a row is never a blueprint

struct Choice {
  std::string id;  // used in LockedItems
  Target target;
};

// The items that the player's level allows, but for which they still need blueprints.
class Choices {
 public:
  explicit Choices(const Page& page) : page_(page) {
    if (const auto profile = Own::Profile()) level_ = profile->Progress.CurrentLevel;
  }
  template <class Record>
  void Add(const Record& record, const std::string& id, Target target) {
    if (!level_ || *level_ < record.LevelToUnlock || std::ranges::count(page_.LockedItems, id)) return;
    target.Owned = page_.BlueprintsOf(target);
    target.Max = record.BlueprintsNeeded;
    if (target.Owned >= target.Max) return;
    target.PreviewIcon = record.PreviewIcon;
    target.rariry = record.Rarity;
    choices_.push_back({id, target});
  }
  std::optional<Choice> Draw() const {
    if (choices_.empty()) return {};
    return Random::Shared().Pick(choices_);
  }

 private:
  const Page& page_;
  std::optional<int> level_;
  std::vector<Choice> choices_;
};

std::optional<Choice> DrawGun(const Page& page) {
  std::vector<std::shared_ptr<GunInitSettings>> guns;
  if (!PlayFabManager::Instance()->TryGetItemInitSettings("Weapon", guns))
    Log::Warning("AwardBox.GunData can't load gunData");
  Choices choices(page);
  for (const auto& gun : guns) choices.Add(*gun, gun->ItemID, {.GunID = gun->GunID});
  return choices.Draw();
}

std::optional<Choice> DrawArmor(const Page& page) {
  const auto catalogue = Customization::CharacterData();
  if (!catalogue) return {};
  Choices choices(page);
  for (const auto& character : catalogue->Characters) {
    for (const auto* part : {&character->BodyArmor, &character->LegsArmor}) {
      for (const auto& armor : part->Items) choices.Add(*armor, armor->Uid, {.ArmorID = armor->Uid});
    }
  }
  return choices.Draw();
}

// In the player's first match, the award with the highest priority value wins. Later, it's the one with the
// lowest.
bool Precedes(const Item& item, const Item& best, int battle) {
  return battle == 0 ? item.Priority.Value > best.Priority.Value : item.Priority.Value < best.Priority.Value;
}

}

AwardBox::AwardBox(int id, MatchResultsRewardsController& controller)
    : BoxId(id), rewardsController(&controller) {
  FillBox();
}

void AwardBox::FillBox() {
  FillItems();
  const int battle = std::max(0, PlayFabManager::Instance()->GetStatistics("NumOfBattles") - 1);
  const Item* best = nullptr;
  for (int i = 0; i < kTrainingItem; ++i) {
    const Item& item = items[i];
    if (item.Frequency < 1 || battle % item.Frequency != 0) continue;
    if (!best || Precedes(item, *best, battle)) best = &item;
  }
  if (!best) Log::Warning("AwardBox.FillBox() maxPriority is null");
  currentItemId = best ? best->Priority.ItemId : 0;
  if (CurrentItem().Type == AwardType::Blueprint && !CurrentItem().BlueprintsData) currentItemId = kSureItem;
}

// Awards that are missing in the table, or that can't be drawn, stay empty.
void AwardBox::FillItems() {
  FillItem(kTrainingItem, {.Type = AwardType::Blueprint});
  const auto& table = Own::Store().AwardBoxes;
  if (BoxId >= std::ssize(table))
    return Log::Warning("AwardBox.FillBox() unknow id = " + std::to_string(BoxId));
  const auto& row = table[BoxId];
  for (int i = 0; i < std::min<int>(kTrainingItem, static_cast<int>(row.size())); ++i) {
    const AwardBoxDataItem& cell = row[i];
    if (cell.Frequency < 1) continue;
    FillItem(i, {.Priority = {.Value = cell.Priority},
                 .Frequency = cell.Frequency,
                 .Type = EnumFrom<AwardType>(cell.AwardType).value_or(Unknow),
                 .Amount = cell.Amount});
  }
}

void AwardBox::FillItem(int itemId, AwardItem item) {
  if (item.Type == Unknow)
    Log::Warning("AwardBox.FillItem() unknow type! itemId = " + std::to_string(itemId));
  item.Priority.ItemId = itemId;
  if (item.Type == AwardType::Blueprint) FillBlueprintItem(item);
  items[itemId] = std::move(item);
}

// If an award contains all missing blueprints of an item, other boxes can't contain any for that item, even
// if this award isn't drawn. The award for the first match contains all missing blueprints of a gun.
void AwardBox::FillBlueprintItem(AwardItem& item) const {
  const bool isTraining = item.Priority.ItemId == kTrainingItem;
  const auto gun = DrawGun(*rewardsController);
  const auto armor = gun && isTraining ? std::nullopt : DrawArmor(*rewardsController);
  const bool isArmor = armor && (!gun || Random::Shared().Below(0, 2) == 0);
  const auto& choice = isArmor ? armor : gun;
  if (!choice) return;
  const int missing = choice->target.Max - choice->target.Owned;
  item.BlueprintsData = choice->target;
  item.Amount = isTraining ? missing : std::min(item.Amount, missing);
  if (!isTraining && item.Amount == missing) rewardsController->LockedItems.push_back(choice->id);
}
