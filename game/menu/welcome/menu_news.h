// Shows news when the player enters the menu. Each popup waits for its turn in the PopupQueue.
#pragma once

#include "engine/base/ordered_map.h"
#include "engine/scene/scene_object.h"

struct OwedRewards;

// Belongs on the root object of the menu's screen.
class MenuNews : public Component {
 protected:
  void WhenEnabled() override;

 private:
  void PrepareOffers();
  void CheckPopups();
  void AskForPrizeSkin();
  void OnGetTournamentSkin(const std::string& skinId);
  void AskForOwed();
  void AskWhatIsOwed();
  void OnOwedRewards(const OwedRewards& owed);
  void TellOfLevels(int count);
  void AskForLevelReward();
  void OnLevelUpReward(const OrderedMap<std::string, int>& reward);
  void TellOfLeague();
  Routine ShowPopupNewLeague();
  void AddOffers();
  void ContinuePurchase();
  void OnPromotionalPurchase(const std::string& productId);
  void ForgetPurchase();
  static void ShowRateUsPopup();

  bool isRunningOnGetTournamentSkin = false;
};
