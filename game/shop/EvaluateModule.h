// Asks the player for a rating when the server says so, and sends what they answer.
#pragma once
#include "game/protocol/GameFwd.h"
#include "game/protocol/game/session.pb.h"
#include "game/shell/BaseModule.h"

namespace game {

class EvaluateModule : public BaseModule {
 public:
  EvaluateModule() : BaseModule(ModuleType::Farm) {}

  // As soon as the player has nothing else open.
  void ShowDialog(const ws::PushRateGuide& message);
  void SendRateInfo(int stars, ws::RateType type, const std::string& text);
};

}  // namespace game
