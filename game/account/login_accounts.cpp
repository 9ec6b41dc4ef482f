// Linking accounts, and display names.
#include "game/account/playfab_login.h"
#include "game/account/requests.h"
#include "game/account/social/facebook_controller.h"
#include "services/device/game_services.h"

using requests::Backend;

namespace {

constexpr int kShortestName = 3, kLongestName = 20;  // length in 16-bit units
// Results of the name functions. kSent must stay 0, because callers use RefusedName()'s result as
// a condition and take any other value for a refusal.
constexpr int kSent = 0, kSameName = -1, kWrongLength = -2, kNoAccount = -3;

int Length(const std::string& name) {
  int units = 0;
  // Characters above 0xFFFF take a surrogate pair in UTF-16, so they count twice: ten emoji of
  // that kind make 20 units and still fit, eleven make 22 and are too long.
  for (const char32_t c : ToCodePoints(name)) units += c > 0xFFFF ? 2 : 1;
  return units;
}

}

// --- the social network's account ---

// If the player's account in the social network is already linked to a game account, signs in with that one.
// Otherwise calls defaultCallback.
void PlayFabLogin::CheckFacebookLogin(std::function<void()> defaultCallback) {
  FacebookController* social = FacebookController::Instance();
  const auto otherwise = [defaultCallback = std::move(defaultCallback)] {
    if (defaultCallback) defaultCallback();
  };
  // Without a signed-in network account there is nothing to look up, so the default path runs at
  // once, during this call.
  if (!social->IsLoggedIn() || social->GetUserID().empty()) return otherwise();
  CheckFacebook(social->GetUserID(), [this, otherwise](bool hasAccount) {
    const std::string token = FacebookController::Instance()->GetAccessToken();
    // The token is fetched only when the answer is in. Without one the linked account can't be
    // used, so the default path is taken as if there were no link.
    if (hasAccount && !token.empty()) {
      // On this path defaultCallback isn't called; the outcome arrives through the login's own
      // events and handlers.
      LoginWithFacebook(token, true);
    } else {
      otherwise();
    }
  });
}

void PlayFabLogin::CheckFacebook(const std::string& facebookId, std::function<void(bool)> onChecked) {
  Log::Write("PlayFabLogin::CheckFacebook facebookId = " + facebookId);
  // onChecked isn't called for an empty ID, so a caller that waits for it must test the ID first,
  // as CheckFacebookLogin() does.
  if (facebookId.empty()) return;
  const auto found = [facebookId, onChecked](const std::vector<SocialIdPair>& pairs) {
    onChecked(std::any_of(pairs.begin(), pairs.end(), [&](const SocialIdPair& pair) {
      // A pair without a playFabId means that the network account has no game account, so finding
      // the ID alone isn't enough.
      return pair.socialId == facebookId && !pair.playFabId.empty();
    }));
  };
  const auto failed = [this, onChecked](const BackendError& error) {
    // A failed check counts as "no account", which lets CheckFacebookLogin() go on with its
    // default path. The error is reported after that.
    onChecked(false);
    OnPlayFabCallbackError(error);
  };
  Backend().IdsOfSocialIds({facebookId}, IfAlive(this, found), IfAlive(this, failed));
}

void PlayFabLogin::LoginWithFacebook(const std::string& accessToken, bool createAccount) {
  Log::Write(Format("PlayFabLogin::LoginWithFacebook {0}", !accessToken.empty()));
  if (accessToken.empty()) return;
  FacebookLoggedIn = true;
  const auto signedIn = [this](const LoginAnswer& answer) {
    // Stored before the event, so that listeners already find the new ID. The account info is
    // requested last and arrives later, with OnUserInfoLoaded.
    playFabId = answer.playFabId;
    OnLoginSuccess.Raise(answer.sessionTicket);
    GetAccountInfo();
  };
  const auto failed = [this](const BackendError& error) { OnLoginError(error); };
  Backend().Login({IdentityKind::SocialNetwork, accessToken, {}}, createAccount, IfAlive(this, signedIn),
                  IfAlive(this, failed));
}

// --- links. Linking an identity removes it from any other account. ---

void PlayFabLogin::Link(const Identity& identity, const std::string& platform) {
  Backend().Link(identity, true,
                 IfAlive(this, [this, platform](const Done&) { OnLinkSuccess.Raise(platform); }),
                 IfAlive(this, [this, kind = identity.kind](const BackendError& error) {
                   // Takes back the flag that LinkFacebook() sets before the answer is known. The
                   // other identities have no such flag here.
                   if (kind == IdentityKind::SocialNetwork) FacebookLoggedIn = false;
                   OnPlayFabCallbackError(error);
                 }));
}

void PlayFabLogin::Unlink(IdentityKind kind, const std::string& platform) {
  Backend().Unlink(kind, IfAlive(this, [this, platform](const Done&) { OnUnlinkSuccess.Raise(platform); }),
                   IfAlive(this, [this](const BackendError& error) { OnPlayFabCallbackError(error); }));
}

void PlayFabLogin::LinkFacebook(const std::string& accessToken) {
  Log::Write(Format("PlayFabLogin::LinkFacebook {0}", !accessToken.empty()));
  if (accessToken.empty()) return;
  Link({IdentityKind::SocialNetwork, accessToken, {}}, "Facebook");
  // Set without waiting for the answer; Link()'s error handler clears it again. That handler must
  // run after this line, or the flag would stay true after a failure.
  FacebookLoggedIn = true;
}
void PlayFabLogin::UnlinkFacebook() {
  Unlink(IdentityKind::SocialNetwork, "Facebook");
}

void PlayFabLogin::LinkGameCenterOrGooglePlay() {
  // The code is read when the link is made, not when this function starts, because the player may
  // have to sign in first. If it is empty, LinkGoogle() sends nothing.
  const auto link = [this] { LinkGoogle(GameServices::ServerCode()); };
  if (GameServices::SignedIn()) return link();
  GameServices::SignIn(IfAlive(this, [link](bool success) {
    const std::string line = Format("PlayFabLogin::LinkGameCenter authenticate result: {0}", success);
    if (!success) return Log::Warning(line);
    Log::Write(line);
    link();
  }));
}
void PlayFabLogin::UnlinkGameCenterOrGooglePlay() {
  UnlinkGoogle();
}

void PlayFabLogin::LinkGoogle(const std::string& serverAuthCode) {
  Log::Write(Format("PlayFabLogin::LinkGoogle {0}", !serverAuthCode.empty()));
  if (!serverAuthCode.empty()) Link({IdentityKind::GameServices, serverAuthCode, {}}, "GooglePlay");
}
void PlayFabLogin::UnlinkGoogle() {
  Unlink(IdentityKind::GameServices, "GooglePlay");
}
void PlayFabLogin::LinkGamecenter(const std::string& gameCenterId) {
  Link({IdentityKind::GameCenter, gameCenterId, {}}, "GameCenter");
}
void PlayFabLogin::UnlinkGamecenter() {
  Unlink(IdentityKind::GameCenter, "GameCenter");
}

// --- accounts ---

void PlayFabLogin::GetAccountInfo() {
  Log::Write(Format("PlayFabLogin::GetAccountInfo IsClientLoggedIn: {0}", Backend().SignedIn()));
  // Without a session no request is sent, and neither OnUserInfoLoaded nor an error follows.
  if (!Backend().SignedIn()) return;
  const auto loaded = [this](const AccountInfo& info) {
    // The name functions depend on this: until it is set, RefusedName() returns kNoAccount. It is
    // stored before the event, so that listeners can read it.
    LoggedInUserInfo = info;
    Log::Write("PlayFabLogin::OnGetAccountInfoSuccess " + info.created.ToIso());
    OnUserInfoLoaded.Raise();
  };
  const auto failed = [this](const BackendError& error) { OnPlayFabCallbackError(error); };
  Backend().GetAccountInfo(IfAlive(this, loaded), IfAlive(this, failed));
}

void PlayFabLogin::GetAnotherAccountInfo(const std::string& titleDisplayName, const std::string& otherId,
                                         std::function<void(MaybePlayer)> onResult, Else onFail) {
  // Each result goes to the event's listeners first, then to this call's own callback.
  const auto tell = [this, onResult = std::move(onResult)](const MaybePlayer& result) {
    OnAnotherUserInfoLoaded.Raise(result);
    requests::Answer(onResult, result);
  };
  const auto found = [this, tell](const AccountInfo& info) {
    // Players who find themselves get the same empty result as when nobody is found.
    if (LoggedInUserInfo && info.playFabId == LoggedInUserInfo->playFabId) return tell({});
    PlayFabFriendInfo other(info.playFabId);
    other.Name = info.displayName;
    other.AvatarUrl = info.avatarUrl;
    other.isFBFriend = IsFacebookFriend(info.social);
    tell(other);
  };
  const auto failed = [this, tell, onFail](const BackendError& error) {
    if (error.code == BackendError::kAccountNotFound) return tell({});  // a normal outcome of a search
    // Listeners of the event get an empty result here too, so they always hear the end of a search
    // that failed. The caller gets the error through onFail instead of onResult.
    OnAnotherUserInfoLoaded.Raise({});
    requests::Answer(onFail, error);
    OnPlayFabCallbackError(error);
  };
  // The ID takes precedence; the display name is used only if there is no ID.
  Backend().AccountInfoOf(otherId.empty() ? titleDisplayName : otherId, IfAlive(this, found),
                          IfAlive(this, failed));
}

bool PlayFabLogin::IsFacebookFriend(const std::optional<SocialInfo>& social) {
  if (!social || social->id.empty() || !FacebookController::IsAlive()) return false;
  // The friends may be null, in which case nobody counts as a friend.
  const auto& friends = FacebookController::Instance()->Friends.data;
  return friends &&
         std::any_of(friends->begin(), friends->end(), [&](const auto& one) { return one.id == social->id; });
}

// --- display names ---

int PlayFabLogin::RefusedName(const std::string& displayName, bool force) const {
  if (!LoggedInUserInfo) return kNoAccount;
  // `force` lifts only this test; the length is checked either way. An unchanged name is reported
  // as such before its length is looked at.
  if (!force && displayName == LoggedInUserInfo->displayName) return kSameName;
  return HasNameLength(displayName) ? kSent : kWrongLength;
}

bool PlayFabLogin::HasNameLength(const std::string& name) {
  const int length = Length(name);
  return length >= kShortestName && length <= kLongestName;
}

// Stores the player's new name and returns true if it has changed. Does nothing if the player has signed out
// in the meantime.
bool PlayFabLogin::HoldName(const std::string& stored) {
  // The && keeps the exchange from touching an account that is no longer there.
  return LoggedInUserInfo && std::exchange(LoggedInUserInfo->displayName, stored) != stored;
}

int PlayFabLogin::UpdateDisplayName(const std::string& displayName, bool force) {
  // A refusal is returned at once and raises no event. After kSent, the outcome arrives through
  // OnUserNameChecked, whether the backend accepts the name or not.
  if (const int refused = RefusedName(displayName, force)) return refused;
  const auto renamed = [this](const std::string& stored) {
    const bool changed = HoldName(stored);
    OnUserNameChecked.Raise({.available = true, .changed = changed});
  };
  TakeName(displayName, renamed);
  return kSent;
}

void PlayFabLogin::TakeName(const std::string& name, std::function<void(const std::string&)> then) {
  // Failures are reported here, so `then` only has to deal with success.
  const auto refused = [this](const BackendError& error) { OnUserNameChecked.Raise({.error = error.code}); };
  Backend().SetDisplayName(name, IfAlive(this, std::move(then)), IfAlive(this, refused));
}

// The service has no request that only checks a name, so this changes the player's name, then restores the
// old one, if any.
int PlayFabLogin::CheckDisplayName(const std::string& displayName) {
  if (const int refused = RefusedName(displayName, false)) return refused;
  // LoggedInUserInfo is set here, because RefusedName() would otherwise have returned kNoAccount.
  // The old name is copied now, so the restoring step doesn't depend on what the account info
  // holds by then.
  const auto giveBack = [this, previous = LoggedInUserInfo->displayName](const std::string& probed) {
    RestoreName(previous, probed);
  };
  // A player called Fox who checks Wolf is Wolf on the backend until RestoreName() has put Fox
  // back. LoggedInUserInfo says Fox all the time, since HoldName() is called only if the checked
  // name stays.
  TakeName(displayName, giveBack);
  return kSent;
}

void PlayFabLogin::RestoreName(const std::string& previous, const std::string& probed) {
  // There is no old name to go back to, so the player keeps the checked one, and the local copy
  // must follow.
  if (previous.empty()) {
    HoldName(probed);
    OnUserNameChecked.Raise({.available = true});
    return;
  }
  const auto restored = [this](const std::string&) { OnUserNameChecked.Raise({.available = true}); };
  const auto failed = [this, probed](const BackendError& error) {
    HoldName(probed);  // the account keeps the checked name
    // The name was free, but the event carries the error of the restoring request, so listeners
    // don't see it as available.
    OnUserNameChecked.Raise({.error = error.code});
  };
  Backend().SetDisplayName(previous, IfAlive(this, restored), IfAlive(this, failed));
}

void PlayFabLogin::CanChangeNickname(std::function<void(int)> onResult) {
  requests::RunScript(
      this, "canChangeNickname", Json::object(),
      [onResult](const ScriptResult& result) { onResult(AsInt(result)); },
      [onResult](const BackendError& error) {
        Log::Warning("CanChangeNickname() errorMessage = " + error.message);
        // A failed request also ends in onResult, with -2, so the caller has a single place to
        // handle both outcomes.
        onResult(-2);
      });
}
