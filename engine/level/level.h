// The records of a level file: content/levels/*.json. The README there tells how levels are made.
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

// Where an entry stands in the file, for log lines about it.
struct LevelEntry {
  std::string_view list;
  std::size_t number = 0;
};

// What blocks are made of: how it looks, and the tag by which it sounds.
struct LevelSurface {
  std::string material, tag;
  FIELDS(LevelSurface, material, tag)
};

// An entry may stand for several alike.
struct LevelRow {
  int times = 1;
  Vec3 by{0};  // from one to the next
  FIELDS(LevelRow, times, by)
};

// From which quality of the picture on something is there. Only what nobody hides behind may go.
enum class LevelDetail { Always, Low, Normal, Medium };

// A box, which is picture, obstacle and ground in one.
struct LevelBlock : LevelEntry {
  std::string name = "Block", surface, tag, material, layer = "Default";
  Vec3 at{0}, size{1}, turn{0};  // centre, metres, Euler angles
  std::optional<Vec3> foot;      // the middle of the lower side, instead of the centre
  int area = 0;                  // 0 to 15; -1: nobody walks on it
  bool visible = true;
  bool castsOnly = false;  // blocks nothing, and is no ground
  LevelDetail detail = LevelDetail::Always;
  std::optional<LevelRow> repeat;
  FIELDS(LevelBlock, name, surface, tag, material, layer, at, size, turn, foot, area, visible, castsOnly,
         detail, repeat)
};

// These are built of blocks. Their ends are the middles of edges.
struct LevelGap {
  float at = 0;  // metres along the wall to its middle
  float width = 1.6f, height = 2.4f, sill = 0;
  FIELDS(LevelGap, at, width, height, sill)
};
struct LevelWall : LevelEntry {
  std::string name = "Wall", surface;
  Vec3 from{0}, to{0};  // on its foot; half its thickness goes beyond both, so that corners close
  float height = 3, thick = 0.4f;
  int area = -1;               // of its top
  std::string cap;             // the surface of a coping that lies on it, if any
  std::vector<LevelGap> gaps;  // doors and windows, in order
  FIELDS(LevelWall, name, surface, from, to, height, thick, area, cap, gaps)
};
struct LevelStairs : LevelEntry {
  std::string name = "Stair", surface;
  Vec3 from{0}, to{0};  // the lower edge, and the upper one at the height of the last step
  float width = 2;
  int area = 0;
  FIELDS(LevelStairs, name, surface, from, to, width, area)
};
struct LevelRamp : LevelEntry {
  std::string name = "Ramp", surface;
  Vec3 from{0}, to{0};  // on the upper side
  float width = 2, thick = 0.2f;
  int area = 0;
  FIELDS(LevelRamp, name, surface, from, to, width, thick, area)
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

// Whoever stays in there dies after so many seconds.
struct LevelDeathZone : LevelEntry {
  Vec3 at{0}, size{1};
  int seconds = 5;
  FIELDS(LevelDeathZone, at, size, seconds)
};

// Sounds that come now and then from the border of an area.
struct LevelClip {
  std::string clip;  // a resource
  int roll = 50;     // how readily it is chosen, of 100
  FIELDS(LevelClip, clip, roll)
};
struct LevelAmbience : LevelEntry {
  Vec3 at{0}, size{100, 10, 100};
  float wait = 10;  // seconds between them, roughly
  std::vector<LevelClip> clips;
  FIELDS(LevelAmbience, at, size, wait, clips)
};
struct LevelMusic {
  std::string clip, monsters;  // resources; the second one for the monster mode
  float volume = 0.3f;
  FIELDS(LevelMusic, clip, monsters, volume)
};

// A storm at its height. Fair weather is the level's air.
struct LevelWeather {
  std::string falls = "Effects/Rain", sound = "Sounds/Ambience/rain_loop";
  std::vector<std::string> outbursts{"Sounds/Ambience/thunder_1", "Sounds/Ambience/thunder_2"};
  int drops = 500;
  bool splashes = true;  // below everybody's steps
  LevelFog fog;
  Color sky, sun, ambient, ground;  // the ambient light from above and from below
  float sunIntensity = 0.5f;
  FIELDS(LevelWeather, falls, sound, outbursts, drops, splashes, fog, sky, sun, ambient, ground, sunIntensity)
};

// From where one sees the level well. The first one is what players see before they are in play.
struct LevelView : LevelEntry {
  Vec3 from{18, 14, -18}, to{0};
  FIELDS(LevelView, from, to)
};

struct Level {
  LevelAir air;
  std::vector<LevelBlock> blocks;  // also those of walls, stairs and ramps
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
  int faults = 0;  // that the log names: what has one is left out
};

// "levels/yard: blocks[3] is left out: " and the reason, as an error.
void LogLeftOut(Level& level, const std::string& origin, const LevelEntry& entry, std::string_view reason);

// A wrong entry is left out and logged with its list and number; a text that can't be read gives an empty
// level and one error.
Level ReadLevel(std::string_view text, const std::string& origin);
