// What covers the screen until the game can be played, and asks who plays after a sign-out.
#pragma once
#include <cstdint>

#include "engine/scene/Entity.h"

namespace game {

class SplashView;

class SplashPanel {
 public:
  // Over everything but dialogs, which it closes unless isGameplay. With reLogin it offers the ways to sign
  // in, else it shows how far the start is.
  void Show(bool isGameplay, bool reLogin);
  void Hide();
  bool IsShow() const;

  // The stages of the start in percent. The bar follows them once the download is done.
  void SetProgressBar(int value);
  void SetIsDownload(bool done);
  void SetDownloadInfo(int64_t current, int64_t all, int64_t speed);

  // Lets the player try again when the start takes too long.
  void WatchStart();

 private:
  SplashView& View();

  engine::Ref<SplashView> view_;
  int progress_ = 0;
  bool isDownloadDone_ = false;
};

}  // namespace game
