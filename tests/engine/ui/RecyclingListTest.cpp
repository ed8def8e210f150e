/*
 * Fills a recycling list with chat messages and date lines, and checks where its rows stand, which
 * objects show them and which item a tap reaches. SetUp builds the view from kTalk once as a
 * pattern and instantiates it on the canvas. Pass then plays the main loop in small frames, since
 * scrolling, glides and the delays after a tap need time to go by. Rows are looked up by the id of
 * their item and not by index, because items are added and removed above them.
 */
#include <gmock/gmock.h>

#include "engine/animation/Tweens.h"
#include "engine/core/Clock.h"
#include "engine/scene/World.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/Layout.h"
#include "engine/ui/OsaListBase.h"
#include "engine/ui/Text.h"
#include "engine/ui/ViewBuilder.h"
#include "tests/engine/ui/Touch.h"

namespace engine {
namespace {

// A chat as a feature would write it.
struct Said {
  int id;
  std::string words;  // none: a date between the messages
};

struct TalkRow : View {
  Part<Text> words;
  // Missing in the rows for dates, so it has to be checked before use.
  OptPart<Button> like;
  FIELDS(words, like)
};
WIDGET(TalkRow)

struct TalkList : OsaListBase<Said, TalkRow> {
  void SetViewsHolderData(const Holder& holder, const Said& said) override {
    holder.cell->words->text = fmt::format("{} {}", said.id, said.words);
    // Set again on each filling, because one cell serves many items in turn. The id is captured by
    // value, as the item passed in may be gone by the time of the tap.
    if (holder.cell->like) holder.cell->like->onClick.Set([this, id = said.id] { liked = id; });
  }
  // 0 for a message and 1 for a date. This is the order of the two TalkRow patterns in kTalk: the
  // first has a like button and grows with its text, the second is 30 high.
  int KindOf(const Said& said) const override { return said.words.empty(); }
  int liked = -1;
};
WIDGET(TalkList)

struct TalkView : View {
  Part<TalkList> list;
  Part<Image> banner;
  FIELDS(list, banner)
};
VIEW(TalkView, View)

constexpr std::string_view kTalk = R"(TalkView size=600x600
  list stretch spacing=0,10 margin=5
    TalkRow size=100x60 column fitHeight
      words size=600x10 fitHeight
      like size=100x40
    banner top size=100x20 ConstraintInfo constraint=0,-1
    TalkRow size=100x30
      words stretch
)";

// Every fifth is a date; the others have up to some lines.
std::vector<Said> Talk(int from, int count) {
  std::vector<Said> all;
  for (int id = from; id < from + count; ++id) {
    all.push_back({id, ""});
    // The number of words is (id % 5) * 6: none for id 5, 6 for id 1 and 24 for id 4.
    for (int i = 0; i < id % 5 * 6; ++i) all.back().words += "turnips ";
  }
  return all;
}

struct RecyclingListTest : testing::Test {
  void SetUp() override {
    Object* pattern = run.Get<Views>().Build(*ViewClass::Find("TalkView"), kTalk, "Talk.view");
    // ASSERT_TRUE can't be used in a constructor, hence SetUp; when it fails here, the body of the
    // test isn't run.
    ASSERT_TRUE(pattern);
    view = Object::Instantiate(*pattern, canvas->object)->Get<TalkView>();
    list = view->list;
    list->onPullReleased.Add([this](int sign) { pulls.push_back(sign); });
  }
  void Pass(double seconds) {
    // The number of frames is fixed, so the time given sets their length: Pass(0.3) makes 60
    // frames of 5 ms. Input and Clock go first, then World, Tweens and the late update, so that
    // each sees what the one before has done.
    for (int frame = 0; frame < 60; ++frame) {
      Touch().Wait(seconds / 60);
      run.Get<World>().Update();
      run.Get<Tweens>().Step();
      run.Get<World>().LateUpdate();
    }
  }
  TalkRow* RowOf(int id) const {
    const auto holder = list->GetVisibleHolderByCond([id](const Said& said) { return said.id == id; });
    return holder ? holder->cell : nullptr;
  }
  // The row's distance from the list's top, downwards; a huge number for a row that isn't shown.
  float TopOf(int id) const {
    return RowOf(id) ? -Box::Of(RowOf(id)->object)->Position().y - list->Offset().y : 1e6f;
  }
  float BottomOf(int id) const { return TopOf(id) + (RowOf(id) ? Box::Of(RowOf(id)->object)->Size().y : 0); }
  // Each row shows its own item as the item's kind does, and follows the row before.
  void ExpectRowsInOrder() const {
    const std::vector<int> rows = list->VisibleRows();
    for (const int index : rows) {
      const Said& said = list->Data()[size_t(index)];
      EXPECT_EQ(RowOf(said.id)->words->text, fmt::format("{} {}", said.id, said.words));
      EXPECT_EQ(bool(RowOf(said.id)->like), !said.words.empty());
      // The first visible row has none before it to be measured against. The 10 below is the
      // list's spacing in kTalk.
      if (index != rows[0])
        EXPECT_NEAR(TopOf(said.id), BottomOf(list->Data()[size_t(index - 1)].id) + 10, 0.1);
    }
  }
  void Wheel(float notches) {
    // Goes straight to the list, past Input and Pointers. One notch moves the rows by 120, and the
    // wait lets the movement end.
    list->OnScroll({.scroll = {0, notches}});
    Pass(0.3);
  }

  engine::Run run;
  Canvas* canvas = Canvas::Create("ui");
  TalkView* view = nullptr;
  TalkList* list = nullptr;
  Touch touch;
  std::vector<int> pulls;
};

TEST_F(RecyclingListTest, TheSecondOfTwoTapsSparesTheRowThatMovesUp) {
  list->SetItems({{1, "beans"}, {2, "beans"}, {3, "beans"}});
  Pass(0.1);
  const Vec2 first = Box::Of(RowOf(1)->like->object)->OnScreen().Center();
  Touch touch;
  touch.Tap(first);
  list->RemoveItemsFrom(0, 1);
  Pass(0.35);
  // Row 2 now stands where row 1 was tapped 0.35 seconds ago, so this tap doesn't count and liked
  // stays 1. After a longer wait the same place answers for row 2.
  touch.Tap(first);
  EXPECT_EQ(list->liked, 1);
  Pass(1.2);
  touch.Tap(first);
  EXPECT_EQ(list->liked, 2);
}

TEST_F(RecyclingListTest, AQuickTapOnTheNextRowSparesTheOneThatHasMovedThere) {
  list->SetItems({{1, "beans"}, {2, "leeks"}, {3, "peas"}, {4, "plums"}});
  Pass(0.1);
  const auto placeOf = [&](int id) { return Box::Of(RowOf(id)->like->object)->OnScreen().Center(); };
  const Vec2 first = placeOf(1), second = placeOf(2);
  touch.Tap(first);
  Pass(0.2);
  // The counterpart to the case below: as quick a tap on another row does count as long as the
  // rows stay where they are.
  touch.Tap(second);
  EXPECT_EQ(list->liked, 2) << "nothing has moved";
  Pass(1);

  touch.Tap(first);
  list->RemoveItemsFrom(0, 1);
  Pass(0.2);
  // Removing row 1 has brought row 3 to the place where row 2 was. A tap that soon is dropped and
  // not given to row 3.
  touch.Tap(second);
  EXPECT_EQ(list->liked, 1) << "it was for the leeks";
  Pass(0.7);
  touch.Tap(second);
  EXPECT_EQ(list->liked, 3);
}

TEST_F(RecyclingListTest, RowsAreAsHighAsTheirTextsAndFewObjectsShowThemAll) {
  int made = 0;
  list->SetInitHandler([&](const TalkList::Holder&) { ++made; });
  list->SetItems(Talk(0, 300));
  EXPECT_EQ(TopOf(0), 5);
  EXPECT_GT(BottomOf(4) - TopOf(4), BottomOf(1) - TopOf(1) + 60);
  // The limit on turns ends the loop even if the end is never reached; the check after it would
  // then fail.
  for (int turn = 0; turn < 1000 && !list->IsAtEnd(); ++turn) {
    Wheel(-1);
    ExpectRowsInOrder();
  }
  // The list is 600 high with a margin of 5, so the last row ends at 595.
  EXPECT_NEAR(BottomOf(299), 595, 1);
  // Between 5 and 15 holders have to do for 300 items, which holds only if they are used again.
  EXPECT_THAT(made, testing::AllOf(testing::Gt(4), testing::Lt(16)));
}

TEST_F(RecyclingListTest, WhatThePlayerReadsStaysPut) {
  list->SetItems(Talk(100, 50));
  // Puts ids 50 to 99 above the rows in view. The index of id 100 goes from 0 to 50, yet its place
  // on the screen must not change.
  list->AddItemsAt(0, Talk(50, 50));
  EXPECT_EQ(TopOf(100), 5);

  // Rows that come in from above prove higher than was guessed.
  Wheel(2);
  // Two notches of 120 on top of the 5 it stood at.
  EXPECT_NEAR(TopOf(100), 245, 0.1);
  // Takes out indices 3 to 22, ids 53 to 72, which lie above the view. The rows added next lie
  // below it, and as the list isn't at its end, it doesn't follow them.
  list->RemoveItemsFrom(3, 20);
  list->InsertItemsAtEnd(Talk(150, 5), true);
  EXPECT_NEAR(TopOf(100), 245, 0.1);
  ExpectRowsInOrder();

  // The count goes far past the end and is cut to what is there. Ids 50 and 51 are left, too
  // little to scroll, so the list goes back to its start.
  list->RemoveItemsFrom(2, 1000);
  EXPECT_EQ(TopOf(50), 5);
  list->SetItems({});
  EXPECT_TRUE(list->VisibleRows().empty());
}

TEST_F(RecyclingListTest, AChatOpensAtItsEndAndFollowsIt) {
  list->SetItems(Talk(0, 50), true);
  EXPECT_NEAR(BottomOf(49), 595, 0.1);
  list->InsertItemsAtEnd(Talk(50, 4), true);
  EXPECT_NEAR(BottomOf(53), 595, 0.1);
  ExpectRowsInOrder();
}

TEST_F(RecyclingListTest, ARowThatGrowsOrChangesItsKindMovesTheOthers) {
  list->SetItems(Talk(0, 50));
  const float before = TopOf(2);
  RowOf(1)->like->GetBox().SetSize({100, 140});
  // Runs the layout at once, so that the row's height takes in the button, now 140 high and not
  // 40.
  run.Get<LayoutQueue>().Run();
  Pass(0.1);
  EXPECT_EQ(TopOf(2), before + 100);
  list->SetItem(1, {1, ""});
  // The message has become a date, so rows 0 and 1 are both 30 high: 5 + 30 + 10 + 30 + 10 = 85.
  EXPECT_EQ(TopOf(2), 85);
  ExpectRowsInOrder();
}

TEST_F(RecyclingListTest, APressOutlastsARefresh) {
  list->SetItems(Talk(10, 50));
  const Vec2 button = RowOf(11)->like->GetBox().OnScreen().Center();
  touch.Press(button);
  // The press has to stay with item 11 while the list is refilled and its index goes from 1 to 11;
  // the finger is lifted at the very place where it went down.
  list->SetItems(Talk(10, 40));
  list->AddItemsAt(0, Talk(0, 10));
  touch.Lift(button);
  EXPECT_EQ(list->liked, 11);
}

TEST_F(RecyclingListTest, PullingPastAnEndAsksForMore) {
  list->SetItems(Talk(0, 50));
  const Vec2 middle = list->GetBox().OnScreen().Center();
  // A pull of 25 is too short to ask for anything. The one of 250 below gives 1 at the start of
  // the list, and the opposite pull at its end gives -1.
  touch.Drag(middle, middle - Vec2(0, 25));
  Pass(2);
  touch.Drag(middle, middle - Vec2(0, 250));
  Pass(3);
  list->ScrollToEnd();
  touch.Drag(middle, middle + Vec2(0, 250));
  Pass(3);
  // The exchange also empties pulls, so the wheel below is counted afresh.
  EXPECT_THAT(std::exchange(pulls, {}), testing::ElementsAre(1, -1));

  // While the wheel goes on turning one way, the list asks for more rows only once.
  for (int notch = 0; notch < 10; ++notch) {
    Wheel(-1);
    Pass(0.1);
  }
  list->ScrollTo(1);
  for (int notch = 0; notch < 3; ++notch) Wheel(1);
  EXPECT_THAT(pulls, testing::ElementsAre(-1, 1));
}

TEST_F(RecyclingListTest, GapsStayOpenUntilTheAnswerHasCome) {
  int updates = 0;
  list->OnItemsUpdated.Add([&] { ++updates; });
  list->SetItems(Talk(0, 50));
  list->PullDown();
  list->PullUp();
  list->draggable = false;
  Wheel(-1);
  // The open gap adds 80 to the margin of 5, and the notch hasn't moved the list. It is the gap
  // that holds it: below, with draggable still off, a notch moves the list once the gap has
  // closed.
  EXPECT_EQ(TopOf(0), 85);

  list->PullComplete();
  Pass(0.15);
  EXPECT_THAT(TopOf(0), testing::AllOf(testing::Gt(5), testing::Lt(85)));
  Pass(0.2);
  EXPECT_EQ(TopOf(0), 5);
  Wheel(-1);
  // The banner stands among the rows and is carried along with them by one notch.
  EXPECT_NEAR(view->banner->GetBox().Position().y, 120, 0.1);

  list->ScrollToEnd();
  // The first PullComplete closed just the gap at the top. The one at the bottom is still open and
  // keeps the last row 80 above its place at 595.
  EXPECT_NEAR(BottomOf(49), 515, 0.1);
  list->PullComplete();
  EXPECT_NEAR(BottomOf(49), 595, 0.1);
  EXPECT_EQ(updates, 2);
}

TEST_F(RecyclingListTest, ItGlidesToARowThatWasNeverMeasured) {
  list->SetItems(Talk(10, 300));
  int arrivals = 0;
  // The ids start at 10, so index 202 is id 212. The two halves bring the middle of the row to the
  // middle of the list, at 300.
  list->SmoothScrollTo(202, 1, 0.5f, 0.5f, [&] { ++arrivals; });
  Pass(0.5);
  EXPECT_FALSE(RowOf(10) || RowOf(212));
  // Comes in the midst of the glide and moves the target from index 202 to 212; the glide has to
  // end at the same item all the same.
  list->AddItemsAt(0, Talk(0, 10));
  Pass(0.6);
  EXPECT_NEAR((TopOf(212) + BottomOf(212)) / 2, 300, 0.1);

  list->SmoothScrollTo(0, 1, 0, 0, [&] { ++arrivals; });
  Pass(0.1);
  // Turning the wheel breaks off the glide: row 0 isn't reached, and the callback isn't called a
  // second time.
  Wheel(1);
  Pass(1);
  EXPECT_FALSE(RowOf(0));
  EXPECT_EQ(arrivals, 1);
}

}  // namespace
}  // namespace engine
