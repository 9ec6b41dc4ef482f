// How much this device draws, and what the player wants of it.
#pragma once

#include "game/framework/core/singletons.h"
#include "game/scene/quality_templates.h"

class Camera;
class QualityTemplateBase;
class SceneController;

class QualityController : public DontDestroyMonoSingleton<QualityController> {
 public:
  const QualityTemplate& GetDevicePerforms() const { return _curDevicePerforms; }
  bool UseDecal() const { return _curDevicePerforms.DecalSupport != 0; }
  bool GetUseLight() const { return _curDevicePerforms.LightPassSupport == 1; }
  float ParticleVFXLimit() const {  // the share of all particles, 0 to 1
    return static_cast<float>(_curDevicePerforms.ParticleVFXLimit) * 0.25f;
  }

  // The player's choices; they are stored.
  std::uint8_t DeviceQualitySettings();  // 0: by the device
  void SetDeviceQualitySettings(std::uint8_t choice);
  bool UseGlobalBlood() const { return useGlobalBlood; }
  void SetUseGlobalBlood(bool use);
  bool UseGlobalPostFx() const { return useGlobalPostFx; }
  void SetUseGlobalPostFx(bool use);

  // What follows from the template.
  int GetFrameRate() const;  // the match's while there is a player camera, else the menu's
  void SetFrameRate();
  void SetGlobalQualitySettings();
  void SetLocalQualitySettings();  // of the current scene
  void SetShaderQuality();

  void SetCurSceneController(SceneController* controller);  // by the controller itself

 protected:
  void OnCreate() override;
  void WhenStarted() override;

 private:
  void ChooseResolution();
  int IndexTemplates() const;
  static void AllowDecals(bool allow);

  QualityTemplate _curDevicePerforms;
  std::shared_ptr<QualityTemplateBase> qualityTemplateBase;  // none: the game's files are damaged
  Ref<SceneController> curSceneController;
  Vec2 _defaultScreenResolution{0};
  bool ApplyCustomResolution = false;  // another one than the screen's is in force
  bool useGlobalBlood = true, useGlobalPostFx = false;
};

// Makes the player's camera known while it is on.
class RegistrationPlayerCamera : public Component {
 public:
  Ref<Camera> MeinCamera;

 protected:
  void WhenEnabled() override;
  void WhenDisabled() override;
};
