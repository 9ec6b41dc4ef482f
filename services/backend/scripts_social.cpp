// Friends, blocked players, and what players may see of each other. A refused request succeeds without
// changing anything, because an error would open the game's popup for a lost connection.
#include "engine/base/json_members.h"
#include "engine/base/text.h"
#include "services/backend/squads.h"
#include "services/shown_texts.h"

namespace {

// Compared with the age of last_request. The server rewrites that time only once it is more than a
// second old, so a player can seem about a second more idle than they are.
constexpr double kOnlineSeconds = 30;
constexpr std::size_t kMostFriends = 500, kMostRequests = 50;  // open requests are counted separately
constexpr int kRank100 = 25;  // the profile's percentages are relative to the rating at this position

// --- friends. An entry without tags is a friend. ---

using Tags = std::vector<std::string>;

// Compares whole tags, so "blocker" doesn't count as "blocked".
bool Has(const Tags& tags, std::string_view tag) {
  return std::find(tags.begin(), tags.end(), tag) != tags.end();
}

// Callers rely on the difference between no entry (no value) and an entry without tags (an empty
// list), since the latter means friendship.
std::optional<Tags> TagsOf(Call& call, const std::string& account, const std::string& other) {
  auto row =
      call.server.data.Read("SELECT tags FROM friends WHERE account = ? AND other = ?", account, other);
  if (!row.Next()) return {};
  const std::string text = row.Text(0);
  return text.empty() ? Tags() : Split(text, ",");
}

// Replaces the whole list of tags. An existing row keeps its id, so a request that becomes a
// friendship keeps its place in the order by id that Friends uses.
void SetTags(Call& call, const std::string& account, const std::string& other, const Tags& tags) {
  call.server.data.Run(
      "INSERT INTO friends (account, other, tags) VALUES (?, ?, ?) ON CONFLICT (account, other) DO UPDATE "
      "SET tags = "
      "excluded.tags",
      account, other, Join(tags, ","));
}

void RemoveEntry(Call& call, const std::string& account, const std::string& other) {
  call.server.data.Run("DELETE FROM friends WHERE account = ? AND other = ?", account, other);
}

// Counts friends and blocked players alike, but no open requests. An incoming request is matched
// by its beginning because notification tags may follow, while "outgoing" stands alone. With 499
// entries there is room for one more, with 500 there is none.
bool HasRoom(Call& call, const std::string& account) {
  auto row = call.server.data.Read(
      "SELECT COUNT(*) FROM friends WHERE account = ? AND tags NOT LIKE 'incoming%' AND tags <> 'outgoing'",
      account);
  return row.Next() && row.Int64(0) < static_cast<std::int64_t>(kMostFriends);
}

// Deletes the oldest requests beyond the limit, so that strangers can't block a friend's request.
void KeepNewestRequests(Call& call, const std::string& account, std::string_view kind) {
  // New rows get higher ids, so the order by id puts the newest first. OFFSET skips the 50 to
  // keep, and LIMIT -1 takes all the rest: of 53 requests, the 3 with the lowest ids go. Only this
  // account's rows are deleted; the other players keep theirs.
  call.server.data.Run(
      "DELETE FROM friends WHERE id IN (SELECT id FROM friends WHERE account = ? AND tags LIKE ? || '%' "
      "ORDER BY id DESC LIMIT -1 OFFSET ?)",
      account, kind, kMostRequests);
}

// The other player of a friend script; empty if there is no such account.
std::optional<std::string> Other(Call& call) {
  std::string other = call.arguments.Text("friendPlayFabId");
  // A player's own id is treated like an unknown account, so nobody can befriend or block
  // themselves.
  if (other == call.player.Id()) return {};
  auto row = call.server.data.Read("SELECT 1 FROM accounts WHERE id = ?", other);
  if (!row.Next()) return {};
  return other;
}

// Writes both directions, because friendship is stored as two rows. The empty lists also remove
// request, block and notification tags left from before.
void BecomeFriends(Call& call, const std::string& other) {
  SetTags(call, call.player.Id(), other, {});
  SetTags(call, other, call.player.Id(), {});
}

// Shows a notification and marks the friends' page. Repeated requests only leave the mark.
Tags NewRequestTo(Call& call, const std::string& account) {
  // "incoming" must stay first: HasRoom and KeepNewestRequests recognise requests by how the
  // stored text begins.
  Tags tags{"incoming", "showNotification", "showNotificationIcon"};
  // The key joins sender and receiver in this order, so a request in the opposite direction is
  // counted separately.
  if (!call.server.announcedRequests.Take(call.player.Id() + account, call.server.clock.RealSeconds()))
    std::erase(tags, "showNotification");
  return tags;
}

// Stores a request as two rows, "outgoing" for the caller and "incoming" for the other player. If
// the other player has already asked, the two become friends at once.
Json RequestFriend(Call& call) {
  const auto other = Other(call);
  const std::string& own = call.player.Id();
  // Both sides need room, since the request may turn into a friendship right here.
  if (!other || !HasRoom(call, own) || !HasRoom(call, *other)) return nullptr;
  const auto mine = TagsOf(call, own, *other), theirs = TagsOf(call, *other, own);
  // Nothing to do for a friend, and a player whom the caller has blocked must be unblocked first.
  if (mine && (mine->empty() || Has(*mine, "blocked"))) return nullptr;
  if (theirs && Has(*theirs, "outgoing")) {  // both have sent a request: accept it
    BecomeFriends(call, *other);
    return nullptr;
  }
  SetTags(call, own, *other, {"outgoing"});
  KeepNewestRequests(call, own, "outgoing");
  // An entry that the other player already has is left alone. If it is a block, it stays, and the
  // caller sees an ordinary open request; if it is an earlier request, it isn't announced again.
  if (theirs) return nullptr;
  SetTags(call, *other, own, NewRequestTo(call, *other));
  KeepNewestRequests(call, *other, "incoming");
  return nullptr;
}

Json AcceptFriend(Call& call) {
  const auto other = Other(call);
  if (!other) return nullptr;
  const auto mine = TagsOf(call, call.player.Id(), *other);
  // Only an "incoming" tag in the caller's own row counts, so a sender can't accept their own
  // request.
  if (mine && Has(*mine, "incoming")) BecomeFriends(call, *other);
  return nullptr;
}

// Also serves to decline or withdraw a request. Both rows are read before either is deleted,
// because the second deletion depends on the other player's tags.
Json RemoveFriend(Call& call) {
  const auto other = Other(call);
  if (!other) return nullptr;
  const auto mine = TagsOf(call, call.player.Id(), *other), theirs = TagsOf(call, *other, call.player.Id());
  const bool isRequest = mine && (Has(*mine, "outgoing") || Has(*mine, "incoming"));
  const bool onlyRequest = call.arguments.Has("onlyRequest") && call.arguments.Flag("onlyRequest");
  // With onlyRequest, a request that has been accepted in the meantime isn't undone: the row then
  // has no tags, isRequest is false, and the friendship stays.
  if (onlyRequest && !isRequest) return nullptr;
  RemoveEntry(call, call.player.Id(), *other);
  // The other player's block survives; otherwise the blocked player could lift it by removing the
  // entry.
  if (theirs && !Has(*theirs, "blocked")) RemoveEntry(call, *other, call.player.Id());
  return nullptr;
}

// Keeps in the tags whether the two were friends, so that UnblockPlayer can restore the
// friendship. "blocked" must be the first tag, because StatusOf tests how the stored text begins.
Json BlockPlayer(Call& call) {
  const auto other = Other(call);
  if (!other) return nullptr;
  const std::string& own = call.player.Id();
  const auto mine = TagsOf(call, own, *other), theirs = TagsOf(call, *other, own);
  if (mine && Has(*mine, "blocked")) return nullptr;
  // "blocker" also means a friend: it replaced the empty list when the other player blocked the
  // caller first.
  const bool wereFriends = mine && (mine->empty() || Has(*mine, "blocker"));
  SetTags(call, own, *other, wereFriends ? Tags{"blocked"} : Tags{"blocked", "notFriend"});
  // Only a friend's row is marked. If the other player has blocked the caller too, their tags must
  // stay as they are.
  if (theirs && theirs->empty()) SetTags(call, *other, own, {"blocker"});
  if (theirs && (Has(*theirs, "outgoing") || Has(*theirs, "incoming"))) RemoveEntry(call, *other, own);
  // Each is removed from the other's squad, whichever of them invited.
  Squads::Remove(call, *other, own);
  Squads::Remove(call, own, *other);
  return nullptr;
}

// Restores what BlockPlayer found. Suppose friends A and B block each other, so both rows say
// "blocked". When A unblocks, B's block still stands and A's row becomes "blocker"; when B
// unblocks as well, both lists become empty and they are friends again.
Json UnblockPlayer(Call& call) {
  const auto other = Other(call);
  if (!other) return nullptr;
  const std::string& own = call.player.Id();
  const auto mine = TagsOf(call, own, *other), theirs = TagsOf(call, *other, own);
  if (!mine || !Has(*mine, "blocked")) return nullptr;
  // The other player's row is missing if they were strangers or if that player has removed the
  // friendship since. "notFriend" on either side has the same effect: only the caller's row goes.
  if (!theirs || Has(*mine, "notFriend") || Has(*theirs, "notFriend")) {  // not friends, or no longer
    RemoveEntry(call, own, *other);
  } else if (Has(*theirs, "blocked")) {
    SetTags(call, own, *other, {"blocker"});
  } else {
    BecomeFriends(call, *other);
  }
  return nullptr;
}

// Clears marks in the caller's own rows only. "incoming" stays, so a request remains open after
// its notification has been seen.
Json ResetFriendNotificationTags(Call& call) {
  const bool resetIcons = call.arguments.Flag("resetIcons");
  for (const std::string& other : call.arguments.Texts("friends", kMostFriends)) {
    auto tags = TagsOf(call, call.player.Id(), other);
    // Without this check, SetTags would create an entry without tags, which is a friendship.
    if (!tags) continue;
    std::erase(*tags, "showNotification");
    if (resetIcons) std::erase(*tags, "showNotificationIcon");
    SetTags(call, call.player.Id(), other, *tags);
  }
  return nullptr;
}

// --- other players: only what is listed here is sent to others. ---

PlayerSettingsData::PlayerProgress Shown(PlayerSettingsData::PlayerProgress progress) {
  // Supplies the defaults for a sign or colour whose name isn't accepted. The record was passed by
  // value, so these changes don't reach the stored one.
  const PlayerSettingsData::PlayerProgress usual;
  if (!IsSignName(progress.KillSign)) progress.KillSign = usual.KillSign;
  if (!IsSignName(progress.KillSignColor)) progress.KillSignColor = usual.KillSignColor;
  progress.tournamentToken.clear();  // a credential
  progress.RecentPlayers.clear();
  return progress;
}

// Caches the few values of this long record that lists show. Called once after each change of the record.
void KeepShownProgress(Call& call, const std::string& id) {
  // Picks just these members out of the text, so the rest of the record needn't be converted.
  constexpr std::array<std::string_view, 3> kMembers{"CurrentLevel", "KillSign", "KillSignColor"};
  // A player without the record gets a row of defaults. Without that row, StatusOf would find
  // nothing cached and call this function again without end.
  const std::string text = BackendPlayer(call.server, id).UserData("Progress").value_or("{}");
  const auto progress =
      Shown(ReadJson<PlayerSettingsData::PlayerProgress>(JsonText(ParseMembers(text, kMembers)), "Progress")
                .value_or(PlayerSettingsData::PlayerProgress()));
  // Counts the cached rows separately, so that Run in the server doesn't take a request that
  // merely reads for one that changed something.
  call.server.rowsToSpareWork +=
      call.server.data.Run("INSERT OR REPLACE INTO shown_progress VALUES (?, ?, ?, ?)", id,
                           progress.CurrentLevel, progress.KillSign, progress.KillSignColor);
}

// StatusOf fills playerInfo even for players who are offline, which is why callers use it without
// a check. The room and isPlaying are set only for those online.
struct OnlineStatus {
  bool isOnline = false;
  std::string room;
  std::optional<AnotherPlayerInfo> playerInfo;
  bool isPlaying = false;
  FIELDS(OnlineStatus, isOnline, room, playerInfo, isPlaying)
};

// StatusOf reads the columns by position, so a new one belongs at the end. The friends row joined
// here is the one the looked-up player holds about the caller, not the reverse. LEFT JOIN keeps
// accounts that lack a rating, a room or an entry.
constexpr Sql kStatus = R"(
  SELECT a.last_request, a.name, a.avatar, p.level, p.sign, p.colour, r.value, f.tags, m.value, b.value
  FROM accounts a
  LEFT JOIN shown_progress p ON p.account = a.id
  LEFT JOIN statistics r ON r.account = a.id AND r.name = 'Rating'
  LEFT JOIN friends f ON f.account = a.id AND f.other = ?2
  LEFT JOIN private m ON m.account = a.id AND m.name = 'room'
  LEFT JOIN private b ON b.account = a.id AND b.name = 'playing'
  WHERE a.id = ?1)";

// As the caller may see it.
std::optional<OnlineStatus> StatusOf(Call& call, const std::string& id) {
  auto row = call.server.data.Read(kStatus, id, call.player.Id());
  if (!row.Next()) return {};
  // The level column can't be null in the table, so null means that there is no cached row.
  // Triggers delete that row whenever the record is written. One refill is enough for the second
  // call to succeed.
  if (row.IsNull(3)) {
    KeepShownProgress(call, id);
    return StatusOf(call, id);
  }
  // Players who have blocked the caller always appear offline.
  const bool isOnline =
      call.server.Now() - row.Number(0) <= kOnlineSeconds && !row.Text(7).starts_with("blocked");
  // Hiding the online state hides the room and the match as well. Name, avatar, level, signs and
  // rating are shown even to a blocked caller.
  return OnlineStatus{
      isOnline, isOnline ? row.Text(8) : "",
      AnotherPlayerInfo{row.Int(3), row.Int(6), row.Text(4), row.Text(5), row.Text(2), row.Text(1)},
      isOnline && row.Int(9) == 1};
}

Json GetAnotherPlayerInfo(Call& call) {
  const auto status = StatusOf(call, call.arguments.Text("playFabId"));
  return status ? Json(JsonText(*status->playerInfo)) : Json();
}

Json UserOnlineStatus(Call& call) {
  const auto status = StatusOf(call, call.arguments.Text("playFabId"));
  return status ? Json(JsonText(*status)) : Json();
}

// Lists requests and blocked players along with friends, in the order in which the entries were
// made; the tags tell them apart.
Json Friends(Call& call) {
  const bool withAvatars = call.arguments.Flag("withAvatars");
  std::vector<FriendEntry> friends;
  auto rows = call.server.data.Read(
      "SELECT f.other, a.name, f.tags, a.social_id, a.avatar FROM friends f "
      "JOIN accounts a ON a.id = f.other WHERE f.account = ? ORDER BY f.id",
      call.player.Id());
  while (rows.Next()) {
    FriendEntry entry{rows.Text(0), rows.Text(1), {}, {}, {}, {}};
    if (const std::string tags = rows.Text(2); !tags.empty()) entry.tags = Split(tags, ",");
    if (!rows.IsNull(3)) entry.social = SocialInfo{rows.Text(3), {}};
    // StatusOf runs a further query for each entry, so this is done only on demand.
    if (withAvatars) {
      entry.profile = FriendEntry::Profile{rows.Text(0), rows.Text(4)};
      if (const auto status = StatusOf(call, rows.Text(0))) entry.status = JsonText(*status);
    }
    friends.push_back(std::move(entry));
  }
  return friends;
}

struct FullPlayerInfo {
  struct Title {
    std::string displayName, avatarUrl;
    FIELDS(Title, displayName, avatarUrl)
  };
  std::optional<OnlineStatus> onlineStatus;
  PlayerSettingsData::PlayerProgress progress;
  PlayerSettingsData::PlayerInfo info;
  std::optional<SocialInfo> facebookInfo;
  Title titleInfo;
  std::vector<StatisticValue> statistics;
  std::int64_t rating = 0, rating100 = 0, rank = 0;
  bool isFriend = false;
  std::vector<std::string> friendTags;
  FIELDS(FullPlayerInfo, onlineStatus, progress, info, facebookInfo, titleInfo, statistics, rating, rating100,
         rank, isFriend, friendTags)
};

// Unlike the short status, this reads the full records. Whatever is added to the answer goes to
// other players, so private members have to be cleared first.
Json GetPlayerInfo(Call& call) {
  const std::string id = call.arguments.Text("playFabId");
  auto row = call.server.data.Read("SELECT name, avatar, social_id FROM accounts WHERE id = ?", id);
  if (!row.Next()) return nullptr;
  const BackendPlayer player(call.server, id);
  FullPlayerInfo answer;
  answer.onlineStatus = StatusOf(call, id);
  answer.progress = Shown(player.Read<PlayerSettingsData::PlayerProgress>("Progress"));
  answer.info = player.Read<PlayerSettingsData::PlayerInfo>("Info");
  answer.info.LastDeviceModel.clear();
  answer.titleInfo = {row.Text(0), row.Text(1)};
  if (!row.IsNull(2)) answer.facebookInfo = SocialInfo{row.Text(2), {}};
  answer.statistics = player.Statistics();
  answer.rating = player.Statistic("Rating");
  // Skips 24 ratings and takes the 25th highest. With fewer than 25 ratings above zero there is no
  // such row, and rating100 stays 0.
  auto last = call.server.data.Read(
      "SELECT value FROM statistics WHERE name = 'Rating' AND value > 0 ORDER BY value DESC LIMIT 1 OFFSET ?",
      kRank100 - 1);
  answer.rating100 = last.Next() ? last.Int64(0) : 0;
  // The caller's own position starts at 1, those of others at 0: the two pages that show them expect that.
  answer.rank = BoardPlace(call.server, "Rating", id) + (id == call.player.Id() ? 1 : 0);
  const auto tags = TagsOf(call, call.player.Id(), id);
  // True for every kind of entry, including requests and blocks; friendTags tells which it is.
  answer.isFriend = tags.has_value();
  answer.friendTags = tags.value_or(Tags());
  return JsonText(ReadableTexts(answer));
}

}

// The same text that getAnotherPlayerInfo gives, for use by other parts of the server; empty for
// an unknown account.
std::string ShortInfo(Call& call, const std::string& account) {
  const auto status = StatusOf(call, account);
  return status ? JsonText(*status->playerInfo) : std::string();
}

void AddSocialOperations(Operations& operations) {
  operations["Friends"] = {Friends};
}

void AddSocialScripts(Operations& scripts) {
  scripts["requestFriend"] = {RequestFriend};
  scripts["acceptFriend"] = {AcceptFriend};
  scripts["removeFriend"] = {RemoveFriend};
  scripts["blockPlayer"] = {BlockPlayer};
  // The same handler, since it finds out for itself whether the two were friends.
  scripts["blockFriend"] = {BlockPlayer};
  scripts["unblockPlayer"] = {UnblockPlayer};
  scripts["resetFriendNotificationTags"] = {ResetFriendNotificationTags};
  scripts["getAnotherPlayerInfo"] = {GetAnotherPlayerInfo};
  scripts["getPlayerInfo"] = {GetPlayerInfo};
  scripts["userOnlineStatusEXT"] = {UserOnlineStatus};
  scripts["setPlayerLastRoomName"] = {[](Call& call) -> Json {
    const auto& arguments = call.arguments;
    const bool isPlaying = arguments.Has("isPlaying") && arguments.Flag("isPlaying");
    // StatusOf reads both values back. Without a name the room is cleared, so that nobody is shown
    // in a room they have left.
    call.player.SetPrivateText("room", arguments.TextOr("name", ""));
    call.player.SetPrivate("playing", isPlaying);
    if (isPlaying) Squads::Leave(call, call.player.Id());  // this may be a different match from the squad's
    return nullptr;
  }};
}
