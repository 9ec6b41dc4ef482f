// Promotional offers: banners of the advertising service that sell products. The menu shows one now and then,
// chosen by what the player has done, and never more than a few in a run.
#pragma once

#include "game/framework/core/singletons.h"
#include "game/menu/paying/placements_manager.h"

class PromoIapManager : public DontDestroyMonoSingleton<PromoIapManager> {
 public:
  PlacementsManager& GetPlacementsManager();

  void ShowMainSceneBanner();  // on the way into the menu; once in each visit
  void ShowBannerQuorlPacks012();
  void ShowBannerSkinWeapon(int gunId);
  void ShowBannerSkinCurrentEquippedWeapons();
  void ShowReward(const std::string& id);  // what a product, a container or an item has brought

 protected:
  void OnCreate() override;

 private:
  using Placements = std::vector<std::string>;  // the first one that is ready is shown

  Placements AfterLaunch();
  Placements AfterReturn();
  static bool IsBoostDue();
  static std::string BoostPlacement();

  bool IsCanStartShowingAd() const;
  void Add(Placements placements);  // for when the player is free
  void Show(Placements placements, bool waits);
  Routine ShowFirstReady(Placements placements, bool waits);
  bool ShowBanner(const std::string& placement);
  void OnSceneChanged(const SceneInfo& previous, const SceneInfo& current);
  void OnRemoteSettings();

  int maxAdImpressionsCount = 2, adImpressionsCount = 0;  // in this run
  bool isShowMainSceneBanner = false;                     // the choice has been made in this scene,
  bool isShowBannerOnlyGameLaunch = false;                // and the first one of this run
  std::string previousSceneName;
  RoutineHandle showing;
  Ref<PlacementsManager> placementsManager;
};
