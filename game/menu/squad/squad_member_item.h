// One of the four places in a squad.
#pragma once

#include "engine/scene/scene_object.h"
#include "game/account/playfab_login.h"
#include "game/widgets/player_sign.h"

class Text;

// SocketsOf returns the guests' places. SeatOf returns the index of the player's place (0 to 2), or -1.
std::array<std::optional<PlayFabLogin::PlayerInvitation::PlayerSocket>, 3> SocketsOf(
    const PlayFabLogin::PlayerInvitation& squad);
int SeatOf(const std::string& playFabId, const PlayFabLogin::PlayerInvitation& squad);
// True if the player has a place in the squad and has accepted the invitation.
bool HasJoined(const std::string& playFabId, const PlayFabLogin::PlayerInvitation& squad);

struct SquadMemberItemInfo {
  bool IsActive = false;  // the place is taken
  std::string PlayFabId = {};
  PlayerFace face = {};
  bool showKickOutButton = false;
};

class SquadMemberItem : public Component {
 public:
  Ref<SceneObject> activeState, inactiveState;  // shown if the place is taken or free
  Ref<Text> nickNameText;
  Ref<Image> killsignIcon, fbProfilePicture;
  Ref<SceneObject> fbProfilePictureMask, btnKickOut;
  Ref<SceneObject> statusWaiting, statusBusy, statusReady;  // only one of them is shown

  bool IsActive() const { return activeState->ActiveSelf(); }
  bool IsWaiting() const {
    return IsActive() && statusWaiting->ActiveSelf();
  }  // true until the player answers

  // Ignored while the player is being removed from the squad.
  void UpdateView(const SquadMemberItemInfo& info);
  void UpdateStatus(const Ref<SceneObject>& status);

  void OnMoreOptionsClick();
  void OnKickOutButtonClick();

 private:
  void SetIsActive(bool active);
  void OnReset() { waitingForReset = false; }

  std::string playFabId;
  bool waitingForReset = false;
};
