/*
 * Turns a quality template and the player's saved choices into engine settings. OnCreate loads the
 * templates and applies the saved choice through SetDeviceQualitySettings, which picks a template,
 * saves the choice, then sets the global settings and finally those of the current scene. A scene
 * controller announces itself through SetCurSceneController and later reads the template from
 * here. Without templates, a default QualityTemplate is used, so the other methods still work.
 */
#include "game/framework/scene/quality_controller.h"

#include "engine/picture/camera.h"
#include "engine/picture/quality.h"
#include "engine/storage/settings.h"
#include "engine/ui/canvas.h"
#include "game/framework/core/app_controller.h"
#include "game/framework/platform/platform_util.h"
#include "game/framework/scene/quality_template_base.h"
#include "game/framework/scene/scene_controller.h"

namespace {

constexpr const char* kQuality = "SettingsDeviceQuality";
constexpr const char* kBlood = "SettingsBlood";
constexpr const char* kPostFx = "SettingsPostFx";

constexpr int kShadersWithShadows = 250, kPoorestShaders = 150;
constexpr int kSlowProcessor = 2000;  // megahertz; slower processors can't draw shadows fast enough
constexpr int kSmallMemory = 256;     // megabytes of graphics memory
constexpr float kFineScreen = 400;    // dots per inch
constexpr float kDetailBias = 1.5f;

}

void QualityController::OnCreate() {
  // Read before any template is applied, because ChooseResolution may change the resolution and
  // later halves this original size.
  _defaultScreenResolution = Screen::Size();
  Quality::Shared().graphicsTier = 1;
  qualityTemplateBase = QualityTemplateBase::Load();
  if (!qualityTemplateBase)
    PlatformUtil::ShowAlert("", "The game files have been corrupted or not fully downloaded.");
  SetDeviceQualitySettings(static_cast<std::uint8_t>(Settings::GetInt(kQuality)));
}

void QualityController::WhenStarted() {
  SetUseGlobalBlood(Settings::GetInt(kBlood, 1) == 1);
  SetUseGlobalPostFx(Settings::GetInt(kPostFx) == 1);
}

// 0 means that the device decides, or that there are no templates; the checks for weak devices
// below rely on this.
int QualityController::IndexTemplates() const {
  return qualityTemplateBase ? qualityTemplateBase->GetIndexTemplates() : 0;
}

std::uint8_t QualityController::DeviceQualitySettings() {
  // The index is negative if a choice is saved but no template has been picked yet. Choosing 0
  // saves that choice, so the second call to IndexTemplates returns 0.
  if (IndexTemplates() < 0) {
    Log::Error("GetIndexTemplates < 0)");
    SetDeviceQualitySettings(0);
  }
  return static_cast<std::uint8_t>(IndexTemplates());
}

void QualityController::SetDeviceQualitySettings(std::uint8_t choice) {
  if (!qualityTemplateBase) {
    _curDevicePerforms = {};
  } else {
    _curDevicePerforms = choice != 0 ? qualityTemplateBase->GetCurQualityTemplat(choice)
                                     : qualityTemplateBase->GetQualityTemplat();
  }
  // Must be saved before the settings are applied, because IndexTemplates reads the saved choice.
  // On a change from 3 to 0, the checks for slow processors and fine screens would otherwise still
  // see a player's choice.
  Settings::SetInt(kQuality, choice);
  // Comes before the local settings, because the scene copies the shadow distance that is set
  // here.
  SetGlobalQualitySettings();
  SetLocalQualitySettings();
}

void QualityController::AllowDecals(bool allow) {
  Quality::Shared().SetKeyword("DECAL_ON", allow);
  Quality::Shared().SetKeyword("DECAL_OFF", !allow);
}

void QualityController::SetUseGlobalBlood(bool use) {
  useGlobalBlood = use;
  Settings::SetInt(kBlood, use);
  // If the template has no decals, the choice is only saved, and SetShaderQuality keeps them off.
  if (UseDecal()) AllowDecals(use);
}

void QualityController::SetUseGlobalPostFx(bool use) {
  useGlobalPostFx = use;
  Settings::SetInt(kPostFx, use);
  // Without a scene the choice is only stored; the next scene reads it when it applies its own
  // settings.
  if (!curSceneController) return;
  use ? curSceneController->PostFxEnable() : curSceneController->PostFxDisable();
}

int QualityController::GetFrameRate() const {
  const bool isInMatch = curSceneController && curSceneController->SceneType == SceneType::GAME;
  return static_cast<int>(isInMatch ? _curDevicePerforms.TargetFrameRateBattle
                                    : _curDevicePerforms.TargetFrameRateMenu);
}

void QualityController::SetFrameRate() {
  Quality::Shared().frameRate = GetFrameRate();
}

void QualityController::SetGlobalQualitySettings() {
  const QualityTemplate& wanted = _curDevicePerforms;
  Quality& quality = Quality::Shared();
  SetFrameRate();
  quality.anisotropic = static_cast<Quality::Anisotropic>(std::clamp(wanted.AnisotropicFilter, 0, 2));
  quality.pixelLights = wanted.PixelLightCount;
  quality.shadowResolution = wanted.ShadowRes;

  const bool simpleShaders = static_cast<int>(wanted.ShadersQuality) < kShadersWithShadows;
  // Only counts if the device decides: a player who picks a template keeps its shadows even on a
  // slow processor.
  const bool slowDevice = IndexTemplates() == 0 && ProcessorMegahertz() < kSlowProcessor;
  const bool shadows = wanted.ShadowDistance > 0 && !simpleShaders && !slowDevice;
  quality.shadows = shadows ? Quality::Shadows::HardOnly : Quality::Shadows::Off;
  // Set to 0 along with the shadows, so that the scene, which copies this value, doesn't go by the
  // template's distance.
  quality.shadowDistance = shadows ? wanted.ShadowDistance : 0;

  quality.textureLimit = quality.graphicsMemory < kSmallMemory ? 1 : 0;
  ChooseResolution();
  SetShaderQuality();
  quality.detailBias = wanted.LodBias + kDetailBias;
  if (AppController::IsAlive()) AppController::Instance()->ResetCanvasBounds();
}

// Uses the template's resolution if it has one. Otherwise, weak devices with very fine pixels use half the
// screen's.
void QualityController::ChooseResolution() {
  Quality& quality = Quality::Shared();
  const auto set = [&](Vec2 size) {
    quality.SetResolution(static_cast<int>(size.x), static_cast<int>(size.y));
    ApplyCustomResolution = true;
  };
  const Vec2 forced = _curDevicePerforms.OverrideScreenResolution;
  if (forced != Vec2(0)) return set(forced);
  // Undoes an earlier custom resolution, so that a template without one doesn't inherit it. If
  // none was set, the engine isn't touched.
  if (std::exchange(ApplyCustomResolution, false)) quality.FollowScreen();
  // Applies to the device's own choice (0) and to template 1. A screen of 2960 x 1440 at 500 dots
  // per inch is drawn at 1480 x 720, also after repeated calls, because the original size is
  // halved.
  if (quality.screenDensity > kFineScreen && IndexTemplates() <= 1) set(_defaultScreenResolution / 2.0f);
}

void QualityController::SetShaderQuality() {
  if (!UseDecal()) {
    AllowDecals(false);
  } else if (useGlobalBlood) {
    AllowDecals(true);
  }
  // Raises LOD100 to 150. SetVariantShader gets the raised value too, so it looks for the
  // collections listed for 150.
  const int lod = std::max(static_cast<int>(_curDevicePerforms.ShadersQuality), kPoorestShaders);
  Quality::Shared().shaderLevel = lod;
  if (qualityTemplateBase) qualityTemplateBase->SetVariantShader(lod);
}

void QualityController::SetLocalQualitySettings() {
  if (curSceneController) curSceneController->SetSceneQualitySettings();
}

void QualityController::SetCurSceneController(SceneController* controller) {
  curSceneController = controller;
  // The rate depends on the type of the scene, so each new controller needs it set again.
  SetFrameRate();
}

void RegistrationPlayerCamera::WhenEnabled() {
  AppController::Instance()->SetPlayerCamera(MeinCamera.Get());
}

void RegistrationPlayerCamera::WhenDisabled() {
  // With no camera registered, SceneController::View falls back to the main camera.
  if (AppController::IsAlive()) AppController::Instance()->SetPlayerCamera(nullptr);
}
