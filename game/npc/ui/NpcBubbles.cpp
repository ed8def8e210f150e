/*
 * Fills the bubbles round the people of the island and clears up after them when they close. A
 * setter hands each bubble its person and wires the buttons, which lead to other windows. Texts
 * that change later are kept current by a repeating timer or by a subscription to player data. The
 * chat bubble also registers itself with NpcModule, so its closing must undo that.
 */
#include "game/npc/ui/NpcBubbles.h"

#include "game/config/language/LanguageHelper.h"
#include "game/items/ItemCells.h"
#include "game/npc/NpcDevelopmentModule.h"
#include "game/npc/NpcModule.h"
#include "game/npc/talk/NpcInteractChatDialog.h"
#include "game/npc/ui/NpcTaskDialog.h"
#include "game/player/NewPlayerData.h"
#include "game/player/PlayerDataChangeEvent.h"
#include "game/player/catalogue/ItemArt.h"
#include "game/scene/hud/TheUI.h"
#include "game/shell/GameManager.h"
#include "game/tasks/PushUpdateTask.h"
#include "game/tasks/tutorial/GuideModule.h"
#include "game/ui/UIModule.h"

namespace game {

VIEW(BubbleNpcActionState, View)
VIEW(BubbleNpcDetail, View)
VIEW(BubbleNpcTask, View)
VIEW(BubbleNpcTipChat, View)

namespace {

// Empty for every job but the three below, and for every state but Harvest and Productive. A
// farmer at harvest gets the key "npc_state_harvest_feed_des".
Phrase ActionText(NpcType job, NpcActionStateType state) {
  using enum NpcType;
  const std::string_view work = job == Peasantry ? "plant"
                                : job == Farmers ? "feed"
                                : job == Factory ? "produce"
                                                 : "";
  const bool isHarvest = state == NpcActionStateType::Harvest;
  if (work.empty() || (!isHarvest && state != NpcActionStateType::Productive)) return {};
  return LanguageHelper::Text(fmt::format("npc_state_{}_{}_des", isHarvest ? "harvest" : "productive", work));
}

}  // namespace

void BubbleNpcActionState::SetBubbleNpcDetailData(int avatarId, NpcActionStateType state) {
  const Phrase text = ActionText(GameManager::NpcDevelopmentModule().GetNpcType(avatarId), state);
  detail->Set(text + ".");
  // A bubble set a second time would otherwise have two timers writing to the same text.
  CancelInvokes();
  // Shared because the timer's callback keeps the count between calls. It starts with one dot; the
  // ticks then give 1 % 3 + 1 = 2 dots, 2 % 3 + 1 = 3, and 3 % 3 + 1 = 1 again.
  const auto step = std::make_shared<size_t>(0);
  Invoke(
      1, [this, text, step] { detail->Set(text + std::string(++*step % 3 + 1, '.')); }, 1);
}

// --- Details ---

void BubbleNpcDetail::SetBubbleNpcDetailData(int avatarId, std::function<void()> closeAction) {
  npcId_ = avatarId;
  closeAction_ = std::move(closeAction);
  staminaStateItem->SetData(avatarId);
}

void BubbleNpcDetail::Begin() {
  subscriptions_ += Run::Get<TheUI>().FristBuildMode();
  for (const auto& [button, tab] : {std::pair(detailBtn, NpcInfoType::Info), {skinBtn, NpcInfoType::Skin}}) {
    button->onClick.Set([this, tab = tab] {
      GameManager::NpcDevelopmentModule().JumpNpcInfoPanel(npcId_, tab);
      Close();
    });
  }
}

// A touch on the stamina item's own bubble falls outside this one but belongs to it, so it does
// not close it.
void BubbleNpcDetail::OnClickTarget(bool onIt) {
  if (!onIt && !staminaStateItem->IsBubbleTouched()) Close();
}

void BubbleNpcDetail::DestroyNpcDetailAndClearClose() {
  // Cleared before Close, so that End finds no action to run.
  closeAction_ = nullptr;
  Close();
}

void BubbleNpcDetail::End() {
  // The action is skipped when the target is gone or inactive.
  if (closeAction_ && Target() && Target()->Active()) closeAction_();
}

// --- Orders and invitations ---

void BubbleNpcTask::SetNpcId(const std::string& npcId, const ws::TaskCommonInfo& task) {
  // Only the first condition is shown, so the task must have at least one.
  const int item = task.taskcondinfo(0).condneedid(), needed = task.taskcondinfo(0).condneednum();
  iconImage->sprite = ItemArt::GetItemSprite(item);
  const auto showCount = [this, item, needed] {
    count->Set(HeldOfNeeded(GameManager::PlayerData().GetItemNum(item), needed));
  };
  showCount();
  // Drops the subscription of an earlier call, which would go on writing the count of the old
  // item.
  subscriptions_.End();
  subscriptions_ += Subscribe<PlayerDataChangeEvent>([showCount](const auto&) { showCount(); });
  onClickBtn->onClick.Set([npcId] {
    const UIModule& ui = GameManager::UIModule();
    const bool isFree = ui.IfPlantUIFrame() || ui.IfCollectUIFrame();
    if (isFree && GameManager::GuideModule().IsLoad()) NpcTaskDialog::ShowDialog(npcId);
  });
}

void BubbleNpcTipChat::SetBubbleNpcTipChatData(int avatarId) {
  avatarId_ = avatarId;
  onClickBtn->onClick.Set([this] { OnClickNpcChatTip(); });
  GameManager::NPCModule().SetNpcBubble(avatarId, *object);
  Publish(PushUpdateTask{{TaskType::NpcConversationTask}});
}

void BubbleNpcTipChat::OnClickNpcChatTip() {
  NpcInteractChatDialog::ShowDialog(avatarId_);
  Close();
}

void BubbleNpcTipChat::End() {
  NpcModule* people = Run::Find<NpcModule>();
  // Another bubble may have taken this person's place since; that one stays registered.
  if (!people || people->GetNpcBubble(avatarId_) != object) return;
  people->RemoveNpcBubble(avatarId_);
  Publish(PushUpdateTask{{TaskType::NpcConversationTask}});
}

}  // namespace game
