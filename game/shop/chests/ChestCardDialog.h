// A chest bursts while the server draws its cards, and then they are dealt.
#pragma once
#include <optional>
#include <string>
#include <vector>

#include "engine/animation/Animator.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/Layout.h"
#include "engine/ui/Text.h"
#include "engine/ui/View.h"
#include "game/config/records/ItemConf.h"
#include "game/items/PrizeDialog.h"
#include "game/ui/CloseButton.h"
#include "game/ui/Dialog.h"
#include "game/ui/general/Sparkles.h"
#include "game/ui/general/Twinkles.h"

namespace game {

struct WorkerCard {
  int npcId = 0, career = 0;
  int count = 0;  // 0 in the pool

  // One of each worker.
  static std::vector<WorkerCard> All();
  // The workers' cards among the rewards.
  static std::vector<WorkerCard> Among(const std::vector<ItemConf>& rewards);
};

class CardItemAnimSlot : public View {
 public:
  Part<Image> careerImage, careerInfoSign;
  Part<Text> cardAmount;
  Part<Button> about;  // in the pool: tells who the worker is
  FIELDS(careerImage, careerInfoSign, cardAmount, about)

  void SetSlotInfo(const WorkerCard& card);
};

struct ChestOpeningContext {
  std::string chest = "golden_chest";
};

class ChestOpeningDialog : public UI::DialogWith<ChestOpeningContext> {
 public:
  // The server's answer, for the chest that waits for it. Without one the cards are dealt at once in the
  // shop, and later to a player who does something else by now.
  static void Present(const std::vector<ItemConf>& rewards);

  Part<Animator> animator;
  Part<Image> chestIcon;
  Part<Twinkles> particleSystemStart;  // while it gathers itself
  Part<Sparkles> particleSystemEnd;    // as it bursts
  FIELDS(animator, chestIcon, particleSystemStart, particleSystemEnd)

  bool IsCanCloseByClickMask() const override { return false; }
  void ShowStart() override;

 private:
  void PlayEffect(std::string_view call);
  // Deals the cards, once the server has drawn them and the chest has burst.
  void JudgeChestPlayOff();

  bool hasBurst_ = false;
  std::optional<std::vector<ItemConf>> rewards_;  // none before the server's answer
};

struct ChestCardDialogContext {
  std::vector<ItemConf> cardRewardList;
  std::string chest;  // the open one that they come out of, if it is seen
};

class ChestCardDialog : public UI::PrizeDialogWith<ChestCardDialogContext> {
 public:
  // Nothing without rewards.
  static void ShowDialog(const std::vector<ItemConf>& rewards, const std::string& chest = "");

  Part<Image> chestIcon;
  Part<Layout> cardLayout;
  Part<Sparkles> sparkles;
  Part<CloseButton> exitBtn;
  FIELDS(chestIcon, cardLayout, sparkles, exitBtn)

  bool IfCanOpenMultiple() const override { return true; }
  void ShowStart() override;
};

}  // namespace game
