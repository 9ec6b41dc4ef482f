/*
 * Fills and runs the screen after a death. The data comes either from the kill, through the long
 * Show, or from the room's properties, through ChangeFollowInfo, and both end in UpdatePlayerInfo.
 * That method remembers the name and picture address, by which ShowScore and the picture callback
 * later find the right player. While the panels are active, EachFrame updates their opacity, the
 * saturation and the score. The menu found in OnCreate decides between the layouts for watching
 * and for waiting.
 */
#include "game/match/player/spectator.h"

#include "engine/base/text.h"
#include "engine/picture/material.h"
#include "engine/time/time.h"
#include "engine/ui/button.h"
#include "engine/ui/canvas_group.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "game/account/catalogue/pictures.h"
#include "game/account/own.h"
#include "game/account/playfab_manager.h"
#include "game/account/social/facebook_controller.h"
#include "game/framework/core/color_helper.h"
#include "game/framework/rooms/player_properties.h"
#include "game/framework/texts/localization_text.h"
#include "game/match/rules/game_manager.h"
#include "game/match/rules/live_score.h"
#include "game/match/rules/room_menu.h"
#include "game/match/rules/round_time.h"
#include "game/match/rules/utility_helper.h"
#include "game/widgets/gameplay_timer.h"
#include "game/widgets/item_widgets.h"
#include "game/widgets/player_sign.h"
#include "game/widgets/replay_kit.h"

namespace {

using Keys = PropiertiesKeys;

// From full colour to grey takes 1 / 0.05 = 20 seconds.
constexpr float kFadingRate = 0.05f;  // saturation lost per second while watching others
constexpr float kForever = std::numeric_limits<float>::infinity();
constexpr const char* kNoWeapon = "image_empty";

}

void SpectatorController::OnCreate() {
  if (const auto* match = kv_UtilityHelper::GetGameManager()) m_roomMenu = match->Get<kv_RoomMenu>();
  isTournament = Own::IsInTournament();
  View().tournamentGO->SetActive(isTournament);
  View().careerGO->SetActive(!isTournament);
  FacebookController::OnProfilePictureLoaded.Add(this, &SpectatorController::OnFBProfilePictureLoaded);
}

void SpectatorController::_OnEnable() {
  View().OnBtnContinueClickEvent.Hear(this, &SpectatorController::OnBtnContinueClick);
}

// --- opening and closing ---

void SpectatorController::Show(const std::string& killer, const std::string& weapon, int weaponRarity,
                               int weaponLevel, float time, std::int64_t killerRating, int killerLevel,
                               const std::string& killSign, const std::string& killSignColor,
                               const std::string& avatarUrl) {
  // A killer with the local player's own name means suicide. The layout and score are reset first,
  // then the killer's details are filled in.
  Show(time, killer == kv_PhotonHelper::LocalName());
  UpdatePlayerInfo(killer, weapon, weaponRarity, weaponLevel, killerRating, killerLevel, killSign,
                   killSignColor, avatarUrl);
}

void SpectatorController::Show(float time, bool suicide) {
  const SpectatorView& view = View();
  const ReplayKitManager& recorder = *ReplayKitManager::Instance();
  view.replayKitIndicator->SetActive(recorder.IsRecording() || recorder.IsBroadcasting());
  view.Panels->Owner().SetActive(true);
  // Resets the remembered score together with the text. If only the text were reset, a player
  // whose score equals the old value would keep showing 0, because ShowScore writes only on a
  // change.
  view.Score->text = ToText(shownScore_ = 0);
  const bool isWatching = IsWatching();
  for (const auto& part : {view.bottomMenuButtons, view.watchingGO}) part->SetActive(isWatching);
  // Hides the timer's parent rather than the timer, so that the frame disappears with it.
  for (const auto& part : {view.eliminatedGO, view.leftPanelMenuButtonGO, Ref(timer->Owner().Parent())})
    part->SetActive(!isWatching);
  SetSaturation(1);
  if (!isWatching) {
    // The cast drops the fraction: 4.9 seconds count down from 4.
    timer->InitialValue = static_cast<int>(time);
    timer->Init(-1, nullptr, kForever);
  }
  view.suicideGO->SetActive(suicide);
  view.playerGO->SetActive(!suicide);
}

// Without a menu this is false, and the screen falls back to the layout with the countdown.
bool SpectatorController::IsWatching() const {
  return m_roomMenu && m_roomMenu->GetGameMode() == GameMode::GV;
}

// Keeps the field and the material equal, since EachFrame calculates the next value from the
// field.
void SpectatorController::SetSaturation(float value) {
  saturate = value;
  View().greyscaleFX->material->SetFloat("_Saturate", saturate);
}

// Resets the saturation, too: the overlay isn't part of the panels, and stays visible.
void SpectatorController::Hide() {
  // From here on EachFrame returns early, so nothing later would restore the colours.
  View().Panels->Owner().SetActive(false);
  SetSaturation(1);
}

// --- the displayed player ---

void SpectatorController::UpdatePlayerInfo(const std::string& killer, const std::string& weapon,
                                           int weaponRarity, int weaponLevel, std::int64_t killerRating,
                                           int killerLevel, const std::string& killSign,
                                           const std::string& killSignColor, const std::string& avatarUrl) {
  const SpectatorView& view = View();
  ShowPicture(nullptr);  // removes the previous player's picture
  // Has to be set before the request, because the callback accepts only a picture with this
  // address.
  AvatarUrl = avatarUrl;
  if (!AvatarUrl.empty()) FacebookController::Instance()->LoadFacebookProfilePicture(AvatarUrl, false, false);
  // ShowScore looks up this name in every frame, so changing it also changes whose score is
  // displayed.
  view.KillerName->text = shownPlayer_ = killer;
  view.KillerLevel->text = Format("{0:00}", killerLevel);
  ShowKillSign(view.KillerIcon, killSign, killSignColor);
  if (const auto league = PlayFabManager::Instance()->TryGetLeague(killerRating)) {
    // The key is in lower case: a league named "Gold" would use "title_league_gold".
    view.LeagueName->SetLocalizationKey("title_league_" + ToLower(league->Name));
    view.LeagueIcon->tint = kv_ColorHelper::HexToColor(league->Color);
  }
  // An empty weapon name selects the placeholder picture, so the previous weapon doesn't remain.
  if (auto picture = PictureOf(weapon.empty() ? kNoWeapon : weapon))
    view.WeaponIcon->sprite = std::move(picture);
  view.WeaponLevel->text = ToText(weaponLevel);
  view.WeaponLevel->Owner().Parent()->SetActive(!isTournament);
  view.WeaponRarity->UpdateView(weaponRarity);
}

void SpectatorController::OnFBProfilePictureLoaded(const std::string& url,
                                                   const std::shared_ptr<Texture>& pic) {
  // Pictures arrive later, perhaps after the screen has moved on to another player, so an address
  // that no longer matches is ignored. The test for empty keeps a player without a picture from
  // matching an empty address.
  if (!AvatarUrl.empty() && AvatarUrl == url) ShowPicture(pic);
}

void SpectatorController::ShowPicture(const std::shared_ptr<Texture>& picture) {
  ShowProfilePicture(picture, View().fbImage, View().fbMask, View().KillerIcon);
}

void SpectatorController::ChangeFollowInfo(const std::string& follow) {
  // A name that isn't listed still reaches the screen, but with an empty table behind it.
  const PlayerPtr player = m_roomMenu ? m_roomMenu->FindListed(follow) : nullptr;
  const Properties card = player ? player->Table() : Properties();
  const auto text = [&card](const char* key) { return Property<std::string>(card, key); };
  const auto number = [&card](const char* key) { return Property<int>(card, key); };
  // Leaves the score alone: ShowScore fetches that of the new player in a following frame.
  UpdatePlayerInfo(follow, text(Keys::WeaponKey), number(Keys::WeaponRarityKey), number(Keys::WeaponLevelKey),
                   Property<std::int64_t>(card, Keys::RatingKey), number(Keys::LevelKey),
                   text(Keys::KillSignKey), text(Keys::KillSignColorKey), text(Keys::AvatarUrlKey));
}

void SpectatorController::ShowSwitchButton(bool show) {
  View().switchButton->interactable = show;
}

void SpectatorController::OnBtnContinueClick() {
  // Leaving early goes through the clock, which may be missing just like the menu.
  if (m_roomMenu && m_roomMenu->RoundTime()) m_roomMenu->RoundTime()->FinishRoundNow();
}

// --- each frame ---

void SpectatorController::EachFrame() {
  SceneObject& panels = View().Panels->Owner();
  if (!m_roomMenu || !panels.Active()) return;
  // Uses opacity because the check above stops at inactive panels: deactivating them here would
  // keep this method from ever showing them again.
  With<CanvasGroup>(panels).opacity = IsCovered() ? 0 : 1;
  // Scaled by the frame time, so the fading doesn't depend on the frame rate: a frame of 0.02
  // seconds takes away 0.001. At 0 the material is no longer written.
  if (saturate > 0 && IsWatching()) SetSaturation(Clamp01(saturate - kFadingRate * Time::FrameTime()));
  ShowScore();
}

// Returns true while the pause screen or the table of players covers this one.
bool SpectatorController::IsCovered() const {
  // Relies on EachFrame having checked m_roomMenu. The results panel is optional and is tested
  // here.
  const auto& results = m_roomMenu->ResultsPanel;
  return m_roomMenu->showMenu || (results && results->View().PopupResults->ActiveSelf());
}

void SpectatorController::ShowScore() {
  const PlayerPtr player = m_roomMenu->FindListed(shownPlayer_);
  // Keeps the last text while the player isn't listed or has no score entry.
  if (!player || !player->Table().Contains(Keys::ScoreKey)) return;
  const int score = PlayerProperties::GetPlayerScore(player);
  // The exchange stores the new score and returns the old one, so the text is rebuilt only when
  // they differ.
  if (std::exchange(shownScore_, score) != score) View().Score->text = ToText(score);
}
