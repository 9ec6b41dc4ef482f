// The advertising service. In place of videos, it shows a panel for a moment. Its offers list products, which
// are bought through the store.
#pragma once

#include "engine/base/ordered_map.h"
#include "services/store/store.h"

enum class PlacementState { Ready, NotAvailable, Disabled, Waiting, NoFill };
enum class ShowResult { Failed, Skipped, Finished };

namespace Adverts {

inline constexpr const char* kRewardedVideo = "rewardedVideo";

bool Supported();
void Initialize(const std::string& gameId);
bool Initialized();  // starting with the frame after Initialize
PlacementState State(std::string_view placement);
inline bool IsReady(std::string_view placement) {
  return State(placement) == PlacementState::Ready;
}

// Calls `then` exactly once, in a later frame, even if nothing could be shown.
void Show(const std::string& placement, std::function<void(ShowResult)> then);

// The products of each placement that isn't a video; set by app/.
void SetOffers(OrderedMap<std::string, std::vector<std::string>> productsByPlacement);

// Shows offers in the game's own style, and calls `choose` exactly once: with the id of the chosen product,
// or an empty text. Returns false if it can't show them; a panel then lists the products.
using Choice = std::function<void(const std::string& productId)>;
using OfferScreen = std::function<bool(const std::vector<StoreProduct>& products, const Choice& choose)>;
void SetOfferScreen(OfferScreen screen);

// For tests.
void SetSupported(bool supported);
void FailNext();  // lets the next advert fail

}
