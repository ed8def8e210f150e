#include "game/minigames/merge/merge/MergeGameModel.h"

#include <cmath>
#include <cstdio>

#include "engine/core/Log.h"
#include "engine/core/Random.h"

namespace game {
namespace {

using std::chrono::milliseconds;

// The pieces of a date; nothing for a day that there isn't.
std::optional<DateTime> Compose(int year, int month, int day, int hour, int minute, double second) {
  const std::chrono::year_month_day date{std::chrono::year(year), std::chrono::month(unsigned(month)),
                                         std::chrono::day(unsigned(day))};
  if (!date.ok() || hour < 0 || hour > 23 || minute < 0 || minute > 59 || !(second >= 0 && second < 60))
    return std::nullopt;
  return std::chrono::sys_days(date) + std::chrono::hours(hour) + std::chrono::minutes(minute) +
         milliseconds(std::llround(second * 1000));
}

}  // namespace

// --- Cells ---

std::string ChessPos::ToString() const { return fmt::format("({},{})", row, col); }

int ChessPos::StepDistance(ChessPos a, ChessPos b) {
  return std::abs(a.row - b.row) + std::abs(a.col - b.col);
}

float ChessPos::Distance(ChessPos a, ChessPos b) {
  return std::hypot(float(a.row - b.row), float(a.col - b.col));
}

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

ChessModel::ChessModel(const ChessSavedData& data) : ChessModel(data.id, data.chessPos) {
  remaindValuePoint_ = std::clamp(data.remaindValuePoint, 0, chessConf->produceValue);
  isInCoolDown_ = data.isInCoolDown;
  if (const auto time = MergeTime::FromIso(data.lastConsumTime)) lastConsumTime_ = *time;
}

void ChessModel::UpdateRemaindValue() {
  if (remaindValuePoint_ < chessConf->produceValue) {
    const double step = SecondsPerPoint(),
                 points = std::floor(MergeTime::SecondsSince(lastConsumTime_) / step);
    if (points < 1) return;
    // What has passed of the next point still counts.
    lastConsumTime_ += milliseconds(std::llround(step * points * 1000));
    remaindValuePoint_ = int(std::min<double>(remaindValuePoint_ + points, chessConf->produceValue));
    if (remaindValuePoint_ < chessConf->produceValue) return;
  }
  isInCoolDown_ = false;
}

int ChessModel::RemaindValuePoint() { return IsInCoolDown() ? 0 : remaindValuePoint_; }

bool ChessModel::IsInCoolDown() {
  UpdateRemaindValue();
  return isInCoolDown_;
}

bool ChessModel::CheckIsCanProduce() { return CheckIsProduceChess() && RemaindValuePoint() > 0; }

int ChessModel::GetRecoverTime() {
  if (!IsInCoolDown()) return 0;
  return int(std::ceil(SecondsPerPoint() * (chessConf->produceValue - remaindValuePoint_)));
}

int ChessModel::RemainedCoolDownTime() {
  const int time = GetRecoverTime();
  return time == 0 ? 0 : std::max(1, int(std::ceil(time - MergeTime::SecondsSince(lastConsumTime_))));
}

void ChessModel::ConsumeValue(int points) {
  if (remaindValuePoint_ == chessConf->produceValue) lastConsumTime_ = MergeTime::Now();
  remaindValuePoint_ = std::max(0, RemaindValuePoint() - points);
  if (remaindValuePoint_ < 1) isInCoolDown_ = true;
}

int ChessModel::GetProductId(bool weightiest) {
  const auto& tables = Run::Get<ConfDataManager>();
  const int charge = RemaindValuePoint();
  std::vector<int> weights = chessConf->productWeight;
  weights.resize(chessConf->productId.size());
  for (size_t i = 0; i < weights.size(); ++i)
    if (GetProductValue(tables.GetChess(chessConf->productId[i]).chessLevel) > charge) weights[i] = 0;
  const auto heaviest = std::ranges::max_element(weights);
  if (heaviest == weights.end() || *heaviest <= 0) {
    LogError("piece {} with {} points can make nothing", id, charge);
    return 1;
  }
  const int chosen = weightiest ? int(heaviest - weights.begin()) : Run::Get<Random>().Weighted(weights);
  return chessConf->productId[size_t(chosen)];
}

void ChessModel::OnProduce(int productId) {
  ConsumeValue(GetProductValue(Run::Get<ConfDataManager>().GetChess(productId).chessLevel));
}

ChessSavedData ChessModel::GetSavedData() {
  UpdateRemaindValue();
  return {id, chessPos, remaindValuePoint_, isInCoolDown_, MergeTime::ToIso(lastConsumTime_)};
}

// --- Orders ---

void OrderModel::Init(int orderId) {
  const OrderConf& conf = Run::Get<ConfDataManager>().GetOrder(orderId);
  id = orderId;
  items.clear();
  for (size_t i = 0; i < conf.chessId.size() && i < conf.chessNum.size(); ++i)
    items.push_back({conf.chessId[i], conf.chessNum[i]});
  rewards.clear();
  for (size_t i = 0; i < conf.reward.size() && i < conf.rewardNum.size(); ++i)
    if (conf.rewardNum[i] != 0) rewards.push_back({conf.reward[i], conf.rewardNum[i]});
  rewards.push_back({kScore, CalOrderScoreReward()});
}

int OrderModel::CalOrderScoreReward() const {
  int score = 0;
  for (const OrderItemModel& item : items)
    if (const ChessConf* piece = Run::Get<ConfDataManager>().FindChess(item.chessId))
      score += ChessModel::GetProductValue(piece->chessLevel) * item.need;
  return score;
}

std::string OrderModel::GetOrderContent() const {
  std::string text;
  for (const OrderItemModel& item : items) text += fmt::format("{},{}#", item.chessId, item.need);
  return text;
}

// --- The board ---

MergeGameModel::MergeGameModel(const ChessBoardConf& conf)
    : conf(&conf), rowNum(conf.chessBoardSize.at(1)), colNum(conf.chessBoardSize.at(0)) {
  pieces_.resize(size_t(rowNum * colNum));
  covers_.resize(pieces_.size());
}

// --- Time ---

DateTime MergeTime::Now() { return DateTime(milliseconds(std::llround(Run::Get<Clock>().Utc() * 1000))); }

double MergeTime::SecondsSince(DateTime time) { return std::chrono::duration<double>(Now() - time).count(); }

std::string MergeTime::ToIso(DateTime time) {
  const auto day = std::chrono::floor<std::chrono::days>(time);
  const std::chrono::year_month_day date(day);
  const std::chrono::hh_mm_ss clock(time - day);
  return fmt::format("{:04}-{:02}-{:02}T{:02}:{:02}:{:02}.{:03}Z", int(date.year()), unsigned(date.month()),
                     unsigned(date.day()), clock.hours().count(), clock.minutes().count(),
                     clock.seconds().count(), clock.subseconds().count());
}

std::optional<DateTime> MergeTime::FromIso(const std::string& text) {
  int year, month, day, hour, minute, used = 0;
  double second;
  if (std::sscanf(text.c_str(), "%4d-%2d-%2dT%2d:%2d:%lf%n", &year, &month, &day, &hour, &minute, &second,
                  &used) != 6)
    return std::nullopt;
  std::optional<DateTime> time = Compose(year, month, day, hour, minute, second);
  // Other devices write how far their clock is from UTC.
  int hours = 0, minutes = 0;
  if (time && std::sscanf(text.c_str() + used, "%3d:%2d", &hours, &minutes) == 2) {
    const bool west = text[size_t(used)] == '-';
    *time -= std::chrono::hours(hours) + std::chrono::minutes(west ? -minutes : minutes);
  }
  return time;
}

std::string MergeTime::ToGeneral(DateTime time) {
  const auto day = std::chrono::floor<std::chrono::days>(time);
  const std::chrono::year_month_day date(day);
  const std::chrono::hh_mm_ss clock(std::chrono::floor<std::chrono::seconds>(time - day));
  return fmt::format("{:02}/{:02}/{:04} {:02}:{:02}:{:02}", unsigned(date.month()), unsigned(date.day()),
                     int(date.year()), clock.hours().count(), clock.minutes().count(),
                     clock.seconds().count());
}

std::optional<DateTime> MergeTime::FromGeneral(const std::string& text) {
  int year, month, day, hour, minute, second;
  if (std::sscanf(text.c_str(), "%2d/%2d/%4d %2d:%2d:%2d", &month, &day, &year, &hour, &minute, &second) != 6)
    return std::nullopt;
  return Compose(year, month, day, hour, minute, second);
}

}  // namespace game
