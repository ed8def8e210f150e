// The trading post's board: the cards of the orders on the left, the chosen one on the right. On a friend's
// island it shows theirs, to help with.
#pragma once
#include "engine/animation/Animator.h"
#include "engine/ui/ListView.h"
#include "game/items/OrderClaim.h"
#include "game/orders/OrderCell.h"
#include "game/orders/OrderCountdown.h"
#include "game/ui/Dialog.h"
#include "game/ui/general/AnimatedButton.h"

namespace game {

struct PlaneDialogContent {
  OrderPanelType panelType = OrderPanelType::Self;
  int64_t orderId = 0;  // as if the player had picked it; 0: the one that calls for them
};

class PlaneDialog : public UI::DialogWith<PlaneDialogContent> {
 public:
  static void ShowDialog(OrderPanelType page, int64_t orderId = 0) { UI::Show<PlaneDialog>({page, orderId}); }
  static std::string_view PrePlanePath() { return "plane"; }
  // The tutorial has moved on, and the open board follows.
  static void GuideRefreshSelfOrder();

  Part<Animator> airplane;
  List<OrderCell> orderContent;
  Part<StateRoot> page;     // as OrderPanelType
  Part<StateRoot> details;  // Goods, Waiting, Tip
  Part<Object> sheet;       // that they are written on
  List<OrderCellItem> orderInfoContent;
  Part<Text> coinText, expText, isLandPowerText, leagueScoreText, extraText;
  Part<Text> customerText, orderTipText, meritText;
  Part<Object> expObj, isLandPowerObj, leagueScoreObj, extraObj, buffPlane;
  Part<Button> coinIcon, expIcon, powerIcon, leagueScoreIcon, extraIcon;  // a tap tells what they are for
  Part<Button> meritBtn;                                                  // and this which orders pay more
  Part<OrderCountdown> orderChange;
  Part<Button> sendSelfOrderBtn;
  Part<Button> sendSelfOrderBtnGray, helpOtherBtn;
  Part<CountdownText> sendSelfOrderBtnGrayText;
  Part<Object> askForHelp;  // the button, and what it means
  Part<AnimatedButton> askForHelpBtn, refreshOrderBtn;
  Part<OrderClaim> claim;
  Part<AnimatedButton> promiseBtn;  // of a guest who lacks some of the goods
  FIELDS(airplane, orderContent, page, details, sheet, orderInfoContent, coinText, expText, isLandPowerText,
         leagueScoreText, extraText, customerText, coinIcon, expIcon, powerIcon, leagueScoreIcon, extraIcon,
         orderTipText, meritBtn, meritText, expObj, isLandPowerObj, leagueScoreObj, extraObj, buffPlane,
         orderChange, sendSelfOrderBtn, sendSelfOrderBtnGray, refreshOrderBtn, helpOtherBtn,
         sendSelfOrderBtnGrayText, askForHelp, askForHelpBtn, claim, promiseBtn)

  void Awake() override;
  void ShowStart() override;
  // Reads the orders anew, and chooses one.
  void Refresh() override;
  void RefreshIfOutdated();
  void Update() override;
  const std::vector<ws::UserOrderInfo>& Orders() const { return productList_; }

 private:
  bool IsOwn() const { return dialogContext.panelType == OrderPanelType::Self; }
  // In the order of their cards.
  std::vector<ws::UserOrderInfo> OrdersNow() const;
  // Null on an empty board.
  const ws::UserOrderInfo* Chosen() const;
  // That order as long as there is something to do for it, then the one that comes in its place, or else one
  // that calls for the player; 0 on an empty board.
  int64_t NextAfter(int64_t chosen) const;
  // An order has been sent, and the next one may be on its way.
  bool AwaitsNext() const;
  void Choose(int64_t orderId);
  // Null while it is out of view.
  OrderCell* CardOf(int64_t orderId) const;
  // What that other order wants as well as the chosen one, and there isn't enough of for both.
  std::set<int> ContestedBy(const ws::UserOrderInfo& other) const;

  void SizeCards();
  void ShowCards();
  // The goods of the chosen order hop into the plane. Then that takes off, and the order's card pays.
  void LoadPlane(Object& payer);
  void PointAtHelped() const;
  void ShowDetails();
  void ShowTip(std::string_view key);
  void ShowOrder(const ws::UserOrderInfo& order);
  void ShowGoods(const ws::UserOrderInfo& order);
  void ShowRewards(const ws::UserOrderInfo& order);
  void ShowSendButton();
  void ShowAskButton(const ws::UserOrderInfo& order);

  void Pick(int64_t orderId);  // by hand
  void OnClickOrderCell(int64_t orderId);
  void OnClickSendOrderBtn();
  void SendOrder(int64_t orderId, const std::vector<ItemConf>& bought);
  void AskHelp();
  void SendMailTagForFriend();
  void OnClickOrderChangeBtn();
  void Discard();
  void OnClickHelpOrderBtn();

  std::vector<ws::UserOrderInfo> productList_;
  int64_t chosen_ = 0;                // whose card is picked
  int64_t marked_ = 0;                // of the card whose order the sheet still shows
  double planeLeaves_ = 0;            // with the goods of the last one that was sent
  Vec2 boardSize_{0}, goodsSize_{0};  // as the template has them
  std::ptrdiff_t waiting_ = 0;        // how many are yet to come
};

}  // namespace game
