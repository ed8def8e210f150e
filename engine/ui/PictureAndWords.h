// Where a button or a toggle has its picture, and its words beside that. On one that is about as high as wide
// they stand below it.
#pragma once
#include "engine/core/Math.h"

namespace engine {

struct PictureAndWords {
  Rect picture, words;

  // A picture without words is in the middle.
  PictureAndWords(const Rect& room, bool hasWords) {
    if (hasWords && room.width < 1.4f * room.height) {
      const float size = 0.72f * room.height;
      picture = {room.Center().x - size / 2, room.Top() - size, size, size};
      words = {room.x, room.y, room.width, 0.34f * room.height};
      return;
    }
    const float size = room.height, air = 0.18f * size;  // on both sides of the words
    picture = {hasWords ? room.x : room.Center().x - size / 2, room.y, size, size};
    words = {room.x + size + air, room.y, room.width - size - 2 * air, size};
  }
};

}  // namespace engine
