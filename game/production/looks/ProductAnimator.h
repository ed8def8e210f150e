// Which buildings keep animals, and what they keep.
#pragma once
#include <string>
#include <string_view>
#include <vector>

namespace game {

struct ProductAnimator {
  // Everything of a farm but its plots.
  static bool IsAnimal(int unitId);
  // The fish farm and the otters' pool, whose animals swim: see AnimControllerBase.h.
  static bool Is3DAnim(int unitId);
  static bool IsFishProduct(int unitId);
  // What stands for a product where it is chosen: in a pen the feed, elsewhere the product itself.
  static int GetShownItem(int unitId, int productId);

  struct Pen {
    int unitId = 0;
    std::string_view animal;  // its picture
    std::string_view name;    // the text key for the place, within a sentence
  };
  // One without a building for all others.
  static const Pen& GetPen(int unitId);

  // --- Animals as pictures: no building has any yet, the game's animals are models ---
  enum class AnimalState { Sleep, Eat, Idle };
  // The folder for such pictures, like "Anim/Cow/Eat"; empty for a building that has none.
  static std::string GetAnimalStateDir(int unitId, AnimalState state);
  // The pictures "0.png", "1.png" and so on in a folder, for a FramePlayer.
  static std::vector<std::string> LoadAnim(std::string_view folder);
};

}  // namespace game
