/*
 * Keeps one tool visible on a figure: each tool listens for ChangeTool and shows or hides its own
 * object, while OnChangeTool does the same for one figure and remembers that tool's parts.
 */
#include "game/npc/fishing/NpcController.h"

#include "engine/core/EventBus.h"
#include "game/npc/NpcModule.h"
#include "game/shell/GameManager.h"

namespace game {

void NpcTools::Awake() {
  subscriptions_ +=
      Subscribe<ChangeTool>([this](const ChangeTool& event) { object->SetActive(event.toolId == toolId); });
}

void NpcController::Start() { GameManager::NPCModule().npcController = this; }

void NpcController::OnChangeTool(int toolId) {
  onToolId = toolId;
  for (NpcTools* tool : object->GetAllInChildren<NpcTools>(true)) {
    tool->object->SetActive(tool->toolId == toolId);
    if (tool->toolId != toolId) continue;
    // When no tool has this id, both refs keep what an earlier change gave them.
    toolHandle = tool->handle;
    toolTop = tool->top;
  }
}

}  // namespace game
