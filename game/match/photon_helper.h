// The base of what a match's objects do: who controls this object, who stands on which side, how is it
// played.
#pragma once

#include "game/match/game_modes.h"
#include "services/rooms/network_component.h"

class kv_PhotonHelper : public NetworkComponent {
 public:
  bool IsAI = false;  // a bot; set by its template

  bool isMine() const;        // never for bots; what has lost its player belongs to the master
  bool isLocalBot() const;    // steered here; never what a player has made
  static bool isConnected();  // offline, too

  // Texts are empty where nothing is known.
  static std::string myTeam();  // kept while not connected
  static std::string GetTeam(const PlayerPtr& player);
  static Team GetTeamEnum(const PlayerPtr& player);
  static bool IsOwnSide(std::string_view team);  // the local player's; nobody's where each fights for himself
  static std::string LocalName();                // "None" while not connected
  GameMode GetGameMode() const;

  static std::vector<PlayerPtr> AllPlayerList();
  static std::vector<PlayerPtr> GetPlayersInTeam(const std::string& team);
  static SceneObject* FindPlayerRoot(int viewId);
  static NetworkView* FindPlayerView(int viewId);
  static NetworkView* GetPhotonView(const SceneObject& object);   // its own, else the first below it
  static SceneObject* FindPhotonPlayer(const PlayerPtr& player);  // avatars bear their player's name

  SceneObject& Root() const { return Owner().Root(); }
  SceneObject* Parent() const { return Owner().Parent(); }

 private:
  mutable GameMode mGameMode = GameMode::FFA;
  mutable bool gameModeUpdated = false;  // a match keeps its mode
};
