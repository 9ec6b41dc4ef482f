/*
 * Reads a level from JSON and keeps what is valid. ReadLevel() parses the text, and a Reader fills
 * the Level list by list. ReadEntry() converts each list entry and path, then passes it to the
 * Check() overload for its type; whatever either throws becomes the logged reason for leaving it
 * out, and reading goes on. Walls, stairs and ramps become blocks first, so that surfaces are then
 * resolved for all blocks together.
 */
#include "engine/level/level.h"

#include "engine/base/known_members.h"
#include "engine/level/level_shapes.h"

namespace {

constexpr float kFarthest = 500;  // metres from the centre of the level
constexpr int kMostAreas = 16, kLongestRow = 200;

// The message is logged after "is left out: ", so it is written without a subject.
struct WrongEntry : std::runtime_error {
  using std::runtime_error::runtime_error;
};

// Measures the straight distance, not each axis: (400, 0, 400) is about 566 m away and is refused.
void CheckPlace(Vec3 at) {
  if (Length(at) > kFarthest) throw WrongEntry("is too far from the centre");
}
void CheckSize(Vec3 size) {
  const float smallest = std::min({size.x, size.y, size.z}), largest = std::max({size.x, size.y, size.z});
  if (smallest <= 0 || largest > 2 * kFarthest) throw WrongEntry("has an impossible size");
}
// Only the horizontal distance counts, because it gives the shape its direction. From (2, 0, 3) to
// (2, 5, 3) is refused, although the ends are 5 m apart.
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
// The rise is checked as a size, so `to` must be higher than `from`. The 1 merely fills the third
// place and always passes. Ramps have no such rule and may also lead down.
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
  if (spawn.team.empty()) throw WrongEntry("has no team");
}
// Whether the ends lie on the navigation mesh only turns out when the mesh is baked.
void Check(const LevelLink& link) {
  CheckPlace(link.from);
  CheckPlace(link.to);
}
void Check(const LevelObject& object) {
  CheckPlace(object.at);
  if (object.templatePath.empty()) throw WrongEntry("has no template");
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

// Moves from the foot to the centre along the block's own up direction, so a tilted block still
// stands on its foot. With a height of 2, no turn and the foot at (0, 0, 0), the centre is (0, 1,
// 0).
void PutOnFoot(LevelBlock& block) {
  if (block.foot) block.at = *block.foot + Euler(block.turn) * kUp * (block.size.y / 2);
}

// Reads a level file. Entries with errors are left out, logged and counted.
class Reader {
 public:
  Reader(const Json& in, const std::string& origin, Level& level) : in_(in), origin_(origin), level_(level) {}

  void ReadAll() {
    RefuseUnknownLists();
    ReadPart("air", level_.air);
    ReadBlocks();
    ReadList("spawns", level_.spawns);
    ReadList("links", level_.links);
    // Both lists end up in `objects`, but each entry remembers its own list, so log lines still
    // point to the right place in the file.
    ReadList("objects", level_.objects);
    ReadList("decoration", level_.objects);
    ReadList("lamps", level_.lamps);
    ReadList("deathZones", level_.deathZones);
    ReadList("ambience", level_.ambience);
    ReadList("views", level_.views);
    ReadPart("music", level_.music);
    ReadPart("weather", level_.weather);
    ReadPaths();
  }

 private:
  void LeaveOut(const std::string& what, const std::string& reason) {
    Log::Error(origin_ + ": " + what + " is left out: " + reason);
    ++level_.faults;
  }

  void RefuseUnknownLists() {
    // A list that is read anywhere in this class must also be named here, or it is reported as an
    // error even though it is read.
    constexpr std::string_view kLists[]{"air",        "surfaces", "blocks",  "walls",      "stairs", "ramps",
                                        "spawns",     "links",    "objects", "decoration", "lamps",  "paths",
                                        "deathZones", "ambience", "views",   "music",      "weather"};
    for (const auto& [name, list] : in_.items()) {
      if (std::ranges::find(kLists, name) == std::end(kLists)) LeaveOut(name, "levels have no such member");
    }
  }

  // Returns the entry, or sets the reason why it isn't valid.
  template <class Entry>
  static std::optional<Entry> ReadEntry(const Json& in, std::string& reason) {
    try {
      if (in.is_null()) throw WrongEntry("is empty");
      auto entry = ReadStrictly<Entry>(in);
      // Before Check(), which has to see the final centre.
      if constexpr (requires { entry.foot; }) PutOnFoot(entry);
      Check(entry);
      return entry;
    } catch (const std::exception& fault) {
      reason = fault.what();
      return {};
    }
  }

  // Calls `use` for each valid entry, in order.
  template <class Entry>
  void ReadEntries(std::string_view list, auto use) {
    const auto found = in_.find(list);
    if (found == in_.end()) return;
    if (!found->is_array()) return LeaveOut(std::string(list), "it isn't a list");
    std::string reason;
    for (std::size_t i = 0; i < found->size(); ++i) {
      if (auto entry = ReadEntry<Entry>((*found)[i], reason)) {
        // `list` is only a view. It stays valid after the Reader is gone because the callers pass
        // string literals. The number is the index in the file, so it also counts entries that
        // were left out.
        entry->list = list;
        entry->number = i;
        use(std::move(*entry));
      } else {
        LogLeftOut(level_, origin_, {list, i}, reason);
      }
    }
  }

  // Entries with `repeat` are added several times.
  template <class Entry>
  void ReadList(std::string_view list, std::vector<Entry>& out) {
    ReadEntries<Entry>(list, [&out](Entry entry) {
      if constexpr (requires { entry.repeat; }) {
        const LevelRow row = entry.repeat.value_or(LevelRow());
        // Adds all copies but the last, which is added below. With 4 times (2, 0, 0) from x = 0,
        // the loop adds 0, 2 and 4, and the line below adds 6. A count of 1 or less gives one
        // entry, and more than 200 gives 200. Copies share their list and number.
        for (int i = 1; i < std::min(row.times, kLongestRow); ++i, entry.at += row.by) out.push_back(entry);
      }
      out.push_back(std::move(entry));
    });
  }

  template <class Shape>
  void ReadShapes(std::string_view list) {
    ReadEntries<Shape>(list, [this](const Shape& shape) {
      std::vector<LevelBlock> blocks = BlocksOf(shape);
      std::move(blocks.begin(), blocks.end(), std::back_inserter(level_.blocks));
    });
  }

  template <class Part>
  void ReadPart(const char* name, Part& out) {
    try {
      // A missing part keeps its default. So does one that can't be converted, because the
      // exception comes before the assignment.
      if (in_.contains(name)) out = ReadStrictly<Part>(in_[name]);
    } catch (const Json::exception& fault) {
      LeaveOut(name, fault.what());
    }
  }

  void ReadPaths() {
    // Needs a variable, because items() only refers to the object it goes through. Without
    // "paths", the loop has nothing to do.
    const Json paths = in_.value("paths", Json::object());
    std::string reason;
    for (const auto& [name, points] : paths.items()) {
      // One bad point rejects the whole path.
      if (auto path = ReadEntry<std::vector<Vec3>>(points, reason)) {
        level_.paths[name] = std::move(*path);
      } else {
        LeaveOut("the path " + name, reason);
      }
    }
  }

  void ReadBlocks() {
    ReadList("blocks", level_.blocks);
    ReadShapes<LevelWall>("walls");
    ReadShapes<LevelStairs>("stairs");
    ReadShapes<LevelRamp>("ramps");

    OrderedMap<std::string, LevelSurface> surfaces;
    ReadPart("surfaces", surfaces);
    // Runs after all shapes were converted, so their blocks are checked too. Blocks that name no
    // surface are kept, with the material and tag from the file.
    std::erase_if(level_.blocks, [&](const LevelBlock& block) {
      const bool isUnknown = !block.surface.empty() && !surfaces.Contains(block.surface);
      if (isUnknown) LogLeftOut(level_, origin_, block, "there is no surface " + block.surface);
      return isUnknown;
    });
    for (LevelBlock& block : level_.blocks) {
      if (const LevelSurface* surface = surfaces.Find(block.surface))
        block.material = surface->material, block.tag = surface->tag;
    }
  }

  const Json& in_;
  const std::string& origin_;
  Level& level_;
};

}

// Written by hand because `template` is a reserved word in C++, so the field can't have the same
// name as in the file. Members that are missing keep their defaults.
void from_json(const Json& in, LevelObject& object) {
  std::vector<std::string_view> known;
  std::size_t found = 0;
  const auto read = [&](const char* name, auto& field) {
    known.emplace_back(name);
    if (const auto member = in.find(name); member != in.end()) ++found, json_binding::Read(*member, field);
  };
  read("template", object.templatePath);
  read("name", object.name);
  read("at", object.at);
  read("yaw", object.yaw);
  read("detail", object.detail);
  read("repeat", object.repeat);
  // `found` counts the known members that are present, so a larger object has an unknown one. With
  // "template", "at" and "colour", 2 < 3 and the entry is refused.
  if (found < in.size()) json_binding::ThrowUnknown(in, known);
}

void LogLeftOut(Level& level, const std::string& origin, const LevelEntry& entry, std::string_view reason) {
  Log::Error(origin + ": " + std::string(entry.list) + "[" + std::to_string(entry.number) +
             "] is left out: " + std::string(reason));
  ++level.faults;
}

Level ReadLevel(std::string_view text, const std::string& origin) {
  Level level;
  // With `false`, invalid text gives a discarded value instead of an exception. That isn't an
  // object, so it's handled below, like valid JSON of another kind, such as a list.
  const Json in = Json::parse(text, nullptr, false);
  if (in.is_object()) {
    Reader(in, origin, level).ReadAll();
  } else {
    Log::Error(origin + " isn't a level.");
    ++level.faults;
  }
  return level;
}
