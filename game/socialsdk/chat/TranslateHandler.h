// Has the host translate messages, and remembers the results until the next connection.
#pragma once
#include "game/protocol/social/chat.pb.h"
#include "game/socialsdk/SocialSdk.h"

namespace game {

struct SocialTranslateData {
  bool displayable = false;  // views switch it on and off
  sdk::TranslateMsg translateMsg;

  bool RequestSuccess() const {
    return !translateMsg.clientmsgid().empty() && !translateMsg.text().empty() &&
           !translateMsg.targetlang().empty();
  }
};

struct ChatTranslateListener {
  Signal<const std::string& /*clientMsgId*/> refresh;  // for the views among themselves
  Signal<const SocialTranslateData&> translated;       // also when it has failed
};

class TranslateHandler {
 public:
  TranslateHandler();

  ChatTranslateListener listener;

  static bool IsTextContent(int contentType) {
    return contentType == sdk::Text || contentType == sdk::AtText || contentType == sdk::Quote;
  }
  // Nothing happens for an empty text.
  void Translate(const std::string& clientMsgId, const std::string& text, const std::string& targetLang);
  bool Translating(const std::string& clientMsgId) const { return translatingList_.contains(clientMsgId); }
  // Null until one has succeeded.
  SocialTranslateData* TranslateByCache(const std::string& clientMsgId);
  void Clear();

 private:
  void OnTranslateResp(const sdk::TranslateMsg& result);

  std::map<std::string, SocialTranslateData> translatedDict_;
  std::set<std::string> translatingList_;
};

}  // namespace game
