// Turns an icon into a sticker: a white edge all round it and a soft shadow below right.
#pragma once
#include "engine/render/Bitmap.h"

namespace engine {

// The picture in another size, smoothly.
Bitmap Resize(const Bitmap& image, IVec2 size);

// How far a sticker reaches beyond its icon on every side.
int StickerMargin(float edge);

// `edge` is the white edge's width in pixels. The result is larger than the icon by the margin on every side.
Bitmap MakeSticker(const Bitmap& icon, float edge);

}  // namespace engine
