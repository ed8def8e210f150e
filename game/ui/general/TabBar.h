// A row of tabs in which the chosen one is wider, with a mark behind it and lines between them.
#pragma once
#include "engine/ui/Button.h"
#include "engine/ui/View.h"

namespace game {

// Shows its title only while it is chosen.
class TabButton : public Button {
 public:
  Phrase title;
  FIELDS_OF(Button, title)

  void SetSelected(bool selected);
  virtual void OnSelected() {}
  virtual void OnUnSelected() {}
  // It was tapped while it was chosen.
  virtual void RepeatClick() {}
};

// Its tabs are the TabButtons below it.
class TabBar : public View {
 public:
  Part<Object> selectImgRect;
  OptPart<Object> separatorLines;  // holds one fewer than there are tabs
  float selectTabWidth = 296, unselectTabWidth = 196;
  float tabBtnLeftEdge = -540;  // from the middle
  FIELDS(selectImgRect, separatorLines, selectTabWidth, unselectTabWidth, tabBtnLeftEdge)

  Signal<int> onSelectChanged;

  void Start() override;
  void SetSelection(int index);
  int SelectedIndex() const { return selectedIndex_; }

 private:
  int selectedIndex_ = -1;
};

}  // namespace game
