// Changes how solid a model is, and what colour lies over it, without a jump.
#pragma once
#include "engine/core/Math.h"

namespace game {

class ModelView;

// `wash` lies over the model's colours, as thick as its alpha.
void FadeTo(ModelView& view, float alpha, engine::Color wash = {1, 1, 1, 0});

}  // namespace game
