/*
 * Keeps display names by account and guest lists by host in two maps in memory, which the rooms
 * look up.
 */
#include "services/backend/door_list.h"

void DoorList::SetName(const std::string& account, const std::string& displayName) {
  const std::lock_guard lock(mutex_);
  names_[account] = displayName;
}

std::string DoorList::NameOf(const std::string& account) {
  const std::lock_guard lock(mutex_);
  const auto name = names_.find(account);
  // A stored empty name counts as no name.
  return name == names_.end() || name->second.empty() ? account : name->second;
}

// Replaces the host's whole earlier list. An empty list removes his entry, so hosts without guests
// don't pile up in the map.
void DoorList::SetGuests(const std::string& host, std::vector<std::string> guests) {
  const std::lock_guard lock(mutex_);
  if (guests.empty()) {
    guests_.erase(host);
  } else {
    guests_[host] = std::move(guests);
  }
}

bool DoorList::IsGuest(const std::string& host, const std::string& account) {
  const std::lock_guard lock(mutex_);
  const auto guests = guests_.find(host);
  return guests != guests_.end() &&
         std::find(guests->second.begin(), guests->second.end(), account) != guests->second.end();
}
