/*
 * Carries the merge garden's state between the server's key and value pairs and the live model.
 * Replies are merged into mergeData; InitMergeSavedData then makes a model for the stored board
 * and either lays a new plot or runs the pairs through ParseMergeData and Apply. The other way,
 * the Send methods turn the model's state into changes, which Tell passes on at once or holds
 * while a Together lives. InitModeules has to come before InitMergeSavedData, and that before
 * whatever touches the model, since most methods use the pointer without a check.
 */
#include "game/minigames/merge/merge/MergeValues.h"

#include "engine/core/EventBus.h"
#include "engine/core/Json.h"
#include "engine/core/Log.h"
#include "engine/core/Numbers.h"
#include "game/minigames/hub/CollectModule.h"
#include "game/minigames/merge/merge/MainGameController.h"
#include "game/minigames/merge/merge/MergeMainGameDialog.h"
#include "game/protocol/game/minigames.pb.h"
#include "game/shell/FirebaseAnalyticsUtil.h"

namespace game {
namespace {

using enum MergeDataTypes;

constexpr GameModuleId kMergeGarden = GameModuleId::Merge;

// PutOnBoard takes this apart by position, so it must come out at seven characters: a type of
// three digits, then row and column below 100. Type 101, row 3 and column 7 give "1010307".
std::string KeyOfCell(MergeDataTypes type, int row, int column) {
  return fmt::format("{}{:02}{:02}", int(type), row, column);
}
// An empty text passes too, so ParseMergeData checks the length first.
bool IsDigits(std::string_view text) {
  return std::ranges::all_of(text, [](char c) { return c >= '0' && c <= '9'; });
}
// The exception ends in ParseMergeData, which logs the key and goes on with the next value.
int Number(const std::string& text) {
  if (const auto number = ParseNumber<int>(text)) return *number;
  throw std::invalid_argument("it is no number");
}
DateTime Date(const std::string& text) {
  if (const auto date = MergeTime::FromGeneral(text)) return *date;
  throw std::invalid_argument("it is no date");
}
// Whatever the letters' case.
bool IsTrue(std::string text) {
  // Both spellings are written here: SendIsNeedInit stores "false", SendIsPassGuide "True" or
  // "False".
  std::ranges::transform(text, text.begin(), [](char c) { return c >= 'A' && c <= 'Z' ? char(c + 32) : c; });
  return text == "true";
}

// The key names the cell after its type: "1010307" is the third row's seventh.
void PutOnBoard(MergeGameModel& model, MergeDataTypes type, const std::string& key,
                const std::string& value) {
  if (key.size() != 7) throw std::invalid_argument("it is no cell");
  const ChessPos pos{Number(key.substr(3, 2)), Number(key.substr(5, 2))};
  // A cell that the present board doesn't have is passed over without a line in the log.
  if (!model.IsOnBoard(pos)) return;
  if (type == BoardCover) {
    // A number that is neither of the two covers leaves the cell as it was.
    const int cover = Number(value);
    if (cover == int(CoverType::PlasticBag) || cover == int(CoverType::Box))
      model.Cover(pos) = CoverType(cover);
    return;
  }
  ChessSavedData data;
  if (const std::string error = engine::FromJson(value, data); !error.empty())
    throw std::invalid_argument(error);
  // The key decides where the piece lies, whatever position its stored text names.
  data.chessPos = pos;
  model.Piece(pos).emplace(data);
}

}  // namespace

// Each number is followed by a comma, the last one too. An empty list gives an empty text, which
// Apply passes over when it is read back.
std::string MergeValues::ListOf(const std::vector<int>& ids) {
  std::string list;
  for (const int id : ids) list += fmt::format("{},", id);
  return list;
}

std::vector<int> MergeValues::IdsOf(const std::string& list) {
  std::vector<int> ids;
  for (size_t at = 0; at < list.size();) {
    // The last number may lack its comma; then the text's end closes it. "3,x,12" gives 3 from 0
    // to 1, nothing for x, and 12 from 4 to 6; then at is 7 and the loop ends.
    const size_t end = std::min(list.find(',', at), list.size());
    if (const auto id = ParseNumber<int>(list.substr(at, end - at))) ids.push_back(*id);
    at = end + 1;
  }
  return ids;
}

// --- Values ---

void MergeValues::SendGetMergeData() { PlayValues::SendGetGameplayData(kMergeGarden, {KeyOf(Score)}); }

// Reads the stored pairs, not mergeScore: points from SendAddScore show here only once pairs with
// the new score have been merged in.
int MergeValues::GetMergeScorePoint() const {
  return PlayValues::GetGameDataByKeyAndData(mergeData, KeyOf(Score));
}

void MergeValues::OnGetMergeDataResp(const ws::PlayDataFindResp& reply) {
  SaveMergeSavedData(PlayValues::PairsOf(reply));
  mergeChestList = PlayValues::ChestsOf(reply);
  mergeStartTime = Low32(reply.seasonstarttime());
  mergeEndTime = Low32(reply.seasonendtime());
  // Comes last, so that listeners find the new pairs, chests and season times. The model is left
  // alone.
  Publish(RefreshGamePlayData{});
}

// Without clear, keys that aren't among the new values keep their old ones. Only a score in this
// very batch takes effect at once; the rest waits in mergeData for the next InitMergeSavedData.
void MergeValues::RefreshMergeSavedData(const PlayPairs& values, bool clear) {
  if (clear) mergeData.clear();
  SaveMergeSavedData(values);
  if (const std::string* score = PlayValues::Find(values, KeyOf(Score))) ParseMergeData(KeyOf(Score), *score);
}

void MergeValues::InitModeules() {
  mergeGameModel.reset();  // it refers to the tables
  try {
    // A load that fails with a runtime_error is only logged. The model is gone by then either way,
    // so InitMergeSavedData must make another before play.
    Run::Get<ConfDataManager>().LoadAllConfig(GameTables::ConfigPath(kMergeGarden));
  } catch (const std::runtime_error& error) {
    LogError("merge: {}", error.what());
  }
}

bool MergeValues::InitMergeSavedData() {
  const std::string* stored = PlayValues::Find(mergeData, KeyOf(BoardId));
  // Where no board is named, it is board 1. A text that is no number becomes 0 instead, so that a
  // damaged value isn't taken for the first board.
  const int id = stored && !stored->empty() ? ParseNumber<int>(*stored).value_or(0) : 1;
  const ChessBoardConf* conf = Run::Get<ConfDataManager>().FindBoard(id);
  const std::string* needsInit = PlayValues::Find(mergeData, KeyOf(IsNeedInit));
  // Without the flag a played board can't be told from a new one, and laying a new one would
  // overwrite what is stored.
  if (!conf || !needsInit) {
    LogError("merge: {}", conf ? "the server doesn't say whether the board is new"
                               : fmt::format("there is no board {}", id));
    return false;
  }
  // The model has to exist before the values are read, as Apply drops everything but the score
  // without one, and before the rules are used to lay the plot or fill the line.
  mergeGameModel = std::make_shared<MergeGameModel>(*conf);
  Run::Get<MainGameController>().Init(*this);
  if (IsTrue(*needsInit)) {
    // The board and the flag that it is laid go as one request. If the flag arrived alone, the
    // next visit would read a board that was never stored. LayPlot opens a Together of its own
    // inside this one; only the outermost sends.
    const Together together(*this);
    InitByConfig();
    SendIsNeedInit();
  } else {
    // Walks a copy: reading the score publishes an event, and a listener that changed mergeData
    // would otherwise upset the loop. The line is filled only when the stored orders are in it.
    for (const auto& [key, value] : PlayPairs(mergeData)) ParseMergeData(key, value);
    Run::Get<MainGameController>().FillLine();
  }
  return true;
}

void MergeValues::LayPlot() {
  const Together together(*this);
  MergeGameModel& model = *mergeGameModel;
  auto& rules = Run::Get<MainGameController>();
  const ChessBoardConf& conf = *model.conf;
  constexpr int kToMerge = 9;
  std::vector<ChessModel> inTheWay;
  // The first pass lays the whole plot and sets aside what lay in its cells. Moving those pieces
  // at once could put them on cells that the plot still needs. An id of 0 leaves the cell and its
  // cover untouched.
  for (size_t i = 0; i < model.CellCount(); ++i) {
    const int id = conf.chessConfig.at(i);
    if (id == 0) continue;
    const ChessPos pos = model.PosOf(i);
    if (model.Piece(pos)) inTheWay.push_back(*model.Piece(pos));
    // The cover is set before CheckHasBox is asked about the cell below: a thing still in a box
    // isn't collected yet.
    model.Cover(pos) = CoverType(conf.coverConfig.at(i));
    model.Piece(pos).emplace(id, pos);
    if (!rules.CheckHasBox(pos)) rules.TryCollectChess(id, false);
  }
  for (ChessModel& piece : inTheWay) {
    // Counted anew for each piece, so that moving them leaves at least nine cells empty. With 12
    // empty and five pieces in the way, three move (12, 11, 10) and two become presents, kept by
    // their id alone.
    if (rules.CountEmptySites() > kToMerge) {
      // The nearest cell is sought from the old place; then the piece takes the new position
      // before it is stored, so that piece and cell agree.
      piece.chessPos = rules.GetNearestEmptySite(piece.chessPos);
      model.Piece(piece.chessPos) = piece;
    } else {
      model.giftQue.push_back(piece.id);
    }
  }
  SendBoardCoverAll();
  SendBoardChessAll();
  SendCollectSet();
  SendGiftQue();
}

void MergeValues::InitByConfig() {
  MergeGameModel& model = *mergeGameModel;
  // Set before LayPlot, which may add presents to the queue and sends it.
  model.giftQue = model.conf->giftBox;
  LayPlot();
  Run::Get<MainGameController>().FillLine();
  SendOrders();
  model.energyNum = model.conf->maxEnergy;
  SendEnergyNum(model.energyNum);
}

void MergeValues::ParseMergeData(const std::string& key, const std::string& value) {
  if (key.size() < 3 || !IsDigits(key)) return;
  try {
    // The first three digits are the type: "1010307" is of type 101. Keys that are too short or
    // hold other characters were passed over above without a log line.
    Apply(MergeDataTypes(Number(key.substr(0, 3))), key, value);
  } catch (const std::exception& error) {
    LogWarning("merge: the value of {} can't be used: {}", key, error.what());
  }
}

void MergeValues::Apply(MergeDataTypes type, const std::string& key, const std::string& value) {
  // The score needs no model, so it can be read before a board is made. An unreadable one keeps
  // the old score and tells nobody.
  if (type == Score) {
    const auto score = ParseNumber<int>(value);
    if (!score) return;
    mergeScore = *score;
    return Publish(MergeScoreChangeEvent{});
  }
  if (!mergeGameModel || value.empty()) return;
  MergeGameModel& model = *mergeGameModel;
  switch (type) {
    case BoardChess:
    case BoardCover:
      return PutOnBoard(model, type, key, value);
    case EnergyNum:
      model.energyNum = Number(value);
      return;
    case LastUpdateTime:
      // A time ahead of the present is cut back to it: 18:10 read at 18:05 becomes 18:05.
      model.lastUpdateTime = std::min(Date(value), MergeTime::Now());
      return;
    case LastBoxTime:
      model.lastBoxTime = Date(value);
      return;
    case OrderIndex:
      model.orderIndex = Number(value);
      return;
    case OrderId:
      // Each order is followed by its customer's face. Lists from before there were faces have only orders.
      for (const int id : IdsOf(value)) {
        constexpr int kFaces = 1'000'000;
        // Orders and faces share one list and are told apart by size, so an order's number must
        // stay below a million: three digits of rises and a row reach 999999 at most. An unknown
        // order is dropped; its face then meets the order before it, where try_emplace keeps the
        // face already there.
        if (id < kFaces && OrderModel::IsKnown(id)) model.line.push_back(id);
        if (id >= kFaces && !model.line.empty()) model.faces.try_emplace(model.line.back(), id);
      }
      return;
    case GiftQue:
      model.giftQue = IdsOf(value);
      // Presents that the tables don't know are dropped here, before anything looks them up.
      std::erase_if(model.giftQue, [](int id) { return !Run::Get<ConfDataManager>().FindChess(id); });
      return;
    case CollectSet:
      model.collectSet = IdsOf(value);
      return;
    case IsPassGuide:
      model.isPassGuide = IsTrue(value);
      return;
    // BoardId and IsNeedInit end here, too: InitMergeSavedData has read them itself.
    default:
      return;
  }
}

void MergeValues::EnterGame(std::function<void()> exitAction) {
  FirebaseAnalyticsUtil::LogGamePlayEnterEvent(kMergeGarden);
  MergeMainGameDialog::ShowDialog(std::move(exitAction));
}

// --- Changes ---

void MergeValues::Send(const std::vector<DataAction>& changes) {
  PlayValues::SendChangeData(kMergeGarden, changes);
}

// While a Together lives, changes queue up in the order in which they were told; its destructor
// sends them.
void MergeValues::Tell(std::vector<DataAction> changes) {
  if (!together_) return Send(changes);
  std::ranges::move(changes, std::back_inserter(waiting_));
}

void MergeValues::Set(MergeDataTypes type, std::string value) {
  Tell({{PlayDataAction::Set, KeyOf(type), std::move(value)}});
}

void MergeValues::SendIsNeedInit() { Set(IsNeedInit, "false"); }
void MergeValues::SendEnergyNum(int energy) { Set(EnergyNum, std::to_string(energy)); }
void MergeValues::SendLastUpdateTime(DateTime time) { Set(LastUpdateTime, MergeTime::ToGeneral(time)); }
void MergeValues::SendLastBoxTime() { Set(LastBoxTime, MergeTime::ToGeneral(mergeGameModel->lastBoxTime)); }
void MergeValues::SendGiftQue() { Set(GiftQue, ListOf(mergeGameModel->giftQue)); }
void MergeValues::SendCollectSet() { Set(CollectSet, ListOf(mergeGameModel->collectSet)); }
void MergeValues::SendIsPassGuide(bool passed) { Set(IsPassGuide, passed ? "True" : "False"); }

void MergeValues::SendOrders() {
  std::vector<int> line;
  for (const int order : mergeGameModel->line) {
    line.push_back(order);
    // Each order in the line must have its face by now, since at() throws without one. Orders 5
    // and 7 are stored as 5, its face, 7, its face, the way Apply reads them.
    line.push_back(mergeGameModel->faces.at(order));
  }
  Tell({{PlayDataAction::Set, KeyOf(OrderIndex), std::to_string(mergeGameModel->orderIndex)},
        {PlayDataAction::Set, KeyOf(OrderId), ListOf(line)}});
}

void MergeValues::SendAddScore(int score) {
  mergeScore += score;
  // Tells the amount to add, not the sum: when 30 are paid onto 120, the server gets 30.
  Tell({{PlayDataAction::Incr, KeyOf(Score), std::to_string(score)}});
}

void MergeValues::SendBoardChess(int row, int column, const ChessSavedData* data) {
  const std::string key = KeyOfCell(BoardChess, row, column);
  // The data is turned into text right here, so a caller may pass the address of a local, as
  // SendBoardChessAll does.
  Tell({data ? DataAction{PlayDataAction::Set, key, engine::ToJson(*data)}
             : DataAction{PlayDataAction::Del, key, "null"}});
}

void MergeValues::SendBoardCover(int row, int column, int cover) {
  Tell({{PlayDataAction::Set, KeyOfCell(BoardCover, row, column), std::to_string(cover)}});
}

void MergeValues::SendBoardChessAll() {
  const Together together(*this);
  for (size_t i = 0; i < mergeGameModel->CellCount(); ++i) {
    const ChessPos pos = mergeGameModel->PosOf(i);
    if (ChessModel* piece = mergeGameModel->PieceAt(pos)) {
      const ChessSavedData data = piece->GetSavedData();
      SendBoardChess(pos.row, pos.col, &data);
    } else {
      SendBoardChess(pos.row, pos.col, nullptr);
    }
  }
}

void MergeValues::SendBoardCoverAll() {
  const Together together(*this);
  // The id goes along with the covers, for it decides on which board the stored cells are read
  // next time.
  Set(BoardId, std::to_string(mergeGameModel->conf->id));
  for (size_t i = 0; i < mergeGameModel->CellCount(); ++i) {
    const ChessPos pos = mergeGameModel->PosOf(i);
    SendBoardCover(pos.row, pos.col, int(mergeGameModel->Cover(pos)));
  }
}

void MergeValues::SendAll() {
  const Together together(*this);
  SendBoardCoverAll();
  SendBoardChessAll();
  SendCollectSet();
  SendOrders();
  SendGiftQue();
  SendEnergyNum(mergeGameModel->energyNum);
  SendLastUpdateTime(mergeGameModel->lastUpdateTime);
  SendLastBoxTime();
  SendIsPassGuide(mergeGameModel->isPassGuide);
  // The sum itself, where SendAddScore tells a difference: increments may be among what was lost.
  Set(Score, std::to_string(mergeScore));
  SendIsNeedInit();  // or the next visit would begin a new board
}

}  // namespace game
