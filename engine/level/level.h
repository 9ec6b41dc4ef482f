// The contents of a level file, content/levels/*.json. The README there explains how to make a level.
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

// Identifies an entry of the file in log lines.
struct LevelEntry {
  std::string_view list;
  std::size_t number = 0;
};

// What a block is made of: its material is what players see, its tag decides how it sounds.
struct LevelSurface {
  std::string material, tag;
  FIELDS(LevelSurface, material, tag)
};

// Repeats an entry several times.
struct LevelRow {
  int times = 1;
  Vec3 by{0};  // the distance from one to the next
  FIELDS(LevelRow, times, by)
};

// The lowest picture quality at which something is shown. Players mustn't be able to hide behind it, unless
// it is Always.
enum class LevelDetail { Always, Low, Normal, Medium };

// A box that players see, that blocks them, and on which they can walk.
struct LevelBlock : LevelEntry {
  std::string name = "Block", surface, tag, material, layer = "Default";
  Vec3 at{0}, size{1}, turn{0};  // centre, metres, Euler angles
  std::optional<Vec3> foot;      // the middle of the bottom; replaces `at`
  int area = 0;                  // navigation area, 0 to 15; -1: nobody walks on it
  bool visible = true;
  bool castsOnly = false;  // only hit by ray casts: blocks nothing, and isn't ground
  LevelDetail detail = LevelDetail::Always;
  std::optional<LevelRow> repeat;
  FIELDS(LevelBlock, name, surface, tag, material, layer, at, size, turn, foot, area, visible, castsOnly,
         detail, repeat)
};

// Walls, stairs and ramps are converted to blocks. `from` and `to` are the middles of their two ends.
struct LevelGap {
  float at = 0;  // metres from the start of the wall to the middle of the gap
  float width = 1.6f, height = 2.4f, sill = 0;
  FIELDS(LevelGap, at, width, height, sill)
};
struct LevelWall : LevelEntry {
  std::string name = "Wall", surface;
  // At the wall's foot. The wall is longer by half its thickness at both ends, so that corners are closed.
  Vec3 from{0}, to{0};
  float height = 3, thick = 0.4f;
  int area = -1;               // the navigation area on its top
  std::string cap;             // the surface of a coping on its top; empty: none
  std::vector<LevelGap> gaps;  // doors and windows, in order
  FIELDS(LevelWall, name, surface, from, to, height, thick, area, cap, gaps)
};
struct LevelStairs : LevelEntry {
  std::string name = "Stair", surface;
  Vec3 from{0}, to{0};  // `from` is in front of the lowest step, `to` is as high as the last one
  float width = 2;
  int area = 0;
  FIELDS(LevelStairs, name, surface, from, to, width, area)
};
struct LevelRamp : LevelEntry {
  std::string name = "Ramp", surface;
  Vec3 from{0}, to{0};  // on the surface where players walk
  float width = 2, thick = 0.2f;
  int area = 0;
  FIELDS(LevelRamp, name, surface, from, to, width, thick, area)
};

struct LevelSpawn : LevelEntry {
  std::string team;
  Vec3 at{0};  // the pivot of a player's avatar, 0.95 m above the ground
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
  LevelDetail detail = LevelDetail::Always;
  std::optional<LevelRow> repeat{};
};
void from_json(const Json& in, LevelObject& object);

struct LevelLamp : LevelEntry {
  Vec3 at{0};
  Color colour;
  float intensity = 1, range = 8;  // metres
  std::optional<LevelRow> repeat;
  FIELDS(LevelLamp, at, colour, intensity, range, repeat)
};

// Kills players who stay inside for this many seconds.
struct LevelDeathZone : LevelEntry {
  Vec3 at{0}, size{1};
  int seconds = 5;
  FIELDS(LevelDeathZone, at, size, seconds)
};

// Sounds that are played from time to time at the edge of an area.
struct LevelClip {
  std::string clip;  // a resource
  int roll = 50;     // how likely it is to be chosen, 0 to 100
  FIELDS(LevelClip, clip, roll)
};
struct LevelAmbience : LevelEntry {
  Vec3 at{0}, size{100, 10, 100};
  float wait = 10;  // approximate seconds between sounds
  std::vector<LevelClip> clips;
  FIELDS(LevelAmbience, at, size, wait, clips)
};
struct LevelMusic {
  std::string clip, monsters;  // resources; `monsters` is for the monster mode
  float volume = 0.3f;
  FIELDS(LevelMusic, clip, monsters, volume)
};

// The weather at the height of a storm. In good weather, the level's LevelAir applies.
struct LevelWeather {
  std::string falls = "Effects/Rain", sound = "Sounds/Ambience/rain_loop";
  std::vector<std::string> outbursts{"Sounds/Ambience/thunder_1", "Sounds/Ambience/thunder_2"};
  int drops = 500;
  bool splashes = true;  // players' steps make splashes
  LevelFog fog;
  Color sky, sun, ambient, ground;  // `ambient` and `ground`: the ambient light from above and from below
  float sunIntensity = 0.5f;
  FIELDS(LevelWeather, falls, sound, outbursts, drops, splashes, fog, sky, sun, ambient, ground, sunIntensity)
};

// A place with a good view of the level. Players see the first one before they start to play.
struct LevelView : LevelEntry {
  Vec3 from{18, 14, -18}, to{0};
  FIELDS(LevelView, from, to)
};

struct Level {
  LevelAir air;
  std::vector<LevelBlock> blocks;  // including those of walls, stairs and ramps
  std::vector<LevelSpawn> spawns;
  OrderedMap<std::string, std::vector<Vec3>> paths;
  std::vector<LevelLink> links;
  std::vector<LevelObject> objects;
  std::vector<LevelLamp> lamps;
  std::vector<LevelDeathZone> deathZones;
  std::vector<LevelAmbience> ambience;
  std::optional<LevelMusic> music;
  std::optional<LevelWeather> weather;
  std::vector<LevelView> views;
  int faults = 0;  // how many errors were logged; entries with errors are left out
};

// Logs an error, such as "levels/yard: blocks[3] is left out: there is no surface brick", and counts it.
void LogLeftOut(Level& level, const std::string& origin, const LevelEntry& entry, std::string_view reason);

// Invalid entries are left out and logged with their list and index. If the text isn't valid JSON, logs one
// error and returns an empty level.
Level ReadLevel(std::string_view text, const std::string& origin);
