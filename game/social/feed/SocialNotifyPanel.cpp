#include "game/social/feed/SocialNotifyPanel.h"
#include "engine/ui/View.h"
#include "game/protocol/GameFwd.h"
#include "game/scene/hud/TheUI.h"
#include "game/shell/GameManager.h"
#include "game/shell/Situation.h"
#include "game/social/SendGiftModule.h"
#include "game/social/SocialMessageBoardModule.h"
#include "game/social/SocialRecordModule.h"
#include "game/social/SocialViews.h"
#include "game/social/feed/MessageBoardDialog.h"
#include "game/social/profile/VisitUserHomeDialog.h"
#include "game/tasks/TaskModule.h"
#include "game/ui/UIModule.h"
#include "game/ui/general/TabPanelBase.h"

namespace game {

VIEW(NotifyInfoContent, View)
WIDGET(NotifyInfoList)
VIEW(SocialNotifyPanel, View)

namespace {

// A present of that player's that stands on the island.
std::optional<TaskCondition> PresentOf(const ws::UserInfo& sender) {
  const SendGiftModule& gifts = GameManager::SendGiftModule();
  for (const auto& [id, gift] : gifts.GiftInfos()) {
    if (gift.userinfo().userid() != sender.userid() || !gifts.GetGiftBox(id)) continue;
    TaskCondition present;
    present.set_condtype(int(TaskType::GetFriendGift));
    present.set_condneedid(int(id));
    return present;
  }
  return {};
}

// Such a hint: as long as there is one, the thing waits.
std::optional<TaskCondition> HintOf(std::initializer_list<TaskType> types) {
  for (const TaskCondition& hint : GameManager::TaskModule().TaskConditionInfos)
    if (std::ranges::count(types, TypeOf(hint)) > 0) return hint;
  return {};
}

// Whether the player has yet to read what that visitor has written on their board.
bool HasWritten(const ws::UserInfo& visitor) {
  constexpr int kUnread = 0;
  return std::ranges::any_of(GameManager::SocialMessageBoardModule().MsgList(), [&](const ws::MsgInfo& post) {
    return post.state() == kUnread && post.sender().userid() == visitor.userid();
  });
}

// What waits for the player that such news tell of. Most are only about who has sent them.
std::optional<TaskCondition> WhatWaits(SocialNotifyType type, const ws::UserInfo& sender) {
  if (sender.userid() == Run::Get<GameManager>().MyUserId()) return {};
  switch (type) {
    case SocialNotifyType::SendGift:
      return PresentOf(sender);
    case SocialNotifyType::BuyItem:
      return HintOf({TaskType::ReceiveTrading});
    case SocialNotifyType::HelpOrder:
      return HintOf({TaskType::FreightStationSendNote, TaskType::PortSendNote});
    default:
      return {};
  }
}

bool LeadsToBoard(SocialNotifyType type, const ws::UserInfo& sender) {
  return type == SocialNotifyType::VisitFarm && HasWritten(sender);
}

}  // namespace

void FollowNews(SocialNotifyType type, const ws::UserInfo& sender) {
  if (LeadsToBoard(type, sender)) return MessageBoardDialog::ShowDialog();
  const std::optional<TaskCondition> waits = WhatWaits(type, sender);
  if (!waits) return VisitUserHomeDialog::ShowDialog(sender);
  GameManager::UIModule().CloseAllUIDialogAndFrame();
  Run::Get<TheUI>().CloseAllUI();
  GameManager::TaskModule().PerformTask(*waits);
}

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
  const auto type = SocialNotifyType(entry.notifytype());
  const ws::UserInfo& sender = entry.fromuser();
  look->SetCurrentState(IsVisiting()                 ? "Plain"
                        : LeadsToBoard(type, sender) ? "Written"
                        : WhatWaits(type, sender)    ? "Waiting"
                                                     : "Plain");
  goBtn->onClick.Set([type, sender] { FollowNews(type, sender); });
}

void NotifyInfoList::SetViewsHolderData(const Holder& holder, const ws::SocialNotifyInfo& entry) {
  holder.cell->SetData(entry, selectedFriendId);
  holder.cell->rowBtn->onClick.Add([this, index = holder.ItemIndex, seen = entry]() mutable {
    seen.set_status(1);
    SetItem(index, seen);
  });
}

void SocialNotifyPanel::OpenPanel() {
  TabPanelBase::OpenPanel();
  notifyInfoList->SetItems({});
  LoadMessagesUpDate();
  GameManager::SocialRecordModule().PanelNotifyInfoAllRead();
  Listen<RefreshSocialNotifyList>([this] { LoadMessagesUpDate(); });
  notifyInfoList->onPullReleased.Set([](int sign) {
    if (sign < 0) GameManager::SocialRecordModule().PanelUpdateNotifyList();
  });
}

void SocialNotifyPanel::LoadMessagesUpDate() {
  notifyInfoList->SetItems(GameManager::SocialRecordModule().GetSocialNotifyInfoByCanShowType());
  emptyPanel->SetActive(notifyInfoList->Count() == 0);
}

}  // namespace game
