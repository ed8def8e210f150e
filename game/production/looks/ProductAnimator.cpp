/*
 * Answers questions about a building by its unitId, from small tables and the building's type, and
 * keeps no state. GetPen and GetAnimalStateDir both search a table, but differ when nothing
 * matches: the first falls back on a general entry, the second returns an empty text. LoadAnim
 * takes a folder such as GetAnimalStateDir gives and lists the pictures for a FramePlayer.
 */
#include "game/production/looks/ProductAnimator.h"

#include "engine/core/EnumNames.h"
#include "engine/core/Files.h"
#include "game/map/BuildDataManager.h"
#include "game/player/catalogue/ItemInfo.h"
#include "game/rules/ItemIds.h"

namespace game {
namespace {

constexpr ProductAnimator::Pen kPens[] = {{kCowPasture, "cow", "Cow"},       {kChickenCoop, "hen", "Chick"},
                                          {kSheepPasture, "sheep", "Sheep"}, {kDuckPond, "duck", "Duck"},
                                          {kPigsty, "pig", "Pig"},           {kBeeFarm, "bee", "Bee"},
                                          {kFishFarm, "fish_carp", "Farm"},  {kOtterPool, "otter", "Farm"}};
constexpr ProductAnimator::Pen kOther{0, "crate", "Farm"};

}  // namespace

bool ProductAnimator::IsAnimal(int unitId) {
  return unitId != kPlowland && BuildDataManager::GetBuildTypeByUnitId(unitId) == BuildingType::Till;
}

bool ProductAnimator::Is3DAnim(int unitId) { return unitId == kFishFarm || unitId == kOtterPool; }

bool ProductAnimator::IsFishProduct(int unitId) { return unitId == kFishFarm; }

int ProductAnimator::GetShownItem(int unitId, int productId) {
  // In a pen the first cost stands for the product; a product that costs nothing is shown as
  // itself.
  const std::vector<ItemConf>& costs = ItemInfo::GetItemCostList(productId);
  return IsAnimal(unitId) && !costs.empty() ? costs.front().id : productId;
}

const ProductAnimator::Pen& ProductAnimator::GetPen(int unitId) {
  const auto* pen = std::ranges::find(kPens, unitId, &Pen::unitId);
  return pen == std::end(kPens) ? kOther : *pen;
}

std::string ProductAnimator::GetAnimalStateDir(int unitId, AnimalState state) {
  constexpr std::pair<int, std::string_view> kFolders[] = {{kBeeFarm, "Bee"},
                                                           {kCowPasture, "Cow"},
                                                           {kChickenCoop, "Chicken"},
                                                           {kSheepPasture, "Sheep"},
                                                           {kDuckPond, "Goose"},
                                                           {kPigsty, "Pig"},
                                                           {0, "Box"}};
  // The last entry isn't a default: "Box" is found for the unitId 0 alone.
  for (const auto& [pen, folder] : kFolders) {
    if (pen == unitId) return fmt::format("Anim/{}/{}", folder, EnumName(state));
  }
  return {};
}

std::vector<std::string> ProductAnimator::LoadAnim(std::string_view folder) {
  std::vector<std::string> frames;
  // The number of frames found is also the next name to try, so the first gap ends the search:
  // with 0.png, 1.png and 3.png there, two are returned.
  for (std::string next; Files::BuiltIn(next = fmt::format("{}/{}.png", folder, frames.size()));)
    frames.push_back(next);
  return frames;
}

}  // namespace game
