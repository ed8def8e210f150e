// For a crowd that is put up over several frames: whether another one fits into this frame.
//
//   FrameShare share(50);
//   for (…) {
//     Place(…);
//     if (share.IsUsedUp()) co_await NextFrame(stop);
//   }
#pragma once
#include "engine/core/HiddenWork.h"
#include "game/art/ModelLibrary.h"

namespace game {

class FrameShare {
 public:
  // So many copies of known models.
  explicit FrameShare(int copies) : copies_(copies) {}

  // Asked after each. A model that wasn't needed before takes as long as many copies. Behind clouds nothing
  // else is drawn: there time alone counts.
  bool IsUsedUp() {
    constexpr int kNewModels = 3;
    const size_t models = engine::Run::Get<ModelLibrary>().Count();
    auto& work = engine::Run::Get<engine::HiddenWork>();
    if (work.isHidden ? work.HasTime() : ++used_ < copies_ && models < models_ + kNewModels) return false;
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
