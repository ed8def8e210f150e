/*
 * Plays matches ahead on copies, to see whether and how easily they can be won. Moves lists what
 * can be tapped and Play carries out one tap with its consequences; the search and the simulated
 * players are both built on these two. The search goes depth first under a budget of taps, skips
 * states it has met and tries the greatest promise first. The simulated players go by that same
 * promise or by mere position, with a fixed seed, so equal starts give equal counts.
 */
#include "game/minigames/tilematch/rules/MatchSolver.h"

#include <unordered_set>

#include "game/minigames/tilematch/rules/RandomLevelsNew.h"

namespace game::AnimalMatch {

namespace {

// What decides how a match can go on.
size_t Signature(const BattleManager& match) {
  size_t hash = match.clickNum % 2;
  const auto mix = [&hash](size_t value) { hash = (hash ^ value) * 0x9E3779B97F4A7C15, hash ^= hash >> 29; };
  const BoardController& board = match.boardController;
  for (const auto& row : board.curPlaceHolder)
    for (int holder : row) {
      const ChessControl* top = board.holders[holder].GetTopChess();
      // The three values don't overlap while a stack has fewer than 256 pieces: stack 3 with two
      // pieces and a lit top gives 3 * 65536 + 2 * 256 + 1 = 197121. The order of mixing counts
      // too, so stacks that have changed cells make another state.
      mix(size_t(holder) << 16 | size_t(board.holders[holder].GetListLength()) << 8 |
          size_t(top && top->isNotHide));
      if (top && top->IsStar()) mix(size_t(board.holders[holder].starBlood));
    }
  return hash;
}

// What a player sees: how many of each kind lie in the row, and how many could be taken.
class Sight {
 public:
  // Kinds are the indices of both tables, so the greatest one sets their size; `kinds` mustn't be
  // empty.
  explicit Sight(const BattleManager& match)
      : match_(match), inRow_(size_t(std::ranges::max(match.kinds)) + 1), open_(inRow_) {
    for (const ChessControl& piece : match.stagingAreaController.animalsPlaceHolderList)
      ++inRow_[size_t(piece.chessData.id)];
    for (const int holder : MatchSolver::Moves(match))
      if (const ChessControl* top = match.boardController.holders[size_t(holder)].GetTopChess();
          !top->IsKey())
        ++open_[size_t(top->chessData.id)];
  }

  // How much a tap is worth. A star that is about to leave is taken, if there is room; completing three is
  // next, then beginning what is soon complete: more of the kind lie open, or will by this tap. Else it is
  // best to free somebody for whom others wait in the row.
  int Promise(int holder) const {
    const PlaceHolder& stack = match_.boardController.holders[size_t(holder)];
    const ChessControl& piece = *stack.GetTopChess();
    if (piece.IsKey()) return 1000;
    if (piece.IsStar() && stack.starBlood <= 2) return 900;
    const size_t kind = size_t(piece.chessData.id);
    const int missing = 3 - inRow_[kind] % 3;
    const std::vector<int> freed = Freed(holder);
    int waiting = 0;
    for (const int other : freed) waiting += inRow_[size_t(other)];
    const int soon = open_[kind] + int(std::ranges::count(freed, int(kind)));
    const bool fits = match_.stagingAreaController.Length() + missing <= match_.queueListLength;
    // The fewer are missing the better: 700 for the last of three, 600 for the second, 500 for the
    // first, and on top of that what the tap frees.
    if (fits && soon >= missing) return 800 - missing * 100 + waiting * 10 + int(freed.size());
    return inRow_[kind] * 40 + open_[kind] * 10 + waiting * 20 + int(freed.size()) * 5;
  }

 private:
  // The kinds that can be taken once this piece is gone, as far as one sees them.
  std::vector<int> Freed(int holder) const {
    const BoardController& board = match_.boardController;
    const PlaceHolder& stack = board.holders[size_t(holder)];
    // While pieces lie below, only the next one counts; the neighbours matter when the last piece
    // goes.
    if (stack.CheckIsStack()) return {stack.handleChessList[stack.handleChessList.size() - 2].chessData.id};
    std::vector<int> freed;
    const ChessPosition at = board.GetPlaceHolderRanks(holder);
    for (const ChessPosition near : BoardController::GetOddNumberAdjacentCoordinates(at.row, at.col)) {
      const int neighbour = board.HolderAt(near);
      const ChessControl* top =
          neighbour == BoardController::kNone ? nullptr : board.holders[size_t(neighbour)].GetTopChess();
      // Promise uses these ids as indices, so what is no animal must stay out.
      if (top && !top->isNotHide && top->chessData.id >= 0 && !top->IsBoxHiden() && !top->IsPrison())
        freed.push_back(top->chessData.id);
    }
    return freed;
  }

  // The counts belong to the state at construction; after a tap a new Sight is needed.
  const BattleManager& match_;
  std::vector<int> inRow_, open_;
};

class Search {
 public:
  Search(int taps, int stars) : left_(taps), stars_(stars) {}

  bool From(const BattleManager& match) {
    if (!seen_.insert(Signature(match)).second || match.StarsInReach() < stars_) return false;
    const Sight sight(match);
    std::vector<std::pair<int, int>> moves;  // the most promising first
    for (int holder : MatchSolver::Moves(match)) moves.emplace_back(-sight.Promise(holder), holder);
    std::ranges::stable_sort(moves, {}, &std::pair<int, int>::first);
    for (const auto& [promise, holder] : moves) {
      // The whole recursion shares this budget: once it is used up, the levels above give up at
      // their next tap too, and false then proves nothing.
      if (left_-- <= 0) return false;
      BattleManager next = match;
      path.push_back(holder);
      const bool isWon = MatchSolver::Play(next, holder);
      // A win with too few stars isn't played on, and a full row is a dead end. On success the
      // path keeps its taps, else the last one is taken back.
      if (isWon ? next.starNum >= stars_ : !next.IsAnimalsPlaceHolderListFull() && From(next)) return true;
      path.pop_back();
    }
    return false;
  }

  std::vector<int> path;

 private:
  int left_, stars_;
  std::unordered_set<size_t> seen_;
};

// A key takes no place, and may let out who is missing. Or they hang on a balloon.
bool CanThreeLeave(const BattleManager& match) {
  const int length = match.stagingAreaController.Length();
  const auto isThird = [&](const ChessControl& piece) {
    StagingAreaController row = match.stagingAreaController;
    row.AddAnimalPlaceHolderToList(piece);
    return row.ThreeDisappear();
  };
  // A tap leads on when it makes the row shorter: from 6, the third of a kind gives 6 + 1 - 3 = 4.
  // Otherwise the same question is asked from the new state, until no moves are left.
  const auto leadsOn = [&](int holder) {
    BattleManager next = match;
    return MatchSolver::Play(next, holder) || next.stagingAreaController.Length() < length ||
           CanThreeLeave(next);
  };
  return std::ranges::any_of(match.lastThreeAnimalChess, isThird) ||
         std::ranges::any_of(MatchSolver::Moves(match), leadsOn);
}

}  // namespace

int MatchSolver::ThoughtfulWins(const BattleManager& start, int games) {
  constexpr int kOverlooked = 8;  // one of so many
  std::minstd_rand random(1);
  int wins = 0;
  for (int game = 0; game < games; ++game) {
    BattleManager match = start;
    bool isWon = false;
    while (!isWon) {
      const std::vector<int> moves = Moves(match);
      if (moves.empty()) break;
      const Sight sight(match);
      int next = moves.front(), most = -1;
      for (const int holder : moves) {
        if (random() / 8 % kOverlooked == 0) continue;
        // Times four leaves room for a random 0 to 3, so chance decides only between equal
        // promises: 95 gives 380 to 383, 96 at least 384.
        const int promise = sight.Promise(holder) * 4 + int(random() / 8 % 4);  // either of two alike
        if (promise > most) most = promise, next = holder;
      }
      isWon = Play(match, next);
    }
    wins += isWon;
  }
  return wins;
}

MatchSolver::Band MatchSolver::WantedWins(int level) {
  constexpr int kLessons = 2, kUpToHard[] = {24, 78, 71, 64, 57}, kOff = 5;
  if (level <= kLessons) return {100, 100};
  // Level 7 takes entry 2 and so wants 66 to 76 wins; a hard level takes entry 0 and wants 19 to
  // 29.
  const int wins = kUpToHard[RandomLevelsNew::IsHard(level) ? 0 : level % 5];
  return {wins - kOff, wins + kOff};
}

MatchSolver::Band MatchSolver::WantedPlaces(int level) {
  return RandomLevelsNew::IsHard(level) ? Band{6, BattleManager::kQueueCapacity} : Band{3, 5};
}

int MatchSolver::CarelessWins(const BattleManager& start) {
  std::minstd_rand random(1);  // the same games for all levels, on every machine
  int wins = 0;
  for (int game = 0; game < 10; ++game) {
    BattleManager match = start;
    bool isWon = false;
    while (!isWon && !match.IsAnimalsPlaceHolderListFull()) {
      const std::vector<int> moves = Moves(match);
      if (moves.empty()) break;
      const size_t choice = std::min<size_t>(moves.size(), game == 0 ? 1 : 4);
      isWon = Play(match, moves[random() / 8 % choice]);
    }
    wins += isWon;
  }
  return wins;
}

bool MatchSolver::HelpsOneMorePlace(BattleManager match) {
  match.ReviveShowQueueView();
  return CanThreeLeave(match);
}

// The order matters: careless players choose from the front of this list, and the search keeps it
// among equal promises.
std::vector<int> MatchSolver::Moves(const BattleManager& match) {
  std::vector<int> moves;
  for (const auto& row : match.boardController.curPlaceHolder)
    for (int holder : row)
      if (match.CanTake(holder)) moves.push_back(holder);
  return moves;
}

bool MatchSolver::Play(BattleManager& match, int holder) {
  match.Tap(holder);
  if (match.keyTaken) match.OpenWalls();
  // Asking for the verdict can change the row, so it is asked again until the length stays the
  // same. False means not won, which needn't be lost.
  while (true) {
    const int before = match.stagingAreaController.Length();
    if (match.IsVictoryOrDefeat() == BattleManager::Judgement::Victory) return true;
    if (match.stagingAreaController.Length() == before) return false;
  }
}

int MatchSolver::PlacesNeeded(BattleManager match) {
  constexpr int kTaps = 5'000;
  // Begins one place below the given length: if 6 and 5 work and 4 doesn't, the result is 5. When
  // the first try fails, the given length comes back without having been tried.
  do --match.queueListLength;
  while (Solve(match, 0, kTaps));
  return match.queueListLength + 1;
}

std::optional<std::vector<int>> MatchSolver::Solve(const BattleManager& match, int stars, int taps) {
  Search search(taps, stars);
  if (!search.From(match)) return {};
  return search.path;
}

}  // namespace game::AnimalMatch
