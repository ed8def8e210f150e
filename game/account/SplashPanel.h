// What covers the screen until the game can be played.
#pragma once
#include <cstdint>

namespace game {

// Pending
class SplashPanel {
 public:
  // The stages of the start in percent. Shown once the download is done.
  void SetProgressBar(int value) {}
  void SetDownloadInfo(int64_t current, int64_t all, int64_t speed) {}
  void SetIsDownload(bool done) {}
  void Show(bool isGameplay, bool reLogin) { isShow_ = true; }
  void Hide() { isShow_ = false; }
  bool IsShow() const { return isShow_; }

 private:
  bool isShow_ = true;
};

}  // namespace game
