// Who gets points for a kill, how many, and the messages about it. Each game only adds to the score of its
// own player. The master's game also does so for the bots.
#include "engine/time/time.h"
#include "game/account/character/armor.h"
#include "game/framework/rooms/player_properties.h"
#include "game/match/bots/ai_sync.h"
#include "game/match/event_handler.h"
#include "game/match/player/player_damage_manager.h"
#include "game/match/rules/utility_helper.h"
#include "services/rooms/client.h"

namespace {

using Feed = kv_EventHandler::Feed;

constexpr int kSpreeKills = 4;
constexpr int kBotKill = 10, kTeammateKilled = -20, kMonsterKill = 10;
// Minimum damage for an assist, relative to the victim's maximum health and armour.
constexpr float kAssist = 0.3f, kCriticalAssist = 0.5f;

// Points for an action of the local player. `word` is the text key of a message; if it's empty, none is
// shown.
struct Praise {
  int points;
  const char* word;
};
constexpr Praise kKill{10, ""}, kHeadShot{15, "gp_headshot"}, kButchered{12, "gp_butchered"},
    kGrenadeKill{12, "gp_grenade_kill"}, kFirstBlood{15, "gp_first_blood"}, kRevenge{15, "gp_revenge"},
    kComboBreaker{15, "gp_combo_braker"}, kKillingSpree{25, "gp_killing_spree"},
    kKillAssist{2, "gp_kill_assist"}, kCriticalKillAssist{5, "gp_critical_assist"},
    kAccident{-10, "gp_has_accident"}, kSuicide{-15, "gp_committed_suicide"};
constexpr std::array kMultikills{Praise{25, "gp_double_kill"}, Praise{35, "gp_triple_kill"},
                                 Praise{40, "gp_multikill"}};

int Tell(const Praise& praise) {
  if (*praise.word) kv_EventHandler::KillEvent({}, {}, praise.word, kv_PhotonHelper::myTeam(), Feed::Streak);
  return praise.points;
}

const Praise& PraiseFor(const kv_PlayerDamageManager::Death& death) {
  if (death.weaponType == "Knife") return kButchered;
  if (death.weaponType == "Launcher") return kGrenadeKill;
  return death.headShot ? kHeadShot : kKill;
}

void AddScore(kv_AISync& bot, int points) {
  bot.score += points;
  PlayerProperties::PostTeamScore(bot.Team(), points);
}

}

// --- the local player's score ---

bool kv_PlayerDamageManager::IsTeammate() const {
  const auto* sync = Get<kv_PlayerSync>();
  return GetGameMode() == GameMode::TDM && sync && IsOwnSide(sync->RemoteTeam);
}

void kv_PlayerDamageManager::AddTeammateKill(const Death& death) {
  PlayerProperties::PostScore(Rooms::LocalPlayer(), kTeammateKilled);
  kv_EventHandler::KillEvent(LocalName(), Owner().name, death.weapon, myTeam(), Feed::TeammateKilled, -1,
                             true);
}

// KillEnemyEvent may add the points for a killing spree, before the points for the kill itself are added.
// Each PostScore adds to the result of the previous one.
void kv_PlayerDamageManager::AddKill(const Death& death) {
  const PlayerPtr player = Rooms::LocalPlayer();
  kv_EventHandler::KillEvent(LocalName(), NameInFeed(), death.weapon, myTeam(), death.weaponId);
  const int kills = PlayerProperties::GetKills(player);
  Properties changes{{PropiertiesKeys::KillsKey, kills + 1}};
  int points = Tell(PraiseFor(death));
  if (kills == 0 && PlayerProperties::PostFirstBloodValue()) points += Tell(kFirstBlood);
  const std::string lastKiller = PlayerProperties::GetLastKillerName(player);
  if (!lastKiller.empty() && lastKiller == Owner().name) {
    changes[PropiertiesKeys::KillerKey] = std::string();
    points += Tell(kRevenge);
  }
  if (killingSpreeActivated) points += Tell(kComboBreaker);
  kv_EventHandler::KillEnemyEvent();
  PlayerProperties::PostScore(player, points, false, changes);
}

void kv_PlayerDamageManager::AddPenalty(const std::string& weaponType) {
  const Praise& blame = weaponType == "Accident" ? kAccident : kSuicide;
  kv_EventHandler::KillEvent(LocalName(), {}, blame.word, myTeam(), Feed::OwnFault);
  PlayerProperties::PostScore(Rooms::LocalPlayer(), blame.points);
}

// Counts the kills of one life.
void kv_PlayerDamageManager::OnKillEnemy() {
  if (++killingSpree == kSpreeKills) {
    killingSpree = 0;
    PlayerProperties::PostScore(Rooms::LocalPlayer(), Tell(kKillingSpree));
    Call(&kv_PlayerDamageManager::SyncKillingSpree, To::All, Kept::Yes, true);
  }
  const auto elapsed = static_cast<float>(Time::Now() - multiKillComboTimestamp);
  if (multiKillComboTimestamp > 0 && elapsed < multiKillComboThreshold) {
    StopRoutine(multiKill);
    multiKill = StartRoutine(ShowMultikillEvent(multiKillComboThreshold - elapsed, ++multiKillCombo));
  } else {
    multiKillCombo = 0;
    multiKillComboTimestamp = Time::Now();
  }
}

Routine kv_PlayerDamageManager::ShowMultikillEvent(float wait, int combo) {
  co_await Seconds(wait);
  const auto place = std::min(static_cast<std::size_t>(combo), kMultikills.size()) - 1;
  PlayerProperties::PostScore(Rooms::LocalPlayer(), Tell(kMultikills[place]));
}

// --- the bots' scores ---

// Bots get no kill or points for killing themselves. Unlike players, they don't lose points.
void kv_PlayerDamageManager::AddBotKill(const Death& death) {
  if (AISync && AISync->aiName == death.from) {
    return kv_EventHandler::KillEvent(NameInFeed(), {}, kSuicide.word, std::string(EnumName(AISync->Team())),
                                      Feed::OwnFault);
  }
  for (kv_AISync* bot : kv_UtilityHelper::GetRootGameObjects<kv_AISync>()) {
    if (bot->aiName == death.from) AddKillOf(*bot, death);
  }
}

// A monster takes the whole score of the bot that it kills.
void kv_PlayerDamageManager::AddKillOf(kv_AISync& killer, const Death& death) {
  ++killer.kills;
  if (!killer.IsMorkin()) {
    AddScore(killer, kBotKill);
  } else if (AISync) {
    const int taken = std::exchange(AISync->score, 0);
    PlayerProperties::PostTeamScore(killer.Team(), taken != 0 ? taken : kMonsterKill);
    if (taken != 0) PlayerProperties::PostTeamScore(Team::Players, -taken);
    AISync->SendStats();
  }
  kv_EventHandler::KillEvent(killer.IsMorkin() ? kv_AISync::MorkinName() : killer.aiName,
                             killer.IsMorkin() ? Owner().name : NameInFeed(), death.weapon,
                             std::string(EnumName(killer.Team())), death.weaponId);
  killer.SendStats();
}

// --- assists ---

void kv_PlayerDamageManager::RewardHelpers(const std::string& killer) {
  if (!isMine() && killer != LocalName() && !IsTeammate()) {
    const int points = GetAssistScore(LocalName(), true);
    if (points > 0) PlayerProperties::PostScore(Rooms::LocalPlayer(), points, true);
  }
  if (!Rooms::IsMaster() || damages.Size() < 2) return;
  for (kv_AISync* bot : kv_UtilityHelper::GetRootGameObjects<kv_AISync>()) {
    const int points = bot->IsMorkin() || bot->aiName == killer ? 0 : GetAssistScore(bot->aiName, false);
    if (points == 0) continue;
    AddScore(*bot, points);
    ++bot->assists;
    bot->SendStats();
  }
}

int kv_PlayerDamageManager::GetAssistScore(const std::string& player, bool showEvent) {
  const float share = damages.Get(player) / (maxHealth + (armor ? armor->MaxValue() : 0));
  if (share < kAssist) return 0;
  const Praise& praise = share < kCriticalAssist ? kKillAssist : kCriticalKillAssist;
  return showEvent ? Tell(praise) : praise.points;
}

std::string kv_PlayerDamageManager::NameInFeed() const {
  return AISync && AISync->IsMorkin() ? kv_AISync::MorkinName() : Owner().name;
}
