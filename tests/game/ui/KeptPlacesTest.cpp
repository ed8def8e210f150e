// Lists that other people change while the player is about to tap in them.
#include "engine/ui/Canvas.h"
#include "engine/ui/Pointer.h"
#include "engine/ui/Text.h"
#include "engine/ui/ViewBuilder.h"
#include "game/net/Underway.h"
#include "game/orders/AdvertiseDialog.h"
#include "game/orders/TradeModule.h"
#include "game/orders/TradingDialog.h"
#include "game/shell/Reconnection.h"
#include "game/social/VisitHomeModule.h"
#include "game/social/friends/FriendDialog.h"
#include "game/socialsdk/friends/FriendDB.h"
#include "game/ui/UIModule.h"
#include "server/Directory.h"
#include "server/features/Market.h"
#include "server/social/Friendships.h"
#include "tests/SecondPlayer.h"
#include "tests/Surprises.h"
#include "tests/game/guild/Clansman.h"

namespace game {
namespace {

// Checks that a list leaves its rows where a finger is aiming while the data under it changes. The
// first two tests drive a bare list of numbers, built from pattern text and read back as a string.
// The others play on a farm: they note where rows or buttons lie, let the server or another player
// change something, and then compare those places or tap at them. The places are measured before
// the change, since a later look would only compare the new state with itself.
struct NumberRow : View {
  Part<Text> number;
  FIELDS(number)
};
VIEW(NumberRow, View)

struct NumberList : View {
  List<NumberRow> rows;
  FIELDS(rows)

  void Show(std::vector<int> numbers) {
    rows.Show(std::move(numbers),
              [](NumberRow& row, int number) { row.number->Set(std::to_string(number)); });
  }
  // Builds the pattern from text and puts a copy of it on a canvas of its own, which the tests
  // destroy at their end through the list's parent. `options` lands on the line of `rows`:
  // "keepsPlaces" there makes vanished rows leave gaps, and an empty string lets the others close
  // up. At 900 high, at most nine rows of 100 fit.
  static NumberList* Open(const std::string& options) {
    Object* pattern = Run::Get<Views>().Build(*ViewClass::Find("NumberList"),
                                              "NumberList size=300x900\n"
                                              "  rows stretch " +
                                                  options +
                                                  "\n"
                                                  "    NumberRow size=300x100\n"
                                                  "      number stretch\n",
                                              "NumberList.view");
    return Object::Instantiate(*pattern, Canvas::Create("numbers")->object)->Get<NumberList>();
  }
  // With a line for an empty place.
  std::string Read() const {
    // The numbers run together without a separator, so only single digits can be told apart: 3, 1
    // and a gap read "31-". The test with 10 to 29 counts its rows instead.
    std::string all;
    for (int place = 0; place < rows->Count(); ++place)
      all += rows[place]->object->ActiveSelf() ? rows[place]->number->text.Str() : "-";
    return all;
  }
};
VIEW(NumberList, View)

struct KeptPlacesTest : Clansman {
  static constexpr int kHost = 90002;

  // The finger is on its way to that row when `change` reaches the list.
  void ExpectNobodyElse(const std::string& row, const std::function<void()>& change,
                        const std::function<bool()>& hasArrived) {
    SCOPED_TRACE(row);
    ASSERT_TRUE(person.WaitFor(row));
    person.Wait(1);
    // Text and spot are both taken before `change` runs. The spot is a point on the screen, so it
    // stays put whatever the rows do.
    const std::string wanted = person.Read(row);
    const Vec2 finger = Box::Of(person.Find(row))->OnScreen().Center();
    change();
    ASSERT_TRUE(person.WaitUntil(hasArrived));
    // There are two ways to pass: the row still says the same, or it doesn't but a tap at the old
    // spot wouldn't count. Sees comes first, so that a row that has gone isn't read.
    const bool isSame = person.Sees(row) && person.Read(row) == wanted;
    EXPECT_TRUE(isSame || !engine::Run::Get<engine::Pointers>().Counts(finger));
  }
  void Visit(int host) {
    ws::UserInfo user;
    server::GetPerson(realm, host).ToMessage(user);
    GameManager::VisitHomeModule().CallOnPerson(user);
    person.Wait(4);
  }
};

TEST_F(KeptPlacesTest, RowsCloseUpOnlyWhenNoneIsInSight) {
  NumberList* list = NumberList::Open("keepsPlaces");
  // With a wait of 0 the string tells what Show did at once, before a frame has passed.
  const auto shown = [&](std::vector<int> numbers, double wait) {
    list->Show(std::move(numbers));
    test.Play(wait);
    return list->Read();
  };
  EXPECT_EQ(shown({3, 1, 2}, 0), "312");
  EXPECT_EQ(shown({1, 2, 3}, 0), "312") << "they are sorted otherwise by now";
  // 2 has gone and leaves its gap: 3 and 1 keep the first two places, and the third reads as a
  // dash.
  EXPECT_EQ(shown({1, 3}, 2), "31-");
  EXPECT_EQ(shown({1, 3, 4}, 0), "314") << "a new one comes there";
  EXPECT_EQ(shown({1, 4}, 60), "-14") << "another has gone, and the next may take its time";
  // Nothing is left of {1, 4}, so no row has to be held and the new ones come in the order given.
  // Equal numbers get a row each.
  EXPECT_EQ(shown({5, 5, 6}, 0), "556") << "nobody aims at rows that are all new";
  // Without this, 5 and 6 would keep the order they have in "556", because both are still there.
  list->rows->SortAnew();
  EXPECT_EQ(shown({6, 5}, 0), "65");
  EXPECT_EQ(list->rows->Find(5), 1);

  std::vector<int> many(20);
  std::iota(many.begin(), many.end(), 10);
  list->Show(many);
  // 10 to 21 go. Held in place, the first one left, 22, would begin 12 * 100 = 1200 down, below
  // the 900 that can be seen. With none of the old rows in sight, the list closes up to the eight
  // that remain.
  many.erase(many.begin(), many.begin() + 12);
  list->Show(many);
  test.Play(1);
  EXPECT_EQ(list->rows->Count(), 8) << "no empty screen above the others";
  list->object->Parent()->DestroyNow();
}

TEST_F(KeptPlacesTest, RowsGlideOnWhenTheyAreShownAgain) {
  NumberList* list = NumberList::Open("");
  list->Show({1, 2, 3});
  engine::ListView::HandsOver(*list->rows[0]->object, 0.3f);
  list->Show({2, 3});
  ASSERT_TRUE(test.PlayUntil([&] { return list->rows->Count() == 2; }));
  const auto top = [&] { return Box::Of(list->rows[0]->object)->OnScreen().Top(); };
  const float start = top();
  // The same rows are shown again in the middle of their glide. They must neither jump to their
  // goal, which the equality checks before a frame has passed, nor stop, which the next half
  // second checks. Up is the larger y here.
  list->Show({2, 3});
  EXPECT_EQ(top(), start);
  test.Play(0.5);
  EXPECT_GT(top(), start + 30);
  list->object->Parent()->DestroyNow();
}

TEST_F(KeptPlacesTest, ATapMeetsTheRowThatItWasMeantForOrNone) {
  SecondPlayer anna{test.server, 12}, ben{test.server, 12}, cleo{test.server, 12};
  OnServer([&] {
    for (const SecondPlayer* one : {&anna, &ben, &cleo}) server::Befriend(realm, one->id, ServerPlayer().id);
    for (const int id : {90020, 90010}) server::AskForFriendship(realm, id, ServerPlayer().id);
    std::vector<server::Listing>& places = server::EditStall(realm, kHost).places;
    // The counts are 3, 4 and 5, so the text of a row tells which offer it is. The middle one
    // reads "X4".
    for (size_t i = 0; i < 3; ++i) {
      places[i].state = server::ListingState::OnSale;
      places[i].item = kWheat;
      places[i].count = int(i) + 3;
    }
  });
  const auto closeAll = [&] {
    GameManager::UIModule().CloseAllDialogs();
    person.Wait(1);
  };

  ASSERT_TRUE(Taps({"chatBtn", "SocializePanel/teamHallBtn"}));
  // The last row but one is watched, so that there is a row behind it which could move up under
  // the finger.
  const int last = person.Sees("recFriends/3") ? 3 : 2;  // a neighbour may be there, too
  ExpectNobodyElse(
      fmt::format("recFriends/{}/nickname", last - 1), [&] { anna.Leave(); },
      [&] {
        person.Wait(5);  // the list is asked for anew meanwhile
        return true;
      });
  closeAll();

  ASSERT_TRUE(Taps({"SocializePanel/closeBtn", "friendBtn", "FriendDialog/tabs/3"}));
  // Two requests are there already. The third has the lowest number, so a list sorted by number
  // would push the others down. Its arrival shows in a third row.
  ExpectNobodyElse(
      "requests/rows/1/nameText",
      [&] { realm.Do([&] { server::AskForFriendship(realm, 90004, ServerPlayer().id); }); },
      [&] { return person.Sees("requests/rows/2"); });
  closeAll();

  AdvertiseDialog::ShowDialog();
  ExpectNobodyElse(
      "adverts/1/merchantNameText", [] { GameManager::TradeModule().SendRefreshAdvertiseData(true); },
      [] { return !Underway::Has("trade.world"); });
  closeAll();

  Visit(kHost);
  TradingDialog::ShowDialog(TradingType::TraingOther);
  // Taken before the offer is withdrawn, since a smaller number is the sign that the news has
  // come.
  const size_t goods = GameManager::TradeModule().GetTradingOtherData().size();
  ExpectNobodyElse(
      "other/1/itemCountText",
      [&] {
        realm.Do([&] { server::EditStall(realm, kHost).places.front().state = server::ListingState::Empty; });
      },
      [&] { return GameManager::TradeModule().GetTradingOtherData().size() < goods; });
  // Stricter than the check before, which would also be content if the spot took no taps.
  EXPECT_EQ(person.Read("other/1/itemCountText"), "X4") << "the goods stay where they were";
}

// Whatever time and other people bring: what is still there is where it was.
TEST_F(KeptPlacesTest, NothingThatCanBeTappedMovesUnderTheFinger) {
  struct Place {
    engine::Topic about;
    Rect where;
  };
  const auto placesIn = [&](std::string_view view) {
    std::vector<Place> places;
    // A view that isn't there gives no places, which the test then reports as a failure. Boxes
    // with the default topic are left out, as nothing tells them from each other.
    if (const Object* shown = person.Find(view))
      shown->ForEach<Box>([&](const Box* box) {
        if (box->about != engine::Topic()) places.push_back({box->about, box->OnScreen()});
        return true;
      });
    return places;
  };
  // Each pair has the buttons to tap in turn and then the view to look at. With no buttons, the
  // view is on the screen from the start.
  const std::pair<std::vector<std::string_view>, std::string_view> views[] = {
      {{}, "taskButton"},
      {{}, "homeOrderPanel"},
      {{"taskButton/button", "growthTaskToggle"}, "growthTaskPanel"},
      {{"taskButton/button", "dailyTakToggle"}, "dailyTaskPanel"},
      {{"tradingBtn"}, "PlaneDialog"},
      {{"friendBtn"}, "FriendDialog"},
      {{"mailBtn"}, "MailDialog"},
  };
  for (const auto& [way, view] : views) {
    SCOPED_TRACE(view);
    for (const std::string_view button : way) ASSERT_TRUE(Taps({button}));
    person.Wait(2);
    const std::vector<Place> before = placesIn(view);
    EXPECT_FALSE(before.empty());
    // The server changes first and the game loads its data anew afterwards, so that everything
    // arrives in one go.
    server::BringSurprises(ServerPlayer());
    engine::Run::Get<Reconnection>().ReloadData();
    person.Wait(3);
    const std::vector<Place> after = placesIn(view);
    // A topic that occurs twice can't be matched with its former place, and one that has gone
    // counts 0. Both are passed over, so the search further down finds its entry.
    const auto isAlone = [](const std::vector<Place>& places, engine::Topic about) {
      return std::ranges::count(places, about, &Place::about) == 1;
    };
    for (const auto& [about, where] : before)
      if (isAlone(before, about) && isAlone(after, about))
        EXPECT_EQ(std::ranges::find(after, about, &Place::about)->where.Center(), where.Center());
    GameManager::UIModule().CloseAllDialogs();
    person.Wait(1);
  }
}

TEST_F(KeptPlacesTest, TickAfterTickMeetsWhomItWasMeantFor) {
  OnServer([&] {
    for (const int id : {90010, 90020, 90004}) server::AskForFriendship(realm, id, ServerPlayer().id);
  });
  ASSERT_TRUE(Taps({"friendBtn", "FriendDialog/tabs/3"}));
  person.Wait(1);
  // All three spots are noted before the first tap, like a player who ticks down the column
  // without looking again. If the rows closed up after the first tick, the second would meet the
  // third person and the last one nobody: two new friends instead of three.
  std::vector<Vec2> ticks;
  for (const int card : {0, 1, 2})
    ticks.push_back(
        Box::Of(person.Find(fmt::format("requests/rows/{}/agreeBtn", card)))->OnScreen().Center());
  const size_t before = FriendDB::GetFriendList().size();
  for (const Vec2 tick : ticks) {
    person.TapAt(tick);
    person.Wait(0.6);
  }
  EXPECT_EQ(FriendDB::GetFriendList().size(), before + 3);
}

}  // namespace
}  // namespace game
