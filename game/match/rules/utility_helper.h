// Small helpers for matches and menus: times as text, Unix times, angles, and frequently needed objects.
#pragma once

#include "engine/base/date_time.h"
#include "engine/base/math.h"
#include "engine/scene/scenes.h"
#include "engine/scene/template.h"

class AudioClip;
class FullscreenFX;
class NetworkView;
class PlayerControlsController;
class Texture;
class kv_GameManager;
enum class PullManagers;

class kv_UtilityHelper {
 public:
  static const DateTime Epoch;  // 1970, UTC
  inline static std::string priceSep = ".";

  // Times as text, with two digits per number.
  static std::string GetTimeFormat(float m, float s);
  static std::string GetTimeFormat(float h, float m, float s);
  static std::string GetTimeFormat(TimeSpan time);   // full days are included in the hours
  static std::string GetTimeFormatD(TimeSpan time);  // starts with the days
  static std::string GetDoubleChar(float value);
  static std::string GetThreefoldChar(float value);
  static std::string FormatPrice(int price);  // 105 becomes "1.05"

  // Stored timestamps are in seconds, those of tournaments in milliseconds.
  static double GetUnixTimestamp(const DateTime& time);  // ignores the time's zone
  static double GetUnixTimestampMS(const DateTime& time);
  static DateTime GetDateTime(double seconds);         // UTC
  static DateTime GetDateTimeMS(double milliseconds);  // local

  static float ClampAngle(float ang, float min, float max);  // first adds or subtracts 360 at most once
  static float AngleAroundAxis(Vec3 dirA, Vec3 dirB, Vec3 axis);
  static float GetDistance(Vec3 posA, Vec3 posB) { return Distance(posA, posB); }
  static Vec3 CorrectForceSize(Vec3 force);
  static int CalcAttackRatio(int bpc, float fr, float rt, float d);

  // The match.
  static kv_GameManager* GetGameManager();  // searches the scene's roots if none is set
  static void SetGameManager(kv_GameManager* manager);
  static ::FullscreenFX* FullscreenFX();
  static PlayerControlsController* PlayerControls();
  static bool IsTournament();  // true if the current room belongs to a tournament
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
  inline static Ref<::FullscreenFX> fullscreenFX;
  inline static Ref<PlayerControlsController> playerControls;
};
