/*
 * Keeps the lessons in the order of their configuration and lets at most one be current, in
 * currentGuideType_. Attempts to begin go through Start, which checks level and progress and lets
 * the lesson itself refuse; AutoPlayGuide clears everything and offers the turn to each automatic
 * lesson until one accepts. EndGuide clears up after a lesson and may trigger the next, which
 * often leads back into AutoPlayGuide. A lesson that was in view for too long without success is
 * put to rest by GiveWay, using seen_, seenFor_, resting_, rest_ and restsUntil_.
 * GuideTypeForDialogNew stands for none in these fields and results.
 */
#include "game/tasks/tutorial/NewGuideModule.h"

#include "engine/core/Clock.h"
#include "engine/core/EnumNames.h"
#include "engine/core/EventBus.h"
#include "engine/core/Files.h"
#include "engine/core/Json.h"
#include "engine/core/Log.h"
#include "engine/core/Run.h"
#include "engine/physics/Collider.h"
#include "game/config/records/UserBaseConfig.h"
#include "game/map/BuildDataManager.h"
#include "game/map/UserResourceManager.h"
#include "game/map/plots/AreaModule.h"
#include "game/orders/OrderSigns.h"
#include "game/player/NewPlayerData.h"
#include "game/player/level/EventModuleUnlock.h"
#include "game/rules/ProductRecords.h"
#include "game/scene/Selectable.h"
#include "game/scene/bubbles/BubbleModule.h"
#include "game/scene/camera/TheCamera.h"
#include "game/scene/world/Construction.h"
#include "game/shell/GameManager.h"
#include "game/shell/Situation.h"
#include "game/tasks/PushUpdateTask.h"
#include "game/tasks/tutorial/GuideModule.h"
#include "game/tasks/tutorial/NewGuideConditions.h"
#include "game/tasks/tutorial/NewGuideInfo.h"
#include "game/ui/UIModule.h"

namespace game {
namespace {

// How long a lesson may be in view without progress, the shortest rest that GiveWay gives, and the
// limit to which a growing rest is doubled.
constexpr double kPatience = 180, kArrival = 15, kMostRest = 600;  // seconds

double Now() { return Run::Get<Clock>().Time(); }

bool IsUnfinished(int guideType) { return GameManager::GuideModule().IsGuideUnDo(guideType); }

// Hangs the lesson's bubble over the middle of the target.
BubblePrefabBase* PointAt(Object& target) {
  return GameManager::BubbleModule().CreateNewGuideBubble(target, {0, -50});
}

// Left of the thing, as the player sees it, or right of it when the offset says so: neither hides the other.
// An area has room for her behind its fence; outside, the neighbouring houses may hide her.
Vec3 Beside(const Object& thing, Vec3 offset) {
  const float room = thing.Get<AreaSelectable>() ? 0 : 1.5f;
  const auto* body = thing.Get<Collider>();
  // Without a body there is no size to go by, and the offset is taken as it is.
  if (!body) return thing.Position() + offset;
  const TheCamera& camera = Run::Get<TheCamera>();
  const Bounds ground = body->GetBounds();
  // Half the longer side. For a house of 4 by 6 it is 3, so she stands 3 + 1.5 = 4.5 to the side
  // of its middle and 1.5 towards the player.
  const float extent = std::max(ground.Size().x, ground.Size().z) / 2;
  // Height comes from the thing's position, as the middle of its body would lift her off the
  // ground.
  const Vec3 middle(ground.Center().x, thing.Position().y, ground.Center().z);
  return middle + camera.GetFacingRight() * (extent + room) * (offset.x > 0 ? 1.f : -1.f) -
         camera.GetFacingFront() * extent * 0.5f;
}

}  // namespace

NewGuideModule::NewGuideModule() : BaseModule(ModuleType::Farm) {}
// Defined here, where NewGuideConditions is a complete type, since the entries own their lessons.
NewGuideModule::~NewGuideModule() = default;

// --- Which there are ---

void NewGuideModule::Init() {
  // Before the entries are cleared, because the signs and windows are reached through them.
  ResetGuide();
  ClearNewGuideConditions();
  RegisterNewGuideConditions();
  // The buildings that it leads to may still be on their way.
  subscriptions_ += Subscribe<EventModuleUnlock>([this](const EventModuleUnlock&) {
    if (Run::Get<Situation>().isInitBuild) AutoPlayGuide();
  });
  // The first bread and orders that can be sent come by themselves: no deed of the player tells of them.
  const auto lookAgain = [this](const auto&) {
    // True between the lesson on bread and the one on trading, the stretch in which the player
    // waits for goods to be ready.
    const bool waits = !IsUnfinished(GuideTypeForBreadNew) && IsUnfinished(GuideTypeActiveTrading);
    // AutoPlayGuide starts with a reset, so it mustn't be called from here while a lesson is
    // running.
    if (waits && !IsinNewGuide() && Run::Get<Situation>().isMainSceneLoaded) AutoPlayGuide();
  };
  subscriptions_ += Subscribe<PushProductionList>(lookAgain);
  subscriptions_ += Subscribe<RefreshOrderInfoForAssetUpdata>(lookAgain);
}

// In a small game, or behind a window that fills the screen, nobody passes a lesson over.
void NewGuideModule::ModuleUpdate() {
  if (IsinNewGuide() && !GameManager::UIModule().IsExistFullScreenDialog())
    seenFor_ += Run::Get<Clock>().FrameTime();
}

void NewGuideModule::Destroy() {
  ResetGuide();
  ClearNewGuideConditions();
}

void NewGuideModule::RegisterNewGuideConditions() {
  const auto text = Files::BuiltIn("guide_conditions_config.json");
  if (!text) return LogError("引导条件配置文件丢失");
  // Pairs and not a map, as the order of the file is the order in which AutoPlayGuide offers the
  // turn.
  std::vector<std::pair<std::string, std::string>> kinds;
  if (const std::string error = FromJson(*text, kinds, "guide_conditions_config.json"); !error.empty())
    throw std::runtime_error(error);
  for (const auto& [key, value] : kinds) {
    const std::optional<GuideType> type = FindGuideType(key);
    // An unknown tutorial stops the registration, while an unknown class below costs just that one
    // lesson.
    if (!type) throw std::runtime_error(fmt::format("there is no tutorial {}", key));
    auto conditions = NewGuideConditions::Create(value);
    if (!conditions) {
      LogError("无法加载引导类型key: {} value: {}", key, value);
      continue;
    }
    // A key that comes twice gets the later class but keeps its earlier place in the order.
    const auto known = std::ranges::find(newGuideConditions_, *type, &Entry::type);
    if (known == newGuideConditions_.end())
      newGuideConditions_.push_back({*type, std::move(conditions)});
    else
      known->conditions = std::move(conditions);
  }
}

void NewGuideModule::ClearNewGuideConditions() { newGuideConditions_.clear(); }

NewGuideConditions* NewGuideModule::Find(int guideType) const {
  const auto found = std::ranges::find(newGuideConditions_, GuideType(guideType), &Entry::type);
  return found == newGuideConditions_.end() ? nullptr : found->conditions.get();
}

bool NewGuideModule::IsPlayNewGuide(int guideType) {
  const GuideData* row = GuideModule::GetGuideConf(guideType);
  // GuideTypeForHarvest must be unfinished as well: for a player who has it behind them, none of
  // these lessons begins.
  return row && IsUnfinished(GuideTypeForHarvest) && IsUnfinished(guideType) &&
         GameManager::PlayerData().Level() >= row->level;
}

bool NewGuideModule::IsRead() const {
  const NewGuideConditions* lesson = Find(currentGuideType_);
  return lesson && lesson->IsRead();
}

// --- Beginning ---

template <class Begin>
bool NewGuideModule::Start(int guideType, Begin begin) {
  NewGuideConditions* conditions = IsPlayNewGuide(guideType) ? Find(guideType) : nullptr;
  // A refusal leaves the current lesson as it was, since the type is set after begin has agreed.
  if (!conditions || !begin(*conditions)) return false;
  currentGuideType_ = GuideType(guideType);
  // The same lesson started again, as after a reset, keeps its seconds; otherwise each round would
  // give it a fresh start and kPatience would never be reached.
  if (std::exchange(seen_, currentGuideType_) == currentGuideType_) return true;
  seenFor_ = 0;
  Publish(PushUpdateTask{{TaskType::NewProduct}});  // a hint may lead there now
  return true;
}

bool NewGuideModule::TriggerGuide(int guideType) {
  return Start(guideType, [&](NewGuideConditions& one) {
    // Two fairies would talk across each other. The other lesson comes back when its turn comes.
    for (const Entry& entry : newGuideConditions_)
      if (entry.conditions.get() != &one) SwitchSceneGuide(entry.type);
    return one.Trigger(GuideType(guideType));
  });
}

bool NewGuideModule::TriggerUiGuide(int guideType) {
  // Opening the words of any lesson shows that the player has found their way, so the one on goals
  // is over. Nothing happens when it is finished already.
  EndGuide(GuideTypeForTaskNew);
  return Start(guideType, [&](NewGuideConditions& one) { return one.TriggerUiGuide(GuideType(guideType)); });
}

bool NewGuideModule::TriggerNextUiGuide(int guideType) {
  return Start(guideType,
               [&](NewGuideConditions& one) { return one.TriggerNextUiGuide(GuideType(guideType)); });
}

void NewGuideModule::SayWhile(int guideType, bool isDue) {
  const NewGuideConditions* lesson = Find(guideType);
  // Acts on a change only, so it can be called over and over with the same answer.
  if (!lesson || lesson->IsInWindow() == isDue) return;
  isDue ? TriggerUiGuide(guideType) : InterruptGuide(guideType);
}

void NewGuideModule::GiveWay() {
  double rest = kArrival;
  // Whoever follows a goal has learned where the goals are.
  if (IsinNewGuide() && !IsinNewGuide(GuideTypeForTaskNew)) {
    // Remembered so that doing this very lesson during its rest lifts the rest.
    resting_ = currentGuideType_;
    // Uses the present value and doubles the stored one: with rest_ at 200 the lessons pause for
    // 200 seconds, the next time for 400, and from then on for 600.
    rest = std::exchange(rest_, std::min(2 * rest_, kMostRest));
  }
  // A short rest can't cut a longer one that is still running.
  restsUntil_ = std::max(restsUntil_, Now() + rest);
  // Lets the lesson start with its seconds at zero when it comes back after the rest.
  seen_ = GuideTypeForDialogNew;
  ResetGuide();
}

GuideType NewGuideModule::AutoPlayGuide() {
  // This comes after most things that the player does: by now they know what it wants.
  if (IsinNewGuide() && seenFor_ > kPatience) GiveWay();
  ResetGuide();
  // Everything was cleared just above, so during a rest the island stays free of angels.
  if (Now() < restsUntil_) return GuideTypeForDialogNew;
  // The rest is over, so from now on the end of any lesson sets rest_ back to its first length.
  resting_ = GuideTypeForDialogNew;
  for (size_t i = 0; i < newGuideConditions_.size(); ++i) {
    const GuideType type = newGuideConditions_[i].type;
    if (!GuideModule::GetGuideIsAuto(type)) continue;
    // What follows its end may have begun already.
    if (type == GuideTypeForTaskNew ? EndGuide(type) && IsinNewGuide() : TriggerGuide(type))
      return currentGuideType_;
  }
  return GuideTypeForDialogNew;
}

// --- Ending ---

bool NewGuideModule::InterruptGuide(int guideType) {
  NewGuideConditions* conditions = IsUnfinished(guideType) ? Find(guideType) : nullptr;
  if (!conditions) return false;
  // Closes the window alone; the angel stays and the lesson remains the current one.
  conditions->Interrupt(GuideType(guideType));
  return true;
}

bool NewGuideModule::EndGuide(int guideType, bool triggerNext) {
  const GuideType type = GuideType(guideType);
  NewGuideConditions* conditions = IsUnfinished(type) ? Find(type) : nullptr;
  if (!conditions) return false;
  // Counts even if the lesson then says that something is left: each plot done in the fields gives
  // the player the full patience again.
  if (type == seen_) seenFor_ = 0;
  if (!conditions->EndGuide(type)) return false;
  // During the rest of one lesson the end of another doesn't lift it. With no lesson resting, any
  // end does.
  if (resting_ == type || resting_ == GuideTypeForDialogNew) {
    restsUntil_ = 0;
    rest_ = kRest;
  }
  // After the lesson's own EndGuide, which asks whether it is current before it reports, and
  // before TriggerNextGuide, which may set a new one.
  if (IsinNewGuide(type)) currentGuideType_ = GuideTypeForDialogNew;
  conditions->Interrupt(type);
  conditions->DestroyAngel();
  // Last of all, as clearing up after this would remove what the next lesson has just shown.
  if (triggerNext) conditions->TriggerNextGuide();
  return true;
}

// Leaves currentGuideType_ alone, so TriggerGuide can clear the others before it knows whether the
// new lesson accepts.
void NewGuideModule::SwitchSceneGuide(int guideType) {
  NewGuideConditions* conditions = Find(guideType);
  if (!conditions) return;
  conditions->Interrupt(GuideType(guideType));
  conditions->DestroyAngel();
}

void NewGuideModule::ResetGuide() {
  for (const Entry& entry : newGuideConditions_) SwitchSceneGuide(entry.type);
  currentGuideType_ = GuideTypeForDialogNew;
}

// --- What they show ---

NewGuideInfo* NewGuideModule::StartUiGuide(std::string_view guideTemplate) {
  if (guideTemplate.empty()) {
    LogError("PlayGuide path is null");
    return nullptr;
  }
  NewGuideInfo* shown = NewGuideInfo::Open(guideTemplate, GameManager::GuideModule().GuideParent());
  // Null goes back to Speak, and the lesson then runs without a window.
  if (!shown) {
    LogError("StartGuide failed");
    return nullptr;
  }
  shown->StartGuide();
  return shown;
}

void NewGuideModule::DestroyNewGuideInfo(NewGuideInfo* shown) {
  if (!shown) return;
  // Ends the step's animations while the view they belong to still exists.
  shown->StopCurStepGuide();
  shown->object->Destroy();
}

Ref<Object> NewGuideModule::PlaceAngel(int guideType, Vec3 position) {
  Object* angel =
      Construction::InstantiateAngle(
          position, {.key = EnumName(GuideType(guideType)), .confType = SoftGuideType::NewGuide}, nullptr)
          ->object;
  angel->Remove(angel->Get<Selectable>());  // a tap is for what is behind her
  return angel;
}

NewGuideModule::Signs NewGuideModule::TriggerGuideCom(int guideType, int unitId, Vec3 offset, bool isArrow) {
  const auto built = Run::Get<BuildDataManager>().GetUnits(unitId);
  // Takes the first of several such buildings. With none built, or its object not on the scene
  // yet, both signs are empty and the lesson still begins.
  Object* building =
      built.empty() ? nullptr : GameManager::UserResourceManager().GetConstructionAsset(built.front()->pos);
  if (!building) return {};
  return {PlaceAngel(guideType, Beside(*building, offset)), isArrow ? PointAt(*building) : nullptr};
}

NewGuideModule::Signs NewGuideModule::TriggerAreaGuideCom(int guideType, int unitId, Vec3 offset,
                                                          bool isArrow) {
  const AreaSelectable* area = GameManager::AreaModule().GetAreaBuVantorId(unitId);
  if (!area) return {};
  Object* prize = area->Prize();  // anything may lie in the middle of the area
  return {PlaceAngel(guideType, Beside(*area->object, offset)),
          isArrow ? PointAt(prize ? *prize : *area->object) : nullptr};
}

}  // namespace game
