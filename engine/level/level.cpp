#include "engine/level/level.h"

#include "engine/level/level_shapes.h"

namespace {

constexpr float kFarthest = 500;  // metres from the middle of the level
constexpr int kMostAreas = 16, kLongestRow = 200;

struct WrongEntry : std::runtime_error {
  using std::runtime_error::runtime_error;
};

void CheckPlace(Vec3 at) {
  if (Length(at) > kFarthest) throw WrongEntry("lies too far out");
}
void CheckSize(Vec3 size) {
  const float smallest = std::min({size.x, size.y, size.z}), largest = std::max({size.x, size.y, size.z});
  if (smallest <= 0 || largest > 2 * kFarthest) throw WrongEntry("has an impossible size");
}
void CheckEnds(Vec3 from, Vec3 to) {
  CheckPlace(from);
  CheckPlace(to);
  if (Length({to.x - from.x, 0, to.z - from.z}) < 0.01f) throw WrongEntry("has no length");
}

void Check(const LevelBlock& block) {
  CheckPlace(block.at);
  CheckSize(block.size);
  if (block.area < -1 || block.area >= kMostAreas) throw WrongEntry("has an unknown area");
}
void Check(const LevelWall& wall) {
  CheckEnds(wall.from, wall.to);
  CheckSize({wall.thick, wall.height, wall.thick});
}
void Check(const LevelStairs& stairs) {
  CheckEnds(stairs.from, stairs.to);
  CheckSize({stairs.width, stairs.to.y - stairs.from.y, 1});
}
void Check(const LevelRamp& ramp) {
  CheckEnds(ramp.from, ramp.to);
  CheckSize({ramp.width, ramp.thick, 1});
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
void Check(const LevelLamp& lamp) {
  CheckPlace(lamp.at);
}
void Check(const LevelDeathZone& zone) {
  CheckPlace(zone.at);
  CheckSize(zone.size);
}
void Check(const LevelAmbience& ambience) {
  CheckPlace(ambience.at);
}
void Check(const LevelView& view) {
  CheckPlace(view.from);
  CheckPlace(view.to);
}
void Check(const std::vector<Vec3>& path) {
  if (path.empty()) throw WrongEntry("has no points");
  for (const Vec3 point : path) CheckPlace(point);
}

void PutOnFoot(LevelBlock& block) {
  if (block.foot) block.at = *block.foot + Euler(block.turn) * kUp * (block.size.y / 2);
}

// The entry, or none and the reason.
template <class Entry>
std::optional<Entry> ReadEntry(const Json& in, std::string& reason) {
  try {
    if (in.is_null()) throw WrongEntry("is empty");
    Entry entry;
    json_binding::Read(in, entry);
    if constexpr (requires { entry.foot; }) PutOnFoot(entry);
    Check(entry);
    return entry;
  } catch (const std::exception& fault) {
    reason = fault.what();
    return {};
  }
}

// Gives the good entries to `use`, in order.
template <class Entry>
void ReadEntries(const Json& level, std::string_view list, const std::string& origin, auto use) {
  const auto found = level.find(list);
  if (found == level.end()) return;
  if (!found->is_array()) return Log::Error(origin + ": " + std::string(list) + " is no list.");
  std::string reason;
  for (std::size_t i = 0; i < found->size(); ++i) {
    if (auto entry = ReadEntry<Entry>((*found)[i], reason)) {
      entry->list = list;
      entry->number = i;
      use(std::move(*entry));
    } else {
      LogLeftOut(origin, {list, i}, reason);
    }
  }
}

// An entry with a row gives all that stand in it.
template <class Entry>
void ReadList(const Json& level, std::string_view list, const std::string& origin, std::vector<Entry>& out) {
  ReadEntries<Entry>(level, list, origin, [&out](Entry entry) {
    if constexpr (requires { entry.repeat; }) {
      const LevelRow row = entry.repeat.value_or(LevelRow());
      for (int i = 1; i < std::min(row.times, kLongestRow); ++i, entry.at += row.by) out.push_back(entry);
    }
    out.push_back(std::move(entry));
  });
}

template <class Shape>
void ReadShapes(const Json& level, std::string_view list, const std::string& origin,
                std::vector<LevelBlock>& out) {
  ReadEntries<Shape>(level, list, origin, [&out](const Shape& shape) {
    std::vector<LevelBlock> blocks = BlocksOf(shape);
    std::move(blocks.begin(), blocks.end(), std::back_inserter(out));
  });
}

template <class Part>
void ReadPart(const Json& level, const char* name, const std::string& origin, Part& out) {
  try {
    if (level.contains(name)) json_binding::Read(level[name], out);
  } catch (const Json::exception& fault) {
    Log::Error(origin + ": " + name + " is left out: " + fault.what());
    out = {};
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

void ReadBlocks(const Json& in, const std::string& origin, Level& level) {
  ReadList(in, "blocks", origin, level.blocks);
  ReadShapes<LevelWall>(in, "walls", origin, level.blocks);
  ReadShapes<LevelStairs>(in, "stairs", origin, level.blocks);
  ReadShapes<LevelRamp>(in, "ramps", origin, level.blocks);

  OrderedMap<std::string, LevelSurface> surfaces;
  ReadPart(in, "surfaces", origin, surfaces);
  std::erase_if(level.blocks, [&](const LevelBlock& block) {
    const bool isUnknown = !block.surface.empty() && !surfaces.Contains(block.surface);
    if (isUnknown) LogLeftOut(origin, block, "there is no surface " + block.surface);
    return isUnknown;
  });
  for (LevelBlock& block : level.blocks) {
    if (const LevelSurface* surface = surfaces.Find(block.surface))
      block.material = surface->material, block.tag = surface->tag;
  }
}

}

void from_json(const Json& in, LevelObject& object) {
  const auto read = [&in](const char* name, auto& field) {
    if (const auto member = in.find(name); member != in.end()) json_binding::Read(*member, field);
  };
  object.templatePath = in.at("template").get<std::string>();
  read("name", object.name);
  read("at", object.at);
  read("yaw", object.yaw);
  read("detail", object.detail);
  read("repeat", object.repeat);
}

void LogLeftOut(const std::string& origin, const LevelEntry& entry, std::string_view reason) {
  Log::Error(origin + ": " + std::string(entry.list) + "[" + std::to_string(entry.number) +
             "] is left out: " + std::string(reason));
}

Level ReadLevel(std::string_view text, const std::string& origin) {
  Level level;
  const Json in = Json::parse(text, nullptr, false);
  if (!in.is_object()) {
    Log::Error(origin + " is no level.");
    return level;
  }
  ReadPart(in, "air", origin, level.air);
  ReadBlocks(in, origin, level);
  ReadList(in, "spawns", origin, level.spawns);
  ReadList(in, "links", origin, level.links);
  ReadList(in, "objects", origin, level.objects);
  ReadList(in, "decoration", origin, level.objects);
  ReadList(in, "lamps", origin, level.lamps);
  ReadList(in, "deathZones", origin, level.deathZones);
  ReadList(in, "ambience", origin, level.ambience);
  ReadList(in, "views", origin, level.views);
  ReadPart(in, "music", origin, level.music);
  ReadPart(in, "weather", origin, level.weather);
  ReadPaths(in, origin, level);
  return level;
}
