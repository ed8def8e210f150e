/*
 * Answers the calls of skilled workers with something to see: robots, clouds, sparks and workers
 * who sit on the station. Equip picks the component by the building's name, and OnEnable
 * subscribes it to the event, filtered by type. BuildStart then makes a robot, gives it the
 * building and launches it, or adds the building to the list of one already out. What has been
 * sent out is held by Ref, since robots destroy themselves after their trip. OnDisable calls
 * Restart, which clears away the rest.
 */
#include "game/npc/stamina/NpcSkillBuildBase.h"

#include "engine/core/EventBus.h"
#include "engine/core/Random.h"
#include "game/art/ModelView.h"
#include "game/npc/fsm/NpcActionController.h"
#include "game/npc/fsm/NpcEffects.h"
#include "game/npc/stamina/NpcRobots.h"
#include "game/player/catalogue/BuildingInfo.h"
#include "game/scene/InitGameModule.h"
#include "game/shell/GameManager.h"

namespace game {
namespace {

using enum NpcSkillBuildType;
using Event = NpcSkillBuildEffectEvent;

// Sends out one robot for each worker who calls. While none is out, one stands on its "Dock".
template <class Robot>
class RobotStation : public NpcSkillBuildBase {
 public:
  RobotStation(NpcSkillBuildType type, std::string_view model) : NpcSkillBuildBase(type), model_(model) {}

  void Start() override {
    // On the body, which a scaffold hides.
    dock_ = Object::Create("Robot", object->Find("Body"));
    dock_->SetPosition(object->ToWorld(object->Get<ModelView>()->Point("Dock")));
    dock_->SetLocalRotation(FromEuler({0, 180, 0}));
    dock_->Add<ModelView>()->Show(model_);
  }
  void Update() override {
    // A robot that has ended its trip leaves an empty Ref. These must go first, or the one on the
    // dock would never show again.
    std::erase_if(robots_, [](const auto& entry) { return !entry.second; });
    dock_->SetActive(robots_.empty());
  }

 protected:
  void BuildStart(const Event& event) override {
    if (!event.build || !dock_) return;
    // The key is the worker, so a second call while their robot is out lengthens its trip instead
    // of sending another. An entry whose robot is gone is filled anew. Before Start there is no
    // dock, and calls are dropped.
    Ref<NpcRobot>& robot = robots_[event.npcController->avatarId];
    if (robot) return robot->SetEffectBuildData(*event.build);
    robot = ModelView::Make(model_, GameManager::InitGameModule().npcParent)->template Add<Robot>();
    robot->SetEffectBuildData(*event.build);
    robot->Launch(*dock_);
  }
  void Restart() override {
    // The map is emptied before the first robot is destroyed, so the loop runs over a copy that
    // nothing else can change.
    for (const auto& [npcId, robot] : std::exchange(robots_, {}))
      if (robot) robot->object->Destroy();
  }

 private:
  std::string_view model_;
  Ref<Object> dock_;
  std::map<int, Ref<NpcRobot>> robots_;
};

using NpcFlyingBuild = RobotStation<NpcFlyingRobot>;
using NpcFeedCenter = RobotStation<NpcFeedFlyRobot>;
using NpcFeedWalkBuild = RobotStation<NpcFeedWalkRobot>;

// The weather tree: a new cloud for each call, which rises where the planter stands.
class NpcCloudBuild : public NpcSkillBuildBase {
 public:
  NpcCloudBuild() : NpcSkillBuildBase(WeatherTree) {}

 private:
  void BuildStart(const Event& event) override {
    if (!event.build) return;
    auto* cloud =
        ModelView::Make("rain_cloud", GameManager::InitGameModule().npcParent)->Add<NpcCloudFlying>();
    std::erase_if(clouds_, [](const Ref<Object>& old) { return !old; });
    clouds_.emplace_back(cloud->object);
    // Must come before Launch: the cloud's trip begins by asking for its field, and ends at once
    // without one. Its home is the worker, not this building.
    cloud->SetEffectBuildData(*event.build);
    cloud->Launch(*event.npcController->object);
  }
  void Restart() override {
    for (const Ref<Object>& cloud : std::exchange(clouds_, {}))
      if (cloud) cloud->Destroy();
  }

  std::vector<Ref<Object>> clouds_;
};

// The wind and the bicycle station: makers take a place on it, and sparks fly to their workshops.
class NpcFactoryControl : public RobotStation<NpcFactoryEffect> {
 public:
  explicit NpcFactoryControl(NpcSkillBuildType type) : RobotStation(type, "") {}

  // The children of "Body" named "Saddle" become the seats, each with a wind effect of its own.
  // Only the wind station poses its workers again and again, so that they change between cranking
  // and calling.
  void Start() override {
    RobotStation::Start();
    for (Object* point : object->Find("Body")->Children())
      if (point->name == "Saddle") seats_.push_back({point, NpcEffects::Wind(*point)});
    const auto poseAll = [this] {
      for (Seat& seat : seats_) Pose(seat);
    };
    if (type == WindStation) Invoke(5, poseAll, 5);
  }

  // The station may be moved, and a worker may be gone without a word.
  void Update() override {
    RobotStation::Update();
    bool isWorking = false;
    for (Seat& seat : seats_) {
      // Done in every frame, because a worker who vanished never passed through NpcGetToStop and
      // may have left the wind on.
      if (!seat.npc) NpcEffects::Switch(seat.wind, false);
      if (!seat.npc) continue;
      isWorking = true;
      seat.npc->object->SetPosition(seat.place->Position());
      seat.npc->object->SetRotation(seat.place->Rotation() * FromEuler({0, 180, 0}));
    }
    if (Animator* animator = object->Get<Animator>()) animator->SetBool("Work", isWorking);
  }

 private:
  struct Seat {
    Ref<Object> place;
    Ref<Particles> wind;
    Ref<NpcActionController> npc;
  };

  // With null it finds the first free seat, as an empty Ref compares equal to null.
  Seat* SeatOf(const NpcActionController* npc) {
    const auto found = std::ranges::find_if(seats_, [&](const Seat& seat) { return seat.npc.Get() == npc; });
    return found == seats_.end() ? nullptr : &*found;
  }

  void BuildStart(const Event& event) override {
    Seat* own = SeatOf(event.npcController);
    // Handled before the base class, so that a worker who stops sends out no sparks.
    if (event.workState == NpcSkillWorkState::Stop) {
      if (own) NpcGetToStop(*own);
      return;
    }
    RobotStation::BuildStart(event);
    // Who already has a seat keeps it, and when all are taken the sparks still fly. The agent is
    // switched off because Update sets the worker's position in every frame, and the two would
    // pull against each other.
    if (Seat* free = own ? nullptr : SeatOf(nullptr)) {
      free->npc = event.npcController;
      free->npc->GetAgent().SetEnabled(false);
      Pose(*free);
    }
  }

  void Pose(Seat& seat) {
    if (!seat.npc) return;
    if (type == BicycleEnergyStation) return seat.npc->PlayAnimation(NpcPose::BicycleIdle);
    // The wind blows only while its worker cranks. Bicycles have returned above and never get
    // here.
    const bool isCranking = Run::Get<Random>().Range(0, 2) == 1;
    seat.npc->PlayAnimation(isCranking ? NpcPose::Operate : NpcPose::Call);
    NpcEffects::Switch(seat.wind, isCranking);
  }

  static void NpcGetToStop(Seat& seat) {
    // The seat is cleared first, so Update lets go of the worker before their agent takes over.
    // One who is gone or inactive is left alone.
    const NpcActionController* npc = std::exchange(seat.npc, nullptr);
    if (npc && npc->ActiveAndEnabled()) npc->GetAgent().SetEnabled(true);
  }

  void Restart() override {
    RobotStation::Restart();
    for (Seat& seat : seats_) NpcGetToStop(seat);
  }

  std::vector<Seat> seats_;
};

}  // namespace

void NpcSkillBuildBase::Equip(Construction& building) {
  Object& object = *building.object;
  // A second call for the same construction changes nothing; otherwise it would answer each event
  // twice. Names not listed below get no component.
  if (object.Get<NpcSkillBuildBase>()) return;
  const std::string name = BuildingInfo::GetBuildNameById(building.unitId);
  if (name == "drone_center") object.Add<NpcFlyingBuild>(DroneIrrigationCenter, "drone");
  if (name == "weather_tree") object.Add<NpcCloudBuild>();
  if (name == "wind_station") object.Add<NpcFactoryControl>(WindStation);
  if (name == "bicycle_station") object.Add<NpcFactoryControl>(BicycleEnergyStation);
  if (name == "feeding_center") object.Add<NpcFeedCenter>(FeedingCenter01, "feeding_robot");
  if (name == "robot_stable") object.Add<NpcFeedWalkBuild>(FeedingCenter02, "walking_robot");
}

void NpcSkillBuildBase::OnEnable() {
  subscriptions_ += Subscribe<Event>([this](const Event& event) {
    if (event.buildType == type) BuildStart(event);
  });
}

void NpcSkillBuildBase::OnDisable() {
  // Ends before Restart, so that no call can send out something new after the clearing.
  subscriptions_.End();
  Restart();
}

}  // namespace game
