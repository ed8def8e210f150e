// Cuts off what lies below its object's plane, as of a thing that rises out of a box.
#pragma once
#include "engine/render/MeshData.h"
#include "engine/stage/Drawable.h"

namespace game {

class PlaneClipMultipleMat : public Component {
 public:
  // The drawable shows what is left of that mesh from now on. It is cut anew whenever one of the two has
  // moved, so keep it small.
  void Add(Drawable& drawable, MeshData whole) { clipped_.push_back({&drawable, std::move(whole)}); }
  // Its normal, and minus its distance from the origin.
  Vec4 Plane() const;

  void LateUpdate() override;

 private:
  struct Clipped {
    Ref<Drawable> drawable;
    MeshData whole;
    Vec4 cutAt{0};  // in the mesh's own space
  };
  std::vector<Clipped> clipped_;
};

}  // namespace game
