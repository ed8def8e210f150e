// Bubbles beside chests and bars of points, for all features that have them.
//
//   CommonBaseBubble::Open<TaskChestBubble>(chest, rewards);
#pragma once
#include <vector>

#include "engine/ui/Button.h"
#include "engine/ui/Cells.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "game/config/records/ItemConf.h"
#include "game/events/LeagueMatchModule.h"
#include "game/ui/bubbles/CommonBaseBubble.h"

namespace game {

class TaskChestBubbleItem : public View {
 public:
  Part<Image> icon;
  Part<Text> countText;
  FIELDS(icon, countText)

  void InitDate(ItemConf reward);
};

// What is in a chest.
class TaskChestBubble : public CommonBaseBubble {
 public:
  static constexpr Side kUsualSide = Side::Down;

  Cells<TaskChestBubbleItem> itemParent;
  FIELDS(itemParent)

  void SetBubbleData(const std::vector<ItemConf>& rewards);
};

class TaskChestBubbleRight : public TaskChestBubble {
 public:
  static constexpr Side kUsualSide = Side::Right;
};

class TaskChestBubbleUp : public TaskChestBubble {
 public:
  static constexpr Side kUsualSide = Side::Up;
};

// Of the merge game, whose chests are at the top.
class MergeChestBubble : public TaskChestBubble {};

// The same, with the way to the league's points.
class TaskChestBubbleLeague : public TaskChestBubble {
 public:
  static constexpr Side kUsualSide = Side::Left;

  Part<Text> leagueText;
  Part<Button> goButton;
  FIELDS_OF(TaskChestBubble, leagueText, goButton)
  LeagueMatchType league = LeagueMatchType::Order;

  void SetBubbleData(const std::vector<ItemConf>& rewards, LeagueMatchType type);

 private:
  void JumpToLeague();
};

// A few words.
class TaskTipsChestBubble : public CommonBaseBubble {
 public:
  static constexpr Side kUsualSide = Side::Down;

  Part<Text> tipText;
  FIELDS(tipText)

  void SetBubbleData(Phrase tip) { tipText->Set(std::move(tip)); }
};

}  // namespace game
