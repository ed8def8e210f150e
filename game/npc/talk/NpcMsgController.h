// The bubbles of one person: what they say and do over their head, their details at their feet.
#pragma once
#include "game/npc/talk/NpcTips.h"

namespace game {

class NpcActionController;

class NpcMsgController : public Component {
 public:
  // `closeAction` runs when the player makes it go. False for who has no stamina to show.
  bool CreateBubbleDetail(std::function<void()> closeAction);
  void BreakAndClearBubbleDetail();

  void CreateNpcTaskBubble();
  void ClearNpcTaskBubble();
  Object* NpcTaskBubble() const;

  // Not over their details, in a tutorial, on a visit, or before the level that lets people speak.
  void CreateTipMessageBubble(NpcTipKind type, Phrase label);
  // Opens the conversation that they invite to; false when they don't.
  bool AcceptInvitation();
  // A remark whenever they have been silent for two minutes and some seconds.
  void StartDefaultNpcTipTask();

  // Says what they are doing, until their work ends.
  void CreateBubbleActionState(NpcActionStateType state);
  // A worker who is free again repeats their invitation.
  void OnStateChange();
  // Whether they put off a stroll or work for some seconds, to stand where the player sees them speak.
  bool PutsOff(NpcActionStateType state) const;

  void Start() override;

 private:
  NpcActionController& Npc() const;
  bool IsBusy() const;
  // Their words are on the screen.
  bool IsSpeaking() const;
  void StandWhileSpeaking();
  void AddTipChance();  // each second

  int silentSeconds_ = 0;
  // When their words were first seen, after a while without any, and when last.
  double speaksSince_ = 0, spokeLast_ = -1000;
  Subscriptions subscriptions_;
};

}  // namespace game
