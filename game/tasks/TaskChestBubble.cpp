#include "game/tasks/TaskChestBubble.h"

#include "game/player/catalogue/ItemInfo.h"

namespace game {

VIEW(TaskChestBubble, View, "Info/TaskChestBubble")
VIEW(TaskChestBubbleLeague, View, "Info/TaskChestBubbleLeague")

void TaskChestBubble::SetBubbleData(const std::vector<ItemConf>& rewards) {
  Phrase lines;
  for (const auto [id, count] : rewards)
    lines = lines + (lines.empty() ? "" : "\n") + ItemInfo::GetNameByUnitId(id) + fmt::format(" x{}", count);
  CommonInfoBubble::SetBubbleData({.Des = lines});
}

}  // namespace game
