// For a crowd that is put up over several frames: whether another one fits into this frame.
//
//   FrameShare share(50);
//   for (…) {
//     Place(…);
//     if (share.IsUsedUp()) co_await NextFrame(stop);
//   }
#pragma once
#include "engine/core/Run.h"
#include "engine/stage/Stage.h"
#include "game/art/ModelLibrary.h"

namespace game {

class FrameShare {
 public:
  // So many copies of known models.
  explicit FrameShare(int copies) : copies_(copies) {}

  // Asked after each. A model that wasn't needed before takes as long as many copies. Behind clouds nobody
  // sees a long frame, but everybody waits for the drawing of many: more fits into each.
  bool IsUsedUp() {
    constexpr int kNewModels = 3, kBehindClouds = 6;
    const int times = engine::Run::Get<engine::Stage>().covered ? kBehindClouds : 1;
    const size_t models = engine::Run::Get<ModelLibrary>().Count();
    if (++used_ < copies_ * times && models < models_ + size_t(kNewModels * times)) return false;
    used_ = 0;
    models_ = models;
    return true;
  }

 private:
  const int copies_;
  int used_ = 0;
  size_t models_ = engine::Run::Get<ModelLibrary>().Count();
};

}  // namespace game
