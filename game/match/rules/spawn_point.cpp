// Where players, bots and monsters appear: the arena's spawn points, and how a match chooses one of them.
#include "game/match/rules/spawn_point.h"

#include "engine/base/random.h"
#include "engine/picture/renderers.h"
#include "game/framework/rooms/player_properties.h"
#include "game/match/bots/ai_sync.h"
#include "game/match/player/player_settings.h"
#include "game/match/rules/game_manager.h"
#include "game/match/rules/utility_helper.h"
#include "services/rooms/client.h"
#include "services/rooms/network_view.h"

namespace {

// Minimum distance in metres between a new fighter and its enemies. The second one applies if no spawn point
// satisfies the first, and always to teammates: a team's spawn points are close together.
constexpr std::array kRoomToLive{9.0f, 1.5f};

Team TeamOf(const kv_PlayerSettings& fighter) {
  if (const auto* bot = fighter.Get<kv_AISync>()) return bot->Team();
  const auto& view = fighter.View();
  return view ? kv_PhotonHelper::GetTeamEnum(Rooms::FindPlayer(view->OwnerId())) : Team::None;
}

// Whether the fighter is too close to the spawn point for its enemies to appear there, or for its teammates.
// Monsters may appear next to players.
bool Occupies(const kv_PlayerSettings& fighter, const SceneObject& point, float roomToEnemies) {
  const float distance = Distance(fighter.Owner().Position(), point.Position());
  if (!fighter.Owner().Active() || distance >= roomToEnemies) return false;
  const Team team = point.Get<kv_SpawnPoint>()->m_Team;
  if (distance < kRoomToLive.back()) return true;
  return team != Team::Morkins && (team == Team::All || TeamOf(fighter) != team);
}

}

void kv_SpawnPoint::WhenEnabled() {
  if (kv_GameManager* manager = kv_UtilityHelper::GetGameManager()) manager->RegisterSpawnPoint(*this);
}

void kv_SpawnPoint::WhenStarted() {
  SpawnSpace = 0.4f;
  if (Renderer* look = Get<Renderer>()) look->SetEnabled(false);
}

// --- choosing a point ---

kv_GameManager::Points& kv_GameManager::PointsOf(Team team) {
  switch (team) {
    case Team::Delta:
      return DeltaSpawnPoint;
    case Team::Recon:
      return ReconSpawnPoint;
    case Team::Players:
      return PlayerSpawnPoint;
    case Team::Morkins:
      return MorkinSpawnPoint;
    default:
      return AllSpawnPoints;
  }
}

void kv_GameManager::RegisterSpawnPoint(kv_SpawnPoint& point) {
  PointsOf(point.m_Team).push_back(&point.Owner());
}

// Returns the points without any enemies nearby. If there are none, returns those that aren't occupied, or
// else all points.
kv_GameManager::Points kv_GameManager::FreeOnes(const Points& points) {
  // Also finds fighters created in this frame.
  const auto fighters = kv_UtilityHelper::GetRootGameObjects<kv_PlayerSettings>();
  for (const float room : kRoomToLive) {
    Points free;
    std::ranges::copy_if(points, std::back_inserter(free), [&](const auto& point) {
      return std::ranges::none_of(fighters,
                                  [&](const auto* fighter) { return Occupies(*fighter, *point, room); });
    });
    if (!free.empty()) return free;
  }
  return points;
}

// Players who spawn at the same moment see each other too late. So this divides the points between the
// members of a team, in the same way in all their games. At the start of a match, most of them have no team
// yet. Each death changes the shares, so that players don't always come back at the same points.
kv_GameManager::Points kv_GameManager::OwnShare(const Points& points, Team team) const {
  std::size_t members = 0, place = 0, deaths = 0;
  for (const PlayerPtr& player : Rooms::Players()) {
    if (!player->isLocal && ExpectedTeam(player) != team) continue;
    if (player->isLocal) place = members;
    ++members;
    deaths += static_cast<std::size_t>(std::max(0, PlayerProperties::GetDeaths(player)));
  }
  const std::size_t shares = std::max<std::size_t>(members, 1);
  const Points free = FreeOnes(points);
  Points share;
  for (std::size_t i = 0; i < points.size(); ++i) {
    if ((i + deaths) % shares == place && std::ranges::count(free, points[i]) > 0) share.push_back(points[i]);
  }
  return share.empty() ? free : share;
}

kv_GameManager::SpawnPlace kv_GameManager::GetSpawn(const Points& points) const {
  if (points.empty()) {
    Log::Warning("The scene has no spawn point for this team.");
    return {Owner().Position(), Owner().Rotation()};
  }
  Random& dice = Random::Shared();
  const SceneObject& point = *dice.Pick(FreeOnes(points));
  const Vec3 aside = dice.InUnitSphere() * point.Get<kv_SpawnPoint>()->SpawnSpace;
  return {point.Position() + Vec3(aside.x, 0, aside.z), point.Rotation()};
}
