/*
 * Draws a camera's view into a picture of its own, then paints that into the UI box.
 */
#include "engine/stage/SceneImage.h"

#include "engine/core/Run.h"
#include "engine/render/Painter.h"
#include "engine/stage/Camera.h"
#include "engine/stage/Stage.h"

namespace engine {

void SceneImage::Paint(Painter& painter) {
  if (!camera || !painter.Draws()) return;
  // Rounded to whole pixels and at least 1 each way, so an empty box still gets a valid
  // framebuffer.
  const IVec2 size = glm::max(IVec2(GetBox().OnScreen().Size() + 0.5f), IVec2(1));
  if (picture_.Size() != size) picture_ = gl::Framebuffer(size, gl::Format::Rgba8);
  picture_.Clear();
  Run::Get<Stage>().Draw(*camera, picture_);
  painter.Picture(picture_.Color(), GetBox().Local());
}

}  // namespace engine
