// The panels of the equipment pages: what they say about a weapon or a piece of armour, and everything that
// can be bought there.
#include "content/menu/equipment/panels.h"

#include "app/services.h"
#include "content/content.h"
#include "engine/picture/renderers.h"
#include "engine/scene/find.h"
#include "engine/scene/template.h"
#include "engine/storage/files.h"
#include "game/account/analytics/analytics_manager.h"
#include "game/account/own.h"
#include "game/framework/platform/ads_manager.h"
#include "game/match/rules/utility_helper.h"
#include "game/match/weapons/weapon_factory.h"
#include "game/menu/equipment/gun_preview.h"
#include "game/menu/equipment/skins.h"
#include "game/menu/upgrades/upgrade_panel.h"
#include "game/widgets/item_widgets.h"
#include "game/widgets/toggle_button.h"
#include "tests/support/hands.h"
#include "tests/support/world_test.h"

namespace {

constexpr int kRanger = 1, kLongbarrel = 16;  // the first rifle, and one that needs blueprints

// The tests write straight into the local profile and then call Show, which makes the panel read
// the changed state. ShownPart turns what is visible into one text that can be compared, while
// Play lets time pass for answers, countdowns and videos.
class EquipmentPanelsTest : public WorldTest {
 protected:
  // The members below with initializers are built before this body runs, so the panel exists
  // before the services start. A second is played after the logins and before the profile is first
  // touched, because Profile() dereferences the account's profile without a check.
  EquipmentPanelsTest() {
    StartServices({{}, Files::PlayerFolder() / "services", false});
    RegisterContent();
    AdsManager::Instance()->Initialize();
    Own::Login();
    PlayFabManager::Instance()->LogIn();
    Play(1);
    Profile().Progress.CurrentLevel = 9;
  }

  static PlayerSettingsData& Profile() { return *Own::Profile(); }
  static WeaponState& State(int gun) { return *Profile().WeaponOf(gun); }
  static int Golds() { return Profile().Currency->Get("GD"); }
  // Gives an absolute Unix time, counted from the clock at the moment of the call. The same
  // argument therefore means a later time once the test has played on.
  double In(double seconds) const { return kv_UtilityHelper::GetUnixTimestamp(clock.Utc()) + seconds; }
  // The first rifle is passed as the second item for whichever gun is shown, even for itself. The
  // frame afterwards lets the panel update before anything is checked.
  void Show(int gun) {
    panel.info.UpdateView(FindItem<GunInitSettings>(gun), FindItem<GunInitSettings>(kRanger));
    PlayFrame();
  }
  // Fetches the account from the service again, so that later checks read what was stored and not
  // just what this game remembers.
  void Reload() {
    Own::Store().GetCombinedInfo();
    Play(0.5f);
  }
  // Active parts are listed with a space after each, then the active sections of the upgrade part
  // without one. A skilled rifle gives "Upgrade Ready", and "Upgrade " with its trailing space
  // means that no section is active. The children are dereferenced unchecked, so renaming a part
  // in the panel must be followed here.
  std::string ShownPart() const {
    const SceneObject& values = *panel.info.Owner().FindChild("Parts/Values");
    std::string shown;
    for (const char* part : {"Locked", "Blueprints", "Upgrade", "TournamentHint", "Actions/btnBuild"}) {
      if (values.FindChild(part)->Active()) shown += std::string(part) + " ";
    }
    for (const SceneObject* section : values.FindChild("Upgrade")->Children()) {
      if (section->Active()) shown += section->name;
    }
    return shown;
  }

  // Must stay above the panel, whose initializer already adds children to this screen.
  SceneObject& screen = Pieces::NewScreen("Screen");
  const ItemPanel<CurrentWeaponInfoPanel> panel = [this] {
    const auto made = AddWeaponPanel(screen, false);
    SceneObject& middle = screen.AddChild("Middle");
    AddDeeds(middle, made.info);
    return made;
  }();
};

// A case only describes a change, not a full state, because the cases run one after another on the
// same rifle.
struct Case {
  const char* name;
  // Changes the state of the rifle that needs blueprints.
  std::function<void(PlayerSettingsData&, WeaponState&)> change;
  // Must equal the text of ShownPart exactly, including trailing spaces.
  const char* shown;
  bool canTry;
};

TEST_F(EquipmentPanelsTest, OnePanelShowsTheNextStep) {
  // The order matters, as each row keeps what earlier rows left behind. "On trial" still has the
  // 99 blueprints, "built" has to clear the trial, and "last level" has to clear the running
  // upgrade. The last row still has player level 1, so it also proves that the tournament hint
  // goes before the lock.
  const std::vector<Case> cases{
      {"no plans", [](auto&, auto&) {}, "Blueprints ", true},
      {"all plans", [](auto&, auto& state) { state.Blueprints = 99; }, "Blueprints Actions/btnBuild ", true},
      {"on trial", [&](auto&, auto& state) { state.TrialTimestamp = In(60); }, "Blueprints Actions/btnBuild ",
       false},
      {"built", [](auto&, auto& state) { state.Assembled = true, state.TrialTimestamp = 0; },
       "Upgrade Progress", false},
      {"skilled", [](auto&, auto& state) { state.MasteryScore = 99; }, "Upgrade Ready", false},
      {"being raised", [&](auto&, auto& state) { state.Timestamp = In(60); }, "Upgrade Running", false},
      {"last level", [](auto&, auto& state) { state.Timestamp = 0, state.UpgradeLevel = 5; },
       "Upgrade Highest", false},
      {"beyond it", [](auto&, auto& state) { state.UpgradeLevel = 77; }, "Upgrade Highest", false},
      {"below 0", [](auto&, auto& state) { state.UpgradeLevel = -3; }, "Upgrade ", false},
      {"level lacks", [](auto& profile, auto&) { profile.Progress.CurrentLevel = 1; }, "Locked ", false},
      {"tournament", [](auto& profile, auto&) { profile.Tournament.currentTournament = "cup"; },
       "TournamentHint ", false},
  };
  for (const Case& one : cases) {
    SCOPED_TRACE(one.name);
    one.change(Profile(), State(kLongbarrel));
    Show(kLongbarrel);
    EXPECT_EQ(ShownPart(), one.shown);
    EXPECT_EQ(panel.info.CanUseTrial(), one.canTry);
  }
}

TEST_F(EquipmentPanelsTest, TheRatingOfBurstGunsCountsAllRounds) {
  constexpr int kMurkfire = 30;  // fires three rounds of 17 damage every 0.35 seconds
  Show(kMurkfire);
  // Three rounds of 17 damage are 51, and 51 / 0.35 is 145.7, shown as 146. Counting a single
  // round would give only about 49.
  EXPECT_EQ(panel.info.ratioView->lockedRatioText->text, "146");
}

TEST_F(EquipmentPanelsTest, BuiltItemsStayBuilt) {
  State(kLongbarrel).Blueprints = 99;
  Show(kLongbarrel);
  Tap(*FindByName("btnBuild"));
  // The panel has to move on before the half second below, which leaves time for storing the rifle
  // before the account is fetched again.
  EXPECT_EQ(ShownPart(), "Upgrade Progress");
  Play(0.5f);
  Reload();
  EXPECT_TRUE(State(kLongbarrel).Assembled);
}

TEST_F(EquipmentPanelsTest, AVideoCountsForTheItemWhoseButtonWasPressed) {
  State(kLongbarrel).Assembled = true;
  // Both upgrades get the same end, so a reward credited to the wrong rifle shows up as a
  // difference between them.
  for (const int gun : {kRanger, kLongbarrel}) State(gun).Timestamp = In(3600);
  const int minutes = FindItem<GunInitSettings>(kRanger)->Upgrade[0].AccelerateForFreeTime;
  Show(kRanger);
  Tap(*FindByName("btnVideo"));
  // The page changes to the other rifle while the video is still running; the reward must stay
  // with the one for which it was started.
  Show(kLongbarrel);
  Play(40);
  // In() now counts from a clock that is 40 seconds further, so subtracting 40 gives the end that
  // was set at the start. What remains is the reward: 10 free minutes, for example, would bring
  // the end 600 seconds closer. The tolerance covers the time that taps and frames take.
  EXPECT_NEAR(State(kRanger).Timestamp, In(3600 - 40 - 60 * minutes), 5);
  EXPECT_NEAR(State(kLongbarrel).Timestamp, In(3600 - 40), 5);
  Show(kRanger);
  EXPECT_FALSE(FindByName("btnVideo")) << "the video must be offered only once per level";
}

TEST_F(EquipmentPanelsTest, GoldsFinishAnUpgradeEvenIfThePageIsClosed) {
  const int price = FindItem<GunInitSettings>(kRanger)->Upgrade[0].UpgradeNowPrice, before = Golds();
  State(kRanger).Timestamp = In(3600);
  Show(kRanger);
  Tap(*FindByName("btnUpgradeNow"));
  // The button is locked at once, so that a second tap can't pay again while the purchase is under
  // way.
  EXPECT_FALSE(FindByName("btnUpgradeNow")->Get<Button>()->interactable);
  // Hides the panel before time is played, so the purchase has to be completed without an active
  // page.
  screen.SetActive(false);
  Play(1);
  EXPECT_EQ(State(kRanger).UpgradeLevel, 1);
  EXPECT_EQ(Golds(), before - price);
  screen.SetActive(true);
  Show(kRanger);
  EXPECT_EQ(ShownPart(), "Upgrade Progress");
}

TEST_F(EquipmentPanelsTest, AnUpgradeCanEndWhileThePageIsOpen) {
  State(kRanger).Timestamp = In(2.5);
  Show(kRanger);
  // After one frame a little less than 2.5 seconds is left, and the countdown shows two whole
  // seconds.
  EXPECT_EQ(panel.info.infoUpgrade->countDownText->text, "00:00:02");
  // Passes the end at 2.5 seconds. Show isn't called again, so the panel has to notice the end by
  // itself.
  Play(3);
  EXPECT_EQ(ShownPart(), "Upgrade Progress");
  EXPECT_EQ(panel.info.upgradeLevelText->text, "1");
}

// Adds a gun model that can wear skins. The base class is built first, so the content is already
// registered when the preview gun is requested, and the area must stay declared above the model
// that is placed in it.
class SkinsTest : public EquipmentPanelsTest {
 protected:
  SkinsTest() {
    area.place = {Anchor::Left, {0, 0}, {600, 600}};
    area.SetPreview(&model);
    // The preview has to be connected before the skins tab is opened, since the tests read the
    // tried skin from this model.
    panel.info.preview = &area;
    Show(kRanger);
    panel.skinsTab.Click();
    Play(0.1f);
  }
  // Reads the skin from the end of the material's name: the 6 skips "_skin_", so a name ending in
  // "_skin_flames" gives "flames". A name without that mark gives an empty text.
  std::string OnGun() const {
    const std::string& name = model.GetBelow<MeshRenderer>()->SharedMaterial()->Name();
    const auto mark = name.find("_skin_");
    return mark == name.npos ? "" : name.substr(mark + 6);
  }
  // Searches only the tiles that are shown now and compares the end of the id. A missing skin
  // throws, which ends the test with the skin's name instead of using a null tile.
  static SceneObject& Tile(const std::string& skin) {
    for (const auto& tile : Find<EquipmentSkinsView>()->skins.Shown()) {
      if (tile->DataItem()->Uid.ends_with(skin)) return tile->Owner();
    }
    throw std::runtime_error("There is no skin " + skin);
  }
  DragWeaponPreview& area = screen.AddChild("Area").Add<DragWeaponPreview>();
  SceneObject& model = Instantiate(*WeaponFactory::GetPreviewGun(kRanger), &area.Owner());
};

TEST_F(SkinsTest, SkinsThatWereOnlyTriedOnAreRemoved) {
  Tap(Tile("Flames"));
  EXPECT_EQ(OnGun(), "flames");
  EXPECT_EQ(AnalyticsManager::Instance()->CheckGunSkinCount(), 1)
      << "looks at skins must be counted, because the tenth one brings an offer";
  // Trying on changes the model only, so leaving the tab has to bring back the look from before.
  panel.valuesTab.Click();
  EXPECT_EQ(OnGun(), "default");
  EXPECT_EQ(State(kRanger).SkinUid, "");
}

TEST_F(SkinsTest, ABoughtSkinIsAppliedIfItIsStillSelected) {
  const int before = Golds();
  Tap(Tile("Flames"));
  Tap(*FindByName("btnUnlock"));
  Play(0.5f);
  EXPECT_THAT(State(kRanger).SkinUid, testing::EndsWith("Flames"));
  EXPECT_TRUE(FindByName("btnApplied"));
  EXPECT_EQ(Golds(), before - 40);

  Tap(Tile("Camo"));
  // Clicked directly, with nothing played before the next selection, so that the answer arrives
  // when another tile is selected.
  FindByName("btnUnlock")->Get<Button>()->Click();
  Tile("Default").Get<ToggleButton>()->Toggle();  // before the service has answered
  Play(0.5f);
  EXPECT_THAT(State(kRanger).SkinUid, testing::EndsWith("Flames"))
      << "the new skin must not be applied, because the player has selected another one meanwhile";
  // The purchase itself did succeed, so the same tile now offers to apply the skin instead of
  // unlocking it.
  Tap(Tile("Camo"));
  Tap(*FindByName("btnApply"));
  Reload();
  EXPECT_THAT(State(kRanger).SkinUid, testing::EndsWith("Camo"));
  // Flames cost 40 and Camo 20; applying an owned skin must cost nothing more.
  EXPECT_EQ(Golds(), before - 60);
}

}
