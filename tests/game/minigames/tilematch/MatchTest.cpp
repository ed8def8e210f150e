// The tile-match game as a player meets it: from the lobby through a few levels and back, with real taps
// against the server.

#include "engine/scene/World.h"
#include "engine/ui/Box.h"
#include "game/minigames/hub/CollectModule.h"
#include "game/minigames/hub/HuaRongDaoDialog.h"
#include "game/minigames/tilematch/rules/MatchSolver.h"
#include "game/minigames/tilematch/rules/SpecialLevelSystem.h"
#include "game/minigames/tilematch/shell/GameLauncher.h"
#include "game/minigames/tilematch/ui/MainDialog.h"
#include "game/minigames/tilematch/ui/PropDialogs.h"
#include "game/minigames/tilematch/ui/ResultDialogs.h"
#include "game/player/NewPlayerData.h"
#include "game/rules/ItemIds.h"
#include "game/ui/Words.h"
#include "server/features/Items.h"
#include "server/features/PlayData.h"
#include "tests/TempFolder.h"
#include "tests/game/scene/Farm.h"

namespace game::AnimalMatch {
namespace {

// A whole game with its own server, played by taps on the screen. Expected moves are worked out by
// the solver on the match that is running, so helpers such as Match, PlaceOf and TapTile may be
// used only between Enter and the return to the island.
class MatchTest : public testing::Test, protected Farm {
 protected:
  MatchTest() : Farm(Level{12}) {}
  MatchTest(const std::string& folder, double time) : Farm(folder, time) {}
  void SetUp() override { ASSERT_TRUE(test.PlayToHome()); }

  void ReachLevel(int level) {
    // The level is set at the server first and then fetched, since the client would otherwise go
    // on with the one it knows. Entering before the answer has come would open the old level.
    test.server.realm.Do([&] { server::SetPlayValue(ServerPlayer(), 2, "1", std::to_string(level)); });
    GameManager::CollectModule().SendGetMatchData();
    test.Play(0.5);
  }
  void Enter() {
    HuaRongDaoDialog::ShowDialog(GameModuleId::Match);
    GameManager::CollectModule().EnterMatchGame();
    // The launcher can exist before its dialog is seen, so both are waited for. The three seconds
    // after that let the opening finish, until tiles take taps.
    ASSERT_TRUE(person.WaitUntil([this] { return GameLauncher::Get() && person.Sees("MainDialog"); }));
    test.Play(3);
  }
  // The places whose animals are to be taken one after the other, until the level is won.
  std::vector<int> EnterAndSolve(int level) {
    ReachLevel(level);
    Enter();
    // The words have to go before the solver looks, since animals they hold back wouldn't be among
    // its moves. If it finds no way to win, value() throws and the test fails.
    if (person.Sees("MainDialog/goOn")) person.Tap("MainDialog/mask");
    test.Play(1);
    return MatchSolver::Solve(Match()).value();
  }
  // The running match itself, not a copy: it changes with each tap. Whoever wants to try moves has
  // to copy it into a BattleManager first.
  static const BattleManager& Match() { return GameLauncher::Get()->Battle().Match(); }

  static Vec2 PlaceOf(int holder) {
    GameLauncher* game = GameLauncher::Get();
    // Aims a little above the tile, at the animal that stands on it.
    return Vec2(game->MatchCamera().ToWindow(game->Battle().Board().WorldPlaceOf(holder) + Vec3(0, 0.6f, 0)));
  }
  static const Object* SeenAt(Vec2 point) {
    const Ray ray = GameLauncher::Get()->MatchCamera().RayThrough(point);
    // Sorted by distance, so the first entry is the one nearest to the camera. A negative distance
    // means that the ray misses the part.
    std::map<float, const Object*> seen;
    GameLauncher::Get()->object->ForEach<Drawable>([&](const Drawable* part) {
      if (const float distance = part->DistanceAlong(ray); distance >= 0) seen[distance] = part->object;
      return true;
    });
    return seen.empty() ? nullptr : seen.begin()->second;
  }
  // The animal standing on the tile counts as part of the tile, as it hangs below the same object.
  static bool IsSeenAt(const PlaceHolderView& tile, Vec2 point) {
    const Object* seen = SeenAt(point);
    return seen && seen->IsChildOf(tile.object);
  }
  void TapTile(int holder) { person.TapAt(PlaceOf(holder)); }
  // Those first whose kinds the row has least of.
  static std::vector<int> SortedMoves() {
    std::vector<int> moves = MatchSolver::Moves(Match());
    // Moves gives only stacks that can be tapped, so each has a top piece. Taking a kind of which
    // the row has none or one can't complete a three, and those kinds come first.
    std::ranges::sort(moves, {}, [](int holder) {
      const int id = Match().boardController.holders[holder].GetTopChess()->chessData.id;
      return std::ranges::count_if(Match().stagingAreaController.animalsPlaceHolderList,
                                   [id](const ChessControl& piece) { return piece.chessData.id == id; });
    });
    return moves;
  }
  // Taps pieces so that nothing vanishes.
  void TapSome(int pieces) {
    for (int i = 0; i < pieces; ++i) {
      // Asked anew for each piece, because the tap before has changed both the row and what can be
      // reached.
      TapTile(SortedMoves().front());
      test.Play(0.8);
    }
  }
  // Taps anybody, until the match is so.
  void TapUntil(const std::function<bool(const BattleManager&)>& isSo) {
    // The fixed seed makes the search find the same taps in each run.
    std::minstd_rand dice(1);
    std::vector<int> taps;
    // The search runs on a copy, and nothing is tapped until a whole way has been found. When the
    // moves run out it starts over from the real match. A state that can't be reached would keep
    // it here for good.
    for (BattleManager ahead = Match(); !isSo(ahead);) {
      const std::vector<int> moves = MatchSolver::Moves(ahead);
      if (moves.empty()) {  // won, or one too many
        ahead = Match();
        taps.clear();
        continue;
      }
      taps.push_back(moves[dice() / 8 % moves.size()]);
      MatchSolver::Play(ahead, taps.back());
    }
    for (const int holder : taps) {
      TapTile(holder);
      test.Play(0.9);
    }
  }
  // Makes the solver's moves.
  void Win() {
    const std::optional<std::vector<int>> taps = MatchSolver::Solve(Match());
    ASSERT_TRUE(taps);
    for (int holder : *taps) {
      // A tap is counted at once, even while the animal is still on its way, so a tap that met
      // something else shows before any time is played.
      const int before = Match().clickNum;
      TapTile(holder);
      ASSERT_EQ(Match().clickNum, before + 1) << "the tap on " << holder << " met something else";
      // A key opens a wall and rows move up, which takes longer than an animal's way to the row.
      // The next tap would otherwise aim at a board in motion.
      test.Play(Match().keyTaken ? 2.5 : 0.9);
    }
    ASSERT_TRUE(test.PlayUntil([] { return CurrentStatus().IsUIOpen<VictoryDialog>(); }));
    EXPECT_FALSE(GameLauncher::Get()->object->GetInChildren<AnimalModelView>()) << "somebody isn't home yet";
    // Four frames of 0.4 seconds each, as on a slow device: the dialog has to get over them.
    for (int slow = 0; slow < 4; ++slow) engine::Run::Get<engine::Engine>().Step(0.4);
    test.Play(3);  // by now the animals cheer
  }
};

TEST_F(MatchTest, TheFirstLevelsTeachAndTheStarsStay) {
  HuaRongDaoDialog::ShowDialog(GameModuleId::Match);
  test.Play(1);
  ASSERT_TRUE(person.Tap("HuaRongDaoDialog/btn_level"));
  ASSERT_TRUE(person.WaitFor("MainDialog"));
  test.Play(3);
  EXPECT_EQ(person.Read("MainDialog/levelNum"), "Level 1");
  EXPECT_TRUE(person.Sees("MainDialog/tipText"));
  album.Add("match_level_1");
  // The way out is tried and then not taken, so the first level can also be paused and resumed
  // before it is won.
  ASSERT_TRUE(person.Tap("MainDialog/homeBtn")) << "no way out";
  ASSERT_TRUE(person.WaitFor("PauseDialog/resumeBtn"));
  ASSERT_TRUE(person.Tap("PauseDialog/resumeBtn"));
  test.Play(1);
  Win();
  album.Add("match_victory");
  // Measured after Win has played its last three seconds, by which time the star has come to rest
  // on its place and has the same size.
  const Rect star = Box::Of(person.Find("VictoryDialog/star"))->OnScreen(),
             place = Box::Of(person.Find("VictoryDialog/starPlace"))->OnScreen();
  EXPECT_LT(glm::distance(star.Center(), place.Center()), 2) << "it hasn't joined its number";
  EXPECT_NEAR(star.width, place.width, 2);
  ASSERT_TRUE(person.Tap("VictoryDialog/homeBtn"));
  ASSERT_TRUE(person.WaitFor("CloudCurtain"));
  ASSERT_TRUE(person.WaitUntil([this] { return !person.Sees("CloudCurtain"); }));
  // Held from the moment the curtain is gone. If these were still the woods of level 1, they would
  // be destroyed as level 2 comes up, and the reference would be empty four seconds later.
  const Ref<Object> woods = Run::Get<World>().Find("Woods");
  test.Play(4);
  EXPECT_TRUE(woods) << "at first the woods of the level before were seen";
  EXPECT_EQ(person.Read("MainDialog/levelNum"), "Level 2");
  ASSERT_TRUE(person.Tap("MainDialog/mask"));
  test.Play(1);
  Win();
  ASSERT_TRUE(person.Tap("VictoryDialog/closeBtn"));
  ASSERT_TRUE(person.WaitFor("HuaRongDaoDialog"));
  const Slider& bar = *person.Find("HuaRongDaoDialog")->Get<HuaRongDaoDialog>()->chests[0]->slider;
  // The bar has to start from the old value when the dialog returns and fill only then, so the
  // player sees what the stars brought.
  EXPECT_EQ(bar.value, 0) << "nobody would see it fill";
  EXPECT_TRUE(test.PlayUntil([&] { return bar.value > 0; }));
  EXPECT_FALSE(GameLauncher::Get());
  EXPECT_EQ(GameManager::CollectModule().GetMatchStarNum(), 2);
  EXPECT_EQ(GameManager::CollectModule().GetMatchCurLevelNum(), 3);
  EXPECT_EQ(Differences(), "");
}

TEST_F(MatchTest, TheNextLevelIsOnlyATapAway) {
  for (const int level : {1, 8, 11}) {
    std::vector<int> taps = EnterAndSolve(level);
    for (const int holder : taps) {
      TapTile(holder);
      // After the last tap no time is played, so that the first measurement begins with the
      // winning tap and includes the animal's way home.
      if (holder != taps.back()) test.Play(Match().keyTaken ? 2.5 : 0.9);
    }
    const auto now = [] { return engine::Run::Get<engine::Clock>().Time(); };
    double start = now();
    ASSERT_TRUE(person.TapWhenReady("VictoryDialog/homeBtn"));
    EXPECT_LT(now() - start, 2.5) << "to the button";
    start = now();
    const auto takesTap = [&] {
      // The match just won has no moves left, so its board can't be taken for the new one. The
      // condition is tried again as time goes on, and each attempt really taps.
      if (!person.Sees("MainDialog") || MatchSolver::Moves(Match()).empty()) return false;
      if (person.Sees("MainDialog/goOn")) person.Tap("MainDialog/mask");
      TapTile(MatchSolver::Moves(Match()).front());
      return Match().clickNum > 0;
    };
    test.Play(0.3);
    // The limit of five seconds only ends the waiting. What the player may have to wait is checked
    // below it.
    ASSERT_TRUE(test.PlayUntil(takesTap, 5));
    EXPECT_LT(now() - start, 1.6) << "to the first tap";
    GameLauncher::BackToIsland();
    test.Play(5);
  }
}

// Else the next tap meets somebody else.
TEST_F(MatchTest, TheBoardStaysWhereItIsWhileRowsEmptyAtItsFront) {
  const std::vector<int> taps = EnterAndSolve(19);
  const auto placeOfTile = [](int holder) {
    GameLauncher* game = GameLauncher::Get();
    return Vec2(game->MatchCamera().ToWindow(game->Battle().Board().View(holder)->object->Position()));
  };
  std::map<int, Vec2> places;
  // Remembered before the first tap, so each later place is compared with the beginning and not
  // with the tap before. Even a slow drift would show.
  for (const int holder : taps) places[holder] = placeOfTile(holder);
  for (const int holder : taps) {
    EXPECT_EQ(placeOfTile(holder), places[holder]) << Match().clickNum;
    TapTile(holder);
    test.Play(1.5);
  }
  // If fewer rows had left at the front, the board would have had no reason to move and the
  // comparison would say little.
  EXPECT_GE(Match().boardController.hideBlankRows, 2);
}

// Somebody who knows what they want taps twice a second, or faster.
TEST_F(MatchTest, EachOfManyQuickTapsIsTaken) {
  for (const int level : {4, 9}) {
    const std::vector<int> taps = EnterAndSolve(level);
    for (const int holder : taps) {
      TapTile(holder);
      // Nearly four taps a second, faster than an animal gets to the row. The next tap is
      // therefore made while others are still running.
      test.Play(0.26);
    }
    test.Play(1);
    // Counted only at the end: a single tap that was swallowed would leave the number one short.
    EXPECT_EQ(Match().clickNum, taps.size()) << level;
    ASSERT_TRUE(person.WaitFor("VictoryDialog/closeBtn"));
    test.Play(0.5);
    ASSERT_TRUE(person.Tap("VictoryDialog/closeBtn"));
    ASSERT_TRUE(person.WaitFor("HuaRongDaoDialog"));
    test.Play(1);
  }
}

// Each tap comes down near another edge of its tile, wherever that tile itself is seen.
TEST_F(MatchTest, ATapAnywhereOnATileTakesItsAnimal) {
  constexpr int kWays = 7;
  int edges = 0, way = 0;
  for (const int level : {4, 5, 24}) {
    for (const int holder : EnterAndSolve(level)) {
      const PlaceHolderView& tile = *GameLauncher::Get()->Battle().Board().View(holder);
      // The direction goes on by a seventh of a turn from tile to tile, about 51 degrees, and
      // isn't reset between levels.
      const float angle = 2 * glm::pi<float>() * float(way++) / kWays;
      Vec2 aim = PlaceOf(holder);
      // Tries the rim first and then points nearer the middle, until one shows the tile or its
      // animal and not something in front. If all three are covered, the tap goes to the animal as
      // usual.
      for (const float radius : {0.6f, 0.45f, 0.3f}) {
        const Vec3 place = tile.Top() + Vec3(std::cos(angle), 0, std::sin(angle)) * radius * tile.PieceSize();
        const Vec2 point(GameLauncher::Get()->MatchCamera().ToWindow(tile.object->ToWorld(place)));
        if (!IsSeenAt(tile, point)) continue;
        aim = point;
        ++edges;
        break;
      }
      // Both are needed: the count tells that something was taken, and the length of the stack
      // that it was taken from this tile and not from a neighbour.
      const int before = Match().clickNum, left = Match().boardController.holders[holder].GetListLength();
      person.TapAt(aim);
      ASSERT_EQ(Match().clickNum, before + 1) << level << ": nothing at " << aim.x << ", " << aim.y;
      ASSERT_EQ(Match().boardController.holders[holder].GetListLength(), left - 1) << "a neighbour was taken";
      test.Play(Match().keyTaken ? 3.5 : 0.9);
    }
    ASSERT_TRUE(person.WaitFor("VictoryDialog/closeBtn"));
    test.Play(0.5);
    ASSERT_TRUE(person.Tap("VictoryDialog/closeBtn")) << "nobody has to wait for the animals";
    ASSERT_TRUE(person.WaitFor("HuaRongDaoDialog"));
    test.Play(1);
  }
  // Without this the test could pass with ordinary taps alone, if the rims were nearly always
  // covered.
  EXPECT_GT(edges, 60);
}

// An animal's head covers the tile behind, which is seen there as soon as the animal has gone.
TEST_F(MatchTest, ASecondQuickTapTakesNobodyElse) {
  for (const int holder : EnterAndSolve(5)) {
    const PlaceHolderView& tile = *GameLauncher::Get()->Battle().Board().View(holder);
    // Climbs the animal in steps of 2 for as long as the point 4 higher still shows it, so the tap
    // lands just below the top of its head.
    Vec2 head = PlaceOf(holder);
    while (IsSeenAt(tile, head + Vec2(0, 4))) head.y += 2;
    const int before = Match().clickNum;
    person.TapAt(head);
    ASSERT_EQ(Match().clickNum, before + 1);
    test.Play(0.1);
    // A tenth of a second later the animal has left, and the same spot may show the tile behind. A
    // second tap there belongs to the first and must not take anybody.
    person.TapAt(head + Vec2(2, 0));
    ASSERT_EQ(Match().clickNum, before + 1) << "somebody else was taken";
    test.Play(Match().keyTaken ? 2.5 : 0.9);
  }
}

TEST_F(MatchTest, WhoCantGoShowsWhoIsInTheWay) {
  ReachLevel(5);
  Enter();
  // Reads the offset of the figure within its tile: sideways for the one that can't go, upwards
  // for those who stand in its way.
  const auto figureOn = [](int row, int col) {
    const int holder = Match().boardController.HolderAt({row, col});
    return GameLauncher::Get()->Battle().Board().View(holder)->object->FindDeep("Figure")->LocalPosition();
  };
  // (1, 1) is covered by (0, 1) and (0, 2). It shakes and those two hop, while (0, 0) doesn't
  // touch it and keeps still. The tap isn't counted.
  TapTile(Match().boardController.HolderAt({1, 1}));
  test.Play(0.1);
  EXPECT_EQ(Match().clickNum, 0);
  EXPECT_NE(figureOn(1, 1).x, 0);
  EXPECT_EQ(figureOn(0, 0).y, 0);
  for (const int col : {1, 2}) EXPECT_GT(figureOn(0, col).y, 0) << col;
  album.Add("match_in_the_way");

  TapSome(7);
  ASSERT_TRUE(Match().IsAnimalsPlaceHolderListFull());
  const std::vector<PlaceHolder>& stacks = Match().boardController.holders;
  const auto isLit = [](const PlaceHolder& stack) {
    return stack.GetTopChess() && stack.GetTopChess()->isNotHide;
  };
  // These animals are free to go and fail only because the row is full, so no neighbour may hop as
  // if it were to blame.
  for (int holder = 0; holder < std::ssize(stacks); ++holder)
    if (isLit(stacks[size_t(holder)])) TapTile(holder);
  test.Play(0.1);
  GameLauncher::Get()->object->ForEach<AnimalModelView>([](const AnimalModelView* animal) {
    EXPECT_EQ(animal->object->FindDeep("Figure")->LocalPosition().y, 0) << "only the row has no room";
    return true;
  });
}

TEST_F(MatchTest, WhoRunsHomeHidesNobodyWhoComes) {
  constexpr double kLanded = 0.4;  // seconds after the tap
  for (const int holder : EnterAndSolve(5)) {
    // Once a key is taken the board changes, and the fixed time below would no longer fit the
    // moment of landing.
    if (Match().keyTaken) break;
    // Noted before the tap, as the piece isn't on its stack any more afterwards.
    const int comes = Match().boardController.holders[holder].GetTopChess()->number;
    TapTile(holder);
    test.Play(kLanded);
    for (const auto* animal : GameLauncher::Get()->object->GetAllInChildren<AnimalModelView>()) {
      if (animal->number != comes) continue;
      const Vec3 feet = animal->object->Position() + Vec3(0, 0.6f, 0);
      const Object* seen = SeenAt(Vec2(GameLauncher::Get()->MatchCamera().ToWindow(feet)));
      const auto* foremost = seen ? seen->GetInParent<AnimalModelView>() : nullptr;
      // Something other than an animal may be in front, in which case foremost is null and the
      // check passes. The message reads foremost only when the check fails, and then it isn't
      // null.
      EXPECT_TRUE(!foremost || foremost == animal) << foremost->number << " hides " << comes;
    }
    test.Play(0.1);
  }
}

// Nobody's way from one frame to the next meets a tree, a bush or a wall.
TEST_F(MatchTest, NobodyRunsThroughAnythingSolid) {
  const auto taps = EnterAndSolve(5);
  const Object* woods = GameLauncher::Get()->object->FindDeep("Woods");
  ASSERT_TRUE(woods);
  std::map<int, Vec3> places;
  std::set<int> atHome;
  const auto watch = [&] {
    for (const auto* animal : GameLauncher::Get()->object->GetAllInChildren<AnimalModelView>()) {
      // Stores the new place and gets the one of the frame before. An animal seen for the first
      // time gets a zero vector.
      const Vec3 now = animal->object->Position(), before = std::exchange(places[animal->number], now);
      if (glm::distance(now, AnimalModelView::kDoor) < 1) atHome.insert(animal->number);
      // Skips animals without an earlier place and those that stand still. For the latter the way
      // would be 0, and the direction below is divided by it.
      if (before == Vec3(0) || before == now) continue;
      const float way = glm::distance(before, now), size = animal->object->LocalScale().x;
      // Low, at head height, before and behind: one ray through the middle would miss a bush that
      // only the nose or the tail touches.
      for (const Vec3 part : {Vec3(0, 0.1f, 0), Vec3(0, 0.8f, 0), Vec3(0, 0.3f, 0.4f), Vec3(0, 0.3f, -0.4f)})
        woods->ForEach<Drawable>([&](const Drawable* solid) {
          // The ray starts where this part of the animal was and points to where it is now.
          // Something hit closer than the length of that step has been run through.
          const float distance = solid->DistanceAlong({before + part * size, (now - before) / way});
          EXPECT_FALSE(distance >= 0 && distance < way)
              << animal->number << " meets " << solid->object->Parent()->name;
          return true;
        });
    }
  };
  for (size_t tap = 0; tap < 9; ++tap) {
    TapTile(taps[tap]);
    // The condition is never true, so the whole second is played and watch looks at the animals as
    // it passes.
    test.PlayUntil([&] { return watch(), false; }, 1);
  }
  // At least three have to get as far as the door, so that the way home has been watched to its
  // end.
  EXPECT_GE(atHome.size(), 3);
}

TEST_F(MatchTest, NobodyHidesAStarThatIsInReach) {
  int stars = 0;
  for (const int level : {9, 12, 24}) {
    for (const int holder : EnterAndSolve(level)) {
      for (const auto* animal : GameLauncher::Get()->object->GetAllInChildren<AnimalModelView>()) {
        // Only animals that carry a star have such a child. All others are passed over.
        const Object* star = animal->object->Find("star");
        if (!star) continue;
        ++stars;
        // The first thing on the ray to the star has to be the star itself. Even its own animal
        // may not cover it.
        const Object* seen =
            SeenAt(Vec2(GameLauncher::Get()->MatchCamera().ToWindow(star->ToWorld({0, 0.4f, 0}))));
        EXPECT_TRUE(seen && seen->IsChildOf(star)) << "level " << level << ", tap " << Match().clickNum;
      }
      // With all stars collected the rest of the level has nothing more to show.
      if (Match().starNum == Match().starsAtFirst) break;
      TapTile(holder);
      test.Play(1);
    }
    GameLauncher::BackToIsland();
    test.Play(4);
  }
  // Guards against a test that finds no stars and so checks nothing.
  EXPECT_GT(stars, 3);
}

TEST_F(MatchTest, EachNumberLiesOnItsOwnStackAndOnNoOtherAnimal) {
  Enter();
  int numbers = 0;
  for (int level = 1; level <= BattleManager::kRandomLevelStarts + 5; ++level) {
    // The level is set in the save and the match started directly, which spares the way through
    // lobby and server for each of the many boards.
    engine::Run::Get<SaveSystem>().Instance().currentlevel = level;
    GameLauncher::Get()->StartMatch();
    test.Play(0.7);
    // Takes a picture of every thirty-eighth board, beginning with level 4, then 42 and 80.
    if (level % 38 == 4) album.Add(fmt::format("tiles-numbers-{}", level));
    std::set<const PlaceHolderView*> told;
    for (const Text* number : GameLauncher::Get()->object->GetAllInChildren<Text>()) {
      if (number->object->name != "PipeNum") continue;
      ++numbers;
      const Rect place = number->GetBox().OnScreen();
      SCOPED_TRACE(fmt::format("level {}, {} at {:.0f}, {:.0f}", level, number->text.Str(), place.Center().x,
                               place.Center().y));
      // What is seen at the middle of the number tells whose it appears to be. That has to be a
      // stack, and one that no other number has claimed.
      const Object* own = SeenAt(place.Center());
      const auto* stack = own ? own->GetInParent<PlaceHolderView>() : nullptr;
      ASSERT_TRUE(stack);
      EXPECT_TRUE(told.insert(stack).second);
      // The view doesn't tell its index here, so the board is searched for it. The stack was found
      // on this board, which ends the search.
      int holder = 0;
      while (GameLauncher::Get()->Battle().Board().View(holder) != stack) ++holder;
      // A number of this look tells how many wait below the top piece: a stack of three says 2.
      if (number->skin == "pill")
        EXPECT_EQ(number->text.Str(),
                  std::to_string(Match().boardController.holders[size_t(holder)].GetListLength() - 1));
      for (const float x : {0.3f, 0.7f})  // wings and arms may touch its rim
        for (const float y : {0.3f, 0.7f}) {
          // Four points within the number, at 30 and 70 percent of its width and height. An animal
          // seen there has to be one of the same stack.
          const Object* seen = SeenAt({place.x + x * place.width, place.y + y * place.height});
          const auto* animal = seen ? seen->GetInParent<AnimalModelView>() : nullptr;
          EXPECT_TRUE(!animal || animal->object->IsChildOf(stack->object)) << PathOf(*seen);
        }
    }
  }
  EXPECT_GT(numbers, 100);
}

TEST_F(MatchTest, AStarStaysOverTheLevelsNameOnlyForAMoment) {
  const std::vector<int> taps = EnterAndSolve(5);
  const Object& star = *person.Find("MainDialog")->Get<MainDialog>()->moveStar->object;
  const Rect name = Box::Of(person.Find("MainDialog/levelNum"))->OnScreen();
  // Taps along the solution until the star starts its flight. Up to sixty frames are played after
  // each tap, because the animal has to carry it home first.
  for (size_t tap = 0; !star.Active(); ++tap) {
    ASSERT_LT(tap, taps.size());
    TapTile(taps[tap]);
    for (int frame = 0; frame < 60 && !star.Active(); ++frame) test.Frame();
  }
  int hidden = 0;
  for (; star.Active(); test.Frame()) {
    const Rect place = Box::Of(&star)->OnScreen();
    // Counts the frames in which more than a tenth of the star's own area lies on words. Fewer
    // than nine are allowed.
    hidden += HiddenWords(place, {name}) > place.width * place.height / 10;
  }
  EXPECT_LT(hidden, 9);
  EXPECT_EQ(person.Read("MainDialog/starNumText"), "1/2");
  person.PressBack();
  test.Play(0.5);
  ASSERT_TRUE(person.Tap("PauseDialog/homeBtn"));
  test.Play(0.5);
  album.Add("match_leave_star");
  // Leaving now would give up the one star already collected, and the dialog has to say so.
  EXPECT_EQ(person.Read("EndDialog/txt_starNum"), "x1") << "it would be lost";
}

TEST_F(MatchTest, AMissedStarCanBeCaughtByBeginningAnew) {
  ReachLevel(9);
  Enter();
  // A star is missed once those that can still be had are fewer than at the beginning. Only then
  // does the button for a new start appear.
  const auto isMissed = [](const BattleManager& match) { return match.StarsInReach() < match.starsAtFirst; };
  EXPECT_FALSE(person.Sees("MainDialog/againBtn"));
  // Random taps are searched for a way that loses a star, since the solver's own moves would catch
  // them all.
  TapUntil(isMissed);
  album.Add("match_star_missed");
  ASSERT_TRUE(person.Tap("MainDialog/againBtn"));
  ASSERT_TRUE(person.WaitFor("ReplayDialog/confirmBtn"));
  ASSERT_TRUE(person.Tap("ReplayDialog/confirmBtn"));
  test.Play(5);
  EXPECT_EQ(person.Read("MainDialog/levelNum"), "Level 9");
  EXPECT_FALSE(isMissed(Match()));
  EXPECT_FALSE(person.Sees("MainDialog/againBtn"));
}

// From the game room's list to a level, whose star opens a chest as the next one begins, and back to the
// lobby.
TEST_F(MatchTest, ALevelWonOpensItsChestAsThePlayerGoesOn) {
  // Six stars, one short of what the first chest asks. The win below brings the seventh.
  test.server.realm.Do([&] { server::SetPlayValue(ServerPlayer(), 2, "2", "6"); });
  GameManager::CollectModule().SendGetMatchData();
  test.Play(0.5);
  ASSERT_TRUE(person.Tap("gameplayBtn"));
  test.Play(0.6);
  ASSERT_TRUE(person.Tap("GameplayMainDialog/games/0/button"));
  test.Play(0.6);
  EXPECT_EQ(person.Read("HuaRongDaoDialog/gamePlayPointsText"), "6/140");
  ASSERT_TRUE(person.Tap("HuaRongDaoDialog/btn_level"));
  ASSERT_TRUE(person.WaitFor("MainDialog"));
  test.Play(3);
  EXPECT_TRUE(CurrentStatus().IsUIOpen<MainDialog>());
  const auto gems = [] { return GameManager::PlayerData().GetItemNum(kDiamondKey); };
  // Taken before the win, so the difference is what the chest pays, whenever exactly it is
  // credited.
  const int before = gems();
  Win();
  album.Add("match_victory_chest");
  test.Play(5);
  ASSERT_TRUE(person.Tap("VictoryDialog/homeBtn"));
  ASSERT_TRUE(person.WaitFor("CloverChestAnimDialog/exitBtn"));
  test.Play(1);
  album.Add("match_victory_chest_opens");
  const int paid = gems() - before;
  EXPECT_GT(paid, 0);
  ASSERT_TRUE(person.Tap("CloverChestAnimDialog/exitBtn"));
  test.Play(2);
  album.Add("match_victory_chest_opened");
  EXPECT_TRUE(CurrentStatus().IsUIOpen<MainDialog>());
  GameLauncher::BackToIsland();
  ASSERT_TRUE(person.WaitFor("HuaRongDaoDialog"));
  test.Play(2);
  EXPECT_EQ(person.Read("HuaRongDaoDialog/gamePlayPointsText"), "7/140");
  // The chest has already been opened on the way to the next level. Tapping it in the lobby must
  // neither show it again nor pay a second time.
  ASSERT_TRUE(person.Tap("HuaRongDaoDialog/chests/button"));
  test.Play(1);
  EXPECT_FALSE(person.Sees("CloverChestAnimDialog")) << "it pays once";
  EXPECT_EQ(gems(), before + paid);
  EXPECT_EQ(Differences(), "");
}

TEST_F(MatchTest, PropsHelpOnceEachAndMoreAreBought) {
  ReachLevel(30);
  Enter();
  const auto count = [](Prop prop) { return PropStock::CountOf(prop); };
  // The balloon lifts three animals, so the row needs at least that many, and four of them show
  // that one stays.
  TapSome(4);
  ASSERT_EQ(Match().stagingAreaController.Length(), 4);

  ASSERT_TRUE(person.Tap("MainDialog/balloonProp/button"));
  album.Add("match_use_prop");
  ASSERT_TRUE(person.Tap("UsePropDialog/PropsNormalButton"));
  test.Play(2);
  album.Add("match_balloons");
  // The three hang in the air and no longer take up places in the row.
  EXPECT_EQ(Match().lastThreeAnimalChess.size(), 3u);
  EXPECT_EQ(count(Prop::Balloon), 1);

  ASSERT_TRUE(person.Tap("MainDialog/loudSpeakerProp/button"));
  ASSERT_TRUE(person.Tap("UsePropDialog/PropsNormalButton"));
  test.Play(2);
  EXPECT_EQ(count(Prop::LoudSpeaker), 1);

  ASSERT_TRUE(person.Tap("MainDialog/roboticArmProp/button"));
  test.Play(0.5);
  album.Add("match_arm");
  const BoardController& board = Match().boardController;
  // Finds the first stack the arm may reach into. One always has to exist here, or the search
  // would run past the end.
  int behind = 0;
  while (!Match().CanGrab(behind)) ++behind;
  const int row = Match().stagingAreaController.Length();
  TapTile(behind);
  test.Play(2.5);
  EXPECT_TRUE(board.holders[behind].CheckIsEmpty());
  // The grabbed animal goes into the row like any other, and its stack held nothing else. The arm
  // is used up only with this choice.
  EXPECT_EQ(Match().stagingAreaController.Length(), row + 1);
  EXPECT_EQ(count(Prop::RoboticArm), 1);

  // The player has no hourglass left, and buys one.
  Run::Get<SaveSystem>().Instance().allPropsItem.hourGlassNum = 0;
  // The save was changed behind the dialog's back, so it has to be told to read the numbers again
  // and offer the purchase.
  EventForUI::SendMessage(EventUIType::RefreshPropsNum);
  const int gems = GameManager::PlayerData().GetItemNum(kDiamondKey);
  ASSERT_TRUE(person.Tap("MainDialog/hourGlassProp/button"));
  test.Play(0.5);
  album.Add("match_buy_prop");
  ASSERT_TRUE(person.Tap("BuyWindow/buyBtn"));
  test.Play(1);
  EXPECT_EQ(count(Prop::HourGlass), 1);
  EXPECT_LT(GameManager::PlayerData().GetItemNum(kDiamondKey), gems);
  EXPECT_EQ(Differences(), "");
}

TEST_F(MatchTest, AFullRowCostsCoinsAndThenTheLevel) {
  ReachLevel(40);
  Enter();
  ASSERT_TRUE(person.Tap("MainDialog/mask")) << "what the level teaches";
  test.Play(0.5);
  // Waits for a full row where an eighth place would let three leave, so that buying it makes
  // sense for the player.
  TapUntil([](const BattleManager& match) {
    return match.IsAnimalsPlaceHolderListFull() && MatchSolver::HelpsOneMorePlace(match);
  });
  ASSERT_TRUE(person.WaitFor("PurchaseLifeDialog"));
  // Somebody tapping quickly doesn't see the dialog coming. A tap beside its buttons must not
  // close it and so give up the level.
  person.TapAt({200, 700});
  test.Play(0.5);
  EXPECT_TRUE(person.Sees("PurchaseLifeDialog")) << "that tap was meant for an animal";
  album.Add("match_full");
  const int coins = GameManager::PlayerData().GetItemNum(kCoinKey);
  ASSERT_TRUE(person.Tap("PurchaseLifeDialog/buyBtn"));
  test.Play(2);
  EXPECT_EQ(GameManager::PlayerData().GetItemNum(kCoinKey), coins - PurchaseLifeDialog::kCost);
  EXPECT_EQ(Match().queueListLength, 8);
  // The kind the row has least of goes into the bought place, so nothing vanishes and the row is
  // full for the second time. No other place is sold.
  TapSome(1);
  ASSERT_TRUE(person.WaitFor("DefeatDialog"));
  // The dialog is visible but doesn't take taps yet. The same button is tapped again after another
  // two seconds and then works.
  test.Play(0.35);
  person.TapAt(Box::Of(person.Find("DefeatDialog/btn_replay"))->OnScreen().Center());
  test.Play(0.5);
  EXPECT_TRUE(person.Sees("DefeatDialog")) << "that tap was meant for an animal, too";
  test.Play(1.5);
  album.Add("match_defeat");
  ASSERT_TRUE(person.Tap("DefeatDialog/btn_replay"));
  test.Play(4);
  // The new match begins from nothing, and the words of the level, already heard, don't come
  // again.
  EXPECT_EQ(Match().clickNum, 0);
  EXPECT_FALSE(person.Sees("MainDialog/tipText")) << "it was heard before";

  TapSome(1);
  person.PressBack();
  test.Play(0.5);
  album.Add("match_pause");
  ASSERT_TRUE(person.Tap("PauseDialog/homeBtn"));
  test.Play(0.5);
  album.Add("match_leave");
  ASSERT_TRUE(person.Tap("EndDialog/homeBtn"));
  ASSERT_TRUE(person.WaitFor("HuaRongDaoDialog"));
  test.Play(1);
  EXPECT_EQ(Differences(), "");
}

// Only its buttons end the level, and a prop in hand makes room again.
TEST_F(MatchTest, AFullRowWaitsForTheAnswerAndPropsStillHelp) {
  ReachLevel(30);
  Enter();
  // Each prop goes with the number of places it frees: the hourglass takes back one animal, the
  // balloon three.
  for (const auto& [button, prop, freed] :
       {std::tuple("hourGlassProp", Prop::HourGlass, 1), std::tuple("balloonProp", Prop::Balloon, 3)}) {
    // Seven taps in the first round, but only one in the second, since the hourglass has left six
    // in the row.
    TapSome(7 - Match().stagingAreaController.Length());
    ASSERT_TRUE(person.WaitFor("PurchaseLifeDialog")) << button;
    test.Play(3);
    album.Add(fmt::format("match_full_{}", button));
    person.TapAt({200, 700});
    test.Play(0.5);
    // Neither a tap beside the buttons nor the back button may count as an answer here.
    person.PressBack();
    test.Play(0.5);
    ASSERT_TRUE(person.Sees("PurchaseLifeDialog")) << "nobody has given up";

    const int count = PropStock::CountOf(prop);
    ASSERT_TRUE(person.Tap(fmt::format("PurchaseLifeDialog/{}/button", button)));
    test.Play(2);
    EXPECT_FALSE(person.Sees("PurchaseLifeDialog"));
    EXPECT_EQ(Match().stagingAreaController.Length(), 7 - freed);
    EXPECT_EQ(PropStock::CountOf(prop), count - 1);
  }
  TapSome(1);
  // The balloon has left four, and one more tap makes five.
  EXPECT_EQ(Match().stagingAreaController.Length(), 5) << "the match goes on";
  person.PressBack();
  EXPECT_TRUE(person.WaitFor("PauseDialog"));
  EXPECT_EQ(Differences(), "");
}

// The shop opens over the game, and the level goes on where it was.
TEST_F(MatchTest, WhoIsShortOfMoneyIsLedToTheShopAndBack) {
  ReachLevel(30);
  Enter();
  test.server.realm.Do([&] {
    // Takes exactly as many gems as the player has, so that even the cheapest purchase is too
    // dear.
    server::PayItems(ServerPlayer(), {{kDiamondKey, server::CountItem(ServerPlayer(), kDiamondKey)}});
  });
  Run::Get<SaveSystem>().Instance().allPropsItem.hourGlassNum = 0;
  EventForUI::SendMessage(EventUIType::RefreshPropsNum);
  test.Play(0.5);
  ASSERT_TRUE(person.Tap("MainDialog/hourGlassProp/button"));
  test.Play(0.5);
  ASSERT_TRUE(person.Tap("BuyWindow/buyBtn"));
  ASSERT_TRUE(person.WaitFor("OfferTipDialog"));
  test.Play(1);
  album.Add("match_short");
  ASSERT_TRUE(person.Tap("OfferTipDialog/moreTip"));
  ASSERT_TRUE(person.WaitFor("RechargeStoreDialog"));
  test.Play(1);
  album.Add("match_shop");
  ASSERT_TRUE(person.Tap("RechargeStoreDialog/CloseButton"));
  test.Play(1);
  album.Add("match_shop_closed");
  // Closing the shop leads back to the window from which the player came, not straight to the
  // board.
  ASSERT_TRUE(person.Sees("BuyWindow"));
  person.PressBack();
  test.Play(1);
  album.Add("match_goes_on");
  const int before = Match().clickNum;
  TapTile(MatchSolver::Moves(Match()).front());
  // The board must take taps again once all the windows are gone.
  EXPECT_EQ(Match().clickNum, before + 1);
}

// Also when the words were heard before.
TEST_F(MatchTest, AHandShowsTheOnlyAnimalThatCanGo) {
  ReachLevel(3);
  Enter();
  album.Add("match_star_counts");
  ASSERT_TRUE(person.Tap("MainDialog/mask"));
  // The second round begins the level anew without its words, which have been heard. The hand has
  // to come all the same.
  for (const bool again : {false, true}) {
    test.Play(1);
    album.Add(fmt::format("match_only_one_{}", again));
    const std::vector<int> moves = MatchSolver::Moves(Match());
    ASSERT_EQ(moves.size(), 1u);
    const Object* hand = person.Find("MainDialog/fingerTips");
    ASSERT_TRUE(hand && hand->Active()) << again;
    // The hand points from beside the animal and needn't lie on it, so being near is enough.
    EXPECT_LT(glm::distance(Box::Of(hand)->OnScreen().Center(), PlaceOf(moves.front())), 150);
    if (again) break;
    GameLauncher::Get()->ReStartMatchGame();
    test.Play(5);
  }
  TapTile(MatchSolver::Moves(Match()).front());
  test.Play(0.5);
  EXPECT_FALSE(person.Sees("MainDialog/fingerTips"));
  // With the only free animal gone others are lit, and the hand has nothing more to show.
  EXPECT_GT(MatchSolver::Moves(Match()).size(), 1u);
}

TEST_F(MatchTest, TheFirstLessonCanBeLeft) {
  Enter();
  TapTile(0);
  test.Play(1);
  person.PressBack();
  test.Play(0.5);
  ASSERT_TRUE(person.Tap("PauseDialog/homeBtn"));
  ASSERT_TRUE(person.WaitFor("EndDialog/homeBtn"));
  test.Play(0.5);
  // The first animal brought no star, so the dialog has no number to warn with.
  EXPECT_FALSE(person.Sees("EndDialog/txt_starNum")) << "nothing is lost";
  ASSERT_TRUE(person.Tap("EndDialog/homeBtn"));
  ASSERT_TRUE(person.WaitFor("HuaRongDaoDialog"));
}

// Words that are only read end with the touch that takes the next animal, and no others hold up the board.
TEST_F(MatchTest, NoLessonEatsATap) {
  for (const int level : {2, 3, 4, 6, 7, 8, 10, 24}) {
    ReachLevel(level);
    Enter();
    album.Add(fmt::format("match_words_{}", level));
    for (int taps = 0; taps < 4; ++taps) {
      const bool isRead = person.Sees("MainDialog/goOn");
      // What the words keep waiting can go as soon as they end.
      BattleManager freed = Match();
      // Ends the words on a copy, to learn which animal the real board will let go. The tap then
      // has to do both at once: close the words and take that animal.
      if (isRead) SpecialLevelSystem::CloseMask(freed);
      TapTile(MatchSolver::Moves(freed).front());
      test.Play(1);
      // Counted from the first tap on: if the words had swallowed it, the number would lag behind
      // by one.
      EXPECT_EQ(Match().clickNum, taps + 1) << level;
      EXPECT_FALSE(person.Sees("MainDialog/goOn")) << level;
    }
    GameLauncher::BackToIsland();
    ASSERT_TRUE(person.WaitFor("HuaRongDaoDialog"));
    test.Play(1);
  }
}

TEST_F(MatchTest, HoweverTheWordsOfALessonEndTheAnimalsThatWaitedMayGo) {
  for (const int level : {2, 3, 4, 8, 24}) {
    SCOPED_TRACE(level);
    ReachLevel(level);
    Enter();
    ASSERT_TRUE(person.Sees("MainDialog/goOn"));
    BattleManager freed = Match();
    SpecialLevelSystem::CloseMask(freed);
    // Makes sure that the words hold somebody back on each of these levels, or the comparison at
    // the end would prove nothing.
    EXPECT_NE(MatchSolver::Moves(Match()), MatchSolver::Moves(freed));
    // Closes the words by a message and without a touch. The same animals must be freed as by a
    // tap.
    EventForUI::SendMessage(EventUIType::CloseMainDialogMask);
    test.Play(0.5);
    EXPECT_FALSE(person.Sees("MainDialog/goOn"));
    EXPECT_EQ(MatchSolver::Moves(Match()), MatchSolver::Moves(freed));
    GameLauncher::BackToIsland();
    ASSERT_TRUE(person.WaitFor("HuaRongDaoDialog"));
    test.Play(1);
  }
}

// For each lesson the player gets two of the prop. Those that make room come with the third tap.
TEST_F(MatchTest, EachPropIsTaughtOnItsLevel) {
  constexpr struct {
    int level;
    const char* button;
    Prop prop;
  } lessons[] = {{6, "hourGlassProp", Prop::HourGlass},
                 {10, "balloonProp", Prop::Balloon},
                 {15, "loudSpeakerProp", Prop::LoudSpeaker},
                 {20, "roboticArmProp", Prop::RoboticArm}};
  for (const auto& [level, button, prop] : lessons) {
    ReachLevel(level);
    Enter();
    // On levels 6 and 10 the lesson comes with the third tap, when the row holds something to take
    // back or to lift. The other two begin with the level.
    TapSome(level < 15 ? 3 : 0);
    ASSERT_TRUE(person.WaitFor("MainDialog/tipText"));
    album.Add(fmt::format("match_lesson_{}", level));
    test.Play(0.5);
    const int taps = Match().clickNum;
    // The words of these lessons don't hold up the board: an animal can be taken while they stay.
    TapTile(MatchSolver::Moves(Match()).front());
    test.Play(0.5);
    EXPECT_EQ(Match().clickNum, taps + 1) << level;
    EXPECT_TRUE(person.Sees("MainDialog/tipText")) << "there is time to read";
    ASSERT_TRUE(person.Tap(fmt::format("MainDialog/{}/button", button)));
    test.Play(0.5);
    // The robotic arm is used up only when the player chooses a piece.
    const bool needsTarget = prop == Prop::RoboticArm;
    if (!needsTarget) {
      ASSERT_TRUE(person.Tap("UsePropDialog/PropsNormalButton"));
    }
    test.Play(1.5);
    // Two were given and one is used, which leaves 1. The arm is only picked up here and has no
    // target yet, so both are still there.
    EXPECT_EQ(PropStock::CountOf(prop), needsTarget ? 2 : 1);
    GameLauncher::BackToIsland();
    ASSERT_TRUE(person.WaitFor("HuaRongDaoDialog"));
    test.Play(1);
  }
  EXPECT_EQ(Differences(), "");
}

TEST_F(MatchTest, ALessonTakesNoPropsAway) {
  test.server.realm.Do([&] { server::SetPlayValue(ServerPlayer(), 2, "1020208", "5"); });
  ReachLevel(6);
  Enter();
  // The gift for trying may fill up the stock but not lower it: five stay five, and don't become
  // two.
  EXPECT_EQ(PropStock::CountOf(Prop::HourGlass), 5) << "more were bought than there are to try";
  EXPECT_EQ(Differences(), "");
}

TEST_F(MatchTest, ALostConnectionLosesNoLevel) {
  const std::vector<int> taps = EnterAndSolve(7);
  test.critic.Tolerate("");
  for (size_t i = 0; i < taps.size(); ++i) {
    // The connection goes just before the winning tap, so the result can't reach the server at
    // once.
    if (i + 1 == taps.size()) test.web.Cut();
    TapTile(taps[i]);
    test.Play(0.9);
  }
  // The player confirms, and the result has to be sent again without the level being played a
  // second time.
  ASSERT_TRUE(person.Tap("ReConnectDialog/confirmButton"));
  test.Play(6);
  EXPECT_EQ(GameManager::CollectModule().GetMatchCurLevelNum(), 8);
  // The match on the screen is still the one that was won, so the stars the lobby knows can be
  // compared with it.
  EXPECT_EQ(GameManager::CollectModule().GetMatchStarNum(), Match().starNum);
  ASSERT_TRUE(person.Tap("VictoryDialog/homeBtn"));
  test.Play(4);
  EXPECT_EQ(person.Read("MainDialog/levelNum"), "Level 8");
  EXPECT_EQ(Differences(), "");
}

TEST_F(MatchTest, APropThatTheServerDoesntKnowIsTakenBack) {
  ReachLevel(12);
  Enter();
  const std::vector<int> moves = MatchSolver::Moves(Match());
  const auto height = [](int holder) { return Match().boardController.holders[holder].GetListLength(); };
  // Looks for a stack with a single piece, since taking that leaves a free place. The level has to
  // offer one, as the result of the search is used unchecked.
  TapTile(*std::ranges::find(moves, 1, height));  // the hourglass needs an empty place
  test.Play(1);
  // From now on the client believes it has an hourglass that the server doesn't have. The refusal
  // has to correct the number shown to 0.
  test.server.realm.Do([&] { server::SetPlayValue(ServerPlayer(), 2, "1020208", "0"); });
  test.critic.Tolerate("");
  ASSERT_TRUE(person.Tap("MainDialog/hourGlassProp/button"));
  ASSERT_TRUE(person.Tap("UsePropDialog/PropsNormalButton"));
  test.Play(2);
  EXPECT_EQ(PropStock::CountOf(Prop::HourGlass), 0);
  EXPECT_EQ(Differences(), "");
}

// The same game again, on a device and a server that were switched off in between.
struct KeptMatch : MatchTest {
  // Here no test runner calls SetUp, so the constructor does it. In the same way TestBody is there
  // only because a test class can't be created without one.
  KeptMatch(const std::string& folder, double time) : MatchTest(folder, time) { SetUp(); }
  using MatchTest::Differences, MatchTest::Enter, MatchTest::kStart, MatchTest::person, MatchTest::Win;
  void TestBody() override {}
};

TEST(MatchRestartTest, LevelStarsAndPropsAreStillThere) {
  const TempFolder folder;
  {
    KeptMatch game(folder, KeptMatch::kStart);
    game.Enter();
    game.Win();
  }
  {
    // The first game has been destroyed at the end of its block, client and server alike. What is
    // found now, a hundred seconds later, comes from the folder.
    KeptMatch game(folder, KeptMatch::kStart + 100);
    EXPECT_EQ(GameManager::CollectModule().GetMatchStarNum(), 1);
    game.Enter();
    EXPECT_EQ(game.person.Read("MainDialog/levelNum"), "Level 2");
    EXPECT_EQ(PropStock::CountOf(Prop::Balloon), 2);
    EXPECT_EQ(game.Differences(), "");
  }
}

// Boards of every kind, and the windows, to be looked at.
TEST_F(MatchTest, EveryLessonBeginsOnItsBoard) {
  for (const int level : {2, 4, 6, 8, 9, 11, 13, 17, 22, 24, 40, 60, 80, 100, 120}) {
    ReachLevel(level);
    Enter();
    // That the right level opens is the only thing checked here. The rest is for the pictures.
    EXPECT_EQ(Match().level, level);
    album.Add(fmt::format("match_level_{}", level));
    GameLauncher::BackToIsland();
    ASSERT_TRUE(person.WaitFor("HuaRongDaoDialog"));
    test.Play(1);
  }
}

}  // namespace
}  // namespace game::AnimalMatch
