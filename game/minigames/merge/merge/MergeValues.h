// What the server keeps of the merge garden: its whole board, cell by cell. A part of CollectModule.
#pragma once
#include <functional>
#include <memory>

#include "game/minigames/hub/PlayValues.h"
#include "game/rules/MergeKeys.h"
#include "game/shell/time/DateUtil.h"

namespace game {

class MergeGameModel;
struct ChessSavedData;

// A stored score was read, or an order has paid some.
struct MergeScoreChangeEvent {
  bool param = true;
};

class MergeValues {
 public:
  PlayPairs mergeData;  // as the server has last told it
  std::vector<ChestInfo> mergeChestList;
  int mergeStartTime = 0, mergeEndTime = 0;
  int mergeScore = 0;
  std::shared_ptr<MergeGameModel> mergeGameModel;  // of the board that is played

  virtual ~MergeValues() = default;

  static void SendGetMergeData();
  void OnGetMergeDataResp(const ws::PlayDataFindResp& reply);
  void RefreshMergeSavedData(const PlayPairs& values, bool clear);
  void SaveMergeSavedData(const PlayPairs& values) { PlayValues::MergeInto(mergeData, values); }
  int GetMergeScorePoint() const;
  const std::vector<ChestInfo>& GetMergeChestInfoList() const { return mergeChestList; }

  // Reads the tables; before each start.
  void InitModeules();
  // Makes the model anew from the values, or from the board's configuration where the server says that
  // nothing has been played yet. False, with a reason in the log, when neither can be done.
  bool InitMergeSavedData();
  // Applies one stored value to the model. One that is malformed is passed over and logged.
  void ParseMergeData(const std::string& key, const std::string& value);
  // Lays the boxes, ribbons and things of the model's plot. What lies there already moves beside them, or
  // waits as a present where there would be no room to merge.
  void LayPlot();
  // Opens the board that was made; the action runs on every way out of it.
  void EnterGame(std::function<void()> exitAction);

  // --- Changes, each told at once ---
  // What is told while it lives goes as one request: a connection that breaks then loses all of it or
  // nothing.
  class Together {
   public:
    explicit Together(MergeValues& hub) : hub_(hub) { ++hub_.together_; }
    ~Together() {
      if (--hub_.together_ == 0 && !hub_.waiting_.empty()) hub_.Send(std::exchange(hub_.waiting_, {}));
    }
    Together(const Together&) = delete;

   private:
    MergeValues& hub_;
  };
  void SendIsNeedInit();
  void SendEnergyNum(int energy);
  void SendLastUpdateTime(DateTime time);
  void SendLastBoxTime();
  void SendOrders();
  void SendGiftQue();
  void SendCollectSet();
  void SendIsPassGuide(bool passed);
  void SendAddScore(int score);
  // Without data the cell is empty from now on.
  void SendBoardChess(int row, int column, const ChessSavedData* data);
  void SendBoardCover(int row, int column, int cover);
  // The whole board: empty cells are told, too, so that nothing is left of an older one.
  void SendBoardChessAll();
  void SendBoardCoverAll();
  // All there is, after a time in which changes may have been lost.
  void SendAll();

  // "3,7,12,", and back. What is no number is left out.
  static std::string ListOf(const std::vector<int>& ids);
  static std::vector<int> IdsOf(const std::string& list);

 protected:
  virtual void Send(const std::vector<DataAction>& changes);

 private:
  void Tell(std::vector<DataAction> changes);
  void Set(MergeDataTypes type, std::string value);
  void InitByConfig();
  void Apply(MergeDataTypes type, const std::string& key, const std::string& value);

  std::vector<DataAction> waiting_;
  int together_ = 0;
};

}  // namespace game
