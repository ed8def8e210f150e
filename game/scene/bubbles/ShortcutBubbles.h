// Bubbles that say that something waits for the player in a building. A tap on one is a tap on the building,
// but for those that show what can be done at once: these do it, and nothing opens.
//
// A new bubble is a class and a template, as WorldTradeBubble; BubbleModule::Create shows it. It needs no
// Update: its canvas moves it when something has moved. Which gives way to which, says BubbleLayer. What a
// feature's building says whenever there is something ready, is a BuildingSign.
#pragma once
#include <functional>
#include <vector>

#include "engine/ui/Group.h"
#include "engine/ui/Image.h"
#include "engine/ui/ListView.h"
#include "engine/ui/Text.h"
#include "game/scene/bubbles/Bubble.h"

namespace game {

class ShortcutBubble : public BubblePrefabBase {
 public:
  Part<Button> onClickBtn;
  FIELDS_OF(BubblePrefabBase, onClickBtn)

 protected:
  explicit ShortcutBubble(BubbleManner manner) : BubblePrefabBase(manner) {}
  void Begin() override { OpenClickObjectClick(*onClickBtn); }
};

// A construction, a plot of land or an area whose time is over.
class BubbleBuildStatePrefab : public ShortcutBubble {
 public:
  // Both while the player has what it takes to finish it.
  Part<Image> icon;
  Part<Group> flash;
  Part<Image> buildIcon;
  FIELDS_OF(ShortcutBubble, icon, flash, buildIcon)
  BubbleBuildStatePrefab() : ShortcutBubble({.kind = "BuildFinished", .layer = BubbleLayer::Finish}) {}

  void SetSwitchState(bool canFinish);
  void OnEnable() override { Animate(); }
  void OnDisable() override { Rest(); }

 protected:
  void Begin() override;

 private:
  void Animate();
  void Rest();
  void PlayGuide() const;
  // Those who want to move in, or the hammer, or the first thing that is missing: what stands there looks
  // finished already.
  std::string Picture() const;

  bool canFinish_ = false;
};

// A warehouse that can be enlarged, or that is full.
class BubbleBuildCanUpgrade : public ShortcutBubble {
 public:
  Part<Object> Upgrade, StashFull;
  FIELDS_OF(ShortcutBubble, Upgrade, StashFull)
  BubbleBuildCanUpgrade() : ShortcutBubble({.kind = "BuildCanUpgrade"}) {}

  void Show(bool canUpgrade);
};

// What can be collected there. A tap does so.
class BubbleProductItem : public View {
 public:
  Part<Image> icon;
  FIELDS(icon)
};
class BubbleProductStatePrefab : public ShortcutBubble {
 public:
  List<BubbleProductItem> Content;
  FIELDS_OF(ShortcutBubble, Content)
  BubbleProductStatePrefab() : ShortcutBubble({.kind = "FactorComplete", .layer = BubbleLayer::Collect}) {}

  // Side by side, in place of those before.
  void InitProductData(std::vector<int> items, std::function<void(Object& from)> takeIn);
};

// A feature has something ready: see BubbleModule::ShowReady.
class BubbleOrderStatePrefab : public ShortcutBubble {
 public:
  Part<Image> bubbleIcon;
  FIELDS_OF(ShortcutBubble, bubbleIcon)
  BubbleOrderStatePrefab() : ShortcutBubble({.kind = "TardingPostCanDo", .layer = BubbleLayer::Call}) {}
};

// Something of the player's was sold on the market.
class WorldTradeBubble : public ShortcutBubble {
 public:
  WorldTradeBubble() : ShortcutBubble({.kind = "WorldTradeBubble", .layer = BubbleLayer::News}) {}
};

// Something that a guest can do there for the owner of the island, such as help with an order.
class BubbleOrderHelpTip : public ShortcutBubble {
 public:
  Part<Image> icon;
  Part<Text> gain;  // for the friendship
  FIELDS_OF(ShortcutBubble, icon, gain)
  BubbleOrderHelpTip() : ShortcutBubble({.kind = "OrderHelpTip", .layer = BubbleLayer::News}) {}

  // With `act`, a tap does that instead of what a tap on the building does.
  void Show(std::string_view picture, int friendship, std::function<void()> act = nullptr);
};

struct NpcTipManner {
  int seconds = 0;  // after which it goes, or earlier with the place that the player leaves; 0: it stays
  bool closeOnClick = false;  // instead of passing the tap on to its target
};

// A few words, perhaps about an item.
class BubbleNpcTipCommon : public ShortcutBubble {
 public:
  BubbleNpcTipCommon()
      : ShortcutBubble({.kind = "NpcTipCommon", .layer = BubbleLayer::Talk, .rises = true}) {}

  Part<Image> icon;
  Part<Text> label;
  FIELDS_OF(ShortcutBubble, icon, label)

  void SetLabel(Phrase text, int itemId, NpcTipManner manner = {});

 private:
  void LeaveIn(double seconds);
};

}  // namespace game
