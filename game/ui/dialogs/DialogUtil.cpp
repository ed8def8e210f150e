/*
 * Loads dialogs by class name, stacks them and takes them down again. OpenThings keeps the order
 * of the stack; held here are a canvas for each scene and one for the unstacked dialogs.
 * ShowDialog settles what becomes of the old top, registers the new dialog, opens it through the
 * pipeline and then runs its showing. Dialog::Close leads to CloseDialog here, which brings back
 * the one below and ends in the pipeline, where the object is destroyed.
 */
#include "game/ui/dialogs/DialogUtil.h"

#include "engine/core/Log.h"
#include "engine/core/Run.h"
#include "engine/scene/World.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/ViewBuilder.h"
#include "game/ui/OpenThings.h"
#include "game/ui/UILayerConst.h"
#include "game/ui/WindowMotion.h"

namespace game {

// --- One dialog ---

void Dialogs::Dialog::Open() { Run::Get<DialogUtil>().Pipeline().OpenDialog(*this); }

void Dialogs::Dialog::Close() { Run::Get<DialogUtil>().CloseDialog(*this); }

Dialogs::Dialog* DialogPipeline::LoadDialog(std::string_view dialogClass) {
  Object* opened = Run::Get<Views>().Open(dialogClass, nullptr);
  return opened ? opened->Get<Dialogs::Dialog>() : nullptr;
}

void DialogPipeline::OpenDialog(Dialogs::Dialog& dialog) {
  // A widget of the dialog's own takes the place of the usual motion; a dialog that has none and
  // isn't modal gets no motion at all.
  if (auto* opening = dialog.object->Get<IDialogOpenWidget>())
    opening->Show();
  else if (dialog.IsModal())
    WindowMotion::Open(*dialog.object);
}

void DialogPipeline::CloseDialog(Dialogs::Dialog& dialog) {
  if (dialog.IsModal()) WindowMotion::Leave(*dialog.object);
  dialog.object->DestroyNow();
}

// --- The stack: those of OpenThings ---

std::vector<Ref<Dialogs::Dialog>> DialogUtil::GetStack() const {
  return Run::Get<OpenThings>().All<Dialogs::Dialog>();
}

Dialogs::Dialog* DialogUtil::GetTopMostDialog() const {
  const auto stack = GetStack();
  return stack.empty() ? nullptr : stack.back().Get();
}

Dialogs::Dialog* DialogUtil::ShowDialog(std::string_view dialogClass, std::any context,
                                        DialogShowOption option, bool (*isOfClass)(Dialogs::Dialog*)) {
  Dialogs::Dialog* dialog = pipeline_->LoadDialog(dialogClass);
  // A null dialog fails this test too, as dynamic_cast gives null for null; one of another class
  // is destroyed again.
  if (!isOfClass(dialog)) {
    if (dialog) pipeline_->CloseDialog(*dialog);
    LogError("no find dialog => {}", dialogClass);
    return nullptr;
  }
  dialog->showOption = option;
  if (option != DialogShowOption::ignoreQueue) {
    // The old top is dealt with before the new dialog is registered; afterwards GetTopMostDialog
    // would return the new one.
    if (Dialogs::Dialog* top = GetTopMostDialog()) {
      top->LoseFocus();
      if (option == DialogShowOption::kStack)
        top->OnHide();
      else if (option != DialogShowOption::kToast)
        top->Close();
    }
    dialog->object->SetParent(&Container(), false);
    Run::Get<OpenThings>().Add(
        *dialog->object, {.onBack = [this] { ProcessEscapeRequest(); },
                          .layer = dialog->IsModal() ? std::optional(UILayerConst::Dialog) : std::nullopt,
                          .darkens = dialog->Darkens()});
    dialog->Open();
    dialog->RestoreFocus();
    onDialogStackOperation.Raise(*dialog, true);
  } else {
    dialog->object->SetParent(&Unstacked(), false);
  }
  return dialog->RunShow(std::move(context)) ? dialog : nullptr;
}

void DialogUtil::CloseDialog(Dialogs::Dialog& dialog) {
  // Off the stack first: RestoreTop below must find the dialog underneath, and the loop in
  // CloseAll ends only because the top changes each time.
  Run::Get<OpenThings>().Remove(*dialog.object);
  dialog.RunClose([&] {
    onDialogClosed.Raise(dialog);
    RestoreTop();
    onDialogStackOperation.Raise(dialog, false);
    // Last, because both signals hand out a reference to this dialog.
    pipeline_->CloseDialog(dialog);
  });
}

void DialogUtil::RestoreTop() {
  if (Dialogs::Dialog* top = GetTopMostDialog()) {
    top->OnRestore();
    top->RestoreFocus();
  }
}

void DialogUtil::CloseAll() {
  while (Dialogs::Dialog* top = GetTopMostDialog()) top->Close();
  ClearContainers();
}

void DialogUtil::Destroy() {
  // GetStack returns a list of its own, so entries can be removed while it is walked. RunClose
  // isn't called, hence neither signal is raised here.
  for (const Ref<Dialogs::Dialog>& dialog : GetStack()) Run::Get<OpenThings>().Remove(*dialog->object);
  ClearContainers();
  activeScene_.clear();
}

void DialogUtil::ClearContainers() {
  for (const auto& [scene, container] : containers_) {
    // Empty entries occur: HidePrevious and ShowPreviousDialog look the scene up by [], which adds
    // it when it has none.
    if (container) container->Destroy();
  }
  containers_.clear();
}

Dialogs::Dialog* DialogUtil::Find(const ComponentType& type) const {
  Dialogs::Dialog* topmost = nullptr;
  for (const Ref<Dialogs::Dialog>& dialog : GetStack())
    if (&dialog->Type() == &type) topmost = dialog;
  return topmost;
}

Object& DialogUtil::Container() {
  Ref<Object>& container = containers_[activeScene_];
  if (!container) {
    container = Canvas::Create("DialogContainer(" + activeScene_ + ")", UILayerConst::Dialog)->object;
    Run::Get<World>().Keep(*container);
  }
  return *container;
}

Object& DialogUtil::Unstacked() {
  if (!unstacked_) unstacked_ = Canvas::Create("UnstackedDialogs", UILayerConst::UnstackedDialog)->object;
  return *unstacked_;
}

void DialogUtil::HidePrevious() {
  if (const Ref<Object>& container = containers_[activeScene_]) container->SetActive(false);
}

void DialogUtil::ShowPreviousDialog() {
  if (const Ref<Object>& container = containers_[activeScene_]) container->SetActive(true);
  RestoreTop();
}

bool DialogUtil::ProcessEscapeRequest() {
  Dialogs::Dialog* top = GetTopMostDialog();
  if (top && top->HandleBackEvent() && top->Closable()) top->Dismiss();
  // True even if the top refused to close: the key counts as used while a dialog is open.
  return top;
}

}  // namespace game
