// The merge garden's board on the screen: a view for each cell, which shows whatever lies there. It never
// changes the board itself but asks the rules, and then shows what they have made of it.
#pragma once
#include <vector>

#include "engine/animation/Tween.h"
#include "engine/core/EventBus.h"
#include "engine/ui/Image.h"
#include "engine/ui/Pointer.h"
#include "engine/ui/Text.h"
#include "engine/ui/View.h"
#include "game/minigames/merge/merge/MainGameController.h"
#include "game/ui/general/Sparkles.h"

namespace game {

// The player touches the board, or no longer: hints wait meanwhile.
struct MergeTouchEvent {
  bool isDown;
};
// Another piece is chosen.
struct RefreshRightPanelEvent {};

// Where the cells are, in units from the panel's middle.
class ChessViewPosTool {
 public:
  void Init(int rows, int columns);
  float ChessSize() const { return chessSize_; }
  Vec2 PanelSize() const { return panelSize_; }
  Vec2 GetChessPosByChessPos(ChessPos pos) const;
  // The nearest cell, which may lie beside the board.
  ChessPos CalcChessPosByLocalPosition(Vec2 position) const;

 private:
  float chessSize_ = 0, leftEdge_ = 0;
  Vec2 panelSize_{0};
};

// A cell, with its piece, its cover and its marks. Only what it shows flies and is dragged: the cell itself
// stays, and takes the finger from the moment that its piece is there by the rules.
class ChessView : public View, public PressTarget, public DragTarget {
 public:
  Part<Object> content, breathHintRoot, bag;
  Part<Text> txt_level;   // on a ribbon: what frees it
  Part<Image> img_freed;  // and what that makes of it
  Part<Image> box, boxMark, img_select, img_icon, img_energy, energyCd, img_check;
  FIELDS(content, breathHintRoot, bag, txt_level, img_freed, box, boxMark, img_select, img_icon, img_energy,
         energyCd, img_check)

  ChessPos chessPos;

  // Shows what lies there now.
  void SetShow();
  // The piece is laid into its cell from there, a point of the world.
  void SetDown(Vec3 from);
  // It comes flying from there.
  void DoMove(Vec3 from, float seconds);
  // Also while two pieces become one here, until the player has seen it.
  bool IsMoving() const { return move_.Running() || click_.Running(); }
  void PlayClickEffect();
  // Two pieces with that picture meet here, from those points of the world, and what they become springs up,
  // the higher the further.
  void PlayMergeEffct(int level, const std::string& old, const std::vector<Vec3>& from,
                      std::function<void()> onMeet);
  // What frees the thing in that box or ribbon; nothing for others.
  void TellHowToFree() const;
  // It can't go where the player has dropped it.
  void PlayRefused();
  // Leans towards another one, again and again.
  void ShowBreathAnim(const ChessView& other);
  void StopBreathAnim();
  // Its box is about to open.
  void Rattle(bool on);
  // The mark of a full producer beats, too. Nothing on the board asks for it.
  void StartEnergyBreath();
  void StopEnergyBreath();

  // The picture of a piece; nothing for one without a row.
  static std::string GetChessIconByChessId(int chessId);

  void OnPointerDown(const PointerEvent& event) override;
  void OnPointerUp(const PointerEvent& event) override;
  void OnPointerClick(const PointerEvent& event) override;
  void OnBeginDrag(const PointerEvent& event) override;
  void OnDrag(const PointerEvent& event) override;
  void OnEndDrag(const PointerEvent& event) override;

 private:
  void Rest();
  // Shows it there, and returns where it belongs.
  Vec3 StartFrom(Vec3 from);
  Object* IconAtRest();

  bool isDragging_ = false;
  Tween move_, click_, breath_, rattle_;
};

class MergeBoardView : public View {
 public:
  Part<Object> tiles, chessPanel;
  Part<Sparkles> sparkles;  // where two pieces have merged
  FIELDS(tiles, chessPanel, sparkles)

  // For the board that the rules play on.
  void OnShow();
  void RefreshChessView();
  void SelectChess(ChessPos pos);
  // Those of a new plot come from above, row by row.
  void DropBoxes();
  ChessView* GetChessViewByChessPos(ChessPos pos) const;
  const ChessViewPosTool& Places() const { return places_; }
  bool IsAnyMoving() const {
    return std::ranges::any_of(chessViews_, [](const Ref<ChessView>& view) { return view->IsMoving(); });
  }

  // What the player does with a piece.
  void OnChessClick(ChessPos pos);
  void OnChessDrop(ChessView& view);
  // All that it merges with leans towards a piece in hand; nothing does for null.
  void ShowLikes(const ChessView* inHand);
  // The boxes rattle that a merge would open if the piece were dropped now; none for null.
  void ShowAim(const ChessView* inHand);
  // A piece that is dropped there is the chosen one and may go.
  Ref<Object> bin;
  Signal<> onBinned;
  // Something was asked of a source, but the energy is used up.
  Signal<> onTired;

  // Pieces at rest are looked at every second.
  void Update() override;

 private:
  void Produce(ChessPos pos);
  ChessPos PosBelow(const ChessView& inHand) const;

  ChessViewPosTool places_;
  std::vector<Ref<Image>> grounds_;         // row by row
  std::vector<Ref<ChessView>> chessViews_;  // the same
  ChessPos aim_;                            // the cell below the piece in hand
  double nextLook_ = 0;
};

}  // namespace game
