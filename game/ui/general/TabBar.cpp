/*
 * Lays the row out by hand whenever the choice changes. Start numbers the tabs in child order; a
 * tap then leads to SetSelection, or to RepeatClick on the tab that is already chosen.
 * SetSelection walks the tabs from left to right and tells the listeners last, when everything
 * stands in its place.
 */
#include "game/ui/general/TabBar.h"

namespace game {

WIDGET(TabButton)
VIEW(TabBar, View)

namespace {

void Place(Object* object, float middle, std::optional<float> width = {}) {
  Box* box = Box::Of(object);
  if (box) box->Hang(Vec2(0.5f), {middle, 0}, {width.value_or(box->Size().x), box->Size().y});
}

}  // namespace

void TabButton::SetSelected(bool selected) {
  text = selected ? title : Phrase();
  selected ? OnSelected() : OnUnSelected();
}

void TabBar::Start() {
  int index = 0;
  for (TabButton* tab : object->GetAllInChildren<TabButton>(true)) {
    tab->onClick.Add(
        [this, tab, own = index++] { own == selectedIndex_ ? tab->RepeatClick() : SetSelection(own); });
  }
}

void TabBar::SetSelection(int index) {
  if (std::exchange(selectedIndex_, index) == index) return;
  float edge = tabBtnLeftEdge;
  int place = 0;
  for (TabButton* tab : object->GetAllInChildren<TabButton>(true)) {
    const bool isChosen = place == index;
    const float width = isChosen ? selectTabWidth : unselectTabWidth;
    // Edge now is the right side of this tab. With the default sizes and the first tab chosen it
    // goes from -540 to -244, so that tab is centred at -392 and the next one at -146.
    edge += width;
    tab->SetSelected(isChosen);
    Place(tab->object, edge - width / 2, width);
    if (isChosen) Place(selectImgRect, edge - width / 2, width);
    if (separatorLines) Place(separatorLines->Children().At(place), edge);
    ++place;
  }
  onSelectChanged.Raise(index);
}

}  // namespace game
