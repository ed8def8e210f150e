// Something that stands on the expedition's island: a tree to clear, a ruin to repair, a workshop, a person.
// The island's state decides what happens to it; here is how that looks.
#pragma once
#include "engine/core/StopScope.h"
#include "engine/core/Task.h"
#include "engine/scene/Object.h"
#include "game/config/records/ActivityLandConfig.h"
#include "game/rules/GridUtil.h"

namespace game {

class IslandConstruction : public Component {
 public:
  static constexpr int kPerson = 20020;  // the goods that are people: they show their state by what they do
  enum State { Locked, Unlocked };

  // Makes it at its place of the layout. Null, with the cause in the log, when there is no such place or no
  // model for it.
  static IslandConstruction* Spawn(const IslandLayoutConfData& place, const IslandGoodsData& goods,
                                   State state, Object* parent);

  int id = 0;  // in the layout
  int goodId = 0;
  State state = Locked;
  IVec3 size{1, 0, 1};     // in cells
  CellRect Cells() const;  // that it covers
  const IslandGoodsData& Goods() const { return goods_; }
  // Also after the repair, until the island is loaded again.
  bool HasScaffold() const { return scaffold_ != nullptr; }

  // --- What happens to it ---
  // The scaffold goes. The camera comes to see it, and whoever has to say something about it does.
  void ChangeState();
  // At each stroke of who clears it away.
  void Shake();
  // Leaves or dust fly off it.
  void Scatter() const;
  // They tumble out of a tree that has fallen that way, and fly to their store once they have come to rest.
  void SpillLogs(Vec3 way) const;
  std::optional<ItemConf> logs;  // that it leaves
  // Higher than any rock or chest: it leans when it is struck, and falls over.
  bool IsTree() const;
  // The server has refused the repair.
  void RollbackState();
  // The thing was cleared away, and falls to pieces or into bloom. What it has to tell comes after that.
  void Destroy();

  // --- For those who walk, and for those who choose ---
  // Whether one walks round it.
  void SetNavMeshObstacle(bool on);
  bool IsObstacle() const { return isObstacle_; }
  void SetOutline(bool on);

 private:
  void InitBuildingState();
  void PlayScaffold(bool finished, bool whole);
  Task<> Finish(std::stop_token stop);

  IslandGoodsData goods_;
  IVec3 cell_{0};
  Ref<Object> scaffold_;
  StopScope talk_;
  bool isObstacle_ = true;
};

}  // namespace game
