// Shows promotional offers, which are banners of the advertising service that sell products. The menu shows
// one now and then, depending on what the player has done, and only a few each time the game is run.
#pragma once

#include "game/framework/core/singletons.h"
#include "game/menu/paying/placements_manager.h"

class PromoIapManager : public DontDestroyMonoSingleton<PromoIapManager> {
 public:
  PlacementsManager& GetPlacementsManager();

  void ShowMainSceneBanner();  // called when the menu opens; shows at most one banner per visit
  void ShowBannerQuorlPacks012();
  void ShowBannerSkinWeapon(int gunId);
  void ShowBannerSkinCurrentEquippedWeapons();
  // Shows the contents of a product, container or item that the player has received.
  void ShowReward(const std::string& id);

 protected:
  void OnCreate() override;

 private:
  // Placements in order of preference: the first one that is ready is shown.
  using Placements = std::vector<std::string>;

  Placements AfterLaunch();
  Placements AfterReturn();
  static bool IsBoostDue();
  static std::string BoostPlacement();

  bool IsCanStartShowingAd() const;
  void Add(Placements placements);  // shows a banner when the player isn't busy
  void Show(Placements placements, bool waits);
  Routine ShowFirstReady(Placements placements, bool waits);
  bool ShowBanner(const std::string& placement);
  void OnSceneChanged(const SceneInfo& previous, const SceneInfo& current);
  void OnRemoteSettings();

  // Limit and number of banners shown since the game was started.
  int maxAdImpressionsCount = 2, adImpressionsCount = 0;
  bool isShowMainSceneBanner = false;       // whether this visit's banner has been chosen
  bool isShowBannerOnlyGameLaunch = false;  // whether the first banner since the start has been chosen
  std::string previousSceneName;
  RoutineHandle showing;
  Ref<PlacementsManager> placementsManager;
};
