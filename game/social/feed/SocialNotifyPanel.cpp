/*
 * Shows the feed and keeps it current while its page is open. Opening the page, and every
 * RefreshSocialNotifyList after that, takes the entries from SocialRecordModule, gives them to the
 * list and then has them marked as read. The list binds each entry to a cell, and the cell asks
 * the table in PeopleNews whether the entry leads anywhere.
 */
#include "game/social/feed/SocialNotifyPanel.h"
#include "engine/ui/View.h"
#include "game/protocol/GameFwd.h"
#include "game/shell/GameManager.h"
#include "game/shell/Situation.h"
#include "game/social/SocialRecordModule.h"
#include "game/social/SocialViews.h"
#include "game/social/feed/PeopleNews.h"
#include "game/social/profile/VisitUserHomeDialog.h"
#include "game/ui/general/TabPanelBase.h"

namespace game {

VIEW(NotifyInfoContent, View)
WIDGET(NotifyInfoList)
VIEW(SocialNotifyPanel, View)

void NotifyInfoContent::SetData(const ws::SocialNotifyInfo& entry, const std::string& selectedFriendId) {
  userAvatar->sprite = FaceOf(entry.fromuser());
  messageContent->Set(SocialRecordModule::GetNotifyTypeContent(entry, selectedFriendId));
  messageType->sprite = SocialRecordModule::GetNotifyTypeSprite(entry);
  messageTime->Since(entry.createtime());
  messageRedPoint->SetActive(entry.status() == 0);
  rowBtn->onClick.Set([sender = entry.fromuser()] { VisitUserHomeDialog::ShowDialog(sender); });
  ShowWay(entry);
}

void NotifyInfoContent::ShowWay(const ws::SocialNotifyInfo& entry) {
  const ws::UserInfo& sender = entry.fromuser();
  const PeopleNews::Kind* kind = PeopleNews::InFeed(entry.notifytype());
  const bool isMine = sender.userid() == Run::Get<GameManager>().MyUserId();
  const bool isVisit = kind && kind->type == SocialNotifyType::VisitFarm;
  // `kind` is null for entries the table doesn't know, so it must be tested first. The last
  // comparison lets a visit lead on only if it is a post, and the other kinds only if they are
  // not: a visit without a post stays "Plain".
  const bool leadsOn = kind && !isMine && !IsVisiting() && isVisit == SocialRecordModule::IsPost(entry);
  // `way` returns an empty function once nothing waits, so an old entry falls back to "Plain".
  const bool isWaiting = leadsOn && kind->way(sender);
  look->SetCurrentState(!isWaiting ? "Plain" : isVisit ? "Written" : "Waiting");
  if (isWaiting) goBtn->onClick.Set([news = PeopleNews{kind, sender}] { news.Follow(); });
}

void NotifyInfoList::SetViewsHolderData(const Holder& holder, const ws::SocialNotifyInfo& entry) {
  holder.cell->SetData(entry, selectedFriendId);
  // Added after SetData has set the handler that opens the profile, so one tap does both. The
  // entry is copied with its status at 1 and put back in the list, which takes away the dot of
  // this row alone.
  holder.cell->rowBtn->onClick.Add([this, index = holder.ItemIndex, seen = entry]() mutable {
    seen.set_status(1);
    SetItem(index, seen);
  });
}

void SocialNotifyPanel::OpenPanel() {
  TabPanelBase::OpenPanel();
  notifyInfoList->SetItems({});
  LoadMessagesUpDate();
  Listen<RefreshSocialNotifyList>([this] { LoadMessagesUpDate(); });
  notifyInfoList->onPullReleased.Set([](int sign) {
    if (sign < 0) GameManager::SocialRecordModule().PanelUpdateNotifyList();
  });
}

void SocialNotifyPanel::LoadMessagesUpDate() {
  // The rows are taken before all is marked as read below. The other way round, new entries could
  // arrive here without their dots.
  notifyInfoList->SetItems(GameManager::SocialRecordModule().GetSocialNotifyInfoByCanShowType());
  emptyPanel->SetActive(notifyInfoList->Count() == 0);
  // Also what comes while the player looks on.
  GameManager::SocialRecordModule().PanelNotifyInfoAllRead();
}

}  // namespace game
