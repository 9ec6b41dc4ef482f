/*
 * Lists the regions with their pings and connects to the one that the player picks. The popup
 * opens with the preferred region selected, fills its rows with the values at hand, measures, and
 * then fills them again. A click on a row only changes the selection held in the popup. The
 * preference and the connection stay as they are until the change button passes the selection to
 * SwitchRegion.
 */
#include "game/menu/hub/region_chooser.h"

#include "engine/base/text.h"
#include "engine/picture/screen.h"
#include "engine/ui/look.h"
#include "engine/ui/text.h"
#include "game/framework/texts/localization.h"
#include "game/menu/hub/main_scene_connection.h"
#include "game/widgets/toggle_button.h"
#include "services/rooms/client.h"

namespace {

constexpr int kNear = 150, kFar = 225;  // milliseconds

}

void SwitchRegion(MainSceneConnection& hub, Region region) {
  Rooms::SetPreferredRegion(region);
  if (Rooms::IsConnected()) Rooms::Disconnect();
  hub.ConnectPhoton();
}

// --- a region's row ---

void ItemRegion::WhenEnabled() {
  Get<ToggleButton>()->OnToggleButtonClick.Hear(this, &ItemRegion::OnToggleButtonClick);
}

void ItemRegion::UpdateView(const RegionInfo& info, Region chosen) {
  region = info.region;
  const std::string code(EnumName(region));
  regionCode->text = ToUpper(code);
  // The key uses the enum's name unchanged, and only the displayed code is in capitals. Renaming a
  // region in the enum therefore also needs a new text key.
  regionTitle->text = Localization::GetValue("region_" + code, {});
  UpdatePing(info.milliseconds);
  auto& button = *Get<ToggleButton>();
  button.initialValue = region == chosen;
  button.SetIsOn(button.initialValue);
}

void ItemRegion::UpdatePing(int ping) {
  regionPing->text = ping < 1 ? "-- MS" : ToText(ping) + " MS";
  // An unknown ping looks as bad as a slow one. Otherwise 150 is still kGood, 151 to 225 are
  // kGold, and 226 is kBad.
  regionPing->color = ping < 1 || ping > kFar ? Look::kBad : ping > kNear ? Look::kGold : Look::kGood;
}

// --- the popup ---

void PopupChangeRegionView::WhenEnabled() {
  HidingPopupView::WhenEnabled();
  // Must be set before ShowRegions, which marks the row whose region equals it.
  reg = Rooms::PreferredRegion();
  ShowRegions();
  StartRoutine(PingAvailableRegions());
}

// The game's own service answers within a few frames, so the popup only appears once it has its list.
void PopupChangeRegionView::EachFrame() {
  if (Rooms::IsMeasuring() && !Rooms::OthersCanCome()) KeepPicture();
}

void PopupChangeRegionView::ShowRegions() {
  regions.Fit(Rooms::Regions(), [this](ItemRegion& row, const RegionInfo& info) {
    row.UpdateView(info, reg);
    row.OnClickEvent.Hear(this, &PopupChangeRegionView::OnRegionButtonClick);
  });
}

Routine PopupChangeRegionView::PingAvailableRegions() {
  SwitchLoading(true);
  // Must start before the wait, which would otherwise find no measurement running and end at once.
  Rooms::MeasureRegions();
  co_await Until([] { return !Rooms::IsMeasuring(); });
  ShowRegions();
  SwitchLoading(false);
}

void PopupChangeRegionView::SwitchLoading(bool shown) {
  main->SetActive(!shown);
  loading->SetActive(shown);
  changeButton->interactable = !shown;
}

void PopupChangeRegionView::OnChangeButtonClick() {
  auto* hub = Owner().Root().Get<MainSceneConnection>();
  if (!hub) return;
  SwitchRegion(*hub, reg);
  Close();
}
