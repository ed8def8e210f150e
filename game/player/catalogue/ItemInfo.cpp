/*
 * Answers what items cost, yield, sell for and are called, and puts together their titles and
 * descriptions. The numbers and lists go back to GetItemConfById, whose null for an unknown id the
 * getters turn into 0, an empty list or Default. GetItemInfoByUnitId sorts ids by kind and hands
 * them to the helpers for products, buildings, buffs and the rest. Some texts depend on the
 * player's level, stock, buildings or season pass, so they are made anew at each call and are out
 * of date once those change.
 */
#include "game/player/catalogue/ItemInfo.h"

#include "engine/core/Run.h"
#include "game/config/ConfigModule.h"
#include "game/config/language/LanguageHelper.h"
#include "game/config/records/IdNameDic.h"
#include "game/events/GoldenPassModule.h"
#include "game/map/BuildDataManager.h"
#include "game/map/UserResourceManager.h"
#include "game/player/NewPlayerData.h"
#include "game/player/catalogue/BuildingInfo.h"
#include "game/player/catalogue/ItemSources.h"
#include "game/player/level/LevelInfo.h"
#include "game/rules/Pace.h"
#include "game/shell/GameManager.h"
#include "game/social/friends/Intimacy.h"

namespace game {

namespace {

using Texts = ItemInfo::Texts;

// The pointer is followed without a check, so the configuration has to be loaded before anything
// here is called.
const ItemConfig& ItemCatalogue() { return *GameManager::ConfigModule().newConfigTable.itemConfigData; }

// The pointer to a member says which list is wanted, so that the getters share one treatment of
// unknown items.
const std::vector<ItemConf>& ListOf(int itemId, std::vector<ItemConf> ItemConfData::*list) {
  // Static because it is returned by reference: a local list would be gone before the caller could
  // read it.
  static const std::vector<ItemConf> none;
  const ItemConfData* item = ItemInfo::GetItemConfById(itemId);
  return item ? item->*list : none;
}

// The text of a key that ends in the id.
Phrase TextOfId(std::string_view key, int id) { return LanguageHelper::Text(fmt::format("{}{}", key, id)); }

// Of money, scores and all else that stands in no list of goods or buildings.
Texts TextsOfId(int itemId) {
  // Puts the amount that the player has at this moment into the text.
  const auto useOf = [itemId](const char* key) {
    return LanguageHelper::Format(key, GameManager::PlayerData().GetItemNum(itemId));
  };
  // The translated name serves as the title and is also inserted into a description that both
  // currencies share.
  const auto npcCurrency = [](const char* name) {
    return Texts{LanguageHelper::Text(name),
                 LanguageHelper::Format("Npc_currency_desc", LanguageHelper::Text(name))};
  };
  switch (itemId) {
    case kCoinKey:
      return {LanguageHelper::Text("recharge_resource_coin"), useOf("use_of_coins")};
    case kDiamondKey:
      return {LanguageHelper::Text("recharge_resource_gem"), useOf("use_of_gems")};
    case kExpKey:
      // At the highest level the usual description gives way to a text of its own.
      return {TextOfId("ItemInfoTitle_", itemId), GameManager::PlayerData().Level() < LevelInfo::GetMaxLevel()
                                                      ? TextOfId("ItemInfoDesc_", itemId)
                                                      : LanguageHelper::Text("experience_at_top")};
    case kNpcCardKey:
      return {LanguageHelper::Text("npc_fragments"), LanguageHelper::Text("Npc_fragment_acquisition")};
    case kNpcCurrency1Key:
      return npcCurrency("NpcCurrency1");
    case kNpcCurrency2Key:
      return npcCurrency("NpcCurrency2");
    case kMaterialCoinKey:
      return {LanguageHelper::Text("MaterialCoinKey"), LanguageHelper::Text("NMaterialCoinKey_desc")};
    default:
      // Both keys end in the id: 7 would ask for "ItemInfoTitle_7" and "ItemInfoDesc_7". A new id
      // that gets here needs texts under such keys.
      return {TextOfId("ItemInfoTitle_", itemId), TextOfId("ItemInfoDesc_", itemId)};
  }
}

Phrase ProductDescription(int itemId, ShowItemInfoType infoType) {
  // Only Usage is told apart here; Element and Source lead to the same text.
  const bool usage = infoType == ShowItemInfoType::Usage;
  const auto producedBy = [itemId]() -> Phrase {
    const std::vector<int>& sources = Run::Get<ItemSources>().GetItemSourceIds(itemId);
    // An item without a maker has no description. Where there are several makers, only the first
    // is named.
    if (sources.empty()) return "";
    return LanguageHelper::Format("produceby",
                                  LanguageHelper::Text(BuildingInfo::GetBuildNameById(sources[0])));
  };
  const auto collected = [itemId] {
    return LanguageHelper::Format("Collection_Item", LanguageHelper::Text(ItemInfo::GetItemNameById(itemId)));
  };
  switch (ItemInfo::GetItemTypeById(itemId)) {
    case ItemUseingType::AgriculturalPdt:
    case ItemUseingType::AnimalPdt:
    case ItemUseingType::FactoryPdt:
      return producedBy();
    case ItemUseingType::BuildingPdt:
      return LanguageHelper::Text(usage ? "bubble_item_construction" : "bubble_item_harbor");
    case ItemUseingType::WarehouseUpgradesPdt:
      return LanguageHelper::Text(usage ? "bubble_item_barn" : "bubble_item_harbor");
    case ItemUseingType::GraphicLockMaterial:
      return LanguageHelper::Text(usage ? "bubble_item_expanding" : "bubble_item_harbor");
    case ItemUseingType::FisheryPdt:
      return usage ? producedBy() : collected();
    case ItemUseingType::IsLand:
      return usage ? "" : collected();
    case ItemUseingType::Collect:
      return collected();
    case ItemUseingType::DecorativeMaterial:
      // The row can be used without a check: an unknown item has the type Default and doesn't get
      // to this case.
      return usage ? TextOfId("ItemSpecialTypeDesc_", ItemInfo::GetItemConfById(itemId)->itemSpecialType)
                   : "";
    default:
      return "";
  }
}

Phrase BuildingDescription(int unitId) {
  const BuildingConfData* building = BuildingInfo::GetBuildConfById(unitId);
  if (!building) return "";
  switch (building->buildingType) {
    case BuildingType::Tenement:
    case BuildingType::Community: {
      // For homes the whole description is a bare number, the population that belongs to the count
      // from GetNextBuildNumOrMax. PurposeOf puts words in its place where a number wouldn't do.
      const int next = GameManager::UserResourceManager().GetNextBuildNumOrMax(unitId);
      return std::to_string(BuildingInfo::GetBuildPopulation(unitId, next));
    }
    case BuildingType::Factory:
      // The key ends in the building's name, so renaming a building in the configuration calls for
      // a new text key too. The same holds for Till and Special below.
      return LanguageHelper::Text("bubble_fac_" + building->name);
    case BuildingType::Till:
      return LanguageHelper::Text("bubble_agr_" + building->name);
    case BuildingType::Garnish: {
      // A decoration that comes from a friendship names its giver; an empty giver means an
      // ordinary one.
      const Phrase giver = Intimacy::GiverOf(unitId);
      return giver.empty() ? LanguageHelper::Text("bubble_decorative")
                           : LanguageHelper::Format("bubble_from_friendship", giver);
    }
    case BuildingType::Special:
      return LanguageHelper::Text("bubble_sp_" + building->name);
    case BuildingType::Plant:
      return LanguageHelper::Text("bubble_crop");
    default:
      return "";
  }
}

}  // namespace

const ItemConfData* ItemInfo::GetItemConfById(int itemId) { return ItemCatalogue().GetOrDefault(itemId); }
const std::vector<ItemConfData>& ItemInfo::GetCommonItems() {
  return ItemCatalogue().productConfig.detailList;
}
const ChestItem* ItemInfo::GetChestConfById(int chestId) {
  return FindRow(ItemCatalogue().chestConfig.chestList, &ChestItem::chestId, chestId);
}

ItemUseingType ItemInfo::GetItemTypeById(int itemId) {
  const ItemConfData* item = GetItemConfById(itemId);
  // Default sends unknown items to the default branch of the switches over this type.
  return item ? item->type : ItemUseingType::Default;
}
int ItemInfo::GetItemBuildTimeById(int itemId) {
  const ItemConfData* item = GetItemConfById(itemId);
  return item ? item->buildTime : 0;
}
bool ItemInfo::TakesANight(int itemId) { return GetItemBuildTimeById(itemId) >= kForTheNight; }
int ItemInfo::GetItemStealTime(int itemId) {
  const ItemConfData* item = GetItemConfById(itemId);
  return item ? item->stealTime : 0;
}
const std::vector<ItemConf>& ItemInfo::GetItemCostList(int itemId) {
  return ListOf(itemId, &ItemConfData::costList);
}
// Gives the caller a list of its own, unlike the getters around it, which return references.
std::vector<ItemConf> ItemInfo::MadeOf(int itemId) {
  const ItemConfData* item = GetItemConfById(itemId);
  return item ? item->MadeOf() : std::vector<ItemConf>();
}
const std::vector<ItemConf>& ItemInfo::GetItemSellList(int itemId) {
  return ListOf(itemId, &ItemConfData::sellList);
}
const std::vector<ItemConf>& ItemInfo::GetItemRewardList(int itemId) {
  return ListOf(itemId, &ItemConfData::collectRewards);
}
const std::vector<ItemConf>& ItemInfo::GetItemLeagueScore(int itemId) {
  return ListOf(itemId, &ItemConfData::leagueMatchRewards);
}
int ItemInfo::GetSellPrice(int itemId) {
  // A coin is worth itself, so that lists which mix coins and goods can be added up by price
  // alone.
  if (itemId == kCoinKey) return 1;
  // Only the coins in the sell list count: an item that sells for something else has the price 0.
  const ItemConf* coins = FindRow(GetItemSellList(itemId), &ItemConf::id, kCoinKey);
  return coins ? coins->num : 0;
}

// Goes from the fixed names to the catalogue, then to cards and chests, and ends with a name made
// from the id, such as "Props_12". The first match wins, so a currency keeps its fixed name even
// if it has a row in the catalogue.
std::string ItemInfo::GetItemNameById(int itemId) {
  switch (itemId) {
    case 0:
      return "";
    case kCoinKey:
      return "coin";
    case kDiamondKey:
      return "gem";
    case kCrystalKey:
      return "crystal";
    case kNpcCurrency1Key:
      return "NpcCurrency1";
    case kNpcCurrency2Key:
      return "NpcCurrency2";
  }
  if (const ItemConfData* item = GetItemConfById(itemId)) return item->name;
  if (TypeOfItem(itemId) == ItemType::IsLandCard) return CardConfig{.id = itemId}.Name();
  std::string name;
  // The call fills in the name and returns whether there is one, so the name is read only after it
  // succeeds.
  return IdNameDic::GenerateChestIdNameDic(itemId, name) ? name : fmt::format("Props_{}", itemId);
}

Texts ItemInfo::GetItemInfoByUnitId(int unitId, ShowItemInfoType infoType) {
  switch (TypeOfItem(unitId)) {
    case ItemType::Population:
      // Population has neither title nor description, so callers must cope with both being empty.
      return {};
    case ItemType::Build:
      return {LanguageHelper::Text(BuildingInfo::GetBuildNameById(unitId)), BuildingDescription(unitId)};
    case ItemType::Product:
    case ItemType::IsLand:
      return {LanguageHelper::Text(GetItemNameById(unitId)), ProductDescription(unitId, infoType)};
    case ItemType::IsLandCard:
      return {LanguageHelper::Text(GetItemNameById(unitId)), {}};
    case ItemType::Buff:
      return {GetBuffTitleInfo(unitId), GetBuffInfo(unitId)};
    case ItemType::TreasureChest:
      return {TextOfId("TreasureChestName", unitId), TextOfId("TreasureChestDesc", unitId)};
    default:
      // Money and scores end up here, as does each kind without a case above.
      return TextsOfId(unitId);
  }
}

Phrase ItemInfo::PurposeOf(int unitId) {
  using enum BuildingType;
  const BuildingType type = BuildDataManager::GetBuildTypeByUnitId(unitId);
  // Homes are caught before the general texts, since their description is only a number.
  return type == Tenement || type == Community ? LanguageHelper::Text("people_purpose")
                                               : GetItemInfoByUnitId(unitId).description;
}

// Returns a copy because the substitute is made on the spot: an unknown 12 gets "desc_12",
// "key_12" and "unlockKey_12". The result doesn't tell whether the buff is known; IsBuffUnitId
// does.
BuffConfData ItemInfo::GetBuffConfById(int buffId) {
  if (const BuffConfData* buff = ItemCatalogue().buffConfDataDic.Find(buffId)) return *buff;
  return {0, fmt::format("desc_{}", buffId), fmt::format("key_{}", buffId),
          fmt::format("unlockKey_{}", buffId)};
}
bool ItemInfo::IsBuffUnitId(int unitId) { return ItemCatalogue().buffConfDataDic.Find(unitId); }
Phrase ItemInfo::GetBuffTitleInfo(int buffId) {
  return LanguageHelper::Text(GetBuffConfById(buffId).key + "_title");
}

Phrase ItemInfo::GetBuffInfo(int buffId) {
  const GoldenPassModule& pass = GameManager::GoldenPassModule();
  const BuffConfData buff = GetBuffConfById(buffId);
  // INT32_MAX as the next value stands for there being no higher level.
  const bool isHighest = pass.GetNextLevelBuffValue(buffId) == INT32_MAX;
  // The text with the value is only for owners of the pass whose buff can't rise further; all
  // others get the general one.
  return pass.isBuy && isHighest ? LanguageHelper::Format(buff.unlockKey, pass.GetBuffValue(buffId))
                                 : LanguageHelper::Text(buff.key);
}
// Has three answers: a general text without the pass, the current value once the buff works, and
// otherwise the level at which it starts.
Phrase ItemInfo::GetBuffItemInfo(int buffId) {
  const GoldenPassModule& pass = GameManager::GoldenPassModule();
  if (!pass.isBuy) return LanguageHelper::Text("bp_perks_description");
  // A value of 0 means that the buff hasn't begun yet.
  if (const int value = pass.GetBuffValue(buffId)) {
    return LanguageHelper::Format(GetBuffConfById(buffId).unlockKey, value);
  }
  return LanguageHelper::Format("bp_buff_unlock_stage", pass.GetBuffUnLockLevel(buffId));
}

std::string ItemInfo::GetItemCount(int number) {
  // Negative numbers take this way out too and are written in full.
  if (number < 1000) return std::to_string(number);
  // Rounds to tenths of a thousand, halves upwards: 1250 gives 12 + 1 = 13 and so "1.3K", while
  // 1249 stays at "1.2K". With 1960 the tenths become 20, which is written "2K" without a decimal.
  // There is no larger unit, so a million is "1000K".
  const int tenths = number / 100 + (number % 100 >= 50);
  return tenths % 10 ? fmt::format("{}.{}K", tenths / 10, tenths % 10) : fmt::format("{}K", tenths / 10);
}

}  // namespace game
