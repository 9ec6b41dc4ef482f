// Small helpers of the match and the menus: times as text, Unix times, angles, and what everybody looks up.
#pragma once

#include "engine/base/date_time.h"
#include "engine/base/math.h"
#include "engine/scene/scenes.h"
#include "engine/scene/template.h"

class AudioClip;
class NetworkView;
class PlayerControlsController;
class Texture;
class kv_GameManager;
enum class PullManagers;

class kv_UtilityHelper {
 public:
  static const DateTime Epoch;  // 1970, UTC
  inline static std::string priceSep = ".";

  // Times as text, two digits each.
  static std::string GetTimeFormat(float m, float s);
  static std::string GetTimeFormat(float h, float m, float s);
  static std::string GetTimeFormat(TimeSpan time);   // hours with those of the days
  static std::string GetTimeFormatD(TimeSpan time);  // with days
  static std::string GetDoubleChar(float value);
  static std::string GetThreefoldChar(float value);
  static std::string FormatPrice(int price);  // hundredths as "1.5"

  // Stored timestamps are seconds, the tournaments' are milliseconds.
  static double GetUnixTimestamp(const DateTime& time);  // of its reading, whatever its zone
  static double GetUnixTimestampMS(const DateTime& time);
  static DateTime GetDateTime(double seconds);         // UTC
  static DateTime GetDateTimeMS(double milliseconds);  // local

  static float ClampAngle(float ang, float min, float max);  // wraps once
  static float AngleAroundAxis(Vec3 dirA, Vec3 dirB, Vec3 axis);
  static float GetDistance(Vec3 posA, Vec3 posB) { return Distance(posA, posB); }
  static Vec3 CorrectForceSize(Vec3 force);
  static int CalcAttackRatio(int bpc, float fr, float rt, float d);

  // The match.
  static kv_GameManager* GetGameManager();
  static PlayerControlsController* PlayerControls();
  static bool IsTournament();  // of the current room
  static std::string CheckIconFormat(
      const std::string& iconName);  // "{0}" becomes "w" or "m" by the character
  static SceneObject* GetGameObjectView(const NetworkView& view);
  template <class T>
  static std::vector<T*> GetRootGameObjects() {
    std::vector<T*> found;
    for (const SceneObject* root : Scenes::Roots()) {
      if (T* component = root->Get<T>()) found.push_back(component);
    }
    return found;
  }
  static void LoadLevel(const std::string& scene) { Scenes::Load(scene); }
  static void LoadLevel(int index) { Scenes::Load(index); }
  static void LockCursor(bool) {}
  static bool GetCursorState() { return true; }

  static void ShadowLabel(const Rect& rect, const std::string& text, Color color = Color::White);
  static void PlayClipAtPoint(const std::shared_ptr<AudioClip>& clip, Vec3 position, float volume,
                              const std::shared_ptr<Template>& source, PullManagers pool);

  static std::string CaptureScreenshot();  // PNG, of the whole screen
  static std::string CaptureScreenshot(int width, int height);
  static std::shared_ptr<Texture> CaptureCustomScreenshot(int width, int height);

 private:
  inline static Ref<kv_GameManager> gameManager;
  inline static Ref<PlayerControlsController> playerControls;
};
