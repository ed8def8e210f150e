// Bubbles that say how a building is: finished, full, ready to be emptied, or who lives in it.
#pragma once
#include <vector>

#include "engine/ui/Image.h"
#include "engine/ui/ListView.h"
#include "engine/ui/Text.h"
#include "game/home/Bubble.h"

namespace game {

// A construction, or a plot of land, whose time is over: it waits for the player.
class BubbleBuildStatePrefab : public BubblePrefabBase {
 public:
  Part<Button> onClickBtn;
  Part<Image> icon;  // the player has what it takes to finish it
  FIELDS(onClickBtn, icon)
  static constexpr std::string_view kKind = "BuildFinished";

  void Start() override { OpenClickObjectClick(*onClickBtn); }
  void SetSwitchState(bool canFinish);
};

// What a building is called, and how many live there, while the player looks at it.
class BubbleBuildShowPerfab : public BubblePrefabBase {
 public:
  Part<Text> NameAuto, PeopleAuto;
  Part<Object> people;
  FIELDS(NameAuto, PeopleAuto, people)
  static constexpr std::string_view kKind = "BuildInfoShow";
  static constexpr BubbleLayer kLayer = BubbleLayer::Finish;

  void Awake() override { closeOnClickOutside = true; }
  void Start() override;
  void OnDestroy() override;
};

// A warehouse that can be enlarged, or that is full.
class BubbleBuildCanUpgrade : public BubblePrefabBase {
 public:
  Part<Button> onClickBtn;
  Part<Object> Upgrade, StashFull;
  FIELDS(onClickBtn, Upgrade, StashFull)
  static constexpr std::string_view kKind = "BuildCanUpgrade";

  void Start() override { OpenClickObjectClick(*onClickBtn); }
  void Show(bool canUpgrade);
};

// What can be collected there.
class BubbleProductItem : public View {
 public:
  Part<Image> icon;
  FIELDS(icon)
};
class BubbleProductStatePrefab : public BubblePrefabBase {
 public:
  Part<Button> onClickBtn;
  List<BubbleProductItem> Content;
  FIELDS(onClickBtn, Content)
  static constexpr std::string_view kKind = "FactorComplete";
  static constexpr BubbleLayer kLayer = BubbleLayer::Collect;

  void Start() override { OpenClickObjectClick(*onClickBtn); }
  void InitProductData(std::vector<int> items);
};

// The trading post or the harbor can send something off.
class BubbleOrderState : public BubblePrefabBase {
 public:
  Part<Button> onClickBtn;
  FIELDS(onClickBtn)
  static constexpr std::string_view kKind = "TardingPostCanDo";

  void Start() override { OpenClickObjectClick(*onClickBtn); }
};

// An arrow that bounces over what the player looks for.
class BubbleArrow : public BubblePrefabBase {
 public:
  Part<Image> arrow;
  FIELDS(arrow)
  static constexpr std::string_view kKind = "Common";
  static constexpr BubbleLayer kLayer = BubbleLayer::Guide;

  void Awake() override { closeOnClickOutside = true; }
  void Start() override;
};

}  // namespace game
