// What work looks like. What it is worth is reckoned elsewhere: see game/rules/Pace.h.
#include "game/npc/fsm/NpcActionController.h"
#include "game/npc/fsm/NpcMoveUtil.h"
#include "game/npc/fsm/NpcStates.h"
#include "game/npc/stamina/FarmerBuildPos.h"

namespace game {
namespace {

using Type = NpcActionStateType;
using enum NpcPose;
using enum NpcSkillBuildType;

// For those who stop at each side of a building.
NpcManner Round(Type type, std::vector<NpcPose> poses) {
  return {.type = type, .timeOut = 20, .moveEndDelay = 5, .endPoses = std::move(poses)};
}

// With a skill they work through its station, and this state doesn't walk them to the building;
// without one they go round it. A second later it finishes either way, so that something else can
// be chosen.
class NpcProduceProduct : public NpcActionBase {
 public:
  NpcProduceProduct() : NpcActionBase(Round(Type::Productive, {Hammer})) {}

 private:
  Task<> DealAction(std::stop_token stop) override {
    if (const int skill = owner->WorkingSkillLevel()) {
      owner->CallSkillBuild(skill == 1 ? WindStation : BicycleEnergyStation, data.targetConstruction);
      // An agent still switched on tells that they weren't seated. The pose of somebody who was is
      // left alone.
      if (owner->GetAgent().ActiveAndEnabled()) owner->PlayAnimation(Idle);  // no seat was free
    } else {
      co_await WalkIfFar(stop);
      co_await MoveBuild(data.targetConstruction, stop);
    }
    co_await Delay(1, stop);
    OnFinish();
  }
};

// At skill 1 they operate the drone station, at 2 they call a cloud, otherwise they water by hand,
// and the pose gets eight seconds before the state finishes. The skill is read after the walk, so
// a change on the way counts.
class NpcPlantingProduct : public NpcActionBase {
 public:
  NpcPlantingProduct() : NpcActionBase({Type::Productive}) {}

 private:
  Task<> DealAction(std::stop_token stop) override {
    co_await WalkIfFar(stop);
    const int skill = owner->WorkingSkillLevel();
    owner->PlayAnimation(skill == 1 ? Operate : skill == 2 ? Call : Water);
    if (skill == 1) owner->CallSkillBuild(DroneIrrigationCenter, data.targetConstruction);
    if (skill == 2) owner->SetCloudTarget(data.targetConstruction);
    co_await Delay(8, stop);
    OnFinish();
  }
};

class NpcFeedingProduct : public NpcActionBase {
 public:
  NpcFeedingProduct() : NpcActionBase({.type = Type::Productive, .endPoses = {Scatter}}) {}

 private:
  Task<> DealAction(std::stop_token stop) override {
    const int skill = owner->WorkingSkillLevel();
    // Has to precede the walk. The whole move is replaced, so speed and stop distance fall back to
    // 0.8 and 1 and a requested teleport is dropped. Without a skill the place of the request
    // stands.
    if (skill != 0 && data.targetConstruction)
      data.move = {NpcMoveUtil::GetNearestFreePosition(*data.targetConstruction->object)};
    co_await WalkIfFar(stop);
    if (skill != 0) {
      owner->PlayAnimation(Call);
      owner->CallSkillBuild(skill == 1 ? FeedingCenter01 : FeedingCenter02, data.targetConstruction);
    } else {
      co_await MoveBuild(data.targetConstruction, stop);
    }
    co_await Delay(8, stop);
    OnFinish();
  }

  std::vector<Vec3> GetBuildPosList(Construction& building) const override {
    // A building that has no FarmerBuildPos falls back to the places used for other work.
    const FarmerBuildPos* pen = FarmerBuildPos::Of(&building);
    return pen ? pen->GetAllActionPos() : NpcActionBase::GetBuildPosList(building);
  }
};

class NpcBuildingProduct : public NpcActionBase {
 public:
  NpcBuildingProduct() : NpcActionBase(Round(Type::Productive, {Hammer, Water})) {}

 private:
  Task<> DealAction(std::stop_token stop) override {
    co_await MoveBuild(data.targetConstruction, stop);
    // Keeps at least a frame between two rounds, even if MoveBuild returns without having waited;
    // otherwise finishing and being sent back could repeat within one frame.
    co_await NextFrame(stop);
    OnFinish();
  }
};

// --- Harvests go on until something else is asked for ---

// Of makers and of herders.
class NpcProduceHarvest : public NpcActionBase {
 public:
  NpcProduceHarvest() : NpcActionBase(Round(Type::Harvest, {Scratch})) {}

 private:
  Task<> DealAction(std::stop_token stop) override {
    co_await WalkIfFar(stop);
    co_await MoveBuild(data.targetConstruction, stop);
  }
};

class NpcPlantingHarvest : public NpcActionBase {
 public:
  NpcPlantingHarvest() : NpcActionBase({Type::Harvest}) {}

 private:
  Task<> DealAction(std::stop_token stop) override {
    co_await WalkIfFar(stop);
    // The method returns right after this without OnFinish, and the pose stays on.
    owner->PlayAnimation(Water);
  }
};

// A fold over the comma operator, which registers one new state for each listed type, from left to
// right.
template <class... States>
void Register(NpcMachine& machine) {
  (machine.RegisterState(std::make_unique<States>()), ...);
}

}  // namespace

// Each job named here gets one Productive state. Makers and herders share the state for harvests,
// planters have their own, and builders get none. For other jobs nothing is registered.
void RegisterWorkStates(NpcMachine& machine, NpcType job) {
  if (job == NpcType::Peasantry) Register<NpcPlantingProduct, NpcPlantingHarvest>(machine);
  if (job == NpcType::Factory) Register<NpcProduceProduct, NpcProduceHarvest>(machine);
  if (job == NpcType::Farmers) Register<NpcFeedingProduct, NpcProduceHarvest>(machine);
  if (job == NpcType::Worker) Register<NpcBuildingProduct>(machine);
}

}  // namespace game
