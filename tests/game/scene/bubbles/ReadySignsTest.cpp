// The signs over all places in which something is ready. The next of them waits for the next tap, so none
// opens a window that would lie over it.
#include "game/player/catalogue/ItemInfo.h"
#include "game/rules/GridUtil.h"
#include "game/scene/SpecialBuildingUnitId.h"
#include "game/scene/bubbles/ShortcutBubbles.h"
#include "game/ui/UIModule.h"
#include "server/content/Content.h"
#include "server/features/Production.h"
#include "server/features/Raccoons.h"
#include "server/features/Warehouse.h"
#include "tests/game/scene/bubbles/BubbleFarm.h"

namespace game {
namespace {

constexpr int kUntilWheatRots = 6 * 3600;
constexpr int kHost = 90004, kTower = int(SpecialBuildingUnitId::CropStealingHalt);

// The tests prepare the state of the server before Enter(), then look for the signs and tap them
// on the screen as a player would.
class ReadySignsTest : public BubbleFarm {
 protected:
  ReadySignsTest() : BubbleFarm(Level{40}) {}

  // Returns the kinds of buildings that make something.
  std::set<int> FinishWork() {
    std::set<int> kinds;
    test.server.realm.Do([&] {
      server::Player& owner = ServerPlayer();
      int64_t name = 900;
      for (auto& [id, product] : server::EditProducts(owner, server::Now())) {
        const int unit = server::GetBuilding(owner, id).unit;
        const std::vector<int>& makes = server::Data().buildings.GetOrDefault(unit)->productIdList;
        // Fields, buildings without products and those without an output slot are passed over, so
        // their kinds are not in the result and no sign is demanded of them.
        if (unit == kPlowland || makes.empty() || product.output.empty()) continue;
        ProductSlot& ready = product.output.front();
        ready.itemId = makes.front();
        ready.state = SlotStatus::Complete;
        ready.finishTime = server::Now();
        // The ids count up from 901, so no two of the finished products share one.
        ready.productId = ++name;
        kinds.insert(unit);
      }
    });
    return kinds;
  }
  void FillStore(int item) {
    test.server.realm.Do([&] { server::StoreGoods(ServerPlayer(), {{item, 5000}}); });
  }
  // Null when none can be seen over it, from wherever one looks: others may leave it no room.
  BubbleProductStatePrefab* SignOver(Object& building) {
    // The camera jumps to one distance after another and stops at the first from which the sign is
    // seen. A sign that exists but is not seen leads to the next distance.
    for (const float distance : {45.f, 25.f, 60.f}) {
      engine::Run::Get<CameraPerspective>().FocusCameraOnGameObject(building.Position(),
                                                                    {.distance = distance, .seconds = 0});
      test.Play(0.5);
      auto* sign = bubbles.Get<BubbleProductStatePrefab>(building);
      if (sign && sign->IsSeen()) return sign;
    }
    return nullptr;
  }
  void TapSign(const BubbleProductStatePrefab& sign) {
    person.TapAt(Shown(*sign.onClickBtn).Center());
    test.Play(1);
  }
};

TEST_F(ReadySignsTest, ATapTakesInWhatTheyShowAndOpensNothing) {
  std::set<int> kinds = FinishWork();
  // With few kinds the loop below would prove little.
  ASSERT_GT(kinds.size(), 15u);
  FillStore(kWheat);
  test.server.realm.Do([&] {
    // All temporary goods are taken out before the three wheat are stored, so what is left over
    // from filling the store doesn't mix with them.
    server::TakeTemporaryGoods(ServerPlayer(), server::TemporaryGoods(ServerPlayer()));
    server::StoreGoods(ServerPlayer(), {{kWheat, 3}});
    server::Player& host = test.server.realm.GetPlayer(kHost);
    auto& plots = server::EditProducts(host, server::Now());
    // The host needs a plowland with an output slot here: the entry that is found is used right
    // away.
    const auto field = std::ranges::find_if(
        plots, [&](const auto& entry) { return server::GetBuilding(host, entry.first).unit == kPlowland; });
    ProductSlot& crop = field->second.output.front();
    crop.itemId = kWheat;
    crop.state = SlotStatus::Complete;
    // The crop must be complete before it is stolen. The theft is dated 300 seconds, or five
    // minutes, back.
    server::Steal(ServerPlayer(), 1, host, field->first, server::Now() - 300);
  });
  // FinishWork() returns just the buildings that make something. The signs of these two come from
  // the goods stored and stolen above.
  kinds.insert({kTemporaryStash, kTower});
  Enter();
  test.clock.Step(kUntilWheatRots);
  test.Play(3);
  // Windows that are open by now must go first, or they would be blamed on the first tap.
  GameManager::UIModule().CloseAllUIDialogAndFrame();
  test.Play(1);
  for (const int kind : kinds) {
    Object& building = Building(First(kind));
    // The Ref turns null when the sign is destroyed, which is how its disappearance is noticed
    // after the tap.
    const Ref<BubbleProductStatePrefab> sign = SignOver(building);
    const std::string name = ItemInfo::GetNameByUnitId(kind).Str();
    ASSERT_TRUE(sign) << name;
    TapSign(*sign);
    EXPECT_FALSE(sign) << name << " still has it";
    EXPECT_TRUE(GameManager::UIModule().IsIslandInFront()) << name << " has opened something";
    // A window opened by one kind would otherwise cover the signs of those that follow and make
    // them fail too.
    GameManager::UIModule().CloseAllUIDialogAndFrame();
  }
  test.Play(2);
  EXPECT_EQ(Differences(), "");
}

TEST_F(ReadySignsTest, OneStaysAndSaysSoWhileItsWarehouseIsFull) {
  FinishWork();
  test.server.realm.Do([&] {
    const int size = GetStashKeyByStashType(StashType::Product);
    // The warehouse grows by one until the data has no entry for the next size. If the last entry
    // is 5 and the count is 4, one more is given, then 6 is not found and the loop ends.
    while (
        server::Data().warehouses.Find(int(StashType::Product), server::CountItem(ServerPlayer(), size) + 1))
      server::GiveItems(ServerPlayer(), {{size, 1}});
  });
  // The bread comes after the growth, because each larger size could make room again.
  FillStore(kBread);
  Enter();
  GameManager::UIModule().CloseAllUIDialogAndFrame();
  test.Play(1);
  const Ref<BubbleProductStatePrefab> sign = SignOver(Building(First(kBakery)));
  ASSERT_TRUE(sign);
  TapSign(*sign);
  // The Ref is still set, so the tap has left the sign in place.
  EXPECT_TRUE(sign);
  EXPECT_TRUE(person.Sees("StashFullDialog"));
}

}  // namespace
}  // namespace game
