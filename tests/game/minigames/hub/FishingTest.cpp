// The angler on the beach: from the bubble over him to a fish in the store.
#include <gtest/gtest.h>

#include <array>
#include <random>

#include "engine/core/Random.h"
#include "engine/scene/World.h"
#include "engine/stage/Accent.h"
#include "game/art/ModelView.h"
#include "game/config/language/LanguageHelper.h"
#include "game/config/language/LanguageManager.h"
#include "game/config/records/GamePlayConfig.h"
#include "game/minigames/hub/CollectModule.h"
#include "game/minigames/hub/fishing/Bobber.h"
#include "game/minigames/hub/fishing/FishDialog.h"
#include "game/minigames/hub/fishing/FishShadow.h"
#include "game/minigames/hub/fishing/GoFishPanel.h"
#include "game/minigames/hub/fishing/LineTension.h"
#include "game/minigames/hub/fishing/Tension.h"
#include "game/player/NewPlayerData.h"
#include "game/player/bars/ResourceAnimController.h"
#include "game/player/bars/ResourceFlightNode.h"
#include "game/player/warehouse/StashDialog.h"
#include "game/rules/GameModuleId.h"
#include "game/rules/IslandPlaces.h"
#include "game/rules/ItemIds.h"
#include "game/rules/Worth.h"
#include "game/scene/bubbles/BubbleModule.h"
#include "game/scene/bubbles/FeatureBubbles.h"
#include "game/scene/camera/CameraPerspective.h"
#include "game/ui/UIModule.h"
#include "game/ui/general/ClearWay.h"
#include "server/content/Content.h"
#include "server/features/Items.h"
#include "server/features/Rewards.h"
#include "tests/SecondPlayer.h"
#include "tests/TestServer.h"
#include "tests/game/scene/Farm.h"

namespace game {
namespace {

// Tests fishing on two levels. FightTest steps LineTension in a plain loop against simulated hands
// to measure odds, durations and income, and asks a test server for casts and payment.
// FishDaysTest checks the chances by the day. FishingTest plays the beach itself: its helpers open
// the place, cast, wait for a state of the bobber and push finger events, and the tests then read
// the panel, the bubbles and the bait. A cast there goes from Casting through Landing and Waiting
// to Bite and Fight, and the helpers count on that order.
constexpr double kFrame = 0.05;
constexpr std::string_view kButton = "GoFishPanel/goFishedButton";

// --- The rules alone: a fight in one dimension ---

class FightTest : public testing::Test, protected TestServer {
 protected:
  using Hand = std::function<bool(const LineTension&)>;  // whether the player holds the button

  FightTest() { engine::Run::Get<engine::Random>().seed(1); }  // else luck would fail a test now and then

  // In percent, of many fights.
  int Wins(const std::function<Hand()>& hand) {
    constexpr int kFights = 400;
    int wins = 0;
    float lasted = 0;
    for (int i = 0; i < kFights; ++i) {
      // hand() makes a new hand for this fight, so no delay is carried over from the one before. A
      // fight still undecided after a minute counts as not won, like a lost one.
      if (Fight(hand()) != LineTension::Outcome::Won) continue;
      ++wins;
      lasted += seconds;
    }
    // The max keeps this from dividing by zero when nothing was won; the usual time is 0 then.
    usualSeconds = lasted / float(std::max(wins, 1));
    // Whole percent, rounded down: 379 wins of 400 are 94, so a test that asks for 95 needs 380.
    return 100 * wins / kFights;
  }

  // Follows a wish with some delay, and now and then is absent-minded.
  Hand Follow(float reaction, const Hand& wish) {
    // The hand keeps its own late and delay between calls and reads the fixture's picture at the
    // time of the call. As soon as wish and finger differ, it draws one delay: for a reaction of
    // 0.5 that is 0.3 to 0.7 seconds, and half a second more in one case of twenty. Until that has
    // passed it answers with the old position. If the wish swings back meanwhile, the wait is
    // dropped and the next difference draws anew.
    return [=, this, late = 0.f, delay = 0.f](const LineTension& line) mutable {
      const bool isHeld = line.tensionState == LineTension::Down, wants = wish(line);
      if (wants == isHeld) return late = 0, isHeld;
      if (late == 0) delay = reaction * Draw(0.6f, 1.4f) + (Draw(0, 1) < 0.05f ? 0.5f : 0.f);
      late += picture;
      return late > delay ? wants : isHeld;
    };
  }
  // Does as the screen says.
  Hand Obedient(float reaction = 0.5f) {
    return Follow(reaction, [](const LineTension& line) { return line.ShouldHold(); });
  }

  // Plays one fight against the fixture's fish, which has to be set before, and leaves its length
  // in seconds. Distance is a single number here that starts at 9.2 and follows the moves of the
  // line, where the beach has positions. None means that a minute was not enough.
  LineTension::Outcome Fight(const Hand& hand) {
    const FishItem& rules = config.fishItem.front();
    LineTension line(config, &fish);
    float distance = 9.2f;
    for (seconds = 0; seconds < 60; seconds += picture) {
      // The first step turns the line even if the hand agrees with its present state, so a fight
      // starts with a definite Up or Down. Later it is turned on a change alone.
      if (const bool isHeld = hand(line);
          isHeld != (line.tensionState == LineTension::Down) || seconds == 0) {
        line.Turn(isHeld ? LineTension::Down : LineTension::Up);
      }
      // 0 is too far out, 1 is near and 2 lies between. The far limit is tested first.
      const int place = distance >= rules.decouplingDistance ? 0 : distance < rules.medianDistance ? 1 : 2;
      if (const auto outcome = line.Step(picture, place); outcome != LineTension::Outcome::None)
        return outcome;
      // Moves up to 1 bring the fish nearer, 4 takes it away, and the others leave the distance as
      // it is. At a speed of 1 and a picture of 0.05 seconds, 9.2 becomes 9.15.
      distance += (line.move <= 1 ? -1.f : line.move == 4 ? 1.f : 0.f) * line.FishSpeed() * picture;
    }
    return LineTension::Outcome::None;
  }

  // Coins of so many casts, and how many fish were landed, as the server pays them. Hooks whoever leaves
  // fewer pieces of bait than that.
  std::pair<int, int> Fish(const std::function<Hand()>& hand, int waitsWith, int casts) {
    // The server deals the casts and pays for the catches, while the fight between the two is
    // reckoned here. Its answer holds four numbers for a fish, with the id first and the bait left
    // last, in the order in which the fish come.
    constexpr int kFishing = int(GameModuleId::FishingGameId), kBait = CollectModule::kBaitItemId;
    SecondPlayer angler(server, 12);
    // One piece of bait for each cast that follows.
    server.realm.Do([&] { ::server::GiveReward(angler.player, kBait, casts); });
    const int before = ::server::CountItem(angler.player, kCoinKey);
    int landed = 0;
    for (int i = 0; i < casts; ++i) {
      ws::StartGamePlay cast({.gameplayid = kFishing});
      cast.add_values(kBait);
      const auto values = angler.game.Ask("gameplay.start", cast).As<ws::StartGamePlayResp>().values();
      // Lets fish pass while they leave at least waitsWith pieces, at most three times. With 4, 2,
      // 0 left and waitsWith 3, the first passes and the second is hooked. With waitsWith 2 the
      // second passes too, and the third has eaten everything.
      int passed = 0;
      while (values[4 * passed + 3] >= waitsWith && passed < 3) ++passed;
      // Nothing left on the hook: this cast is lost without a fight and without a word to the
      // server.
      if (values[4 * passed + 3] == 0) continue;
      // Fight reads the kind from the fixture, so it must be in place before the call below.
      fish = *FindRow(config.fishInfo, &FishInfo::fishId, values[4 * passed]);
      if (Fight(hand()) != LineTension::Outcome::Won) continue;
      ++landed;
      // A catch is reported with the bait and the number of fish let pass, from which the server
      // can tell which of the dealt fish it was.
      ws::GamePlayEvent catches({.gameplayid = kFishing, .eventid = 1});
      catches.add_values(kBait);
      catches.add_values(passed);
      EXPECT_EQ(angler.game.Ask("gameplay.event", catches).code, 0);
    }
    return {::server::CountItem(angler.player, kCoinKey) - before, landed};
  }

  const FishShowConfig& config = engine::Run::Get<::server::Content>().gamePlay.fishShowConfig;
  FishInfo fish;
  float picture = kFrame;  // seconds until the next one
  float seconds = 0;       // that the last fight took
  float usualSeconds = 0;  // of the won ones

 private:
  static float Draw(float low, float high) {
    return std::uniform_real_distribution<float>(low, high)(engine::Run::Get<engine::Random>());
  }
};

TEST_F(FightTest, WhoFollowsTheOneSignLandsAnyFishWithinSecondsAlsoOnASlowScreen) {
  std::array<float, 4> lasts{};  // by how many fish come before it
  for (const FishInfo& kind : config.fishInfo) {
    fish = kind;
    SCOPED_TRACE(kind.fishId);
    // Four pictures a second, then twenty. The usual speed comes last and stays set for the lasts
    // sum and the two stubborn hands below.
    for (const float each : {0.25f, float(kFrame)}) {
      picture = each;
      EXPECT_GE(Wins([&] { return Obedient(); }), each < 0.1f ? 95 : 85);
      EXPECT_GT(usualSeconds, 4);
      EXPECT_LT(usualSeconds, 18);
    }
    // Has to come before the next call of Wins, which overwrites usualSeconds. It holds the time
    // at the faster picture rate. A third of each is added, so the sum is an average as long as
    // three kinds share a baitType.
    lasts[size_t(kind.baitType)] += usualSeconds / 3;
    EXPECT_LT(Wins([] { return [](const LineTension&) { return true; }; }), 5) << "held all the time";
    EXPECT_EQ(Wins([] { return [](const LineTension&) { return false; }; }), 0) << "never touched";
  }
  EXPECT_LT(lasts.back(), 15);
  EXPECT_TRUE(std::ranges::is_sorted(lasts)) << "the rarer, the longer";
}

TEST_F(FightTest, NoBlindRhythmComesNearTheSign) {
  constexpr std::pair<float, float> kHeldAndLetGo[] = {{0.2f, 0.2f}, {0.2f, 0.6f}, {0.4f, 0.4f}, {0.5f, 1},
                                                       {0.6f, 0.3f}, {1, 0.4f},    {1, 1},       {1.5f, 0.6f},
                                                       {2, 1},       {2.4f, 2}};
  for (const auto& [held, letGo] : kHeldAndLetGo) {
    int wins = 0, kinds = 0;
    for (const FishInfo& kind : config.fishInfo) {
      if (kind.baitType < 2) continue;
      fish = kind;
      // The rhythm runs on the fixture's seconds, which Fight counts up from 0. With 0.4 held and
      // 0.4 let go, the finger is up at 0.5 seconds and down again at 0.9, whatever the line does.
      wins +=
          Wins([&] { return [&](const LineTension&) { return std::fmod(seconds, held + letGo) < held; }; });
      ++kinds;
    }
    // Averaged over the kinds that took part, those with a baitType of 2 or more. A single kind
    // may be won more often than this.
    EXPECT_LT(wins / kinds, 72) << held << " s held, " << letGo << " s let go";
  }
}

TEST_F(FightTest, SkillAtLeastDoublesTheIncome) {
  // Each player makes 500 casts, so that luck evens out. The printed numbers are for 50, the
  // comparisons below use the full sums.
  constexpr int kCasts = 50, kTimes = 10;
  const auto earns = [&](std::string_view name, int waitsWith, const std::function<Hand()>& hand) {
    const auto [coins, landed] = Fish(hand, waitsWith, kTimes * kCasts);
    fmt::print("{}: {} coins in {} casts, {} landed\n", name, coins / kTimes, kCasts, landed / kTimes);
    return coins;
  };
  // The second argument is how much bait must be left for the player to let a fish pass. The
  // beginner dares it from 6 pieces on, the skilled one from 3, and the careless one still with 2,
  // besides being slowest to react.
  const int beginner = earns("beginner", 6, [&] { return Obedient(0.8f); });
  EXPECT_GT(earns("skilled", 3, [&] { return Obedient(); }), 2 * beginner);
  EXPECT_LT(earns("careless", 2, [&] { return Obedient(1.2f); }), beginner);
}

TEST_F(FightTest, TheFirstFishLeavesAChoiceAndWaitingIsAsRiskyAsTheScreenSays) {
  constexpr int kCasts = 1000, kFishing = int(GameModuleId::FishingGameId),
                kBait = CollectModule::kBaitItemId;
  SecondPlayer angler(server, 12);
  server.realm.Do([&] { ::server::GiveReward(angler.player, kBait, kCasts); });
  const auto cast = [&] {
    ws::StartGamePlay request({.gameplayid = kFishing});
    request.add_values(kBait);
    return angler.game.Ask("gameplay.start", request).As<ws::StartGamePlayResp>().values();
  };
  // Index 7 is what the second fish leaves. Before the first catch it must be more than nothing,
  // so passing the first fish can't end the cast.
  for (int i = 0; i < 100; ++i) ASSERT_GT(cast()[7], 0) << "nobody waits in vain the first time";
  // One catch ends the time of the first fish. Without it, the casts counted below would still
  // follow the kinder rule and the odds would come out too low.
  ws::GamePlayEvent catches({.gameplayid = kFishing, .eventid = 1});
  catches.add_values(kBait);
  catches.add_values(1);
  ASSERT_EQ(angler.game.Ask("gameplay.event", catches).code, 0);

  std::map<int, std::pair<int, int>> waits;  // by what was left: all, and those in vain
  int dearest = 0;
  for (int i = 100; i < kCasts; ++i) {
    const auto values = cast();
    ASSERT_GE(values[3], 2);
    for (int fish = 0; fish < std::ssize(values); fish += 4) dearest = std::max(dearest, values[fish + 2]);
    // Steps through the bait left by the second fish and those after it; four places earlier
    // stands what the fish before had left. With 4, 2, 0 there is one wait at 4 that was worth it
    // and one at 2 that was in vain.
    for (int next = 7; next < std::ssize(values); next += 4) {
      auto& [all, inVain] = waits[values[next - 4]];
      ++all;
      inVain += values[next] == 0;
    }
  }
  // The share of waits in vain has to match the risk that the panel shows. Where it says 1 in 8,
  // that is 0.125, and anything from 0.065 to 0.185 passes.
  for (const auto& [left, wait] : waits)
    EXPECT_NEAR(double(wait.second) / wait.first, 1. / GoFishPanel::EatsAllOneIn(left), 0.06) << left;
  EXPECT_LE(dearest, 5 * GivenAMinute(12)) << "no prize holds more";
}

TEST_F(FightTest, EachRunIsSeenInTimeToLetGo) {
  for (const FishInfo& kind : config.fishInfo) {
    LineTension line(config, &kind);
    line.Turn(LineTension::Down);
    int runs = 0;
    float seen = 0;
    for (float time = 0; time < 60; time += picture) {
      const bool ran = line.Runs();
      // The tension is put back to 0 before each step, so the line can't break and the fish can be
      // watched for the full minute.
      line.value = 0;
      line.Step(picture, 2);
      if (line.Runs() && !ran) {
        ++runs;
        EXPECT_GE(seen, 0.5f) << kind.fishId;
      }
      // Counts how long the fish has been wild without a break, and starts over when it calms
      // down. As this comes after the check, a run is held against the warning that was seen
      // before it: half a second is ten pictures here.
      seen = line.IsWild() ? seen + picture : 0;
    }
    EXPECT_GT(runs, 3) << kind.fishId;
  }
}

TEST_F(FightTest, NobodyIsToldToLetGoWhereThatTightensTheLine) {
  for (const int place : {0, 2}) {
    LineTension line(engine::Run::Get<::server::Content>().gamePlay.fishShowConfig, nullptr);
    line.value = 60;
    line.Step(float(kFrame), place);
    // The value was set to 60 before a single step. If the step raised it without a held button,
    // letting go is what tightens the line, and the sign must be to hold; otherwise it must be to
    // let go.
    EXPECT_EQ(line.ShouldHold(), line.value > 60) << place;
  }
}

// Else somebody lands the rarest at the first cast, and has nothing left to wish for.
TEST(FishDaysTest, EachDayOfTheWeekBringsOneKindOneTouchSooner) {
  engine::Run run;
  const FishShowConfig& config = engine::Run::Get<server::Content>().gamePlay.fishShowConfig;
  std::set<int> kinds;
  // Days go in as seconds. A kind with a baitType of 3 normally comes after three touches, so a
  // chance above 0 at fewer is the day's favour. It may apply at 2 and not at 0 or 1.
  for (int64_t day = 0; day < 7; ++day) {
    for (const FishInfo& fish : config.fishInfo)
      for (int passed = 0; passed < fish.baitType; ++passed)
        if (FishShowConfig::ChanceOf(fish, passed, day * 86'400) > 0) {
          EXPECT_EQ(passed, fish.baitType - 1) << fish.fishId;
          kinds.insert(fish.fishId);
        }
    // The set grows by exactly one a day, so no day brings two kinds and none comes twice within
    // the week.
    EXPECT_EQ(kinds.size(), size_t(day + 1));
  }
}

// --- On the beach ---

class FishingTest : public testing::Test, protected Farm {
 protected:
  FishingTest() : Farm(Level{6}) {
    test.PlayToHome();
    LookAt(places::kAngler);
    test.Play(1);
  }
  static constexpr HookedFish kShark{.fish = 30906, .length = 3000, .baitLeft = 1};  // not landed at once
  Bobber& bobber = engine::Run::Get<Bobber>();
  CollectModule& hub = GameManager::CollectModule();

  // The player holds the button, and the fight begins.
  void HookAFish(const HookedFish& fish = {}) {
    // Without an argument the fish is the one the server deals; with one, CastFor puts it on the
    // hook. The finger is still down on return, so callers go on with Fight, FollowHint or LetGo.
    // A failed assertion leaves this helper alone, which is why callers wrap it in
    // ASSERT_NO_FATAL_FAILURE where they can't go on without a fish.
    Open();
    if (fish.fish)
      CastFor({fish});
    else
      ASSERT_TRUE(person.Tap(kButton));
    ASSERT_TRUE(ComesTo(FishState::Waiting) && ComesTo(FishState::Bite, 12));
    test.Play(0.4);
    Push(engine::InputEvent::Kind::FingerDown);
    ASSERT_TRUE(ComesTo(FishState::Fight, 1));
  }

  void Open() {
    ASSERT_TRUE(person.Tap("BubbleGoFish/onClickBtn"));
    ASSERT_TRUE(person.WaitFor(kButton));
    test.Play(1.5);
  }
  // These touch the float.
  void CastFor(const std::vector<HookedFish>& fish) {
    ASSERT_TRUE(person.Tap(kButton));
    // Waits until the dealt fish are there before they are replaced, for an answer that came later
    // could put its own in their place. The list must not be empty, and its first fish is also the
    // one on the hook. The server knows nothing of the exchange.
    ASSERT_TRUE(ComesTo(FishState::Landing) && test.PlayUntil([&] { return !hub.nibbles.empty(); }));
    hub.nibbles = fish;
    hub.hooked = fish.front();
  }
  bool ComesTo(FishState state, double atMost = 90) {
    // Looks for exactly this state. If the bobber is already past it, the wait runs to its end and
    // gives false.
    return test.PlayUntil([&] { return bobber.GetFishState() == state; }, atMost);
  }
  void Fight() {
    // Acts on the hint before each picture. The finger should be down at the start, as FollowHint
    // takes it to be. The last LetGo makes sure that it is up afterwards, whichever hint came
    // last.
    for (; bobber.GetFishState() == FishState::Fight; test.Play(kFrame)) FollowHint();
    LetGo();
  }
  // Holds or lets go as the screen says.
  void FollowHint() {
    const bool should = bobber.GetTension()->ShouldHold();
    // Pushes an event when the wish changes, not in each picture. It compares with its own last
    // wish: fingers moved by Push or LetGo don't change isHeld_.
    if (std::exchange(isHeld_, should) != should)
      Push(should ? engine::InputEvent::Kind::FingerDown : engine::InputEvent::Kind::FingerUp);
  }
  Vec2 Button() { return Box::Of(person.Find(kButton))->OnScreen().Center(); }
  void Push(engine::InputEvent::Kind kind) {
    engine::Run::Get<engine::Input>().Push(engine::InputEvent::Finger(kind, 0, Button()));
  }
  void LetGo() { Push(engine::InputEvent::Kind::FingerUp); }
  // Holds on until a fish breaks the line, and for a second more. The bait that is left.
  int BreakLine() {
    HookAFish(kShark);
    StopTeaching();
    const auto hasBroken = [&] {
      // Set again at each look, so that the fight can't slow the fish down in between.
      // StopTeaching has to come before, or the line would hold for the lesson.
      bobber.GetTension()->SetSpeed(1.2f);  // a strong fish
      return bobber.GetFishState() == FishState::Over;
    };
    EXPECT_TRUE(test.PlayUntil(hasBroken, 3));
    for (int i = 0; i < 8; ++i) {
      album.Add(fmt::format("fishing-breaks-{}", i));
      EXPECT_EQ(person.Sees("BubbleNpcTipCommon"), false) << "both ends are still falling";
      test.Frame();
    }
    test.Play(0.6);
    EXPECT_TRUE(person.Sees("BubbleNpcTipCommon"));
    // The finger is still down here; the callers lift it when their test wants it.
    return hub.GetDefaultBaitCnt();
  }
  static int Fish() { return GameManager::PlayerData().GetNewProductNum(StashType::Fish); }
  // They have caught one before: no fish waits for them any more.
  void StopTeaching() { hub.longestFish = {{30906, 100}}; }

 private:
  bool isHeld_ = true;  // since the bite
};

TEST_F(FishingTest, TheAnglersSignEndsSowingAsTheAnglerDoes) {
  const Soil* plot = Soil::GetSoils()[0];
  for (const bool isSign : {true, false}) {
    LookAt(plot->object->Position());
    test.Play(1);
    person.TapAt(OnScreen(*plot->object));
    test.Play(1);
    ASSERT_TRUE(GameManager::UIModule().HasShowMainUiFrameOpen());
    LookAt(places::kAngler);
    test.Play(1.6);  // the finger comes down where it was
    if (isSign)
      EXPECT_TRUE(person.Tap("BubbleGoFish/onClickBtn"));
    else
      person.TapAt(OnScreen(places::kAngler + Vec3(0, 0.9f, 0)));
    ASSERT_TRUE(person.WaitFor(kButton)) << isSign;
    // The first tap had opened the frame for sowing, and it has to be gone whether the sign or the
    // angler himself was tapped.
    EXPECT_FALSE(GameManager::UIModule().HasFrameOpen());
    Tap("GoFishPanel/endFishedButton", 3);
  }
}

TEST_F(FishingTest, ACastBringsABiteAFightAndAFish) {
  const float turned = engine::Run::Get<CameraPerspective>().PitchAndYaw().y;
  album.Add("fishing-1-bubble");
  Open();
  album.Add("fishing-2-place");
  const int bait = hub.GetDefaultBaitCnt(), fish = Fish();
  // A fight may be lost, so there are up to five casts; the first catch ends the loop.
  for (int cast = 0; cast < 5 && Fish() == fish; ++cast) {
    ASSERT_TRUE(person.Tap(kButton));
    ASSERT_TRUE(ComesTo(FishState::Waiting));
    album.Add("fishing-3-waiting");
    // Each cast so far has cost one piece. With 10 at the start, 7 are left during the third,
    // where cast is 2.
    EXPECT_EQ(hub.GetDefaultBaitCnt(), bait - 1 - cast);
    ASSERT_TRUE(ComesTo(FishState::Bite, 12)) << "nobody waits longer for a carp";
    test.Play(0.4);
    album.Add("fishing-4-bite");
    Push(engine::InputEvent::Kind::FingerDown);
    test.Play(0.5);
    ASSERT_NE(bobber.GetFishState(), FishState::Bite);
    album.Add("fishing-5-fight");
    Fight();
    // These taps must neither close the card of the catch nor cast again, as the checks below
    // would then miss the card or count one piece less.
    for (int tap = 0; tap < 3; ++tap) {  // still in the rhythm
      person.Tap(kButton);
      test.Play(0.6);
    }
    test.Play(3.5);
    EXPECT_EQ(hub.GetDefaultBaitCnt(), bait - 1 - cast + (Fish() > fish)) << "a new kind gives one back";
  }
  ASSERT_TRUE(person.Sees("FishDialog"));
  album.Add("fishing-6-fish");
  EXPECT_TRUE(person.Read("FishDialog/fishSize").ends_with(" cm: a new kind! +1 bait"));
  EXPECT_EQ(person.Read("FishDialog/fishKinds"), "Caught kinds: 1 of 12");
  EXPECT_EQ(Fish(), fish + 1);
  EXPECT_EQ(Differences(), "");
  ASSERT_TRUE(person.Tap("FishDialog/confirmBtn"));
  test.Play(0.5);
  EXPECT_NEAR(person.Find(kButton)->LocalScale().x, 1, 0.01f) << "pressed while it called for attention";
  ASSERT_TRUE(person.Tap("GoFishPanel/endFishedButton"));
  test.Play(2);
  EXPECT_FALSE(GoFishPanel::GetGoFishIsActive());
  // The remainder brings the difference into the half circle around 0. From 359.98 to 0.02 degrees
  // it is 0.04 and not nearly a full turn.
  EXPECT_NEAR(std::remainder(engine::Run::Get<CameraPerspective>().PitchAndYaw().y - turned, 360.f), 0, 0.1f);
  EXPECT_TRUE(person.Sees("BubbleGoFish"));
}

TEST_F(FishingTest, AFishThatIsLetPassMakesRoomForTheNextUntilTheBaitIsEaten) {
  Open();
  const int bait = hub.GetDefaultBaitCnt();
  // Three fish on one cast that leave 4, 2 and 0 pieces. The first two can be let pass; the last
  // eats what is left, so after it there is no bite but the end.
  CastFor({{.fish = 30106, .length = 400, .coins = 30, .baitLeft = 4},
           {.fish = 30406, .length = 500, .coins = 50, .baitLeft = 2, .passed = 1},
           {.fish = 30706, .length = 200, .coins = 90, .baitLeft = 0, .passed = 2}});
  ASSERT_TRUE(ComesTo(FishState::Waiting));
  test.Play(3);
  album.Add("fishing-two");
  EXPECT_EQ(bobber.Float()->Parent()->GetAllInChildren<FishShadow>().size(), 2u) << "there is time to look";
  for (const int coins : {30, 50}) {
    ASSERT_TRUE(ComesTo(FishState::Bite, coins == 30 ? 10 : 5));
    test.Play(0.9);
    EXPECT_EQ(person.Read("BubbleFish/coins"), std::to_string(coins));
    EXPECT_EQ(person.Read("BubbleFish/nextCoins"), std::to_string(coins == 30 ? 50 : 90));
    EXPECT_EQ(person.Read("GoFishPanel/water/risk"),
              fmt::format("Risk: 1 in {} will end this cast", coins == 30 ? 8 : 2));
    const Rect said = Box::Of(person.Find("GoFishPanel/hint"))->OnScreen();
    EXPECT_EQ(person.Read("GoFishPanel/hint"), "Hook it, or wait?");
    EXPECT_LE(said.Right(), engine::Run::Get<engine::Canvases>().Window().x) << "its end is cut off";
    album.Add(fmt::format("fishing-touch-{}", coins));
    // In the second round the bite is over before the tap on the water. The tap still counts as
    // letting this fish pass, which the number below shows.
    if (coins == 50) ASSERT_TRUE(ComesTo(FishState::Waiting, 5)) << "it lets go just before the tap";
    ASSERT_TRUE(person.Tap("GoFishPanel/water"));
    EXPECT_EQ(bobber.GetFishState(), FishState::Waiting);
    EXPECT_EQ(hub.hooked.passed, coins == 30 ? 1 : 2);
  }
  ASSERT_TRUE(ComesTo(FishState::Over, 5));
  test.Play(0.3);
  album.Add("fishing-eaten");
  EXPECT_EQ(person.Read("BubbleNpcTipCommon/label"), "It ate the bait off the hook!");
  EXPECT_FALSE(hub.isBaited);
  // However many fish have touched it, a cast costs one piece.
  EXPECT_EQ(hub.GetDefaultBaitCnt(), bait - 1);
}

TEST_F(FishingTest, ABiteEndsAfterSomeSecondsAndTheSameFishComesBack) {
  StopTeaching();
  Open();
  CastFor({{.fish = 30106, .length = 400, .coins = 30, .baitLeft = 2},
           {.fish = 30406, .length = 500, .coins = 50, .baitLeft = 1, .passed = 1},
           {.fish = 30706, .passed = 2}});
  // The first fish leaves 2 pieces, so the water can be tapped and the next one comes. The second
  // leaves 1, so there is nothing to wait for and the water is not offered. Both are left alone
  // once and must then bite again as the same fish.
  for (const bool canWait : {true, false}) {
    for (const bool again : {false, true}) {
      ASSERT_TRUE(ComesTo(FishState::Bite, 12));
      test.Play(0.5);
      EXPECT_EQ(hub.hooked.fish, canWait ? 30106 : 30406) << again;
      EXPECT_EQ(person.Sees("GoFishPanel/water"), canWait);
      // Leaves the loop during the second bite, so that the tap below is made while the fish is
      // still on.
      if (canWait && again) break;
      // With the half second already played, a bite lasts more than about 2.8 seconds and at most
      // about 5.1.
      EXPECT_FALSE(ComesTo(FishState::Waiting, 2.3)) << "there is time to choose";
      ASSERT_TRUE(ComesTo(FishState::Waiting, 2.3));
    }
    if (canWait) ASSERT_TRUE(person.Tap("GoFishPanel/water"));
  }
  ASSERT_TRUE(ComesTo(FishState::Bite, 6));
  test.Play(0.5);
  album.Add("fishing-last-piece");  // nobody could be hooked after this one
}

TEST_F(FishingTest, TheAnglersSignCallsNobodyWhoHasNoBait) {
  for (const int bait : {0, 1}) {
    // Hands the client a message as if the server had sent it. First the sign has to vanish, then
    // it has to come back with a single piece.
    hub.GetBaitInfo(ws::BaitInfo({.bait = bait, .maxbait = 20, .countdowntime = 600}));
    test.Play(0.5);
    EXPECT_EQ(person.Sees("BubbleGoFish"), bait > 0);
  }
}

TEST_F(FishingTest, WithoutBaitTheButtonSaysSoAndStaysTheRod) {
  Open();
  const std::string rod = GoFishPanel::Get()->goFishedButton->sprite;
  // Emptied on the client alone, so the tap below shows what the panel does by itself.
  hub.baitDic[CollectModule::kBaitItemId] = 0;
  test.Play(0.5);
  album.Add("fishing-no-bait");
  EXPECT_EQ(person.Read("GoFishPanel/hint"), "No bait left.");
  EXPECT_EQ(person.Read("GoFishPanel/news"), "Tomorrow is butterflyfish day!")
      << "something to save bait for";
  ASSERT_TRUE(person.Tap(kButton));
  test.Play(0.5);
  EXPECT_EQ(GoFishPanel::Get()->goFishedButton->sprite, rod);
  EXPECT_TRUE(GoFishPanel::GetGoFishIsActive());
}

TEST_F(FishingTest, TheFirstFishWaitsForThePlayerToReadWhatMatters) {
  const std::string_view kLesson = "GoFishPanel/lesson/lessonText";
  Open();
  EXPECT_EQ(person.Read(kLesson), "Tap the rod to cast. Each cast takes one bait.");
  album.Add("fishing-lesson-1");
  ASSERT_TRUE(person.Tap(kButton));
  ASSERT_TRUE(ComesTo(FishState::Waiting));
  EXPECT_EQ(person.Read(kLesson), "Hold the rod to draw the float nearer: that makes the fight shorter.");
  test.Play(20);  // it bites more than once
  ASSERT_TRUE(ComesTo(FishState::Bite, 12));
  EXPECT_EQ(person.Read(kLesson), "It eats your bait! Hold the rod to hook it, or wait for a rarer one.");
  album.Add("fishing-lesson-2");
  Push(engine::InputEvent::Kind::FingerDown);
  // Twenty seconds of holding would break the line of somebody who has caught a fish before. Here
  // the fight has to wait until the player lets go, and likewise below until they hold again.
  test.Play(20);
  EXPECT_EQ(person.Read(kLesson), "Hold to pull it in. Let go before the line breaks!");
  EXPECT_EQ(person.Read("GoFishPanel/hint"), "Let go!");
  album.Add("fishing-lesson-3");
  LetGo();
  test.Play(20);
  EXPECT_EQ(person.Read("GoFishPanel/hint"), "Hold!");
  // The finger goes down again before Fight, which starts from a held button.
  Push(engine::InputEvent::Kind::FingerDown);
  Fight();
  ASSERT_TRUE(person.WaitFor("FishDialog")) << "whoever does as they are told catches it";
  test.Play(1);
  ASSERT_TRUE(person.Tap("FishDialog/confirmBtn"));
  test.Play(4);
  ASSERT_TRUE(ComesTo(FishState::Ready, 5) || bobber.GetFishState() == FishState::Over);
  EXPECT_FALSE(person.Sees(kLesson));
}

TEST_F(FishingTest, AllThatIsSeenOfAFightSaysEitherHoldOrLetGo) {
  StopTeaching();
  ASSERT_NO_FATAL_FAILURE(HookAFish(kShark));
  std::set<std::vector<std::string>> signs;
  for (int i = 0; i < 120 && bobber.GetFishState() == FishState::Fight; ++i) {
    FollowHint();
    test.Play(kFrame);
    // The last picture may already show the end of the fight, whose hint is neither of the two.
    if (bobber.GetFishState() != FishState::Fight) break;
    const auto& button = *GoFishPanel::Get()->goFishedButton;
    // Hint, bubble, colour and picture of the button are kept together as one entry. If one of
    // them changed a picture later than the others, the mixture would be a third entry and fail
    // the comparison below.
    if (signs
            .insert({person.Read("GoFishPanel/hint"), person.Read("BubbleFishTension/slider"), button.skin,
                     button.sprite})
            .second)
      album.Add(fmt::format("fishing-sign-{}", signs.size()));
  }
  EXPECT_EQ(signs, (std::set<std::vector<std::string>>{{"Hold!", "Hold!", "round/green", "fishing_rod"},
                                                       {"Let go!", "Let go!", "round/coral", "hand_open"}}));
}

TEST_F(FishingTest, AFishComesNearWaitsAndThenBites) {
  Open();
  for (int i = 0; i < 3; ++i) {
    ASSERT_TRUE(person.Tap(kButton));
    ASSERT_TRUE(ComesTo(FishState::Landing));
    const double cast = test.clock.Time();
    ASSERT_TRUE(ComesTo(FishState::Waiting));
    EXPECT_NEAR(test.clock.Time() - cast, 3.5, 0.2);
    ASSERT_TRUE(ComesTo(FishState::Bite));
    EXPECT_NEAR(test.clock.Time() - cast, 8, 0.6);
    // Ends the cast without answering the bite, so the next round starts from a rod that is ready.
    bobber.BobberReset(FishState::Ready, 0);
    test.Play(2);
  }
}

TEST_F(FishingTest, WhoHoldsTheButtonHooksTheFishAtItsFirstTouch) {
  Open();
  ASSERT_TRUE(person.Tap(kButton));
  ASSERT_TRUE(ComesTo(FishState::Landing));
  test.Play(0.4);
  Push(engine::InputEvent::Kind::FingerDown);  // too early, and still held when the float comes down
  ASSERT_TRUE(ComesTo(FishState::Waiting));
  EXPECT_TRUE(ComesTo(FishState::Fight, 6));
  LetGo();
}

TEST_F(FishingTest, WhoDrawsTheFloatNearerAsTheHintSaysBeginsTheFightNearer) {
  Open();
  float distances[2];
  for (const bool draws : {false, true}) {
    ASSERT_TRUE(person.Tap(kButton));
    ASSERT_TRUE(ComesTo(FishState::Waiting));
    EXPECT_EQ(person.Read("GoFishPanel/hint"), "Hold to draw it nearer");
    if (draws) {
      Push(engine::InputEvent::Kind::FingerDown);
      // Holds until the hint turns, as holding too long would pull the float in and end the cast.
      ASSERT_TRUE(test.PlayUntil([&] { return person.Read("GoFishPanel/hint") == "Let go!"; }, 3));
      album.Add("fishing-drawn-near");
      test.Play(0.4);  // a hand is slow
      LetGo();
    }
    ASSERT_TRUE(ComesTo(FishState::Bite, 6)) << "the line is still out";
    distances[draws] = glm::distance(bobber.Fish()->Position(), places::kAngler);
    bobber.BobberReset(FishState::Ready, 0);
    test.Play(2);
  }
  EXPECT_LT(distances[true], distances[false] - 1);
}

TEST_F(FishingTest, AShadowTellsWhatKindIsComing) {
  Open();
  // Holds pointers, so two kinds count as one shape when they share a mesh.
  std::set<std::shared_ptr<engine::Mesh>> shapes;
  for (const FishInfo& fish : engine::Run::Get<server::Content>().gamePlay.fishShowConfig.fishInfo) {
    ASSERT_TRUE(person.Tap(kButton));
    ASSERT_TRUE(ComesTo(FishState::Landing));
    // Exchanged while the float is still coming down, before the shadow is looked at in Waiting.
    hub.hooked = {.fish = fish.fishId, .length = 10 * fish.fishLength};
    ASSERT_TRUE(ComesTo(FishState::Waiting));
    test.Play(0.6);
    album.Add(fmt::format("fishing-shadow-{}", fish.fishId));
    shapes.insert(bobber.Fish()->GetInChildren<engine::Drawable>()->GetMesh());
    bobber.BobberReset(FishState::Ready, 0);
    test.Play(2);
  }
  EXPECT_GE(shapes.size(), 7u);
}

TEST_F(FishingTest, TheFishStoreIsABookOfAllKinds) {
  Open();
  // Calls the hub directly for the cast and the catch, so neither the float nor a fight can decide
  // whether there is a fish.
  hub.StartFishing();
  test.Play(1);
  // Copied now, as they are needed after the card has closed.
  const int fish = hub.hooked.fish, length = hub.hooked.length;
  ASSERT_NE(fish, 0);
  hub.GoFishing();
  ASSERT_TRUE(person.WaitFor("FishDialog"));
  test.Play(1);
  ASSERT_TRUE(person.Tap("FishDialog/confirmBtn"));
  test.Play(3);
  ASSERT_TRUE(person.Tap("GoFishPanel/stashButton"));
  test.Play(1);
  album.Add("fishing-book");
  const auto* window = GameManager::UIModule().FindDialog<StashDialog>();
  ASSERT_EQ(window->grid->Count(), 12);
  int ofToday = 0;
  for (int i = 0; i < 12; ++i) {
    const StashItem& cell = *window->grid[i];
    ofToday += cell.day->text.Str() == "Today";
    const bool isCaught = cell.ItemId() == fish;
    EXPECT_EQ(cell.keeping->CurrentStateName(), isCaught ? "Caught" : "Missing") << cell.ItemId();
    // Lengths are kept in tenths of a centimetre: 523 is shown as 52.3 cm.
    if (isCaught) EXPECT_EQ(cell.time->text.Str(), fmt::format("{:.1f} cm", float(length) / 10));
  }
  EXPECT_EQ(ofToday, 1);
}

TEST_F(FishingTest, AFishIsSeenOnTheLineAllTheWayToTheAngler) {
  ASSERT_NO_FATAL_FAILURE(HookAFish());
  const auto left = [&] { return glm::distance(bobber.LineEnd()->Position(), places::kAngler); };
  EXPECT_GT(left(), 8);
  float beforeCatch = 0;
  double sinceCatch = 0;
  std::string leaping;
  while (!person.Sees("FishDialog") && sinceCatch < 2) {
    const Vec3 before = bobber.LineEnd()->Position();
    if (bobber.GetFishState() == FishState::Fight) {
      beforeCatch = left();
      FollowHint();
    } else {
      // In the first picture after the fight the name of the model is noted. The card and the
      // flight to the store must show the same fish.
      if (sinceCatch == 0) leaping = bobber.LineEnd()->GetInChildren<ModelView>()->Model();
      sinceCatch += kFrame;
    }
    test.Play(kFrame);
    ASSERT_LT(glm::distance(before, bobber.LineEnd()->Position()), 2) << "it was elsewhere at once";
    // The time is a sum of fractions, so it is compared within half a picture. That is met once,
    // in the fourth picture after the fight.
    if (std::abs(sinceCatch - 0.2) < kFrame / 2) album.Add("fishing-leap");
  }
  EXPECT_LT(beforeCatch, 4.5f) << "off the beach";
  EXPECT_LT(left(), 1.2f);
  EXPECT_LT(sinceCatch, 1) << "then the card opens";
  EXPECT_EQ(GameManager::UIModule().FindDialog<FishDialog>()->icon->sprite, leaping);
  const Ref<Object> fish = bobber.LineEnd();
  EXPECT_TRUE(fish->Active()) << "he holds it until the card takes it";
  test.Play(0.2);
  album.Add("fishing-card");
  EXPECT_FALSE(fish->Active());

  test.Play(0.5);
  ASSERT_TRUE(person.Tap("FishDialog/confirmBtn"));
  Vec2 landed(0);
  const auto flies = [&] {
    for (const auto* gain : ClearWay::Sky().GetAllInChildren<ResourceFlightNode>())
      if (gain->icon->sprite == leaping) return landed = Box::Of(gain->object)->OnScreen().Center(), true;
    return false;
  };
  ASSERT_TRUE(test.PlayUntil(flies));
  while (flies()) test.Frame();
  EXPECT_TRUE(Box::Of(person.Find("GoFishPanel/stashButton"))->OnScreen().Contains(landed))
      << "in the fish store";
}

TEST_F(FishingTest, TheCardOfACatchClosesBeforeTheNextCast) {
  ASSERT_NO_FATAL_FAILURE(HookAFish());
  Fight();
  ASSERT_TRUE(person.WaitFor("FishDialog"));
  person.TapAt(Button());
  test.Play(0.3);
  ASSERT_TRUE(person.Sees("FishDialog")) << "a press that was still for the fight";
  test.Play(2);
  person.TapAt(Button());
  test.Play(0.5);
  EXPECT_FALSE(person.Sees("FishDialog"));
  // The tap that closes the card must not cast as well; that takes another one.
  EXPECT_EQ(bobber.GetFishState(), FishState::Over);
  test.Play(1);
  person.TapAt(Button());
  test.Play(0.3);
  EXPECT_EQ(bobber.GetFishState(), FishState::Casting);
}

TEST_F(FishingTest, ACardThatComesAfterTheNextCastTellsOfItsOwnFish) {
  ASSERT_NO_FATAL_FAILURE(HookAFish());
  // Like Fight, but without its last LetGo, because the delay has to be set before the finger goes
  // up.
  for (; bobber.GetFishState() == FishState::Fight; test.Play(kFrame)) FollowHint();
  test.web.faults.delay = 3;
  LetGo();
  for (int tap = 0; tap < 6 && bobber.GetFishState() != FishState::Casting; ++tap) {
    test.Play(0.5);
    person.TapAt(Button());
  }
  ASSERT_EQ(bobber.GetFishState(), FishState::Casting);
  ASSERT_TRUE(person.WaitFor("FishDialog", 10));
  // The new cast has already begun when the late answer comes. A card that read its length from
  // the present hook could show 0.0.
  EXPECT_FALSE(person.Read("FishDialog/fishSize").starts_with("0.0"));
}

// Else the line tightens faster than the fish comes, and a fight lasts for minutes.
TEST_F(FishingTest, AFishIsAsFastInLateFrames) {
  Open();
  ASSERT_TRUE(person.Tap(kButton));
  ASSERT_TRUE(ComesTo(FishState::Waiting));
  for (const double frame : {0.05, 0.2}) {
    const Vec3 before = bobber.Fish()->Position();
    bobber.Fish()->Get<FishShadow>()->PerformFishBehavior(0, 1);
    // Stops short of 1 so that rounding can't add a step: it makes 20 steps of 0.05 or 5 of 0.2, a
    // whole second either way. At a speed of 1 the fish must then have swum 1.
    for (double time = 0; time < 0.99; time += frame) engine::Run::Get<engine::Engine>().Step(frame);
    EXPECT_NEAR(glm::distance(before, bobber.Fish()->Position()), 1, 0.05f) << frame;
  }
}

TEST_F(FishingTest, AnglerAndPierOpenTheFishingPlaceAsTheirSignDoes) {
  const Vec3 along = glm::normalize(places::kFishingPier - places::kAngler);
  for (const Vec3 place : {places::kAngler + Vec3(0, 1, 0), places::kFishingPier + 0.55f * along}) {
    person.TapAt(OnScreen(place));
    ASSERT_TRUE(person.WaitFor(kButton));
    test.Play(1);
    ASSERT_TRUE(person.Tap("GoFishPanel/endFishedButton"));
    test.Play(2);
  }
}

TEST_F(FishingTest, EveryHintFitsOverTheButton) {
  Open();
  Text* hint = GoFishPanel::Get()->hint.Get();
  for (const char* language : {"zh", "en"}) {
    LanguageManager::SelectLang(language);
    for (const auto& [key, text] : LanguageManager::LanguageDic()) {
      if (!key.starts_with("fish_hint_")) continue;
      // The button's look goes with the hint, so each text is measured in the state in which it is
      // shown.
      GoFishPanel::Get()->look->SetCurrentState(key == "fish_hint_release" ? "LetGo"
                                                : key == "fish_hint_hold"  ? "Hold"
                                                                           : "Idle");
      hint->Set(LanguageHelper::Text(key));
      EXPECT_EQ(hint->Layout().VisibleBytes(), text.size()) << text;
      const Box* box = Box::Of(hint->object);
      // The text is centred in its box, so its right end lies half its own width from the centre.
      // With 300 of 400 used the share is 0.75; a box 200 wide on the screen around 600 then ends
      // its text at 675, which has to be inside the panel.
      const float share = hint->Layout().Size().x / box->Size().x;
      EXPECT_LT(box->OnScreen().Center().x + share * box->OnScreen().Size().x / 2,
                Box::Of(GoFishPanel::Get()->object)->OnScreen().Right())
          << text;
    }
  }
}

TEST_F(FishingTest, WhoHoldsOnAfterTheLineBrokeLosesNoOtherBaitAndReadsWhy) {
  const int bait = BreakLine();
  EXPECT_EQ(person.Read("GoFishPanel/hint"), "Too tight!");
  album.Add("fishing-lost");
  // The finger is still down from the fight. Neither holding on nor lifting it may cast again, or
  // the bait below would be one less.
  test.Play(2);
  LetGo();
  test.Play(2);
  EXPECT_EQ(hub.GetDefaultBaitCnt(), bait);
  EXPECT_EQ(person.Read("GoFishPanel/hint"), "Tap to cast");
}

TEST_F(FishingTest, ASlackLineAloneLosesNoFish) {
  constexpr int kSardine = 30006;  // too weak to swim out soon
  StopTeaching();
  ASSERT_NO_FATAL_FAILURE(HookAFish({.fish = kSardine, .length = 150, .baitLeft = 1}));
  // A fifth of the way from the landing point to the angler, so that the distance can't be what
  // ends this fight.
  bobber.Fish()->SetPosition(glm::mix(bobber.LandingPoint(), places::kAngler, 0.2f));
  LetGo();
  EXPECT_FALSE(ComesTo(FishState::Over, 6));
  EXPECT_EQ(bobber.Strain(), 0);
}

TEST_F(FishingTest, AFishThatIsFarOutTearsTheLineAlsoWhenItIsLetGo) {
  StopTeaching();
  ASSERT_NO_FATAL_FAILURE(HookAFish());
  LetGo();
  const auto hasTorn = [&] {
    // Twice as far from the angler as the landing point, in the same direction. It is put there at
    // each look, since the fish moves on during the fight.
    bobber.Fish()->SetPosition(2.f * bobber.LandingPoint() - places::kAngler);
    if (bobber.GetFishState() == FishState::Fight && bobber.Strain() > 0.5f)
      EXPECT_EQ(person.Read("GoFishPanel/hint"), "Hold!");
    return bobber.GetFishState() == FishState::Over;
  };
  ASSERT_TRUE(test.PlayUntil(hasTorn, 30));
  EXPECT_EQ(person.Read("GoFishPanel/hint"), "Too far out!");
}

TEST_F(FishingTest, AfterTheLineBrokeTheNextTapCastsAgain) {
  const int bait = BreakLine();
  LetGo();
  test.Frame();
  person.TapAt(Button());
  EXPECT_EQ(bobber.GetFishState(), FishState::Casting);
  test.Play(0.3);
  EXPECT_EQ(hub.GetDefaultBaitCnt(), bait - 1);
  EXPECT_EQ(person.Read("GoFishPanel/hint"), "Wait for a bite");
}

TEST_F(FishingTest, WhoCastsAgainAtOnceAfterTheLineBrokeGetsABite) {
  StopTeaching();
  HookAFish(kShark);
  bobber.GetTension()->SetSpeed(1.2f);
  ASSERT_TRUE(ComesTo(FishState::Over, 3));
  LetGo();
  // Right after the break the bobber rests for a while, and this test casts as soon as that is
  // over.
  ASSERT_TRUE(test.PlayUntil([&] { return !bobber.IsResting(); }, 4));
  ASSERT_TRUE(person.Tap(kButton));
  EXPECT_TRUE(ComesTo(FishState::Bite, 12));
}

TEST_F(FishingTest, TheAnglersSignGoesBeforeOthersThatAreCloseBy) {
  Object* before = Object::Create("before", nullptr);
  before->SetPosition(places::kAngler - Vec3(0, 0.5f, 0));
  GameManager::BubbleModule().Create<BubbleGameroom>(*before);
  test.Play(1);
  EXPECT_TRUE(person.Tap("BubbleGoFish/onClickBtn"));
  EXPECT_TRUE(person.WaitFor(kButton));
}

TEST_F(FishingTest, AFloatThatIsPulledInTooFarEndsTheCastAndKeepsItsBait) {
  Open();
  const int bait = hub.GetDefaultBaitCnt();
  ASSERT_TRUE(person.Tap(kButton));
  ASSERT_TRUE(ComesTo(FishState::Waiting));
  bobber.Fish()->Get<FishShadow>()->Hide();  // nothing bites meanwhile
  EXPECT_TRUE(person.Hold(kButton, 3.5));
  EXPECT_EQ(bobber.GetFishState(), FishState::Over) << "a bite so near would be won at once";
  EXPECT_EQ(person.Read("GoFishPanel/hint"), "Tap to cast");
  ASSERT_TRUE(person.Hold(kButton, 1));
  EXPECT_EQ(bobber.GetFishState(), FishState::Casting);
  test.Play(1);
  // One piece for two casts: the first was pulled in without a bite and gave its bait back.
  EXPECT_EQ(hub.GetDefaultBaitCnt(), bait - 1);
}

TEST_F(FishingTest, ACastThatIsCalledOffKeepsItsBait) {
  Open();
  const int bait = hub.GetDefaultBaitCnt(), fish = Fish();
  for (int cast = 0; cast < 3; ++cast) {
    ASSERT_TRUE(person.Tap(kButton));
    ASSERT_TRUE(ComesTo(FishState::Landing));
    test.Play(0.3);
    ASSERT_TRUE(person.Tap(kButton)) << "an impatient tap";
    EXPECT_EQ(person.Read("BubbleNpcTipCommon/label"), "Too early! Wait for a bite.");
    ASSERT_TRUE(ComesTo(FishState::Ready));
    test.Play(0.5);
  }
  ASSERT_TRUE(person.Hold(kButton, 1)) << "a slow one";
  test.Play(3);
  // Three casts were called off and one is still out, so one piece is gone.
  EXPECT_EQ(hub.GetDefaultBaitCnt(), bait - 1);
  // Catches the fish of the cast that is still out. The server must accept it although others were
  // called off before.
  hub.GoFishing();
  EXPECT_TRUE(test.PlayUntil([&] { return Fish() == fish + 1; }, 5)) << "the server knows of that cast";
  test.Play(1);
  GameManager::UIModule().CloseAllDialogs();
  test.Play(1);
  ASSERT_TRUE(person.Tap(kButton));
  test.Play(0.5);
  // Two casts are paid by now, the caught one and this one, and the new kind returned a piece.
  EXPECT_EQ(hub.GetDefaultBaitCnt(), bait - 2 + 1) << "a new kind gave one back";
}

TEST_F(FishingTest, TheBackKeyLetsNoFishGo) {
  Open();
  ASSERT_TRUE(person.Tap(kButton));
  ASSERT_TRUE(ComesTo(FishState::Waiting) && ComesTo(FishState::Bite, 12));
  // The key must do nothing during a bite or a fight; the button on the panel, in contrast, ends
  // even a fight.
  person.PressBack();
  ASSERT_EQ(bobber.GetFishState(), FishState::Bite);
  Push(engine::InputEvent::Kind::FingerDown);
  ASSERT_TRUE(ComesTo(FishState::Fight, 1));
  person.PressBack();
  ASSERT_EQ(bobber.GetFishState(), FishState::Fight);
  LetGo();
  ASSERT_TRUE(person.Tap("GoFishPanel/endFishedButton"));
  test.Play(3);
  Open();
  test.Play(1);  // until the key can't be meant for a window any more
  person.PressBack();
  test.Play(1);
  EXPECT_FALSE(GoFishPanel::GetGoFishIsActive()) << "without a fish it leads back";
}

TEST_F(FishingTest, WhoGoesAwayBeforeABiteSeesThatTheBaitIsStillThere) {
  Open();
  const std::string bait = person.Read("GoFishPanel/baitCount");
  ASSERT_TRUE(person.Tap(kButton));
  ASSERT_TRUE(ComesTo(FishState::Waiting));
  EXPECT_NE(person.Read("GoFishPanel/baitCount"), bait);
  ASSERT_TRUE(person.Tap("GoFishPanel/endFishedButton"));
  test.Play(3);
  Open();
  EXPECT_EQ(person.Read("GoFishPanel/baitCount"), bait);
}

TEST_F(FishingTest, WhoComesBackAfterALongTimeFindsTheIslandAndCanFishAgain) {
  Open();
  engine::Run::Get<engine::World>().Pause(true);
  // The clock runs on for 400 seconds while the world stands still, as when the game lies in the
  // background.
  test.clock.Sleep(400);
  engine::Run::Get<engine::World>().Pause(false);
  ASSERT_TRUE(test.PlayToHome());
  EXPECT_FALSE(GoFishPanel::GetGoFishIsActive());
  Open();
}

TEST_F(FishingTest, ANewSignInEndsAFight) {
  ASSERT_NO_FATAL_FAILURE(HookAFish());
  LetGo();
  test.game.ReShowSplash();
  ASSERT_TRUE(test.PlayToHome());
  LookAt(places::kAngler);
  test.Play(1);
  Open();
}

TEST_F(FishingTest, NothingIsPaidForACastThatCantBring) {
  Open();
  const int bait = hub.GetDefaultBaitCnt();

  test.server.game.refused["gameplay.start"] = 317;
  ASSERT_TRUE(person.Tap(kButton));
  EXPECT_TRUE(ComesTo(FishState::Ready, 2)) << "the server has refused it";
  // Has to be cleared before the second half, where the full store and not a refusal must stop the
  // cast.
  test.server.game.refused.clear();
  test.Play(1);
  EXPECT_EQ(hub.GetDefaultBaitCnt(), bait);

  server::Player& player = ServerPlayer();
  // Fills the store on the server; the second played below lets the client hear of it before the
  // tap.
  test.server.realm.Do([&] { server::GiveItems(player, {{30006, 50}}); });
  test.Play(1);
  ASSERT_TRUE(person.Tap(kButton));
  test.Play(0.5);
  EXPECT_EQ(person.Read("TipManager/textDescrip"), "The fish store is full");
  EXPECT_EQ(bobber.GetFishState(), FishState::Ready);
  EXPECT_EQ(hub.GetDefaultBaitCnt(), bait);
}

TEST_F(FishingTest, AFishThatWasCaughtWhileTheConnectionBrokeComesOnce) {
  for (const bool isNoticed : {true, false}) {
    SCOPED_TRACE(isNoticed);
    const int fish = Fish();
    if (!GoFishPanel::GetGoFishIsActive()) Open();
    ASSERT_TRUE(ComesTo(FishState::Ready));
    ASSERT_TRUE(person.Tap(kButton));
    test.Play(3);
    hub.GoFishing();
    test.Play(0.3);
    // In the second round the line is dead for two seconds before it is cut, so the catch may be
    // on its way when the connection ends.
    if (!isNoticed) {
      test.web.faults.deaf = true;
      test.Play(2);
      test.web.faults = {};
    }
    test.web.Cut();
    ASSERT_TRUE(person.WaitFor("ReConnectDialog"));
    ASSERT_TRUE(person.Tap("ReConnectDialog/confirmButton"));
    ASSERT_TRUE(test.PlayUntil([&] { return Fish() == fish + 1; }));
    // Time for a second copy of the fish to arrive, which the count after it would show.
    test.Play(5);
    EXPECT_EQ(Fish(), fish + 1);
    EXPECT_EQ(Differences(), "");
    if (person.Sees("FishDialog")) person.Tap("FishDialog/confirmBtn");
    // The next round begins by waiting for Ready, so the bobber is put there whether or not a card
    // came.
    bobber.SetFishState(FishState::Ready);
    test.Play(1);
  }
}

}  // namespace
}  // namespace game
