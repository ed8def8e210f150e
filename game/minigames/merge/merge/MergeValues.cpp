#include "game/minigames/merge/merge/MergeValues.h"

#include "engine/core/EventBus.h"
#include "game/protocol/game/minigames.pb.h"

namespace game {
namespace {

constexpr GameModuleId kGame = GameModuleId::Merge;

std::string KeyOfCell(MergeValues::MergeDataTypes type, int row, int column) {
  return fmt::format("{}{:02}{:02}", int(type), row, column);
}
void Set(std::string key, std::string value) {
  PlayValues::SendChangeData(kGame, PlayDataAction::Set, std::move(key), std::move(value));
}

}  // namespace

// --- Values ---

void MergeValues::SendGetMergeData() { PlayValues::SendGetGameplayData(kGame, {"801"}); }

void MergeValues::OnGetMergeDataResp(const ws::PlayDataFindResp& reply) {
  SaveMergeSavedData(PlayValues::PairsOf(reply));
  mergeChestList = PlayValues::ChestsOf(reply);
  mergeStartTime = Low32(reply.seasonstarttime());
  mergeEndTime = Low32(reply.seasonendtime());
}

void MergeValues::RefreshMergeSavedData(const PlayPairs& values, bool clear) {
  if (clear) mergeData.clear();
  SaveMergeSavedData(values);
  if (const std::string* score = PlayValues::Find(values, "801")) ParseMergeData("801", *score);
}

// Pending
void MergeValues::InitModeules() {}
// Pending
bool MergeValues::InitMergeSavedData() { return false; }
// Pending
void MergeValues::EnterGame(std::function<void()> exitAction) {}

// Pending: all but the score
void MergeValues::ParseMergeData(const std::string& key, const std::string& value) {
  if (key != "801") return;
  if (const auto score = PlayValues::NumberOf(value)) {
    mergeScore = *score;
    Publish(MergeScoreChangeEvent{});
  }
}

// --- Changes ---

void MergeValues::SendIsNeedInit() { Set("701", "false"); }
void MergeValues::SendEnergyNum(int energy) { Set("201", std::to_string(energy)); }

void MergeValues::SendLastUpdateTime(DateTime time) {
  const auto day = std::chrono::floor<std::chrono::days>(time);
  const std::chrono::year_month_day date(day);
  const std::chrono::hh_mm_ss clock(std::chrono::floor<std::chrono::seconds>(time - day));
  Set("202",
      fmt::format("{:02}/{:02}/{:04} {:02}:{:02}:{:02}", unsigned(date.month()), unsigned(date.day()),
                  int(date.year()), clock.hours().count(), clock.minutes().count(), clock.seconds().count()));
}

void MergeValues::SendOrderIndex(int index, int orderId) {
  PlayValues::SendChangeData(kGame, {{PlayDataAction::Set, "301", std::to_string(index)},
                                     {PlayDataAction::Set, "302", std::to_string(orderId)}});
}

void MergeValues::SendIsPassGuide(bool passed) { Set("601", passed ? "True" : "False"); }

void MergeValues::SendAddScore(int score) {
  mergeScore += score;
  PlayValues::SendChangeData(kGame, PlayDataAction::Incr, "801", std::to_string(score));
}

void MergeValues::SendBoardCover(int row, int column, int cover) {
  Set(KeyOfCell(BoardCover, row, column), std::to_string(cover));
}

// Pending
void MergeValues::SendGiftQue() {}
// Pending
void MergeValues::SendCollectSet() {}
// Pending
void MergeValues::SendBoardChess(int row, int column, const ChessSavedData* data, PlayDataAction action) {}
// Pending
void MergeValues::SendBoardChessAll() {}
// Pending
void MergeValues::SendBoardCoverAll() {}

}  // namespace game
