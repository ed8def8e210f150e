// The rules of the merge garden, without views. They play on the hub's board, and hand each change to the
// hub, which tells the server.
#pragma once
#include <memory>
#include <string>
#include <string_view>

#include "engine/core/Run.h"
#include "engine/core/Signal.h"
#include "game/minigames/merge/merge/MergeGameModel.h"

namespace game {

class MergeValues;

// Pieces have come or gone, or changed: by everything but a move.
struct ChessChangeEvent {};

enum class ProduceFailedType { None, NoEmptyPlace, CD, NoEnergy };
struct ChessProduceResp {
  ChessPos chessPos;  // of the producer
  bool isSuccess = false;
  ProduceFailedType failedType = ProduceFailedType::None;
  ChessPos targetPos;  // of what it made
  int newChessId = 0;
};

// Something in the garden that takes days, and how far it has come.
struct MergeGoal {
  int source = 0;  // the next one of a family, or the family's best once the player has that; 0: the boxes
  int have = 0, need = 1;
  bool isReached = false;  // all parts of a source may be there before it is

  float Share() const { return float(have) / float(need); }
};

class MainGameController {
 public:
  // From now on it plays on this hub's board.
  void Init(MergeValues& hub);
  MergeGameModel& Model() const { return *model_; }
  MergeValues& Hub() const { return *hub_; }

  // --- The board ---
  // A covered piece can't be dragged, nor handed in; one under a box can't be merged either.
  bool CheckHasBox(ChessPos pos) const;
  bool CheckHasUpCover(ChessPos pos) const;
  int CountEmptySites() const;
  bool HasEmptySite() const { return CountEmptySites() > 0; }
  // No cell when the board is full.
  ChessPos GetNearestEmptySite(ChessPos pos) const;
  // The pieces that can be dragged and handed in, and how many of them are of one kind.
  std::vector<const ChessModel*> GetFree() const;
  int GetChessNumTotal(int chessId) const;
  // A player who tries it with two of the highest level is told why it can't be done. Hints leave out pairs
  // that are both covered.
  bool CheckCanMerge(ChessPos a, ChessPos b, bool showTip);

  // --- What the player does ---
  struct MoveResp {
    bool isSuccess = false;
    bool hasMerged = false;
  };
  // Merges the two, or moves the piece, or has both change places.
  MoveResp OnChessMove(ChessPos from, ChessPos to);
  ChessProduceResp OnChessProduce(ChessPos pos);
  // Where the first present now stands; no cell when there is none, or no room.
  ChessPos OnGiftBoxClick();
  // Takes the pieces and pays. False, and nothing happens, while something is missing.
  bool OnOrderClaimClick(int orderId);
  void SellChess(ChessPos pos);
  // None is left on this plot.
  bool AreAllBoxesOpen() const;
  // On the day after the last box was opened; small ones at once.
  void OpenNextPlot();

  // --- Orders ---
  bool CheckCanClaim(const OrderModel& order) const;
  // How many of that kind all customers in sight want.
  int GetOrderNeed(int chessId) const;
  bool CheckIsOrderNeed(int chessId) const { return GetOrderNeed(chessId) > 0; }
  // The last to come has a great wish, and stays until it is fulfilled while the others come and go.
  static constexpr size_t kInSight = 5;
  // The family's greatest thing, if it lies there and nobody in sight wants it: the next customer who comes for
  // that family asks for it. Else null.
  const ChessConf* GetSurplus(int family) const;
  // How much of what goes into an order's things lies on the board, be it in lesser ones: up to 1.
  float GetShare(const OrderModel& order) const;
  // Lets customers come until that many are in sight. Past the list's end its last orders come again.
  void FillLine();
  // Whoever has that order changes places with the first.
  void Call(int order);

  // --- Presents, and what the player has had ---
  bool HasGift() const { return !Model().giftQue.empty(); }
  int GetFirstGiftId() const { return HasGift() ? Model().giftQue.front() : -1; }
  bool CheckHasCollect(int chessId) const;
  // Tells the hub only when asked to.
  void TryCollectChess(int chessId, bool send);
  std::string GetCollectSetString() const;
  // For each family of sources the level after the player's best, counted in sources of level 1, and at last
  // the boxes.
  std::vector<MergeGoal> GetGoals() const;
  // What is nearest, without what is reached; the boxes when there is nothing else.
  MergeGoal GetNextGoal() const;

  // Keys of texts that the player is to read.
  Signal<std::string_view> onTip;
  // The last box is open, and the next plot comes tomorrow.
  Signal<> onLastBox;
  // There is more overgrown ground.
  Signal<> onNewPlot;
  // The player has made or got a source for the first time.
  Signal<int> onNewSource;

 private:
  void SendCell(ChessPos pos);
  void MergeTwoChess(ChessPos from, ChessPos to);
  void ExchangeSite(ChessPos a, ChessPos b);
  void EliminateAChess(ChessPos pos);
  // The first presents from there come today.
  void PromiseNextPlot();
  // After a merge there: its bag goes, and boxes beside it become bags.
  void OpenCovers(ChessPos pos);
  // What that producer should make before long. First come things that a customer or a ribbon waits for and
  // that are too small to be among its products any more. Else it is those of its products that lead to what
  // the first customer lacks whom it can help.
  std::vector<int> GetWanted(const ChessModel& producer) const;
  // The products that can be merged at once.
  std::vector<int> GetMatching(const ChessModel& producer) const;
  void GetRewards(const OrderModel& order);
  // Those who come stand at that place: nobody else has to move.
  void FillLine(std::vector<int>::iterator place, int served = 0);
  // That piece, or the next better one that nobody in sight wishes for.
  const ChessConf& GetUnwished(const ChessConf& piece) const;
  // What a customer of that row wishes for who comes now: what would else be left over, or as many levels
  // more as the player's sources have left behind.
  int GetWish(int row) const;
  // The wish of the last to come, after the one that was served: something great of the next family that the
  // player has a source for, and greater than what lies there of it and nobody wishes for.
  int GetGreatWish(int served) const;
  // Nobody in line looks like another, or like whoever has just left.
  void GiveFaces();
  void ReadFirst();
  void ShowLine();
  void CollectNew(int chessId);

  MergeValues* hub_ = nullptr;
  std::shared_ptr<MergeGameModel> model_;  // a new sign-in takes the hub's away under an open board
};

inline MainGameController& MergeRules() { return Run::Get<MainGameController>(); }

}  // namespace game
