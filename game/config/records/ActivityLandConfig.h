// "activity_land_config": the islands of the expedition, what stands there and who talks.
#pragma once
#include "game/config/records/ConfigEnums.h"
#include "game/config/records/ConfigRows.h"

namespace game {

struct IslandGoodsData {
  int goodId = 0;
  IslandGoodsType type = IslandGoodsType::Common;
  std::string key;     // model, and text of the title; when empty, the building's name is the title
  std::string desKey;  // text of the description
  int needEnergy = 0;
  int time = 0;
  int rewardItemId = 0;
  int buildingId = 0;
  std::vector<ItemConf> rewards, costs;
  // So many times it gives its rewards when the player works with that multiple. What takes no power gives
  // them once.
  int Times(int multiple) const { return needEnergy > 0 ? multiple : 1; }
  FIELDS(goodId, type, key, desKey, needEnergy, time, rewardItemId, buildingId, rewards, costs)
};

struct IslandLayoutConfData {
  int islandId = 0;
  int id = 0;
  int goodId = 0;
  int areaId = 0;              // must be unlocked first
  std::vector<int> beforeIds;  // places that must be finished first
  int unlockArea = 0;          // by finishing this one
  std::vector<int> pos;        // x, y, z; with any other count nothing stands here
  int conversationId = 0;
  FIELDS(islandId, id, goodId, areaId, beforeIds, unlockArea, pos, conversationId)
};
struct IsLandTaskConfData {
  int taskId = 0;
  std::vector<ItemConf> obtainItem;
  int unlockItem = 0;  // the place it is about
  std::string taskTitle, taskDesc;
  FIELDS(taskId, obtainItem, unlockItem, taskTitle, taskDesc)
};
struct IsLandAreaConfData {
  int areaId = 0;         // 0 has no cloud
  std::string size, pos;  // see ParseCell
  FIELDS(areaId, size, pos)
};
struct IslandConfData {
  int islandId = 0;
  std::vector<IslandLayoutConfData> layout;
  std::vector<IsLandTaskConfData> tasks;
  std::vector<IsLandAreaConfData> areas;
  RowIndex<IslandLayoutConfData> layoutDic;
  RowIndex<IsLandAreaConfData> areaDic;
  FIELDS(islandId, layout, tasks, areas)
  void Init() {
    layoutDic.Build(layout, &IslandLayoutConfData::id);
    areaDic.Build(areas, &IsLandAreaConfData::areaId);
  }
};

struct IslandConversationData {
  int npcId = 0;
  int conversationId = 0;
  std::string key;  // text
  int type = 0;
  std::vector<int> nextList;
  int isStart = 0;
  FIELDS(npcId, conversationId, key, type, nextList, isStart)
};

struct ActivityLandConfig {
  std::vector<IslandGoodsData> islandGoods;
  std::map<int, IslandConfData> islandInfo;
  std::vector<IslandConversationData> isLandConversation;
  FIELDS(islandGoods, islandInfo, isLandConversation)
  void Init() {
    for (auto& [id, island] : islandInfo) island.Init();
  }
};

}  // namespace game
