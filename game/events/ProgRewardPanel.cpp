/*
 * Lays out a scrolling bar with one chest at the end of each stage and keeps it in step with its
 * track. RefreshChestSlider picks the track and subscribes to its changes. A change of period or
 * thresholds rebuilds the chests, while any other change only moves the bar. All positions derive
 * from step_, which ShowChests must set before anything scrolls.
 */
#include "game/events/ProgRewardPanel.h"

#include <ranges>

#include "engine/ui/ViewBuilder.h"
#include "game/player/catalogue/ItemInfo.h"
#include "game/shell/GameManager.h"

namespace game {

VIEW(ProgRewardPanel, View)

namespace {

using Stage = ProgDataItem::Stage;

constexpr float kMaxProgress = 100, kProgressPerSecond = 20;
constexpr float kChestSize = 180, kLeastStep = 150;

const ProgDataItem& Track(ProgKey key) { return GameManager::ProgDataModule().GetProgDataItem(key); }

std::string SpriteAt(const std::vector<std::string>& sprites, size_t place) {
  return sprites.empty() ? "" : sprites[std::min(place, sprites.size() - 1)];
}

}  // namespace

void ProgRewardPanel::RefreshChestSlider(ProgKey key) {
  progKey_ = key;
  track->horizontal = true;
  track->vertical = false;
  ShowChests();
  // Ends the earlier subscription first, or a second call would refresh the panel twice for each
  // change.
  subscriptions_.End();
  subscriptions_ += GameManager::ProgDataModule().OnProgChange.Subscribe([this] {
    const ProgDataItem& now = Track(progKey_);
    const bool areSame =
        now.sid == sid_ && std::ranges::equal(now.stageInfo, chests_ | std::views::keys, {}, &Stage::prog);
    areSame ? RefreshSlider(false) : ShowChests();
  });
}

void ProgRewardPanel::ShowChests() {
  for (const auto& [threshold, old] : std::exchange(chests_, {}))
    if (old) old->Destroy();
  const ProgDataItem& data = Track(progKey_);
  sid_ = data.sid;

  // Each chest stands on the end of its stage, so the last one overhangs the bar.
  const Vec2 room = track->GetBox().Size();
  // In a view of 1000 by 180 the scale is 1 and the overhang 90. Five stages get a step of 910 / 5
  // = 182 and fill the view exactly. Ten would get 91, so the least step of 150 applies and the
  // content grows to 1590, which scrolls.
  const float scale = std::min(1.f, room.y / kChestSize), overhang = kChestSize * scale / 2;
  const auto stages = float(std::max<size_t>(data.stageInfo.size(), 1));
  step_ = std::max(kLeastStep * scale, (room.x - overhang) / stages);
  Box& content = track->Content();
  content.SetSize({step_ * stages + overhang, room.y});
  // Inside the content the bar scrolls along with its chests.
  slider->object->SetParent(content.object, false);
  slider->GetBox().Hang({0, 0.5f}, {0, 0}, {step_ * stages, slider->GetBox().Size().y});

  for (const Stage& stage : data.stageInfo) {
    Object* made = Run::Get<Views>().Open(chest, content.object);
    // Taken before the chest is added, so the first has place 0 and stands one step from the left.
    const size_t place = chests_.size();
    chests_.emplace(stage.prog, made);
    made->name = fmt::format("chest{}", stage.prog);
    made->SetLocalScale(scale);
    Box::Of(made)->SetAnchors({0, 0.5f}, {0, 0.5f});
    Box::Of(made)->SetPosition({step_ * float(place + 1), 0});
    made->Get<SliderChest>()->InitChest(
        {progKey_, stage.prog, stage.rewards, SpriteAt(chestSpriteList, place),
         SpriteAt(lockChestSpriteList, place), SpriteAt(animChestSpriteList, place)});
  }
  RefreshSlider(true);
}

void ProgRewardPanel::RefreshSlider(bool isInit) {
  const ProgDataItem& data = Track(progKey_);
  sliderText->Set(ItemInfo::GetItemCount(data.prog) + "/" + ItemInfo::GetItemCount(data.Goal()));

  const float fill = data.Fill() * kMaxProgress;
  // A rise that is still running would go on writing the old goal into the slider.
  rising_.Kill();
  if (isInit || fill <= slider->value)
    slider->value = fill;
  else
    rising_ = Tween::To<&Slider::value>(slider, fill, (fill - slider->value) / kProgressPerSecond);

  const auto reached =
      std::ranges::count_if(data.stageInfo, [&](auto& stage) { return stage.prog <= data.prog; });
  // With five chests reached this is index 3, the fourth chest. With two or fewer the view stays
  // where it is.
  if (const int lastButOne = int(reached) - 2; lastButOne > 0)
    ScrollToislandChest(lastButOne, isInit ? 0 : 0.5f);
}

void ProgRewardPanel::ScrollToislandChest(int index, float offset) {
  // Aims half a step before the chest. With a step of 150, index 3 and half of a view 1000 wide,
  // the offset is 525 - 500 = 25.
  track->SetOffset({step_ * (float(index) + 0.5f) - offset * track->GetBox().Size().x, 0});
}

}  // namespace game
