/*
 * Collects kill feed messages, passes them to the other games, and ages, colours and slides them
 * until they expire. OnKillFeed receives an event and either handles it in this game or sends it
 * with Call, which ends in AddNewKillFeed in the receiving games. Additions, new colours and
 * expiries set updateNeeded, and EachFrame hands the list to the panel as soon as there is one, so
 * messages that arrive before the HUD wait for it. The list runs from newest to oldest, and a
 * line's index is also its index in the panel.
 */
#include "game/match/rules/kill_feed.h"

#include "engine/time/time.h"
#include "game/framework/texts/localization.h"
#include "game/match/event_handler.h"
#include "game/match/hud/color_keys.h"
#include "game/match/hud/combos.h"
#include "game/match/hud/hud.h"
#include "game/match/rules/room_menu.h"

namespace {

// This is a cap, not a default: a message sent with 5 seconds keeps them, one sent with 30 gets
// 10.
constexpr float kLongestTime = 10;  // seconds for which a message is shown
constexpr float kSlideTime = 0.3f;
constexpr int kLongestName = 20, kLongestWords = 40;  // characters; these texts come from other players

// Cuts between code points instead of bytes, so a character that takes several bytes in UTF-8
// isn't torn apart. A name of 25 characters keeps its first 20.
std::string Shortened(const std::string& text, int longest) {
  if (CharacterCount(text) <= longest) return text;
  return FromCodePoints(ToCodePoints(text).substr(0, longest));
}

struct FeedColors {
  Color killer, killed;
};

// Without teams, the colours are fixed and only the killed player is dimmed. Otherwise the
// killer's side decides: if an opponent kills one of ours, the killer gets OtherTeamColor and the
// killed player MyTeamColor. If both were in one team, both names get the killer's colour.
FeedColors ColorsOf(GameMode mode, bool ownLine, bool killedTeammate) {
  if (mode == GameMode::FFA) return {Color::White, Color::White.WithAlpha(0.6f)};
  const Color killer = ownLine ? ColorKeys::MyTeamColor : ColorKeys::OtherTeamColor;
  const Color opponent = ownLine ? ColorKeys::OtherTeamColor : ColorKeys::MyTeamColor;
  return {killer, killedTeammate ? killer : opponent};
}

}

void kv_KillFeed::WhenCreated() {
  roomMenu = Get<kv_RoomMenu>();
}
void kv_KillFeed::WhenEnabled() {
  // Forgets a slide that was cut short when the component was disabled.
  animationTime = -1;
  kv_EventHandler::OnKillFeed.Hear(this, &kv_KillFeed::OnKillFeed);
  // The first bots are announced before the player has a team.
  kv_EventHandler::OnLocalPlayerSpawn.Hear(this, &kv_KillFeed::ColorLines);
}

void kv_KillFeed::ListCalls(CallList& calls) {
  calls.Add("AddNewKillFeed", &kv_KillFeed::AddNewKillFeed);
}

void kv_KillFeed::OnKillFeed(const std::string& t_Killer, const std::string& t_Killed,
                             const std::string& t_HowKill, const std::string& t_team, int t_GunID,
                             float t_Timer, bool isKilledTeammate) {
  if (roomMenu && roomMenu->IsTutor()) return;
  const int time = static_cast<int>(t_Timer);
  if (t_GunID == kv_EventHandler::Left) {  // each game notices this by itself
    // Called directly: if each game sent this message to all, four games would show it four times.
    AddNewKillFeed(t_Killer, t_Killed, t_HowKill, t_team, t_GunID, time, isKilledTeammate);
  } else if (t_GunID == kv_EventHandler::Streak && Hud()) {
    Hud()->View().CombosController->AddComboItem(Localization::Instance()->GetValueByKey(t_HowKill));
  } else {
    Call(&kv_KillFeed::AddNewKillFeed, To::All, Kept::No, t_Killer, t_Killed, t_HowKill, t_team, t_GunID,
         time, isKilledTeammate);
  }
}

void kv_KillFeed::AddNewKillFeed(const std::string& killer, const std::string& killed, const std::string& how,
                                 const std::string& team, int gunId, int time, bool killedTeammate) {
  // The key is translated here rather than by the sender, so each player reads the message in
  // their own language. It must be translated before it is shortened, or a cut key would not be
  // found. Both colours are placeholders until ColorLines runs.
  m_KillFeed.emplace(m_KillFeed.begin(), Shortened(killer, kLongestName), Shortened(killed, kLongestName),
                     Shortened(Localization::Instance()->GetValueByKey(how), kLongestWords), gunId, Color(),
                     Color(), std::min(static_cast<float>(time), kLongestTime), killedTeammate);
  m_KillFeed.front().m_Team = team;
  // One message is added per call, so dropping one is enough to get back to the limit.
  if (static_cast<float>(m_KillFeed.size()) > MaxNotify) DropOldest();
  ColorLines();
  animationTime = 0;
}

// Keeps messages about players who have left, if possible. They are shown nowhere else, and the messages
// about the bots that replace them would push them out.
void kv_KillFeed::DropOldest() {
  // The search runs from the oldest message and stops before the newest, so the one just added
  // isn't chosen by it. The list must not be empty here.
  const auto newest = std::prev(m_KillFeed.rend());
  const auto told = std::find_if(m_KillFeed.rbegin(), newest, [](const KillFeedDesc& line) {
    return line.m_GunID != kv_EventHandler::Left;
  });
  // With A, B, C, L, L from newest to oldest, where L are messages about players who left, C goes.
  // If all but the newest are such messages, the oldest goes. The base of a reverse iterator lies
  // one element behind the one it refers to, hence std::prev.
  m_KillFeed.erase(told == newest ? std::prev(m_KillFeed.end()) : std::prev(told.base()));
}

// Colours every line again, not just the new one, because IsOwnSide may answer differently once
// the local player has a team.
void kv_KillFeed::ColorLines() {
  for (KillFeedDesc& line : m_KillFeed) {
    const FeedColors colors = ColorsOf(GetGameMode(), IsOwnSide(line.m_Team), line.m_IsKilledTeammate);
    line.m_KillerColor = colors.killer;
    line.m_KilledColor = colors.killed;
  }
  updateNeeded = true;
}

GamePlayHUDController* kv_KillFeed::Hud() const {
  return roomMenu ? roomMenu->GamePlayHUD.Get() : nullptr;
}

void kv_KillFeed::EachFrame() {
  GamePlayHUDController* hud = Hud();
  KillFeedController* panel = hud ? hud->View().KillFeedController.Get() : nullptr;
  if (panel) Slide(*panel);
  // Comes before the update, so that lines which expire in this frame are already missing from the
  // list the panel gets.
  AgeLines(panel);
  if (!panel || !updateNeeded) return;
  panel->UpdateKillFeed(m_KillFeed);
  updateNeeded = false;
}

void kv_KillFeed::Slide(KillFeedController& panel) {
  if (animationTime < 0) return;
  animationTime += Time::FrameTime();
  const float share = Clamp01(animationTime / kSlideTime);
  // Squaring makes the slide start slowly and speed up: after 0.15 of 0.3 seconds, share is 0.5
  // and the panel gets 0.25.
  panel.Animate(share * share);
  if (share >= 1) animationTime = -1;
}

// Messages also expire while the waiting screen or the pause covers them. Those about players who have left
// are kept until they can be seen.
void kv_KillFeed::AgeLines(KillFeedController* panel) {
  const bool isSeen = panel && panel->Owner().Active();
  for (std::size_t i = 0; i < m_KillFeed.size();) {
    KillFeedDesc& line = m_KillFeed[i];
    if (isSeen || line.m_GunID != kv_EventHandler::Left) line.m_Timer -= Time::FrameTime();
    if (panel) panel->UpdateAlpha(static_cast<int>(i), line);
    if (line.m_Timer > 0) {
      ++i;
    } else {
      // The next line moves to index i, so i must not advance here, or that line would be skipped
      // in this frame.
      m_KillFeed.erase(m_KillFeed.begin() + static_cast<std::ptrdiff_t>(i));
      updateNeeded = true;
    }
  }
}
