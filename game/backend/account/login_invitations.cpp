// Invitations into a squad, and who is online.
#include "game/backend/account/login_requests.h"
#include "game/backend/account/playfab_manager.h"
#include "services/rooms/client.h"

using login::Backend;

// An invite or an acceptance: the answered squad becomes the one that the player holds.
void PlayFabLogin::AskForInvitation(const char* script, const char* logName, const Json& arguments,
                                    Event<MaybeInvitation> PlayFabLogin::*result) {
  // The callbacks keep script and logName as bare pointers and read them when the answer comes, so
  // pass string literals or text that lives as long.
  Backend().RunScript(script, arguments, PlayStream::Yes,
                      IfAlive(this,
                              [=, this](const ScriptResult& answer) {
                                // An answer that can't be read empties the held invitation, while
                                // lastInvitation keeps the last one that could.
                                invitation = login::ReadText<PlayerInvitation>(answer, script);
                                if (invitation) {
                                  // std::get throws when the answer holds no text, so it waits
                                  // until ReadText has succeeded.
                                  Log::Write(std::string(logName) + "() " + std::get<std::string>(answer));
                                  lastInvitation = invitation;
                                }
                                (this->*result).Raise(invitation);
                              }),
                      IfAlive(this, [=, this](const BackendError& error) {
                        // Cleared before the event, so listeners that look at the member see the
                        // same empty invitation that they are given.
                        invitation.reset();
                        (this->*result).Raise({});
                        OnPlayFabCallbackError(error);
                      }));
}

bool PlayFabLogin::InvitePlayer(const std::string& otherId, const std::string& room) {
  // False means that nothing was sent and no event will follow. True means only that the request
  // is on its way; the outcome comes through OnInvitePlayerResult.
  if (!Backend().SignedIn()) return false;
  const std::string region(EnumName(Rooms::PreferredRegion()));
  AskForInvitation("invitePlayer", "InvitePlayer",
                   {{"playFabId", otherId}, {"room", room}, {"region", region}},
                   &PlayFabLogin::OnInvitePlayerResult);
  return true;
}

void PlayFabLogin::AcceptInvitation(int delay, std::function<void(bool)> onStart) {
  StartRoutine(AcceptInvitationC(delay, std::move(onStart)));
}

// onStart is taken by value because the routine outlives its caller's stack during the wait.
Routine PlayFabLogin::AcceptInvitationC(int delay, std::function<void(bool)> onStart) {
  co_await Seconds(static_cast<float>(delay));
  // Whether there is an invitation and a sign-in is checked only after the delay. If either went
  // away meanwhile, onStart gets false.
  const bool isSent = AcceptInvitation();
  if (onStart) onStart(isSent);
}

bool PlayFabLogin::AcceptInvitation() {
  if (!invitation || !Backend().SignedIn()) return false;
  AskForInvitation("acceptInvitation", "AcceptInvitation", Json::object(),
                   &PlayFabLogin::OnAcceptInvitationResult);
  return true;
}

bool PlayFabLogin::ApplyInvitation(const MaybeInvitation& inv, std::function<void()> onReset) {
  if (!Backend().SignedIn()) return false;
  // Holds off ResetInvitation until the answer is in; a second ApplyInvitation isn't held off.
  waitingForResetInvitation = true;
  // Runs on success and on failure alike, so onReset tells that the request is over, not that it
  // worked.
  const auto answered = [this, onReset = std::move(onReset)] {
    waitingForResetInvitation = false;
    if (onReset) onReset();
  };
  // No invitation travels as an empty string, otherwise as its JSON text.
  Backend().RunScript("applyInvitation", {{"inv", inv ? JsonText(*inv) : std::string()}}, PlayStream::Yes,
                      IfAlive(this,
                              [this, inv, answered](const ScriptResult&) {
                                // Only success changes the held invitation; after an error the
                                // former one stays.
                                invitation = inv;
                                answered();
                              }),
                      IfAlive(this, [this, answered](const BackendError& error) {
                        answered();
                        OnPlayFabCallbackError(error);
                      }));
  return true;
}

bool PlayFabLogin::ResetInvitation(bool allSockets, bool socket1, bool socket2, bool socket3,
                                   std::function<void()> onReset, bool applyLast, bool isCurrentPlayer) {
  // One reset or apply at a time. A refused call returns false and never calls onReset.
  if (waitingForResetInvitation || !Backend().SignedIn()) return false;
  waitingForResetInvitation = true;
  const auto answered = [this, onReset = std::move(onReset), applyLast](const MaybeInvitation& answer) {
    // With applyLast the remembered invitation must survive the reset, as it is sent back
    // afterwards. Otherwise the answer replaces it, even an empty one after an error.
    if (!applyLast) lastInvitation = answer;
    OnResetInvitationResult.Raise(answer);
    if (onReset) onReset();
  };
  Backend().RunScript(
      "resetInvitation",
      {{"allSockets", allSockets}, {"socket1", socket1}, {"socket2", socket2}, {"socket3", socket3}},
      PlayStream::Yes,
      IfAlive(this,
              [=, this](const ScriptResult& result) {
                // Lowered before the callbacks run, so that a listener may start the next reset
                // from within them.
                waitingForResetInvitation = false;
                const auto answer = login::ReadText<PlayerInvitation>(result, "resetInvitation");
                if (answer) Log::Write("ResetInvitation() " + std::get<std::string>(result));
                invitation = answer;
                // The player has left when a socket he asked to reset comes back empty: with
                // socket2 true and answer->socket2 empty, he no longer holds the invitation. For
                // somebody else's socket it is kept.
                const bool hasLeft = answer && isCurrentPlayer &&
                                     ((socket1 && !answer->socket1) || (socket2 && !answer->socket2) ||
                                      (socket3 && !answer->socket3));
                if (hasLeft) invitation.reset();
                // Listeners get the full answer even when the player has left and his own copy is
                // gone.
                answered(answer);
                // Comes last because ApplyInvitation raises the waiting flag again: further resets
                // are refused until its answer arrives. After a failed reset nothing is applied.
                if (applyLast && lastInvitation) ApplyInvitation(lastInvitation);
              }),
      IfAlive(this, [this, answered](const BackendError& error) {
        waitingForResetInvitation = false;
        invitation.reset();
        answered({});
        OnPlayFabCallbackError(error);
      }));
  return true;
}

// Runs every few seconds: a backend that is away opens no error popup here.
bool PlayFabLogin::CheckInvitation(std::function<void(const MaybeInvitation&)> onChecked) {
  if (!Backend().SignedIn()) return false;
  Backend().RunScript("checkInvitation", Json::object(), PlayStream::No,
                      IfAlive(this,
                              [this, onChecked](const ScriptResult& result) {
                                invitation = login::ReadText<PlayerInvitation>(result, "checkInvitation");
                                // Called without a test for an empty function, unlike onReset
                                // elsewhere, so the caller must pass a real one.
                                onChecked(invitation);
                              }),
                      IfAlive(this, [this, onChecked](const BackendError& error) {
                        // A failed check counts as no invitation: the held one is dropped and
                        // onChecked gets an empty one.
                        invitation.reset();
                        onChecked(invitation);
                        login::LogError(error);
                      }));
  return true;
}

bool PlayFabLogin::SetPlayerLastRoomName(const std::string& name) {
  if (!Backend().SignedIn()) return false;
  // No handler for success, so true says only that the name was sent.
  Backend().RunScript("setPlayerLastRoomName", {{"name", name}}, PlayStream::Yes, {},
                      IfAlive(this, [this](const BackendError& error) { OnPlayFabCallbackError(error); }));
  return true;
}

void PlayFabLogin::UserOnlineStatus(const std::string& otherId) {
  // Without a sign-in no event is raised, so don't wait for one.
  if (!Backend().SignedIn()) return;
  Backend().RunScript(
      "userOnlineStatusEXT", {{"playFabId", otherId}}, PlayStream::No,
      IfAlive(this,
              [this, otherId](const ScriptResult& result) {
                // An unreadable answer becomes a default status, so listeners still hear about
                // this player. A failed request does the same and opens no error popup.
                const auto status = login::ReadText<UserOnlineStatusInfo>(result, "userOnlineStatusEXT")
                                        .value_or(UserOnlineStatusInfo());
                // The player's data goes to the store's listeners first, so they have it before
                // the status event is raised.
                if (status.playerInfo) {
                  PlayFabManager::Instance()->PlayFabStore().OnAnotherUserDataLoaded.Raise(otherId,
                                                                                           status.playerInfo);
                }
                OnUpdateUserOnlineStatus.Raise(otherId, status);
              }),
      IfAlive(this, [this, otherId](const BackendError&) { OnUpdateUserOnlineStatus.Raise(otherId, {}); }));
}
