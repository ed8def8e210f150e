// An old garden behind the board that wakes up again. Each chest of the season brings something that stays
// until the season's end, and the smiles on the way there build it piece by piece.
#pragma once
#include <array>
#include <vector>

#include "engine/animation/Tween.h"
#include "engine/ui/Text.h"
#include "engine/ui/View.h"
#include "game/art/land/GladePicture.h"
#include "game/minigames/hub/PlayValues.h"

namespace game {

class MergeGardenView : public View {
 public:
  std::array<Part<GladePicture>, 6>
      pictures;         // side by side: only that in which something grows is drawn anew
  Part<Text> txt_next;  // stands before what comes next
  FIELDS(pictures, txt_next)

  // All chests of the season. What their prizes' window hides grows once that has closed.
  void Show(const std::vector<ChestInfo>& chests, int score);
  void Update() override;

 private:
  void Draw(float size = 1);
  void Grow();

  size_t reached_ = 0, grown_ = 0;  // chests, and what stands for them
  int part_ = 0;                    // of the next one
  bool isShown_ = false;
  Tween growth_;
};

}  // namespace game
