// Tickets for the room service. Each is valid once, for one application and one player, within a minute. Has
// its own lock, so that rooms never wait for backend requests.
#pragma once

#include <deque>
#include <mutex>

class RoomTickets {
 public:
  std::string Issue(const std::string& application, const std::string& account, double now);
  bool Take(std::string_view application, std::string_view account, std::string_view ticket, double now);

 private:
  struct Ticket {
    std::string hash, application;
    double until = 0;
  };
  void ForgetOld(double now);

  std::mutex mutex_;
  std::unordered_map<std::string, std::deque<Ticket>> tickets_;  // by account
  double forgotAt_ = 0;
};
