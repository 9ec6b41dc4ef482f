/*
 * Runs the two popups of a first visit: one stores the consent and reports whether the player is
 * new, the other settles a display name. The name popup starts with a random proposal. Signing in
 * turns bot names down locally and sends others to the service, whose verdict arrives later in
 * OnUserNameChecked. That either connects and closes, or shows the rejection and leaves the popup
 * open.
 */
#include "game/menu/social/first_visit.h"

#include "engine/base/random.h"
#include "engine/storage/settings.h"
#include "engine/ui/input_field.h"
#include "game/backend/account/playfab_manager.h"
#include "game/match/main_scene_connection.h"

void ProtectionRegulationPopupView::OnContinueClick() {
  Settings::SetInt("RookfallGDPRIsRead", 1);
  OnGDPREnd.Raise(newUser);
  Close();
}

void PlayerNamePopupView::WhenEnabled() {
  PlayFabManager::Instance()->PlayFabLogin().OnUserNameChecked.Hear(this,
                                                                    &PlayerNamePopupView::OnUserNameChecked);
  inputField->text = CreatePlayerName();
  ShowHint(defaultHint);
}

std::string PlayerNamePopupView::CreatePlayerName() const {
  constexpr std::string_view kGlyphs = "ABCDEFGHIJKLMNOPQRSTUVWXYZ0123456789";
  constexpr std::size_t kLength = 15;
  // "Guest " has 6 characters, so the loop adds 9 random ones to reach 15. A prefix of 15 or more
  // would be returned without a random part.
  std::string name = PlayerNamePrefix;
  while (name.size() < kLength) name += Random::Shared().Pick(kGlyphs);
  return name;
}

bool PlayerNamePopupView::IsBotName(const std::string& name) {
  const auto& bots = PlayFabManager::Instance()->PlayFabStore().BotSettings().Bots;
  return std::any_of(bots.begin(), bots.end(), [&](const auto& bot) { return bot.Name == name; });
}

void PlayerNamePopupView::OnSignInButtonClick() {
  constexpr int kSent = 0, kSameName = -1;
  const std::string name = Trim(inputField->text);
  if (IsBotName(name)) return ShowHint(rejectHint);
  // After kSent the popup waits for OnUserNameChecked. An unchanged name needs no check and
  // connects at once; other answers count as a rejection.
  const int answer = PlayFabManager::Instance()->PlayFabLogin().UpdateDisplayName(name, false);
  if (answer == kSameName) return Connect();
  if (answer != kSent) ShowHint(rejectHint);
}

// Somebody else has the name. The player mends his own, and gets another proposal for a proposed one.
void PlayerNamePopupView::OnUserNameChecked(bool available, bool) {
  if (available) return Connect();
  if (inputField->text.starts_with(PlayerNamePrefix)) inputField->text = CreatePlayerName();
  ShowHint(rejectHint);
}

void PlayerNamePopupView::ShowHint(const Ref<SceneObject>& hint) {
  for (const auto& each : {defaultHint, rejectHint}) each->SetActive(each == hint);
}

void PlayerNamePopupView::Connect() {
  if (auto* hub = Owner().Root().Get<MainSceneConnection>()) hub->ConnectPhoton();
  Close();
}
