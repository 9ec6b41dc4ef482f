// What an avatar gets from the profile for a match. Also the tutorial, which doesn't use the profile.
#include "game/account/character/armor.h"
#include "game/account/character/customization.h"
#include "game/match/event_handler.h"
#include "game/match/player/slots.h"
#include "game/match/rules/game_manager.h"
#include "services/rooms/client.h"
#include "tests/game/account/account_test.h"

namespace {

class AvatarTest : public AccountTest {
 protected:
  AvatarTest() {
    // Both components listen to the same storage. Tests change the profile directly and then call
    // NotifyListeners to pass the change on.
    armor.playerSettingsStorage = slots.playerSettingsStorage = &holder;
    kv_EventHandler::OnUpdateSlot.Add([this](const std::string& name, int count) { shown.Set(name, count); });
  }
  void SetUp() override { avatar.SetActive(true); }
  SceneObject& avatar = CreateHidden("Avatar");  // activated when all parts are linked
  PlayerSettingsStorage& holder = avatar.Add<PlayerSettingsStorage>();
  Armor& armor = avatar.Add<Armor>();
  Slots& slots = avatar.Add<Slots>();
  OrderedMap<std::string, int> shown;
};

TEST_F(AvatarTest, OnlyTheCurrentLevelOfArmourCounts) {
  Play(0.5f);
  EXPECT_EQ(armor.CurrentValue, 0);
  // Without armour the maximum is 1, not 0, although the current value is 0.
  EXPECT_EQ(armor.MaxValue(), 1);

  const auto vest = std::make_shared<BodyPartItem>(), trousers = std::make_shared<BodyPartItem>();
  vest->Uid = kOwnBody;
  vest->Amount = 10;
  vest->Upgrade.resize(2);
  vest->Upgrade[0].Amount = 2;
  vest->Upgrade[1].Amount = 5;
  vest->Tournament.Amount = 4;
  trousers->Uid = kOwnLegs;
  trousers->Tournament.Amount = 3;
  const auto characters = std::make_shared<CustomizationCharacterData>();
  characters->Characters = {std::make_shared<CustomizationCharacter>()};
  characters->Characters[0]->Uid = "Character_01";
  characters->Characters[0]->BodyArmor.Items = {vest};
  characters->Characters[0]->LegsArmor.Items = {trousers};
  Customization::SetCharacterData(characters);

  const auto state = Profile()->Items.Get(kOwnBody);
  ASSERT_TRUE(state);
  // An upgrade is added to the basic amount, but earlier ones aren't added up: level 2 gives 10 +
  // 5 = 15, not 17. A running trial gives 15 even at level 0. Level 3 doesn't exist here, as there
  // are two upgrades, and falls back to 10.
  for (const auto& [level, trial, value] :
       std::vector<std::tuple<int, double, float>>{{0, 0, 10}, {2, 0, 15}, {0, 5, 15}, {3, 0, 10}}) {
    state->UpgradeLevel = level;
    state->TrialTimestamp = trial;
    // Each case uses a new component, as in a new life, so no value is left from the case before.
    // It is disabled until it has its storage.
    Armor& next = avatar.AddChild("Life").Add<Armor>();
    next.SetEnabled(false);
    next.playerSettingsStorage = &holder;
    next.SetEnabled(true);
    holder.NotifyListeners();
    EXPECT_EQ(next.CurrentValue, value) << level;
    EXPECT_EQ(next.MaxValue(), value) << level;
  }
  Profile()->Tournament.currentTournament = "cup";
  // In a tournament the parts have fixed amounts, 4 + 3, whatever their level.
  EXPECT_EQ(Armor::GetDefenseRatio(), 7);
}

TEST_F(AvatarTest, ConsumablesAreTakenFromTheStock) {
  // The profile hasn't reached the slots yet, so nothing can be used.
  EXPECT_FALSE(slots.UseSlot("Grenade"));
  Play(0.5f);
  // A slot offers the smaller of its size and the stock. Of 3 medkits only 1 is in stock, while
  // the 2 grenades are one from the items and one from the progress.
  Profile()->Slots = {{"MedKit", 3}, {"Grenade", 2}};
  Profile()->Items.Set("Grenade", std::make_shared<ItemState>());
  Profile()->Items.Get("Grenade")->Amount = 1;
  Profile()->Progress.Grenades = 1;
  Profile()->Progress.MedKits = 1;
  holder.NotifyListeners();
  EXPECT_EQ(shown.Get("MedKit"), 1);
  EXPECT_EQ(shown.Get("Grenade"), 2);
  int left = -1;
  EXPECT_TRUE(slots.UseSlot("Grenade", left));
  EXPECT_EQ(left, 1);
  // The grenade among the items is used first, so the one in the progress is still there. The
  // second use takes that one, and the third fails.
  EXPECT_EQ(Profile()->Progress.Grenades, 1);
  EXPECT_TRUE(slots.UseSlot("Grenade"));
  EXPECT_EQ(Profile()->Progress.Grenades, 0);
  EXPECT_FALSE(slots.UseSlot("Grenade"));
  EXPECT_FALSE(slots.UseSlot("Stone"));

  Rooms::SetOffline(true);
  Rooms::Create("cave", {.maximum = 1, .properties = {{"GameMode", std::string("GV")}}, .lobbyKeys = {}});
  Play(0.2f);
  ASSERT_TRUE(Rooms::InRoom());
  Profile()->Progress.MedKits = 12;
  holder.NotifyListeners();
  EXPECT_EQ(shown.Get("MedKit"), 12);  // against monsters, players may use all that they have

  // After the end of a round nothing can be used, even if the listeners are notified again, and
  // the stock stays as it was.
  kv_EventHandler::OnRoundEndEvent();
  holder.NotifyListeners();
  EXPECT_FALSE(slots.UseSlot("MedKit"));
  EXPECT_EQ(Profile()->Progress.MedKits, 12);
}

TEST_F(AvatarTest, TheTutorialDoesntChangeStoredData) {
  Play(0.5f);
  avatar.SetActive(false);
  ASSERT_TRUE(Profile());
  const auto real = Profile();
  // A second game signed in to the same account shows what is really stored, independently of the
  // profile in this one.
  Game reader = SignInOn("phone");
  ASSERT_EQ(reader.Balance("GD"), 1000);
  const Json before = reader.Everything();

  SceneObject& match = CreateHidden("Match");
  // The avatar was deactivated above, so that it is activated again with a tutorial match already
  // present.
  match.Add<kv_GameManager>().IsTutor = true;
  match.SetActive(true);
  avatar.SetActive(true);
  Play(0.2f);
  EXPECT_NE(Profile(), real);
  EXPECT_TRUE(slots.UseSlot("Grenade"));
  EXPECT_TRUE(slots.UseSlot("MedKit"));
  // This leaves time for a change to be stored, if the use of the two consumables had caused one.
  Play(6);
  avatar.SetActive(false);
  DestroyNow(&match);
  // The profile of the tutorial is gone with it, and the real one returns only when the data is
  // requested again.
  EXPECT_FALSE(Profile());
  EXPECT_EQ(reader.Everything(), before);

  Store().GetData();
  Play(0.2f);
  EXPECT_EQ(Profile(), real);
  EXPECT_EQ(reader.Everything(), before);
}

}
