#include "engine/level/level.h"

namespace {

constexpr float kFarthest = 500;  // metres from the middle of the level
constexpr int kMostAreas = 16;

struct WrongEntry : std::runtime_error {
  using std::runtime_error::runtime_error;
};

void CheckPlace(Vec3 at) {
  if (Length(at) > kFarthest) throw WrongEntry("lies too far out");
}

void Check(const LevelBlock& block) {
  CheckPlace(block.at);
  const float smallest = std::min({block.size.x, block.size.y, block.size.z});
  const float largest = std::max({block.size.x, block.size.y, block.size.z});
  if (smallest <= 0 || largest > 2 * kFarthest) throw WrongEntry("has an impossible size");
  if (block.area < -1 || block.area >= kMostAreas) throw WrongEntry("has an unknown area");
}
void Check(const LevelSpawn& spawn) {
  CheckPlace(spawn.at);
  if (spawn.team.empty()) throw WrongEntry("names no team");
}
void Check(const LevelLink& link) {
  CheckPlace(link.from);
  CheckPlace(link.to);
}
void Check(const LevelObject& object) {
  CheckPlace(object.at);
  if (object.templatePath.empty()) throw WrongEntry("names no template");
}
void Check(const std::vector<Vec3>& path) {
  if (path.empty()) throw WrongEntry("has no points");
  for (const Vec3 point : path) CheckPlace(point);
}

// The entry, or none and the reason.
template <class Entry>
std::optional<Entry> ReadEntry(const Json& in, std::string& reason) {
  try {
    if (in.is_null()) throw WrongEntry("is empty");
    Entry entry;
    json_binding::Read(in, entry);
    Check(entry);
    return entry;
  } catch (const std::exception& fault) {
    reason = fault.what();
    return {};
  }
}

template <class Entry>
void ReadList(const Json& level, const std::string& list, const std::string& origin,
              std::vector<Entry>& out) {
  const Json entries = level.value(list, Json::array());
  if (!entries.is_array()) return Log::Error(origin + ": " + list + " is no list.");
  std::string reason;
  for (std::size_t i = 0; i < entries.size(); ++i) {
    if (auto entry = ReadEntry<Entry>(entries[i], reason)) {
      entry->number = i;
      out.push_back(std::move(*entry));
    } else {
      LogLeftOut(origin, list, i, reason);
    }
  }
}

void ReadPaths(const Json& level, const std::string& origin, Level& out) {
  const Json paths = level.value("paths", Json::object());
  std::string reason;
  for (const auto& [name, points] : paths.items()) {
    if (auto path = ReadEntry<std::vector<Vec3>>(points, reason)) {
      out.paths[name] = std::move(*path);
    } else {
      Log::Error(origin + ": the path " + name + " is left out: " + reason);
    }
  }
}

}

void from_json(const Json& in, LevelObject& object) {
  object.templatePath = in.at("template").get<std::string>();
  if (in.contains("name")) object.name = in["name"].get<std::string>();
  if (in.contains("at")) in["at"].get_to(object.at);
  if (in.contains("yaw")) object.yaw = in["yaw"].get<float>();
}

void LogLeftOut(const std::string& origin, std::string_view list, std::size_t number,
                std::string_view reason) {
  Log::Error(origin + ": " + std::string(list) + "[" + std::to_string(number) +
             "] is left out: " + std::string(reason));
}

Level ReadLevel(std::string_view text, const std::string& origin) {
  Level level;
  const Json in = Json::parse(text, nullptr, false);
  if (!in.is_object()) {
    Log::Error(origin + " is no level.");
    return level;
  }
  try {
    if (in.contains("air")) in["air"].get_to(level.air);
  } catch (const Json::exception& fault) {
    Log::Error(origin + ": the air is left out: " + fault.what());
    level.air = {};
  }
  ReadList(in, "blocks", origin, level.blocks);
  ReadList(in, "spawns", origin, level.spawns);
  ReadList(in, "links", origin, level.links);
  ReadList(in, "objects", origin, level.objects);
  ReadPaths(in, origin, level);
  return level;
}
