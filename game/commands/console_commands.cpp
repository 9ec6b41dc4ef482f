/*
 * Ties the names typed into the console to the functions that carry them out. The table holds a
 * row for each name, and RegisterOwnCommands hands the rows to the Console, which has to happen
 * before a command can be typed. A command gets the typed words and returns its answer as text.
 * NumberIn and WithNumber are shared by commands that take a number, so that they read it and
 * explain their usage in the same way.
 */
#include "game/commands/console_commands.h"

#include "engine/base/text.h"
#include "game/framework/console/console.h"

namespace {

// A row of the table. A second spelling is a row of its own: "oc" and "Oc" both run CMDOc.
struct Entry {
  // Both are plain text, so swapping them in a row would still compile and register the help as
  // the name. The order must also match the unpacking in RegisterOwnCommands.
  const char *name, *help;
  ConsoleCommand* run;
};
// "?" lists them in this order.
constexpr Entry kCommands[] = {
    {"clear", "Clear All Log", CMDClear},
    {"clearPrefs", "Clear All Prefs", CMDClearPrefs},
    {"age", "Set age for Analytics", CMDSetAge},
    {"sys", "Show System Info", CMDSystemInfo},
    {"?", "Show All CMD", CMDHelp},
    {":", "Control Show Log Type (-1:all,0:normal,1:warn,2:error,3:system,4:input,5:output,6:norvellog)",
     CMDShowMessageType},
    {"fps", "Fps Conrtol", CMDShowFPS},
    {"mem", "Memory Detail Show", CMDShowMemory},
    {"log", "Start Asyn Loging", CMDStartAsyncLoging},
    {"stack", "Stack", CMDEnableStackTrace},
    {"clean_cache", "Clean Asset Bundles Cache", CMDCleanCache},
    {"PlayerKillSelf", "Killing current player", CMDPlayerKillSelf},
    {"PlayerImmortal", "Immortality for current player", CMDPlayerImmortal},
    {"PlayerMortal", "Remove immortality for current player", CMDPlayerMortal},
    {"AIEnable", "Enable / Disable bots", CMDAIEnable},
    {"AIAdd", "Add bots", CMDAIAdd},
    {"AISpawn", "Spawn bots", CMDAISpawn},
    {"AISpawnMorkin", "Spawn morkin bot", CMDAISpawnMorkin},
    {"AddBoost", "Add boost", CMDAddBoost},
    {"showrn", "Show/Hide room name field", CMDShowRoomName},
    {"round_time", "set Round Time", CMDRoundTime},
    {"postFx", "Post Fx", CMDPostFx},
    {"shadow", "Shadow Distance", CMDShadow},
    {"nshadow", "Shadow Near", CMDNearShadow},
    {"mmLevel", "MipMaps Levels", CMDMipMaps},
    {"tutor", "Set Tutorial Completed flag", CMDSetTutorialCompletedFlag},
    {"tutorUI", "Set Tutorial Completed flag", CMDSetTutorialUICompletedFlag},
    {"maxLevel", "Set max level and add much golds and credits", CMDSetMaxLevel},
    {"showAd", "Set Type Ad", CMDShowAd},
    {"mm", "test Mini Map render", CMDMiniMap},
    {"rain", "test Rain Start", CMDRain},
    {"grass", "grass", CMDGrass},
    {"sun", "sun off/on", CMDSun},
    {"fog", "fog off/on", CMDFog},
    {"q", "Set Quality", CMDSetQuality},
    {"screenRes", "Set Screen Resolution", CMDScreenResolution},
    {"pixelCount", "Set pixelCount", CMDPixelCount},
    {"sloadScene", "Set indedx scene", CMDLoadScene},
    {"sloadscene", "Set indedx scene", CMDLoadScene},
    {"SLoadScene", "Set indedx scene", CMDLoadScene},
    {"loadScene", "Set indedx scene", CMDLoadScene},
    {"loadscene", "Set indedx scene", CMDLoadScene},
    {"LoadScene", "Set indedx scene", CMDLoadScene},
    {"oc", "Set Occlusion", CMDOc},
    {"Oc", "Set Occlusion", CMDOc},
    {"Gui", "Gui Off", CMDGui},
    {"gui", "Gui Off", CMDGui},
    {"botCoef", "Show Bot Dmg Coef", CMDShowBotCoef},
    {"rms", "Show total rooms count/Показать текущее количество комнат игры", CMDShowRoomsCount},
    {"lod", "Set Global Lod", CMDLod},
    {"lodG", "Cross-fade of detail groups ON/OFF", CMDLODG},
    {"bake", "BakeSkinnedMesh", CMDBakeSkinnedMesh},
    {"root", "root motion ON/OFF", CMDRoot},
    {"findMe", "bot find ON/OFF", CMDFindMe},
    {"p", "Particle Off", CMDParticleOff},
    {"P", "Particle Off", CMDParticleOff},
    {"chReg", "Set region", CMDChangeRegion},
    {"smplmm", "Set simple minimap item", CMDSetSimpleMinimapItem},
    {"localization", "Enable / Disable localization", CMDLocalizationEnable},
};

}

// RegisterCommand wants the function before the help, unlike the rows.
void RegisterOwnCommands() {
  for (const auto& [name, help, run] : kCommands) Console::RegisterCommand(name, run, help);
}

// The first word is the command itself, so the number is the second: "tutor 1" gives 1, while
// "tutor" alone gives none.
std::optional<int> NumberIn(const CommandWords& words) {
  return words.size() > 1 ? ToInt(words[1]) : std::nullopt;
}

// The label stands before either answer. The function runs at most once and before the return, so
// a lambda may refer to the caller's locals.
std::string WithNumber(const CommandWords& words, const std::string& label, const std::string& usage,
                       const std::function<std::string(int)>& run) {
  const auto number = NumberIn(words);
  // Tests whether there is a number, not its value, so "tutor 0" runs with 0 and doesn't bring up
  // the usage.
  return label + (number ? run(*number) : usage);
}
