// A clan's badge, by its address.
#pragma once
#include "engine/ui/Image.h"
#include "engine/ui/View.h"

namespace game {

class ClanHeadFrame : public View {
 public:
  Part<Image> headImg;
  FIELDS(headImg)

  // An empty address leaves it as it is.
  void Setup(std::string address);
};

}  // namespace game
