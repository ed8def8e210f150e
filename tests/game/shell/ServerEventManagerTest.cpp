#include "game/shell/ServerEventManager.h"

#include "engine/core/Log.h"
#include "engine/core/Run.h"
#include "game/protocol/Game.h"

namespace game {
namespace {

struct Owner {
  int count = 0;
  int errCode = 0;
  void Take(const ws::CommonItem& item) { count += item.itemnumber(); }
  void TakeAll(const ws::Resp& resp) { errCode = resp.pushdata().errcode(); }
  void Hear() { ++count; }
  void Fail() { throw std::logic_error("no such item"); }
};

ws::Resp Envelope(std::string event, std::string data = "") {
  ws::Resp resp;
  resp.mutable_pushdata()->set_event(std::move(event));
  resp.mutable_pushdata()->set_data(std::move(data));
  return resp;
}

class ServerEventManagerTest : public testing::Test {
 protected:
  engine::Run run_;
  LogCapture log_;
  ServerEventManager events_;
};

TEST_F(ServerEventManagerTest, TheParameterSaysWhatThePayloadIsReadAs) {
  events_.Push("item", &Owner::Take);
  events_.Push("envelope", &Owner::TakeAll);
  events_.Push("signal", &Owner::Hear);

  ws::CommonItem item;
  item.set_itemnumber(5);
  events_.DispatchEvent(Envelope("item", item.SerializeAsString()));
  EXPECT_EQ(engine::Run::Get<Owner>().count, 5);

  ws::Resp refused = Envelope("envelope", "\x0a");
  refused.mutable_pushdata()->set_errcode(1012);
  events_.DispatchEvent(refused);
  EXPECT_EQ(engine::Run::Get<Owner>().errCode, 1012);

  events_.DispatchEvent(Envelope("signal", "\x0a"));
  EXPECT_EQ(engine::Run::Get<Owner>().count, 6);
  EXPECT_TRUE(log_.Lines().empty());
}

TEST_F(ServerEventManagerTest, AFailureEndsAtTheDispatch) {
  events_.Push("item", &Owner::Take);
  events_.Push("signal", &Owner::Fail);
  events_.DispatchEvent(Envelope("signal"));
  events_.DispatchEvent(Envelope("item", "\x0a"));
  events_.DispatchEvent(Envelope("Item"));
  ASSERT_EQ(log_.Lines().size(), 3u);
  EXPECT_EQ(log_.Lines()[0].text, "事件signal 异常： std::logic_error: no such item");
  EXPECT_TRUE(log_.Lines()[1].text.starts_with("事件item 异常： "));
  EXPECT_EQ(log_.Lines()[2].text, "未找到事件处理方法: Item");
}

// Every event that the server sends has its handler, and those that read the payload notice a broken one.
TEST_F(ServerEventManagerTest, EveryEventIsBound) {
  const std::vector<std::string> parsed = {"41201",
                                           "activity.get.reward",

                                           "activity.island.info",
                                           "activity.prog.claim",
                                           "bp.chest.open",
                                           "building.confirm.unlock.region",
                                           "building.map.unlock",
                                           "building.start.unlock.region",
                                           "friend.asset.get",
                                           "friend.gift.claim",
                                           "friend.help.gift.info",
                                           "friend.visit.user",
                                           "game.activity.change",
                                           "game.activity.info",
                                           "game.ad.info.change",
                                           "game.bait.info",
                                           "game.buff.all",
                                           "game.buff.info",
                                           "game.build.activity.info",
                                           "game.building.update",
                                           "game.clover.chest.info",
                                           "game.daily.sign.info",
                                           "game.daily.task",
                                           "game.daily.task.change",
                                           "game.decoration.unlock",
                                           "game.friend.gift",
                                           "game.friend.gift.change",
                                           "game.friend.gift.count",
                                           "game.friend.help.gift",
                                           "game.friend.help.gift.change",
                                           "game.friend.help.info",
                                           "game.gameplay.data",
                                           "game.gameplay.data.change",
                                           "game.gem.shop.info",
                                           "game.gift.change",
                                           "game.gift.info",
                                           "game.harbor.refresh.time",
                                           "game.help.info.sync",
                                           "game.island.gen.item",
                                           "game.island.task",
                                           "game.island.task.change",
                                           "game.league.info.change",
                                           "game.league.info.multi",
                                           "game.life.info",
                                           "game.mail.box.info",
                                           "game.material.info",
                                           "game.medal.task.tip",
                                           "game.new.medal.change",
                                           "game.new.task.info",
                                           "game.noc.product.info",
                                           "game.npc.chest.info",
                                           "game.npc.config",
                                           "game.npc.dialog",
                                           "game.npc.energy.change",
                                           "game.npc.info",
                                           "game.npc.info.new",
                                           "game.npc.steal.data",
                                           "game.npc.steal.drive",
                                           "game.npc.steal.recall",
                                           "game.offline.settings",
                                           "game.order.info",
                                           "game.order.info.all",
                                           "game.product.update",
                                           "game.rate.guide",
                                           "game.recommend.friend",
                                           "game.resource.change",
                                           "game.social.change.message",
                                           "game.social.notify.new",
                                           "game.theme.card.change",
                                           "game.tmp.store.info",
                                           "game.turntable.info.v2",
                                           "game.unit.lock.change",
                                           "game.unit.store.change",
                                           "game.upgrade.cvc",
                                           "game.user.experience",
                                           "game.user.experience.change",
                                           "game.user.product.info",
                                           "game.user.prog",
                                           "game.user.state",
                                           "game.user.trade.change",
                                           "game.user.trade.info",
                                           "game.user.upgrade.info",
                                           "gameplay.chest.get",
                                           "gameplay.data.find",
                                           "gameplay.event",
                                           "gameplay.start",
                                           "guild.league.history",
                                           "guild.league.info",
                                           "help.query.content",
                                           "mail.add",
                                           "npc.get.steal.reward",
                                           "npc.steal.drive.deal",
                                           "npc.steal.recall",
                                           "produce.multi.make",
                                           "produce.slot.unlock",
                                           "resource.clover.box",
                                           "resource.unit.multi.operate",
                                           "rpc.npc.tips",
                                           "rpc.user.info.get",
                                           "shop.daily.gem",
                                           "social.follow.info",
                                           "social.list",
                                           "social.message.info",
                                           "task.record.get",
                                           "trade.buy.permit.cnt",
                                           "trade.open.ad",
                                           "trade.shelve",
                                           "trade.world",
                                           "user.asset.get",
                                           "user.game.config",
                                           "user.info.get",
                                           "user.report.resource",
                                           "user.server.time"};
  const std::vector<std::string> unread = {"activity.island.collect",
                                           "achv.medal.get",
                                           "achv.medal.info",
                                           "achv.medal.info.new",
                                           "achv.medal.task",
                                           "activity.get.info",
                                           "activity.league.info",
                                           "activity.turn.draw",
                                           "friend.gift.send",
                                           "friend.help.launch",
                                           "friend.help.submit",
                                           "game.bp.info",
                                           "game.build.time.change",
                                           "game.change.task.info",
                                           "game.enter.v2",
                                           "game.league.status.info",
                                           "game.npc.res.info",
                                           "game.product.info",
                                           "gameplay.data.action",
                                           "npc.change.target",
                                           "npc.chest.open",
                                           "npc.energy.exchange",
                                           "npc.level.up.v2",
                                           "npc.skill.level.up",
                                           "npc.skin.buy",
                                           "npc.skin.save",
                                           "npc.steal.apply",
                                           "resource.props.exchange",
                                           "resource.time.exchange",
                                           "resource.unit.collect",
                                           "trade.buy",
                                           "trade.slot.unlock",
                                           "trade.unshelve"};
  events_.Init();
  for (const std::string& event : parsed) {
    events_.DispatchEvent(Envelope(event, "\x0a"));
    EXPECT_TRUE(log_.Has("事件" + event + " 异常： ")) << event;
  }
  for (const std::string& event : unread) events_.DispatchEvent(Envelope(event, ""));
  EXPECT_FALSE(log_.Has("未找到事件处理方法"));
}

}  // namespace
}  // namespace game
