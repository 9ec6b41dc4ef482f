/*
 * Issues random tickets and redeems them, keeping only their hashes, so the caller gets the only
 * copy of the ticket itself.
 */
#include "services/backend/room_tickets.h"

#include "engine/storage/crypto.h"

namespace {

constexpr double kSeconds = 60;
// The newest tickets of an account are valid. The limit is per account, so that nobody uses up another's.
constexpr std::size_t kOfOneAccount = 8;

}

std::string RoomTickets::Issue(const std::string& application, const std::string& account, double now) {
  std::string ticket = Crypto::RandomToken();
  std::string hash = Crypto::Sha256Hex(ticket);
  const std::lock_guard lock(mutex_);
  // Must come before the reference to this account's tickets is taken, because it may erase that
  // entry.
  ForgetOld(now);
  auto& own = tickets_[account];
  if (own.size() == kOfOneAccount) own.pop_front();
  own.push_back({std::move(hash), application, now + kSeconds});
  return ticket;
}

bool RoomTickets::Take(std::string_view application, std::string_view account, std::string_view ticket,
                       double now) {
  const std::string hash = Crypto::Sha256Hex(ticket);
  const std::lock_guard lock(mutex_);
  const auto own = tickets_.find(std::string(account));
  if (own == tickets_.end()) return false;
  // Finding and erasing under one lock lets a ticket succeed only once, even if two calls bring it
  // together.
  return std::erase_if(own->second, [&](const Ticket& one) {
           return one.hash == hash && one.application == application && one.until >= now;
         }) > 0;
}

void RoomTickets::ForgetOld(double now) {
  if (now - forgotAt_ < kSeconds) return;
  forgotAt_ = now;
  // The newest ticket is last, so its end decides for the whole list. The test for empty must come
  // first, because back() needs an element.
  std::erase_if(tickets_,
                [now](const auto& own) { return own.second.empty() || own.second.back().until < now; });
}
