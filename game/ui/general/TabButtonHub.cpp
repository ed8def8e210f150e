/*
 * Pairs tabs with contents by their place in two lists. A tapped tab looks for the hub above it,
 * and the hub finds the tab's index and tells every tab and every content whether it is the chosen
 * one. The lists are gathered anew for each call, so children may come and go in between. Only the
 * order of the tabs is remembered, because choosing a tab can move it to another parent.
 */
#include "game/ui/general/TabButtonHub.h"

namespace game {

VIEW(TabContentSample, View)
WIDGET(TabButtonSample)
WIDGET(TabButton2Sample)
WIDGET(TabButtonHubSample)

namespace {

// A content may have a hub of its own, to which the tabs within belong.
template <class T>
std::vector<T*> AllOf(const TabButtonHubSample& hub) {
  std::vector<T*> found = hub.object->GetAllInChildren<T>(true);
  std::erase_if(found, [&](const T* each) {
    const Object* around = each->object->Parent();
    // The search begins at the parent, so a content that carries a hub itself still belongs to the
    // hub around it.
    return !around || around->GetInParent<TabButtonHubSample>() != &hub;
  });
  return found;
}

}  // namespace

void TabContentSample::Select() {
  onSelect.Raise();
  Show(true);
}

void TabContentSample::Unselect() {
  onUnSelect.Raise();
  Show(false);
}

void TabContentSample::Show(bool shown) {
  if (isGameObjectActive) return object->SetActive(shown);
  // An object that stays active is hidden through its group, which is added the first time it is
  // needed.
  Group* group = object->GetOrAdd<Group>();
  group->alpha = shown ? 1 : 0;
  group->takesTouches = shown;
}

void TabButtonSample::Show(bool selected, float height) {
  Set(selected);
  if (height > 0) GetBox().SetSize({GetBox().Size().x, height});
}

// Takes the place of the toggle's own reaction: the tap changes the tab by way of the hub, and
// does nothing where there is no hub.
void TabButtonSample::OnPointerClick(const PointerEvent&) {
  auto* hub = object->GetInParent<TabButtonHubSample>();
  if (hub && interactable) hub->Select(*this);
}

void TabButton2Sample::Select(float height, int index) {
  TabButtonSample::Select(height, index);
  Mark(true);
}

void TabButton2Sample::Unselect(float height, int index) {
  TabButtonSample::Unselect(height, index);
  Mark(false);
}

void TabButton2Sample::Mark(bool selected) {
  if (Object* mark = object->Find("selectedObj")) mark->SetActive(selected);
  const auto* hub = object->GetInParent<TabButtonHubSample>();
  Object* container = hub ? hub->object->Find(selected ? "frontContainer" : "backContainer") : nullptr;
  // This changes the order in which the hub finds its tabs, which is why Tabs() sorts them.
  if (container && container != object->Parent()) object->SetParent(container);
}

std::vector<TabButtonSample*> TabButtonHubSample::Tabs() {
  std::vector<TabButtonSample*> tabs = AllOf<TabButtonSample>(*this);
  // A tab that moves to another container keeps its number.
  std::ranges::stable_sort(tabs, {}, [this](const TabButtonSample* tab) {
    // A tab not seen before gets the number past the end, and the stable sort leaves such tabs in
    // the order they were found. With A, B, C remembered and B, A, D, C found, the result is A, B,
    // C, D.
    return std::ranges::find(order_, tab) - order_.begin();
  });
  // Tabs that are gone drop out here, and new ones get their lasting place.
  order_.assign(tabs.begin(), tabs.end());
  return tabs;
}
std::vector<TabContentSample*> TabButtonHubSample::Contents() { return AllOf<TabContentSample>(*this); }

void TabButtonHubSample::Init() {
  for (TabButtonSample* tab : Tabs()) tab->Init();
  for (TabContentSample* content : Contents()) content->Init();
}

void TabButtonHubSample::Select(int index) {
  // The list is a copy, so tabs that change their parent during the loop don't disturb it.
  const std::vector<TabButtonSample*> tabs = Tabs();
  for (int i = 0; i < static_cast<int>(tabs.size()); ++i)
    i == index ? tabs[size_t(i)]->Select(heightSelected, index)
               : tabs[size_t(i)]->Unselect(heightDefault, index);
  const std::vector<TabContentSample*> contents = Contents();
  for (int i = 0; i < static_cast<int>(contents.size()); ++i) {
    if (i != index) {
      contents[size_t(i)]->Unselect();
      continue;
    }
    // Set before the content is told, so that its listeners read the new index. Where no content
    // has this index, the former one stays.
    SelectedIndex = index;
    contents[size_t(i)]->Select();
  }
}

void TabButtonHubSample::Select(const TabButtonSample& tab) {
  const std::vector<TabButtonSample*> tabs = Tabs();
  // A tab that isn't one of this hub's gives the number of tabs as index, and with that no tab is
  // chosen.
  Select(static_cast<int>(std::find(tabs.begin(), tabs.end(), &tab) - tabs.begin()));
}

void TabButtonHubSample::Exit() {
  const std::vector<TabContentSample*> contents = Contents();
  // The index is -1 before the first choice, and may lie past the end if contents have gone since.
  if (SelectedIndex >= 0 && SelectedIndex < static_cast<int>(contents.size()))
    contents[size_t(SelectedIndex)]->Unselect();
}

}  // namespace game
