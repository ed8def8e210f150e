// The feed, as a page of any window with tabs.
#pragma once
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/OsaListBase.h"
#include "engine/ui/Text.h"
#include "engine/ui/View.h"
#include "game/protocol/Game.h"
#include "game/protocol/GameFwd.h"
#include "game/ui/general/TabPanelBase.h"

namespace game {

// One entry. A tap opens its sender's profile.
class NotifyInfoContent : public View {
 public:
  Part<Button> rowBtn;
  Part<Image> userAvatar, messageType;
  Part<Text> messageContent, messageTime;
  Part<Object> messageRedPoint;
  FIELDS(rowBtn, userAvatar, messageType, messageContent, messageTime, messageRedPoint)

  void SetData(const ws::SocialNotifyInfo& entry, const std::string& selectedFriendId);
};

class NotifyInfoList : public OsaListBase<ws::SocialNotifyInfo, NotifyInfoContent> {
 public:
  std::string selectedFriendId;  // where it lists the deeds between two

 private:
  void SetViewsHolderData(const Holder& holder, const ws::SocialNotifyInfo& entry) override {
    holder.cell->SetData(entry, selectedFriendId);
  }
};

// Opening it marks all as read; what was new keeps its dot meanwhile.
class SocialNotifyPanel : public TabPanelBase {
 public:
  Part<NotifyInfoList> notifyInfoList;
  Part<Object> emptyPanel;
  FIELDS(notifyInfoList, emptyPanel)

  void OpenPanel() override;

 private:
  void LoadMessagesUpDate();
};

}  // namespace game
