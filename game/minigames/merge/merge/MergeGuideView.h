// Shows a step of the merge garden's tutorial over its board: what the step is about shines. It is no dialog,
// so that all beneath can be touched.
#pragma once
#include <optional>

#include "engine/animation/Tween.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "engine/ui/View.h"
#include "engine/ui/Visual.h"
#include "game/minigames/merge/merge/GuideManager.h"

namespace game {

// It darkens nothing else: it goes after each step, for the player to see what comes of it, and the whole
// board would flicker.
class ShiningRim : public Visual {
 public:
  std::optional<Rect> around;  // in local coordinates

  void Paint(Painter& painter) override;
};

class MergeGuideView : public View {
 public:
  Part<ShiningRim> rim;
  Part<Object> goOn;  // for steps that are only read
  Part<Object> textPanel;
  Part<Text> txt_desc;
  Part<Image> handImage;
  FIELDS(rim, goOn, textPanel, txt_desc, handImage)

  // With `from` a hand points there; with both it drags from one to the other, again and again.
  // The text stands above the board, where it hides nothing that a step asks for.
  void ShowGuide(const GuideModel& step, Object* from, Object* to = nullptr);
  void Hide();
  // While the player drags, the hand is out of the way.
  void ShowHand(bool isShown);

  void Update() override { Follow(); }

 private:
  // The rim stays where its targets are.
  void Follow();
  void SwipeHand();

  Ref<Object> from_, to_;
  Tween swipe_;
};

}  // namespace game
