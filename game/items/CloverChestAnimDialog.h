// The festive way of handing rewards over: a chest bursts open, and what was in it pops up.
//
//   CloverChestAnimDialog::ShowDialog({.rewardList = rewards, .boxIcon = "golden_chest"});
//
// The player has the rewards when it opens: the server has granted them, or they are asked for at once.
//
//   CloverChestAnimDialog::ShowDialog({.claims = {{rewards, [] { WebsocketClient::SendEvent(…); }}}});
#pragma once
#include <functional>
#include <string>
#include <vector>

#include "engine/animation/Animator.h"
#include "engine/ui/Image.h"
#include "engine/ui/Layout.h"
#include "engine/ui/Text.h"
#include "engine/ui/state/StateRoot.h"
#include "game/config/records/ItemConf.h"
#include "game/items/PrizeDialog.h"
#include "game/ui/CloseButton.h"
#include "game/ui/general/Sparkles.h"

namespace game {

struct CloverChestAnimDialogContext {
  // Several chests may open as one. Each is counted with its own request, or the first answer would seem to
  // take away what the others bring.
  struct Claim {
    std::vector<ItemConf> rewards;
    std::function<void()> ask;
  };

  std::vector<ItemConf> rewardList;  // that are granted
  std::vector<Claim> claims;         // those that aren't yet
  std::string boxIcon;
  std::function<void()> action;         // once, however the window closes
  bool isBoxEnabled = true;             // false: only the rewards
  Phrase title;                         // empty: the usual one
  std::function<void()> onCloseAction;  // the window's own: opens those that wait behind it
};

// One reward. The cards of workers and of the expedition stand in a frame.
class CloverChestAnimSlot : public View {
 public:
  Part<StateRoot> look;  // Item, Card
  Part<Image> itemIcon;
  Part<Text> amount;
  FIELDS(look, itemIcon, amount)

  void SetReward(ItemConf reward);
};

class CloverChestAnimDialog : public UI::PrizeDialogWith<CloverChestAnimDialogContext> {
 public:
  // While one is open, the next waits for it.
  static void ShowDialog(CloverChestAnimDialogContext context);

  Part<Text> titleText, continueTxt;
  Part<Animator> animator;
  Part<Image> chestIcon;
  Part<Sparkles> sparkles;
  Part<Layout> rewardLayout;
  Part<CloseButton> exitBtn;
  FIELDS(titleText, continueTxt, animator, chestIcon, sparkles, rewardLayout, exitBtn)

  void ShowStart() override;
  void CloseStart() override;

 private:
  void ShowRewards();
};

}  // namespace game
