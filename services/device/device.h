// What the game may ask about the device that it runs on.
#pragma once

enum class Platform { Android, IPhone, MacOS, Windows, Linux };

struct DeviceFacts {
  Platform platform = Platform::Android;  // whatever the machine: the game was made for it
  bool debugBuild = false;
  std::string packageId;
  std::string language, country, languageName;  // "en", "US", "English"
  std::string model, name, operatingSystem;
  std::string processor;
  int processorCount = 1, processorMegahertz = 0;
  int memoryMegabytes = 0, graphicsMegabytes = 0;
  float dotsPerInch = 96;
  bool networkReachable = true;
};

namespace Device {

const DeviceFacts& Facts();
void SetFacts(DeviceFacts facts);  // the window knows more; tests pretend
std::string UniqueId();            // of this installation; the same at each start

// All facts about the machine, under the names that the platform gives them: "deviceModel",
// "graphicsMemorySize", "supportsShadows" ...
std::vector<std::pair<std::string, std::string>> SystemInformation();
void SetSystemInformation(const std::string& name, const std::string& value);  // the window adds its own

inline bool CanRecordScreen() {
  return false;
}  // nor broadcast it

}
