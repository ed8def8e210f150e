// Tabs over pages that lie beside each other. A page is made when it or its neighbour is first chosen.
#pragma once
#include <any>

#include "engine/ui/Toggle.h"
#include "engine/ui/View.h"
#include "game/ui/widgets/PageView.h"

namespace game {

class TabPageBase : public View {
 public:
  virtual int PageType() const = 0;
  virtual void InitPage() {}
  virtual void EnterPage(const std::any& context) {}
  virtual void ExitPage() {}
  // It has slid into its place.
  virtual void PageAnimationEnd() {}

  std::function<void()> onCloseAction;  // how a page closes the window round it; set by that window
};

class TabBarController : public View {
 public:
  float switchAnimDuration = 0.25f;
  Part<PageView> scrollRect;
  Part<Object> tabButtons;  // its toggles are the tabs
  FIELDS(switchAnimDuration, scrollRect, tabButtons)

  // The new index, or -1.
  Signal<int> onSelectChanged;
  // The tab of the page that is shown was tapped.
  Signal<int> RepeatClick;

  // The views of the pages, in the order of the tabs; the one at `first` is shown.
  void Init(std::vector<std::string_view> pages, int first = 0);
  void SelectPageByIndex(int index, const std::any& context = {}, bool animated = true);
  // Does nothing when no page is of that type.
  void SelectPageByType(int type, const std::any& context = {}, bool animated = true) {
    SelectPageByIndex(GetIndexFromType(type), context, animated);
  }
  int GetIndexFromType(int type) const;  // -1 when there is none
  TabPageBase* GetPage(int type) const { return Page(GetIndexFromType(type)); }
  // Leaves all pages, and comes back to the one that was left.
  void ExitPage();
  void EnterPage();

  int SelectedIndex() const { return selected_; }
  bool IsCurrentPage(const TabPageBase* page) const { return page && page == Page(selected_); }
  // Null while there is none at that index.
  TabPageBase* Page(int index) const;

 private:
  void Make(int index);
  void ShowTab();

  std::vector<std::string_view> classes_;
  std::vector<Ref<TabPageBase>> pages_;
  std::vector<Ref<Toggle>> tabs_;
  int selected_ = -1, lastSelected_ = -1;
  Subscriptions taps_;
};

}  // namespace game
