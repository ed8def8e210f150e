// A farm with a chicken coop and a feed mill beside its bakery, for a player whom the beginners'
// boost no longer helps.
#pragma once
#include <gtest/gtest.h>

#include "game/map/BuildDataManager.h"
#include "game/player/NewPlayerData.h"
#include "game/player/catalogue/ItemInfo.h"
#include "game/production/BuildTimeManager.h"
#include "game/production/factories/AnimalDialog.h"
#include "game/rules/ItemIds.h"
#include "server/content/Content.h"
#include "server/features/Island.h"
#include "server/features/Items.h"
#include "server/features/Production.h"
#include "tests/game/scene/Farm.h"

namespace game {

class Workshop : public testing::Test, protected Farm {
 protected:
  static constexpr int kCoop = 1305;

  // Signs in, with these on top of what a new player has.
  void Start(server::ItemCounts gifts = {}) {
    gifts.try_emplace(kExpKey, server::Data().levels.GetOrDefault(6)->exp);
    test.server.realm.Do([&] {
      auto& island = ServerPlayer().Edit<server::Island>();
      island.buildings[++island.lastId] = {.unit = kCoop, .cell = {44, 0, 47}};
      island.buildings[++island.lastId] = {.unit = kFeedMill, .cell = {44, 0, 43}};
      server::GiveItems(ServerPlayer(), gifts);
      // The sack that came with the first chickens is eaten.
      server::PayItems(ServerPlayer(), {{Feed(), server::CountItem(ServerPlayer(), Feed()) - gifts[Feed()]}});
    });
    ASSERT_TRUE(test.PlayToHome());
    test.Play(1);
  }
  void Give(const server::ItemCounts& gifts) {
    test.server.realm.Do([&] { server::GiveItems(ServerPlayer(), gifts); });
    test.Play(0.5);
  }
  // Takes away all but `count` of the item.
  void Leave(int itemId, int count) {
    test.server.realm.Do([&] { server::PayItems(ServerPlayer(), {{itemId, Count(itemId) - count}}); });
    test.Play(0.5);
  }
  void Pass(double seconds) {
    test.clock.Step(seconds);
    test.Play(1);
  }
  void Open(int unitId) {
    AnimalDialog::ShowDialog(UidOf(unitId));
    test.Play(1);
  }

  static Uid UidOf(int unitId) { return engine::Run::Get<BuildDataManager>().GetUnits(unitId).front()->uid; }
  static const UserProduct& Record(int unitId) {
    return *GameManager::BuildTimeManager().GetProduct(UidOf(unitId));
  }
  static int Count(int itemId) { return GameManager::PlayerData().GetItemNum(itemId); }
  static int Feed() {
    return engine::Run::Get<server::Content>().items.GetOrDefault(kEgg)->costList.front().id;
  }

  LogCapture log;
};

}  // namespace game
