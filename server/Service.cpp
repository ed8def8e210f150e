#include "server/Service.h"

#include "engine/core/Failure.h"
#include "engine/core/Log.h"
#include "game/protocol/game/envelope.pb.h"

namespace server {

namespace {

constexpr int kRequest = 1003, kSignedInElsewhere = 2002;
constexpr int kParamError = 209, kStateError = 317;

}  // namespace

// One connection of a player. The newest is the one that counts.
class Service::Guest : public Visit {
 public:
  Guest(Service& service, Player& player, std::shared_ptr<Peer> peer)
      : service_(service), player_(player), peer_(std::move(peer)) {}
  ~Guest() override {
    auto& line = service_.Line(player_);
    if (line == peer_) line = nullptr;
  }
  void Opened() override {
    auto& line = service_.Line(player_);
    if (line) {
      // A player who comes back has lost the old connection, whether it knows that already or not.
      if (player_.signIn.Query("reconnect") != "1") {
        ws::Resp notice;
        notice.set_identifier(kSignedInElsewhere);
        line->Send(notice.SerializeAsString());
      }
      line->Close(0);
    }
    line = peer_;
    service_.Run(player_, service_.enter_);
  }
  void Received(std::string_view frame) override {
    if (service_.Line(player_) == peer_) service_.Receive(player_, frame);
  }

 private:
  Service& service_;
  Player& player_;
  const std::shared_ptr<Peer> peer_;
};

std::unique_ptr<Visit> Service::Admit(int id, const Request& request, std::shared_ptr<Peer> peer) {
  Player& player = realm_.GetPlayer(id);
  if (kind_ == Kind::Game) player.signIn = request;
  return std::make_unique<Guest>(*this, player, std::move(peer));
}

void Service::Receive(Player& player, std::string_view frame) {
  ws::Req request;
  if (!request.ParseFromArray(frame.data(), static_cast<int>(frame.size())) || !request.has_sendmsgreq() ||
      request.identifier() != kRequest)
    return engine::LogWarning("player {} sent a frame that is no request", player.id);

  const std::string& event = player.event = request.sendmsgreq().event();
  ws::Resp resp;
  resp.set_operation(request.operation());
  ws::GeneralMsgData& reply = *resp.mutable_pushdata();
  reply.set_event(event);
  const auto refuse = [&](int code, std::string text) {
    reply.set_errcode(code);
    reply.set_errmsg(std::move(text));
  };
  const auto answer = answers_.find(event);
  if (answer == answers_.end()) {
    engine::LogWarning("nothing answers \"{}\"", event);
    refuse(kParamError, "unknown event");
  } else {
    try {
      realm_.Do([&] { answer->second(player, request.sendmsgreq().data(), *reply.mutable_data()); });
    } catch (const Refusal& refusal) {
      refuse(refusal.code, refusal.text);
    } catch (...) {
      engine::LogError("\"{}\" failed: {}", event, engine::Failure(std::current_exception()));
      refuse(kStateError, "failed");
    }
  }
  if (const auto& line = Line(player)) line->Send(resp.SerializeAsString());
}

void Service::Run(Player& player, const std::vector<void (*)(Player&)>& functions) {
  for (auto* function : functions) {
    engine::Guard(
        [&] { realm_.Do([&] { function(player); }); },
        [&](const engine::Failure& failure) { engine::LogError("for player {}: {}", player.id, failure); });
  }
}

void Service::Update() {
  if (std::exchange(updated_, Now()) == Now()) return;
  for (auto& [id, player] : realm_.Players())
    if (Line(player)) Run(player, second_);
}

}  // namespace server
