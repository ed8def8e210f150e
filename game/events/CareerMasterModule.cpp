/*
 * Tracks how many of each item the player has gathered and at which mastery level it stands.
 * Server records overwrite local ones, while harvests and upgrades are applied locally first, and
 * each change publishes a refresh. Only count and level are stored; what the next level needs is
 * worked out from the configuration on request.
 */
#include "game/events/CareerMasterModule.h"

#include "engine/core/EventBus.h"
#include "game/config/ConfigModule.h"
#include "game/config/records/ItemConfig.h"
#include "game/net/WebsocketClient.h"
#include "game/player/catalogue/ItemInfo.h"
#include "game/rules/MasteryRow.h"
#include "game/shell/GameManager.h"

namespace game {

void CareerMasterModule::Apply(const google::protobuf::RepeatedPtrField<ws::CareerMasterInfo>& records) {
  constexpr int kHighestLevel = 1000;
  // The server's count and level replace local guesses. A level of 0 is raised to 1, the level at
  // which an item without a record also starts.
  for (const ws::CareerMasterInfo& record : records)
    records_[record.itemid()] = {record.itemcnt(), std::clamp(record.level(), 1, kHighestLevel)};
  Publish(RefreshCareerMasterBuildStateEvent());
}

void CareerMasterModule::LocalCareerMasterDataUpdate(int itemId, int num) {
  // Items outside the three mastery types get no record.
  if (GetItemCareerMasterType(itemId) == CareerMasterType::Default) return;
  records_[itemId].count += num;
  Publish(RefreshCareerMasterBuildStateEvent());
}

void CareerMasterModule::Upgrade(int itemId) {
  if (!CheckCareerMasterInfo(itemId).IsUpgrade()) return;
  // Raised before the server answers, so a second call is measured against the need of the
  // following level.
  ++records_[itemId].level;
  WebsocketClient::SendEvent("101", ws::UpgradeCareerMasterInfoReq({.itemid = itemId}));
  Publish(RefreshCareerMasterBuildStateEvent());
}

CareerMasterType CareerMasterModule::GetItemCareerMasterType(int itemId) {
  switch (ItemInfo::GetItemTypeById(itemId)) {
    case ItemUseingType::AgriculturalPdt:
      return CareerMasterType::Planting;
    case ItemUseingType::AnimalPdt:
      return CareerMasterType::AnimalProducts;
    case ItemUseingType::FactoryPdt:
      return CareerMasterType::FactoryProducts;
    default:
      return CareerMasterType::Default;
  }
}

std::vector<int> CareerMasterModule::GetItemsOf(CareerMasterType type) {
  std::vector<int> ids;
  for (const ItemConfData& item : ItemInfo::GetCommonItems())
    if (GetItemCareerMasterType(item.id) == type) ids.push_back(item.id);
  std::ranges::sort(ids);
  return ids;
}

CareerMasterModule::Standing CareerMasterModule::CheckCareerMasterInfo(int itemId) const {
  Standing standing = records_.contains(itemId) ? records_.at(itemId) : Standing();
  const auto& rows = GameManager::ConfigModule().GetTables().careerMasterConditions.DataList();
  const int seconds = ItemInfo::GetItemBuildTimeById(itemId);
  // Looks for the row of the next level: at level 3 that is the one for 4. If there is none, the
  // item is at the top and the row for 3 supplies the need, or 0 if that is missing too.
  const CareerMasterConditionsData* row = MasteryRow(rows, standing.level + 1, seconds);
  standing.isMax = !row;
  if (!row) row = MasteryRow(rows, standing.level, seconds);
  standing.need = row ? row->count : 0;
  return standing;
}

const CareerMasterData* CareerMasterModule::GetCurLevelCareerMasterData(int itemId, int level) {
  return MasteryRow(GameManager::ConfigModule().GetTables().careerMaster.DataList(), level,
                    ItemInfo::GetSellPrice(itemId));
}

int CareerMasterModule::CountUpgrades(CareerMasterType type) const {
  // Goes through the records, so an item that has none isn't counted.
  return int(std::ranges::count_if(records_, [&](const auto& record) {
    return GetItemCareerMasterType(record.first) == type && CheckCareerMasterInfo(record.first).IsUpgrade();
  }));
}

bool CareerMasterModule::IsShowRedPoint() const {
  using enum CareerMasterType;
  return CountUpgrades(Planting) + CountUpgrades(FactoryProducts) + CountUpgrades(AnimalProducts) > 0;
}

}  // namespace game
