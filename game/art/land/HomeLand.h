// The island that a farm stands on, and the sea round it, as game/rules/IslandPlaces.h has them.
#pragma once
#include "engine/physics/Volume.h"
#include "engine/render/RenderWorld.h"
#include "engine/render/Terrain.h"
#include "engine/scene/Object.h"
#include "game/rules/IslandPlaces.h"

namespace game {

constexpr float kSurround = 22;  // units of sea round the land; further out it looks the same everywhere

// Sandbanks round the bay: for what the player and a friend build together, and one for each thing that
// friends can have finished, in the order of their hearts.
inline constexpr engine::Vec3 kFriendsSite = places::At(48.6f, 51.3f);
inline constexpr engine::Vec3 kFriendsPresents[] = {places::At(51.6f, 51.4f), places::At(48.7f, 47.6f),
                                                    places::At(48.9f, 44.6f), places::At(48.7f, 41.7f),
                                                    places::At(58.5f, 53.2f), places::At(47.9f, 38.6f)};

inline engine::Rect Around(const engine::Rect& rect, float by) {
  return {rect.x - by, rect.y - by, rect.width + 2 * by, rect.height + 2 * by};
}

// Ground in the game's colours, all of it water yet. The area is in units, and so is the step: edges are
// exact to about that.
std::shared_ptr<engine::Terrain> MakeGround(const engine::Rect& area, float step = 0.5f);

class HomeLand : public engine::Component {
 public:
  // The rectangles, in units, are or may become the player's: no wild tree stands on their firm ground.
  explicit HomeLand(std::vector<engine::Rect> farmed = {}) : farmed_(std::move(farmed)) {}
  HomeLand(const HomeLand& other) : Component(other), farmed_(other.farmed_) {}

  void OnEnable() override;
  void OnDisable() override;
  void LateUpdate() override;

  // Whether that ray meets a rock, a wild tree or anything else here that nobody can move.
  bool MeetsWildThing(const engine::Ray& ray) const;

 private:
  void Furnish();
  void Remember(const engine::Bounds& size, const engine::Mat4& transform);
  void Dress(const engine::Terrain& ground);

  std::vector<engine::Rect> farmed_;
  std::shared_ptr<engine::Terrain> ground_;   // kept while the player is in another scene
  std::vector<engine::InstanceId> dressing_;  // rocks, palms and woods that nobody can move
  std::vector<engine::Volume> wild_;          // round each of these, and each pier, boat and the like
};

}  // namespace game
