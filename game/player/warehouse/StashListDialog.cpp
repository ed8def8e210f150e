#include "game/player/warehouse/StashListDialog.h"

#include "game/config/language/LanguageHelper.h"
#include "game/shell/GameManager.h"
#include "game/ui/UIModule.h"

namespace game {

VIEW(StashListDialog, UI::Dialog, "Stash/StashListDialog")
VIEW(StashListItem, View, "Stash/StashListItem")

namespace {

Phrase NameOf(StashType type) { return LanguageHelper::Text(GetStashLanguageKeyByStashType(type)); }

}  // namespace

void StashListItem::RefreshData(const std::any& data, int index) {
  SlidingNode::RefreshData(data, index);
  title->Set(NameOf(std::any_cast<StashType>(data)));
}

void StashListDialog::ShowDialog(StashType type) {
  GameManager::UIModule().ShowDialog<StashListDialog>(type);
}

void StashListDialog::Awake() {
  SlidDialogList::Awake();
  close->onClick.Subscribe([this] { Close(); }).Keep();
  for (int i = 0; i < 2; ++i) {
    tab[size_t(i)]
        ->onChanged
        .Subscribe([this, i](bool on) {
          if (on) pageView->ScrollToPage(i);
        })
        .Keep();
  }
  pageView->onPageChanged.Subscribe([this](int page) { tab[size_t(page)]->Set(true); }).Keep();
}

void StashListDialog::ShowStart() {
  UI::Dialog::ShowStart();
  const auto* asked = Context<StashType>();
  const bool temporary = asked && *asked == StashType::TemporarilyStash;
  const StashType pages[] = {!asked || temporary ? StashType::Crop : *asked, StashType::TemporarilyStash};
  for (size_t i = 0; i < 2; ++i) tab[i]->text = NameOf(pages[i]);
  SetPanel("StashListItem", {pages[0], pages[1]}, temporary);
  tab[temporary]->Set(true);
}

}  // namespace game
