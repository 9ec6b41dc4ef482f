/*
 * Answers questions about control, teams and the game mode from the current state of the room.
 * Teams are read from the players' properties on each call, so a change is noticed at once, while
 * the mode is kept per object after it was first read successfully. Names of teams and modes
 * travel as text and are turned into enum values here.
 */
#include "game/match/rules/photon_helper.h"

#include "engine/scene/find.h"
#include "game/framework/rooms/player_properties.h"
#include "game/match/player/player_damage_manager.h"
#include "services/rooms/client.h"
#include "services/rooms/network_view.h"

namespace {

std::string TeamOf(const PlayerPtr& player) {
  return Property<std::string>(player->Table(), PropiertiesKeys::TeamKey);
}

}

// Bots are ruled out first: their owner is 0, which is no player, so the master would otherwise
// take them for objects of someone who left. If player 3 leaves, FindPlayer(3) finds nobody and
// the object becomes the master's.
bool kv_PhotonHelper::isMine() const {
  const auto& view = View();
  if (IsAI || !view) return false;
  const int owner = view->OwnerId();
  return owner == Rooms::LocalPlayer()->actorNumber || (!Rooms::FindPlayer(owner) && Rooms::IsMaster());
}

bool kv_PhotonHelper::isLocalBot() const {
  return IsAI && Rooms::IsMaster() && View() && View()->OwnerId() == 0;
}

bool kv_PhotonHelper::isConnected() {
  return Rooms::IsOffline() || Rooms::IsConnected();
}

std::string kv_PhotonHelper::myTeam() {
  return TeamOf(Rooms::LocalPlayer());
}

std::string kv_PhotonHelper::GetTeam(const PlayerPtr& player) {
  return player && isConnected() ? TeamOf(player) : "";
}

// An empty or unknown name gives Team::None. The room menu relies on this to see that a player
// still needs a team before spawning.
Team kv_PhotonHelper::GetTeamEnum(const PlayerPtr& player) {
  return EnumFrom<Team>(GetTeam(player)).value_or(Team::None);
}

// In modes without teams, all players carry the name of Team::All. Comparing names alone would
// make everyone an ally.
bool kv_PhotonHelper::IsOwnSide(std::string_view team) {
  return team != EnumName(Team::All) && team == myTeam();
}

std::string kv_PhotonHelper::LocalName() {
  return isConnected() ? Rooms::LocalPlayer()->nickname : "None";
}

GameMode kv_PhotonHelper::GetGameMode() const {
  if (gameModeUpdated) return mGameMode;
  const auto* room = isConnected() ? Rooms::Room() : nullptr;
  // This answer isn't stored, so a later call can still find the real mode once there is a room.
  if (!room) return GameMode::TDM;
  const auto name = Property<std::string>(room->properties, PropiertiesKeys::GameModeKey);
  // Only a name that can be read is stored. Until then, the initial FFA is returned and each call
  // tries again.
  if (const auto mode = EnumFrom<GameMode>(name)) {
    mGameMode = *mode;
    gameModeUpdated = true;
  }
  return mGameMode;
}

std::vector<PlayerPtr> kv_PhotonHelper::AllPlayerList() {
  return Rooms::Players();
}

std::vector<PlayerPtr> kv_PhotonHelper::GetPlayersInTeam(const std::string& team) {
  auto players = Rooms::Players();
  std::erase_if(players, [&](const PlayerPtr& player) { return TeamOf(player) != team; });
  return players;
}

SceneObject* kv_PhotonHelper::FindPlayerRoot(int viewId) {
  const auto* view = FindPlayerView(viewId);
  return view ? &view->Owner() : nullptr;
}

NetworkView* kv_PhotonHelper::FindPlayerView(int viewId) {
  return Rooms::FindView(viewId).Get();
}

NetworkView* kv_PhotonHelper::GetPhotonView(const SceneObject& object) {
  return object.GetBelow<NetworkView>(true);
}

// Searches only objects with health: a player's name may also be the name of some other object in the scene.
SceneObject* kv_PhotonHelper::FindPhotonPlayer(const PlayerPtr& player) {
  for (const auto* const health : FindAll<kv_PlayerDamageManager>()) {
    if (player && health->Owner().name == player->nickname) return &health->Owner();
  }
  return nullptr;
}
