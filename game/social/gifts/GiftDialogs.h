// Opening a friend's present, and reading thank-you letters.
#pragma once
#include "engine/core/StopScope.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "engine/ui/View.h"
#include "engine/ui/state/StateRoot.h"
#include "game/protocol/Game.h"
#include "game/protocol/GameFwd.h"
#include "game/ui/Dialog.h"
#include "game/ui/general/AnimatedButton.h"
#include "game/ui/general/SwipeArea.h"

namespace game {

// What is in the box pops up, one thing after the other. Quick hands needn't wait for that to collect it, or
// the presents of all friends at once, once they have seen what is in those and from whom. Left without
// collecting, the boxes stay.
class GiftAnimDialog : public UI::DialogWith<ws::SendGiftInfo> {
 public:
  Part<StateRoot> look;  // One, Several: presents that wait
  Part<Text> senderText;
  Part<Image> box;
  Part<Object> rewardLayout;
  Part<Button> collectBtn, anywhere;  // once all is seen, a tap on any part of the window collects too
  Part<Button> allBtn;
  float durationTime = 0.2f, endValue = 1.25f, delayTime = 0.1f;
  FIELDS(look, senderText, box, rewardLayout, collectBtn, anywhere, allBtn, durationTime, endValue, delayTime)

  void ShowStart() override;

 private:
  void Unpack(std::vector<ws::SendGiftInfo> gifts);
  Task<> PopRewards(std::vector<ItemConf> rewards, std::stop_token stop);

  std::vector<int64_t> unpacked_;  // ids of presents
  StopScope popping_;
};

// The letters as a stack. A tap, or a swipe to the right, brings the next one to the top.
class GiftInfoAnimDialog : public View {
 public:
  Part<SwipeArea> swipe;
  Part<Object> card, cardsBelow;
  Part<Image> userImage;
  Part<Text> userName, envelopeContent, envelopeIndex;
  FIELDS(swipe, card, cardsBelow, userImage, userName, envelopeContent, envelopeIndex)

  void SetLetters(std::vector<ws::SendGiftInfo> letters);

 private:
  void ShowTopLetter();
  void Switch();

  std::vector<ws::SendGiftInfo> letters_;
  size_t animIndex_ = 0;
};

class GiftInfoDialog : public UI::Dialog {
 public:
  static void ShowDialog() { UI::Show<GiftInfoDialog>(); }

  Part<GiftInfoAnimDialog> withLetter;
  Part<Object> emptyLetter;
  Part<Text> cloverAmount;
  Part<Button> goBtn;
  Part<AnimatedButton> collectAllBtn;
  FIELDS(withLetter, emptyLetter, cloverAmount, goBtn, collectAllBtn)

  void ShowStart() override;
  void Refresh() override;
};

// "12/100"
std::string CloversOfMax();

}  // namespace game
