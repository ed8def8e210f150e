/*
 * Keeps the tabs, the page view and selected_ in step. Init must come first, as it sizes the list
 * of pages; after that taps, swipes and outside calls all go through SelectPageByIndex. That
 * leaves the old page, makes the new one and its neighbours, starts the slide and enters the new
 * page. ExitPage and EnterPage put the selection aside in lastSelected_ and take it back.
 */
#include "game/ui/general/TabBarController.h"

#include "engine/core/Run.h"
#include "engine/ui/ViewBuilder.h"

namespace game {

VIEW(TabBarController, View)

void TabBarController::Init(std::vector<std::string_view> pages, int first) {
  // The list is emptied before the old pages are destroyed, so Page() finds none of them
  // meanwhile.
  for (const Ref<TabPageBase>& old : std::exchange(pages_, {})) {
    if (old) old->object->DestroyNow();
  }
  // Without this, SelectPageByIndex below would return at once when `first` is the index that was
  // selected before.
  selected_ = lastSelected_ = -1;
  classes_ = std::move(pages);
  scrollRect->SetPages(static_cast<int>(classes_.size()));
  pages_.assign(classes_.size(), {});
  scrollRect->onPageChanged.Set([this](int swipedTo) { SelectPageByIndex(swipedTo); });
  tabs_.clear();
  tabButtons->ForEach<Toggle>(
      [&](Toggle* tab) {
        const auto index = static_cast<int>(tabs_.size());
        tab->onChanged.Set([this, index](bool on) {
          if (on) SelectPageByIndex(index);
          ShowTab();  // a second tap doesn't switch the chosen one off
        });
        tabs_.emplace_back(tab);
        return true;
      },
      true);
  // A second Init would otherwise listen twice and raise RepeatClick twice for one tap.
  taps_.End();
  taps_ += Run::Get<ToggleTaps>().onTap.Subscribe([this](const Toggle& tab) {
    if (selected_ >= 0 && selected_ < std::ssize(tabs_) && tabs_[size_t(selected_)].Get() == &tab)
      RepeatClick.Raise(selected_);
  });
  SelectPageByIndex(first, {}, false);
}

TabPageBase* TabBarController::Page(int index) const {
  return index >= 0 && index < static_cast<int>(pages_.size()) ? pages_[size_t(index)].Get() : nullptr;
}

void TabBarController::Make(int index) {
  // Callers may ask for neighbours beyond either end, and for pages that exist already; neither
  // makes anything.
  if (index < 0 || index >= static_cast<int>(pages_.size()) || Page(index)) return;
  Object* made = Run::Get<Views>().Open(classes_[size_t(index)], scrollRect->Content().object);
  auto* page = made ? made->Get<TabPageBase>() : nullptr;
  if (!page) return;
  const float width = scrollRect->PageWidth();
  // A page lies at its number times the page width: page 2 of pages 1000 wide begins at 2000.
  Box::Of(made)->Hang({0, 0.5f}, {float(index) * width, 0}, {width, Box::Of(made)->Size().y});
  made->SetActive(index == selected_);
  // Stored before InitPage, so that the page can already be found by its index from there.
  pages_[size_t(index)] = page;
  page->InitPage();
}

void TabBarController::SelectPageByIndex(int index, const std::any& context, bool animated) {
  // Also ends the matter when the page view reports the page that was just chosen here.
  if (index == selected_ || index < 0 || index >= static_cast<int>(pages_.size())) return;
  if (TabPageBase* previous = Page(selected_)) previous->ExitPage();
  selected_ = index;
  // A fresh choice cancels the return to a page left by ExitPage: EnterPage then does nothing.
  lastSelected_ = -1;
  // Make compares with selected_, which is set by now, so the neighbours come out inactive.
  for (int near : {index, index - 1, index + 1}) Make(near);
  TabPageBase* page = Page(index);
  if (page) page->object->SetActive(true);
  onSelectChanged.Raise(index);
  scrollRect->ScrollToPage(index, animated ? switchAnimDuration : 0, [this, index] {
    // Several may have been left while it slid.
    for (const Ref<TabPageBase>& other : pages_) {
      if (other && other.Get() != Page(index)) other->object->SetActive(false);
    }
    if (TabPageBase* arrived = Page(selected_)) arrived->PageAnimationEnd();
  });
  ShowTab();
  // Entered last, after the listeners have heard the index and the tabs show it.
  if (page) page->EnterPage(context);
}

int TabBarController::GetIndexFromType(int type) const {
  for (int i = 0; i < static_cast<int>(pages_.size()); ++i) {
    // The type is read from the view's pattern, so a page that hasn't been made yet is found too.
    const Object* pattern = Run::Get<Views>().Pattern(classes_[size_t(i)]);
    const auto* page = pattern ? pattern->Get<TabPageBase>() : nullptr;
    if (page && page->PageType() == type) return i;
  }
  return -1;
}

void TabBarController::ExitPage() {
  if (selected_ < 0) return;
  if (TabPageBase* page = Page(selected_)) page->ExitPage();
  // The page stays active and the tabs keep their look; only the index is put aside. A second call
  // finds -1 and does nothing.
  lastSelected_ = std::exchange(selected_, -1);
  onSelectChanged.Raise(-1);
}

void TabBarController::EnterPage() {
  if (lastSelected_ < 0) return;
  selected_ = std::exchange(lastSelected_, -1);
  if (TabPageBase* page = Page(selected_)) {
    // The context of the first visit isn't kept, so the page gets an empty one. Nothing slides
    // here, hence PageAnimationEnd follows at once.
    page->EnterPage({});
    page->PageAnimationEnd();
  }
  onSelectChanged.Raise(selected_);
}

void TabBarController::ShowTab() {
  for (int i = 0; i < static_cast<int>(tabs_.size()); ++i) {
    if (Toggle* tab = tabs_[size_t(i)]) tab->isOn = i == selected_;
  }
}

}  // namespace game
