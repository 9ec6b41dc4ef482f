/*
 * Sends property changes through the player's session, or merges them directly into the table
 * without one.
 */
#include "services/rooms/player.h"

#include "services/rooms/session.h"

void Player::SetProperties(const Properties& changes) {
  if (session_) {
    session_->SetProperties(*this, changes);
  } else {
    Merge(table_, changes);
  }
}
