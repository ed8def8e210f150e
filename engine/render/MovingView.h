// What a plain view shows, picture by picture, in all pixels of the screen. Machines without a graphics card
// have time for fewer of them: each picture of a moving view adds to what was seen before, where that is now.
#pragma once
#include <array>

#include "engine/render/RestingView.h"

namespace engine {

class MovingView {
 public:
  // Whatever shows the next picture goes to Newest(), with the depth of each place.
  void Next(const Mat4& toClip, IVec2 size);
  const gl::Framebuffer& Newest() const { return shown_[newest_].picture; }
  const gl::Framebuffer& Before() const { return shown_[1 - newest_].picture; }
  // Whether the newest one shows this view.
  bool Shows(const Mat4& toClip, IVec2 size) const {
    return Newest().Size() == size && shown_[newest_].toClip == toClip;
  }
  // The program that adds the newest of `pictures`, in use: it only has to fill Newest(). `depth` is the same
  // picture's. The first one is shown as it is.
  void Use(Shaders& shaders, const RestingView& pictures, const gl::Texture& depth) const;

 private:
  struct Shown {
    gl::Framebuffer picture;
    Mat4 toClip;
  };
  std::array<Shown, 2> shown_;  // the newest and the one before
  size_t newest_ = 0;
};

}  // namespace engine
