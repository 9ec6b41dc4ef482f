/*
 * Gathers facts about the machine from the environment, the system's files and system calls, and
 * offers them both as DeviceFacts and as a table of texts. Two statics hold the state: the facts,
 * which ReadMachine changes in place, and the entries from SetSystemInformation. SystemInformation
 * builds a new table from both at each call, so a table fetched earlier doesn't show later
 * changes.
 */
#include "services/device/device.h"

#include <sys/utsname.h>
#include <unistd.h>

#include <fstream>
#include <thread>

#include "engine/base/ordered_map.h"
#include "engine/base/text.h"
#include "engine/storage/crypto.h"
#include "engine/storage/secrets.h"

namespace {

// The facts are created by the first call, so they can be used even while other statics are being
// initialized.
DeviceFacts& Current() {
  static DeviceFacts facts;
  return facts;
}
OrderedMap<std::string, std::string>& Added() {
  static OrderedMap<std::string, std::string> added;
  return added;
}

std::string LanguageName(const std::string& code) {
  static const OrderedMap<std::string, std::string> names{
      {"ar", "Arabic"}, {"de", "German"},     {"en", "English"},    {"es", "Spanish"},
      {"fr", "French"}, {"id", "Indonesian"}, {"it", "Italian"},    {"ja", "Japanese"},
      {"ko", "Korean"}, {"pl", "Polish"},     {"pt", "Portuguese"}, {"ru", "Russian"},
      {"th", "Thai"},   {"tr", "Turkish"},    {"vi", "Vietnamese"}, {"zh", "Chinese"}};
  return names.Get(code, "Unknown");
}

// Reads values like "de_DE.UTF-8". "C" and "POSIX" contain no language.
void ReadLanguage(DeviceFacts& facts) {
  // The first variable with a usable value wins. With LC_ALL=C and LANG=de_DE.UTF-8, the first is
  // skipped and the result is "de" and "DE".
  for (const char* variable : {"LC_ALL", "LC_MESSAGES", "LANG"}) {
    const char* value = std::getenv(variable);
    const std::string_view text = value ? value : "";
    // Guarantees that both substr calls below find their two letters. A three-letter language such
    // as "fil_PH" has its underscore one place later and is skipped too, so the facts keep their
    // earlier language.
    if (text.size() < 5 || text[2] != '_') continue;
    facts.language = text.substr(0, 2);
    facts.country = text.substr(3, 2);
    facts.languageName = LanguageName(facts.language);
    return;
  }
}

// Reads "model name : ..." and "cpu MHz : ..." of the first processor.
void ReadProcessor(DeviceFacts& facts) {
  // hardware_concurrency returns 0 if it can't tell.
  facts.processorCount = std::max(1, static_cast<int>(std::thread::hardware_concurrency()));
  facts.processorMegahertz = 0;  // unless the system reports it
  std::ifstream file("/proc/cpuinfo");
  // An empty line ends the first processor's block, so the others aren't read.
  for (std::string line; std::getline(file, line) && !line.empty();) {
    const auto colon = line.find(':');
    if (colon == line.npos) continue;
    const std::string value = Trim(std::string_view(line).substr(colon + 1));
    if (line.starts_with("model name")) facts.processor = value;
    if (line.starts_with("cpu MHz")) facts.processorMegahertz = static_cast<int>(ToDouble(value).value_or(0));
  }
  // An idle processor runs below its highest speed.
  std::ifstream highest("/sys/devices/system/cpu/cpu0/cpufreq/cpuinfo_max_freq");
  // The file contains kilohertz: 4200000 gives 4200, which replaces an idle speed of 800. Without
  // the file, reading fails and the speed from above remains.
  if (int kilohertz = 0; highest >> kilohertz)
    facts.processorMegahertz = std::max(facts.processorMegahertz, kilohertz / 1000);
}

}

const DeviceFacts& Device::Facts() {
  return Current();
}
// Replaces every fact, including what ReadMachine and LackGraphicsCard have set before.
void Device::SetFacts(DeviceFacts facts) {
  Current() = std::move(facts);
}

// ReadMachine leaves the model alone, so these two can be called in either order.
void Device::LackGraphicsCard() {
  Current().model = "Desktop without graphics card";  // as named in content/QualityTemplates.json
}

void Device::ReadMachine() {
  DeviceFacts& facts = Current();
  ReadLanguage(facts);
  ReadProcessor(facts);
  // Dividing before multiplying keeps the intermediate product small. For 4194304 pages of 4096
  // bytes: 4096 * 4096 / 1024 = 16384 megabytes.
  facts.memoryMegabytes = static_cast<int>(sysconf(_SC_PHYS_PAGES) / 1024 * sysconf(_SC_PAGESIZE) / 1024);
  if (utsname system; uname(&system) == 0) {
    facts.operatingSystem = std::string(system.sysname) + " " + system.release;
    facts.name = system.nodename;
  }
}

// The first call creates the id and stores it under this name; later calls read it back. Under
// another name, an existing installation would get a new id.
std::string Device::UniqueId() {
  constexpr const char* name = "device";
  std::string id = Secrets::Get(name);
  if (id.empty()) Secrets::Set(name, id = Crypto::RandomToken());
  return id;
}

OrderedMap<std::string, std::string> Device::SystemInformation() {
  const DeviceFacts& facts = Facts();
  OrderedMap<std::string, std::string> all{
      {"deviceModel", facts.model},
      {"deviceName", facts.name},
      {"deviceType", "Desktop"},
      {"deviceUniqueIdentifier", Crypto::Sha256Hex(UniqueId())},  // the id itself is a secret
      {"graphicsDeviceID", "0"},
      {"graphicsDeviceName", ""},
      {"graphicsDeviceVendor", ""},
      {"graphicsDeviceVendorID", "0"},
      {"graphicsDeviceVersion", ""},
      {"graphicsMemorySize", ToText(facts.graphicsMegabytes)},
      {"graphicsShaderLevel", "0"},
      {"operatingSystem", facts.operatingSystem},
      {"processorCount", ToText(facts.processorCount)},
      {"processorType", facts.processor},
      {"supportedRenderTargetCount", "1"}};
  // These stay "false" unless SetSystemInformation has been given another value under the full
  // name, such as "supportsShadows".
  for (const char* feature : {"3DTextures", "Accelerometer", "ComputeShaders", "Gyroscope", "ImageEffects",
                              "Instancing", "LocationService", "RenderTextures", "Shadows", "Vibration"})
    all.Set(std::string("supports") + feature, ToText(false));
  all.Set("systemMemorySize", ToText(facts.memoryMegabytes));
  // Comes last, so that added entries take precedence over the values above.
  for (const auto& [name, value] : Added()) all.Set(name, value);
  return all;
}
void Device::SetSystemInformation(const std::string& name, const std::string& value) {
  Added().Set(name, value);
}
