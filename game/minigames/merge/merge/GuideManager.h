// The merge garden's tutorial: seven steps, once for each board, however far the player gets. It only points
// at things and watches: players may do whatever else they like, and what that makes impossible is left out.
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
  ChessPos pos1, pos2;    // what the step is about, and where to drag it
};

class GuideManager {
 public:
  // Begins, unless it ever has on this board.
  void Init();
  // The player has done that, or something that no step asks for. After two pieces have met, it goes on from
  // that cell.
  void OnDeed(MergeGuideType deed, ChessPos met = {});
  void End() { Go(kNotRunning); }

  bool IsInGuide() const { return step_ != kNotRunning; }
  // An empty one while none runs.
  const GuideModel& Current() const { return current_; }

 private:
  static constexpr int kNotRunning = -1;
  void Go(int step);
  // What the step speaks of, so that it can be done.
  bool IsThere() const;

  int step_ = kNotRunning;
  GuideModel current_;
};

inline GuideManager& MergeGuide() { return Run::Get<GuideManager>(); }

}  // namespace game
