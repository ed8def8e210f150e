/*
 * Shows the player's raccoons and the props that guard their crops, and lets the player act on
 * both. The window hands each raccoon row only an id; the row looks up the current record in
 * CropThieves() when it draws, and draws again when an event names that id. Running thefts are
 * drawn through CountDownCenter, which calls back with the seconds left. Prop rows are filled from
 * the buff list and refreshed when the player's data change. A separate dialog settles what a busy
 * or finished raccoon does before it is sent to another plot.
 */
#include "game/social/cropsteal/StealNpcListDialog.h"

#include "game/base/kits/TimeKit.h"
#include "game/config/ConfigModule.h"
#include "game/config/language/LanguageHelper.h"
#include "game/config/records/ActivityConfig.h"
#include "game/config/records/ItemConfig.h"
#include "game/events/BuffModule.h"
#include "game/player/NewPlayerData.h"
#include "game/player/PlayerDataChangeEvent.h"
#include "game/player/Prices.h"
#include "game/player/catalogue/ItemArt.h"
#include "game/player/catalogue/ItemInfo.h"
#include "game/scene/world/Plant.h"
#include "game/scene/world/Soil.h"
#include "game/shell/GameManager.h"
#include "game/shell/time/CountDownCenter.h"
#include "game/shell/time/DateUtil.h"
#include "game/social/CropStealingModule.h"
#include "game/social/PropItemModule.h"
#include "game/social/SocialViews.h"
#include "game/social/StealInfoDialog.h"
#include "game/social/VisitHomeModule.h"
#include "game/social/cropsteal/CropStealDefenseFrame.h"
#include "game/social/cropsteal/CropStealingNpc.h"
#include "game/social/friends/FriendDialog.h"
#include "game/ui/Const.h"
#include "game/ui/UIModule.h"
#include "game/ui/tips/EventTipMessage.h"

namespace game {

WIDGET(StealNpcItem)
WIDGET(StealDefensePropItem)
VIEW(StealNpcListDialog, UI::Dialog)
VIEW(IdleTipDialog, UI::Dialog)
VIEW(NpcCropStealingTipDialog, UI::Dialog)

namespace {

using enum CropStealingState;

// A theft whose end has passed gives 0 rather than a negative count, and the difference is cut to
// at most DateUtil::OneDateTime before it is narrowed to int.
int SecondsLeft(const ws::NpcStealData& theft) {
  return int(std::clamp<int64_t>(theft.endtime() - DateUtil::NewDate(), 0, DateUtil::OneDateTime));
}

// Runs up to 1 at the end: with 150 of 600 seconds left it is 1 - 150/600 = 0.75. The floor of 1
// keeps an item without a steal time from causing a division by zero.
float PartDone(const ws::NpcStealData& theft, int left) {
  return 1 - float(left) / float(std::max(1, ItemInfo::GetItemStealTime(theft.itemid())));
}

}  // namespace

// --- A raccoon ---

void StealNpcItem::Awake() {
  idleBtn->onClick.Add([this] { OnClickIdle(); });
  stealBtn->onClick.Add([this] { OnClickSteal(); });
  collectBtn->isHarmless = true;
  collectBtn->onClick.Add([this] { CropStealingModule::RequestNpcStealReward(npcId_); });
  collectBtn->busyWhile = CropStealingModule::IsAsking;
  // Both events carry a raccoon's id and reach all rows; a row redraws only for its own. npcId_ is
  // read when the event comes, so the filter follows the row if it is given another raccoon.
  const auto refresh = [this](int npcId) {
    if (npcId == npcId_) UpdateUI(npcId);
  };
  subscriptions_ += CropThieves().RefreshBuildBubbleShowEvent.Subscribe(refresh);
  subscriptions_ += CropThieves().RefreshCropStealingCutDownEvent.Subscribe(refresh);
}

// Draws the row from the raccoon's current record, for the first fill of the list as well as for
// the events. Without a record the row keeps its old look, yet already answers to the new id.
void StealNpcItem::UpdateUI(int npcId) {
  npcId_ = npcId;
  const ws::NpcStealData* theft = CropThieves().GetNpcStealDataWithSelfById(npcId);
  if (!theft) return;
  const CropStealingState state = CropStealingModule::GetNpcStealDataWithNpcForNpc(*theft);
  const std::string victim = NicknameOf(theft->touser());
  Phrase name = LanguageHelper::Format("TheftNo", npcId), what;
  // Only a finished theft gets a description. While the raccoon is idle or at work, its state is
  // added to the name in colour and the description is emptied.
  if (state == Success)
    what = LanguageHelper::Format("TheftNoSuccessDesc", victim, ItemInfo::GetNameByUnitId(theft->itemid()));
  else if (state == Failure)
    what = LanguageHelper::Format("TheftNoFailDesc", victim);
  else
    name += " " + Phrase::Colored(Const::NpcStealColor,
                                  LanguageHelper::Text(state == Idle ? "NpcStealIdle" : "NpcStealing"));
  // The look is found by the state's number plus one: -1 gives Idle, 0 Stealing, 1 Success and 2
  // Failure. The names must keep that order; a number beyond either end takes the nearest look.
  constexpr std::string_view kLooks[] = {"Idle", "Stealing", "Success", "Failure"};
  look->SetCurrentState(kLooks[std::clamp(int(state) + 1, 0, 3)]);
  npcNameText->Set(std::move(name));
  descText->Set(std::move(what));
  if (state != Idle) cropIcon->sprite = ItemArt::GetItemSprite(theft->itemid());
  cropIcon->grey = state == Failure;  // it stayed where it grew
  // Comforting and collecting differ in the label alone: the button sends the same request for
  // both.
  collectBtn->text = LanguageHelper::Text(state == Failure ? "steal_comfort" : "reward_collect");
  if (state == Stealing) CountDown(*theft);
}

// The listener keeps its own copy of the theft, since it goes on running after this call has
// returned. The raccoon's id in the key keeps the countdowns of several rows apart.
void StealNpcItem::CountDown(const ws::NpcStealData& theft) {
  const auto show = [this, theft](int left) {
    stealSlider->Set(PartDone(theft, left));
    stealSliderText->Set(DateUtil::Duration(left));
  };
  CountDownCenter::StartCountdownWithMonoListener(
      SecondsLeft(theft), fmt::format("StealNpcItemStealing{}", theft.npcid()), this, show);
}

void StealNpcItem::OnClickIdle() {
  GameManager::UIModule().CloseAllUIDialogAndFrame();
  FriendDialog::ShowDialog(FriendPageType::CurrentFriend, true);
  Toast("steal_how");
}

// The record is looked up at the click, as the theft may have changed since the row was drawn. A
// copy is passed on, so that what follows doesn't depend on the module's own entry.
void StealNpcItem::OnClickSteal() {
  const ws::NpcStealData* theft = CropThieves().GetNpcStealDataWithSelfById(npcId_);
  if (theft) CropThieves().OnClickVisitOrVisitNoTimeBtn(ws::NpcStealData(*theft));
}

// --- A prop ---

void StealDefensePropItem::InitUiInfo(const BuffList* prop) {
  // A null prop is the row for what is still to come. The buttons are wired with Set, not Add,
  // because a refresh may fill the same row again and must not stack handlers. They are wired
  // before the early return, so that the place button of a null row can still answer with a toast.
  buffList_ = prop;
  placeBtn->onClick.Set([this] { OnClickStealDefensePropItem(); });
  infoBtn->onClick.Set([this] { OnClickInfo(); });
  if (!prop) {
    look->SetCurrentState("ComingSoon");
    return;
  }
  // One in stock is enough for Held; with none the row reads x0 and takes the Priced look. The
  // cost is filled in for both.
  const int held = GameManager::PlayerData().GetItemNum(prop->buffId);
  look->SetCurrentState(held > 0 ? "Held" : "Priced");
  nameString->Set(ItemInfo::GetNameByUnitId(prop->buffId));
  iconImager->sprite = ItemArt::GetItemSprite(prop->buffId);
  marginText->Set(fmt::format("x{}", held));
  costItems.Show(Prices::GetPropItemCost(prop->buffId),
                 [](NeedItem& cell, ItemConf cost) { cell.SetData(cost); });
}

void StealDefensePropItem::OnClickStealDefensePropItem() {
  if (!buffList_) return Toast("coming_soon");
  // Taken before the dialogs close, since that may end this row. The reference is to the buff
  // entry itself, not to the row's member.
  const BuffList& prop = *buffList_;
  GameManager::UIModule().CloseAllUIDialogAndFrame();
  Soil* plot = PropItemModule::IsPropItemBuildVerifySoil();
  // If the module names no plot, the first soil serves. If there are no soils at all, plot stays
  // null and goes to the popup as such.
  if (!plot && !Soil::GetSoils().empty()) plot = Soil::GetSoils().front();
  CropStealDefenseFrame::ShowPopup(plot, prop);
}

void StealDefensePropItem::OnClickInfo() {
  if (!buffList_) return;
  const ItemInfo::Texts texts = ItemInfo::GetItemInfoByUnitId(buffList_->buffId);
  StealInfoDialog::ShowDialog({texts.title, texts.description, LanguageHelper::Text("confirm")});
}

// --- The window ---

void StealNpcListDialog::ShowStart() {
  // Shows exactly one of the two panels. Only queueTab is listened to: switching it on brings the
  // raccoons, switching it off the props. The direct call below sets the panels at the start,
  // without waiting for a change.
  const auto choose = [this](bool isQueue) {
    stealingQueuePanel->SetActive(isQueue);
    stealDefensePanel->SetActive(!isQueue);
  };
  queueTab->onChanged.Add([choose](bool isOn) { choose(isOn); });
  choose(true);
  infoBtn->onClick.Add([] {
    StealInfoDialog::ShowDialog({LanguageHelper::Text("StealInfoTitle"),
                                 LanguageHelper::Text("StealInfoDesc"), LanguageHelper::Text("confirm")});
  });
  subscriptions_ += CropThieves().RefreshBuildBubbleShowEvent.Subscribe([this](int) { Refresh(); });

  constexpr size_t kFew = 2;
  std::vector<int> raccoons;
  for (const ws::NpcStealDataWithSelf& own : CropThieves().SelfNpcStealDataWithList())
    raccoons.push_back(own.selfnpcstealdata().npcid());
  // Must come before Show(), which moves the ids away and would leave nothing to count. Two
  // raccoons still leave the explanation visible, a third hides it.
  about->SetActive(raccoons.size() <= kFew);
  stealNpcList.Show(std::move(raccoons), [](StealNpcItem& row, int npcId) { row.UpdateUI(npcId); });
  std::vector<const BuffList*> props = BuffModule::GetPropItemBuffList();
  // The closing null becomes the coming-soon row; its key in the list is 0.
  props.push_back(nullptr);
  stealDefenseProps.Show(
      std::move(props), [](const BuffList* prop) { return prop ? prop->buffId : 0; },
      [](StealDefensePropItem& row, const BuffList* prop) { row.InitUiInfo(prop); });
  // The number held comes from the player's data, so a change there redraws the prop rows.
  Listen<PlayerDataChangeEvent>([this] { stealDefenseProps->Refresh(); });
  Refresh();
}

// Draws only the two counters; the raccoon rows follow their own events. With 2 of 5 raccoons idle
// the first reads 2/5, and the second sets the thefts that remain against the configured daily
// number.
void StealNpcListDialog::Refresh() {
  const int daily = GameManager::ConfigModule().newConfigTable.activityConfigData->npcStealData.dailyCount;
  const auto ofAll = [](size_t part, size_t all) { return fmt::format("{}/{}", part, all); };
  idleCountText->Set(
      LanguageHelper::Format("IdleThief", ofAll(CropThieves().GetAllStateNpcStealDataWithSelf({Idle}).size(),
                                                CropThieves().SelfNpcStealDataWithList().size())));
  stealLimitText->Set(LanguageHelper::Format("DailyStealinglimit",
                                             ofAll(size_t(CropThieves().StealRemainCount()), size_t(daily))));
}

void IdleTipDialog::ShowStart() {
  sure->onClick.Add([this] {
    StealNpcListDialog::ShowDialog();
    Close();
  });
}

// --- A busy one ---

bool NpcCropStealingTipDialog::IsShowTime() const {
  // The end itself counts as over: with endtime equal to the current time this is false.
  return dialogContext.StealData.endtime() > DateUtil::NewDate();
}

void NpcCropStealingTipDialog::ShowStart() {
  // The id in the event is ignored: the dialog redraws from its own context, whose end time
  // decides between Busy and Done.
  subscriptions_ += CropThieves().RefreshCropStealingCutDownEvent.Subscribe([this](int) { Refresh(); });
  sureBtn->onClick.Add([this] { OnClickSureBtn(); });
  cancelBtn->onClick.Add([this] { OnClickCancelBtn(); });
  Refresh();
}

void NpcCropStealingTipDialog::Refresh() {
  const ws::NpcStealData& theft = dialogContext.StealData;
  look->SetCurrentState(IsShowTime() ? "Busy" : "Done");
  tipLabel->Set(LanguageHelper::Format(IsShowTime() ? "cropStealing_tip_label02" : "cropStealing_tip_label",
                                       NicknameOf(theft.touser()),
                                       ItemInfo::GetNameByUnitId(theft.itemid())));
  iconImage->sprite = ItemArt::GetItemSprite(theft.itemid());
  finishNumberLabel->Set("x1");
  if (!IsShowTime()) return;
  CountDownCenter::StartCountdownWithMonoListener(
      SecondsLeft(theft), "NpcCropStealingTipDialog", this, [this](int left) {
        cutDownTimeLabel->Set(TimeKit::TimeFormatInHrsMinSec(left));
        cutDownSlider->Set(PartDone(dialogContext.StealData, left));
      });
}

void NpcCropStealingTipDialog::OnClickSureBtn() {
  // Ids and plot are captured by value, since the errand may run after the dialog has closed. The
  // visited person is read only when it runs.
  const auto dispatch = [npcId = dialogContext.StealData.npcid(), itemId = dialogContext.ItemId,
                         plot = dialogContext.TargetId] {
    // Looked up at the moment of sending: if nothing is on the plot by then, the raccoon isn't
    // sent.
    const ws::UserProductInfo* product = CropThieves().GetVisitProductInfo(plot);
    if (!product || product->productinfo().empty()) return;
    CropStealingModule::RequestDispatchNpcSteal(
        npcId, itemId, plot, UserNumber(GameManager::VisitHomeModule().visitPersonInfo.userid()),
        product->productinfo(0).productid());
  };
  // A raccoon that is still at work has nothing to hand over, and has to be called back first.
  IsShowTime() ? CropStealingModule::RequestNpcStealRecall(dialogContext.StealData.npcid())
               : CropStealingModule::RequestNpcStealReward(dialogContext.StealData.npcid());
  // Its figure on the visited island, found by the product of the old theft. A busy raccoon is
  // sent on right after the recall, and so is a finished one that has no figure here. For a
  // finished one with a figure the errand waits until that figure is destroyed.
  CropStealingNpc* thief =
      CropThieves().GetVisitOtherCropStealingNpcObject(dialogContext.StealData.productid());
  if (IsShowTime() || !thief)
    dispatch();
  else
    thief->SetDestroyEvent(dispatch);
  Close();
}

void NpcCropStealingTipDialog::OnClickCancelBtn() {
  if (!IsShowTime()) CropStealingModule::RequestNpcStealRecall(dialogContext.StealData.npcid());
  Close();
}

}  // namespace game
