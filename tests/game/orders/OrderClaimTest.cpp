// Wherever goods are used up, the player reads that an order waits for them, or that their animals do.
#include "game/items/OrderClaim.h"
#include "game/map/BuildDataManager.h"
#include "game/npc/NpcModule.h"
#include "game/npc/ui/NpcTaskDialog.h"
#include "game/orders/AddGoodsDialog.h"
#include "game/orders/HarborDialog.h"
#include "game/orders/PlaneDialog.h"
#include "game/player/catalogue/ItemInfo.h"
#include "game/player/warehouse/StashDialog.h"
#include "game/production/decorations/DecorationSelectFactoryDialog.h"
#include "game/production/factories/AnimalDialog.h"
#include "game/tasks/TaskInfo.h"
#include "game/tasks/TaskSources.h"
#include "game/ui/Words.h"
#include "server/features/Visitors.h"
#include "tests/game/npc/Villagers.h"
#include "tests/game/orders/Trader.h"

namespace game {
namespace {

class OrderClaimTest : WithPeople, public Trader {
 protected:
  // One that wishes for wheat.
  std::string Visitor() {
    EXPECT_TRUE(test.PlayUntil([] { return !TaskSources::ShownNpcTasks().empty(); }, 200));
    const ws::TaskCommonInfo& wish = *TaskSources::ShownNpcTasks().front();
    Have(ConditionOf(wish).condneedid(), ConditionOf(wish).condneednum());
    visitorsWish_ = {ConditionOf(wish).condneedid(), ConditionOf(wish).condneednum()};
    return NpcVisitors::GetNpcByTaskId(wish.taskid());
  }

  void FeedAnimals(int feed = 30) {
    for (const int product : {kEgg, kMilk, kWool}) Have(ItemInfo::GetItemCostList(product).front().id, feed);
  }

  // How much of its window lies under the sign, as a part of that.
  float Hidden() const {
    const Object* claim = person.Find("claim");
    const Rect sign = Box::Of(claim)->OnScreen();
    const auto under = [&](const Object& view) {
      std::vector<Rect> parts;
      AddWords(view, parts), AddPictures(view, parts);
      return HiddenWords(sign, parts);
    };
    return (under(*GameManager::UIModule().GetTopDialog()->object) - under(*claim)) /
           (sign.width * sign.height);
  }

  ItemConf visitorsWish_;
};

TEST_F(OrderClaimTest, WhatTheAnimalsLackIsNotToSpare) {
  for (const OrderType type : {OrderType::Plane, OrderType::Train})
    for (const ws::UserOrderInfo* order : GameManager::OrderManager().GetOrderList(type))
      Asking(*order, {{kBread, 1}});
  const auto offers = [this] {
    AddGoodsDialog::ShowDialog({}, StashType::Crop);
    test.Play(1);
    const bool warns = person.Sees("claim");
    GameManager::UIModule().CloseAllDialogs();
    test.Play(0.5);
    return warns;
  };
  FeedAnimals(0);
  Have(kWheat, 4);
  EXPECT_TRUE(offers());
  FeedAnimals();
  EXPECT_FALSE(offers());
}

TEST_F(OrderClaimTest, EveryPlaceThatTakesGoodsTellsThatAnOrderWantsThem) {
  const std::string visitor = Visitor();
  constexpr int kPlenty = 40;
  Have(kWheat, kPlenty);
  FeedAnimals();
  for (const OrderType type : {OrderType::Plane, OrderType::Train})
    for (const ws::UserOrderInfo* order : GameManager::OrderManager().GetOrderList(type))
      Asking(*order, {{kWheat, 1}});
  const ws::UserOrderInfo plane = Order(OrderType::Plane, 0), ship = Order(OrderType::Train, 0);

  const std::pair<const char*, std::function<void()>> places[] = {
      {"recipe",
       [] { AnimalDialog::ShowDialog(engine::Run::Get<BuildDataManager>().GetUnits(kBakery).front()->uid); }},
      {"stall", [] { AddGoodsDialog::ShowDialog({}, StashType::Crop); }},
      {"warehouse",
       [this] {
         StashDialog::ShowDialog(StashType::Crop);
         Tap("StashDialog/grid/0/cell");
       }},
      {"decoration",
       [] {
         DecorationSelectFactoryDialog::ShowDialog({kTree, 60, 1, {{kWheat, 2}}});
       }},
      {"visitor", [&] { NpcTaskDialog::ShowDialog(visitor); }},
      {"plane", [&] { PlaneDialog::ShowDialog(OrderPanelType::Self, plane.orderid()); }},
      {"ship",
       [this] {
         HarborDialog::ShowDialog(HarborPanelType::Self);
         Tap("crate0/button");
       }},
  };
  std::vector<server::OrderGoods> crops{{visitorsWish_.id, 99}};
  for (const ItemConf& crop : GameManager::PlayerData().GetProductList(StashType::Crop))
    if (crop.id != visitorsWish_.id) crops.push_back({crop.id, 99});
  for (const bool isWanted : {true, false}) {
    Asking(Order(OrderType::Plane, 1), isWanted ? crops : std::vector<server::OrderGoods>{{kWheat, 1}});
    for (const auto& [place, open] : places) {
      SCOPED_TRACE(place);
      open();
      test.Play(1);
      EXPECT_EQ(person.Sees("claim"), isWanted);
      if (isWanted) EXPECT_LT(Hidden(), 0.1f);  // the harbor has words under the card of a crate
      album.Add(fmt::format("claim-{}-{}", place, isWanted));
      GameManager::UIModule().CloseAllUIDialogAndFrame();
      test.Play(0.5);
    }
  }
}

}  // namespace
}  // namespace game
