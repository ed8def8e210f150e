// Opening a friend's present, and reading thank-you letters.
#pragma once
#include <map>

#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "engine/ui/View.h"
#include "engine/ui/state/StateRoot.h"
#include "game/items/ItemCells.h"
#include "game/items/PrizeDialog.h"
#include "game/protocol/Game.h"
#include "game/protocol/GameFwd.h"
#include "game/ui/CloseButton.h"
#include "game/ui/general/AnimatedButton.h"
#include "game/ui/general/Celebration.h"
#include "game/ui/general/SwipeArea.h"

namespace game {

// What is in the box leaps out of it. The presents of all friends are opened one after the other, each before
// the player's eyes. Quick hands needn't wait for that to collect them.
class GiftAnimDialog : public UI::PrizeDialogWith<ws::SendGiftInfo> {
 public:
  Part<StateRoot> look;  // One, Several: presents that wait
  Part<Text> senderText;
  Part<PrizeRays> rays;
  Part<Image> box;
  Part<Object> rewardLayout;
  Part<CloseButton> collectBtn, anywhere;  // once all is seen, a tap anywhere collects too
  Part<Button> allBtn;
  float durationTime = 0.2f, endValue = 1.25f, delayTime = 0.1f;
  FIELDS(look, senderText, rays, box, rewardLayout, collectBtn, anywhere, allBtn, durationTime, endValue,
         delayTime)

  bool IsCanCloseByClickMask() const override { return false; }
  void ShowStart() override;
  void CloseStart() override;

 private:
  struct Cell {
    Ref<CommonRewardItem> view;
    int count = 0;  // with what is still on its way there
  };

  Task<> OpenBoxes(std::stop_token stop);
  Task<> BringNextBox(std::stop_token stop);
  void TakeOut(ItemConf reward);
  void MakeRoom(CommonRewardItem& cell);

  std::vector<ws::SendGiftInfo> gifts_;  // that the player takes along
  size_t opened_ = 0;                    // of these
  std::map<int, Cell> cells_;            // by item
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
