// Boards for the levels of animal tiles that have no table: each cell of a template rolls one of its codes,
// and the animals are shared out among a few kinds in threes.
#pragma once
#include <string>

#include "game/minigames/tilematch/rules/ChessMsg.h"

namespace engine {
class Random;
}

namespace game::AnimalMatch {

class RandomLevelsNew {
 public:
  // Rows, cells, and the codes that may stand there.
  using Template = std::vector<std::vector<std::vector<int>>>;
  // From rows such as "-10,(-10.1.2),-9". Throws std::runtime_error for what is no number.
  static Template ParseTemplateData(const std::vector<std::string>& rows);

  static constexpr int kEasyNumber = 3, kHardNumber = 3;  // of templates
  // Each fifth, once the first lessons are over, and some between them.
  static bool IsHard(int level);
  // The template for a new board of that level, as "Easy0".
  static std::string GetTemplate(int level, engine::Random& random);

  // The cells of a new board. Throws std::runtime_error for a template on which nothing can be played.
  static std::vector<ChessMsg> Generate(int level, const Template& chessRandomList, engine::Random& random);
};

}  // namespace game::AnimalMatch
