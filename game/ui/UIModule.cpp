#include "game/ui/UIModule.h"

#include "engine/animation/Tween.h"
#include "engine/core/Clock.h"
#include "engine/core/Log.h"
#include "engine/platform/Input.h"
#include "engine/scene/World.h"
#include "engine/ui/Button.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Group.h"
#include "engine/ui/Pointer.h"
#include "engine/ui/Toggle.h"
#include "engine/ui/ToggleTaps.h"
#include "engine/ui/ViewBuilder.h"
#include "game/shell/FirebaseAnalyticsUtil.h"
#include "game/shell/GameManager.h"
#include "game/shell/Situation.h"
#include "game/ui/CloseButton.h"
#include "game/ui/OpenThings.h"
#include "game/ui/ScreenRoom.h"
#include "game/ui/UIMask.h"
#include "game/ui/bubbles/CommonBaseBubble.h"

namespace game {
namespace {

constexpr float kAnimationSeconds = UIModule::AnimTime / 1000.f;
constexpr std::string_view kMainScreenFrames[] = {"PlantPanel", "HarvestDialog", "CropStealDefenseFrame"};
// Dialogs that leave the home screen as it is.
constexpr std::string_view kConnectionDialogs[] = {"ReConnectDialog", "ReLoadingDialog"};

// A tall dialog moves down, as far as there is room, so that its title doesn't lie under the bars at the top.
void LeaveBarsFree(const Object& dialog) {
  constexpr float kBars = 96, kTitle = 62;  // the title's board reaches beyond the dialog's edge
  Box& box = *Box::Of(&dialog);
  if (box.AnchorMin() != box.AnchorMax()) return;  // it fills the screen
  const Rect screen = Box::Of(dialog.Parent())->Local(), own = box.Local();
  const float middle = dialog.LocalPosition().y;
  const float hidden = middle + own.Top() + kTitle - (screen.Top() - kBars);
  const float room = middle + own.y - screen.y;
  box.SetPosition(box.Position() - Vec2(0, std::clamp(hidden, 0.f, std::max(room, 0.f))));
}

void PlayOpening(Object& dialog) {
  const Vec3 size = dialog.LocalScale();
  dialog.SetLocalScale(size * 0.7f);
  Tween::Scale(&dialog, size, 0.25f, {.ease = Ease::OutBack, .unscaled = true});
  Group* group = dialog.GetOrAdd<Group>();
  group->alpha = 0;
  Tween::To<&Group::alpha>(group, 1, 0.12f, {.unscaled = true});
}

// A dialog on its way out takes no more taps.
void PlayClosing(Object& dialog) {
  Group* group = dialog.GetOrAdd<Group>();
  group->takesTouches = false;
  Tween::KillAll(&dialog);
  Tween::KillAll(group);
  Tween::To<&Group::alpha>(group, 0, kAnimationSeconds, {.ease = Ease::InQuad, .unscaled = true});
  Tween::Scale(&dialog, dialog.LocalScale() * 0.85f, kAnimationSeconds,
               {.ease = Ease::InBack, .unscaled = true, .onComplete = [&dialog] { dialog.Destroy(); }});
}

// A frame at the screen's lower edge goes back below it.
void PlaySinking(UIFrame& frame) {
  constexpr float kBelow = 480;
  frame.SetEnabled(false);
  frame.object->GetOrAdd<Group>()->takesTouches = false;
  Box* box = Box::Of(frame.object);
  Tween::To<&Box::Position, &Box::SetPosition>(
      box, box->Position() - Vec2(0, kBelow), kAnimationSeconds,
      {.ease = Ease::InQuad, .unscaled = true, .onComplete = [box] { box->object->Destroy(); }});
}

template <class T>
bool Contains(const T& names, std::string_view name) {
  return std::find(std::begin(names), std::end(names), name) != std::end(names);
}

}  // namespace

UIModule::UIModule() : BaseModule(ModuleType::Common) {
  buttonLog_ = Run::Get<ButtonPresses>().onDown.Subscribe([this](Button& button) {
    if (button.object->GetInParent<UIMask>()) return;
    if (const UI::Dialog* top = GetTopDialog(); top && top->IfAddLog())
      FirebaseAnalyticsUtil::LogDialogButtonClickEvent(top->Name(), button.object->name);
  });
  Run::Get<ToggleTaps>().onTap.Add([](Toggle& toggle) {
    if (const UI::Dialog* top = GameManager::UIModule().GetTopDialog(); top && top->IfAddLog())
      FirebaseAnalyticsUtil::LogDialogButtonClickEvent(top->Name(), toggle.object->name);
  });
}

// --- Opening ---

Object* UIModule::Create(std::string_view fullPath, Object& parent) {
  if (fullPath.empty()) {
    LogError("弹窗路径为空");
    return nullptr;
  }
  LogInfo("CreateDialog pathResource:{}", fullPath);
  Object* opened = Run::Get<Views>().Open(fullPath, &parent);
  if (!opened) LogError("弹窗资源为空");
  return opened;
}

UI::Dialog* UIModule::ShowDialogWithContext(std::string_view fullPath, std::any context) {
  ShowDialogAction.Raise();
  ClosePlantAndCollectFrame();
  // A refused dialog is never made, so its pattern is asked.
  if (Object* pattern = fullPath.empty() ? nullptr : Run::Get<Views>().Pattern(fullPath)) {
    const auto* asked = pattern->Get<UI::Dialog>();
    if (!asked || !asked->CheckContext(context)) return nullptr;
    if (isUnlocked && !isUnlocked(asked->Name())) return nullptr;
    const UI::Dialog* top = GetTopDialog();
    if (top && top->Name() == asked->Name() && !asked->IfCanOpenMultiple()) return nullptr;
  }
  Object* object = Create(fullPath, DialogParent());
  if (!object) return nullptr;
  auto* dialog = object->Get<UI::Dialog>();

  FirebaseAnalyticsUtil::LogDialogOpenEvent(dialog->Name());
  const auto putOnTop = [this](UI::Dialog& one) {
    dialogs_.emplace_back(&one);
    Run::Get<OpenThings>().Add(
        *one.object,
        {.onBack = [this] { CloseTopDialogByMask(); },
         .layer = one.Layer(),
         .darkens = one.IfOpenShowDialogMask(),
         .closesBeside = [&one] { return !one.TakesTapBeside() && one.IsCanCloseByClickMask(); }});
  };
  UI::Dialog* question = dialog->Layer() < UILayerConst::HighLayer ? FindOpen("ReConnectDialog") : nullptr;
  putOnTop(*dialog);
  if (question) {
    // Rewards and lobbies that open by themselves lie behind the question about a lost connection.
    std::erase_if(dialogs_, [&](const Ref<UI::Dialog>& open) { return open.Get() == question; });
    Run::Get<OpenThings>().Remove(*question->object, true);
    putOnTop(*question);
  }
  dialog->subscriptions_ += Run::Get<Pointers>().singleTouch.Take();
  if (!Contains(kConnectionDialogs, dialog->Name()))
    dialog->subscriptions_ += Run::Get<ScreenRoom>().TakeFor(dialog->Name());
  if (!dialog->RunShow(std::move(context))) return nullptr;
  LeaveBarsFree(*object);
  if (!dialog->CloseImmediately()) PlayOpening(*object);
  return dialog;
}

UIFrame* UIModule::ShowUIFrameWithContext(std::string_view fullPath, std::any context) {
  ClosePlantAndCollectFrame();
  Object& layer = Layer(frameLayer_, "UIFrameParent", 0);
  for (Object* sinking : layer.Children()) {  // the new one comes up in its place
    if (const auto* frame = sinking->Get<UIFrame>(); frame && frame->IsClosed()) sinking->DestroyNow();
  }
  Object* object = Create(fullPath, layer);
  auto* frame = object ? object->Get<UIFrame>() : nullptr;
  if (!frame || !frame->CheckContext(context)) {
    LogError("ShowUIFrameWithContext UIFrame is null");
    if (object) object->DestroyNow();
    return nullptr;
  }
  FirebaseAnalyticsUtil::LogFrameUIEvent(frame->Name());
  frames_.emplace_back(frame);
  Run::Get<OpenThings>().Add(*object, {.onBack = [frame] { frame->Dismiss(); }});
  if (Contains(kMainScreenFrames, frame->Name())) frame->subscriptions_ += Run::Get<ScreenRoom>().TakeFor();
  return frame->RunShow(std::move(context)) ? frame : nullptr;
}

// --- Closing dialogs ---

void UIModule::CloseDialog(UI::Dialog& dialog, bool closeImmediately) {
  std::erase_if(dialogs_, [&](const Ref<UI::Dialog>& open) { return !open || open.Get() == &dialog; });
  Run::Get<OpenThings>().Remove(*dialog.object, closeImmediately || Run::Get<Situation>().IsInGuide());
  dialog.RunClose([&] {
    if (closeImmediately)
      dialog.object->DestroyNow();
    else
      PlayClosing(*dialog.object);
  });
  OpenCacheDialog();
}

void UIModule::CloseDialog(std::string_view dialogName) {
  if (UI::Dialog* dialog = FindOpen(dialogName)) dialog->Close();
}

void UIModule::CloseTopDialogByMask() {
  auto* top = dynamic_cast<UI::Dialog*>(Run::Get<OpenThings>().TopWindow());
  if (!top) return LogError("close top dialog failed");
  if (Run::Get<Situation>().IsInGuide() || !CanMaskClick()) return;
  // Where no tap beside the dialog closes it, its own button may.
  if (top->IsCanCloseByClickMask())
    top->Dismiss();
  else if (auto* button = top->object->GetInChildren<CloseButton>())
    button->Press();
}

void UIModule::TakeOutAndClose(size_t place) {
  const Ref<UI::Dialog> dialog = dialogs_[place];
  dialogs_.erase(dialogs_.begin() + static_cast<std::ptrdiff_t>(place));
  if (!dialog) return LogWarning("CloseAllDialogs dialog is null");
  dialog->SetCloseImmediately(true);
  dialog->Close();
}

void UIModule::CloseAllDialogs() {
  while (!dialogs_.empty()) TakeOutAndClose(dialogs_.size() - 1);
  Run::Get<OpenThings>().Settle();
  CloseAllDialogAction.Raise();
}

void UIModule::CloseAllUIDialogAndFrame() {
  CloseAllUIFrames();
  CloseAllDialogs();
}

void UIModule::CloseAllUIDialogAndFrameNoName(std::span<const std::string_view> names) {
  CloseAllUIFrames();
  for (size_t i = dialogs_.size(); i-- > 0;) {
    // A close may have taken others with it.
    if (i >= dialogs_.size() || (dialogs_[i] && Contains(names, dialogs_[i]->Name()))) continue;
    TakeOutAndClose(i);
  }
}

void UIModule::CloseAll() {
  CloseAllUIFrames();
  CloseAllDialogs();
  if (canvas_) {
    for (Object* child : canvas_->Children()) child->DestroyNow();
  }
}

void UIModule::RefreshAllUIDialogAndFrame() {
  for (size_t i = 0; i < frames_.size(); ++i) {
    if (frames_[i]) frames_[i]->RunRefresh();
  }
  for (size_t i = 0; i < dialogs_.size(); ++i) {
    if (dialogs_[i]) dialogs_[i]->RunRefresh();
  }
}

// --- Closing frames ---

void UIModule::CloseUIFrame(UIFrame& frame) {
  const auto open = std::find_if(frames_.begin(), frames_.end(),
                                 [&](const Ref<UIFrame>& entry) { return entry.Get() == &frame; });
  if (open == frames_.end()) return LogWarning("CloseUIFrame failed");
  frames_.erase(open);
  Run::Get<OpenThings>().Remove(*frame.object);
  frame.RunClose([&] {
    if (Contains(kMainScreenFrames, frame.Name()))
      PlaySinking(frame);
    else
      frame.object->DestroyNow();
  });
}

void UIModule::CloseUIFrame(std::string_view frameName) {
  if (UIFrame* frame = GetUIFrameByName(frameName))
    frame->Close();
  else
    LogWarning("CloseUIFrame failed");
}

void UIModule::CloseAllUIFrames() {
  for (size_t i = frames_.size(); i-- > 0;) {
    if (i >= frames_.size()) continue;
    if (frames_[i])
      frames_[i]->Close();
    else
      LogError("CloseAllUIFrames UIFrame is null");
  }
  frames_.clear();
}

void UIModule::ClosePlantAndCollectFrame() {
  for (size_t i = frames_.size(); i-- > 0;) {
    if (i >= frames_.size() || !frames_[i]) continue;
    const std::string_view name = frames_[i]->Name();
    if (name == "PlantPanel" || name == "HarvestDialog") frames_[i]->Close();
  }
}

// --- Questions ---

UI::Dialog* UIModule::FindOpen(std::string_view name) const {
  for (const Ref<UI::Dialog>& dialog : dialogs_) {
    if (dialog && dialog->Name() == name) return dialog;
  }
  return nullptr;
}

UI::Dialog* UIModule::GetDialogByName(std::string_view name) const {
  UI::Dialog* found = FindOpen(name);
  if (!found) LogWarning("GetDialogByName:{}", name);
  return found;
}

bool UIModule::IsExistFullScreenDialog() const {
  return std::any_of(dialogs_.begin(), dialogs_.end(),
                     [](const Ref<UI::Dialog>& dialog) { return dialog && dialog->IsFullScreen(); });
}

UIFrame* UIModule::GetUIFrameByName(std::string_view name) const {
  for (const Ref<UIFrame>& frame : frames_) {
    if (frame && frame->Name() == name) return frame;
  }
  return nullptr;
}

std::string_view UIModule::GetUIFrameName() const {
  return frames_.empty() || !frames_.front() ? std::string_view() : frames_.front()->Name();
}

bool UIModule::OnlyFrame(std::string_view name) const {
  return std::all_of(frames_.begin(), frames_.end(),
                     [&](const Ref<UIFrame>& frame) { return !frame || frame->Name() == name; });
}

bool UIModule::IsFrameIn(std::string_view name, UI::UIState state) const {
  const UIFrame* frame = GetUIFrameByName(name);
  return frame && frame->State() == state;
}

bool UIModule::HasShowMainUiFrameOpen() const {
  return std::any_of(frames_.begin(), frames_.end(), [](const Ref<UIFrame>& frame) {
    return frame && Contains(kMainScreenFrames, frame->Name());
  });
}

// --- Layers ---

Object& UIModule::GetUIParent() {
  if (!canvas_) canvas_ = Run::Get<World>().Find("Canvas");
  if (!canvas_) canvas_ = Canvas::Create("Canvas", UILayerConst::Frame)->object;
  return *canvas_;
}

Object& UIModule::Layer(Ref<Object>& layer, std::string_view name, int place) {
  if (!layer) {
    Box* box = Box::Create(name, &GetUIParent());
    box->Stretch();
    box->object->SetSiblingIndex(place);
    layer = box->object;
  }
  return *layer;
}

Object& UIModule::DialogParent() { return Layer(dialogLayer_, "DialogParent", 1); }

void UIModule::ResetCanvas() { canvas_ = dialogLayer_ = frameLayer_ = nullptr; }

// --- Popups that wait ---

void UIModule::ShowModuleDialogOrCache(CacheDialog entry) {
  Forget(OpenWhenIdle(std::move(entry), life_.Token()));
}

Task<> UIModule::OpenWhenIdle(CacheDialog entry, std::stop_token stop) {
  co_await Delay(1, stop);
  if (IsPopupWelcome()) {
    if (entry.ShowAction) entry.ShowAction();
    co_return;
  }
  // Each prize is another one, and so has no name.
  for (const CacheDialog& other : waiting_) {
    if (other.DialogName == entry.DialogName && !entry.DialogName.empty()) co_return;
  }
  waiting_.push_back(std::move(entry));
}

bool UIModule::IfCanOpenDialog() const { return !HasDialogOpen() && !Run::Get<Situation>().isLoading; }

bool UIModule::IfInMainScene() const {
  const Situation& situation = Run::Get<Situation>();
  return situation.moduleType == ModuleType::Farm && !situation.isVisitingFriend;
}

bool UIModule::IsPlayerIdle() const {
  return Run::Get<OpenThings>().IsEmpty() && IfCanOpenDialog() && IfInMainScene() && !IsTouched() &&
         !(isPlayerBusy && isPlayerBusy());
}

bool UIModule::IsTouched() {
  const Input& input = Run::Get<Input>();
  return !input.Touches().empty() || input.IsHeld(MouseButton::Left);
}

bool UIModule::HasRested(double seconds) const {
  return !IsTouched() && Run::Get<Clock>().Time() >= lastTouch_ + seconds;
}

bool UIModule::HasJustClosed() const { return Run::Get<Clock>().Time() < lastDialog_ + 0.5; }

bool UIModule::IsPopupWelcome() const { return IsPlayerIdle() && HasRested(2); }

void UIModule::OpenCacheDialog() {
  if (!waiting_.empty() && !isNextComing_ && IsPopupWelcome()) Forget(OpenNextWhenIdle(life_.Token()));
}

Task<> UIModule::OpenNextWhenIdle(std::stop_token stop) {
  isNextComing_ = true;
  co_await Delay(1, stop);
  isNextComing_ = false;
  if (waiting_.empty() || !IsPopupWelcome()) co_return;
  const CacheDialog next = std::move(waiting_.front());
  waiting_.pop_front();
  if (next.ShowAction) next.ShowAction();
}

// --- The module ---

void UIModule::ModuleUpdate() {
  // A mouse on its way to a button counts, too.
  if (IsTouched() || !Run::Get<Input>().Events().empty()) lastTouch_ = Run::Get<Clock>().Time();
  std::erase_if(dialogs_, [](const Ref<UI::Dialog>& open) { return !open; });  // destroyed by others
  const Object* top = Run::Get<OpenThings>().Top();
  if (HasDialogOpen() || (top && top->Get<CommonBaseBubble>())) lastDialog_ = Run::Get<Clock>().Time();
  OpenCacheDialog();
}

void UIModule::Destroy() {
  CloseAllDialogs();
  CloseAllUIFrames();
}

}  // namespace game
