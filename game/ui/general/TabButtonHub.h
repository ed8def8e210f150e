// Tabs and what each of them shows. The tabs below the hub belong to the contents below it, in their order.
#pragma once
#include "engine/ui/Group.h"
#include "engine/ui/Toggle.h"
#include "engine/ui/View.h"

namespace game {

class TabContentSample : public View {
 public:
  // While it isn't shown: whether it is inactive, or goes on unseen and untouched.
  bool isGameObjectActive = true;
  FIELDS(isGameObjectActive)

  Signal<> onInit, onSelect, onUnSelect;

  virtual void Init() { onInit.Raise(); }
  // Select tells first and shows then.
  virtual void Select();
  virtual void Unselect();

 private:
  void Show(bool shown);
};

class TabButtonSample : public Toggle {
 public:
  TabButtonSample() { skin = "tab"; }
  Signal<> onInit;

  virtual void Init() { onInit.Raise(); }
  // `index` is that of the chosen tab. A height of 0 leaves it as it is.
  virtual void Select(float height, int index) { Show(true, height); }
  virtual void Unselect(float height, int index) { Show(false, height); }
  void OnPointerClick(const PointerEvent& event) override;

 private:
  void Show(bool selected, float height);
};

// Shows its child "selectedObj" while it is chosen. In a hub with the children "frontContainer" and
// "backContainer" it lies in the one while it is chosen, and else in the other.
class TabButton2Sample : public TabButtonSample {
 public:
  void Select(float height, int index) override;
  void Unselect(float height, int index) override;

 private:
  void Mark(bool selected);
};

class TabButtonHubSample : public Component {
 public:
  float heightDefault = 0, heightSelected = 0;  // of the tabs
  FIELDS(heightDefault, heightSelected)

  int SelectedIndex = -1;

  void Init();
  // An index without a content shows none.
  void Select(int index);
  void Select(const TabButtonSample& tab);
  // The content that is shown goes; the index stays.
  void Exit();

 private:
  std::vector<TabButtonSample*> Tabs();
  std::vector<TabContentSample*> Contents();

  std::vector<const TabButtonSample*> order_;  // only to compare with: they may be gone
};

}  // namespace game
