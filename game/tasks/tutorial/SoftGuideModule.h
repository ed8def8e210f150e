// The fairy's hints, for a player who doesn't know what to do next while no tutorial runs. From time to time
// she stands beside something that is worth a tap; what she may say depends on the player's level.
#pragma once
#include <optional>
#include <vector>

#include "engine/scene/Object.h"
#include "game/config/records/UserBaseConfig.h"
#include "game/rules/BuildRecords.h"
#include "game/shell/BaseModule.h"

namespace game {

class SoftGuideModule : public BaseModule {
 public:
  static constexpr IVec3 CityHallBuildOffset{-2, 0, -6};  // of the fairy from a building, in cells

  SoftGuideModule() : BaseModule(ModuleType::Farm) {}
  void Init() override;
  void ModuleUpdate() override;
  void Destroy() override { DestroyCurrentSoftGuide(); }

  // The hints of that level count from now on. A level without any keeps silent.
  void UpgradeSoftGuideInfos(int level);
  // The hint that is shown goes.
  void DestroyCurrentSoftGuide();
  // The player has arrived somewhere: a hint that led them there is over. One that nobody has followed stays.
  void EndFollowedHint();
  // The player has read one: the next may take its time.
  void AddAppearTime() { appearTime_ += addTime_; }
  // The player has done what a hint may have been about. Buildings and products are told apart by their unit.
  void OnSoftGuideChange(SoftGuideType type, int unitId);

 private:
  // What a hint is about: a building or a plot, or nothing special. Null when it isn't due.
  static std::optional<Uid> FindTarget(const SoftGuideData& hint);
  static Vec3 GetPositionByUid(Uid uid);
  void UpdateBubble();
  void NewSoftGuide();
  void Rest() { sinceCheck_ = toAppear_ = toChange_ = 0; }
  bool IsUnopened() const;

  std::vector<SoftGuideData> hints_;  // of the player's level
  int changeTime_ = 0, appearTime_ = 0, addTime_ = 0;
  std::optional<SoftGuideData> current_;
  Ref<Object> fairy_;
  float sinceCheck_ = 0, toAppear_ = 0, toChange_ = 0;  // seconds
};

}  // namespace game
