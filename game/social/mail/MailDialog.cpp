#include "game/social/mail/MailDialog.h"
#include "engine/core/Phrase.h"
#include "engine/ui/Box.h"
#include "engine/ui/View.h"
#include "game/config/language/LanguageHelper.h"
#include "game/config/records/ItemConf.h"
#include "game/items/ItemCells.h"
#include "game/player/CommonItems.h"
#include "game/protocol/GameFwd.h"
#include "game/rules/SocialRules.h"
#include "game/shell/GameManager.h"
#include "game/shell/time/DateUtil.h"
#include "game/social/MailModule.h"
#include "game/social/SocialViews.h"
#include "game/ui/Dialog.h"
#include "game/ui/tips/EventTipMessage.h"
#include "game/ui/widgets/CenterFew.h"

namespace game {

VIEW(MailShowItem, View)
VIEW(MailRow, View)
VIEW(MailDialog, UI::Dialog)
VIEW(MailContentDialog, UI::Dialog)
VIEW(MailDeleteDialog, UI::Dialog)
VIEW(MailRewardDialog, UI::Dialog)

namespace {

void ShowWhatWaits() {
  std::vector<ItemConf> rewards = GameManager::MailModule().GetUnreadMailReward();
  if (!rewards.empty()) UI::Show<MailRewardDialog>(std::move(rewards));
}

}  // namespace

void MailShowItem::Show(ItemConf reward, bool isClaimed) {
  SetRewardItemInfo(reward);
  okIcon->object->SetActive(isClaimed);
}

void MailRow::Show(const ws::MailInfo& mail) {
  look->SetCurrentState(MailModule::NeedsAttention(mail) ? "Waiting" : "Done");
  mailName->Set(mail.mailtitle());
  const std::chrono::year_month_day sent(
      std::chrono::floor<std::chrono::days>(DateUtil::GetDateTime(int64_t{mail.mailtime()})));
  sendTime->Set(LanguageHelper::Format("time_md", unsigned(sent.month()), unsigned(sent.day())));
  deadline->Until(int64_t{mail.mailtime()} + kMailLifetime);
  constexpr int kRewardsInRow = 4;
  rewardContent.Show(ToItemConfs(mail.rewardinfo()) | std::views::take(kRewardsInRow),
                     [&](MailShowItem& cell, ItemConf reward) { cell.Show(reward, mail.isget()); });
  mailContentBtn->onClick.Set([mail] {
    UI::Show<MailContentDialog>(mail);
    GameManager::MailModule().SetMailRead(mail.mailid());
  });
}

void MailDialog::ShowStart() {
  readBtn->onClick.Add([] {
    if (!GameManager::MailModule().IsHaveRedPoint()) return Toast("mail_toast_read_toast");
    ShowWhatWaits();
    GameManager::MailModule().SetMailAllRead();
  });
  deleteBtn->onClick.Add([this] {
    if (GameManager::MailModule().GetAllMailInfo().empty()) return Toast("mail_toast_empty_toast");
    mails->SortAnew();  // many go at once, and the others close up behind the question
    UI::Show<MailDeleteDialog>();
  });
  Listen<MailRefreshEvent>([this] { Refresh(); });
  Refresh();
}

void MailDialog::Refresh() {
  const std::vector<ws::MailInfo> all = GameManager::MailModule().GetAllMailInfo();
  mailEmpty->SetActive(all.empty());
  constexpr size_t kFew = 2;
  senders->SetActive(all.size() <= kFew);
  // Nobody should reach for the bin while a present waits beside it.
  const bool waits = GameManager::MailModule().IsHaveRedPoint();
  deleteBtn->grey = all.empty() || waits;
  readBtn->grey = !waits;
  mails.Show(all, &ws::MailInfo::mailid, [](MailRow& row, const ws::MailInfo& mail) { row.Show(mail); });
}

void MailContentDialog::ShowStart() {
  contentText->object->SetParent(scrollView->Content().object, false);
  sureBtn->onClick.Add([this] {
    if (dialogContext.isget()) return;
    Keep({.itemList = ToItemConfs(dialogContext.rewardinfo()), .addData = AddData::Done}, *rewards->object);
    GameManager::MailModule().GetMailReward(dialogContext.mailid());
  });
  // The letter's words change with the language.
  Listen<MailRefreshEvent>([this] {
    if (const ws::MailInfo* now = GameManager::MailModule().GetMailInfoById(dialogContext.mailid()))
      dialogContext = *now;
    Refresh();
  });
  Refresh();
}

void MailContentDialog::Refresh() {
  const ws::MailInfo& mail = dialogContext;
  look->SetCurrentState(mail.rewardinfo().empty() ? "Plain" : mail.isget() ? "Claimed" : "Rewards");
  titleText->Set(mail.mailtitle());
  CenterFew(*rewards, size_t(mail.rewardinfo().size()));
  rewards.Show(
      ToItemConfs(mail.rewardinfo()),
      [isClaimed = mail.isget()](MailShowItem& cell, ItemConf reward) { cell.Show(reward, isClaimed); });

  // Only the game itself writes mail, and it may hold links.
  Box& sheet = scrollView->Content();
  contentText->Set(Phrase::Markup(mail.mailcontent()));
  contentText->Fit();
  sheet.SetSize({sheet.Size().x, contentText->GetBox().Size().y});

  sureBtn->text =
      LanguageHelper::Text(mail.isget() || mail.rewardinfo().empty() ? "confirm" : "reward_collect");
}

void MailDeleteDialog::ShowStart() {
  cancelBtn->onClick.Add([this] { Close(); });
  sureBtn->onClick.Add([this] {
    Close();
    ShowWhatWaits();
    GameManager::MailModule().RemoveAllMail();
  });
}

void MailRewardDialog::ShowStart() {
  rewards->columns = std::clamp(int(dialogContext.size()), 1, rewards->columns);
  rewards.Show(dialogContext, &CommonRewardItem::SetRewardItemInfo);
  Keep({.itemList = dialogContext, .addData = AddData::Done}, *rewards->object);
}

}  // namespace game
