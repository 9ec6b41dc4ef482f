// The base class of most components in a match. Tells who controls the object, which team a player is in, and
// which mode is played.
#pragma once

#include "game/framework/rooms/game_modes.h"
#include "services/rooms/network_component.h"

class kv_PhotonHelper : public NetworkComponent {
 public:
  bool IsAI = false;  // whether this is a bot; set by its template

  // True if the local player controls this object. The master also controls the objects of players who have
  // left. Always false for bots.
  bool isMine() const;
  bool isLocalBot() const;    // a bot controlled by this game; false for anything created by a player
  static bool isConnected();  // also true in an offline room

  // Functions that return text return an empty one if the value isn't known.
  static std::string myTeam();  // also works while disconnected
  static std::string GetTeam(const PlayerPtr& player);
  static Team GetTeamEnum(const PlayerPtr& player);
  // Returns true for the name of the local player's team. Always returns false in modes without teams.
  static bool IsOwnSide(std::string_view team);
  static std::string LocalName();  // "None" while not connected
  GameMode GetGameMode() const;

  static std::vector<PlayerPtr> AllPlayerList();
  static std::vector<PlayerPtr> GetPlayersInTeam(const std::string& team);
  static SceneObject* FindPlayerRoot(int viewId);
  static NetworkView* FindPlayerView(int viewId);
  // Returns the object's own view, or the first one below it.
  static NetworkView* GetPhotonView(const SceneObject& object);
  // Returns the player's avatar, which has the same name as the player.
  static SceneObject* FindPhotonPlayer(const PlayerPtr& player);

  SceneObject& Root() const { return Owner().Root(); }
  SceneObject* Parent() const { return Owner().Parent(); }

 private:
  mutable GameMode mGameMode = GameMode::FFA;
  mutable bool gameModeUpdated = false;  // whether mGameMode is known; it doesn't change during a match
};
