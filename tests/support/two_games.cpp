/*
 * Forks the test into two processes that are connected by a socket pair and play in turns. Bob's
 * room client sends through a Cable and a Link into the buffer of the Line. Ann reads these
 * letters after her frame, ServiceForBob feeds them to the room service that she hosts, and Answer
 * writes the replies for Bob's next turn. Within Play, each game waits for the other's YourTurn
 * letter, so both must play the same number of frames.
 */
#include "tests/support/two_games.h"

#include <sys/prctl.h>
#include <sys/socket.h>
#include <sys/wait.h>
#include <unistd.h>

#include <csignal>
#include <filesystem>

#include "engine/base/random.h"
#include "engine/scene/frame.h"
#include "engine/storage/files.h"
#include "services/rooms/local_link.h"

namespace {

// A message between the games, about one of Bob's links to the service.
struct Letter {
  enum class Kind : std::uint32_t { Message, Stream, Closed, YourTurn } kind = Kind::YourTurn;
  std::uint32_t link = 0;
  std::uint32_t size = 0;  // of the content that follows
};
using Bytes = std::vector<std::byte>;

// The local end of a link, which tests can cut.
class Cable : public ClientLink {
 public:
  static inline int torn = 0;  // how often it was cut

  explicit Cable(std::unique_ptr<ClientLink> link) : link_(std::move(link)) {}
  State GetState() const override { return Link() ? Link()->GetState() : State::Closed; }
  Cause ClosedFor() const override { return Link() ? Link()->ClosedFor() : Cause::LinkLost; }
  void Send(Delivery delivery, std::span<const std::byte> message) override {
    if (Link()) Link()->Send(delivery, message);
  }
  void Flush(double seconds) override {
    if (Link()) Link()->Flush(seconds);
  }
  int RoundTrip() const override { return Link() ? Link()->RoundTrip() : 1; }
  std::optional<Arrived> Next() override { return Link() ? Link()->Next() : std::nullopt; }

 private:
  // Drops the link at its first use after a cut, not at the cut itself. A Cable made later starts
  // with the new count: if torn is 1 by then, tornBefore_ is 1 too, and the link is kept.
  ClientLink* Link() const {
    if (tornBefore_ != torn) link_.reset();
    return link_.get();
  }
  const int tornBefore_ = torn;
  mutable std::unique_ptr<ClientLink> link_;
};

}

// Messages are collected until the end of the writer's turn. Only then does the other game read them, so
// neither game blocks.
class SecondProcess::Line {
 public:
  explicit Line(int socket) : socket_(socket) {}
  ~Line() { close(socket_); }
  Line(const Line&) = delete;

  // Copies the header as raw bytes, which works because both processes are the same program. A
  // message of 5 bytes takes 12 + 5 = 17 bytes in the stream.
  void Write(Letter::Kind kind, std::uint32_t link, std::span<const std::byte> content) {
    const Letter letter{kind, link, static_cast<std::uint32_t>(content.size())};
    for (const auto part : {std::as_bytes(std::span(&letter, 1)), content})
      written_.insert(written_.end(), part.begin(), part.end());
  }
  void GiveTurn() {
    Write(Letter::Kind::YourTurn, 0, {});
    // If the other game has ended, nothing is sent; AwaitTurn reports that.
    for (std::span<const std::byte> rest = written_; !rest.empty();) {
      // send may take only a part, so the loop goes on with the rest. MSG_NOSIGNAL turns a write
      // to an ended game into an error, instead of a signal that would kill this one.
      const auto sent = send(socket_, rest.data(), rest.size(), MSG_NOSIGNAL);
      if (sent <= 0) break;
      rest = rest.subspan(static_cast<std::size_t>(sent));
    }
    written_.clear();
  }
  void AwaitTurn(const std::function<void(const Letter&, Bytes content)>& take) {
    for (Letter letter;;) {
      Read(std::as_writable_bytes(std::span(&letter, 1)));
      if (letter.kind == Letter::Kind::YourTurn) return;
      Bytes content(letter.size);
      Read(content);
      take(letter, std::move(content));
    }
  }

 private:
  void Read(std::span<std::byte> into) {
    // MSG_WAITALL waits for the full size, so the closed socket of an ended game shows as a
    // smaller count.
    if (!into.empty() && recv(socket_, into.data(), into.size(), MSG_WAITALL) != std::ssize(into))
      throw std::runtime_error("the other game has ended already");
  }

  const int socket_;
  Bytes written_;
};

// The member shared_ is created before this body, and so before the fork: both games know the same
// folder.
SecondProcess::SecondProcess() {
  int ends[2];
  std::fflush(nullptr);  // otherwise, Bob would print buffered output again
  if (socketpair(AF_UNIX, SOCK_STREAM, 0, ends) != 0 || (bob_ = fork()) < 0)
    throw std::runtime_error("a second game can't be started");
  isAnn = bob_ != 0, isBob = !isAnn;
  if (isBob) prctl(PR_SET_PDEATHSIG, SIGKILL);
  line_ = std::make_shared<Line>(ends[isAnn]);
  // Each game keeps one end only. If Ann still held Bob's, her read wouldn't end when he dies.
  close(ends[isBob]);
  whose_.emplace(__FILE__, __LINE__, isAnn ? "in Ann's game" : "in Bob's game");
}

// Runs after the destructor of WorldTest, so failures found there still count in Bob's exit
// status. Bob leaves through _exit: he doesn't go on with the test runner, and the shared folder
// is left for Ann to remove.
SecondProcess::~SecondProcess() {
  if (isBob) {
    std::fflush(nullptr);
    std::filesystem::remove_all(Files::PlayerFolder());  // _exit doesn't run the code that would do this
    _exit(testing::Test::HasFailure() || std::uncaught_exceptions() > 0);
  }
  // Must come before waitpid: Bob may be waiting for a turn while Ann waits for his end.
  line_.reset();  // ends the other game's wait for its turn
  int status = 0;
  waitpid(bob_, &status, 0);
  EXPECT_EQ(status, 0) << "Bob's game has failed";
}

// Ann's side of Bob's links.
struct TwoGames::ServiceForBob {
  explicit ServiceForBob(const Clock& clock) : rooms(clock, [](auto...) { return true; }), clock(clock) {}

  // Reliable messages are sent again if they are lost, and stay in order.
  void Take(const Letter& letter, Bytes content) {
    const bool isStream = letter.kind == Letter::Kind::Stream, isLost = dice.Share() < lost;
    if (isStream && isLost) return;
    // With a delay of 0.1, a lost reliable message is due after 0.3. One sent 0.02 later would be
    // due at 0.12, but lastDue holds it back to 0.3 too, and the multimap keeps equal times in
    // order of insertion.
    double due = clock.RealSeconds() + delay * (isLost ? 3 : 1);
    if (!isStream) due = lastDue = std::max(due, lastDue);
    onTheWay.emplace(due, std::pair(letter, std::move(content)));
  }
  void TakeDue() {
    while (!onTheWay.empty() && onTheWay.begin()->first <= clock.RealSeconds()) {
      const auto due = onTheWay.extract(onTheWay.begin());
      Arrive(due.mapped().first, due.mapped().second);
    }
  }
  void Arrive(const Letter& letter, const Bytes& content) {
    auto& link = links[letter.link];
    // Bob sends no letter for opening: the first one with a new number opens the link.
    if (!link) link = rooms.Open();
    if (letter.kind == Letter::Kind::Closed) {
      links.erase(letter.link);
    } else {
      link->Send(letter.kind == Letter::Kind::Stream ? Delivery::Newest : Delivery::Reliable, content);
    }
  }
  void Answer(Line& line) {
    for (auto& [number, link] : links) {
      while (const auto answer = link->Next()) line.Write(Letter::Kind::Message, number, answer->message);
      if (link->GetState() != ClientLink::State::Closed) continue;
      const Cause cause = link->ClosedFor();
      line.Write(Letter::Kind::Closed, number, std::as_bytes(std::span(&cause, 1)));
    }
    std::erase_if(links, [](const auto& one) { return one.second->GetState() == ClientLink::State::Closed; });
  }

  LocalRoomServer rooms;
  std::map<std::uint32_t, std::unique_ptr<ClientLink>> links;
  float delay = 0, lost = 0;

 private:
  const Clock& clock;
  Random dice{7};
  std::multimap<double, std::pair<Letter, Bytes>> onTheWay;
  double lastDue = 0;
};

// Bob's side of these links.
struct TwoGames::LinksToAnn : std::enable_shared_from_this<LinksToAnn> {
  struct Inbox {
    std::deque<ClientLink::Arrived> arrived;
    std::optional<Cause> closed;
  };
  class Link : public ClientLink {
   public:
    Link(std::shared_ptr<LinksToAnn> links, std::uint32_t number)
        : links_(std::move(links)), number_(number), inbox_(links_->inboxes[number]) {}
    ~Link() override {
      if (!inbox_.closed) links_->line->Write(Letter::Kind::Closed, number_, {});
      links_->inboxes.erase(number_);
    }
    State GetState() const override { return inbox_.closed ? State::Closed : State::Open; }
    Cause ClosedFor() const override { return inbox_.closed.value_or(Cause::Left); }
    void Send(Delivery delivery, std::span<const std::byte> message) override {
      if (inbox_.closed) return;
      links_->line->Write(delivery == Delivery::Newest ? Letter::Kind::Stream : Letter::Kind::Message,
                          number_, message);
    }
    void Flush(double) override {}
    int RoundTrip() const override { return 1; }
    std::optional<Arrived> Next() override {
      if (inbox_.arrived.empty()) return {};
      Arrived first = std::move(inbox_.arrived.front());
      inbox_.arrived.pop_front();
      return first;
    }

   private:
    const std::shared_ptr<LinksToAnn> links_;
    const std::uint32_t number_;
    // Stays valid while other links come and go, because a map doesn't move its entries.
    Inbox& inbox_;
  };

  LinksToAnn(std::shared_ptr<Line> line, const Clock& clock) : line(std::move(line)), clock(clock) {}
  // Numbers aren't reused, so a late letter can't reach a newer link; Take drops it.
  std::unique_ptr<ClientLink> Open() { return std::make_unique<Link>(shared_from_this(), ++lastLink); }
  void Take(const Letter& letter, Bytes content) {
    const auto inbox = inboxes.find(letter.link);
    if (inbox == inboxes.end()) return;
    if (letter.kind == Letter::Kind::Closed) {
      inbox->second.closed = static_cast<Cause>(content.at(0));
    } else {
      inbox->second.arrived.push_back({std::move(content), clock.RealSeconds()});
    }
  }

  const std::shared_ptr<Line> line;
  const Clock& clock;
  std::map<std::uint32_t, Inbox> inboxes;
  std::uint32_t lastLink = 0;
};

TwoGames::TwoGames() {
  if (isAnn) {
    service_ = std::make_unique<ServiceForBob>(clock);
    Rooms::SetService([this] { return std::make_unique<Cable>(service_->rooms.Open()); });
  } else {
    // WorldTest has seeded both games with 1; without this, they would draw the same numbers.
    Random::Seed(2);
    links_ = std::make_shared<LinksToAnn>(line_, clock);
    Rooms::SetService([this] { return std::make_unique<Cable>(links_->Open()); });
  }
  Frame::At(Phase::Messages, [this] {
    if (isAnn) service_->rooms.Run();
    Rooms::Receive();
  });
  Frame::At(Phase::Sending, [this] {
    Rooms::Send();
    // Runs the service again after Ann has sent, so that Answer can pass on the effects to Bob at
    // the end of this frame.
    if (isAnn) service_->rooms.Run();
  });
  const std::string name = isAnn ? "Ann" : "Bob";
  Rooms::SetNickname(name);
  Rooms::SetTicket(name, "");
  Rooms::SetPreferredRegion(Region::eu);
}

TwoGames::~TwoGames() = default;

void TwoGames::Play(float seconds) {
  // Play(0.1f) gives 0.1 / 0.02 = 5 frames; rounding keeps a quotient just under 5 from losing
  // one. Ann plays her first frame while Bob waits, then he plays his while she waits.
  for (long frames = std::lround(seconds / Frame::kPhysicsStep); frames > 0; --frames) {
    if (isBob) AwaitTurn();
    PlayFrame();
    GiveTurn();
    if (isAnn) AwaitTurn();
  }
}

void TwoGames::GiveTurn() {
  if (isAnn) service_->Answer(*line_);
  line_->GiveTurn();
}

void TwoGames::AwaitTurn() {
  line_->AwaitTurn([this](const Letter& letter, Bytes content) {
    if (isAnn) {
      service_->Take(letter, std::move(content));
    } else {
      links_->Take(letter, std::move(content));
    }
  });
  if (isAnn) service_->TakeDue();
}

void TwoGames::WorsenBobsLine(float seconds, float lost) {
  // Letters already on the way keep their time. In Bob's game, the call does nothing.
  if (isAnn) service_->delay = seconds, service_->lost = lost;
}

void TwoGames::LoseLine() {
  ++Cable::torn;
}

void TwoGames::SetRoomAccess(RoomAccess access) {
  // service_ is null in Bob's game, so only Ann may call this.
  service_->rooms.SetAccess(std::move(access));
}

void TwoGames::EnterLobby() {
  Rooms::Connect("1.0");
  Play(0.1f);
  ASSERT_TRUE(Rooms::InLobby());
}

void TwoGames::MeetInRoom(const RoomOptions& options) {
  // Both games must get the same result here, or one would play more frames than the other.
  if (!Rooms::IsConnected()) EnterLobby();
  if (isAnn) Rooms::Create("room", options);
  Play(0.1f);
  if (isBob) Rooms::Join("room");
  Play(0.1f);
  ASSERT_EQ(Rooms::Players().size(), 2u);
}
