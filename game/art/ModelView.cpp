#include "game/art/ModelView.h"

#include "engine/core/Run.h"
#include "game/art/ModelLibrary.h"

namespace game {

void ModelView::Show(std::string_view model, int variant) {
  if (model == model_ && variant == variant_) return;
  for (const Ref<Object>& part : parts_) {
    if (part) part->DestroyNow();
  }
  parts_.clear();
  model_ = model;
  variant_ = variant;
  size_ = {};
  if (model_.empty()) return;

  const game::Model& shape = Run::Get<ModelLibrary>().Get(model, variant);
  size_ = shape.bounds;
  for (const game::Model::Part& part : shape.parts) {
    Object* joint = Object::Create(part.name, part.parent < 0 ? object : parts_[size_t(part.parent)].Get());
    joint->layer = object->layer;
    joint->SetLocalPosition(part.pivot);
    joint->SetLocalRotation(Quat(1, 0, 0, 0));
    joint->SetLocalScale(1);
    if (part.mesh) joint->Add<Drawable>(part.mesh, look_);
    parts_.emplace_back(joint);
  }
}

void ModelView::SetVisible(bool visible) {
  if (!parts_.empty() && parts_.front()) parts_.front()->SetActive(visible);
}

void ModelView::SetLook(const Look& look) {
  look_ = look;
  for (const Ref<Object>& part : parts_) {
    if (Drawable* drawable = part ? part->Get<Drawable>() : nullptr) drawable->SetLook(look);
  }
}

Vec3 ModelView::Point(std::string_view name) const {
  if (!model_.empty()) {
    for (const ModelParts::Point& point : Run::Get<ModelLibrary>().Get(model_, variant_).points) {
      if (point.name == name) return object->ToLocal(parts_[size_t(point.part)]->ToWorld(point.position));
    }
  }
  const Vec3 middle = (size_.min + size_.max) / 2.f;
  return {middle.x, size_.max.y, middle.z};
}

}  // namespace game
