// Two rows of tabs: one made from data, one whose tabs and pages stand in the template.
// Only developers see it, in the social page of ExampleController.h.
#pragma once
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "engine/ui/View.h"
#include "game/ui/widgets/EditorOption.h"

namespace game {

struct TabButtonData {
  std::string NameKey, Icon;
};

class TabEditorOption : public EditorOption {
 public:
  OptPart<Text> nameText;
  OptPart<Image> icon;
  FIELDS_OF(EditorOption, nameText, icon)

  void Setup(const TabButtonData& tab);
};

class TabButtonPanelBase : public View {
 public:
  Part<EditorOptionGroup> optionGroup;
  FIELDS(optionGroup)

  // As a tap does: it is told even when that tab is chosen already.
  void OnTabCLick(int index) { optionGroup->Refresh(index); }

 protected:
  // Chooses the first.
  void Register(std::vector<EditorOption*> options);
  virtual void OnValueChanged(int index) = 0;
};

class TabButtonPanel : public TabButtonPanelBase {
 public:
  Part<Object> content;
  Part<TabEditorOption> tabOption;  // the pattern of all tabs
  FIELDS_OF(TabButtonPanelBase, content, tabOption)

  void Setup(const std::vector<TabButtonData>& tabs, std::function<void(int)> selectAction);
  void SetSelectAction(std::function<void(int)> action) { selectAction_ = std::move(action); }

 private:
  void OnValueChanged(int index) override;
  std::function<void(int)> selectAction_;
};

// The tabs below `tabs` belong to the objects below `pages`, in their order.
class TabButtonPanelAuto : public TabButtonPanelBase {
 public:
  Part<Object> tabs, pages;
  FIELDS_OF(TabButtonPanelBase, tabs, pages)

  Signal<int> onSelect;
  void Start() override;

 private:
  void OnValueChanged(int index) override;
};

}  // namespace game
