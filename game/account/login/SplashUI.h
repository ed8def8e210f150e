// A tip to read while the game loads, and another every few seconds.
#pragma once
#include "engine/ui/Text.h"

namespace game {

class GameTipsModule {
 public:
  // Finds them among the texts that ship with the game.
  void Init();
  // Empty when there are none.
  Phrase GetRandomTips() const;

 private:
  std::vector<std::string> tipsList_;  // keys
};

class SplashUI : public Text {
 public:
  void OnEnable() override;
  void OnDisable() override { CancelInvokes(); }

 private:
  GameTipsModule gameTipsModule_;
};

}  // namespace game
