// Memory for objects and components: blocks of one size class side by side, reused last in, first out.
// A block's header is never given back while the run lasts; that is what lets a Ref look at it safely.
#pragma once
#include <memory>
#include <vector>

#include "engine/scene/Entity.h"

namespace engine {

class EntityMemory {
 public:
  void* Take(size_t size);
  void Give(void* block);

 private:
  struct Free {
    Free* next;
  };
  struct SizeClass {
    Free* free = nullptr;
    std::byte* fresh = nullptr;  // the part of the newest slab that was never used
    std::byte* end = nullptr;
  };
  void Grow(SizeClass& sizeClass, size_t blockSize);

  std::vector<SizeClass> classes_;
  std::vector<std::unique_ptr<std::byte[]>> slabs_;
  int32_t lastId_ = 0;
};

}  // namespace engine
