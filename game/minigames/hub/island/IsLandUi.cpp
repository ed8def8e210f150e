/*
 * Drives the panel seen on the island: the power bar, the buttons and the countdown to the event's
 * end. Update polls the power in every frame and animates a drop. OpenSilder starts the loading
 * view and the event's countdown and sets isLoad_, which CloseSilder clears once that view has
 * closed. The quit button and the notice of the event's end both leave through Back.
 */
#include "game/minigames/hub/island/IsLandUi.h"

#include "engine/animation/Tween.h"
#include "engine/core/Run.h"
#include "engine/ui/Box.h"
#include "game/base/kits/TimeKit.h"
#include "game/config/language/LanguageHelper.h"
#include "game/events/ActivityModule.h"
#include "game/minigames/hub/island/IslandController.h"
#include "game/minigames/hub/island/IslandModule.h"
#include "game/player/bars/ResourceAnimController.h"
#include "game/player/level/UnlockControlModule.h"
#include "game/player/warehouse/StashDialog.h"
#include "game/protocol/game/events.pb.h"
#include "game/rules/ItemIds.h"
#include "game/scene/GamePlayScenes.h"
#include "game/scene/hud/PlayerUI.h"
#include "game/scene/hud/TheUI.h"
#include "game/shell/GameManager.h"
#include "game/shell/time/CountDownCenter.h"
#include "game/shell/time/DateUtil.h"
#include "game/shop/currency/OfferTipDialog.h"
#include "game/social/StealInfoDialog.h"
#include "game/ui/UIMask.h"
#include "game/ui/UIModule.h"

namespace game {

VIEW(IsLandUi, View)

namespace {

constexpr std::string_view kCountdown = "IsLandUi";

}  // namespace

IsLandUi* IsLandUi::Get() { return Run::Get<TheUI>().GetPanel<IsLandUi>(); }

void IsLandUi::Awake() {
  Run::Get<ResourceAnimController>().LandAt(kIsLandPowerKey, *powerSlider->object);
  powerShopButton->onClick.Add([] { OfferTipDialog::ShowDialog(ShopItemType::IslandPower, 0, false); });
  stashButton->onClick.Add([] { StashDialog::ShowDialog(StashType::IsLand); });
  quitButton->onClick.Add([this] { Back(); });
  rankingButton->button->sprite = "trophy";
  rankingButton->label->Set(LanguageHelper::Text("home_trophy"));
  rankingButton->button->onClick.Add(&PlayerUI::OnClickIsLandRanking);
}

void IsLandUi::Init() {
  multiplyButton->InitMultiply(GameManager::IslandModule().IslandMultiply());
  rankingButton->object->SetActive(IsOpen(UnlockModuleType::LeagueMatchModule));
  // Lies below any count from 0 up, so the first Update after Init doesn't take the new figure for
  // an expense.
  shownPower_ = -1;
}

void IsLandUi::Update() {
  // As at home, a window has the screen to itself.
  const bool isCovered = GameManager::UIModule().HasDialogOpen();
  // The exchange makes the fade start only in the frame in which the state changes, not in each
  // one.
  if (std::exchange(isCovered_, isCovered) != isCovered) UIMask::Fade(*buttons, isCovered ? 0 : 1);

  const IslandModule& island = GameManager::IslandModule();
  const RoleController* role = IslandController::IsLandRole();
  // What the character has used but not yet booked is taken off at once: 20 in store and 3 used
  // show 17. The booking must lower the store and PowerSpent together, or the figure would jump.
  const int power = island.GetCruPowerCount() - (role ? role->PowerSpent() : 0);
  const int most = island.GetMaxPower();
  // Only a drop is shown, so going from 20 to 17 gives -3, while points that grow back pass
  // without a label.
  if (const int before = std::exchange(shownPower_, power); power < before) ShowSpent(before - power);
  powerSlider->text = fmt::format("{}/{}", power, most);
  powerSlider->Set(float(power) / float(std::max(most, 1)));
  // What has only just been used is counted when the deed is done, and grows back from then on.
  powerTimeText->Set(power >= most ? LanguageHelper::Text("full")
                     : island.GetPowerIsMax()
                         ? Phrase()
                         : Phrase(TimeKit::TimeFormatInMinSec(island.GetCruRecoverTime())));
}

void IsLandUi::ShowSpent(int power) {
  constexpr float kSeconds = 1.1f, kFall = 70;
  Box* label = Box::Of(spentText->object);
  // A second expense may come while the label still falls. The old movement has to end first, or
  // it would go on moving the label and hide it too early.
  Tween::KillAll(label);
  spentText->Set(fmt::format("-{}", power));
  spentText->object->SetActive(true);
  const Vec2 top(label->Position().x, 0);
  label->SetPosition(top);
  Tween::To<&Box::Position, &Box::SetPosition>(
      label, top - Vec2(0, kFall), kSeconds,
      {.ease = Ease::InQuad, .onComplete = [label] { label->object->SetActive(false); }});
}

void IsLandUi::Back() {
  // Stopped first, so that the notice of the event's end doesn't come up while the player is
  // already leaving.
  CountDownCenter::StopCountdown(kCountdown);
  // Keeps a second press from starting the way back again.
  quitButton->interactable = false;
  IslandController::StopNpc();
  Run::Get<GamePlayScenes>().BackMainScene(false);
}

void IsLandUi::OpenCountDown() {
  const auto* event = GameManager::ActivityModule().GetActivityConfByType(int(ActivityType::IsLand));
  if (!event) return;
  // The notice may outlast this panel, so its button holds a Ref and does nothing once the panel
  // is gone.
  const auto goHome = [self = Ref<IsLandUi>(this)] {
    if (self) self->Back();
  };
  CountDownCenter::StartCountdownWithMonoListener(
      int(event->endtime() - DateUtil::NewDate()), kCountdown, this, [goHome](int left) {
        // The listener also hears the seconds before the end; only the last call opens the notice.
        if (left > 0) return;
        StealInfoDialog::ShowDialog({LanguageHelper::Text("IsLandExpiredTitle"),
                                     LanguageHelper::Text("IsLandExpiredDesc"),
                                     LanguageHelper::Text("confirm"), goHome, true});
      });
}

void IsLandUi::OpenSilder(float loadTime) {
  isLandLoadUi->OpenSilder(loadTime);
  OpenCountDown();
  isLoad_ = true;
}

Task<> IsLandUi::CloseSilder() {
  // The panel may be destroyed during the wait, so the Ref is taken before it and tested before
  // isLoad_ is touched.
  const Ref<IsLandUi> self = this;
  co_await isLandLoadUi->CloseSilder();
  if (self) isLoad_ = false;
}

}  // namespace game
