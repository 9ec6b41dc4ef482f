// Commands for developers. Each gets the words of the line, starting with its own name, and returns the
// reply.
#pragma once

#include "engine/scene/find.h"

void RegisterOwnCommands();  // all commands in this file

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

// The scene and its objects.
ConsoleCommand CMDLoadScene, CMDFindMe, CMDBakeSkinnedMesh;

// --- helpers for writing commands ---

std::optional<int> NumberIn(const CommandWords& words);  // the first argument, if it is a number
// Returns the label, followed by the result of `run`, or by the usage text if there is no number.
std::string WithNumber(const CommandWords& words, const std::string& label, const std::string& usage,
                       const std::function<std::string(int)>& run);

// The scene's component of this type. If there is none, using the result aborts the command and logs an
// error.
template <class T>
Ref<T> Wanted() {
  return Find<T>();
}
