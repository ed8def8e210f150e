// The conversations that the server has sent and the player hasn't finished: one for each speaker. A part of
// NpcModule.
#pragma once
#include <map>
#include <set>
#include <string>

#include "engine/core/Phrase.h"
#include "engine/core/Task.h"
#include "game/npc/talk/NpcChatDialogData.h"
#include "game/protocol/GameFwd.h"

namespace game {

class NpcConversations {
 public:
  // Speakers who aren't workers. The fairy waits at the city hall with the first, and says the second at
  // once.
  static constexpr int kVillagerChatId = 1, kAngelChatId = 2, kAngelDirectChatId = 200;

  // Without lines the fairy has nothing to say any more; from others that means nothing.
  void OnReceiveNpcDialogData(const ws::PushNpcDialogData& push);
  // The fairy comes, when she has something to say.
  void CreateTipMessageBubble();

  // Null when there is none.
  const NpcChatDialogData* GetFirstDialogData(int avatarId) const;
  const ws::NpcDialogData* GetDialogData(int avatarId, int conversationId) const;
  bool CheckHasDialogData(int avatarId) const { return GetFirstDialogData(avatarId); }
  // Unless a newer one has taken its place.
  void ClearDialogDataForNpc(int avatarId, const NpcChatDialogData& finished);
  static void RemoveAngelDialogData();
  static Phrase GetDecorationGradeText(std::string_view grade);

  static void SendNpcTriggerDialog(int npcId);
  static void SendReceiveGiftRequest(int npcId, int conversationId);

  // --- The bubbles that invite the player to one, by avatar ---
  std::map<int, Ref<Object>> GetNpcIdAndBubbleDic() const;
  Object* GetNpcBubble(int avatarId) const;
  void SetNpcBubble(int avatarId, Object& bubble) { invitations_[avatarId] = &bubble; }
  void RemoveNpcBubble(int avatarId) { invitations_.erase(avatarId); }

 private:
  Task<> TalkWithAngel(std::stop_token stop);
  void SendAngelAway();
  void SavePushNpcDialogData(const ws::PushNpcDialogData& push);

  std::map<int, NpcChatDialogData> waiting_;
  std::map<int, std::string> words_;  // of each speaker's last offer
  // To the end. The server offers such a conversation until it hears that its gift was taken.
  std::set<std::string> heard_;
  std::map<std::pair<int, int>, ws::NpcDialogData> lines_;  // by speaker and line
  std::map<int, Ref<Object>> invitations_;
  Ref<Object> angel_;
};

}  // namespace game
