/*
 * Shows the state of the season pass in other places and leads from there into it. The views keep
 * no state of the pass themselves but read it from GoldenPass(): the home button in every frame,
 * the two buff views at their start and again on each RefreshGoldenPassBuffShowEvent.
 */
#include "game/events/pass/PassEntrances.h"

#include "game/config/language/LanguageHelper.h"
#include "game/events/GoldenPassModule.h"
#include "game/events/pass/GoldenPassDialog.h"
#include "game/player/bars/ResourceAnimController.h"
#include "game/player/catalogue/ItemInfo.h"
#include "game/rules/ItemIds.h"
#include "game/rules/Pace.h"
#include "game/scene/hud/HomeButton.h"
#include "game/ui/bubbles/CommonBaseBubble.h"
#include "game/ui/bubbles/CommonInfoBubble.h"

namespace game {

VIEW(GoldPassBuffShowBtn, View)
VIEW(BpGuideTipBar, View)

namespace {

// A buff that isn't listed gets the text about crops. That includes any number that a view's plain
// int field may hold, since it is cast without a check.
std::string_view LabelOf(BuffType buff) {
  switch (buff) {
    case BuffType::TradingpostRewardUp:
      return "bp_buff_more_coins";
    case BuffType::StashCapacityUp:
      return "bp_buff_more_space";
    case BuffType::HarborSpeedUp:
      return "bp_buff_faster_ship";
    case BuffType::FriendSendGiftCount:
      return "bp_buff_go_FriendSendGiftCount";
    case BuffType::ProductSlotCount:
      return "bp_buff_go_ProductSlotCount";
    case BuffType::OrderHelpCount:
      return "bp_buff_go_OrderHelpCount";
    default:
      return "bp_buff_faster_crops";
  }
}

}  // namespace

void GoldenPassHomeBtn::Start() { Run::Get<ResourceAnimController>().LandAt(kGoldenPassKey, *object); }

void GoldenPassHomeBtn::Update() {
  // Polled, so the skin follows the count without an event.
  object->Get<HomeButton>()->button->skin = GoldenPass().UnclaimedAwardCount > 0 ? "round/gold" : "round";
}

void GoldPassBuffShowBtn::Start() {
  label->Set(LanguageHelper::Text(LabelOf(BuffType(buffType))));
  button->onClick.Add([this] { OnClickBuffBtn(); });
  Listen<RefreshGoldenPassBuffShowEvent>([this] { ShowState(); });
  // The event reports only later changes, so the first state is set here.
  ShowState();
}

void GoldPassBuffShowBtn::ShowState() {
  // Without the pass the look is NoPass, whatever the buff's own state. Ownership is asked only
  // after that.
  look->SetCurrentState(!GoldenPass().isBuy                       ? "NoPass"
                        : GoldenPass().CheckBuffIsOwned(buffType) ? "Owned"
                                                                  : "Ahead");
  levelText->Set(std::to_string(GoldenPass().GetBuffUnLockLevel(buffType)));
}

void GoldPassBuffShowBtn::OnClickBuffBtn() {
  // Tests in the same order as ShowState, so each look has its own action: an offer of the premium
  // track, the reward dialog at this buff's place, or a bubble that explains the buff.
  if (!GoldenPass().isBuy) return GoldenPassDialog::OfferPremium(buffType);
  if (!GoldenPass().CheckBuffIsOwned(buffType))
    return GoldenPass().ShowRewardDialog(GoldenPass().GetBuffBtnJumpIndex(buffType));
  CommonBaseBubble::Open<GoldenPassBuffBubble>(
      *object, {LanguageHelper::Text("bp_buff_ui_title"), ItemInfo::GetBuffItemInfo(buffType)});
}

void BpGuideTipBar::Start() {
  bpBuffText->Set(ItemInfo::GetBuffItemInfo(buffType));
  // The text is set once; only its visibility follows the purchase.
  const auto follow = [this] { bpBuffText->object->SetActive(!GoldenPass().isBuy); };
  Listen<RefreshGoldenPassBuffShowEvent>(follow);
  follow();
}

}  // namespace game
