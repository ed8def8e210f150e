// Plays a conversation: lines that are typed out, and answers to choose from. A dialog that derives from it
// says where the lines come from and who speaks; its template begins `like=InteractChatDialogBase`.
#pragma once
#include "engine/core/StopScope.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "game/npc/talk/NpcChatDialogData.h"
#include "game/protocol/GameFwd.h"
#include "game/ui/Dialog.h"

namespace game {

struct InteractChatDialogBaseContext {
  int chatId = 0;
};

// An answer. It is a line too, and the conversation goes on with the first that follows it.
class NpcInteractChatOptionItem : public View {
 public:
  Part<Button> button;
  FIELDS(button)

  void SetOptionItemData(const ws::NpcDialogData& line, std::function<void(int nextId)> refreshAction);
};

class InteractChatDialogBase : public UI::DialogWith<InteractChatDialogBaseContext> {
 public:
  Part<Button> background;  // the whole screen
  Part<Image> npcIcon;
  Part<Text> npcName, contentDes;
  Part<Object> optionContent;
  Part<Button> nextMask, nextButton;  // with the button a tap anywhere goes on
  Part<Text> endHint;                 // on the last line, which a tap ends
  FIELDS(background, npcIcon, npcName, contentDes, optionContent, nextMask, nextButton, endHint)

  bool IfOpenShowDialogMask() const override { return false; }
  bool IsCanCloseByClickMask() const override { return false; }
  // Whoever overrides these calls them.
  void ShowStart() override;
  void CloseStart() override;

 protected:
  // None, and null, for what isn't there: the dialog closes then, and the conversation isn't finished.
  virtual std::optional<NpcChatDialogData> GetFirstDialogData(int chatId) const { return {}; }
  virtual const ws::NpcDialogData* GetDialog(int chatId, int id) const { return nullptr; }

  // The speaker stops for the conversation, and is let go after it.
  virtual void SetChatObjState(bool isOn) {}
  // Else the conversation is about what is to be seen behind it.
  virtual bool BlursScene() const { return true; }
  // Fills in the name and the picture.
  virtual void ShowChatInfo() {}
  virtual void ShowDesLabel();
  virtual Phrase GetCurChatDataText() const;
  // The player has read the last line. The dialog has closed.
  virtual void FinishChatDialog() {}

  // On to that line; 0: to the first, or to the one that follows.
  void RefreshChatPanel(int id);

  NpcChatDialogData firstChatData;
  std::optional<ws::NpcDialogData> curChatData;

 private:
  void SetMaskBlurriness(bool isOn);
  void OnClickMask();
  void ShowWhatFollows();
  void ShowWayOn(bool toNext, bool toEnd);

  bool isRevealing_ = false;
  StopScope reveal_;
};

}  // namespace game
