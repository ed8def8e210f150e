// The little plane on the trading post's roof. It idles now and then, and flies off with each order.
#pragma once
#include <deque>
#include <string_view>

#include "engine/animation/Animator.h"
#include "engine/core/Signal.h"

namespace game {

// Published on the event bus.
struct TradingPostBuildAnimEvent {
  bool isWorkState = false;
};

class TradingPostBuildAnim : public Component {
 public:
  static void SendTradingPostBuildWorkAnimEvent(bool isWork);

  void Start() override;
  void OnDestroy() override { subscriptions_.End(); }

  Ref<Animator> animator;

 private:
  void AcceptBuildAnimEvent(const TradingPostBuildAnimEvent& event);
  // Plays what comes next.
  void CheckBuildAnimStatePlay();

  std::deque<std::string_view> idleQueue_;
  int workCount_ = 0;  // flights that wait
  bool isWorking_ = false;
  Subscriptions subscriptions_;
};

}  // namespace game
