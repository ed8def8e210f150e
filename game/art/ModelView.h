// Shows a model where its object stands. "Body" is the object below it that holds the model, with the other
// parts, which animations move, and in their places lamps, smoke ("Smoke"), the animals of a pen ("Animal")
// and empty objects for all other points. What lives or works has an Animator too: assets/clips tells what it
// can do.
//
// People, animals and vehicles look along the object's Forward, buildings against it. Fences reach out to
// their neighbours, and nothing wild grows where a building stands.
#pragma once
#include <string>
#include <string_view>
#include <vector>

#include "engine/stage/Drawable.h"
#include "game/art/ModelLibrary.h"

namespace game {

class ModelView : public engine::Component {
 public:
  // A new object with a model.
  static engine::Object* Make(std::string_view model, engine::Object* parent = nullptr, int variant = 0);

  // Replaces the model that was shown. The name is one that ModelLibrary takes; "" shows nothing.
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
  engine::Object* AddPart(std::string_view name, engine::Object* parent,
                          const std::shared_ptr<engine::Mesh>& mesh);
  void BuildFence();
  void Build(const game::Model& model);
  void AddPoint(const ModelParts::Point& point, int number);
  void AddBehaviour(const game::Model& model);

  std::string model_;
  int variant_ = 0;
  engine::Look look_;
  engine::Bounds size_;
  std::vector<engine::Ref<engine::Object>> parts_;         // as the model has them
  std::vector<engine::Ref<engine::Component>> behaviour_;  // what the object does because of the model
};

}  // namespace game
