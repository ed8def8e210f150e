// What people say in passing. A part of NpcModule.
#pragma once
#include "engine/core/Phrase.h"
#include "game/npc/fsm/NpcPose.h"
#include "game/npc/fsm/StateData.h"
#include "game/protocol/GameFwd.h"

namespace game {

// An invitation to a conversation takes the place of a remark; nothing else takes another's.
enum class NpcTipKind { NpcTipCommon, NpcTipChat };

// --- Published on the event bus ---
// For all figures of that avatar.
struct PushNpcTipMessages {
  int npcId;
  Phrase npcTips;
  NpcTipKind type;
};
// For one figure.
struct PushDefaultNpcTipMessages {
  std::string npcId;
  Phrase npcTips;
};

class NpcTips {
 public:
  // Has them say something: about the player's tasks and buildings, about their work, or what the server
  // thinks of.
  void GetNpcTipMessage(const std::string& npcId, int avatarId, NpcActionStateType type, int unitId);
  static void PushNpcTipMessages(int avatarId, Phrase tips, NpcTipKind type);
  void AcceptRequestForNpcTips(const ws::GetNpcTipsResp& reply);

  // Empty for who has nothing to say.
  Phrase GetDefaultNpcTipMessage(const std::string& npcId);
  static Phrase GetNpcInteractiveProductAndHarvestTip(int unitId, NpcActionStateType type);
  static Phrase GetNpcInteractiveAngryLabel();
  static NpcPose GetNpcInteractiveOnClickAction();

 private:
  // The beginning of a text's key, or "".
  std::string CheckTaskTipIsGet();

  std::map<int, int> taskTipTime_;  // when a type of tasks was last spoken of
};

}  // namespace game
