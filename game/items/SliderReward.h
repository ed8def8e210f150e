// A bar of progress with chests at equal distances along it, the last at its end.
//   sliderReward bottom=0,60 intimacyButton=ChestButton
#pragma once
#include <vector>

#include "engine/animation/Tween.h"
#include "engine/ui/Slider.h"
#include "engine/ui/Text.h"
#include "engine/ui/View.h"
#include "game/config/records/ItemConf.h"

namespace game {

struct SliderRewardChestData {
  int CruCount = 0;  // the current score
  int Level = 0;
  int Value = 0;  // the score that opens the chest
  std::vector<ItemConf> ItemConfs;
  int ActivityId = 0;
  int MaxValue = 0;      // the score that opens the last chest
  int ValuePercent = 0;  // Value in percent of MaxValue, for the chest's label
};

struct SliderRewardData {
  int CruCount = 0;  // the current score
  std::vector<SliderRewardChestData> ChestDatas;
};

enum class RewardType { Routine, Optional };

// Each feature derives the chest of its own bar from it. The bar itself only calls SetInfo; the rest is for
// chests that show their rewards by themselves, as none does yet.
class ChestButtonBase : public View {
 public:
  virtual void SetInfo(const SliderRewardChestData& chest) {}
  virtual void UpdateInfo(const SliderRewardChestData& chest) {}
  // Lets the player choose `rewardNumber` of an optional reward.
  virtual void DrawReward(int rewardTemplateId, int level, const std::vector<ItemConf>& itemConfs,
                          RewardType rewardType, int rewardNumber);
  // They come out of the last chest that DrawReward was given.
  virtual void ShowReward(const std::vector<ItemConf>& rewards);

 protected:
  int boxId_ = 0;  // that chest
};

class SliderReward : public View {
 public:
  Part<Slider> slider;  // from 0 to 100
  Part<Text> sliderText;
  Part<Object> intimacyButtonList;
  std::string intimacyButton = "ChestButtonBase";  // the class of its chests
  FIELDS(slider, sliderText, intimacyButtonList, intimacyButton)

  void InitSliderInfo(const SliderRewardData& data);
  // The same, but the bar takes its time to rise.
  void UpdateSliderInfo(const SliderRewardData& data);

 private:
  Tween rising_;
};

}  // namespace game
