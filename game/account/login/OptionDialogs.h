// Settings that are one of a few: the language, the quality of the picture, day and night.
#pragma once
#include <functional>
#include <vector>

#include "engine/ui/ListView.h"
#include "game/ui/Dialog.h"
#include "game/ui/widgets/EditorOption.h"

namespace game {

// A button for each option; the chosen one is marked.
class OptionDialog : public UI::DialogWith<std::function<void(int)>> {
 public:
  // A dialog's context. It hears the index of each new choice, once that holds.
  using ChangeAction = Context;

  List<EditorOption> options;
  FIELDS(options)

  void ShowStart() override;

 protected:
  virtual std::vector<Phrase> Names() const = 0;
  // May be none of them.
  virtual int Chosen() const = 0;
  virtual void Choose(int index) = 0;
  virtual void OnClickIndex(int index);
};

// Closes after a tap on any language.
class LanguageDialog : public OptionDialog {
 public:
  static void ShowDialog() { UI::Show<LanguageDialog>({}); }
  bool IfAddLog() const override { return false; }

 private:
  std::vector<Phrase> Names() const override;
  int Chosen() const override;
  void Choose(int index) override;
  void OnClickIndex(int index) override;
};

class QualitySettingDialog : public OptionDialog {
 public:
  static void ShowDialog(ChangeAction action = {}) { UI::Show<QualitySettingDialog>(std::move(action)); }
  // Of the tier that the island is drawn in.
  static Phrase CurrentName();

 private:
  std::vector<Phrase> Names() const override;
  int Chosen() const override;
  void Choose(int index) override;
};

enum class EnvState { All, OnlyDay };

class EnvSettingDialog : public OptionDialog {
 public:
  static void ShowDialog(ChangeAction action = {}) { UI::Show<EnvSettingDialog>(std::move(action)); }
  static EnvState GetEnvState();

 private:
  std::vector<Phrase> Names() const override;
  int Chosen() const override { return static_cast<int>(GetEnvState()); }
  void Choose(int index) override;
};

}  // namespace game
