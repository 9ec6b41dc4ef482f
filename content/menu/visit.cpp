// For `./run --show Menu/…`: opens the menu with the given page or popup.
#include "content/visit.h"
#include "content/menu/menu.h"
#include "content/menu/visit_cup.h"
#include "content/menu/visit_friends.h"
#include "content/menu/visit_gear.h"
#include "content/menu/visit_popups.h"
#include "engine/base/text.h"
#include "engine/scene/scenes.h"
#include "engine/time/time.h"
#include "game/account/character/player_settings_storage.h"
#include "game/account/own.h"
#include "game/account/playfab_manager.h"
#include "game/framework/texts/localization_text.h"
#include "game/menu/home/home.h"
#include "game/menu/hub/main_scene_connection.h"
#include "game/menu/shell/menu_hud.h"
#include "game/menu/tournament/game_on_manager.h"
#include "game/widgets/toggle_button.h"
#include "services/rooms/client.h"

namespace {

// Both the starting balance and the value that FillPurse restores, so the two stay equal.
constexpr int kWealth = 5000;
constexpr double kPatience = 5;  // seconds until a button counts as missing
constexpr const char* kName = "Night Rook";

// Changes the profile to that of a player with money and a week of experience. Only this copy of the profile
// changes, not the account at the service.
void MakeRich(PlayerSettingsData& profile) {
  profile.Progress.CurrentLevel = 12;
  // Places the experience halfway between the two scores that are looked up: with 1000 and 1400 it
  // would be 1200, so progress bars are partly filled. If the lookup fails, the experience stays
  // as it was.
  std::vector<std::int64_t> scores;
  if (PlayFabManager::Instance()->TryGetScoresToLevelUp({12, 13}, scores))
    profile.Progress.Experience = (scores[0] + scores[1]) / 2;
  profile.Progress.TrainingCompleted = true;
  profile.Progress.WeaponKits = profile.Progress.ArmorKits = 12;
  profile.Progress.Parts = 180;
  profile.Progress.TimeInBattle = 98'765;
  profile.Info.CountryCode = "DE";
  profile.Progress.DailyBonus = {.TimeLastRequest = 0, .Day = 4};
  for (const char* code : {PlayerCurrencyType::Golds, PlayerCurrencyType::Credits})
    profile.Currency->Set(code, kWealth);
  profile.Progress.LeagueWasOpened.Set("Platinum", false);
  Equip(profile);
  // These values go to the manager, not into the profile. Keep them consistent: 97 wins and 117
  // lesions add up to the 214 battles. The first entry spells out std::pair because the type of
  // the others is deduced from it.
  for (const auto& [name, value] : {std::pair{"Rating", 512},
                                    {"NumOfBattles", 214},
                                    {"NumOfWins", 97},
                                    {"NumOfLesions", 117},
                                    {"NumOfKills", 2460},
                                    {"NumOfDeaths", 1890},
                                    {"BestScore", 311},
                                    {"MaxKills", 27}})
    PlayFabManager::Instance()->SetStatistics(name, value);
}

// Finds a visible button by the name of its object, or by the key of a text on it.
SceneObject* FindButton(SceneObject& object, const std::string& name, SceneObject* button = nullptr) {
  // An inactive object hides its whole branch, so buttons on closed pages and popups are not
  // found.
  if (!object.ActiveSelf()) return nullptr;
  // Remembers the nearest button or toggle on the way down. A match on a text inside it then
  // returns the button and not the text. The search goes depth first and the first match wins.
  if (object.Get<Button>() || object.Get<Toggle>()) button = &object;
  const auto* text = object.Get<LocalizationTextUI>();
  if (button && (object.name == name || (text && text->LocalizationKey() == name))) return button;
  for (SceneObject* child : object.Children()) {
    if (SceneObject* found = FindButton(*child, name, button)) return found;
  }
  return nullptr;
}

// Returns false if there is no such button.
bool Press(SceneObject& menu, const std::string& name) {
  SceneObject* object = FindButton(menu, name);
  if (!object) return false;
  // A toggle is switched on, not over, so pressing it twice leaves it on.
  if (auto* toggle = object->Get<Toggle>()) return toggle->SetOn(true), true;
  if (auto* toggle = object->Get<ToggleButton>()) toggle->Toggle();
  // FindButton returns objects with a Button or a Toggle, and toggles have left above, so there is
  // a Button here.
  object->Get<Button>()->Click();
  return true;
}

// Shows the requested page. It also signs the player in, because the hub, which normally does this, is
// disabled.
class MenuVisit : public Visit {
 public:
  bool HasArrived() const override { return hasArrived; }

  Ref<MainSceneConnection> hub;
  // The parts of the path: "Menu", then the page or popup, then the buttons to press in order.
  // EachFrame reads the last one, so this must not be empty.
  std::vector<std::string> words;
  bool isRich = false, isInCup = false;

 private:
  void WhenStarted() override {
    Own::Login();
    PlayFabManager::Instance()->LogIn();
  }
  void EachFrame() override {
    const auto profile = Own::Profile();
    // The login takes some frames, and there is nothing to change or show until it has brought a
    // profile.
    if (!profile) return;
    auto& account = Own::Login().LoggedInUserInfo;
    // The popup for choosing a name is the one case in which the account keeps its empty name.
    const bool isChoosing = words.back() == "PlayerNamePopupView";
    if (account && account->displayName.empty() && !isChoosing) account->displayName = kName;
    // Every answer from the service replaces the changed profile.
    if (isRich && (profile->updateNeeded || !isShown)) {
      // This also runs on the first frame with a profile, when isShown is still false, so the page
      // opens with the changed values.
      MakeRich(*profile);
      MeetPeople(*profile);
    }
    auto& manager = *Get<GameOnManager>();
    // Checked each frame, so the player joins again if a new profile arrives without the
    // tournament. It waits for currentTournamentInfo because JoinCup reads its id.
    if (isInCup && manager.currentTournamentInfo && !profile->Tournament.TournamentMode()) {
      JoinCup(manager, *profile);
      hub->_playerSettingsStorage->OnDataLoaded.Raise(profile);
    }
    // Everything below runs once, on the first frame with a profile.
    if (std::exchange(isShown, true)) return;
    if (isRich) {
      StartTimer("ShowFriends", 1, 0.3f, &MenuVisit::TellOfFriends);
      Own::Store().OnVirtualCurrencyChanged.Hear(this, &MenuVisit::FillPurse);
      PlayFabManager::Instance()->PlayFabGameService().OnLeaderboardListLoaded.Hear(this,
                                                                                    &MenuVisit::FillBoard);
    }
    Rooms::SetNickname(kName);
    Rooms::SetPreferredRegion(isRich ? Region::eu : Region::none);
    manager.StartGameOn();
    hub->_menuHUDController->Owner().SetActive(true);
    StartRoutine(ShowAll());
  }
  // Listens to the event that it raises itself. With a balance of 120 it sets 5000 and raises the
  // event, and the nested call finds 5000 and returns. Without that comparison the calls would not
  // end.
  void FillPurse(const std::string& code) {
    auto& purse = *Own::Profile()->Currency;
    if (purse.Get(code) == kWealth) return;
    purse.Set(code, kWealth);
    Own::Store().OnVirtualCurrencyChanged.Raise(code);
  }
  void TellOfFriends() { ShowFriends(); }
  // Runs before the pages read the leaderboard.
  void FillBoard(const std::string&, const PlayFabGameService::Entries& board, bool aroundPlayer,
                 bool isFriends) {
    // Changes the entries in place, so listeners that run later get the made-up ones. Without a
    // board there is nothing to replace.
    if (board) NameTheBest(*board, aroundPlayer, isFriends);
  }
  void Open(const std::string& name) {
    SceneObject& hud = hub->_menuHUDController->Owner();
    SceneObject* popup = Owner().FindChild("Popups/" + name);
    if (!popup) popup = Owner().FindChild(name);  // the popup for outdated games is in front of all others
    // A page takes precedence over a popup of the same name.
    if (SceneObject* page = hud.FindChild("Pages/" + name)) {
      page->SetActive(true);
    } else if (popup) {
      // The popup is filled before it becomes active, so it has its contents when it appears.
      FillPopup(*popup);
      popup->SetActive(true);
    } else {
      missing = name;
    }
  }
  // Some buttons only appear when the service has answered.
  Routine PressOnceShown(std::string name) {
    // Counts real time, so the wait does not depend on how fast the game's clock runs.
    const double end = Time::RealNow() + kPatience;
    while (!Press(Owner(), name)) {
      if (Time::RealReached(end)) {
        // Giving up ends this routine but not ShowAll, which goes on with the next word and still
        // sets hasArrived.
        missing = name;
        co_return;
      }
      co_await NextFrame();
    }
  }
  Routine ShowAll() {
    const std::string name = words.size() > 1 ? words[1] : "Home";
    const auto isKnown = [this] { return Get<GameOnManager>()->currentTournamentInfo != nullptr; };
    const auto hasJoined = [] { return Own::Profile()->Tournament.TournamentMode(); };
    // Tournament pages are opened once the tournament is known. Unlike the wait for a button, this
    // one and the next have no time limit.
    if (name.find("Tournament") != std::string::npos) co_await Until(isKnown);
    if (isInCup) co_await Until(hasJoined);
    Open(name);
    for (std::size_t i = 2; i < words.size(); ++i) {
      co_await Seconds(0.3f);
      co_await PressOnceShown(words[i]);
    }
    hasArrived = true;
  }

  bool isShown = false, hasArrived = false;
};

void BuildVisit(const std::string& path) {
  const Menu menu = BuildMenu();
  menu.hub.SetEnabled(false);
  // The visit sits on the hub's object, so its searches for popups and buttons start there.
  auto& visit = menu.hub.Owner().Add<MenuVisit>();
  visit.hub = &menu.hub;
  visit.words = Split(path, "/");
  visit.isInCup = visit.words.back() == "Cup";
  visit.isRich = visit.isInCup || visit.words.back() == "Rich";
  // "Rich" and "Cup" are options, not buttons, so they are removed after both flags have been
  // read. "Menu/Rich" leaves just "Menu", for which ShowAll opens Home.
  if (visit.isRich) visit.words.pop_back();
}

}

bool RegisterMenuVisit(const std::string& path) {
  if (!path.starts_with("Menu/")) return false;
  // The path is captured by copy because the scene is built later, when the caller's string may be
  // gone.
  Scenes::Register(path, [path] { BuildVisit(path); });
  return true;
}
