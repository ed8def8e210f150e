// What a member gets for giving goods to the clan.
#pragma once
#include "game/config/records/ItemConf.h"
#include "game/protocol/Game.h"
#include "game/protocol/GameFwd.h"

namespace game {

inline std::vector<ItemConf> HelperReward(const ws::HelpData& terms, const std::vector<ItemConf>& worth) {
  std::vector<ItemConf> rewards;
  for (const ws::HelpReturnRwd& share : terms.helpreturnrwd())
    for (const ItemConf& value : worth)
      if (value.id == share.itemid())
        rewards.push_back({value.id, int((int64_t{value.num} * share.orderpriceper() + 99) / 100)});
  return rewards;
}

}  // namespace game
