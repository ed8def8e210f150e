/*
 * Makes the player's walking figure on first request, hides it between walks, and gives it the
 * player's present looks whenever it is shown again.
 */
#include "game/scene/walk/ThirdPersonModule.h"

#include "game/art/ModelView.h"
#include "game/scene/InitGameModule.h"
#include "game/scene/walk/ThirdPersonNpcController.h"
#include "game/shell/GameManager.h"
#include "game/social/FriendsDataManager.h"
#include "game/social/SocialViews.h"

namespace game {

ThirdPersonNpcController* ThirdPersonModule::ThirdPersonNpc() {
  // Empty before the first walk, and again when the figure has gone with the island.
  if (!avatar_) {
    Object* parent = GameManager::InitGameModule().npcParent;
    if (!parent) return nullptr;
    avatar_ = ModelView::Make("", parent);
    avatar_->name = "ThirdPersonNpc";
  }
  avatar_->Get<ModelView>()->Show(
      FigureOf(FriendsDataManager::MyInfo()));  // who may have another face by now
  avatar_->SetActive(true);
  // The figure is kept, so a second walk must find its controller, not add another.
  return avatar_->GetOrAdd<ThirdPersonNpcController>();
}

void ThirdPersonModule::ThirdPersonNpcHide() {
  if (avatar_) avatar_->SetActive(false);
}

}  // namespace game
