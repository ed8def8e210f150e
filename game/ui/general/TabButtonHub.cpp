#include "game/ui/general/TabButtonHub.h"

namespace game {

VIEW(TabContentSample, View, "Common/TabContentSample")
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
    return !around || around->GetInParent<TabButtonHubSample>() != &hub;
  });
  return found;
}

}  // namespace

void TabContentSample::Select() {
  onSelect.Raise();
  object->SetActive(true);
}

void TabContentSample::Unselect() {
  onUnSelect.Raise();
  object->SetActive(false);
}

void TabButtonSample::Show(bool selected, float height) {
  Set(selected);
  if (height > 0) GetBox().SetSize({GetBox().Size().x, height});
}

void TabButtonSample::OnPointerClick(const PointerEvent& event) {
  auto* hub = object->GetInParent<TabButtonHubSample>();
  if (hub && interactable && event.IsPrimary()) hub->Select(*this);
}

void TabButton2Sample::Select(float height, int index) {
  TabButtonSample::Select(height, index);
  if (Object* mark = object->Find("selectedObj")) mark->SetActive(true);
}

void TabButton2Sample::Unselect(float height, int index) {
  TabButtonSample::Unselect(height, index);
  if (Object* mark = object->Find("selectedObj")) mark->SetActive(false);
}

std::vector<TabButtonSample*> TabButtonHubSample::Tabs() { return AllOf<TabButtonSample>(*this); }
std::vector<TabContentSample*> TabButtonHubSample::Contents() { return AllOf<TabContentSample>(*this); }

void TabButtonHubSample::Init() {
  for (TabButtonSample* tab : Tabs()) tab->Init();
  for (TabContentSample* content : Contents()) content->Init();
}

void TabButtonHubSample::Select(int index) {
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
    SelectedIndex = index;
    contents[size_t(i)]->Select();
  }
}

void TabButtonHubSample::Select(const TabButtonSample& tab) {
  const std::vector<TabButtonSample*> tabs = Tabs();
  Select(static_cast<int>(std::find(tabs.begin(), tabs.end(), &tab) - tabs.begin()));
}

void TabButtonHubSample::Exit() {
  const std::vector<TabContentSample*> contents = Contents();
  if (SelectedIndex >= 0 && SelectedIndex < static_cast<int>(contents.size()))
    contents[size_t(SelectedIndex)]->Unselect();
}

}  // namespace game
