// The feed, as a page of any window with tabs.
#pragma once
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/OsaListBase.h"
#include "engine/ui/Text.h"
#include "engine/ui/View.h"
#include "engine/ui/state/StateRoot.h"
#include "game/protocol/Game.h"
#include "game/protocol/GameFwd.h"
#include "game/rules/SocialRules.h"
#include "game/social/feed/AgeText.h"
#include "game/ui/general/TabPanelBase.h"

namespace game {

// One entry. A tap opens its sender's profile. Where something waits that the entry tells of, such as a
// present on the island, or what a visitor has written on the board, `goBtn` leads there.
class NotifyInfoContent : public View {
 public:
  Part<StateRoot> look;
  Part<Button> rowBtn, goBtn;
  Part<Image> userAvatar, messageType;
  Part<Text> messageContent;
  Part<AgeText> messageTime;
  Part<Object> messageRedPoint;
  FIELDS(look, rowBtn, goBtn, userAvatar, messageType, messageContent, messageTime, messageRedPoint)

  void SetData(const ws::SocialNotifyInfo& entry, const std::string& selectedFriendId);

 private:
  void ShowWay(const ws::SocialNotifyInfo& entry);
};

class NotifyInfoList : public OsaListBase<ws::SocialNotifyInfo, NotifyInfoContent> {
 public:
  std::string selectedFriendId;  // where it lists the deeds between two

 private:
  void SetViewsHolderData(const Holder& holder, const ws::SocialNotifyInfo& entry) override;
};

// Opening it marks all as read. What was new keeps its dot until the player has followed it, or leaves.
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
