/*
 * Shows what a chest has brought, in two windows. ChestOpeningDialog plays the burst while the
 * request is under way; the answer reaches it through Present, and whichever comes last, burst or
 * answer, lets JudgeChestPlayOff close it and hand the rewards to ChestCardDialog. That one turns
 * the rewards into WorkerCards and deals them one after another. An answer that finds no chest
 * waiting for it skips the burst and goes straight to the cards, at once or by way of the UI
 * module's cache.
 */
#include "game/shop/chests/ChestCardDialog.h"

#include "engine/animation/Tween.h"
#include "engine/core/Log.h"
#include "engine/core/Run.h"
#include "engine/ui/ViewBuilder.h"
#include "game/config/ConfigModule.h"
#include "game/config/records/NpcConfig.h"
#include "game/npc/development/NpcDevelopmentInfo.h"
#include "game/rules/ShopRules.h"
#include "game/shell/GameManager.h"
#include "game/shop/RechargeStoreDialog.h"
#include "game/ui/UIModule.h"
#include "game/ui/bubbles/CommonInfoBubble.h"
#include "game/ui/general/UGMAnimUtil.h"

namespace game {

VIEW(CardItemAnimSlot, View)
VIEW(ChestOpeningDialog, UI::Dialog)
VIEW(ChestCardDialog, UI::Dialog)

namespace {

// The burst counts as over after kOpening; kPatience is added to it, so a chest without an answer
// closes 3.2 seconds after it has opened.
constexpr float kOpening = 1.2f, kPatience = 2, kBetweenCards = 0.05f, kPop = 0.1f;  // seconds

}  // namespace

std::vector<WorkerCard> WorkerCard::All() {
  std::vector<WorkerCard> cards;
  for (const NpcDetail& worker : GameManager::ConfigModule().newConfigTable.npcConfigData->npcInfo.npcDetail)
    cards.push_back({worker.id, worker.npcType});
  return cards;
}

// The cards keep the order of the rewards. A reward that is no worker's card is left out, and one
// that is listed twice gives two cards, each with its own count.
std::vector<WorkerCard> WorkerCard::Among(const std::vector<ItemConf>& rewards) {
  std::vector<WorkerCard> cards;
  const std::vector<WorkerCard> all = All();
  for (const ItemConf& reward : rewards)
    for (const WorkerCard& card : all)
      if (CardOfWorker(card.npcId) == reward.id) cards.push_back({card.npcId, card.career, reward.num});
  return cards;
}

// The count decides between two looks: from 1 up the amount shows, at 0 the button that tells of
// the worker. The click keeps the id by value, since the card is only borrowed for this call.
void CardItemAnimSlot::SetSlotInfo(const WorkerCard& card) {
  Box::Of(object)->about = CardOfWorker(card.npcId);
  careerImage->sprite = NpcDevelopmentInfo::GetCardNpcIcon(NpcDevelopmentInfo::GetNpcNameById(card.npcId));
  careerInfoSign->sprite = NpcDevelopmentInfo::GetNpcTypeIcon(NpcType(card.career));
  cardAmount->object->SetActive(card.count > 0);
  cardAmount->Set(fmt::format("x{}", card.count));
  about->object->SetActive(card.count == 0);
  about->onClick.Set([this, id = card.npcId] {
    CommonBaseBubble::Open<CommonInfoBubble>(
        *object, {NpcDevelopmentInfo::GetNpcName(id), NpcDevelopmentInfo::GetProfession(id)},
        CommonBaseBubble::Side::Up);
  });
}

void ChestOpeningDialog::Present(const std::vector<ItemConf>& rewards) {
  UIModule& ui = GameManager::UIModule();
  auto* opening = ui.FindDialog<ChestOpeningDialog>();
  // A chest that already has its answer, but hasn't burst yet, doesn't take a second one. It still
  // counts as being in the shop, so the second set is dealt at once.
  if (opening && !opening->rewards_) {
    opening->rewards_ = rewards;
    return opening->JudgeChestPlayOff();
  }
  const auto deal = [rewards] { ChestCardDialog::ShowDialog(rewards); };
  const bool isInShop = opening || dynamic_cast<RechargeStoreDialog*>(ui.GetTopDialog());
  isInShop ? deal() : ui.ShowModuleDialogOrCache({.ShowAction = deal});
}

void ChestOpeningDialog::ShowStart() {
  chestIcon->sprite = dialogContext.chest;
  animator->onCall.Add([this](const std::string& call) { PlayEffect(call); });
  animator->Play("Open");
  Invoke(kOpening, [this] {
    hasBurst_ = true;
    JudgeChestPlayOff();
  });
  // An answer that comes after this finds no waiting chest and takes the other way through
  // Present.
  Invoke(kOpening + kPatience, [this] {
    LogError("Chest Animation time out");
    Close();
  });
}

void ChestOpeningDialog::PlayEffect(std::string_view call) {
  // Any call but the starting one turns the gathering off, so the end of it needs no line of its
  // own.
  particleSystemStart->object->SetActive(call == "PlayEffectStart");
  if (call != "PlayEffectEnd") return;
  UGMAnimUtil::SwingLid(*chestIcon);
  animator->Play("Waits");
  particleSystemEnd->Burst();
}

void ChestOpeningDialog::JudgeChestPlayOff() {
  // Both the timer and Present call this, and the earlier of them returns here. An empty answer
  // doesn't wait for the burst: the chest closes, and ShowDialog below opens nothing for it.
  if (!rewards_ || (!hasBurst_ && !rewards_->empty())) return;
  // Copied before Close, as the window's own members may not outlast it.
  const std::vector<ItemConf> rewards = *rewards_;
  const std::string chest = chestIcon->sprite;
  Close();
  ChestCardDialog::ShowDialog(rewards, chest);
}

void ChestCardDialog::ShowDialog(const std::vector<ItemConf>& rewards, const std::string& chest) {
  if (!rewards.empty()) UI::Show<ChestCardDialog>({rewards, chest});
}

void ChestCardDialog::ShowStart() {
  constexpr float kSpread = 0.45f;  // seconds
  sparkles->Burst();
  if (!dialogContext.chest.empty()) {
    Object* chest = chestIcon->object;
    chestIcon->sprite = dialogContext.chest;
    chest->SetActive(true);
    // The open chest stays while the cards spread out of it, and only then shrinks away.
    Tween::Chain(chest, {Tween::Pause(kSpread), Tween::Scale(chest, 0, 0.2f, {.ease = Ease::InQuad})});
  }
  const std::vector<WorkerCard> cards = WorkerCard::Among(dialogContext.cardRewardList);
  // They come out of the middle, and fill the room between the title and the button.
  constexpr Vec2 kRoom(1500, 600);
  constexpr size_t kInRow = 5;
  constexpr float kLargest = 1.7f;
  // Seven cards make 5 columns and (7 + 4) / 5 = 2 lines. Were a cell with its spacing 200 by 250,
  // they would take 1000 by 500, which fits the room 1.5 and 1.2 times, so the layout grows to
  // 1.2. A single such card would fit 7.5 and 2.4 times and stops at kLargest. The maximum with 1
  // keeps the division from meeting a zero when no reward is a worker's card.
  const Vec2 lines(std::min(cards.size(), kInRow), (cards.size() + kInRow - 1) / kInRow);
  const Vec2 fits = kRoom / (glm::max(lines, 1.f) * (cardLayout->cell + cardLayout->spacing));
  cardLayout->object->SetLocalScale(0.2f);
  Tween::Scale(cardLayout->object, std::min({fits.x, fits.y, kLargest}), kSpread, {.ease = Ease::OutBack});
  float delay = 0;
  for (const WorkerCard& card : cards) {
    auto* slot = Run::Get<Views>().Open<CardItemAnimSlot>(cardLayout->object);
    slot->SetSlotInfo(card);
    slot->object->SetLocalScale(0);
    // The delay grows before it is used: the first card pops after 0.05 seconds, the second after
    // 0.1. A pop lasts 0.1, so neighbours overlap.
    Reveal(delay += kBetweenCards, [slot] { Tween::Scale(slot->object, 1, kPop, {.ease = Ease::OutBack}); });
  }
  // Counted from the last card's start, so more cards hold the button back for longer.
  Reveal(delay + kAdmired, [this] { exitBtn->object->SetActive(true); });
  Keep({.itemList = dialogContext.cardRewardList, .addData = AddData::Done}, *cardLayout->object);
}

}  // namespace game
