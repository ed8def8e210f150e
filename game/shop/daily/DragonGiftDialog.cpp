/*
 * Runs a track of steps that are taken in order, some free and some tied to goods. A tap on the
 * next claimable step reaches Take, which adds its rewards to the player, sends the claim and
 * marks the step claimed locally. Update waits until no claim is under way and then, going by the
 * step the track now offers, takes that one too, shows what was gathered, or closes the dialog.
 * taken_ carries the gathered rewards from one claim to the next, so a single tap can run through
 * several free steps.
 */
#include "game/shop/daily/DragonGiftDialog.h"

#include "game/config/language/LanguageHelper.h"
#include "game/config/records/ConfigRows.h"
#include "game/config/records/PaymentConfig.h"
#include "game/events/ProgDataModule.h"
#include "game/items/CloverChestAnimDialog.h"
#include "game/items/CostButton.h"
#include "game/net/Underway.h"
#include "game/player/NewPlayerData.h"
#include "game/player/Prices.h"
#include "game/player/ResourcesAddEvent.h"
#include "game/player/catalogue/ItemArt.h"
#include "game/player/level/UnlockControlModule.h"
#include "game/rules/MergeItem.h"
#include "game/shell/GameManager.h"
#include "game/shell/time/DateUtil.h"
#include "game/shop/RechargeStoreModule.h"
#include "game/ui/tips/EventTipMessage.h"

namespace game {

VIEW(DragonGiftItem, View)
VIEW(DragonGiftDialog, UI::Dialog)

namespace {

constexpr ProgKey kTrack = ProgKey::dragon;
constexpr std::string_view kClaim = "activity.prog.claim";

const ProgDataItem& Track() { return GameManager::ProgDataModule().GetProgDataItem(kTrack); }

// The tap that takes the next step also takes this one: all from there to here are free.
bool ComesAlong(int prog) {
  const ProgDataModule& tracks = GameManager::ProgDataModule();
  const DragonGiftDetail* detail = tracks.GetDragonGiftDetail(kTrack);
  const int next = tracks.CanGetIndex(kTrack);
  // With next at 2 and goods on step 4 only, step 3 comes along, but 4 and 5 don't, since the
  // range up to them contains step 4. The next step itself doesn't count, and nothing does while
  // CanGetIndex gives 0.
  return detail && next > 0 && next < prog &&
         std::ranges::none_of(detail->rewardConfig, [=](const DragonGiftRewardConfig& step) {
           return step.prog >= next && step.prog <= prog && step.goodsId > 0;
         });
}

}  // namespace

void DragonGiftItem::Awake() {
  for (Button* button : {card.Get(), draw.Get()}) button->onClick.Add([this] { OnClickDraw(); });
  // The key is shared by all steps, so a claim for one makes the others busy too.
  draw->busyWhile = [] { return Underway::Has(kClaim); };
}

namespace {

// As the server has worked it out for the day.
std::vector<ItemConf> RewardsOf(const DragonGiftRewardConfig& step) {
  // The configured list stands in when the track has no stage of that number.
  const ProgDataItem::Stage* stage = FindRow(Track().stageInfo, &ProgDataItem::Stage::prog, step.prog);
  return stage ? stage->rewards : step.rewardList;
}

}  // namespace

void DragonGiftItem::SetData(const DragonGiftRewardConfig& step) {
  step_ = step;
  // With goods, price and contents come from the same SKU row. Otherwise sold is null, and the
  // step is labelled free and shows the rewards of the track.
  const SkuConfData* sold = step.goodsId > 0 ? Prices::GetSkuConfById(step.goodsId) : nullptr;
  draw->text = sold ? RechargeStoreModule::GetSkuPrice(sold->sku) : LanguageHelper::Text("free");
  // Only the first reward is pictured. An empty list leaves icon and count untouched.
  if (const auto rewards = sold ? sold->itemList : RewardsOf(step); !rewards.empty()) {
    icon->sprite = ItemArt::GetItemSprite(rewards.front().id);
    count->Set(fmt::format("x{}", rewards.front().num));
  }
  const bool isClaimed = Track().StateOf(step.prog) == ProgState::Claimed,
             isNext = GameManager::ProgDataModule().IsCanGet(kTrack, step.prog);
  // Claimed is tested first, so a step that Take has marked shows as taken even if the track still
  // names it as the next.
  look->SetCurrentState(isClaimed               ? "Claimed"
                        : isNext                ? "Ready"
                        : ComesAlong(step.prog) ? "Included"
                                                : "Waiting");
}

void DragonGiftItem::OnClickDraw() const {
  const ProgState state = Track().StateOf(step_.prog);
  const bool isNext = GameManager::ProgDataModule().IsCanGet(kTrack, step_.prog);
  // A step already taken, or any step while a claim is out, ignores the tap without a toast.
  if (state == ProgState::Claimed || Underway::Has(kClaim)) return;
  if (isNext && state == ProgState::Claimable) {
    // Handed over as a copy: if taking the step redraws the row, SetData overwrites step_ while
    // Take is still at work.
    object->GetInParent<DragonGiftDialog>()->Take(DragonGiftRewardConfig(step_));
  } else if (isNext && step_.goodsId > 0) {
    SayThereIsNoStore();
  } else {
    Toast("PleasePurchasePackage");
  }
}

bool DragonGiftDialog::IsRunning() {
  return GameManager::UnlockControlModule().IfModuleUnlocked(UnlockModuleType::DragonGift) &&
         DateUtil::NewDate() < Track().endTime && GameManager::ProgDataModule().GetDragonGiftDetail(kTrack);
}

void DragonGiftDialog::ShowDialog() {
  if (IsRunning()) UI::Show<DragonGiftDialog>();
}

void DragonGiftDialog::ShowStart() {
  ProgDataModule& tracks = GameManager::ProgDataModule();
  UpdateDragonGiftItems();
  // Steps count from 1 and list positions from 0, so step 3 is at position 2. With nothing to get,
  // the list isn't scrolled.
  if (const int next = tracks.CanGetIndex(kTrack); next > 0) steps->ScrollTo(next - 1);
  subscriptions_ += tracks.OnProgChange.Subscribe([this] { UpdateDragonGiftItems(); });
  if (IsRunning()) timeLeft->Until(Track().endTime, [this] { Close(); });
}

void DragonGiftDialog::Take(const DragonGiftRewardConfig& step) {
  // Update compares this with the next step to tell progress from a refusal.
  claimedStep_ = step.prog;
  const std::vector<ItemConf> rewards = RewardsOf(step);
  taken_.insert(taken_.end(), rewards.begin(), rewards.end());
  taken_ = MergeItem(taken_);
  // Granted without waiting for the answer, and without animation, because ShowTaken presents
  // everything together later.
  GameManager::PlayerData().AddPlayerResources({.itemList = rewards, .isAnim = false});
  ProgDataModule& tracks = GameManager::ProgDataModule();
  tracks.SendProgClaimReq(claimedStep_, Track().sid, kTrack);
  tracks.SetProgClaim(claimedStep_, Track().sid, kTrack);
}

// Only the server's answer opens the next step.
void DragonGiftDialog::Update() {
  // Rewards in taken_ mean that a run begun by a tap is still going. Without them the dialog takes
  // no step by itself.
  if (taken_.empty() || Underway::Has(kClaim)) return;
  const ProgDataModule& tracks = GameManager::ProgDataModule();
  const DragonGiftDetail* detail = tracks.GetDragonGiftDetail(kTrack);
  const DragonGiftRewardConfig* next =
      detail ? FindRow(detail->rewardConfig, &DragonGiftRewardConfig::prog, tracks.CanGetIndex(kTrack))
             : nullptr;
  // Say step 2 is tapped, 3 is free and 4 is for sale. Once the claim for 2 is answered, 3 is
  // taken; after that 4 is next but not claimable, so the rewards of 2 and 3 are shown. If 2 is
  // still offered as claimable after its own claim, it equals claimedStep_ and the run ends
  // instead of sending the same claim again and again.
  if (!next)
    Close();  // there is nothing left to do in it
  else if (Track().StateOf(next->prog) != ProgState::Claimable)
    ShowTaken();
  else if (next->prog != claimedStep_)
    Take(*next);
  else
    taken_.clear();  // refused: the player may try again
}

void DragonGiftDialog::ShowTaken() {
  if (taken_.empty()) return;
  // The exchange empties taken_ as the list is handed over, so Update and CloseStart can't show
  // the same rewards twice.
  CloverChestAnimDialog::ShowDialog({.rewardList = std::exchange(taken_, {}), .isBoxEnabled = false});
}

void DragonGiftDialog::UpdateDragonGiftItems() {
  const DragonGiftDetail* detail = GameManager::ProgDataModule().GetDragonGiftDetail(kTrack);
  if (!detail) return;
  steps.Show(detail->rewardConfig, &DragonGiftRewardConfig::prog,
             [](DragonGiftItem& item, const DragonGiftRewardConfig& step) { item.SetData(step); });
}

}  // namespace game
