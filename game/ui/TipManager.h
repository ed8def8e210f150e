// Shows the notices of EventTipMessage.h: the toast, and the banners that slide in from the top.
#pragma once
#include "engine/anim/Tween.h"
#include "engine/core/Signal.h"
#include "engine/ui/Group.h"
#include "engine/ui/Image.h"
#include "engine/ui/Layout.h"
#include "engine/ui/Text.h"
#include "engine/ui/View.h"
#include "game/ui/EventTipMessage.h"

namespace game {

// A kind of banner.
class ComPopupBase : public View {
 public:
  // A class answers for one fixed kind: ProductHelpPopup returns TipType::ProductHelp whatever
  // data it is given.
  virtual TipType GetTipType() const = 0;
  // The signature doesn't tell what the any holds, so the caller and the banner's class must agree
  // on the type.
  virtual void InitData(const std::any& data) = 0;
};

class ProductHelpPopup : public ComPopupBase {
 public:
  Part<Image> itemIcon, fromUserIcon;
  Part<Text> itemNum, fromUserTip, fromUserName;
  FIELDS(itemIcon, fromUserIcon, itemNum, fromUserTip, fromUserName)

  TipType GetTipType() const override { return TipType::ProductHelp; }
  void InitData(const std::any& data) override;
};

class TipManager : public View {
 public:
  Part<Group> tipCanvasGroup;
  Part<Layout> layoutRect;
  Part<Text> textDescrip;
  Part<Group> achievementCanvasGroup;
  Part<Object> iconPanel;
  Part<Image> taskIcon;
  Part<Text> nameText;
  Part<Object> starParent;
  Part<Image> starPre;
  Part<ProductHelpPopup> productHelp;
  FIELDS(tipCanvasGroup, layoutRect, textDescrip, achievementCanvasGroup, iconPanel, taskIcon, nameText,
         starParent, starPre, productHelp)

  void Awake() override;

 private:
  // The time is in seconds, unlike UIModule::AnimTime, which is in milliseconds.
  void ShowTip(const Phrase& text, float holdSeconds);
  // It takes the Group alone, so banners of different make can share it.
  void SlideIn(Group& banner);

  Subscriptions subscriptions_;
  // The toast and the banner have a tween each, so starting one needn't end the other.
  Tween toast_, banner_, bob_;
};

}  // namespace game
