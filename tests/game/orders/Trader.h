// A player of level 12 with orders, at the game.
#pragma once
#include <gtest/gtest.h>

#include "game/config/language/LanguageManager.h"
#include "game/orders/OrderBoard.h"
#include "game/orders/OrderManager.h"
#include "game/player/NewPlayerData.h"
#include "game/ui/UIModule.h"
#include "server/features/Orders.h"
#include "tests/game/scene/Farm.h"

namespace game {

class Trader : public testing::Test, protected Farm {
 protected:
  explicit Trader(int level = 12) : Farm(Level{level}) {}

  void SetUp() override {
    ASSERT_TRUE(test.PlayToHome());
    test.Play(2);
    GameManager::UIModule().CloseAllDialogs();
    Have(kDiamondKey, 200);
  }
  void TearDown() override {
    test.Play(1);
    EXPECT_EQ(Differences(), "");
  }

  static constexpr int kNeighbourComes = 20 * 60;  // seconds after a plea for help, at the latest
  void Skip(int seconds) {
    test.clock.Step(seconds);
    test.Play(2);
  }
  // Takes the picture in both languages.
  void Picture(const std::string& name) {
    for (const char* language : {"zh", "en"}) {
      LanguageManager::SelectLang(language);
      test.Play(0.4);
      album.Add(name + "-" + language);
    }
  }

  static int Count(int item) { return GameManager::PlayerData().GetItemNum(item); }
  void Have(int item, int count) {
    test.server.realm.Do([&] {
      const int more = count - server::CountItem(ServerPlayer(), item);
      more > 0 ? server::GiveItems(ServerPlayer(), {{item, more}})
               : server::PayItems(ServerPlayer(), {{item, -more}});
    });
    test.Play(0.2);
  }

  // The order in that place of its board.
  static ws::UserOrderInfo Order(OrderType type, size_t place) {
    return *(type == OrderType::Plane ? OrderBoard::OwnOrders()
                                      : GameManager::OrderManager().GetOrderList(type))
                .at(place);
  }
  static ws::UserOrderInfo Now(const ws::UserOrderInfo& order) {
    const ws::UserOrderInfo* found = GameManager::OrderManager().GetOrderById(order.orderid());
    return found ? *found : ws::UserOrderInfo();
  }
  // The server changes the order: it asks for these goods instead. By value, since a board that is shown
  // replaces its own with the news.
  ws::UserOrderInfo Asking(ws::UserOrderInfo order, std::vector<server::OrderGoods> goods) {
    test.server.realm.Do([&] {
      server::Order& own = server::EditOrder(ServerPlayer(), order.orderid());
      own.goods = goods;
      server::TellOrder(ServerPlayer(), own);
    });
    test.Play(0.2);
    return Now(order);
  }
};

}  // namespace game
