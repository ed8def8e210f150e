// Shows a model where its object stands. Each part of the model is an object below it, by the part's name, so
// that limbs, sails and lids can be moved.
#pragma once
#include <string>
#include <string_view>
#include <vector>

#include "engine/stage/Drawable.h"

namespace game {

class ModelView : public engine::Component {
 public:
  // In place of the one that was shown. As ModelLibrary takes it; "" shows nothing.
  void Show(std::string_view model, int variant = 0);
  const std::string& Model() const { return model_; }

  // Out of sight; what hangs on the object besides stays.
  void SetVisible(bool visible);
  // Of the whole model.
  void SetLook(const engine::Look& look);
  const engine::Look& GetLook() const { return look_; }

  // In the object's own space.
  const engine::Bounds& Size() const { return size_; }
  // A named place of the model, such as "Smoke", in the object's own space; its middle's top without one.
  engine::Vec3 Point(std::string_view name) const;

 private:
  std::string model_;
  int variant_ = 0;
  engine::Look look_;
  engine::Bounds size_;
  std::vector<engine::Ref<engine::Object>> parts_;
};

}  // namespace game
