// Hands go on where they have fed, collected, baked and sown, also when nothing is left to do there. No price
// lies there. So none has to wait, and who wants to pay does so at the first try.
#include "engine/ui/Box.h"
#include "game/player/catalogue/BuildingInfo.h"
#include "game/scene/world/Plant.h"
#include "game/ui/UIModule.h"
#include "tests/game/production/Workshop.h"

namespace game {
namespace {

// Checks that taps out of habit cost no gems and that a deliberate tap on a price pays at once.
// Each test sets some work going, taps all over its places for a while, and then waits for the
// price and taps it a single time. The count of gems before and after decides.
struct HabitTapsTest : Workshop {
  Rect PlaceOf(std::string_view path) const {
    const Object* thing = person.Find(path);
    EXPECT_TRUE(thing) << path;
    // A path that isn't found is reported as a failure, and the empty rectangle lets the test go
    // on without touching null.
    return thing ? Box::Of(thing)->OnScreen() : Rect();
  }
  Vec2 Middle(std::string_view path) const { return PlaceOf(path).Center(); }
  // All over those things, as fingers land there.
  std::vector<Vec2> Over(const std::vector<std::string>& paths) const {
    std::vector<Vec2> places;
    for (const std::string& path : paths)
      for (const Vec2 share : {Vec2(0.5f, 0.2f), {0.3f, 0.5f}, {0.7f, 0.9f}}) {
        const Rect place = PlaceOf(path);
        // The shares are fractions of the thing's size. For one at (100, 200) of 80 by 50 the
        // three taps land on (140, 210), (124, 225) and (156, 245).
        places.push_back(Vec2(place.x, place.y) + share * place.Size());
      }
    return places;
  }
  void ExpectHabitTapsToBeFree(const std::vector<Vec2>& places) {
    const int gems = Count(kDiamondKey);
    // Uneven waits let the rounds of taps fall on different moments, both soon after the work and
    // well after it.
    for (const double wait : {0.2, 0.9, 0.6, 1.5}) {
      test.Play(wait);
      for (const Vec2 place : places) person.TapAt(place);
      EXPECT_EQ(Count(kDiamondKey), gems);
    }
  }
  void ExpectTheFirstTapToPay(std::string_view price) {
    const int gems = Count(kDiamondKey);
    ASSERT_TRUE(person.WaitFor(price));
    // Half a second lets the price come to rest before its place is read for the tap.
    test.Play(0.5);
    person.TapAt(Middle(price));
    test.Play(0.3);
    if (person.Sees("SlotExpansionDialog")) Tap("SlotExpansionDialog/ok");  // it would be missed
    EXPECT_LT(Count(kDiamondKey), gems);
  }
  // Enough of what its first product takes.
  void Fill(int unitId) {
    // Twenty times the recipe: where the product takes 3 of something, 60 are given, enough for
    // each round of the test.
    for (const ItemConf& cost : ItemInfo::GetItemCostList(BuildingInfo::GetProductIdList(unitId).front()))
      Give({{cost.id, 20 * cost.num}});
  }
};

TEST_F(HabitTapsTest, InPens) {
  constexpr int kCows = 1205, kOtters = 303205;
  test.server.realm.Do([&] {
    auto& island = ServerPlayer().Edit<server::Island>();
    int z = 39;
    // Done on the server before Start, so that the player already owns these pens. The cells lie 3
    // apart, at 42, 45 and 48, and each building takes a fresh id.
    for (const int unit : {kBeeFarm, kFishFarm, kOtters})
      island.buildings[++island.lastId] = {.unit = unit, .cell = {40, 0, z += 3}};
  });
  Start({{kExpKey, 1'000'000}, {kDiamondKey, 1000}});
  for (const int unit : {kCoop, kCows, kBeeFarm, kFishFarm, kOtters}) {
    SCOPED_TRACE(unit);
    Fill(unit);
    Open(unit);
    const auto feed = [&] {
      person.DragAlong({Middle("products/0"), Middle("slots/0/back"), Middle("slots/2/back")});
    };
    // The places are read once and used again later, when other things may lie there.
    const std::vector<Vec2> stalls = Over({"slots/0/back", "slots/1/back", "slots/2/back"});
    feed();
    ExpectHabitTapsToBeFree(stalls);
    Pass(36'000);
    person.DragAt(stalls.front(), stalls.back());
    feed();
    ExpectTheFirstTapToPay("slots/1/finishButton");
    // Once the price is paid the same stalls are tapped again, since that payment must not lead to
    // another.
    ExpectHabitTapsToBeFree(stalls);
    GameManager::UIModule().CloseAllDialogs();
  }
}

TEST_F(HabitTapsTest, InWorkshops) {
  Start({{kDiamondKey, 1000}});
  for (const int unit : {kBakery, kFeedMill}) {
    SCOPED_TRACE(unit);
    Fill(unit);
    Open(unit);
    const auto begin = [&] { person.DragAt(Middle("products/0"), Middle("waitSlots/1")); };
    // Covers the slots where work waits and those where goods are collected, as the hand goes on
    // in both.
    const std::vector<Vec2> boxes =
        Over({"waitSlots/0", "waitSlots/1", "harvest/0", "harvest/1", "harvest/2"});
    begin();
    ExpectHabitTapsToBeFree(boxes);
    Pass(3600);
    person.DragAt(Middle("harvest/0"), Middle("harvest/2"));
    ExpectHabitTapsToBeFree(boxes);

    // Who knows where the price comes is there before it.
    begin();
    // A little below the middle: for a box 200 high that is 20 down. These taps start before the
    // price shows, and the tap after them must still pay.
    const Vec2 price = Middle("inProduction") - Vec2(0, 0.1f * PlaceOf("inProduction").height);
    while (!person.Sees("inProduction/finishButton")) {
      person.TapAt(price);
      test.Play(0.2);
    }
    ExpectTheFirstTapToPay("inProduction/finishButton");
    GameManager::UIModule().CloseAllDialogs();
  }
}

TEST_F(HabitTapsTest, InTheFields) {
  Start({{kDiamondKey, 1000}});
  const std::vector<Soil*>& plots = Soil::GetSoils();
  const auto sow = [&] {
    LookAt(plots.front()->object->Position());
    person.TapAt(OnScreen(*plots.front()->object));
    test.Play(1.2);
    DragOver("PlantPanel/seeds/0", plots);
    ASSERT_TRUE(plots.front()->plant);
  };
  sow();
  std::vector<Vec2> places;
  // Kept while the view is at rest after the sowing, and used for the taps from here to the end.
  for (const Soil* plot : plots) places.push_back(OnScreen(*plot->object));
  ExpectHabitTapsToBeFree(places);
  GameManager::UIModule().CloseAllUIDialogAndFrame();
  test.Play(1);
  // A single tap on a growing plot, with the strip closed, brings the bubble with its price.
  person.TapAt(places.back());
  album.Add("habit-field");
  ExpectTheFirstTapToPay("BubblePlanting/FinishNowBtn");
}

}  // namespace
}  // namespace game
