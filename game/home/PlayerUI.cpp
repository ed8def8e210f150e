/*
 * Connects the home screen's buttons to their windows and keeps their visibility and red points up
 * to date. One table, kEntries, serves both Awake, which adds the click handlers, and
 * RefreshLevelUnLock, which shows or hides the same buttons. Events repeat the refreshes later;
 * Awake runs both once itself, for whatever was unlocked before it subscribed.
 */
#include "game/home/PlayerUI.h"

#include "engine/core/EventBus.h"
#include "engine/core/Run.h"
#include "engine/ui/Box.h"
#include "game/map/BuildEdit.h"
#include "game/map/BuildStoreDialog.h"
#include "game/player/EventModuleUnlock.h"
#include "game/player/UnlockControlModule.h"
#include "game/shell/GameManager.h"
#include "game/ui/UIModule.h"

namespace game {

VIEW(PlayerUI, View, "Home/PlayerUI")

namespace {

using Feature = UnlockModuleType;

// Buttons that open a window, once their feature is open to the player.
struct Entry {
  // A pointer to a member, so that the constant table can name a button before any screen exists;
  // `this->*` finds the actual one.
  Part<Button> PlayerUI::*button;
  Feature feature;
  std::string_view dialog;
};
constexpr Entry kEntries[] = {
    {&PlayerUI::craftBtn, Feature::BuildStore, "BuildStoreDialog"},
    {&PlayerUI::tradingBtn, Feature::TradingPost, "PlaneDialog"},
    {&PlayerUI::harborBtn, Feature::Harbor, "HarborDialog"},
    {&PlayerUI::taskButton, Feature::TaskModule, "TaskDialog"},
    {&PlayerUI::friendBtn, Feature::FriendAndChat, "FriendDialog"},
    {&PlayerUI::chatBtn, Feature::FriendAndChat, "ChatDialog"},
    {&PlayerUI::newShopBtn, Feature::FriendAndChat, "RechargeStoreDialog"},
    {&PlayerUI::goldenPassBtn, Feature::GoldenPassModule, "GoldenPassDialog"},
    {&PlayerUI::npcBtn, Feature::NpcCultivate, "NpcDevelopmentDialog"},
    {&PlayerUI::activityBtn, Feature::Activity, "ActivityDialog"},
    {&PlayerUI::rankingBtn, Feature::LeagueMatchModule, "LeagueEntranceDialog"},
    {&PlayerUI::mailBtn, Feature::None, "MailDialog"},
    {&PlayerUI::settingBtn, Feature::None, "SettingDialog"},
};

constexpr float kMoveSeconds = 0.35f, kMoveDistance = 420;

void MoveSide(Object* side, Vec2 way, bool out) {
  // Without this, a side that is turned back within its 0.35 seconds would have two tweens setting
  // its position at once.
  Tween::KillAll(Box::Of(side));
  // The target is absolute, so an interrupted move still ends exactly at its goal: the left side
  // at (-420, 0) when out, and at (0, 0) when back. The sides therefore have to rest at zero in
  // their parent.
  Tween::To<&Box::Position, &Box::SetPosition>(Box::Of(side), out ? way * kMoveDistance : Vec2(0),
                                               kMoveSeconds, {.ease = out ? Ease::InBack : Ease::OutBack});
}

}  // namespace

void PlayerUI::Awake() {
  for (const Entry& entry : kEntries) {
    (this->*entry.button)->onClick.Add([dialog = entry.dialog] {
      GameManager::UIModule().ShowDialogByName(dialog);
    });
  }
  editBtn->onClick.Add([this] { OnClickEditBtn(); });
  subscriptions_ += Subscribe<EventModuleUnlock>([this](const EventModuleUnlock&) { RefreshLevelUnLock(); });
  subscriptions_ += Subscribe<BuildNewLockEvent>([this](const BuildNewLockEvent&) { RefreshRedPoint(); });
  RefreshLevelUnLock();
  RefreshRedPoint();
}

void PlayerUI::RefreshLevelUnLock() {
  const UnlockControlModule& features = GameManager::UnlockControlModule();
  // The mail button needs only its window to exist, since its feature is None; the craft button
  // also needs BuildStore to be unlocked.
  for (const Entry& entry : kEntries) {
    // A feature that this version doesn't have yet has no window, and needs no button.
    const bool exists = ViewClass::Find(entry.dialog);
    (this->*entry.button)
        ->object->SetActive(exists &&
                            (entry.feature == Feature::None || features.IfModuleUnlocked(entry.feature)));
  }
}

void PlayerUI::RefreshRedPoint() {
  craftBtnRedPoint->SetRedPointVisible(
      GameManager::UnlockControlModule().buildRedPoint.GetAllGroupIsNewLock());
}

void PlayerUI::SetOrderMarking(OrderType type, bool on) {
  (type == OrderType::Plane ? tradingMarking : harborMarking)->SetRedPointVisible(on);
}

void PlayerUI::SetOut(bool out) {
  // Stores the new state and compares the old one with it, so a repeated call doesn't start the
  // animation again.
  if (std::exchange(isOut_, out) == out) return;
  MoveSide(leftSide, {-1, 0}, out);
  MoveSide(rightSide, {1, 0}, out);
  MoveSide(bottomSide, {0, -1}, out);
}

void PlayerUI::OnClickEditBtn() {
  // Set before the frame is opened, so that the edit type is already Multi while ShowBuildEdit
  // runs.
  Run::Get<BuildManager>().buildEditType = BuildEditType::Multi;
  if (BuildEdit* frame = BuildEdit::ShowBuildEdit(BuildUseType::Normal)) frame->ShowAni();
}

}  // namespace game
