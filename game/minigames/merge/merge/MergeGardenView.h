// An old garden behind the board that wakes up again. Each chest of the season brings something that stays
// until the season's end, and the smiles on the way there build it piece by piece.
#pragma once
#include <array>
#include <vector>

#include "engine/animation/Tween.h"
#include "engine/ui/Button.h"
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

  // All chests of the season.
  void Show(const std::vector<ChestInfo>& chests, int score);
  // Where the last thing stands. A villager tells the news, if there are any.
  void Celebrate(const Phrase& news = {}) const;

 protected:
  void Draw(float size = 1);         // of the last thing
  Vec2 PlaceOf(size_t thing) const;  // on the screen

  size_t things_ = 0;  // so many stand there: one for each chest
  int part_ = -1;      // of the next one
};

// All of it from nearby, over the board: when something new arrives, and whenever the player wants to see it.
class MergeWholeGardenView : public MergeGardenView {
 public:
  Part<Button> btn_back;
  Part<Object> told;     // by a villager
  Part<Text> txt_story;  // of what came last
  FIELDS(pictures, txt_next, btn_back, told, txt_story)

  // Comes by itself if there is more than before in this season, and goes after a moment.
  void Show(const std::vector<ChestInfo>& chests, int score);
  void Open();

 private:
  void Close();

  bool isKnown_ = false;
  Tween growth_;
};

}  // namespace game
