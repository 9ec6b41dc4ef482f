// The prizes for a tournament's places, and how many of the champions' skins the player has.
#pragma once

#include "game/framework/core/ui_controller.h"
#include "game/menu/tournament/game_on_manager.h"

class Image;
class LocalizationTextUI;
struct ContainerInitSettings;
class Sprite;
class Text;

struct TournamentRewardData {
  std::string itemID, itemName, itemDesc;  // of the container; itemName and itemDesc are localisation keys
  int rankFrom = 0, rankTo = 0;
  bool takeDescFromItems = false;  // describes the contents instead of using itemDesc
  std::vector<std::string> Items;
  std::shared_ptr<Sprite> itemSprite;

  std::string Ranks() const;  // "4-10"
};

// Sorted by place. Leaves out prizes that aren't in the catalogue.
std::vector<TournamentRewardData> PrizesOf(const GameOnManager::MaybeTournament& tournament);
std::shared_ptr<ContainerInitSettings> PrizeContainer(const std::string& title);  // null if unknown

class TournamentRewardItemView : public UIView {
 public:
  Ref<Text> _title, _description, _rank;
  Ref<Image> _image;
  TournamentRewardData Data;
};

class TournamentRewardItemController : public UIController<TournamentRewardItemView> {
 public:
  void FillItem(const TournamentRewardData& data);

 protected:
  void _OnEnable() override;

 private:
  void RelocalizeItems();
};

// The catalogue's collection of prize skins.
class TournamentRewardSkinItemView : public Component {
 public:
  Ref<Text> itemName, openSkins, maxSkins;
  Ref<LocalizationTextUI> winsForSkin;

 protected:
  void WhenEnabled() override;
};
