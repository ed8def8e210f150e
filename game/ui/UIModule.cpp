/*
 * Opening runs through one path for dialogs and one for frames: check, create under a layer of the
 * canvas, register with OpenThings, take holds, then run the window's own show. Closing goes the
 * other way, with the window leaving OpenThings before its close code runs. No list of windows is
 * kept here: questions about what is open or on top are answered from OpenThings. Popups that
 * nobody asked for wait in a queue, which ModuleUpdate tries after it has noted the latest touch,
 * dialog and frame.
 */
#include "game/ui/UIModule.h"

#include <ranges>

#include "engine/core/Clock.h"
#include "engine/core/Log.h"
#include "engine/platform/Input.h"
#include "engine/scene/World.h"
#include "engine/ui/Button.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Pointer.h"
#include "engine/ui/Toggle.h"
#include "engine/ui/ViewBuilder.h"
#include "game/shell/FirebaseAnalyticsUtil.h"
#include "game/shell/GameManager.h"
#include "game/shell/Situation.h"
#include "game/shell/time/DateUtil.h"
#include "game/ui/CloseButton.h"
#include "game/ui/ScreenRoom.h"
#include "game/ui/UIMask.h"
#include "game/ui/WindowMotion.h"
#include "game/ui/bubbles/CommonBaseBubble.h"

namespace game {
namespace {

// Frames named here take the ScreenRoom while they are open, and sink as they close instead of
// using the usual motion.
constexpr std::string_view kMainScreenFrames[] = {"PlantPanel", "HarvestDialog", "CropStealDefenseFrame"};
// Dialogs that leave the home screen as it is.
constexpr std::string_view kConnectionDialogs[] = {"ReConnectDialog", "ReLoadingDialog"};

// A tall dialog moves down, as far as there is room, so that its title doesn't lie under the bars at the top.
void LeaveBarsFree(const Object& dialog) {
  // On a screen from -500 to 500, a dialog from -400 to 400 has its title up to 462, while the
  // bars begin at 404: it moves down 58. One from -480 to 480 would need 138, but has room for
  // only 20.
  constexpr float kBars = 96, kTitle = 62;  // the title's board reaches beyond the dialog's edge
  Box& box = *Box::Of(&dialog);
  if (WindowMotion::FillsScreen(dialog)) return;
  const Rect screen = Box::Of(dialog.Parent())->Local(), own = box.Local();
  const float middle = dialog.LocalPosition().y;
  const float hidden = middle + own.Top() + kTitle - (screen.Top() - kBars);
  const float room = middle + own.y - screen.y;
  box.SetPosition(box.Position() - Vec2(0, std::clamp(hidden, 0.f, std::max(room, 0.f))));
}

template <class T>
bool Contains(const T& names, std::string_view name) {
  return std::find(std::begin(names), std::end(names), name) != std::end(names);
}

// What the window does as it closes may still change it: the player sees it leave as they knew it.
void ShowLeaving(const BaseUI& window, void (*leave)(Object&)) {
  // It goes first, so that code run by the closing no longer finds this window among the open
  // ones.
  Run::Get<OpenThings>().Remove(*window.object);
  // A window that closes while it is still being shown goes without the motion.
  if (!window.IsClosed() && window.State() != UI::UIState::Showing) leave(*window.object);
}

}  // namespace

UIModule::UIModule() : BaseModule(ModuleType::Common) {
  const auto log = [this](const Visual& pressed) {
    const UI::Dialog* top = GetTopDialog();
    // The press is logged under the top dialog's name, wherever the button hangs. Presses on the
    // mask's own button are left out.
    if (top && top->IfAddLog() && !pressed.object->GetInParent<UIMask>())
      FirebaseAnalyticsUtil::LogDialogButtonClickEvent(top->Name(), pressed.object->name);
  };
  presses_ += Run::Get<ButtonPresses>().onDown.Subscribe(log);
  presses_ += Run::Get<ToggleTaps>().onTap.Subscribe(log);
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

// Returns null when the dialog is refused, can't be made, or its RunShow fails. The signal and the
// closing of the planting and harvest frames come before the checks, so they happen for a refused
// dialog, too.
UI::Dialog* UIModule::ShowDialogWithContext(std::string_view fullPath, std::any context) {
  ShowDialogAction.Raise();
  ClosePlantAndCollectFrame();
  // A refused dialog is never made, so its pattern is asked.
  if (Object* pattern = fullPath.empty() ? nullptr : Run::Get<Views>().Pattern(fullPath)) {
    const auto* asked = pattern->Get<UI::Dialog>();
    if (!asked || !asked->CheckContext(context)) return nullptr;
    if (isUnlocked && !isUnlocked(asked->Name())) return nullptr;
    // Only the top dialog is compared. With A under B, a second A may still open.
    const UI::Dialog* top = GetTopDialog();
    if (top && top->Name() == asked->Name() && !asked->IfCanOpenMultiple()) return nullptr;
  }
  Object* object = Create(fullPath, DialogParent());
  if (!object) return nullptr;
  auto* dialog = object->Get<UI::Dialog>();

  FirebaseAnalyticsUtil::LogDialogOpenEvent(dialog->Name());
  // The layer and the mask are read once, now, but closesBeside is asked anew through the
  // reference, so the entry must leave OpenThings before the dialog is destroyed.
  const auto putOnTop = [this, dialog](UI::Dialog& one) {
    Run::Get<OpenThings>().Add(
        *one.object,
        {.onBack = [this] { CloseTopDialogByMask(); },
         .isUnasked = &one == dialog && opensUnasked_,
         .layer = one.Layer(),
         .darkens = one.IfOpenShowDialogMask(),
         .closesBeside = [&one] { return !one.TakesTapBeside() && one.IsCanCloseByClickMask(); }});
  };
  // Looked up before the new dialog is added, which may itself be the ReConnectDialog. A dialog at
  // HighLayer or above stays over the question.
  UI::Dialog* question =
      dialog->Layer() < UILayerConst::HighLayer ? Named<UI::Dialog>("ReConnectDialog") : nullptr;
  putOnTop(*dialog);
  // Rewards and lobbies that open by themselves lie behind the question about a lost connection.
  if (question) putOnTop(*question);
  dialog->subscriptions_ += Run::Get<Pointers>().singleTouch.Take();
  if (!Contains(kConnectionDialogs, dialog->Name()))
    dialog->subscriptions_ += Run::Get<ScreenRoom>().TakeFor(dialog->Name());
  // The dialog is registered and has its holds by now, so its own code already finds it open.
  // After a failure neither it nor its object is touched again.
  if (!dialog->RunShow(std::move(context))) return nullptr;
  // Measured after RunShow, which may have changed the dialog's size, and before the opening
  // motion gets it.
  LeaveBarsFree(*object);
  WindowMotion::Open(*object);
  return dialog;
}

// Unlike a dialog, a frame is made first and asked about its context afterwards, so a refused one
// has to be destroyed here. No test for a locked or repeated frame is made.
UIFrame* UIModule::ShowUIFrameWithContext(std::string_view fullPath, std::any context) {
  ClosePlantAndCollectFrame();
  Object* object = Create(fullPath, Layer(frameLayer_, "UIFrameParent", 0));
  auto* frame = object ? object->Get<UIFrame>() : nullptr;
  if (!frame || !frame->CheckContext(context)) {
    LogError("ShowUIFrameWithContext UIFrame is null");
    if (object) object->DestroyNow();
    return nullptr;
  }
  FirebaseAnalyticsUtil::LogFrameUIEvent(frame->Name());
  // Going back dismisses the frame directly, without asking CanMaskClick.
  Run::Get<OpenThings>().Add(*object, {.onBack = [frame] { frame->Dismiss(); }});
  if (Contains(kMainScreenFrames, frame->Name())) frame->subscriptions_ += Run::Get<ScreenRoom>().TakeFor();
  return frame->RunShow(std::move(context)) ? frame : nullptr;
}

// --- Closing dialogs ---

void UIModule::CloseDialog(UI::Dialog& dialog) {
  ShowLeaving(dialog, WindowMotion::Leave);
  dialog.RunClose([&] { dialog.object->DestroyNow(); });
}

void UIModule::CloseDialog(std::string_view dialogName) {
  if (UI::Dialog* dialog = Named<UI::Dialog>(dialogName)) dialog->Close();
}

// Names and contexts are copied now, because the dialogs may be gone when the result is called. It
// reopens the lobbies oldest first, so the last one ends on top again.
std::function<void()> UIModule::WayBack() const {
  std::vector<std::pair<std::string, std::any>> lobbies;
  for (const Ref<UI::Dialog>& open : All<UI::Dialog>())
    if (open->IsLobby()) lobbies.emplace_back(open->Name(), open->CopyContext());
  return [lobbies] {
    for (const auto& [name, context] : lobbies) GameManager::UIModule().ShowDialogByName(name, context);
  };
}

void UIModule::CloseTopDialogByMask() {
  // The topmost thing may be a frame or a bubble. Then no dialog beneath it is closed.
  const Object* open = Run::Get<OpenThings>().Top();
  auto* top = open ? open->Get<UI::Dialog>() : nullptr;
  if (!top) return LogError("close top dialog failed");
  if (!CanMaskClick()) return;
  // Where no tap beside the dialog closes it, its own button may.
  if (top->IsCanCloseByClickMask())
    top->Dismiss();
  else if (auto* button = top->object->GetInChildren<CloseButton>())
    CloseButton::Press(*button);
}

void UIModule::CloseAllDialogs() {
  while (UI::Dialog* top = GetTopDialog()) top->Close();
  // Raised even when no dialog was open.
  CloseAllDialogAction.Raise();
}

void UIModule::CloseAllUIDialogAndFrame() {
  CloseAllUIFrames();
  CloseAllDialogs();
}

void UIModule::CloseAllUIDialogAndFrameNoName(std::span<const std::string_view> names) {
  CloseAllUIFrames();
  // A copy of the list, newest closed first. Closing one window may take another with it, hence
  // the test of each Ref.
  const std::vector<Ref<UI::Dialog>> open = All<UI::Dialog>();
  for (const Ref<UI::Dialog>& dialog : std::views::reverse(open))
    if (dialog && !Contains(names, dialog->Name())) dialog->Close();
}

void UIModule::CloseAll() {
  CloseAllUIFrames();
  CloseAllDialogs();
  // The layers for dialogs and frames go as well. Layer makes them anew when they are next needed.
  if (canvas_) {
    for (Object* child : canvas_->Children()) child->DestroyNow();
  }
}

void UIModule::RefreshAllUIDialogAndFrame() {
  for (const Ref<UIFrame>& frame : All<UIFrame>())
    if (frame) frame->RunRefresh();
  for (const Ref<UI::Dialog>& dialog : All<UI::Dialog>())
    if (dialog) dialog->RunRefresh();
}

// --- Closing frames ---

void UIModule::CloseUIFrame(UIFrame& frame) {
  ShowLeaving(frame, Contains(kMainScreenFrames, frame.Name()) ? WindowMotion::Sink : WindowMotion::Leave);
  frame.RunClose([&] { frame.object->DestroyNow(); });
}

void UIModule::CloseUIFrame(std::string_view frameName) {
  if (UIFrame* frame = GetUIFrameByName(frameName))
    frame->Close();
  else
    LogWarning("CloseUIFrame failed");
}

void UIModule::CloseAllUIFrames() {
  const std::vector<Ref<UIFrame>> open = All<UIFrame>();
  for (const Ref<UIFrame>& frame : std::views::reverse(open))
    if (frame) frame->Close();
}

// CropStealDefenseFrame stays open, though it is a main screen frame, too.
void UIModule::ClosePlantAndCollectFrame() {
  for (const Ref<UIFrame>& frame : All<UIFrame>())
    if (frame && (frame->Name() == "PlantPanel" || frame->Name() == "HarvestDialog")) frame->Close();
}

// --- Questions ---

UI::Dialog* UIModule::GetDialogByName(std::string_view name) const {
  UI::Dialog* found = Named<UI::Dialog>(name);
  if (!found) LogWarning("GetDialogByName:{}", name);
  return found;
}

bool UIModule::IsExistFullScreenDialog() const {
  return std::ranges::any_of(All<UI::Dialog>(), &UI::Dialog::IsFullScreen, &Ref<UI::Dialog>::Get);
}

// True as well when no frame is open at all, so IfPlantUIFrame and IfCollectUIFrame can both hold.
bool UIModule::OnlyFrame(std::string_view name) const {
  return std::ranges::all_of(All<UIFrame>(),
                             [&](const Ref<UIFrame>& frame) { return frame->Name() == name; });
}

bool UIModule::HasShowMainUiFrameOpen() const {
  return std::ranges::any_of(
      All<UIFrame>(), [](const Ref<UIFrame>& frame) { return Contains(kMainScreenFrames, frame->Name()); });
}

// --- Layers ---

Object& UIModule::GetUIParent() {
  // A canvas of that name in the scene is preferred; one is created only where there is none.
  if (!canvas_) canvas_ = Run::Get<World>().Find("Canvas");
  if (!canvas_) canvas_ = Canvas::Create("Canvas", UILayerConst::Frame)->object;
  return *canvas_;
}

// The place keeps frames before dialogs whichever layer is made first: a frame layer made late
// still goes to 0, ahead of the dialogs.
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

// Only forgets them; nothing is destroyed. The next GetUIParent searches the scene again.
void UIModule::ResetCanvas() { canvas_ = dialogLayer_ = frameLayer_ = nullptr; }

// --- Popups that wait ---

void UIModule::ShowModuleDialogOrCache(CacheDialog entry) {
  // Each prize is another one, and so has no name.
  const auto isSame = [&](const CacheDialog& other) { return other.DialogName == entry.DialogName; };
  // The entry already waiting keeps its place, and the new one is dropped. A dialog that is
  // already open doesn't count.
  if (entry.DialogName.empty() || std::ranges::none_of(waiting_, isSame))
    waiting_.push_back(std::move(entry));
}

bool UIModule::IfCanOpenDialog() const { return !HasDialogOpen() && !Run::Get<Situation>().isLoading; }

bool UIModule::IfInMainScene() const {
  const Situation& situation = Run::Get<Situation>();
  return situation.moduleType == ModuleType::Farm && !situation.isVisitingFriend;
}

bool UIModule::HasRested(double seconds) const {
  // lastTouch_ starts at -100, so at time 0 a call with 5 seconds is already true.
  return !Run::Get<Input>().IsTouched() && Run::Get<Clock>().Time() >= lastTouch_ + seconds;
}

bool UIModule::HasRestedFromWork(double seconds) const {
  return Run::Get<Clock>().Time() >= lastFrame_ + seconds;
}

// ModuleUpdate renews lastDialog_ while a dialog or a bubble is on top, so this is true during
// that time, too. Last seen at 10.0, it holds until 10.5.
bool UIModule::HasJustClosed() const { return Run::Get<Clock>().Time() < lastDialog_ + 0.5; }

void UIModule::Open(const CacheDialog& popup) {
  constexpr int kPeace = 180;  // seconds
  // Set only while ShowAction runs: a dialog that the action opens later counts as asked for.
  opensUnasked_ = true;
  if (popup.ShowAction) popup.ShowAction();
  opensUnasked_ = false;
  // If no dialog is open afterwards, the pause doesn't begin. News shown at 1000 holds back
  // further news until 1180.
  if (popup.isNews && HasDialogOpen()) nextNews_ = DateUtil::NewDate() + kPeace;
}

void UIModule::OpenCacheDialog() {
  const double now = Run::Get<Clock>().Time();
  const bool isWelcome = !waiting_.empty() && isPlayerFree && isPlayerFree();
  if (isWelcome && now < nextPopup_) return;
  // Moved on with every call while the player is busy or nothing waits, so popups need a full
  // second of quiet: last busy at 20.0, the first may come at 21.0. After that there is at most
  // one try a second.
  nextPopup_ = now + 1;
  if (!isWelcome) return;
  // News that must still wait is passed over, so an entry behind it can go first.
  const auto next = std::ranges::find_if(waiting_, [this](const CacheDialog& popup) {
    return !popup.isNews || DateUtil::NewDate() >= nextNews_;
  });
  if (next == waiting_.end()) return;
  // Taken out before it runs, since its action may add to the queue, which would make the iterator
  // invalid.
  const CacheDialog popup = std::move(*next);
  waiting_.erase(next);
  Open(popup);
}

// --- The module ---

void UIModule::ModuleUpdate() {
  // A mouse on its way to a button counts, too.
  const Input& input = Run::Get<Input>();
  if (input.IsTouched() || !input.Events().empty()) lastTouch_ = Run::Get<Clock>().Time();
  const Object* top = Run::Get<OpenThings>().Top();
  if (HasDialogOpen() || (top && top->Get<CommonBaseBubble>())) lastDialog_ = Run::Get<Clock>().Time();
  if (HasFrameOpen()) lastFrame_ = Run::Get<Clock>().Time();
  // Comes last, so that isPlayerFree can rely on the times noted just above.
  OpenCacheDialog();
}

void UIModule::Destroy() {
  CloseAllDialogs();
  CloseAllUIFrames();
}

}  // namespace game
