// A track of progress as a bar with its chests, which scrolls where they are many. It follows the track by
// itself:
//
//   progRewardPanel bottom=0,30 size=1000x180 chest=SliderChestLeague
//   progRewardPanel->RefreshChestSlider(ProgKey::guildLeague);
#pragma once
#include <map>
#include <string>
#include <vector>

#include "engine/animation/Tween.h"
#include "engine/ui/ScrollView.h"
#include "engine/ui/Slider.h"
#include "engine/ui/Text.h"
#include "game/items/SliderChest.h"

namespace game {

class ProgRewardPanel : public View {
 public:
  Part<ScrollView> track;
  Part<Slider> slider;  // from 0 to 100
  Part<Text> sliderText;
  std::string chest = "SliderChest";  // the class of its chests
  FIELDS(track, slider, sliderText, chest)

  // The chests' pictures, by their place. The last of a list is for all that follow.
  std::vector<std::string> chestSpriteList{"chest", "chest", "silver_chest", "silver_chest", "golden_chest"};
  std::vector<std::string> lockChestSpriteList, animChestSpriteList;

  void RefreshChestSlider(ProgKey key);
  // Without `isInit` the bar takes its time.
  void RefreshSlider(bool isInit);
  // Brings that chest to that share of the view's width.
  void ScrollToislandChest(int index, float offset);

 private:
  void ShowChests();

  ProgKey progKey_ = ProgKey::dragon;
  std::map<int, Ref<Object>> chests_;  // by their thresholds
  int sid_ = 0;                        // of the period that they belong to
  float step_ = 0;                     // from one of them to the next
  Tween rising_;
};

}  // namespace game
