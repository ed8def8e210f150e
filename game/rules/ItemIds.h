// The items that the game itself deals with. game/config/records/ConfigEnums.h tells what an id is made of.
#pragma once

namespace game {

// Currencies
constexpr int kCoinKey = 101, kDiamondKey = 201, kCrystalKey = 301, kCloverKey = 501, kMaterialCoinKey = 1001;
constexpr int kNpcCardKey = 601, kNpcCurrency1Key = 701, kNpcCurrency2Key = 801, kNpcCurrency3Key = 901;
constexpr int kLuckyDrawCouponKey = 1101, kVitalityKey = 1201, kLuckyDrawNpcCouponKey = 1301;

constexpr int kPopulationKey = 102, kPopulationCeilingKey = 202, kStoreCapKey = 302;
constexpr int kLevelKey = 103;
constexpr int kIsLandPowerKey = 110;

// Experience, of all levels together, and scores
constexpr int kExpKey = 104, kGoldenPassScoreKey = 204, kTaskPointsKey = 304;
constexpr int kRotationLeagueMatchScoreKey = 404, kResidentLeagueMatchScoreKey = 504;
constexpr int kIslandTaskScoreKey = 604, kIsLandLeagueMatchScoreKey = 704, kHarborLeagueMatchScoreKey = 804;
constexpr int kIsLandProgRewardKey = 904;
constexpr int kGoldenPassKey = 114;  // the season pass itself

// Goods
constexpr int kWheat = 106, kMilk = 306, kEgg = 806, kWool = 1506, kDuckDown = 5106, kPork = 7206;
constexpr int kRotItemKey = 101006, kFishMeat = 200206;

// Buildings
constexpr int kFarmhouse = 105, kGrocery = 705, kBakery = 1505, kFeedMill = 1605, kPlowland = 2105;
constexpr int kCowPasture = 1205, kChickenCoop = 1305, kSheepPasture = 1405, kDuckPond = 9705, kPigsty = 9805;
constexpr int kProductStash = 2005, kCropStash = 20505, kTemporaryStash = 27705;
constexpr int kFreightStation = 6305;  // of the planes' orders
constexpr int kHarbor = 6405, kTree = 6505, kTradingPost = 12505, kBridge = 302905, kFishFarm = 303005,
              kBeeFarm = 300105;
constexpr int kDecorationFactory = 303105, kOtterPool = 303205;
constexpr int kGiftBox = 20005, kGuideMarker = 20105;

}  // namespace game
