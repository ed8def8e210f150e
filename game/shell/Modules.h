// The way to every module: GameManager::PlayerData().Level(). Needs no module's header until one is used.
//
// Each folder below game/ holds one feature, with its modules, dialogs and events:
//   account     sign-in, accounts and notifications       net        connections to the servers
//   art         how things look                           npc        workers on the island
//   base        small helpers that know no feature        player     counts, warehouses, levels, unlocks
//   chat        clan, chat and social views               production buildings that make things
//   config      static data, texts and their updates      protocol   messages of the servers
//   debug       developer actions                         shell      start, modules, main loop, scenes
//   events      pass, live events, medals, leagues        shop       offers and exchanges
//   home        the island's scene, camera and bubbles    social     friends, visits, gifts, mail
//   map         grid, buildings, roads, plots             socialsdk  client of the social server
//   merge, mushroom, puzzle, tilematch: mini-games        tasks      tasks and tutorials
//   minigames   their hub, the island activity, fishing   trade      orders and the player market
//   ui          dialogs, frames and common widgets
#pragma once

namespace game {

class AchievementsDataManager;
class ActivityModule;
class AIDetectiveModule;
class AreaModule;
class AutoUpdateModule;
class BubbleModule;
class BuffModule;
class BuildDataModule;
class BuildTimeManager;
class CareerMasterModule;
class CheckStashModule;
class CollectModule;
class ConfigModule;
class CropStealingModule;
class DebugViewModule;
class DecorationFactoryModule;
class DecorationHandbookInfoModule;
class EvaluateModule;
class FarmCollectModule;
class FriendsDataManager;
class GoldenPassModule;
class GuideModule;
class GuildLeagueModule;
class GuildModule;
class InitGameModule;
class IslandModule;
class LandingShowDialogModule;
class LeagueMatchModule;
class LevelModule;
class LocalDataModule;
class MailModule;
class MapLockModule;
class MapManager;
class NewGuideModule;
class NewPlayerData;
class NpcDevelopmentModule;
class NpcModule;
class NpcSkinModule;
class NpcStaminaModule;
class OfflineNotifyModule;
class OrderHelpModule;
class OrderManager;
class ProductModule;
class ProgDataModule;
class PropItemModule;
class RechargeStoreModule;
class ResourceModule;
class ResourceWheelModule;
class RoadManager;
class SendGiftModule;
class SignInModule;
class SocialMessageBoardModule;
class SocialRecordModule;
class SoftGuideModule;
class SoundModule;
class StashModule;
class TaskModule;
class ThirdPersonModule;
class TradeModule;
class TrainWindowModule;
class UIModule;
class UnlockControlModule;
class UserResourceManager;
class VisitHomeModule;
class VitalityModule;
class WeatherModule;
class WorldChatModule;

struct Modules {
  static game::AchievementsDataManager& AchievementsDataManager();
  static game::ActivityModule& ActivityModule();
  static game::AIDetectiveModule& AIDetectiveModule();
  static game::AreaModule& AreaModule();
  static game::AutoUpdateModule& AutoUpdate();
  static game::BubbleModule& BubbleModule();
  static game::BuffModule& BuffModule();
  static game::BuildDataModule& BuildDataModule();
  static game::BuildTimeManager& BuildTimeManager();
  static game::CareerMasterModule& CareerMasterModule();
  static game::CheckStashModule& CheckStashModule();
  static game::CollectModule& CollectModule();
  static game::ConfigModule& ConfigModule();
  static game::CropStealingModule& CropStealingModule();
  static game::DebugViewModule& DebugViewModule();
  static game::DecorationFactoryModule& DecorationFactoryModule();
  static game::DecorationHandbookInfoModule& DecorationHandbookInfoModule();
  static game::EvaluateModule& EvaluateModule();
  static game::FarmCollectModule& FarmCollectModule();
  static game::FriendsDataManager& FriendsDataManager();
  static game::GoldenPassModule& GoldenPassModule();
  static game::GuideModule& GuideModule();
  static game::GuildLeagueModule& GuildLeagueModule();
  static game::GuildModule& GuildModule();
  static game::InitGameModule& InitGameModule();
  static game::IslandModule& IslandModule();
  static game::LandingShowDialogModule& LandingShowDialogModule();
  static game::LeagueMatchModule& LeagueMatchModule();
  static game::LevelModule& LevelModule();
  static game::LocalDataModule& LocalDataModule();
  static game::MailModule& MailModule();
  static game::MapLockModule& MapLockModule();
  static game::MapManager& MapManager();
  static game::NewGuideModule& NewGuideModule();
  static game::NewPlayerData& PlayerData();
  static game::NpcDevelopmentModule& NpcDevelopmentModule();
  static game::NpcModule& NPCModule();
  static game::NpcSkinModule& NpcSkinModule();
  static game::NpcStaminaModule& NpcStaminaModule();
  static game::OfflineNotifyModule& OfflineNotifyModule();
  static game::OrderHelpModule& OrderHelpModule();
  static game::OrderManager& OrderManager();
  static game::ProductModule& productModule();
  static game::ProgDataModule& ProgDataModule();
  static game::PropItemModule& PropItemModule();
  static game::RechargeStoreModule& RechargeStoreModule();
  static game::ResourceModule& ResourceModule();
  static game::ResourceWheelModule& ResourceWheelModule();
  static game::RoadManager& RoadManager();
  static game::SendGiftModule& SendGiftModule();
  static game::SignInModule& SignInModule();
  static game::SocialMessageBoardModule& SocialMessageBoardModule();
  static game::SocialRecordModule& SocialRecordModule();
  static game::SoftGuideModule& SoftGuideModule();
  static game::SoundModule& SoundModule();
  static game::StashModule& StashModule();
  static game::TaskModule& TaskModule();
  static game::ThirdPersonModule& ThirdPersonModule();
  static game::TradeModule& TradeModule();
  static game::TrainWindowModule& TrainWindowModule();
  static game::UIModule& UIModule();
  static game::UnlockControlModule& UnlockControlModule();
  static game::UserResourceManager& UserResourceManager();
  static game::VisitHomeModule& VisitHomeModule();
  static game::VitalityModule& VitalityModule();
  static game::WeatherModule& WeatherModule();
  static game::WorldChatModule& WorldChatModule();
};

}  // namespace game
