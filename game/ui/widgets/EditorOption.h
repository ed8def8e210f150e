// Options to choose from: one at a time, or any number of them.
#pragma once
#include "engine/ui/Button.h"
#include "engine/ui/View.h"
#include "engine/ui/state/StateRoot.h"

namespace game {

class EditorOption : public View {
 public:
  Part<Button> button;
  OptPart<StateRoot> look;  // Normal, Chosen
  FIELDS(button, look)

  void SetClickEvent(std::function<void()> click) { button->onClick.Set(std::move(click)); }
  virtual void SetOptionState(bool selected);
};

class EditorOptionGroup : public Component {
 public:
  bool multiSelect = false;
  FIELDS(multiSelect)

  // The chosen index, -1 for none; with multiSelect a bit for each chosen option. Told also when a tap
  // chooses what was chosen already.
  Signal<int> onValueChanged;
  int selectValue = -1;

  // Tells nobody.
  void Register(std::vector<EditorOption*> options, int value);
  // What a tap on the option does.
  void Select(int index);
  void Refresh(int value);
  // Nothing is chosen any more.
  void Clear(bool muted);

 private:
  void SetupOptionsState();

  std::vector<Ref<EditorOption>> options_;
};

// An option that stands for a number.
class InternalEditorOption : public EditorOption {
 public:
  std::function<Phrase(int)> onSetup;  // makes the label
  virtual void Setup(int value) = 0;
};

// Makes the options for a list of numbers.
class InternalEditorPanel : public View {
 public:
  Part<EditorOptionGroup> optionGroup;
  Part<Object> container;
  Part<Object> optionTemplate;  // with an InternalEditorOption; copied for each number
  FIELDS(optionGroup, container, optionTemplate)

  // `onSelect` hears the chosen number; with multiSelect the bits of the chosen ones.
  void Setup(std::vector<int> values, int value, std::function<void(int)> onSelect);
  void Refresh(int value) { optionGroup->Refresh(ToGroup(value)); }
  void Clear(bool muted) { optionGroup->Clear(muted); }
  void SetCallback(std::function<Phrase(int)> label) { label_ = std::move(label); }

 private:
  int ToGroup(int value) const;

  std::vector<int> values_;
  std::function<Phrase(int)> label_;
};

}  // namespace game
