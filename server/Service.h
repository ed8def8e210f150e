// The server's end of a websocket: answers requests by the name of their event. The game server and the
// social server share the form of their frames, so each is one Service. No function gets a request that is
// beyond game/protocol/Bounds.h, or one that it has done before: a game that has lost its connection asks
// again for what it got no answer to, and hears how that was answered.
//
//   void Buy(Player& player, const ws::GemShopReq& request, ws::GemShopResp& reply) {
//     if (…) throw Refusal{NotEnough};
//     player.Edit<Purse>().gems -= price;
//     reply.set_…
//   }
//   void AddShop(Service& on) {
//     on.Answer("shop.gem.buy", Buy);
//   }
#pragma once
#include <functional>
#include <map>
#include <set>
#include <string>
#include <string_view>

#include "game/protocol/Bounds.h"
#include "game/rules/NetWorkErrorCode.h"
#include "server/Realm.h"

namespace server {

class Service {
 public:
  enum class Kind { Game, Social };
  Service(Realm& realm, Kind kind);

  Realm& realm;

  // What the function has put into the reply goes out also when it refuses. Without a reply of its own, a
  // request is answered by an empty one.
  template <class Req, class Resp>
  void Answer(std::string event, void (*function)(Player&, const Req&, Resp&)) {
    Add(std::move(event), [function](Player& player, const std::string& data, std::string& reply) {
      const Req request = Read<Req>(data);
      Resp response;
      try {
        function(player, request, response);
      } catch (...) {
        response.SerializeToString(&reply);
        throw;
      }
      response.SerializeToString(&reply);
    });
  }
  template <class Req>
  void Answer(std::string event, void (*function)(Player&, const Req&)) {
    Add(std::move(event), [function](Player& player, const std::string& data, std::string&) {
      function(player, Read<Req>(data));
    });
  }
  // That event only shows what there is: whoever asks again is answered anew, and no answer is kept.
  void IsLook(std::string event) { looks_.insert(std::move(event)); }
  // Decides whether a game that has lost its connection may go on. Else it has to sign in again.
  void OnReturn(bool (*mayGoOn)(Player&, const Request&)) { mayGoOn_ = mayGoOn; }
  // Called for each player who has just connected, in the order of these calls.
  void OnEnter(void (*function)(Player&)) { enter_.push_back(function); }
  // Called after these, and when the game asks for one of its messages again: pushes whole states. Those of
  // the game server are in Hooks.
  void OnTell(void (*function)(Player&)) { tell_.push_back(function); }
  // Called for each connected player when a second has passed, or more when there is much to do, for what is
  // due.
  void EverySecond(void (*function)(Player&)) { second_.push_back(function); }

  // Called when a player's connection has ended and no other has taken its place, within a second. Not when
  // the server ends.
  void OnLeave(void (*function)(Player&)) { leave_.push_back(function); }
  // These two run outside of any action, and call Realm::Do for each thing that they do: just before a player
  // is connected, and each second for connected players.
  void BeforeEnter(void (*function)(Player&)) { beforeEnter_.push_back(function); }
  void BetweenRequests(void (*function)(Player&)) { between_.push_back(function); }

  // Does what the player's request would, as a part of what is being done. Throws its refusal.
  void Perform(Player& player, const std::string& event, const google::protobuf::MessageLite& request);
  // The events that it answers.
  std::vector<std::string> Events() const;

  // For tests: requests of these events are refused with that code.
  std::map<std::string, int, std::less<>> refused;
  // And how often each event was asked for with success.
  std::map<std::string, int, std::less<>> answered;

  // Answers a connection of that player, who is added to the realm.
  std::unique_ptr<Visit> Admit(int player, const Request& request, std::shared_ptr<Peer> peer);
  // Does what has become due, for so many seconds: what is left comes with the next call. Whoever enters or
  // asks finds their own day begun all the same.
  void Update(double atMost = 0.03);

 private:
  class Guest;
  using Function = std::function<void(Player&, const std::string& data, std::string& reply)>;
  template <class Req>
  static Req Read(const std::string& data) {
    Req request;
    if (!request.ParseFromString(data))
      throw Refusal{game::NetWorkErrorCode::ParamError, "not a " + request.GetTypeName()};
    if (const std::string field = game::Bound(request); !field.empty())
      throw Refusal{game::NetWorkErrorCode::ParamError, field + " is out of bounds"};
    return request;
  }
  std::shared_ptr<Peer>& PeerOf(Player& player) const {
    return kind_ == Kind::Game ? player.game : player.social;
  }
  void BeginRound();
  void Add(std::string event, Function function);
  // `ahead`: by how much the game's clock is known to be ahead, for this connection.
  void Receive(Player& player, std::string_view frame, int64_t& ahead);
  int64_t& HeardBy(Player& player) const {
    return kind_ == Kind::Game ? player.heardByGame : player.heardBySocial;
  }
  ws::Resp Reply(Player& player, const ws::Req& request, int64_t& ahead);
  void Run(Player& player, const std::vector<void (*)(Player&)>& functions);
  void Call(Player& player, const std::vector<void (*)(Player&)>& functions);

  const Kind kind_;
  std::map<std::string, Function> answers_;
  std::set<std::string> looks_;
  bool (*mayGoOn_)(Player&, const Request&) = nullptr;
  std::vector<void (*)(Player&)> beforeEnter_, enter_, tell_, second_, between_, leave_;
  std::set<int> left_;   // since the last update
  std::set<int> round_;  // whose turn of this second is still to come
  int64_t updated_ = 0;
};

}  // namespace server
