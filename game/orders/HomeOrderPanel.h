// Up to three orders as small cards on the home screen. A tap delivers one, or shows what is missing.
#pragma once
#include <map>

#include "engine/animation/Animator.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "engine/ui/View.h"
#include "engine/ui/state/StateRoot.h"
#include "game/orders/Orders.h"
#include "game/ui/general/Sparkles.h"
#include "game/ui/widgets/RingProcess.h"

namespace game {

class HomeOrderItem : public View {
 public:
  // A task's arrow that stands still, on anything.
  static void AddArrow(Object& target);
  static void DestroyArrow(Object& target);

  Part<StateRoot> look;   // Empty, EnoughAnim
  Part<StateRoot> kinds;  // One, Two
  Part<Object> animNode, purse, sent;
  Part<Button> button;
  Part<Image> oneIcon, towItemIcon1, towItemIcon2;
  Part<RingProcess> ringProcess;
  Part<Text> oneCount, towItemCount1, towItemCount2;  // how many pieces
  Part<Text> coinCountText;
  Part<Sparkles> downVfx;
  FIELDS(look, kinds, animNode, purse, sent, button, oneIcon, towItemIcon1, towItemIcon2, ringProcess,
         oneCount, towItemCount1, towItemCount2, coinCountText, downVfx)

  void Update() override;
  void SetData(const ws::UserOrderInfo& order);
  void SlideIn();
  // It shrinks away at once, and for a moment a tick in its place tells those who aren't sure that they have
  // sent it. So long the place takes their taps, and the next order comes there. If there is none, those
  // beside it close up.
  void DestroyAnim();
  // Points at it when a tutorial is about such a card. False when none is.
  bool TriggerGuide();

  // It has left, and its place waits for the next.
  bool IsEmpty() const { return phase_ == Phase::Empty; }

 private:
  void OnClickBubble();
  void CloseUp();

  // Once it has left, its place shows the tick, is free for the next one, and closes up.
  enum class Phase { Here, Ticked, Empty, Closing };

  int64_t orderId_ = 0;
  Phase phase_ = Phase::Here;
};

class HomeOrderPanel : public View {
 public:
  // Those of the player's orders that belong here now.
  static OrderList ActiveOrders();

  void Awake() override;
  void OnEnable() override { isStale_ = true; }
  void Update() override;

 private:
  void RefreshItemList();
  // That a card has left.
  Object* EmptyPlace() const;
  void EndWhatWasRead();

  std::map<int64_t, Ref<HomeOrderItem>> cards_;  // by their orders
  std::map<int, float> read_;                    // for how many seconds, by the lessons on cards
  int lesson_ = 0;  // that was on in the last frame: the cards may have to wait with theirs
  bool isStale_ = true;
};

}  // namespace game
