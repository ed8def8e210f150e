/*
 * Supplies the base dialog with lines, speaker and ending for two kinds of conversation: those
 * kept by NPCModule and those of the island activity. The base asks for the first line, then for
 * further ones by number, and calls FinishChatDialog after the last. At home that marks the
 * conversation as heard and hands over its gift; on the island it only blocks clicks on the scene
 * for a moment.
 */
#include "game/npc/talk/NpcInteractChatDialog.h"

#include "engine/core/Log.h"
#include "engine/core/Scheduler.h"
#include "game/config/language/LanguageHelper.h"
#include "game/items/CommonRewardDialog.h"
#include "game/minigames/hub/island/IslandModule.h"
#include "game/npc/NpcModule.h"
#include "game/npc/development/NpcDevelopmentInfo.h"
#include "game/npc/fsm/NpcActionController.h"
#include "game/player/CommonItems.h"
#include "game/rules/ItemIds.h"
#include "game/scene/PlayerControlsMouse.h"
#include "game/scene/camera/CameraPerspective.h"
#include "game/shell/GameManager.h"
#include "game/tasks/TaskModule.h"

namespace game {

VIEW(NpcInteractChatDialog, UI::Dialog)
VIEW(IslandInteractChatDialog, UI::Dialog)

namespace {

// Whoever taps their way through a talk taps once too often, and anywhere: that is to send nobody to work.
Task<> KeepTapsOffTheScene() {
  // The block lasts as long as `hold` lives, which is to the end of this coroutine, one second
  // later.
  const Hold hold = Run::Get<PlayerControlsMouse>().clicksBlocked.Take();
  co_await Delay(1, {});
}

}  // namespace

std::optional<NpcChatDialogData> NpcInteractChatDialog::GetFirstDialogData(int chatId) const {
  const NpcChatDialogData* first = GameManager::NPCModule().GetFirstDialogData(chatId);
  // A copy, because a push may replace or erase the stored conversation while this one is being
  // played. FinishChatDialog compares the two.
  return first ? std::optional(*first) : std::nullopt;
}

const ws::NpcDialogData* NpcInteractChatDialog::GetDialog(int chatId, int id) const {
  return GameManager::NPCModule().GetDialogData(chatId, id);
}

void NpcInteractChatDialog::SetChatObjState(bool isOn) {
  // Once she speaks, the copy on the device has to go, or CreateTipMessageBubble would offer the
  // same talk again. This stands before the lookup because that may find nobody for her id.
  if (dialogContext.chatId == NpcModule::kAngelChatId) NpcModule::RemoveAngelDialogData();
  NpcActionController* speaker = GameManager::NPCModule().GetNpcByAvatarId(dialogContext.chatId);
  if (!speaker) return;
  speaker->PlayChatState(isOn);
  Run::Get<CameraPerspective>().KeepInSight(speaker->object->Position());
}

bool NpcInteractChatDialog::IsFairySpeaking() const {
  return dialogContext.chatId == NpcModule::kAngelChatId ||
         dialogContext.chatId == NpcModule::kAngelDirectChatId;
}

void NpcInteractChatDialog::ShowChatInfo() {
  const int chatId = dialogContext.chatId;
  if (IsFairySpeaking()) {
    npcName->Set(LanguageHelper::Text("angel"));
    npcIcon->sprite = "fairy";
  } else if (const std::string name = NpcDevelopmentInfo::GetNpcNameById(chatId); !name.empty()) {
    npcName->Set(NpcDevelopmentInfo::GetNpcName(chatId));
    npcIcon->sprite = NpcDevelopmentInfo::GetNpcIcon(name);
  } else {
    // For an id without a name, such as the villager's if none is configured. The picture is left
    // as it is.
    npcName->Set(LanguageHelper::Text("Minions"));
  }
}

Phrase NpcInteractChatDialog::GetCurChatDataText() const {
  const auto& params = curChatData->params();
  // With fewer than two parameters there is no grade to translate, and the base fills in the line.
  if (dialogContext.chatId != NpcModule::kAngelChatId || params.size() < 2)
    return InteractChatDialogBase::GetCurChatDataText();
  std::vector<LanguageHelper::Argument> arguments(params.begin(), params.end());
  // The server sends the bare grade: {"120", "A"} becomes "120" and the text of
  // "Decoration_grade_A".
  arguments[1] = NpcModule::GetDecorationGradeText(params[1]);
  return LanguageHelper::Fill(LanguageHelper::Text(curChatData->key()), std::move(arguments));
}

void NpcInteractChatDialog::FinishChatDialog() {
  // Both are copied for the callback below, which runs when the reward dialog is done and must not
  // rely on this one.
  const int chatId = dialogContext.chatId, lastLine = curChatData->conversationid();
  // Comes before the gift, so the conversation counts as heard even while its reward is still on
  // the screen.
  GameManager::NPCModule().ClearDialogDataForNpc(chatId, firstChatData);
  if (curChatData->rewardlist().empty()) return;
  CommonRewardDialog::ShowDialog("npc_gift", "", ToItemConfs(curChatData->rewardlist()), [chatId, lastLine] {
    NpcModule::SendReceiveGiftRequest(chatId, lastLine);
    // Only the villager's gift leads on to the freight station.
    if (chatId != NpcModule::kVillagerChatId) return;
    GameManager::TaskModule().JumpToUnit(kFreightStation, true);
    GameManager::NPCModule().ResetNpcCollectGuide();
  });
}

std::optional<NpcChatDialogData> IslandInteractChatDialog::GetFirstDialogData(int chatId) const {
  return GameManager::IslandModule().GetFirstDialogData(chatId);
}

const ws::NpcDialogData* IslandInteractChatDialog::GetDialog(int chatId, int id) const {
  return GameManager::IslandModule().GetDialogData(chatId, id);
}

void IslandInteractChatDialog::FinishChatDialog() {
  LogInfo("------------对话结束------------");
  // Forget lets the task run on by itself; this dialog has closed and can't wait for it.
  Forget(KeepTapsOffTheScene());
}

void IslandInteractChatDialog::ShowChatInfo() {
  const int speaker = dialogContext.chatId;
  npcName->Set(NpcDevelopmentInfo::GetNpcName(speaker));
  npcIcon->sprite = NpcDevelopmentInfo::GetNpcIcon(NpcDevelopmentInfo::GetNpcNameById(speaker));
}

}  // namespace game
