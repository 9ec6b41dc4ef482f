// One of the four places of a squad.
#pragma once

#include "engine/scene/scene_object.h"
#include "game/backend/account/playfab_login.h"
#include "game/match_ui/player_sign.h"

class Text;

// The guests' places of an invitation, and which of them somebody has: 0 to 2, or -1.
std::array<std::optional<PlayFabLogin::PlayerInvitation::PlayerSocket>, 3> SocketsOf(
    const PlayFabLogin::PlayerInvitation& squad);
int SeatOf(const std::string& playFabId, const PlayFabLogin::PlayerInvitation& squad);
bool HasJoined(const std::string& playFabId, const PlayFabLogin::PlayerInvitation& squad);  // and accepted

struct SquadMemberItemInfo {
  bool IsActive = false;  // somebody has the place
  std::string PlayFabId = {};
  PlayerFace face = {};
  bool showKickOutButton = false;
};

class SquadMemberItem : public Component {
 public:
  Ref<SceneObject> activeState, inactiveState;  // taken, free
  Ref<Text> nickNameText;
  Ref<Image> killsignIcon, fbProfilePicture;
  Ref<SceneObject> fbProfilePictureMask, btnKickOut;
  Ref<SceneObject> statusWaiting, statusBusy, statusReady;  // one of them shows

  bool IsActive() const { return activeState->ActiveSelf(); }
  bool IsWaiting() const { return IsActive() && statusWaiting->ActiveSelf(); }  // for his answer

  void UpdateView(const SquadMemberItemInfo& info);  // ignored while he is being sent away
  void UpdateStatus(const Ref<SceneObject>& status);

  void OnMoreOptionsClick();
  void OnKickOutButtonClick();

 private:
  void SetIsActive(bool active);
  void OnReset() { waitingForReset = false; }

  std::string playFabId;
  bool waitingForReset = false;
};
