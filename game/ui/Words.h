// Where the screen has words and things, for whatever appears over it and shall hide none of them.
#pragma once
#include <optional>
#include <vector>

#include "engine/scene/Object.h"

namespace game {

// Adds the places of the view's texts and of the labels of its buttons, tabs and bars, in pixels of the
// window.
void AddWords(const Object& view, std::vector<Rect>& words);
// The same of texts with a plate behind them: titles, which tell the player where they are, and counters; and
// of the pieces of a game's board.
// Those of faded windows count too, since a window returns when the one above it closes.
void AddTitles(const Object& view, std::vector<Rect>& titles);
// The same of its buttons that can be tapped now.
void AddButtons(const Object& view, std::vector<Rect>& buttons);
// Every canvas but the one of that view.
std::vector<const Object*> OtherCanvases(const Object& view);
// So much of the words would lie under something there, in square pixels.
float HiddenWords(const Rect& place, const std::vector<Rect>& words);

// What a notice, somebody's words or an arrow would hide. Where the screen is full, something has to lie
// under it: rather pictures than words, and rather words than buttons.
struct Sights {
  std::vector<Rect> words, pictures;
  std::vector<Rect> buttons;  // for what would take their taps
  std::vector<Rect> kept;     // never hidden: what the notice is about, titles and crosses

  void Add(const Object& view);
  // From now on the face of that thing of the scene is spared like words, too.
  static void AddFace(const Object& thing);
  // All that is on the screen, but for the notice's own canvas.
  static Sights Beside(const Object& notice);
  // The number of the first of those places that hides least, and lies on the screen.
  size_t Clearest(const std::vector<Rect>& places) const;
};

// Where the camera sees a thing of the scene, in pixels of the window. Nothing without a body, or when a part
// of that is behind the camera.
std::optional<Rect> PlaceOfThing(const Object* thing);

}  // namespace game
