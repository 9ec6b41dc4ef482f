/*
 * Lets the player select, buy and tint a kill sign, or show the Facebook picture instead. The
 * tiles report clicks to the controller, which keeps the selected tile in activeItem, and the
 * profile page's buttons act on that tile. Selecting is just a preview: OnChooseBtn is what writes
 * the sign into the profile. Sign and colour are stored as user data and sent together when the
 * tab closes. A change of the picture is a request of its own, and its button stays locked until
 * the answer arrives.
 */
#include "game/menu/social/kill_signs.h"

#include "engine/base/text.h"
#include "engine/scene/find.h"
#include "engine/storage/picture.h"
#include "engine/ui/scroll_view.h"
#include "engine/ui/slider.h"
#include "engine/ui/text.h"
#include "game/account/catalogue/find_item.h"
#include "game/account/goods.h"
#include "game/account/own.h"
#include "game/account/social/facebook_controller.h"
#include "game/framework/core/color_helper.h"
#include "game/menu/paying/can_pay.h"
#include "game/menu/paying/pack_offers.h"
#include "game/menu/shell/menu_hud.h"
#include "game/menu/shell/menu_pages.h"
#include "game/menu/social/profile.h"
#include "game/widgets/item_widgets.h"
#include "game/widgets/player_sign.h"
#include "game/widgets/toggle_button.h"

namespace {

// Null while there is no profile, so callers check it. They fetch it anew in each handler, even in
// the purchase callback, and don't keep it, since the profile can be loaded again in between.
PlayerSettingsData::PlayerProgress* Progress() {
  const auto profile = Own::Profile();
  return profile ? &profile->Progress : nullptr;
}

// Only stores the choice. It is sent when the tab closes, or before the profile is next loaded, for example
// after a purchase.
void KeepChoice(const PlayerSettingsData::PlayerProgress& progress) {
  PlayFabManager::Instance()->SetUserData("Progress", JsonText(progress), false);
}

void UpdateMenuBar() {
  if (const auto* pages = Find<MenuPages>()) pages->bar->UpdatePlayerInfo();
}

}

// --- a kill sign's tile ---

void KillsignItem::WhenEnabled() {
  Get<ToggleButton>()->OnToggleButtonClick.Hear(this, &KillsignItem::OnToggleButtonClick);
}

void KillsignItem::UpdateView(std::shared_ptr<KillsignInitSettings> sign, const std::string& chosen,
                              int level) {
  DataItem = std::move(sign);
  // Looks at the level alone: with LevelToUnlock 5, level 4 is locked and level 5 is not.
  // Ownership is considered in ShowMarks, where an owned sign loses its lock whatever the level.
  lockedItem = level < DataItem->LevelToUnlock;
  icon->UpdateView(DataItem->PreviewIcon, false);
  // Has to precede the calls of Ready below, which reads the state of the tick that is switched
  // here.
  ShowMarks(chosen);
  auto& button = *Get<ToggleButton>();
  button.initialValue = Ready();
  button.SetIsOn(Ready());
}

void KillsignItem::ShowMarks(const std::string& chosen) {
  const bool isOwned = Own::Store().HasItemInInventoty(DataItem->ItemID);
  const auto golds = DataItem->VirtualCurrencyPrices.Get(PlayerCurrencyType::Golds);
  price->text = ToText(golds);
  // Switches the parent, so that whatever surrounds the number disappears with it. A sign that is
  // not owned can show its price and its lock at the same time.
  price->Owner().Parent()->SetActive(!isOwned && golds > 0);
  lock->SetActive(!isOwned && lockedItem);
  // The profile stores the chosen sign by its PreviewIcon, not by its ItemID, so the comparison
  // has to use the icon too.
  readyTick->SetActive(DataItem->PreviewIcon == chosen);
}

// --- the tab ---

void KillsignController::_OnEnable() {
  PlayerProfileView& page = playerProfileController->View();
  page.OnBtnChooseClickEvent.Hear(this, &KillsignController::OnChooseBtn);
  page.OnBtnPremiumUnlockClickEvent.Hear(this, &KillsignController::OnPremiumUnlockBtn);
  page.OnBtnGetInPackClickEvent.Hear(this, &KillsignController::OnGetInPackBtn);
  ShowAvatarButton();
  // The profile keeps a factor from 0 to 1, the slider works in percent: 0.25 becomes 25.
  // OnToneValueChanged divides by 100 again.
  if (const auto* progress = Progress()) View().Slider->SetValue(progress->KillSignColorFactor * 100);
  // Do this after setting the slider's value, which would raise the event.
  View().Slider->OnChanged.Hear(this, &KillsignController::OnToneValueChanged);
  FillContentWithItems();
}

void KillsignController::_OnDisable() {
  if (playerProfileController) playerProfileController->UpdatePlayerInfo();
  UpdateMenuBar();
  // One request covers all that was changed while the tab was open, for example the many values
  // that a single drag of the slider produces.
  if (Progress()) PlayFabManager::Instance()->SendUserData();
}

void KillsignController::FillContentWithItems() {
  const auto* progress = Progress();
  if (!progress) return;
  View().items.Fit(AllItems<KillsignInitSettings>(), [&](KillsignItem& item, const auto& sign) {
    item.UpdateView(sign, progress->KillSign, progress->CurrentLevel);
    item.OnItemClick.Hear(this, &KillsignController::OnKillsignItemClick);
    // The worn sign starts as the selection, so the page's buttons have a tile to act on before
    // the first click.
    if (item.Ready()) activeItem = &item;
  });
  StartRoutine(ShowOwnSoon());
}

// Waits until the page knows that this tab is open, and the tiles have been laid out.
Routine KillsignController::ShowOwnSoon() {
  co_await NextFrame();
  playerProfileController->SwitchBottomButtons(activeItem.Get());
  if (activeItem) View().items.content->GetAbove<ScrollView>()->Reveal(activeItem->Owner());
}

void KillsignController::OnKillsignItemClick(const Ref<KillsignItem>& item) {
  activeItem = item;
  playerProfileController->SwitchBottomButtons(item.Get());
  // Shows the sign in the player's current colour without touching KillSign, so leaving the tab
  // now keeps the old choice.
  if (const auto* progress = Progress())
    ShowKillSign(View().currentSign, item->DataItem->PreviewIcon, progress->KillSignColor);
}

// --- the colour ---

Color KillsignController::GetColorFromGradient(float factor) const {
  const int last = gradient->Width() - 1;
  // Scales the factor to a column and drops the fraction. With a width of 256, 0.5 gives 127.5 and
  // so column 127, whose four bytes start at 508; 1 gives the last column, 255. The clamp keeps
  // factors outside 0 to 1 within the row. The gradient must be at least one pixel wide.
  const int x = std::clamp(static_cast<int>(static_cast<float>(last) * factor), 0, last);
  const std::uint8_t* pixel = &gradient->Pixels()[static_cast<std::size_t>(x) * 4];
  return {pixel[0] / 255.0f, pixel[1] / 255.0f, pixel[2] / 255.0f, 1};
}

void KillsignController::OnToneValueChanged() {
  auto* progress = Progress();
  if (!progress) return;
  progress->KillSignColorFactor = View().Slider->Value() / 100;
  const Color color = GetColorFromGradient(progress->KillSignColorFactor);
  // Both values are kept: the factor puts the slider back when the tab opens, and the hex colour
  // is what ShowKillSign draws with.
  progress->KillSignColor = kv_ColorHelper::ColorToHex(color);
  View().currentSign->tint = color;
  KeepChoice(*progress);
}

// --- choosing and buying ---

void KillsignController::OnChooseBtn() {
  auto* progress = Progress();
  if (!activeItem || !progress)
    return Log::Warning("KillsignController.OnChooseBtn() activeItem or onReadyChanged is null");
  progress->KillSign = activeItem->DataItem->PreviewIcon;
  KeepChoice(*progress);
  // Goes through all tiles, because the sign worn before must lose its tick as well. After a
  // purchase, this also removes the price of the new one.
  for (const auto& item : View().items.Shown()) item->ShowMarks(progress->KillSign);
  UpdateMenuBar();
  // Follows ShowMarks, so that the tile passed on already reports Ready.
  playerProfileController->SwitchBottomButtons(activeItem.Get());
  // The picture would otherwise still be shown instead of the sign just chosen.
  if (facebookAvatarButton && facebookAvatarButton->IsOn()) facebookAvatarButton->Toggle();
}

// Puts the sign on after the purchase, unless the player has selected another one in the meantime.
void KillsignController::OnPremiumUnlockBtn() {
  if (!activeItem) return;
  const KillsignInitSettings& sign = *activeItem->DataItem;
  const int price = static_cast<int>(sign.VirtualCurrencyPrices.Get(PlayerCurrencyType::Golds));
  if (!CanPay(price, "OnPremiumUnlockBtn")) return;
  // Captures the tile, because activeItem may be another one when the answer comes. If the
  // selection has moved or the tab is closed, the sign is not put on and just its marks are
  // brought up to date.
  const auto bought = [this, item = activeItem] {
    if (Owner().Active() && activeItem == item) return OnChooseBtn();
    if (const auto* progress = Progress()) item->ShowMarks(progress->KillSign);
  };
  PlayFabManager::Instance()->BuyItem(sign.ItemID, PlayerCurrencyType::Golds, price, IfAlive(this, bought),
                                      Refused());
}

void KillsignController::OnGetInPackBtn() {
  if (activeItem) ShowPackWith(activeItem->DataItem->ItemID);
}

// --- the profile picture instead of the sign ---

void KillsignController::ShowAvatarButton() {
  auto& button = *facebookAvatarButton;
  if (button.interactable) {  // otherwise, a change is still in flight
    button.initialValue = !Own::Store().AvatarURL().empty();
    button.SetIsOn(button.initialValue);
  }
  button.Owner().SetActive(!FacebookController::Instance()->GetUserID().empty());
  button.OnToggleButtonClick.Hear(this, &KillsignController::OnToggleFBButtonClick);
}

// Choosing a sign also toggles the button, even while a change is in flight. OnAvatarUpdated then sends the
// new state.
void KillsignController::OnToggleFBButtonClick(bool isOn, const Ref<SceneObject>&) {
  auto& button = *facebookAvatarButton;
  if (!button.interactable) return;
  const auto done = [this, isOn] { OnAvatarUpdated(isOn); };
  // The service is told whether to remove the picture, hence !isOn. True means that the change is
  // under way and locks the button until OnAvatarUpdated. After false, no answer is awaited, so
  // the button is usable again and returns to the stored state.
  button.interactable = !PlayFabManager::Instance()->UpdateAvatarUrl(!isOn, IfAlive(this, done));
  if (button.interactable) button.SetIsOn(!Own::Store().AvatarURL().empty());
}

// After a failure, the button returns to the stored state.
void KillsignController::OnAvatarUpdated(bool wanted) {
  auto& button = *facebookAvatarButton;
  // Must be set before the possible resend below, since OnToggleFBButtonClick ignores calls while
  // the button is locked.
  button.interactable = true;
  const std::string url = Own::Store().AvatarURL();
  const bool isStored = !url.empty();
  // Example: the player turns the picture on and then chooses a sign before the answer. Stored and
  // wanted are both true, but the button is off, so the removal is sent now. If the request
  // failed, stored and wanted differ and nothing is resent.
  if (isStored == wanted && button.IsOn() != wanted) return OnToggleFBButtonClick(button.IsOn(), {});
  button.SetIsOn(isStored);
  if (!url.empty()) FacebookController::Instance()->LoadFacebookProfilePicture(url, true, false);
  UpdateMenuBar();
  playerProfileController->UpdatePlayerInfo();
}
