// Small things of a match: who plays no more is sent home, where nobody may go, and what frames take.
#pragma once

#include "game/match/photon_helper.h"

class Collider;
class Text;
class kv_PlayerSettings;

class kv_AFKDectect : public kv_PhotonHelper {
 public:
  float m_AFKTime = 40;  // seconds without input; he is warned in the last ten

 protected:
  void WhenStarted() override;
  void EachFrame() override;

 private:
  bool HasInput();
  bool CanOnlyWait() const;
  double m_lastInputTime = 0;
  bool wasTold = false;  // why he finds himself in the menu
  Vec2 oldMousePosition{0};
};

// Kills the local player who stays in it.
class kv_DeathZone : public kv_PhotonHelper {
 public:
  int TimeToDeat = 5;                               // seconds, for the first time; then 5 again
  std::string CustomMessage = "gp_forbidden_zone";  // a text's key, or the text itself
  Ref<SceneObject> KillZoneUI;                      // none: the match's own

 protected:
  void WhenCreated() override;
  void WhenTriggerEntered(Collider& other) override;
  void WhenTriggerLeft(Collider& other) override;

 private:
  void CountDown();
  void ShowWarning();
  void Stop();
  Ref<SceneObject> inside;  // the avatar that entered
};

// Kills the local player who stays where no monster can strike him.
class Refuge : public Component {
 protected:
  void EachFrame() override;

 private:
  void Warn(int secondsLeft);  // 0: no more
  bool isInside_ = false;      // who jumps is still where he jumped from
  float spent_ = 0;            // seconds; they wear off as slowly, or he would hop between two such places
  int warnedOf_ = 0;
};

class kv_CTFPlayerLogic : public NetworkComponent {
 public:
  Team m_PlayerTeam = Team::All;
  Ref<SceneObject> FlagPosition;
  bool isLocal = false;
  Ref<kv_PlayerSettings> m_settings;

 protected:
  void WhenStarted() override;
};

struct kv_LogInfo {
  kv_LogInfo(std::string message, bool isLocal) : kv_LogInfo("[Server]", std::move(message), isLocal) {}
  kv_LogInfo(std::string message, Color color, bool isLocal)
      : kv_LogInfo("[Server]", std::move(message), color, isLocal) {}
  kv_LogInfo(std::string sender, std::string message, bool isLocal)
      : m_Sender(std::move(sender)), m_Message(std::move(message)), isLocalMessage(isLocal) {}
  kv_LogInfo(std::string sender, std::string message, Color color, bool isLocal)
      : m_Sender(std::move(sender)), m_Message(std::move(message)), m_Color(color), isLocalMessage(isLocal) {}

  std::string m_Sender = "None", m_Message;
  Color m_Color{1, 1, 1, 0.9f};
  bool isLocalMessage = false;
};

// Frames in a second, as a label.
class kv_FrameRate : public Component {
 public:
  inline static bool isShown = false;  // to developers
  Ref<Text> TextUI;                    // none: the component ends itself
  float updateInterval = 0.5f;

 protected:
  void WhenStarted() override;
  void EachFrame() override;

 private:
  float accum = 0, timeleft = 0;
  int frames = 0;
  std::string framerate;
};

class kv_ApplicationDataManager {
 public:
  static std::string FrameRate();  // "58 (17ms)"
  static bool IsDesktop();
  static bool IsMobile();
};
