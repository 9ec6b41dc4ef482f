// Small components of a match: capturing the flag, and the frame rate.
#pragma once

#include "game/match/rules/photon_helper.h"

class Text;
class kv_PlayerSettings;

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

// Shows the number of frames per second in a text.
class kv_FrameRate : public Component {
 public:
  inline static bool isShown = false;  // true for developers only
  Ref<Text> TextUI;                    // null: the component destroys itself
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
  static std::string FrameRate();  // frames per second and time per frame, such as "58 (17ms)"
  static bool IsDesktop();
  static bool IsMobile();
};
