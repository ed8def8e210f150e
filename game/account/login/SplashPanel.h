// What covers the screen until the game can be played, and asks who plays after a sign-out.
#pragma once
#include <cstdint>

#include "engine/core/Task.h"
#include "engine/scene/Entity.h"

namespace game {

class SplashView;

// The stages of the start, in percent.
enum class ProgressType {
  SignIn = 50,
  WebsocketConnected = 60,
  GetUserAssets = 80,
  FinishDataProcess = 95,
  Finish = 100
};

class SplashPanel {
 public:
  // Over everything but dialogs, which it closes unless isGameplay. With reLogin it offers the ways to sign
  // in, else it shows how far the start is.
  void Show(bool isGameplay, bool reLogin);
  void Hide();
  // Not before everything stands on the island, so that nothing pops up before the player's eyes.
  void HideOnceLoaded();
  bool IsShow() const;
  // The player sees it, or clouds, and not yet what is being set up behind them.
  bool CoversScreen() const;
  // Until they see the finished island.
  engine::Task<> Gone(std::stop_token stop) const;

  // The bar follows the stages once the download is done.
  void SetProgressBar(ProgressType type);
  // From 0 to 1, at once: the bar then goes on to its stage.
  void SetProgressBar(float value);
  void UpdateProgressBar(float newProgress) { SetProgressBar(newProgress); }
  void SetIsDownload(bool done);
  void SetDownloadInfo(int64_t current, int64_t all, int64_t speed);

  // Lets the player try again when the start gets no further for too long.
  void WatchStart();

 private:
  SplashView& View();
  // The start gets on: that gives it as much time again.
  void NoteProgress();
  void StopWatching();

  engine::Ref<SplashView> view_;
  ProgressType progress_{};
  bool isDownloadDone_ = false, isWatched_ = false;
};

}  // namespace game
