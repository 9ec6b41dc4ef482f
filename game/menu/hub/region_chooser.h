// Lets the player choose a region. Measures the ping of all regions each time it opens.
#pragma once

#include "game/framework/core/popup_manager.h"
#include "game/menu/parts/rows.h"
#include "services/rooms/room_info.h"

class Button;
class MainSceneConnection;
class Text;

// Leaves any room and connects to the region's lobby.
void SwitchRegion(MainSceneConnection& hub, Region region);

class ItemRegion : public Component {
 public:
  Ref<Text> regionCode, regionTitle, regionPing;
  Event<Region> OnClickEvent;

  Region Code() const { return region; }
  void UpdateView(const RegionInfo& info, Region chosen);
  void UpdatePing(int ping);  // in milliseconds; 0 if unknown

 protected:
  void WhenEnabled() override;

 private:
  void OnToggleButtonClick() { OnClickEvent.Raise(region); }
  Region region = Region::none;
};

class PopupChangeRegionView : public HidingPopupView {
 public:
  Ref<SceneObject> main, loading;  // only one of them is shown
  Ref<Button> changeButton;
  Rows<ItemRegion> regions;

  void OnRegionButtonClick(Region region) { reg = region; }
  void OnChangeButtonClick();  // saves the choice and connects to that region

 protected:
  void WhenEnabled() override;
  void EachFrame() override;

 private:
  Routine PingAvailableRegions();
  void SwitchLoading(bool loading);
  void ShowRegions();
  Region reg = Region::none;  // the region selected in this popup
};
