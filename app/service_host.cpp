/*
 * Passes HTTP requests to the backend and the tournament service after checking how much the
 * sender has asked already. Refuse() judges a request by its headers; AnswerBackend() and
 * AnswerTournaments() then handle the whole request. The backend reaches the tournaments through
 * the functions made in OptionsFor(), which take the same mutex as AnswerTournaments(). SaveData()
 * and KeepCopies() work on the databases without that mutex.
 */
#include "app/service_host.h"

#include <unistd.h>

#include "engine/base/text.h"
#include "engine/scene/application.h"
#include "engine/storage/files.h"
#include "game/framework/rooms/player_properties.h"
#include "services/addresses.h"
#include "services/tournaments/game_key.h"

namespace {

// The period for the limits per address, per session and for long requests. Newcomers are counted
// by the hour instead.
constexpr double kLimitSeconds = 10;
constexpr std::int64_t kRequestBytes = 256 * 1024;
constexpr std::int64_t kShortRequestBytes = 4 * 1024;  // enough to sign in, and for most other requests
constexpr int kLongRequests = 40;                      // per player, in the same ten seconds
constexpr double kHour = 3600;
constexpr double kMatchSeconds = 300;  // several matches may be reported late, and together

// Runs while lock_ is being initialized, before the databases are opened, so that an unwritable
// folder is reported with advice on what to do.
std::filesystem::path Made(const std::filesystem::path& folder) {
  if (Files::MakeFolder(folder) && access(folder.c_str(), W_OK) == 0) return folder;
  throw std::runtime_error("Nothing can be saved in " + folder.string() +
                           ". Choose a writable folder with --data.");
}

HttpAnswer JsonAnswer(int status, const Json& body) {
  return {.status = status, .body = JsonText(body), .headers = {{"Content-Type", "application/json"}}};
}
HttpAnswer Written(const BackendAnswer& answer) {
  // An error without an HTTP status of its own is sent as 400.
  const int status = answer.error ? (answer.error->http ? answer.error->http : 400) : 200;
  return JsonAnswer(status, answer);
}
// An unreadable request becomes an empty one, which the backend refuses.
BackendRequest ReadRequest(const std::string& body) {
  try {
    return ParseJson(body, {}).value_or(nullptr).get<BackendRequest>();
  } catch (const Json::exception&) {
    return {};
  }
}
HttpAnswer Refused(int http, int code, std::string why) {
  return Written({BackendError{http, code, std::move(why), {}}, nullptr});
}
// How many bytes the request's body may have. With a transfer encoding, its Content-Length isn't used.
std::int64_t LongestBody(const HttpRequest& head) {
  // The size can't be known in advance, so it counts as the largest possible and Refuse() turns
  // the request down. An unreadable length is treated alike; a missing one means that there is no
  // body.
  if (!head.Header("Transfer-Encoding").empty()) return INT64_MAX;
  const std::string length = head.Header("Content-Length");
  return length.empty() ? 0 : ToInt64(length).value_or(INT64_MAX);
}

}

// Members are initialized in the order of their declaration in the class, which matters here: the
// folder is made and locked before the databases open, and the databases, stays and tournaments
// exist before the services that use them. Keep that order when adding members.
ServiceHost::ServiceHost(const std::filesystem::path& folder, const EconomyContent& economy,
                         const HostOptions& options)
    : economy_(economy),
      lock_(Made(folder)),
      tournamentData_(folder / "tournaments.db"),
      backendData_(folder / "backend.db"),
      matchStays_(kMatchSeconds, options.hostsRooms ? folder / "match-stays.json" : ""),
      cupStays_(kLongestCupMatch, options.hostsRooms ? folder / "cup-stays.json" : ""),
      tournaments_(tournamentData_, economy_.tournaments, Clock::Shared(),
                   {TournamentGameKey(), options.hostsRooms ? &cupStays_ : nullptr}),
      backend_(backendData_, economy_.backend, Clock::Shared(), dice_, OptionsFor(options)),
      addresses_(options.requestsOfAddress, kLimitSeconds),
      sessions_(options.requestsOfPlayer, kLimitSeconds),
      newcomers_(options.newcomersOfAddress, kHour),
      longRequests_(kLongRequests, kLimitSeconds),
      waitsForDisk_(options.waitsForDisk) {
  // From here on, checkpoints are left to SaveData(), so a host with this option needs regular
  // calls to it.
  if (!waitsForDisk_) return;
  backendData_.TurnOffAutoCheckpoints();
  tournamentData_.TurnOffAutoCheckpoints();
}

// Runs while backend_ is being initialized. The functions stored here use tournamentMutex_, which
// is declared later, so they must not be called before the constructor has finished.
BackendOptions ServiceHost::OptionsFor(const HostOptions& options) {
  BackendOptions result;
  result.applicationVersion = Application::VersionText();
  result.developer = options.developer;
  result.waitsForDisk = options.waitsForDisk;
  if (options.hostsRooms) result.stays = &matchStays_;
  result.requestsInTenSeconds = options.requestsOfPlayer;
  result.newAccountsInAnHour = options.newcomersOfAddress;
  result.avatarAddresses = Addresses::kSocialPictures;
  // The backend calls this during its own work and then takes the tournament mutex. Code that
  // holds this mutex must therefore not call the backend, or two threads could wait for each
  // other.
  result.tournaments.enroll = [this](const auto& token, const auto& account) {
    const std::lock_guard lock(tournamentMutex_);
    tournaments_.Enroll(token, account);
  };
  result.tournaments.claim = [this](const auto& session, const auto& key, const auto& ids) {
    const std::lock_guard lock(tournamentMutex_);
    // Stays empty if the claim fails. A successful claim without awards gives an empty list
    // instead, so the backend can tell the two apart.
    std::optional<std::vector<TournamentAward>> awards;
    if (const auto claimed = tournaments_.Claim(session, key, ids)) {
      awards.emplace();
      for (const auto& award : *claimed)
        awards->push_back({award.awardedPrizeId, award.container, award.match, award.player});
    }
    return awards;
  };
  result.tournaments.fulfill = [this](const auto& session, const auto& key, const auto& ids) {
    const std::lock_guard lock(tournamentMutex_);
    tournaments_.Fulfill(session, key, ids);
  };
  return result;
}

void ServiceHost::KeepCopies() {
  backendData_.KeepCopy();
  tournamentData_.KeepCopy();
}

// Saves both databases, even if one fails. Each problem is logged only once.
void ServiceHost::SaveData() {
  for (Database* data : {&backendData_, &tournamentData_}) {
    std::string problem;
    try {
      data->Checkpoint();
    } catch (const DatabaseError& error) {
      problem = error.what();
    }
    // A success stores an empty text, so a problem that returns after one is logged again: "full",
    // "full", success, "full" gives two warnings. The map has no lock, so only one thread at a
    // time may call this.
    if (std::exchange(problems_[data], problem) != problem && !problem.empty()) Log::Warning(problem);
  }
  for (RoomStays* stays : {&matchStays_, &cupStays_}) stays->Write(Clock::Shared().RealSeconds());
}

bool ServiceHost::IsDataLost() const {
  return backendData_.IsLost() || tournamentData_.IsLost();
}

bool ServiceHost::TakeRoomTicket(std::string_view applicationId, std::string_view playFabId,
                                 std::string_view ticket) {
  return backend_.TakeRoomTicket(applicationId, playFabId, ticket);
}

void ServiceHost::NoteStay(const std::string& playFabId, bool inRoom) {
  // Read once, so that both records get the same time.
  const double now = Clock::Shared().RealSeconds();
  for (RoomStays* stays : {&matchStays_, &cupStays_})
    inRoom ? stays->Entered(playFabId, now) : stays->Left(playFabId, now);
}

// The first function gives a player's name in rooms. The second decides who may enter: a squad's
// gathering is open only to accounts that its maker has invited, other rooms to everyone.
RoomAccess ServiceHost::AccessToRooms() {
  return {[this](const auto& account, const auto&) { return backend_.NameInRooms(account); },
          [this](const auto& account, const auto& maker, const auto& room) {
            return !IsSquadGathering(room) || backend_.HasInvited(maker, account);
          }};
}

bool ServiceHost::AddressMayAsk(const HttpRequest& request) {
  return addresses_.Take(request.from, Clock::Shared().RealSeconds());
}
// For tournaments only: the backend has its own limit per player.
bool ServiceHost::SessionMayAsk(const HttpRequest& request) {
  const std::string session = request.Header("Session-Id");
  // Without a session, only the limits per address apply.
  if (session.empty()) return true;
  return sessions_.Take(session, Clock::Shared().RealSeconds());
}

bool ServiceHost::NewcomerMayAsk(const HttpRequest& request) {
  // Any path that contains "players" counts as a newcomer's request; others leave the hourly
  // allowance alone.
  if (request.path.find("players") == request.path.npos) return true;
  return newcomers_.Take(request.from, Clock::Shared().RealSeconds());
}
bool ServiceHost::MayWriteMuch(const std::string& ticket) {
  return longRequests_.Take(ticket, Clock::Shared().RealSeconds());
}

// The ticket is checked before the size, so a stranger's long request gets 401 whatever its
// length. The allowance for long requests comes last, so those refused earlier don't use it up.
// With a known ticket, 4096 bytes pass freely, 4097 to 262144 count as long, and 262145 get 413.
std::optional<HttpAnswer> ServiceHost::Refuse(const HttpRequest& head) {
  const std::int64_t size = LongestBody(head);
  if (size <= kShortRequestBytes) return {};
  const std::string ticket = head.Header("X-Ticket");
  if (!backend_.KnowsTicket(ticket)) return Refused(401, BackendError::kNotSignedIn, "Not signed in");
  if (size > kRequestBytes) return Refused(413, BackendError::kInvalidParameters, "The request is too long");
  if (!MayWriteMuch(ticket)) return Refused(429, BackendError::kTooManyRequests, "Too many long requests");
  return {};
}

HttpAnswer ServiceHost::AnswerBackend(const HttpRequest& request) {
  if (!AddressMayAsk(request)) return Refused(429, BackendError::kTooManyRequests, "Too many requests");
  if (request.method != "POST")
    return Refused(405, BackendError::kInvalidParameters, "Only POST is answered");
  BackendRequest asked = ReadRequest(request.body.value_or(""));
  // Set after the body is read, so the header replaces any ticket given there.
  asked.ticket = request.Header("X-Ticket");
  return Written(backend_.Handle(asked, request.from));
}

HttpAnswer ServiceHost::AnswerTournaments(const HttpRequest& request) {
  // Stops at the first refusal, so a request refused for its address doesn't count towards the
  // session's or newcomers' limits.
  if (!AddressMayAsk(request) || !SessionMayAsk(request) || !NewcomerMayAsk(request))
    return JsonAnswer(429, {{"message", "Too many requests"}});
  std::unique_lock lock(tournamentMutex_);
  HttpAnswer answer = tournaments_.Handle(request);
  // Unlocked before the flush, so that other requests and the backend's calls don't wait for the
  // disk.
  lock.unlock();
  if (!waitsForDisk_ || request.method == "GET" || answer.status >= 400) return answer;
  try {
    tournamentData_.Flush();
  } catch (const DatabaseError& problem) {
    // The service has already handled the request, but its success isn't reported, because the
    // change may not be on the disk.
    Log::Error(problem.what());
    return JsonAnswer(500, {{"message", "The request failed"}});
  }
  return answer;
}
