// The quality settings that come with the game: one template for each choice of the player and each class of
// devices.
#pragma once

#include "game/framework/scene/quality_templates.h"

struct TemplatesVariantCollection {  // shaders that are only needed at this level of detail
  ShadersQualityLOD ShadersQuality = ShadersQualityLOD::LOD150;
  std::string TemplateVariantCollection;
  FIELDS(TemplatesVariantCollection, ShadersQuality, TemplateVariantCollection)
};

struct DefaultAndroindDevice {
  std::uint8_t TemplateIndexID = 0;
  std::vector<std::string> DeviceModelsForTemplates;
  FIELDS(DefaultAndroindDevice, TemplateIndexID, DeviceModelsForTemplates)
};
struct CustomAndroindDevice {
  std::string DeviceModel;
  QualityTemplate CustomTemplate;
  FIELDS(CustomAndroindDevice, DeviceModel, CustomTemplate)
};
struct AndroindDevices {
  std::uint8_t templateDefaultIndexID = 0;
  std::vector<DefaultAndroindDevice> DefaultTemplatesForDevice;
  std::vector<CustomAndroindDevice> CustomTemplatesForDevice;
  FIELDS(AndroindDevices, templateDefaultIndexID, DefaultTemplatesForDevice, CustomTemplatesForDevice)

  std::uint8_t TemplateDefaultIndexID();  // 1 to 5, depending on the processor's frequency
};

struct DefaultAppleDevice {
  std::uint8_t TemplateIndexID = 0;
  std::vector<std::uint8_t> DevicesIndexForTemplate;
  FIELDS(DefaultAppleDevice, TemplateIndexID, DevicesIndexForTemplate)
};
struct CustomAppleDevice {
  std::uint8_t DeviceIndex = 0;
  QualityTemplate CustomTemplate;
  FIELDS(CustomAppleDevice, DeviceIndex, CustomTemplate)
};
struct AppleDevices {
  std::uint8_t templateDefaultIndexID = 0;
  std::vector<DefaultAppleDevice> DefaultTemplatesForDevice;
  std::vector<CustomAppleDevice> CustomTemplatesForDevice;
  FIELDS(AppleDevices, templateDefaultIndexID, DefaultTemplatesForDevice, CustomTemplatesForDevice)

  std::uint8_t TemplateDefaultIndexID();
};

class QualityTemplateBase {
 public:
  struct Templates {
    std::uint8_t indexID = 0;
    QualityTemplate Template;
    FIELDS(Templates, indexID, Template)
  };
  std::vector<Templates> DefaultTemplates;
  std::vector<std::string> ShaderVariantCollectionBase;  // shaders that all templates need
  std::vector<TemplatesVariantCollection> ShaderVariantTemplates;
  ::AndroindDevices AndroindDevices;
  ::AppleDevices AppleDevices;
  FIELDS(QualityTemplateBase, DefaultTemplates, ShaderVariantCollectionBase, ShaderVariantTemplates,
         AndroindDevices, AppleDevices)

  static std::shared_ptr<QualityTemplateBase> Load();  // null if content/QualityTemplates.json is damaged

  QualityTemplate GetQualityTemplat();  // the template for this device
  QualityTemplate GetCurQualityTemplat(std::uint8_t indexID);
  int GetIndexTemplates() const;  // 0 if the player leaves the choice to the device
  void SetVariantShader(int lod);

 private:
  int _curIndexTemplates = -1;
};

int ProcessorMegahertz();  // assumes a fast processor if the system doesn't tell
