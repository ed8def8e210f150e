// A model as code has built it: parts that can move, and the places where something happens.
#pragma once
#include <string>
#include <string_view>
#include <vector>

#include "engine/render/MeshData.h"

namespace game {

// Plain leaves out bevels, hidden sides and loose leaves, for slow machines and for what is far away. Fine is
// rounder than the game needs: for pictures.
enum class Detail : uint8_t { Plain, Full, Fine };

struct ModelParts {
  // A piece with a joint. Turning its mesh round its own origin moves it as a limb, a sail or a head moves.
  struct Part {
    std::string name;    // "Body", "Head", "ArmLeft", "Sails", ...
    int parent;          // the part it hangs on, always an earlier one; -1 for the first
    engine::Vec3 pivot;  // from the parent's pivot, in units
    engine::MeshData mesh;
  };
  // A named place: "Lamp" shines at night, "Smoke" rises, "Hat_root" wears a hat.
  struct Point {
    std::string name;
    int part;               // moves with this one
    engine::Vec3 position;  // from that part's pivot, in units
  };

  std::vector<Part> parts;  // never empty; the first stands still
  std::vector<Point> points;

  // Null when the model has no such part.
  const Part* Find(std::string_view part) const;
  // Where a part's pivot rests, from the model's origin.
  engine::Vec3 Origin(int part) const;
  // All parts in their places of rest as one mesh.
  engine::MeshData Whole() const;
};

}  // namespace game
