/*
 * Decides every five seconds of play whether a hint should appear, go or make room for another.
 * ModuleUpdate gathers the time and calls UpdateBubble; NewSoftGuide draws among the level's hints
 * for which FindTarget has an answer, and a shown hint goes once FindTarget has none. current_
 * holds the hint's data and fairy_ its object in the scene. EndFollowedHint and OnSoftGuideChange
 * end a hint early, when the player acts. The clocks return to zero when a hint comes or goes.
 */
#include "game/tasks/tutorial/SoftGuideModule.h"

#include "engine/core/Clock.h"
#include "engine/core/Log.h"
#include "engine/core/Random.h"
#include "engine/core/Run.h"
#include "game/map/BuildDataManager.h"
#include "game/orders/OrderBoard.h"
#include "game/player/NewPlayerData.h"
#include "game/player/catalogue/BuildingInfo.h"
#include "game/player/catalogue/ItemInfo.h"
#include "game/player/catalogue/SoftGuideInfo.h"
#include "game/production/BuildTimeManager.h"
#include "game/protocol/game/session.pb.h"
#include "game/rules/GridUtil.h"
#include "game/rules/ItemIds.h"
#include "game/scene/SpecialBuildingUnitId.h"
#include "game/scene/world/Construction.h"
#include "game/scene/world/Plant.h"
#include "game/scene/world/Soil.h"
#include "game/shell/GameManager.h"
#include "game/shell/Situation.h"
#include "game/tasks/TaskChecks.h"
#include "game/tasks/tutorial/BubbleGuideTip.h"
#include "game/tasks/tutorial/GuideModule.h"
#include "game/tasks/tutorial/NewGuideModule.h"

namespace game {
namespace {

constexpr float kCheckSeconds = 5;

std::optional<Uid> PlotThat(bool (*fits)(const Soil&)) {
  const Soil* plot = Soil::BestSeen(fits);
  return plot ? std::optional(plot->GetUid()) : std::nullopt;
}

}  // namespace

void SoftGuideModule::Init() {
  // Until the player's state arrives or someone calls UpgradeSoftGuideInfos, hints_ is empty and
  // ModuleUpdate does nothing.
  subscriptions_ += Run::Get<BuildDataManager>().onGetUserAssetsAction.Subscribe(
      [this](const ws::GetUserAssetResp& state) { UpgradeSoftGuideInfos(state.levelinfo().userlevel()); });
}

void SoftGuideModule::UpgradeSoftGuideInfos(int level) {
  const std::vector<SoftGuideData> ofLevel = SoftGuideInfo::GetSoftGuides(level);
  // A level without hints of its own keeps the previous list, but the three times below are still
  // the new level's.
  if (!ofLevel.empty()) hints_ = ofLevel;
  changeTime_ = SoftGuideInfo::GetSoftGuideChangeTime(level);
  // This also drops whatever AddAppearTime has added so far.
  appearTime_ = SoftGuideInfo::GetSoftGuideAppearTime(level);
  addTime_ = SoftGuideInfo::GetSoftGuideAddTime(level);
}

// --- Time ---

void SoftGuideModule::ModuleUpdate() {
  if (hints_.empty() || changeTime_ < 1 || appearTime_ < 1 || IsVisiting()) return;
  sinceCheck_ += Run::Get<Clock>().FrameTime();
  if (sinceCheck_ < kCheckSeconds) return;
  sinceCheck_ = 0;
  // Time counts in whole checks: an appearTime_ of 12 is reached at the third one, at 15.
  toAppear_ += kCheckSeconds;
  toChange_ += kCheckSeconds;
  UpdateBubble();
}

void SoftGuideModule::UpdateBubble() {
  // A hint that is already shown stays, but its clocks start over, so the full wait follows a
  // tutorial.
  if (GameManager::GuideModule().IsInGuide() || GameManager::NewGuideModule().IsinNewGuide() ||
      !Run::Get<Situation>().isMainSceneLoaded)
    return Rest();
  if (!current_) {
    if (toAppear_ < float(appearTime_)) return;
    LogInfo("new soft guide appear");
    return NewSoftGuide();
  }
  // Asks only whether there is still some target. If another plot is now the answer, the fairy
  // stays where she is.
  if (!FindTarget(*current_)) {
    LogInfo("new soft guide destroy");
    return DestroyCurrentSoftGuide();
  }
  if (toChange_ < float(changeTime_) || !IsUnopened()) return;
  LogInfo("new soft guide change");
  // This sets the clocks to zero, yet the next hint comes at once, without waiting for
  // appearTime_. If none is due, the wait begins anew.
  DestroyCurrentSoftGuide();
  NewSoftGuide();
}

bool SoftGuideModule::IsUnopened() const {
  const auto* bubble = fairy_ ? BubbleGuideTip::On(*fairy_) : nullptr;
  return !bubble || bubble->CurrentGuideTipState() == BubbleGuideTip::State::step1;
}

// --- A hint ---

std::optional<Uid> SoftGuideModule::FindTarget(const SoftGuideData& hint) {
  const auto& map = Run::Get<BuildDataManager>();
  switch (hint.confType) {
    case SoftGuideType::Build:
      if (int(map.GetUnits(hint.itemId).size()) >= BuildingInfo::GetBuildNumberForLevel(hint.itemId) ||
          TaskChecks::IsUnderWay(hint.itemId, TaskChecks::AllSites()))
        return {};
      // Due, but tied to no building: for a uid that isn't on the map, GetPositionByUid chooses a
      // place near the city hall.
      return 0;
    case SoftGuideType::Plant:
      // A crop that takes a night is suggested only while CoinsFor gives something other than 0
      // for it.
      if (ItemInfo::TakesANight(hint.itemId) && OrderBoard::CoinsFor(hint.itemId) == 0) return {};
      return PlotThat([](const Soil& soil) { return !soil.plant; });
    case SoftGuideType::Collect:
      return PlotThat([](const Soil& soil) { return soil.plant && soil.plant->CanHarvest(true); });
    case SoftGuideType::Product:
      // A zero uid means no answer here and must not be returned as one, since an optional holding
      // 0 counts as due.
      if (const Uid free = GameManager::BuildTimeManager().CheckBuildProductStateByUnitId(hint.itemId, true))
        return free;
      return {};
    default:
      return {};
  }
}

void SoftGuideModule::NewSoftGuide() {
  const auto& rates = Run::Get<SoftGuideInfo>();
  std::vector<std::pair<const SoftGuideData*, Uid>> due;
  std::vector<int> weights;
  for (const SoftGuideData& hint : hints_) {
    const std::optional<Uid> target = FindTarget(hint);
    if (!target) continue;
    due.emplace_back(&hint, *target);
    // Grows in step with `due`, so the index drawn from the weights fits both lists.
    weights.push_back(rates.GetSoftGuideAppearRate(hint.level, hint.itemId, hint.confType));
  }
  // The clocks aren't reset here, so after a full wait the next check tries again five seconds
  // later.
  if (due.empty()) return;
  const auto& [hint, target] = due[size_t(Run::Get<Random>().Weighted(weights))];
  // A copy, because UpgradeSoftGuideInfos may replace hints_ while this one is shown.
  current_ = *hint;
  const Construction* fairy = Construction::InstantiateAngle(GetPositionByUid(target), *hint, nullptr);
  fairy_ = fairy ? fairy->object : nullptr;
  Rest();
}

Vec3 SoftGuideModule::GetPositionByUid(Uid uid) {
  const auto& map = Run::Get<BuildDataManager>();
  IVec3 cell(0);
  if (map.builtConstructions.contains(uid)) {
    // On a plot the fairy stands at its own cell; for a building at (10, 0, 20) she stands at (8,
    // 0, 14).
    cell = map.GetBuildPos(uid) + (map.IsPlowland(uid) ? IVec3(0) : CityHallBuildOffset);
  } else {
    auto homes = map.GetUnits(int(SpecialBuildingUnitId::CityHall));
    // Without a city hall the farmhouse serves, and without either the cell stays (0, 0, 0).
    if (homes.empty()) homes = map.GetUnits(kFarmhouse);
    if (!homes.empty()) cell = homes.front()->pos + CityHallBuildOffset;
  }
  return GridUtil::GetCellPositionFromGridCellIndex(cell);
}

void SoftGuideModule::DestroyCurrentSoftGuide() {
  current_.reset();
  // Happens even when nothing is shown, so each call restarts the wait for the next hint.
  Rest();
  if (!fairy_) return;
  BubbleGuideTip::DestroyGuideBubble(*fairy_);
  fairy_->Destroy();
  fairy_ = nullptr;
  LogWarning("current npc destroy");
}

void SoftGuideModule::EndFollowedHint() {
  const auto* bubble = fairy_ ? BubbleGuideTip::On(*fairy_) : nullptr;
  // A missing bubble counts as followed here, whereas IsUnopened takes it for unopened.
  const bool isFollowed = !bubble || bubble->CurrentGuideTipState() == BubbleGuideTip::State::step3;
  if (current_ && isFollowed) DestroyCurrentSoftGuide();
}

void SoftGuideModule::OnSoftGuideChange(SoftGuideType type, int unitId) {
  if (!current_ || current_->confType != type) return;
  // Sowing or harvesting any crop ends a hint of that type, whatever item it named.
  const bool isOfUnit = type == SoftGuideType::Build || type == SoftGuideType::Product;
  if (!isOfUnit || current_->itemId == unitId) DestroyCurrentSoftGuide();
}

}  // namespace game
