// What is in a chest, in a bubble beside it.
#pragma once
#include <vector>

#include "game/config/records/ItemConf.h"
#include "game/events/LeagueMatchModule.h"
#include "game/ui/bubbles/CommonInfoBubble.h"

namespace game {

// Pending: lists the rewards in words.
class TaskChestBubble : public CommonInfoBubble {
 public:
  void SetBubbleData(const std::vector<ItemConf>& rewards);
};

// Pending: the same, without its way to the league.
class TaskChestBubbleLeague : public TaskChestBubble {
 public:
  void SetBubbleData(const std::vector<ItemConf>& rewards, LeagueMatchType type) {
    league = type;
    TaskChestBubble::SetBubbleData(rewards);
  }
  LeagueMatchType league = LeagueMatchType::Order;
};

}  // namespace game
