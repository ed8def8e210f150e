// The home screen: a button for each feature that is open to the player. Its bars are in ResourceBars.h.
#pragma once
#include "engine/anim/Tween.h"
#include "engine/core/Signal.h"
#include "engine/ui/Button.h"
#include "engine/ui/View.h"
#include "game/trade/OrderManager.h"
#include "game/ui/RedPointUI.h"

namespace game {

class PlayerUI : public View {
 public:
  // The edges of the screen that the buttons lie at; each moves out by itself.
  Part<Object> leftSide, rightSide, bottomSide;

  Part<Button> craftBtn, editBtn, tradingBtn, harborBtn, taskButton, friendBtn, chatBtn, newShopBtn,
      goldenPassBtn, npcBtn, activityBtn, rankingBtn, mailBtn, settingBtn;
  Part<RedPointUI> craftBtnRedPoint, friendBtnRedPoint, tradingMarking, harborMarking;
  FIELDS(leftSide, rightSide, bottomSide, craftBtn, editBtn, tradingBtn, harborBtn, taskButton, friendBtn,
         chatBtn, newShopBtn, goldenPassBtn, npcBtn, activityBtn, rankingBtn, mailBtn, settingBtn,
         craftBtnRedPoint, friendBtnRedPoint, tradingMarking, harborMarking)

  void Awake() override;

  // Shows the buttons of what is open at the player's level.
  void RefreshLevelUnLock();
  void SetFriendRedPoint(bool on) { friendBtnRedPoint->SetRedPointVisible(on); }
  // Something can be sent off there.
  void SetOrderMarking(OrderType type, bool on);
  // Makes room for something else, and comes back.
  void SetOut(bool out);

 private:
  void OnClickEditBtn();
  void RefreshRedPoint();

  bool isOut_ = false;
  Subscriptions subscriptions_;
};

}  // namespace game
