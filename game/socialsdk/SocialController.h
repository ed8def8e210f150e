// Owns the social client's parts for groups and chat, and hands each push to all parts.
//
//   auto& chat = SocialController::Instance().integration;
//   chat.SendNormalMessage({.content = "Hello"}, friendId, SingleChatType);
#pragma once
#include "game/socialsdk/chat/ChatHandler.h"
#include "game/socialsdk/chat/ChatIntegration.h"
#include "game/socialsdk/chat/ChatNotify.h"
#include "game/socialsdk/chat/ConversationHandler.h"
#include "game/socialsdk/chat/TranslateHandler.h"
#include "game/socialsdk/groups/SocialGroup.h"
#include "game/socialsdk/users/LocalUser.h"

namespace game {

struct EventUserInfoUpdate {
  std::vector<LocalUser> localUser;
  // Null when that user isn't among them.
  const LocalUser* TryGetLocalUser(std::string_view userId) const;
};

struct EventCampModify {
  int camp = 0;
};

struct SocialSdkMsgDispatcher {
  // Every push and every reply, refusals too, after the client has stored what it says.
  Signal<const sdk::GeneralMsgData&> onReceiveMsg;
  Signal<const EventUserInfoUpdate&> onUserInfoUpdate;
  Signal<const EventCampModify&> onCampModify;

  void PublishReceiveMsg(const sdk::GeneralMsgData& message) { onReceiveMsg.Raise(message); }
  void PublishUserInfoUpdate(const EventUserInfoUpdate& event) { onUserInfoUpdate.Raise(event); }
  void PublishCampModify(const EventCampModify& event) { onCampModify.Raise(event); }
};

class SocialController {
 public:
  SocialController();
  static SocialController& Instance() { return Run::Get<SocialController>(); }

  // Before each connection: the parts give up what they waited for, and keep their listeners.
  void OnInit();

  SocialGroup group;
  ChatHandler chatHandler;
  ChatNotify chatNotify;
  ConversationHandler convHandler;
  ChatIntegration integration{chatHandler};
  TranslateHandler translate;
  SocialSdkMsgDispatcher socialSdkMsgDispatcher;

 private:
  void OnReceiveMessage(const sdk::GeneralMsgData& message);
};

}  // namespace game
