// The angler of the fishing game, and the tools in their hands.
#pragma once
#include "engine/animation/Animator.h"

namespace game {

// Shows that tool on everybody, and hides the others. Published on the event bus.
struct ChangeTool {
  int toolId;
};

class NpcTools : public Component {
 public:
  int toolId = 0;
  Ref<Object> handle, top;

  void Awake() override;

 private:
  Subscriptions subscriptions_;
};

// On a figure with an Animator. NpcModule moves the one that has started last.
class NpcController : public Component {
 public:
  static constexpr int kNoTool = 0, kFishToolId = 1;

  int onToolId = kNoTool;
  // Of the tool that was shown last: the line hangs on its top.
  Ref<Object> toolHandle, toolTop;

  void Start() override;
  void OnChangeTool(int toolId);
};

}  // namespace game
