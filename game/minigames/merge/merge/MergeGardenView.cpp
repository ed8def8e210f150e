#include "game/minigames/merge/merge/MergeGardenView.h"

#include "game/config/language/LanguageHelper.h"
#include "game/items/CloverChestAnimDialog.h"
#include "game/shell/GameManager.h"
#include "game/ui/UIModule.h"
#include "game/ui/general/Celebration.h"

namespace game {

VIEW(MergeGardenView, View)

namespace {

using Planted = GladePicture::Planted;

constexpr int kParts = 8;  // in which something is built

// What the chests bring, one after the other: first what is built, then who comes with it.
const std::vector<Planted> kGarden[] = {
    {{"flower_bed", {-150, 355}, 1.2f}, {"tulip_bed", {-70, 355}, 1.2f}},
    {{"bench", {40, 357}, 1.7f, 180}},
    {{"bird_bath", {130, 357}, 1.5f}},
    {{"rose_arch", {-260, 355}, 1.4f}},
    {{"pond", {270, 380}, 0.9f}, {"duck", {250, 378}, 1.5f, 100}, {"duck", {295, 386}, 1.5f, 220}},
    {{"lantern", {-350, 360}, 2}, {"lantern", {385, 360}, 2}, {"lantern", {-10, 400}, 2}},
    {{"fountain", {-460, 390}, 0.75f}},
    {{"gazebo", {665, 455}, 0.75f},
     {"villager", {600, 410}, 1.6f, 150},
     {"farmer", {725, 410}, 1.6f, 210},
     {"picnic_table", {480, 375}, 1}},
};

Phrase NameOf(size_t thing) { return LanguageHelper::Text(fmt::format("merge_garden_{}_name", thing + 1)); }

}  // namespace

void MergeGardenView::Show(const std::vector<ChestInfo>& chests, int score) {
  const auto isOpen = [](const ChestInfo& chest) { return chest.chestStatus != ChestInfo::kClaimed; };
  reached_ = std::min(size_t(std::ranges::count_if(chests, std::not_fn(isOpen))), std::size(kGarden));
  int part = 0;
  const std::vector<ChestInfo> shown = PlayValues::NextOf(chests);
  if (const auto next = std::ranges::find_if(shown, isOpen); next != shown.end())
    part = std::clamp(kParts * (score - next->from) / std::max(1, next->PointsNeeded() - next->from), 0,
                      kParts - 1);
  const bool isNew = std::exchange(part_, part) != part;
  const bool isAnother = !std::exchange(isShown_, true) || reached_ < grown_;  // garden, or season
  if (isAnother) grown_ = reached_;
  if (isAnother || (isNew && grown_ == reached_)) Draw();
}

void MergeGardenView::Update() {
  if (grown_ < reached_ && !GameManager::UIModule().FindDialog<CloverChestAnimDialog>()) Grow();
}

void MergeGardenView::Grow() {
  constexpr float kSeconds = 0.7f;
  const size_t thing = grown_++;
  growth_.Kill();
  growth_ = Tween::Value<float>(this, 0.3f, 1, kSeconds, [this](float size) { Draw(size); },
                                {.ease = Ease::OutBack});
  Celebration::Announce({.text = LanguageHelper::Text(fmt::format("merge_garden_{}_story", thing + 1)),
                         .picture = "Avatar/1010110.png",
                         .size = Celebration::Size::Medium,
                         .place = Box::Of(txt_next->object)->OnScreen().Center()});
}

void MergeGardenView::Draw(float size) {
  std::vector<Planted> planted;
  for (size_t thing = 0; thing < grown_; ++thing)
    for (Planted one : kGarden[thing]) {
      if (thing + 1 == grown_) one.size *= size;
      planted.push_back(one);
    }
  const bool hasNext = grown_ < std::size(kGarden);
  txt_next->object->SetActive(hasNext);
  if (hasNext) {
    Planted next = kGarden[grown_].front();
    next.part = float(part_ + 1) / (kParts + 1);
    planted.push_back(next);
    Box* sign = Box::Of(txt_next->object);
    sign->SetPosition({next.place.x, sign->Position().y});
    txt_next->Set(LanguageHelper::Format("merge_garden_next", NameOf(grown_)));
  }
  // The rest still sleeps under weeds.
  for (size_t thing = grown_ + 1; thing < std::size(kGarden); ++thing)
    planted.push_back({thing % 2 ? "tall_grass" : "stump", kGarden[thing].front().place, 1.2f});
  for (const Part<GladePicture>& picture : pictures) picture->Plant(planted);
}

}  // namespace game
