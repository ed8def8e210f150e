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

// What waits for the player that the entry tells of. Most news are only about who has sent them.
std::optional<TaskCondition> WhatWaits(const ws::SocialNotifyInfo& entry) {
  if (entry.fromuser().userid() == Run::Get<GameManager>().MyUserId()) return {};
  switch (SocialNotifyType(entry.notifytype())) {
    case SocialNotifyType::SendGift:
      return PresentOf(entry.fromuser());
    case SocialNotifyType::BuyItem:
      return HintOf({TaskType::ReceiveTrading});
    case SocialNotifyType::HelpOrder:
      return HintOf({TaskType::FreightStationSendNote, TaskType::PortSendNote});
    default:
      return {};
  }
}

}  // namespace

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
  if (entry.notifytype() == int(SocialNotifyType::VisitFarm) && !IsVisiting() &&
      HasWritten(entry.fromuser())) {
    look->SetCurrentState("Written");
    return goBtn->onClick.Set(&MessageBoardDialog::ShowDialog);
  }
  const std::optional<TaskCondition> waits = IsVisiting() ? std::nullopt : WhatWaits(entry);
  look->SetCurrentState(waits ? "Waiting" : "Plain");
  if (!waits) return;
  goBtn->onClick.Set([wish = *waits] {
    GameManager::UIModule().CloseAllUIDialogAndFrame();
    Run::Get<TheUI>().CloseAllUI();
    GameManager::TaskModule().PerformTask(wish);
  });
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
