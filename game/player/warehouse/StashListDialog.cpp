/*
 * Keeps two tabs and two sliding pages in step: a tab that goes on scrolls to its page, and a page
 * change sets its tab. ShowStart() fills the pages before it selects the one to start on.
 */
#include "game/player/warehouse/StashListDialog.h"

#include "game/config/language/LanguageHelper.h"

namespace game {

VIEW(StashListDialog, UI::Dialog)
VIEW(StashListItem, View)

namespace {

Phrase NameOf(StashType type) { return LanguageHelper::Text(GetStashLanguageKeyByStashType(type)); }

}  // namespace

void StashListItem::RefreshData(const std::any& data, int index) {
  SlidingNode::RefreshData(data, index);
  title->Set(NameOf(std::any_cast<StashType>(data)));
}

void StashListDialog::Awake() {
  SlidDialogList::Awake();
  for (int i = 0; i < 2; ++i) {
    tab[size_t(i)]->onChanged.Add([this, i](bool on) {
      // The tab that goes off reports too, and must not pull the view back to its own page.
      if (on) pageView->ScrollToPage(i);
    });
  }
  pageView->onPageChanged.Add([this](int page) { tab[size_t(page)]->Set(true); });
}

void StashListDialog::ShowStart() {
  const bool temporary = dialogContext == StashType::TemporarilyStash;
  const StashType pages[] = {temporary ? StashType::Crop : dialogContext, StashType::TemporarilyStash};
  for (size_t i = 0; i < 2; ++i) tab[i]->text = NameOf(pages[i]);
  SetPanel("StashListItem", {pages[0], pages[1]}, temporary);
  // The bool is the index: the temporary store is always page 1, and another type starts on page
  // 0.
  tab[temporary]->Set(true);
}

}  // namespace game
