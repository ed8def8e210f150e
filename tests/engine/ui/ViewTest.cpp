/*
 * Builds views from template text and checks that their parts are bound, that lists and cells show
 * the right elements, and that broken templates are explained. A template becomes a pattern
 * through Build, and the tests work on copies of it made with Instantiate. The buttons are pressed
 * through Touch, which runs Input and Pointers but not World or Tweens, so anything that slides
 * needs frames from the test itself. Offer ties a shelf to onSale and bought, for the tests in
 * which a purchase moves the next cell under the finger.
 */
#include "engine/animation/Tweens.h"
#include "engine/core/Clock.h"
#include "engine/core/Log.h"
#include "engine/core/Run.h"
#include "engine/scene/World.h"
#include "engine/ui/Button.h"
#include "engine/ui/Cells.h"
#include "engine/ui/Image.h"
#include "engine/ui/ListView.h"
#include "engine/ui/Looks.h"
#include "engine/ui/Text.h"
#include "engine/ui/ViewBuilder.h"
#include "tests/engine/ui/Touch.h"

namespace engine {
namespace {

// A shop as a feature would write it.
struct ShopCell : View {
  Part<Text> price;
  Part<Button> buy;
  FIELDS(price, buy)
};
VIEW(ShopCell, View)

struct ShopView : View {
  Part<Text> title;
  std::array<Part<Image>, 2> star;
  List<ShopCell> shelf;
  // kShop has no line for it, so it stays empty there without an error.
  OptPart<Button> help;
  Part<Object> hint;
  // A plain value, not a part: the template sets it in the view's own line, and without that it
  // stays true.
  bool modal = true;
  FIELDS(title, star, shelf, help, hint, modal)
};
VIEW(ShopView, View)

struct CounterView : View {
  Cells<ShopCell> offers;
  FIELDS(offers)
};
VIEW(CounterView, View)

constexpr std::string_view kShop = R"(ShopView size=800x600 modal=false
  Image stretch skin=panel
    title top=0,-20 size=300x60 text="The shop" font=44
  # Two of the same name fill the array in turn.
  star top-left=10,-10 size=50x50
  star top-left=70,-10 size=50x50
  shelf bottom-left=0,20 size=800x400 spacing=0,10
    ShopCell size=800x100
      price left=20,0 size=200x50
      buy right=-20,0 size=200x80 text=Buy
  hint top size=10x10 hidden
)";

class ViewTest : public testing::Test {
 protected:
  Object* Build(std::string_view text) {
    return Run::Get<Views>().Build(*ViewClass::Find("ShopView"), text, "Shop.view");
  }
  // What the log says about a template whose first part is replaced.
  std::string ErrorOf(std::string_view line) {
    LogCapture log;
    Object* built = Build("ShopView size=800x600\n  " + std::string(line) + "\n");
    // Gives the first message only. A failure that logs nothing also comes back as "(built)",
    // which no expected message contains.
    return built || log.Lines().empty() ? "(built)" : log.Lines()[0].text;
  }

  // Whatever is bought goes, and the next one takes its place.
  template <class Shelf>
  void Offer(const Shelf& shelf) {
    // The click handler calls Offer again, so each purchase refills the shelf from the shortened
    // onSale. The price is captured by value, because its element is erased in the handler; the
    // shelf is captured by reference and has to outlive the cells.
    shelf.Show(onSale, [&](ShopCell& cell, int price) {
      cell.buy->onClick.Set([&, price] {
        bought.push_back(price);
        std::erase(onSale, price);
        Offer(shelf);
      });
    });
  }

  engine::Run run;
  Canvas* canvas = Canvas::Create("ui");
  Touch touch;
  std::vector<int> onSale{10, 20, 30, 40}, bought;
};

TEST_F(ViewTest, PartsAreBoundAndEachCopyHasItsOwn) {
  Object* pattern = Build(kShop);
  ASSERT_TRUE(pattern);
  Object* first = Object::Instantiate(*pattern, canvas->object);
  Object* second = Object::Instantiate(*pattern, canvas->object);
  auto* shop = second->Get<ShopView>();
  first->Get<ShopView>()->title->text = "Another";
  // The copies must not lean on the pattern, so it goes before anything is checked.
  pattern->DestroyNow();

  EXPECT_EQ(shop->title->text, "The shop");
  EXPECT_EQ(shop->title->font, 44);
  // The part has to be the copy's own and not the one of the pattern it was made from.
  EXPECT_TRUE(shop->title->object->IsChildOf(second));
  // The second star line of the template fills the second place of the array.
  EXPECT_EQ(Box::Of(shop->star[1]->object)->Position(), Vec2(70, -10));
  EXPECT_FALSE(shop->help);
  EXPECT_FALSE(shop->hint->ActiveSelf());
  EXPECT_FALSE(shop->modal);
}

TEST_F(ViewTest, AListMakesOnlyTheCellsInViewAndTheyAnswerForTheirElement) {
  auto* shop = Object::Instantiate(*Build(kShop), canvas->object)->Get<ShopView>();
  std::vector<int> prices(1000);
  for (int i = 0; i < 1000; ++i) prices[size_t(i)] = i;
  int bought = -1;
  shop->shelf.Show(prices, [&](ShopCell& cell, int price) {
    cell.price->text = std::to_string(price);
    cell.buy->onClick.Set([&bought, price] { bought = price; });
  });
  // The shelf is 400 high, and a cell with its spacing takes 110, so about four are in view. The
  // limit of 5 leaves room for one more, while there are 1000 elements.
  EXPECT_LE(shop->shelf->Content().object->Children().Count(), 5);
  // An element without a cell gives null, so the index has to be scrolled into view before its
  // cell is used.
  EXPECT_EQ(shop->shelf[999], nullptr);

  shop->shelf->ScrollTo(999);
  ASSERT_TRUE(shop->shelf[999]);
  EXPECT_EQ(shop->shelf[999]->price->text, "999");
  EXPECT_LE(shop->shelf->Content().object->Children().Count(), 6);
  touch.Tap(shop->shelf[999]->buy->object);
  EXPECT_EQ(bought, 999);

  // A finger that pulls the list presses nothing.
  bought = -1;
  const Vec2 button = Box::Of(shop->shelf[998]->buy->object)->OnScreen().Center();
  // The drag starts on a button and pulls the list by 300. That is enough to take the last cell
  // out of view, so its index gives null again.
  touch.Drag(button, button - Vec2(0, 300));
  EXPECT_EQ(bought, -1);
  EXPECT_EQ(shop->shelf[999], nullptr);
}

TEST_F(ViewTest, ACellOfAListShrinksRoundItsMiddle) {
  auto* shop = Object::Instantiate(*Build(kShop), canvas->object)->Get<ShopView>();
  shop->shelf.Show(std::vector{1, 2}, [](ShopCell&, int) {});
  Object& cell = *shop->shelf[1]->object;
  const Vec2 middle = Box::Of(&cell)->OnScreen().Center();
  cell.SetLocalScale(0.2f);
  // Holds only if the cell scales about its middle; with its pivot at an edge, the centre would
  // move.
  EXPECT_LT(glm::distance(Box::Of(&cell)->OnScreen().Center(), middle), 0.1f);
}

TEST_F(ViewTest, APressOutlastsNewElementsInItsList) {
  auto* shop = Object::Instantiate(*Build(kShop), canvas->object)->Get<ShopView>();
  int bought = -1;
  const auto fill = [&](ShopCell& cell, int price) {
    cell.buy->onClick.Set([&bought, price] { bought = price; });
  };
  shop->shelf.Show(std::vector{10, 20, 30}, fill);
  const Vec2 button = Box::Of(shop->shelf[1]->buy->object)->OnScreen().Center();
  touch.Press(button);
  // The press began on the cell at index 1, which shows 21 after this. The press goes on with the
  // cell, and the lift buys what it shows now.
  shop->shelf.Show(std::vector{11, 21}, fill);
  touch.Lift(button);
  EXPECT_EQ(bought, 21);
  // The third cell has no element any more and must not stay behind.
  EXPECT_EQ(shop->shelf->Content().object->Children().Count(), 2);
}

TEST_F(ViewTest, ATapSparesTheRowThatHasJustMovedUp) {
  auto* shop = Object::Instantiate(*Build(kShop), canvas->object)->Get<ShopView>();
  Offer(shop->shelf);
  const Vec2 first = Box::Of(shop->shelf[0]->buy->object)->OnScreen().Center();
  // The first tap buys 10 and brings 20 to the same place. The second comes 0.35 seconds later and
  // is dropped; after another 1.6 seconds a tap counts again.
  for (const double pause : {0.35, 1.6}) {
    touch.Tap(first);
    Run::Get<Clock>().Step(pause);
  }
  EXPECT_EQ(bought, std::vector{10});
  touch.Tap(first);
  EXPECT_EQ(bought, (std::vector{10, 20}));

  // Lets the delay after the last purchase run out, so that the tap below can be dropped only
  // because of the new, shorter list.
  touch.Wait(2);
  onSale = {40};
  Offer(shop->shelf);
  touch.Tap(first);
  EXPECT_EQ(bought, (std::vector{10, 20})) << "also when it was no tap that has made the list shorter";
  touch.Wait(2);
  touch.Tap(first);
  EXPECT_EQ(bought, (std::vector{10, 20, 40}));
}

TEST_F(ViewTest, ATapSparesTheCellThatHasJustTakenItsPlace) {
  constexpr std::string_view kCounter = "CounterView size=1800x300\n  offers stretch row\n";
  const Object* pattern = Run::Get<Views>().Build(*ViewClass::Find("CounterView"), kCounter, "Counter.view");
  auto* counter = Object::Instantiate(*pattern, canvas->object)->Get<CounterView>();
  Offer(counter->offers);
  // Lays out the cells at once, because their places are read in the next line.
  counter->offers->Apply();
  const Vec2 first = Box::Of(counter->offers.All()[0]->buy->object)->OnScreen().Center();
  for (const double pause : {0.35, 1.6}) {
    touch.Tap(first);
    Run::Get<Clock>().Step(pause);
  }
  EXPECT_EQ(bought, std::vector{10});
  touch.Tap(first);
  EXPECT_EQ(bought, (std::vector{10, 20}));
  // Two purchases have left two elements, and the cells of the bought ones are gone.
  EXPECT_EQ(counter->offers.All().size(), onSale.size());
}

TEST_F(ViewTest, ARowStaysUntilAllHasComeOutOfIt) {
  auto* shop = Object::Instantiate(*Build(kShop), canvas->object)->Get<ShopView>();
  int bought = 0;
  const auto show = [&](const std::vector<int>& onSale) {
    shop->shelf.Show(onSale, [&](ShopCell& cell, int price) {
      cell.price->text = std::to_string(price);
      cell.buy->onClick.Set([&] { ++bought; });
    });
  };
  const auto prices = [&] {
    std::string shown;
    // Shows a cell that is there but inactive as "- ", so that a kept cell can be told from a
    // missing one.
    for (int i = 0; i < shop->shelf->Count(); ++i)
      shown += shop->shelf[i]->object->Active() ? shop->shelf[i]->price->text + " " : "- ";
    return shown;
  };
  const auto wait = [](double seconds) {
    for (; seconds > 0; seconds -= 0.05) {
      Run::Get<Clock>().Step(0.05);
      Run::Get<World>().Update();
      Run::Get<Tweens>().Step();
    }
  };
  show({10, 20, 30});
  // Something is still to come out of the row of 20 for one second, so the row stays until then.
  ListView::HandsOver(*shop->shelf[1]->price->object, 1);
  show({5, 10, 30});
  // 20 isn't among the new elements but keeps its place, and the new 5 goes behind the rows
  // already shown.
  EXPECT_EQ(prices(), "10 20 30 5 ");
  touch.Tap(shop->shelf[1]->buy->object);
  EXPECT_EQ(bought, 0) << "it has gone";
  show({10, 30});
  // Looks up the cell at index 1 anew on each call: first that of 20, later that of 30, which has
  // to end up in the same place.
  const auto place = [&] { return Box::Of(shop->shelf[1]->object)->Position(); };
  const Vec2 second = place();
  // The 1.2 seconds leave some room beyond the one second of the handover and end the loop even if
  // the row never goes.
  for (double left = 1.2; left > 0 && prices() != "10 30 "; left -= 0.05) {
    EXPECT_EQ(prices(), "10 20 30 - ") << "no gap is ever seen";
    wait(0.05);
  }
  EXPECT_EQ(prices(), "10 30 ");
  EXPECT_NE(place(), second) << "the next one slides there";
  wait(0.5);
  EXPECT_EQ(place(), second);
}

TEST_F(ViewTest, AViewWithoutATemplateHasAllItsPartsInPlainSight) {
  auto* shop = Run::Get<Views>().Open<ShopView>(canvas->object);
  ASSERT_TRUE(shop);
  // The optional help isn't asked for; the other parts have to be there although no template names
  // them.
  EXPECT_TRUE(shop->title && shop->star[0] && shop->star[1] && shop->shelf && shop->hint);
  EXPECT_EQ(shop->title->text, "Title");
  const Rect window = Box::Of(shop->object)->OnScreen();
  for (const Object* part : shop->object->Children()) {
    const Rect place = Box::Of(part)->OnScreen();
    // A part must lie wholly within the window from left to right, but from top to bottom it need
    // only overlap it.
    EXPECT_TRUE(window.Overlaps(place) && place.x >= window.x && place.Right() <= window.Right())
        << part->name;
    // Starts at the next sibling, so each pair is compared once and no part with itself.
    for (const Object* other = part->NextSibling(); other; other = other->NextSibling())
      EXPECT_FALSE(place.Overlaps(Box::Of(other)->OnScreen())) << part->name << " lies over " << other->name;
  }
}

TEST_F(ViewTest, PartsLookAsTheirNamesSayUntilTheirLineSaysMore) {
  const auto find = [](std::string_view type, std::string_view name) {
    std::string words;
    // Later lines overwrite earlier ones, so the last skin found counts; without one the result
    // stays empty.
    for (const TemplateLine* line : Run::Get<Looks>().Find(type, name, true)) {
      for (const TemplateValue& value : line->values)
        if (value.key == "skin") words = value.value;
    }
    return words;
  };
  EXPECT_EQ(find("Button", "closeBtn"), "close");
  EXPECT_EQ(find("AnimatedButton", "btn_close2"), "close");
  // "disclose" ends in the letters of "close" but doesn't have it as a word of its own, so it gets
  // no such look.
  EXPECT_EQ(find("Button", "disclose"), "");

  Object* shop = Build("ShopView size=800x600\n  title text=Hi font=30\n  Image\n    Text text=a\n");
  ASSERT_TRUE(shop);
  const Text* title = shop->Get<ShopView>()->title.Get();
  // The skin comes from the part's name. The line sets just text and font, and its font has to win
  // over that of the look.
  EXPECT_EQ(title->skin, "title");
  EXPECT_EQ(title->font, 30);
}

TEST_F(ViewTest, ABrokenTemplateSaysWhereAndWhatWasProbablyMeant) {
  // told needs to be just a piece of the message. Where it is no more than "Shop.view:2: ", the
  // wording is left open and only the place is checked.
  struct {
    std::string_view line, told;
  } const cases[] = {
      {"titel size=1x1",
       "Shop.view:2: 'titel' is neither a part of ShopView nor a class; did you mean 'title'?"},
      {"title siez=1x1", "Shop.view:2: 'siez' is neither a place nor a value of 'title'"},
      {"title fnt=3", "did you mean 'font'?"},
      {"title font=big", "Shop.view:2: 'big' is no value for font"},
      {"title size=10", "Shop.view:2: size=10 takes 2 numbers"},
      {"modal", "not a part: write it as modal=... in the view's line"},
      {"title\n  title", "Shop.view:3: 'title' is there already"},
      {"shelf\n    Text", "below this list stands its cell, ShopCell, alone"},
      {"title Locked:font=3", "Shop.view:2: 'Locked' is no state of this line or of one around it"},
      {"title states=A,B only=A,C", "'C' is no state"},
      {"title states=A,B B:fnt=3", "'fnt' is nothing that a state can change of 'title'"},
      {"shelf states=A,B\n    ShopCell only=A", "Shop.view:3: 'A' is no state"},
      {"title text=\"open", "Shop.view:2: "},
      {"      title", "Shop.view:2: "},
  };
  for (const auto& [line, told] : cases) {
    EXPECT_THAT(ErrorOf(line), testing::HasSubstr(std::string(told))) << line;
  }
}

}  // namespace
}  // namespace engine
