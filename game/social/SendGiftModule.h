// Gifts among friends, thank-you gifts and clover chests.
#pragma once
#include "game/protocol/GameFwd.h"
#include "game/shell/BaseModule.h"

namespace game {

// Pending
class SendGiftModule : public BaseModule {
 public:
  SendGiftModule() : BaseModule(ModuleType::Farm) {}

  void OnPushSendFriendGiftInfo(const ws::SendFriendGiftInfo& message) {}
  void OnPushSendFriendGiftCount(const ws::SendFriendGiftCount& message) {}
  void OnPushSendHelperGiftInfo(const ws::PushSendHelperGiftInfo& message) {}
  void OnPushSendFriendHelpGiftInfo(const ws::SendFriendHelpGiftInfo& message) {}
  void OnPushCloverBox(const ws::PushCloverChestInfo& message) {}
  void OnGetCloverRewards(const ws::CloverExchangeBoxResp& message) {}
  void OnGetUserSendGiftResp(const ws::GetUserSendGiftResp& message) {}
  void OnGetUserHelpGift(const ws::GetUserHelpGiftResp& message) {}
  int cloverMax = 0;
  void AddGiftInfos(const Repeated<ws::SendGiftInfo>& gifts) {}
};

}  // namespace game
