// The badge that says that something waits: a dot, or how many. It is told once how to count, and looks again
// by itself: nobody has to say that the count may have changed.
#pragma once
#include <functional>

#include "engine/ui/Text.h"
#include "engine/ui/View.h"

namespace game {

struct Waiting {
  int toCollect = 0;   // the badge stays until the player has
  int toKnow = 0;      // it goes as the player looks, and is back once there are more
  bool isDot = false;  // without the number
};

class RedPointUI : public View {
 public:
  Part<Text> redCount;  // with the badge behind it
  FIELDS(redCount)

  void Follow(std::function<Waiting()> waiting);
  // The player looks at it now.
  void Know();

  void OnEnable() override { nextLook_ = 0; }
  void LateUpdate() override;

 private:
  void Look();
  void SetRedPointVisible(bool visible, int count);

  std::function<Waiting()> waiting_;
  double nextLook_ = 0;  // by the clock
  int toKnow_ = 0, known_ = 0;
};

}  // namespace game
