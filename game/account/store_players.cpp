// What other players' profiles show, cached for a short time, and the address of the player's own picture.
#include "game/account/own.h"
#include "game/account/playfab_manager.h"
#include "game/account/requests.h"
#include "game/account/social/facebook_controller.h"

using requests::Answer;
using requests::Backend;

namespace {

// Serves other players' profiles from two caches, a short record and a full one, and runs a server
// script when an entry is missing or too old. Short records reach listeners through
// OnAnotherUserDataLoaded, while full ones go to the caller's callback. A full record that has
// just been loaded can refresh the short one too. The player's own picture address is sent to the
// service and is kept here only once the service has accepted it.
constexpr double kShortInfoSeconds = 60, kFullInfoSeconds = 10;

template <class Entry>
const Entry* FindFresh(const OrderedMap<std::string, Entry>& cache, const std::string& playFabId,
                       bool ofAnyAge, double seconds) {
  const Entry* entry = cache.Find(playFabId);
  // The server's date may be set back, too.
  const auto age = [&] { return std::abs((Own::Store().UtcNow() - entry->Timestamp).TotalSeconds()); };
  // The entry is tested first, because age() reads its timestamp. With a limit of 60 seconds, an
  // entry of 59 seconds is usable and one of 60 isn't, unless any age will do.
  const bool isUsable = entry && (ofAnyAge || age() < seconds);
  return isUsable ? entry : nullptr;
}

}

// Returns false, without calling onCompleted, if the address is unchanged or nobody is signed in.
// Otherwise onCompleted follows both success and failure, so it doesn't prove that the address was
// saved. After a failure avatarURL is unchanged, so the same address can be sent again.
bool PlayFabStore::UpdateAvatarUrl(const std::string& imageUrl, Callback onCompleted) {
  if (avatarURL == imageUrl || !Backend().SignedIn()) return false;
  const auto written = [this, imageUrl, onCompleted](const Done&) {
    avatarURL = imageUrl;
    if (imageUrl.empty()) FacebookController::Instance()->RemoveMyProfilePicture();
    Answer(onCompleted);
  };
  const auto failed = [onCompleted](const BackendError& error) {
    Log::Warning("UpdateAvatarUrl() " + error.Text());
    Answer(onCompleted);
  };
  Backend().SetAvatarUrl(imageUrl, IfAlive(this, written), IfAlive(this, failed));
  return true;
}

// --- the short record ---

bool PlayFabStore::CheckCachePlayerInfo(const std::string& playFabId, bool fromCache) {
  const auto* entry = FindFresh(cachedPlayersInfo, playFabId, fromCache, kShortInfoSeconds);
  if (!entry) return false;
  const AnotherPlayerInfo info = entry->Info;  // a copy, because a listener may change the cache
  OnAnotherUserDataLoaded.Raise(playFabId, info);
  return true;
}

void PlayFabStore::KeepShortInfo(const std::string& playFabId, const std::optional<AnotherPlayerInfo>& info) {
  if (!info) return;
  cachedPlayersInfo.Set(playFabId, {UtcNow(), *info});
  OnAnotherUserDataLoaded.Raise(playFabId, info);
}

bool PlayFabStore::GetAnotherPlayerInfo(const std::string& playFabId, bool fromCache) {
  // False here means that no request was started: either nobody is signed in, or the listeners
  // have already been given the cached record.
  if (!Backend().SignedIn() || CheckCachePlayerInfo(playFabId, fromCache)) return false;
  return requests::RunScript(
      this, "getAnotherPlayerInfo", {{"playFabId", playFabId}},
      [this, playFabId](const ScriptResult& result) {
        const auto info = requests::ReadText<AnotherPlayerInfo>(result, "getAnotherPlayerInfo");
        if (info) cachedPlayersInfo.Set(playFabId, {UtcNow(), *info});
        // Listeners are told even if the record couldn't be read, and then get an empty value. An
        // older cache entry stays as it was.
        OnAnotherUserDataLoaded.Raise(playFabId, info);
      },
      [this, playFabId](const BackendError& error) {
        OnAnotherUserDataLoaded.Raise(playFabId, std::nullopt);
        Log::Warning("GetAnotherPlayerInfo() " + error.Text());
      });
}

// --- the full record ---

bool PlayFabStore::CheckCachePlayerInfoEXT(const std::string& playFabId, bool fromCache,
                                           const PlayerInfoCallback& onCompleted) {
  const auto* entry = FindFresh(cachedPlayersInfoEXT, playFabId, fromCache, kFullInfoSeconds);
  if (!entry) return false;
  // Hands over its own shared pointer, so the record outlives its cache entry if the callback
  // causes that to be replaced.
  Answer(onCompleted, std::shared_ptr(entry->Info));
  return true;
}

void PlayFabStore::GetPlayerInfo(const std::string& playFabId, PlayerInfoCallback onCompleted,
                                 bool fromCache) {
  // If nobody is signed in, onCompleted isn't called at all. With a usable entry it is called
  // before this method returns.
  if (!Backend().SignedIn() || CheckCachePlayerInfoEXT(playFabId, fromCache, onCompleted)) return;
  requests::RunScript(
      this, "getPlayerInfo", {{"playFabId", playFabId}},
      [this, playFabId, onCompleted](const ScriptResult& result) {
        const auto read = requests::ReadText<PlayerInfo>(result, "getPlayerInfo");
        const auto info = read ? std::make_shared<PlayerInfo>(*read) : nullptr;
        if (info) KeepPlayerInfo(playFabId, info);
        Answer(onCompleted, info);
      },
      [onCompleted](const BackendError& error) {
        Log::Warning("GetPlayerInfo() " + error.Text());
        Answer(onCompleted, nullptr);
      });
}

// Also updates the short record, and notifies everything that shows this player.
void PlayFabStore::KeepPlayerInfo(const std::string& playFabId, const std::shared_ptr<PlayerInfo>& info) {
  const DateTime now = UtcNow();
  cachedPlayersInfoEXT.Set(playFabId, {now, info});
  // Without progress, the short record keeps its old values and time, and its listeners hear
  // nothing.
  if (info->progress) {
    // Creates the short record if there is none. Without titleInfo, a name and picture from an
    // earlier load stay.
    auto& [time, kept] = cachedPlayersInfo[playFabId];
    time = now;
    if (info->titleInfo) {
      kept.AvatarUrl = info->titleInfo->avatarUrl;
      kept.Name = info->titleInfo->displayName;
    }
    kept.CurrentLevel = info->progress->CurrentLevel;
    kept.KillSign = info->progress->KillSign;
    kept.KillSignColor = info->progress->KillSignColor;
    // The cast drops the fraction: 1499.9 becomes 1499.
    kept.Rating = static_cast<int>(info->rating);
    const AnotherPlayerInfo known = kept;
    OnAnotherUserDataLoaded.Raise(playFabId, known);
  }
  if (info->onlineStatus)
    PlayFabManager::Instance()->RaiseOnUpdateUserOnlineStatus(playFabId, *info->onlineStatus);
}
