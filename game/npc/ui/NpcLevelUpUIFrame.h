// For developers only, behind their panel: celebrates one worker over the whole screen, for four seconds that
// taps shorten. Then the camera goes to them.
#pragma once
#include "engine/ui/Button.h"
#include "engine/ui/Group.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "game/ui/Dialog.h"
#include "game/ui/UIFrame.h"

namespace game {

struct NpcLevelUpUIFrameContent {
  int npcId = 0;
};

class NpcLevelUpUIFrame : public UIFrameWith<NpcLevelUpUIFrameContent> {
 public:
  static void ShowFrame(int npcId) { UI::Show<NpcLevelUpUIFrame>({npcId}); }

  Part<Group> maskBgCanvasGroup;
  Part<Button> anywhere;
  Part<Object> npcInfoPanel;
  Part<Image> npcIcon;
  Part<Text> npcNameText;
  FIELDS(maskBgCanvasGroup, anywhere, npcInfoPanel, npcIcon, npcNameText)

  void ShowStart() override;
  void CloseStart() override;
  void Update() override;

 private:
  float clock_ = 0, speed_ = 1;
};

}  // namespace game
