/*
 * Runs each request as one transaction over the records of the players and the world. Do calls the
 * action and its last steps, writes the edited records and checks the charge; End then settles the
 * copies in memory and sends the pushes that have gathered. Players are loaded when asked for and
 * stay in memory, but it is the Resident row that tells whether one exists.
 */
#include "server/Realm.h"

#include "engine/core/Clock.h"
#include "engine/core/Run.h"
#include "engine/net/WebSocket.h"
#include "game/protocol/game/envelope.pb.h"
#include "game/rules/NetWorkErrorCode.h"

namespace server {

Moment ClockTime() { return static_cast<Moment>(engine::Run::Get<engine::Clock>().Utc()); }
Moment Now() { return ClockTime() - engine::Run::Get<Delay>().seconds; }

namespace {

constexpr int kMostRounds = 16;

// The world has such a row for each player.
struct Resident {
  Moment since = 0;
  FIELDS(since)
};

std::string Envelope(std::string_view event, const google::protobuf::MessageLite& message,
                     const std::string& cause, int64_t heard) {
  ws::Resp resp({.msgid = cause, .heard = heard});
  resp.mutable_pushdata()->set_event(event.data(), event.size());
  message.SerializeToString(resp.mutable_pushdata()->mutable_data());
  return resp.SerializeAsString();
}

}  // namespace

Player::Player(Realm& realm, int id) : Records(realm.store_, {id}, realm.edited_), realm(realm), id(id) {}

void Player::Push(std::string_view event, const google::protobuf::MessageLite& message) {
  if (realm.onTold) realm.onTold(realm, id);
  // Packed at once, with the operation and number of this moment, but sent only by End. The list
  // shares the connection, so it outlives a change of the player's own pointer.
  if (game && Wants(event))
    realm.pushes_.emplace_back(game, Envelope(event, message, operation, heardByGame));
}

void Player::PushSocial(std::string_view event, const google::protobuf::MessageLite& message) {
  if (realm.onTold) realm.onTold(realm, id);
  if (social && Wants(event))
    realm.pushes_.emplace_back(social, Envelope(event, message, operation, heardBySocial));
}

Realm::Realm(const std::string& file) : store_(file) {}

Player& Realm::GetPlayer(int id) {
  // Comes before the check, so that it can still add the player.
  if (onAskedFor) onAskedFor(*this, id);
  if (!HasPlayer(id))
    throw Refusal{game::NetWorkErrorCode::ParamError, fmt::format("there is no player {}", id)};
  return Load(id);
}

Player& Realm::AddPlayer(int id) {
  if (!HasPlayer(id)) world_.RowsOf<Resident>().Put(id, {Now()});
  return Load(id);
}

void Realm::RemovePlayer(Player& player) {
  world_.RowsOf<Resident>().Erase(player.id);
  player.Erase();
  // Each pointer is emptied before its connection is closed, so whatever the closing sets off
  // finds the player offline. The Player object itself stays, as others may hold references to it.
  for (std::shared_ptr<Peer>* line : {&player.game, &player.social})
    if (const std::shared_ptr<Peer> open = std::exchange(*line, nullptr))
      open->Close(engine::CloseCode::Lost);
}

bool Realm::HasPlayer(int id) { return world_.RowsOf<Resident>().Has(id); }

std::vector<int> Realm::PlayerIds() {
  const std::vector<int64_t> ids = world_.RowsOf<Resident>().Keys();
  return {ids.begin(), ids.end()};
}

// A std::map doesn't move its elements, which keeps the references and the pointers in edited_
// good.
Player& Realm::Load(int id) { return players_.try_emplace(id, *this, id).first->second; }

void Realm::Do(const std::function<void()>& action) {
  // An inner call only runs its action. What it throws passes on to the outermost call, which
  // undoes everything.
  if (std::exchange(isDoing_, true)) return action();
  writes_ = store_.Writes();
  try {
    store_.Transaction([&] {
      action();
      // Steps may add further steps, which run in the next round. If any are left after sixteen
      // rounds, the whole action fails.
      for (int round = 0; !afterwards_.empty(); ++round) {
        if (round == kMostRounds) throw std::logic_error("the last steps of an action cause each other");
        for (const auto& step : std::exchange(afterwards_, {})) step();
      }
      // Records are kept for their owners: a neighbour may have moved in because somebody asked for them.
      const int64_t charged = std::exchange(store_.keeper, 0);
      for (Records* records : edited_) records->Write();
      // Whoever is over the limit already may still do what adds nothing: with a limit of 1000 and
      // 1200 kept before, 1200 passes and 1201 is refused. Throwing inside the transaction takes
      // the writes back.
      if (charged != 0 && store_.KeptFor(charged) > std::max(kept_, mostKept_))
        throw Refusal{game::NetWorkErrorCode::StateError, "the server keeps too much for that player"};
    });
  } catch (...) {
    End(false);
    throw;
  }
  End(true);
}

void Realm::ChargeTo(int player, int64_t most) {
  store_.keeper = player;
  kept_ = store_.KeptFor(player);
  mostKept_ = most;
}

void Realm::Rewrite(const Store::Change& change) {
  store_.Rewrite(change);
  // Otherwise the old copies would be read on, and the next edit would write them back.
  world_.Reread();
  for (auto& [id, player] : players_) player.Reread();
}

void Realm::End(bool keep) {
  afterwards_.clear();
  isDoing_ = false;
  // Do has reset this already, unless the action threw before that.
  store_.keeper = 0;
  for (Records* records : std::exchange(edited_, {})) records->Settle(keep);
  // Taken out before sending, so the lists are empty should a Send begin another action.
  const auto pushes = std::exchange(pushes_, {});
  if (!keep) return;
  for (const auto& [peer, bytes] : pushes) peer->Send(bytes);
}

}  // namespace server
