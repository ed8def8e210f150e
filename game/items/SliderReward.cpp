/*
 * Sets a bar to the current score and builds a row of chests along it. InitSliderInfo does it all
 * at once; UpdateSliderInfo calls it for the final state, then sets the bar back and lets it rise.
 */
#include "game/items/SliderReward.h"

#include "engine/core/Run.h"
#include "engine/ui/ViewBuilder.h"
#include "game/config/records/ConfigEnums.h"
#include "game/events/ActivityModule.h"
#include "game/events/RewardDialogs.h"

namespace game {

VIEW(ChestButtonBase, View)
VIEW(SliderReward, View)

void ChestButtonBase::DrawReward(int rewardTemplateId, int level, const std::vector<ItemConf>& itemConfs,
                                 RewardType rewardType, int rewardNumber) {
  // The last treasure chest in the list wins; with none, boxId_ keeps its earlier value.
  for (const ItemConf& item : itemConfs) {
    if (TypeOfItem(item.id) == ItemType::TreasureChest) boxId_ = item.id;
  }
  if (rewardType == RewardType::Optional)
    ResourceWheelOptionalRewardDialog::ShowDialog(itemConfs, rewardNumber);
}

void ChestButtonBase::ShowReward(const std::vector<ItemConf>& rewards) {
  CommonGetRewardDialog::ShowDialog(rewards, boxId_);
}

void SliderReward::InitSliderInfo(const SliderRewardData& data) {
  std::vector<int> values;
  for (const SliderRewardChestData& chest : data.ChestDatas) values.push_back(chest.Value);
  // A rise still running would go on overwriting the value set next.
  rising_.Kill();
  slider->value = ActivityModule::GetSliderValueByScoreAndRewardConf(data.CruCount, values) * 100;
  const int top = values.empty() ? 0 : std::ranges::max(values);
  // Widened to 64 bits before multiplying, so a large score can't overflow. A score of 7 with a
  // top of 30 gives 23%, rounded down.
  sliderText->Set(fmt::format("{}%", top > 0 ? int64_t{data.CruCount} * 100 / top : 0));

  // Not destroyed at once, since a tap on one of these old chests may have led here.
  for (Object* old : intimacyButtonList->Children()) {
    old->SetActive(false);
    old->Destroy();
  }
  for (size_t i = 0; i < values.size(); ++i) {
    Object* chest = Run::Get<Views>().Open(intimacyButton, intimacyButtonList);
    // Spaced by index, not by score: four chests stand at 0.25, 0.5, 0.75 and 1.
    const Vec2 place(float(i + 1) / float(values.size()), 0.5f);
    Box::Of(chest)->SetAnchors(place, place);
    if (auto* button = chest->Get<ChestButtonBase>()) button->SetInfo(data.ChestDatas[i]);
  }
}

void SliderReward::UpdateSliderInfo(const SliderRewardData& data) {
  constexpr float kPercentPerSecond = 20;
  // Read first, since InitSliderInfo overwrites it. Rising from 20 to 50 then takes 1.5 seconds.
  const float from = slider->value;
  InitSliderInfo(data);
  const float to = slider->value;
  if (to <= from) return;
  slider->value = from;
  rising_ = Tween::To<&Slider::value>(slider.Get(), to, (to - from) / kPercentPerSecond);
}

}  // namespace game
