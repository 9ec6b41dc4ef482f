/*
 * Keeps names and guest lists in memory for threads that ask while others change them. Each method
 * holds the one lock for its whole work and returns copies or plain answers, so no reference to
 * the maps gets out.
 */
#include "services/backend/access_list.h"

void AccessList::SetName(const std::string& account, const std::string& displayName) {
  const std::lock_guard lock(mutex_);
  names_[account] = displayName;
}

std::string AccessList::NameOf(const std::string& account) {
  const std::lock_guard lock(mutex_);
  const auto name = names_.find(account);
  return name == names_.end() || name->second.empty() ? account : name->second;
}

void AccessList::SetGuests(const std::string& host, std::vector<std::string> guests) {
  const std::lock_guard lock(mutex_);
  // An empty list removes the host's entry, so hosts without guests take no space.
  if (guests.empty()) {
    guests_.erase(host);
  } else {
    guests_[host] = std::move(guests);
  }
}

bool AccessList::IsGuest(const std::string& host, const std::string& account) {
  const std::lock_guard lock(mutex_);
  const auto guests = guests_.find(host);
  return guests != guests_.end() &&
         std::find(guests->second.begin(), guests->second.end(), account) != guests->second.end();
}
