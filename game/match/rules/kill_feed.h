// Keeps the messages of the kill feed, and sends those that this game creates to the others.
#pragma once

#include "game/match/hud/kill_feed_lines.h"
#include "game/match/rules/photon_helper.h"

class GamePlayHUDController;
class kv_RoomMenu;

// Belongs on the match's root object.
class kv_KillFeed : public kv_PhotonHelper {
 public:
  float MaxNotify = 5;                                                   // maximum number of messages
  const std::vector<KillFeedDesc>& Lines() const { return m_KillFeed; }  // newest first

  void OnKillFeed(const std::string& t_Killer, const std::string& t_Killed, const std::string& t_HowKill,
                  const std::string& t_team, int t_GunID, float t_Timer, bool isKilledTeammate);

 protected:
  void WhenCreated() override;
  void WhenEnabled() override;
  void EachFrame() override;
  void ListCalls(CallList& calls) override;

 private:
  void AddNewKillFeed(const std::string& killer, const std::string& killed, const std::string& how,
                      const std::string& team, int gunId, int time, bool killedTeammate);
  void DropOldest();
  void ColorLines();
  GamePlayHUDController* Hud() const;  // may be null
  void Slide(KillFeedController& panel);
  void AgeLines(KillFeedController* panel);

  std::vector<KillFeedDesc> m_KillFeed;
  Ref<kv_RoomMenu> roomMenu;
  bool updateNeeded = true;
  float animationTime = -1;  // seconds since the last message was added; negative: nothing is sliding
};
