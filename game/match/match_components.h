// Small things of a match: who plays no more is sent home, and what frames take.
#pragma once

#include "game/match/photon_helper.h"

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
  Vec2 oldMousePosition{0};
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
