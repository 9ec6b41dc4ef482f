// What the game may ask about the device that it runs on.
#pragma once

#include "engine/base/ordered_map.h"

enum class Platform { Android, IPhone, MacOS, Windows, Linux };

// At first those of a plain device, so that tests see the same ones everywhere.
struct DeviceFacts {
  Platform platform = Platform::Android;  // whatever the machine: the game was made for it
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
void ReadMachine();       // asks the machine; the program does it once
void LackGraphicsCard();  // the processor draws: a model of its own, with its own quality template
std::string UniqueId();   // of this installation: a secret, since it signs the player in

// What the platform tells about the machine, under its own names: "deviceModel", "graphicsMemorySize",
// "supportsShadows" ... The window puts in what it knows.
OrderedMap<std::string, std::string> SystemInformation();
void SetSystemInformation(const std::string& name, const std::string& value);

}
