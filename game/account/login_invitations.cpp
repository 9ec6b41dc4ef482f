// Invitations to a squad, and the online status of players.
#include "game/account/own.h"
#include "game/account/requests.h"
#include "services/rooms/client.h"

using requests::ReadText;
using requests::RunScript;

// Sends an invitation, or accepts one.
bool PlayFabLogin::AskForInvitation(const char* script, const char* logName, const Json& arguments,
                                    std::function<void(const MaybeInvitation& squad, int error)> onResult) {
  // Calls onResult with the squad and 0 after an answer, or with no squad and the error code after
  // a failure. An answer that can't be read as a squad also gives no squad, but with 0, so the
  // code is what separates the two cases.
  return RunScript(
      this, script, arguments,
      [=, this](const ScriptResult& answer) {
        const auto squad = ReadText<PlayerInvitation>(answer, script);
        if (squad) {
          // std::get throws if the answer holds something other than text, so this stays behind
          // the check that a squad was read from it.
          Log::Write(std::string(logName) + "() " + std::get<std::string>(answer));
          // Set before onResult, so listeners that call LastInvitation() see the new squad. An
          // unreadable answer leaves the former one in place.
          lastInvitation = squad;
        }
        onResult(squad, 0);
      },
      [=, this](const BackendError& error) {
        onResult({}, error.code);
        OnPlayFabCallbackError(error);
      });
}

// Keeps an invitation from someone else, because the player still has to answer it.
bool PlayFabLogin::InvitePlayer(const std::string& otherId, const std::string& room) {
  const std::string region(EnumName(Rooms::PreferredRegion()));
  return AskForInvitation("invitePlayer", "InvitePlayer",
                          {{"playFabId", otherId}, {"room", room}, {"region", region}},
                          [this](const MaybeInvitation& squad, int) {
                            // Replaces the held invitation only if there is none or it is the
                            // player's own. If B has invited the player meanwhile, B's invitation
                            // stays, and the new squad is found in lastInvitation alone.
                            if (!invitation || invitation->inviter == Own::Id()) invitation = squad;
                            OnInvitePlayerResult.Raise(squad);
                          });
}

void PlayFabLogin::AcceptInvitation(int delay, std::function<void(bool)> onStart,
                                    const std::string& inviter) {
  StartRoutine(AcceptInvitationC(delay, std::move(onStart), inviter));
}

// The inviter is taken by value because the routine goes on after the caller has returned, when a
// reference could point to a string that is gone.
Routine PlayFabLogin::AcceptInvitationC(int delay, std::function<void(bool)> onStart, std::string inviter) {
  co_await Seconds(static_cast<float>(delay));
  const bool isSent = AcceptInvitation(inviter);
  // Tells only whether the request was sent. The outcome comes later through
  // OnAcceptInvitationResult.
  if (onStart) onStart(isSent);
}

bool PlayFabLogin::AcceptInvitation(const std::string& inviter) {
  // Needs a held invitation even if an inviter is given; without one it returns false and sends
  // nothing.
  return invitation && AskForInvitation("acceptInvitation", "AcceptInvitation",
                                        {{"inviter", inviter.empty() ? invitation->inviter : inviter}},
                                        [this](const MaybeInvitation& squad, int error) {
                                          // After an error squad is empty, so a failed acceptance
                                          // also drops the held invitation.
                                          invitation = squad;
                                          OnAcceptInvitationResult.Raise(squad, error);
                                        });
}

bool PlayFabLogin::ApplyInvitation(const MaybeInvitation& inv, std::function<void()> onReset) {
  return RunScript(
      this, "applyInvitation", {{"inv", inv ? JsonText(*inv) : std::string()}},
      [=, this](const ScriptResult&) {
        // Changed only once the service has accepted it; after an error the held invitation stays
        // as it was. onReset runs in both cases.
        invitation = inv;
        if (onReset) onReset();
      },
      [=, this](const BackendError& error) {
        if (onReset) onReset();
        OnPlayFabCallbackError(error);
      });
}

bool PlayFabLogin::ResetInvitation(bool allSockets, bool socket1, bool socket2, bool socket3,
                                   std::function<void()> onReset, bool applyLast, bool isCurrentPlayer,
                                   const std::string& inviter) {
  // Fixed before the request is sent, because the held invitation may be a different one by the
  // time the answer comes.
  const std::string host = inviter.empty() && invitation ? invitation->inviter : inviter;
  // True if the player gave up a place and the answer shows it free. With socket2 set and no
  // socket2 in the answer, the current player is out of the squad. For anyone else it is false, so
  // a leader who frees a guest's place keeps the squad.
  const auto hasLeft = [=](const PlayerInvitation& squad) {
    return isCurrentPlayer &&
           ((socket1 && !squad.socket1) || (socket2 && !squad.socket2) || (socket3 && !squad.socket3));
  };
  // Listeners always get the service's answer, even if the player has just left the squad.
  const auto answered = [=, this, onReset = std::move(onReset)](const MaybeInvitation& answer,
                                                                const MaybeInvitation& held) {
    // With applyLast, lastInvitation is kept and the line below puts it back as the current one,
    // for example to return to the player's own squad after dealing with someone else's
    // invitation.
    if (!applyLast) lastInvitation = held;
    // An invitation that came from another player in the meantime doesn't belong to this reset and
    // is left alone.
    if (!invitation || invitation->inviter == host) invitation = lastInvitation;
    OnResetInvitationResult.Raise(answer);
    if (onReset) onReset();
  };
  const auto decided = [=](const ScriptResult& result) {
    const auto answer = ReadText<PlayerInvitation>(result, "resetInvitation");
    if (answer) Log::Write("ResetInvitation() " + std::get<std::string>(result));
    answered(answer, answer && hasLeft(*answer) ? MaybeInvitation() : answer);
  };
  const auto failed = [this, answered](const BackendError& error) {
    // A failure counts as having no squad: unless applyLast is set, lastInvitation is cleared, and
    // listeners get an empty answer before the error is raised.
    answered({}, {});
    OnPlayFabCallbackError(error);
  };
  const Json places{{"inviter", host},
                    {"allSockets", allSockets},
                    {"socket1", socket1},
                    {"socket2", socket2},
                    {"socket3", socket3}};
  if (!allSockets) return RunScript(this, "resetInvitation", places, decided, failed);
  // Players in a squad receive no other invitations, so the service must learn when a squad ends: Report
  // repeats that until it is answered. Freeing a single place isn't repeated: arriving late, it could remove
  // a guest who has been invited again.
  if (!requests::Backend().SignedIn()) return false;
  requests::Report(this, "resetInvitation", places, decided, failed);
  return true;
}

// Runs every few seconds, so errors are only logged: they open no popup and don't end a squad.
bool PlayFabLogin::CheckInvitation(std::function<void(const MaybeInvitation&)> onChecked,
                                   const std::string& inviter) {
  return RunScript(
      this, "checkInvitation", {{"inviter", inviter}},
      [=, this](const ScriptResult& result) {
        const auto squad = ReadText<PlayerInvitation>(result, "checkInvitation");
        // Only a check without an inviter is about the held invitation; asking about a certain
        // player's squad doesn't touch it.
        if (inviter.empty()) invitation = squad;
        // Another player's squad isn't taken over here, since it may still wait for an answer. No
        // squad at all clears lastInvitation too.
        if (!squad || squad->inviter == Own::Id()) lastInvitation = squad;
        onChecked(squad);
      },
      LogError, PlayStream::No);
}

bool PlayFabLogin::SetPlayerLastRoomName(const std::string& name, bool isPlaying) {
  return RunScript(
      this, "setPlayerLastRoomName", {{"name", name}, {"isPlaying", isPlaying}}, [](const ScriptResult&) {},
      [this](const BackendError& error) { OnPlayFabCallbackError(error); });
}

void PlayFabLogin::UserOnlineStatus(const std::string& otherId) {
  RunScript(
      this, "userOnlineStatusEXT", {{"playFabId", otherId}},
      [this, otherId](const ScriptResult& result) {
        // An unreadable answer becomes a default status, which means offline and in no room.
        // Listeners hear the same after an error, so a screen that waits for this player isn't
        // left without a result.
        const auto status =
            ReadText<UserOnlineStatusInfo>(result, "userOnlineStatusEXT").value_or(UserOnlineStatusInfo());
        Own::Store().KeepShortInfo(otherId, status.playerInfo);
        OnUpdateUserOnlineStatus.Raise(otherId, status);
      },
      [this, otherId](const BackendError&) { OnUpdateUserOnlineStatus.Raise(otherId, {}); }, PlayStream::No);
}
