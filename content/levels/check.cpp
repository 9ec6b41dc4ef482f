/*
 * Finds mistakes in levels in two stages. CheckPlan looks only at a level's file and throws at the
 * first problem. CheckMap does the same first, then builds the level as a scene, so that
 * LevelCheck can test it with physics casts and the navigation mesh, and logs all the faults it
 * gets. CheckPlans runs the first stage for two other scenes and all match maps, while CheckMaps
 * runs both stages for the match maps.
 */
#include "content/levels/check.h"

#include "content/content_file.h"
#include "content/levels/one_way_shots.h"
#include "content/levels/safe_places.h"
#include "content/levels/survey.h"
#include "content/levels/walks.h"
#include "content/match/maps.h"
#include "engine/base/text.h"
#include "engine/navigation/nav_mesh.h"
#include "engine/physics/casts.h"
#include "engine/scene/find.h"
#include "engine/storage/resources.h"

namespace {

// Height of a figure's pivot above the ground, in metres like all of the following.
constexpr float kPivot = 0.95f;
constexpr float kEyes = 0.65f;       // height above the pivot
constexpr float kFigure = 0.35f;     // radius of a figure
constexpr float kNearGround = 0.4f;  // how far a place may be from the navigation mesh
constexpr float kFirstView = 6;      // players mustn't face a wall that is closer when they spawn
// Limits for CheckGround: the longest view, the distance to the nearest cover and the lowest
// ceiling.
constexpr float kLongView = 45, kToCover = 6, kHeadroom = 2.1f;
constexpr const char* kKits = "Kits/";  // templates of things that players can pick up
// How many spawn points each team needs.
constexpr std::array kFighters{std::pair("All", 8), std::pair("Delta", 5), std::pair("Recon", 5)};
constexpr std::array kMonsterHunt{std::pair("Players", 5), std::pair("Morkins", 8)};
// Each pair is listed in one order only, which is enough because CheckSides goes through the
// spawns in both orders.
constexpr std::array kSides{std::pair("Delta", "Recon"), std::pair("Players", "Morkins")};

std::string PlaceOf(const LevelEntry& entry) {
  // Gives, for example, "spawns[3] ". Messages are appended directly, so the space at the end
  // matters.
  return std::string(entry.list) + "[" + std::to_string(entry.number) + "] ";
}
Vec3 FeetOf(const LevelSpawn& spawn) {
  return spawn.at - kUp * kPivot;
}

bool StandsInSomething(const LevelSpawn& spawn) {
  std::vector<Ref<Collider>> touched;
  // Three spheres cover the figure, at -0.5, 0 and 0.6 from the pivot. They overlap, so nothing
  // fits between them. The lowest one ends 0.1 above the feet, so that the ground itself doesn't
  // count as an obstacle. Colliders that are only for casts are ignored.
  for (const float height : {-kPivot + kFigure + 0.1f, 0.0f, kPivot - kFigure}) {
    Physics::Overlap(spawn.at + kUp * height, kFigure, touched);
    if (std::any_of(touched.begin(), touched.end(), [](const auto& one) { return !one->castsOnly; }))
      return true;
  }
  return false;
}

bool FacesSomething(const LevelSpawn& spawn) {
  const Vec3 ahead = Euler(0, spawn.yaw, 0) * kForward;
  // Moves a sphere as wide as the figure forward at eye height. Its lower edge is 1.25 above the
  // ground, so lower obstacles don't count as a wall.
  return Physics::Sphere(spawn.at + kUp * kEyes, kFigure, ahead, kFirstView).has_value();
}

bool SeeEachOther(const LevelSpawn& one, const LevelSpawn& other) {
  const Vec3 from = one.at + kUp * kEyes, way = other.at + kUp * kEyes - from;
  std::vector<CastHit> hits;
  Physics::AllOnRay(from, way, Length(way), hits);
  // The ray has to collect all hits, since a collider that can be seen through may have a solid
  // one behind it. Without any hits the result is true: nothing blocks the view.
  return std::all_of(hits.begin(), hits.end(),
                     [](const CastHit& hit) { return IsSeenThrough(*hit.collider); });
}

std::string TextOf(Vec3 place) {
  // Rounds to centimetres, so 1.2345 is written as 1.23.
  return Json(glm::round(place * 100.0f) / 100.0f).dump();
}

// Reports a problem only once for places that are close together.
class Neighbourhoods {
 public:
  // Also notes the place if it is new, so ask only once for each place. Places that are turned
  // down aren't noted: of three at 0, 4 and 8 metres along a line, the first and the last are
  // reported.
  bool IsNew(Vec3 place) {
    constexpr float kWide = 6;
    if (std::any_of(noted_.begin(), noted_.end(), [&](Vec3 other) { return Distance(other, place) < kWide; }))
      return false;
    noted_.push_back(place);
    return true;
  }

 private:
  std::vector<Vec3> noted_;
};

// Returns what the level's file lacks for a match.
std::vector<std::string> LacksOf(const Level& level, bool hasMonsters) {
  std::vector<std::string> lacks;
  const auto demandSpawns = [&](const std::string& team, int least) {
    const auto places = std::ranges::count(level.spawns, team, &LevelSpawn::team);
    if (places < least)  // with fewer, several players would spawn at the same place
      lacks.push_back(Format("there are {0} spawns for {1}, but {2} are needed", places, team, least));
  };
  for (const auto& [team, least] : kFighters) demandSpawns(team, least);
  // Without monsters the demand is 0, which any number of spawns meets. The teams of kFighters are
  // needed in either case.
  for (const auto& [team, least] : kMonsterHunt) demandSpawns(team, hasMonsters ? least : 0);
  for (const std::string kit : {"MedKit", "Ammo"}) {
    if (std::ranges::count(level.objects, kKits + kit, &LevelObject::templatePath) == 0)
      lacks.push_back("there is no " + (kKits + kit) + " among the objects");
  }
  return lacks;
}

// Keeps only a reference to the level, which must outlive the check. Meant for a single run,
// because Run moves the list of faults out.
class LevelCheck {
 public:
  explicit LevelCheck(const Level& level) : level_(level) {}

  std::vector<std::string> Run(bool hasMonsters) {
    // Must come first, as it replaces the list, while the checks after it append to it.
    faults_ = LacksOf(level_, hasMonsters);
    CheckSpawns();
    CheckSides();
    CheckLinks();
    CheckKits();
    CheckWays();
    CheckGround();
    CheckShots();
    if (hasMonsters) CheckReach();
    return std::move(faults_);
  }

 private:
  void Demand(bool holds, const LevelEntry& entry, const std::string& otherwise) {
    if (!holds) faults_.push_back(PlaceOf(entry) + otherwise);
  }

  // Checks both directions. That way, every place can be reached from every other.
  void DemandWay(Vec3 place, const LevelEntry& entry) {
    // There is no place to start from without spawns. LacksOf has already reported that.
    if (level_.spawns.empty()) return;
    const Vec3 first = FeetOf(level_.spawns.front());
    Demand(CanWalk(first, place, kWalkedOn), entry, "can't be reached from spawns[0]");
    Demand(CanWalk(place, first, kWalkedOn), entry, "has no way to spawns[0]");
  }

  void CheckSpawns() {
    for (const LevelSpawn& spawn : level_.spawns) {
      Demand(!StandsInSomething(spawn), spawn, "is inside something solid");
      Demand(!FacesSomething(spawn), spawn, "faces a wall");
      DemandWay(FeetOf(spawn), spawn);
    }
  }
  void CheckSides() {
    for (const LevelSpawn& one : level_.spawns) {
      for (const LevelSpawn& other : level_.spawns) {
        for (const auto& [side, enemies] : kSides) {
          // Only one of the two orders of a pair matches, so two spawns that see each other are
          // reported once, under the side that comes first in kSides.
          if (one.team == side && other.team == enemies)
            Demand(!SeeEachOther(one, other), one, "sees " + PlaceOf(other) + "of the other team");
        }
      }
    }
  }
  void CheckLinks() {
    for (const LevelLink& link : level_.links) {
      Demand(NearestOnMesh(link.from, kNearGround).has_value(), link, "doesn't start on the navigation mesh");
      Demand(NearestOnMesh(link.to, kNearGround).has_value(), link, "doesn't end on the navigation mesh");
    }
  }
  void CheckKits() {
    for (const LevelObject& object : level_.objects) {
      // Other objects may stand where nobody can walk.
      if (object.templatePath.starts_with(kKits)) DemandWay(object.at, object);
    }
  }

  void CheckWays() {
    for (const auto& [name, points] : level_.paths) {
      // The path's name takes the place of the list's name, so a fault at the first point of
      // "Track" starts with "Track[0]".
      for (std::size_t i = 0; i < points.size(); ++i) DemandWay(points[i], {name, i});
    }
  }

  void CheckGround() {
    if (std::ranges::find(level_.blocks, "ChasePoints", &LevelBlock::layer) == level_.blocks.end())
      faults_.push_back("there is no block of the layer ChasePoints, so bots can't chase players");
    const Survey survey(level_);
    // Each kind of problem has its own list. With a shared one, a place without cover could hide a
    // low ceiling next to it.
    Neighbourhoods seen, open, low, trapped, cutOff;
    for (const auto& [from, to] : survey.ViewsBeyond(kLongView))
      if (seen.IsNew(from)) faults_.push_back(TextOf(from) + " can be seen from as far as " + TextOf(to));
    for (const Vec3 place : survey.WithoutCoverWithin(kToCover))
      if (open.IsNew(place)) faults_.push_back(TextOf(place) + " has no cover near it");
    for (const Vec3 place : survey.BelowCeilingsLowerThan(kHeadroom))
      if (low.IsNew(place)) faults_.push_back(TextOf(place) + " has too low a ceiling");
    for (const Vec3 place : survey.WithOneWayOut())
      if (trapped.IsNew(place)) faults_.push_back(TextOf(place) + " has only one way out");
    for (const Vec3 place : survey.WithoutWayIn())
      if (cutOff.IsNew(place))
        faults_.push_back(TextOf(place) + " is ground that can't be reached from spawns[0]");
    CheckWalks(survey.Grid(0.5f));
  }

  void CheckWalks(const std::vector<Vec3>& places) {
    const Walks walks = TryWalks(places);
    Neighbourhoods around, stopped;
    // Only the start of a walk decides whether it is new, so several walks from one area give one
    // report, even if they end far apart.
    for (const auto& [from, to] : walks.detours)
      if (around.IsNew(from))
        faults_.push_back("players walk straight between " + TextOf(from) + " and " + TextOf(to) +
                          ", but bots go a long way around");
    for (const auto& [from, to] : walks.stops)
      if (stopped.IsNew(from))
        faults_.push_back("bots walk straight from " + TextOf(from) + " to " + TextOf(to) +
                          ", but players must jump or go around");
  }

  void CheckShots() {
    Neighbourhoods safe;
    for (const Vec3 place : PlacesWithOneWayShots())
      if (safe.IsNew(place))
        faults_.push_back(TextOf(place) + " is inside a prop: players there can hit others, but not be hit");
  }

  void CheckReach() {
    Neighbourhoods safe;
    for (const Vec3 place : SafePlaces())
      if (safe.IsNew(place))
        faults_.push_back("monsters can't hit players at " + TextOf(place) + ", who aren't warned either");
  }

  const Level& level_;
  std::vector<std::string> faults_;
};

// Checks the members without which an entry would end up in the middle of the level.
void CheckMembers(const Json& level) {
  using Needed = std::vector<const char*>;
  static const std::map<std::string, Needed> needed{
      {"blocks", {"size"}},       {"walls", {"from", "to"}},       {"stairs", {"from", "to"}},
      {"ramps", {"from", "to"}},  {"links", {"from", "to"}},       {"views", {"from", "to"}},
      {"spawns", {"team", "at"}}, {"objects", {"template", "at"}}, {"decoration", {"template", "at"}},
      {"lamps", {"at"}},          {"deathZones", {"at", "size"}}};
  for (const auto& [list, members] : needed) {
    // A list that is missing or isn't an array counts as empty here.
    const Json entries = level.value(list, Json::array());
    for (std::size_t i = 0; entries.is_array() && i < entries.size(); ++i) {
      for (const char* member : members) {
        // An entry that isn't an object contains no members, so it fails here too.
        if (!entries[i].contains(member))
          throw std::runtime_error(PlaceOf({list, i}) + "lacks the member " + member);
      }
      // Either member is enough to place a block, which the table above can't express.
      if (list == "blocks" && !entries[i].contains("at") && !entries[i].contains("foot"))
        throw std::runtime_error(PlaceOf({list, i}) + "needs at or foot");
    }
  }
}

using FindLacks = std::function<std::vector<std::string>(const Level&)>;

// Returns a check for scenes that aren't matches. They need a spawn point, and paths with at least the given
// number of points.
FindLacks LacksOfScene(const std::map<std::string, std::size_t>& needed) {
  // Copies `needed`, because the returned function is called after the parameter may be gone.
  return [needed](const Level& level) {
    std::vector<std::string> lacks;
    if (level.spawns.empty()) lacks.emplace_back("has no spawns");
    for (const auto& [path, points] : needed) {
      if (level.paths.Get(path).size() < points)
        lacks.push_back(Format("the path {0} needs {1} points", path, points));
    }
    return lacks;
  };
}

void CheckPlan(const std::string& name, const FindLacks& lacksOf) {
  const std::string path = "levels/" + name;
  const Json file = ReadContentFile(path);
  Within(PlaceOfFile(path), [&] {
    // The JSON is checked before ReadLevel turns its entries into a Level.
    CheckMembers(file);
    CheckPaths(file);
    const Level level = ReadLevel(Resources::Load<TextResource>(path)->text, path);
    for (const LevelBlock& block : level.blocks) {
      // A layer's number is negative if its name is unknown.
      if (Physics::Layer(block.layer) < 0)
        throw std::runtime_error(PlaceOf(block) + "has the unknown layer " + block.layer);
      // Applies to every layer whose name has this ending, whereas CheckGround looks for the exact
      // name.
      if (block.layer.ends_with("ChasePoints") && (block.visible || !block.castsOnly))
        throw std::runtime_error(
            PlaceOf(block) +
            "has a layer that only marks places, so it needs visible false and castsOnly true");
    }
    // ReadLevel counts its errors instead of throwing, so they have to be turned into a failure
    // here.
    if (level.faults > 0) throw std::runtime_error("has the errors that are listed above");
    // The first lack ends the check. An empty list lets the plan pass.
    for (const std::string& lack : lacksOf(level)) throw std::runtime_error(lack);
  });
}

void CheckPlan(const MatchMap& map) {
  // A reference to the map is enough, as the function is used only during this call.
  CheckPlan(map.level, [&map](const Level& level) { return LacksOf(level, map.hasMonsters); });
}

bool CheckMap(const MatchMap& map) {
  try {
    // Comes before the scene is created, so a level whose plan fails is never built.
    CheckPlan(map);
  } catch (const std::runtime_error& fault) {
    Log::Error(fault.what());
    return false;
  }
  SceneObject& scene = Create(map.level);
  const std::vector<std::string> faults = FaultsOf(BuildLevel(scene, map.level), map.hasMonsters);
  for (const std::string& fault : faults) Log::Error("levels/" + map.level + ": " + fault);
  // Removed at once, because CheckMaps builds the next map straight away and its casts mustn't hit
  // this one. The faults are plain texts and don't need the scene any more.
  DestroyNow(&scene);
  return faults.empty();
}

}

// Needs the level to be standing in the scene, since most checks ask the physics or the navigation
// mesh rather than the plan.
std::vector<std::string> FaultsOf(const PlacedLevel& level, bool hasMonsters) {
  std::vector<std::string> faults = LevelCheck(level.plan).Run(hasMonsters);
  for (const auto& details : level.details) {
    for (const SceneObject* detail : details) {
      // A collider here or on an object below would make the way depend on the quality settings.
      if (detail->GetBelow<Collider>())
        faults.push_back(detail->name + " at " + TextOf(detail->Position()) +
                         " is in the way, but some quality settings hide it");
    }
  }
  return faults;
}

void CheckPlans() {
  CheckPlan("yard", LacksOfScene({{"JumpTrack", 1}}));
  CheckPlan(
      "course",
      LacksOfScene({{"Marker", 1}, {"Targets", 2}, {"InstructorToRing", 1}, {"InstructorToTargets", 1}}));
  // An exception isn't caught here, so the first plan that fails ends the whole check.
  for (const MatchMap& map : MatchMaps()) CheckPlan(map);
}

bool CheckMaps() {
  const std::vector<MatchMap>& maps = MatchMaps();
  // Counts instead of stopping at the first failure, so that each map is checked and logs its own
  // faults.
  return std::count_if(maps.begin(), maps.end(), CheckMap) == std::ssize(maps);
}
