#include "game/events/AIDetectiveModule.h"

#include "game/config/language/LanguageManager.h"
#include "game/protocol/game/content.pb.h"

namespace game {

ws::GetAiDetectiveListReq AIDetectiveModule::GetAiDetectiveListEvent() {
  ws::GetAiDetectiveListReq request;
  request.set_language(LanguageManager::CurrentLang());
  return request;
}

ws::GetAiDetectiveDetailReq AIDetectiveModule::GetAiDetectiveDetailEvent(int id) {
  ws::GetAiDetectiveDetailReq request;
  request.set_id(id);
  request.set_language(LanguageManager::CurrentLang());
  return request;
}

ws::SentChatMsgReq AIDetectiveModule::SentChatMsgReqEvent(std::string_view question, int id) {
  ws::SentChatMsgReq request;
  request.set_language(LanguageManager::CurrentLang());
  request.set_content(std::string(question));
  request.set_id(id);
  return request;
}

ws::ClearChatHistoryReq AIDetectiveModule::ClearCurAiDetective(int id) {
  ws::ClearChatHistoryReq request;
  request.set_id(id);
  return request;
}

}  // namespace game
