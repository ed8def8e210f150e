// Conversations with the people of the home island and its fairy, and those of the island activity.
#pragma once
#include "game/npc/talk/InteractChatDialogBase.h"
#include "game/protocol/GameFwd.h"

namespace game {

class NpcInteractChatDialog : public InteractChatDialogBase {
 public:
  // The speaker's avatar id, or one of NpcConversations.
  static void ShowDialog(int chatId) { UI::Show<NpcInteractChatDialog>({chatId}); }

 protected:
  std::optional<NpcChatDialogData> GetFirstDialogData(int chatId) const override;
  const ws::NpcDialogData* GetDialog(int chatId, int id) const override;
  void SetChatObjState(bool isOn) override;
  void ShowChatInfo() override;
  Phrase GetCurChatDataText() const override;
  void FinishChatDialog() override;
  // The fairy talks of the island, and first of all to those who have never seen it.
  bool BlursScene() const override { return !IsFairySpeaking(); }

 private:
  bool IsFairySpeaking() const;
};

class IslandInteractChatDialog : public InteractChatDialogBase {
 public:
  static void ShowDialog(int chatId) { UI::Show<IslandInteractChatDialog>({chatId}); }

 protected:
  bool BlursScene() const override { return false; }
  std::optional<NpcChatDialogData> GetFirstDialogData(int chatId) const override;
  const ws::NpcDialogData* GetDialog(int chatId, int id) const override;
  void ShowChatInfo() override;
  void FinishChatDialog() override;
};

}  // namespace game
