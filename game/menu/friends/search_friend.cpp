/*
 * Looks up a player by the name typed and shows either one row or a hint. Pressing the field
 * empties it but remembers the text, which returns if the edit ends with nothing entered.
 * Otherwise a request goes out, and its answer reaches Show only if it still fits the field.
 */
#include "game/menu/friends/search_friend.h"

#include "engine/base/text.h"
#include "engine/ui/input_field.h"
#include "game/account/own.h"
#include "game/framework/texts/localization_text.h"
#include "game/menu/friends/friend_list.h"

void SearchFriend::WhenEnabled() {
  inputField->text.clear();
  item->Owner().SetActive(false);
  rejectHint->SetActive(false);
  defaultHint->SetActive(true);
}

void SearchFriend::OnTextPressed() {
  previousText = std::exchange(inputField->text, {});
}

void SearchFriend::OnTextChanging() {
  rejectHint->SetActive(false);
  defaultHint->SetActive(!item->Owner().ActiveSelf());
}

// Also called when the page closes during an edit.
void SearchFriend::OnTextChanged(const std::string& text) {
  const std::string name = Trim(text);
  if (!Owner().Active() || inputField->Cancelled()) return;
  if (name.empty()) {
    inputField->text = previousText;
    return;
  }
  Log::Write("inputField.text = " + name);
  const auto show = [this, name](const PlayFabLogin::MaybePlayer& player, const char* ifNone) {
    // Answers may arrive late or out of order. If the field has been changed from "Ann" to "Bob"
    // since, the answer for "Ann" is dropped.
    if (Owner().Active() && Trim(inputField->text) == name) Show(player, ifNone);
  };
  const auto answered = [show](const auto& player) { show(player, "friends_search_nobody"); };
  const auto failed = [show](const BackendError&) { show({}, "name_unchecked"); };
  Own::Login().GetAnotherAccountInfo(name, {}, IfAlive(this, answered), IfAlive(this, failed));
}

void SearchFriend::Show(const PlayFabLogin::MaybePlayer& player, const char* ifNone) {
  rejectHint->GetBelow<LocalizationTextUI>(true)->SetLocalizationKey(ifNone);
  rejectHint->SetActive(!player);
  defaultHint->SetActive(false);
  item->Owner().SetActive(player.has_value());
  if (!player) return;
  // UpdateView comes first, since Match looks the player up by the id that the row now holds.
  item->UpdateView(*player);
  friendListController->Match(*item);
  item->TryUpdateOnlineStatus();
}
