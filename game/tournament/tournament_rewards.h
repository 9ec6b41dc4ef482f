// What a tournament's places bring: the record of a prize, its tile, the home page's carousel of prizes, and
// how many of the champions' skins the player has.
#pragma once

#include "game/framework/core/ui_controller.h"

class Image;
class Sprite;
class Text;

struct TournamentRewardData {
  std::string itemID, itemName, itemDesc;  // of the container; name and description are keys
  int rankFrom = 0, rankTo = 0;
  bool takeDescFromItems = false;  // its contents take the description's place
  std::vector<std::string> Items;
  std::shared_ptr<Sprite> itemSprite;

  void SetItemSpriteName(const std::string& name);  // loads it
  std::string Ranks() const;                        // "4-10"

  static std::shared_ptr<Sprite> GetSprite(const std::string& iconName);
};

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

 protected:
  void WhenEnabled() override;
};
