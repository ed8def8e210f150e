// The windows of factories and pens, through real touches and sockets.
#include "engine/ui/Box.h"
#include "engine/ui/Image.h"
#include "game/config/language/LanguageHelper.h"
#include "game/npc/NpcStaminaModule.h"
#include "game/player/catalogue/BuildingInfo.h"
#include "game/player/catalogue/ItemArt.h"
#include "game/player/level/LevelDialog.h"
#include "game/player/level/LevelInfo.h"
#include "game/player/warehouse/StashModule.h"
#include "game/production/ProductModule.h"
#include "game/protocol/game/npc.pb.h"
#include "game/rules/NetWorkErrorCode.h"
#include "game/shell/Reconnection.h"
#include "game/shell/time/DateUtil.h"
#include "game/tasks/NeededItems.h"
#include "game/tasks/TaskButton.h"
#include "game/tasks/TaskModule.h"
#include "game/ui/UIModule.h"
#include "server/features/Mastery.h"
#include "server/features/Orders.h"
#include "server/features/Workers.h"
#include "tests/game/production/Workshop.h"

namespace game {
namespace {

// One letter for each slot: - empty, o at work, ! done.
std::string States(const std::vector<ProductSlot>& slots) {
  std::string text;
  for (const ProductSlot& slot : slots) text += "-o!"[int(slot.state)];
  return text;
}

// Adds the gestures that the tests are made of. A stroke leaves the finger on the glass at at_, so
// that a test can look at the state in between; Lift has to follow before the next gesture. Paths
// are looked up when they are needed, so they find things where they are by then.
class ProductionTest : public Workshop {
 protected:
  bool Costs(const std::string& path) const {
    const Object* button = person.Find(path);
    return button && button->Get<Button>()->costs;
  }
  // The game asks before it takes gems that would be missed, so only the answer has to be read for longer.
  void Buy(const std::string& price) {
    // Asked before the tap, which may take the button away. A button that is marked as costing
    // gems buys by itself; with others the mark is on the button of the dialog that follows.
    const bool isAsked = !Costs(price);
    Tap(price);
    if (!isAsked) return;
    EXPECT_TRUE(Costs("SlotExpansionDialog/ok"));
    Tap("SlotExpansionDialog/ok");
  }
  Vec2 Middle(const std::string& path) {
    // A missing object is reported but doesn't end the test, since a function that returns a value
    // can't use a fatal assertion. The origin stands in for the place.
    const Object* thing = person.Find(path);
    EXPECT_TRUE(thing) << path;
    return thing ? Box::Of(thing)->OnScreen().Center() : Vec2(0);
  }
  // One finger moves from the first object to the last, and doesn't lift yet.
  void Stroke(const std::vector<std::string>& paths) {
    at_ = Middle(paths.front());
    Finger(InputEvent::Kind::FingerDown);
    for (const std::string& path : paths) {
      const Vec2 from = at_, to = Middle(path);
      for (int step = 1; step <= 3; ++step) {
        at_ = glm::mix(from, to, float(step) / 3);
        Finger(InputEvent::Kind::FingerMove);
      }
    }
  }
  void Lift() {
    Finger(InputEvent::Kind::FingerUp);
    test.Play(1);
  }
  void Bake() {
    Stroke({"products/0", "waitSlots"});
    Lift();
  }
  // Carries the feed from the first animal to the last and over those between them; with the same
  // number twice it stays with one.
  void FeedAnimals(int first, int last) {
    Stroke({"products/0", fmt::format("slots/{}", first), fmt::format("slots/{}", last)});
    Lift();
  }
  // The hint on the home screen that says that, or null.
  static const Object* HintRow(std::string_view text) {
    for (const auto& row : TaskButton::Instance()->rows)
      if (row->canvasGroup->takesTouches && row->taskText->text.Str().find(text) != std::string::npos)
        return row->pill->object;
    return nullptr;
  }
  void BuySlot(const std::string& cell) {
    Tap(cell + "/expandButton");
    album.Add("slot-offer");
    Tap("SlotExpansionDialog/ok");
  }
  // Equal lists alone would also come from a step that was refused and then undone in the game, so
  // the log is searched as well.
  void ExpectAgreement() {
    EXPECT_FALSE(log.Has("ErrorCode"));
    EXPECT_EQ(OfClient(), OfServer());
  }

 private:
  // One event and one frame, so the game sees each position by itself and not several moves at
  // once.
  void Finger(InputEvent::Kind kind) {
    engine::Run::Get<Input>().Push(InputEvent::Finger(kind, 0, at_));
    test.Frame();
  }
  Vec2 at_{0};
};

// --- Factories ---

// Hands go on where things lay a moment ago.
TEST_F(ProductionTest, AWindowAndItsButtonsKeepTheirPlacesWhileSomebodyWorksInIt) {
  constexpr int kCows = 1205, kCorn = 406;
  Start({{kWheat, 30}, {kCorn, 30}, {Feed(), 20}});
  for (const int unit : {kFeedMill, kBakery, kCoop, kCows}) {
    SCOPED_TRACE(unit);
    Open(unit);
    const Object& window = *GameManager::UIModule().GetTopDialog()->object;
    const auto placeOf = [](const Object& thing) { return Box::Of(&thing)->OnScreen(); };
    const Rect first = placeOf(window);
    std::map<const Object*, Rect> places;
    // The window's middle and size together may change by less than 1. A button is held to the
    // place where it was first met, within 5; try_emplace keeps that place and takes in buttons
    // that turn up later.
    const auto look = [&] {
      const Rect now = placeOf(window);
      EXPECT_LT(glm::distance(now.Center(), first.Center()) + glm::distance(now.Size(), first.Size()), 1);
      for (const Button* button : window.GetAllInChildren<Button>()) {
        const Rect& place = places.try_emplace(button->object, placeOf(*button->object)).first->second;
        EXPECT_LT(glm::distance(placeOf(*button->object).Center(), place.Center()), 5)
            << PathOf(*button->object);
      }
    };
    // Factories take a product anywhere in the queue, while pens need an animal.
    const std::string to = unit == kFeedMill || unit == kBakery ? "waitSlots" : "slots/0";
    for (int piece = 0; piece < 2; ++piece) {
      Stroke({"products/0", to});
      Lift();
      // Looks for 60 frames after each piece, so that movements that come and go are noticed, not
      // just where things end up.
      for (int frame = 0; frame < 60; ++frame, test.Frame()) look();
    }
    album.Add(fmt::format("works-on-{}", unit));
    GameManager::UIModule().CloseAllDialogs();
  }
}

TEST_F(ProductionTest, TheSecondOfTwoQuickTapsLeavesAnExplanationOpen) {
  Start();
  Open(kFeedMill);
  test.Play(1);
  const Vec2 locked = Middle("products/2");
  // The first tap opens the explanation, and the second, 0.3 seconds later, mustn't close it. The
  // one after the loop comes 1.7 seconds after that and does.
  for (const double wait : {0.3, 1.7}) {
    person.TapAt(locked);
    test.Play(wait);
    EXPECT_TRUE(person.Sees("info"));
  }
  person.TapAt(locked);
  EXPECT_FALSE(person.Sees("info"));
}

TEST_F(ProductionTest, AnExplanationStaysUntilItCanHaveBeenRead) {
  Start();
  Open(kBakery);
  // The explanation is there while the finger rests. After 0.7 seconds it remains when the finger
  // lifts, as there was no time to read; after 2.5 it goes. The one that remains is closed before
  // the next round.
  for (const auto& [held, stays] : {std::pair(0.7, true), {2.5, false}}) {
    test.Play(2);
    person.HoldAt(Middle("products/1"), held);
    test.Play(0.5);
    EXPECT_EQ(person.Sees("info"), stays) << held;
    if (stays) person.PressBack();
  }
}

TEST_F(ProductionTest, AnExplanationGoesWithItsWindow) {
  Start();
  Open(kBakery);
  test.Play(1);
  person.HoldAt(Middle("products/1"), 0.7);
  test.Play(1);
  ASSERT_TRUE(person.Sees("info"));
  // The bakery's window isn't closed here, so the explanation has to notice by itself that another
  // has come above it.
  LevelDialog::ShowDialog();  // as one that opens by itself
  test.Play(0.1);
  EXPECT_FALSE(person.Sees("info"));
}

TEST_F(ProductionTest, AnExplanationCoversWhatIsBelowItAndIsClosedAlone) {
  Start();
  Open(kBakery);
  // Found before anything covers it. If a tap went through the explanation, it would open the
  // offer for another place, which the last check of each round would see.
  const Vec2 offer = Middle("waitSlots/3/expandButton");  // another place in the queue
  const std::pair<std::string_view, std::function<void()>> ways[] = {
      {"a tap", [&] { person.TapAt(offer); }},
      {"the back key", [&] { person.PressBack(); }},
      {"a tap within one slow frame",
       [&] {
         // Both events are waiting before the frame begins, so the finger comes down and lifts
         // within the same one.
         for (const auto kind : {InputEvent::Kind::FingerDown, InputEvent::Kind::FingerUp})
           engine::Run::Get<Input>().Push(InputEvent::Finger(kind, 0, offer));
         test.Frame();
       }},
      {"two quick taps",
       [&] {
         person.TapAt(offer);
         test.Play(0.3);
         person.TapAt(offer);
       }},
  };
  for (const auto& [name, close] : ways) {
    SCOPED_TRACE(name);
    person.HoldAt(Middle("products/1"), 0.7);
    test.Play(1);
    // Makes sure that the explanation really lies over the button; otherwise the taps would prove
    // nothing.
    ASSERT_TRUE(Box::Of(person.Find("info"))->Contains(offer));
    close();
    test.Play(0.5);
    EXPECT_FALSE(person.Sees("info"));
    EXPECT_TRUE(person.Sees("ProductDialog"));
    EXPECT_FALSE(person.Sees("SlotExpansionDialog"));
  }
}

TEST_F(ProductionTest, AProductIsExplainedPreviewedFilledAndMade) {
  Start({{kExpKey, 150}});
  Open(kBakery);
  album.Add("factory-idle");
  person.HoldAt(Middle("products/1"), 0.7);
  album.Add("factory-info");
  // The recipe needs two and the player has none, which is why the number is coloured.
  EXPECT_EQ(person.Read("info/needs/0/countText"), "<color=#D13803>0</color>/2");
  EXPECT_NE(person.Read("info/notesText").find("Tap it or drag it into the queue!"), std::string::npos);
  Tap("products/2");
  EXPECT_EQ(person.Read("info/unlockText"), "Opens at level 5");
  EXPECT_FALSE(person.Sees("products/3")) << "only the next to come is shown";
  Stroke({"products/2", "waitSlots"});
  Lift();
  EXPECT_EQ(States(Record(kBakery).queue), "---") << "it is locked";

  // The finger is still among the recipes: the first free place shows what would come, but letting
  // go here begins nothing.
  Stroke({"products/0", "products/1"});
  EXPECT_TRUE(person.Sees("waitSlots/0/ghost"));
  EXPECT_FALSE(person.Sees("waitSlots/1/ghost"));
  Lift();
  EXPECT_EQ(States(Record(kBakery).queue), "---") << "it hasn't left the list";
  const Rect window = Box::Of(person.Find("ProductDialog"))->OnScreen();
  // Three points as fractions of the window's size: near its left edge at half height, near its
  // bottom, and a little outside on the left. None of them is a place to drop a product.
  for (const Vec2 paper : {Vec2(0.01f, 0.5f), Vec2(0.3f, 0.02f), Vec2(-0.05f, 0.02f)})
    person.DragAt(Middle("products/0"), Vec2(window.x, window.y) + paper * window.Size());
  EXPECT_EQ(States(Record(kBakery).queue), "---") << "it was let go beside the list";

  // The order is placed as soon as the finger reaches the queue, so the slot is at work while the
  // finger is still down.
  Stroke({"products/0", "waitSlots"});
  EXPECT_EQ(States(Record(kBakery).queue), "o--") << "before the finger lifts";
  EXPECT_TRUE(person.Sees("material"));
  EXPECT_TRUE(person.Sees("inProduction/timer")) << "and at once";
  album.Add("factory-filling");
  Lift();
  Bake();
  test.Play(1);
  album.Add("factory-busy");
  EXPECT_TRUE(person.Sees("waitSlots/0/ghost")) << "the one that is being made keeps its place";
  EXPECT_TRUE(person.Sees("waitSlots/1/productImage"));
  EXPECT_TRUE(person.Sees("waitSlots/3/expand"));
  ExpectAgreement();
}

TEST_F(ProductionTest, EveryRecipeFitsItsCell) {
  Start({{kExpKey, 1'000'000}});
  // Collects 100 of everything that any recipe needs, so no number in a cell is one that is
  // lacking. An ingredient of several recipes is simply set again.
  server::ItemCounts plenty;
  for (const BuildingConfData& kind : BuildingInfo::GetAllBuildConf())
    for (const int product : BuildingInfo::GetProductIdList(kind.id))
      for (const ItemConf& cost : ItemInfo::GetItemCostList(product)) plenty[cost.id] = 100;
  Give(plenty);
  Open(kBakery);
  // The bakery's first cell is borrowed to show the recipes of all factories in turn, without
  // opening their windows.
  auto& cell = *person.Find("products/0")->Get<ProductChoice>();
  const NeededItems needs;
  for (const BuildingConfData& kind : BuildingInfo::GetAllBuildConf()) {
    if (kind.buildingType != BuildingType::Factory) continue;
    for (const int product : BuildingInfo::GetProductIdList(kind.id)) {
      cell.Show(product, kind.id, needs);
      test.Frame();
      const size_t costs = ItemInfo::GetItemCostList(product).size();
      ASSERT_LE(costs, cell.need.size()) << product;
      // The last ingredient lies furthest to the right, so if it ends within the recipe's box,
      // give or take half a unit, the others do, too. Each recipe must have at least one, or costs
      // - 1 would wrap round and at() would throw.
      const Rect last = Box::Of(cell.need.at(costs - 1)->countText->object)->OnScreen();
      EXPECT_GT(last.width, 0) << product;
      EXPECT_LE(last.Right(), Box::Of(cell.recipe)->OnScreen().Right() + 0.5f) << product;
      if (costs == cell.need.size()) album.Add(fmt::format("recipe-{}", product));
    }
  }
}

TEST_F(ProductionTest, TapsOnARecipeFillTheQueue) {
  Start({{kWheat, 6}});
  Open(kBakery);
  const int wheat = Count(kWheat);
  EXPECT_TRUE(person.Sees("tapTip"));
  // Each tap adds a loaf until the three places are taken; the fourth changes nothing and costs no
  // wheat, so 9 are gone in the end. Taps 0.4 seconds apart also mustn't bring up the explanation.
  for (const std::string queue : {"o--", "oo-", "ooo", "ooo"}) {
    person.TapAt(Middle("products/0"));
    test.Play(0.4);
    EXPECT_FALSE(person.Sees("tapTip"));
    EXPECT_EQ(States(Record(kBakery).queue), queue);
    EXPECT_FALSE(person.Sees("info"));
  }
  EXPECT_EQ(Count(kWheat), wheat - 3 * 3) << "three loaves";
  ExpectAgreement();

  Open(kBakery);
  person.HoldAt(Middle("products/1"), 0.7);
  EXPECT_TRUE(person.Sees("info")) << "whoever rests on it wants to read";
}

TEST_F(ProductionTest, ADragAlongTheRecipesScrollsThemUnlessTheFingerHasRested) {
  Start({{kExpKey, 4502}});  // with them come more recipes than fit
  Open(kBakery);
  ListView& recipes = *person.Find("products")->Get<ListView>();
  const Vec2 upper = Middle("products/0"), lower = Middle("products/2"), queue = Middle("waitSlots/0");
  // Quick movements scroll, even when they begin on a recipe: the first goes to the end of the
  // list, the second back to its start, and neither puts anything into the queue.
  person.DragAlong({lower, lower + Vec2(10, 700)}, 0.3);
  test.Play(1);
  EXPECT_NEAR(recipes.Offset().y, recipes.Range().y, 1) << "also when the pressed one has left the window";
  person.DragAlong({upper, upper - Vec2(0, 400)}, 0.3);
  test.Play(1.5);
  EXPECT_NEAR(recipes.Offset().y, 0, 1);
  EXPECT_EQ(States(Record(kBakery).queue), "---");

  // The first point is given twice, so the finger rests before it moves. Then the recipe goes
  // along with it, even over the 100 that it first moves along the list.
  person.DragAlong({upper, upper, upper - Vec2(0, 100), queue}, 0.4);
  EXPECT_EQ(States(Record(kBakery).queue), "o--");
  EXPECT_NEAR(recipes.Offset().y, 0, 1);

  person.HoldAt(lower, 0.7);
  EXPECT_TRUE(person.Sees("info"));
  // The wheel moves another recipe under the explanation, so it has to go.
  person.TurnWheel(lower, -1);
  test.Play(0.5);
  EXPECT_GT(recipes.Offset().y, 1);
  EXPECT_FALSE(person.Sees("info")) << "it would explain another one";
}

TEST_F(ProductionTest, AWorkersHelpIsSeenAndTheClockIsRight) {
  constexpr int kBella = 1020110;
  // Promoted before the farm starts, so that her help is known when the bakery's window first
  // tells a time.
  test.server.realm.Do([&] { server::Promote(ServerPlayer(), kBella); });
  Start();
  Open(kBakery);
  const std::string promised = person.Read("products/0/timeText");
  Bake();
  ASSERT_TRUE(person.WaitFor("inProduction/timer/helper"));
  album.Add("factory-helped");
  EXPECT_EQ(person.Read("inProduction/timer/helper/helped"), "+65%");
  // Reads the seconds from the text that the player sees and not from the record, as it is the
  // clock in the window that is tested.
  const auto left = [this] {
    int seconds = 0;
    EXPECT_EQ(std::sscanf(person.Read("inProduction/timer/timeleft").c_str(), "%ds", &seconds), 1);
    return seconds;
  };
  const int before = left();
  int seconds = 0;
  // The recipe's time stands in a colour tag, whose value the pattern skips. It should agree with
  // the timer within 2 seconds, so the help is in the promise already.
  EXPECT_EQ(std::sscanf(promised.c_str(), "<color=%*[^>]>%ds", &seconds), 1) << promised;
  EXPECT_NEAR(before, seconds, 2) << "the recipe has counted on it";
  EXPECT_TRUE(person.Sees("finishCost"));
  Pass(9);
  EXPECT_NEAR(before - left(), 10, 1);
  EXPECT_EQ(person.Read("inProduction/timer/finishText"), LanguageHelper::Text("production_finish_free"))
      << "the price is that of the time shown";
  Pass(9);
  EXPECT_NEAR(before - left(), 20, 1);

  // They tire, and the player sees why it takes longer now.
  for (int i = 0; i < 3; ++i) Bake();
  // The message is handed straight to the game, as if the server had told that she rests from now
  // on. The timer has to show it in the open window.
  ws::NpcInfo rests({.id = kBella});
  rests.mutable_energyinfo()->set_starttime(DateUtil::NewDate());
  GameManager::NpcStaminaModule().UpdateNpcStaminaData(rests);
  test.Play(0.5);
  album.Add("factory-helper-rests");
  EXPECT_EQ(person.Read("inProduction/timer/helper/helped"), "Resting");
}

TEST_F(ProductionTest, AFactoryWaitsForRoomAndIsEmptiedInOneStroke) {
  Start({{kWheat, 6}});
  Open(kBakery);
  // Three loaves fill the queue; the fourth try gets the message and takes no wheat.
  for (int i = 0; i < 4; ++i) Bake();
  EXPECT_EQ(person.Read("TipManager/textDescrip"), LanguageHelper::Text("production_queue_full"));
  EXPECT_EQ(Count(kWheat), 9);
  Pass(400);
  // The stroke collects nothing, but it does begin a fourth loaf on its way. With all three
  // outputs taken, that loaf has nowhere to go, and after 400 more seconds it is shown as blocked.
  Stroke({"products/0", "harvest/0", "harvest/2"});
  Lift();
  EXPECT_EQ(Count(kBread), 0) << "a stroke that began on a product collects nothing";
  Pass(400);
  album.Add("factory-blocked");
  EXPECT_TRUE(person.Sees("inProduction/blocked"));

  // The finger passes the first place twice, yet three loaves come and no more. The fourth begins
  // only now that there is room: more than 55 seconds are left, though it has waited for long.
  Stroke({"harvest/0", "harvest/2", "harvest/0"});
  Lift();
  EXPECT_EQ(States(Record(kBakery).output), "---");
  EXPECT_EQ(Count(kBread), 3);
  EXPECT_TRUE(person.Sees("inProduction/timer"));
  EXPECT_GT(GameManager::BuildTimeManager().RemainingSeconds(*Record(kBakery).Head()), 55);
  EXPECT_TRUE(person.Tap("CloseButton")) << "while the goods still fly";
  ExpectAgreement();
}

TEST_F(ProductionTest, WhatIsMissingIsBoughtAndUsedAtOnce) {
  Start({{Feed(), 1}});
  Open(kBakery);
  const int gems = Count(kDiamondKey);
  // With ingredients missing the stroke brings up the offer and leaves the queue empty. Buying
  // also begins the product, without a second stroke.
  Stroke({"products/1", "waitSlots"});
  Lift();
  album.Add("factory-missing");
  EXPECT_EQ(States(Record(kBakery).queue), "---");
  Tap("OrderMaterialPopup/buy");
  EXPECT_EQ(States(Record(kBakery).queue), "o--");
  EXPECT_EQ(Count(kDiamondKey), gems - 3) << "two of corn and an egg";
  ExpectAgreement();

  Tap("CloseButton");
  Open(kCoop);
  // One feed for three animals: the first gets it, and no offer comes. The next stroke has none at
  // all, so it is offered, and what is bought goes to the second animal.
  FeedAnimals(0, 2);
  EXPECT_EQ(States(Record(kCoop).output), "o--");
  FeedAnimals(1, 2);
  Tap("OrderMaterialPopup/buy");
  EXPECT_EQ(States(Record(kCoop).output), "oo-");
  ExpectAgreement();
}

// Who taps one recipe after the other meets the window with the second tap.
TEST_F(ProductionTest, WhatIsMissingStaysInSightUntilItCanBeRead) {
  Start({{Feed(), 1}});
  Open(kBakery);
  const Rect other = Box::Of(person.Find("products/0"))->OnScreen();
  // A point near the left edge of the neighbouring recipe, where the second tap of a hasty player
  // lands.
  const Vec2 beside(other.x + 0.1f * other.width, other.Center().y);
  Tap("products/1", 0.3);
  // The tap 0.3 seconds after the first has to leave the offer open. The same tap more than a
  // second later closes it.
  for (const bool isRead : {false, true}) {
    ASSERT_TRUE(person.Sees("OrderMaterialPopup"));
    person.TapAt(beside);
    test.Play(1);
    EXPECT_EQ(person.Sees("OrderMaterialPopup"), !isRead);
  }
}

// Three windows deep, at the mill, nobody remembers that it was about bread.
TEST_F(ProductionTest, WhatWasBegunIsOfferedUntilItIsMade) {
  // Wheat and corn are there, but neither eggs nor the feed for them. So the way leads from the
  // bakery to the mill, the coop and back, with a hint for each step.
  Start({{kWheat, 30}, {406, 30}});
  Open(kBakery);
  Stroke({"products/1", "waitSlots"});
  Lift();
  Tap("OrderMaterialPopup/jump");
  test.Play(2);

  // The hints are on the home screen, so the open window is closed first. A hint may take up to 5
  // seconds to come; it is then looked up again for the tap, at the place where it is by now.
  const auto follow = [&](std::string_view hint) {
    Tap("CloseButton");
    test.Play(1);
    ASSERT_TRUE(test.PlayUntil([&] { return HintRow(hint); }, 5)) << hint;
    test.Play(1);
    person.TapAt(Box::Of(HintRow(hint))->OnScreen().Center());
    test.Play(2);
  };
  // The mill is open now, so the same paths mean its own second recipe, the chicken feed.
  Stroke({"products/1", "waitSlots"});
  Lift();
  Pass(130);
  follow("Chicken feed for cornbread");
  Stroke({"harvest/0", "harvest/1"});
  Lift();
  follow("Eggs for cornbread");
  FeedAnimals(0, 0);
  Pass(300);
  // The same hint as before, but now the eggs are ready: it leads to collecting them, not to
  // feeding.
  follow("Eggs for cornbread");
  Stroke({"slots/0", "slots/1"});
  Lift();
  follow("All there for cornbread");
  EXPECT_TRUE(person.Sees("TaskArrow"));
  Stroke({"products/1", "waitSlots"});
  Lift();
  EXPECT_EQ(States(Record(kBakery).queue), "o--");
  Tap("CloseButton");
  test.Play(1);
  // Once the bread is in the queue, nothing is left to remind of.
  EXPECT_FALSE(HintRow("cornbread"));
}

TEST_F(ProductionTest, WhoHasMadeGoodsGoesOnThoughTheyComeWithALaterLevelNow) {
  const auto& world = engine::Run::Get<server::Content>();
  const int carrotBread = world.sheets.names.Get("carrot_bread");
  server::ItemCounts gifts = server::Sum(world.items.GetOrDefault(carrotBread)->costList);
  gifts[kExpKey] = 150;
  Start(gifts);
  // The test is worth something only if the level alone would keep this bread locked.
  ASSERT_FALSE(LevelInfo::IsUnLock(carrotBread));
  // One that was made before is entered on the server. The new start that follows lets the game
  // hear of it as it signs in.
  test.server.realm.Do([&] { ServerPlayer().Edit<server::Mastery>().byItem[carrotBread].count = 1; });
  test.game.ReShowSplash();
  ASSERT_TRUE(test.PlayToHome());
  Open(kBakery);
  Stroke({"products/2", "waitSlots"});
  Lift();
  EXPECT_EQ(States(Record(kBakery).queue), "o--");
  ExpectAgreement();
}

TEST_F(ProductionTest, FeedIsOfferedOnlyAfterAStrokeThatHasFedNobody) {
  Start({{Feed(), 1}});
  Open(kCoop);
  // In the first round one animal is fed, so the lack of more isn't mentioned. In the second
  // nobody is, and the offer comes, but not before the finger lifts: it would get in the way of
  // the stroke.
  for (const bool hasFeed : {true, false}) {
    Stroke({"products/0", "slots/0", "slots/2"});
    test.Play(0.5);
    EXPECT_FALSE(person.Sees("OrderMaterialPopup"));
    Lift();
    EXPECT_EQ(person.Sees("OrderMaterialPopup"), !hasFeed);
  }
}

TEST_F(ProductionTest, NoFeedIsOfferedToWhoeverHasTakenSomethingInWithTheSameTap) {
  Start({{Feed(), 2}});
  Open(kCoop);
  FeedAnimals(1, 2);
  Pass(300);
  // The first tap on the feed takes in the two eggs. There is nothing left to feed with, but the
  // tap has done something, so no offer follows; it comes with the second.
  for (const bool hasEggs : {true, false}) {
    Tap("products/0");
    EXPECT_EQ(States(Record(kCoop).output), "---");
    EXPECT_EQ(person.Sees("OrderMaterialPopup"), !hasEggs);
  }
}

TEST_F(ProductionTest, OneTapOnFeedIsForAllAsFarAsItLasts) {
  Start({{Feed(), 2}});
  Open(kCoop);
  // Two feeds go to the first two animals. The second tap finds one hungry and nothing to give, so
  // feed is offered.
  for (const bool hasFeed : {true, false}) {
    Tap("products/0");
    EXPECT_EQ(States(Record(kCoop).output), "oo-");
    EXPECT_FALSE(person.Sees("info"));
    EXPECT_EQ(person.Sees("OrderMaterialPopup"), !hasFeed);
  }
  person.PressBack();
  // One of the two goes to the third animal. The other is kept through the tap that finds nobody
  // hungry and feeds the first animal once the eggs are in.
  Give({{Feed(), 2}});
  Tap("products/0");
  EXPECT_EQ(States(Record(kCoop).output), "ooo");
  Tap("products/0");
  EXPECT_EQ(person.Read("TipManager/textDescrip"), "Nobody needs it now.");
  Pass(300);
  Tap("products/0");
  EXPECT_EQ(States(Record(kCoop).output), "o--") << "their eggs are taken in before";
  EXPECT_EQ(Count(kEgg), 3);
  EXPECT_EQ(Count(Feed()), 0);
  ExpectAgreement();
}

// The feed that an animal gets makes room for what the next one gives, on the server, too.
TEST_F(ProductionTest, WhatFeedMakesRoomForStaysInTheWarehouse) {
  Start({{Feed(), 9}});
  Open(kCoop);
  Tap("products/0");
  // Leaves room for a single piece. An egg fills it, the feed that the animal then gets frees it
  // again, and so three eggs find room one after the other. If all were collected before feeding,
  // two would go to the temporary store.
  Give({{kBread, GameManager::StashModule().IsStashMargin(StashType::Product) - 1}});
  for (const bool byStroke : {false, true}) {
    SCOPED_TRACE(byStroke ? "stroke" : "tap");
    const int eggs = Count(kEgg);
    Pass(300);
    ASSERT_EQ(States(Record(kCoop).output), "!!!");
    // Both ways of feeding use three feeds for three eggs, so the room is the same in the second
    // round.
    byStroke ? FeedAnimals(0, 2) : Tap("products/0");
    EXPECT_EQ(States(Record(kCoop).output), "ooo");
    EXPECT_EQ(Count(kEgg), eggs + 3);
    EXPECT_EQ(GameManager::StashModule().GetTemporarilyItemNum(kEgg), 0);
    ExpectAgreement();
  }
}

TEST_F(ProductionTest, WhatLiesFinishedElsewhereIsUsedBeforeAnyIsOffered) {
  Start({{kWheat, 30}, {406, 30}});
  Open(kFeedMill);
  Tap("products/1");
  Pass(3600);
  Tap("CloseButton");
  // With no feed in the warehouse, what the hens get can only be what lies finished at the mill.
  ASSERT_EQ(Count(Feed()), 0);
  Open(kCoop);
  Tap("products/0");
  EXPECT_FALSE(person.Sees("OrderMaterialPopup"));
  EXPECT_EQ(States(Record(kCoop).output).front(), 'o');
  EXPECT_EQ(States(Record(kFeedMill).output), "---");
  ExpectAgreement();
}

TEST_F(ProductionTest, ArrowsLeadToBuildingsOfTheSameKind) {
  Start();
  Open(kBakery);
  // There are two factories, so going right twice comes back to the bakery, and going left from
  // there reaches the mill again.
  for (const auto& [arrow, title] :
       {std::pair("rightButton", "Feed mill"), {"rightButton", "Bakery"}, {"leftButton", "Feed mill"}}) {
    Tap(arrow);
    EXPECT_STRCASEEQ(person.Read("ProductDialog/title").c_str(), title);
  }
  // The arrow is looked up on each call, since it belongs to another window after the next one
  // opens.
  const auto arrow = [this] { return Box::Of(person.Find("rightButton"))->OnScreen().Center(); };
  const Vec2 there = arrow();
  Tap("CloseButton");
  Open(kCoop);
  // The next tap finds it however many animals there are.
  EXPECT_NEAR(arrow().x, there.x, 1);
  EXPECT_NEAR(arrow().y, there.y, 1);
  Tap("AnimalDialog/rightButton");
  EXPECT_STRCASEEQ(person.Read("AnimalDialog/title").c_str(), "Cow pasture");
  EXPECT_NEAR(arrow().x, there.x, 1);
}

TEST_F(ProductionTest, WhatFindsNoRoomGoesToTheTemporaryStoreUnlessItWasPaidFor) {
  Start();
  Give({{kBread, GameManager::StashModule().IsStashMargin(StashType::Product)}});
  const int full = Count(kBread);
  Open(kBakery);
  Bake();
  Bake();
  // What gems have finished goes into the warehouse at once, even over its limit. The second loaf
  // finishes by itself, so it has to stay in its place and then go to the temporary store.
  Buy("inProduction/finishButton");
  EXPECT_EQ(Count(kBread), full + 1);
  Pass(130);
  Tap("harvest/0");
  EXPECT_EQ(Count(kBread), full + 1);
  EXPECT_EQ(GameManager::StashModule().GetTemporarilyItemNum(kBread), 1);
  EXPECT_THAT(person.Read("TipManager/textDescrip"), testing::HasSubstr("temporary store"));
  ExpectAgreement();
}

TEST_F(ProductionTest, APlaceInTheQueueIsBoughtWhileThePlayerWorksOn) {
  Start();
  Open(kBakery);
  Bake();
  // The answer to the purchase is held back while the player goes on. The button must be busy
  // meanwhile, and the loaf begun in between has to survive the answer when it comes.
  test.web.faults.delay = 3;
  test.Play(2);
  BuySlot("waitSlots/3");
  EXPECT_TRUE(person.Find("waitSlots/3/expandButton")->Get<Button>()->busyWhile()) << "it isn't bought twice";
  Bake();
  test.web.faults.delay = 0;
  test.Play(8);
  // Four places now, two of them taken: neither the purchase nor the second loaf was lost.
  EXPECT_EQ(States(Record(kBakery).queue), "oo--");
  Bake();
  Bake();
  EXPECT_EQ(States(Record(kBakery).queue), "oooo");
  Pass(800);
  EXPECT_EQ(States(Record(kBakery).output), "!!!!") << "it keeps as many as were begun";
  ExpectAgreement();

  Tap("waitSlots/4/expandButton");
  EXPECT_EQ(person.Read("TipManager/textDescrip"), "Opens at level 8");
  EXPECT_FALSE(person.Sees("SlotExpansionDialog"));
}

TEST_F(ProductionTest, AllThatIsDoneIsInSightAndTakenInOneStroke) {
  Start({{kWheat, 100}, {kExpKey, 1'000'000}, {kDiamondKey, 1000}});
  Open(kBakery);
  // Starts with three places and buys one more after each round. The loop ends when no button
  // offers another, so every size that a player can reach is tried.
  for (int places = 3;; ++places) {
    SCOPED_TRACE(places);
    for (int i = 0; i < places; ++i) Bake();
    Pass(4000);
    ASSERT_EQ(States(Record(kBakery).output), std::string(size_t(places), '!'));
    album.Add(fmt::format("ready-{}", places));
    const Rect shelf = Box::Of(person.Find("harvest"))->OnScreen();
    std::vector<std::string> done;
    for (int i = 0; i < places; ++i) {
      done.push_back(fmt::format("harvest/{}", i));
      const Rect place = Box::Of(person.Find(done.back()))->OnScreen();
      EXPECT_TRUE(place.x >= shelf.x && place.Right() <= shelf.Right()) << done.back();
      // The smallest side has to be more than 88 parts of 190 of the shelf's height, whatever the
      // screen's scale: for a shelf 95 high that is 44.
      EXPECT_GT(std::min(place.width, place.height), 88 * shelf.height / 190) << "a finger meets it";
    }
    Stroke(done);
    Lift();
    EXPECT_EQ(States(Record(kBakery).output), std::string(size_t(places), '-'));
    if (!person.Find(fmt::format("waitSlots/{}/expandButton", places))) break;
    BuySlot(fmt::format("waitSlots/{}", places));
    test.Play(1);
  }
  ExpectAgreement();
}

TEST_F(ProductionTest, TapsInOnePlaceTakeOneProductAfterTheOther) {
  Start({{kWheat, 6}});
  Open(kBakery);
  for (int i = 0; i < 3; ++i) Bake();
  Pass(600);
  // The record's slots empty from left to right, while the finger stays where it is: the window
  // moves the next finished loaf to that place. The taps come 0.2 seconds apart, and each must
  // count.
  for (const std::string left : {"-!!", "--!", "---"}) {
    Tap("harvest/0", 0.2);
    EXPECT_EQ(States(Record(kBakery).output), left);
  }
  ExpectAgreement();
}

TEST_F(ProductionTest, WhatIsFinishedCountsAtOnce) {
  Start({{kWheat, 6}});
  Open(kBakery);
  for (int i = 0; i < 2; ++i) Bake();
  // The number on the recipe includes loaves that are done but not collected yet: nobody takes the
  // two from their places here.
  const auto counted = [this] { return person.Read("products/0/productNum"); };
  EXPECT_THAT(counted(), testing::HasSubstr("0"));
  Pass(600);
  EXPECT_THAT(counted(), testing::HasSubstr("2"));
}

// --- Pens ---

TEST_F(ProductionTest, AnimalsAreFedSpedUpAndCollectedFrom) {
  // The order is there before the farm starts, so the feed's number can show how much is wanted
  // beside the 3 that are left of 5.
  test.server.realm.Do([&] { server::AddOrder(ServerPlayer(), {.goods = {{kEgg, 9}}}); });
  Start({{Feed(), 5}});
  Open(kCoop);
  album.Add("pen-idle");
  EXPECT_EQ(person.Find("products/0/icon")->Get<Image>()->sprite, ItemArt::GetItemSprite(Feed()));
  // Kept to show that feeding is seen at once in the game, while the server learns of it when the
  // finger lifts.
  const std::string before = OfServer();
  Stroke({"products/0", "slots/0", "slots/1"});
  test.Play(0.5);
  EXPECT_EQ(States(Record(kCoop).output), "oo-");
  EXPECT_THAT(person.Read("products/0/productNum"), testing::ContainsRegex("3.*/")) << "orders want eggs";
  EXPECT_EQ(OfServer(), before) << "it hears of the whole stroke at its end";
  Lift();
  ExpectAgreement();

  const int gems = Count(kDiamondKey);
  // Unlike in a factory, what gems have finished here stays with the animal until it is collected.
  Buy("slots/1/finishButton");
  album.Add("pen-busy");
  EXPECT_EQ(States(Record(kCoop).output), "o!-");
  EXPECT_EQ(Count(kDiamondKey), gems - 2);
  EXPECT_EQ(Count(kEgg), 0) << "it waits to be collected";
  // The finger takes the egg from the second animal, feeds it and goes on to the third, which had
  // nothing. That leaves 1 feed of 5.
  FeedAnimals(1, 2);
  EXPECT_EQ(States(Record(kCoop).output), "ooo") << "one stroke collects and feeds";
  EXPECT_EQ(Count(kEgg), 1);

  // The stroke comes in the very moment in which the product is done.
  test.clock.Step(140);
  // Goes on to the first frame in which the first egg is done. The other two were fed later and
  // are still at work, so the stroke over all three may take just one.
  ASSERT_TRUE(test.PlayUntil([] { return States(Record(kCoop).output) == "!oo"; }));
  Stroke({"slots/0/animal", "slots/2/animal"});
  Lift();
  EXPECT_EQ(States(Record(kCoop).output), "-oo");
  EXPECT_EQ(Count(kEgg), 2);
  ExpectAgreement();
}

TEST_F(ProductionTest, ATapCollectsWhatItMeetsWhateverTheHandHasDoneBefore) {
  Start({{Feed(), 3}});
  Open(kCoop);
  FeedAnimals(0, 2);
  Pass(300);
  ASSERT_EQ(States(Record(kCoop).output), "!!!");
  const Vec2 feed = Middle("products/0"), covered = Middle("slots/0"), beside = Middle("title");
  person.HoldAt(feed, 0.7);
  test.Play(1);
  ASSERT_TRUE(Box::Of(person.Find("info"))->Contains(covered));
  // The explanation lies over the first animal. A small drag there closes it and must not reach
  // the egg below.
  person.DragAt(covered, covered + Vec2(3, 0));
  EXPECT_FALSE(person.Sees("info"));
  EXPECT_EQ(States(Record(kCoop).output), "!!!") << "that was for the explanation";

  // A second finger, with number 1, that can come down while the first is still moving.
  const auto rest = [&](InputEvent::Kind kind) {
    engine::Run::Get<Input>().Push(InputEvent::Finger(kind, 1, beside));
    test.Frame();
  };
  // The stroke carries feed to the title and passes the middle animal, whose egg it takes. The
  // second finger comes before the first lifts and leaves after it, so the gestures overlap; a
  // plain tap afterwards still has to collect.
  Stroke({"products/0", "title"});
  rest(InputEvent::Kind::FingerDown);
  Lift();
  rest(InputEvent::Kind::FingerUp);
  EXPECT_EQ(States(Record(kCoop).output), "!-!") << "it has passed one";
  person.TapAt(Middle("slots/0"));
  EXPECT_EQ(States(Record(kCoop).output), "--!") << "a second finger has rested on the glass";

  person.DragMouse(engine::MouseButton::Right, feed, feed);
  person.TapAt(Middle("slots/2"));
  EXPECT_EQ(States(Record(kCoop).output), "---") << "a right click on the feed";
}

// It may come at any moment, after something else was refused.
TEST_F(ProductionTest, TheServersStateUndoesNothingOfAStrokeThatGoesOn) {
  Start({{Feed(), 5}});
  Open(kCoop);
  // The finger stays down while the game asks for the whole state again, and 0.7 seconds let it
  // arrive. The server hasn't heard of the stroke by then, so its state is older than what the
  // window shows.
  const auto strokeOver = [&](const std::vector<std::string>& paths) {
    Stroke(paths);
    engine::Run::Get<Reconnection>().ReloadData();
    test.Play(0.7);
  };
  strokeOver({"products/0", "slots/0", "slots/1"});
  EXPECT_EQ(States(Record(kCoop).output), "oo-");
  Lift();
  EXPECT_EQ(Count(Feed()), 3);
  ExpectAgreement();

  test.clock.Step(140);
  ASSERT_TRUE(test.PlayUntil([] { return States(Record(kCoop).output) == "!!-"; }));
  // The same for collecting: an older state still has the two eggs, and they mustn't come back to
  // their places.
  strokeOver({"slots/0/animal", "slots/1/animal"});
  EXPECT_EQ(States(Record(kCoop).output), "---");
  Lift();
  EXPECT_EQ(Count(kEgg), 2);
  ExpectAgreement();
}

TEST_F(ProductionTest, AHintToCollectPointsAtWhatIsReady) {
  Start({{Feed(), 5}});
  Open(kCoop);
  FeedAnimals(0, 1);
  Buy("slots/1/finishButton");
  Tap("CloseButton");
  // Built by hand, with the egg, the coop and the kind of task, so that no task has to be reached
  // in play.
  TaskCondition hint;
  hint.set_condtype(int(TaskType::NewProductComplete));
  hint.set_condneedid(kEgg);
  hint.set_uniqueunitid(UidOf(kCoop));
  GameManager::TaskModule().PerformTask(hint);
  test.Play(2);
  const Object* arrow = person.Find("TaskArrow");
  ASSERT_TRUE(arrow);
  // One animal is still at work and the other is done, so the arrow has to tell them apart.
  EXPECT_TRUE(Box::Of(person.Find("slots/1"))->Contains(Vec2(arrow->Position()))) << "and not at the feed";
}

TEST_F(ProductionTest, APenGrowsToItsLimit) {
  Start({{Feed(), 8}, {kExpKey, 90'000}, {kDiamondKey, 100}});
  Open(kCoop);
  const Vec2 feed = Middle("products/0");
  // Five places are bought, which makes eight, and the feed stays where it was within 1 although
  // the pen grows around it.
  for (int slot = 3; slot < 8; ++slot) {
    BuySlot(fmt::format("slots/{}", slot));
    EXPECT_LT(glm::distance(Middle("products/0"), feed), 1) << "the next tap is for the feed";
  }
  EXPECT_FALSE(person.Sees("slots/8"));
  // The first animal goes without, so the result shows an empty, a busy and a finished place
  // together, with the finished one at the very end.
  FeedAnimals(1, 7);
  Buy("slots/7/finishButton");
  album.Add("pen-full");
  EXPECT_EQ(States(Record(kCoop).output), "-oooooo!");
  ExpectAgreement();
}

TEST_F(ProductionTest, AllKindsOfAnimalsAreKeptAlike) {
  // The order counts: the fish farm comes before the otters because its product is what they eat.
  const int kinds[] = {1205, kBeeFarm, kFishFarm, 303205};
  server::ItemCounts gifts{{kExpKey, 300'000}, {kDiamondKey, 200}, {kBread, 4}};
  test.server.realm.Do([&] {
    auto& island = ServerPlayer().Edit<server::Island>();
    int z = 39;
    // Placed on the server before the farm starts, in one column at z 42, 45 and 48, each with the
    // next free id.
    for (const int unit : std::span(kinds).subspan(1))  // the cows are there
      island.buildings[++island.lastId] = {.unit = unit, .cell = {40, 0, z += 3}};
  });
  // Two portions of the first ingredient of milk, one for each of the two cows that are fed.
  gifts[engine::Run::Get<server::Content>().items.GetOrDefault(kMilk)->costList.front().id] = 2;
  Start(gifts);
  // The otters eat what the fish farm has given.
  for (const int unit : kinds) {
    SCOPED_TRACE(unit);
    Open(unit);
    FeedAnimals(0, 1);
    Buy("slots/1/finishButton");
    album.Add(fmt::format("pen-{}", unit));
    // Read while the product is still in its slot, because the tap empties it. How many pieces
    // come differs by kind, so the check asks just for more than before.
    const int product = Record(unit).output[1].itemId, held = Count(product);
    Tap("slots/1");
    EXPECT_GT(Count(product), held);
    EXPECT_EQ(States(Record(unit).output), "o--");
    ExpectAgreement();
    GameManager::UIModule().CloseAllDialogs();
  }
}

TEST_F(ProductionTest, AProductsLastSecondIsWaitedForAndNotBought) {
  Start({{Feed(), 1}});
  Open(kCoop);
  FeedAnimals(0, 0);
  const int gems = Count(kDiamondKey);
  // Leaves at most 2 seconds, too late to pay for. Even if a request went out, the refusal set
  // here would meet it, so the egg must come by waiting and the gems stay untouched.
  Pass(GameManager::BuildTimeManager().RemainingSeconds(Record(kCoop).output[0]) - 2);
  test.server.game.refused["resource.time.exchange"] = NetWorkErrorCode::StateError;  // it comes too late
  Tap("slots/0/finishButton");
  test.Play(2);
  EXPECT_EQ(States(Record(kCoop).output), "!--");
  EXPECT_EQ(Count(kDiamondKey), gems);
  ExpectAgreement();
}

TEST_F(ProductionTest, WhatBeganLateOnASlowLineIsReadyWhenTheServerHasIt) {
  Start({{Feed(), 1}});
  Open(kCoop);
  FeedAnimals(0, 0);
  const ProductSlot fed = Record(kCoop).output[0];
  // An answer that puts the end 1 later is ignored, and the time shown stays. With 8 the
  // difference counts, and the server's time is taken over.
  for (const auto& [late, shown] : {std::pair(1, 0), {8, 8}}) {
    ws::MultiMakeProductResp answer;
    ws::ProductInfoWithUniqueId& made = *answer.add_products();
    made.set_uniqueunitid(Record(kCoop).uid);
    made.mutable_productinfo()->set_productid(fed.productId);
    made.mutable_productinfo()->set_itemid(fed.itemId);
    made.mutable_productinfo()->set_finishtime(fed.finishTime + late);
    GameManager::BuildTimeManager().AcceptMultiMakeProductResp(answer);
    EXPECT_EQ(Record(kCoop).output[0].finishTime, fed.finishTime + shown) << late;
  }
}

TEST_F(ProductionTest, TooFewGemsBuyNothingAndTheLastSecondsAreFree) {
  Start({{Feed(), 1}, {kExpKey, 152}});  // level 4, which no longer has the beginners' buff
  // With no gems at all, whatever works further down must be free.
  Leave(kDiamondKey, 0);
  Open(kCoop);
  FeedAnimals(0, 0);
  const std::string before = OfClient();
  // Neither button asks for a confirmation that couldn't be paid, and nothing changes. The other
  // dialog is closed so that the second button can be reached.
  for (const char* button : {"slots/0/finishButton", "slots/3/expandButton"}) {
    Tap(button);
    EXPECT_FALSE(person.Sees("SlotExpansionDialog"));
    EXPECT_EQ(OfClient(), before);
    GameManager::UIModule().CloseDialog("OfferTipDialog");
    test.Play(0.5);
  }
  // Leaves about 31 seconds, and less by the time of the tap. The egg is finished then although
  // there isn't a single gem.
  Pass(GameManager::BuildTimeManager().RemainingSeconds(Record(kCoop).output[0]) - 31);
  Tap("slots/0/finishButton");
  EXPECT_EQ(States(Record(kCoop).output), "!--");
  ExpectAgreement();
}

TEST_F(ProductionTest, TheSecondOfTwoTapsThatOpenAPenBuysNothing) {
  Start({{Feed(), 1}});
  Open(kCoop);
  FeedAnimals(0, 0);
  // The place is read while the window is open and used when it is closed, as two quick taps would
  // do it.
  const Vec2 price = Middle("slots/0/finishButton");
  Tap("CloseButton");
  const int gems = Count(kDiamondKey);
  // Without gems nothing could be lost, and the test would pass for the wrong reason.
  ASSERT_GT(gems, 0);

  // The pen stands where its window has that button.
  person.TapAt(price);
  AnimalDialog::ShowDialog(UidOf(kCoop));
  // The window is open for 0.3 seconds when the second tap meets its button. Later the same button
  // sells as usual, so it is just the haste that is stopped.
  test.Play(0.3);
  person.TapAt(price);
  test.Play(1);
  EXPECT_EQ(Count(kDiamondKey), gems);
  EXPECT_FALSE(person.Sees("SlotExpansionDialog"));
  Buy("slots/0/finishButton");
  EXPECT_LT(Count(kDiamondKey), gems);
}

TEST_F(ProductionTest, NothingIsCollectedThroughAWindowAbove) {
  Start({{Feed(), 3}});
  Open(kCoop);
  FeedAnimals(0, 2);
  Pass(300);
  Tap("slots/3/expandButton");
  album.Add("pen-slot");
  // The finger goes from the dialog's text to the first animal below it. Though the stroke ends on
  // a finished egg, it belongs to the window above.
  person.DragAt(Middle("SlotExpansionDialog/descText"), Middle("slots/0"));
  EXPECT_EQ(States(Record(kCoop).output), "!!!");
}

// --- Refusals ---

TEST_F(ProductionTest, BothSidesAgreeAfterEachRefusal) {
  Start({{Feed(), 2}});
  const auto refuseOnce = [&](const char* event, int unitId, const std::function<void()>& work) {
    SCOPED_TRACE(event);
    // Adds the states of the slots in the order of Places() to the facts, since the facts leave
    // out empty slots.
    const auto shown = [&] { return OfClient() + States(Record(unitId).Places()); };
    const std::string before = shown();
    // The event is refused until the list is cleared, so the first try fails and the second one,
    // with the same gesture, goes through. The step has to be undone in the game, which had shown
    // it before the answer.
    test.server.game.refused[event] = NetWorkErrorCode::StateError;
    work();
    EXPECT_EQ(person.Read("TipManager/textDescrip"), LanguageHelper::Text("frequent_operation"));
    EXPECT_EQ(shown(), before);
    EXPECT_EQ(OfClient(), OfServer());

    // The next try works, in the same window.
    test.server.game.refused.clear();
    work();
    EXPECT_NE(shown(), before);
    EXPECT_EQ(OfClient(), OfServer());
    test.Play(3);
  };
  Open(kCoop);
  // The steps build on one another: an animal is fed, its product is finished for gems and then
  // collected. Each refusal therefore starts from what the successful try before it has left.
  refuseOnce("produce.multi.make", kCoop, [&] { FeedAnimals(0, 1); });
  refuseOnce("resource.time.exchange", kCoop, [&] { Buy("slots/0/finishButton"); });
  refuseOnce("produce.multi.collect", kCoop, [&] { Tap("slots/0"); });
  refuseOnce("produce.slot.unlock", kCoop, [&] { BuySlot("slots/3"); });
  Tap("CloseButton");
  Open(kBakery);
  refuseOnce("produce.slot.unlock", kBakery, [&] { BuySlot("waitSlots/3"); });
  // A bought place has to lengthen the output as well as the queue; otherwise a full queue would
  // have more products than places to lay them.
  EXPECT_EQ(Record(kBakery).output.size(), Record(kBakery).queue.size()) << "what is made finds a place";
  Bake();
  Pass(130);
  refuseOnce("produce.multi.collect", kBakery, [&] { Tap("harvest/0"); });
}

TEST_F(ProductionTest, ABuildingOfAnotherIslandBringsAlongWhatItMakes) {
  Start();
  constexpr Uid kElsewhere = 990101;
  // Nothing on this farm has that id, so the window depends on the kind, the title and the
  // products that are passed along.
  AnimalDialog::ShowDialog(kElsewhere, kCoop, "building_group0", {kEgg});
  test.Play(1);
  // Everything is drawn again, which must not lose what was passed along: the title and the single
  // product are still there. There are no arrows, as the building isn't among those of this farm.
  GameManager::UIModule().RefreshAllUIDialogAndFrame();
  test.Play(1);
  EXPECT_EQ(person.Read("AnimalDialog/title"), LanguageHelper::Text("building_group0"));
  EXPECT_TRUE(person.Sees("AnimalDialog/products/0"));
  EXPECT_FALSE(person.Sees("AnimalDialog/products/1"));
  EXPECT_FALSE(person.Sees("AnimalDialog/rightButton"));
}

}  // namespace
}  // namespace game
