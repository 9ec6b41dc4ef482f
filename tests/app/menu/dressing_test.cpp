// Armour and looks: the difference between trying something on and wearing it.
#include "engine/ui/slider.h"
#include "game/account/character/customization.h"
#include "game/framework/scene/skinned_mesh_manager.h"
#include "game/match/weapons/gun.h"
#include "game/menu/equipment/armor_page.h"
#include "game/menu/equipment/customization_page.h"
#include "game/menu/equipment/skins.h"
#include "game/menu/equipment/weapon_page.h"
#include "game/menu/hub/main_scene_connection.h"
#include "game/menu/loadout/loadout_hub.h"
#include "game/menu/parts/preview_switcher.h"
#include "game/widgets/toggle_button.h"
#include "tests/app/menu/on_page.h"

namespace {

using testing::HasSubstr;
using testing::Not;
using testing::UnorderedElementsAreArray;

// The doorman serves as the player's own weapon, the long barrel and the other rifle as those
// taken up in its place. The ranger is what the loadout falls back to when the previous weapon
// can't return.
constexpr int kRanger = 1, kDoorman = 2, kLongbarrel = 16, kOtherRifle = 17, kOfAnotherWorld = 6;
// The vest is the player's own piece, the harness the one worn during a tournament.
const std::string kVest = "Kestrun::BodyArmor::Armor2", kHarness = "Kestrun::BodyArmor::Armor4";

// Works from the Equipment page, from which Open() leads to a slot. Results are read in three
// places that can differ: Loadout() has the chosen items, Look() the stored look, and Shown() what
// the figure wears at the moment, including things that are merely tried on.
class DressingTest : public OnPage {
 protected:
  DressingTest() : OnPage("Equipment") { Profile().Progress.CurrentLevel = 30; }
  void Open(const char* slot) {
    Tap(*FindByName(slot));
    Play(0.3f);
  }
  template <class Rows>
  static void Select(const Rows& rows, const auto& isIt) {
    // The row's handler is raised directly, so rows that are scrolled out of sight can be
    // selected, too. If no row matches, the assertion leaves only this function and the test goes
    // on with a failure noted.
    const auto row = std::ranges::find_if(rows, isIt);
    ASSERT_NE(row, rows.end());
    (*row)->template Get<ToggleButton>()->OnToggleButtonClick.Raise(true, nullptr);
    Play(0.1f);
  }
  // Ends on the Equipment page again, so that calls can follow one another. The item must be among
  // the rows of the player's own items.
  template <class Page>
  void Equip(const char* slot, const ItemProgress::Id& id) {
    Open(slot);
    auto& page = *Find<Page>();
    // Guns have numbers and armour has texts as ids; the common id type lets one comparison serve
    // both.
    Select(page.own.Shown(), [&](const auto& row) { return ItemProgress::Id(IdOf(*row->DataItem())) == id; });
    Tap(page.View().btnEquip);
    Tap(*FindByName("btnBack"));
    Play(0.3f);
  }
  static int IdOf(const GunInitSettings& gun) { return gun.GunID; }
  static std::string IdOf(const BodyPartItem& piece) { return piece.Uid; }
  // Armour rows return their record from a method while looks keep it in a field; these overloads
  // hide the difference.
  static const CustomizationDataItem& RecordOf(const GearItem<ArmorGear>& row) { return *row.DataItem(); }
  static const CustomizationDataItem& RecordOf(const CustomizationItem& row) { return *row.DataItem; }
  // The looks page must be open with the tab of the character's universe chosen. Unlike Equip(),
  // this stays on the page.
  void Choose(const std::string& character) {
    auto& view = Find<EquipmentCustomizationController>()->View();
    Select(view.items.Shown(), [&](const auto& row) { return row->DataItem->Uid == character; });
    Tap(view.btnChoose);
    Play(0.3f);
  }
  // The figure wears the skin after the profile is loaded again.
  static std::string GiveSkin(const std::string& piece) {
    // The last of the piece's skins is taken, so the piece must have at least one.
    const std::string skin = FindItem<BodyPartItem>(piece)->Skins.back();
    Profile().Items.Get(piece)->SkinUid = skin;
    // The skin has to be kept before the profile is loaded again.
    Keep();
    Reload();
    return skin;
  }
  static std::vector<std::string> Look() {  // the look that is stored and sent to other players
    return Customization::DeserializeSet(Loadout().CustomizationSet)->ActiveItems;
  }
  // Things come from the set that the figure uses now, not from the loadout. A gun is added as
  // text, so kDoorman appears as "2"; without a gun, nothing is added.
  std::vector<std::string> Shown() const {  // the things and the gun that the figure wears
    auto things = ownFigure.Sets.Get(ownFigure.CurrentSetName())->ActiveItems;
    if (const auto* gun = ownFigure.Owner().GetBelow<kv_Gun>()) things.push_back(std::to_string(gun->GunID));
    return things;
  }

  // Bound once the base class has opened the page, and read anew at each use, so it follows what
  // the figure puts on or takes off.
  const Customization& ownFigure = *Find<EquipmentLoadoutController>()->Customization;
};

TEST_F(DressingTest, TheFigureFacesThePlayerAgainOnTheNextPage) {
  const SceneObject& figure = *Find<PreviewCharacterPositionSwitcher>()->character;
  const float ahead = figure.EulerAngles().y;
  // The looks page comes twice, so that it is also opened after another page has turned the
  // figure.
  for (const char* slot : {"btnCustomization", "BodyArmor", "btnCustomization"}) {
    Open(slot);
    EXPECT_NEAR(figure.EulerAngles().y, ahead, 0.01f) << slot;
    Drag(*FindByName("Figure"), {200, 0});
    // If the drag turned nothing, the check after going back would prove nothing.
    EXPECT_GT(std::abs(figure.EulerAngles().y - ahead), 10) << slot;
    Tap(*FindByName("btnBack"));
    Play(0.3f);
    EXPECT_NEAR(figure.EulerAngles().y, ahead, 0.01f) << "the figure must look ahead again after " << slot;
  }
}

TEST_F(DressingTest, HatsHideTheUpperPartOfTheHair) {
  const SceneObject& figure = ownFigure.Owner().GetBelow<CharacterParts>()->Owner();
  // The crown is a separate part of the hair with its own renderer, so it can be hidden while the
  // rest stays visible.
  const Renderer& crown = *figure.FindChild("haircrown")->Get<Renderer>();
  Open("btnCustomization");
  Tap(*FindByName("looks_headgear"));
  Play(0.1f);
  const auto wear = [](const std::string& uid) {
    Select(Find<EquipmentCustomizationController>()->View().items.Shown(),
           [&](const auto& row) { return row->DataItem->Uid == uid; });
  };
  wear("Kestrun::Accessory::HeadArmor1");
  EXPECT_FALSE(crown.Enabled()) << "it would stick out of the helmet";
  // Worn directly after the helmet, so this also shows that the crown comes back.
  wear("Kestrun::Accessory::HeadArmor20");
  EXPECT_TRUE(crown.Enabled()) << "goggles hide nothing";
}

TEST_F(DressingTest, OnlyChosenItemsAreSaved) {
  // The whole loadout is compared as text, so a change to any stored field is noticed.
  const auto before = JsonText(Loadout());
  Open("btnCustomization");
  Tap(*FindByName("looks_hair"));
  Play(0.1f);
  for (const auto& row : Find<EquipmentCustomizationController>()->View().items.Shown()) {
    row->Get<ToggleButton>()->OnToggleButtonClick.Raise(true, nullptr);
    EXPECT_EQ(JsonText(Loadout()), before)
        << "trying something on must not change the loadout: " << row->DataItem->Uid;
  }
  // Leaving the page with the last hairstyle still tried on must not save it either.
  Tap(*FindByName("btnBack"));
  Play(0.3f);
  EXPECT_EQ(JsonText(Loadout()), before);
}

TEST_F(DressingTest, ColoursAndABoughtHairstyleAreSaved) {
  // The second figure, which stands in the level, has to take over the colour as well.
  const auto& inYard = *Find<EquipmentLoadoutController>()->CustomizationOnLevel;
  Open("btnCustomization");
  Tap(*FindByName("looks_hair"));
  Play(0.1f);
  const auto& rows = Find<EquipmentCustomizationController>()->View().items.Shown();
  // Looks for a hairstyle that costs something but at most 500 credits. Free ones would leave the
  // balance unchanged and prove no purchase.
  const auto sold = std::ranges::find_if(rows, [](const auto& row) {
    return row->DataItem->VirtualCurrencyPrices.Get("CS") > 0 &&
           row->DataItem->VirtualCurrencyPrices.Get("CS") <= 500;
  });
  ASSERT_NE(sold, rows.end());
  const std::string uid = (*sold)->DataItem->Uid;
  const int price = static_cast<int>((*sold)->DataItem->VirtualCurrencyPrices.Get("CS")),
            before = Balance("CS");
  (*sold)->Get<ToggleButton>()->OnToggleButtonClick.Raise(true, nullptr);
  // Selecting the row only tries it on; the purchase below is what puts it into the stored look.
  EXPECT_THAT(Loadout().CustomizationSet, Not(HasSubstr(uid)));
  Tap(*FindByName("btnGetNowCredits"));
  Play(1);
  // The slider counts in hundredths: 20 is stored as a factor of 0.2, and the 40 below as 0.4.
  Find<EquipmentCustomizationController>()->View().HairSlider->SetValue(20);
  Play(1);
  Reload();  // every purchase does this, here while the page is open
  EXPECT_EQ(Balance("CS"), before - price);
  EXPECT_THAT(Loadout().CustomizationSet, HasSubstr(uid));
  EXPECT_NEAR(Customization::DeserializeSet(Loadout().CustomizationSet)->HairColorFactor, 0.2f, 0.001f);
  // No time passes between this change and leaving the page, so a colour that is still waiting to
  // be saved must not get lost.
  Find<EquipmentCustomizationController>()->View().HairSlider->SetValue(40);
  Find<MenuPages>()->GoHome();
  EXPECT_NEAR(inYard.Sets.Get(inYard.CurrentSetName())->HairColorFactor, 0.4f, 0.001f);
}

TEST_F(DressingTest, ATrialEndsInEveryLoadout) {
  // The own piece gets a skin first, because the skin has to return with it when the trial is
  // over.
  const std::string own = Loadout().ArmorSet.Get("BodyArmor"), skin = GiveSkin(own);
  const auto look = Look();
  EXPECT_THAT(look, testing::Contains(skin));
  Open("BodyArmor");
  auto& page = *Find<EquipmentArmorController>();
  ASSERT_TRUE(page.Owner().Active());
  // A suitable piece has a trial for at most 60 gold, needs blueprints and isn't part of a pack.
  const auto tried = std::ranges::find_if(page.own.Shown(), [](const auto& row) {
    return row->DataItem()->TrialPrice > 0 && row->DataItem()->TrialPrice <= 60 &&
           row->DataItem()->BlueprintsNeeded > 0 && !row->DataItem()->InPack;
  });
  ASSERT_NE(tried, page.own.Shown().end());
  // The id is copied because it is needed long after the row was selected, when the list may have
  // changed.
  const std::string uid = (*tried)->DataItem()->Uid;
  const int before = Balance("GD"), price = (*tried)->DataItem()->TrialPrice;
  (*tried)->Get<ToggleButton>()->OnToggleButtonClick.Raise(true, nullptr);
  Play(0.1f);
  Tap(page.View().btnTrial);
  Play(1);
  EXPECT_EQ(Loadout().ArmorSet.Get("BodyArmor"), uid);
  EXPECT_EQ(Balance("GD"), before - price);
  EXPECT_GT(Profile().Items.Get(uid)->TrialTimestamp, 0);
  // Moves the end of the trial to one second from now. The following 12 seconds leave the game
  // time to notice it by itself.
  Profile().Items.Get(uid)->TrialTimestamp = In(1);
  Play(12);
  EXPECT_EQ(Profile().Items.Get(uid)->TrialTimestamp, 0);
  EXPECT_EQ(Loadout().ArmorSet.Get("BodyArmor"), own);
  EXPECT_THAT(Look(), UnorderedElementsAreArray(look));
}

// Everything is free during a tournament.
TEST_F(DressingTest, AfterATournamentThePlayersOwnItemsReturn) {
  Profile().WeaponOf(kDoorman)->Assembled = Profile().Items.Get(kVest)->Assembled = true;
  Loadout().PrimaryWeaponID = kDoorman;
  Loadout().ArmorSet.Set("BodyArmor", kVest);
  // GiveSkin() loads the profile again, so the loadouts are sent to the service beforehand, or the
  // doorman and the vest could be replaced by what was stored earlier.
  PlayFabManager::Instance()->SetUserData("Loadouts", JsonText(Profile().Loadouts), false);
  const std::string skin = GiveSkin(kVest);
  const auto look = Look();
  // Makes sure that the look holds both before the tournament, so that the comparison at the end
  // means something.
  EXPECT_THAT(look, testing::IsSupersetOf({kVest, skin}));

  Profile().Tournament.currentTournament = "cup";
  // Two guns in a row: when the second is taken, the first must not be remembered as the player's
  // own.
  for (const int gun : {kLongbarrel, kOtherRifle}) Equip<EquipmentWeaponController>("PrimaryWeapon", gun);
  Equip<EquipmentArmorController>("BodyArmor", kHarness);
  EXPECT_EQ(Loadout().PrimaryWeaponID, kOtherRifle);
  EXPECT_THAT(Look(), testing::Contains(kHarness));

  Profile().Tournament = {};
  // The result is true when something in a loadout had to be replaced.
  EXPECT_TRUE(Own::Store().CheckItemsInLoadouts());
  EXPECT_EQ(Loadout().PrimaryWeaponID, kDoorman);
  EXPECT_EQ(Loadout().ArmorSet.Get("BodyArmor"), kVest);
  EXPECT_THAT(Look(), UnorderedElementsAreArray(look));

  TriedLoadout kept(Loadout());  // was prepared during the tournament, with a character chosen there
  // Storing this late must not bring the tournament's rifle back into the loadout.
  kept.loadout.PrimaryWeaponID = kOtherRifle;
  kept.Store();
  EXPECT_EQ(Loadout().PrimaryWeaponID, kDoorman);
}

// The menu is built again after each match, so only the profile knows what the player had before.
TEST_F(DressingTest, AfterATournamentAsAnotherCharacterTheOwnItemsReturn) {
  // The Corran character can't use any of the player's things.
  for (const char* other : {"Character_02", "Character_13"}) {
    // A character counts as owned when its item is paid.
    Profile().Items[other] = std::make_shared<ItemState>("Character");
    Profile().Items[other]->Paid = true;
  }
  Profile().WeaponOf(kDoorman)->Assembled = Profile().Items.Get(kVest)->Assembled = true;
  Equip<EquipmentWeaponController>("PrimaryWeapon", kDoorman);
  Equip<EquipmentArmorController>("BodyArmor", kVest);
  const auto character = [](const char* uid) -> const CustomizationCharacter& {
    // The first star yields the list's element, a pointer, and the second the character. The id
    // must exist, as the search isn't checked.
    return **std::ranges::find(Customization::CharacterData()->Characters, std::string(uid),
                               &CustomizationCharacter::Uid);
  };
  // The first way changes the character once. The second passes through one that can't use the
  // player's things and ends as Character_01, so what is remembered must survive two changes.
  for (const auto& ways : {std::vector{"Character_02"}, {"Character_13", "Character_01"}}) {
    Profile().Tournament.currentTournament = "cup";
    Equip<EquipmentWeaponController>("PrimaryWeapon", kLongbarrel);
    Equip<EquipmentArmorController>("BodyArmor", kHarness);
    // Each character is stored on top of the loadout that the previous one has left.
    for (const char* uid : ways) TriedLoadout(character(uid), Loadout()).Store();
    EXPECT_THAT(Look(), testing::Contains(ways.back()));
    Profile().Tournament = {};
    Own::Store().CheckItemsInLoadouts();
    // The own items are expected back although the character chosen during the tournament stays.
    EXPECT_EQ(Loadout().PrimaryWeaponID, kDoorman) << ways.back();
    EXPECT_EQ(Loadout().ArmorSet.Get("BodyArmor"), kVest) << ways.back();
    EXPECT_THAT(Look(), testing::Contains(kVest)) << ways.back();
  }
}

// Opening a universe's tab tries on one of its characters. One that the player has used before appears with
// the items it had then.
TEST_F(DressingTest, AfterATournamentTheOwnItemsReturnEvenIfOtherCharactersWereTriedOn) {
  // Visits the tabs in the given order before choosing. The order matters, as each tab on the way
  // tries on a character of its own. Ends on the Equipment page.
  const auto become = [this](const std::vector<int>& universes, const char* character) {
    Open("btnCustomization");
    for (const int tab : universes)
      Tap(*Find<EquipmentCustomizationController>()->View().universes.Shown()[tab]);
    Choose(character);
    Tap(*FindByName("btnBack"));
    Play(0.3f);
  };
  Profile().Items["Character_13"] = std::make_shared<ItemState>("Character");
  Profile().Items["Character_13"]->Paid = true;
  // Character_03 is used once before the doorman and the vest are equipped, so it has older items
  // to come back with. Those must not replace the later ones.
  become({1}, "Character_03");
  become({0}, "Character_01");
  Profile().WeaponOf(kDoorman)->Assembled = Profile().Items.Get(kVest)->Assembled = true;
  Equip<EquipmentWeaponController>("PrimaryWeapon", kDoorman);
  Equip<EquipmentArmorController>("BodyArmor", kVest);
  // Stays set throughout the loop, so the items have to return through the change of character
  // alone, without CheckItemsInLoadouts().
  Profile().Tournament.currentTournament = "cup";
  struct {
    // Numbers of the tabs to visit before the character is chosen; the last must be the one that
    // lists it.
    std::vector<int> universes;
    const char* character;
    // The tabs on the way back to Character_01, which is listed under tab 0.
    std::vector<int> back;
  } const kWays[]{{{1}, "Character_03", {0}}, {{1, 2}, "Character_13", {0}}, {{1}, "Character_03", {2, 0}}};
  // The ways are: there and back directly, there through a second universe, and back through one.
  for (const auto& way : kWays) {
    become(way.universes, way.character);
    ItemProgress::OnTrialEnded.Raise({});  // the page forgets all characters, as at the next start
    become(way.back, "Character_01");
    // The difference of the addresses is the number of the way, from 0 to 2.
    EXPECT_EQ(Loadout().PrimaryWeaponID, kDoorman) << &way - kWays;
    EXPECT_EQ(Loadout().ArmorSet.Get("BodyArmor"), kVest) << &way - kWays;
  }
}

TEST_F(DressingTest, OnlyOwnedAndUsableItemsReturn) {
  struct {
    int previous;
    bool isBuilt;
    // What the loadout must hold after the check.
    int held;
  } const kCases[]{{kDoorman, true, kDoorman}, {kDoorman, false, kRanger}, {kOfAnotherWorld, true, kRanger}};
  // In the second case, the doorman isn't built and has a trial with ten minutes left. That isn't
  // ownership, so the ranger is held. In the third, the weapon is built, but this character can't
  // use it.
  for (const auto& one : kCases) {
    WeaponState& state = *Profile().WeaponOf(one.previous);
    state.Assembled = one.isBuilt;
    state.TrialTimestamp = one.isBuilt ? 0 : In(600);
    Loadout().PrimaryWeaponID = kLongbarrel;
    Loadout().PreviosPrimaryWeaponID = one.previous;
    EXPECT_TRUE(Own::Store().CheckItemsInLoadouts());
    EXPECT_EQ(Loadout().PrimaryWeaponID, one.held);
  }
}

TEST_F(DressingTest, LessProtectionAsAnotherCharacterIsExplained) {
  Profile().Items.Get(kVest)->Assembled = true;
  Profile().Items["Character_02"] = std::make_shared<ItemState>("Character");
  Profile().Items["Character_02"]->Paid = true;
  Equip<EquipmentArmorController>("BodyArmor", kVest);
  Open("btnCustomization");
  Choose("Character_02");
  // The explanation appears once the other character is chosen without the vest, and goes away
  // when Character_01 wears it again.
  EXPECT_TRUE(FindByName("OwnArmour"));
  Choose("Character_01");
  EXPECT_THAT(Look(), testing::Contains(kVest));
  EXPECT_FALSE(FindByName("OwnArmour"));
}

TEST_F(DressingTest, TheOwnCharacterReturnsAfterBrowsingAnotherUniverse) {
  Profile().Items["Character_02"] = std::make_shared<ItemState>("Character");
  Profile().Items["Character_02"]->Paid = true;
  Open("btnCustomization");
  Choose("Character_02");
  const auto& view = Find<EquipmentCustomizationController>()->View();
  // The second universe is only looked at, nothing is chosen there. Going back must show
  // Character_02, the chosen one, and not simply the first of the list.
  Tap(*view.universes.Shown()[1]);
  view.BeardSlider->SetValue(20);  // the second character gets this beard colour, too
  Tap(*view.universes.Shown()[0]);
  EXPECT_THAT(Shown(), testing::Contains("Character_02"));
  EXPECT_EQ(view.BeardSlider->Value(), 20);
}

TEST_F(DressingTest, TheFigureReturnsAfterBrowsingALockedUniverse) {
  Open("btnCustomization");
  auto& page = *Find<EquipmentCustomizationController>();
  // The container's parent is checked, as the whole figure is hidden, not just its model.
  const SceneObject& figure = *page.Customization->networkModelContainer->Parent();
  Select(page.View().universes.Shown(), [](const auto& tile) { return tile->lockedTick->ActiveSelf(); });
  EXPECT_FALSE(figure.Active());
  // Changing to another kind of item while the locked universe is open must bring the figure back.
  Tap(*FindByName("looks_hair"));
  Play(0.1f);
  EXPECT_TRUE(figure.Active());
}

TEST_F(DressingTest, BuyingMoneyKeepsTheSelectedItemOnTheFigure) {
  // The item must be on the figure before the profile is loaded again; otherwise two equal looks
  // without it would pass.
  const auto tryOn = [&](const auto& rows, const std::string& id) {
    Select(rows, [&](const auto& row) { return RecordOf(*row).Uid == id; });
    const auto before = Shown();
    EXPECT_THAT(before, testing::Contains(id));
    Reload();  // every purchase does this
    EXPECT_EQ(Shown(), before);
  };
  const auto own = Shown();
  Open("BodyArmor");
  tryOn(Find<EquipmentArmorController>()->own.Shown(), kVest);
  Tap(*FindByName("btnBack"));
  Play(0.3f);
  // Going back ends the trying on, so the figure wears its own things again.
  EXPECT_EQ(Shown(), own);
  Open("btnCustomization");
  const auto& view = Find<EquipmentCustomizationController>()->View();
  Tap(*FindByName("looks_hair"));
  Play(0.1f);
  tryOn(view.items.Shown(), "Kestrun::Hair::Hair2");
  Tap(*FindByName("looks_character"));
  Select(view.universes.Shown(),
         [](const auto& row) { return row->DataItem->UniverseIcon.ends_with("corran_vs_gravemoor"); });
  tryOn(view.items.Shown(), "Character_13");  // this character has other weapons
  // No frame is played before the check below, and since Shown() includes the gun, a weapon left
  // over from the other character would be noticed.
  MenuPages::Of(view)->Back();
  EXPECT_EQ(Shown(), own) << "the figure must be dressed correctly from the first frame";
}

TEST_F(DressingTest, ATriedSkinDoesntAffectTheNextPiece) {
  // The vest has a stored skin. Another one is tried on below, and selecting the vest again must
  // bring back the stored one.
  const std::string skin = GiveSkin(kVest);
  Open("BodyArmor");
  Tap(*FindByName("SkinsToggleButton"));
  Play(0.1f);
  // A tile without the tick is one that isn't in use yet, so trying it on really changes the
  // figure.
  Select(Find<EquipmentSkinsView>()->skins.Shown(),
         [](const auto& tile) { return !tile->readyTick->ActiveSelf(); });
  Select(Find<EquipmentArmorController>()->own.Shown(),
         [](const auto& row) { return row->DataItem()->Uid == kVest; });
  EXPECT_THAT(Shown(), testing::IsSupersetOf({kVest, skin}));
}

TEST_F(DressingTest, BuyingMoneyKeepsItemsOfOtherCharactersListedSeparately) {
  Tap(*FindByName("CORRAN_VS_GRAVEMOOR"));
  Play(1);
  Open("BodyArmor");
  const auto& page = *Find<EquipmentArmorController>();
  // The order of the ids counts as well, as the lists are compared directly.
  const auto own = [&] {
    std::vector<std::string> ids;
    for (const auto& row : page.own.Shown()) ids.push_back(IdOf(*row->DataItem()));
    return ids;
  };
  const auto before = own();
  // The condition accepts every row, so the first item of the other characters is selected. It
  // must not move to the own list when the page reacts to the purchase.
  Select(page.others.Shown(), [](const auto&) { return true; });
  Own::Wallet().SendBuyEvent();
  EXPECT_EQ(own(), before);
}

TEST_F(DressingTest, ACharacterMissingFromTheCatalogueCanBeReplaced) {
  auto look = *Customization::DeserializeSet(Loadout().CustomizationSet);
  // The look now names a character that has no record. The page must still open and let another
  // one be chosen.
  std::ranges::replace(look.ActiveItems, std::string("Character_01"), std::string("Character_99"));
  Loadout().CustomizationSet = JsonText(look);
  Open("btnCustomization");
  Choose("Character_01");
  EXPECT_THAT(Look(), testing::Contains("Character_01"));
}

// The game shows money that the service doesn't know of.
TEST_F(DressingTest, RefusalsByTheServiceAreReported) {
  // Negative amounts take everything away at the service. The wait lets this finish before the
  // game's own numbers are raised.
  PlayFabManager::Instance()->SendGolds(-Balance("GD"));
  PlayFabManager::Instance()->SendCredits(-Balance("CS"));
  Play(0.5f);
  // Only the profile in the game changes here. The game therefore believes that 9999 is enough and
  // sends the request, which the service refuses.
  for (const char* code : {"GD", "CS"}) Profile().Currency->Set(code, 9999);
  // Closes the message after checking it, so that the second refusal can't be confused with the
  // first.
  const auto expectTold = [] {
    Play(1);
    ASSERT_TRUE(Panel::Top());
    EXPECT_THAT(Panel::Top()->Content().text, HasSubstr("You have paid nothing"));
    Panel::Top()->Choose(0);
    Play(0.1f);
  };
  Open("BodyArmor");
  Select(Find<EquipmentArmorController>()->own.Shown(),
         [](const auto& row) { return row->DataItem()->Uid == kVest; });
  // A trial is paid in gold and the character below in credits, so both kinds of payment are
  // refused once.
  Tap(Find<EquipmentArmorController>()->View().btnTrial);
  expectTold();
  Tap(*FindByName("btnBack"));
  Play(0.3f);
  Open("btnCustomization");
  Select(Find<EquipmentCustomizationController>()->View().items.Shown(),
         [](const auto& row) { return row->DataItem->Uid == "Character_02"; });
  Tap(*FindByName("btnGetNowCredits"));
  expectTold();
}

TEST_F(DressingTest, OthersSeeTheChosenArmour) {
  const std::string piece = "Kestrun::BodyArmor::Armor2";
  Profile().Items.Get(piece)->Assembled = true;
  // Stored as well as set, because the profile is loaded again before the checks.
  ItemProgress::Store(piece, true);
  Open("BodyArmor");
  auto& page = *Find<EquipmentArmorController>();
  const auto row =
      std::ranges::find_if(page.own.Shown(), [&](const auto& one) { return one->DataItem()->Uid == piece; });
  ASSERT_NE(row, page.own.Shown().end());
  (*row)->Get<ToggleButton>()->OnToggleButtonClick.Raise(true, nullptr);
  Play(0.1f);
  Tap(page.View().btnEquip);
  Play(1);
  Reload();
  EXPECT_EQ(Loadout().ArmorSet.Get("BodyArmor"), piece);
  // The piece is kept in two places, the armour set and the look. Both are checked after loading,
  // as one could be stored without the other.
  EXPECT_THAT(Loadout().CustomizationSet, HasSubstr(piece))
      << "the piece is missing from the look that is sent to other players";
}

}
