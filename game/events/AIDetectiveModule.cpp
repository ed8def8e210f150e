/*
 * Builds the requests for detective stories and returns them to the caller without sending
 * anything. The language is read at each call, so a change of language shows in the next request.
 */
#include "game/events/AIDetectiveModule.h"

#include "game/config/language/LanguageManager.h"
#include "game/protocol/game/content.pb.h"

namespace game {

ws::GetAiDetectiveListReq AIDetectiveModule::GetAiDetectiveListEvent() {
  return ws::GetAiDetectiveListReq({.language = LanguageManager::CurrentLang()});
}

ws::GetAiDetectiveDetailReq AIDetectiveModule::GetAiDetectiveDetailEvent(int id) {
  return ws::GetAiDetectiveDetailReq({.id = id, .language = LanguageManager::CurrentLang()});
}

ws::SentChatMsgReq AIDetectiveModule::SentChatMsgReqEvent(std::string_view question, int id) {
  return ws::SentChatMsgReq(
      {.language = LanguageManager::CurrentLang(), .content = std::string(question), .id = id});
}

// Carries the story's id alone, with no language.
ws::ClearChatHistoryReq AIDetectiveModule::ClearCurAiDetective(int id) {
  return ws::ClearChatHistoryReq({.id = id});
}

}  // namespace game
