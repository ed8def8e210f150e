// The tutorials by their ids, which the server knows too. Those from 200 on start when their situation comes;
// their names are the keys of their texts and of assets/guide_conditions_config.json.
#pragma once
#include <optional>
#include <string_view>

namespace game {

enum GuideType : int {
  GuideTypeForHarvest = 0,
  GuideTypeForSeed = 1,
  GuideTypeForBreed = 2,
  GuideTypeForBuild = 3,
  GuideTypeForProduct = 4,
  GuideTypeForTrading = 5,
  GuideTypeForOther = 6,
  GuideTypeForResidence = 7,
  GuideTypeForAgriculture = 8,
  GuideTypeForHarbor = 9,
  GuideTypeForRoad = 10,
  GuideTypeComBuildMat = 11,  // material coins
  GuideTypeUserHome = 12,     // achievements
  GuideTypeFriend = 14,
  GuideTypeGlobalTrade = 15,
  GuideTypeAdvertisement = 16,
  GuideTypeLaborUnion = 17,
  GuideTypeFriendAssistance = 18,
  GuideTypeHarvestProduct = 19,
  GuideTypeMushroom = 20,
  GuideTypeIsland = 22,
  GuideTypeStashFull = 23,
  GuideTypeTmpStashFull = 24,
  GuideTypeCollectGuide = 25,
  GuideTypeDeleteOrderGuide = 26,

  GuideTypeForDialogNew = 200,  // also: none is running
  GuideTypeForHarvestNew,
  GuideTypeForSeedNew,
  GuideTypeForBuffNew,
  GuideTypeForCowNew,
  GuideTypeForAcCowNew,  // Ac: speeding up; Com: completing; Cf: confirming
  GuideTypeForHarvestCowNew,
  GuideTypeForBuildBreadNew,
  GuideTypeForConfirmBuildBreadNew,
  GuideTypeForCompleteBuildBreadNew,
  GuideTypeForBreadNew,
  GuideTypeForAcBreadNew,
  GuideTypeForHarvestBreadNew,
  GuideTypeForTradingNew,
  GuideTypeForUpdateNameNew,
  GuideTypeForResidenceNew,
  GuideTypeForCfResidenceNew,
  GuideTypeForAcResidenceNew,
  GuideTypeForComResidenceNew,
  GuideTypeForBuildLandNew,
  GuideTypeForComBuildLandNew,
  GuideTypeForTaskNew,
  GuideTypeForHarborNew,
  GuideTypeForAcBreadBuildNew,
  GuideTypeAreaUnlockBread,
  GuideTypeAreaUnlockAcBread,
  GuideTypeAreaUnlockComBread,
  GuideTypeAreaTenement,
  GuideTypeAreaAcTenement,
  GuideTypeAreaComTenement,
  GuideTypeGetTrading,
  GuideTypeSubTrading,
  GuideTypeActiveTrading,
};

// By the name of its enumerator.
std::optional<GuideType> FindGuideType(std::string_view name);

}  // namespace game
