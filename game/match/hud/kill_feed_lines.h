// The messages at the edge of the HUD: who has killed whom, and who has joined or left. kv_KillFeed fills
// them in.
#pragma once

#include "engine/base/math.h"
#include "engine/scene/component.h"

class CanvasGroup;
class Image;
class Text;

struct KillFeedDesc {
  // A negative timer means the default of 5 seconds.
  KillFeedDesc(std::string killer, std::string killed, std::string howKill, int gunId, Color killerColor,
               Color killedColor, float timer, bool isKilledTeammate);

  std::string m_Killer;
  std::string m_HowKill;  // the name of the weapon's icon, or a text
  std::string m_Killed;   // may be empty
  int m_GunID = 0;        // a weapon's id, or a value of kv_EventHandler::Feed
  Color m_KillerColor, m_KilledColor;
  float m_Timer = 0, m_Duration = 0;  // seconds left, and in total
  bool m_IsKilledTeammate = false;
  std::string m_Team;  // the killer's team

  float Progress() const;  // 1 for a new message, 0 when it expires
};

// One message, in one of three layouts.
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
  Ref<SceneObject> ownMark;            // marks messages about the local player; may be null
  std::string textColor = "FFFFFF7F";  // colour of the words between the names
  float widestNames = 536;             // maximum width of both texts, in canvas units; longer ones are shrunk

  void FillKillMessage(const KillFeedDesc& desc);
  void FillOtherMessage(const KillFeedDesc& desc);
  void FillSuicideMessage(const KillFeedDesc& desc);
  void Reset();  // clears the message
  void SetAlpha(float alpha);

 protected:
  void WhenCreated() override;

 private:
  void ShowLayout(const SceneObject* layout, const KillFeedDesc& desc);
  Ref<CanvasGroup> canvasGroup;
  Ref<Image> bgImage;
};

// Displays the messages.
class KillFeedController : public Component {
 public:
  std::vector<Ref<MessageItem>> _messageItems;  // ordered from top to bottom
  float itemHeight = 72;                        // height of a message, in canvas units

  void Animate(float t);  // slides the panel down by one message; t: from 0 to 1
  void UpdateAlpha(int index, const KillFeedDesc& desc);
  void UpdateKillFeed(const std::vector<KillFeedDesc>& lines);
  float OriginalY();  // the panel's normal position

 protected:
  void WhenEnabled() override;

 private:
  std::optional<float> originalY;
};
