// Where the screen has words, for whatever appears over it and shall hide none of them.
#pragma once
#include <vector>

#include "engine/scene/Object.h"

namespace game {

// Adds the places of the view's texts and of the labels of its buttons and tabs, in pixels of the window.
void AddWords(const Object& view, std::vector<Rect>& words);
// So much of the words would lie under something there, in square pixels.
float HiddenWords(const Rect& place, const std::vector<Rect>& words);

}  // namespace game
