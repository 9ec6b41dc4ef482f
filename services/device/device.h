// Information about the device that the game runs on.
#pragma once

#include "engine/base/ordered_map.h"

enum class Platform { Android, IPhone, MacOS, Windows, Linux };

// Starts with the values of a plain device, so that tests get the same ones everywhere.
struct DeviceFacts {
  Platform platform = Platform::Android;  // on every machine, because the game was made for Android
  bool debugBuild = false;
  std::string language = "en", country = "US", languageName = "English";
  std::string model = "Desktop", name = "Desktop", operatingSystem = "Linux";
  std::string processor = "Unknown";
  int processorCount = 4, processorMegahertz = 2000;
  int memoryMegabytes = 4096, graphicsMegabytes = 1024;
  float dotsPerInch = 96;
  bool networkReachable = true;
};

namespace Device {

const DeviceFacts& Facts();
void SetFacts(DeviceFacts facts);
void ReadMachine();       // reads the real values; called once by the program
void LackGraphicsCard();  // for machines that render on the processor: selects their quality template
std::string UniqueId();   // of this installation: a secret, because it signs the player in

// Details of the machine under the platform's own names: "deviceModel", "graphicsMemorySize",
// "supportsShadows" ... The window adds those it knows.
OrderedMap<std::string, std::string> SystemInformation();
void SetSystemInformation(const std::string& name, const std::string& value);

}
