// The merge game's rules and content, played by a bot. What the game tells the server is kept, and must
// rebuild the same board.
#include <limits>
#include <map>
#include <set>

#include "engine/core/Files.h"
#include "engine/core/Json.h"
#include "engine/core/Log.h"
#include "engine/core/Random.h"
#include "game/minigames/merge/merge/EnergySystem.h"
#include "game/minigames/merge/merge/GuideManager.h"
#include "game/minigames/merge/merge/MainGameController.h"
#include "game/minigames/merge/merge/MergeValues.h"
#include "game/minigames/merge/merge/ResolutionFinder.h"

namespace game {
namespace {

// A hub whose server keeps the values that it is sent.
class RememberingHub : public MergeValues {
 public:
  // Begin and the lesson test copy these two values back into server, so each of their games
  // starts from the same saved state whatever the game before it has sent.
  const std::map<std::string, std::string> first{{"701", "true"}, {"901", "2"}};
  std::map<std::string, std::string> server = first;
  int requests = 0;

  // Feeds the model with whatever server holds at the moment. A second call therefore plays a
  // player who leaves and comes back: only what Send has stored by then can reappear. The ASSERT
  // leaves just this method, so callers that must stop have to look at HasFailure.
  void Enter() {
    RefreshMergeSavedData({server.begin(), server.end()}, true);
    ASSERT_TRUE(InitMergeSavedData());
  }

 protected:
  // Applies a batch in the order given, so a later change to the same key wins. Nothing is checked
  // against the model here; tests do that by entering again.
  void Send(const std::vector<DataAction>& changes) override {
    ++requests;
    for (const auto& [action, key, value] : changes) {
      if (action == PlayDataAction::Del) server.erase(key);
      if (action == PlayDataAction::Set) server[key] = value;
      // A key that isn't there yet is made as an empty string, which atoi reads as 0, so adding 5
      // to it stores "5". The amount goes through stoi instead, which throws if it isn't a number.
      if (action == PlayDataAction::Incr)
        server[key] = std::to_string(std::atoi(server[key].c_str()) + std::stoi(value));
    }
  }
};

class MergeGameTest : public testing::Test {
 protected:
  MergeGameTest() { Run::Get<ConfDataManager>().LoadAllConfig(Files::Project("server/content/merge")); }

  MergeGameModel& Model() { return rules.Model(); }
  // Steps the run's Clock instead of sleeping, so a day between two evenings costs the test no
  // real time.
  static void Wait(double seconds) { Run::Get<Clock>().Step(seconds); }

  // Does all steps of the tutorial, each as it is asked for, and before one of them something else.
  void PlayTutorial(int strayAt = -1, const std::function<void()>& stray = {}) {
    // Follows the guide by reading what it asks for and doing just that through the same calls of
    // the controller that the tests use. The stray deed runs before the step is read, as it may
    // change where the guide points.
    guide.Init();
    for (int step = 0; guide.IsInGuide(); ++step) {
      // Steps 0 to 6 are allowed. A lesson that no longer moves on fails here instead of looping
      // for ever.
      ASSERT_LT(step, 7);
      if (step == strayAt) stray();
      // A copy, taken after the stray deed: the positions must fit the board as it is now, and the
      // deed below may move the guide on while they are still in use.
      const GuideModel now = guide.Current();
      switch (now.guideType) {
        case MergeGuideType::ClickChess:
          ASSERT_TRUE(rules.OnChessProduce(now.pos1).isSuccess);
          break;
        case MergeGuideType::MoveChess:
          ASSERT_TRUE(rules.OnChessMove(now.pos1, now.pos2).hasMerged);
          break;
        case MergeGuideType::ClaimOrder:
          // Serves whoever stands first at this moment, not a remembered order, so the step also
          // works after the stray deed has called somebody else.
          ASSERT_TRUE(rules.OnOrderClaimClick(rules.Model().orderModel.id));
          break;
        case MergeGuideType::ClickBox:
          ASSERT_NE(rules.OnGiftBoxClick(), ChessPos{});
          break;
        default:
          guide.OnDeed(MergeGuideType::Tip);
      }
    }
  }

  // --- The bot ---

  void Begin(int seed) {
    // The seed comes first, because entering and the tutorial may already draw from it. The clock
    // isn't turned back: a later seed starts at a later time, and only the saved values, the score
    // and the stuck counter begin anew.
    Run::Get<engine::Random>().seed(uint64_t(seed));
    hub.server = hub.first;
    hub.mergeScore = 0;
    stuck = 0;
    hub.Enter();
    PlayTutorial();
  }
  int Covers() {
    int covers = 0;
    for (size_t i = 0; i < Model().CellCount(); ++i)
      covers += Model().Cover(Model().PosOf(i)) != CoverType::None;
    return covers;
  }
  // How many of a piece the customers want whom the player has in mind. For others there has to be room.
  int Wanted(int id) {
    // A copy, since it is cut to the first customer when the step isn't planned or the board is
    // full. If the first order needs two of a piece and the third needs one, a planned step counts
    // 3 and an unplanned one 2.
    std::vector<int> line = Model().line;
    if (!isPlanned || !rules.HasEmptySite()) line.resize(1);
    int wanted = 0;
    for (const int order : line)
      for (const OrderItemModel& item : OrderModel(order).items) wanted += item.chessId == id ? item.need : 0;
    return wanted;
  }
  // Below zero something is lacking, at zero there is just enough. Merge asks for at least 2
  // before it joins two free pieces, as both are used up, while Produce and IsWanted look for
  // values below zero.
  int ToSpare(int id) { return rules.GetChessNumTotal(id) - Wanted(id); }
  bool IsFree(ChessPos pos) { return Model().PieceAt(pos) && !rules.CheckHasUpCover(pos); }
  bool IsBesideBox(ChessPos pos) {
    return std::ranges::any_of(pos.GetRoundPos(), [&](ChessPos beside) { return rules.CheckHasBox(beside); });
  }
  // Merges two pieces, if possible onto a bag or beside a box.
  bool Merge() {
    // Sorts the pieces by id into those that can be moved and those under a bag, then tries bags
    // first and free pairs second. The maps are ordered, so the lowest id that qualifies is
    // merged, and a call does at most one merge.
    std::map<int, std::vector<ChessPos>> free, bagged;
    std::vector<ChessPos> besideBoxes;
    for (size_t i = 0; i < Model().CellCount(); ++i) {
      const ChessPos pos = Model().PosOf(i);
      if (Model().Cover(pos) == CoverType::None && IsBesideBox(pos)) besideBoxes.push_back(pos);
      const ChessModel* piece = Model().PieceAt(pos);
      // What lies under a box goes into neither list, as it can't take part in a merge yet.
      if (piece && !rules.CheckHasBox(pos)) (IsFree(pos) ? free : bagged)[piece->id].push_back(pos);
    }
    for (auto& [id, cells] : free) {
      if (bagged.contains(id) && rules.CheckCanMerge(cells[0], bagged[id][0], false) && ToSpare(id) > 0)
        return rules.OnChessMove(cells[0], bagged[id][0]).hasMerged;
    }
    for (auto& [id, cells] : free) {
      if (cells.size() < 2 || !rules.CheckCanMerge(cells[0], cells[1], false)) continue;
      if (ToSpare(id) < 2) continue;
      // The merged piece ends up at the second cell, so that one should touch a box. If only the
      // first does, the two change roles.
      ChessPos from = cells[0], to = cells[1];
      if (IsBesideBox(from)) std::swap(from, to);
      // Neither piece touches a box here, so one of them is first carried to an open cell that
      // does, and the other is then merged onto it. That costs an extra move within the same step,
      // but lets the merge work on the box.
      if (!IsBesideBox(to) && !besideBoxes.empty()) {
        const ChessPos target = besideBoxes.front();
        // If the cell beside the box already holds the like of the piece, moving there would merge
        // at once and leave the planned second move without a match. Then the pair is merged where
        // it lies.
        const bool merges = Model().PieceAt(target) && rules.CheckCanMerge(to, target, false);
        if (target != from && !merges) {
          EXPECT_TRUE(rules.OnChessMove(to, target).isSuccess);
          to = target;
        }
      }
      return rules.OnChessMove(from, to).hasMerged;
    }
    return false;
  }
  // By the customer, or to free its like from a bag.
  bool IsWanted(int family) {
    // Looks at the whole family, not at a level, since lesser pieces can be merged up to the one
    // that is lacking. Bagged pieces count for the whole board, wishes only for the customer who
    // stands first.
    const auto isOf = [family](int id) {
      return Run::Get<ConfDataManager>().GetChess(id).chessType == family;
    };
    for (size_t i = 0; i < Model().CellCount(); ++i) {
      const ChessModel* piece = Model().PieceAt(Model().PosOf(i));
      if (piece && isOf(piece->id) && Model().Cover(piece->chessPos) == CoverType::PlasticBag) return true;
    }
    return std::ranges::any_of(Model().orderModel.items, [&](const OrderItemModel& item) {
      return isOf(item.chessId) && ToSpare(item.chessId) < 0;
    });
  }
  // By the best source that makes something wanted. Rather by one whose things aren't too great for the wish.
  bool Produce() {
    const auto& tables = Run::Get<ConfDataManager>();
    // The key orders sources by wanted, then suiting, then level, and the last entry is taken. So
    // a level 1 source with (true, true, 1) beats a level 5 one with (true, false, 5). Of sources
    // with equal keys the first cell stays, as try_emplace doesn't replace it.
    std::map<std::tuple<bool, bool, int>, ChessPos> sources;
    for (size_t i = 0; i < Model().CellCount(); ++i) {
      const ChessPos pos = Model().PosOf(i);
      ChessModel* piece = Model().PieceAt(pos);
      if (!piece || !IsFree(pos) || !piece->CheckIsProduceChess()) continue;
      // The energy is meant to run out before any source does. A free source that is resting fails
      // the test with its id, even if another one could be tapped.
      EXPECT_TRUE(piece->CheckIsCanProduce()) << piece->id << " rests";
      bool isWanted = false, suits = false;
      for (const int product : piece->chessConf->productId) {
        const ChessConf& made = tables.GetChess(product);
        isWanted = isWanted || IsWanted(made.chessType);
        // A product suits only if it is of the wished family and not above the wished level:
        // merging leads upwards, so a level 4 thing is of no use to whoever lacks a level 3 one.
        suits = suits || std::ranges::any_of(Model().orderModel.items, [&](const OrderItemModel& item) {
                  const ChessConf& wish = tables.GetChess(item.chessId);
                  return wish.chessType == made.chessType && wish.chessLevel >= made.chessLevel &&
                         ToSpare(wish.id) < 0;
                });
      }
      sources.try_emplace({isWanted, suits, piece->Level()}, pos);
    }
    // Needs at least one free source on the board, since an empty map has no last entry. A tap
    // that fails, as when there is no energy, gives false, and through Act that ends the sitting.
    return rules.OnChessProduce(sources.rbegin()->second).isSuccess;
  }
  // The least of what nobody has ordered, and only then of what the next customers want.
  bool Sell() {
    // Sorted so that the first entry is the one to part with, the lowest level coming first among
    // equals. Sources and whatever the first customer wants are left out altogether; if nothing
    // else is free, nothing is sold and the sitting ends.
    std::map<std::tuple<bool, int>, ChessPos> toSpare;
    for (size_t i = 0; i < Model().CellCount(); ++i) {
      const ChessPos pos = Model().PosOf(i);
      const ChessModel* piece = Model().PieceAt(pos);
      if (piece && IsFree(pos) && !piece->CheckIsProduceChess() && !Model().orderModel.Wants(piece->id))
        toSpare.try_emplace({ToSpare(piece->id) <= 0, piece->Level()}, pos);
    }
    if (toSpare.empty()) return false;
    rules.SellChess(toSpare.begin()->second);
    return true;
  }
  // Whoever lacks nothing is served first. With a plan it's then who pays most for what is still missing.
  bool Call() {
    const std::vector<int>& line = Model().line;
    // Rates an order by its reward over one plus the value still missing. With a worth of 80 and a
    // reward of 100, an order that is three quarters done gets 100 / 21, about 4.8, and an
    // untouched one 100 / 81, about 1.2. An order that can be claimed beats both.
    const auto pay = [this](int id) {
      const OrderModel order(id);
      if (rules.CheckCanClaim(order)) return std::numeric_limits<float>::max();
      const float missing = float(order.CalOrderScoreReward()) * (1 - rules.GetShare(order));
      return isPlanned ? float(order.rewards.back().num) / (1 + missing) : 0;
    };
    // Of equal rates the first in line is taken. Without a plan all unfinished orders rate 0, so
    // the bot stays with the first customer unless somebody further back can be served right away.
    const auto best = std::ranges::max_element(line, {}, pay);
    // The best one already stands first, so nothing is done and Act goes on to merging. Returning
    // true here would use up touches without any change on the board.
    if (best == line.begin()) return false;
    rules.Call(*best);
    return true;
  }
  // False when only time helps.
  bool Act() {
    // Drawn anew for each step, because Wanted and Call read it. It has to be set before any of
    // the calls below.
    isPlanned = Run::Get<engine::Random>().Range(0, 10) < plans;
    // The order is the bot's strategy: what costs no energy comes first. Each call is tried only
    // if those before it did nothing, so one step is one success, or a merge with the move that
    // prepares it.
    if (rules.OnOrderClaimClick(Model().orderModel.id) || Call() || Merge()) return true;
    if (!rules.HasEmptySite()) {
      // Counts only boards on which the game itself finds no pair. If a pair exists and the bot
      // merely keeps its pieces for a customer, it sells something but isn't called stuck.
      stuck += ResolutionFinder::GetMergeAns().empty();
      return Sell();
    }
    // Presents are taken before energy is spent, and only while a cell is free. An empty position
    // from the click means that nothing came out.
    return rules.OnGiftBoxClick() != ChessPos{} || Produce();
  }
  // Boxes have two, of which one is left as a ribbon.
  int Locks() {
    // Adds up the numbers of the cover types themselves, so the result depends on their order in
    // the enum: a new or renumbered type would change what the tests count as opened.
    int locks = 0;
    for (size_t i = 0; i < Model().CellCount(); ++i) locks += int(Model().Cover(Model().PosOf(i)));
    return locks;
  }
  struct Sitting {
    int opened = 0;              // locks
    int served = 0;              // customers
    double longest = 0;          // seconds between two of those
    double seconds = 0;          // in all
    std::vector<double> news;    // when a lock came off, or something was there for the first time
    std::vector<double> boxes;   // when one opened
    std::vector<int> energy;     // at the end of each minute
    std::vector<double> wishes;  // when a great one was fulfilled
  };
  // Relies on there being a great wish in line; without one this would read past the end. Other
  // tests check that there is one after each customer.
  int Wish() { return *std::ranges::find_if(Model().line, OrderModel::IsGreatWish); }
  int Boxes() {
    int boxes = 0;
    for (size_t i = 0; i < Model().CellCount(); ++i)
      boxes += Model().Cover(Model().PosOf(i)) == CoverType::Box;
    return boxes;
  }
  // Plays quickly until the energy is used up: whoever has some never waits for a source.
  static constexpr double kFast = 0.8, kUsual = 2, kCalm = 3;  // seconds from one touch to the next
  // One evening of the bot: it acts, lets a touch's time pass and compares the counts before and
  // after. Whatever differs is noted with the second at which it happened. The sitting ends with
  // the first step in which Act finds nothing to do.
  Sitting Sit(double touch = kUsual) {
    // A plot that has come due is laid before anything is counted, so its new covers belong to the
    // starting values and don't show up as a loss during play.
    rules.OpenNextPlot();
    const int locks = Locks(), orders = Model().orderIndex;
    Sitting now;
    int wish = Wish();
    // Grows when a thing is collected for the first time and also when a lock comes off, so one
    // number covers both kinds of news. Three new things and two locks fewer raise it by 5.
    const auto known = [this] { return int(Model().collectSet.size()) - Locks(); };
    int before = known(), boxes = Boxes();
    // Holds the time since a lock last came off or a customer was served. With a touch of 2 s and
    // a success in the third step it runs 2, 4, 6; longest takes the 6, then it is set to 0 and
    // the loop makes it 2 again.
    for (double wait = touch; Act(); wait += touch) {
      Wait(touch);
      now.seconds += touch;
      // Makes one entry for each full minute, the first at 60 seconds. This needs a touch shorter
      // than a minute, as a step adds one entry at most.
      if (now.seconds >= 60. * double(now.energy.size() + 1))
        now.energy.push_back(EnergySystem::GetCurrentEnergy());
      const int next = Wish();
      // The great wish in line only gives way to another when it is fulfilled, so a changed order
      // number marks that moment.
      if (std::exchange(wish, next) != next) now.wishes.push_back(now.seconds);
      const int after = known();
      // Only a rise is news. When a new plot adds locks the number falls, and that becomes the new
      // starting point without an entry.
      if (std::exchange(before, after) < after) now.news.push_back(now.seconds);
      const int closed = Boxes();
      if (std::exchange(boxes, closed) > closed) now.boxes.push_back(now.seconds);
      now.longest = std::max(now.longest, wait);
      const int opened = locks - Locks(), served = Model().orderIndex - orders;
      if (std::exchange(now.opened, opened) != opened || std::exchange(now.served, served) != served)
        wait = 0;
    }
    // The loop may also end because a source rests or because nothing can be sold. These two
    // checks make sure that it was the lack of energy, since otherwise the measured times would
    // mean nothing.
    EXPECT_FALSE(EnergySystem::CheckEnergy()) << "all sources rest";
    EXPECT_TRUE(rules.HasEmptySite()) << "the board is stuck";
    return now;
  }
  int stuck = 0;          // how often the board was full, and no two things on it matched
  int plans = 10;         // of ten steps so many are for all customers in sight, and not only for the first
  bool isPlanned = true;  // this step is

  // Stands before the members below because members are initialised in the order of their
  // declaration, and rules and guide are fetched through Run::Get. It is also destroyed after
  // them.
  engine::Run run;
  LogCapture log;  // the analytics would fill pages
  RememberingHub hub;
  MainGameController& rules = Run::Get<MainGameController>();
  GuideManager& guide = Run::Get<GuideManager>();
};

// Plays ten gardens until their last box is open. The limits apply to all seeds together: at most
// two evenings without an opened lock and at most two full boards without a pair. Each game is
// then left and entered again to compare what the server holds.
TEST_F(MergeGameTest, TheBoxesLastForThreeToFiveEveningsAndHardlyAnybodyIsStuck) {
  constexpr int kSeeds = 10, kMost = 5, kSecondChest = 400;
  int timesStuck = 0, fewest = kMost, most = 0, inVain = 0;
  std::map<int, int> left;  // boxes, after so many evenings
  for (int seed = 1; seed <= kSeeds; ++seed) {
    SCOPED_TRACE(seed);
    // Odd seeds plan for all customers and even ones only for the first, so the limits have to
    // hold for both ways of playing.
    plans = seed % 2 ? 10 : 0;
    Begin(seed);
    int evening = 0;
    bool isOver = false;
    // Held in a variable for as long as the garden is played. It is declared after the flag that
    // it sets, so it is gone before the flag is.
    const auto last = rules.onLastBox.Subscribe([&] { isOver = true; });
    while (!isOver) {
      // Ends a game whose last box never opens, and says how far it came.
      ASSERT_LT(evening, 20) << Model().orderIndex << " orders, " << Boxes() << " boxes";
      const Sitting now = Sit();
      if (HasFailure()) return;
      inVain += now.opened == 0;
      // The evening in which the last box opens adds 0, whatever covers lie there by now. Seeds
      // that are done earlier add nothing to later evenings, so the printed averages still divide
      // by all ten.
      left[++evening] += isOver ? 0 : Boxes();
      Wait(24 * 3600);
    }
    timesStuck += stuck;
    EXPECT_GE(hub.mergeScore, kSecondChest);
    fewest = std::min(fewest, evening);
    most = std::max(most, evening);

    // The player leaves and comes back to the same board: the game tells the server the same values as
    // before.
    const auto tell = [&] { hub.SendBoardChessAll(), hub.SendBoardCoverAll(), EnergySystem::CheckEnergy(); };
    // Sends the board in full both before the snapshot and after coming back, so two complete
    // states are compared and not two sets of recent changes.
    tell();
    const auto told = hub.server;
    const int order = Model().orderModel.id;
    hub.Enter();
    tell();
    for (const auto& [key, value] : told) ASSERT_EQ(hub.server[key], value) << key;
    // The loop finds values that changed or are lacking; the equal size also rules out keys that
    // only the second visit wrote.
    ASSERT_EQ(hub.server.size(), told.size());
    ASSERT_EQ(Model().orderModel.id, order);
  }
  std::printf("the last box opens in evening %d to %d, %d times stuck; left after each:", fewest, most,
              timesStuck);
  for (const auto& [evening, boxes] : left) std::printf(" %.1f", double(boxes) / kSeeds);
  std::printf("\n");
  EXPECT_LE(inVain, kSeeds / 5) << "evenings that open nothing";
  EXPECT_GE(fewest, 3);
  EXPECT_LE(most, kMost);
  EXPECT_LE(timesStuck, kSeeds / 5);
}

// Energy is scarce: one has to ask whose wish is worth it, and to keep what others want.
TEST_F(MergeGameTest, WhoThinksOfAllCustomersEarnsAQuarterMoreInAnEveningThanWhoOnlySeesTheFirst) {
  constexpr int kSeeds = 10;
  std::map<bool, int> points;
  for (const bool ahead : {false, true}) {
    plans = ahead ? 10 : 0;
    for (int seed = 1; seed <= kSeeds; ++seed) {
      SCOPED_TRACE(seed);
      Begin(seed);
      Sit();
      if (HasFailure()) return;
      points[ahead] += hub.mergeScore;
    }
  }
  std::printf("the first evening brings %d points, %d with a plan\n", points[false] / kSeeds,
              points[true] / kSeeds);
  EXPECT_GT(points[true], points[false] * 1.25);
}

// Whoever comes back finds the garden further on by the time they leave, and after a week most have more to
// reach.
TEST_F(MergeGameTest, TheGardensGoalsGrowForMoreThanAWeek) {
  constexpr int kSeeds = 6, kSittings = 14;
  // A level counts 100 points, because merging a source raises its level but may set the count
  // towards the next one back. Going from level 2 with 3 pieces to level 3 with none still reads
  // as progress, from 203 to 300.
  const auto now = [this] {
    std::pair<int, int> now{0, 0};  // levels of sources, and all that counts towards a goal
    for (const MergeGoal& goal : rules.GetGoals()) {
      const int level = goal.source ? Run::Get<ConfDataManager>().GetChess(goal.source).chessLevel : 0;
      now.first += level;
      now.second += goal.have + 100 * level;
    }
    return now;
  };
  int inVain = 0, levels = 0, atTheEnd = 0, plots = 0;
  const auto counted = rules.onNewPlot.Subscribe([&] { ++plots; });  // there, the boxes' goal begins anew
  for (int seed = 1; seed <= kSeeds; ++seed) {
    Begin(seed);
    const int first = now().first;
    for (int sitting = 0; sitting < kSittings; ++sitting) {
      const int before = now().second, laid = plots;
      Sit();
      // A sitting is in vain if the sum didn't grow and no new plot was laid. The second condition
      // is needed because a new plot resets a part of the sum, which could hide real progress.
      inVain += plots == laid && now().second <= before;
      // Fourteen sittings at half a day's distance make the week.
      Wait(12 * 3600);
    }
    levels += now().first - first;
    atTheEnd += rules.GetNextGoal().isReached;
  }
  std::printf("a week brings %d better sources; %d of %d sittings bring none nearer\n", levels / kSeeds,
              inVain, kSeeds * kSittings);
  // At most two of the six players may have reached even their next goal's end, on average each
  // must have gained seven source levels, and at most 21 of the 84 sittings may bring nothing
  // nearer.
  EXPECT_LE(atTheEnd, kSeeds / 3);
  EXPECT_GE(levels, 7 * kSeeds);
  EXPECT_LE(inVain, kSeeds * kSittings / 4);
}

// By a player who takes things as they come: of ten steps one is planned.
TEST_F(MergeGameTest, EachPartOfAnEveningBringsSomethingNew) {
  constexpr int kSeeds = 10, kEvenings = 3;
  constexpr double kPart = 5 * 60;
  int parts = 0, boring = 0;
  plans = 1;
  for (int seed = 1; seed <= kSeeds; ++seed) {
    SCOPED_TRACE(seed);
    Begin(seed);
    for (int evening = 0; evening < kEvenings; ++evening) {
      const Sitting now = Sit(kFast);
      if (HasFailure()) return;
      // Only full parts count. A sitting of 780 seconds gives two, up to 300 and up to 600, and
      // the remaining three minutes are left out, as they had less time to bring something.
      for (double part = 0; part + kPart <= now.seconds; part += kPart) {
        ++parts;
        // The start is excluded and the end included, so something that happens at exactly 300
        // seconds belongs to the first part and isn't counted twice.
        boring +=
            std::ranges::none_of(now.news, [part](double at) { return at > part && at <= part + kPart; });
      }
      Wait(24 * 3600);
    }
  }
  std::printf("%d of %d parts of an evening bring nothing new\n", boring, parts);
  EXPECT_LE(boring, parts / 6);
}

// Players are to see by the middle that energy runs out, and to ask from then on which tap is worth it.
TEST_F(MergeGameTest, TheFirstSittingLastsAndOpensUpToHalfOfTheBoxes) {
  constexpr int kSeeds = 10;
  struct Pace {
    double touch, least, most;  // the sitting's minutes
  };
  plans = 1;
  for (const Pace& pace : {Pace{kFast, 4, 6}, Pace{kUsual, 11, 13}, Pace{kCalm, 15, 20}}) {
    SCOPED_TRACE(pace.touch);
    double seconds = 0;
    std::array<int, 3> thirds{};
    int opened = 0, all = 0, wishes = 0, served = 0;
    std::vector<int> energy;
    for (int seed = 1; seed <= kSeeds; ++seed) {
      Begin(seed);
      all += Boxes();
      const Sitting now = Sit(pace.touch);
      seconds += now.seconds / kSeeds;
      wishes += !now.wishes.empty();
      served += now.served;
      opened += int(now.boxes.size());
      // Sorts a box by when it opened: at 300 of 720 seconds 3 * at / seconds is 1.25, the middle
      // third. A box in the very last step would give 3, so the index is held at 2.
      for (const double at : now.boxes) ++thirds.at(size_t(std::min(2., 3 * at / now.seconds)));
      // Sittings differ in length. The list grows to the longest one, and a sitting that is
      // already over counts as 0 energy in the later minutes.
      energy.resize(std::max(energy.size(), now.energy.size()));
      for (size_t i = 0; i < now.energy.size(); ++i) energy[i] += now.energy[i];
    }
    std::printf(
        "with a touch in %.1f s, the first sitting lasts %.1f minutes, serves %d and opens %d of %d boxes",
        pace.touch, seconds / 60, served / kSeeds, opened / kSeeds, all / kSeeds);
    for (const int boxes : thirds) {
      std::printf(", %.1f", double(boxes) / kSeeds);
      EXPECT_GE(boxes, 2 * kSeeds) << "else nothing new is seen for minutes";
    }
    std::printf(" by its thirds\n");
    std::printf("%d of %d players fulfil a great wish; energy by the minute:", wishes, kSeeds);
    for (const int now : energy) std::printf(" %d", now / kSeeds);
    std::printf("\n");
    EXPECT_GE(seconds, pace.least * 60);
    EXPECT_LE(seconds, pace.most * 60);
    // Checks the second half of the minutes only. The entries are sums over the seeds, so half of
    // the full bar is multiplied by their number.
    for (size_t minute = energy.size() / 2; minute < energy.size(); ++minute)
      EXPECT_LE(energy[minute], Model().conf->maxEnergy / 2 * kSeeds) << "who has plenty never has to choose";
    EXPECT_GE(opened, all / 3);
    EXPECT_LE(opened, all / 2);
    EXPECT_GE(wishes, kSeeds - 1);
  }
}

// Better sources make greater things, and the lesser ones for whoever has wished for them.
TEST_F(MergeGameTest, WhateverSourcesAreMergedEveryWishStaysAndCanBeFulfilled) {
  constexpr int kTaps = 80;
  const auto& tables = Run::Get<ConfDataManager>();
  hub.Enter();
  Model().Cover({0, 7}) = CoverType::Box;  // without any, the next plot would come
  for (size_t i = 0; i < Model().CellCount(); ++i) {
    if (Model().PosOf(i) == ChessPos{0, 7}) continue;
    Model().Cover(Model().PosOf(i)) = CoverType::None;
    Model().Piece(Model().PosOf(i)).reset();
  }
  const std::map<int, int> firsts{{0, 51}, {1, 61}, {2, 71}};  // by row
  for (const auto& [row, first] : firsts) Model().Piece({row, 0}).emplace(first, ChessPos{row, 0});
  // Asks first whether the source names the family at all, which saves useless taps, and then taps
  // until something of that family comes that isn't above the wanted level.
  const auto canComeOf = [&](const ChessConf& thing, int row) {
    if (std::ranges::none_of(Model().PieceAt({row, 0})->chessConf->productId,
                             [&](int id) { return tables.GetChess(id).chessType == thing.chessType; }))
      return false;
    for (int tap = 0; tap < kTaps; ++tap) {
      const ChessProduceResp made = rules.OnChessProduce({row, 0});
      if (!made.isSuccess) return false;
      const ChessConf& product = tables.GetChess(made.newChessId);
      // Taken away at once, so that neither a full board nor a piece from an earlier tap affects
      // the next one.
      Model().Piece(made.targetPos).reset();
      if (product.chessType == thing.chessType && product.chessLevel <= thing.chessLevel) return true;
    }
    return false;
  };
  std::vector<int> wishes;  // anything may be wanted, or bound
  for (const ChessConf& piece : tables.Pieces())
    if (piece.produceType == ProduceType::None) wishes.push_back(piece.id);
  const std::string wish = Model().orderModel.GetOrderContent();
  int merged = 0;
  for (int level = 1; level < 6; ++level) {
    for (const auto& [row, first] : firsts) {
      const ChessPos source{row, 0}, like{row, 1};
      // Lays the source's like beside it and merges that one onto it, so the better source stays
      // in column 0, where the next round looks for it.
      Model().Piece(like).emplace(Model().PieceAt(source)->id, like);
      ASSERT_TRUE(rules.OnChessMove(like, source).hasMerged);
      ++merged;
    }
    // Builds the order anew from its number. Its content must not depend on how good the player's
    // sources have become since.
    EXPECT_EQ(OrderModel(Model().line.front()).GetOrderContent(), wish);
    for (const int id : wishes) {
      const ChessPos alone{5, 7};  // as what a ribbon holds waits for its like
      Wait(24 * 3600);             // for all these taps
      // Leaves only the first customer, since the wishes of those in sight steer what a source
      // makes.
      Model().line.resize(1);
      Model().Piece(alone).emplace(id, alone);
      Model().Cover(alone) = CoverType::PlasticBag;
      ASSERT_TRUE(std::ranges::any_of(
          firsts, [&](const auto& one) { return canComeOf(tables.GetChess(id), one.first); }))
          << "level " << level << ": " << id;
      Model().Piece(alone).reset();
    }
  }
  EXPECT_EQ(merged, 15);
}

// Beside their things' own worth. Nobody gives energy: some of it would be lost when the bar is nearly full.
// What sources make seldom is paid better, so that nobody's wish always comes last.
TEST_F(MergeGameTest, CustomersPayByWhatTheirWishTakes) {
  // Two halves give the whole value once more, one gives half of it. A family that isn't listed
  // gets no extra.
  const std::map<int, int> halves{
      {2, 2}, {4, 1}, {5, 1}};  // of its worth again, by family: milk, flowers, wool
  hub.Enter();
  const std::set<int> orders(Model().conf->orderList.begin(), Model().conf->orderList.end());
  const auto givesEnergy = [](const OrderModel& order) {
    return std::ranges::count(order.rewards, int(OrderModel::kEnergy), &OrderModel::Reward::id) > 0;
  };
  EXPECT_FALSE(givesEnergy(OrderModel(Wish())));
  for (const int id : orders) {
    const OrderModel order(id);
    const int worth = order.CalOrderScoreReward();
    EXPECT_FALSE(givesEnergy(order)) << id;
    int slow = 0;
    for (const OrderItemModel& item : order.items) {
      const ChessConf& thing = Run::Get<ConfDataManager>().GetChess(item.chessId);
      if (const auto half = halves.find(thing.chessType); half != halves.end())
        slow += half->second * ChessModel::GetProductValue(thing.chessLevel);
    }
    // All divisions are whole numbers. With a worth of 80 and nothing slow the reward is 80 + 10 +
    // 10 = 100; if the halves add up to 160, another 80 comes on top and it is 180.
    EXPECT_EQ(order.rewards.back().num, worth + 10 + worth / 8 + slow / 2) << id;
  }
  EXPECT_GT(orders.size(), 100u);
}

// Whatever lies on the board.
TEST_F(MergeGameTest, EachDayBringsAnotherPlotAndThePlayerKeepsEverything) {
  constexpr int kPlots = 10, kOven = 53;
  int small = 0;
  hub.Enter();
  // Things that no longer fit on the board may wait among the presents, so both places count. A
  // multiset is needed, because a set wouldn't notice one of two equal ovens getting lost.
  const auto own = [this] {
    std::multiset<int> things(Model().giftQue.begin(), Model().giftQue.end());
    for (const ChessModel* piece : rules.GetFree()) things.insert(piece->id);
    return things;
  };
  const auto openAll = [this] {
    for (size_t i = 0; i < Model().CellCount(); ++i) Model().Cover(Model().PosOf(i)) = CoverType::None;
  };
  std::set<std::vector<int>> shapes;
  for (int day = 0; day < 2 * kPlots; ++day) {
    SCOPED_TRACE(day);
    openAll();
    // Fills the first day % 9 columns: none on day 0, all eight on day 8, and none again on day 9.
    for (size_t i = 0; i < Model().CellCount(); ++i)  // from an empty board to a full one
      if (int(i % 8) < day % 9)
        Model().Piece(Model().PosOf(i)).emplace(kOven, Model().PosOf(i));
      else
        Model().Piece(Model().PosOf(i)).reset();
    // The covers were removed directly, without the game noticing, so the time of the last box has
    // to be set by hand.
    Model().lastBoxTime = MergeTime::Now();
    const int before = Model().conf->id;
    const std::multiset<int> things = own();
    rules.OpenNextPlot();
    // Counts a plot that comes without any waiting. For the others the first call changes nothing,
    // and the one after a day lays the plot.
    small += Model().conf->id != before;
    Wait(24 * 3600);
    if (Model().conf->id == before) rules.OpenNextPlot();
    ASSERT_NE(Model().conf->id, before);
    EXPECT_EQ(own(), things);
    EXPECT_EQ(Boxes(), rules.GetGoals().back().need) << "all of it has come";
    // The insertion succeeds only for a shape that wasn't there before. So the first ten days must
    // all differ, and the next ten must all repeat one of them.
    EXPECT_EQ(shapes.insert(Model().conf->coverConfig).second, day < kPlots) << Model().conf->id;
    const std::multiset<int> kept = own();
    hub.Enter();
    EXPECT_EQ(own(), kept);
  }
  EXPECT_EQ(small, 2) << "one in each round comes at once";
}

TEST_F(MergeGameTest, TheLastBoxBringsWhatRibbonsWillHoldTomorrow) {
  const auto& tables = Run::Get<ConfDataManager>();
  hub.Enter();
  const ChessPos from{5, 0}, to{5, 2}, box{5, 1};
  int plots = 0;
  const auto counted = rules.onLastBox.Subscribe([&] { ++plots; });
  // Chosen directly, so that the first change starts from a known plot. After that each day begins
  // with the plot that the day before has brought.
  Model().conf = tables.FindBoard(14);  // the small one, which comes at once
  for (int day = 1; day <= 9; ++day) {
    SCOPED_TRACE(day);
    for (size_t i = 0; i < Model().CellCount(); ++i) {
      Model().Cover(Model().PosOf(i)) = CoverType::None;
      Model().Piece(Model().PosOf(i)).reset();
    }
    // Three equal things in a row, the middle one under the only box. Merging the outer two puts
    // the result beside the box, which opens it and so ends the plot.
    for (const ChessPos pos : {from, box, to}) Model().Piece(pos).emplace(1, pos);
    Model().Cover(box) = CoverType::Box;
    // Emptied before the merge, so that whatever waits there afterwards was brought by the last
    // box.
    Model().giftQue.clear();
    ASSERT_TRUE(rules.OnChessMove(from, to).hasMerged);
    ASSERT_EQ(plots, day);
    ASSERT_FALSE(Model().giftQue.empty());
    const ChessBoardConf& next = tables.GetNext(*Model().conf);
    for (const int present : Model().giftQue) {
      bool isBound = false;
      // The thing and its cover are looked up at the same index. It isn't enough that the next
      // board has the thing somewhere; it has to lie there under a bag.
      for (size_t i = 0; i < next.chessConfig.size(); ++i)
        isBound |= next.chessConfig[i] == present && next.coverConfig[i] == int(CoverType::PlasticBag);
      EXPECT_TRUE(isBound) << present;
    }
    Wait(24 * 3600);
    rules.OpenNextPlot();
    ASSERT_EQ(Model().conf->id, next.id);
  }
}

// Else players would have the best of each family within a week.
TEST_F(MergeGameTest, NoPlotThatComesLaterHoldsSources) {
  const auto& tables = Run::Get<ConfDataManager>();
  int boards = 0;
  // Counts up from 1 and stops at the first number without a board, so the boards must be numbered
  // without gaps to be all checked. The look is at each one's successor: a board that follows no
  // other may hold sources.
  for (int id = 1; const ChessBoardConf* board = tables.FindBoard(id); ++id, ++boards)
    for (const int thing : tables.GetNext(*board).chessConfig)
      if (thing != 0) EXPECT_EQ(tables.GetChess(thing).produceType, ProduceType::None) << "after " << id;
  EXPECT_GE(boards, 2);
}

TEST_F(MergeGameTest, CoveredThingsSideBySideWantDifferentOnes) {
  hub.Enter();
  int covered = 0;
  for (size_t i = 0; i < Model().CellCount(); ++i) {
    const ChessPos pos = Model().PosOf(i);
    if (!rules.CheckHasUpCover(pos)) continue;
    ++covered;
    for (const ChessPos beside : pos.GetRoundPos())
      if (rules.CheckHasUpCover(beside))
        EXPECT_NE(Model().PieceAt(beside)->id, Model().PieceAt(pos)->id) << pos.ToString();
  }
  // Without this the test would pass on a board that has hardly any covers to compare.
  EXPECT_GT(covered, 30);
}

// Its least things vanish: nobody is to find more of them at the next level.
TEST_F(MergeGameTest, EachLevelOfASourceGivesClearlyMore) {
  const auto& tables = Run::Get<ConfDataManager>();
  // The average value of one tap, by weight. With weights 3 and 1 for values 2 and 6 it is (6 + 6)
  // / 4 = 3, and the next level must then reach at least 3.9.
  const auto worth = [&](const ChessConf& source) {
    double all = 0, weights = 0;
    for (size_t i = 0; i < source.productId.size(); ++i) {
      all += source.productWeight[i] *
             ChessModel::GetProductValue(tables.GetChess(source.productId[i]).chessLevel);
      weights += source.productWeight[i];
    }
    return all / weights;
  };
  // The part of the weight that falls on things up to a level. It is compared for each level from
  // 1 to 5, so a better source can't make up for fewer of the least things with more of the second
  // least.
  const auto shareUpTo = [&](int level, const ChessConf& source) {
    double small = 0, all = 0;
    for (size_t i = 0; i < source.productId.size(); ++i) {
      all += source.productWeight[i];
      if (tables.GetChess(source.productId[i]).chessLevel <= level) small += source.productWeight[i];
    }
    return small / all;
  };
  int steps = 0;
  for (const ChessConf& piece : tables.Pieces()) {
    const ChessConf& next = tables.GetNext(piece);
    // The last level of a family is its own successor and has nothing to be compared with.
    if (piece.produceType == ProduceType::None || next.id == piece.id) continue;
    EXPECT_GE(worth(next), 1.3 * worth(piece)) << next.id;
    for (int level = 1; level <= 5; ++level)
      EXPECT_LE(shareUpTo(level, next), shareUpTo(level, piece)) << next.id;
    if (next.chessLevel >= 3) EXPECT_EQ(shareUpTo(1, next), 0) << next.id;
    ++steps;
  }
  EXPECT_GT(steps, 0);
}

// The whole lesson is played first, as its end leaves the two equal ovens. The goal names the oven
// that they become, and all that it needs is already there.
TEST_F(MergeGameTest, ASourceThatOnlyHasToBeMergedIsTheNextGoal) {
  Begin(1);
  const MergeGoal next = rules.GetNextGoal();  // the lesson ends with a second oven
  EXPECT_EQ(next.source, 52);
  EXPECT_EQ(next.have, next.need);
}

// Keeps its own idea of the line beside the game's and compares the two before each customer. It
// serves 20 more than the list has orders, so it also covers what comes after its end.
TEST_F(MergeGameTest, AnybodyInSightIsServedInAnyOrderAndNoTwoWishTheSame) {
  hub.Enter();
  const std::vector<int>& orders = Model().conf->orderList;
  // Clears the board and lays just what the first customer needs on open cells. The loop goes on
  // when all is laid, as old pieces further back have to vanish too.
  const auto serve = [&] {
    std::vector<int> pieces;
    for (const OrderItemModel& item : Model().orderModel.items)
      pieces.insert(pieces.end(), size_t(item.need), item.chessId);
    for (size_t i = 0; i < Model().CellCount(); ++i) {
      const ChessPos cell = Model().PosOf(i);
      Model().Piece(cell).reset();
      if (pieces.empty() || Model().Cover(cell) != CoverType::None) continue;
      Model().Piece(cell).emplace(pieces.back(), cell);
      pieces.pop_back();
    }
    ASSERT_TRUE(rules.OnOrderClaimClick(rules.Model().orderModel.id));
  };
  std::vector<int> line(orders.begin(), orders.begin() + 4);
  std::set<int> came(line.begin(), line.end());
  const int great = Wish();
  for (int served = 0; served < std::ssize(orders) + 20; ++served) {
    SCOPED_TRACE(served);
    ASSERT_EQ(std::vector(Model().line.begin(), Model().line.end() - 1), line);
    ASSERT_EQ(Model().line.back(), great) << "a great wish stays";
    std::set<int> wishes;
    for (const int order : Model().line)
      for (const OrderItemModel& item : OrderModel(order).items)
        ASSERT_TRUE(wishes.insert(item.chessId).second) << item.chessId;
    // Goes through the places 0, 3, 2, 1 and then again, so each place in the line is called in
    // turn.
    const int called = served * 7 % 4;
    rules.Call(line[size_t(called)]);
    ASSERT_EQ(Model().orderModel.id, line[size_t(called)]);
    hub.Enter();  // the line is kept
    ASSERT_NO_FATAL_FAILURE(serve());
    // Repeats what calling does: the called customer changes places with the first. Once served,
    // that first place goes to a newcomer, which is read from the model on the next line.
    std::swap(line[0], line[size_t(called)]);
    line[0] = Model().line.front();
    came.insert(OrderModel::RowOf(line[0]));
  }
  EXPECT_EQ(came, std::set(orders.begin(), orders.end()));
}

// Nobody likes to throw it away, and within a season the board would be full of it.
TEST_F(MergeGameTest, WhatCantBeMergedAnyFurtherIsWishedForSoon) {
  constexpr int kCustomers = 30, kFamilies = 5, kOfEach = 3;
  const auto& tables = Run::Get<ConfDataManager>();
  hub.Enter();
  const auto lay = [this](int id) {
    const ChessPos place = rules.GetNearestEmptySite({0, 0});
    Model().Piece(place).emplace(id, place);
  };
  for (size_t i = 0; i < Model().CellCount(); ++i) {
    Model().Cover(Model().PosOf(i)) = CoverType::None;
    Model().Piece(Model().PosOf(i)).reset();
  }
  for (int family = 1; family <= kFamilies; ++family)
    for (int i = 0; i < kOfEach; ++i)
      lay(tables.FindLevel(family, tables.GetMaxLevelByChessType(family))->id);
  for (int served = 0; served < kCustomers; ++served) {
    // Takes the first four places in turn and leaves out the last one, which holds the great wish.
    const OrderModel order(Model().line[size_t(served) % 4]);
    // Lays only what is lacking. Whatever is already on the board is used first, which is how the
    // greatest things get their chance to go.
    for (const OrderItemModel& item : order.items)
      while (rules.GetChessNumTotal(item.chessId) < item.need) lay(item.chessId);
    ASSERT_TRUE(rules.OnOrderClaimClick(order.id));
  }
  const auto isLast = [&](const ChessModel* piece) {
    return tables.GetNext(*piece->chessConf).id == piece->id;
  };
  EXPECT_LE(std::ranges::count_if(rules.GetFree(), isLast), kFamilies);
}

TEST_F(MergeGameTest, WhoWaitsInVainAfterAnUpdateMakesRoomForAGreatWish) {
  hub.Enter();
  const std::vector<int> line = Model().line;
  // The first has an order that is no more, and a face.
  hub.server["302"] = fmt::format("125,1010110,{},1010210,{},1010310,{},1020110,{},1020210,", line[0],
                                  line[1], line[2], line[3]);
  hub.Enter();
  // Five customers were stored and none with a great wish. The one with the unknown order is
  // dropped, the other four keep their sequence, and the free place at the end goes to a great
  // wish.
  EXPECT_EQ(std::vector(Model().line.begin(), Model().line.end() - 1),
            std::vector(line.begin(), line.end() - 1));
  EXPECT_TRUE(OrderModel::IsGreatWish(Model().line.back()));
  // The stored numbers alternate between order and face. The face must stay with its own order
  // when the entry before it is dropped.
  EXPECT_EQ(Model().faces.at(line[0]), 1010210);
}

// It takes a part of a sitting, whatever the player's sources are. What nobody has asked for yet is wanted,
// too, once its family's turn comes.
TEST_F(MergeGameTest, SomebodyAlwaysWishesForSomethingGreatAndThePlayersSourcesSuffice) {
  constexpr float kFewest = 15, kMost = 100;  // taps
  const auto& tables = Run::Get<ConfDataManager>();
  hub.Enter();
  const ChessPos made{0, 0}, unwanted{0, 1};
  std::set<int> wanted;
  for (int level = 1; level <= 6; ++level) {
    std::map<int, float> yields;
    for (int served = 0; served < 10; ++served) {
      SCOPED_TRACE(fmt::format("level {}, {} served", level, served));
      for (size_t i = 0; i < Model().CellCount(); ++i) {
        Model().Cover(Model().PosOf(i)) = CoverType::None;
        Model().Piece(Model().PosOf(i)).reset();
      }
      for (const int first : {51, 61, 71}) {
        const ChessPos pos{1, first / 10};
        Model().Piece(pos).emplace(first + level - 1, pos);
        // Merging into a map keeps entries that are there. The board has the same sources in all
        // ten rounds, so the yields of the first round stay valid until the next level.
        yields.merge(tables.GetYield(*Model().Piece(pos)->chessConf));
      }
      const OrderModel wish(Wish());
      const ChessConf& thing = tables.GetChess(wish.items.front().chessId);
      Model().Piece(made).emplace(thing.id, made);
      const bool isOneThere = served >= 5;
      // The families take turns from 1 to 5 and then start over: after 2 comes 3, after 5 comes 1.
      const ChessConf& next = *tables.FindLevel(thing.chessType % 5 + 1, 8);
      if (isOneThere) Model().Piece(unwanted).emplace(next.id, unwanted);
      ASSERT_TRUE(rules.OnOrderClaimClick(wish.id));
      ASSERT_EQ(std::ranges::count_if(Model().line, OrderModel::IsGreatWish), 1);
      const ChessConf& now = tables.GetChess(OrderModel(Wish()).items.front().chessId);
      EXPECT_EQ(now.chessType, next.chessType) << "another family each time";
      if (isOneThere) EXPECT_GE(now.chessLevel, next.chessLevel) << "it lies there";
      // The value of the wish divided by what a tap yields of its family. A value of 128 at a
      // yield of 4 takes 32 taps, which lies within the limits. A wish for the family's last level
      // is exempt, as it can't be made any greater.
      const float taps = float(ChessModel::GetProductValue(now.chessLevel)) / yields.at(now.chessType);
      if (!isOneThere && now.chessLevel < tables.GetMaxLevelByChessType(now.chessType))
        EXPECT_TRUE(taps >= kFewest && taps <= kMost) << now.id << ": " << taps;
      wanted.insert(now.id);
    }
  }
  EXPECT_GE(wanted.size(), 15u);
}

// Sources come only with orders, and who merges all of them at once must still get the like of a covered one.
TEST_F(MergeGameTest, NoCoveredSourceWaitsInVainForItsLike) {
  hub.Enter();
  const auto& tables = Run::Get<ConfDataManager>();
  std::map<int, int> given;  // by family, counted in sources of level 1
  const auto give = [&](int id, int count) {
    // A source of level 3 takes four of level 1, so it counts as 1 << 2. Anything that isn't a
    // source, or isn't a piece at all, is passed over.
    if (const ChessConf* piece = tables.FindChess(id); piece && piece->produceType != ProduceType::None)
      given[piece->chessType] += count << (piece->chessLevel - 1);
  };
  for (const int id : Model().conf->giftBox) give(id, 1);
  for (const int order : Model().conf->orderList) {
    const OrderConf& row = tables.GetOrder(order);
    for (size_t i = 0; i < row.reward.size(); ++i) give(row.reward[i], row.rewardNum[i]);
  }
  std::vector<const ChessConf*> covered;
  for (size_t i = 0; i < Model().CellCount(); ++i) {
    const ChessModel* piece = Model().PieceAt(Model().PosOf(i));
    if (!piece || !piece->CheckIsProduceChess()) continue;
    // Covered sources above level 1 are the ones that wait. The rest, including those of level 1
    // under a cover, count as something the player gets.
    if (rules.CheckHasUpCover(piece->chessPos) && piece->Level() > 1)
      covered.push_back(piece->chessConf);
    else
      give(piece->id, 1);
  }
  EXPECT_EQ(covered.size(), 3u);
  // Merging everything works like adding in binary: a source of level n is left over if bit n - 1
  // is set. A sum of 6 ends as one of level 3 and one of level 2, so a covered level 2 source
  // finds its like, but one of level 1 wouldn't.
  for (const ChessConf* source : covered)
    EXPECT_TRUE(given[source->chessType] >> (source->chessLevel - 1) & 1)
        << source->id << ": " << given[source->chessType];
}

// Whatever players do first, each step asks for something that can be done, until the last.
TEST_F(MergeGameTest, TheLessonGoesOnWhateverElseThePlayerDoes) {
  const auto tell = [this] { guide.OnDeed(MergeGuideType::None); };  // as the board's view does
  // The returned function runs much later, inside the tutorial, so it keeps its own copy of the
  // cell and looks for the empty place only then.
  const auto move = [&](ChessPos from) {
    return [=, this] {
      const ChessPos to = rules.GetNearestEmptySite(from);
      EXPECT_EQ(rules.OnChessMove(from, to).isSuccess, Model().PieceAt(to) != nullptr);
      tell();
    };
  };
  const std::map<std::string, std::function<void()>> deeds{
      {"takes a present", [&] { rules.OnGiftBoxClick(); }},
      {"takes all presents",
       [&] {
         while (rules.OnGiftBoxClick() != ChessPos{}) continue;
       }},
      {"makes something",
       [&] {
         EXPECT_TRUE(rules.OnChessProduce({5, 3}).isSuccess);
       }},
      {"fills the board",
       [&] {
         while (rules.OnChessProduce({5, 3}).isSuccess) continue;
       }},
      {"moves the source", move({5, 3})},
      {"moves what it made", move({5, 2})},
      {"moves its like", move({4, 1})},
      {"removes the next",
       [&] {
         rules.SellChess({3, 2}), tell();
       }},
      {"calls somebody", [&] { rules.Call(Model().line[1]), tell(); }},
      {"merges",
       [&] {
         if (const auto pair = ResolutionFinder::GetMergeAns(); !pair.empty())
           EXPECT_TRUE(rules.OnChessMove(pair[1], pair[0]).hasMerged);
       }},
      {"serves", [&] { rules.OnOrderClaimClick(Model().orderModel.id); }}};
  for (const auto& [what, deed] : deeds) {
    for (int step = 0; step < 7; ++step) {
      SCOPED_TRACE(fmt::format("before step {} the player {}", step, what));
      hub.server = hub.first;
      hub.Enter();
      // An ASSERT inside PlayTutorial only leaves that method. The wrapper makes this test stop
      // too, instead of going on with a half-finished lesson.
      ASSERT_NO_FATAL_FAILURE(PlayTutorial(step, deed));
      hub.Enter();
      guide.Init();
      EXPECT_FALSE(guide.IsInGuide()) << "once is enough";
    }
  }
}

TEST(ChessPosTest, NeighboursEndWhereTheBoardDoes) {
  const std::vector<ChessPos> corner{{0, 0}, {0, 1}, {1, 0}, {1, 1}};
  // The cell itself is part of its neighbourhood, and the cells come row by row, as vectors
  // compare in order.
  EXPECT_EQ((ChessPos{0, 0}.GetValidRoundPos(9, 7)), corner);
  EXPECT_FLOAT_EQ(ChessPos::Distance({0, 0}, {3, 4}), 5);
}

TEST_F(MergeGameTest, EverySourceGivesAllThatItNames) {
  for (const ChessConf& piece : Run::Get<ConfDataManager>().Pieces()) {
    if (piece.produceType == ProduceType::None) continue;
    ChessModel source(piece.id, {0, 0});
    std::set<int> made;
    // Only asks for products and doesn't call OnProduce, so one source can be asked 300 times.
    // That many draws are to bring up even its rarest product.
    for (int i = 0; i < 300; ++i) made.insert(source.GetProductId(false));
    EXPECT_EQ(made, std::set(piece.productId.begin(), piece.productId.end())) << piece.id;
  }
}

// Luck is steered: whoever waits for flowers gets them after three fruits at the latest.
TEST_F(MergeGameTest, ASourceGivesWhatACustomerInSightWantsBeforeLong) {
  hub.Enter();
  Model().line.front() = 10;  // wants flowers
  rules.FillLine();
  const int grass = Model().orderModel.items.front().chessId;
  const ChessPos bush{5, 3};
  for (int seed = 1; seed <= 50; ++seed) {
    Run::Get<engine::Random>().seed(uint64_t(seed));
    // A new piece, so that nothing remembered from the seed before shortens the wait.
    Model().Piece(bush).emplace(61, bush);
    int taps = 0;
    for (bool isThere = false; !isThere; ++taps) {
      const ChessProduceResp made = rules.OnChessProduce(bush);
      ASSERT_TRUE(made.isSuccess);
      isThere = Run::Get<ConfDataManager>().GetChess(made.newChessId).chessType ==
                Run::Get<ConfDataManager>().GetChess(grass).chessType;
      Model().Piece(made.targetPos).reset();
    }
    EXPECT_LE(taps, 4);
    Wait(600);
  }
}

// Else a full board would be the end.
TEST_F(MergeGameTest, WhatTakesTheLastPlaceCanBeMerged) {
  hub.Enter();
  const ChessPos bush{5, 3}, last{0, 0};
  const int strawberry = 16, grass = 23;
  // Puts a different thing on each cell, so no two can match. Strawberry is left out while grass
  // stays in, and that makes grass the only product of the bush with a like on the board.
  auto piece = Run::Get<ConfDataManager>().Pieces().begin();
  for (size_t i = 0; i < Model().CellCount(); ++i, ++piece) {
    if (piece->id == strawberry) ++piece;
    Model().Cover(Model().PosOf(i)) = CoverType::None;
    Model().Piece(Model().PosOf(i)).emplace(piece->id, Model().PosOf(i));
  }
  Model().Piece(bush).emplace(61, bush);
  ASSERT_TRUE(ResolutionFinder::GetMergeAns().empty());
  for (int i = 0; i < 20; ++i) {
    // Frees the only empty cell again, so each of the twenty taps has to fill the board's last
    // place.
    Model().Piece(last).reset();
    ASSERT_EQ(rules.OnChessProduce(bush).newChessId, grass);
  }
}

TEST_F(MergeGameTest, ASourceThatIsNearlyEmptyStillMakesSmallThingsWhateverIsWanted) {
  hub.Enter();
  const int strawberry = 16, grass = 23;
  // Used up to its last point and then asked for things one level above its small ones. The wish
  // must not make it promise more than it has left.
  ChessModel bush(62, {5, 3});
  while (bush.RemaindValuePoint() > 1) bush.OnProduce(grass);
  for (int i = 0; i < 20; ++i)
    ASSERT_THAT(bush.GetProductId(false, {strawberry + 1, grass + 1}, 0), testing::AnyOf(strawberry, grass));
}

// An empty producer rests until it is full again, also when the game is left meanwhile.
TEST_F(MergeGameTest, AProducerThatRestsKeepsWhatItHasRegained) {
  hub.Enter();
  ChessModel oven(51, {5, 3});
  const int full = oven.RemaindValuePoint();  // comes back in 600 seconds
  // Each call uses one point here, so as many calls as there are points empty it and start the
  // rest.
  for (int i = 0; i < full; ++i) oven.OnProduce(1);
  EXPECT_EQ(oven.GetRecoverTime(), 600);
  Wait(305);
  EXPECT_FALSE(oven.CheckIsCanProduce());
  EXPECT_EQ(oven.GetRecoverTime(), 296);
  EXPECT_EQ(oven.RemainedCoolDownTime(), 295);
  ChessModel again(oven.GetSavedData());
  EXPECT_EQ(again.GetRecoverTime(), 296);
  // Together with the 305 seconds from before this makes 599, one short of the full time. The
  // restored oven must still rest, and the next second brings back all points at once, not one by
  // one.
  Wait(294);
  EXPECT_FALSE(again.CheckIsCanProduce());
  Wait(1);
  EXPECT_EQ(again.RemaindValuePoint(), full);
}

TEST_F(MergeGameTest, EnergyComesBackFromTheFirstPointThatWasSpent) {
  hub.Enter();
  const int most = Model().conf->maxEnergy;
  ASSERT_TRUE(EnergySystem::ConsumeEnergy(3));
  // Three points are missing. 620 seconds bring back two and leave 20 towards the third, so 280
  // remain. Entering again must not lose those 20 seconds.
  Wait(620);  // a point comes back in 300 seconds
  EXPECT_EQ(EnergySystem::GetCurrentEnergy(), most - 1);
  EXPECT_EQ(EnergySystem::GetCurrentCountDown(), 280);
  hub.Enter();
  EXPECT_EQ(EnergySystem::GetCurrentCountDown(), 280);
  // A negative amount gives energy. It stops at the full bar: nine of the ten points are lost
  // here, as only one was missing.
  EXPECT_TRUE(EnergySystem::ConsumeEnergy(-10));
  EXPECT_EQ(EnergySystem::GetCurrentEnergy(), most);
  EXPECT_FALSE(EnergySystem::ConsumeEnergy(most + 1));
}

TEST_F(MergeGameTest, EnergyFromWhenABarHeldMoreIsSpentPointByPoint) {
  hub.Enter();
  const int most = Model().conf->maxEnergy;
  hub.server["201"] = std::to_string(most + 80);
  hub.Enter();
  EXPECT_TRUE(EnergySystem::ConsumeAnEnergy());
  EXPECT_EQ(EnergySystem::GetCurrentEnergy(), most + 79);
  // Above the full bar a gift adds nothing, but it doesn't cut the rest down to the bar either.
  // The 3000 seconds, enough for ten points, change nothing as well.
  EXPECT_TRUE(EnergySystem::ConsumeEnergy(-10));
  Wait(3000);
  EXPECT_EQ(EnergySystem::GetCurrentEnergy(), most + 79) << "there is no room for more";
  // Takes it from 79 above the bar to one below. From there the usual recovery runs, and 310
  // seconds are enough for the one point.
  EXPECT_TRUE(EnergySystem::ConsumeEnergy(80));
  Wait(310);
  EXPECT_EQ(EnergySystem::GetCurrentEnergy(), most) << "it comes back as ever";
}

// Such times come from a device whose clock was ahead.
TEST_F(MergeGameTest, TimesThatLieAheadHoldNothingUp) {
  hub.Enter();
  ASSERT_TRUE(EnergySystem::ConsumeEnergy(2));
  ChessModel oven(51, {5, 3});
  const int full = oven.RemaindValuePoint();
  for (int i = 0; i < full; ++i) oven.OnProduce(1);
  ChessSavedData ahead = oven.GetSavedData();
  ahead.lastConsumTime = "2199-01-01T00:00:00.000Z";
  hub.server["202"] = "01/01/2199 00:00:00";
  // The last digits of the key are the row and column, so this is the piece at {5, 3}. It is saved
  // as emptied at a time that lies far ahead.
  hub.server["1000503"] = engine::ToJson(ahead);
  hub.Enter();
  // Just over the 600 seconds that both need, two energy points at 300 each and the oven's rest.
  // Waiting must count from the return at the latest, not from the saved times.
  Wait(601);
  EXPECT_EQ(EnergySystem::GetCurrentEnergy(), Model().conf->maxEnergy);
  EXPECT_EQ(Model().PieceAt({5, 3})->RemaindValuePoint(), full);
}

// Spoils one piece and the line, and adds a sound piece under the key of a cell that the board
// doesn't have. The piece at {4, 1} and the energy must come through unharmed.
TEST_F(MergeGameTest, AValueThatCantBeReadCostsOnlyItself) {
  hub.Enter();
  hub.server["1000503"] = "{broken";
  hub.server["302"] = "999";
  hub.server["1009999"] = hub.server["1000401"];
  hub.Enter();
  EXPECT_FALSE(Model().PieceAt({5, 3}));
  EXPECT_TRUE(Model().PieceAt({4, 1}));
  EXPECT_EQ(Model().energyNum, Model().conf->maxEnergy);
}

}  // namespace
}  // namespace game
