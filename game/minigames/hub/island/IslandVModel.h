// What the game knows of the island that the player is on: what stands there still, which areas are open, and
// how many times at once the player works. The scene builds itself by it, and IslandModule keeps it up to
// date.
#pragma once
#include <map>
#include <memory>
#include <set>
#include <vector>

#include "engine/animation/Tween.h"
#include "engine/core/Math.h"
#include "engine/scene/Object.h"

namespace game {

class IslandConstruction;

// A place whose thing was cleared away or repaired, as the server has it.
struct IslandGoodInfo {
  int id = 0;
  int64_t finishTime = 0;  // when it grows again; 0: never
};

struct IslandModel {
  int activityId = 0;     // the event for which the island is entered
  int curActivityId = 0;  // the one for which the scene was built
  int currentIslandId = 0;
  std::vector<IslandGoodInfo> goods;

  void Reset() { *this = {.activityId = activityId}; }
};

// Some of the multiples that the player may choose, by the power that is left.
struct IMultiplySourceProvider {
  virtual ~IMultiplySourceProvider() = default;
  virtual std::vector<int> GetAllowedMultipliers(int power) const = 0;
};
// Those of the configuration.
struct ComMultiplySourceProvider : IMultiplySourceProvider {
  std::vector<int> GetAllowedMultipliers(int power) const override;
};

class IslandVModel {
 public:
  static constexpr int kCurrentNpcId = 1010210;  // who talks to the player there

  IslandModel model;
  bool getPushIsLandInfo = false;  // the server has told about the island since the player came
  std::vector<int> unlockedAreaId = {0};
  std::set<int> conversationOverIds;  // that were heard
  int currentConversationId = 0;

  // The player goes to that island, for that event.
  void SetNext(int activityId, int islandId);
  // True when the scene has to be built anew, as for each new event. All but the server's goods is forgotten
  // then.
  bool IfInitCurrentIsland();
  void Reset() { model.Reset(); }
  bool IsCollected(int id) const;

  // --- What stands there, by its place ---
  // Null for what doesn't, and for what was repaired.
  IslandConstruction* GetConstruction(int id) const;
  // In the order of their places.
  std::vector<IslandConstruction*> GetConstructions() const;
  void AddConstruction(int id, IslandConstruction& construction);
  void RemoveConstruction(int id);  // it was cleared away, and is destroyed
  void UnlockConstruction(int id);  // it was repaired
  // The thing only looks repaired: it keeps its place, and its cells stay covered.
  void ChangeConstructionState(int id);
  // The server has refused the repair. Nothing happens for a thing that was cleared away.
  void RollbackConstruction(int id);
  // Whether the thing isn't hemmed in: at least one of the cells around it is free.
  bool IfCanPlace(int id) const;

  // --- Areas ---
  // With those that the server's goods have opened.
  const std::vector<int>& GetUnlockAreaId();
  static int GetUnlockAreaId(int id);  // that this place opens; 0 for none
  bool IsUnlocked(int areaId) const;
  // The cloud over it, which shrinks away. What stands below a cloud is out of sight: at the cloud's edge it
  // would look open.
  void AddArea(int areaId, Object& cloud);
  void RemoveArea(int areaId);
  // The clouds of an area are on their way out.
  bool AreCloudsLifting() const { return lifting_.Running(); }
  // On the ground, to the middle of the nearest puff.
  float DistanceToClouds(Vec3 place) const;

  // --- Multiples ---
  int GetMultiply(int islandId) const;
  void SetMultiply(int multiply) { multiplies_[model.currentIslandId] = multiply; }
  std::vector<int> GetSelectMultiplyList(int power) const;
  void AddMultiplySourceProvider(std::shared_ptr<IMultiplySourceProvider> source);
  void RemoveMultiplySourceProvider(const std::shared_ptr<IMultiplySourceProvider>& source) {
    std::erase(sources_, source);
  }

  // The cells on which nothing can stand. Only the developers' grid editor shows them.
  std::vector<IVec3> unplacedMapOrigin;
  void LoadUnPlaceableMap();

 private:
  struct Thing {
    Ref<IslandConstruction> construction;
    std::vector<IVec3> cells;
  };
  std::vector<Object*> ThingsIn(int areaId) const;
  void Cover(Thing& thing, int id);
  void Uncover(const Thing& thing);

  std::map<int, Thing> constructions_, rollback_;
  std::map<int, Ref<Object>> areas_;
  Tween lifting_;
  std::map<std::pair<int, int>, int> covered_;  // how many things stand on a cell
  std::map<int, int> multiplies_;               // by island
  std::vector<std::shared_ptr<IMultiplySourceProvider>> sources_ = {
      std::make_shared<ComMultiplySourceProvider>()};
};

}  // namespace game
