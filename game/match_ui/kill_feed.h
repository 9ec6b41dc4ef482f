// Who killed whom, who came and who left: the lines at the edge of the HUD.
#pragma once

#include "engine/base/math.h"
#include "game/match/photon_helper.h"

class CanvasGroup;
class GamePlayHUDController;
class Image;
class KillFeedController;
class Text;
class kv_RoomMenu;

struct KillFeedDesc {
  KillFeedDesc(std::string killer, std::string killed, std::string howKill, int gunId, Color killerColor,
               Color killedColor, float timer, bool isKilledTeammate);  // a negative time means 5 s

  std::string m_Killer;
  std::string m_HowKill;  // of a kill: the weapon's key; else a text
  std::string m_Killed;   // may be empty
  int m_GunID = 0;        // or one of kv_EventHandler::Feed
  Color m_KillerColor, m_KilledColor;
  float m_Timer = 0, m_Duration = 0;  // seconds: left, and in all
  bool m_IsKilledTeammate = false;
  std::string m_Team;  // the killer's

  float Progress() const;  // from 1, new, to 0
};

// On the match's root: keeps the lines and tells the others of ours.
class kv_KillFeed : public kv_PhotonHelper {
 public:
  float MaxNotify = 5;                                                   // lines
  const std::vector<KillFeedDesc>& Lines() const { return m_KillFeed; }  // the newest first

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
  GamePlayHUDController* Hud() const;  // or none
  void Slide(KillFeedController& panel);
  void AgeLines(KillFeedController* panel);

  std::vector<KillFeedDesc> m_KillFeed;
  Ref<kv_RoomMenu> roomMenu;
  bool updateNeeded = true;
  float animationTime = -1;  // since the last line came; negative: nothing slides
};

// One line, in one of three layouts.
class MessageItem : public Component {
 public:
  struct KillMessage {
    Ref<SceneObject> parent;
    Ref<Text> killer, victim;
    Ref<Image> weapon;
  };
  struct OtherMessage {
    Ref<SceneObject> parent;
    Ref<Text> message;
  };
  struct SuicideMessage {
    Ref<SceneObject> parent;
    Ref<Text> killer, message;
  };
  KillMessage _killMessage;
  OtherMessage _otherMessage;
  SuicideMessage _suicideMessage;
  Ref<SceneObject> ownMark;            // may be absent: the line is about the local player
  std::string textColor = "FFFFFF7F";  // of the words in the middle
  float widestNames = 536;             // both together, in units: longer ones become smaller

  void FillKillMessage(const KillFeedDesc& desc);
  void FillOtherMessage(const KillFeedDesc& desc);
  void FillSuicideMessage(const KillFeedDesc& desc);
  void Reset();  // empty
  void SetAlpha(float alpha);

 protected:
  void WhenCreated() override;

 private:
  void ShowLayout(const SceneObject* layout, const KillFeedDesc& desc);
  Ref<CanvasGroup> canvasGroup;
  Ref<Image> bgImage;
};

// Shows the lines.
class KillFeedController : public Component {
 public:
  std::vector<Ref<MessageItem>> _messageItems;  // the top one first
  float itemHeight = 72;                        // units

  void Animate(float t);  // the panel comes down by one line; 1: it is in place
  void UpdateAlpha(int index, const KillFeedDesc& desc);
  void UpdateKillFeed(const std::vector<KillFeedDesc>& lines);
  float OriginalY();  // where the panel rests

 protected:
  void WhenEnabled() override;

 private:
  std::optional<float> originalY;
};
