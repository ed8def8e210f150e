#include "game/minigames/tilematch/rules/MatchSolver.h"

#include <unordered_set>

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
      mix(size_t(holder) << 16 | size_t(board.holders[holder].GetListLength()) << 8 |
          size_t(top && top->isNotHide));
      if (top && top->IsStar()) mix(size_t(board.holders[holder].starBlood));
    }
  return hash;
}

// How much a tap is worth. A star that is about to leave is taken, if there is room; completing three is
// next, then beginning what is soon complete: more of the kind lie open.
int Promise(const BattleManager& match, int holder) {
  const PlaceHolder& stack = match.boardController.holders[holder];
  const ChessControl& piece = *stack.GetTopChess();
  if (piece.IsKey()) return 1000;
  if (piece.IsStar() && stack.starBlood <= 2) return 900;
  const int id = piece.chessData.id;
  int inRow = 0, open = 0;
  for (const ChessControl& other : match.stagingAreaController.animalsPlaceHolderList)
    inRow += other.chessData.id == id;
  for (int other : MatchSolver::Moves(match))
    open += match.boardController.holders[other].GetTopChess()->chessData.id == id;
  if (inRow + open >= 3) return 500 + inRow * 100 + open;
  return inRow * 50 + open * 10 + stack.GetListLength();
}

class Search {
 public:
  Search(int taps, int stars) : left_(taps), stars_(stars) {}

  bool From(const BattleManager& match) {
    if (!seen_.insert(Signature(match)).second || match.StarsInReach() < stars_) return false;
    std::vector<std::pair<int, int>> moves;  // the most promising first
    for (int holder : MatchSolver::Moves(match)) moves.emplace_back(-Promise(match, holder), holder);
    std::ranges::stable_sort(moves, {}, &std::pair<int, int>::first);
    for (const auto& [promise, holder] : moves) {
      if (left_-- <= 0) return false;
      BattleManager next = match;
      path.push_back(holder);
      const bool isWon = MatchSolver::Play(next, holder);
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

}  // namespace

int MatchSolver::CarefulCrowd(BattleManager match) {
  int most = 0;
  for (bool isWon = false; !isWon;) {
    const std::vector<int> moves = Moves(match);
    if (moves.empty()) return match.queueListLength;
    const int next = *std::ranges::max_element(moves, {}, [&](int holder) { return Promise(match, holder); });
    isWon = Play(match, next);
    most = std::max(most, match.stagingAreaController.Length());
  }
  return most;
}

int MatchSolver::LeastCrowd(BattleManager match, int taps) {
  const int full = match.queueListLength;
  for (match.queueListLength = 2; match.queueListLength < full; ++match.queueListLength)
    if (Solve(match, 0, taps)) break;
  return match.queueListLength - 1;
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
  while (true) {
    const int before = match.stagingAreaController.Length();
    if (match.IsVictoryOrDefeat() == BattleManager::Judgement::Victory) return true;
    if (match.stagingAreaController.Length() == before) return false;
  }
}

std::optional<std::vector<int>> MatchSolver::Solve(const BattleManager& match, int stars, int taps) {
  Search search(taps, stars);
  if (!search.From(match)) return {};
  return search.path;
}

}  // namespace game::AnimalMatch
