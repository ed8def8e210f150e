// Fine pictures of a moving view, for machines that have time for few pixels only: each picture adds to what
// was seen before, where that is now.
#pragma once
#include <array>

#include "engine/render/RestingView.h"

namespace engine {

class MovingView {
 public:
  // The program that shows the newest of the pictures, in use: it only has to fill Newest(). `depth` is the
  // same picture's. The first one is shown as it is.
  void Use(Shaders& shaders, const RestingView& pictures, const gl::Texture& depth, const Mat4& toClip,
           IVec2 size);
  const gl::Framebuffer& Newest() const { return shown_[newest_]; }

  // What was last seen of the view has been drawn in another way, and stays as it is until the next picture.
  void Follow(const gl::Texture& seen, const Mat4& toClip) { before_ = &seen, toClip_ = toClip; }

 private:
  std::array<gl::Framebuffer, 2> shown_;  // the newest and the one before
  size_t newest_ = 0;
  const gl::Texture* before_ = nullptr;  // what was last seen,
  Mat4 toClip_{0};                       // and how
};

}  // namespace engine
