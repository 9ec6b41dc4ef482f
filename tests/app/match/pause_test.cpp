// The pause menu during a match, with the game's real content.
#include "app/services.h"
#include "content/content.h"
#include "engine/scene/find.h"
#include "engine/scene/scenes.h"
#include "engine/sound/sound.h"
#include "engine/storage/files.h"
#include "engine/ui/canvas_group.h"
#include "engine/ui/image.h"
#include "engine/ui/look.h"
#include "engine/ui/pointer.h"
#include "engine/ui/widgets.h"
#include "game/account/character/armor.h"
#include "game/account/character/customization.h"
#include "game/account/own.h"
#include "game/account/purchases/in_apps.h"
#include "game/framework/core/app_controller.h"
#include "game/framework/core/virtual_input.h"
#include "game/framework/scene/per_renderer_data.h"
#include "game/framework/scene/skinned_mesh_manager.h"
#include "game/match/damage_info.h"
#include "game/match/hud/gauges.h"
#include "game/match/hud/pause_screen.h"
#include "game/match/player/kill_cam.h"
#include "game/match/player/player_damage_manager.h"
#include "game/match/player/player_movement.h"
#include "game/match/player/slots.h"
#include "game/match/rules/game_manager.h"
#include "game/match/weapons/gun.h"
#include "game/match/weapons/gun_manager.h"
#include "game/match/weapons/supply_drops.h"
#include "game/menu/loadout/consumable_tile.h"
#include "game/menu/loadout/loadout_tile.h"
#include "game/menu/loadout/pause_loadouts.h"
#include "game/menu/tournament/game_on_manager.h"
#include "game/menu/upgrades/get_more_popups.h"
#include "game/widgets/options_controls.h"
#include "game/widgets/tournament_badge.h"
#include "services/backend/client.h"
#include "services/rooms/client.h"
#include "tests/support/hands.h"
#include "tests/support/world_test.h"

namespace {

using PauseLoadouts::EquipmentLoadoutController;

// Opens a scene with the game's content and local services, and leaves it a second to build its
// page. The helpers read what the player sees, such as the weapon's name on the tile, and compare
// it with the stored profile. They search at each call, because pages and figures are replaced
// during a test.
class PauseTest : public WorldTest {
 protected:
  using Controls = CrossPlatformInputManager;
  explicit PauseTest(const char* scene = "Pause") {
    StartServices({{}, Files::PlayerFolder() / "services", false});
    RegisterContent();
    Scenes::Load(scene);
    Play(1);
  }

  static PauseController& Pause() { return *Find<PauseController>(); }
  static EquipmentLoadoutController& Browser() { return *Find<EquipmentLoadoutController>(); }
  static PlayerSettingsData& Profile() { return *Own::Profile(); }
  static std::string Weapon() { return Browser().View().primaryWeaponTile->itemName->text; }
  static bool Shows(std::string_view name) { return FindByName(name) != nullptr; }
  // Many tests change the profile behind the page's back. Closing and opening it makes the page
  // read the profile again. The reference is taken first, so the page needn't be found while it is
  // hidden.
  void Reopen() {
    SceneObject& page = Pause().Owner();
    page.SetActive(false);
    Play(0.1f);
    page.SetActive(true);
    Play(0.1f);
  }
};

TEST_F(PauseTest, ABrowsedLoadoutAppliesOnlyOnceChosen) {
  EXPECT_EQ(Weapon(), "RANGER");
  EXPECT_FALSE(Shows("btnApply"));
  // This only browses: the page shows the third loadout, but the profile keeps index 0 until the
  // button for applying is tapped.
  Tap(*FindByName("CORRAN_VS_GRAVEMOOR"));
  Play(0.5f);
  const std::string other = Weapon();
  EXPECT_NE(other, "RANGER");
  EXPECT_EQ(Profile().CurrentLoadout, 0);
  // The page must remember what was browsed, without having stored it as the player's choice.
  Reopen();
  EXPECT_TRUE(Browser().characterTransform->Active());
  EXPECT_EQ(Weapon(), other);
  EXPECT_EQ(Profile().CurrentLoadout, 0);

  Tap(*FindByName("btnApply"));
  EXPECT_FALSE(Shows("btnApply"));
  EXPECT_EQ(Profile().CurrentLoadout, 2);
  // The choice must also reach the stored user data, where it is kept as text.
  EXPECT_EQ(Own::Store().UserData().Get("CurrentLoadout"), "2");
  // There is no loadout with the index 7, so the call must leave the current one alone.
  Browser().UpdateLoadoutView(7, false);
  EXPECT_EQ(Browser().CurrentLoadout(), 2);
}

TEST_F(PauseTest, LargeNumbersOfSuppliesDontCoverTheirPicture) {
  for (const auto* tile : FindAll<EquipmentLoadoutConsumableTile>()) {
    // Compares the areas on the screen, so the layout and the length of the number are both taken
    // into account.
    const auto area = [&](const char* part) { return ScreenRectOf(*tile->Owner().FindChild(part)); };
    EXPECT_FALSE(area("Amount").Overlaps(area("Picture"))) << tile->Owner().name;
  }
}

TEST_F(PauseTest, SuppliesLookLikeButtonsOnlyWhileTheyCanBeBought) {
  // No gold and plenty of gold: supplies can be bought in the second case only.
  for (const int golds : {0, 500}) {
    Profile().Currency->Set("GD", golds);
    Reopen();
    for (const auto* kind : FindAll<EquipmentLoadoutConsumableTile>()) {
      const SceneObject& tile = kind->Owner();
      // Asks what a click in the middle of the tile would hit. This shows whether the tile really
      // reacts, and the colour is then compared with it.
      const bool canBuy = Pointer::ControlAt(ScreenRectOf(tile).Centre()) == &tile;
      EXPECT_EQ(canBuy, golds > 0) << tile.name;
      EXPECT_EQ(tile.Get<Image>()->tint == Look::kButton, canBuy) << tile.name;
    }
  }
}

TEST_F(PauseTest, AGamepadStartsOnTheButtonForPlaying) {
  // Puts the pointer somewhere, opens the page again and returns the control that is under the
  // pointer afterwards. With a gamepad the page itself has to move the pointer.
  const auto chosen = [this](Vec2 before) {
    Input::FeedDevice(true);
    Input::SteerPointer(before);
    Reopen();
    return Pointer::ControlAt(Input::PointerPosition());
  };
  const SceneObject* const into = chosen(Screen::Size() * Vec2(0.82f, 0.13f));
  ASSERT_TRUE(into);
  // Which of the two buttons is there depends on whether the player is in a match already, so
  // either will do.
  EXPECT_TRUE(into == Pause().View().deployButton.Get() || into == Pause().View().resumeButton.Get())
      << into->name;
  Input::FeedDevice(false);
  Input::FeedPointer({1, 1});
  Reopen();
  EXPECT_EQ(Input::PointerPosition(), Vec2(1, 1)) << "opening the page must not move a mouse pointer";
}

TEST_F(PauseTest, PausingDuringAMeleeAttackShowsTheGunsValues) {
  const std::string attack = Browser().attackRatioText->text;
  auto& loadout = *Profile().Loadouts.front();
  // Puts the melee weapon in the place of the gun, as it is in the middle of such an attack. The
  // page must still show the gun's name and values.
  loadout.PrimaryWeaponID = loadout.Melee;
  Reopen();
  EXPECT_EQ(Weapon(), "RANGER");
  EXPECT_EQ(Browser().attackRatioText->text, attack);
}

TEST_F(PauseTest, TheFiguresHairHasItsColour) {
  const auto& figure = *Browser().previewCustomization;
  // Goes from the figure to the hair at each call, because choosing another loadout may replace
  // the parts. It reads the colour that the renderer is given, not the one in the settings.
  const auto tone = [&] {
    return figure.Owner()
        .GetBelow<CharacterParts>()
        ->Owner()
        .FindChild("hair")
        ->Get<PerRendererData>()
        ->DataColor();
  };
  EXPECT_EQ(tone(), figure.GetHairColor(0.5f));
  Tap(*FindByName("SUNDRAL"));
  Play(0.5f);
  EXPECT_EQ(tone(), figure.GetHairColor(0.125f));
  // The comparisons above would also pass if GetHairColor itself were wrong. This one checks the
  // colour independently of it.
  EXPECT_GT(tone().r, 0.9f) << "the hair must be blond";
}

TEST_F(PauseTest, TheFirstFramesAreComplete) {
  // The constructor has already played a second of this scene, so it is loaded again to see the
  // first frames.
  Scenes::Load("Pause");
  PlayFrame();
  const auto isOpen = [] {
    const auto* pause = Find<PauseController>();
    return pause && pause->Owner().Active();
  };
  for (int frame = 0; frame < 300 && !isOpen(); ++frame) PlayFrame();
  ASSERT_TRUE(isOpen());
  // The check comes before PlayFrame, so round 0 looks at the very first frame in which the page
  // is open.
  for (int frame = 0; frame < 5; ++frame, PlayFrame()) {
    // Exactly one of the two must be there: neither both nor none.
    EXPECT_NE(Shows("Career"), Shows("Tournament"));
    // Until the loadout is complete, the browser must be invisible. A wrong name is allowed only
    // at opacity 0.
    EXPECT_TRUE(Browser().Get<CanvasGroup>()->opacity == 0 || Weapon() == "RANGER") << frame;
  }
  EXPECT_EQ(Browser().Get<CanvasGroup>()->opacity, 1);
}

class RangeTest : public PauseTest {
 protected:
  RangeTest() : PauseTest("Range") {}
  // Empty between a death and the next deployment, so the other helpers need a living player.
  static Ref<SceneObject> Avatar() { return Find<kv_GameManager>()->OurPlayer; }
  static int GunInHand() { return Avatar()->GetBelow<kv_GunManager>()->CurrentGun()->GunID; }
  // 500 is five times the full health of 100. The blow goes through GetDamage, so everything that
  // follows a death in a match follows here, too.
  static void Die() {
    kv_OnDamageInfo blow;
    blow.mFrom = "Bob";
    blow.mDamage = 500;
    Avatar()->Get<kv_PlayerDamageManager>()->GetDamage(blow);
  }
};

TEST_F(RangeTest, DyingDuringAPauseIsShownAndThePlayerRespawns) {
  Play(0.5f);
  Press(Key::Escape);
  Play(0.5f);
  ASSERT_TRUE(Shows("resume"));
  // The player dies while the pause page is open. The page must give way to the camera that shows
  // the kill, and return with the button for deploying about 6 seconds after the death.
  Die();
  Play(2);
  EXPECT_FALSE(Shows("resume"));
  EXPECT_TRUE(Find<kv_KillCam>());
  Play(4);
  EXPECT_TRUE(Shows("deploy"));
}

TEST_F(RangeTest, AnotherLoadoutCanBeChosenAfterADeath) {
  ASSERT_TRUE(Avatar());
  Play(0.5f);
  const int former = GunInHand();
  Die();
  // Long enough for the kill to be shown and the page to open: the test above needs 6 seconds for
  // this.
  Play(7);
  EXPECT_FALSE(Avatar());
  // Here btnApply isn't tapped. Deploying must take over the loadout that is being shown.
  Tap(*FindByName("SUNDRAL"));
  Play(0.5f);
  Tap(Pause().View().deployButton);  // the player enters as the character that is shown
  Play(1);
  ASSERT_TRUE(Avatar());
  EXPECT_NE(GunInHand(), former);
  EXPECT_EQ(GunInHand(), Profile().Loadouts[1]->PrimaryWeaponID);

  Press(Key::Escape);
  Play(0.5f);
  Tap(*FindByName("CORRAN_VS_GRAVEMOOR"));
  Play(0.5f);
  Tap(*FindByName("btnApply"));
  Tap(Pause().View().resumeButton);
  Play(0.2f);
  // Index 1 is still the loadout of this life, although the third one has been applied during the
  // pause.
  EXPECT_EQ(GunInHand(), Profile().Loadouts[1]->PrimaryWeaponID)
      << "the weapon that the player has chosen is only for the next life";
}

// New supplies can be used immediately. Everything else stays as it was at the start of this life.
TEST_F(RangeTest, BuyingKitsDuringAPauseChangesNothingElse) {
  Play(0.5f);
  auto& body = *Avatar()->Get<kv_PlayerDamageManager>();
  kv_Gun& gun = *Avatar()->GetBelow<kv_GunManager>()->CurrentGun();
  // Makes sure that the 1 in the next line can't be more than the player had.
  ASSERT_GT(body.armor->CurrentValue, 0);
  body.armor->CurrentValue = 1;
  // Two rounds and no clips: if the purchase or the new loadout refilled the gun, the checks below
  // would show it.
  gun.bulletsLeft = 2;
  gun.clipsLeft = 0;
  // Uses up the kits that can be used in this life, so that CanUseSlot can become true only
  // through the purchase. The loop ends when a use is refused. The stock is counted after it,
  // because each use may lower it.
  while (body.slots->UseSlot("MedKit")) {
  }
  const int kits = Slots::StockOf(Profile(), "MedKit");
  Press(Key::Escape);
  Play(0.5f);
  Tap(*FindByName("SUNDRAL"));
  Play(0.5f);
  Tap(*FindByName("btnApply"));
  Own::Store().BuyConsumablesPack("MedKit", false, {}, true, {});
  Play(0.1f);
  // One purchase must start one sound. The check comes right after it, while the sound is still
  // playing.
  EXPECT_EQ(
      std::ranges::count(Sound::Voices(), Resources::Load<AudioClip>("Sounds/Interface/buy"), &Voice::clip),
      1);
  Play(2);
  EXPECT_GT(Slots::StockOf(Profile(), "MedKit"), kits);
  EXPECT_TRUE(body.slots->CanUseSlot("MedKit"));
  EXPECT_EQ(body.armor->CurrentValue, 1);
  // Compares addresses: it must be the same gun and not an equal one. The lines below also rely on
  // this, as they read the gun through the old reference.
  ASSERT_EQ(Avatar()->GetBelow<kv_GunManager>()->CurrentGun(), &gun);
  EXPECT_EQ(gun.bulletsLeft, 2);
  EXPECT_EQ(gun.clipsLeft, 0);

  Die();
  Play(7);
  // The next life is where the postponed changes arrive: the applied loadout, a full clip and full
  // armour.
  Tap(Pause().View().deployButton);
  Play(1);
  EXPECT_EQ(GunInHand(), Profile().Loadouts[1]->PrimaryWeaponID);
  const kv_Gun& next = *Avatar()->GetBelow<kv_GunManager>()->CurrentGun();
  EXPECT_EQ(next.bulletsLeft, next.bulletsPerClip);
  const Armor& armor = *Avatar()->Get<Armor>();
  EXPECT_EQ(armor.CurrentValue, armor.MaxValue());
}

TEST_F(RangeTest, SuppliesHaveNoLimitPerLifeAgainstMonsters) {
  for (const bool areMonsters : {false, true}) {
    // The mode is changed before the popup opens, so a new popup sees it. The loop starts with the
    // ordinary mode, because the property stays set afterwards.
    if (areMonsters) Rooms::SetRoomProperties({{"GameMode", std::string("GV")}});
    Play(0.1f);
    auto* popup = ShowPopup<PopupGetMoreMedikitsView>();
    ASSERT_TRUE(popup);
    EXPECT_EQ(popup->slots[0]->Active(), !areMonsters);
    EXPECT_EQ(popup->btnAddSecondSlot->Owner().Active(), !areMonsters);
    popup->Close();
  }
}

// The other offer moves to the middle when the slot has been bought.
TEST_F(RangeTest, ADoubleClickOnTheSecondSlotBuysNothingElse) {
  // Grants the gold on the server's side first. The next call fetches the balance, without which
  // the game wouldn't know that it can pay.
  BackendClient::Shared().GrantStorePurchase(
      InApps::kPrefix + std::string("goldpack06"), "paid", "goldpack06", [](const Done&) {}, [](auto&) {});
  Own::Store().GetUserVirtualCurrency();
  Play(0.5f);
  auto& popup = *ShowPopup<PopupGetMoreMedikitsView>();
  Play(1);
  const int before = Slots::StockOf(Profile(), "MedKit");
  const Rect slot = ScreenRectOf(popup.btnAddSecondSlot->Owner());
  // A point near the left edge of the button, halfway up. If the button reaches from x = 100 to x
  // = 300, it is at 110. It is computed before the clicks, as the button won't be there
  // afterwards.
  const Vec2 left = slot.Min() + Vec2(0.05f, 0.5f) * (slot.Max() - slot.Min());
  // Two quick clicks on the same point of the screen. The second must not count for whatever has
  // moved there.
  for (const bool isDown : {true, false, true, false}) {
    Input::FeedTouch(0, isDown, left);
    Play(0.1f);
  }
  Play(1);
  EXPECT_EQ(Profile().Slots.Get("MedKit"), 2);
  // Shows that the test can fail: the other offer is now under the point that was clicked twice.
  EXPECT_EQ(Pointer::ControlAt(left), &popup.btnGetMore->Owner());
  EXPECT_EQ(Slots::StockOf(Profile(), "MedKit"), before);
}

TEST_F(RangeTest, ADoubleClickBuysOnePackOfMedikitsAndTwoClicksBuyTwo) {
  BackendClient::Shared().GrantStorePurchase(
      InApps::kPrefix + std::string("goldpack06"), "paid", "goldpack06", [](const Done&) {}, [](auto&) {});
  Own::Store().GetUserVirtualCurrency();
  Play(0.5f);
  auto& popup = *ShowPopup<PopupGetMoreMedikitsView>();
  Play(1);
  // Clicks 0.2 seconds apart count as one purchase, and clicks 0.6 seconds apart as two. The
  // expected stock grows by the number of packs times the kits in a pack.
  for (const auto& [pause, packs] : {std::pair{0.2f, 1}, {0.6f, 2}}) {
    const int before = Slots::StockOf(Profile(), "MedKit");
    for (int click = 0; click < 2; ++click, Play(pause)) Drag(popup.btnGetMore, {0, 0});  // Tap would wait
    Play(1);
    EXPECT_EQ(Slots::StockOf(Profile(), "MedKit"), before + packs * popup.GetConsumableData()->Amount);
  }
  Drag(popup.btnGetMore, {0, 0});
  // Closes and opens the popup while the purchase is under way. The button must stay blocked, or
  // the player could buy again by reopening it.
  for (const bool isOpen : {false, true}) popup.Owner().SetActive(isOpen);
  EXPECT_FALSE(popup.btnGetMore->interactable)
      << "the player must see that the game is waiting for the answer";
  Play(0.5f);
  EXPECT_TRUE(popup.btnGetMore->interactable);
}

TEST_F(RangeTest, KeysDontControlThePlayerDuringAPause) {
  Controls::SwitchTo(Controls::Source::Hardware);
  Play(0.5f);
  const auto feed = [](bool down) {
    // These keys are fed together, so one call covers everything that the test expects to be
    // ignored.
    for (const Key key : {Key::W, Key::C, Key::H, Key::G, Key::V, Key::J, Key::K, Key::N, Key::Space})
      Input::FeedKey(key, down);
  };
  auto& body = *Avatar()->Get<kv_PlayerDamageManager>();
  auto& guns = *Avatar()->GetBelow<kv_GunManager>();
  const auto& legs = *Avatar()->Get<kv_PlayerMovement>();
  // Below the full health, so that an accidental medikit would show.
  body.health = 50;
  Avatar()->SetRotation(Euler(0, 90, 0));  // nothing is in the way there
  // W and the shift key make the player sprint. H is down as well, so its release falls into the
  // pause.
  for (const Key key : {Key::W, Key::H, Key::LeftShift}) Input::FeedKey(key, true);
  Play(0.5f);
  ASSERT_TRUE(legs.sprint);
  Press(Key::Escape);  // while all of these keys are held
  Play(0.5f);
  ASSERT_TRUE(Shows("resume"));
  // Taken half a second after the pause began, so the player has had time to stop.
  const Vec3 place = Avatar()->Position();
  const int gun = GunInHand();
  // Pressed, released and pressed again: both the press and the release must be ignored. The keys
  // are down at the end, so W is held when the pause ends. The shift key isn't among them and has
  // been down the whole time.
  for (const bool down : {true, false, true}) {
    feed(down);
    Play(0.7f);
  }
  EXPECT_LT(Distance(Avatar()->Position(), place), 0.01f);
  EXPECT_EQ(body.health, 50);
  EXPECT_TRUE(guns.CanSwich);
  EXPECT_EQ(legs.m_PlayerState, PlayerState::Stand);
  EXPECT_FALSE(Find<kv_CallEventKit>());
  EXPECT_EQ(GunInHand(), gun);

  Press(Key::Escape);
  Play(0.5f);
  EXPECT_FALSE(Shows("resume"));
  EXPECT_GT(legs.velMagnitude, 5) << "the player must continue to run immediately after the pause";
  EXPECT_FALSE(Shows("EnergyCooldown")) << "the pause must restore the player's energy";
  feed(false);
  Play(1);
  EXPECT_EQ(body.health, 50) << "the key was pressed for the pause menu, so it must not use a medikit";
  EXPECT_TRUE(guns.CanSwich);
  // A new press after the pause must work. This also proves that a medikit was available, so the
  // check above wasn't passed for lack of one.
  Press(Key::H);
  Play(0.1f);
  EXPECT_EQ(body.health, 100);
}

TEST_F(PauseTest, ATournamentOffersOnlyItsUniverses) {
  Profile().Tournament.currentTournament = "cup";
  // Makes the given universes the ones of the current tournament and opens the page again. The
  // numbers are indexes of loadouts, as the checks below show.
  const auto allow = [this](std::vector<int> universes) {
    auto tournament = std::make_shared<GameOnManager::TournamentInfo>();
    tournament->metadata.emplace().unlockedUniverses = std::move(universes);
    GameOnManager::CurrentTournamentInfo = tournament;
    Reopen();
  };
  // With just one universe there is nothing to choose, so a single entry replaces the named ones.
  // The page must move from loadout 0 to 1, because 0 isn't allowed.
  allow({1});
  EXPECT_FALSE(Shows("SUNDRAL"));
  ASSERT_TRUE(Shows("Single"));
  EXPECT_EQ(Browser().CurrentLoadout(), 1) << "the player chose another before the tournament was known";
  allow({0, 2});
  EXPECT_FALSE(Shows("Single"));
  EXPECT_TRUE(Shows("KESTRUN") && Shows("CORRAN_VS_GRAVEMOOR"));
  EXPECT_FALSE(Shows("SUNDRAL"));
}

TEST_F(PauseTest, SettingsCoverThePauseAndApplyImmediately) {
  InputSettings& chosen = AppController::Instance()->Model()->InputSettings();
  chosen.SetIsTournament(false);
  // Noted now, because the settings will cover the button. The place is touched again near the
  // end.
  const Vec2 leave = ScreenRectOf(*FindByName("btnLeave")).Centre();
  Tap(*FindByName("btnSettings"));
  ASSERT_TRUE(Shows("Settings"));
  const auto& view = Find<OptionsControlsController>()->View();
  EXPECT_EQ(view.sensitivityTextX->text, "30%");
  // Dragged far beyond the end of the slider: the value must stop at 100.
  Drag(view.sensitiveXSlider->handle, {2000, 0});
  EXPECT_EQ(chosen.SensivityX(), 100);
  EXPECT_EQ(view.sensitivityTextX->text, "100%");
  // Changes the setting directly, not through the slider, and the text must follow. 7.6 is rounded
  // to 8 and padded to two digits.
  chosen.SetSensivityY(7.6f);
  EXPECT_EQ(view.sensitivityTextY->text, "08%");

  Tap(view.invAxisY.Next._enableState);
  EXPECT_TRUE(chosen.InvAxisY());
  EXPECT_TRUE(view.invAxisY.Label._enableState->Active());
  EXPECT_FALSE(view.invAxisY.Next._enableState->Active());
  Tap(view.autoAim.Previous._enableState);
  EXPECT_FALSE(chosen.AutoAim());
  Tap(*FindByName("btnDefault"));
  EXPECT_EQ(chosen.SensivityX(), 50);
  EXPECT_EQ(chosen.SensivityY(), 50);
  EXPECT_FALSE(chosen.InvAxisY());
  EXPECT_TRUE(chosen.AutoAim());
  // The defaults depend on the controls: the help with aiming is on for touch, but off for a
  // keyboard and mouse.
  CrossPlatformInputManager::SwitchTo(CrossPlatformInputManager::Source::Hardware);
  Tap(*FindByName("btnDefault"));
  EXPECT_FALSE(chosen.AutoAim() || chosen.AutoAttack());

  // Touches the place of the button for leaving, which is behind the settings. If the touch got
  // through, the question with btnYes would appear.
  Input::FeedTouch(0, true, leave);
  PlayFrame();
  Input::FeedTouch(0, false, leave);
  PlayFrame();
  EXPECT_FALSE(Shows("btnYes"));
  Tap(*FindByName("btnBack"));
  EXPECT_FALSE(Shows("Settings"));
  EXPECT_TRUE(Shows("Loadouts"));
}

struct Standing {
  int rank, score, ofThe25th;  // score of rank 25; 0: there are fewer players
  // The names of the visible parts of the badge, joined together, and the text in them.
  std::string shown, text;
};
// From rank 26 on, the badge shows the player's score as a share of the score at rank 25: 50 of
// 200 gives 25. 5 of 200 would be 2.5 and is shown as 2, so it is rounded down. Without a score at
// rank 25 the share is 100.
const std::vector<Standing> kStandings{
    {0, 0, 0, "NoPlace", "Tournament match"},
    {1, 900, 0, "First", ""},
    {3, 700, 200, "Third", ""},
    {4, 650, 200, "Place", "4"},
    {25, 200, 200, "Place", "25"},
    {26, 50, 200, "Share", "25"},
    {26, 5, 200, "Share", "2"},
    {30, 40, 0, "Share", "100"},
};

TEST_F(PauseTest, TheBadgeShowsThePlaceInTheTournament) {
  Profile().Tournament.currentTournament = "cup";
  for (const Standing& one : kStandings) {
    SCOPED_TRACE(one.rank);
    auto board = std::make_shared<GameOn::GetMatchLeaderboardResponse>();
    // Rank 0 stands for a player who isn't on the board, so currentPlayer stays empty.
    if (one.rank > 0) board->currentPlayer.emplace().rank = one.rank, board->currentPlayer->score = one.score;
    // Index 24 is rank 25. The other entries keep their defaults, as the badge needs just this
    // one.
    if (one.ofThe25th > 0) board->leaderboard.resize(25), board->leaderboard[24].score = one.ofThe25th;
    GameOnAPI::LeaderboardInfo = board;
    Pause().View().UpdateTournamentInfo();
    std::string shown, text;
    for (const SceneObject* part : Pause().View().tournamentGO->Children()) {
      if (!part->Active() || part->name == "Score") continue;
      // Names are appended, so two parts shown at once would give something like FirstPlace and
      // fail the comparison.
      shown += part->name;
      if (const Text* number = part->GetBelow<Text>()) text = number->text;
    }
    EXPECT_EQ(shown, one.shown);
    EXPECT_EQ(text, one.text);
    EXPECT_EQ(Pause().View().tournamentBadge->tournamentScore->text,
              one.rank > 0 ? std::to_string(one.score) : "");
  }
}

TEST_F(RangeTest, LowAmmunitionIsAnnouncedAndThenHowToGetMore) {
  Controls::SwitchTo(Controls::Source::Hardware);
  Play(0.5f);
  kv_Gun& gun = *Avatar()->GetBelow<kv_GunManager>()->CurrentGun();
  const auto note = [] { return Find<AmmoController>()->pickUpNote->text; };
  // The gun still has rounds, but no clip to follow: that is the moment for the first hint.
  gun.SetNumberOfClips(0);
  Play(0.1f);
  EXPECT_EQ(note(), "The last magazine");
  Play(5);
  EXPECT_EQ(note(), "") << "the hint must disappear after some seconds";
  gun.bulletsLeft = 0;
  // The hint must name the letter that is printed on the player's key, while the game listens to
  // the key's position. So it says H, but J is the key fed below.
  Input::SetLetters([](Key key) { return key == Key::J ? "H" : ""; });  // a Dvorak keyboard
  Play(0.1f);
  EXPECT_EQ(note(), "No ammunition left: press H for more");
  Input::FeedKey(Key::J, true);
  Play(0.1f);
  EXPECT_EQ(note(), "Fetch the box");
  // A new clip makes the hint superfluous, so it must disappear at once and not after some
  // seconds.
  gun.SetNumberOfClips(1);
  Play(0.1f);
  EXPECT_EQ(note(), "");
}

TEST_F(RangeTest, TheLastBurstOfAClipCountsDownToZeroRounds) {
  Controls::SwitchTo(Controls::Source::Hardware);
  Play(0.5f);
  kv_Gun& gun = *Avatar()->GetBelow<kv_GunManager>()->CurrentGun();
  gun.typeOfGun = kv_Gun::weaponType::Burst;
  // The burst asks for three rounds, but two are left. It must end early, and the counter must
  // stop at zero and not go below it.
  gun.roundsPerBurst = 3;
  gun.bulletsLeft = 2;  // a melee attack has interrupted an earlier burst
  // Without spare clips there is no reload that would fill the counter again before it is read.
  gun.SetNumberOfClips(0);
  Press(Key::MouseLeft);
  Play(2);
  EXPECT_EQ(Find<AmmoController>()->_lblCountCurrent->text, "00");
}

}
