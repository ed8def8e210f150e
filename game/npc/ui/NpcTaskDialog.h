// A visitor's order: the player hands it over, or sends them away.
#pragma once
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "game/config/records/ItemConf.h"
#include "game/items/OrderClaim.h"
#include "game/ui/Dialog.h"
#include "game/ui/general/AnimatedButton.h"

namespace game {

struct NpcChatDialogContent {
  std::string npcId;
};

class NpcTaskDialog : public UI::DialogWith<NpcChatDialogContent> {
 public:
  static void ShowDialog(std::string npcId) { UI::Show<NpcTaskDialog>({std::move(npcId)}); }

  Part<Text> titleText, needNumText, curNumText, rewardText;
  Part<Text> meritText;  // of coins beside what orders pay, else how many of it the player has
  Part<UGMButton> needIcon, rewardIcon;
  Part<Button> sureBtn, refreshBtn;
  Part<Image> curIcon, faceIcon;
  Part<Object> enoughMark;
  Part<OrderClaim> claim;
  FIELDS(curIcon, faceIcon, enoughMark, claim, titleText, needNumText, curNumText, rewardText, meritText,
         needIcon, rewardIcon, sureBtn, refreshBtn)

  void ShowStart() override;
  void Refresh() override;
  void CloseStart() override;

 private:
  void ShowHeld();
  void SureBtn();
  void SendNpcOrder();

  ItemConf wanted_, reward_;
  bool isAgreed_ = false;
};

}  // namespace game
