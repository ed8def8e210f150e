/*
 * Drives one guide at a time, from its record to the finish that the server gets. PlayGuide ends
 * what still runs, sets guideId_ and step_, and opens the first template through StartGuide; a
 * step then comes back with the next template in AddNextGuideNum, or with none in
 * CloseMaskIeEnumerable. Meanwhile AutoUpdateWithoutDialog asks the conditions and moves the step
 * on when one passes. The ways out meet in StopCurModuleGuide, which clears the shared state and
 * returns at once without a guide, so a lesson that waits has to be taken up by SetWaiting(false)
 * before it can be ended.
 */
#include "game/tasks/tutorial/GuideModule.h"

#include "engine/core/EventBus.h"
#include "engine/core/Log.h"
#include "engine/ui/ViewBuilder.h"
#include "game/config/ConfigModule.h"
#include "game/config/language/LanguageHelper.h"
#include "game/config/records/UserBaseConfig.h"
#include "game/net/WebsocketClient.h"
#include "game/player/NewPlayerData.h"
#include "game/protocol/game/production.pb.h"
#include "game/protocol/game/tasks.pb.h"
#include "game/rules/GridUtil.h"
#include "game/scene/bubbles/BubbleStateEvent.h"
#include "game/scene/camera/TheCamera.h"
#include "game/scene/world/Plant.h"
#include "game/scene/world/Soil.h"
#include "game/shell/GameManager.h"
#include "game/shell/Situation.h"
#include "game/tasks/tutorial/FlyAnimation.h"
#include "game/tasks/tutorial/GuideConditions.h"
#include "game/tasks/tutorial/GuideEvents.h"
#include "game/tasks/tutorial/GuideInfo.h"
#include "game/tasks/tutorial/GuideType.h"
#include "game/tasks/tutorial/NewGuideModule.h"
#include "game/ui/UILayerConst.h"
#include "game/ui/UIModule.h"
#include "game/ui/WrittenDialog.h"

namespace game {
namespace {

constexpr int kEnoughControls = 2;

void SendFinish(int guideId, bool isSkip) {
  WebsocketClient::SendEvent("user.guide.finish",
                             ws::GuideUserFinishReq({.module = guideId, .isskip = isSkip}));
}

// The warehouses hold what the guide takes.
bool CheckResource(int guideId) {
  const GuideData* guide = GuideModule::GetGuideConf(guideId);
  // A negative num is a cost: with -5 the player needs at least 5 of the item. Zero or more passes
  // without a look at the store, and so does a guide without a record.
  return !guide || std::ranges::all_of(guide->resource, [](const ItemConf& item) {
    return item.num >= 0 || GameManager::PlayerData().GetItemNum(item.id) >= -item.num;
  });
}

// Two tutorials at once would talk across each other: the island's own goes on when the player is idle again.
Task<> PauseNewGuide(std::function<bool()> isLessonOver, std::stop_token stop) {
  if (!GameManager::NewGuideModule().IsinNewGuide()) co_return;
  GameManager::NewGuideModule().ResetGuide();
  co_await WaitUntil(
      [isLessonOver] { return isLessonOver() && GameManager::UIModule().IsIslandInFront() && !IsVisiting(); },
      stop);
  GameManager::NewGuideModule().AutoPlayGuide();
}

}  // namespace

GuideModule::GuideModule() : BaseModule(ModuleType::Farm) {}
GuideModule::~GuideModule() = default;

void GuideModule::Init() {
  GameManager::AutoUpdate().RegisterAutoUpdate(*this);
  Forget(LoadGuideDialog(session_.Token()));
}

// Windows that guides lead to open without a hitch.
Task<> GuideModule::LoadGuideDialog(std::stop_token stop) {
  for (const char* window : {"TaskDialog", "BuildStoreDialog", "UpgradeLevelDialog", "HarvestDialog",
                             "PlantPanel", "BuildEdit", "AnimalDialog", "ProductDialog", "PlaneDialog"}) {
    // One window a frame, so that the cost of nine isn't paid in a single one.
    co_await NextFrame(stop);
    Run::Get<Views>().Pattern(window);
  }
}

void GuideModule::Destroy() {
  RemoveArrow();
  if (canvas_) canvas_->object->Destroy();
}

// --- As configured ---

const GuideData* GuideModule::GetGuideConf(int guideId) {
  return FindRow(GameManager::ConfigModule().newConfigTable.userBaseConfigData->guideList, &GuideData::id,
                 guideId);
}

std::string GuideModule::GetConfPath(int guideId) {
  if (const GuideData* guide = GetGuideConf(guideId)) return guide->path;
  LogError("path is null");
  return "";
}

int GuideModule::GetNextId(int guideId) {
  const GuideData* guide = GetGuideConf(guideId);
  return guide ? guide->nextId : INT32_MAX;
}

int GuideModule::GetGuideUnlockLevel(int guideId) {
  const GuideData* guide = GetGuideConf(guideId);
  return guide ? guide->level : INT32_MAX;
}

bool GuideModule::GetGuideIsAuto(int guideId) {
  const GuideData* guide = GetGuideConf(guideId);
  return guide && guide->isAuto == 1;
}

// --- What the player has yet to finish ---

void GuideModule::SetGuideUnDoneList(const ws::GetUserAssetResp& state) {
  Run::Get<Situation>().areLessonsKnown = true;
  undone_.clear();
  for (const ws::UserGuide& guide : state.guidelist()) undone_.insert(guide.module());
}

void GuideModule::SendEndMessageToSever(int guideId) {
  LogInfo("引导结束{}", guideId);
  undone_.erase(guideId);
  SendFinish(guideId, false);
}

// --- A guide ---

void GuideModule::PlayGuide(int guideId, bool isShield) {
  if (isShield && (guideId < 10 || guideId == GuideTypeHarvestProduct)) return;
  if (IsInGuide()) {
    // Without isFull the old guide is gone when this returns. An end that came later would read
    // the new guideId_ in EndSkip, and close the wrong guide.
    OnClickSkip(false);
  } else if (info_) {  // it waits behind a window, and comes another time
    info_->SetWaiting(false);
    // Its start took it out of the list, and no finish goes to the server here, so it has to be
    // put back to come again.
    undone_.insert(guideId_);
    StopCurModuleGuide(false, false);
  }
  if (IsVisiting()) {
    friendGuideId_ = guideId;
    return;
  }
  // Elsewhere the request is dropped, not kept. This stands before the erase, so the lesson still
  // counts as unfinished.
  if (!Run::Get<GameManager>().IsInGameScene() && guideId != GuideTypeIsland) return;

  undone_.erase(guideId);
  guideId_ = guideId;
  step_ = 0;
  conditions_ = MakeGuideConditions();
  WebsocketClient::SendEvent("user.guide.start", ws::GuideUserReq({.module = guideId}));
  // The token is the session's, not that of guide_: guide_ is stopped as the lesson ends, just
  // when this has to go on and bring the island's guide back.
  Forget(PauseNewGuide([this] { return !IsTeaching(); }, session_.Token()));
  // Only a guide that has opened is checked for its costs. If they can't be met it is broken off
  // at once, and the server, which knows of the start, gets a finish too.
  if (StartGuide(GetConfPath(guideId)) && !CheckResource(guideId)) OnClickSkip(false);
}

bool GuideModule::StartGuide(std::string_view guideTemplate) {
  info_ = GuideInfo::Open(guideTemplate, GuideParent());
  if (!info_) {
    LogError("PlayGuide prefab is null: {}", guideTemplate);
    // The lesson stays unfinished on the server, and comes again at another sign-in.
    StopCurModuleGuide(false, false);
    return false;
  }
  Publish(EventGuideStart{guideId_, step_});
  // Asked again, since whoever hears the event may have ended the guide.
  if (info_) info_->StartGuide();
  return true;
}

// One is about a sign.
bool GuideModule::HidesSigns() const { return IsInGuide() && !IsInGuide(GuideTypeStashFull); }

void GuideModule::PlayFriendGuide() {
  // Emptied before the call: PlayGuide puts the id back if the player is still on a visit.
  if (const int guideId = std::exchange(friendGuideId_, -1); guideId >= 0) PlayGuide(guideId, true);
}

void GuideModule::PlayNextGuide() {
  if (!IsInGuide()) return;
  if (info_) return info_->PlayNext();
  LogError("PlayNextGuide next guide is null");
}

void GuideModule::AddNextGuideNum(std::string_view next) {
  if (!IsInGuide()) return;
  // PlayGuide doesn't enter the first template here, so with A leading to B and B to A the chain
  // runs A, B, A and stops when B comes up again.
  if (!opened_.emplace(next).second) {
    // Round in a circle: nobody would ever get out.
    LogError("the template {} leads back to itself", next);
    return StopCurModuleGuide(false, true);
  }
  // Raised first, as StartGuide sends step_ with its event: 0 for the first template, 1 for the
  // second.
  ++step_;
  StartGuide(next);
}

void GuideModule::StopCurStepGuide() const { Publish(EventGuideEnd{guideId_, step_}); }

void GuideModule::CloseMaskIeEnumerable(Object& lastTemplate) {
  Forget(EndAfterFrame(&lastTemplate, guide_.Token()));
}

Task<> GuideModule::EndAfterFrame(Ref<Object> lastTemplate, std::stop_token stop) {
  co_await NextFrame(stop);
  // The first lessons end as if they were skipped, which also completes what is left of the first fields and
  // cows.
  if (guideId_ <= GuideTypeForBreed)
    OnClickSkip(true);
  else
    StopCurModuleGuide(false, true);
  LogInfo("引导结束");
  if (lastTemplate) lastTemplate->Destroy();
}

void GuideModule::RegisterGuideCondition(std::shared_ptr<IGuideCondition> condition) {
  registered_.push_back(std::move(condition));
}

void GuideModule::UnRegisterGuideCondition(const IGuideCondition& condition) {
  std::erase_if(registered_, [&](const auto& known) { return known.get() == &condition; });
}

void GuideModule::StopCurModuleGuide(bool isSkip, bool isSend, bool isPlay) {
  if (!IsInGuide()) return;
  // Given up before anything else: what the lines below set off finds IsInGuide false, and a call
  // back into this method returns at once.
  const int guideId = std::exchange(guideId_, -1);
  step_ = -1;
  if (info_) info_->object->Destroy();
  info_ = nullptr;
  conditions_.clear();
  opened_.clear();
  CloseMask();
  if (isSend) SendFinish(guideId, isSkip);
  completion_.Stop();
  guide_.Stop();
  // Must come after guideId_ is cleared, as HidesSigns could still say yes before that.
  Publish(BubbleStateEvent());  // the signs that it has hidden
  // GetNextId gives INT32_MAX for a guide without a record, which would pass for a real one, so 0
  // stands for none. PlayGuide comes last, because it fills what was cleared above.
  if (const int next = GetGuideConf(guideId) ? GetNextId(guideId) : 0; isPlay && next > 0)
    PlayGuide(next, true);
}

// --- Skipping ---

void GuideModule::OnClickSkip(bool isFull) {
  // A lesson ends with its windows. Without one, this is a lost line.
  const std::string_view written = IsInGuide() ? "" : WrittenDialog();
  if (info_) info_->SetWaiting(false);
  CloseMask();
  openingCamera.End();
  StopCurStepGuide();
  // Worked out here, as EndSkip clears guideId_ and IsInGuide could say no by the time SkipAll
  // runs.
  const bool staysInGame = isFull && IsInGuide(GuideTypeMushroom);
  if (isFull && IsInGuide())
    completion_.Start(guideId_, [this] { EndSkip(); });
  else
    EndSkip();
  SkipAll(staysInGame ? "MushRoomMainGameDialog" : written);
}

void GuideModule::GiveUp() {
  if (!IsInGuide()) return;
  StopCurStepGuide();
  if (info_) info_->StopCurStepGuide();
  EndSkip();
}

void GuideModule::LeaveVisit() {
  if (info_) info_->SetWaiting(false);  // it would go on at home, where the windows close
  GiveUp();
}

void GuideModule::EndSkip() {
  // Kept for the event, since StopCurModuleGuide sets guideId_ to -1. Without a guide the event
  // still goes out, with -1.
  const int guideId = guideId_;
  StopCurModuleGuide(Run::Get<Situation>().areLessonsKnown, true);
  Publish(EventSkipGuideEnd{guideId});
}

void GuideModule::SkipAll(std::string_view keptDialog) {
  // The player hasn't read yet what those say, or needs them to go on.
  const std::string_view kept[] = {
      "UpgradeLevelDialog", "ReConnectDialog",     "ReLoadingDialog", "ReLoginDialog",
      "TopMarkDialog",      "UpdateVersionDialog", keptDialog};
  GameManager::UIModule().CloseAllUIDialogAndFrameNoName(kept);
  PlayGuide3DArrow();
  ByControlsCount();
}

void GuideModule::BreakSkip() {
  if (Run::Get<Situation>().areLessonsKnown) OnClickSkip(false);  // which still counts as skipped
  // Cleared after the call: EndSkip reads it there, and would otherwise tell the server that the
  // lesson was finished and not skipped.
  Run::Get<Situation>().areLessonsKnown = false;
}

// --- What the player may do meanwhile ---

bool GuideModule::Is3DObjectCanClick(const Object& object) const {
  if (!info_) return false;
  const auto* soil = object.Get<Soil>();
  // In these two lessons more than the thing pointed at will do: any field to sow, and any plant
  // or planted field to harvest.
  if (IsInGuide(GuideTypeForSeed) && soil) return true;
  if (IsInGuide(GuideTypeForHarvest) && (object.Get<Plant>() || (soil && soil->plant))) return true;
  return info_->GetFocus3dObject() == &object;
}

void GuideModule::GameInitGuidInfo() const {
  Object* camera = Run::Get<TheCamera>().GetCamera();
  if (camera && (IsGuideUnDo(GuideTypeForHarvest) || IsGuideUnDo(GuideTypeForSeed)))
    camera->SetPosition({-69, 20.5f, -45});
}

Vec3 GuideModule::cellIndex() const { return GridUtil::GetCellPositionFromGridCellIndex(gridPos); }

bool GuideModule::IsCanPlayNextByControlsCount() {
  // A first control stays counted; the second passes the step and sets the count to 0, so the next
  // step needs two of its own.
  if (controlsCount_ < kEnoughControls) return false;
  ByControlsCount();
  return true;
}

void GuideModule::ByControlsCount() {
  controlsCount_ = 0;
  RemoveArrow();
}

// --- To the step ---

void GuideModule::UpdateGuideText(std::string_view key) {
  if (info_ && !key.empty() && info_->GetChatDialog()->object->Active())
    info_->GetChatDialog()->SetText(LanguageHelper::Text(key));
}

void GuideModule::HideGuideAnimation() {
  if (info_) info_->HideGuideAnimation();
}

void GuideModule::AgainPlayUIFocusAnim() {
  if (info_) Forget(info_->PlayUIFocusAnim(guide_.Token()));
}

void GuideModule::StopAnim() {
  if (flyAnimation) flyAnimation->StopAnim();
}

void GuideModule::AddUIFocusAnim(std::string_view target) {
  if (info_) info_->AddUIFocusAnim(target);
}

void GuideModule::AddPlay3DFocusAnim(Object& target) {
  if (info_) info_->AddPlay3DFocusAnim(target);
}

void GuideModule::UpgradeLevel(Object& object) {
  if (info_) info_->UpgradeLevel(object, UILayerConst::GuideLayerLowest);
}

void GuideModule::PushExchangeTimeReq() { Publish(ws::ExchangeTimeReq()); }

// --- Frames ---

bool GuideModule::AutoUpdate() {
  openingCamera.End();
  isLoad_ = true;
  return false;
}

bool GuideModule::IsTeaching() const { return IsInGuide() || (info_ && !info_->SpeaksOfWindow()); }

bool GuideModule::AutoUpdateWithoutDialog() {
  isLoad_ = true;
  if (!info_ && !IsSkipTime()) {
    // Nothing tells the player how to go on, and nothing would ever end it.
    StopCurModuleGuide(false, false);
    return false;
  }
  const bool isDone = CheckIsPassGuide();
  if (isDone) PlayNextGuide();
  return isDone;
}

bool GuideModule::CheckIsPassGuide() {
  auto asked = conditions_;  // what one does may end the guide
  asked.insert(asked.end(), registered_.begin(), registered_.end());
  // While a lesson waits IsInGuide is false, and only its step still knows the id.
  const int lesson = info_ ? info_->Lesson() : guideId_;
  for (const auto& condition : asked) {
    if (!condition->CheckGuidePass(lesson, step_)) continue;
    LogInfo("引导{}的小步：{}通过Condition校验", lesson, step_);
    if (info_) info_->SetWaiting(false);
    // The check may itself have ended the guide; then there is no step to go on from, and the
    // caller must not play one.
    return IsInGuide();
  }
  return false;
}

}  // namespace game
