// The console's own commands. Each gets the words of the line, its own name first, and gives the reply.
#pragma once

#include "engine/scene/find.h"

void RegisterOwnCommands();

using CommandWords = std::vector<std::string>;
using ConsoleCommand = std::string(const CommandWords& words);

// The console and the device.
ConsoleCommand CMDClear, CMDClearPrefs, CMDSetAge, CMDSystemInfo, CMDHelp, CMDShowMessageType, CMDShowFPS,
    CMDShowMemory, CMDStartAsyncLoging, CMDEnableStackTrace, CMDCleanCache, CMDLocalizationEnable;

// The local player, the bots and the rooms.
ConsoleCommand CMDPlayerKillSelf, CMDPlayerImmortal, CMDPlayerMortal, CMDAIEnable, CMDAIAdd, CMDAISpawn,
    CMDAISpawnMorkin, CMDShowRoomName, CMDRoundTime, CMDShowRoomsCount, CMDChangeRegion;

// The account.
ConsoleCommand CMDAddBoost, CMDSetTutorialCompletedFlag, CMDSetTutorialUICompletedFlag, CMDSetMaxLevel,
    CMDShowAd, CMDShowBotCoef;

// The picture.
ConsoleCommand CMDPostFx, CMDShadow, CMDNearShadow, CMDMipMaps, CMDMiniMap, CMDRain, CMDGrass, CMDSun, CMDFog,
    CMDSetQuality, CMDScreenResolution, CMDPixelCount, CMDOc, CMDGui, CMDLod, CMDLODG, CMDRoot,
    CMDSetSimpleMinimapItem, CMDParticleOff;

// The scene and what stands in it.
ConsoleCommand CMDLoadScene, CMDFindMe, CMDBakeSkinnedMesh;

// --- for those who write commands ---

std::optional<int> NumberIn(const CommandWords& words);  // the first word behind the name
// The label, and behind it what is said of the number; without a number, how the command is used.
std::string WithNumber(const CommandWords& words, const std::string& label, const std::string& usage,
                       const std::function<std::string(int)>& run);

// The scene's own. Where it has none, using it ends the command with a log line.
template <class T>
Ref<T> Wanted() {
  return Find<T>();
}
