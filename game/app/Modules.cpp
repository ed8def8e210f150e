/*
 * Gives typed access to the game's shared modules and puts them under the ModuleManager. The
 * accessors and the registration draw on the same source, Run::Get, so a reference got here and a
 * pointer registered below mean the same object as long as Run::Get answers with one object per
 * type. Registration goes through the types twice, first to request them in one order, then to
 * register them in another, after a check that both orders name the same objects. A new module
 * needs its include, a place in both lists, and an accessor if others are to reach it this way.
 */
#include "game/shell/Modules.h"

#include "engine/core/Run.h"
#include "game/account/notify/OfflineNotifyModule.h"
#include "game/config/ConfigModule.h"
#include "game/devtools/DebugViewModule.h"
#include "game/events/AIDetectiveModule.h"
#include "game/events/AchievementsDataManager.h"
#include "game/events/ActivityModule.h"
#include "game/events/BuffModule.h"
#include "game/events/CareerMasterModule.h"
#include "game/events/GoldenPassModule.h"
#include "game/events/GuildLeagueModule.h"
#include "game/events/LeagueMatchModule.h"
#include "game/events/ProgDataModule.h"
#include "game/events/ResourceWheelModule.h"
#include "game/events/VitalityModule.h"
#include "game/guild/GuildModule.h"
#include "game/guild/WorldChatModule.h"
#include "game/map/FarmCollectModule.h"
#include "game/map/MapManager.h"
#include "game/map/UserResourceManager.h"
#include "game/map/edit/BuildDataModule.h"
#include "game/map/plots/AreaModule.h"
#include "game/map/plots/MapLockModule.h"
#include "game/map/roads/RoadManager.h"
#include "game/minigames/hub/CollectModule.h"
#include "game/minigames/hub/island/IslandModule.h"
#include "game/npc/NpcDevelopmentModule.h"
#include "game/npc/NpcModule.h"
#include "game/npc/NpcSkinModule.h"
#include "game/npc/NpcStaminaModule.h"
#include "game/orders/OrderHelpModule.h"
#include "game/orders/OrderManager.h"
#include "game/orders/TradeModule.h"
#include "game/orders/TrainWindowModule.h"
#include "game/player/NewPlayerData.h"
#include "game/player/daily/LandingShowDialogModule.h"
#include "game/player/daily/SignInModule.h"
#include "game/player/level/LevelModule.h"
#include "game/player/level/UnlockControlModule.h"
#include "game/player/warehouse/CheckStashModule.h"
#include "game/player/warehouse/StashModule.h"
#include "game/production/BuildTimeManager.h"
#include "game/production/ProductModule.h"
#include "game/production/decorations/DecorationFactoryModule.h"
#include "game/production/decorations/DecorationHandbookInfoModule.h"
#include "game/scene/InitGameModule.h"
#include "game/scene/bubbles/BubbleModule.h"
#include "game/scene/walk/ThirdPersonModule.h"
#include "game/scene/weather/WeatherModule.h"
#include "game/shell/AutoUpdateModule.h"
#include "game/shell/LocalDataModule.h"
#include "game/shell/ModuleManager.h"
#include "game/shell/ResourceModule.h"
#include "game/shop/EvaluateModule.h"
#include "game/shop/RechargeStoreModule.h"
#include "game/social/CropStealingModule.h"
#include "game/social/FriendsDataManager.h"
#include "game/social/MailModule.h"
#include "game/social/PropItemModule.h"
#include "game/social/SendGiftModule.h"
#include "game/social/SocialMessageBoardModule.h"
#include "game/social/SocialRecordModule.h"
#include "game/social/VisitHomeModule.h"
#include "game/tasks/TaskModule.h"
#include "game/tasks/tutorial/GuideModule.h"
#include "game/tasks/tutorial/NewGuideModule.h"
#include "game/tasks/tutorial/SoftGuideModule.h"
#include "game/ui/UIModule.h"
#include "game/ui/audio/SoundModule.h"

namespace game {

// The class is written with `game::` because in the body the bare name would find the member
// function of the same name, which can't be a type argument. The same holds for the accessors
// below that are named like their class.
game::AchievementsDataManager& Modules::AchievementsDataManager() {
  return Run::Get<game::AchievementsDataManager>();
}
game::ActivityModule& Modules::ActivityModule() { return Run::Get<game::ActivityModule>(); }
game::AIDetectiveModule& Modules::AIDetectiveModule() { return Run::Get<game::AIDetectiveModule>(); }
game::AreaModule& Modules::AreaModule() { return Run::Get<game::AreaModule>(); }
// Named without the suffix of its class, so a search for AutoUpdateModule() finds no accessor.
game::AutoUpdateModule& Modules::AutoUpdate() { return Run::Get<game::AutoUpdateModule>(); }
// Stands near the end of the first list in RegisterAllModule, but right behind RoadManager in the
// second.
game::BubbleModule& Modules::BubbleModule() { return Run::Get<game::BubbleModule>(); }
game::BuffModule& Modules::BuffModule() { return Run::Get<game::BuffModule>(); }
game::BuildDataModule& Modules::BuildDataModule() { return Run::Get<game::BuildDataModule>(); }
game::BuildTimeManager& Modules::BuildTimeManager() { return Run::Get<game::BuildTimeManager>(); }
game::CareerMasterModule& Modules::CareerMasterModule() { return Run::Get<game::CareerMasterModule>(); }
game::CheckStashModule& Modules::CheckStashModule() { return Run::Get<game::CheckStashModule>(); }
game::CollectModule& Modules::CollectModule() { return Run::Get<game::CollectModule>(); }
// Six modules are registered ahead of this one: LevelModule, MailModule, DebugViewModule,
// StashModule, GuideModule and UIModule. Those can't count on it having had its turn when theirs
// comes.
game::ConfigModule& Modules::ConfigModule() { return Run::Get<game::ConfigModule>(); }
game::CropStealingModule& Modules::CropStealingModule() { return Run::Get<game::CropStealingModule>(); }
// The last to be requested in RegisterAllModule, yet the third to be registered.
game::DebugViewModule& Modules::DebugViewModule() { return Run::Get<game::DebugViewModule>(); }
game::DecorationFactoryModule& Modules::DecorationFactoryModule() {
  return Run::Get<game::DecorationFactoryModule>();
}
game::DecorationHandbookInfoModule& Modules::DecorationHandbookInfoModule() {
  return Run::Get<game::DecorationHandbookInfoModule>();
}
game::EvaluateModule& Modules::EvaluateModule() { return Run::Get<game::EvaluateModule>(); }
game::FarmCollectModule& Modules::FarmCollectModule() { return Run::Get<game::FarmCollectModule>(); }
// Requested right after AchievementsDataManager but registered right before it.
game::FriendsDataManager& Modules::FriendsDataManager() { return Run::Get<game::FriendsDataManager>(); }
game::GoldenPassModule& Modules::GoldenPassModule() { return Run::Get<game::GoldenPassModule>(); }
game::GuideModule& Modules::GuideModule() { return Run::Get<game::GuideModule>(); }
game::GuildLeagueModule& Modules::GuildLeagueModule() { return Run::Get<game::GuildLeagueModule>(); }
game::GuildModule& Modules::GuildModule() { return Run::Get<game::GuildModule>(); }
game::InitGameModule& Modules::InitGameModule() { return Run::Get<game::InitGameModule>(); }
game::IslandModule& Modules::IslandModule() { return Run::Get<game::IslandModule>(); }
game::LandingShowDialogModule& Modules::LandingShowDialogModule() {
  return Run::Get<game::LandingShowDialogModule>();
}
game::LeagueMatchModule& Modules::LeagueMatchModule() { return Run::Get<game::LeagueMatchModule>(); }
// First in the registered order, though more than thirty modules are requested before it.
game::LevelModule& Modules::LevelModule() { return Run::Get<game::LevelModule>(); }
game::LocalDataModule& Modules::LocalDataModule() { return Run::Get<game::LocalDataModule>(); }
game::MailModule& Modules::MailModule() { return Run::Get<game::MailModule>(); }
game::MapLockModule& Modules::MapLockModule() { return Run::Get<game::MapLockModule>(); }
game::MapManager& Modules::MapManager() { return Run::Get<game::MapManager>(); }
game::NewGuideModule& Modules::NewGuideModule() { return Run::Get<game::NewGuideModule>(); }
// The accessor and its class differ in name here. The player's data is the first module requested
// and the last one registered, so work done in registration order reaches it after all the others.
game::NewPlayerData& Modules::PlayerData() { return Run::Get<game::NewPlayerData>(); }
game::NpcDevelopmentModule& Modules::NpcDevelopmentModule() { return Run::Get<game::NpcDevelopmentModule>(); }
// Spelled with capitals, unlike its class and unlike the other accessors that begin with Npc.
game::NpcModule& Modules::NPCModule() { return Run::Get<game::NpcModule>(); }
game::NpcSkinModule& Modules::NpcSkinModule() { return Run::Get<game::NpcSkinModule>(); }
// NpcStaminaModule and IslandModule change places between the two lists: this one is requested
// first and registered second.
game::NpcStaminaModule& Modules::NpcStaminaModule() { return Run::Get<game::NpcStaminaModule>(); }
game::OfflineNotifyModule& Modules::OfflineNotifyModule() { return Run::Get<game::OfflineNotifyModule>(); }
game::OrderHelpModule& Modules::OrderHelpModule() { return Run::Get<game::OrderHelpModule>(); }
game::OrderManager& Modules::OrderManager() { return Run::Get<game::OrderManager>(); }
// The one accessor that begins with a small letter. Callers have to spell it that way.
game::ProductModule& Modules::productModule() { return Run::Get<game::ProductModule>(); }
game::ProgDataModule& Modules::ProgDataModule() { return Run::Get<game::ProgDataModule>(); }
game::PropItemModule& Modules::PropItemModule() { return Run::Get<game::PropItemModule>(); }
game::RechargeStoreModule& Modules::RechargeStoreModule() { return Run::Get<game::RechargeStoreModule>(); }
game::ResourceModule& Modules::ResourceModule() { return Run::Get<game::ResourceModule>(); }
game::ResourceWheelModule& Modules::ResourceWheelModule() { return Run::Get<game::ResourceWheelModule>(); }
// RoadManager comes before MapManager in both lists. They are neighbours in the first, and three
// other modules stand between them in the second.
game::RoadManager& Modules::RoadManager() { return Run::Get<game::RoadManager>(); }
game::SendGiftModule& Modules::SendGiftModule() { return Run::Get<game::SendGiftModule>(); }
game::SignInModule& Modules::SignInModule() { return Run::Get<game::SignInModule>(); }
game::SocialMessageBoardModule& Modules::SocialMessageBoardModule() {
  return Run::Get<game::SocialMessageBoardModule>();
}
game::SocialRecordModule& Modules::SocialRecordModule() { return Run::Get<game::SocialRecordModule>(); }
game::SoftGuideModule& Modules::SoftGuideModule() { return Run::Get<game::SoftGuideModule>(); }
game::SoundModule& Modules::SoundModule() { return Run::Get<game::SoundModule>(); }
game::StashModule& Modules::StashModule() { return Run::Get<game::StashModule>(); }
game::TaskModule& Modules::TaskModule() { return Run::Get<game::TaskModule>(); }
game::ThirdPersonModule& Modules::ThirdPersonModule() { return Run::Get<game::ThirdPersonModule>(); }
game::TradeModule& Modules::TradeModule() { return Run::Get<game::TradeModule>(); }
game::TrainWindowModule& Modules::TrainWindowModule() { return Run::Get<game::TrainWindowModule>(); }
game::UIModule& Modules::UIModule() { return Run::Get<game::UIModule>(); }
game::UnlockControlModule& Modules::UnlockControlModule() { return Run::Get<game::UnlockControlModule>(); }
game::UserResourceManager& Modules::UserResourceManager() { return Run::Get<game::UserResourceManager>(); }
game::VisitHomeModule& Modules::VisitHomeModule() { return Run::Get<game::VisitHomeModule>(); }
game::VitalityModule& Modules::VitalityModule() { return Run::Get<game::VitalityModule>(); }
game::WeatherModule& Modules::WeatherModule() { return Run::Get<game::WeatherModule>(); }
game::WorldChatModule& Modules::WorldChatModule() { return Run::Get<game::WorldChatModule>(); }

namespace {

// Turns a list of types into a list of their shared objects, in the order the types are written.
// All<StashModule, ConfigModule>() gives two pointers, the one to StashModule first. The pointers
// own nothing. Each type must be complete here and derive from BaseModule, or the conversion
// doesn't compile, which is one reason why the headers of all modules are included above.
template <class... T>
std::vector<BaseModule*> All() {
  // The braces matter: elements of a braced list are evaluated from left to right, so Run::Get is
  // called for the first type first. As arguments of an ordinary function call they could be
  // evaluated in any order, and the order of the first list below would mean nothing.
  return {&Run::Get<T>()...};
}

}  // namespace

// Hands every module to RegisterModule once, as long as no type is repeated in the lists. It works
// in three steps: request all, compare the lists, register. Nothing is registered before the
// comparison has passed, so a mistake in the lists leaves no half-filled manager behind, only an
// exception.
void ModuleManager::RegisterAllModule() {
  // The whole list is evaluated before the second one starts. Whatever Run::Get does when a type
  // is requested for the first time therefore happens in this order, and the second list merely
  // asks for the same types again. Moving a name here changes the order of first requests but not
  // that of registration; moving it in the second list does the opposite.
  const std::vector<BaseModule*> made =  // in this order
      All<NewPlayerData, StashModule, ConfigModule, BuildTimeManager, UserResourceManager, TaskModule,
          OrderManager, ResourceModule, ProductModule, UIModule, SoundModule, RoadManager, MapManager,
          AutoUpdateModule, GuideModule, AchievementsDataManager, FriendsDataManager, MailModule,
          MapLockModule, GoldenPassModule, SignInModule, LandingShowDialogModule, EvaluateModule,
          CollectModule, TrainWindowModule, NpcModule, NpcDevelopmentModule, CheckStashModule,
          VisitHomeModule, OrderHelpModule, GuildModule, TradeModule, RechargeStoreModule, SendGiftModule,
          WeatherModule, LevelModule, CropStealingModule, SoftGuideModule, AIDetectiveModule,
          UnlockControlModule, ResourceWheelModule, LeagueMatchModule, SocialRecordModule,
          OfflineNotifyModule, CareerMasterModule, NpcSkinModule, ActivityModule, GuildLeagueModule,
          NpcStaminaModule, IslandModule, FarmCollectModule, SocialMessageBoardModule, WorldChatModule,
          DecorationFactoryModule, AreaModule, DecorationHandbookInfoModule, BuildDataModule, ProgDataModule,
          PropItemModule, LocalDataModule, VitalityModule, BuffModule, NewGuideModule, BubbleModule,
          ThirdPersonModule, InitGameModule, DebugViewModule>();
  // The order in which modules are initialised, updated and destroyed is another one.
  const std::vector<BaseModule*> registered =
      All<LevelModule, MailModule, DebugViewModule, StashModule, GuideModule, UIModule, ConfigModule,
          BuildTimeManager, UserResourceManager, TaskModule, OrderManager, ResourceModule, ProductModule,
          SoundModule, RoadManager, BubbleModule, FriendsDataManager, AchievementsDataManager, MapManager,
          AutoUpdateModule, MapLockModule, GoldenPassModule, SignInModule, LandingShowDialogModule,
          EvaluateModule, CollectModule, NpcModule, NpcDevelopmentModule, TrainWindowModule, CheckStashModule,
          VisitHomeModule, OrderHelpModule, GuildModule, TradeModule, WeatherModule, RechargeStoreModule,
          SendGiftModule, SoftGuideModule, CropStealingModule, AIDetectiveModule, LeagueMatchModule,
          UnlockControlModule, ResourceWheelModule, SocialRecordModule, OfflineNotifyModule,
          CareerMasterModule, NpcSkinModule, ActivityModule, GuildLeagueModule, IslandModule,
          NpcStaminaModule, FarmCollectModule, SocialMessageBoardModule, WorldChatModule,
          DecorationFactoryModule, AreaModule, DecorationHandbookInfoModule, BuildDataModule, PropItemModule,
          ProgDataModule, NewGuideModule, VitalityModule, BuffModule, ThirdPersonModule, InitGameModule,
          LocalDataModule, NewPlayerData>();
  // Compares addresses and ignores their order, so it relies on Run::Get returning the same object
  // both times. A type added to one list alone makes the lengths differ and ends in the exception.
  // A type left out of one list and repeated in its place is found too, because repetitions are
  // counted: A, B, B is no permutation of A, B, C. A type missing from both lists goes unnoticed,
  // as does one repeated equally often in both.
  if (!std::ranges::is_permutation(made, registered))
    throw std::logic_error("a module stands in one of the two lists only");
  // Follows the second list, not the first. The manager gets references to the shared objects; the
  // two vectors of pointers end with this function.
  for (BaseModule* module : registered) RegisterModule(*module);
}

}  // namespace game
