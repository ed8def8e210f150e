#include "game/scene/walk/ThirdPersonModule.h"

#include "game/art/ModelView.h"
#include "game/scene/InitGameModule.h"
#include "game/scene/walk/ThirdPersonNpcController.h"
#include "game/shell/GameManager.h"

namespace game {

ThirdPersonNpcController* ThirdPersonModule::ThirdPersonNpc() {
  if (!avatar_) {
    Object* parent = GameManager::InitGameModule().npcParent;
    if (!parent) return nullptr;
    avatar_ = ModelView::Make("farmer", parent);
    avatar_->name = "ThirdPersonNpc";
  }
  avatar_->SetActive(true);
  return avatar_->GetOrAdd<ThirdPersonNpcController>();
}

void ThirdPersonModule::ThirdPersonNpcHide() {
  if (avatar_) avatar_->SetActive(false);
}

}  // namespace game
