/*
 * Follows a server push from its envelope to the method that takes it. The envelope's pushdata
 * carries an event name, an error code and a serialized payload; DispatchEvent finds the binding
 * by name, reads the payload as the method's parameter asks, and calls the method on an object
 * held by the current engine::Run. The first tests bind the small Owner type by hand, the later
 * ones call Init and check the game's own bindings. Since modules come into being when they are
 * first needed, the mere existence of a module tells that its handler was reached.
 */
#include "game/shell/ServerEventManager.h"

#include "engine/core/Log.h"
#include "engine/core/Run.h"
#include "game/map/BuildDataManager.h"
#include "game/map/plots/AreaModule.h"
#include "game/protocol/game/envelope.pb.h"
#include "game/shell/GameManager.h"
#include "game/shell/time/ServerTimeManager.h"
#include "game/social/visit/Meetings.h"

namespace game {
namespace {

// Take, TakeAll and Hear stand for three kinds of binding: a parsed message, the whole envelope,
// and no parameter at all. No test creates an Owner itself; the dispatch uses the one that belongs
// to the run, and Get<Owner>() reads the counters of that same object.
struct Owner {
  // Shared by Take, which adds the item's number, and Hear, which adds one, so the expected values
  // build on each other within a test.
  int count = 0;
  int errCode = 0;
  void Take(const ws::CommonItem& item) { count += item.itemnumber(); }
  void TakeAll(const ws::Resp& resp) { errCode = resp.pushdata().errcode(); }
  void Hear() { ++count; }
  void Fail() { throw std::logic_error("no such item"); }
};

// Builds what the server would push. An empty payload is valid for protobuf and gives a message
// with default values, so leaving data out still lets a handler with a message parameter run. The
// error code stays 0 unless the test sets it on the result.
ws::Resp Envelope(std::string event, std::string data = "") {
  ws::Resp resp;
  // The first mutable_pushdata() creates the inner message and later calls return the same one, so
  // the name, the payload and a later error code end up together.
  resp.mutable_pushdata()->set_event(std::move(event));
  resp.mutable_pushdata()->set_data(std::move(data));
  return resp;
}

class ServerEventManagerTest : public testing::Test {
 protected:
  // Comes before the manager so that the run is there while the manager is built and still there
  // when it is destroyed.
  engine::Run run_;
  LogCapture log_;
  ServerEventManager events_;
};

TEST_F(ServerEventManagerTest, TheParameterSaysWhatThePayloadIsReadAs) {
  // No message type is named here; it is taken from the signature of the method. Changing a
  // handler's parameter therefore changes how the payload of its event is read.
  events_.Push("item", &Owner::Take);
  events_.Push("envelope", &Owner::TakeAll);
  events_.Push("signal", &Owner::Hear);

  const ws::CommonItem item({.itemnumber = 5});
  // The item is serialized with the number 5 and has to come out of the parse with it: count goes
  // from 0 to 5.
  events_.DispatchEvent(Envelope("item", item.SerializeAsString()));
  EXPECT_EQ(engine::Run::Get<Owner>().count, 5);

  // This payload can't be parsed, as the next test shows for "item". A handler that takes the
  // envelope is called all the same, because the payload is left unread, and so it can see the
  // error code.
  ws::Resp refused = Envelope("envelope", "\x0a");
  refused.mutable_pushdata()->set_errcode(1012);
  events_.DispatchEvent(refused);
  EXPECT_EQ(engine::Run::Get<Owner>().errCode, 1012);

  // Hear has no parameter, so the unparsable payload is no obstacle here either, and count goes
  // from 5 to 6.
  events_.DispatchEvent(Envelope("signal", "\x0a"));
  EXPECT_EQ(engine::Run::Get<Owner>().count, 6);
  // Proves that neither of the two bad payloads was tried and reported on the way: a failed parse
  // would have left a line.
  EXPECT_TRUE(log_.Lines().empty());
}

TEST_F(ServerEventManagerTest, AFailureEndsAtTheDispatch) {
  events_.Push("item", &Owner::Take);
  events_.Push("signal", &Owner::Fail);
  // The three dispatches go wrong in three ways: the handler throws, the payload can't be parsed,
  // and the name isn't bound. Each call returns normally and leaves one line in the log, in the
  // order of the calls.
  events_.DispatchEvent(Envelope("signal"));
  events_.DispatchEvent(Envelope("item", "\x0a"));
  // Names are compared with regard to case, so "Item" isn't found although "item" is bound.
  events_.DispatchEvent(Envelope("Item"));
  // Has to be an ASSERT, as the lines below index into the list and would read past its end if one
  // were missing.
  ASSERT_EQ(log_.Lines().size(), 3u);
  EXPECT_EQ(log_.Lines()[0].text, "事件signal 异常： std::logic_error: no such item");
  // Just the beginning is compared, since the rest is the text of the parse error and not of this
  // test's making.
  EXPECT_TRUE(log_.Lines()[1].text.starts_with("事件item 异常： "));
  EXPECT_EQ(log_.Lines()[2].text, "未找到事件处理方法: Item");
}

// Tells whether the current run holds every module in the list, so Called<BuildDataModule,
// PropItemModule> needs both. An empty list gives true, because that is the value of an empty &&
// fold; Called<> thus says nothing about modules and leaves the proof to the other checks on its
// row. It uses Find, which doesn't create what it looks for. Each instance is a plain function and
// fits the pointer in the table below.
template <class... Modules>
bool Called() {
  return (... && engine::Run::Find<Modules>());
}

TEST(ServerEventsTest, EveryEventIsParsedAndReachesItsModule) {
  // One row for each binding to be checked: the event's name, the message its payload is read as,
  // and the modules that must exist after the dispatch. A new or changed binding needs its row
  // changed along with it. The event "activity.island.collect" isn't here because an empty
  // envelope doesn't reach its module; it has a test of its own at the end.
  const struct {
    std::string event;
    std::string payload;  // the message's type; none where the module gets the envelope, or doesn't read it
    // A function pointer and not a bool, so that the question is asked after the dispatch and in
    // the row's own run, not while the table is being built.
    bool (*called)();
  } bindings[] = {
      {"41201", "PushUserOtherDeviceLogin", Called<>},
      {"achv.medal.get", "", Called<AchievementsDataManager>},
      {"achv.medal.info", "", Called<AchievementsDataManager>},
      {"achv.medal.info.new", "", Called<AchievementsDataManager>},
      {"achv.medal.task", "", Called<AchievementsDataManager>},
      {"activity.get.info", "", Called<ActivityModule>},
      {"activity.get.reward", "ActivityRewardResp", Called<ActivityModule>},
      {"activity.island.info", "GetIslandInfoResp", Called<IslandModule>},
      {"activity.league.info", "", Called<LeagueMatchModule>},
      {"activity.prog.claim", "GameUserProg", Called<ProgDataModule>},
      {"activity.turn.draw", "", Called<ResourceWheelModule>},
      {"bp.chest.open", "BpChestOpenResp", Called<GoldenPassModule>},
      {"building.confirm.unlock.region", "MultiOperateUnitResp", Called<BuildDataModule, PropItemModule>},
      {"building.map.unlock", "UnlockMapResp", Called<MapLockModule>},
      {"building.start.unlock.region", "UnlockRegionResp", Called<AreaModule>},
      {"friend.asset.get", "GetFriendAssetResp", Called<VisitHomeModule>},
      {"friend.gift.claim", "GetUserSendGiftResp", Called<SendGiftModule>},
      {"friend.gift.send", "", Called<FriendsDataManager>},
      {"friend.help.gift.info", "GetUserHelpGiftResp", Called<SendGiftModule>},
      {"friend.help.launch", "AskFriendHelpOrderResp", Called<OrderManager>},
      {"friend.help.submit", "HelpFriendFinishOrderResp", Called<OrderHelpModule>},
      {"friend.visit.user", "VisitUserSelfInfoResp", Called<VisitHomeModule>},
      {"game.activity.change", "ActivityChangePush", Called<ActivityModule>},
      {"game.activity.info", "PushActivityInfo", Called<ActivityModule>},
      {"game.ad.info.change", "PushAdInfoChange", Called<TradeModule>},
      {"game.bait.info", "BaitInfo", Called<CollectModule>},
      {"game.bp.info", "", Called<GoldenPassModule>},
      {"game.buff.all", "PushBuffInfoAll", Called<BuffModule>},
      {"game.buff.info", "PushBuffInfo", Called<GoldenPassModule>},
      {"game.build.activity.info", "PushBuildActivityInfo", Called<DecorationFactoryModule>},
      {"game.build.time.change", "", Called<BubbleModule>},
      {"game.building.update", "BuildingUpdate", Called<BuildDataModule>},
      {"game.change.task.info", "", Called<GoldenPassModule>},
      {"game.clover.chest.info", "PushCloverChestInfo", Called<SendGiftModule>},
      {"game.daily.sign.info", "PushDailySignInfo", Called<SignInModule>},
      {"game.daily.task", "PushUserDailyTask", Called<TaskModule>},
      {"game.daily.task.change", "PushDailyTaskChange", Called<TaskModule>},
      {"game.decoration.unlock", "DecorationHandbookInfo", Called<DecorationHandbookInfoModule>},
      {"game.enter.v2", "", Called<GameManager>},
      {"game.friend.gift", "PushSendGiftInfo", Called<>},
      {"game.friend.where", "Whereabouts", Called<Meetings>},
      {"game.friend.plan", "FriendsPlan", Called<FriendsDataManager>},
      {"game.friend.sit", "SitDown", Called<Meetings>},
      {"game.friend.gift.change", "SendFriendGiftInfo", Called<SendGiftModule>},
      {"game.friend.gift.count", "SendFriendGiftCount", Called<SendGiftModule>},
      {"game.friend.help.gift", "PushSendHelperGiftInfo", Called<SendGiftModule>},
      {"game.friend.help.gift.change", "SendFriendHelpGiftInfo", Called<SendGiftModule>},
      {"game.friend.help.info", "AskFriendHelpGiftCount", Called<OrderHelpModule>},
      {"game.gameplay.data", "GamePlayData", Called<CollectModule>},
      {"game.gameplay.data.change", "GamePlayDataChange", Called<CollectModule>},
      {"game.gem.shop.info", "PushGemShopInfo", Called<RechargeStoreModule>},
      {"game.gift.change", "GiftPackageInfo", Called<RechargeStoreModule>},
      {"game.gift.info", "PushGiftPackage", Called<RechargeStoreModule>},
      {"game.harbor.refresh.time", "PushHarborOrderRefreshTime", Called<TrainWindowModule>},
      {"game.help.info.sync", "HelpData", Called<GuildModule>},
      {"game.island.gen.item", "PushIsLandGenItem", Called<IslandModule>},
      {"game.island.task", "PushIslandDailyTask", Called<IslandModule>},
      {"game.island.task.change", "PushIslandDailyTask", Called<IslandModule>},
      {"game.league.info.change", "PushLeagueInfoChange", Called<LeagueMatchModule>},
      {"game.league.info.multi", "PushUserLeagueInfos", Called<LeagueMatchModule>},
      {"game.league.status.info", "", Called<LeagueMatchModule>},
      {"game.life.info", "LifeInfo", Called<VitalityModule>},
      {"game.mail.box.info", "PushMailBoxInfo", Called<MailModule>},
      {"game.material.info", "PushMaterialInfo", Called<StashModule>},
      {"game.medal.task.tip", "MedalTaskTipMessage", Called<AchievementsDataManager>},
      {"game.new.medal.change", "PushNewMedalChange", Called<AchievementsDataManager>},
      {"game.new.task.info", "PushNewTaskInfo", Called<TaskModule>},
      {"game.noc.product.info", "PushNpcProductInfo", Called<NpcModule>},
      {"game.npc.chest.info", "PushNpcChestInfo", Called<RechargeStoreModule>},
      {"game.npc.config", "NpcConfig", Called<NpcModule>},
      {"game.npc.dialog", "PushNpcDialogData", Called<NpcModule>},
      {"game.npc.energy.change", "NpcInfo", Called<NpcStaminaModule>},
      {"game.npc.info", "PushNpcTaskInfo", Called<NpcModule>},
      {"game.npc.info.new", "TaskCommonInfo", Called<NpcModule>},
      {"game.npc.res.info", "", Called<NpcSkinModule>},
      {"game.npc.steal.data", "PushNpcStealData", Called<CropStealingModule>},
      {"game.npc.steal.drive", "PushSelfNpcStealDriveResp", Called<CropStealingModule>},
      {"game.npc.steal.recall", "PushOtherNpcStealRecallResp", Called<CropStealingModule>},
      {"game.offline.settings", "PushOfflineSettings", Called<OfflineNotifyModule>},
      {"game.order.info", "PushForOrderInfo", Called<OrderManager>},
      {"game.order.info.all", "PushForOrderInfo", Called<OrderManager>},
      {"game.product.info", "", Called<BuildTimeManager>},
      {"game.product.update", "PushProductUpdateInfo", Called<BuildDataModule>},
      {"game.rate.guide", "PushRateGuide", Called<EvaluateModule>},
      {"game.recommend.friend", "PushRecommendFriend", Called<FriendsDataManager>},
      {"game.resource.change", "UserResourceChange", Called<StashModule>},
      {"game.social.change.message", "PushUserMessageChange", Called<SocialMessageBoardModule>},
      {"game.social.notify.new", "PushNewSocialNotify", Called<SocialRecordModule>},
      {"game.theme.card.change", "ThemeCardInfo", Called<IslandModule>},
      {"game.tmp.store.info", "PushTmpStoreInfo", Called<StashModule>},
      {"game.turntable.info.v2", "PushTurntableInfos", Called<ResourceWheelModule>},
      {"game.unit.lock.change", "PushUnitLockListChange", Called<StashModule>},
      {"game.unit.store.change", "PushForUserUnitStoreChange", Called<StashModule>},
      {"game.upgrade.cvc", "PushUpgradeCvc", Called<BuildDataManager>},
      {"game.user.experience", "PushUserExperience", Called<AchievementsDataManager>},
      {"game.user.experience.change", "PushUserExperience", Called<AchievementsDataManager>},
      {"game.user.product.info", "PushUserProductInfoList", Called<BuildTimeManager>},
      {"game.user.prog", "GameUserProg", Called<ProgDataModule>},
      {"game.user.state", "PushUserState", Called<WorldChatModule>},
      {"game.user.trade.change", "PushUserTradeChange", Called<TradeModule>},
      {"game.user.trade.info", "PushUserTradeInfo", Called<TradeModule>},
      {"game.user.upgrade.info", "PushUserUpgradeInfo", Called<NewPlayerData>},
      {"gameplay.chest.get", "PlayDataChestResp", Called<CollectModule>},
      {"gameplay.data.action", "", Called<CollectModule>},
      {"gameplay.data.find", "PlayDataFindResp", Called<CollectModule>},
      {"gameplay.event", "GamePlayEventResp", Called<CollectModule>},
      {"gameplay.start", "StartGamePlayResp", Called<CollectModule>},
      {"guild.league.history", "GetGuildLeagueHistoryResp", Called<GuildLeagueModule>},
      {"guild.league.info", "GetGuildLeagueRankResp", Called<GuildLeagueModule>},
      {"help.query.content", "HelpQueryContentResp", Called<GuildModule>},
      {"mail.add", "PushFailureMailId", Called<MailModule>},
      {"npc.change.target", "", Called<NpcSkinModule>},
      {"npc.chest.open", "", Called<RechargeStoreModule>},
      {"npc.energy.exchange", "", Called<NpcStaminaModule>},
      {"npc.get.steal.reward", "NpcStealRewardResp", Called<CropStealingModule>},
      {"npc.level.up.v2", "", Called<NpcDevelopmentModule>},
      {"npc.skill.level.up", "", Called<NpcSkinModule>},
      {"npc.skin.buy", "", Called<NpcSkinModule>},
      {"npc.skin.save", "", Called<NpcSkinModule>},
      {"npc.steal.apply", "", Called<CropStealingModule>},
      {"npc.steal.drive.deal", "NpcDealStealDriveRsp", Called<CropStealingModule>},
      {"npc.steal.recall", "NpcStealRecallRsp", Called<CropStealingModule>},
      {"produce.multi.make", "MultiMakeProductResp", Called<BuildTimeManager>},
      {"produce.slot.unlock", "UnlockProductSlotResp", Called<ProductModule>},
      {"resource.clover.box", "CloverExchangeBoxResp", Called<SendGiftModule>},
      {"resource.props.exchange", "", Called<RechargeStoreModule>},
      {"resource.time.exchange", "", Called<GuideModule>},
      {"resource.unit.collect", "", Called<BubbleModule>},
      {"resource.unit.multi.operate", "MultiOperateUnitResp", Called<BuildDataModule, PropItemModule>},
      {"rpc.npc.tips", "GetNpcTipsResp", Called<NpcModule>},
      {"rpc.user.info.get", "GetUserInfoResp", Called<GameManager>},
      {"shop.daily.gem", "GemShopResp", Called<RechargeStoreModule>},
      {"social.follow.info", "GetFollowInfoResp", Called<FriendsDataManager>},
      {"social.list", "GetSocialNotifyListResp", Called<SocialRecordModule>},
      {"social.message.info", "GetUserMessageInfoResp", Called<SocialMessageBoardModule>},
      {"task.record.get", "GetTaskRecordResp", Called<TaskModule>},
      {"trade.buy", "", Called<ProductModule>},
      {"trade.buy.permit.cnt", "TradeBuyPermitCntResp", Called<TradeModule>},
      {"trade.open.ad", "UserTradeOpenAdResp", Called<TradeModule>},
      {"trade.shelve", "UserTradeShelveResp", Called<TradeModule>},
      {"trade.slot.unlock", "", Called<TradeModule>},
      {"trade.unshelve", "", Called<TradeModule>},
      {"trade.world", "WorldTradeResp", Called<TradeModule>},
      {"user.asset.get", "GetUserAssetResp", Called<BuildDataManager>},
      {"user.game.config", "GetGameConfigResp", Called<GameManager>},
      {"user.info.get", "QueryUserInfoResp", Called<FriendsDataManager>},
      {"user.report.resource", "PushGiftPackage", Called<RechargeStoreModule>},
      {"user.server.time", "PushServerTimeToClientResp", Called<ServerTimeManager>},
  };
  for (const auto& binding : bindings) {
    // All rows go through the same assertions, so without the event's name a failure wouldn't tell
    // which row it came from.
    SCOPED_TRACE(binding.event);
    // Made anew for each row. Many rows name the same module, such as CollectModule for both
    // "game.bait.info" and "gameplay.start", and one left over from an earlier row would let a
    // later row pass without its handler being called.
    engine::Run run;  // without any module yet
    LogCapture log;
    ServerEventManager events;
    events.Init();
    // Rows without a payload type skip this part, because their handlers don't parse and a bad
    // payload would produce no error to look at.
    if (!binding.payload.empty()) {
      // A bad payload is used to learn the bound type: the error names the message that the parse
      // was tried with. For "game.bait.info" the last line must end with " is no
      // game_social_sdk.BaitInfo".
      events.DispatchEvent(Envelope(binding.event, "\x0a"));
      // Stops the test before back() is called on an empty list, which would be undefined.
      ASSERT_FALSE(log.Lines().empty());
      // The fixed words in front of the type are compared too, so a type whose longer name merely
      // ends in the expected one doesn't pass.
      EXPECT_TRUE(log.Lines().back().text.ends_with(" is no game_social_sdk." + binding.payload));
    }
    // The second dispatch carries an empty payload, which parses to default values, so this time
    // the handler itself runs and brings its module into being.
    events.DispatchEvent(Envelope(binding.event));
    EXPECT_TRUE(binding.called());
    // Other lines are allowed: the bad payload above has left one, and a handler may complain
    // about a message full of defaults. What is ruled out is that the name has no binding, and for
    // Called<> this and the type check are the whole proof.
    EXPECT_FALSE(log.Has("未找到事件处理方法"));
  }
}

TEST_F(ServerEventManagerTest, OnlyARefusedCollectReachesTheIsland) {
  events_.Init();
  ws::Resp collected = Envelope("activity.island.collect");
  // The error code is still 0 here, so the event is handled without the module being created.
  events_.DispatchEvent(collected);
  EXPECT_FALSE(Called<IslandModule>());
  // The same envelope is sent again with an error code other than 0. The order of the two
  // dispatches matters: both use the fixture's run, and once the module existed the check for its
  // absence could no longer succeed.
  collected.mutable_pushdata()->set_errcode(317);
  events_.DispatchEvent(collected);
  EXPECT_TRUE(Called<IslandModule>());
}

}  // namespace
}  // namespace game
