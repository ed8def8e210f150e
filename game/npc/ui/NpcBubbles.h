// The bubbles round the people of the island. NpcMsgController makes them.
#pragma once
#include "game/npc/fsm/StateData.h"
#include "game/npc/ui/StaminaStateItem.h"
#include "game/protocol/GameFwd.h"
#include "game/scene/bubbles/Bubble.h"

namespace game {

// What a worker is doing, with dots that run.
class BubbleNpcActionState : public BubblePrefabBase {
 public:
  BubbleNpcActionState()
      : BubblePrefabBase({.kind = "NpcActionState", .layer = BubbleLayer::Talk, .rises = true}) {}
  Part<Text> detail;
  FIELDS_OF(BubblePrefabBase, detail)

  void SetBubbleNpcDetailData(int avatarId, NpcActionStateType state);
};

// At a worker's feet: their stamina, and the ways to their window.
class BubbleNpcDetail : public BubblePrefabBase {
 public:
  BubbleNpcDetail()
      : BubblePrefabBase({.kind = "NpcDetail", .layer = BubbleLayer::Opened, .spot = BubbleSpot::Foot}) {}
  Part<StaminaStateItem> staminaStateItem;
  Part<Button> detailBtn, skinBtn;
  FIELDS_OF(BubblePrefabBase, staminaStateItem, detailBtn, skinBtn)

  // `closeAction` runs when it goes.
  void SetBubbleNpcDetailData(int avatarId, std::function<void()> closeAction);
  void DestroyNpcDetailAndClearClose();

 protected:
  void Begin() override;
  void End() override;
  void OnClickTarget(bool onIt) override;

 private:
  int npcId_ = 0;
  std::function<void()> closeAction_;
};

// What a visitor wants, and how much of that there is: nobody takes it for goods that are ready.
class BubbleNpcTask : public BubblePrefabBase {
 public:
  BubbleNpcTask() : BubblePrefabBase({.kind = "NpcTask", .layer = BubbleLayer::Collect, .rises = true}) {}
  Part<Button> onClickBtn;
  Part<Image> iconImage;
  Part<Text> count;
  FIELDS_OF(BubblePrefabBase, onClickBtn, iconImage, count)

  void SetNpcId(const std::string& npcId, const ws::TaskCommonInfo& task);
  Object* GetIcon() const { return iconImage->object; }
};

// Somebody would like to talk.
class BubbleNpcTipChat : public BubblePrefabBase {
 public:
  BubbleNpcTipChat() : BubblePrefabBase({.kind = "NpcTipChat", .layer = BubbleLayer::Call, .rises = true}) {}
  Part<Button> onClickBtn;
  FIELDS_OF(BubblePrefabBase, onClickBtn)

  void SetBubbleNpcTipChatData(int avatarId);
  void OnClickNpcChatTip();

 protected:
  void End() override;

 private:
  int avatarId_ = 0;
};

}  // namespace game
