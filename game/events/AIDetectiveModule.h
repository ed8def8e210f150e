// What AIDetectiveDialog asks of whoever tells the stories. No server does, so nobody sends it.
#pragma once
#include <string_view>

#include "game/protocol/GameFwd.h"
#include "game/shell/BaseModule.h"

namespace game {

class AIDetectiveModule : public BaseModule {
 public:
  AIDetectiveModule() : BaseModule(ModuleType::Common) {}

  static ws::GetAiDetectiveListReq GetAiDetectiveListEvent();
  static ws::GetAiDetectiveDetailReq GetAiDetectiveDetailEvent(int id);
  static ws::SentChatMsgReq SentChatMsgReqEvent(std::string_view question, int id);
  static ws::ClearChatHistoryReq ClearCurAiDetective(int id);
};

}  // namespace game
