// The customer at the merge board: what they want, what they give, and how it is handed over.
#pragma once
#include "engine/animation/Tween.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/Layout.h"
#include "engine/ui/ListView.h"
#include "engine/ui/Slider.h"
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
class MergeNextRewardItem : public OrderRewardItem {
 public:
  void Init(OrderModel::Reward reward);
};

// Somebody who stands in line: what they want, and below it what they give. A tap hands over what lies ready,
// or calls them forward.
class MergeNextOrderItem : public View {
 public:
  Part<Button> btn_call;
  Part<Image> img_customerIcon, img_check, img_great;
  Part<Slider> sld_great;  // how much of a great wish lies there, be it in lesser things
  Part<Layout> wantsRow;
  std::array<Part<Image>, 3> wants;
  List<MergeNextRewardItem> rewards;
  FIELDS(btn_call, img_customerIcon, img_check, img_great, sld_great, wantsRow, wants, rewards)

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

// The rules have done everything before anything flies, so no tap has to wait for what does.
class MergeOrderView : public View {
 public:
  Part<Object> first;  // all that belongs to the one at the table
  Part<Image> img_customerIcon, img_check;
  List<OrderNeedItem> needs;
  List<OrderRewardItem> rewards;
  Part<Button> btn_serve;  // the whole customer takes what is ready
  Part<Object> handIn;     // says so: a button that had just come would lose the first tap
  List<MergeNextOrderItem> line;
  FIELDS(first, btn_serve, img_customerIcon, img_check, needs, rewards, handIn, line)

  // Where the rewards fly to.
  Ref<Object> scoreTarget, giftTarget, energyTarget;

  // The face of somebody in line.
  static std::string CustomerOf(int order);

  void Init(const OrderModel& order);
  // Whoever has been served stays in sight until they have thanked.
  void Refresh();
  // Until the rewards have arrived and the next customer is there.
  bool IsThanking() const { return isChanging_ || IsPaying(); }
  // Until the rewards have arrived where they are counted.
  bool IsPaying() const { return paying_ > 0; }

  using Gifts = std::vector<Ref<OrderRewardItem>>;

 private:
  void ShowLine();
  void ShowItems();
  void OnClaimClick();
  void OnLineClick(const MergeNextOrderItem& row, int order);
  void ToggleClaimButton(bool canClaim);
  // Until whoever is the first by the rules is at the table.
  Task<> PlayNextCustomer(bool isServed, std::stop_token stop);
  Task<> PlayServedInLine(Ref<MergeNextOrderItem> row, OrderModel order, std::stop_token stop);
  // Until all that they give has left their hands.
  Task<> Thank(Ref<Image> customer, Ref<Image> check, OrderModel order, Gifts gifts, std::stop_token stop);
  Task<> Pay(OrderModel order, Gifts gifts, std::stop_token stop);
  Task<> FlyReward(OrderModel::Reward reward, float wait, Ref<OrderRewardItem> from, std::stop_token stop);
  Tween FlyPieces(const Object& to);

  OrderModel orderModel_;
  bool isChanging_ = false, canClaim_ = false;
  int paying_ = 0;  // so many customers' rewards are on their way
  Tween claim_;
};

}  // namespace game
