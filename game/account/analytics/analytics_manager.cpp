/*
 * Turns game actions into named events, saves the counters that go with them and hands each event
 * to the sending queue. Events pass through LogEventParams, which also saves the latest name; at
 * the next launch Initialize reads it to tell whether the run ended in the middle of a match.
 * LogEventParamsOnce puts a saved marker in front of that path, and the milestone methods rely on
 * it to offer every threshold passed so far without repeating one. TrackBattleStart has to come
 * before the deployments of a match, because it clears the list of groups and restarts the frame
 * rate measurement.
 */
#include "game/account/analytics/analytics_manager.h"

#include "engine/base/json.h"
#include "engine/storage/settings.h"
#include "game/account/analytics/analytics_queue.h"
#include "game/account/playfab_manager.h"
#include "game/account/purchases/purchase_context.h"
#include "game/framework/console/counters.h"
#include "game/framework/core/tutorial.h"

namespace {

constexpr const char* kLastEvent = "LastSentEvent";
// Looks like a marker of LogEventParamsOnce, but CheckFPS sets it by itself without the measured
// value. Otherwise a different average would count as a new event and be reported again.
constexpr const char* kAverageReport = "Event Average FPS";
constexpr double kAverageSeconds = 30;

int Statistic(const char* name) {
  return PlayFabManager::Instance()->GetStatistics(name);
}

// All numbers from `first` to 10, then 20, 30 and so on up to `last`.
std::vector<int> Thresholds(int first, int last) {
  // The result must ascend, because its users stop at the first threshold that is too high.
  // Thresholds(0, 90) gives 0 to 10, then 20, 30 and so on to 90.
  std::vector<int> all;
  for (int i = first; i <= 10; ++i) all.push_back(i);
  for (int i = 20; i <= last; i += 10) all.push_back(i);
  return all;
}

}

void AnalyticsManager::Init() {
  Instance()->Initialize();
}

// Meant for one call per run: each call counts another launch.
void AnalyticsManager::Initialize() {
  launchCount = Settings::GetInt("LaunchCount") + 1;
  Settings::SetInt("LaunchCount", launchCount);
  checkGunSkinCount = Settings::GetInt("CheckGunSkinCount");
  // Comes before the last event is read, yet doesn't disturb it: after the first run its marker
  // exists, so it returns without logging.
  TrackFirstLaunch();
  // The last run ended during a match: the player left it by quitting the game.
  const std::string last = Settings::GetText(kLastEvent);
  // Both names are written by LogEventParams at the start of a match. Any later event, such as
  // "Win" or "Lose", replaces them, so finding one here means that nothing was logged afterwards.
  if (last == "IP Deployed" || last == "Deploy") TrackChurn();
  OrvantaPurchaseContext::Instance()->OnSuccessPurchase.Add(this, &AnalyticsManager::TrackBuySkinInPack);
}

void AnalyticsManager::LogEventParams(const std::string& eventName, const std::string& value) {
  // Saves the name without its value, so that "Deploy: 5" is found as plain "Deploy" at the next
  // launch.
  Settings::SetText(kLastEvent, eventName);
  NorvelAnalyticsEventManager::Instance()->AddEvent(value.empty() ? eventName : eventName + ": " + value);
}

void AnalyticsManager::LogEventParamsOnce(const std::string& eventName, const std::string& value) {
  // The value is part of the marker, so "Event Kills: 10" and "Event Kills: 30" are remembered
  // separately and each is reported once.
  const std::string marker = "Event " + eventName + (value.empty() ? "" : ": " + value);
  if (Settings::Has(marker)) return;
  LogEventParams(eventName, value);
  Settings::SetInt(marker, 1);
}

void AnalyticsManager::TapSignal(const std::string& what) {
  // A tap gives two events: for "weapon" these are "New signal weapon" and "Tap on new signal
  // weapon".
  Signal(what);
  LogEventParams("Tap on new signal " + what);
}

// --- counters ---

MatchResultState AnalyticsManager::LastMatchResult() {
  // Read from the settings on first use and then kept in memory. If nothing was saved, or the text
  // can't be read, the result is None.
  if (!lastMatchResult && Settings::Has("LastMatchResult")) {
    lastMatchResult = ReadJson<MatchResultState>(Settings::GetText("LastMatchResult"), "LastMatchResult");
  }
  return lastMatchResult.value_or(MatchResultState::None);
}
void AnalyticsManager::SetLastMatchResult(MatchResultState result) {
  lastMatchResult = result;
  Settings::SetText("LastMatchResult", JsonText(result));
}
int AnalyticsManager::LosesInRowCount() const {
  return Settings::GetInt("LosesInRowCount");
}
void AnalyticsManager::SetLosesInRowCount(int count) {
  Settings::SetInt("LosesInRowCount", count);
}
int AnalyticsManager::LaunchCorranCount() const {
  return Settings::GetInt("LaunchCorranCount");
}
void AnalyticsManager::SetLaunchCorranCount(int count) {
  Settings::SetInt("LaunchCorranCount", count);
}
int AnalyticsManager::LaunchMorkinModeCountForPromoIap() const {
  return Settings::GetInt("LaunchMorkinModeCount");
}
void AnalyticsManager::SetLaunchMorkinModeCountForPromoIap(int count) {
  Settings::SetInt("LaunchMorkinModeCount", count);
}
void AnalyticsManager::SetCheckGunSkinCount(int count) {
  checkGunSkinCount = count;
  Settings::SetInt("CheckGunSkinCount", count);
}
void AnalyticsManager::SetCheckQGVLuxuryPackCount(int count) {
  checkQGVLuxuryPackCount = count;
  Settings::SetInt("CheckQGVLuxuryPackCount", count);
}

// --- milestones: each threshold is reported only once ---

void AnalyticsManager::Milestones(const std::string& eventName, int reached,
                                  const std::vector<int>& thresholds) {
  // Needs ascending thresholds, since it returns at the first one above `reached`. With 12 kills
  // it offers 1, 3, 5 and 10; those already marked are dropped, and any that an earlier call
  // missed are caught up.
  for (const int threshold : thresholds) {
    if (threshold > reached) return;
    LogEventParamsOnce(eventName, std::to_string(threshold));
  }
}

void AnalyticsManager::TrackBattle(int battles) {
  // Doesn't use Milestones because the number stands inside the event's name instead of being its
  // value.
  for (const int threshold : Thresholds(0, 100)) {
    if (threshold > battles) return;
    LogEventParamsOnce(Format("Battle {0} Complete", threshold));
  }
}

void AnalyticsManager::TrackPlayerLevel(int level) {
  LogEventParamsOnce("New level");
  Milestones("Player level", level, Thresholds(0, 90));
  // The thresholds above end at 90, so 100 is reported here, from level 100 on.
  if (level > 99) LogEventParamsOnce("Player level", "100");
}

void AnalyticsManager::TrackKills(int kills) {
  constexpr int kVeryMany = 550;
  Milestones("Kills", kills, {1, 3, 5, 10, 30, 50, 100, 200, 300, 400, 500});
  if (kills > kVeryMany) LogEventParamsOnce("Kills", "Over 500 Kills");
}

void AnalyticsManager::TrackBattleStart(int battleNumber) {
  if (!Tutorial::IsDone()) return;
  // Stops the measurement of the previous match, so that two never run side by side.
  StopRoutine(checkingFPS);
  checkingFPS = StartRoutine(CheckFPS());
  // RememberDeployed counts a group only if it isn't in this list yet. Clearing it at the start
  // lets a match with several Corran deployments raise the counter by one.
  LastLaunchCharactersName.clear();
  // Logs nothing between milestones: battle 15 has no threshold that battle 10 didn't have. In
  // such matches only "IP Deployed" shows that a match was going on.
  Milestones("Deploy", battleNumber, Thresholds(1, 90));
  if (battleNumber > 99) LogEventParamsOnce("Deploy", "100");
}

void AnalyticsManager::TrackAccountCreationSuccess() {
  LogEventParamsOnce("Account Creation Success");
  // Zero is a milestone too: this gives "Battle 0 Complete", and the next line gives "New level"
  // and "Player level: 0".
  TrackBattle(0);
  TrackPlayerLevel(0);
}

// --- matches ---

void AnalyticsManager::TrackTutorialComplete() {
  if (Tutorial::IsDone()) LogEventParamsOnce("Tutor Completed");
}

void AnalyticsManager::TrackChurn() {
  if (!Tutorial::IsDone()) return;
  // The statistic counts earlier battles, so a value of 5 gives "Churn: 6", the battle that was
  // left.
  LogEventParamsOnce("Churn", std::to_string(Statistic("NumOfBattles") + 1));
  StopRoutine(checkingFPS);
}

void AnalyticsManager::TrackWins(int) {
  // TrackLose looks at this result, so the first loss after a win doesn't raise the counter.
  SetLastMatchResult(MatchResultState::Win);
  LogEventParams("Win");
  SetLosesInRowCount(0);
}

// Counts losses in a row, without the first one after a win.
void AnalyticsManager::TrackLose() {
  // Has to read the earlier result before the next line overwrites it. A win followed by three
  // losses gives 0, 1 and 2.
  if (LastMatchResult() == MatchResultState::Lose) SetLosesInRowCount(LosesInRowCount() + 1);
  SetLastMatchResult(MatchResultState::Lose);
  LogEventParams("Lose");
}

void AnalyticsManager::TrackRealPlayersBattle() {
  if (Statistic("NumOfWins") > 0) LogEventParams("Real Players Battle");
}
void AnalyticsManager::TrackAllPlayersBattle() {
  if (Statistic("NumOfWins") > 0) LogEventParams("All Players Battle");
}

Routine AnalyticsManager::CheckFPS() {
  // Once an average has been reported, later matches don't measure at all.
  if (Settings::Has(kAverageReport)) co_return;
  FPSCounter counter;
  float sum = 0;
  int samples = 0;
  const double start = Time::RealNow();
  while (Time::RealNow() - start < kAverageSeconds) {
    co_await FrameEnd();
    // Only frames for which Update returns true add a sample; the others just let time pass.
    if (!counter.Update()) continue;
    ++samples;
    sum += counter.current;
  }
  // It may have been reported in the meantime. Without any frames there is nothing to report.
  if (samples == 0 || Settings::Has(kAverageReport)) co_return;
  // A sum of 1770 over 30 samples is reported as "Average FPS 59".
  LogEventParams("Average FPS " + std::to_string(RoundToInt(sum / static_cast<float>(samples))));
  Settings::SetInt(kAverageReport, 1);
}

// --- equipment ---

void AnalyticsManager::TrackUserMoreThanOneIP() {
  const int selected = Settings::GetInt("CountUseIP");
  // The count goes up to 3 and then stays there. The event belongs to the second call, which finds
  // 1 saved.
  if (selected > 2) return;
  Settings::SetInt("CountUseIP", selected + 1);
  if (selected == 1) LogEventParamsOnce("User more than one IP");
}

void AnalyticsManager::Track2ndSlot(const std::string& type) {
  if (type == "MedKit") LogEventParamsOnce("2nd slot for medikits");
  if (type == "Grenade") LogEventParamsOnce("2nd slot for grenades");
}

void AnalyticsManager::TrackArmor(const std::string& armorId) {
  // Kestrun starts at Armor2 where Sundral starts at Armor1, so matching pieces share a value. As
  // the event is sent once per value, the second group adds nothing.
  static const OrderedMap<std::string, std::string> kKnown{
      {"Kestrun::BodyArmor::Armor2", "BodyArmor 1"}, {"Sundral::BodyArmor::Armor1", "BodyArmor 1"},
      {"Kestrun::BodyArmor::Armor3", "BodyArmor 2"}, {"Sundral::BodyArmor::Armor2", "BodyArmor 2"},
      {"Kestrun::LegsArmor::Armor2", "LegArmor 1"},  {"Sundral::LegsArmor::Armor1", "LegArmor 1"},
      {"Kestrun::LegsArmor::Armor3", "LegArmor 2"},  {"Sundral::LegsArmor::Armor2", "LegArmor 2"}};
  // Must come before the general rule below, which would turn "Kestrun::LegsArmor::Armor2" into
  // "LegsArmor 2" instead of "LegArmor 1".
  if (const std::string* value = kKnown.Find(armorId)) return LogEventParamsOnce("Armor", *value);
  const auto parts = Split(Replace(armorId, "::", ":"), ":");
  if (parts.size() != 3) return;
  const std::string name = Replace(parts[2], "Corran", "");
  // The check for an empty name protects back(). Names that don't end in a digit aren't reported.
  if (name.empty() || name.back() < '0' || name.back() > '9') return;
  // A last part "CorranArmor3" under "BodyArmor" is shortened to "Armor3" and reported as
  // "BodyArmor 3 Corran".
  LogEventParamsOnce("Armor", parts[1] + " " + name.back() + (name == parts[2] ? "" : " Corran"));
}
