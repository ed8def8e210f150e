/*
 * Moves the player's figure over the ground and lets it clear a chosen thing. MoveTarget settles
 * the errand before through Stop, then starts one coroutine that walks, and works if it arrived
 * with something to clear. On the way the loop looks at the agent every 100 ms, while
 * OnTriggerEnter can end the walk from outside by setting hasArrived_. work_ ties this together:
 * it names the thing from the start of an errand until Report hands it over or Stop drops it.
 */
#include "game/minigames/hub/island/RoleController.h"

#include "engine/core/Clock.h"
#include "engine/core/Log.h"
#include "engine/core/Run.h"
#include "engine/navigation/Navigation.h"
#include "engine/render/Palette.h"
#include "engine/stage/Accent.h"
#include "game/minigames/hub/island/IslandModule.h"
#include "game/npc/fsm/NpcMoveUtil.h"
#include "game/npc/skin/SoldierRunBase.h"
#include "game/scene/GameSceneManager.h"
#include "game/scene/PlayerControlsMouse.h"
#include "game/shell/GameManager.h"
#include "game/tasks/tutorial/GuideModule.h"

namespace game {
namespace {

constexpr int kInterval = 100, kTimeOut = 120'000, kStuckThreshold = 3000;  // milliseconds
constexpr float kActionTime = 2;                                            // seconds
// 0.8 / 1.5 gives about 0.53 seconds for a blow.
constexpr float kStroke = 0.8f / RoleController::kAnimSpeed;                // the same, of the hammer
constexpr int kStrokes = 3;                                                 // before the last one
constexpr float kMaxDistance = 16;                                          // a longer way is cut short
constexpr float kDistanceThreshold = 3;                                     // to that far from its end
constexpr float kMinDistance = 0.01f, kStoppingDistance = 1, kIgnoredTap = 1;
constexpr float kAxe = 1.35f;     // from there it meets the trunk
constexpr float kFirstTurn = 10;  // of what is left to turn, in a second

bool IsInGuide() { return GameManager::GuideModule().IsInGuide(); }

// Height is ignored, so the figure stays upright. A way of (1, 0, 0) gives 90 degrees about the
// vertical axis; one without length has no direction and gives no turn.
Quat Towards(Vec3 way) {
  return way.x == 0 && way.z == 0 ? Quat(1, 0, 0, 0)
                                  : glm::angleAxis(std::atan2(way.x, way.z), Vec3(0, 1, 0));
}

}  // namespace

void RoleController::Awake() {
  agent_ = object->GetOrAdd<NavAgent>();
  tool_ = DressUpUtil::Attach(*object, FashionPartType::RightHand, "tool_axe");
  if (tool_) tool_->SetActive(false);
}

void RoleController::OnEnable() {
  taps_ += Run::Get<PlayerControlsMouse>().onClickSelectable.Subscribe(
      [this](Vec3 floor, const SelectableBase* tapped) { OnClickMoveEvent(floor, tapped); });
}

void RoleController::OnDisable() { taps_.End(); }

void RoleController::PlayAnimation(RoleAnimType type) const {
  auto* moves = object->Get<Animator>();
  if (!moves) return LogError("找不到动画控制器");
  moves->speed = kAnimSpeed;
  if (tool_) tool_->SetActive(type == RoleAnimType::Sowing);
  // Clips are named by the enum's number, so Sowing plays "11" and renumbering would break the
  // link. Walk asks for Move at every step, and a clip that is playing must not begin anew.
  if (const std::string clip = std::to_string(int(type)); moves->Playing() != clip) moves->Play(clip);
}

// --- Errands ---

void RoleController::OnClickMoveEvent(Vec3 floor, const SelectableBase* tapped) {
  if (!GameSceneManager::IfInMainScene()) {
    if (tapped) return;
    if (!GameManager::IslandModule().CheckRoleClickEvent(floor)) return;
  }
  if (glm::distance(floor, object->Position()) >= kIgnoredTap) MoveTarget({floor});
}

void RoleController::MoveTarget(const IsLandRoleMoveData& move) {
  // Stop has to come first: it settles the last errand while work_ and times_ still belong to it,
  // before the new one overwrites them.
  Stop();
  Forget(MoveToDestination(move, move_.Token()));
}

// Outside the lesson, an errand broken off is reported at once, even if no blow has fallen. In the
// lesson it is dropped unreported, so there only Work completes it.
void RoleController::Stop() {
  PlayAnimation(RoleAnimType::Idle);
  if (!IsInGuide()) {
    // What falls now has the figure beside it.
    if (work_ && agent_->RemainingDistance() > kDistanceThreshold) GetPathMovePoints();
    Report();
  }
  agent_->Stop();
  move_.Stop();
  work_ = nullptr;
}

void RoleController::Report() {
  // Emptied before the event is raised, so a listener that calls Stop or IsAfter finds the errand
  // closed and can't report it again.
  const Ref<IslandConstruction> done = std::exchange(work_, nullptr);
  IslandModule& island = GameManager::IslandModule();
  // The scene outlives the event, and the sign-in.
  if (done && island.IsEventOn()) island.OnGoodsDestroyAction.Raise(done->id, times_);
}

// Multiplies before it divides, to lose little by rounding. A thing of 10 energy taken 2 times
// gives 5, 10 and 15 after the three blows; once Report has emptied work_ it is 0 again.
int RoleController::PowerSpent() const {
  return work_ ? work_->Goods().needEnergy * times_ * blows_ / (kStrokes + 1) : 0;
}

void RoleController::SetPos(Vec3 position) { agent_->Warp(position); }

// --- The way ---

Task<> RoleController::MoveToDestination(IsLandRoleMoveData move, std::stop_token stop) {
  work_ = move.targetConstruction;
  times_ = move.times;
  blows_ = 0;
  goal_ = move.targetPosition;
  hasArrived_ = false;
  stoodFor_ = 0;
  const Vec3 way = goal_ - object->Position();
  // One frame's share of the turn, at most the whole: a frame of 0.02 seconds turns it by a fifth.
  const float turned = std::min(Run::Get<Clock>().FrameTime() * kFirstTurn, 1.f);
  object->SetRotation(glm::slerp(object->Rotation(), Towards(way), turned));
  SetAgentProperty();
  co_await Walk(stop);
  EndOfNavigation();
  // A walk that ran out of time leaves hasArrived_ false, and no work begins.
  if (hasArrived_ && work_) co_await Work(stop);
}

// Ends where it has to go, or after two minutes on the way.
Task<> RoleController::Walk(std::stop_token stop) {
  constexpr int kSetsOff = 800;  // milliseconds that the player sees it beside what it leaves
  for (int walked = 0; !hasArrived_; walked += kInterval) {
    const float left = agent_->RemainingDistance();
    // Without a finite way, or when stuck, the figure is put on the goal, which counts as
    // arriving.
    if (std::isinf(left) || BlockageCheck()) co_return TeleportNpc();
    if (!NpcMoveUtil::IsAgentMoving(*agent_)) hasArrived_ = true;
    if (hasArrived_ || walked >= kTimeOut) co_return;
    PlayAnimation(RoleAnimType::Move);
    if (left > kMaxDistance && walked >= kSetsOff) GetPathMovePoints();
    co_await Delay(kInterval * 0.001, stop);
  }
}

Task<> RoleController::Work(std::stop_token stop) {
  Forget(NpcMoveUtil::Face(work_, *object, stop));
  PlayAnimation(RoleAnimType::Sowing);
  // The wind-up takes what the strokes leave of the 2 seconds: 2 - 3 * 0.53, about 0.4.
  co_await Delay(kActionTime - kStrokes * kStroke, stop);
  while (blows_ < kStrokes) {
    ++blows_;
    if (work_) work_->Shake();
    co_await Delay(kStroke, stop);
  }
  PlayAnimation(RoleAnimType::Idle);
  Report();
  GameManager::GuideModule().PlayNextGuide();
}

void RoleController::SetAgentProperty() {
  agent_->speed = kAnimSpeed;
  agent_->stoppingDistance = work_ && work_->IsTree() ? kAxe : kStoppingDistance;
  agent_->SetDestination(goal_);
}

void RoleController::GetPathMovePoints() {
  const std::vector<Vec3> corners = agent_->Path();
  if (corners.size() < 2) return;
  // Only the last leg of the path matters here. If it is 8 units long the figure lands 3 before
  // the goal, if it is 1 unit long, 1 before it. A leg of almost no length can't be normalized and
  // puts it on the goal itself.
  const Vec3 end = corners.back(), leg = corners[corners.size() - 2] - end;
  const float length = glm::length(leg);
  const Vec3 back = length > 1e-5f ? leg / length : Vec3(0);
  agent_->Warp(goal_ + back * std::min(length, kDistanceThreshold));
  object->SetRotation(Towards(-back));
  SetAgentProperty();
}

bool RoleController::BlockageCheck() {
  const Vec3 now = object->Position();
  if (glm::distance(now, lastPosition_) >= kMinDistance) {
    stoodFor_ = 0;
  } else if ((stoodFor_ += kInterval) > kStuckThreshold) {
    stoodFor_ = 0;
    return true;
  }
  lastPosition_ = now;
  return false;
}

void RoleController::EndOfNavigation() {
  PlayAnimation(RoleAnimType::Idle);
  agent_->Stop();
}

void RoleController::TeleportNpc() {
  EndOfNavigation();
  agent_->Warp(goal_);
  hasArrived_ = true;
}

void RoleController::OnTriggerEnter(Collider& other) {
  const auto* thing = other.object->Get<IslandConstruction>();
  hasArrived_ |= thing && thing == work_ && !thing->IsTree();  // below its crown the way goes on to the trunk
}

// --- For finding a fault ---

void RoleController::TestDes(Vec3 place, IslandConstruction& thing) const {
  const bool wasObstacle = thing.IsObstacle();
  // Taken out of the way for the search only, and put back below as it was.
  thing.SetNavMeshObstacle(false);
  const Navigation& ground = Run::Get<Navigation>();
  const std::vector<Vec3> corners = ground.FindPath(object->Position(), place);
  if (corners.empty())
    LogError("没有有效路径，目标点不可达");
  else
    LogInfo("{} 路径最后一个点的坐标: {:.1f} {:.1f}",
            glm::distance(corners.back(), place) <= kStoppingDistance ? "目标点可达"
                                                                      : "目标点不可达，但能到达最近的地方",
            corners.back().x, corners.back().z);
  thing.SetNavMeshObstacle(wasObstacle);
}

void RoleController::ShowPath() {
  Object* parent = object->Parent();
  Object* drawn = parent->Find("Way");
  if (!drawn) drawn = Object::Create("Way", parent);
  drawn->GetOrAdd<Ribbon>()->line = {.points = agent_->Path(), .width = 0.15f, .color = palette::Gold};
}

}  // namespace game
