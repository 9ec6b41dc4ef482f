// The advertising service. Its videos are a panel that lasts a moment; its offers list products and buy them
// through the store.
#pragma once

#include "engine/base/ordered_map.h"
#include "services/store/store.h"

enum class PlacementState { Ready, NotAvailable, Disabled, Waiting, NoFill };
enum class ShowResult { Failed, Skipped, Finished };

namespace Adverts {

inline constexpr const char* kRewardedVideo = "rewardedVideo";

bool Supported();
void Initialize(const std::string& gameId);
bool Initialized();  // from the frame after the call on
PlacementState State(std::string_view placement);
inline bool IsReady(std::string_view placement) {
  return State(placement) == PlacementState::Ready;
}

// Answers exactly once, on a later frame, also when nothing could be shown.
void Show(const std::string& placement, std::function<void(ShowResult)> then);

// The products of each placement that is no video; app/ sets them.
void SetOffers(OrderedMap<std::string, std::vector<std::string>> productsByPlacement);

// Who shows offers in the game's own look. He answers exactly once: with the chosen product's id, or with
// none. False: he can't, and a panel lists the products.
using Choice = std::function<void(const std::string& productId)>;
using OfferScreen = std::function<bool(const std::vector<StoreProduct>& products, const Choice& choose)>;
void SetOfferScreen(OfferScreen screen);

// For tests.
void SetSupported(bool supported);
void FailNext();  // the next one shown

}
