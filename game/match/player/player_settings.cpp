/*
 * Tags a new avatar as a bot, the local player or someone else, and sets it up to match. On the
 * local player's avatar, events then switch the body between shadow only and fully visible.
 */
#include "game/match/player/player_settings.h"

#include "engine/picture/renderers.h"
#include "game/account/character/customization.h"
#include "game/framework/rooms/player_properties.h"
#include "game/match/event_handler.h"
#include "game/match/player/body_part_manager.h"
#include "services/rooms/client.h"

void kv_PlayerSettings::WhenCreated() {
  // Tested first, so a bot skips both setups below, even if this game owns it.
  if (IsAI) {
    Owner().tag = "AI";
  } else if (isMine()) {
    BecomeOwn();
  } else {
    BecomeForeign();
  }
}

void kv_PlayerSettings::BecomeOwn() {
  Owner().tag = "Player";
  m_Team = Property(Rooms::LocalPlayer()->Table(), PropiertiesKeys::TeamKey, Team::All);
  body->HitBoxTag = "LocalPlayer";
  body->customization->OnCharacterChanged.Add(this, &kv_PlayerSettings::HideBody);
  kv_EventHandler::OnLocalPlayerDeath.Add(this, &kv_PlayerSettings::ShowBody);
}

void kv_PlayerSettings::BecomeForeign() {
  Owner().tag = "Enemy";
  for (const auto& object : ownObjects) object->SetActive(false);
  for (const auto& component : ownComponents) component->SetEnabled(false);
}

void kv_PlayerSettings::HideBody() {
  // Starts afresh, because a changed character brings other renderers.
  unseen_.clear();
  for (Renderer* renderer : body->Owner().GetAllBelow<Renderer>(true)) {
    renderer->castsShadows = Renderer::Shadows::Only;
    unseen_.emplace_back(renderer);
  }
}

// By now, the body has left the avatar, and falls.
void kv_PlayerSettings::ShowBody() {
  for (const auto& renderer : unseen_) {
    // Renderers may have been destroyed since HideBody listed them.
    if (renderer) renderer->castsShadows = Renderer::Shadows::On;
  }
}
