/*
 * Loads the quality templates and finds the one that suits the device or the player's choice.
 * GetQualityTemplat tries the device's model first and its processor's frequency last; except for
 * a custom template, it ends in GetCurQualityTemplat, which looks up an index and remembers it.
 * GetIndexTemplates reports that index only while the saved setting holds a player's choice, so
 * callers must save the setting before they rely on it.
 */
#include "game/framework/scene/quality_template_base.h"

#include "engine/base/text.h"
#include "engine/picture/quality.h"
#include "engine/storage/json_kind.h"
#include "engine/storage/settings.h"
#include "services/device/device.h"

namespace {

// Lies above the highest step of both lists below, so a processor of unknown frequency gets class
// 5.
constexpr int kUntoldMegahertz = 2700;

// The processor's class: 1, and 1 more for each of these frequencies that it reaches.
std::uint8_t ClassOf(const std::array<int, 4>& steps) {
  // 2000 MHz reaches 1451 and 1851 but not 2251, which makes class 3.
  const int megahertz = ProcessorMegahertz();
  return static_cast<std::uint8_t>(
      1 + std::count_if(steps.begin(), steps.end(), [&](int step) { return megahertz >= step; }));
}

}

int ProcessorMegahertz() {
  const int told = Device::Facts().processorMegahertz;
  return told > 0 ? told : kUntoldMegahertz;
}

std::uint8_t AndroindDevices::TemplateDefaultIndexID() {
  return templateDefaultIndexID = ClassOf({1451, 1851, 2251, 2651});
}
std::uint8_t AppleDevices::TemplateDefaultIndexID() {
  return templateDefaultIndexID = ClassOf({1401, 1801, 2201, 2601});
}

std::shared_ptr<QualityTemplateBase> QualityTemplateBase::Load() {
  auto read = Resources::ReadFile<QualityTemplateBase>("QualityTemplates");
  return read ? std::make_shared<QualityTemplateBase>(std::move(*read)) : nullptr;
}

QualityTemplate QualityTemplateBase::GetQualityTemplat() {
  const std::string& model = Device::Facts().model;
  // A custom template for exactly this model wins over the lists of models that share a default
  // template.
  for (const CustomAndroindDevice& device : AndroindDevices.CustomTemplatesForDevice) {
    if (device.DeviceModel != model) continue;
    Log::Write("CustomTemplate" + model);
    // A custom template isn't in DefaultTemplates, so it has no index of its own.
    _curIndexTemplates = 0;
    return device.CustomTemplate;
  }
  for (const DefaultAndroindDevice& device : AndroindDevices.DefaultTemplatesForDevice) {
    const auto& models = device.DeviceModelsForTemplates;
    if (std::find(models.begin(), models.end(), model) != models.end())
      return GetCurQualityTemplat(device.TemplateIndexID);
  }
  if (Device::Facts().processorMegahertz <= 0)
    Log::Write(Format("The processor's frequency is unknown: assuming {0} MHz", kUntoldMegahertz));
  return GetCurQualityTemplat(AndroindDevices.TemplateDefaultIndexID());
}

QualityTemplate QualityTemplateBase::GetCurQualityTemplat(std::uint8_t indexID) {
  // Remembered even if no template has this index; the caller then gets the default values, such
  // as 30 frames per second and no shadows.
  _curIndexTemplates = indexID;
  for (const Templates& one : DefaultTemplates) {
    if (one.indexID == indexID) return one.Template;
  }
  Log::Write("MISSING QualityTemplate");
  return {};
}

int QualityTemplateBase::GetIndexTemplates() const {
  // If the device decided, this gives 0 even though _curIndexTemplates may hold its class, such as
  // 3.
  return Settings::GetInt("SettingsDeviceQuality") != 0 ? _curIndexTemplates : 0;
}

void QualityTemplateBase::SetVariantShader(int lod) {
  Quality& quality = Quality::Shared();
  for (const std::string& collection : ShaderVariantCollectionBase) quality.WarmUp(collection);
  for (const TemplatesVariantCollection& one : ShaderVariantTemplates) {
    // The level must match exactly: collections for 200 aren't warmed up at 250.
    if (static_cast<int>(one.ShadersQuality) == lod && !one.TemplateVariantCollection.empty())
      quality.WarmUp(one.TemplateVariantCollection);
  }
}
