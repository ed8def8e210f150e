#include "server/Realm.h"

#include "engine/core/Clock.h"
#include "engine/core/Run.h"
#include "game/protocol/game/envelope.pb.h"

namespace server {

int64_t Now() { return static_cast<int64_t>(engine::Run::Get<engine::Clock>().Utc()); }

namespace {

constexpr int kMostRounds = 16;

std::string Envelope(std::string_view event, const google::protobuf::MessageLite& message) {
  ws::Resp resp;
  resp.mutable_pushdata()->set_event(event.data(), event.size());
  message.SerializeToString(resp.mutable_pushdata()->mutable_data());
  return resp.SerializeAsString();
}

}  // namespace

Player::Player(Realm& realm, int id) : Records(realm.store_, id), realm(realm), id(id) {}

void Player::Push(std::string_view event, const google::protobuf::MessageLite& message) {
  if (game) realm.pushes_.emplace_back(game, Envelope(event, message));
}

void Player::PushSocial(std::string_view event, const google::protobuf::MessageLite& message) {
  if (social) realm.pushes_.emplace_back(social, Envelope(event, message));
}

Realm::Realm(const std::string& file) : store_(file) {}

Player& Realm::GetPlayer(int id) { return players_.try_emplace(id, *this, id).first->second; }

void Realm::Do(const std::function<void()>& action) {
  try {
    action();
    for (int round = 0; !afterwards_.empty(); ++round) {
      if (round == kMostRounds) throw std::logic_error("the last steps of an action cause each other");
      for (const auto& step : std::exchange(afterwards_, {})) step();
    }
    std::vector<Store::Entry> changes;
    world_.Collect(changes);
    for (const auto& [id, player] : players_) player.Collect(changes);
    store_.Write(changes);
  } catch (...) {
    End(false);
    throw;
  }
  End(true);
}

void Realm::End(bool keep) {
  afterwards_.clear();
  world_.Settle(keep);
  for (auto& [id, player] : players_) player.Settle(keep);
  const auto pushes = std::exchange(pushes_, {});
  if (!keep) return;
  for (const auto& [peer, bytes] : pushes) peer->Send(bytes);
}

}  // namespace server
