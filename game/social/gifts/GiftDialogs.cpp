#include "game/social/gifts/GiftDialogs.h"
#include <ranges>
#include <set>

#include "engine/animation/Ease.h"
#include "engine/animation/Tween.h"
#include "engine/core/Scheduler.h"
#include "engine/ui/View.h"
#include "engine/ui/ViewBuilder.h"
#include "game/config/language/LanguageHelper.h"
#include "game/config/records/ItemConf.h"
#include "game/player/CommonItems.h"
#include "game/player/NewPlayerData.h"
#include "game/player/PlayerDataChangeEvent.h"
#include "game/player/bars/ResourceAnimController.h"
#include "game/protocol/GameFwd.h"
#include "game/shell/GameManager.h"
#include "game/social/SendGiftModule.h"
#include "game/social/SocialViews.h"
#include "game/social/gifts/CloverChestDialog.h"
#include "game/ui/WindowMotion.h"
#include "game/ui/general/ClearWay.h"
#include "game/ui/general/UGMAnimUtil.h"
#include "game/ui/tips/EventTipMessage.h"

namespace game {

VIEW(GiftAnimDialog, UI::Dialog)
VIEW(GiftInfoAnimDialog, View)
VIEW(GiftInfoDialog, UI::Dialog)

std::string CloversOfMax() {
  return fmt::format("{}/{}", GameManager::PlayerData().Clover(), GameManager::SendGiftModule().cloverMax);
}

// --- A box ---

void GiftAnimDialog::ShowStart() {
  rays->CancelInvokes();  // they wait for the lid
  gifts_ = {dialogContext};
  const size_t waiting = GameManager::SendGiftModule().GiftInfos().size();
  look->SetCurrentState(waiting > 1 ? "Several" : "One");
  allBtn->text = LanguageHelper::Format("gift_collect_all", waiting);
  allBtn->isHarmless = true;
  allBtn->onClick.Add([this] {
    allBtn->interactable = false;  // and the other one stays under the hand
    const bool isOpening = opened_ < gifts_.size();
    for (const auto& [id, gift] : GameManager::SendGiftModule().GiftInfos())
      if (id != dialogContext.giftid()) gifts_.push_back(gift);
    if (!isOpening) Forget(OpenBoxes(Life()));
  });
  Forget(OpenBoxes(Life()));
}

void GiftAnimDialog::CloseStart() {
  std::vector<int64_t> ids;
  for (const ws::SendGiftInfo& gift : gifts_) ids.push_back(gift.giftid());
  GameManager::SendGiftModule().ClaimGifts(ids, rewardLayout.Get());
}

Task<> GiftAnimDialog::OpenBoxes(std::stop_token stop) {
  constexpr float kSeen = 0.15f;  // seconds until the next box comes
  anywhere->object->SetActive(false);
  for (; opened_ < gifts_.size(); ++opened_) {
    const ws::SendGiftInfo gift = gifts_[opened_];
    if (opened_ > 0) co_await BringNextBox(stop);
    senderText->Set(LanguageHelper::Format("gift_from", NicknameOf(gift.userinfo())));
    co_await WaitUntil(WindowMotion::IsAllStill, stop);
    co_await Delay(UGMAnimUtil::OpenLid(*box, true), stop);
    const bool isClimax = opened_ > 0 && opened_ + 1 == gifts_.size();
    rays->Begin({.size = isClimax ? Celebration::Size::Large : Celebration::Size::Medium,
                 .place = rays->GetBox().OnScreen().Center()});
    for (const ItemConf reward : ToItemConfs(gift.itemlist())) {
      TakeOut(reward);
      co_await Delay(delayTime, stop);
    }
    co_await Delay(kSeen, stop);
  }
  anywhere->object->SetActive(true);
  constexpr size_t kNamed = 2;  // more names would be too small to read
  std::set<std::string> names;
  for (const ws::SendGiftInfo& gift : gifts_) names.insert(NicknameOf(gift.userinfo()));
  senderText->Set(names.size() > kNamed
                      ? LanguageHelper::Format("gift_from_several", names.size())
                      : LanguageHelper::Format("gift_from", fmt::format("{}", fmt::join(names, ", "))));
}

// It falls into the place of the one that is empty.
Task<> GiftAnimDialog::BringNextBox(std::stop_token stop) {
  constexpr float kLeaves = 0.1f, kFalls = 0.16f;  // seconds
  constexpr Vec3 kAbove(0, 160, 0);
  Tween::KillAll(box->object);
  co_await Tween::Scale(box->object, 0, kLeaves).End(stop);
  box->sprite = "gift";
  const Vec3 place = box->object->LocalPosition();
  box->object->SetLocalPosition(place + kAbove);
  co_await Tween::Together(box->object, {Tween::Move(box->object, place, kFalls, {.ease = Ease::InQuad}),
                                         Tween::Scale(box->object, 1, kFalls)})
      .End(stop);
}

// It flies into the cell that holds some already, or into a new one, for which the others move aside.
void GiftAnimDialog::TakeOut(ItemConf reward) {
  Cell& cell = cells_[reward.id];
  cell.count += reward.num;
  const bool isNew = !cell.view;
  if (isNew) {
    cell.view = Run::Get<Views>().Open<CommonRewardItem>(rewardLayout);
    cell.view->ShowFirst({{reward.id, cell.count}});
  }
  const Tween flight = ClearWay::Bring(*cell.view->itemIcon, box->GetBox().OnScreen().Center());
  if (isNew) MakeRoom(*cell.view);
  const auto land = [view = cell.view, id = reward.id, count = cell.count] {
    if (!view) return;
    view->SetRewardItemInfo({id, count});
    for (Object* part : {view->itemIcon->object, view->itemAmount->object}) part->SetLocalScale(1);
    ClearWay::Answer(*view->object, 0.2f);
  };
  Tween::Chain(&ClearWay::Sky(), {flight, Tween::Call(land)});
}

void GiftAnimDialog::MakeRoom(CommonRewardItem& cell) {
  constexpr float kFit = 4;  // beside each other, at their full size
  for (Object* part : {cell.itemIcon->object, cell.itemAmount->object}) part->SetLocalScale(0);
  Box& box = *Box::Of(cell.object);
  const Vec2 size = box.Size();
  box.SetSize({0, size.y});
  Tween::To<&Box::Size, &Box::SetSize>(&box, size, durationTime);
  cell.object->SetLocalScale(0);
  Tween::Chain(cell.object, {Tween::Scale(cell.object, endValue, durationTime / 2, {.ease = Ease::OutCubic}),
                             Tween::Scale(cell.object, 1, durationTime / 2, {.ease = Ease::InCubic})});
  Tween::Scale(rewardLayout, std::min(1.f, kFit / float(cells_.size())), durationTime);
}

// --- Letters ---

void GiftInfoAnimDialog::SetLetters(std::vector<ws::SendGiftInfo> letters) {
  letters_ = std::move(letters);
  animIndex_ = 0;
  object->SetActive(!letters_.empty());
  cardsBelow->SetActive(letters_.size() > 1);
  if (!letters_.empty()) ShowTopLetter();
  swipe->onTap.Set([this] { Switch(); });
  swipe->onSwipe.Set([this](int direction) {
    if (direction > 0) Switch();
  });
}

void GiftInfoAnimDialog::ShowTopLetter() {
  const ws::SendGiftInfo& letter = letters_[animIndex_];
  userImage->sprite = FaceOf(letter.userinfo());
  userName->Set(NicknameOf(letter.userinfo()));
  envelopeContent->Set(LanguageHelper::Text(
      LanguageHelper::TextIsExist(letter.content()) ? letter.content() : "send_gift_text"));
  envelopeIndex->Set(std::to_string(letters_.size()));
}

void GiftInfoAnimDialog::Switch() {
  if (letters_.size() < 2) return;
  animIndex_ = (animIndex_ + 1) % letters_.size();
  ShowTopLetter();
  Tween::KillAll(card);
  card->SetLocalPosition({-120, 40, 0});
  Tween::Move(card, Vec3(0), 0.3f, {.ease = Ease::OutBack});
}

void GiftInfoDialog::ShowStart() {
  goBtn->onClick.Add(CloverChestDialog::ShowDialog);
  collectAllBtn->onClick.Add([] {
    if (!GameManager::SendGiftModule().CollectLetters()) Toast("thanks_letter_limit");
  });
  Listen<CloverRefreshDataEvent>([this] { Refresh(); });
  Listen<PlayerDataChangeEvent>([this] { cloverAmount->Set(CloversOfMax()); });
  Run::Get<ResourceAnimController>().LandAt(kCloverKey, *cloverAmount->object);
  Refresh();
}

void GiftInfoDialog::Refresh() {
  const SendGiftModule& gifts = GameManager::SendGiftModule();
  std::vector<ws::SendGiftInfo> letters = gifts.FriendHelpGiftInfos;
  std::ranges::reverse(letters);  // the player has just heard of the newest
  letters.resize(std::min(letters.size(), size_t(gifts.cloverMax)));
  cloverAmount->Set(CloversOfMax());
  emptyLetter->SetActive(letters.empty());
  collectAllBtn->SetInteractable(!letters.empty(), LanguageHelper::Text("thanks_letters_none"));
  withLetter->SetLetters(std::move(letters));
}

}  // namespace game
