// What the game does when it comes back from the background or loses its connection: nothing, reconnect
// silently, ask the player, or start over. All rooms may ask for that; game/app does it.
#pragma once
#include <optional>

#include "engine/core/Signal.h"
#include "engine/core/StopScope.h"
#include "engine/core/Task.h"

namespace game {

// Published on the event bus when the server doesn't answer any more and the connection was given up.
struct ReconnectReload {};

class Reconnection {
 public:
  Reconnection();

  // The program went to the background, or came back.
  void OnPause(bool paused);
  // In the background for so long that the game will start over. Nothing needs to be saved of the connection.
  bool IfOverReconnectTime() const;

  void ConnCloseHandler(int code);
  // A silent reconnect keeps the running game. A login goes through the start again, behind the splash.
  void ReConnectServer(bool ifReLogin);
  // The account plays on another device now. The player may take it back.
  static void OnPushUserOtherDeviceLogin();
  // Fetches the player's state and merges it into the running game; other messages wait for it.
  void ReloadData();
  // The running game has got the player's state.
  void OnMerged();

  // --- What the player sees of it ---
  // Asks whether to connect again, unless the player has signed out. With `startOver`, and while the splash
  // shows, the game begins anew then.
  static void Ask(bool startOver = false);
  // The player has closed that question and plays on: for a while nothing brings it back.
  void PutOffQuestion();
  // The start goes on after all: the question whether to begin it anew is taken back.
  static void Withdraw();
  // Somebody waits for the server: the screen is blocked until EndWaiting. With `givesUp` the player is asked
  // after a while.
  static void ShowWaiting(bool givesUp);
  static void EndWaiting();

 private:
  // A stay in the background. Times are of the device's clock.
  struct Away {
    int from;
    std::optional<int> until;  // none: it lasts
  };
  static int Now();
  bool IsAway() const { return away_ && !away_->until; }
  bool JustResumed() const;
  void ReloadScene();
  // The server doesn't know the account: the ways to sign in are shown.
  void LeaveAccount();
  Task<> DelayCheckReconnect();
  // Connects again, silently, as soon as the server can be reached.
  Task<> ReturnByItself(std::stop_token stop);
  bool IfShowReconnectDialog();

  std::optional<Away> away_;           // the last one, as long as a lost connection may come from it
  std::optional<int> questionPutOff_;  // when
  Subscriptions subscriptions_;
  StopScope returning_;
};

}  // namespace game
