// The features that a level opens, by their numbers in features.csv.
#pragma once

namespace game {

enum class UnlockModuleType {
  None,
  GoldenPassModule,
  SignInModule,
  NpcMsgController,
  SoftGuideModule,
  NpcCultivate,
  LeagueMatchModule,
  GlobalTradingPost,
  BobTradingPost,
  CityHall,
  GameRoom,
  LaborUnion,
  Harbor,
  NpcModule,
  OrderHelp,
  FriendAndChat,
  TradingPost,
  BuildStore,
  TaskModule,
  ResourceWheel,
  OfflineNotifyModule,
  Weather,
  Activity,
  IsLand,
  WorldChat,
  WorldChatSend,
  Collect,
  DecorativeIllustrations,
  DragonGift = 31,
  LifeTree = 33,
  DecorationFactory,
  ThirdPerson,
  PlantFocusCamera
};

}  // namespace game
