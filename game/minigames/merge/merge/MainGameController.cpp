/*
 * Carries out what the player does on the merge board: moving and merging pieces, tapping
 * producers, taking presents and serving orders. Each deed is checked first, then changes the
 * shared model, sends the touched cells and lists through the hub, and reports to the tutorial.
 * Merges open the covers around them and at last the next plot, while served orders give presents
 * and make room for new ones, whose wishes follow from what lies on the board. Init has to come
 * before everything else, since all of it works on the hub and model set there.
 */
#include "game/minigames/merge/merge/MainGameController.h"

#include <map>

#include "engine/core/EventBus.h"
#include "engine/core/Random.h"
#include "game/minigames/merge/merge/EnergySystem.h"
#include "game/minigames/merge/merge/GuideManager.h"
#include "game/minigames/merge/merge/MergeValues.h"
#include "game/shell/FirebaseAnalyticsUtil.h"

namespace game {

void MainGameController::Init(MergeValues& hub) {
  hub_ = &hub;
  model_ = hub.mergeGameModel;
}

// --- The board ---

bool MainGameController::CheckHasBox(ChessPos pos) const {
  // The order matters: neighbours of a cell at the edge lie off the board, and Cover must not be
  // asked about them.
  return Model().IsOnBoard(pos) && Model().Cover(pos) == CoverType::Box;
}

bool MainGameController::CheckHasUpCover(ChessPos pos) const {
  return Model().PieceAt(pos) && Model().Cover(pos) != CoverType::None;
}

int MainGameController::CountEmptySites() const {
  MergeGameModel& model = Model();
  int count = 0;
  for (size_t i = 0; i < model.CellCount(); ++i) count += !model.PieceAt(model.PosOf(i));
  return count;
}

// Only a strictly nearer cell replaces the one found, so the first in the order of PosOf wins a
// tie. On a full board the result is no cell, which callers have to check.
ChessPos MainGameController::GetNearestEmptySite(ChessPos pos) const {
  MergeGameModel& model = Model();
  ChessPos nearest;
  for (size_t i = 0; i < model.CellCount(); ++i) {
    const ChessPos cell = model.PosOf(i);
    if (!model.Piece(cell) &&
        (nearest == ChessPos{} || ChessPos::StepDistance(cell, pos) < ChessPos::StepDistance(nearest, pos)))
      nearest = cell;
  }
  return nearest;
}

// Pieces in boxes and bags are left out, so they serve no order and count towards no goal. The
// pointers lead into the cells and hold only until those change.
std::vector<const ChessModel*> MainGameController::GetFree() const {
  MergeGameModel& model = Model();
  std::vector<const ChessModel*> free;
  for (size_t i = 0; i < model.CellCount(); ++i) {
    const ChessModel* piece = model.PieceAt(model.PosOf(i));
    if (piece && !CheckHasUpCover(piece->chessPos)) free.push_back(piece);
  }
  return free;
}

int MainGameController::GetChessNumTotal(int chessId) const {
  return int(std::ranges::count(GetFree(), chessId, &ChessModel::id));
}

// One of the two may be in a bag, which is how bagged pieces get free, but none in a box. The
// cells have to differ, as a piece would match itself. With showTip, a pair at the highest level
// tells the player why nothing happens.
bool MainGameController::CheckCanMerge(ChessPos a, ChessPos b, bool showTip) {
  const ChessModel *first = Model().PieceAt(a), *second = Model().PieceAt(b);
  if (!first || !second || first->chessConf->chessType != second->chessConf->chessType ||
      first->Level() != second->Level() || CheckHasBox(a) || CheckHasBox(b))
    return false;
  if (!showTip && CheckHasUpCover(a) && CheckHasUpCover(b)) return false;
  if (first->Level() < Run::Get<ConfDataManager>().GetMaxLevelByChessType(first->chessConf->chessType))
    return true;
  if (showTip) onTip.Raise("merge_tip_max_level");
  return false;
}

void MainGameController::SendCell(ChessPos pos) {
  if (ChessModel* piece = Model().PieceAt(pos)) {
    const ChessSavedData data = piece->GetSavedData();
    hub_->SendBoardChess(pos.row, pos.col, &data);
  } else {
    hub_->SendBoardChess(pos.row, pos.col, nullptr);
  }
}

// --- Moves ---

MainGameController::MoveResp MainGameController::OnChessMove(ChessPos from, ChessPos to) {
  const MergeValues::Together together(*hub_);
  MergeGameModel& model = Model();
  if (from == to || !model.PieceAt(from) || CheckHasUpCover(from) || !model.IsOnBoard(to) || CheckHasBox(to))
    return {};
  if (CheckCanMerge(from, to, true)) {
    // Noted before the merge, so that the presents are promised by the move that opens the last
    // box, and not again by later merges while the next plot is still waiting.
    const bool hadBoxes = !AreAllBoxesOpen();
    MergeTwoChess(from, to);
    OpenCovers(to);
    OpenNextPlot();
    if (hadBoxes && AreAllBoxesOpen()) PromiseNextPlot();
    ReadFirst();
    MergeGuide().OnDeed(MergeGuideType::MoveChess, to);
    return {true, true};
  }
  // A bagged piece that doesn't match stays where it is, so nothing can change places with it.
  if (CheckHasUpCover(to)) return {};
  ExchangeSite(from, to);
  return {true, false};
}

// Either cell may be empty, which makes it a plain move. The pieces learn their new cells before
// they are sent, as their saved data holds the place too.
void MainGameController::ExchangeSite(ChessPos a, ChessPos b) {
  MergeGameModel& model = Model();
  std::swap(model.Piece(a), model.Piece(b));
  for (const ChessPos cell : {a, b}) {
    if (ChessModel* piece = model.PieceAt(cell)) piece->chessPos = cell;
    SendCell(cell);
  }
}

void MainGameController::MergeTwoChess(ChessPos from, ChessPos to) {
  // The id is taken first because emplace destroys the piece that it is read from.
  const int id = Run::Get<ConfDataManager>().GetNext(*Model().PieceAt(to)->chessConf).id;
  Model().Piece(to).emplace(id, to);
  SendCell(to);
  EliminateAChess(from);
  CollectNew(id);
}

void MainGameController::CollectNew(int chessId) {
  // Asked before collecting, which would make each piece look known and keep onNewSource silent.
  if (CheckHasCollect(chessId)) return;
  TryCollectChess(chessId, true);
  if (Run::Get<ConfDataManager>().GetChess(chessId).produceType != ProduceType::None)
    onNewSource.Raise(chessId);
}

// Covers go in two stages. A merge takes the bag off its own cell and turns the boxes to the left,
// right, above and below into bags, so a boxed piece needs one merge beside it and then one with
// itself. Opening a box also sets the time that OpenNextPlot waits by.
void MainGameController::OpenCovers(ChessPos pos) {
  MergeGameModel& model = Model();
  if (model.Cover(pos) == CoverType::PlasticBag) {
    model.Cover(pos) = CoverType::None;
    hub_->SendBoardCover(pos.row, pos.col, int(CoverType::None));
  }
  for (const ChessPos beside : pos.GetRoundPos()) {
    if (!CheckHasBox(beside)) continue;
    model.Cover(beside) = CoverType::PlasticBag;
    model.lastBoxTime = MergeTime::Now();
    hub_->SendLastBoxTime();
    hub_->SendBoardCover(beside.row, beside.col, int(CoverType::PlasticBag));
    if (const ChessModel* piece = model.PieceAt(beside)) TryCollectChess(piece->id, true);
  }
}

bool MainGameController::AreAllBoxesOpen() const {
  for (size_t i = 0; i < Model().CellCount(); ++i)
    if (CheckHasBox(Model().PosOf(i))) return false;
  return true;
}

// The presents belong to the plot to come, so this has to run while conf is still the old one.
// They join the end of the queue, behind those that wait already.
void MainGameController::PromiseNextPlot() {
  MergeGameModel& model = Model();
  const std::vector<int>& presents = Run::Get<ConfDataManager>().GetNext(*model.conf).giftBox;
  model.giftQue.insert(model.giftQue.end(), presents.begin(), presents.end());
  hub_->SendGiftQue();
  onLastBox.Raise();
}

// A plot with at most 6 boxes follows at once. A larger one waits until the day of the last opened
// box is over: if that box opened today, this returns, and the first merge on another day lays the
// plot.
void MainGameController::OpenNextPlot() {
  constexpr int kFew = 6;  // boxes
  MergeGameModel& model = Model();
  const ChessBoardConf& next = Run::Get<ConfDataManager>().GetNext(*model.conf);
  const bool isSmall = std::ranges::count(next.coverConfig, int(CoverType::Box)) <= kFew;
  if (!AreAllBoxesOpen()) return;
  if (!isSmall && DateUtil::IsDateEqual(model.lastBoxTime, MergeTime::Now())) return;
  model.conf = &next;
  hub_->LayPlot();
  onNewPlot.Raise();
}

void MainGameController::EliminateAChess(ChessPos pos) {
  Model().Piece(pos).reset();
  SendCell(pos);
}

void MainGameController::SellChess(ChessPos pos) {
  if (!Model().PieceAt(pos)) return;
  EliminateAChess(pos);
  Publish(ChessChangeEvent{});
}

// --- Products and presents ---

ChessProduceResp MainGameController::OnChessProduce(ChessPos pos) {
  const MergeValues::Together together(*hub_);
  MergeGameModel& model = Model();
  ChessProduceResp resp{pos};
  ChessModel* producer = model.PieceAt(pos);
  if (!producer || !producer->CheckIsProduceChess()) return resp;
  // The first reason that applies is the one reported: an empty charge comes before missing
  // energy, and that before a full board.
  resp.failedType = !producer->CheckIsCanProduce() ? ProduceFailedType::CD
                    : !EnergySystem::CheckEnergy() ? ProduceFailedType::NoEnergy
                    : !HasEmptySite()              ? ProduceFailedType::NoEmptyPlace
                                                   : ProduceFailedType::None;
  if (resp.failedType != ProduceFailedType::None) return resp;

  resp.isSuccess = true;
  resp.targetPos = GetNearestEmptySite(pos);
  // Luck is steered. What takes the last place can be merged: else a full board would be the end.
  constexpr int kMostInVain = 3;
  // Counted before the product lies there, so 1 means that it will fill the board. Then the wanted
  // ones are those with a like outside the boxes, and 0 in vain makes one of them come at once.
  // Otherwise up to three others may come before a wanted one.
  const bool isLastPlace = CountEmptySites() == 1;
  const std::vector<int> matching = GetMatching(*producer);
  std::vector<int> single = matching;  // whose likes all lie there in pairs already, there's enough of
  // An odd number of free likes leaves one without a partner. One or three keep the product in the
  // list, two drop it, and so does a like that lies only in a bag, which counts as 0.
  std::erase_if(single, [this](int id) { return GetChessNumTotal(id) % 2 == 0; });
  resp.newChessId =
      producer->GetProductId(MergeGuide().IsInGuide(), isLastPlace ? matching : GetWanted(*producer),
                             isLastPlace ? 0 : kMostInVain, single);
  model.Piece(resp.targetPos).emplace(resp.newChessId, resp.targetPos);
  TryCollectChess(resp.newChessId, true);
  // The piece was placed in another cell, so the producer's pointer still holds. The charge and
  // the energy are taken only now that nothing can fail, and the energy was checked above.
  producer->OnProduce(resp.newChessId);
  EnergySystem::ConsumeAnEnergy();
  SendCell(pos);
  SendCell(resp.targetPos);
  MergeGuide().OnDeed(MergeGuideType::ClickChess);
  Publish(ChessChangeEvent{});
  return resp;
}

ChessPos MainGameController::OnGiftBoxClick() {
  const MergeValues::Together together(*hub_);
  MergeGameModel& model = Model();
  const ChessPos target = GetNearestEmptySite({0, 0});
  if (!HasGift() || target == ChessPos{}) return {};
  // Read before the queue loses its first entry. The present goes as near to the top left corner
  // as there is room.
  const int id = GetFirstGiftId();
  model.Piece(target).emplace(id, target);
  model.giftQue.erase(model.giftQue.begin());
  CollectNew(id);
  ReadFirst();
  hub_->SendGiftQue();
  SendCell(target);
  MergeGuide().OnDeed(MergeGuideType::ClickBox);
  Publish(ChessChangeEvent{});
  return target;
}

bool MainGameController::CheckHasCollect(int chessId) const {
  return std::ranges::count(Model().collectSet, chessId) > 0;
}

void MainGameController::TryCollectChess(int chessId, bool send) {
  if (CheckHasCollect(chessId)) return;
  Model().collectSet.push_back(chessId);
  if (send) hub_->SendCollectSet();
}

std::string MainGameController::GetCollectSetString() const {
  return MergeValues::ListOf(Model().collectSet);
}

// For each family with producers the goal is one piece of the level above its best, counted in
// pieces of level 1. Free pieces of levels 1, 1 and 2 have 1 + 1 + 2 = 4, the next level is 3 and
// needs 4, so all is there but still to be merged. A family at its highest level has reached its
// goal. Waiting presents count as well.
std::vector<MergeGoal> MainGameController::GetGoals() const {
  MergeGameModel& model = Model();
  const auto& tables = Run::Get<ConfDataManager>();
  struct Family {
    int have = 0, best = 0;
  };
  std::map<int, Family> families;
  const auto count = [&](const ChessConf& piece) {
    Family& family = families[piece.chessType];
    family.have += ChessModel::GetProductValue(piece.chessLevel);
    family.best = std::max(family.best, piece.chessLevel);
  };
  MergeGoal boxes;
  // Counts down for each closed box. With 5 of 20 still closed it is -5 here, and adding the need
  // below makes it 15 opened.
  for (size_t i = 0; i < model.CellCount(); ++i) boxes.have -= model.Cover(model.PosOf(i)) == CoverType::Box;
  for (const ChessModel* piece : GetFree()) count(*piece->chessConf);
  for (const int gift : model.giftQue)
    if (const ChessConf* piece = tables.FindChess(gift)) count(*piece);

  std::vector<MergeGoal> goals;
  for (const ChessConf& piece : tables.Pieces()) {
    if (piece.produceType == ProduceType::None) continue;
    const Family& family = families[piece.chessType];
    const int next = std::min(family.best + 1, tables.GetMaxLevelByChessType(piece.chessType));
    const int need = ChessModel::GetProductValue(next);
    if (piece.chessLevel == next)
      goals.push_back({piece.id, std::min(family.have, need), need, family.best == next});
  }
  boxes.need = int(std::ranges::count(model.conf->coverConfig, int(CoverType::Box)));
  boxes.have += boxes.need;
  boxes.isReached = boxes.have == boxes.need;
  goals.push_back(boxes);
  return goals;
}

MergeGoal MainGameController::GetNextGoal() const {
  std::vector<MergeGoal> goals = GetGoals();
  // GetGoals puts the boxes last, and this relies on it. They become the goal only when no
  // producer is left to strive for, whatever their share.
  const MergeGoal boxes = goals.back();
  goals.pop_back();
  std::erase_if(goals, &MergeGoal::isReached);
  return goals.empty() ? boxes : *std::ranges::max_element(goals, {}, &MergeGoal::Share);
}

// --- Orders ---

bool MainGameController::CheckCanClaim(const OrderModel& order) const {
  return std::ranges::all_of(
      order.items, [&](const OrderItemModel& item) { return GetChessNumTotal(item.chessId) >= item.need; });
}

int MainGameController::GetOrderNeed(int chessId) const {
  int need = 0;
  for (const int order : Model().line)
    for (const OrderItemModel& item : OrderModel(order).items)
      need += item.chessId == chessId ? item.need : 0;
  return need;
}

// Lesser pieces of the family count by what they are worth towards the wish. For one piece of
// level 3, worth 4, a level 2 and a level 1 give 3/4. Each item counts at most 1, so plenty of one
// can't hide the lack of another, and the mean of all is returned. The order needs at least one
// item.
float MainGameController::GetShare(const OrderModel& order) const {
  const auto& tables = Run::Get<ConfDataManager>();
  float share = 0;
  for (const OrderItemModel& item : order.items) {
    const ChessConf& wish = tables.GetChess(item.chessId);
    int lies = 0;
    for (const ChessModel* piece : GetFree())
      if (piece->chessConf->chessType == wish.chessType && piece->Level() <= wish.chessLevel)
        lies += ChessModel::GetProductValue(piece->Level());
    share += std::min(1.f, float(lies) / float(item.need * ChessModel::GetProductValue(wish.chessLevel)));
  }
  return share / float(order.items.size());
}

bool MainGameController::OnOrderClaimClick(int orderId) {
  const MergeValues::Together together(*hub_);
  MergeGameModel& model = Model();
  const auto served = std::ranges::find(model.line, orderId);
  const OrderModel order(orderId);
  if (served == model.line.end() || !CheckCanClaim(order)) return false;
  model.orderChessDataList.clear();
  for (const OrderItemModel& item : order.items) {
    int left = item.need;
    for (size_t i = 0; i < model.CellCount() && left > 0; ++i) {
      const ChessPos pos = model.PosOf(i);
      const ChessModel* piece = model.PieceAt(pos);
      if (!piece || piece->id != item.chessId || CheckHasUpCover(pos)) continue;
      // The id and place are noted before the cell is emptied, since the piece is gone after that.
      model.orderChessDataList.push_back({item.chessId, pos});
      EliminateAChess(pos);
      --left;
    }
  }
  FirebaseAnalyticsUtil::LogMergeClaimOrderEvent(order.GetOrderContent(), GetCollectSetString());
  FirebaseAnalyticsUtil::LogMergeRefreshOrderEvent(order.GetOrderContent(), GetCollectSetString());
  GetRewards(order);
  const bool isGreat = OrderModel::IsGreatWish(orderId);
  // Great wishes don't come from the list of orders, so serving one doesn't move the place in it.
  // This has to precede FillLine, which reckons the next order from it.
  model.orderIndex += !isGreat;
  // The delivered pieces are off the board by now, so new wishes are made from what is really
  // left. The new order takes the place of the served one.
  FillLine(model.line.erase(served), isGreat ? orderId : 0);
  MergeGuide().OnDeed(MergeGuideType::ClaimOrder);
  ShowLine();
  return true;
}

void MainGameController::GetRewards(const OrderModel& order) {
  bool hasGifts = false;
  for (const auto& [id, num] : order.rewards) {
    if (id == OrderModel::kScore) {
      hub_->SendAddScore(num);
    } else if (id == OrderModel::kEnergy) {
      // A negative cost gives energy, but no more than up to the most.
      EnergySystem::ConsumeEnergy(-num);
    } else if (Run::Get<ConfDataManager>().FindChess(id)) {
      Model().giftQue.insert(Model().giftQue.end(), size_t(std::max(0, num)), id);
      hasGifts = true;
    }
  }
  if (hasGifts) hub_->SendGiftQue();
}

// Looks for what the producer can add to unmet orders and to bagged pieces that have no free like.
// If it makes levels 3 and 4, a wish for level 5 asks for both of them, while one for level 2
// can't be merged from either, so that very piece is asked for. Such lesser things go before all
// others. Of the rest only the first wish counts, in the order of the line and then of the cells.
std::vector<int> MainGameController::GetWanted(const ChessModel& producer) const {
  const auto& tables = Run::Get<ConfDataManager>();
  std::vector<int> lesser, ways;
  const auto want = [&](int thing) {
    const ChessConf& wanted = tables.GetChess(thing);
    std::vector<int> products = producer.chessConf->productId;
    std::erase_if(products, [&](int id) { return tables.GetChess(id).chessType != wanted.chessType; });
    if (products.empty()) return;
    std::erase_if(products, [&](int id) { return tables.GetChess(id).chessLevel > wanted.chessLevel; });
    if (products.empty()) lesser.push_back(thing);
    if (ways.empty()) ways = products;
  };
  for (const int order : Model().line)
    for (const OrderItemModel& item : OrderModel(order).items)
      if (GetChessNumTotal(item.chessId) < item.need) want(item.chessId);
  for (size_t i = 0; i < Model().CellCount(); ++i) {
    const ChessModel* piece = Model().PieceAt(Model().PosOf(i));
    const bool isTied = piece && Model().Cover(piece->chessPos) == CoverType::PlasticBag;
    if (isTied && GetChessNumTotal(piece->id) == 0) want(piece->id);
  }
  return lesser.empty() ? ways : lesser;
}

// Bagged likes count too, as a product can be merged into them.
std::vector<int> MainGameController::GetMatching(const ChessModel& producer) const {
  MergeGameModel& model = Model();
  std::vector<int> products = producer.chessConf->productId;
  std::erase_if(products, [&](int product) {
    for (size_t i = 0; i < model.CellCount(); ++i) {
      const ChessPos pos = model.PosOf(i);
      if (!CheckHasBox(pos) && model.PieceAt(pos) && model.PieceAt(pos)->id == product) return false;
    }
    return true;
  });
  return products;
}

void MainGameController::FillLine() { FillLine(Model().line.end()); }

// Climbs level by level until no order asks for the piece, so that two orders don't compete for
// the same one. At the highest level it stops, even if that is wished for already.
const ChessConf& MainGameController::GetUnwished(const ChessConf& piece) const {
  const ChessConf& better = Run::Get<ConfDataManager>().GetNext(piece);
  return better.id == piece.id || !CheckIsOrderNeed(piece.id) ? piece : GetUnwished(better);
}

const ChessConf* MainGameController::GetSurplus(int family) const {
  const auto& tables = Run::Get<ConfDataManager>();
  const ChessConf* last = tables.FindLevel(family, tables.GetMaxLevelByChessType(family));
  return GetChessNumTotal(last->id) > 0 && !CheckIsOrderNeed(last->id) ? last : nullptr;
}

// Raises each wish of the row to what the board can give. If a source's lowest product is of level
// 3, it rises by 2, so level 3 becomes 5, but level 5 only 6 because of kMost. A free piece of the
// highest level that nobody wants is asked for instead. The id holds the row and the rises, in the
// order of the items.
int MainGameController::GetWish(int row) const {
  constexpr int kMost = 6;  // beyond it are only great wishes, and what is left over
  const auto& tables = Run::Get<ConfDataManager>();
  const OrderConf& order = tables.GetOrder(row);
  std::vector<int> risen;
  for (size_t i = 0; i < order.chessId.size(); ++i) {
    const ChessConf& wish = tables.GetChess(order.chessId[i]);
    if (const ChessConf* surplus = GetSurplus(wish.chessType)) {
      risen.push_back(surplus->chessLevel - wish.chessLevel);
      continue;
    }
    int left = 0;
    for (const ChessModel* source : GetFree()) {
      int least = INT_MAX;
      for (const int product : source->chessConf->productId)
        if (const ChessConf& made = tables.GetChess(product); made.chessType == wish.chessType)
          least = std::min(least, made.chessLevel);
      if (least != INT_MAX) left = std::max(left, least - 1);
    }
    const int rises = std::clamp(kMost - wish.chessLevel, 0, left);
    const ChessConf* now = tables.FindLevel(wish.chessType, wish.chessLevel + rises);
    risen.push_back(GetUnwished(now ? *now : wish).chessLevel - wish.chessLevel);
  }
  return OrderModel::IdOf(row, risen);
}

// The families take turns: it is the one after that of the served wish, and after the last the
// first again. The level grows while its worth fits into 35 taps: a yield of 1.25 gives 43.75, so
// level 6 with 32 fits and level 7 with 64 doesn't. It also lies above each unneeded free piece of
// the family, as far as there are levels.
int MainGameController::GetGreatWish(int served) const {
  constexpr float kTaps = 35;  // on a source, for all that goes into it
  constexpr int kLeast = 5;
  const auto& tables = Run::Get<ConfDataManager>();
  // The first entry keeps the map from being empty when no source lies free.
  std::map<int, float> yields{{tables.Pieces().front().chessType, 0.f}};  // of the best source of each family
  for (const ChessModel* piece : GetFree())
    for (const auto [family, yield] : tables.GetYield(*piece->chessConf))
      yields[family] = std::max(yields[family], yield);
  auto next = yields.upper_bound(served ? tables.GetChess(served / OrderModel::kRows).chessType : 0);
  if (next == yields.end()) next = yields.begin();
  const auto [family, yield] = *next;
  int level = kLeast, greatest = 0;
  while (float(ChessModel::GetProductValue(level + 1)) <= kTaps * yield) ++level;
  for (const ChessModel* piece : GetFree())
    if (piece->chessConf->chessType == family && !CheckIsOrderNeed(piece->id))
      greatest = std::max(greatest, piece->Level());
  level = std::min(std::max(level, greatest + 1), tables.GetMaxLevelByChessType(family));
  return OrderModel::GreatWish(GetUnwished(*tables.FindLevel(family, level)).id);
}

void MainGameController::FillLine(std::vector<int>::iterator place, int served) {
  MergeGameModel& model = Model();
  const std::vector<int>& orders = model.conf->orderList;
  const size_t first = size_t(model.conf->startId);
  while (model.line.size() < kInSight) {
    // One place in the line is for the great wish, all others for orders of the list. The index
    // counts served orders, so adding those still in the line gives the first that hasn't been
    // used.
    const size_t others = size_t(std::ranges::count_if(model.line, std::not_fn(OrderModel::IsGreatWish)));
    const size_t next = size_t(model.orderIndex) + others;
    const auto row = [&] {
      // After the end the list goes round from startId. With 10 orders and startId 4, numbers 10
      // and 11 give places 4 and 5, and 16 gives 4 again. The startId has to be below the length.
      return orders.at(next < orders.size() ? next
                                            : first + (next - orders.size()) % (orders.size() - first));
    };
    place = model.line.insert(place, others + 1 < kInSight ? GetWish(row()) : GetGreatWish(served)) + 1;
  }
  ReadFirst();
  GiveFaces();
}

void MainGameController::GiveFaces() {
  constexpr int kCustomers[] = {1010110, 1010210, 1010310, 1020110, 1020210, 1020310,
                                1030110, 1030210, 1030310, 1040110, 1040210, 1040310};
  MergeGameModel& model = Model();
  std::vector<int> others(std::begin(kCustomers), std::end(kCustomers));
  // Takes the known faces out of the choice, and forgets one that isn't in the list or is held by
  // another order already.
  std::erase_if(model.faces, [&](const auto& known) { return std::erase(others, known.second) == 0; });
  for (const int order : model.line) {
    if (model.faces.contains(order)) continue;
    const auto face = others.begin() + Run::Get<Random>().Range(0, int(others.size()));
    model.faces[order] = *face;
    others.erase(face);
  }
  // Only now do the faces of served orders go, so that a new customer doesn't look like the one
  // who just left.
  std::erase_if(model.faces,
                [&](const auto& known) { return std::ranges::count(model.line, known.first) == 0; });
}

// The called order and the first change places, the others keep theirs. An order that isn't in the
// line changes nothing.
void MainGameController::Call(int order) {
  const auto called = std::ranges::find(Model().line, order);
  if (called == Model().line.end()) return;
  std::swap(Model().line.front(), *called);
  ReadFirst();
  ShowLine();
}

// Has to follow each change of the line's front, since the tutorial asks orderModel whether an
// order can be claimed. The line must not be empty.
void MainGameController::ReadFirst() { Model().orderModel = OrderModel(Model().line.front()); }

void MainGameController::ShowLine() {
  hub_->SendOrders();
  Publish(ChessChangeEvent{});
}

}  // namespace game
