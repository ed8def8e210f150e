/*
 * Supplies the memory behind Entity's new and delete, each block with a header in front. Take
 * prefers a returned block of the same size class and otherwise cuts one from the newest slab.
 * MarkGone, or else Give, raises the header's generation, which turns older Refs null.
 */
#include "engine/scene/EntityMemory.h"

#include "engine/core/Run.h"

#if __has_feature(address_sanitizer)
#include <sanitizer/asan_interface.h>
#else
#define ASAN_POISON_MEMORY_REGION(address, size)
#define ASAN_UNPOISON_MEMORY_REGION(address, size)
#endif

namespace engine {
namespace {
constexpr size_t kStep = 32;  // sizes are rounded up to this
constexpr size_t kSlab = 256 * 1024;
}  // namespace

void* EntityMemory::Take(size_t size) {
  using Header = Entity::Header;
  // Rounds up: 33 to 64 bytes all give index 2, a block of 64.
  const size_t index = (size + kStep - 1) / kStep;
  if (index >= classes_.size()) classes_.resize(index + 1);
  SizeClass& sizeClass = classes_[index];

  Header* header;
  if (sizeClass.free) {
    header = reinterpret_cast<Header*>(sizeClass.free) - 1;
    ASAN_UNPOISON_MEMORY_REGION(sizeClass.free, index * kStep);
    sizeClass.free = sizeClass.free->next;
  } else {
    const size_t block = sizeof(Header) + index * kStep;
    // Also true for a new class, where both are null. Slabs hold whole blocks, so fresh meets end
    // exactly.
    if (sizeClass.fresh == sizeClass.end) Grow(sizeClass, block);
    header = reinterpret_cast<Header*>(sizeClass.fresh);
    sizeClass.fresh += block;
    header->generation = 0;
    header->sizeClass = static_cast<uint16_t>(index);
    header->copy = 0;
  }
  header->id = ++lastId_;
  header->gone = false;
  return header + 1;
}

void EntityMemory::Give(void* block) {
  using Header = Entity::Header;
  Header* header = static_cast<Header*>(block) - 1;
  // After MarkGone the generation is raised already; each life uses up just one.
  if (!header->gone) ++header->generation;
  header->gone = true;
  // A block whose generations are used up is not used again: an old Ref could take the new entity for its
  // own.
  if (header->generation >= Ref<Entity>::kGenerationMask) return;
  SizeClass& sizeClass = classes_[header->sizeClass];
  auto* free = static_cast<Free*>(block);
  free->next = sizeClass.free;
  sizeClass.free = free;
  // The link at the front stays readable for Take.
  ASAN_POISON_MEMORY_REGION(free + 1, header->sizeClass * kStep - sizeof(Free));
}

void EntityMemory::Grow(SizeClass& sizeClass, size_t blockSize) {
  // A block larger than kSlab gets a slab of its own.
  const size_t count = std::max<size_t>(1, kSlab / blockSize);
  slabs_.push_back(std::make_unique_for_overwrite<std::byte[]>(count * blockSize));
  sizeClass.fresh = slabs_.back().get();
  sizeClass.end = sizeClass.fresh + count * blockSize;
}

void* Entity::operator new(size_t size) { return Run::Get<EntityMemory>().Take(size); }
void Entity::operator delete(void* block) { Run::Get<EntityMemory>().Give(block); }

void Entity::MarkGone() {
  if (Head()->gone) return;
  Head()->gone = true;
  ++Head()->generation;
}

}  // namespace engine
