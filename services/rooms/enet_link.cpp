/*
 * Gives the game its end of a UDP link. Its calls lock the shared EnetConnection and read or
 * change it, while the thread behind EnetThread does the network work. Sending queues a message
 * and wakes that thread, and arrived messages wait in the connection until the game takes them.
 */
#include "services/rooms/enet_link.h"

#include "services/rooms/enet_thread.h"

namespace {

class EnetLink : public ClientLink {
 public:
  explicit EnetLink(std::shared_ptr<EnetConnection> connection) : connection_(std::move(connection)) {
    thread_->Add(connection_);
  }
  ~EnetLink() override {
    {
      // The thread reads the clock only under this mutex and after a null check, so the clock may
      // go once this destructor returns.
      const std::lock_guard lock(connection_->mutex);
      connection_->clock = nullptr;
    }
    thread_->Wake();  // to close the connection properly
  }

  State GetState() const override {
    const std::lock_guard lock(connection_->mutex);
    return connection_->state;
  }
  Cause ClosedFor() const override {
    const std::lock_guard lock(connection_->mutex);
    return connection_->cause;
  }
  int RoundTrip() const override {
    const std::lock_guard lock(connection_->mutex);
    return connection_->roundTrip;
  }
  void Send(Delivery delivery, std::span<const std::byte> message) override {
    {
      const std::lock_guard lock(connection_->mutex);
      // Messages are dropped, not kept, while the link is still opening.
      if (connection_->state != State::Open) return;
      connection_->outgoing.push_back({delivery, {message.begin(), message.end()}});
      connection_->isSent = false;
    }
    thread_->Wake();
  }
  void Flush(double seconds) override {
    std::unique_lock lock(connection_->mutex);
    // LookAfter sets isSent on the thread. A closed link ends the wait early, because nothing more
    // would be sent.
    connection_->sent.wait_for(lock, std::chrono::duration<double>(seconds),
                               [this] { return connection_->isSent || connection_->state != State::Open; });
  }
  std::optional<Arrived> Next() override {
    const std::lock_guard lock(connection_->mutex);
    return connection_->arrived.Pop();
  }

 private:
  const std::shared_ptr<EnetThread> thread_ = EnetThread::Shared();
  const std::shared_ptr<EnetConnection> connection_;
};

}

std::unique_ptr<ClientLink> OpenEnetLink(const std::string& host, int port, const Clock& clock,
                                         const Limits& limits) {
  return std::make_unique<EnetLink>(std::make_shared<EnetConnection>(host, port, clock, limits));
}
