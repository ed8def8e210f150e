/*
 * Builds one thing on the island and carries it through its life: locked, repaired or cleared
 * away, or put back. Spawn gives it a model, a body to tap and its first look. ChangeState repairs
 * it and starts a timed sequence of camera, scaffold and announcement, which RollbackState can
 * break off. For clearing away, Scatter and SpillLogs play at the end of a tree's fall, and
 * Destroy takes the thing off the ground. Model, collider and state have to agree throughout,
 * since the looks are worked out from all three.
 */
#include "game/minigames/hub/island/IslandConstruction.h"

#include "engine/animation/Animator.h"
#include "engine/core/Log.h"
#include "engine/core/Run.h"
#include "engine/physics/Collider.h"
#include "engine/stage/Particles.h"
#include "game/art/Catalogue.h"
#include "game/art/ModelView.h"
#include "game/config/language/LanguageHelper.h"
#include "game/minigames/hub/island/IslandController.h"
#include "game/minigames/hub/island/IslandModule.h"
#include "game/minigames/hub/island/IslandSelectable.h"
#include "game/player/NewPlayerData.h"
#include "game/player/ResourcesAddEvent.h"
#include "game/player/catalogue/BuildingInfo.h"
#include "game/player/catalogue/ItemArt.h"
#include "game/rules/GridUtil.h"
#include "game/scene/camera/CameraPerspective.h"
#include "game/scene/world/BuildBuildingModel.h"
#include "game/scene/world/Effects.h"
#include "game/shell/GameManager.h"
#include "game/ui/general/Celebration.h"

namespace game {
namespace {

constexpr float kLeastBody = 1.5f;  // units: what is small can be tapped, too

// A home building, where the goods are one.
std::string ModelOf(const IslandGoodsData& goods) {
  const std::string building = goods.buildingId ? ItemArt::GetPathByUnitId(goods.buildingId) : "";
  // Common goods keep to their own key even if they name a building, and so does anything whose
  // building has no model.
  return goods.type == IslandGoodsType::Common || !HasModel(building) ? goods.key : building;
}

// Only what is to be repaired has a scaffold.
bool NeedsScaffold(const IslandConstruction& thing) {
  // A person can be a target as well, but is greeted with movements instead.
  return thing.Goods().type == IslandGoodsType::TargetGoods && thing.goodId != IslandConstruction::kPerson;
}

// What flies off when a thing is cleared away.
Spray PiecesOf(const IslandGoodsData& goods, std::string_view model) {
  using namespace palette;
  Spray pieces{.shape = Dot::Shape::Leaf,
               .young = Pine,  // seen over the grass
               .old = Leaf.WithAlpha(0),
               .burst = 26,
               .life = {0.6f, 1.2f},
               .size = {0.18f, 0.36f},
               .area = {1.6f, 1.6f, 1.6f},
               .velocity = {0, 3.4f, 0},
               .scatter = {2.2f, 1.2f, 2.2f},
               .pull = {0, -7, 0},
               .spin = 1};
  if (goods.type == IslandGoodsType::Plant) {  // it blooms before it goes
    pieces.young = Blossom;
    pieces.old = White.WithAlpha(0);
    pieces.velocity = {0, 1.8f, 0};
    pieces.pull = {0, -1, 0};
    pieces.glow = 0.3f;
  } else if (model.find("rock") != model.npos || model.find("stone") != model.npos ||
             model.find("boulder") != model.npos) {
    pieces.shape = Dot::Shape::Puff;
    pieces.young = Stone;
    pieces.old = DarkStone.WithAlpha(0);
    pieces.growth = 1.8f;
  }
  // No steady stream: the whole burst comes at once.
  pieces.rate = 0;
  return pieces;
}

// Once, from that place of the thing, which may be gone before they are.
void Throw(const Spray& pieces, const Object& thing, Vec3 place) {
  // Hung on the thing's parent, so that the pieces fly on when the thing itself is destroyed or
  // shrinks.
  Object* thrown = Object::Create("Pieces", thing.Parent());
  thrown->SetPosition(thing.ToWorld(place));
  // Waits for the longest life and half a second more, so that no piece vanishes in flight.
  thrown->Add<Particles>(pieces)->Invoke(pieces.life.y + 0.5f, [thrown] { thrown->Destroy(); });
}

}  // namespace

IslandConstruction* IslandConstruction::Spawn(const IslandLayoutConfData& place, const IslandGoodsData& goods,
                                              State state, Object* parent) {
  const std::string model = ModelOf(goods);
  // Tested before anything is created, so a failure leaves no empty object behind. Callers have to
  // reckon with null.
  if (!HasModel(model)) {
    LogError("Load asset failed, address: {} id: {}", model, place.id);
    return nullptr;
  }
  Object* object = Object::Create(std::to_string(place.id), parent);
  auto* thing = object->Add<IslandConstruction>();
  thing->id = place.id;
  thing->goodId = goods.goodId;
  thing->goods_ = goods;
  thing->state = state;
  const bool isBuilding = model != goods.key;
  const IVec2 cells = CellsOf(model);
  // A building has its size from the building data; for other models it is the cells they take up.
  // The place's centre below depends on it, so it has to be set first.
  thing->size = isBuilding ? BuildingInfo::GetBuildBoundsById(goods.buildingId) : IVec3(cells.x, 0, cells.y);
  thing->cell_ = {place.pos[0], place.pos[1], place.pos[2]};
  object->SetPosition(
      GridUtil::GetCenterOfGridArea(GridUtil::GetCellPositionFromGridCellIndex(thing->cell_), thing->size));

  auto* view = object->Add<ModelView>();
  // The place's number picks the variant, so a place looks the same each time: number 7 with 3
  // variants takes variant 1.
  view->Show(model, place.id % VariantCount(model));
  // Small models get a body of at least 1.5 by 1.5 units and 1 high. Its centre lies at half its
  // height, so that it stands on the ground.
  const Vec3 body = glm::max(view->Size().Size(), Vec3(kLeastBody, 1, kLeastBody));
  object->Add<BoxCollider>(body, Vec3(view->Size().Center().x, body.y / 2, view->Size().Center().z));
  object->Add<IslandSelectable>();
  // Comes last, because the scaffold needs both the view and the collider added above.
  thing->InitBuildingState();
  return thing;
}

CellRect IslandConstruction::Cells() const { return GridUtil::GetCells(cell_, size); }

// --- Looks ---

void IslandConstruction::InitBuildingState() {
  if (goodId == kPerson) {
    if (auto* moves = object->Get<Animator>()) moves->Play(state == Locked ? "3" : "0");
  } else if (NeedsScaffold(*this) && state == Locked) {
    PlayScaffold(false, false);
  }
}

void IslandConstruction::PlayScaffold(bool finished, bool whole) {
  if (!NeedsScaffold(*this)) return;
  constexpr Color kWeathered = palette::DarkStone.WithAlpha(0.45f);
  auto* view = object->Get<ModelView>();
  // Weathered until it is finished; then the plain look returns.
  view->SetLook(finished ? Look{} : Look{.wash = kWeathered});
  // Made on first use and kept, so a rollback or a finish later plays on the same scaffold.
  if (!scaffold_) {
    // The larger ones fit what is three cells wide; any other is as large as it has to be.
    const IVec2 cells(size.x, size.z);
    // Footprints of 3 by 3 and 3 by 2 take the large model; 3 by 1 and 4 by 4 take the small one.
    const bool isLarge = std::max(cells.x, cells.y) == 3 && std::min(cells.x, cells.y) >= 2;
    scaffold_ = ModelView::Make(isLarge ? "TempBuilding3X3" : "TempBuilding2X2", object);
    // Each side is stretched by its cells over the model's own width: 2 cells on the small one
    // give 0.75 * 2 / 2 = 0.75, and 4 cells give 1.5. The height stays at 0.75.
    scaffold_->SetLocalScale(Vec3(0.75f) * Vec3(float(cells.x), 0, float(cells.y)) / (isLarge ? 3.f : 2.f) +
                             Vec3(0, 0.75f, 0));
    scaffold_->Add<Animator>()->clips = "Scaffold";
    scaffold_->Add<BuildBuildingModel>();
    // The scaffold's poles can be tapped, too.
    auto* body = object->Get<BoxCollider>();
    // The taller of the body and the scaffold counts, the latter at its scale of 0.75, so the body
    // never gets lower here.
    const float height = std::max(body->Size().y, scaffold_->Get<ModelView>()->Size().max.y * 0.75f);
    body->SetSize({body->Size().x, height, body->Size().z});
    body->SetCenter({body->Center().x, height / 2, body->Center().z});
  }
  scaffold_->SetActive(true);
  scaffold_->Get<BuildBuildingModel>()->PlayerBuildingAnimation(finished ? BuildingModelType::Finish
                                                                : whole  ? BuildingModelType::Start
                                                                         : BuildingModelType::Complete,
                                                                whole);
}

// --- What happens to it ---

void IslandConstruction::ChangeState() {
  // Repairing happens once; only RollbackState makes it possible again.
  if (state == Unlocked) return LogError("Id: {} GoodId: {} 该建筑已经解锁", id, goodId);
  state = Unlocked;
  if (goodId == kPerson) {
    if (auto* moves = object->Get<Animator>()) moves->Play("0");
  }
  // Any sequence still running is stopped before a new one gets its token, so two of them don't
  // talk over each other.
  talk_.Stop();
  Forget(Finish(talk_.Token()));
}

// The scaffold falls once the player sees it: the camera takes a second to get there.
Task<> IslandConstruction::Finish(std::stop_token stop) {
  // Held through both waits, 3 seconds in all, and let go before the conversation is looked for.
  Hold celebration = GameManager::IslandModule().celebrating.Take();
  Run::Get<CameraPerspective>().FocusCameraOnGameObject(*object, {.distance = 40});
  co_await Delay(1, stop);
  // A person has nothing to be built, so for them there is only the camera and the conversation.
  if (goodId != kPerson) {
    PlayScaffold(true, true);
    Effects::BuildingFinish(*object, float(std::max(size.x, size.z)));
    Celebration::Announce({.text = LanguageHelper::Format("area_opened", IslandConfig::NameOf(goods_)),
                           .picture = IslandConfig::PictureOf(goods_),
                           .size = Celebration::SizeOf(Celebration::Deed::Repair),
                           .thing = object});
  }
  co_await Delay(2, stop);  // and then the player looks at it
  celebration.End();
  GameManager::IslandModule().CheckConversation(id, object->Position());
}

bool IslandConstruction::IsTree() const {
  // Height alone decides, not the kind of goods: whatever is taller than this falls, leans and
  // spills like a tree.
  constexpr float kLeast = 3.4f;
  return object->Get<ModelView>()->Size().max.y > kLeast;
}

void IslandConstruction::Shake() {
  constexpr int kPieces = 12;
  const auto* view = object->Get<ModelView>();
  Spray pieces = PiecesOf(goods_, view->Model());
  pieces.burst = kPieces;
  pieces.area = view->Size().Size();
  Throw(pieces, *object, view->Size().Center());
  // Low things jerk sideways; only tall ones go on to lean and lose chips.
  if (!IsTree()) return void(Tween::PunchPosition(object, {0.07f, 0, 0}, 0.25f, 3));
  // Chips of wood, thrown from a small spot 0.8 units up the trunk, besides the pieces from the
  // whole body.
  pieces.young = palette::LightWood;
  pieces.old = palette::Wood.WithAlpha(0);
  pieces.area = Vec3(0.4f);
  Throw(pieces, *object, Vec3(0, 0.8f, 0));
  const auto lean = [this](float degrees) { return Tween::Turn(object, degrees, {0, 0, 1}, 0.08f); };
  // The turns add up to zero, -5 + 8 - 5 + 2, so that repeated blows don't leave it tilted.
  Tween::Chain(object, {lean(-5), lean(8), lean(-5), lean(2)});
}

void IslandConstruction::RollbackState() {
  // Locked again before anything else, so that ChangeState accepts a new repair. Stopping the
  // sequence keeps an announcement or a conversation still to come from following a refused
  // repair.
  state = Locked;
  talk_.Stop();
  if (goodId == kPerson) {
    if (auto* moves = object->Get<Animator>()) moves->Play("2");
  } else {
    PlayScaffold(false, true);
  }
}

void IslandConstruction::Scatter() const {
  // It hides how a felled tree goes.
  static const Spray kDust{.shape = Dot::Shape::Puff,
                           .young = palette::SunnySand.WithAlpha(0.9f),
                           .old = palette::SunnySand.WithAlpha(0),
                           .rate = 0,
                           .burst = 26,
                           .life = {0.5f, 0.85f},  // the logs want to be seen
                           .size = {0.9f, 1.6f},
                           .growth = 1.8f,
                           .area = {3, 1.2f, 3},
                           .velocity = {0, 0.9f, 0},
                           .scatter = {1, 0.4f, 1}};
  const auto* view = object->Get<ModelView>();
  Spray spray = PiecesOf(goods_, view->Model());
  if (IsTree()) {
    // A tree throws three times as many pieces, 78 instead of 26, over twice the area.
    spray.burst *= 3;
    spray.area *= 2;
    spray.size *= 1.5f;
    Throw(kDust, *object, view->Size().max * Vec3(0, 0.7f, 0));  // round the crown
  }
  Throw(spray, *object, view->Size().Center());
}

void IslandConstruction::SpillLogs(Vec3 way) const {
  constexpr int kMost = 4;
  constexpr float kLong = 1.1f, kRadius = 0.22f * kLong;
  const float length = object->Get<ModelView>()->Size().max.y;
  // At most 4 logs are seen, however many there are; without logs the loop doesn't run.
  const int seen = logs ? std::min(logs->num, kMost) : 0;
  for (int i = 0; i < seen; ++i) {
    Object* log = ModelView::Make("felled_log", object->Parent());
    // Across the fallen trunk, left and right by turns.
    const Vec3 side = glm::cross(Vec3(0, 1, 0), way) * (i % 2 ? 1.f : -1.f);
    // Spread along the trunk at 0.2, 0.37, 0.54 and 0.71 of its length, and raised by a log's
    // radius so that they don't sink into the ground.
    const Vec3 trunk = object->Position() + way * length * (0.2f + 0.17f * float(i)) + Vec3(0, kRadius, 0);
    const auto hop = [&](float aside, float height, float seconds) {
      // Measured from the trunk each time, not from the last landing, so the first log comes down
      // at 1.4, then 2, then 2.2 units from it. The jump wants the place in the parent's
      // coordinates.
      const Vec3 place = log->Parent()->ToLocal(trunk + side * aside);
      return Tween::Together(log, {Tween::Jump(log, place, height, 1, seconds),
                                   Tween::Turn(log, 360 * seconds, Vec3(0.4f, 0, 1), seconds)});
    };
    // Scaled by the model's depth, so that a log is 1.1 units long whatever size it was made in.
    log->SetLocalScale(kLong / log->Get<ModelView>()->Size().Size().z);
    log->SetPosition(trunk);
    // Lies along the fall, each one turned 25 degrees further than the one before, so that they
    // don't look lined up.
    log->SetRotation(FromEuler({0, glm::degrees(std::atan2(way.x, way.z)) + 25 * float(i), 0}));
    // They fly together, and the first one tells how many.
    const auto fly = [log, gain = ItemConf{logs->id, i == 0 ? logs->num : 0}] {
      // Collect has booked the logs already, so this only shows them.
      GameManager::PlayerData().AddPlayerResources(
          {.itemList = {gain}, .addData = AddData::Done, .startObject = log});
    };
    Tween::Chain(log,
                 {hop(1.4f + 0.2f * float(i), 2, 0.45f), hop(2 + 0.2f * float(i), 0.6f, 0.28f),
                  hop(2.2f + 0.2f * float(i), 0.15f, 0.15f), Tween::Call(fly), Tween::Scale(log, 0, 0.1f)},
                 {.onComplete = [log = Ref<Object>(log)] {
                   // The log may have gone with its parent by now, hence the reference that can be
                   // empty.
                   if (log) log->Destroy();
                 }});
  }
}

void IslandConstruction::Destroy() {
  constexpr float kShrinks = 0.25f;
  Scatter();
  // The way is cleared at once, not when the shrinking ends, so that nobody has to walk round what
  // is vanishing.
  SetNavMeshObstacle(false);
  object->Get<BoxCollider>()->SetEnabled(false);  // a tap there means what is behind it
  Tween::Scale(object, 0, kShrinks, {.ease = Ease::InSine, .onComplete = [this] { object->Destroy(); }});
  // The object lives on until it has shrunk, so its position can still be read here.
  GameManager::IslandModule().CheckConversation(id, object->Position());
}

void IslandConstruction::SetNavMeshObstacle(bool on) {
  // The survey is made only when the state really changes; setting it twice costs nothing.
  if (std::exchange(isObstacle_, on) != on) IslandController::Survey();
}

void IslandConstruction::SetOutline(bool on) {
  auto* view = object->Get<ModelView>();
  // Starts from the present look, so that only the outline changes and a weathered wash stays.
  Look look = view->GetLook();
  look.outline = on ? palette::Gold : Look{}.outline;
  view->SetLook(look);
}

}  // namespace game
