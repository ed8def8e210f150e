// Who taps once more where something has just come or gone does nothing by it, and is heard a moment later.
#include <ranges>

#include "engine/ui/Canvas.h"
#include "game/map/BuildDataManager.h"
#include "game/orders/AdvertiseDialog.h"
#include "game/player/catalogue/ItemInfo.h"
#include "game/player/warehouse/StashDialog.h"
#include "game/production/factories/AnimalDialog.h"
#include "game/rules/ItemIds.h"
#include "game/scene/PlayerControlsMouse.h"
#include "game/scene/camera/TheCamera.h"
#include "game/scene/world/Construction.h"
#include "game/scene/world/Plant.h"
#include "game/scene/world/RoadEdit.h"
#include "game/ui/CloseButton.h"
#include "tests/game/orders/Trader.h"

namespace game {
namespace {

// Plays taps that come too soon after something has appeared or gone, and checks that they do
// nothing while a later one counts. Most cases are rows of a table: a deed changes the screen and
// usually leaves its last touch in `tapped`, then a shared loop repeats a touch at growing delays.
// The camera helpers move the island until a chosen thing lies under a given point of the window,
// so that one unmoving finger can meet two things in turn. Rows of a table run in order on the
// same farm, so a row may rest on what an earlier one left behind.
struct DoubtingHandsTest : Trader {
  // A missing thing yields the window's corner instead of a crash, so callers that need the thing
  // check for it themselves.
  static Vec2 PlaceOf(const Object* thing) { return thing ? Box::Of(thing)->OnScreen().Center() : Vec2(0); }
  void TapOn(std::string_view path) {
    // The place is noted before the tap, because the tap may take the thing away.
    tapped = PlaceOf(person.Find(path));
    EXPECT_TRUE(person.Tap(path));
  }
  // Harvests or sows one plot.
  void WorkInTheField() {
    // `next` outlives the call, so a later call goes on with another plot, and a plot that opens
    // neither window is passed over. On leaving the loop it is already one past `plot`. A failed
    // ASSERT here ends only this helper, not the test that called it.
    for (; !person.Sees("HarvestDialog") && !person.Sees("PlantPanel"); ++next) {
      ASSERT_LT(next, Soil::GetSoils().size());
      plot = Soil::GetSoils()[next];
      LookAt(plot->object->Position());
      test.Play(1);
      person.TapAt(OnScreen(*plot->object));
      test.Play(1);
    }
    BeginDrag(person.Sees("HarvestDialog") ? "HarvestDialog/collectButton" : "PlantPanel/seeds/0");
    DragTo(*plot);
    // The drag ends only when the finger is lifted, and a single frame keeps the callers' delays
    // counted from that moment.
    Run::Get<Input>().Push(InputEvent::Finger(InputEvent::Kind::FingerUp, 0, OnScreen(*plot->object)));
    test.Frame();
  }

  // Moves the view until what is at `place` lies there, in the window.
  void BringTo(Vec2 at, const std::function<Vec2()>& place) {
    // Each pass moves the view by the distance on the floor between the thing and the goal. With
    // the thing over x 12 and the goal over x 10, the view goes 2 further, and the goal then lies
    // over 12. `place` is asked anew each time, so a later pass corrects what the one before left
    // over.
    for (int i = 0; i < 5; ++i) {
      Vec3 from, to;
      PlayerControlsMouse::RaycastFloor(place(), from);
      PlayerControlsMouse::RaycastFloor(at, to);
      LookAt(Run::Get<TheCamera>().ViewCenter() + from - to);
      test.Play(1);
    }
  }
  // The same with a sign of what animals have given.
  void BringSignTo(Vec2 at) {
    const auto& map = Run::Get<BuildDataManager>();
    Ref<const Object> sign;
    for (const Uid uid : map.builtConstructions | std::views::keys) {
      LookAt(map.GetConstruction(uid)->object->Position());
      test.Play(0.5);
      sign = person.Find("onClickBtn");
      // The sign found may belong to a building far away, so only one within 300 of the window's
      // middle ends the search. Without a sign this distance means nothing, which is why the sign
      // is tested first below.
      const Vec2 off = PlaceOf(sign) - Run::Get<Canvases>().Window() / 2.f;
      if (sign && glm::length(off) < 300) break;
    }
    ASSERT_TRUE(sign);
    BringTo(at, [&] { return PlaceOf(sign); });
    // Something else may cover the sign at that point, and then the tap that follows would prove
    // nothing about it.
    const Object* touched = Run::Get<Canvases>().Touched(at);
    ASSERT_TRUE(touched && touched->IsChildOf(sign)) << (touched ? PathOf(*touched) : "nothing");
  }

  Vec2 tapped{0};  // the last touch of the deed
  // Index of the first plot not tried yet.
  size_t next = 0;
  // Null until WorkInTheField has chosen one.
  Soil* plot = nullptr;
};

TEST_F(DoubtingHandsTest, PressNothingTheyHaveNotSeen) {
  Skip(36'000);
  Have(kWheat, 100);
  Have(kCoinKey, 1'000'000);
  Have(kDiamondKey, 10'000);
  GameManager::UIModule().CloseAllDialogs();
  for (const auto* order : OrderBoard::OwnOrders()) Asking(*order, {{kWheat, 1}});
  std::string pressed;
  // Notes the path of each button that goes down, so that a failure names what was hit.
  const Subscription presses = Run::Get<ButtonPresses>().onDown.Subscribe(
      [&](const Button& button) { pressed += PathOf(*button.object) + " "; });
  // Reads `tapped` when it is called, not when the table is built, so it gives the place that the
  // deed has just left there.
  const auto again = [&] { return tapped; };
  const struct {
    std::string_view what;
    double unseen;  // so long after the deed a tap does nothing
    std::function<void()> deed;
    std::function<Vec2()> where;  // the finger taps then
  } cases[] = {
      {"an order's card after the work in the field", 1.2, [&] { WorkInTheField(); },
       [&] { return PlaceOf(person.Find("homeOrderPanel/0")); }},
      {"the card beside it", 1.2, [&] { WorkInTheField(); },
       [&] { return PlaceOf(person.Find("homeOrderPanel/1")); }},
      {"an order behind a question", 0.5,
       [&] {
         Tap("tradingBtn");
         Tap("refreshOrderBtn");
         test.Play(0.5);
         // On its left, where a card lies behind.
         tapped = PlaceOf(person.Find("ExtensionPopupDialog/cancelBtn")) - Vec2(90, 0);
         person.TapAt(tapped);
       },
       again},
      {"another paving after the tick", 0.5,
       [&] {
         RoadEdit::ShowFrame(RoadEdit::kRoad);
         test.Play(1);
         Tap("RoadEdit/slots/0/button");
         TapOn("RoadEdit/buildYes");
       },
       again},
      {"what lies behind a window's cross", 0.5,
       [&] {
         StashDialog::ShowDialog(StashType::Crop);
         test.Play(1);
         // Read before the tap, since the cross goes away with its window.
         tapped = PlaceOf(CloseButton::Crosses().front()->object);
         person.TapAt(tapped);
       },
       again},
      {"a sign of the island behind the trading post's cross", 0.5,
       [&] {
         const auto open = [&] {
           Tap("tradingBtn");
           tapped = PlaceOf(CloseButton::Crosses().front()->object);
         };
         // The first opening only tells where the cross lies. With the window closed, a sign is
         // brought to that very point, and the second opening covers it again, so the tap on the
         // cross has the sign right behind it.
         open();
         GameManager::UIModule().CloseAllDialogs();
         test.Play(2);
         BringSignTo(tapped);
         open();
         person.TapAt(tapped);
       },
       again},
  };
  for (const auto& one : cases) {
    SCOPED_TRACE(one.what);
    one.deed();
    double passed = 0;
    // Moments count from the deed, and `passed` turns them into waits of 0.2, 0.3 and 0.7. A case
    // with 0.5 unseen seconds stops after the second.
    for (const double moment : {0.2, 0.5, 1.2}) {
      if (moment > one.unseen) continue;
      test.Play(moment - std::exchange(passed, moment));
      pressed.clear();
      EXPECT_FALSE(Run::Get<Pointers>().Counts(one.where())) << "after " << moment;
      person.TapAt(one.where());
      EXPECT_EQ(pressed, "") << "after " << moment;
    }
    album.Add(fmt::format("doubt-{}", one.what));
    // The same place must count in the end, or a screen that ignored all touches would pass as
    // well.
    test.Play(1.5);
    EXPECT_TRUE(Run::Get<Pointers>().Counts(one.where())) << "it has been seen by now";
    GameManager::UIModule().CloseAllUIDialogAndFrame();
    test.Play(1);
  }
}

TEST_F(DoubtingHandsTest, BakeNothingByTappingTheBakeryTwice) {
  Have(kWheat, 100);
  GameManager::UIModule().CloseAllDialogs();
  const auto& map = Run::Get<BuildDataManager>();
  const Construction* bakery = map.GetConstruction(map.GetUnits(kBakery).front()->uid);
  const auto place = [&] { return OnScreen(bakery->object->Position() + Vec3(0, 1, 0)); };
  LookAt(bakery->object->Position());
  test.Play(1);
  person.TapAt(place());
  test.Play(1);
  // The window is opened once to learn where its first recipe lies, then the bakery is moved under
  // that point. From there on, one place means the bakery while the window is closed and the
  // recipe once it is open.
  const Vec2 recipe = PlaceOf(person.Find("ProductDialog/products/0"));
  GameManager::UIModule().CloseAllDialogs();
  BringTo(recipe, place);

  person.TapAt(recipe);
  ASSERT_TRUE(person.WaitFor("ProductDialog/products/0", 0.2));
  // Both taps fall on the recipe soon after it came up. Wheat still at 100 shows that nothing was
  // baked.
  for (int tap = 0; tap < 2; ++tap) {
    test.Play(0.2);
    person.TapAt(recipe);
    EXPECT_EQ(Count(kWheat), 100);
  }
  test.Play(0.8);
  person.TapAt(recipe);
  EXPECT_LT(Count(kWheat), 100) << "it has been seen by now";
}

TEST_F(DoubtingHandsTest, BuyTheSameAgainOnlyIfTheyWantIt) {
  constexpr int kFree = 3;
  Have(kDiamondKey, 50);  // so few that each would be missed
  AdvertiseDialog::ShowDialog();
  test.Play(2);
  const Vec2 refresh = PlaceOf(person.Find("AdvertiseDialog/refresh"));
  // A reference into the server's tally, so it stays current. The count from before is subtracted
  // because opening the window may already have asked for adverts.
  int& bought = test.server.game.answered["trade.world"];
  const int before = bought;
  for (int tap = 0; tap < kFree; ++tap) {
    person.TapAt(refresh);
    test.Play(2);
    EXPECT_TRUE(person.Sees("AdvertiseDialog/adverts/0")) << "the new ones stand in front";
  }
  EXPECT_EQ(bought - before, kFree);
  // Neither tap may buy: the first one past the free ones only brings up the question, and the
  // second comes too soon for it.
  for (int tap = 0; tap < 2; ++tap) {
    person.TapAt(refresh);
    test.Play(0.3);
  }
  EXPECT_EQ(bought - before, kFree) << "the others cost gems";
  // Saying yes buys exactly once, which makes 3 + 1 answers in all.
  Tap("SlotExpansionDialog/ok");
  test.Play(2);
  EXPECT_EQ(bought - before, kFree + 1);
}

// A price comes up under the finger that has done something else, and they aren't sure that this was taken.
TEST_F(DoubtingHandsTest, PayNothingForWhatHasComeUpUnderTheFinger) {
  constexpr int kCoop = 1305;
  Skip(36'000);
  Have(kCoinKey, 1'000'000);
  const int feed = ItemInfo::GetItemCostList(kEgg).front().id;
  const auto open = [&](int unitId) {
    AnimalDialog::ShowDialog(Run::Get<BuildDataManager>().GetUnits(unitId).front()->uid);
    test.Play(1);
  };
  // Gives a point inside a thing's box, as a share of its size from the lower left corner. For a
  // box at (100, 200) of 80 by 40, the share (0.5, 0.13) is (140, 205.2).
  const auto partOf = [&](std::string_view path, Vec2 share) {
    const Rect place = Box::Of(person.Find(path))->OnScreen();
    return Vec2(place.x, place.y) + share * place.Size();
  };
  const struct {
    std::string_view what, price;
    std::function<void()> deed;
  } cases[] = {
      {"an animal is fed, and the finger stays a moment", "AnimalDialog/slots/0/finishButton",
       [&] {
         Have(feed, 5);
         open(kCoop);
         person.DragAt(PlaceOf(person.Find("slots/0")), PlaceOf(person.Find("slots/2")));  // what they give
         test.Play(2);
         tapped = partOf("slots/0", {0.5f, 0.13f});
         // The feed passes over the animal and the finger comes to rest low on its slot, just
         // where the price appears.
         person.DragAlong({PlaceOf(person.Find("products/0")), partOf("slots/0", {0.5f, 0.4f}), tapped}, 0.5);
       }},
      {"one sweep feeds several animals, and the first one's price is tapped",
       "AnimalDialog/slots/0/finishButton",
       [&] {
         // The case before has fed these same animals, so time must pass before they give
         // something to collect again.
         test.clock.Step(36'000);
         Have(feed, 5);
         open(kCoop);
         person.DragAt(PlaceOf(person.Find("slots/0")), PlaceOf(person.Find("slots/2")));
         test.Play(2);
         person.DragAlong({PlaceOf(person.Find("products/0")), PlaceOf(person.Find("slots/0")),
                           PlaceOf(person.Find("slots/2"))},
                          0.5);
         tapped = partOf("slots/0", {0.5f, 0.13f});
       }},
      {"an arrow leads to a pen at work", "AnimalDialog/slots/0/finishButton",
       [&] {
         // Rests on the case before, whose animals are still at work. The left arrow leads away
         // and the right one back, so the price comes up anew.
         open(kCoop);
         Tap("AnimalDialog/leftButton");
         tapped = partOf("slots/0", {0.5f, 0.13f});
         EXPECT_TRUE(person.Tap("AnimalDialog/rightButton"));
       }},
      {"a workshop begins, and the finger lets go over its card", "ProductDialog/inProduction/finishButton",
       [&] {
         for (const ItemConf& cost : ItemInfo::GetItemCostList(feed)) Have(cost.id, 50);
         open(kFeedMill);
         tapped = partOf("inProduction", {0.5f, 0.15f});
         person.DragAt(PlaceOf(person.Find("products/0")), tapped);
       }},
      {"what was missing is bought", "ProductDialog/inProduction/finishButton",
       [&] {
         // With none of the ingredients in stock, the drag below leads to the offer to buy them.
         for (const ItemConf& cost : ItemInfo::GetItemCostList(feed)) Have(cost.id, 0);
         open(kFeedMill);
         person.DragAt(PlaceOf(person.Find("products/0")), PlaceOf(person.Find("waitSlots")));
         test.Play(1);
         TapOn("OrderMaterialPopup/buy");
         // The finger lands a little beside, where the price is.
         const Rect price = Box::Of(person.Find("ProductDialog/inProduction/finishButton"))->OnScreen();
         // Moves the touch to the nearest point at least 1 inside the price's box. With a box from
         // x 100 to 180, a tap at 190 becomes 179.
         tapped = glm::clamp(tapped, Vec2(price.x, price.y) + 1.f, Vec2(price.Right(), price.Top()) - 1.f);
       }},
      {"a growing crop is tapped", "BubblePlanting/FinishNowBtn",
       [&] {
         WorkInTheField();
         test.Play(2);
         // If the first round harvested, the plot is empty now. Stepping `next` back by one picks
         // the same plot again, and the second round sows it.
         if (!plot->plant) --next, WorkInTheField();
         test.Play(2);
         tapped = OnScreen(*plot->object);
         person.TapAt(tapped);
       }},
  };
  for (const auto& one : cases) {
    SCOPED_TRACE(one.what);
    one.deed();
    // Counted after the deed, because a deed may spend gems itself.
    const int gems = Count(kDiamondKey);
    double passed = 0;
    for (const double moment : {0.2, 0.5, 1.2}) {
      test.Play(moment - std::exchange(passed, moment));
      person.TapAt(tapped);
      EXPECT_EQ(Count(kDiamondKey), gems) << "after " << moment;
    }
    // Shows that there was a price to hit. Without it, a case in which none came up would pass
    // unnoticed.
    EXPECT_TRUE(person.WaitFor(one.price, 3)) << "once all materials are in";
    album.Add(fmt::format("doubt-{}", one.what));
    GameManager::UIModule().CloseAllUIDialogAndFrame();
    test.Play(1);
  }
}

}  // namespace
}  // namespace game
