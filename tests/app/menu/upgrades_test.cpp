// Upgrades and supplies, bought by a signed-in player in the menu.
#include "content/menu/equipment/panels.h"
#include "game/account/connection_popups.h"
#include "game/framework/texts/localization_text.h"
#include "game/menu/hub/main_scene_connection.h"
#include "game/menu/upgrades/get_more_popups.h"
#include "game/menu/upgrades/notification_panel.h"
#include "game/menu/upgrades/upgrade_panel.h"
#include "game/menu/upgrades/upgrade_popups.h"
#include "services/panels/panel.h"
#include "tests/app/menu/on_page.h"
#include "tests/app/silent_service.h"

namespace {

// Buys weapon upgrades, supplies and slots, and checks the profile, the balance and the popups
// after the service has answered, refused or stayed silent. The fixture builds a weapon panel of
// its own in the menu, and OpenUpgrade prepares the profile before it opens the upgrade popup from
// that panel. Purchases are asynchronous, so their outcome is read after Play.
constexpr int kRanger = 1;

class UpgradesTest : public OnPage {
 protected:
  // The panel is placed among the HUD's pages, so that the tests can use it without going to the
  // page where weapons are chosen.
  UpgradesTest() : OnPage("Home") {
    SceneObject& page = Find<MainSceneConnection>()->Owner().FindChild("MenuHUD/Pages")->AddChild("Trial");
    panel = &AddWeaponPanel(page, false).info;
    AddDeeds(page.AddChild("Middle"), *panel);
  }
  static WeaponState& Gun() { return *Profile().WeaponOf(kRanger); }
  // Sets what the player owns before the panel is updated, then calls the handler of its upgrade
  // button and gives the popup a moment to open. The three numbers decide which of the popup's two
  // buttons is shown.
  PopupUpgradeWeaponView& OpenUpgrade(int kits, int parts, int skill) {
    Profile().Progress.WeaponKits = kits, Profile().Progress.Parts = parts, Gun().MasteryScore = skill;
    Keep();
    panel->UpdateView(FindItem<GunInitSettings>(kRanger), FindItem<GunInitSettings>(kRanger));
    panel->infoUpgrade->OnUpgradeButtonClick();
    Play(0.1f);
    return Registered<PopupUpgradeWeaponView>();
  }
  // Takes the first entry of the list, which is the next upgrade only while the weapon is at level
  // 0.
  const GunUpgradeSettings& Next() const { return FindItem<GunInitSettings>(kRanger)->Upgrade[0]; }

  Ref<CurrentWeaponInfoPanel> panel;
};

TEST_F(UpgradesTest, AnUpgradeCostsKitsAndParts) {
  // One kit and five parts more than the price, so exactly 1 and 5 must remain after the payment.
  auto& popup = OpenUpgrade(Next().WeaponKits + 1, Next().Parts + 5, 9999);
  EXPECT_FALSE(popup.UpgradeNowButton->Owner().Active());
  EXPECT_TRUE(Gun().WaitingForUpgrade) << "the game must remember that the player has seen this upgrade";
  Tap(popup.UpgradeButton);
  Play(1);
  EXPECT_FALSE(popup.Owner().Active());
  // The duration is in minutes and In takes seconds. The tolerance of 3 covers the time that
  // passes between the tap and this check.
  EXPECT_NEAR(Gun().Timestamp, In(Next().TimeToUpgrade * 60), 3);
  EXPECT_EQ(Profile().Progress.WeaponKits, 1);
  EXPECT_EQ(Profile().Progress.Parts, 5);
  EXPECT_FALSE(Gun().WaitingForUpgrade);
}

TEST_F(UpgradesTest, AnUpgradeStartsEvenIfTheServiceIsSilent) {
  auto& popup = OpenUpgrade(Next().WeaponKits, Next().Parts, 9999);
  SilenceBackend();
  Play(8);  // the game requests the time at most every seven seconds
  Tap(popup.UpgradeButton);
  Play(0.5f);
  EXPECT_TRUE(Find<PopupPending>());
  // The popup that waits for the answer must give up within this time, and the upgrade must have
  // started nevertheless.
  Play(45);
  EXPECT_FALSE(Find<PopupPending>());
  EXPECT_GT(Gun().Timestamp, 0);
}

TEST_F(UpgradesTest, GoldsReplaceMissingPartsAndFinishTheUpgrade) {
  const int before = Balance("GD");
  ASSERT_GE(before, Next().UpgradeNowPrice);
  // One kit, no parts and no skill rule out the ordinary upgrade, which leaves the one for golds.
  // That one completes at once and leaves the kit untouched.
  auto& popup = OpenUpgrade(1, 0, 0);
  EXPECT_FALSE(popup.UpgradeButton->Owner().Active());
  EXPECT_FALSE(Gun().WaitingForUpgrade)
      << "the game must notify the player when this upgrade becomes possible";
  Tap(popup.UpgradeNowButton);
  Play(2);
  EXPECT_EQ(Gun().UpgradeLevel, 1);
  EXPECT_EQ(Balance("GD"), before - Next().UpgradeNowPrice);
  EXPECT_EQ(Profile().Progress.WeaponKits, 1);
  auto& result = Registered<PopupNewUpgradeLevelView>();
  EXPECT_TRUE(result.Owner().Active());
  // The first two characters precede the number and are cut off, because std::stoi throws if it
  // meets no digits.
  EXPECT_GT(std::stoi(result.benefitRatio->text.substr(2)), 0);
  for (int i = 0; i < 2; ++i) result.Close();
  Play(0.5f);
  EXPECT_FALSE(result.Owner().Active());
  EXPECT_FALSE(Find<NotificationPanel>()->upgrade.object->Active())
      << "the player has just seen this message, so the menu must not repeat it";
}

TEST_F(UpgradesTest, NobodyPaysForAnUpgradeWhoseTimeIsOver) {
  const int golds = Balance("GD");
  // The upgrade ended a second ago but hasn't been applied yet. In this gap both ways to speed it
  // up must be disabled, and the level must then rise without a payment.
  Gun().Timestamp = In(-1);
  Keep();
  panel->UpdateView(FindItem<GunInitSettings>(kRanger), FindItem<GunInitSettings>(kRanger));
  EXPECT_FALSE(panel->infoUpgrade->UpgradeNowButton->interactable);
  EXPECT_FALSE(panel->infoUpgrade->AccelerateForFreeButton->interactable);
  Play(0.5f);
  EXPECT_EQ(Gun().UpgradeLevel, 1);
  EXPECT_EQ(Balance("GD"), golds);
}

TEST_F(UpgradesTest, ARefusalEnablesTheButtonsAgain) {
  // Real purchases empty the account at the service too. The 5000 golds set afterwards exist only
  // in the local profile, so the game sends the request and the service refuses it.
  while (Balance("GD") > 0) {
    Registered<PopupGetMoreMedikitsView>().OnGetMoreButtonClick();
    Play(1);
  }
  Profile().Currency->Set("GD", 5000);  // only this game believes so
  auto& popup = OpenUpgrade(0, 0, 0);
  Tap(popup.UpgradeNowButton);
  Play(2);
  EXPECT_TRUE(popup.UpgradeNowButton->interactable);
  EXPECT_EQ(PopupManager::Instance()->GetUpper(), &popup);
  EXPECT_EQ(Gun().Timestamp, 0);
}

TEST_F(UpgradesTest, ARefusedPurchaseOfSuppliesIsReported) {
  PlayFabManager::Instance()->SendGolds(-Balance("GD"));
  Play(1);
  auto& popup = Registered<PopupGetMoreMedikitsView>();
  // Runs the same check for the supplies and for the additional slot, which have separate
  // handlers.
  for (const auto buy : {&PopupGetMoreConsumablesView::OnGetMoreButtonClick,
                         &PopupGetMoreConsumablesView::OnGetMoreSlotsButtonClick}) {
    Profile().Currency->Set("GD", 5000);  // only this game believes so
    (popup.*buy)();
    Play(1);
    ASSERT_TRUE(Panel::Top());
    // Answers the panel, so that the second pass can't mistake it for its own.
    Panel::Top()->Choose(0);
    PlayFrame();
  }
}

TEST_F(UpgradesTest, SuppliesAreSoldOnceUntilTheAnswer) {
  auto& popup = Registered<PopupGetMoreMedikitsView>();
  popup.Show();
  int told = 0;
  popup.OnCloseEvent = [&] { ++told; };
  const int golds = Balance("GD"), had = std::stoi(popup.amountText->text);
  const auto offer = *popup.GetConsumableData();
  popup.OnGetMoreButtonClick();
  // The second click comes before any answer and must be ignored: one portion is added, and one
  // price is paid.
  popup.OnGetMoreButtonClick();
  Play(1);
  EXPECT_EQ(popup.amountText->text, std::to_string(had + offer.Amount));
  EXPECT_EQ(Balance("GD"), golds - offer.Price);

  popup.Close();
  EXPECT_EQ(told, 2);  // the page below is also updated after a purchase
}

TEST_F(UpgradesTest, SuppliesAppearEvenIfThePopupWasClosedEarly) {
  int shown = 0;
  const auto look = [&] { shown = EquipmentLoadoutConsumableTile::GetAmount(ConsumableItemType::MedKit); };
  look();
  const int had = shown;
  // The callback reads the amount again. As the popup is closed before the service answers, the
  // new amount can reach the page only if the callback also runs after the purchase.
  ShowGetMore<PopupGetMoreMedikitsView>(look);
  auto& popup = Registered<PopupGetMoreMedikitsView>();
  popup.OnGetMoreButtonClick();
  popup.Close();
  Play(1);
  EXPECT_EQ(shown, had + popup.GetConsumableData()->Amount);
}

TEST_F(UpgradesTest, ASecondSlotIsAddedForEachKind) {
  auto& popup = Registered<PopupGetMoreAmmoView>();
  popup.Show();
  Play(0.1f);
  const int golds = Balance("GD");
  Tap(popup.btnAddSecondSlot);
  Play(2);
  // The slot is bought in the ammunition popup, yet both kinds receive it for a single price.
  for (const char* kind : {"MedKit", "Grenade"}) EXPECT_EQ(Profile().Slots.Get(kind), 2) << kind;
  EXPECT_EQ(Balance("GD"), golds - popup.GetConsumableData()->SlotPrice);
  EXPECT_TRUE(popup.slots[1]->Active());
}

}
