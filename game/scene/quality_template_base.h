// The quality data that comes with the game: a template for each choice of the player and each class of
// devices.
#pragma once

#include "game/scene/quality_templates.h"

struct TemplatesVariantCollection {  // shaders that only this level of detail needs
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

  std::uint8_t TemplateDefaultIndexID();  // by the processor's frequency, 1 to 5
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
  std::vector<std::string> ShaderVariantCollectionBase;  // for all templates
  std::vector<TemplatesVariantCollection> ShaderVariantTemplates;
  ::AndroindDevices AndroindDevices;
  ::AppleDevices AppleDevices;
  FIELDS(QualityTemplateBase, DefaultTemplates, ShaderVariantCollectionBase, ShaderVariantTemplates,
         AndroindDevices, AppleDevices)

  static std::shared_ptr<QualityTemplateBase> Load();  // content/QualityTemplates.json, or none

  QualityTemplate GetQualityTemplat();  // the one for this device
  QualityTemplate GetCurQualityTemplat(std::uint8_t indexID);
  int GetIndexTemplates() const;  // 0 while the device decides
  void SetVariantShader(int lod);

 private:
  int _curIndexTemplates = -1;
};

int ProcessorMegahertz();  // a good one's while the system tells none
