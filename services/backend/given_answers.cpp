#include "services/backend/given_answers.h"

namespace {

constexpr std::size_t kLongestProcess = 64;  // a GUID has 36 characters
constexpr int kGames = 10;                   // per account; the newest are kept
constexpr double kKeptSeconds = 7 * 86400;

bool IsNumbered(const BackendRequest& request) {
  return request.number > 0 && !request.process.empty() && request.process.size() <= kLongestProcess;
}

}

// A game sends one request at a time, so a lower number is a delayed copy of an earlier request.
std::optional<Json> GivenAnswer(Call& call) {
  const int number = call.request.number;
  if (!IsNumbered(call.request)) return {};
  auto last = call.server.data.Read("SELECT number, answer FROM answers WHERE account = ? AND process = ?",
                                    call.player.Id(), call.request.process);
  if (!last.Next() || last.Int(0) < number) return {};
  if (last.Int(0) > number) Refuse(BackendError::kRefused, "The request comes too late");
  call.server.mustLast = true;  // the earlier answer may not have reached the disk yet
  return Json::parse(last.Text(1));
}

void KeepAnswer(Call& call, const Json& answer) {
  if (!IsNumbered(call.request)) return;
  Database& data = call.server.data;
  const std::string &account = call.player.Id(), &process = call.request.process;
  const std::string text = JsonText(answer);
  const double now = call.server.Now();
  if (data.Run("UPDATE answers SET number = ?, answer = ?, at = ? WHERE account = ? AND process = ?",
               call.request.number, text, now, account, process) > 0)
    return;
  // Answers dated in the future count as older, too: the clock has been set back.
  data.Run("UPDATE answers SET at = ?1 - 1 WHERE account = ?2 AND at > ?1", now, account);
  data.Run(
      "DELETE FROM answers WHERE account = ?1 AND process NOT IN "
      "(SELECT process FROM answers WHERE account = ?1 ORDER BY at DESC LIMIT ?2)",
      account, kGames - 1);
  data.Run("INSERT INTO answers VALUES (?, ?, ?, ?, ?)", account, process, call.request.number, text, now);
}

void ForgetOldAnswers(Database& data, double now) {
  data.Run("DELETE FROM answers WHERE at < ?", now - kKeptSeconds);
}
