/*
 * Decides which operations a message allows and shows a button for each of them. Show asks Offers
 * about every button, and a click hands the operation to the caller's function and then closes the
 * bubble; the work itself is the caller's.
 */
#include "game/guild/chat/ChatMsgBubble.h"

#include "engine/core/Utf8.h"
#include "engine/ui/View.h"
#include "game/config/language/LanguageManager.h"
#include "game/rules/ChatConst.h"
#include "game/socialsdk/SocialSdk.h"
#include "game/socialsdk/WSUtils.h"

namespace game {

VIEW(ChatMsgBubble, View)

namespace {

// The game speaks English and Chinese, and their scripts tell them apart.
bool IsInOwnLanguage(const MsgStruct& message) {
  const std::string text = SocialSdk::Get().localization->GetContentText(message);
  bool isChinese = false;
  for (size_t at = 0; at < text.size();) {
    const char32_t character = NextCharacter(text, at);
    // A single character in this range makes the whole text Chinese, so "ok 好" is Chinese, while
    // "123" counts as English.
    isChinese |= character >= 0x4E00 && character <= 0x9FFF;
  }
  return isChinese == LanguageManager::CurrentLang().starts_with("zh");
}

}  // namespace

// Copy, Quote and Delete fall to the default and are open to every message; the others depend on
// the sender, the kind of chat or the sending status.
bool ChatMsgBubble::Offers(ChatOperationType operation, const MsgStruct& message) {
  const bool isOwn = SocialHelper::IsSelf(message.sendID),
             isWorld = message.sessionType == ChatConst::WorldChannelChatType;
  switch (operation) {
    case ChatOperationType::Mention:
      return ChatConst::IsGroupChatType(message.sessionType);
    case ChatOperationType::Revoke:
      return isOwn && message.status == ChatConst::MsgStatusSendSuccess;
    case ChatOperationType::Translate:
      return !isOwn && (isWorld || message.sessionType == ChatConst::ClanChatType) &&
             !IsInOwnLanguage(message);
    case ChatOperationType::Report:
      return !isOwn && isWorld;
    default:
      return true;
  }
}

void ChatMsgBubble::Show(const MsgStruct& message, std::function<void(ChatOperationType)> onOperationEvent) {
  for (size_t i = 0; i < operation.size(); ++i) {
    // The index is the enum's value, so the buttons have to stay in the enum's order.
    operation[i]->object->SetActive(Offers(ChatOperationType(i), message));
    operation[i]->onClick.Add([this, i, onOperationEvent] {
      onOperationEvent(ChatOperationType(i));
      CloseBubble();
    });
  }
}

}  // namespace game
