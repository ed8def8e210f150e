// The temporary store: goods that found no room in their warehouse. They rot there, one after another, until
// the player sells them or moves them out.
//
// While the take-out dialog is open, goods that the player has picked there are kept apart: they still rot,
// but aren't in the store.
#pragma once
#include <map>
#include <vector>

#include "game/config/records/ItemConf.h"
#include "game/protocol/GameFwd.h"
#include "game/rules/StashType.h"

namespace game {

class TemporaryStore {
 public:
  // --- What is there ---
  int GetTemporarilyItemNum(int itemId) const;
  int GetTemporarilyAllItemNum() const;
  int GetTemporarilyAllItemNumNoPor() const;  // without what has rotted
  std::vector<ItemConf> GetTemporarilyProductList() const;
  // When the next one of the item rots, in the server's time; 0 when none will.
  int64_t GetRotDeadline(int itemId) const;
  // Seconds for one of the item, as many as there are; 0 for what doesn't rot.
  int GetRotTimeById(int itemId) const;

  // --- In and out ---
  void AddTemporarilyItems(const std::vector<ItemConf>& items);
  // False, with nothing taken, when there are fewer.
  bool RemoveTemporarilyItem(ItemConf item);

  // --- Picked ---
  // Moves one between the store and what is picked. False when there is none.
  bool Pick(int itemId);
  bool PutBack(int itemId);
  void PutAllBack();
  int GetTemporarilyCacheStashNum(int itemId) const;
  std::vector<ItemConf> GetCacheTemporarilyProductList() const;
  void ClearTemporarilyCacheStashDataDic();  // they have left

  // --- The server's word ---
  void SetTmpData(const Repeated<ws::CommonItemInfo>& all);
  // Only of the items in the list.
  void SetTmpDataChang(const Repeated<ws::CommonItemInfo>& changes);

  // Lets rot what is due. Once a frame.
  void TemporarilyUpdate();
  // The first item that rots within half an hour; 0 when none does.
  int GetNeedTip() const;
  // Shows over the building that something has rotted or is about to.
  void CreateTmpBubble();

 protected:
  void Clear() { goods_.clear(); }

 private:
  struct Goods {
    int num = 0;
    int picked = 0;
    int64_t rotsAt = 0;  // 0: never
  };
  const Goods& Find(int itemId) const;
  std::vector<ItemConf> List(int Goods::*num) const;
  // Forgets the kinds that are gone, with their deadlines, and tells everybody.
  void Changed();

  std::map<int, Goods> goods_;  // by item
  int tip_ = 0;                 // GetNeedTip when the bubble was made
};

}  // namespace game
