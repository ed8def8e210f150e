// The merge garden's tutorial: seven steps, once for each board, however far the player gets. While it runs,
// the board allows nothing but what the step asks for.
#pragma once
#include <string_view>

#include "engine/core/Run.h"
#include "game/minigames/merge/merge/MergeGameModel.h"

namespace game {

// A step begins; the one before it is over.
struct PlayGuideEvent {};
struct CloseGuideEvent {};

enum class MergeGuideType { None, Tip, ClickBox, MoveChess, ClaimOrder, ClickChess };

struct GuideModel {
  MergeGuideType guideType = MergeGuideType::None;
  std::string_view desc;  // the key of its text
  ChessPos pos1, pos2;    // what to touch, and where to drag it
};

class GuideManager {
 public:
  // Begins, unless it ever has on this board.
  void Init();
  // After two pieces have met, it goes on from that cell.
  void PlayNextGuide(ChessPos met = {});
  // The board is free again.
  void End() { Go(kNotRunning); }

  bool IsInGuide() const { return step_ != kNotRunning; }
  // An empty one while none runs.
  const GuideModel& Current() const { return current_; }
  MergeGuideType GetCurGuideType() const { return Current().guideType; }
  ChessPos GetGuideChessPos1() const { return Current().pos1; }
  ChessPos GetGuideChessPos2() const { return Current().pos2; }

 private:
  static constexpr int kNotRunning = -1;
  void Go(int step);

  int step_ = kNotRunning;
  GuideModel current_;
};

inline GuideManager& MergeGuide() { return Run::Get<GuideManager>(); }

}  // namespace game
