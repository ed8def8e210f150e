// The way of every message from the game server to its handler, and of the player's state to the island:
//
// 1. What kind a message is stands where it is bound (MessageKind). Urgent ones are handed on at once. The
//    others wait until the modules are there and the player's state is applied, and some for the home scene.
// 2. The player's state, "user.asset.get", waits until it can be applied: for the modules, and in a running
//    game, into which it is merged, for the island. Then first comes what was said before it.
// 3. Before a message is handed on, Underway says whether it lacks something that the player has done. A
//    state that does is dropped and asked for again.
// 4. A refused deed is undone by the player's state, which is fetched and merged. Its handler gets the reply
//    all the same. So a feature changes its own state, sends, and needs no way back.
//
// What still waits at the next sign-in is dropped.
#pragma once
#include <deque>
#include <optional>

#include "engine/core/StopScope.h"
#include "engine/core/Task.h"
#include "game/protocol/GameFwd.h"
#include "game/protocol/game/envelope.pb.h"
#include "game/shell/PerSignIn.h"

namespace game {

// The player's state is about to replace what the running game has. Who holds back requests sends them now.
struct StateIsComing {};

class MessageGate : public PerSignIn {
 public:
  void HandleMsgIncr(ws::Resp message);
  // Once a frame: hands on what waited, in its order.
  void DequeueMsg();

 private:
  Task<> AskAgain(ws::Resp refusal, std::stop_token stop);
  // False when nothing is there that can be heard now.
  bool HandOnNext();
  // The state that came last makes up for a refusal that is older.
  void HandOn(const ws::Resp& message, bool isOlder = false);

  std::optional<ws::Resp> state_;  // the player's newest, until it can be applied
  std::deque<ws::Resp> msgQueue_;
  size_t older_ = 0;  // so many of them came before the player's state that came last
  StopScope life_;
};

}  // namespace game
