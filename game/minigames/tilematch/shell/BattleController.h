// Plays a match of animal tiles: hands taps and props to the rules, shows what comes of them, and judges when
// everything has come to rest. What happens it tells by the messages of MatchEvents.h.
#pragma once
#include <deque>

#include "engine/core/Signal.h"
#include "engine/core/StopScope.h"
#include "game/minigames/tilematch/board/BoardViewController.h"
#include "game/minigames/tilematch/config/PropStock.h"
#include "game/minigames/tilematch/config/UserData.h"
#include "game/minigames/tilematch/events/MatchEvents.h"

namespace game::AnimalMatch {

class BattleController : public Component {
 public:
  // A new match in place of the last one.
  void Init(int level, const std::vector<ChessMsg>& cells, Object* labels);
  const BattleManager& Match() const { return match_; }
  BoardViewController& Board() const { return *board_; }

  void Awake() override;
  void LateUpdate() override;
  // The lesson's text has been read.
  void CloseMask();

  // --- Props ---
  bool CanUse(Prop prop) const;
  void Use(Prop prop);
  // Held out, the arm takes what isn't lit. It costs nothing until then.
  void HoldOutArm(bool out);

  // The player has paid for a revive: the row gets longer, and the match goes on.
  void Revive();

  Signal<int> onTap;  // the taps before this one

 private:
  void OnPlayerRayCast(const PlayerRayCastEvent& event);
  bool TakesTaps() const { return !isOpenDialog_ && !isShuffling_ && !judged_; }
  // Taps are taken in their order: one on a place that still moves waits for it, as for the camera and the
  // arm, and one for which the row has no room waits until three have left it.
  void Tap(int holder);
  void Take(int holder);
  void TakeFromBalloon(int piece);
  Task<> Grab(int holder, std::stop_token stop);
  void Taken(int holder, int starsBefore);
  // Shows the match, and judges it once the row rests.
  void Refresh(float seconds = BoardViewController::kMoveSeconds);
  void Judge();
  void PayRevive();  // offers a revive, for which PurchaseLifeDialog takes the price, or ends the match
  void Win();

  BattleManager match_;
  Ref<BoardViewController> board_;
  std::deque<int> taps_;  // that wait
  double restsAt_ = 0;    // 0 once that was judged
  int rowsGone_ = 0;      // at the front, when it was last shown
  bool armOut_ = false, grabbing_ = false, judged_ = false;
  bool isOpenDialog_ = false, isCameraMoving_ = false, isShuffling_ = false;
  bool isRowFull_ = false;  // the row was found full a moment ago
  Subscriptions subscriptions_;
  StopScope tasks_;  // of this match
};

}  // namespace game::AnimalMatch
