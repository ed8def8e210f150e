// The board of animal tiles, the row below it and the tiles on balloons, as they stand in a match. Refresh
// compares them with the match and moves whatever stands somewhere else by now. The board itself stays where
// it is while a level is played, so that the next tap meets what it aims at: rows emptied at the front sink.
#pragma once
#include <unordered_map>

#include "game/minigames/tilematch/board/PlaceHolderView.h"
#include "game/minigames/tilematch/rules/BattleManager.h"

namespace game::AnimalMatch {

class BoardViewController : public Component {
 public:
  static constexpr float kMoveSeconds = 0.3f;    // a piece's way to its slot
  static constexpr float kClearSeconds = 0.45f;  // until three that leave the row are out of the way
  static constexpr Vec3 kFirstSlot{-7, 0.17f, 55};
  static constexpr float kSlotWidth = 3.5f, kMiddle = 3.5f;  // of the row, in x

  // A new board in place of the old one. `labels` holds the numbers over it.
  void Init(const BattleManager& match, Object* labels, std::function<void(int holder)> onPress,
            std::function<void(int piece)> onBalloonPress);
  void Refresh(const BattleManager& match);

  PlaceHolderView* View(int holder) const { return views_[holder]; }
  Vec3 WorldPlaceOf(int holder) const { return views_[holder]->object->ToWorld(views_[holder]->Top()); }
  // The walls sink, the gate first. The rows behind close up with the next Refresh.
  void UnlockWall();
  // How far the rows in sight reach, in the world.
  float BackEdge() const { return backEdge_; }
  void PlaceLabels(const Camera& camera);
  // The animal on top of a stack that was tapped can't be taken now: it shakes its head, and those beside it
  // hop that can go and so make way.
  void Refuse(const BoardController& board, int holder);

 private:
  // Whose stack is seen at a point of the window; -1 for none.
  int HolderSeenAt(Vec2 windowPoint) const;
  // Makes the tiles as large as there is room for.
  void FitTiles(const BoardController& board);
  Vec3 PlaceOf(const BoardController& board, ChessPosition at) const;
  void MakeWalls(const BoardController& board);
  void MakeSlots();
  AnimalModelView& PieceView(const ChessControl& piece, Object* parent);
  void ShowStack(const BoardController& board, ChessPosition at);
  void ShowRow(const BattleManager& match);
  void ShowBalloons(const BattleManager& match);
  void ShowRevives(int count);  // so many slots more than at first

  float width_ = 0, middle_ = 0;  // of a tile; of the board, in tiles
  float backEdge_ = 0;
  int frontWidth_ = 0, revives_ = 0;
  Ref<Object> root_, tiles_, row_;
  std::vector<Ref<PlaceHolderView>> views_;
  std::vector<Ref<Object>> walls_, slots_;
  std::unordered_map<int, Ref<AnimalModelView>> pieces_;  // by their numbers
  std::unordered_map<int, int> seen_;                     // in which Refresh they were last there
  int refresh_ = 0;
  int rowLength_ = 0;
  std::function<void(int)> onBalloonPress_;
};

}  // namespace game::AnimalMatch
