// The driver of the game: signs the player in, brings the game up in stages behind the splash, and runs its
// frames. It also leads to the modules. All rooms may ask for that; game/app does it.
//
//   connect -> "user.game.config": files, modules -> "user.asset.get": the player's state -> "game.enter.v2"
//
// See also Situation.h (how far the game is), MessageGate.h (what the server sends), Reconnection.h (lost
// connections, the background), GamePlayScenes.h (mini-games) and InitGameModule.h (the home scene).
#pragma once
#include <memory>
#include <string>
#include <string_view>

#include "engine/core/Run.h"
#include "engine/core/Signal.h"
#include "engine/core/StopScope.h"
#include "engine/core/Task.h"
#include "game/protocol/GameFwd.h"
#include "game/shell/Modules.h"
#include "game/shell/Situation.h"

namespace game {

class GameManager : public Modules {
 public:
  GameManager();
  ~GameManager();

  // --- The run ---
  void Start();
  // One frame. From the start on it comes with the engine's updates.
  void Update();

  // --- Signing in ---
  // The way into the game: by the terms, unless the player has accepted them.
  void ShowAggreDialog();
  struct SignInOptions {
    bool leaveGame = false;    // a game is running, and ends
    bool showLoading = false;  // with a dialog in place of the splash
  };
  // With the account that this device remembers, else with the one that the player chooses.
  void SignIn(SignInOptions options);
  void SignUp(const std::string& userId, const std::string& token);
  // All over again, behind the splash.
  void ReShowSplash();
  // With `reconnect` the running game goes on.
  void Connect(const std::string& userId, const std::string& token, bool reconnect);

  // For waits outside of modules and views: stopped when the next sign-in begins.
  std::stop_token SignInToken() { return signIn_.Token(); }

  // --- Stages: how far they are is told by Situation.h ---
  void GetGameConfigRespData(const ws::GetGameConfigResp& resp);
  void OnGetEnterGame();
  // Tells the server that the stage of that event is done.
  void SendEventFinish(const std::string& event);
  // The player's state is applied; the art may be brought up to date again at the next sign-in.
  void ResetConfigStatus() { hotUpdating_ = false; }
  // The preloaded home scene stays out of sight.
  void DisableShowScene() { situation_.canSceneShow = false; }

  // --- Modules ---
  // Of the current scene's type, or every one; only while the home scene is loaded.
  void UpdateModule(bool ifCurrentType);
  void PauseModule() { onPauseModule.Raise(); }
  void RestartModule() { onRestartModule.Raise(); }
  Signal<> onPauseModule, onRestartModule;

  // --- What the server has configured ---
  const ws::GetGameConfigResp& GameConfigResp() const { return *gameConfigResp_; }
  // A value of the client's settings there; "" when it has none of that name.
  const std::string& ClientExCfg(const std::string& name) const;
  // Raised once for each initialisation of the modules: subscribe in Init.
  Signal<const ws::GetGameConfigResp&> onGetGameConfig;

  // --- The player, as others see them ---
  // Who is signed in, as the server counts them.
  const std::string& MyUserId() const { return myUserId_; }
  const ws::UserInfo& UserInfo() const;
  int LikeCount() const;
  void OnGetUserInfo(const ws::GetUserInfoResp& resp);
  // One of the people who run the game.
  bool GetIsAdmin() const;

  // In a scene of the farm, with nothing loading.
  bool IsInGameScene() const;
  // The device's clock, in Unix seconds.
  static int GetLocalTimestamp();

 private:
  void AskForAccount();
  void InitPara();  // forgets the last sign-in: all modules are made anew
  void OnConnected();
  void HotUpdate(const ws::GameConfig& config);
  Task<> PrepareModules(std::stop_token stop);
  void InitModule();
  Task<> LoadSceneAsync();
  Task<> EnterGame(std::stop_token stop);

  Situation& situation_ = Run::Get<Situation>();
  std::unique_ptr<ws::GetGameConfigResp> gameConfigResp_;
  std::string myUserId_;
  bool hotUpdating_ = false;
  bool isPreloading_ = false;
  StopScope signIn_;
};

}  // namespace game
