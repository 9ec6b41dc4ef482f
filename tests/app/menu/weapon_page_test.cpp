// The page on which players choose their rifle.
#include "game/menu/equipment/weapon_page.h"

#include "engine/ui/scroll_view.h"
#include "engine/ui/text.h"
#include "game/account/character/customization.h"
#include "game/menu/equipment/gun_preview.h"
#include "game/menu/loadout/loadout_hub.h"
#include "tests/app/menu/on_page.h"

namespace {

// The first rifle, two that need blueprints, one for level 25, one from a pack, a tournament's prize, and an
// id that doesn't exist.
constexpr int kRanger = 1, kDoorman = 2, kLongbarrel = 16, kThunderhead = 20, kDrakkar = 47, kThane = 54,
              kUnknown = 999;

// Opens the list of rifles from the loadout page and checks how choosing, trying and equipping a
// weapon changes the button, the signs on its row and the stored loadout. Tests put a weapon into
// the wanted state through State, select its row and compare ShownButton and SignsOf with the
// expected names. Trials are ended early by moving their timestamp to a second from now and
// letting two or more seconds pass.
class WeaponPageTest : public OnPage {
 protected:
  WeaponPageTest() : OnPage("Equipment") {
    // Level 9 is below the 25 that one of the rifles needs, so that rifle stays locked.
    Profile().Progress.CurrentLevel = 9;
    Keep();
    Open();
  }
  static WeaponState& State(int gun) { return *Profile().WeaponOf(gun); }
  static void Open() {
    Tap(*FindByName("PrimaryWeapon"));
    Play(0.2f);
  }
  static void Leave() {
    Find<EquipmentWeaponController>()->View().OnBtnBackClick();
    Play(0.2f);
  }
  // Throws if the weapon isn't listed, so a test ends with a clear message instead of using a row
  // that doesn't exist.
  static WeaponItem& Row(int gun) {
    for (WeaponItem* row : FindAll<WeaponItem>()) {
      if (row->DataItem()->GunID == gun) return *row;
    }
    throw std::runtime_error("The list has no such weapon");
  }
  static void Select(int gun) {
    // A row out of view can't be tapped, so the list scrolls to it first, and a frame passes for
    // the new position to take effect.
    Find<EquipmentListView>()->scrollRect->Reveal(Row(gun).Owner());
    PlayFrame();
    Tap(Row(gun));
    PlayFrame();
  }
  // Joins the names of all buttons found. A result that equals one name therefore proves that no
  // second button is visible.
  static std::string ShownButton() {
    std::string shown;
    for (const char* name : {"btnReady", "btnEquip", "btnTrial", "btnLocked", "btnPacks",
                             "btnSwitchCharacter", "btnTournament"}) {
      if (FindByName(name)) shown += name;
    }
    return shown;
  }
  // Lists the active signs in the order of this array, each followed by a space. Expected texts
  // must keep that order and the last space.
  static std::string SignsOf(int gun) {
    std::string shown;
    for (const char* sign : {"Tick", "Plans", "Lock", "Words/equipment_new", "Words/equipment_can_be_built",
                             "Words/equipment_can_be_raised", "Words/OnTrial", "Words/Upgrading"}) {
      if (Row(gun).Owner().FindChild(sign)->Active()) shown += std::string(sign) + " ";
    }
    return shown;
  }
};

TEST_F(WeaponPageTest, TheChosenRifleIsEquipped) {
  State(kLongbarrel).Assembled = true;
  ItemProgress::Store(kLongbarrel, true);
  // The page opens with the equipped rifle selected, which needs no further action.
  EXPECT_EQ(ShownButton(), "btnReady");
  Select(kLongbarrel);
  // Selecting another rifle must replace the preview, not add a second one.
  EXPECT_EQ(FindAll<GunPreview>().size(), 1);
  Tap(*FindByName("btnEquip"));
  EXPECT_EQ(ShownButton(), "btnReady");
  EXPECT_EQ(SignsOf(kRanger), "");
  // The loadout is read after loading the profile again, which shows that the choice was also
  // saved.
  Reload();
  EXPECT_EQ(Loadout().PrimaryWeaponID, kLongbarrel);
  EXPECT_EQ(Loadout().PreviosPrimaryWeaponID, kRanger);
  Leave();
  EXPECT_TRUE(Find<EquipmentLoadoutController>());
  EXPECT_FALSE(Find<GunPreview>());
}

// The cases build on each other, since no change is undone. The rifle keeps its 99 blueprints when
// it is built, and is still built when it can be raised. In the last case the 999 kits, parts and
// skill are still there, yet the sign for raising must disappear because the player is in a
// tournament.
TEST_F(WeaponPageTest, OneButtonAndTheRowShowHowToGetAWeapon) {
  struct {
    const char* name;
    int gun;
    std::function<void()> change;
    const char *button, *signs;
  } const kCases[]{
      {"plans lack", kLongbarrel, [] { State(kLongbarrel).Blueprints = 0; }, "btnTrial", "Plans "},
      {"all plans", kLongbarrel, [] { State(kLongbarrel).Blueprints = 99; }, "btnTrial",
       "Plans Words/equipment_can_be_built "},
      {"built", kLongbarrel, [] { State(kLongbarrel).Assembled = true; }, "btnEquip", ""},
      {"can be raised", kLongbarrel,
       [] {
         State(kLongbarrel).MasteryScore = 999;
         Profile().Progress.WeaponKits = Profile().Progress.Parts = 999;
       },
       "btnEquip", "Words/equipment_can_be_raised "},
      {"level lacks", kThunderhead, [] {}, "btnLocked", "Lock "},
      {"in a pack", kDrakkar, [] {}, "btnPacks", "Lock "},
      {"a prize", kThane, [] {}, "btnTournament", "Lock "},
      {"in a tournament", kLongbarrel, [] { Profile().Tournament.currentTournament = "cup"; }, "btnEquip",
       ""},
  };
  for (const auto& one : kCases) {
    SCOPED_TRACE(one.name);
    one.change();
    // Several cases in a row use the same rifle. Selecting another one in between makes the page
    // show the changed state.
    Select(kRanger);
    Select(one.gun);
    EXPECT_EQ(ShownButton(), one.button);
    EXPECT_EQ(SignsOf(one.gun), one.signs);
  }
}

TEST_F(WeaponPageTest, LockedWeaponsLeadToWhatIsMissing) {
  struct {
    int gun;
    const char *button, *popup;
  } const kCases[]{{kThunderhead, "btnLocked", "PopupGetMoreExperienceView"},
                   {kDrakkar, "btnPacks", "PopupPackInfoView"}};
  for (const auto& [gun, button, popup] : kCases) {
    Select(gun);
    Tap(*FindByName(button));
    const PopupView* open = PopupManager::Instance()->GetUpper();
    // Without an open popup the name is "none", so the comparison fails readably instead of
    // following a null pointer.
    EXPECT_EQ(open ? open->TypeName() : "none", popup);
    PopupManager::Instance()->CloseAllPopups();
  }
  Select(kThane);
  Tap(*FindByName("btnTournament"));
  EXPECT_TRUE(Own::IsInTournament());
}

TEST_F(WeaponPageTest, ATrialEquipsTheWeaponAndLaterReturnsTheOldOne) {
  const int before = Balance("GD"), price = FindItem<GunInitSettings>(kLongbarrel)->TrialPrice;
  Select(kLongbarrel);
  Play(0.5f);
  // The second click must not pay again: the balance falls by one price.
  DoubleClick(*FindByName("btnTrial"));
  Play(1);
  EXPECT_EQ(Balance("GD"), before - price);
  EXPECT_EQ(Loadout().PrimaryWeaponID, kLongbarrel);
  EXPECT_TRUE(FindByName("TrialHint"));
  Select(kRanger);
  // The tick stays with the equipped rifle even though another row is selected now.
  EXPECT_EQ(SignsOf(kLongbarrel), "Tick Words/OnTrial ");

  // The trial ends while the page is open. The loadout must return to the old rifle, and the row
  // must again show that plans are lacking.
  State(kLongbarrel).TrialTimestamp = In(1);
  Play(2);
  EXPECT_EQ(Loadout().PrimaryWeaponID, kRanger);
  EXPECT_EQ(SignsOf(kLongbarrel), "Plans ");
  EXPECT_EQ(ShownButton(), "btnReady");
}

TEST_F(WeaponPageTest, LoadingTheProfileUndoesNothing) {
  State(kLongbarrel).JustUnlocked = true;
  ItemProgress::Store(kLongbarrel, true);
  Select(kLongbarrel);
  Tap(*FindByName("btnTrial"));
  Play(1);
  EXPECT_FALSE(State(kLongbarrel).JustUnlocked)
      << "the weapon must no longer be marked as new after the player has looked at it";

  Select(kRanger);
  // Starts loading the profile, so that the choice below is made while an answer with the older
  // loadout is still on its way. That answer must not bring the borrowed rifle back.
  Own::Store().GetCombinedInfo();
  FindByName("btnEquip")->Get<Button>()->Click();  // before the service has answered
  Play(1);
  EXPECT_EQ(Loadout().PrimaryWeaponID, kRanger);

  Profile().Progress.KillSignColor = "102030";
  // This change hasn't been sent when the profile is loaded again.
  PlayFabManager::Instance()->SetUserData("Progress", JsonText(Profile().Progress), false);
  Reload();
  EXPECT_EQ(Profile().Progress.KillSignColor, "102030");
}

TEST_F(WeaponPageTest, AWeaponBuiltDuringItsTrialStaysEquipped) {
  Select(kLongbarrel);
  Tap(*FindByName("btnTrial"));
  Play(1);
  // The rifle becomes the player's own before the trial ends. The end then just clears the
  // timestamp and takes nothing out of the loadout.
  State(kLongbarrel).Assembled = true;
  State(kLongbarrel).TrialTimestamp = In(1);
  Play(9);
  EXPECT_EQ(State(kLongbarrel).TrialTimestamp, 0);
  EXPECT_EQ(Loadout().PrimaryWeaponID, kLongbarrel);
}

TEST_F(WeaponPageTest, PurchasesArriveEvenIfThePageIsClosed) {
  Select(kLongbarrel);
  // Clicks the button directly and leaves at once, so that the answer to the payment finds the
  // page closed. The trial must still be recorded, which the later timestamp shows.
  FindByName("btnTrial")->Get<Button>()->Click();
  Leave();
  Play(1);
  Reload();
  EXPECT_GT(State(kLongbarrel).TrialTimestamp, In(0));
  EXPECT_EQ(Loadout().PrimaryWeaponID, kRanger)
      << "the player has left the page, so the weapon on trial must not be put into the loadout";
}

// A second trial starts during the first. Otherwise, the first borrowed weapon would stay in the player's
// hands.
TEST_F(WeaponPageTest, AfterTwoTrialsTheOwnWeaponReturns) {
  Profile().Currency->Set("GD", 100);
  for (const int gun : {kLongbarrel, kDoorman}) {
    Select(gun);
    Tap(*FindByName("btnTrial"));
    Play(1);
  }
  EXPECT_EQ(Loadout().PrimaryWeaponID, kDoorman);
  // Both trials end together. The rifle equipped before the second one was itself borrowed, so the
  // return must go past it to the first.
  for (const int gun : {kLongbarrel, kDoorman}) State(gun).TrialTimestamp = In(1);
  Play(2);
  EXPECT_EQ(Loadout().PrimaryWeaponID, kRanger);
}

// Another weapon was selected when the trial was paid for.
TEST_F(WeaponPageTest, ATrialEquippedLaterEndsWithTheLatestOwnWeapon) {
  State(kDoorman).Assembled = true;
  // A minute is long enough for the trial to last through the selections below.
  State(kLongbarrel).TrialTimestamp = In(60);
  for (const int gun : {kDoorman, kLongbarrel}) {
    Select(gun);
    Tap(*FindByName("btnEquip"));
    ASSERT_EQ(Loadout().PrimaryWeaponID, gun);
  }
  // The player's own choice just before the borrowed rifle was the second one, so the loadout must
  // return to that and not to the rifle it began with.
  State(kLongbarrel).TrialTimestamp = In(1);
  Play(2);
  EXPECT_EQ(Loadout().PrimaryWeaponID, kDoorman);
}

TEST_F(WeaponPageTest, WeaponsOfOtherCharactersLeadToThem) {
  const auto& characters = Customization::CharacterData()->Characters;
  // With a common universe, the second character's weapons are listed on this page too. It is left
  // and opened again so that it is built from the changed data.
  characters[1]->UniverseName = characters[0]->UniverseName;
  Leave();
  // No row matches this id, so the page has to select something itself, but must not store that
  // selection.
  Loadout().PrimaryWeaponID = kUnknown;
  Open();
  EXPECT_EQ(ShownButton(), "btnEquip") << "the first weapon must be selected";
  const int others = characters[1]->PrimaryWeapon.Items[0].GunID;
  State(others).TrialTimestamp = In(60);  // its trial began with the other character
  Select(others);
  EXPECT_EQ(ShownButton(), "btnSwitchCharacter");
  EXPECT_TRUE(FindByName("AvailableOnlyFor"));
  EXPECT_FALSE(FindByName("TrialHint")) << "the hint must be hidden, because it would cover another text";
  EXPECT_EQ(Loadout().PrimaryWeaponID, kUnknown) << "opening the page must not change the loadout";
}

TEST_F(WeaponPageTest, TheListOpensAtTheEquippedWeapon) {
  Leave();
  Loadout().PrimaryWeaponID = kDrakkar;
  // The first rifle is new but lies above the visible part, as the list opens further down at the
  // equipped one.
  State(kRanger).JustUnlocked = true;
  Open();
  const Ref<ScrollView> list = Find<EquipmentListView>()->scrollRect;
  // The centre of the row is tested, so a row that is cut off at the edge by less than half still
  // counts as visible.
  EXPECT_TRUE(list->ScreenRect().Contains(Row(kDrakkar).Get<Widget>()->ScreenRect().Centre()));
  EXPECT_TRUE(FindByName("Above")) << "the arrow must point to something new that is out of view";
}

}
