// Bottles, jars, sacks and dishes: what goods come in. All stand on the frame's origin, about one cell high.
#pragma once
#include "game/art/kit/MeshBuilder.h"

namespace game {

// Glazed, wet or polished.
Paint Shiny(engine::Color color);

void Bottle(MeshBuilder& m, engine::Color inside, engine::Color cap, engine::Color label);
void Jar(MeshBuilder& m, engine::Color inside, engine::Color lid);
void Sack(MeshBuilder& m, engine::Color cloth, engine::Color ribbon);
// A round plate 1 wide; food lies on it at DishTop.
inline constexpr float DishTop = 0.07f;
void Dish(MeshBuilder& m);
// Open above; what is in it begins at BowlTop and may be BowlWidth wide.
inline constexpr float BowlTop = 0.36f, BowlWidth = 0.8f;
void Bowl(MeshBuilder& m, engine::Color color);
// A striped paper box, open above at BoxTop.
inline constexpr float BoxTop = 0.56f;
void PaperBox(MeshBuilder& m, engine::Color stripes);

}  // namespace game
