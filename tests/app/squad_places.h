// The squad's page, as tests read it.
#pragma once

#include "engine/scene/find.h"
#include "engine/ui/text.h"
#include "game/menu/squad/match_lobby.h"

inline constexpr float kPoll = 10.5f;  // seconds until the backend has been asked for invitations again

// Who sits in the open squad's places: "Ann Bob? Zoe! -", with a mark until he has answered, and another one
// for who can't come yet.
inline std::string SquadPlaces() {
  std::string places;
  for (const auto* place : FindAll<SquadMemberItem>()) {
    const std::string name = place->IsActive() ? place->nickNameText->text : "-";
    places += (places.empty() ? "" : " ") + name + (place->IsWaiting() ? "?" : "") +
              (place->IsActive() && place->statusBusy->ActiveSelf() ? "!" : "");
  }
  return places;
}
