#include "engine/ui/Skin.h"

namespace engine {

// Pending

void Skin::Draw(Painter& painter, std::string_view, const Rect& rect, const SkinState&) const {
  painter.Box(rect, 16, Color::Hex(0xFFF5E0));
}
Rect Skin::ContentOf(std::string_view, const Rect& rect, const SkinState&) const { return rect; }
TextLook Skin::TextOn(std::string_view, const SkinState&) const { return {}; }

}  // namespace engine
