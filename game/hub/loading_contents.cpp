/*
 * Fills the loading screens: the hint and any arena picture are set once per enabling, while the
 * status text is chosen anew each frame from the hub's static match numbers and the rooms'
 * connection.
 */
#include "game/hub/loading_contents.h"

#include "engine/base/random.h"
#include "engine/ui/image.h"
#include "game/framework/screens/splash.h"
#include "game/framework/services/localization_text.h"
#include "game/hub/main_scene_connection.h"
#include "services/rooms/client.h"

using Hub = MainSceneConnection;

void LoadingPicture::WhenEnabled() {
  hint->SetLocalizationKey(AnyHint());
  if (arena) ShowArena();
}

// Shows a random arena if the player hasn't chosen a match yet.
void LoadingPicture::ShowArena() {
  // Match numbers start at 1, so the list needs at least one map: of five, 3 shows maps[2], while
  // 0 or 6 draws at random.
  const auto& maps = Owner().Root().Get<Hub>()->m_scenes;
  const int last = static_cast<int>(maps.size()), latest = Hub::currentMatchId;
  const bool isKnown = latest >= 1 && latest <= last;
  arena->sprite = maps[(isKnown ? latest : Random::Shared().Between(1, last)) - 1].m_Preview;
}

void LoadingStatus::EachFrame() {
  // The first true case wins: with nextMatchId and currentMatchId both 2 it says entering, not
  // returning.
  const bool isEntering = Hub::nextMatchId > 0 || Owner().Root().Get<Hub>()->IsNextMatchDue();
  const bool isConnecting = Rooms::OthersCanCome() && !Rooms::IsConnected();
  Get<LocalizationTextUI>()->SetLocalizationKey(isEntering                ? "menu_entering_match"
                                                : isConnecting            ? "menu_connecting"
                                                : Hub::currentMatchId > 0 ? "menu_returning"
                                                                          : "menu_wait");
}
