// The festive ways of handing rewards over. For the plain one see game/items/CommonRewardDialog.h.
#pragma once
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/ListView.h"
#include "engine/ui/Text.h"
#include "engine/ui/state/StateRoot.h"
#include "game/config/records/ItemConf.h"
#include "game/items/CloverChestAnimDialog.h"
#include "game/items/PrizeDialog.h"
#include "game/ui/CloseButton.h"

namespace game {

// Makes a row of rewards as wide as it has to be, so that few stand in the middle. Many scroll.
void FitRewardRow(ListView& rewards, size_t count);

// Cards are dealt, out of that chest or of none (0). The server has counted them; `callback` is called once
// the player has seen them.
struct CommonGetRewardDialog {
  static void ShowDialog(std::vector<ItemConf> rewardList, int chestId,
                         std::function<void()> callback = nullptr);
};

struct ResourceWheelOptionalRewardDialogContext {
  // Counts what was picked, and asks the server for it; its places in the list. None: the server has counted
  // all of it.
  using Action = std::function<void(const std::vector<ItemConf>& rewards, const std::vector<int>& indexes)>;
  std::vector<ItemConf> ItemInfos;
  int Count = 0;
  Action action;
  Phrase Desc;  // empty: the usual words
  bool IsOption() const { return Count != std::ssize(ItemInfos); }
};

class RewardOptionalItem : public View {
 public:
  Part<StateRoot> look;  // Off, On
  Part<Button> button;
  Part<Image> icon;
  Part<Text> countText;
  FIELDS(look, button, icon, countText)

  std::function<void()> onTap;
  void Awake() override;
};

// Shows rewards that the player takes as they are, or picks `count` of.
class ResourceWheelOptionalRewardDialog
    : public UI::PrizeDialogWith<ResourceWheelOptionalRewardDialogContext> {
 public:
  static void ShowDialog(std::vector<ItemConf> itemInfos, int count,
                         ResourceWheelOptionalRewardDialogContext::Action action = nullptr, Phrase desc = {});

  Part<StateRoot> look;  // Few, Many
  Part<Text> descText;
  List<RewardOptionalItem> rewards;
  Part<CloseButton> sendButton;
  Part<Button> unclaimableButton;
  FIELDS(look, descText, rewards, sendButton, unclaimableButton)

  void ShowStart() override;

 private:
  void SelectOnClick(int index);
  void ShowRewards();
  void SendDraw();

  std::set<int> picked_;
};

}  // namespace game
