// The last picture of what the main camera saw while it was blurred, or none: it may come and go over sharp
// ones.
#pragma once

namespace engine {

namespace gl {
class Framebuffer;
}

struct LastBlur {
  const gl::Framebuffer* picture = nullptr;
};

}  // namespace engine
