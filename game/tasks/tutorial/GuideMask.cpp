/*
 * Takes a hold on the camera with each enabling, which OnDisable ends again.
 */
#include "game/tasks/tutorial/GuideMask.h"

#include "engine/core/Run.h"
#include "engine/ui/View.h"
#include "game/scene/camera/TheCamera.h"

namespace game {

WIDGET(GuideMask)

void GuideMask::OnEnable() { camera_ += Run::Get<TheCamera>().SetCameraStatic(); }

}  // namespace game
