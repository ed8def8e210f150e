// Cards in a row, of which the chosen one stands in the middle and in full size.
#pragma once
#include <any>

#include "engine/ui/Button.h"
#include "engine/ui/View.h"
#include "game/ui/Dialog.h"
#include "game/ui/widgets/PageView.h"

namespace game {

// A card, or a page of a paged dialog.
class SlidingNode : public View {
 public:
  int GetIndex() const { return index_; }
  void SetIndex(int index) { index_ = index; }
  // Overrides call the base first.
  virtual void RefreshData(const std::any& data, int index) { index_ = index; }
  virtual void ToggleUnLockTransparency() {}  // another one is chosen
  virtual void ToggleUnLockOpacitas() {}      // it is chosen

 private:
  int index_ = 0;
};

class SlideList : public View, public DragTarget {
 public:
  int moveDistance = 0;  // from one card to the next
  float scale = 0.8f;    // of the cards that aren't chosen
  float duration = 0.5f;
  float moveValue = 5;  // pixels that a finger has to move
  Part<Object> cardItemParent;
  Part<Button> leftButton, rightButton;
  FIELDS(moveDistance, scale, duration, moveValue, cardItemParent, leftButton, rightButton)

  void InitCardList(int index, std::vector<SlidingNode*> cards);
  // Nothing happens at either end, and while the cards move.
  void ToggleCardItem(int index);
  // At once, whatever moves.
  void SetCurSelectIndex(int index);
  int CurSelectIndex() const { return selected_; }

  void Awake() override;
  void OnBeginDrag(const PointerEvent&) override { moved_ = false; }
  void OnDrag(const PointerEvent& event) override;

 private:
  void Arrange(float seconds);

  std::vector<Ref<SlidingNode>> cards_;
  std::vector<Tween> slide_;
  int selected_ = 0;
  bool moving_ = false, moved_ = false;  // moved_: this drag has had its step
};

// A dialog with pages beside each other and an arrow to either side.
class SlidDialogList : public UI::Dialog {
 public:
  Part<PageView> pageView;
  Part<Button> leftButton, rightButton;
  float localPositionOffset = 0;  // how much further out the arrows are on screens twice as wide as high
  FIELDS(pageView, leftButton, rightButton, localPositionOffset)

  // Makes the pages from this view, each filled through SlidingNode::RefreshData.
  void SetPanel(std::string_view page, const std::vector<std::any>& data, int first = 0);
  // The arrows go where a page meets the next. Where there is only one page they stay.
  void RefreshButtonPosition();
  void Awake() override;

 private:
  void RefreshButton();
};

}  // namespace game
