// Draws models to a PNG file, to be judged by eye:
//   tools/build debug gallery && build/debug/gallery models.png 160 cow bakery wheat/2
#include <cstdlib>

#include "engine/core/Run.h"
#include "game/art/ModelLibrary.h"
#include "game/art/Portrait.h"

using namespace engine;

int main(int count, char** arguments) {
  Run run;
  const int size = std::atoi(arguments[2]);
  const auto detail = game::Detail(std::getenv("DETAIL") ? std::atoi(std::getenv("DETAIL")) : 2);
  const float turn = std::getenv("TURN") ? float(std::atof(std::getenv("TURN"))) : 22;
  std::vector<std::string> names(arguments + 3, arguments + count);
  const int columns = std::max(1, std::min(int(names.size()), 1600 / size)),
            rows = (int(names.size()) + columns - 1) / columns;
  Bitmap sheet{{columns * size, rows * size}, {}};
  sheet.pixels.resize(size_t(sheet.size.x) * sheet.size.y * 4);
  for (size_t i = 0; i < sheet.pixels.size(); i++) sheet.pixels[i] = std::array{0xE9, 0xDC, 0xC0, 255}[i % 4];
  for (size_t i = 0; i < names.size(); i++) {
    const MeshData whole = game::ModelLibrary::Shape(names[i], 0, detail).Whole();
    const Bitmap icon = game::Portrait(whole, size, {.turn = turn});
    const int left = int(i) % columns * size, low = (rows - 1 - int(i) / columns) * size;
    for (int y = 0; y < size; y++) {
      for (int x = 0; x < size; x++) {
        const uint8_t* from = &icon.pixels[(size_t(y) * size + x) * 4];
        uint8_t* to = &sheet.pixels[(size_t(low + y) * sheet.size.x + left + x) * 4];
        for (int c = 0; c < 3; c++) to[c] = uint8_t((from[c] * from[3] + to[c] * (255 - from[3])) / 255);
      }
    }
    fmt::print("{} {} triangles\n", names[i], whole.indices.size() / 3);
  }
  return sheet.SavePng(arguments[1]) ? 0 : 1;
}
