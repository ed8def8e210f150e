/*
 * Passes a text to the host's translator and matches the answer to its message by id, with
 * translatingList_ marking what is under way and translatedDict_ keeping the successes.
 */
#include "game/socialsdk/chat/TranslateHandler.h"
#include "engine/core/Lookup.h"

namespace game {

TranslateHandler::TranslateHandler() {
  SocialSdk::Get().translateRespAction = [this](const sdk::TranslateMsg& result) { OnTranslateResp(result); };
}

void TranslateHandler::Translate(const std::string& clientMsgId, const std::string& text,
                                 const std::string& targetLang) {
  if (text.empty()) return;
  // Marked before the request, since an answer given during the call would otherwise leave the
  // mark standing.
  translatingList_.insert(clientMsgId);
  SocialSdk::Get().translateReqAction(
      sdk::TranslateMsg({.clientmsgid = clientMsgId, .text = text, .targetlang = targetLang}));
}

SocialTranslateData* TranslateHandler::TranslateByCache(const std::string& clientMsgId) {
  return FindValue(translatedDict_, clientMsgId);
}

void TranslateHandler::Clear() {
  translatingList_.clear();
  translatedDict_.clear();
}

void TranslateHandler::OnTranslateResp(const sdk::TranslateMsg& result) {
  if (result.clientmsgid().empty()) return;
  SocialTranslateData data{.translateMsg = result};
  data.displayable = data.RequestSuccess();
  if (data.displayable) translatedDict_[result.clientmsgid()] = data;
  // Cleared before the listeners are told, and after a failure too, so Translating is already
  // false for them.
  translatingList_.erase(result.clientmsgid());
  listener.translated.Raise(data);
}

}  // namespace game
