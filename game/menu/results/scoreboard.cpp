/*
 * Builds and refreshes the table of players, and after a match decides which outcome it shows.
 * UpdateView judges the match by its mode, which also copies the player lists from the room menu,
 * then creates the rows once and fills them from those lists. The judging writes RewardsLogicId
 * into the results held by the room menu. During a match a routine repeats UpdateView every half
 * second; after it, the arrival of the best scores triggers it again.
 */
#include "game/menu/results/scoreboard.h"

#include "engine/base/text.h"
#include "engine/scene/find.h"
#include "engine/scene/template.h"
#include "game/account/social/facebook_controller.h"
#include "game/framework/rooms/player_properties.h"
#include "game/match/match_results_info.h"
#include "game/match/rules/room_menu.h"
#include "game/match/rules/utility_helper.h"
#include "game/widgets/replay_kit.h"
#include "game/widgets/write_text.h"
#include "services/rooms/client.h"

namespace {

// Values of RewardsLogicId, which determines how many boxes the player may open.
constexpr int kWonRewards = 1, kUsualRewards = 3;

// Omits the hours.
std::string MinutesAndSeconds(float seconds) {
  // For 3725 seconds the remainder is 125, which gives 2 minutes and 5 seconds.
  const int left = static_cast<int>(std::fmod(seconds, 3600.0f));
  return kv_UtilityHelper::GetTimeFormat(static_cast<float>(left / 60), static_cast<float>(left % 60));
}

}

void PopupResultsView::SwitchView(GameMode mode) {
  // CTF has no layout here, so the current ones stay as they are.
  if (mode == GameMode::CTF) return;
  // A generic lambda, because the three layouts have different types. A layout that isn't set is
  // skipped.
  const auto show = [&]<class Layout>(const Ref<Layout>& layout, GameMode one) {
    if (layout) layout->Owner().SetActive(mode == one);
  };
  show(_deathMatchResults, GameMode::FFA);
  show(_teamDeathMatchResults, GameMode::TDM);
  show(_gravemoorMatchResults, GameMode::GV);
}

// --- who has won, as this page shows it. See round_statistics.cpp for what the account counts ---

PopupResultsController::PlayerStatus PopupResultsController::UpdateView() {
  if (RoomMenu()) {
    mode = _roomMenu->GetGameMode();
    View().SwitchView(mode);
    // Reset on each call, because the judging only ever writes kWonRewards; a win found by an
    // earlier call would otherwise stay.
    _roomMenu->MatchResults->RewardsLogicId = kUsualRewards;
    if (mode == GameMode::TDM) JudgeTeams();
    if (mode == GameMode::GV) JudgeMonsterMatch();
    if (mode == GameMode::FFA) JudgeDeathMatch();
  }
  // The rows depend on the mode, so they are created after it has been read. They are then reused,
  // even if the mode changes.
  if (_itemsPopup.empty()) SetPlayersList();
  UpdatePlayersList();
  return playerStatus;
}

kv_RoomMenu* PopupResultsController::RoomMenu() {
  // Keeps the first one found. While there is none, each call searches again.
  if (!_roomMenu) _roomMenu = Find<kv_RoomMenu>();
  return _roomMenu.Get();
}

void PopupResultsController::JudgeTeams() {
  const int own = _roomMenu->Team_1_Score, other = _roomMenu->Team_2_Score;
  _sortedPlayerlist1 = _roomMenu->Playerlist1;
  _sortedPlayerlist2 = _roomMenu->Playerlist2;
  WriteText(View().blueScoreText, own);
  WriteText(View().redScoreText, other);
  // During a match only the scores and lists are refreshed, and the status stays as it was.
  if (!MatchResults) return;
  if (own > other) {
    playerStatus = PlayerStatus::Boss;
    _roomMenu->MatchResults->RewardsLogicId = kWonRewards;
  } else {
    // A draw needs points: 2:2 gives Man, but 0:0 gives Loser.
    playerStatus = own == other && own > 0 ? PlayerStatus::Man : PlayerStatus::Loser;
  }
}

// In the end, the monsters always win. What counts is how long the players survived.
void PopupResultsController::JudgeMonsterMatch() {
  const PopupResultsView& view = View();
  _sortedPlayerlist = _roomMenu->Playerlist;
  WriteText(view.playersScoreText, _roomMenu->Team_1_Score);
  WriteText(view.morkinsScoreText, _roomMenu->Team_2_Score);
  if (!MatchResults) return;
  playerStatus = PlayerStatus::Loser;
  const MatchResultsInfo& results = *_roomMenu->MatchResults;
  const bool hasPoints = PlayerProperties::GetPlayerScore(Rooms::LocalPlayer()) > 0;
  // Without points or a record, neither badge is touched.
  if (!hasPoints || (!results.NewWorldRecord && !results.NewRecord)) return;
  Show(view.GvRecordWorld, results.NewWorldRecord);
  // The world record takes precedence. If it becomes known after the personal badge was shown, the
  // next update hides that badge.
  Show(view.GvRecordPersonal, !results.NewWorldRecord);
}

// Without teams, everyone who stays until the end counts as a winner. The badges show the first three places.
void PopupResultsController::JudgeDeathMatch() {
  playerStatus = PlayerStatus::Boss;
  _sortedPlayerlist = _roomMenu->Playerlist;
  // During a match the place is 0, which hides all three badges.
  const int place = MatchResults ? LocalPlace() : 0;
  if (place == 1) _roomMenu->MatchResults->RewardsLogicId = kWonRewards;
  Show(View().firstPlace_DM, place == 1);
  Show(View().secondPlace_DM, place == 2);
  Show(View().thirdPlace_DM, place == 3);
}

// Returns a place from 1 to 3, or 0 for all others. The first place requires points, unless the player was
// alone.
int PopupResultsController::LocalPlace() const {
  const PlayerPtr own = Rooms::LocalPlayer();
  const auto& list = _sortedPlayerlist;
  if (!own->Table().Contains(PropiertiesKeys::ScoreKey)) return 0;
  // Looks only at the first three entries, or fewer in a short list, and relies on the order in
  // which the room menu sorted them.
  for (int place = std::min<int>(3, static_cast<int>(list.size())); place > 0; --place) {
    if (list[place - 1]->nickname != own->nickname) continue;
    // With two players and no points, the one at the top gets 0 instead of 1. A player alone in
    // the list gets 1 even without points.
    if (place > 1 || PlayerProperties::GetPlayerScore(own) > 0 || list.size() == 1) return place;
  }
  return 0;
}

// --- the rows ---

void PopupResultsController::SetPlayersList() {
  const PopupResultsView& view = View();
  // With 8 players at most, each team gets 4 rows, and a match without teams gets 8.
  if (mode == GameMode::TDM) {
    CreateRows(view.blueItemView, 1, maxPlayers / 2);
    CreateRows(view.redItemView, 2, maxPlayers / 2);
  } else if (mode == GameMode::GV) {
    CreateRows(view.itemViewGravemoor, 1, maxPlayers / 2);
  } else if (mode == GameMode::FFA) {
    CreateRows(view.itemView, 0, maxPlayers);
  }
}

void PopupResultsController::CreateRows(const PopupResultsView::Rows& rows, int team, int count) {
  for (int number = 1; number <= count; ++number) {
    SceneObject& object = Instantiate(*rows.row, rows.table.Get());
    // Hidden until UpdateItem gives it a player.
    object.SetActive(false);
    // With a step of 120, the third row is moved by 360 from the template's position.
    PlaceOf(object).position.y += static_cast<float>(number * posYdY);
    auto& row = *object.Get<PopupResultsItemView>();
    row.Team = team;
    WriteText(row._posNumber, Format("{0:D2}", number));
    _itemsPopup.push_back(&row);
  }
}

void PopupResultsController::UpdatePlayersList() {
  // Hides all rows first, so that those of players who have left don't remain.
  for (const auto& row : _itemsPopup) row->Owner().SetActive(false);
  if (mode == GameMode::TDM) {
    UpdateItems(_sortedPlayerlist1, 1);
    UpdateItems(_sortedPlayerlist2, 2);
  } else if (mode != GameMode::CTF) {
    // The numbers must match the ones SetPlayersList gave the rows, or no row would be filled.
    UpdateItems(_sortedPlayerlist, mode == GameMode::GV ? 1 : 0);
  }
}

void PopupResultsController::UpdateItems(const PlayerList& list, int team) {
  auto player = list.begin();
  for (const auto& row : _itemsPopup) {
    // The player advances only when a row of the team takes one, so the list's order is kept. If
    // there are more players than rows, such as five for four, the last ones are left out.
    if (player != list.end() && row->Team == team) UpdateItem(*row, **player++);
  }
}

void PopupResultsController::UpdateItem(PopupResultsItemView& row, const Player& player) {
  using Keys = PropiertiesKeys;
  const Properties& table = player.Table();
  const auto number = [&](const char* key) { return Property<int>(table, key); };
  const auto text = [&](const char* key) { return Property<std::string>(table, key); };
  const float seconds = Property<float>(table, Keys::TimeKey);
  row.Owner().SetActive(true);
  WriteText(row._name, player.nickname);
  WriteText(row._kills, number(Keys::KillsKey));
  WriteText(row._deaths, number(Keys::DeathsKey));
  WriteText(row._assistScore, number(Keys::AssistScoreKey));
  WriteText(row._score, number(Keys::ScoreKey));
  WriteText(row.wave, number(Keys::WaveKey));
  WriteText(row.time, seconds > 0 ? MinutesAndSeconds(seconds) : "--:--");
  Show(row._youGO, player.nickname == Rooms::LocalPlayer()->nickname);
  // A level of -1 hides the label, so tournaments show no levels.
  row.SetCurLevel(IsTournament() ? -1 : number(Keys::LevelKey));
  const std::string avatarUrl = text(Keys::AvatarUrlKey);
  row.UpdateView(text(Keys::KillSignKey), text(Keys::KillSignColorKey), avatarUrl, text(Keys::PlayFabIdKey));
  // Rows only look for their picture in the cache: they are updated twice a second, and players change rows.
  if (requestedPictures_.insert(avatarUrl).second)
    FacebookController::Instance()->LoadFacebookProfilePicture(avatarUrl, false, false);
}

bool PopupResultsController::IsTournament() {
  if (!isTournament) isTournament = kv_UtilityHelper::IsTournament();
  return *isTournament;
}

// --- lifecycle ---

// Update the page again once the world record is known.
void PopupResultsController::OnCreate() {
  // Subscribes only if MatchResults is already set and the room menu is found at this moment;
  // there is no later attempt.
  if (MatchResults && RoomMenu())
    _roomMenu->MatchResults->OnGetBestScoreLeaderboard.Add(this, &PopupResultsController::UpdateView);
}

void PopupResultsController::_OnEnable() {
  UpdateView();
  if (!MatchResults) StartRoutine(FollowMatch());
}

// Updates the table while it is open during a match.
Routine PopupResultsController::FollowMatch() {
  // Has no exit of its own. The first pause comes before the update, because _OnEnable has just
  // done one.
  while (true) {
    co_await Seconds(0.5f);
    UpdateView();
  }
}

void PopupResultsController::OnFadeOut() {
  auto& recorder = *ReplayKitManager::Instance();
  // Ends only recordings made while automatic recording is on; others go on. The recording is
  // stopped before its preview opens.
  if (recorder.Settings().IsAutoRecord() && recorder.IsRecording()) {
    recorder.StopRecording();
    recorder.Preview();
  }
  Owner().SetActive(false);
}
