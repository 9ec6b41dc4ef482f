/*
 * Displays the kill feed in a fixed set of message slots. UpdateKillFeed assigns the lines to the
 * slots by index and picks a layout by m_GunID; each Fill method writes its texts and then calls
 * ShowLayout, which hides the other layouts. Animate moves the whole panel, and UpdateAlpha fades
 * single messages according to the time they have left.
 */
#include "game/match/hud/kill_feed_lines.h"

#include "engine/ui/canvas_group.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "game/account/catalogue/pictures.h"
#include "game/framework/core/color_helper.h"
#include "game/match/event_handler.h"
#include "services/rooms/client.h"

namespace {

constexpr float kUsualTime = 5;  // seconds for which a message is shown

// Makes both texts as wide as their words. If there isn't enough space, the longer one is shrunk.
void FitWords(Text& one, Text& other, float widest) {
  // Each text gets its wanted width, or else the larger of half the space and what the other
  // leaves free. With 536 in total, 400 and 200 become 336 and 200, while 400 and 400 become 268
  // each.
  const float wanted = one.PreferredSize().x, otherWanted = other.PreferredSize().x, half = widest / 2;
  one.place.size.x = std::min(wanted, std::max(half, widest - otherWanted));
  other.place.size.x = std::min(otherWanted, std::max(half, widest - wanted));
}

void ShowName(Text& text, const std::string& name, Color color) {
  text.text = name;
  text.color = color;
}

}

// m_Duration copies m_Timer after the default has been applied. This relies on m_Timer being
// declared before m_Duration, because members are initialised in the order of their declaration.
KillFeedDesc::KillFeedDesc(std::string killer, std::string killed, std::string howKill, int gunId,
                           Color killerColor, Color killedColor, float timer, bool isKilledTeammate)
    : m_Killer(std::move(killer)),
      m_HowKill(std::move(howKill)),
      m_Killed(std::move(killed)),
      m_GunID(gunId),
      m_KillerColor(killerColor),
      m_KilledColor(killedColor),
      m_Timer(timer < 0 ? kUsualTime : timer),
      m_Duration(m_Timer),
      m_IsKilledTeammate(isKilledTeammate) {}

float KillFeedDesc::Progress() const {
  // With 2 of 5 seconds left this is 0.4. A negative timer or a duration of 0 gives 1, which also
  // avoids dividing by zero.
  return m_Timer >= 0 && m_Duration > 0 ? m_Timer / m_Duration : 1;
}

void MessageItem::WhenCreated() {
  canvasGroup = Get<CanvasGroup>();
  bgImage = Get<Image>();
}

// Shows the layout whose parent is `layout` and hides the others. Null hides all three, the
// background and the mark for the local player.
void MessageItem::ShowLayout(const SceneObject* layout, const KillFeedDesc& desc) {
  for (const auto& parent : {_killMessage.parent, _otherMessage.parent, _suicideMessage.parent})
    parent->SetActive(parent.Get() == layout);
  bgImage->SetEnabled(layout != nullptr);
  const std::string self = Rooms::LocalPlayer()->nickname;
  if (ownMark) ownMark->SetActive(layout && (desc.m_Killer == self || desc.m_Killed == self));
}

void MessageItem::FillKillMessage(const KillFeedDesc& desc) {
  const auto& [parent, killer, victim, weapon] = _killMessage;
  ShowName(*killer, desc.m_Killer, desc.m_KillerColor);
  // Without a victim's name, the killer's name stands in for it.
  ShowName(*victim, desc.m_Killed.empty() ? desc.m_Killer : desc.m_Killed, desc.m_KilledColor);
  FitWords(*killer, *victim, widestNames);
  const auto icon = PictureOf(desc.m_HowKill);
  if (icon) weapon->sprite = icon, weapon->tint = Color::White;
  ShowLayout(parent.Get(), desc);
}

void MessageItem::FillSuicideMessage(const KillFeedDesc& desc) {
  const auto& [parent, killer, message] = _suicideMessage;
  ShowName(*killer, desc.m_Killer, desc.m_KillerColor);
  message->text = desc.m_HowKill;
  FitWords(*killer, *message, widestNames);
  ShowLayout(parent.Get(), desc);
}

void MessageItem::FillOtherMessage(const KillFeedDesc& desc) {
  const auto& [parent, message] = _otherMessage;
  message->text = Literal(desc.m_Killer) + " <color=#" + textColor + ">" + Literal(desc.m_HowKill) +
                  "</color> <color=#" + kv_ColorHelper::ColorToHex(desc.m_KilledColor) + ">" +
                  Literal(desc.m_Killed) + "</color>";
  // This colours the killer's name, since the other parts carry their own colour tags.
  message->color = desc.m_KillerColor;
  message->place.size.x = std::min(message->PreferredSize().x, widestNames);
  ShowLayout(parent.Get(), desc);
}

void MessageItem::Reset() {
  ShowLayout(nullptr, {"", "", "", 0, {}, {}, 0, false});
  // Undoes a fade, so that the slot's next message doesn't start out transparent.
  SetAlpha(1);
}

void MessageItem::SetAlpha(float alpha) {
  if (canvasGroup) canvasGroup->opacity = alpha;
}

void KillFeedController::WhenEnabled() {
  // Returns the panel to its place if it was disabled in the middle of a slide.
  PlaceOf(Owner()).position.y = OriginalY();
}

float KillFeedController::OriginalY() {
  // Stored at the first call, before Animate has moved the panel. Reading it later would add the
  // offset of a slide to the normal position.
  if (!originalY) originalY = PlaceOf(Owner()).position.y;
  return *originalY;
}

void KillFeedController::Animate(float t) {
  // At t = 0 the panel is a full itemHeight away from its normal place, at 0.5 half of that, and
  // at 1 it is back.
  PlaceOf(Owner()).position.y = OriginalY() + (1 - t) * itemHeight;
}

void KillFeedController::UpdateAlpha(int index, const KillFeedDesc& desc) {
  constexpr float kFadeIn = 0.25f;  // share of the time for which the message is shown
  constexpr float kFadeOut = 0.075f;
  if (index >= static_cast<int>(_messageItems.size())) return;
  // `left` falls from 1 to 0. Above 0.75 the message fades in: 0.9 gives 0.1 / 0.25 = 0.4. Below
  // 0.075 it fades out: 0.03 gives 0.4 again. In between, the clamp keeps it at 1. For a message
  // of 5 seconds, that is 1.25 seconds in and 0.375 out.
  const float left = desc.Progress(), full = 1 - kFadeIn;
  _messageItems[index]->SetAlpha(left > full ? (1 - left) / kFadeIn : Clamp01(left / kFadeOut));
}

void KillFeedController::UpdateKillFeed(const std::vector<KillFeedDesc>& lines) {
  // Runs over the slots, not the lines: surplus lines aren't displayed, and surplus slots are
  // cleared.
  for (std::size_t i = 0; i < _messageItems.size(); ++i) {
    MessageItem& item = *_messageItems[i];
    if (i >= lines.size()) {
      item.Reset();
      continue;
    }
    switch (lines[i].m_GunID) {
      case kv_EventHandler::Joined:
      case kv_EventHandler::Left:
        item.FillOtherMessage(lines[i]);
        break;
      case kv_EventHandler::OwnFault:
        item.FillSuicideMessage(lines[i]);
        break;
      default:
        item.FillKillMessage(lines[i]);
    }
  }
}
