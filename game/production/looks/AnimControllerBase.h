// The swimmers of the fish farm and the otters' pool. Each stands for a slot: it rests while the slot is
// empty, circles while the slot makes something, and leaps when that is done.
#pragma once
#include <vector>

#include "engine/animation/Tween.h"
#include "game/rules/ProductRecords.h"

namespace game {

class AnimControllerBase : public Component {
 public:
  // A swimmer whose slot is as before goes on undisturbed.
  void PlayAnimation(const std::vector<ProductSlot>& slots);

 private:
  struct Swimmer {
    Ref<Object> orbit, body;
    std::optional<SlotStatus> state;
    Tween motion;
  };
  Swimmer AddSwimmer();
  static void PlayAnimator(Swimmer& swimmer, SlotStatus state);

  std::vector<Swimmer> swimmers_;
  Ref<Object> splashes_;
};

}  // namespace game
