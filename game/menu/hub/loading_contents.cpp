#include "game/menu/hub/loading_contents.h"

#include "engine/base/random.h"
#include "engine/time/time.h"
#include "engine/ui/image.h"
#include "game/framework/texts/localization_text.h"
#include "game/menu/hub/main_scene_connection.h"
#include "services/rooms/client.h"

using Hub = MainSceneConnection;

namespace {

constexpr int kHints = 6;
constexpr double kMenuVisible = 5;  // seconds without a loading screen, after which the next one may differ

// All loading screens on the way to a match or to another mode show the same arena and hint, even across two
// scenes.
struct Contents {
  std::string hint;
  int arena = 0;
  double seen = -kMenuVisible;
} contents;

}

std::string AnyHint() {
  return "preload_hint_00" + ToText(Random::Shared().Between(1, kHints));
}

void LoadingPicture::WhenEnabled() {
  const auto& maps = Owner().Root().Get<Hub>()->m_scenes;
  const int last = static_cast<int>(maps.size()), latest = Hub::currentMatchId;
  if (Time::RealReached(contents.seen + kMenuVisible))
    contents = {.hint = AnyHint(), .arena = Random::Shared().Between(1, last)};
  hint->SetLocalizationKey(contents.hint);
  const bool isKnown = latest >= 1 && latest <= last;
  if (arena) arena->sprite = maps[(isKnown ? latest : contents.arena) - 1].m_Preview;
}

void LoadingPicture::EachFrame() {
  contents.seen = Time::RealNow();
}

void LoadingStatus::EachFrame() {
  const Hub& hub = *Owner().Root().Get<Hub>();
  const bool isEntering = Hub::nextMatchId > 0 || hub.IsNextMatchDue() || hub.RoomIsCheking;
  const bool isConnecting = Rooms::OthersCanCome() && !Rooms::IsConnected();
  Get<LocalizationTextUI>()->SetLocalizationKey(isEntering                ? "menu_entering_match"
                                                : isConnecting            ? "menu_connecting"
                                                : Hub::currentMatchId > 0 ? "menu_returning"
                                                                          : "menu_wait");
}
