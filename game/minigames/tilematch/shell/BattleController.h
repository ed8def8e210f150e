// Plays a match: hands taps and props to the rules, shows what comes of them, and judges when everything has
// come to rest. The screen over the board listens.
#pragma once
#include "engine/core/Holds.h"
#include "engine/core/Signal.h"
#include "engine/core/StopScope.h"
#include "game/minigames/tilematch/board/BoardViewController.h"
#include "game/minigames/tilematch/config/UserData.h"

namespace game::AnimalMatch {

enum class Sounds {
  ButtonTouch = 1,
  Touch_Combo_1,
  ITEM_ROLLBACK_START,
  GET_STAR_01,
  pvp_bgm_1,
  NORMAL_BUY_ITEM,
  HourglassPutBack,
  defeat_bgm = 10,
  matchScence,
  developScence,
  Coins_Bell,
  Stars_Bell
};
struct SoundManager {
  static void PlaySoundOnce(Sounds sound);
  static void PlayBackGroundSound(Sounds music);
};

// As the confirmation names them.
enum class Prop { HourGlass, Balloon, LoudSpeaker, RoboticArm };

class BattleController : public Component {
 public:
  // A new match in place of the last one.
  void Init(int level, const std::vector<ChessMsg>& cells, Object* labels);
  const BattleManager& Match() const { return match_; }
  BoardViewController& Board() const { return *board_; }

  // While it is held the board takes no taps: under dialogs and texts.
  Holds paused;
  // The lesson's text has been read.
  void CloseMask();

  // --- Props ---
  static int& CountOf(Prop prop);
  static int ItemOf(Prop prop);  // its item, and the server's key
  bool CanUse(Prop prop) const;
  void Use(Prop prop);
  // Held out, the arm takes what isn't lit. It costs nothing until then.
  void HoldOutArm(bool out);
  bool IsArmOut() const { return armOut_; }

  void ReviveShowQueueView();

  Signal<int> onTap;        // the taps before this one
  Signal<Vec3> onStar;      // one was taken, from there in the world
  Signal<> onPropsChanged;  // their counts, or that the arm was put away
  Signal<bool> onCheckout;  // the match is being judged; false: it goes on

 private:
  void Tap(int holder);
  void TakeFromBalloon(int piece);
  Task<> Grab(int holder, std::stop_token stop);
  void Taken(int holder, int starsBefore);
  void Spend(Prop prop);
  // Shows the match, and judges it once the row rests.
  void Refresh(float seconds = BoardViewController::kMoveSeconds);
  void Judge();
  void PayRevive();
  void Win();

  BattleManager match_;
  Ref<BoardViewController> board_;
  double restsAt_ = 0;
  bool armOut_ = false, grabbing_ = false, judged_ = false;
  bool isCheckout_ = false;  // the row was found full a moment ago
  StopScope tasks_;          // of this match
};

}  // namespace game::AnimalMatch
