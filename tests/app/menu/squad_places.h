// What tests read on the squad page.
#pragma once

#include "engine/scene/find.h"
#include "engine/ui/text.h"
#include "game/menu/squad/match_lobby.h"

inline constexpr float kPoll = 10.5f;  // seconds until the game has asked the backend for invitations again

// Lists who is in the squad that is shown, such as "Ann Bob? Zoe! -". "?" marks players who haven't answered
// yet, "!" those who can't come at the moment, and "-" a free place.
inline std::string SquadPlaces() {
  std::string places;
  for (const auto* place : FindAll<SquadMemberItem>()) {
    const std::string name = place->IsActive() ? place->nickNameText->text : "-";
    places += (places.empty() ? "" : " ") + name + (place->IsWaiting() ? "?" : "") +
              (place->IsActive() && place->statusBusy->ActiveSelf() ? "!" : "");
  }
  return places;
}
