// A row of animals that cheer or hang their heads, filmed for the window that tells how a match has ended.
#pragma once
#include <string>
#include <vector>

#include "engine/scene/Object.h"

namespace engine {
class Image;
}

namespace game::AnimalMatch {

class ResultAnimals : public Component {
 public:
  static constexpr int kRow = 5;  // more stand in two rows
  // In the picture's place, until the picture is hidden or gone: an animal of each of those models. They
  // stand there from the start. Returns after how many seconds all of them play.
  static float Show(Image& picture, bool isVictory, const std::vector<std::string>& models);

  Ref<Object> owner;
  void Update() override;

 private:
  static float PlayShowAni(Object* animal, int index, bool isVictory);  // returns when it begins
};

}  // namespace game::AnimalMatch
