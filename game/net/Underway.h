// What the game has asked of its servers and got no answer to yet. A request is here from SendEvent until its
// feature gets the answer, whatever happens to the line meanwhile: after a lost one it is asked again, and
// the server does nothing twice. So a feature needs no list of its own, and no way back. Three lines are all:
//
// 1. What spends or claims something takes no taps before its answer, which brings the next price, limit or
//    need. Told once, when the window opens:
//      buyButton->busyWhile = [] { return Underway::Has("order.unlock"); };
// 2. What it costs and brings is counted before the request goes out. It stays counted whatever older balance
//    arrives, and a refusal undoes it. What is counted afterwards counts twice, once the balance is there:
//      if (!GameManager::PlayerData().SubItems(cost)) return …;
//      WebsocketClient::SendEvent("order.unlock", ws::UnlockOrderReq({.uniqueunitid = harbor}));
// 3. Whoever stops waiting says so, and a late answer does nothing:
//      Underway::Drop("friend.asset.get");
//
// What the servers say of a state may be older than the player's last deed, which then seems undone. So each
// of their frames names the request that they had heard last. A whole state (MessageKind::WholeState) that
// lacks a deed isn't handed on, but asked for again: no feature has to tell old news from new. The same goes
// for one that comes before the answers that a new connection brings once more, which are older than it.
//
// What waits for a connection is written down, and asked by the next game of that player if this one ends
// before. Once somebody else has played the island meanwhile, on another device, it is dropped, and the
// player is told.
//
// With a server that doesn't promise to do things once (see FrameKinds.h), what was on the line is lost with
// it. What was asked without a line still waits for the next, and questions are asked again.
#pragma once
#include <algorithm>
#include <cstdint>
#include <deque>
#include <map>
#include <optional>
#include <set>
#include <string>
#include <string_view>
#include <type_traits>
#include <vector>

#include "engine/core/Clock.h"
#include "engine/core/Run.h"
#include "game/protocol/GameFwd.h"

namespace game {

// What waited on this device was dropped.
struct PlayedElsewhere {};

class Underway {
 public:
  // --- For every feature ---
  static bool Has(std::string_view event);
  // The same for one thing among several.
  //   Underway::Has("produce.slot.unlock", &ws::UnlockProductSlotReq::uniqueunitid, uid)
  template <class Message, class Value>
  static bool Has(std::string_view event, Value (Message::*field)() const,
                  std::type_identity_t<Value> value) {
    return std::ranges::count(All<Message>(event), value, field) > 0;
  }
  // What exactly was asked, the oldest first.
  //   for (const auto& purchase : Underway::All<ws::UserTradeBuy>("trade.buy"))
  template <class Message>
  static std::vector<Message> All(std::string_view event) {
    std::vector<Message> messages;
    for (const Request* request : Find(event)) messages.emplace_back().ParseFromString(request->data);
    return messages;
  }
  // Answers to what was asked so far by that event aren't handed on any more. The server does what was asked
  // all the same.
  static void Drop(std::string_view event);
  // What was asked, while its answer is being handed on: a refusal doesn't say it.
  template <class Message>
  static Message Answered() {
    Message message;
    message.ParseFromString(Run::Get<Underway>().answered_);
    return message;
  }

  // --- For the player's counts ---
  // The player has gained or spent so many of an item. That belongs to the next request.
  void Count(int itemId, int change) { counted_[itemId] += change; }
  // How much of that a balance lacks that arrives from the server now.
  int Ahead(int itemId) const;

  // --- For the connections ---
  enum class Socket { Game, Social };
  struct Request {
    std::string event, operation, data;
    Socket socket = Socket::Game;
    double sentAt = Run::Get<Clock>().RealTime();
    bool hasLeft = true;        // a server may have done it
    bool isRepeated = false;    // it was sent again after a lost line: its answer may be an old one
    bool isWatched = false;     // it is reported when the answer takes long
    bool isTimedOut = false;    // the late answer was reported
    bool hasArrived = false;    // the answer is there, but isn't handed on yet
    bool isDropped = false;     // the answer won't be handed on
    std::map<int, int> counts;  // what it brings and costs

    std::string Frame() const;  // what goes over the line
  };
  // Whether the server promises to do nothing twice.
  static bool IsDoneOnce();
  void Add(Request request);
  std::deque<Request>& Requests() { return requests_; }
  // What names a request of that user's. Each has a higher number than all before, whatever the clock says.
  std::string NewOperation(std::string_view userId);
  // Another player begins: what waited for them is read.
  void Begin(std::string_view userId);
  // The game server has sent its first frame on a new connection.
  void OnGreeted(int64_t heard);
  // A connection is there. Returns what has to be sent again, in this order.
  std::vector<const Request*> OnConnected(Socket socket);
  // Once a frame.
  void Update();
  // An answer is there. Null when nobody has asked.
  Request* OnArrival(std::string_view operation);
  // A sign-in begins. What was asked before is still done, but nobody waits for it.
  void OnSignIn();

  // --- For what the servers say ---
  static bool IsQuestion(std::string_view event);
  // The answer to a request is being handed on. Nothing when nobody has asked.
  std::optional<Request> Take(std::string_view event, std::string_view operation);
  // A frame of either server is about to be handed on. False when its message mustn't be.
  template <class Resp>
  bool OnMessage(const Resp& frame, Socket socket) {
    return OnMessage(socket, frame.pushdata().event(), frame.operation(), frame.msgid(), frame.heard());
  }
  // Whether the message that is being handed on knows all that the player has done. Asked by the answer to a
  // deed that brings a state with it: such an answer is always handed on.
  static bool IsCurrent() { return Run::Get<Underway>().IsCurrent(Socket::Game); }
  // What has to be asked again since the last time.
  struct Question {
    std::string event, data;
  };
  std::vector<Question> TakeQuestions(Socket socket);
  static constexpr std::string_view kState = "user.asset.get";

 private:
  // What one server knows of the player, by the numbers of the requests.
  struct Line {
    int64_t deed = 0;       // the last one that was asked for
    int64_t heard = 0;      // the last request that it had heard, as far as it has told
    int64_t heardThen = 0;  // when it made the message that is being handed on
    std::vector<Question> questions;
    std::set<std::string> states;  // to be told again
  };

  static std::vector<const Request*> Find(std::string_view event);
  Request* FindOperation(std::string_view operation);
  bool OnMessage(Socket socket, const std::string& event, std::string_view operation, std::string_view cause,
                 int64_t heard);
  bool IsCurrent(Socket socket) const;
  Line& LineOf(Socket socket) { return lines_[static_cast<size_t>(socket)]; }
  const Line& LineOf(Socket socket) const { return lines_[static_cast<size_t>(socket)]; }

  static std::string FileOf(std::string_view userId);

  std::string userId_;
  std::deque<Request> requests_;  // in the order in which the servers get them
  std::set<int64_t> sent_;  // from this device, since the last that the game server has told to have heard
  std::pair<size_t, int64_t> written_;  // how many requests, and the last one
  std::map<int, int> counted_;          // and no request went out since
  int64_t last_ = 0;                    // the highest number so far, of any device
  Line lines_[2];
  std::string answered_;  // the data of the request whose answer came last
};

}  // namespace game
