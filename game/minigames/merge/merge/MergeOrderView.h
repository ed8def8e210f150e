// The customer at the merge board: what they want, what they give, and how it is handed over.
#pragma once
#include "engine/animation/Tween.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/Layout.h"
#include "engine/ui/ListView.h"
#include "engine/ui/Text.h"
#include "engine/ui/state/StateRoot.h"
#include "game/minigames/merge/merge/MainGameController.h"
#include "game/ui/general/Sparkles.h"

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

// The same, small enough for the line.
class MergeNextRewardItem : public OrderRewardItem {};

// Somebody who stands in line: what they want, and below it what they give. A tap calls them forward, and
// hands over what lies ready.
class MergeNextOrderItem : public View {
 public:
  Part<Button> btn_call;
  Part<Image> img_customerIcon, img_check;
  Part<Layout> wantsRow;
  std::array<Part<Image>, 3> wants;
  List<MergeNextRewardItem> rewards;
  FIELDS(btn_call, img_customerIcon, img_check, wantsRow, wants, rewards)

  void Init(const OrderModel& order);
};

// A reward on its way: it shines for a second, and then flies with a trail behind it.
class MergeRewardFlyItem : public View {
 public:
  Part<Image> image;
  Part<Text> numberText;
  Part<Sparkles> effectStar;
  FIELDS(image, numberText, effectStar)

  // The flying reward is gone when it arrives.
  Tween PlayFlyAni(OrderModel::Reward reward, const Vec3& from, const Vec3& to);
};

class MergeOrderView : public View {
 public:
  Part<Image> img_customerIcon, img_check;
  List<OrderNeedItem> needs;
  List<OrderRewardItem> rewards;
  Part<Button> btn_claim;
  List<MergeNextOrderItem> line;
  FIELDS(img_customerIcon, img_check, needs, rewards, btn_claim, line)

  // Where the rewards fly to.
  Ref<Object> scoreTarget, giftTarget, energyTarget;

  void Init(const OrderModel& order);
  // Nothing while an order is being handed over: it stays in sight until then.
  void Refresh();
  // Until the rewards have arrived and the next customer is there.
  bool IsThanking() const { return isPlayingAni_; }
  // Until the rewards have arrived where they are counted.
  bool IsPaying() const { return isPaying_; }
  // The customer's wish lies ready, and the button calls for a tap.
  bool CanHandIn() const { return btn_claim->object->ActiveSelf(); }

 private:
  void ShowItems();
  void OnClaimClick();
  void ToggleClaimButton(bool canClaim);
  Task<> PlayOrderClaimAni(std::stop_token stop);
  Task<> PlayCall(int order, std::stop_token stop);
  Task<> PlayNextCustomer(std::stop_token stop);
  Tween FlyPieces();
  Task<> FlyReward(int index, std::stop_token stop);
  void ShowCheck();

  OrderModel orderModel_;
  bool isPlayingAni_ = false, isPaying_ = false;
  Tween claim_;
};

}  // namespace game
