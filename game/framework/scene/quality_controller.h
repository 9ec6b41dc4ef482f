// The graphics quality: what the device can do, and what the player has chosen.
#pragma once

#include "game/framework/core/singletons.h"
#include "game/framework/scene/quality_templates.h"

class Camera;
class QualityTemplateBase;
class SceneController;

class QualityController : public DontDestroyMonoSingleton<QualityController> {
 public:
  const QualityTemplate& GetDevicePerforms() const { return _curDevicePerforms; }
  bool UseDecal() const { return _curDevicePerforms.DecalSupport != 0; }
  bool GetUseLight() const { return _curDevicePerforms.LightPassSupport == 1; }
  float ParticleVFXLimit() const {  // fraction of all particles, 0 to 1
    return static_cast<float>(_curDevicePerforms.ParticleVFXLimit) * 0.25f;
  }

  // The player's choices. They are saved.
  std::uint8_t DeviceQualitySettings();  // 0: depends on the device
  void SetDeviceQualitySettings(std::uint8_t choice);
  bool UseGlobalBlood() const { return useGlobalBlood; }
  void SetUseGlobalBlood(bool use);
  bool UseGlobalPostFx() const { return useGlobalPostFx; }
  void SetUseGlobalPostFx(bool use);

  // These apply the current quality template.
  int GetFrameRate() const;  // the match's rate in matches, also while the player is dead; else the menu's
  void SetFrameRate();
  void SetGlobalQualitySettings();
  void SetLocalQualitySettings();  // only affects the current scene
  void SetShaderQuality();

  void SetCurSceneController(SceneController* controller);  // called by the controller itself

 protected:
  void OnCreate() override;
  void WhenStarted() override;

 private:
  void ChooseResolution();
  int IndexTemplates() const;
  static void AllowDecals(bool allow);

  QualityTemplate _curDevicePerforms;
  std::shared_ptr<QualityTemplateBase> qualityTemplateBase;  // null if the game's files are damaged
  Ref<SceneController> curSceneController;
  Vec2 _defaultScreenResolution{0};
  bool ApplyCustomResolution = false;  // the resolution differs from the screen's
  bool useGlobalBlood = true, useGlobalPostFx = false;
};

// Registers the player's camera while enabled.
class RegistrationPlayerCamera : public Component {
 public:
  Ref<Camera> MeinCamera;

 protected:
  void WhenEnabled() override;
  void WhenDisabled() override;
};
