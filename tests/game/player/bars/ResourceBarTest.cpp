/*
 * Follows gains and payments from the player's data to the counters on the screen.
 * AddPlayerResources changes the purse and sends icons across the layer of ClearWay::Sky,
 * ResourceAnimController assigns them to bars, and a bar holds its number back until its icon
 * lands. The server's part is played by emptying Underway and calling SetItems, before, during or
 * after a flight. Time moves only as the tests step the engine, so the waits must cover a flight
 * and the rolling of the number. Most checks come down to two rules: a number tells nothing too
 * early, and it ends at what the player owns.
 */
#include "game/player/bars/ResourceBar.h"

#include "engine/Engine.h"
#include "engine/core/EventBus.h"
#include "engine/core/Log.h"
#include "engine/core/Run.h"
#include "engine/platform/Input.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/ListView.h"
#include "engine/ui/ViewBuilder.h"
#include "game/config/ConfigModule.h"
#include "game/config/records/ItemConfig.h"
#include "game/config/records/UserBaseConfig.h"
#include "game/events/RewardDialogs.h"
#include "game/events/leagues/LeagueRewardDialogs.h"
#include "game/items/CloverChestAnimDialog.h"
#include "game/items/CommonRewardDialog.h"
#include "game/map/BuildDataManager.h"
#include "game/minigames/hub/fishing/FishDialog.h"
#include "game/net/Underway.h"
#include "game/npc/ui/OfflineRewardsDialog.h"
#include "game/orders/RewardCardDialog.h"
#include "game/player/NewPlayerData.h"
#include "game/player/bars/AwaitedPay.h"
#include "game/player/bars/BarContents.h"
#include "game/player/bars/GainRow.h"
#include "game/player/bars/ResourceAnimController.h"
#include "game/player/bars/ResourceFlightNode.h"
#include "game/player/catalogue/BuildingInfo.h"
#include "game/player/catalogue/ItemArt.h"
#include "game/player/catalogue/ItemInfo.h"
#include "game/player/level/LevelDialog.h"
#include "game/player/level/LevelInfo.h"
#include "game/protocol/game/session.pb.h"
#include "game/shell/GameManager.h"
#include "game/shop/ShopPrompts.h"
#include "game/social/mail/MailDialog.h"
#include "game/ui/CloudMaskUI.h"
#include "game/ui/UIModule.h"
#include "game/ui/UIUtil.h"
#include "game/ui/general/Celebration.h"
#include "game/ui/general/ClearWay.h"
#include "game/ui/tips/EventTipMessage.h"
#include "tests/Person.h"

namespace game {
namespace {

class ResourceBarTest : public testing::Test {
 protected:
  // The purse is filled before the controller opens, so the bars begin with 500 coins without
  // rolling there. The wheat and the key of the crop store account for the 20/60 that the silo's
  // bar shows later.
  ResourceBarTest() {
    GameManager::ConfigModule().Init();
    player.Init();
    player.SetItems({{kCoinKey, 500}, {kWheat, 20}, {GetStashKeyByStashType(StashType::Crop), 1}});
    controller.Open();
  }
  // Runs in frames of 0.02 s, so that animations pass through their places between. A part of a
  // frame becomes a whole one: 1/15 s is 3.33 frames, hence 4, or 0.08 s.
  void Pass(double seconds) {
    for (int i = 0; i < seconds * 50; ++i) run.Get<Engine>().Step(0.02);
  }
  std::string Shown(ResourceBarKind kind) const { return controller.GetResourceBar(kind)->number->text; }
  int FlyingIcons() const { return int(ClearWay::Sky().GetAllInChildren<ResourceFlightNode>().size()); }

  // The server tells the player's coins while no request is under way.
  void Balance(int coins) {
    // Must come before SetItems, which puts the changes held in Underway on top of the server's
    // count: after a gain of 30, a balance of 530 would be stored as 560.
    run.Get<Underway>() = {};
    player.SetItems({{kCoinKey, coins}});
  }

  // The first member, since the references below are taken while the run exists.
  engine::Run run;
  LogCapture log;
  ResourceAnimController& controller = run.Get<ResourceAnimController>();
  NewPlayerData& player = GameManager::PlayerData();
};

TEST_F(ResourceBarTest, TheNumberWaitsForTheIconAndThenRolls) {
  const ResourceBarKind coins = ResourceNumberBarType::CoinBar;
  EXPECT_EQ(Shown(coins), "500");
  player.AddPlayerResources({.itemList = {{kCoinKey, 30}}, .startPos = {300, 300}});
  Pass(0.3);
  Balance(530);  // the server agrees while the icon is on its way
  EXPECT_EQ(Shown(coins), "500");
  EXPECT_EQ(FlyingIcons(), 1);
  // With the 0.3 s above this makes 1.5 s, enough to land; the half second after it is for the
  // rolling.
  Pass(1.2);
  EXPECT_EQ(FlyingIcons(), 0);
  Pass(0.5);
  EXPECT_EQ(Shown(coins), "530");
  // A lower number is shown within two frames instead of being rolled down to.
  Balance(7);
  Pass(0.04);
  EXPECT_EQ(Shown(coins), "7");
}

TEST_F(ResourceBarTest, ALongHarvestShowsOneRunningTotalOfEachKindThatNeverLeaps) {
  // The fields lie 60 pixels apart, so a total that jumped from one to the next would break the
  // limit of 20 in a frame.
  constexpr float kField = 60, kStep = 20;  // in pixels
  std::map<const Object*, Vec2> places;
  for (int plot = 1; plot <= 6; ++plot) {
    player.AddPlayerResources(
        {.itemList = {{kWheat, 2}, {kExpKey, 3}}, .startPos = {300 + kField * float(plot), 300}});
    std::vector<std::string> seen;
    for (int frame = 0; frame < 12; ++frame) {
      Pass(0.02);
      seen.clear();
      for (const auto* total : ClearWay::Sky().GetAllInChildren<GainTotal>()) {
        seen.push_back(total->amount->text);
        const Vec2 now = Box::Of(total->object)->OnScreen().Center();
        // On first sight the place is stored and compared with itself. After that exchange stores
        // the new place and hands back the one of the frame before.
        const Vec2 before = places.try_emplace(total->object, now).first->second;
        EXPECT_LT(glm::distance(std::exchange(places[total->object], now), before), kStep) << plot;
      }
    }
    // Nothing but the running sums may be on show: after the sixth plot +12 and +18, not a +2 and
    // a +3 for each.
    EXPECT_THAT(seen,
                testing::UnorderedElementsAre(fmt::format("+{}", 2 * plot), fmt::format("+{}", 3 * plot)));
  }
  // The keys are objects, so two entries mean that the same two totals served all six plots.
  EXPECT_EQ(places.size(), 2u);
  // Three seconds without a gain end the row, so the next wheat begins at +2 instead of going on
  // from +12.
  Pass(3);
  player.AddPlayerResources({.itemList = {{kWheat, 2}}, .startPos = {300, 300}});
  Pass(0.1);
  EXPECT_EQ(ClearWay::Sky().GetInChildren<GainTotal>()->amount->text, "+2") << "another harvest";
}

TEST_F(ResourceBarTest, WhatFliesPassesBesideWords) {
  Canvas* canvas = Canvas::Create("window", 0);
  auto* words = Box::Create("words", canvas->object, {160, 60})->object->Add<Text>();
  // Only the written part counts later on, not the whole box, which is wider than its letters
  // need.
  words->Set("Off it goes!");
  // The way of an icon, and how much of the words it hides at most.
  const auto fly = [&] {
    std::vector<Vec2> way;
    float hidden = 0;
    player.AddPlayerResources(
        {.itemList = {{kCoinKey, 1}}, .addData = AddData::Done, .startPos = {300, 300}});
    for (int frame = 0; frame < 60; ++frame) {
      Pass(0.02);
      if (FlyingIcons() == 0) continue;
      // The overlap is measured as a share of the icon's area: 0 leaves the words free, 1 has the
      // whole icon over them.
      const Rect icon =
          Box::Of(ClearWay::Sky().GetInChildren<ResourceFlightNode>()->icon->object)->OnScreen();
      const Rect part = icon.Intersect(UIUtil::WrittenPart(*words));
      way.push_back(icon.Center());
      hidden = std::max(hidden, part.width * part.height / (icon.width * icon.height));
    }
    // The flight has to end first, or the next call would find two icons and follow the wrong one.
    Pass(2);
    return std::pair(way, hidden);
  };
  // The first flight shows the way that is taken with the words elsewhere. They are then put on
  // its midpoint, and the second flight has to go around them yet end within 50 pixels of the
  // first.
  const std::vector<Vec2> straight = fly().first;
  words->GetBox().MoveTo(straight[straight.size() / 2]);
  const auto [way, hidden] = fly();
  EXPECT_LT(hidden, 0.1f);
  EXPECT_LT(glm::distance(way.back(), straight.back()), 50) << "it arrives all the same";
}

TEST_F(ResourceBarTest, WhatLeavesOnePlaceDoesSoSideBySide) {
  // Four things are given but three places are expected: coins, wheat and stars each have an icon,
  // the golden pass has none.
  player.AddPlayerResources(
      {.itemList = {{kCoinKey, 30}, {kGoldenPassKey, 1}, {kWheat, 2}, {kExpKey, 3}}, .startPos = {300, 300}});
  std::vector<float> places;
  // With true the search includes icons that are still hidden because their turn hasn't come.
  for (const auto* icon : ClearWay::Sky().GetAllInChildren<ResourceFlightNode>(true))
    places.push_back(std::round(Box::Of(icon->object)->OnScreen().Center().x));
  // The gap is 100 units on a canvas 1080 high, turned into pixels of the window: 50 if that is
  // 540 high.
  const float apart = std::round(100 * run.Get<Canvases>().Window().y / 1080);
  EXPECT_THAT(places, testing::UnorderedElementsAre(300, 300 + apart, 300 + 2 * apart));
}

TEST_F(ResourceBarTest, WhoHasNoneOfAMoneyHearsWhatItIsForAsTheyGetSome) {
  for (const int money : {kCrystalKey, kCloverKey, kMaterialCoinKey, kNpcCardKey, kNpcCurrency1Key,
                          kNpcCurrency2Key, kLuckyDrawCouponKey, kLuckyDrawNpcCouponKey}) {
    std::vector<std::string> told;
    const auto hears = Subscribe<EventTipMessageOnce>(
        [&](const EventTipMessageOnce& tip) { told.push_back(tip.Message.Str()); });
    const ItemInfo::Texts texts = ItemInfo::GetItemInfoByUnitId(money);
    // Each way of counting gets two gains and may tell once, for the first, which makes three
    // messages for each money.
    for (const AddData add : {AddData::Now, AddData::Done, AddData::Later}) {
      run.Get<Underway>() = {};  // the server knows all of it
      // With Done the server's total already holds the 5, so the player had none before although
      // the count isn't 0.
      player.SetItems({{money, add == AddData::Done ? 5 : 0}});
      player.AddPlayerResources({.itemList = {{money, 5}}, .addData = add, .startPos = {300, 300}});
      player.SetItems({{money, 5}});
      player.AddPlayerResources({.itemList = {{money, 2}}, .addData = add, .startPos = {300, 300}});
    }
    EXPECT_THAT(told,
                testing::ElementsAreArray(std::vector(3, (texts.title + ": " + texts.description).Str())));
    EXPECT_FALSE(texts.description.empty()) << money;
  }
}

TEST_F(ResourceBarTest, WhatIsSpentIsGoneBeforeTheServerAnswers) {
  ASSERT_TRUE(player.SubItem(kCoinKey, 120));
  Pass(0.04);
  EXPECT_EQ(Shown(ResourceNumberBarType::CoinBar), "380");
}

TEST_F(ResourceBarTest, TheNumberNeverRollsBack) {
  int shown = 500;
  for (int frame = 0; frame < 280; ++frame) {
    // The sum is 500 + 30 + 30 + 40 = 600. The gain of 40 is marked Later and the server's answer,
    // five frames after it, includes it, so it mustn't be added again.
    if (frame == 0 || frame == 40)
      player.AddPlayerResources({.itemList = {{kCoinKey, 30}}, .startPos = {300, 300}});
    if (frame == 120)
      player.AddPlayerResources(
          {.itemList = {{kCoinKey, 40}}, .addData = AddData::Later, .startPos = {300, 300}});
    if (frame == 125) Balance(600);  // the server's answer
    Pass(0.02);
    const int now = std::stoi(Shown(ResourceNumberBarType::CoinBar));
    // Compares each frame with the one before and keeps the new number for the next round.
    ASSERT_GE(now, std::exchange(shown, now));
  }
  EXPECT_EQ(shown, 600);
}

// The server hears of a harvest when the finger is lifted.
TEST_F(ResourceBarTest, TheLevelFollowsTheStarsOfALongHarvest) {
  constexpr int kStars = 20, kEach = 3;
  // The list starts with level 1, so index 4 is level 5, and its exp is where that level begins:
  // the bar reads 0.
  const int exp = LevelInfo::GetLevelDataList()[4].exp;
  player.SetItems({{kLevelKey, 5}, {kExpKey, exp}});
  Pass(1);
  const auto* level =
      static_cast<const ResourceBarProgress*>(controller.GetResourceBar(ResourceProgressBarType::LevelBar));
  // The text has the form number/number, and atoi stops at the slash.
  const auto shown = [&] { return std::atoi(level->slider->text.Str().c_str()); };
  ASSERT_EQ(shown(), 0);
  // Twenty stars at 0.15 s each take 3 s. By then the first have landed and the last are still
  // flying, so the bar stands between 0 and 60.
  for (int star = 0; star < kStars; ++star) {
    player.AddPlayerResources({.itemList = {{kExpKey, kEach}}, .startPos = {300, 300}});
    run.Get<Engine>().Step(0.15);
  }
  EXPECT_GT(shown(), 0);
  EXPECT_LT(shown(), kStars * kEach);
  Pass(2);
  EXPECT_EQ(shown(), kStars * kEach) << "the server hasn't answered";
  // This total contains the 60 stars that the bar already counts. Adding them once more would show
  // 120.
  player.SetItems({{kExpKey, exp + kStars * kEach}});
  Pass(2.5);
  EXPECT_EQ(shown(), kStars * kEach);
}

// Before the goods are aboard, while the stars fly, once they have landed, or long after that.
TEST_F(ResourceBarTest, TheStarsOfAnOrderAreCountedOnceWheneverTheServerAnswers) {
  // Index 5 is level 6. The player begins 10 short of it, so 30 stars end at level 6 with 20.
  const int exp = LevelInfo::GetLevelDataList()[5].exp;
  const auto* level =
      static_cast<const ResourceBarProgress*>(controller.GetResourceBar(ResourceProgressBarType::LevelBar));
  // Pairs compare the level first, so going from the end of level 5 to the start of level 6 counts
  // as a rise though the second number drops.
  const auto shown = [&] {
    return std::pair(std::atoi(level->number->text.Str().c_str()),
                     std::atoi(level->slider->text.Str().c_str()));
  };
  // Arrive comes at frame 50. The answers fall before it, shortly after it while the stars fly,
  // after the landing, and long after that.
  for (const int answer : {10, 60, 120, 1000}) {  // frames
    SCOPED_TRACE(answer);
    player.SetItems({{kLevelKey, 5}, {kExpKey, exp - 10}});
    Pass(2);
    Object& card = *Box::Create("card", &ClearWay::Sky(), Vec2(200))->object;
    // Holds back the stars that start at this card until Arrive is called.
    card.Add<AwaitedPay>();
    player.AddPlayerResources({.itemList = {{kExpKey, 30}}, .startObject = &card});
    // Stands for the request of the order, which is open until the answer empties Underway.
    run.Get<Underway>().Add({.event = "order.submit"});
    auto before = shown();
    ASSERT_EQ(before.first, 5);
    for (int frame = 0; frame < answer + 700; ++frame) {
      if (frame == 50) card.Get<AwaitedPay>()->Arrive();
      if (frame == answer) {
        run.Get<Underway>() = {};
        player.SetItems({{kLevelKey, 6}, {kExpKey, exp + 20}});
      }
      Pass(0.02);
      ASSERT_GE(shown(), std::exchange(before, shown())) << frame;
    }
    EXPECT_EQ(before, std::pair(6, 20));
    // Removed at once, so that the next round begins with a card of its own.
    card.DestroyNow();
  }
}

TEST_F(ResourceBarTest, AGainThatWaitsForAnotherToSetOffIsNotCountedYet) {
  player.AddPlayerResources({.itemList = {{kWheat, 1}}, .startPos = {300, 300}});
  player.AddPlayerResources({.itemList = {{kCoinKey, 40}}, .startPos = {300, 300}});
  // The purse holds 540 from the start, but the wheat goes first and the coins wait for their
  // turn. The number must follow the coins' own flight for these 0.4 s.
  for (int frame = 0; frame < 20; ++frame) {
    EXPECT_EQ(Shown(ResourceNumberBarType::CoinBar), "500") << frame;
    Pass(0.02);
  }
  Pass(2.4);
  EXPECT_EQ(Shown(ResourceNumberBarType::CoinBar), "540");
}

// Whatever has been counted meanwhile.
TEST_F(ResourceBarTest, NoWindowTellsItsRewardsBeforeTheyFly) {
  const std::vector<ItemConf> gain{{kCoinKey, 100}};
  // Each claim carries a callback, so the reward is still to be asked for and no balance contains
  // it yet.
  const auto chest = [&] { CloverChestAnimDialog::ShowDialog({.claims = {{gain, [] {}}}}); };
  const struct {
    const char* name;
    bool isCounted;  // by the server, as it opens
    std::function<void()> open;
    int brings = 100;
  } windows[] = {
      {"a chest", true, [&] { CloverChestAnimDialog::ShowDialog({.rewardList = gain}); }},
      {"a chest that is claimed", false, chest},
      {"two chests at once", false, [&] { chest(), chest(); }, 200},
      {"a gift", false, [&] { CommonRewardDialog::ShowDialog("", "", gain); }},
      {"a worker's finds", true, [&] { OfflineRewardsDialog::ShowDialog(gain, {}, {}); }},
      {"a ship's cards", true, [&] { RewardCardDialog::ShowDialog({.rewards = gain}); }},
      {"a fish", true, [&] { FishDialog::ShowDialog(gain); }},
      {"a league", true, [&] { CommonLeagueRewardDialog::ShowDialog(LeagueMatchType::Harbor, 1, gain); }},
      {"a purchase", true, [&] { PayRewardDialog::ShowDialog(gain, {}); }},
      {"prizes to pick", true, [&] { ResourceWheelOptionalRewardDialog::ShowDialog(gain, 1); }},
      {"any other", true, LevelDialog::ShowDialog},
  };
  UIModule& ui = GameManager::UIModule();
  int shown = 500;
  for (const auto& window : windows) {
    SCOPED_TRACE(window.name);
    const int before = shown;
    // The purse is ahead of the number from here on, and the number mustn't follow it while the
    // window is open.
    if (window.isCounted) Balance(before + 100);
    window.open();
    ASSERT_TRUE(ui.HasDialogOpen());
    int open = 0;
    // A window is closed every 200 frames, 4 s, which leaves time for its coins to land before the
    // next check. The 799 frames have three such moments, enough for two chests in a row.
    for (int frame = 1; frame < 800; ++frame) {
      Pass(0.02);
      if (frame % 200 == 0 && ui.HasDialogOpen()) {
        // Just before the first closing nothing may have been told. Before the second, the 100 of
        // the first chest have landed and those of the second are still secret.
        EXPECT_EQ(shown, before + 100 * open++);
        ui.GetTopDialog()->Close();
      }
      const int now = std::stoi(Shown(ResourceNumberBarType::CoinBar));
      ASSERT_GE(now, std::exchange(shown, now)) << frame;
    }
    EXPECT_EQ(shown, before + window.brings);
  }
}

TEST_F(ResourceBarTest, WhateverHappensToAFlightThePurseIsRightOnceItIsOver) {
  const auto gain = [&] {
    player.AddPlayerResources({.itemList = {{kCoinKey, 100}}, .startPos = {300, 300}});
  };
  const auto closeWindow = [&](double after) {
    // Two claims of different size, so that losing one or counting one twice changes the sum in
    // its own way.
    CloverChestAnimDialog::ShowDialog({.claims = {{{{kCoinKey, 48}}, [] {}}, {{{kCoinKey, 96}}, [] {}}}});
    Pass(after);
    GameManager::UIModule().GetTopDialog()->Close();
  };
  const struct {
    const char* name;
    std::function<void()> happens;
  } stories[] = {
      {"several at once", [&] { gain(), gain(), gain(); }},
      {"spending meanwhile", [&] { gain(), Pass(0.3), player.SubItem(kCoinKey, 250), Pass(0.1), gain(); }},
      {"spending while prizes are shown",
       [&] {
         CloverChestAnimDialog::ShowDialog({.claims = {{{{kCoinKey, 100}}, [] {}}}});
         Pass(1), player.SubItem(kCoinKey, 250), Pass(2);
         GameManager::UIModule().GetTopDialog()->Close();
       }},
      {"a window that closes early", [&] { closeWindow(0.1); }},
      {"a window that closes late", [&] { closeWindow(4); }},
      {"another window opens", [&] { gain(), Pass(0.2), LevelDialog::ShowDialog(); }},
      {"the flight is cut off", [&] { gain(), gain(), Pass(0.2), controller.EndFlights(); }},
  };
  for (const bool isCovered : {false, true}) {
    for (const auto& [name, happens] : stories) {
      SCOPED_TRACE(fmt::format("{}, over a window: {}", name, isCovered));
      if (isCovered) LevelDialog::ShowDialog();
      happens();
      Pass(2.5);
      // The coins carry over from story to story, so the purse is the measure here and not a fixed
      // sum.
      EXPECT_EQ(Shown(ResourceNumberBarType::CoinBar), std::to_string(player.Coin()));
      GameManager::UIModule().CloseAllDialogs();
      // What closing the windows sets off must be over before the next story, or it would be
      // counted there.
      Pass(3);
    }
  }
}

TEST_F(ResourceBarTest, EachThingThatAWindowHandsOverLeavesItsOwnCell) {
  const std::vector<ItemConf> gain{{kCoinKey, 100}, {kDiamondKey, 5}, {kWheat, 2}};
  const struct {
    const char* name;
    std::function<void()> open;
  } windows[] = {
      {"a chest", [&] { CloverChestAnimDialog::ShowDialog({.rewardList = gain, .isBoxEnabled = false}); }},
      {"a gift", [&] { CommonRewardDialog::ShowDialog("", "", gain); }},
      {"a worker's finds", [&] { OfflineRewardsDialog::ShowDialog(gain, {}, {}); }},
      {"a league", [&] { CommonLeagueRewardDialog::ShowDialog(LeagueMatchType::Harbor, 1, gain); }},
      {"prizes", [&] { ResourceWheelOptionalRewardDialog::ShowDialog(gain, int(gain.size())); }},
      {"mail", [&] { UI::Show<MailRewardDialog>(gain); }},
  };
  constexpr float kAtOnce = 60;  // as far as an icon flies within a frame
  UIModule& ui = GameManager::UIModule();
  for (const auto& window : windows) {
    SCOPED_TRACE(window.name);
    window.open();
    // Lets the window finish opening, since the cells are compared with the icons by their places
    // at rest.
    Pass(2.5);
    ASSERT_TRUE(ui.HasDialogOpen());
    std::vector<Vec2> cells;
    // A box says what it shows through about. One box for each of the three things is expected; a
    // second one for the same thing would spoil the count below.
    for (const Box* box : ui.GetTopDialog()->object->GetAllInChildren<Box>())
      if (std::ranges::any_of(gain, [&](ItemConf item) { return box->about == Topic(item.id); }))
        cells.push_back(box->OnScreen().Center());
    EXPECT_EQ(cells.size(), gain.size());
    ui.GetTopDialog()->Dismiss();
    std::map<const Object*, Vec2> starts;
    for (int frame = 0; frame < 20; ++frame) {
      Pass(0.02);
      for (const auto* icon : ClearWay::Sky().GetAllInChildren<ResourceFlightNode>())
        starts.try_emplace(icon->object, Box::Of(icon->object)->OnScreen().Center());
    }
    EXPECT_EQ(starts.size(), gain.size());
    // Asked from the side of the cells: each needs an icon that began within 60 pixels, so three
    // icons from one cell fail.
    for (const Vec2 cell : cells)
      EXPECT_TRUE(std::ranges::any_of(
          starts, [&](const auto& icon) { return glm::distance(icon.second, cell) < kAtOnce; }));
    Pass(3);
    EXPECT_FALSE(ui.HasDialogOpen());
  }
}

// The gift of a night is in the balance before its window opens, that of an event follows the window.
TEST_F(ResourceBarTest, AGiftNeverLowersTheNumberThatThePlayerHasSeen) {
  for (const bool isCounted : {true, false}) {
    SCOPED_TRACE(isCounted);
    // The first round starts with the 100 in the balance and the number at 600. The second goes
    // back to 500, and the 100 are counted at frame 20, with the window already open.
    Balance(isCounted ? 600 : 500);
    Pass(2.2);  // nothing flies for it
    int shown = isCounted ? 600 : 500;
    EXPECT_EQ(Shown(ResourceNumberBarType::CoinBar), std::to_string(shown));
    OfflineRewardsDialog::ShowDialog({{kCoinKey, 100}}, {}, {});
    for (int frame = 0; frame < 300; ++frame) {
      if (frame == 20) Balance(600);
      if (frame == 100) {
        // Before the window closes, 600 must not drop to 500 to make room for a flight, and 500
        // must not give away that the balance has risen.
        EXPECT_EQ(shown, isCounted ? 600 : 500);
        GameManager::UIModule().FindDialog<OfflineRewardsDialog>()->Close();
      }
      Pass(0.02);
      const int now = std::stoi(Shown(ResourceNumberBarType::CoinBar));
      ASSERT_GE(now, std::exchange(shown, now)) << frame;
    }
    EXPECT_EQ(shown, 600);
  }
}

TEST_F(ResourceBarTest, WhatIsWonStaysSecretWhileThePriceShowsAtOnce) {
  // While this hold lasts, a rise told by the server isn't shown, but payments are: 500 - 35 =
  // 465.
  Hold game = controller.handingOver.Take();
  ASSERT_TRUE(player.SubItem(kCoinKey, 35));
  Pass(0.04);
  EXPECT_EQ(Shown(ResourceNumberBarType::CoinBar), "465");
  Balance(600);
  player.AddPlayerResources({.itemList = {{kCoinKey, 30}}, .startPos = {300, 300}});
  Pass(5);
  // 465 + 30: the flown gain counts for itself alone, though the purse already holds 600 + 30. The
  // 135 between them are the secret, and they appear after End without an icon.
  EXPECT_EQ(Shown(ResourceNumberBarType::CoinBar), "495") << "an earlier gain doesn't tell when it lands";
  game.End();
  Pass(2.2);
  EXPECT_EQ(Shown(ResourceNumberBarType::CoinBar), "630") << "nothing has to fly for it";
}

TEST_F(ResourceBarTest, APriceThatIsGivenBackIsCountedUnderAnOpenWindow) {
  const ResourceBarKind coins = ResourceNumberBarType::CoinBar;
  LevelDialog::ShowDialog();
  ASSERT_TRUE(player.SubItem(kCoinKey, 120));
  Pass(0.04);
  ASSERT_EQ(Shown(coins), "380");
  // The whole state says 500 again. Unlike a gain behind a window it brings nothing new, so the
  // number returns within two frames while the dialog stays open.
  ws::GetUserAssetResp state;  // follows a refusal
  state.mutable_levelinfo()->set_userlevel(1);
  *state.add_resourcelist() = ws::CommonItem({.itemid = kCoinKey, .itemnumber = 500});
  // Without this the 120 would still count as spent and be taken off the server's 500 once more.
  run.Get<Underway>() = {};
  run.Get<BuildDataManager>().onGetUserAssetsAction.Raise(state);
  Pass(0.04);
  EXPECT_EQ(Shown(coins), "500");
}

TEST_F(ResourceBarTest, WhatTheShopHasToldIsCountedOnceItCloses) {
  const ResourceBarKind coins = ResourceNumberBarType::CoinBar;
  Hold shop = controller.behindDialogs.Take();
  Object& counter = *Box::Create("counter", &ClearWay::Sky(), Vec2(50))->object;
  // Sends the coins to the shop's own counter, so the player sees them arrive there.
  controller.LandAt(kCoinKey, counter);
  player.AddPlayerResources({.itemList = {{kCoinKey, 5000}}, .startPos = {300, 300}});
  Pass(0.04);
  // No frame passes between the end of the hold and the check, so the bar has to take over the
  // 5000 at once instead of rolling.
  shop.End();
  EXPECT_EQ(Shown(coins), "5500") << "the shop has told it";
  player.SubItem(kCoinKey, 700);
  Pass(0.04);
  EXPECT_EQ(Shown(coins), "4800");
}

TEST_F(ResourceBarTest, ManySidebarsStayOnTheScreen) {
  player.AddPlayerResources({.itemList = {{kWheat, 1},
                                          {kMaterialCoinKey, 1},
                                          {kLuckyDrawCouponKey, 1},
                                          {kNpcCurrency1Key, 1},
                                          {kNpcCurrency2Key, 1}},
                             .startPos = {300, 300}});
  // Five kinds bring up several counters side by side; an x below 0 would mean that the silo's had
  // been pushed off the left edge.
  Pass(0.1);
  const ResourceBarBase& first = *controller.GetResourceBar(ResourceSidebarType::SiloBar);
  ASSERT_TRUE(first.object->ActiveSelf());
  EXPECT_GE(Box::Of(first.object)->OnScreen().x, 0);
}

TEST_F(ResourceBarTest, ABarBeginsWithoutAllThatFliesToIt) {
  // Another crop for the same store: the first reward of the second product that a plowland grows.
  const int other = ItemInfo::GetItemRewardList(BuildingInfo::GetProductIdList(kPlowland)[1])[0].id;
  player.AddPlayerResources({.itemList = {{kWheat, 2}, {other, 4}, {kWheat, 3}}, .startPos = {300, 300}});
  Pass(0.2);
  // The two entries of wheat share one icon, so 2 + 4 + 3 pieces fly as two icons.
  EXPECT_EQ(FlyingIcons(), 2);
  const auto* silo =
      static_cast<ResourceBarSidebar*>(controller.GetResourceBar(ResourceSidebarType::SiloBar));
  // The number of the bar excludes everything on its way to it, not just the first icon's share:
  // 20, and after both landings 20 + 5 + 4 = 29.
  EXPECT_EQ(silo->slider->text, "20/60");
  Pass(2.4);
  EXPECT_EQ(silo->slider->text, "29/60");
}

TEST_F(ResourceBarTest, MoneyLandsBesideADialogAndBothBarsAgree) {
  LevelDialog::ShowDialog();
  player.AddPlayerResources({.itemList = {{kCoinKey, 30}}, .startPos = {300, 300}});
  // The first round looks before the landing and the second after it, so the counter at the side
  // also has to be still there 2.4 s later.
  for (const char* expected : {"500", "530"}) {
    EXPECT_TRUE(controller.GetResourceBar(ResourceSidebarType::CoinBar)->object->ActiveSelf());
    EXPECT_EQ(Shown(ResourceSidebarType::CoinBar), expected);
    EXPECT_EQ(Shown(ResourceNumberBarType::CoinBar), expected);
    Pass(2.4);
  }
}

TEST_F(ResourceBarTest, ACounterStaysInItsPlaceUntilItLeavesThoughItsWindowCloses) {
  LevelDialog::ShowDialog();
  Pass(0.5);
  // Two kinds bring two counters, and the second of them is watched.
  player.AddPlayerResources({.itemList = {{kWheat, 1}, {kMaterialCoinKey, 1}}, .startPos = {300, 300}});
  Pass(1.2);
  const Object& bar = *controller.GetResourceBar(ResourceSidebarType::MaterialCoin)->object;
  const Vec3 place = bar.Position();
  ASSERT_TRUE(bar.ActiveSelf());
  GameManager::UIModule().CloseAllDialogs();
  int seen = 0;
  // The places are compared exactly, frame by frame, until the counter hides. More than 10 frames
  // prove that it stayed a while after the window had closed.
  for (; bar.ActiveSelf(); Pass(0.02), ++seen) ASSERT_EQ(bar.Position(), place);
  EXPECT_GT(seen, 10);
}

TEST_F(ResourceBarTest, ACounterLeavesTheTitleOfAWindowThatOpens) {
  player.AddPlayerResources({.itemList = {{kWheat, 1}}, .startPos = {300, 300}});
  Pass(1.2);
  const Object& bar = *controller.GetResourceBar(ResourceSidebarType::SiloBar)->object;
  ASSERT_TRUE(bar.ActiveSelf());
  const float below = Box::Of(&bar)->OnScreen().y;
  LevelDialog::ShowDialog();
  Pass(0.1);
  ASSERT_TRUE(bar.ActiveSelf());
  // y grows upwards on the screen, so a greater value means that the counter has moved up.
  EXPECT_GT(Box::Of(&bar)->OnScreen().y, below) << "it is in the row above all windows";
}

TEST_F(ResourceBarTest, TheLevelTellsWhatComesNext) {
  // Whatever the person waits for passes in the fixture's own frames.
  Person person([this](double) { Pass(0.02); });
  player.SetItem(kLevelKey, 5);
  EXPECT_TRUE(person.Tap("levelButton"));
  person.Wait(0.5);
  EXPECT_EQ(person.Read("LevelDialog/level"), "5");
  EXPECT_GT(person.Find("LevelDialog/unlocks")->Get<ListView>()->Count(), 0);
}

TEST_F(ResourceBarTest, AGainLandsOnThePictureOfWhatItFills) {
  constexpr int kBread = 206;
  const struct {
    int itemId;
    ResourceBarKind kind;
  } gains[] = {{kWheat, ResourceSidebarType::SiloBar},     {kBread, ResourceSidebarType::StashBar},
               {kCloverKey, ResourceSidebarType::LeafBar}, {kExpKey, ResourceProgressBarType::LevelBar},
               {kCoinKey, ResourceNumberBarType::CoinBar}, {kDiamondKey, ResourceNumberBarType::DiamondBar}};
  for (const auto& [itemId, kind] : gains) {
    player.AddPlayerResources({.itemList = {{itemId, 3}}, .startPos = {300, 300}});
    const Object& icon = *ClearWay::Sky().GetInChildren<ResourceFlightNode>()->object;
    Vec2 last(0);
    // The place is read before each step, so the last one kept is where the icon was when it
    // vanished.
    for (; icon.ActiveSelf(); Pass(0.02)) last = Box::Of(&icon)->OnScreen().Center();
    EXPECT_TRUE(Box::Of(controller.GetResourceBar(kind)->icon->object)->OnScreen().Contains(last)) << itemId;
    // Ends the flight and its traces, so that the search in the next round finds the new icon.
    Pass(2);
  }
}

TEST_F(ResourceBarTest, EveryGainIsCountedByTheBarThatItFliesTo) {
  std::vector<int> items{kCoinKey, kDiamondKey, kCrystalKey, kCloverKey, kNpcCardKey, kMaterialCoinKey};
  const ItemConfig& goods = *GameManager::ConfigModule().newConfigTable.itemConfigData;
  for (const auto* list : {&goods.productConfig, &goods.actIsland})
    for (const ItemConfData& item : list->detailList) items.push_back(item.id);
  for (const int id : items) {
    // Neither kind is counted by a bar, so there is no number to compare.
    if (GetItemStashType(id) == StashType::Fish || id == kRotItemKey) continue;  // those have no bar
    for (const bool isCovered : {false, true}) {
      const ResourceBarKind kind = BarContents::KindFor(id, isCovered);
      const int before = BarContents::CountOf(kind);
      // Sets the count without a flight: the question is whether the bar chosen by KindFor sums up
      // this item at all, with or without a window over the scene.
      player.SetItem(id, player.GetItemNum(id) + 3);
      EXPECT_EQ(BarContents::CountOf(kind), before + 3) << ItemInfo::GetNameByUnitId(id).Str();
    }
  }
}

TEST_F(ResourceBarTest, EveryGainLeavesAtOnceNeverStandsStillAndCountsAsItLands) {
  // One look at the screen for each 0.08 s, as Pass rounds it up. That is long enough for an icon
  // in motion to have moved clearly.
  constexpr float kPicture = 1 / 15.f;
  auto* window = Canvas::Create("Window", 0);
  Object& cell = *Box::Create("cell", window->object, Vec2(120))->object;
  Object& chest = *Box::Create("chest", window->object, Vec2(180))->object;
  chest.Add<Image>()->sprite = "chest";
  Object& order = *Box::Create("order", window->object, Vec2(200))->object;
  // A thing of the scene without a box, unlike the cell, the chest and the order.
  Object& crop = *Object::Create("crop");
  const std::vector<ItemConf> coins{{kCoinKey, 100}};
  const auto gain = [&](ResourcesAddEvent event) {
    event.itemList = coins;
    player.AddPlayerResources(event);
  };
  const struct {
    const char* name;
    std::function<void()> come;
  } gains[] = {
      {"a tap",
       [&] {
         gain({.startPos = {300, 300}});
       }},
      {"a harvest", [&] { gain({.startObject = &crop}); }},
      {"a button", [&] { gain({.startObject = &cell}); }},
      {"a chest", [&] { gain({.startObject = &chest}); }},
      {"an order that is sent",
       [&] {
         // The coins are held by the order until Arrive, which is called at once here, so the wait
         // mustn't cost extra time.
         order.Add<AwaitedPay>();
         gain({.startObject = &order});
         order.Get<AwaitedPay>()->Arrive();
       }},
      {"a window with prizes",
       [&] {
         OfflineRewardsDialog::ShowDialog(coins, {}, {});
         Pass(1);
         // The window hands over what is already counted, so the balance rises before it is
         // dismissed.
         Balance(player.Coin() + 100);
         GameManager::UIModule().GetTopDialog()->Dismiss();
       }},
      {"with other things",
       [&] {
         player.AddPlayerResources(
             {.itemList = {{kDiamondKey, 2}, {kCoinKey, 100}, {kWheat, 3}}, .startPos = {600, 300}});
       }},
      {"on leaving a game",
       [&] {
         // While clouds cover the screen the gain has to wait, and it may set off once they have
         // parted.
         run.Get<CloudMaskUI>().CloudIn(false);
         Pass(0.6);
         gain({.startPos = {300, 300}});
         run.Get<CloudMaskUI>().CloudOut();
         Pass(0.2);
         EXPECT_EQ(FlyingIcons(), 0) << "nobody would see it";
         Pass(0.4);
       }},
  };
  int before = 500;
  for (const auto& [name, come] : gains) {
    SCOPED_TRACE(name);
    come();
    const auto now = [&] { return std::stoi(Shown(ResourceNumberBarType::CoinBar)); };
    // From the tap to the first visible icon no more than 12 frames may pass.
    Pass(0.24);
    ASSERT_GT(FlyingIcons(), 0);
    std::map<const Object*, Vec3> places;
    int pictures = 0;
    for (; FlyingIcons() > 0; Pass(kPicture)) {
      // Twenty looks are 1.6 s; a flight that hangs fails here instead of looping for good.
      ASSERT_LT(++pictures, 20);
      for (const auto* icon : ClearWay::Sky().GetAllInChildren<ResourceFlightNode>()) {
        if (icon->Brings().number == 0) continue;  // it has landed
        const auto [last, isNew] = places.try_emplace(icon->object, icon->object->Position());
        // A new icon has no earlier place to be compared with.
        if (isNew) continue;
        // exchange stores the new place and returns the old one. distance takes references, so its
        // second argument is read after that and is the new place.
        EXPECT_GT(glm::distance(std::exchange(last->second, icon->object->Position()), last->second), 10)
            << pictures;
        // As long as the coins are on their way, the bar keeps the number from before the gain.
        if (icon->Brings().itemId == kCoinKey) EXPECT_EQ(now(), before) << pictures;
      }
    }
    EXPECT_GT(pictures, 4);
    EXPECT_GT(now(), before);
    Pass(1);
    // Raises the expectation for the next story, since the coins add up.
    EXPECT_EQ(now(), before += 100);
    Pass(1);
  }
}

TEST_F(ResourceBarTest, TheBarIsSeenFullBeforeTheNextLevelBegins) {
  // Where level 6 begins, so exp - 1 is the last star missing in level 5.
  const int exp = LevelInfo::GetLevelDataList()[5].exp;
  player.SetItems({{kLevelKey, 5}, {kExpKey, exp - 1}});
  Pass(1);
  const auto* level =
      static_cast<const ResourceBarProgress*>(controller.GetResourceBar(ResourceProgressBarType::LevelBar));
  player.SetItems({{kLevelKey, 6}, {kExpKey, exp}});
  int full = 0;
  for (int frame = 0; frame < 100 && level->number->text == "5"; ++frame) {
    Pass(0.02);
    // A frame counts if the bar is full and still tells of level 5. More than 10 such frames, 0.2
    // s, are needed for anyone to see it.
    full += level->slider->value == 1 && level->slider->text == LevelInfo::BarText(5, exp);
  }
  EXPECT_GT(full, 10);
  EXPECT_EQ(level->number->text, "6");
}

TEST_F(ResourceBarTest, WhatIsCollectedInAWindowIsCelebratedThereAndAHarvestIsNot) {
  std::vector<Vec2> places;
  const Subscription heard = Subscribe<Celebration::News>(
      [&](const Celebration::News& news) { places.push_back(news.place.value()); });
  Object& button = *Box::Create("button", &ClearWay::Sky(), Vec2(200, 80))->object;
  // Has no box on the screen, which marks the gain as a harvest from the scene.
  Object& field = *Object::Create("field");
  player.AddPlayerResources({.itemList = {{kWheat, 1}}, .startObject = &field});
  Pass(0.5);
  EXPECT_TRUE(places.empty());
  // All that comes at once is one prize.
  for (int gift = 0; gift < 3; ++gift)
    player.AddPlayerResources({.itemList = {{kCoinKey, 1}}, .startObject = &button});
  // Three gains in the same frame and from the same button make a single celebration.
  ASSERT_EQ(places.size(), 1u);
  EXPECT_TRUE(Box::Of(&button)->OnScreen().Contains(places[0]));
}

TEST_F(ResourceBarTest, TheGiftsOfALevelRaiseNoPaperBesideItsStar) {
  const auto add = [&] {
    return Box::Create("paper", &ClearWay::Sky(), Vec2(500))->object->Add<Celebration>();
  };
  Celebration &ofStar = *add(), &ofGifts = *add();
  ofStar.Begin(*Box::Create("star", &ClearWay::Sky(), Vec2(90))->object, Celebration::Size::Large, Vec2(0));
  // The gifts are refused at once and again after 1 s, while the star's celebration goes on. Two
  // seconds after the loop, 4 s after the star, they are accepted.
  for (int i = 0; i < 2; ++i, Pass(1)) EXPECT_FALSE(ofGifts.Begin({.place = Vec2(300)}));
  Pass(2);
  EXPECT_TRUE(ofGifts.Begin({.place = Vec2(300)}));
}

TEST_F(ResourceBarTest, ASidebarShowsItselfWhileSomethingComes) {
  const auto* silo =
      static_cast<const ResourceBarSidebar*>(controller.GetResourceBar(ResourceSidebarType::SiloBar));
  ASSERT_TRUE(silo);
  EXPECT_FALSE(silo->object->ActiveSelf());
  player.AddPlayerResources({.itemList = {{kWheat, 5}}, .startPos = {300, 300}});
  EXPECT_TRUE(silo->object->ActiveSelf());
  EXPECT_EQ(silo->slider->text, "20/60");
  Pass(2.2);
  EXPECT_EQ(silo->slider->text, "25/60");
  // The second gain comes 2.2 s after the first. Two seconds later the bar must still be there for
  // it, and another two seconds later gone.
  player.AddPlayerResources({.itemList = {{kWheat, 5}}, .startPos = {300, 300}});
  Pass(2);
  EXPECT_TRUE(silo->object->ActiveSelf()) << "the second gain keeps it";
  Pass(2);
  EXPECT_FALSE(silo->object->ActiveSelf());
}

// The player comes home from a mini-game.
TEST_F(ResourceBarTest, GainsOfAPlaceThatThePlayerHasLeftAreCountedAtOnce) {
  const auto* silo = controller.GetResourceBar(ResourceSidebarType::SiloBar);
  const auto gain = [this] {
    player.AddPlayerResources({.itemList = {{kWheat, 5}, {kCoinKey, 30}}, .startPos = {300, 300}});
    player.AddPlayerResources({.itemList = {{kCoinKey, 10}}, .startPos = {300, 300}});  // waits for its turn
  };
  gain();
  // Drops what flies as well as what waits: 500 + 30 + 10 are shown soon after, with no icon left.
  controller.EndFlights();
  EXPECT_EQ(FlyingIcons(), 0);
  EXPECT_FALSE(silo->object->ActiveSelf());
  Pass(0.1);
  EXPECT_EQ(Shown(ResourceNumberBarType::CoinBar), "540");
  // Ending the flights mustn't block later ones: the same gains fly again and make 580.
  gain();
  EXPECT_TRUE(silo->object->ActiveSelf());
  Pass(2.4);
  EXPECT_EQ(Shown(ResourceNumberBarType::CoinBar), "580");
}

TEST_F(ResourceBarTest, ASecondBarOfAKindLeavesTheFirstInPlace) {
  const ResourceBarBase* first = controller.GetResourceBar(ResourceNumberBarType::CoinBar);
  auto* second = run.Get<Views>().Open<ResourceBarNumber>(&ClearWay::Sky());
  second->SetKind(ResourceNumberBarType::CoinBar);
  // Had the second bar taken the place of the first in the controller, destroying it would leave
  // no counter for the coins.
  second->object->DestroyNow();
  EXPECT_EQ(controller.GetResourceBar(ResourceNumberBarType::CoinBar), first);
}

TEST_F(ResourceBarTest, WhatAScreenCountsItselfLandsThereAndShowsNoOtherNumber) {
  const auto* side = controller.GetResourceBar(ResourceSidebarType::LuckyDrawCoupon);
  ASSERT_TRUE(side);
  Object& counter = *Box::Create("counter", &ClearWay::Sky(), Vec2(50))->object;
  controller.LandAt(kLuckyDrawCouponKey, counter);
  // While the screen's own counter is visible, the sidebar stays hidden. Once the counter is
  // hidden, the icon still flies but the sidebar has to show the number.
  for (const bool isSeen : {true, false}) {
    counter.SetActive(isSeen);
    const int before = FlyingIcons();
    player.AddPlayerResources({.itemList = {{kLuckyDrawCouponKey, 1}}, .startPos = {300, 300}});
    EXPECT_EQ(FlyingIcons(), before + 1);
    EXPECT_EQ(side->object->ActiveSelf(), !isSeen);
    Pass(2.2);
  }
}

TEST_F(ResourceBarTest, WhatATapBringsSetsOffWhereTheFingerWas) {
  constexpr Vec2 kTap(420, 300);
  auto& input = run.Get<Input>();
  // The gain below names no start, so it has to fall back on the last place of the finger.
  input.Push(InputEvent::Finger(InputEvent::Kind::FingerDown, 0, kTap));
  input.Push(InputEvent::Finger(InputEvent::Kind::FingerUp, 0, kTap));
  Pass(0.1);
  // A house for 12 people makes room for 20, but nobody counts that.
  player.AddPlayerResources({.itemList = {{kPopulationKey, 12}, {kPopulationCeilingKey, 20}}});
  ASSERT_EQ(FlyingIcons(), 1);
  const Object* icon = *ClearWay::Sky().Children().begin();
  // 80 pixels leave room for the way that the icon may have covered already.
  EXPECT_LT(glm::distance(Box::Of(icon)->OnScreen().Center(), kTap), 80);
}

TEST_F(ResourceBarTest, IconsMayBeSentToAnyPlace) {
  auto* place = run.Get<Views>().Open<ResourceBarMagic>(&ClearWay::Sky());
  place->SetKind(ResourceMagicBarType::Default);
  const int before = FlyingIcons();
  // Shows a flight and nothing more: the player's purse isn't touched, so the coins still read 500
  // after both icons have landed.
  controller.PlayMagicResourceAnim(ResourceMagicBarType::Default,
                                   {.itemList = {{kWheat, 5}, {kCoinKey, 9}}, .startPos = {300, 300}});
  Pass(0.2);
  EXPECT_EQ(FlyingIcons(), before + 2);
  Pass(2.2);
  EXPECT_EQ(FlyingIcons(), before);
  EXPECT_EQ(Shown(ResourceNumberBarType::CoinBar), "500");
}

}  // namespace
}  // namespace game
