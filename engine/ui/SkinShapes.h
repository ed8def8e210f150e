// The shapes that the skin is made of.
#pragma once
#include "engine/ui/Skin.h"

namespace engine::skin {

struct Brush {
  Painter& painter;
  Rect area;
  const SkinState& state;
  Color color, edge;  // the edge is the darker side that thick things show below
};

// The same rectangle with so much less on each side.
Rect Inset(const Rect& rect, float left, float bottom, float right, float top);
inline Rect Inset(const Rect& rect, float all) { return Inset(rect, all, all, all, all); }

// --- Windows ---
void Panel(const Brush& b);
void Card(const Brush& b);
void Title(const Brush& b);
void Awning(const Brush& b);
void Rays(const Brush& b);
void Glow(const Brush& b);  // light behind a prize, on something dark
void Halo(const Brush& b);  // round what waits to be taken, on paper
void Bubble(const Brush& b);

// --- What can be pressed. The face is the part above the lip ---
void Slab(const Brush& b);
void Disc(const Brush& b);
void CloseButton(const Brush& b);
void Ringed(const Brush& b);
void Tab(const Brush& b);
void Switch(const Brush& b);
void CheckBox(const Brush& b);
Rect Face(const Rect& area, const SkinState& state);

// --- What lies in windows ---
void Plain(const Brush& b);  // of one colour, without corners
void Pill(const Brush& b);
void Cell(const Brush& b);
void ChosenCell(const Brush& b);
void Badge(const Brush& b);
void Field(const Brush& b);
void Counter(const Brush& b);

// --- Amounts ---
void Progress(const Brush& b);
void Slider(const Brush& b);
void Ring(const Brush& b);
void Spinner(const Brush& b);

// --- Strokes ---
void Plus(const Brush& b);
void Minus(const Brush& b);
void Cross(const Brush& b);
void Back(const Brush& b);
void Forward(const Brush& b);
void Check(const Brush& b);

}  // namespace engine::skin
