// The records of a level file: content/levels/*.json.
#pragma once

#include "engine/base/json.h"

struct LevelFog {
  Color colour{0.5f, 0.5f, 0.5f};
  float density = 0;
  FIELDS(LevelFog, colour, density)
};
struct LevelSun {
  Vec3 turn{50, -30, 0};  // Euler angles
  Color colour;
  float intensity = 1;
  FIELDS(LevelSun, turn, colour, intensity)
};
struct LevelAir {
  std::optional<LevelFog> fog;
  Color ambient{0.5f, 0.5f, 0.5f};
  std::optional<LevelSun> sun;
  FIELDS(LevelAir, fog, ambient, sun)
};

// Where an entry stands in its list of the file, for log lines about it.
struct LevelEntry {
  std::size_t number = 0;
};

// A box, which is picture, obstacle and ground in one.
struct LevelBlock : LevelEntry {
  std::string name = "Block", tag, material, layer = "Default";
  Vec3 at{0}, size{1}, turn{0};  // centre, metres, Euler angles
  int area = 0;                  // 0 to 15; -1: nobody walks on it
  bool visible = true;
  bool castsOnly = false;  // blocks nothing, and is no ground
  FIELDS(LevelBlock, name, tag, material, layer, at, size, turn, area, visible, castsOnly)
};
struct LevelSpawn : LevelEntry {
  std::string team;
  Vec3 at{0};  // an avatar's pivot, 0.95 above the ground
  float yaw = 0;
  FIELDS(LevelSpawn, team, at, yaw)
};
struct LevelLink : LevelEntry {
  Vec3 from{0}, to{0};
  bool bothWays = false;
  FIELDS(LevelLink, from, to, bothWays)
};
struct LevelObject : LevelEntry {
  std::string templatePath, name;  // "template" in the file
  Vec3 at{0};
  float yaw = 0;
};
void from_json(const Json& in, LevelObject& object);

struct Level {
  LevelAir air;
  std::vector<LevelBlock> blocks;
  std::vector<LevelSpawn> spawns;
  OrderedMap<std::string, std::vector<Vec3>> paths;
  std::vector<LevelLink> links;
  std::vector<LevelObject> objects;
};

// "levels/yard: blocks[3] is left out: " and the reason, as an error.
void LogLeftOut(const std::string& origin, std::string_view list, std::size_t number,
                std::string_view reason);

// A wrong entry is left out and logged with its list and number; a text that can't be read gives an empty
// level and one error.
Level ReadLevel(std::string_view text, const std::string& origin);
