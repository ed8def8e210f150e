// The buildings that stand for a feature.
#pragma once

namespace game {

enum class SpecialBuildingUnitId {
  CityHall = 2205,
  GameRoom = 2305,
  LeagueMatch = 2405,
  Institute = 2505,
  TradingPost = 6305,  // of the planes
  Harbor = 6405,
  AdvertisingCenter = 12405,
  GlobalTradingPost = 12505,  // the market
  PostOfficeBox = 12605,
  LaborUnion = 12705,
  CropStealingHalt = 12805,
  Turntable = 12905,
  Mushroom = 14205,
  LaborLeague = 14705,
  Lifetree = 27805,
  DecorationFactory = 303105
};

}  // namespace game
