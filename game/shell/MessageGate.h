// Where every message of the game server comes in. Some are handled at once, some wait for the home scene,
// and the others until the modules and the player's state are there. What still waits at the next sign-in is
// dropped.
//
// A refusal ends in the server's state, whatever the request was: the state is fetched and merged, and the
// handler gets the reply all the same. So a feature changes its own state, sends, and needs no way back. Nor
// does an answer take anything back that the player has done since the question: it is asked for anew. So is
// a refused question that the game can't do without. See game/net/Underway.h.
#pragma once
#include <deque>
#include <string_view>

#include "engine/core/StopScope.h"
#include "engine/core/Task.h"
#include "game/protocol/GameFwd.h"
#include "game/protocol/game/envelope.pb.h"
#include "game/shell/PerSignIn.h"

namespace game {

class MessageGate : public PerSignIn {
 public:
  void HandleMsgIncr(ws::Resp message);
  // Once a frame, and as soon as the running game has a new state: hands on what waited, in its order.
  void DequeueMsg();
  // The player's state is about to replace what the running game has: first comes what was said before it.
  void HandOnOlder();

 private:
  Task<> AskAgain(ws::Resp refusal, std::stop_token stop);
  Task<> HandleNormalMsg(ws::Resp message, std::stop_token stop);
  void HandOn();
  // The state that came last makes up for a refusal that is older.
  void Dispatch(const ws::Resp& message, bool isOlder = false);

  std::deque<ws::Resp> msgQueue_;
  size_t older_ = 0;  // so many of them came before the player's state that came last
  StopScope life_;
};

}  // namespace game
