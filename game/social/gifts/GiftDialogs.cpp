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
#include "game/items/ItemCells.h"
#include "game/player/CommonItems.h"
#include "game/player/NewPlayerData.h"
#include "game/player/PlayerDataChangeEvent.h"
#include "game/player/bars/ResourceAnimController.h"
#include "game/protocol/GameFwd.h"
#include "game/shell/GameManager.h"
#include "game/social/SendGiftModule.h"
#include "game/social/SocialViews.h"
#include "game/social/gifts/CloverChestDialog.h"
#include "game/ui/Dialog.h"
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
  for (const auto& button : {collectBtn, anywhere}) {
    button->isHarmless = true;
    button->onClick.Add([this] {
      GameManager::SendGiftModule().ClaimGifts(unpacked_, rewardLayout.Get());
      Close();
    });
  }
  const size_t waiting = GameManager::SendGiftModule().GiftInfos().size();
  look->SetCurrentState(waiting > 1 ? "Several" : "One");
  allBtn->text = LanguageHelper::Format("gift_collect_all", waiting);
  allBtn->isHarmless = true;
  allBtn->onClick.Add([this] {
    const auto all = std::views::values(GameManager::SendGiftModule().GiftInfos());
    Unpack({all.begin(), all.end()});
    look->SetCurrentState("One");
  });
  Unpack({dialogContext});
}

void GiftAnimDialog::Unpack(std::vector<ws::SendGiftInfo> gifts) {
  std::vector<ItemConf> rewards;
  std::set<std::string> names;
  unpacked_.clear();
  for (const ws::SendGiftInfo& gift : gifts) {
    names.insert(NicknameOf(gift.userinfo()));
    unpacked_.push_back(gift.giftid());
    for (const ItemConf& item : ToItemConfs(gift.itemlist())) {
      const auto same = std::ranges::find(rewards, item.id, &ItemConf::id);
      same != rewards.end() ? void(same->num += item.num) : rewards.push_back(item);
    }
  }
  senderText->Set(LanguageHelper::Format("gift_from", fmt::format("{}", fmt::join(names, ", "))));
  constexpr float kFit = 4;  // beside each other, at their full size
  rewardLayout->SetLocalScale(std::min(1.f, kFit / float(std::max<size_t>(1, rewards.size()))));
  for (Object* slot : rewardLayout->Children()) slot->Destroy();
  anywhere->object->SetActive(false);
  UGMAnimUtil::OpenLid(*box, true);
  popping_.Stop();
  Forget(PopRewards(std::move(rewards), popping_.Token()));
}

Task<> GiftAnimDialog::PopRewards(std::vector<ItemConf> rewards, std::stop_token stop) {
  for (const ItemConf reward : rewards) {
    co_await Delay(delayTime, stop);
    auto* slot = Run::Get<Views>().Open<CommonRewardItem>(rewardLayout);
    slot->SetRewardItemInfo(reward.id, reward.num);
    slot->object->SetLocalScale(0);
    Tween::Chain(slot->object,
                 {Tween::Scale(slot->object, endValue, durationTime / 2, {.ease = Ease::OutCubic}),
                  Tween::Scale(slot->object, 1.f, durationTime / 2, {.ease = Ease::InCubic})});
    co_await Delay(durationTime, stop);
  }
  anywhere->object->SetActive(true);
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
