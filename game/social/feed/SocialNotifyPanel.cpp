#include "game/social/feed/SocialNotifyPanel.h"
#include "engine/ui/View.h"
#include "game/protocol/GameFwd.h"
#include "game/shell/GameManager.h"
#include "game/social/SocialRecordModule.h"
#include "game/social/SocialViews.h"
#include "game/social/profile/VisitUserHomeDialog.h"
#include "game/ui/general/TabPanelBase.h"

namespace game {

VIEW(NotifyInfoContent, View, "Social/NotifyInfoContent")
WIDGET(NotifyInfoList)
VIEW(SocialNotifyPanel, View, "Social/SocialNotifyPanel")

void NotifyInfoContent::SetData(const ws::SocialNotifyInfo& entry, const std::string& selectedFriendId) {
  userAvatar->sprite = FaceOf(entry.fromuser().faceurl());
  messageContent->Set(SocialRecordModule::GetNotifyTypeContent(entry, selectedFriendId));
  messageType->sprite = SocialRecordModule::GetNotifyTypeSprite(entry);
  messageTime->Set(TimeSince(entry.createtime()));
  messageRedPoint->SetActive(entry.status() == 0);
  rowBtn->onClick.Set([sender = entry.fromuser()] { VisitUserHomeDialog::ShowDialog(sender); });
}

void SocialNotifyPanel::OpenPanel() {
  TabPanelBase::OpenPanel();
  notifyInfoList->SetItems({});
  LoadMessagesUpDate(false);
  GameManager::SocialRecordModule().PanelNotifyInfoAllRead();
  Listen<RefreshSocialNotifyList>(
      [this](const RefreshSocialNotifyList& change) { LoadMessagesUpDate(change.IsNewInfo); });
  notifyInfoList->onPullReleased.Set([](int sign) {
    if (sign < 0) GameManager::SocialRecordModule().PanelUpdateNotifyList();
  });
}

// New entries come before the rows that are there, older pages after them.
void SocialNotifyPanel::LoadMessagesUpDate(bool isNewInfo) {
  const std::vector<ws::SocialNotifyInfo> all =
      GameManager::SocialRecordModule().GetSocialNotifyInfoByCanShowType();
  const int more = std::max(0, int(all.size()) - notifyInfoList->Count());
  if (isNewInfo)
    notifyInfoList->AddItemsAt(0, {all.begin(), all.begin() + more});
  else
    notifyInfoList->InsertItemsAtEnd({all.end() - more, all.end()});
  emptyPanel->SetActive(all.empty());
}

}  // namespace game
