// Where the player meets others: the regions with their distances, measured anew each time it opens.
#pragma once

#include "game/menu/parts/rows.h"
#include "game/menu/shell/shell_popups.h"
#include "services/rooms/room_info.h"

class Button;

void SwitchRegion(MainSceneConnection& hub, Region region);  // out of any room, into that region's lobby

class ItemRegion : public Component {
 public:
  Ref<Text> regionCode, regionTitle, regionPing;
  Event<Region> OnClickEvent;

  Region Code() const { return region; }
  void UpdateView(const RegionInfo& info, Region chosen);
  void UpdatePing(int ping);  // milliseconds; 0: unknown

 protected:
  void WhenEnabled() override;

 private:
  void OnToggleButtonClick() { OnClickEvent.Raise(region); }
  Region region = Region::none;
};

class PopupChangeRegionView : public HidingPopupView {
 public:
  Ref<SceneObject> main, loading;  // one of the two shows
  Ref<Button> changeButton;
  Rows<ItemRegion> regions;

  void OnRegionButtonClick(Region region) { reg = region; }
  void OnChangeButtonClick();  // keeps the choice and connects there

 protected:
  void WhenEnabled() override;

 private:
  Routine PingAvailableRegions();
  void SwitchLoading(bool loading);
  void ShowRegions();
  Region reg = Region::none;  // as chosen here
};
