// The mailbox's windows.
#pragma once
#include "engine/ui/Button.h"
#include "engine/ui/Cells.h"
#include "engine/ui/ListView.h"
#include "engine/ui/ScrollView.h"
#include "engine/ui/Text.h"
#include "engine/ui/View.h"
#include "engine/ui/state/StateRoot.h"
#include "game/config/records/ItemConf.h"
#include "game/items/ItemCells.h"
#include "game/items/PrizeDialog.h"
#include "game/protocol/Game.h"
#include "game/protocol/GameFwd.h"
#include "game/ui/CloseButton.h"
#include "game/ui/widgets/CountdownText.h"

namespace game {

// One of a mail's rewards; with a tick, once it is claimed.
class MailShowItem : public CommonRewardItem {
 public:
  Part<Image> okIcon;
  FIELDS_OF(CommonRewardItem, okIcon)

  void Show(ItemConf reward, bool isClaimed);
};

class MailRow : public View {
 public:
  Part<StateRoot> look;  // Waiting, Done
  Part<Button> mailContentBtn;
  Part<Text> mailName, sendTime;
  Part<CountdownText> deadline;
  Cells<MailShowItem> rewardContent;  // the first ones
  FIELDS(look, mailContentBtn, mailName, sendTime, deadline, rewardContent)

  void Show(const ws::MailInfo& mail);
};

class MailDialog : public UI::Dialog {
 public:
  static void ShowDialog() { UI::Show<MailDialog>(); }

  List<MailRow> mails;
  Part<Button> deleteBtn, readBtn;
  Part<Object> mailEmpty, senders;  // who writes to the player
  FIELDS(mails, deleteBtn, readBtn, mailEmpty, senders)

  void ShowStart() override;
  void Refresh() override;
};

// One mail.
class MailContentDialog : public UI::PrizeDialogWith<ws::MailInfo> {
 public:
  Part<StateRoot> look;  // Plain, Rewards, Claimed
  Part<Text> titleText, contentText;
  Part<ScrollView> scrollView;
  List<MailShowItem> rewards;
  Part<CloseButton> sureBtn;
  FIELDS(look, titleText, contentText, scrollView, rewards, sureBtn)

  void ShowStart() override;
  void Refresh() override;
};

// Asks before all mail is deleted.
class MailDeleteDialog : public UI::Dialog {
 public:
  Part<Button> sureBtn, cancelBtn;
  FIELDS(sureBtn, cancelBtn)

  void ShowStart() override;
};

// What several mails have brought together.
class MailRewardDialog : public UI::PrizeDialogWith<std::vector<ItemConf>> {
 public:
  List<CommonRewardItem> rewards;
  Part<CloseButton> sureBtn;
  FIELDS(rewards, sureBtn)

  void ShowStart() override;
};

}  // namespace game
