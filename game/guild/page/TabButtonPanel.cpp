/*
 * Builds rows of tabs on an option group and passes the chosen index on, to a callback or to pages
 * that it switches. Both kinds collect their options in order and hand them to Register, so an
 * index is a place in that order.
 */
#include "game/guild/page/TabButtonPanel.h"

#include "game/config/language/LanguageHelper.h"
#include "game/ui/UIUtil.h"

namespace game {

VIEW(TabEditorOption, View)
VIEW(TabButtonPanel, View)
WIDGET(TabButtonPanelAuto)  // each one lays out its own

void TabEditorOption::Setup(const TabButtonData& tab) {
  if (nameText) nameText->Set(LanguageHelper::Text(tab.NameKey));
  if (icon) icon->sprite = tab.Icon;
}

void TabButtonPanelBase::Register(std::vector<EditorOption*> options) {
  // The handler must stand before Refresh(0), or nobody would hear of the first choice.
  optionGroup->onValueChanged.Set([this](int index) { OnValueChanged(index); });
  optionGroup->Register(std::move(options), -1);
  optionGroup->Refresh(0);
}

void TabButtonPanel::Setup(const std::vector<TabButtonData>& tabs, std::function<void(int)> selectAction) {
  // Stored first, because Register at the end already reports tab 0 through it.
  selectAction_ = std::move(selectAction);
  tabOption->object->SetActive(false);
  UIUtil::DestroyChild(*content);
  std::vector<EditorOption*> options;
  for (const TabButtonData& tab : tabs) {
    Object* made = Object::Instantiate(*tabOption->object, content.Get());
    made->SetActive(true);
    auto* option = made->Get<TabEditorOption>();
    option->Setup(tab);
    options.push_back(option);
  }
  Register(std::move(options));
}

void TabButtonPanel::OnValueChanged(int index) {
  if (selectAction_) selectAction_(index);
}

void TabButtonPanelAuto::Start() {
  std::vector<EditorOption*> options;
  for (Object* tab : tabs->Children()) options.push_back(tab->Get<EditorOption>());
  Register(std::move(options));
}

void TabButtonPanelAuto::OnValueChanged(int index) {
  int place = 0;
  // Exactly the page at the chosen place is on: with three pages, index 1 gives off, on, off.
  for (Object* page : pages->Children()) page->SetActive(place++ == index);
  onSelect.Raise(index);
}

}  // namespace game
