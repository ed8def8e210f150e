#include "game/art/land/StillPicture.h"

#include "engine/core/HiddenWork.h"
#include "engine/core/Run.h"
#include "engine/render/Painter.h"
#include "engine/ui/Box.h"

namespace game {

void StillPicture::Paint(Painter& painter) {
  if (!painter.Draws()) return;
  const IVec2 size = glm::max(IVec2(GetBox().OnScreen().Size() + 0.5f), IVec2(1));
  if (picture_.Size() != size) {
    if (!scene_) {
      scene_ = std::make_unique<Scene>();
      scene_->shot = Arrange(scene_->world);
    }
    HiddenWork& work = Run::Get<HiddenWork>();
    if (!work.HasTime() ||
        (work.isHidden && !Run::Get<Renderer>().HasMeshes(scene_->world, scene_->shot, size))) {
      work.lacks = true;
      return;
    }
    picture_ = gl::Framebuffer(size, gl::Format::Rgba8);
    // One picture may have all its pixels, even where thirty a second may not. A plain one has more than it
    // shows: elsewhere the pictures that follow smooth its edges, but here is only this one.
    Renderer& renderer = Run::Get<Renderer>();
    const Quality usual = renderer.GetQuality();
    Quality quality{.tier = usual.tier};
    if (quality.tier == Quality::Tier::Plain) {
      quality.scale = 2;
      quality.mostPixels = 3840 * 2160;  // a very large window does without, and spares the memory
    }
    renderer.SetQuality(quality);
    renderer.Draw(scene_->world, scene_->shot, picture_);
    renderer.SetQuality(usual);
    scene_ = {};
  }
  painter.Picture(picture_.Color(), GetBox().Local());
}

}  // namespace game
