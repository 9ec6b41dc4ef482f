/*
 * Shows one short notice at a time, and regularly checks for upgrades and trials that have run
 * out. The check goes through ItemProgress, whose events come back to this panel and become
 * notices, whichever screen caused the end. Show picks the notice, makes it the visible one and
 * starts the routine that hides it later. When a trial ends, the characters in the menu are also
 * dressed again, since their gear may have changed.
 */
#include "game/menu/upgrades/notification_panel.h"

#include "engine/time/time.h"
#include "engine/ui/text.h"
#include "game/account/catalogue/find_item.h"
#include "game/account/character/customization.h"
#include "game/account/own.h"
#include "game/framework/core/popup_manager.h"
#include "game/framework/texts/localization_text.h"
#include "game/match/weapons/gun_manager.h"
#include "game/menu/shell/menu_hud.h"
#include "game/menu/upgrades/upgrade_popups.h"
#include "game/widgets/item_widgets.h"

namespace {

// Names the timer, so that WhenDisabled can stop the one started by WhenEnabled.
constexpr const char* kWatch = "CheckStatus";

// An item as a notice describes it. Fields are empty if the catalogue doesn't have it.
struct Thing {
  std::string name, icon;
  int level = 0;
  bool isWeapon = false;
};

// Takes the level from the profile as it is now, so after an upgrade it gives the new one. An item
// without a state gets level 0.
Thing Describe(const ItemProgress::Id& id) {
  const auto profile = Own::Profile();
  if (const int* number = std::get_if<int>(&id)) {
    const auto gun = FindItem<GunInitSettings>(*number);
    const auto state = profile->WeaponOf(*number);
    return {gun ? gun->GunName : "", gun ? gun->PreviewIcon : "", state ? state->UpgradeLevel : 0, true};
  }
  const std::string& uid = std::get<std::string>(id);
  const auto piece = FindItem<BodyPartItem>(uid);
  const auto state = profile->Items.Get(uid);
  return {piece ? piece->Name : "", piece ? piece->PreviewIcon : "", state ? state->UpgradeLevel : 0, false};
}

}

void NotificationPanel::WhenEnabled() {
  ItemProgress::OnUpgradeEnded.Hear(this, &NotificationPanel::OnUpgradeEnded);
  ItemProgress::OnTrialEnded.Hear(this, &NotificationPanel::OnTrialEnded);
  StartTimer(kWatch, 1, 1, &NotificationPanel::CheckStatus);
}

void NotificationPanel::WhenDisabled() {
  StopTimer(kWatch);
  StopRoutines();
  // The routine that would have hidden the notice has just been stopped, so without this an old
  // notice would reappear when the panel is enabled again.
  Switch(Type::None);
}

void NotificationPanel::CheckStatus() {
  // Ends expired items even if no page with their countdown is open.
  ItemProgress::EndWhatIsOver();
}

// --- notices ---

void NotificationPanel::Switch(Type type) {
  // Type::None matches no entry, and therefore hides them all. Notices without an object are
  // skipped.
  for (const auto& [kind, notice] : {std::pair{Type::Warning, &warning},
                                     {Type::Upgrade, &upgrade},
                                     {Type::Trial, &trial},
                                     {Type::System, &system}}) {
    if (notice->object) notice->object->SetActive(kind == type);
  }
}

// Hides the notice after some time. If another notice has replaced it in the meantime, hides that one, too.
// The time while a popup covers the notices doesn't count.
Routine NotificationPanel::HidePanel() {
  // If hideAfterTime is 3 and a popup opens after one second, the notice stays for about two more
  // seconds once the popup has closed.
  for (float shown = 0; shown < hideAfterTime; shown += Time::FrameTime())
    co_await Until([] { return !PopupManager::Instance()->GetUpper(); });
  Switch(Type::None);
}

// Returns null while the panel is inactive, so callers that fill in more fields must check the
// result. The text is a localisation key, not the words themselves.
NotificationPanel::Notice* NotificationPanel::Show(Type type, const std::string& desc) {
  if (!Owner().Active()) {
    Log::Warning(Format("NotificationPanel.Show{0}() the the game object 'PanelNotification' is inactive!",
                        EnumName(type)));
    return nullptr;
  }
  Notice& notice = type == Type::Warning   ? warning
                   : type == Type::Upgrade ? upgrade
                   : type == Type::Trial   ? trial
                                           : system;
  Switch(type);
  if (notice.desc) notice.desc->SetLocalizationKey(desc);
  StartRoutine(HidePanel());
  return &notice;
}

void NotificationPanel::ShowWarning(const std::string& desc) {
  Show(Type::Warning, desc);
}
void NotificationPanel::ShowSystem(const std::string& desc) {
  Show(Type::System, desc);
}

// The parts are optional, so a notice may lack an icon or a name. The name is a localisation key,
// like GunName in the catalogue.
static void FillThing(const NotificationPanel::Notice& notice, const std::string& name,
                      const std::string& icon, bool weapon) {
  if (notice.itemIcon) notice.itemIcon->UpdateView(icon, weapon);
  if (notice.itemName) notice.itemName->SetLocalizationKey(name);
}
void NotificationPanel::ShowUpgrade(const std::string& desc, const std::string& itemName,
                                    const std::string& iconName, int level, bool weapon) {
  const Notice* notice = Show(Type::Upgrade, desc);
  if (!notice) return;
  FillThing(*notice, itemName, iconName, weapon);
  if (notice->curLevelText) notice->curLevelText->text = ToText(level);
}
void NotificationPanel::ShowTrial(const std::string& desc, const std::string& itemName,
                                  const std::string& iconName, bool weapon) {
  if (const Notice* notice = Show(Type::Trial, desc)) FillThing(*notice, itemName, iconName, weapon);
}

// --- upgrades and trials that have ended ---

void NotificationPanel::OnUpgradeEnded(const ItemProgress::Id& id) {
  StartRoutine(TellOfUpgrade(id));
}

// Takes the id by value, because the routine outlives the event call that passed it by reference.
Routine NotificationPanel::TellOfUpgrade(ItemProgress::Id id) {
  const Thing thing = Describe(id);
  co_await NextFrame();  // the page that shows the item may open its own popup during this frame
  const auto* popup = PopupManager::Instance()->GetRegisteredPopup<PopupNewUpgradeLevelView>();
  // The popup already announces this upgrade if it is open with the same name, so a notice would
  // only repeat it. Open for another item, it doesn't prevent the notice.
  if (popup && popup->Owner().ActiveSelf() && popup->itemName->LocalizationKey() == thing.name) co_return;
  ShowUpgrade("title_notification_ugrade", thing.name, thing.icon, thing.level, thing.isWeapon);
}

void NotificationPanel::OnTrialEnded(const ItemProgress::Id& id) {
  const Thing thing = Describe(id);
  ShowTrial("title_notification_trial", thing.name, thing.icon, thing.isWeapon);
  // The HUD is optional; without it there are no characters to update, and the notice is enough.
  if (!menuHUD) return;
  UpdateCharacter(menuHUD->View().customization);
  UpdateCharacter(menuHUD->View().customizationOnLevel);
}

// Takes off the item whose trial has ended.
void NotificationPanel::UpdateCharacter(const Ref<Customization>& customization) {
  if (!customization) return;
  // EndTrial has given the loadouts their previous items back before raising the event, so the
  // current loadout no longer holds an expired item that wasn't built.
  customization->Setup(customization->CurrentLoadoutSet(), true, false, false);
  // Comes after Setup, so that the weapon in hand matches the loadout just applied. Characters
  // without a gun manager skip this.
  if (auto* guns = customization->Get<kv_GunManager>()) guns->TakeCurrentWeapon();
}
