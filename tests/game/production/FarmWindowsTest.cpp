// The strip of seeds and the basket.
#include "engine/platform/Window.h"
#include "engine/ui/Box.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Group.h"
#include "game/art/ModelView.h"
#include "game/events/CareerMasterModule.h"
#include "game/map/edit/BuildManager.h"
#include "game/player/ResourcesAddEvent.h"
#include "game/player/bars/GainRow.h"
#include "game/player/bars/ResourceFlightNode.h"
#include "game/player/catalogue/ItemArt.h"
#include "game/player/level/LevelModule.h"
#include "game/production/fields/PlantPanel.h"
#include "game/scene/PlayerControlsMouse.h"
#include "game/scene/camera/CameraPerspective.h"
#include "game/scene/hud/PlayerUI.h"
#include "game/scene/world/Construction.h"
#include "game/scene/world/Plant.h"
#include "game/tasks/TaskModule.h"
#include "game/ui/UIModule.h"
#include "game/ui/WindowMotion.h"
#include "game/ui/Words.h"
#include "game/ui/general/ClearWay.h"
#include "server/features/Rewards.h"
#include "tests/Album.h"
#include "tests/game/production/Workshop.h"

namespace game {
namespace {

// Plays a farmer's hand on six plots: taps raise the strip of seeds or the basket, drags sow and
// harvest, and the tests then compare what the screen shows with the plots, the coins and the
// server. TapPlot usually comes first, because paths such as "seeds/0" and "collectButton" are
// found only once a tap has brought them up.
class FarmWindowsTest : public Workshop {
 protected:
  // The number is an index into the list of soils, and at() throws when there is no such plot, so
  // a wrong number ends the test at once.
  static Soil& Plot(size_t number) { return *Soil::GetSoils().at(number); }
  // Dereferences what FindFrame returns, and that is null while no strip is open. Open one first,
  // or ask FindFrame before, as the test without a connection does.
  static PlantPanel& Panel() { return *GameManager::UIModule().FindFrame<PlantPanel>(); }
  // Heights on the screen grow upwards from its lower edge, so a sunken strip has its top at or
  // below 0. The margin of one pixel keeps rounding from counting as in sight.
  static bool IsInSight() { return Box::Of(Panel().maskBg.Get())->OnScreen().Top() > 1; }
  // Gives the rectangle of the letters alone, where the text's box may be much wider. The box's
  // width on the screen divided by its own width is the scale, and half of that turns the laid-out
  // size into half extents. A box of 100 shown 50 wide gives 0.25, so letters of 40 by 20 cover 20
  // by 10 around the box's centre.
  static Rect PlaceOf(const Text& text) {
    const Rect box = text.GetBox().OnScreen();
    const Vec2 half = text.Layout().Size() * (box.width / text.GetBox().Size().x / 2);
    return {box.Center().x - half.x, box.Center().y - half.y, 2 * half.x, 2 * half.y};
  }
  // The camera jumps there in no time, and one frame passes before the plot's place on the screen
  // is taken, so that the tap is aimed with the new view. The 1.2 seconds afterwards let the strip
  // or the basket come to rest.
  void TapPlot(size_t number) {
    engine::Run::Get<CameraPerspective>().FocusCameraOnGameObject(*Plot(number).object, {.seconds = 0});
    test.Frame();
    person.TapAt(OnScreen(*Plot(number).object));
    test.Play(1.2);
  }
  void StartWithAHarvestThatBringsALevel() {
    Start();
    TapPlot(0);
    DragOver("PlantPanel/seeds/0", Soil::GetSoils());
    Pass(300);
    // Leaves the player one point short of what entry 7 of the levels asks, so any experience from
    // the harvest reaches it. If that entry asks 500 and the player has 120, 379 are given and the
    // count stands at 499. It has to come after the sowing, since Count is read here.
    Give({{kExpKey, server::Data().levels.GetOrDefault(7)->exp - Count(kExpKey) - 1}});
  }
};

TEST_F(FarmWindowsTest, AStripRisesOnceTheLastHasSunk) {
  auto& screen = engine::Run::Get<engine::Window>();
  ASSERT_TRUE(screen.IsOpen() || screen.Open({.size = {640, 360}, .headless = true}));
  Start({{kExpKey, 20'000}});
  TapPlot(0);
  ASSERT_TRUE(IsInSight());
  Panel().Close();
  // Asked for while the closed strip is still sinking, which is the case under test.
  PlantPanel::ShowFrame(Plot(0));
  int frames = 0;
  // Runs for as long as a window is on its way out, and in each of those frames the new strip must
  // still be hidden.
  for (; WindowMotion::IsAnyLeaving(); ++frames) {
    ASSERT_FALSE(IsInSight());
    test.Frame();
  }
  // Without this the loop could end before its first round, and the test would pass having checked
  // nothing.
  EXPECT_GT(frames, 3);
  test.Play(0.5);
  EXPECT_TRUE(IsInSight());
}

TEST_F(FarmWindowsTest, ANewLevelWaitsForTheSeedsThatWereAskedFor) {
  Start({{kExpKey, 1}});
  // The experience is given on the server, so the client learns of its new level the way it does
  // in play. The strip is then opened in the moment between that news and the dialog.
  test.server.realm.Do([&] { server::GiveItems(ServerPlayer(), {{kExpKey, 100}}); });
  ASSERT_TRUE(test.PlayUntil([] { return GameManager::LevelModule().IsAboutToTell(); }, 2));
  PlantPanel::ShowFrame(Plot(0));
  test.Play(5);
  // Five seconds are ample for the dialog to come, so a strip still in sight shows that the dialog
  // waits. Closing the strip is what lets it appear.
  ASSERT_TRUE(IsInSight());
  Panel().Close();
  EXPECT_TRUE(person.WaitFor("UpgradeLevelDialog"));
}

TEST_F(FarmWindowsTest, NoNumberOfALongHarvestHidesAnotherOrTheBedsThatAreNext) {
  Start({{kExpKey, 20'000}});
  TapPlot(0);
  DragOver("PlantPanel/seeds/0", Soil::GetSoils());
  Pass(300);
  TapPlot(0);
  BeginDrag("HarvestDialog/collectButton");
  size_t most = 0;
  for (const Soil* plot : Soil::GetSoils()) {
    DragTo(*plot);
    // Six frames on each plot catch the numbers while they move and grow, not just once they have
    // settled.
    for (int frame = 0; frame < 6; ++frame, test.Frame()) {
      // The basket is put first, and the loops below rely on that: index 0 is the basket, the
      // later ones are the totals in the row of gains.
      std::vector<Rect> seen{Box::Of(person.Find("FieldDrag"))->OnScreen()};
      for (const auto* loot : ClearWay::Sky().GetAllInChildren<ResourceFlightNode>())
        EXPECT_LT(Box::Of(loot->object)->OnScreen().width, seen[0].width / 2) << "the basket can be seen";
      for (const auto* total : ClearWay::Sky().GetAllInChildren<GainTotal>())
        seen.push_back(PlaceOf(*total->amount));
      // Compares each pair once, as the inner index stays below the outer one: with three
      // rectangles these are 1 with 0, 2 with 0 and 2 with 1.
      for (size_t i = 0; i < seen.size(); ++i)
        for (size_t other = 0; other < i; ++other) ASSERT_FALSE(seen[i].Overlaps(seen[other]));
      most = std::max(most, seen.size());
      // Starts at 1 because the basket has to cover the beds it is carried to. Beds without a
      // plant are passed over, since a number may hide what is already harvested.
      for (const Soil* next : Soil::GetSoils())
        for (size_t i = 1; i < seen.size() && next->plant; ++i)
          EXPECT_FALSE(seen[i].Contains(PlaceOfThing(next->object)->Center()));
    }
  }
  EndDrag();
  // Shows that both totals did stand beside the basket at some time, without which the checks for
  // overlap would have had too little to compare.
  EXPECT_EQ(most, 3u) << "the basket, wheat and stars";
  Pass(3);
  EXPECT_FALSE(person.Find("GainRow"));
}

TEST_F(FarmWindowsTest, EachThingKeepsItsPlaceInTheRowOfGains) {
  Start({{kExpKey, 20'000}});
  // Hands over a gain and reads back the row from left to right in the order of its children. Only
  // 0.2 seconds pass, so the row is still there at the next call and its totals add up from one
  // call to the next.
  const auto told = [this](const std::vector<ItemConf>& gain) {
    GameManager::PlayerData().AddPlayerResources({.itemList = gain, .startPos = {300, 300}});
    test.Play(0.2);
    std::vector<std::string> row;
    for (const auto* total : ClearWay::Sky().GetAllInChildren<GainTotal>())
      row.push_back(fmt::format("{}{}", total->icon->sprite, total->amount->text.Str()));
    return row;
  };
  // Builds the same string as the row does: the sprite's name, then the label, which itself begins
  // with a plus.
  const auto of = [](int item, int number) {
    return fmt::format("{}+{}", ItemArt::GetItemSprite(item), number);
  };
  const auto stars = [&](int number) { return of(kExpKey, number); };
  EXPECT_THAT(told({{kExpKey, 1}, {kWheat, 2}}), testing::ElementsAre(stars(1), of(kWheat, 2)));
  EXPECT_THAT(told({{kExpKey, 1}, {kMilk, 2}}), testing::ElementsAre(stars(2), of(kWheat, 2), of(kMilk, 2)));
  EXPECT_THAT(told({{kExpKey, 1}, {kEgg, 2}}),
              testing::ElementsAre(stars(3), of(kWheat, 2), of(kMilk, 2), of(kEgg, 2)));
  // Wheat comes a second time, so its total goes from 2 to 4 where it already stands and isn't
  // added at the end. The stars have had one point from each of the four calls.
  EXPECT_THAT(told({{kExpKey, 1}, {kWheat, 2}}),
              testing::ElementsAre(stars(4), of(kWheat, 4), of(kMilk, 2), of(kEgg, 2)));
}

TEST_F(FarmWindowsTest, TheRowOfGainsStaysOnTheScreenAsItGrows) {
  Start({{kExpKey, 20'000}});
  const Vec2 window = engine::Run::Get<engine::Canvases>().Window();
  for (const int item : {kWheat, kMilk}) {
    // The gain starts 10 pixels from the right edge, where a row centred on it would stick out.
    // The second turn brings another item while the first row may still be up, and the label must
    // end at the edge, give or take a pixel.
    GameManager::PlayerData().AddPlayerResources(
        {.itemList = {{kExpKey, 1}, {item, 2}}, .startPos = {window.x - 10, window.y / 2}});
    test.Play(0.3);
    EXPECT_LE(Box::Of(person.Find("GainTotal"))->OnScreen().Right(), window.x + 1);
  }
}

TEST_F(FarmWindowsTest, NothingFliesAcrossTheFairy) {
  Start({{kExpKey, 20'000}});
  // Lets one coin fly and returns the points it passed, one for each frame in which it was found.
  // The two seconds at the end let it land, so that the next flight isn't mixed with this one.
  const auto fly = [this] {
    std::vector<Vec2> way;
    GameManager::PlayerData().AddPlayerResources(
        {.itemList = {{kCoinKey, 1}}, .addData = AddData::Done, .startPos = {300, 100}});
    for (int frame = 0; frame < 60; ++frame, test.Frame())
      if (const auto* coin = ClearWay::Sky().GetInChildren<ResourceFlightNode>())
        way.push_back(Box::Of(coin->object)->OnScreen().Center());
    test.Play(2);
    return way;
  };
  const std::vector<Vec2> before = fly();
  Vec3 place;
  // The middle of the first flight is projected onto the floor, and the fairy is put there, right
  // in the way.
  ASSERT_TRUE(PlayerControlsMouse::RaycastFloor(before[before.size() / 2], place));
  const auto* fairy =
      Construction::InstantiateAngle(place, {.key = "angel", .confType = SoftGuideType::Angel}, {});
  test.Play(1);
  const Rect body = PlaceOfThing(fairy->object).value();
  const auto meets = [&](Vec2 point) { return body.Contains(point); };
  // Makes sure that the old way does lead through the fairy. Otherwise the last line would hold
  // for a coin that never had to turn aside.
  ASSERT_TRUE(std::ranges::any_of(before, meets));
  EXPECT_TRUE(std::ranges::none_of(fly(), meets));
}

TEST_F(FarmWindowsTest, NoButtonComesForAMomentBeforeANewLevel) {
  StartWithAHarvestThatBringsALevel();
  TapPlot(0);
  // Set only after the sowing and the tap, so that just the answer to the harvest is late. In that
  // gap the buttons could show for a moment.
  test.web.faults.delay = 0.5;
  DragOver("HarvestDialog/collectButton", Soil::GetSoils());
  const auto* buttons = engine::Run::Get<TheUI>().Screen()->object->Get<Group>();
  // Checks the buttons in every frame until the dialog is there, for 600 frames at most. The line
  // after the loop tells whether it ended with the dialog or with the count.
  for (int frame = 0; frame < 600 && !person.Find("UpgradeLevelDialog"); ++frame, test.Frame())
    ASSERT_EQ(buttons->alpha, 0) << frame;
  EXPECT_TRUE(person.Find("UpgradeLevelDialog"));
}

TEST_F(FarmWindowsTest, ALevelOfWhichTheServerHasYetToHearLeavesTheSeedsInSight) {
  StartWithAHarvestThatBringsALevel();
  TapPlot(0);
  // The answer takes longer than the strip needs to rise, so the strip is already up when the news
  // of the level arrives.
  test.web.faults.delay = 1.5;
  DragOver("HarvestDialog/collectButton", Soil::GetSoils());
  PlantPanel::ShowFrame(Plot(0));
  test.Play(1);
  // These frames begin a second after the strip was asked for and go on past the delay, so they
  // include the moment at which the answer comes.
  for (int frame = 0; frame < 100; ++frame, test.Frame()) ASSERT_TRUE(IsInSight()) << frame;
  Panel().Close();
  EXPECT_TRUE(person.WaitFor("UpgradeLevelDialog"));
}

TEST_F(FarmWindowsTest, WhoPlaysOnWithoutAConnectionCanSowWhateverLevelIsDue) {
  StartWithAHarvestThatBringsALevel();
  test.web.Stop();
  ASSERT_TRUE(person.WaitFor("ReConnectDialog"));
  // Closing this dialog is the choice to play on without the server, so nothing that follows can
  // count on an answer.
  ASSERT_TRUE(person.Tap("ReConnectDialog/closeButton"));
  test.Play(1);
  TapPlot(0);
  DragOver("HarvestDialog/collectButton", Soil::GetSoils());
  PlantPanel::ShowFrame(Plot(0));
  // FindFrame is asked first because IsInSight dereferences the panel, which may not be there yet.
  EXPECT_TRUE(
      test.PlayUntil([] { return GameManager::UIModule().FindFrame<PlantPanel>() && IsInSight(); }, 5));
}

TEST_F(FarmWindowsTest, TwoQuickTapsOnTheArrowLeafTwiceAsFar) {
  Start({{kExpKey, 1'000'000}});
  TapPlot(0);
  const ListView& seeds = *Panel().seeds;
  // The list must be long enough for two steps of three seeds, or its end would cut the second one
  // short.
  ASSERT_GT(seeds.Count(), 11);
  const Vec2 arrow = Box::Of(person.Find("PlantPanel/rightButton"))->OnScreen().Center();
  // The machine is so slow that the first is still on its way.
  person.TapAt(arrow);
  for (int frame = 0; frame < 2; ++frame) {
    // The clock jumps 0.2 seconds before each of the two frames, which leaves the first step
    // unfinished when the second tap comes.
    test.clock.Step(0.2);
    test.Frame();
  }
  person.TapAt(arrow);
  test.Play(1);
  // Each tap leafs three seeds on, and the second must count from where the first was heading, not
  // from where the list happened to be. With cells of 100 and gaps of 10 that makes 660.
  EXPECT_NEAR(seeds.Offset().x, 6 * (seeds.cell.x + seeds.spacing.x), 1);
}

TEST_F(FarmWindowsTest, ManySeedsAreLeafedThroughAndStayWhereTheyWere) {
  Start({{kExpKey, 20'000}});
  TapPlot(0);
  EXPECT_FALSE(person.Sees("PlantPanel/leftButton"));
  ASSERT_TRUE(person.Tap("PlantPanel/rightButton"));
  test.Play(0.5);
  EXPECT_FALSE(person.Sees("seeds/2"));
  BeginDrag("seeds/5");
  // Held long enough for the explanation to open, which stays only while the finger is down.
  test.Play(2.2);
  album.Add("seeds");
  EXPECT_EQ(person.Read("info/nameText"), "Tomatoes");
  EXPECT_TRUE(PlantBaseDialog::IfButDown());
  EndDrag();
  EXPECT_FALSE(person.Sees("PlantPanel/info"));

  // Within the strip a finger leafs, and so it does when it leaves at the end.
  ASSERT_TRUE(person.Drag("seeds/7", "seeds/3", 1));
  test.Play(2);
  EXPECT_FALSE(person.Sees("PlantPanel/rightButton")) << "that was the last";
  BeginDrag("seeds/8");
  const float beside = Box::Of(Panel().seeds->object)->OnScreen().Center().y;
  // The finger goes far to the left but stays at the strip's own height, so lifting it there must
  // neither carry the seed out nor close the strip.
  engine::Run::Get<Input>().Push(InputEvent::Finger(InputEvent::Kind::FingerMove, 0, {20, beside}));
  EndDrag();
  EXPECT_FALSE(person.Find("FieldDrag"));
  EXPECT_TRUE(person.Sees("PlantPanel"));

  test.Play(2);
  // Puts the strip at a known place and keeps the offset, with which it is compared after each
  // later opening and drag.
  Panel().seeds->ScrollTo(4);
  const Vec2 offset = Panel().seeds->Offset();
  person.TapAt({260, 500});
  test.Play(0.5);
  EXPECT_FALSE(person.Sees("PlantPanel"));
  // Where a task has led them isn't where they have left it.
  GameManager::TaskModule().LeadTo(PlantPanel::Seeds().front());
  PlantPanel::ShowFrame(Plot(0));
  test.Play(1);
  EXPECT_NE(Panel().seeds->Offset(), offset);
  person.TapAt({260, 500});
  test.Play(0.5);
  GameManager::TaskModule().EndLeading();
  TapPlot(0);
  EXPECT_EQ(Panel().seeds->Offset(), offset);
  BeginDrag("seeds/6");
  const Vec2 seed = Box::Of(person.Find("seeds/6"))->OnScreen().Center();
  // The seed moves slightly upwards at first and leaves the strip only with the last point, 300
  // above its start. The early points are the ones that could be taken for leafing.
  for (const Vec2 way : {Vec2(20, 10), Vec2(40, 20), Vec2(60, 20), Vec2(60, 300)}) {
    engine::Run::Get<Input>().Push(InputEvent::Finger(InputEvent::Kind::FingerMove, 0, seed + way));
    test.Frame();
  }
  EXPECT_EQ(Panel().seeds->Offset(), offset) << "the seed's way out of the strip leafs through it";
  DragTo(Plot(0));
  EndDrag();
  ASSERT_TRUE(Plot(0).plant);
  EXPECT_EQ(Plot(0).plant->unitId, PlantPanel::Seeds()[6]);
  // Sowing is shown by the client at once, so this confirms that the server came to the same
  // result.
  EXPECT_EQ(OfClient(), OfServer());
}

TEST_F(FarmWindowsTest, ASeedThatWasHeldToReadItsTimeIsCarriedInEveryDirection) {
  Start({{kExpKey, 20'000}});
  TapPlot(0);
  BeginDrag("seeds/1");
  // This second of holding settles that the finger means the seed. After it even a level move
  // within the strip must not scroll.
  test.Play(1);
  const Rect seed = Box::Of(person.Find("seeds/1"))->OnScreen();
  // Counted in widths of the seed: one that is 80 wide is carried 40, 80, 160 and 240 to the
  // right, all at the height of the strip.
  for (const float cells : {0.5f, 1.f, 2.f, 3.f}) {
    engine::Run::Get<Input>().Push(
        InputEvent::Finger(InputEvent::Kind::FingerMove, 0, seed.Center() + Vec2(cells * seed.width, 0)));
    test.Frame();
  }
  EXPECT_EQ(Panel().seeds->Offset(), Vec2(0));
  DragTo(Plot(0));
  EndDrag();
  ASSERT_TRUE(Plot(0).plant);
  EXPECT_EQ(Plot(0).plant->unitId, PlantPanel::Seeds()[1]);
}

TEST_F(FarmWindowsTest, ASeedsExplanationCoversTheFieldAndIsClosedAlone) {
  Start();
  TapPlot(0);
  // The explanation can be closed by the back key or by a tap on itself, and either may take away
  // only the topmost thing. It needs a second press of the key, after the loop, to close the
  // strip.
  for (const bool isKey : {false, true}) {
    ASSERT_TRUE(person.Tap("seeds/0"));
    test.Play(1);
    ASSERT_TRUE(person.Sees("PlantPanel/info"));
    isKey ? person.PressBack() : person.TapAt(Box::Of(person.Find("PlantPanel/info"))->OnScreen().Center());
    test.Play(0.5);
    EXPECT_FALSE(person.Sees("PlantPanel/info"));
    EXPECT_TRUE(person.Sees("PlantPanel"));
  }
  person.PressBack();
  test.Play(0.5);
  EXPECT_FALSE(person.Sees("PlantPanel"));
}

TEST_F(FarmWindowsTest, ASeedSaysWhyItGrowsFasterAndHowFarItsMasteryIs) {
  constexpr int kFreshRain = 50407;
  Start();
  TapPlot(0);
  // Opens the explanation, reads its notes and closes it again, so each call starts and ends with
  // the strip alone. The picture is named after the length of the text, which keeps the different
  // notes apart.
  const auto notes = [&] {
    EXPECT_TRUE(person.Tap("seeds/0"));
    test.Play(1);
    const std::string text = person.Read("PlantPanel/info/notesText");
    Album::Add("seed-notes-" + std::to_string(text.size()));
    person.PressBack();
    test.Play(0.5);
    return text;
  };
  EXPECT_EQ(notes(), "");
  test.server.realm.Do([&] { server::GiveReward(ServerPlayer(), kFreshRain, 1); });
  test.Play(1);
  EXPECT_THAT(notes(), testing::HasSubstr("Faster: moist soil"));
  CareerMasterModule& careers = GameManager::CareerMasterModule();
  const int need = careers.CheckCareerMasterInfo(kWheat).need;
  // Stops three short of the next mastery level: if 20 are needed, 17 are added here and the other
  // 3 below, after which the note changes from the count to the institute.
  careers.LocalCareerMasterDataUpdate(kWheat, need - 3);
  EXPECT_THAT(notes(), testing::EndsWith("\nNext mastery level: 3 more"));
  careers.LocalCareerMasterDataUpdate(kWheat, 3);
  EXPECT_THAT(notes(), testing::EndsWith("\nRaise its mastery at the institute!"));
}

TEST_F(FarmWindowsTest, ASeedThatLeavesTheStripInOneJumpIsNoLeafing) {
  Start({{kExpKey, 20'000}});
  TapPlot(0);
  BeginDrag("seeds/0");
  const Rect seed = Box::Of(person.Find("seeds/0"))->OnScreen();
  // Four widths to the side and already at the plot's height, so no point of the move lies within
  // the strip before the finger has left it.
  const Vec2 aside(seed.Center().x + 4 * seed.width, OnScreen(*Plot(0).object).y);
  engine::Run::Get<Input>().Push(InputEvent::Finger(InputEvent::Kind::FingerMove, 0, aside));
  test.Frame();
  DragTo(Plot(0));
  EndDrag();
  EXPECT_TRUE(Plot(0).plant);
}

// However flat the way out: past the end of the strip as well, and when the seed has scrolled out of sight.
TEST_F(FarmWindowsTest, ASeedIsTakenWhicheverWayItLeavesTheStrip) {
  Start({{kExpKey, 20'000}});
  for (const float degrees : {5.f, 25.f, 90.f, 160.f, 170.f}) {
    const std::vector<Soil*> plots = Soil::GetSoils();
    // Earlier turns may have sown a plot as the seed was let go, and a plot with a plant would
    // bring no strip. So each turn looks for one that is still empty.
    const auto empty = std::ranges::find_if(plots, [](const Soil* plot) { return !plot->plant; });
    ASSERT_NE(empty, plots.end());
    TapPlot(size_t(empty - plots.begin()));
    Panel().seeds->ScrollTo(0);
    test.Frame();
    const Rect strip = Box::Of(Panel().seeds->object)->OnScreen();
    const Vec2 seed = Box::Of(person.Find("PlantPanel/seeds/1"))->OnScreen().Center();
    // The height to climb ends 10 above the strip's top. With 80 to climb, 25 degrees lead about
    // 172 to the right, and 160 degrees about 220 to the left because the slope is negative.
    const float up = strip.Top() + 10 - seed.y, slope = std::tan(glm::radians(degrees));
    // Keeps the finger between 20 from the left edge and 60 past the strip's right end. At 5
    // degrees the same 80 would need about 914 to the side, so the way is cut off there while
    // still below the top.
    const float aside = std::clamp(up / slope, 20 - seed.x, strip.Right() + 60 - seed.x);
    BeginDrag("seeds/1");
    const auto moveTo = [&](Vec2 way) {
      engine::Run::Get<Input>().Push(InputEvent::Finger(InputEvent::Kind::FingerMove, 0, seed + way));
      test.Frame();
    };
    for (int step = 1; step <= 12; ++step) moveTo(Vec2(aside, aside * slope) * float(step) / 12.f);
    // Lifts the finger over the top where the clamp has cut the way short. Where it hasn't, the
    // last step already ended here.
    moveTo({aside, up});
    EXPECT_EQ(Panel().seeds->Offset(), Vec2(0)) << "the next seeds are where they were";
    EXPECT_TRUE(person.Find("FieldDrag")) << degrees;
    EndDrag();
    GameManager::UIModule().CloseAllUIDialogAndFrame();
    test.Play(1);
  }
}

TEST_F(FarmWindowsTest, WhatTheFingerCarriesHidesNoMorePlotsFromAfar) {
  Start({{kExpKey, 20'000}});
  auto& camera = engine::Run::Get<CameraPerspective>();
  // Returns how wide the carried thing is compared with the distance between two plots on the
  // screen. A thing of 60 over plots 100 apart gives 0.6, and the share should stay much the same
  // when all plots move closer together.
  const auto hides = [&](size_t plot, float distance) {
    TapPlot(plot);
    CameraBase::Pose view = camera.GetPose();
    view.distance = distance;
    camera.SetPose(view);
    test.Frame();
    BeginDrag("seeds/0");
    DragTo(Plot(plot));
    const float size = Box::Of(person.Find("FieldDrag"))->OnScreen().width;
    const float apart = glm::distance(OnScreen(*Plot(0).object), OnScreen(*Plot(1).object));
    EndDrag();
    test.Play(1);
    return size / apart;
  };
  const float near = hides(0, 38);
  // Twice the distance brings the plots to about half their spacing, so the carried thing must
  // shrink with them, within a fifth. Another plot is tapped because the first has been sown by
  // the drag.
  EXPECT_NEAR(hides(4, 76), near, 0.2f * near);
}

TEST_F(FarmWindowsTest, SowingEndsWithTheCoins) {
  Start({{kExpKey, 150}});
  // Eleven coins pay for two of the seeds dragged below but not for a third, so one costs more
  // than 3 and at most 5.
  Leave(kCoinKey, 11);
  TapPlot(4);
  album.Add("few-seeds");
  DragOver("seeds/4", {&Plot(4)});
  EXPECT_FALSE(Plot(4).plant) << "that seed is locked";
  DragOver("seeds/1", {&Plot(4), &Plot(3), &Plot(0)});
  const std::vector<Soil*> plots = Soil::GetSoils();
  EXPECT_EQ(std::ranges::count_if(plots, [](const Soil* plot) { return bool(plot->plant); }), 2);
  EXPECT_FALSE(person.Sees("OfferTipDialog")) << "a stroke that has sown something doesn't end in the shop";
  // Plot 0 was the third in the stroke and stayed empty, so the tap brings the strip again, this
  // time with too few coins for even one seed.
  TapPlot(0);
  DragOver("seeds/1", {&Plot(0)});
  EXPECT_TRUE(person.Sees("OfferTipDialog")) << "there is no coin left to begin with";
  EXPECT_EQ(OfClient(), OfServer());
}

TEST_F(FarmWindowsTest, TheShopMayOpenAsTheFingerIsLifted) {
  Start();
  // One coin is less than the seed costs, so the first plot it touches already fails.
  Leave(kCoinKey, 1);
  TapPlot(4);
  BeginDrag("seeds/1");
  // Pushed without a frame of its own, so the move onto the plot can be handled together with the
  // lifting of the finger.
  engine::Run::Get<Input>().Push(
      InputEvent::Finger(InputEvent::Kind::FingerMove, 0, OnScreen(*Plot(4).object)));
  EndDrag();
  EXPECT_TRUE(GameManager::UIModule().HasDialogOpen()) << "the coins aren't enough";
  EXPECT_FALSE(person.Sees("PlantPanel"));
}

// Also those on the way to the tapped one, or beside it.
TEST_F(FarmWindowsTest, ASeedSowsEachPlotThatItPassesWhicheverWasTapped) {
  Start();
  TapPlot(2);
  BeginDrag("seeds/0");
  // The finger passes plots 0 and 1 but never plot 2, the one that was tapped. Only those passed
  // may be sown.
  for (const size_t number : {0, 1}) {
    DragTo(Plot(number));
    EXPECT_TRUE(Plot(number).plant) << number;
  }
  EXPECT_FALSE(Plot(2).plant);
  EndDrag();
  EXPECT_EQ(OfClient(), OfServer());
}

TEST_F(FarmWindowsTest, ABasketTakesTheCropsWhoseEarsItSweepsOver) {
  Start();
  std::vector<Vec2> ears;
  TapPlot(4);
  DragOver("seeds/0", {&Plot(4), &Plot(3), &Plot(5), &Plot(2), &Plot(1), &Plot(0)});
  Pass(60);
  TapPlot(3);
  for (const size_t number : {3, 4, 5}) {
    const Object& wheat = *Plot(number).plant->object;
    // Aims at 0.7 of the model's height above the plot: for wheat 2 high that is 1.4 up, on the
    // ears and not on the soil.
    ears.push_back(OnScreen(wheat.Position() + Vec3(0, 0.7f * wheat.Get<ModelView>()->Size().max.y, 0)));
  }
  const Vec2 basket = Box::Of(person.Find("collectButton"))->OnScreen().Center();
  person.DragAlong({basket, ears[0], ears[1], ears[2]}, 1);
  test.Play(0.5);
  std::vector<size_t> left;
  for (const size_t number : {0, 1, 2, 3, 4, 5})
    if (Plot(number).plant) left.push_back(number);
  // Only the swept row is gone. From this view the ears are drawn higher than their own soil, near
  // the plots behind, and those must not be taken in their stead.
  EXPECT_EQ(left, (std::vector<size_t>{0, 1, 2})) << "they stand behind";
  EXPECT_EQ(OfClient(), OfServer());
}

TEST_F(FarmWindowsTest, AQuickSeedFindsTheViewAtRest) {
  Start();
  const Object& plot = *Plot(5).object;
  constexpr float kFirstView = 54;
  // Begins beside the plot and at another distance, so that the tap has a reason to move the
  // camera.
  engine::Run::Get<CameraPerspective>().FocusCameraOnGameObject(plot.Position() + Vec3(-7, 0, 4),
                                                                {.distance = kFirstView, .seconds = 0});
  test.Frame();
  person.TapAt(OnScreen(plot));
  test.Play(0.4);
  const Vec2 seed = Box::Of(person.Find("seeds/0"))->OnScreen().Center(), aimedAt = OnScreen(plot);
  person.DragAlong({seed, aimedAt}, 0.4);
  test.Play(0.5);
  album.Add("quick-seed");
  EXPECT_TRUE(Plot(5).plant);
  // The aim was taken 0.4 seconds after the tap. An exact match afterwards means that the view had
  // stopped by then, so the seed fell where the finger meant it to.
  EXPECT_EQ(OnScreen(plot), aimedAt);
}

// Whoever knows where they come is there before them.
TEST_F(FarmWindowsTest, SeedsAndBasketCanBeTakenAsSoonAsTheyLieThere) {
  Start();
  // Unlike TapPlot this waits only 0.25 seconds after the tap before it drags the tool over all
  // six plots.
  const auto work = [&](const std::string& tool) {
    engine::Run::Get<CameraPerspective>().FocusCameraOnGameObject(*Plot(4).object, {.seconds = 0});
    test.Frame();
    person.TapAt(OnScreen(*Plot(4).object));
    test.Play(0.25);
    std::vector<Vec2> way{Box::Of(person.Find(tool))->OnScreen().Center()};
    for (const size_t number : {4, 3, 5, 2, 1, 0}) way.push_back(OnScreen(*Plot(number).object));
    person.DragAlong(way, 1);
    test.Play(0.5);
  };
  work("seeds/0");
  EXPECT_TRUE(Plot(4).plant);
  Pass(60);
  work("collectButton");
  EXPECT_FALSE(Plot(4).plant);
}

TEST_F(FarmWindowsTest, WhoIsLedToAPlotGetsTheSeedsWhenTheViewHasArrived) {
  Start();
  // Looks far away from the plot, so that showing the strip has to start a journey of the camera.
  LookAt(Plot(0).object->Position() + Vec3(-50, 0, 0));
  test.Frame();
  PlantPanel::ShowFrame(Plot(0));
  const auto isUp = [&] { return Box::Of(Panel().maskBg)->OnScreen().Top() > 0; };
  // Stops at the first frame in which the strip shows. The camera is asked right then, because any
  // later it could have arrived after the strip.
  for (int frame = 0; frame < 100 && !isUp(); ++frame) test.Frame();
  EXPECT_FALSE(Run::Get<CameraPerspective>().GetCameraMove());
  EXPECT_TRUE(isUp());
}

TEST_F(FarmWindowsTest, SeedsKeepTheirPlacesWhenNewOnesCome) {
  Start({{kExpKey, 1}});
  std::set<int> places, counts;
  // The gifts double from 60 to 1920, so that new seeds are unlocked along the way. The second
  // closing in each turn removes what a new level may have opened.
  for (int more = 0; more < 6; ++more) {
    TapPlot(0);
    counts.insert(Panel().seeds->Count());
    // Rounded to whole pixels, so that tiny differences don't count as another place.
    places.insert(int(std::lround(Box::Of(person.Find("PlantPanel/seeds/0"))->OnScreen().x)));
    GameManager::UIModule().CloseAllUIDialogAndFrame();
    Give({{kExpKey, 60 << more}});
    test.Play(3);
    GameManager::UIModule().CloseAllUIDialogAndFrame();
    test.Play(0.5);
  }
  // The strip must have had at least three different lengths, or an unmoved first seed would prove
  // little.
  EXPECT_GT(counts.size(), 2u);
  EXPECT_EQ(places.size(), 1u);
}

TEST_F(FarmWindowsTest, APlotThatHasNoIdYetIsNotSown) {
  Start({});
  Uid& id = Plot(0).object->Get<Craftable>()->uid;
  // Takes the id away by way of the reference and keeps it, so that it can be put back at the end.
  const Uid given = std::exchange(id, 0);
  TapPlot(0);
  EXPECT_FALSE(GameManager::UIModule().FindFrame<PlantPanel>());
  auto& fields = Run::Get<BuildManager>();
  // Goes past the panel and sets what is to be planted by hand, to show that the sowing itself
  // refuses the plot as well. The value is cleared afterwards so that nothing is left in hand.
  fields.plantingUnitId = kWheat;
  fields.OnHoldPlant(Plot(0));
  EXPECT_FALSE(Plot(0).plant || fields.HasPlanted());
  fields.plantingUnitId = 0;
  id = given;
}

TEST_F(FarmWindowsTest, ASlowFrameMissesNoPlotOfAStroke) {
  Start();
  TapPlot(0);
  BeginDrag("seeds/0");
  // All six moves arrive before a single frame runs. Whoever looks only at the last position of
  // the finger would sow plot 3 alone.
  for (const size_t number : {0, 1, 2, 5, 4, 3}) {
    engine::Run::Get<Input>().Push(
        InputEvent::Finger(InputEvent::Kind::FingerMove, 0, OnScreen(*Plot(number).object)));
  }
  test.Frame();
  EndDrag();
  EXPECT_TRUE(std::ranges::all_of(Soil::GetSoils(), [](const Soil* plot) { return bool(plot->plant); }));
}

TEST_F(FarmWindowsTest, PlotsCountThatASeedPassesInTheFrameOfItsPress) {
  Start();
  TapPlot(2);
  std::vector<Vec2> way = {Box::Of(person.Find("PlantPanel/seeds/0"))->OnScreen().Center()};
  for (const size_t number : {0, 1, 2}) way.push_back(OnScreen(*Plot(number).object));
  for (const Vec2 at : way) {
    // The first point is the press and the others are moves, all waiting for the same frame. The
    // seed must be picked up and carried over three plots in that one step.
    const auto kind = at == way.front() ? InputEvent::Kind::FingerDown : InputEvent::Kind::FingerMove;
    engine::Run::Get<Input>().Push(InputEvent::Finger(kind, 0, at));
  }
  test.Frame();
  EndDrag();
  EXPECT_TRUE(Plot(0).plant && Plot(1).plant && Plot(2).plant);
}

TEST_F(FarmWindowsTest, APlotCountsThatASeedHasPassedWhenItIsNextSeen) {
  Start();
  TapPlot(4);
  const Vec2 seed = Box::Of(person.Find("PlantPanel/seeds/0"))->OnScreen().Center(),
             plot = OnScreen(*Plot(4).object);
  BeginDrag("PlantPanel/seeds/0");
  // Jumps past the plot by 0.4 of the way from the seed. From a seed at (100, 100) and a plot at
  // (200, 300) the finger lands at (240, 380), so only the line between the two points touches the
  // plot.
  engine::Run::Get<Input>().Push(
      InputEvent::Finger(InputEvent::Kind::FingerMove, 0, plot + (plot - seed) * 0.4f));
  test.Frame();
  EXPECT_TRUE(Plot(4).plant);
  EndDrag();
}

TEST_F(FarmWindowsTest, ABalanceThatComesWhileSeedsAreSownDoesntPayThemBack) {
  Start();
  Leave(kCoinKey, 11);
  TapPlot(4);
  BeginDrag("seeds/1");
  DragTo(Plot(4));
  DragTo(Plot(3));
  ASSERT_TRUE(Plot(4).plant && Plot(3).plant);
  const int left = GameManager::PlayerData().Coin();
  // The gift brings a balance from the server in the middle of the stroke. Two seeds at 5 coins
  // leave 1 of 11, and the gift makes it 2. A balance that ignored the sowing would show 12 and
  // pay for plot 0 as well.
  Give({{kCoinKey, 1}});
  EXPECT_EQ(GameManager::PlayerData().Coin(), left + 1);
  DragTo(Plot(0));
  EndDrag();
  EXPECT_FALSE(Plot(0).plant);
  EXPECT_EQ(OfClient(), OfServer());
}

TEST_F(FarmWindowsTest, ASecondTapHarvestsThePlotAndOpensNothing) {
  Start();
  TapPlot(4);
  DragOver("seeds/0", {&Plot(4), &Plot(3)});
  Pass(60);
  TapPlot(4);
  album.Add("basket");
  // Starts on ripe plot 3, not on the basket, and since plot 4 was the one tapped, this stroke
  // must harvest nothing.
  person.DragAt(OnScreen(*Plot(3).object), OnScreen(*Plot(5).object));
  EXPECT_TRUE(Plot(3).plant) << "it isn't the plot that was tapped";
  person.TapAt(OnScreen(*Plot(4).object));
  test.Play(1);
  EXPECT_FALSE(Plot(4).plant);
  // The tap that harvests must not also count as a tap on the now empty plot, which would bring
  // the strip of seeds.
  EXPECT_FALSE(GameManager::UIModule().HasFrameOpen());
  EXPECT_EQ(OfClient(), OfServer());
  EXPECT_TRUE(person.Tap("craftBtn")) << "the buttons are back";
}

}  // namespace
}  // namespace game
