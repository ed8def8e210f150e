#include "server/Service.h"

#include "engine/core/Clock.h"
#include "engine/core/Failure.h"
#include "engine/core/Log.h"
#include "engine/core/Numbers.h"
#include "engine/core/Run.h"
#include "engine/net/WebSocket.h"
#include "game/protocol/FrameKinds.h"
#include "game/protocol/features/waiting.pb.h"
#include "game/protocol/game/envelope.pb.h"
#include "game/rules/NetWorkErrorCode.h"
#include "server/ClockChange.h"
#include "server/Hooks.h"
#include "server/social/Manners.h"

namespace server {

namespace {

// So many requests of a player may come again after a lost line: what they do in an hour.
constexpr int kRemembered = 1000;
constexpr size_t kLongAnswer = 4096;

// The last requests on a socket that have changed something, by the numbers of their operations, and how they
// were answered.
Table<ws::Resp> DoneBy(Player& player, Service::Kind socket) {
  return player.RowsOf<ws::Resp>(socket == Service::Kind::Game ? "game" : "social");
}

// The numbers rise. Only of a game that goes by a clock that was put right, older ones may be higher.
void ForgetOldest(Table<ws::Resp>& done, int64_t latest) {
  constexpr int64_t kAhead = 60'000'000'000;  // a minute
  auto oldest = done.Read({.from = latest + kAhead, .limit = 1});
  if (oldest.empty()) oldest = done.Read({.limit = 1});
  done.Erase(oldest.front().first);
}

// Of long answers only the newest stays whole, else hundreds of them would be many megabytes. Whoever asks
// for an older one again has to ask for the whole state.
void ShortenAnswers(Table<ws::Resp>& done) {
  for (auto& [number, resp] : done.Read()) {
    if (resp.pushdata().data().size() <= kLongAnswer) continue;
    resp.mutable_pushdata()->clear_data();
    resp.mutable_pushdata()->set_errcode(game::NetWorkErrorCode::StateError);
    resp.mutable_pushdata()->set_errmsg("done before");
    done.Put(number, resp);
  }
}

// When a player has changed something last. They can't have asked for anything before that.
struct LastDeed {
  Moment time = ClockTime();
  FIELDS(time)
};

// How long ago that was asked for. A game whose clock was set forward says too much of all that has waited:
// what can't be true of one request is taken off the following ones too, so that the times between them stay.
int64_t DelayOf(Player& player, const ws::Req& request, int64_t& ahead) {
  const int64_t waited = request.waited() / 1000,
                longest = std::max<int64_t>(0, ClockTime() - player.Get<LastDeed>().time);
  ahead = std::max(ahead, waited - longest);
  return std::clamp<int64_t>(waited - ahead, 0, longest);
}

void GuardCalendar(const std::function<void()>& step) {
  engine::Guard(step, [](const engine::Failure& failure) { engine::LogError("the calendar: {}", failure); });
}

}  // namespace

// One connection of a player. The newest is the one that counts.
class Service::Guest : public Visit {
 public:
  Guest(Service& service, Player& player, Request request, std::shared_ptr<Peer> peer)
      : service_(service), player_(player), request_(std::move(request)), peer_(std::move(peer)) {}
  ~Guest() override {
    auto& line = service_.PeerOf(player_);
    if (line != peer_) return;
    line = nullptr;
    service_.left_.insert(player_.id);
  }
  int Who() const override { return player_.id; }
  void Opened() override {
    // The account may have been deleted since the door was passed.
    if (!service_.realm.HasPlayer(player_.id)) return peer_->Close(engine::CloseCode::Lost);
    const bool returns = request_.Query("reconnect") == "1";
    if (returns && service_.mayGoOn_ && !service_.mayGoOn_(player_, request_)) return SendAway(*peer_);
    auto& line = service_.PeerOf(player_);
    if (line) {
      // A player who reconnects has lost the old connection, whether or not the server knows that already.
      if (returns)
        line->Close(0);
      else
        SendAway(*line);
    }
    line = nullptr;
    if (service_.kind_ == Kind::Game) {
      service_.Update();
      RenewPeriods(player_);
    }
    if (service_.kind_ == Kind::Game) player_.signIn = request_;
    int64_t& heard = service_.HeardBy(player_);
    heard = std::max(heard, DoneBy(player_, service_.kind_).Last());
    service_.Call(player_, service_.beforeEnter_);
    line = peer_;
    service_.Run(player_, service_.enter_);
    service_.Run(player_, service_.tell_);
    if (service_.kind_ == Kind::Game) service_.Run(player_, service_.realm.Shared<Hooks>().states);
  }
  void Received(std::string_view frame) override {
    if (service_.PeerOf(player_) == peer_) service_.Receive(player_, frame, ahead_);
  }

 private:
  // The game tells the player that somebody else has signed in, and signs in again when they want it.
  static void SendAway(Peer& peer) {
    const ws::Resp notice({.identifier = game::kSignedInElsewhereFrame});
    peer.Send(notice.SerializeAsString());
    peer.Close(0);
  }

  Service& service_;
  Player& player_;
  const Request request_;
  const std::shared_ptr<Peer> peer_;
  int64_t ahead_ = 0;
};

Service::Service(Realm& realm, Kind kind) : realm(realm), kind_(kind) {
  Add(std::string(game::kTellAgain), [this](Player& player, const std::string& data, std::string&) {
    const auto request = Read<ws::TellAgainReq>(data);
    player.wanted = {request.events().begin(), request.events().end()};
    const auto tell = [&](const auto& tellers) {
      for (auto* teller : tellers) teller(player);
    };
    const Hooks& hooks = this->realm.Shared<Hooks>();
    if (kind_ == Kind::Game) tell(hooks.states), tell(hooks.parts);
    tell(tell_);
  });
}

std::unique_ptr<Visit> Service::Admit(int id, const Request& request, std::shared_ptr<Peer> peer) {
  return std::make_unique<Guest>(*this, realm.AddPlayer(id), request, std::move(peer));
}

std::vector<std::string> Service::Events() const {
  std::vector<std::string> events;
  for (const auto& [event, answer] : answers_) events.push_back(event);
  return events;
}

void Service::Add(std::string event, Function function) {
  answers_[event] = [event, function = std::move(function)](Player& player, const std::string& data,
                                                            std::string& reply) {
    const Asking asking(player, event);
    function(player, data, reply);
  };
}

void Service::Receive(Player& player, std::string_view frame, int64_t& ahead) {
  ws::Req request;
  if (!request.ParseFromArray(frame.data(), static_cast<int>(frame.size())) || !request.has_sendmsgreq() ||
      request.identifier() != game::kRequestFrame || !game::IsEventName(request.sendmsgreq().event())) {
    // No game does that.
    engine::LogWarning("player {} sent a frame that is no request", player.id);
    return PeerOf(player)->Close(0);
  }

  constexpr double kBeforeARequest = 0.005;  // somebody waits for the answer
  Update(kBeforeARequest);
  if (kind_ == Kind::Game) RenewPeriods(player);
  player.event = request.sendmsgreq().event();
  player.operation = request.operation();
  HeardBy(player) = std::max(HeardBy(player), game::NumberOf(request.operation()));
  const ws::Resp reply = Reply(player, request, ahead);
  engine::Run::Get<Delay>().seconds = 0;
  player.event.clear();
  player.operation.clear();
  player.wanted.clear();
  if (const auto& line = PeerOf(player)) line->Send(reply.SerializeAsString());
}

ws::Resp Service::Reply(Player& player, const ws::Req& request, int64_t& ahead) {
  const std::string& event = request.sendmsgreq().event();
  const int64_t number = game::NumberOf(request.operation());
  ws::Resp resp({.operation = request.operation(), .heard = number});
  ws::GeneralMsgData& reply = *resp.mutable_pushdata();
  reply.set_event(event);
  const auto refuse = [&](int code, std::string text) {
    reply.set_errcode(code);
    reply.set_errmsg(std::move(text));
  };
  const auto answer = answers_.find(event);
  if (const auto code = refused.find(event); code != refused.end()) {
    refuse(code->second, "refused for a test");
  } else if (answer == answers_.end()) {
    engine::LogWarning("nothing answers \"{}\"", event);
    refuse(game::NetWorkErrorCode::ParamError, "unknown event");
  } else {
    try {
      realm.Do([&] {
        Table<ws::Resp> done = DoneBy(player, kind_);
        if (const auto before = number != 0 ? done.Find(number) : std::nullopt) {
          reply = before->pushdata();
          return;
        }
        if (kind_ == Kind::Game) engine::Run::Get<Delay>().seconds = DelayOf(player, request, ahead);
        answer->second(player, request.sendmsgreq().data(), *reply.mutable_data());
        ++answered[event];
        // To ask again is better than to hear old news.
        if (!realm.HasChanges() || looks_.contains(event)) return;
        if (kind_ == Kind::Game) player.Edit<LastDeed>().time = Now();
        if (number == 0) return;
        if (reply.data().size() > kLongAnswer) ShortenAnswers(done);
        done.Put(number, resp);
        if (done.Count() > kRemembered) ForgetOldest(done, number);
      });
    } catch (const Refusal& refusal) {
      refuse(refusal.code, refusal.text);
    } catch (...) {
      engine::LogError("\"{}\" failed: {}", event, engine::Failure(std::current_exception()));
      refuse(game::NetWorkErrorCode::StateError, "failed");
    }
  }
  return resp;
}

void Service::Run(Player& player, const std::vector<void (*)(Player&)>& functions) {
  for (auto* function : functions) {
    engine::Guard(
        [&] { realm.Do([&] { function(player); }); },
        [&](const engine::Failure& failure) { engine::LogError("for player {}: {}", player.id, failure); });
  }
}

void Service::Call(Player& player, const std::vector<void (*)(Player&)>& functions) {
  for (auto* function : functions) {
    engine::Guard(
        [&] { function(player); },
        [&](const engine::Failure& failure) { engine::LogError("for player {}: {}", player.id, failure); });
  }
}

void Service::Perform(Player& player, const std::string& event,
                      const google::protobuf::MessageLite& request) {
  std::string reply;
  realm.Do([&] { answers_.at(event)(player, request.SerializeAsString(), reply); });
}

void Service::Update(double atMost) {
  if (std::exchange(updated_, Now()) != Now()) BeginRound();
  // At midnight, or after a sleep, there is much to do for everybody. Requests come between.
  const engine::Clock& clock = engine::Run::Get<engine::Clock>();
  const double end = clock.Watch() + atMost;
  if (kind_ == Kind::Game) GuardCalendar([&] { PassDeadlines(realm, end); });
  while (!round_.empty() && clock.Watch() <= end) {
    Player& player = realm.Players().at(round_.extract(round_.begin()).value());
    if (!PeerOf(player)) continue;
    if (kind_ == Kind::Game) RenewPeriods(player);
    Run(player, second_);
    Call(player, between_);
  }
}

void Service::BeginRound() {
  for (const int id : std::exchange(left_, {})) {
    Player& player = realm.Players().at(id);
    engine::Guard(
        [&] {
          if (!PeerOf(player) && realm.HasPlayer(id)) Run(player, leave_);
        },
        [&](const engine::Failure& failure) { engine::LogError("player {} has left: {}", id, failure); });
  }
  if (kind_ == Kind::Game) GuardCalendar([&] { FollowClock(realm); });
  if (!round_.empty()) return;  // the last one isn't over
  for (auto& [id, player] : realm.Players())
    if (PeerOf(player)) round_.insert(round_.end(), id);
}

}  // namespace server
