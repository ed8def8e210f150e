// The item catalogue: what items need, yield and are called. An item outside of it costs nothing, yields
// nothing and has the type Default.
#pragma once
#include <string>
#include <vector>

#include "engine/core/Phrase.h"
#include "game/config/records/ItemConfig.h"
#include "game/rules/StashType.h"

namespace game {

// What a description tells beside the name.
enum class ShowItemInfoType { Element = 3, Source, Usage };

struct ItemInfo {
  // Null for an item outside the catalogue.
  static const ItemConfData* GetItemConfById(int itemId);
  static const std::vector<ItemConfData>& GetCommonItems();  // all goods of the home island
  static const ChestItem* GetChestConfById(int chestId);
  static ItemUseingType GetItemTypeById(int itemId);
  static int GetItemBuildTimeById(int itemId);  // seconds
  static bool TakesANight(int itemId);
  static int GetItemStealTime(int itemId);  // seconds
  static const std::vector<ItemConf>& GetItemCostList(int itemId);
  static std::vector<ItemConf> MadeOf(int itemId);  // see ItemConfData
  static const std::vector<ItemConf>& GetItemSellList(int itemId);
  static const std::vector<ItemConf>& GetItemRewardList(int itemId);
  static const std::vector<ItemConf>& GetItemLeagueScore(int itemId);
  static int GetSellPrice(int itemId);  // coins for one

  // The text key of the name, which is also what its picture is called.
  static std::string GetItemNameById(int itemId);
  // The name and a few words, in the player's language, of any item, building or buff. Both may be empty.
  struct Texts {
    Phrase title, description;
  };
  static Texts GetItemInfoByUnitId(int unitId, ShowItemInfoType infoType = ShowItemInfoType::Source);
  static Phrase GetNameByUnitId(int unitId) { return GetItemInfoByUnitId(unitId).title; }
  static Phrase PurposeOf(int unitId);  // what the player wants it for

  // --- Buffs of the season pass ---
  // With made-up keys for one that isn't known.
  static BuffConfData GetBuffConfById(int buffId);
  static bool IsBuffUnitId(int unitId);
  static Phrase GetBuffTitleInfo(int buffId);
  static Phrase GetBuffInfo(int buffId);
  // What the buff does right now, or when it begins.
  static Phrase GetBuffItemInfo(int buffId);

  // "999", "1K", "1.3K": short enough for a badge.
  static std::string GetItemCount(int number);
};

inline StashType GetItemStashType(int itemId) { return StashOf(itemId, ItemInfo::GetItemTypeById(itemId)); }

}  // namespace game
