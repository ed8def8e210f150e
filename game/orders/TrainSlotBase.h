// One crate of a ship in the harbor: the player's own, or that of whom they visit.
#pragma once
#include <array>

#include "engine/animation/Animator.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "engine/ui/View.h"
#include "engine/ui/state/StateRoot.h"
#include "game/config/records/ItemConf.h"
#include "game/orders/Orders.h"

namespace game {

enum class HarborStowageState { Default = -1, NoRequestStowage, NoRequestStowaged, RequestStowage = 3 };

class TrainSlotBase : public View {
 public:
  Part<StateRoot> look;  // Open, Enough, Loaded, Helped
  Part<Animator> box;    // outIdle, gointo, putinto
  Part<Button> button, mailTag;
  Part<Image> itemIcon, rewardIcon, avatarIcon;
  std::array<Part<Image>, 5> unitIcons;  // one for each piece that it takes, as far as they go
  Part<Text> numberText, rewardText, personNameText;
  Part<Object> requestTag;
  FIELDS(look, box, button, mailTag, itemIcon, rewardIcon, avatarIcon, unitIcons, numberText, rewardText,
         personNameText, requestTag)

  // The player has loaded it, or thanked whoever did.
  Signal<> onFilled;

  void SetSlotData(const ws::UserOrderInfo& ship, int index);
  // It has its goods, and looks as before until ShowLoaded lets them fall in and closes it over them.
  void Load() { slot_.set_state(int(OrderCommonState::Product)); }
  void ShowLoaded();

  // What loading it brings: experience, as long as there are levels to reach.
  virtual int GetExeNumber() const { return placeReward_.num; }
  int RewardId() const { return placeReward_.id; }
  virtual void OnStowageClick() {}
  // Friends have been asked to load it.
  virtual void DealWithAskHelpUpdateLocalData() {}

 protected:
  // The player may load it.
  virtual bool IsOffered() const { return false; }
  virtual void OnClickItem();
  virtual void ShowSlotInfo();

  int64_t orderId_ = 0;
  int indexSlot_ = 0;
  ItemConf placeReward_;
  ws::OrderSlotInfo slot_;

 private:
  void TaskJumpArrow();
};

class TrainSlotSelf : public TrainSlotBase {
 public:
  void OnStowageClick() override;
  void DealWithAskHelpUpdateLocalData() override;

 private:
  bool IsOffered() const override { return !IsFilled(StateOf(slot_)); }
  void OnClickItem() override;
  void ShowSlotInfo() override;
  void SendTrainSlot();
  void OnThankfulMail();
};

class TrainSlotOther : public TrainSlotBase {
 public:
  void OnStowageClick() override;

 private:
  bool IsOffered() const override { return StateOf(slot_) == OrderCommonState::RequestedHelp; }
};

}  // namespace game
