// The round's clock, which is the same for all players in the room. When the time is up, it also calculates
// and reports what the player has earned.
#pragma once

#include "game/account/catalogue/playfab_game_service.h"

class kv_GameManager;
class kv_RoomMenu;

class kv_RoundTime : public Component {
 public:
  float CurrentTime = 0;  // seconds left; the length of the round until the clock starts
  Ref<SceneObject> trainingMatchHint;

  float TimeSinceRoundStart() const { return timeSinceRoundStart; }
  void SetReady(bool ready);  // whether the clock may start
  void Refresh();             // reads from the room when the round started; the master sets it
  void FinishRoundNow() { finishNow = true; }
  bool AwaitsLastPoints() const { return awaitsLastPoints; }  // the time is up; nobody can be hurt any more
  void UpdateNeeded() { lastSeconds = 0; }                    // reports the time again in the next frame
  void TryToShowTrainingMatchHint();                          // shows the hint once, in a new player's match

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
  void CloseRoom();  // prevents others from joining
  void TrackKindOfMatch() const;
  void EnterTournament();
  void SaveStatistics();
  void OnLeaderboardListLoaded(const std::string& statName, const PlayFabGameService::Entries& leaderboard,
                               bool aroundPlayer, bool isFriends);

  Ref<kv_GameManager> GM;
  Ref<kv_RoomMenu> RoomMenu;
  int RoundDuration = 0;   // seconds
  float m_Reference = -1;  // when the round started, in room time; -1: not known yet
  float timeSinceRoundStart = 0;
  int closeRoomTime = 60;  // seconds after the start when the room closes
  int lastSeconds = -1;    // the seconds left at the last report
  bool ready = false, finishNow = false, roomClosed = false, showTrainingMatchHintNeeded = false;
  bool awaitsLastPoints = false;
};
