// The round's clock, the same for everybody in the room. At its end it settles what the match was worth.
#pragma once

#include "game/backend/catalogue/playfab_game_service.h"

class kv_GameManager;
class kv_RoomMenu;

class kv_RoundTime : public Component {
 public:
  float CurrentTime = 0;  // seconds left: until the clock runs, the whole round
  Ref<SceneObject> trainingMatchHint;

  float TimeSinceRoundStart() const { return timeSinceRoundStart; }
  void SetReady(bool ready);  // it may run
  void Refresh();             // learns when the round started; the master decides it
  void FinishRoundNow() { finishNow = true; }
  void UpdateNeeded() { lastSeconds = 0; }  // the time is told anew
  void TryToShowTrainingMatchHint();        // once, in a new player's match

 protected:
  void WhenCreated() override;
  void WhenDestroyed() override;
  void EachPhysicsStep() override;
  void EachFrame() override;

 private:
  void StartRound();
  void FinishRound();
  void ForbidBots();
  void ShowHUD();
  void TellTime(int secondsLeft) const;
  bool IsTimeToClose() const;
  void CloseRoom();  // to newcomers
  void TrackKindOfMatch() const;
  void SaveStatistics();
  void OnLeaderboardListLoaded(const std::string& statName, const PlayFabGameService::Entries& leaderboard,
                               bool aroundPlayer, bool isFriends);

  Ref<kv_GameManager> GM;
  Ref<kv_RoomMenu> RoomMenu;
  int RoundDuration = 0;   // seconds
  float m_Reference = -1;  // when the round started, in the room's time; -1: not known yet
  float timeSinceRoundStart = 0;
  int closeRoomTime = 60;  // seconds after the round's start
  int lastSeconds = -1;    // left, as told last
  bool ready = false, finishNow = false, roomClosed = false, showTrainingMatchHintNeeded = false;
};
