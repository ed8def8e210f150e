// The customer at the merge board: what they want, what they give, and how it is handed over.
#pragma once
#include "engine/animation/Tween.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/ListView.h"
#include "engine/ui/Text.h"
#include "engine/ui/state/StateRoot.h"
#include "game/minigames/merge/merge/MainGameController.h"

namespace game {

// A wanted piece. A tap tells where it comes from.
class OrderNeedItem : public View {
 public:
  Part<StateRoot> look;  // NotEnough, Enough
  Part<Image> img_icon;
  Part<Text> txt_progress;
  Part<Button> btn_detail;
  FIELDS(look, img_icon, txt_progress, btn_detail)

  void Init(int chessId, int need, int current);
};

class OrderRewardItem : public View {
 public:
  Part<Image> img_icon;
  Part<Text> txt_num;
  FIELDS(img_icon, txt_num)

  void Init(OrderModel::Reward reward);
};

class MergeOrderView : public View {
 public:
  Part<Image> img_customerIcon, img_check;
  List<OrderNeedItem> needs;
  List<OrderRewardItem> rewards;
  Part<Button> btn_claim;
  FIELDS(img_customerIcon, img_check, needs, rewards, btn_claim)

  // Where points and presents fly to.
  Ref<Object> scoreTarget, giftTarget;

  void Init(const OrderModel& order);
  // Nothing while an order is being handed over: it stays in sight until then.
  void Refresh();

 private:
  void OnClaimClick();
  void ToggleClaimButton(bool canClaim);
  Task<> PlayOrderClaimAni(std::stop_token stop);
  void FlyPieces();
  void FlyReward(int index);

  OrderModel orderModel_;
  bool isPlayingAni_ = false;
  Tween claim_;
};

}  // namespace game
