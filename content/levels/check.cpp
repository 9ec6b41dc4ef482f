#include "content/levels/check.h"

#include "content/levels/survey.h"
#include "content/match/maps.h"
#include "engine/base/text.h"
#include "engine/navigation/nav_mesh.h"
#include "engine/physics/casts.h"
#include "engine/scene/find.h"
#include "engine/storage/resources.h"

namespace {

constexpr float kPivot = 0.95f;      // of a figure above the ground, as in all that follows
constexpr float kEyes = 0.65f;       // above the pivot
constexpr float kFigure = 0.35f;     // its radius
constexpr float kNearGround = 0.4f;  // how far a place may lie off the mesh
constexpr float kFirstView = 6;      // of who comes to life
constexpr float kLongView = 45, kToCover = 6, kHeadroom = 2.1f;
constexpr const char* kKits = "Kits/";  // the templates of what is picked up
// The least places that each side needs.
constexpr std::array kFighters{std::pair("All", 8), std::pair("Delta", 5), std::pair("Recon", 5)};
constexpr std::array kMonsterHunt{std::pair("Players", 5), std::pair("Morkins", 8)};
constexpr std::array kSides{std::pair("Delta", "Recon"), std::pair("Players", "Morkins")};

std::string PlaceOf(const LevelEntry& entry) {
  return std::string(entry.list) + "[" + std::to_string(entry.number) + "] ";
}
Vec3 FeetOf(const LevelSpawn& spawn) {
  return spawn.at - kUp * kPivot;
}

bool StandsInSomething(const LevelSpawn& spawn) {
  std::vector<Ref<Collider>> touched;
  for (const float height : {-kPivot + kFigure + 0.1f, 0.0f, kPivot - kFigure}) {
    Physics::Overlap(spawn.at + kUp * height, kFigure, touched);
    if (std::any_of(touched.begin(), touched.end(), [](const auto& one) { return !one->castsOnly; }))
      return true;
  }
  return false;
}

bool FacesSomething(const LevelSpawn& spawn) {
  const Vec3 ahead = Euler(0, spawn.yaw, 0) * kForward;
  return Physics::Sphere(spawn.at + kUp * kEyes, kFigure, ahead, kFirstView).has_value();
}

bool SeeEachOther(const LevelSpawn& one, const LevelSpawn& other) {
  const Vec3 from = one.at + kUp * kEyes, way = other.at + kUp * kEyes - from;
  std::vector<CastHit> hits;
  Physics::AllOnRay(from, way, Length(way), hits);
  return std::all_of(hits.begin(), hits.end(),
                     [](const CastHit& hit) { return IsSeenThrough(*hit.collider); });
}

std::string TextOf(Vec3 place) {
  return Json(place).dump();
}

// What is wrong with a whole neighbourhood is said once.
class Neighbourhoods {
 public:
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

class LevelCheck {
 public:
  explicit LevelCheck(const Level& level) : level_(level) {}

  std::vector<std::string> Run(bool hasMonsters) {
    for (const auto& [team, least] : kFighters) DemandSpawns(team, least);
    for (const auto& [team, least] : kMonsterHunt) DemandSpawns(team, hasMonsters ? least : 0);
    CheckSpawns();
    CheckSides();
    CheckLinks();
    CheckKits();
    CheckPaths();
    CheckGround();
    return std::move(faults_);
  }

 private:
  void Demand(bool holds, const LevelEntry& entry, const std::string& otherwise) {
    if (!holds) faults_.push_back(PlaceOf(entry) + otherwise);
  }

  // With fewer, several come to life in one spot.
  void DemandSpawns(const std::string& team, int least) {
    const auto places = std::ranges::count(level_.spawns, team, &LevelSpawn::team);
    if (places < least)
      faults_.push_back(Format("{0} spawns for {1} are too few: {2} are needed", places, team, least));
  }

  // There and back again, so that each place can be reached from each other one.
  void DemandWay(Vec3 place, const LevelEntry& entry) {
    if (level_.spawns.empty()) return;
    const Vec3 first = FeetOf(level_.spawns.front());
    Demand(CanWalk(first, place, kWalkedOn), entry, "can't be reached from spawns[0]");
    Demand(CanWalk(place, first, kWalkedOn), entry, "has no way to spawns[0]");
  }

  void CheckSpawns() {
    for (const LevelSpawn& spawn : level_.spawns) {
      Demand(!StandsInSomething(spawn), spawn, "stands in something");
      Demand(!FacesSomething(spawn), spawn, "has no free view ahead");
      DemandWay(FeetOf(spawn), spawn);
    }
  }
  void CheckSides() {
    for (const LevelSpawn& one : level_.spawns) {
      for (const LevelSpawn& other : level_.spawns) {
        for (const auto& [side, enemies] : kSides) {
          if (one.team == side && other.team == enemies)
            Demand(!SeeEachOther(one, other), one, "sees " + PlaceOf(other) + "of the other side");
        }
      }
    }
  }
  void CheckLinks() {
    for (const LevelLink& link : level_.links) {
      Demand(NearestOnMesh(link.from, kNearGround).has_value(), link, "begins off the navigation mesh");
      Demand(NearestOnMesh(link.to, kNearGround).has_value(), link, "ends off the navigation mesh");
    }
  }
  void CheckKits() {
    std::set<std::string> kits{"MedKit", "Ammo"};  // those that each map has
    for (const LevelObject& object : level_.objects) {
      if (!object.templatePath.starts_with(kKits)) continue;
      DemandWay(object.at, object);
      kits.erase(object.templatePath.substr(std::strlen(kKits)));
    }
    for (const std::string& kit : kits) faults_.push_back("objects lack a " + (kKits + kit));
  }

  void CheckPaths() {
    for (const auto& [name, points] : level_.paths) {
      for (std::size_t i = 0; i < points.size(); ++i) DemandWay(points[i], {name, i});
    }
  }

  void CheckGround() {
    if (std::ranges::find(level_.blocks, "ChasePoints", &LevelBlock::layer) == level_.blocks.end())
      faults_.push_back("blocks lack the layer ChasePoints, without which nobody is chased");
    const Survey survey(level_);
    Neighbourhoods seen, open, low, trapped;
    for (const auto& [from, to] : survey.ViewsBeyond(kLongView))
      if (seen.IsNew(from)) faults_.push_back(TextOf(from) + " can be seen from as far as " + TextOf(to));
    for (const Vec3 place : survey.WithoutCoverWithin(kToCover))
      if (open.IsNew(place)) faults_.push_back(TextOf(place) + " has no cover near it");
    for (const Vec3 place : survey.BelowCeilingsLowerThan(kHeadroom))
      if (low.IsNew(place)) faults_.push_back(TextOf(place) + " has too low a ceiling");
    for (const Vec3 place : survey.WithOneWayOut())
      if (trapped.IsNew(place)) faults_.push_back(TextOf(place) + " has only one way out");
  }

  const Level& level_;
  std::vector<std::string> faults_;
};

template <class Entry>
void NoteUnknown(const Json& level, const char* list, std::vector<std::string>& unknown) {
  const Json entries = level.value(list, Json::array());
  for (std::size_t i = 0; i < entries.size(); ++i) {
    for (const auto& [name, member] : entries[i].items()) {
      const auto& known = Entry::kFieldNames;
      if (std::find(known.begin(), known.end(), name) == known.end())
        unknown.push_back(PlaceOf({list, i}) + "has the unknown member " + name);
    }
  }
}

bool CheckMap(const MatchMap& map) {
  const std::string path = "levels/" + map.level;
  SceneObject& scene = Create(map.level);
  const PlacedLevel placed = BuildLevel(scene, map.level);
  std::vector<std::string> faults = FaultsOf(placed, map.hasMonsters);
  const std::vector<std::string> unknown = UnknownMembers(Resources::Load<TextResource>(path)->text);
  faults.insert(faults.end(), unknown.begin(), unknown.end());
  for (const std::string& fault : faults) Log::Error(path + ": " + fault);
  DestroyNow(&scene);
  return faults.empty();
}

}

std::vector<std::string> FaultsOf(const PlacedLevel& level, bool hasMonsters) {
  return LevelCheck(level.plan).Run(hasMonsters);
}

std::vector<std::string> UnknownMembers(const std::string& text) {
  const Json level = Json::parse(text);
  std::vector<std::string> unknown;
  NoteUnknown<LevelBlock>(level, "blocks", unknown);
  NoteUnknown<LevelWall>(level, "walls", unknown);
  NoteUnknown<LevelStairs>(level, "stairs", unknown);
  NoteUnknown<LevelRamp>(level, "ramps", unknown);
  NoteUnknown<LevelSpawn>(level, "spawns", unknown);
  NoteUnknown<LevelLink>(level, "links", unknown);
  NoteUnknown<LevelLamp>(level, "lamps", unknown);
  return unknown;
}

bool CheckMaps() {
  const std::vector<MatchMap>& maps = MatchMaps();
  return std::count_if(maps.begin(), maps.end(), CheckMap) == std::ssize(maps);
}
