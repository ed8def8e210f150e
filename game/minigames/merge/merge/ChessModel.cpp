/*
 * Holds the state of a piece on the merge board, above all the points that a producer spends on
 * its products and regains with time. No timer runs for this: the points are brought up to date
 * from the time passed whenever they are asked for. A producer that has spent its last point cools
 * down, and gives nothing until it is full again. GetProductId only chooses a product; OnProduce
 * then takes its price. The cell helpers measure distances and list neighbours.
 */
#include "game/minigames/merge/merge/ChessModel.h"

#include <cmath>

#include "engine/core/Log.h"
#include "engine/core/Random.h"

namespace game {

// --- Cells ---

std::string ChessPos::ToString() const { return fmt::format("({},{})", row, col); }

// Steps along rows and columns: from (0,0) to (2,3) it is 5, where Distance gives about 3.6.
int ChessPos::StepDistance(ChessPos a, ChessPos b) {
  return std::abs(a.row - b.row) + std::abs(a.col - b.col);
}

float ChessPos::Distance(ChessPos a, ChessPos b) {
  return std::hypot(float(a.row - b.row), float(a.col - b.col));
}

// The block of up to 3 by 3 cells cut off at the board's edges, with the cell itself among them.
std::vector<ChessPos> ChessPos::GetValidRoundPos(int rows, int columns) const {
  std::vector<ChessPos> cells;
  for (int r = std::max(0, row - 1); r <= std::min(rows - 1, row + 1); ++r)
    for (int c = std::max(0, col - 1); c <= std::min(columns - 1, col + 1); ++c) cells.push_back({r, c});
  return cells;
}

std::vector<ChessPos> ChessPos::GetRoundPos() const { return {GetLeft(), GetRight(), GetUp(), GetDown()}; }

// --- Pieces ---

ChessModel::ChessModel(int id, ChessPos pos)
    : id(id),
      chessConf(&Run::Get<ConfDataManager>().GetChess(id)),
      chessPos(pos),
      remaindValuePoint_(chessConf->produceValue),
      lastConsumTime_(MergeTime::Now()) {}

// The first constructor has set the time to now. That stays if the saved one can't be read, and a
// saved time in the future is cut back to it.
ChessModel::ChessModel(const ChessSavedData& data) : ChessModel(data.id, data.chessPos) {
  remaindValuePoint_ = std::clamp(data.remaindValuePoint, 0, chessConf->produceValue);
  isInCoolDown_ = data.isInCoolDown;
  if (const auto time = MergeTime::FromIso(data.lastConsumTime))
    lastConsumTime_ = std::min(*time, lastConsumTime_);
}

void ChessModel::UpdateRemaindValue() {
  if (remaindValuePoint_ < chessConf->produceValue) {
    // With 60 seconds a point and 150 passed, 2 points are added and the time moves on by 120,
    // which leaves 30 for the next.
    const double step = SecondsPerPoint(),
                 points = std::floor(MergeTime::SecondsSince(lastConsumTime_) / step);
    if (points < 1) return;
    // What has passed of the next point still counts.
    lastConsumTime_ += std::chrono::milliseconds(std::llround(step * points * 1000));
    remaindValuePoint_ = int(std::min<double>(remaindValuePoint_ + points, chessConf->produceValue));
    // Still short of full, so a cooldown goes on although points have come back.
    if (remaindValuePoint_ < chessConf->produceValue) return;
  }
  isInCoolDown_ = false;
}

int ChessModel::RemaindValuePoint() { return IsInCoolDown() ? 0 : remaindValuePoint_; }

bool ChessModel::IsInCoolDown() {
  UpdateRemaindValue();
  return isInCoolDown_;
}

bool ChessModel::SufficesFor(int product) {
  return GetProductValue(Run::Get<ConfDataManager>().GetChess(product).chessLevel) <= RemaindValuePoint();
}

bool ChessModel::CheckIsCanProduce() {
  return std::ranges::any_of(chessConf->productId, [this](int product) { return SufficesFor(product); });
}

int ChessModel::GetRecoverTime() {
  if (!IsInCoolDown()) return 0;
  return int(std::ceil(SecondsPerPoint() * (chessConf->produceValue - remaindValuePoint_)));
}

// GetRecoverTime counts whole points from lastConsumTime_, so the part already waited is taken off
// here: 3 missing points of 60 seconds, 30 seconds in, leave 150. It is at least 1 while the
// cooldown lasts.
int ChessModel::RemainedCoolDownTime() {
  const int time = GetRecoverTime();
  return time == 0 ? 0 : std::max(1, int(std::ceil(time - MergeTime::SecondsSince(lastConsumTime_))));
}

void ChessModel::ConsumeValue(int points) {
  // While the piece is full its time stands still. Without a new start here, the idle time would
  // at once count as regained points.
  if (remaindValuePoint_ == chessConf->produceValue) lastConsumTime_ = MergeTime::Now();
  remaindValuePoint_ = std::max(0, RemaindValuePoint() - points);
  if (remaindValuePoint_ < 1) isInCoolDown_ = true;
}

int ChessModel::GetProductId(bool weightiest, const std::vector<int>& wanted, int mostInVain,
                             const std::vector<int>& fitting) {
  const auto suffices = [this](int product) { return SufficesFor(product); };
  // After mostInVain choices in a row without a wanted product, only wanted ones are drawn,
  // provided the points suffice for one of them.
  const bool isDue = inVain_ >= mostInVain && std::ranges::any_of(wanted, suffices);
  const std::vector<int>& products = isDue ? wanted : chessConf->productId;
  constexpr int kLesser = 20;  // as heavy as a usual product
  constexpr int kRather = 3;
  std::vector<int> weights;
  for (const int product : products) {
    const size_t own =
        size_t(std::ranges::find(chessConf->productId, product) - chessConf->productId.begin());
    weights.push_back(!suffices(product)                      ? 0
                      : own < chessConf->productWeight.size() ? chessConf->productWeight[own]
                                                              : kLesser);
    // Weights of 60 and 20, with the second one fitting, become 60 and 60. A product that is too
    // dear stays at 0.
    if (std::ranges::count(fitting, product) > 0) weights.back() *= kRather;
  }
  const auto heaviest = std::ranges::max_element(weights);
  if (heaviest == weights.end() || *heaviest <= 0) {
    LogError("piece {} with {} points can make nothing", id, RemaindValuePoint());
    return 1;
  }
  const int chosen = weightiest ? int(heaviest - weights.begin()) : Run::Get<Random>().Weighted(weights);
  const int product = products[size_t(chosen)];
  inVain_ = std::ranges::count(wanted, product) > 0 ? 0 : inVain_ + 1;
  return product;
}

void ChessModel::OnProduce(int productId) {
  ConsumeValue(GetProductValue(Run::Get<ConfDataManager>().GetChess(productId).chessLevel));
}

ChessSavedData ChessModel::GetSavedData() {
  UpdateRemaindValue();
  // Points and time are saved as a pair, so recovery can be counted on from there after loading.
  return {id, chessPos, remaindValuePoint_, isInCoolDown_, MergeTime::ToIso(lastConsumTime_)};
}

}  // namespace game
