/*
 * Runs a draw on the fortune wheel from the tap to the prize, and opens and closes the view around
 * it. ShowStart takes the camera and fills the buttons; a prize button leads through
 * PrizeButtonOnClick to SendTurnDraw, which takes the payment, sends the request and starts
 * PlayDraw as a task. PlayDraw turns the disc while the request is underway, lands on the prizes
 * in Wheels().RewardItems, and ends in FinishDraw, which SkipButtonOnClik reaches sooner.
 * Wheels().isPlayed is true from the payment until Rest or OnDisable; meanwhile the prize buttons
 * start nothing and InitButtonInfo leaves the numbers alone.
 */
#include "game/events/wheel/ResourceWheelUI.h"

#include "engine/core/EventBus.h"
#include "engine/core/Log.h"
#include "engine/core/Scheduler.h"
#include "game/config/language/LanguageHelper.h"
#include "game/events/wheel/ResourceWheel3DController.h"
#include "game/items/GemQuestion.h"
#include "game/net/Underway.h"
#include "game/player/NewPlayerData.h"
#include "game/player/PlayerDataChangeEvent.h"
#include "game/player/bars/ResourceAnimController.h"
#include "game/player/catalogue/ItemArt.h"
#include "game/scene/PlayerControlsMouse.h"
#include "game/scene/bubbles/BubbleModule.h"
#include "game/scene/hud/TheUI.h"
#include "game/shell/GameManager.h"
#include "game/shell/time/DateUtil.h"
#include "game/shop/JumpStoreDialog.h"
#include "game/ui/OpenThings.h"
#include "game/ui/UIModule.h"
#include "game/ui/tips/EventTipMessage.h"

namespace game {

VIEW(FiveDrawRewardItem, View)
VIEW(ResourceWheelUI, View)
VIEW(ProbabilityDialog, UI::Dialog)

namespace {

constexpr Color kAffordable{1, 1, 1, 1}, kTooDear{1, 0.345098f, 0.2588235f, 1};
// The speeds meet: InQuad ends at twice its mean speed, 2 * 180 / 0.4 = 900 degrees a second, and
// a linear round runs at 360 / 0.4 = 900. Change one of these and the disc jerks where the wind-up
// passes into the rounds.
constexpr float kWindUpSeconds = 0.4f, kWindUpDegrees = 180, kRoundSeconds = 0.4f, kLandingSeconds = 2.5f;
// Seconds that the disc goes round waiting for the answer before the player is told to reconnect.
constexpr double kPatience = 2;
// After a landing: until the sparkles come, then the prize, then the next spin or all that was won.
constexpr double kBeforeSparkles = 0.5, kBeforePrize = 1.5, kBeforeNextSpin = 0.5, kBeforeRewards = 1;

// Null while the home island isn't there. ShowStart refuses to open without it, and OnDisable asks
// again, since the island may have gone in the meantime.
ResourceWheel3DController* Wheel() { return ResourceWheel3DController::Get(); }
int Count(int item) { return GameManager::PlayerData().GetItemNum(item); }
bool IsDrawUnderway() { return Underway::Has("activity.turn.draw"); }

void Say(Phrase text) { EventTipMessage::ShowTipMessage(std::move(text)); }

// Workers' cards are upright, decorations large.
Vec2 SizeOfPrize(int item) {
  constexpr float kUsual = 116;
  if (TypeOfItem(item) == ItemType::Npc) return {92, 120};
  return Vec2(ResourceWheelModule::GetSizeById(item, kUsual));
}

}  // namespace

void FiveDrawRewardItem::SetInfo(ItemConf item) {
  icon->sprite = ItemArt::GetItemSprite(item.id);
  icon->GetBox().SetSize(SizeOfPrize(item.id));
  countText->Set(fmt::format("x{}", item.num));
}

void FiveDrawRewardItem::Show() {
  // Set small at once, so that the prize isn't seen at full size before the tween begins; OutBack
  // then grows it a little past 1 and lets it settle.
  icon->object->SetLocalScale(0.3f);
  Tween::Scale(icon->object, 1, 0.35f, {.ease = Ease::OutBack});
}

// --- Opening and closing ---

void ResourceWheelUI::Open() {
  if (auto* panel = Run::Get<TheUI>().GetPanel<ResourceWheelUI>()) panel->ShowStart();
}

void ResourceWheelUI::Awake() {
  closeButton->onClick.Add([this] { CloseStart(); });
  skipButton->onClick.Add([this] { SkipButtonOnClik(); });
  descButton->onClick.Add([this] { ProbabilityDialog::ShowDialog(turnType_); });
  toggleButton->onClick.Add([this] { ToggleButton(); });
  onePrizeButton->onClick.Add([this] { PrizeButtonOnClick(false); });
  fivePrizeButton->onClick.Add([this] { PrizeButtonOnClick(true); });
  // Both buttons watch the same request, so while one draw is underway the other button is busy
  // too.
  for (Button* button : {onePrizeButton.Get(), fivePrizeButton.Get()}) button->busyWhile = IsDrawUnderway;
}

const ws::TurnConfig* ResourceWheelUI::Config() const { return Wheels().GetTurnTableInfoConfData(turnType_); }

void ResourceWheelUI::ShowStart() {
  const auto& wheels = Wheels().TurntableInfos.turnlist();
  // The end of the first wheel in the list decides for the whole event. The list must be known to
  // hold something before wheels[0] is read, hence the order of the tests.
  if (!CheckPanelShow() || !Wheel() || wheels.empty() ||
      DateUtil::NewDate() >= wheels[0].turnconfig().endtime()) {
    CloseStart();
    return Say(LanguageHelper::Text("match_tip_Unopen"));
  }
  // The wheel that was looked at last is kept as long as the server still lists it; otherwise the
  // first one is taken.
  if (!Config()) turnType_ = wheels[0].turnconfig().turntype();
  // A second call while the panel is open stops here, or the listeners, the camera move and the
  // back entry would be set up twice.
  if (std::exchange(isOpen_, true)) return;
  object->SetActive(true);
  Run::Get<OpenThings>().Add(*object, {.onBack = [this] { GoBack(); }, .isPlace = true});
  // What is put into subscriptions_ from here on lasts until OnDisable ends it, so edit mode and
  // the blocked clicks need no undoing of their own.
  subscriptions_ += Run::Get<TheUI>().EditModeShow();
  subscriptions_ += Run::Get<PlayerControlsMouse>().clicksBlocked.Take();
  Listen<PushUpdateResourceWheelUI>([this] { RefreshUi(); });
  Listen<PlayerDataChangeEvent>([this] { InitButtonInfo(); });
  GameManager::BubbleModule().DisableAllBuildingBubbleObject();
  if (BlurUI* blur = BlurUI::Get()) blur->OpenTurntableBlur();
  Wheel()->OpenCam();
  Wheel()->CreateRewardList(turnType_);
  Wheel()->OpenTurntable();
  look->SetCurrentState("Resting");
  ShowWon(0);
  RefreshUi();
}

// Only switches the object off. The putting back is left to OnDisable, so that it happens on the
// other ways out as well.
void ResourceWheelUI::CloseStart() { object->SetActive(false); }

// Who leaves while it spins would meet the prizes on the island, in the way of the next tap.
void ResourceWheelUI::GoBack() { Wheels().isPlayed ? SkipButtonOnClik() : CloseStart(); }

// However the window closes, the island is put back as it was, and nothing goes on. What a draw has brought
// is still shown.
void ResourceWheelUI::OnDisable() {
  // ShowStart also calls CloseStart when it can't open; nothing was taken then, and nothing must
  // be given back.
  if (!std::exchange(isOpen_, false)) return;
  subscriptions_.End();
  draw_.Stop();
  // Left in the middle of a draw: FinishDraw won't come any more, so the prizes are handed over to
  // be shown later. Resetting isPlayed also lets the next opening fill its buttons.
  if (std::exchange(Wheels().isPlayed, false)) Wheels().ShowPrizesWhenIdle();
  if (BlurUI* blur = BlurUI::Get()) blur->CloseTurntableBlur();
  GameManager::BubbleModule().RecoverAllBuildingBubbleObject();
  if (!Wheel()) return;
  Wheel()->CloseTurntable();
  Wheel()->CloseCam();
}

// --- What it shows ---

void ResourceWheelUI::RefreshUi() {
  const ws::TurnConfig* wheel = Config();
  // The push that calls this may have taken the wheel off the list; there is nothing left to show
  // then.
  if (!wheel) return CloseStart();
  sliderAndChest->InitData(turnType_);
  refershTimeText->Until(wheel->endtime(), [this] { CloseStart(); });
  toggleButton->object->SetActive(Wheels().TurntableInfos.turnlist_size() > 1);
  InitButtonInfo();
}

// A draw is paid in one way only: free spins, else tickets, else currency, and each must cover the
// whole count. With 2 free spins, 3 tickets and 5 strokes, the single button is free, while the
// other shows the price in currency, since neither 2 nor 3 reaches 5. SendTurnDraw tries them in
// the same order, so the two must be changed together.
void ResourceWheelUI::InitButtonInfo() {
  const ws::TurnConfig* wheel = Config();
  if (!wheel || Wheels().isPlayed) return;  // tickets that are won are counted when the wheel stands
  const int tickets = Count(wheel->turnticketid()), free = Wheels().GetFreeCount(turnType_);
  const int strokes = wheel->multiplestrokes();
  Run::Get<ResourceAnimController>().LandAt(wheel->turnticketid(), *luckyDrawCouponImage->object);
  luckyDrawCouponImage->sprite = ItemArt::GetItemSprite(wheel->turnticketid());
  luckyDrawCouponText->Set(std::to_string(tickets));

  const auto show = [&](Button& button, Image& icon, Text& text, const ws::CommonItemInfo& price, int count) {
    const bool byTicket = tickets >= count, isFree = free >= count;
    GemQuestion::SetPrice(button,
                          isFree     ? ItemConf()
                          : byTicket ? ItemConf{wheel->turnticketid(), count}
                                     : ItemConf{price.itemid(), price.itemcnt()},
                          ItemArt::GetItemSprite(wheel->turnticketid()),
                          [count] { return LanguageHelper::Format("wheel_spins", count); });
    icon.object->SetActive(!isFree);
    icon.sprite = ItemArt::GetItemSprite(byTicket ? wheel->turnticketid() : price.itemid());
    text.Set(isFree     ? LanguageHelper::Text("free")
             : byTicket ? Phrase(std::to_string(count))
                        : Phrase(std::to_string(price.itemcnt())));
    // Only a price in currency can turn red; free spins and tickets have already been found
    // sufficient.
    text.color = isFree || byTicket || Count(price.itemid()) >= price.itemcnt() ? kAffordable : kTooDear;
  };
  show(*onePrizeButton, *onePrizeCostImage, *onePrizeButtonText, wheel->oneneed(), 1);
  show(*fivePrizeButton, *fivePrizeCostImage, *fivePrizeButtonText, wheel->fiveneed(), strokes);
  onePrizeTimes->Set(LanguageHelper::Format("wheel_spins", 1));
  fivePrizeTimes->Set(LanguageHelper::Format("wheel_spins", strokes));
}

void ResourceWheelUI::ToggleButton() {
  const auto& wheels = Wheels().TurntableInfos.turnlist();
  for (int place = 0; place < wheels.size(); ++place) {
    if (wheels[place].turnconfig().turntype() != turnType_) continue;
    // The last wheel is followed by the first: of three, place 2 gives (2 + 1) % 3 = 0. The break
    // matters, because turnType_ has just changed and the next round of the loop would match it
    // and move on again.
    turnType_ = wheels[(place + 1) % wheels.size()].turnconfig().turntype();
    break;
  }
  Wheel()->CreateRewardList(turnType_);
  RefreshUi();
}

// --- Spinning ---

void ResourceWheelUI::PrizeButtonOnClick(bool isSeveral) {
  const ws::TurnConfig* wheel = Config();
  if (!wheel || Wheels().isPlayed) return;
  const int count = isSeveral ? wheel->multiplestrokes() : 1;
  // Asked before anything is paid. A row of spins is refused as a whole when fewer are left, not
  // shortened.
  if (Wheels().GetRemainCount(turnType_) < count)
    return Say(isSeveral ? LanguageHelper::Format("There_times_left_draw", count)
                         : LanguageHelper::Text("The_number_draws_limit"));
  SendTurnDraw(count, (isSeveral ? wheel->fiveneed() : wheel->oneneed()).itemcnt());
}

void ResourceWheelUI::SendTurnDraw(int count, int price) {
  const ws::TurnConfig* wheel = Config();
  const int currency = wheel->oneneed().itemid(), ticket = wheel->turnticketid();
  NewPlayerData& player = GameManager::PlayerData();
  // The currency is touched only when the tickets don't suffice. If neither does, nothing has been
  // sent, and the shop is opened for what is lacking: a price of 300 with 120 in hand asks for
  // 180.
  if (Wheels().GetFreeCount(turnType_) >= count)
    Wheels().ReduceFreeCount(turnType_, count);
  else if (!player.SubItem(ticket, count) && !player.SubItem(currency, price))
    return JumpStoreDialog::ShowDialog(currency == kCoinKey ? ShopItemType::Gold : ShopItemType::Gem,
                                       price - Count(currency));
  // Before isPlayed is set, because InitButtonInfo listens to this event and would pass over it
  // afterwards, leaving the old balance on the buttons.
  Publish(PlayerDataChangeEvent());
  Wheels().isPlayed = true;
  Wheels().SendTurnDrawReq(turnType_, count);
  // Counted here without waiting for the answer. The chests read the total, so UpdateData has to
  // come after it.
  Wheels().AddTotalCountCount(turnType_, count);
  Wheels().ReduceRemainCount(turnType_, count);
  sliderAndChest->UpdateData();
  look->SetCurrentState("Spinning");
  Wheel()->PlayLightAnima(LightAnimType::SpinBoat_Glow_VFX2);
  // An earlier PlayDraw may still be waiting for its late answer; it must not set the disc while
  // the new draw is turning it.
  draw_.Stop();
  Forget(PlayDraw(count, draw_.Token()));
}

void ResourceWheelUI::Rest() {
  // First, since InitButtonInfo returns at once while isPlayed is true.
  Wheels().isPlayed = false;
  look->SetCurrentState("Resting");
  InitButtonInfo();
}

Task<> ResourceWheelUI::PlayDraw(int count, std::stop_token stop) {
  const Hold prizes = Run::Get<ResourceAnimController>().yetToFly.Take();  // a new level would tell of them
  for (int spin = 0; spin < count; ++spin) {
    Wheel()->PlayBoatAnima(BoatAnimType::Stand);
    co_await Wheel()->Turn(kWindUpDegrees, kWindUpSeconds, Ease::InQuad).End(stop);
    double waited = 0;
    // Goes round at least once, even if the answer is already there, as it is for the later spins
    // of a row. Without an answer it gives up after five rounds: 5 * 0.4 seconds reach the
    // patience of 2. Only whole rounds are turned, so the wait doesn't shift the disc.
    do {
      co_await Wheel()->Turn(360, kRoundSeconds, Ease::Linear).End(stop);
    } while (IsDrawUnderway() && (waited += kRoundSeconds) < kPatience);
    if (Wheels().RewardItems.empty()) {
      // An answer that comes later is shown then, and the wheel doesn't go on pointing at another prize.
      Rest();
      Say(LanguageHelper::Text("reconnect"));
      // Rest has freed the buttons, so ToggleButton may lay out another wheel during the wait. The
      // slot belongs to the wheel that was drawn, and is set only if that one is still shown.
      const int drawn = turnType_;
      co_await WaitUntil([] { return !IsDrawUnderway(); }, stop);
      if (!Wheels().RewardItems.empty() && turnType_ == drawn)
        Wheel()->StopAt(Wheels().RewardItems.back().rewardlevel());
      co_return;
    }
    // Guards the index below and the one in ShowWon. What did arrive is still shown, as the break
    // leads to FinishDraw.
    if (std::ssize(Wheels().RewardItems) < count) {
      LogError("转盘转圈动画数据异常");
      break;
    }
    look->SetCurrentState("Skippable");
    co_await Wheel()->LandOn(Wheels().RewardItems[size_t(spin)].rewardlevel(), kLandingSeconds).End(stop);
    Wheel()->Celebrate();
    co_await Delay(kBeforeSparkles, stop);
    winEffect->Burst();
    co_await Delay(kBeforePrize, stop);
    // A single prize needs no row of its own and goes straight to the final dialog.
    if (count == 1) break;
    ShowWon(size_t(spin) + 1);
    co_await Delay(spin + 1 < count ? kBeforeNextSpin : kBeforeRewards, stop);
  }
  FinishDraw();
}

// The common end of a draw that was watched and one that was skipped. The row of won prizes is
// emptied before the dialog shows them all.
void ResourceWheelUI::FinishDraw() {
  Rest();
  ShowWon(0);
  Wheels().ShowPrizeDrawRewardDialog();
}

void ResourceWheelUI::SkipButtonOnClik() {
  // Until the answer is there, no slot is known to stop at, so the tap does nothing.
  if (!Wheels().isPlayed || Wheels().RewardItems.empty()) return;
  // Before StopAt, or the running task would turn the disc away again and finish the draw a second
  // time.
  draw_.Stop();
  Wheel()->StopAt(Wheels().RewardItems.back().rewardlevel());
  Wheel()->Celebrate();
  FinishDraw();
}

// Shows the first so many prizes of the draw and animates the newest; 0 empties the row. The count
// must not exceed the size of RewardItems, which is indexed without a check.
void ResourceWheelUI::ShowWon(size_t count) {
  std::vector<ItemConf> won;
  for (size_t spin = 0; spin < count; ++spin) {
    const auto& items = Wheels().RewardItems[spin].iteminfo();
    if (!items.empty()) won.push_back({items[0].itemid(), items[0].itemcnt()});
  }
  fiveDrawRewardList.Show(std::move(won),
                          [](FiveDrawRewardItem& cell, ItemConf item) { cell.SetInfo(item); });
  if (FiveDrawRewardItem* last = fiveDrawRewardList[int(count) - 1]) last->Show();
}

// --- The odds ---

void ProbabilityDialog::ShowStart() {
  rows.Show(Wheels().GetTurnTableReward(dialogContext.turnTableId), &ws::TurnRwd::rewardtemplateid,
            [](ItemInfoSlot& row, const ws::TurnRwd& prize) {
              constexpr float kUsual = 84;
              if (prize.rewardlist().empty()) return;
              const int id = prize.rewardlist(0).itemid();
              // The odds come in tenths: 125 becomes 12.5. The cast keeps the fraction that a
              // division of whole numbers would drop.
              row.SetItemInfo({id, prize.rewardlist(0).itemcnt()}, double(prize.probability()) / 10);
              row.itemIcon->sprite = ResourceWheelModule::GetTurntableIconById(id);
              row.itemIcon->GetBox().SetSize(Vec2(ResourceWheelModule::GetSizeById(id, kUsual)));
            });
}

}  // namespace game
