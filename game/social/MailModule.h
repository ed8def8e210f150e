// The mailbox: mails of the server, their rewards and the unread count.
#pragma once
#include "game/protocol/GameFwd.h"
#include "game/shell/BaseModule.h"

namespace game {

// Pending
class MailModule : public BaseModule {
 public:
  MailModule() : BaseModule(ModuleType::Farm) {}

  void OnPushMailBoxInfo(const ws::PushMailBoxInfo& message) {}
  void OnPushFailureMailId(const ws::PushFailureMailId& message) {}
};

}  // namespace game
