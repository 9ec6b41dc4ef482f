/*
 * Connects clients to a room service in the same process, with a pair of queues for each
 * connection. What a client sends waits in its pipe until Run() hands it to the server; the
 * server's messages go straight into the opposite queue, where Next() finds them. Both ends share
 * the pipe and its state, so either can close it. Run() reports openings and closings to the
 * server and then forgets closed pipes, while a client's link keeps its own pipe alive.
 */
#include "services/rooms/local_link.h"

#include "services/rooms/message_queue.h"

namespace {

// One connection, shared by both ends.
struct Pipe {
  explicit Pipe(const Limits& limits) : toServer(limits.waitingBytes), toClient(limits.waitingBytes) {}
  MessageQueue toServer, toClient;
  ClientLink::State state = ClientLink::State::Open;
  Cause cause = Cause::Left;
  bool known = false;  // whether the service knows it

  // The first cause stays. When the service has closed the pipe as NotTaking, the link's
  // destructor can't turn that into Left.
  void Close(Cause why) {
    if (state == ClientLink::State::Closed) return;
    state = ClientLink::State::Closed, cause = why;
  }
};

class LocalLink : public ClientLink {
 public:
  LocalLink(std::shared_ptr<Pipe> pipe, const Clock& clock) : pipe_(std::move(pipe)), clock_(clock) {}
  ~LocalLink() override { pipe_->Close(Cause::Left); }

  State GetState() const override { return pipe_->state; }
  Cause ClosedFor() const override { return pipe_->cause; }
  void Send(Delivery delivery, std::span<const std::byte> message) override {
    if (pipe_->state == State::Open) pipe_->toServer.Push(delivery, message, clock_.RealSeconds());
  }
  void Flush(double) override {}
  int RoundTrip() const override { return 1; }
  // Doesn't look at the state, so messages queued before the pipe was closed can still be read.
  std::optional<Arrived> Next() override { return pipe_->toClient.Pop(); }

 private:
  const std::shared_ptr<Pipe> pipe_;
  const Clock& clock_;
};

// Client and service run in the same process: whatever blocks the client also blocks the service. So silence
// doesn't mean that the client is gone.
Limits WithoutSilence(Limits limits) {
  limits.untilSilent = std::numeric_limits<double>::infinity();
  return limits;
}

}

struct LocalRoomServer::State : ServerLinks {
  State(const Clock& clock, TicketCheck check, const Limits& limits)
      : clock(clock), limits(WithoutSilence(limits)), server(clock, std::move(check), *this, this->limits) {}

  void Send(std::span<const LinkId> to, Delivery delivery, std::span<const std::byte> message) override {
    for (const LinkId link : to) {
      const auto pipe = pipes.find(link);
      if (pipe == pipes.end() || pipe->second->state == ClientLink::State::Closed) continue;
      // Push() fails only if dropping all streams doesn't make enough room. Skipping the message
      // would leave a gap in what the client receives, so the connection ends instead.
      if (!pipe->second->toClient.Push(delivery, message, clock.RealSeconds()))
        pipe->second->Close(Cause::NotTaking);
    }
  }
  void Close(LinkId link, Cause cause) override {
    const auto pipe = pipes.find(link);
    if (pipe == pipes.end()) return;
    pipe->second->Close(cause);
    // Ends the loop in Serve() and keeps it from reporting a closing that the server itself asked
    // for.
    pipe->second->known = false;
  }
  void Serve(LinkId link, Pipe& pipe);

  const Clock& clock;
  const Limits limits;
  std::map<LinkId, std::shared_ptr<Pipe>> pipes;
  LinkId lastLink = 0;
  // Declared last, so that it is built after the limits it is given, and destroyed before the
  // pipes.
  RoomServer server;
};

void LocalRoomServer::State::Serve(LinkId link, Pipe& pipe) {
  // A link that was opened and closed between two runs is never announced, and its messages are
  // not handled.
  if (!pipe.known && pipe.state == ClientLink::State::Open) server.Opened(link), pipe.known = true;
  while (pipe.known) {
    const auto arrived = pipe.toServer.Pop();
    if (!arrived) break;
    server.Received(link, arrived->message);
  }
  // Comes after the loop, so that what the client sent before closing is handled first.
  if (pipe.known && pipe.state == ClientLink::State::Closed) server.Closed(link), pipe.known = false;
}

LocalRoomServer::LocalRoomServer(const Clock& clock, TicketCheck check, const Limits& limits)
    : state_(std::make_unique<State>(clock, std::move(check), limits)) {}

LocalRoomServer::~LocalRoomServer() {
  // Links share ownership of their pipes and would otherwise still appear open.
  for (const auto& [link, pipe] : state_->pipes) pipe->Close(Cause::ServiceEnded);
}

void LocalRoomServer::SetAccess(RoomAccess access) {
  state_->server.SetAccess(std::move(access));
}

std::unique_ptr<ClientLink> LocalRoomServer::Open() {
  auto pipe = std::make_shared<Pipe>(state_->limits);
  state_->pipes[++state_->lastLink] = pipe;
  return std::make_unique<LocalLink>(std::move(pipe), state_->clock);
}

void LocalRoomServer::Run() {
  // Serving a link may close pipes but doesn't remove them, which keeps this iteration valid. They
  // are erased afterwards; those closed during Tick() stay until the next run.
  for (const auto& [link, pipe] : state_->pipes) state_->Serve(link, *pipe);
  std::erase_if(state_->pipes,
                [](const auto& entry) { return entry.second->state == ClientLink::State::Closed; });
  state_->server.Tick();
}
