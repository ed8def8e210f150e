/*
 * Draws a garden that grows with the claimed chests, and shows the next thing partly built
 * according to the score. Show() turns chests and score into two numbers, things_ and part_, and
 * Draw() builds the whole list of plants from these alone. The large view uses the same numbers,
 * but opens by itself when the count of things has risen, lets the newest one grow, tells the news
 * and closes again. Its growth tween is ended on each closing, whoever asks for it.
 */
#include "game/minigames/merge/merge/MergeGardenView.h"

#include "game/config/language/LanguageHelper.h"
#include "game/minigames/merge/framework/DialogExtention.h"
#include "game/ui/general/Celebration.h"

namespace game {

VIEW(MergeGardenView, View)
VIEW(MergeWholeGardenView, View)

namespace {

using Planted = GladePicture::Planted;

constexpr int kParts = 24;  // in which something is built: each great wish brings one at least

// What the chests bring, one after the other: first what is built, then who comes with it.
const std::vector<Planted> kGarden[] = {
    {{"flower_bed", {-150, 355}, 1.2f}, {"tulip_bed", {-70, 355}, 1.2f}},
    {{"bench", {40, 357}, 1.7f, 180}},
    {{"bird_bath", {160, 357}, 1.5f}},
    {{"rose_arch", {-260, 355}, 1.4f}},
    {{"pond", {270, 380}, 0.9f}, {"duck", {250, 378}, 1.5f, 100}, {"duck", {295, 386}, 1.5f, 220}},
    {{"lantern", {-350, 360}, 2}, {"lantern", {385, 360}, 2}, {"lantern", {-10, 400}, 2}},
    {{"fountain", {-460, 390}, 0.75f}},
    {{"gazebo", {665, 400}, 0.75f},
     {"villager", {590, 355}, 1.6f, 150},
     {"farmer", {735, 355}, 1.6f, 210},
     {"picnic_table", {480, 375}, 1}},
};

Phrase NameOf(size_t thing) { return LanguageHelper::Text(fmt::format("merge_garden_{}_name", thing + 1)); }

}  // namespace

void MergeGardenView::Show(const std::vector<ChestInfo>& chests, int score) {
  const auto isOpen = [](const ChestInfo& chest) { return chest.chestStatus != ChestInfo::kClaimed; };
  // Each chest that is claimed stands for one entry of kGarden; further chests add nothing.
  const size_t things =
      std::min(size_t(std::ranges::count_if(chests, std::not_fn(isOpen))), std::size(kGarden));
  int part = 0;
  const std::vector<ChestInfo> shown = PlayValues::NextOf(chests);
  // Progress counts from where this chest begins: from 100 to 200 points, a score of 150 gives 24
  // * 50 / 100 = 12. The lower bound of 1 avoids a division by zero, and the clamp keeps the part
  // between 0 and 23. Without an open chest it stays 0.
  if (const auto next = std::ranges::find_if(shown, isOpen); next != shown.end())
    part = std::clamp(kParts * (score - next->from) / std::max(1, next->PointsNeeded() - next->from), 0,
                      kParts - 1);
  const bool isOther = std::exchange(things_, things) != things;
  const int before = std::exchange(part_, part);
  if (before == part && !isOther) return;
  Draw();
  // There is no cheer on the first showing, when part_ was still -1, nor when a whole thing was
  // added, when the score fell back, or while the view is hidden.
  if (isOther || before < 0 || before > part || !object->Active()) return;
  Tween::PunchScale(txt_next->object, Vec3(0.2f, 0.2f, 0), 0.6f, 3);
  Celebration::Announce({.place = PlaceOf(things_)});
}

void MergeGardenView::Draw(float size) {
  std::vector<Planted> planted;
  for (size_t thing = 0; thing < things_; ++thing)
    for (Planted one : kGarden[thing]) {
      // Only what belongs to the newest thing is scaled; the older things keep their size.
      if (thing + 1 == things_) one.size *= size;
      planted.push_back(one);
    }
  const bool hasNext = things_ < std::size(kGarden);
  txt_next->object->SetActive(hasNext);
  if (hasNext) {
    Planted next = kGarden[things_].front();
    // Parts 0 to 23 become 1/25 to 24/25, so the next thing is visible from the start but not
    // complete before its chest is claimed.
    next.part = float(part_ + 1) / (kParts + 1);
    planted.push_back(next);
    Box* sign = Box::Of(txt_next->object);
    // The sign moves sideways to the thing and keeps its own height.
    sign->SetPosition({pictures[0]->OnCanvas(next.place).x, sign->Position().y});
    txt_next->Set(LanguageHelper::Format("merge_garden_grows", NameOf(things_), 100 * part_ / kParts));
  }
  // The rest still sleeps under weeds.
  for (size_t thing = things_ + 1; thing < std::size(kGarden); ++thing)
    planted.push_back({thing % 2 ? "tall_grass" : "stump", kGarden[thing].front().place, 1.2f});
  // Each picture gets the same full list, so a thing that crosses a border between two of them can
  // be drawn by both.
  for (const Part<GladePicture>& picture : pictures) picture->Plant(planted);
}

Vec2 MergeGardenView::PlaceOf(size_t thing) const {
  return Vec2(object->ToWorld({pictures[0]->OnCanvas(kGarden[thing].front().place), 0}));
}

void MergeGardenView::Celebrate(const Phrase& news) const {
  // With nothing planted yet, the place of the first thing is used; a plain things_ - 1 would wrap
  // around, as it is unsigned.
  Celebration::Announce({.text = news,
                         .picture = "Avatar/1010110.png",
                         .size = Celebration::Size::Medium,
                         .place = PlaceOf(std::max<size_t>(1, things_) - 1)});
}

void MergeWholeGardenView::Show(const std::vector<ChestInfo>& chests, int score) {
  constexpr float kFirst = 0.5f, kGrowth = 0.7f, kReading = 4;
  const size_t before = things_;
  MergeGardenView::Show(chests, score);
  // The first call only notes what already stands there, so that entering the game does not
  // present old things as new. The exchange comes first in the condition, so the note is made in
  // either case.
  if (!std::exchange(isKnown_, true) || things_ <= before) return;
  // At once: a board that is seen between would take touches, and then vanish under them.
  Open();
  // The new thing is small already during the first pause; otherwise it would stand there at full
  // size and then shrink before growing.
  Draw(0.3f);
  growth_.Kill();
  // The whole sequence takes 0.5 + 0.7 + 4 = 5.2 until it closes by itself.
  growth_ = Tween::Chain(
      object->Parent(),
      {Tween::Pause(kFirst),
       Tween::Value<float>(this, 0.3f, 1, kGrowth, [this](float size) { Draw(size); },
                           {.ease = Ease::OutBack}),
       Tween::Call([this] { Celebrate(); }), Tween::Pause(kReading), Tween::Call([this] { Close(); })});
}

void MergeWholeGardenView::Open() {
  DialogExtention::Fade(*object, true);
  btn_back->isHarmless = true;
  btn_back->onClick.Set([this] { Close(); });
  told->SetActive(things_ > 0);
  // With nothing planted the number is held at 1, so that the key still names a story, while
  // `told` is hidden.
  txt_story->Set(LanguageHelper::Text(fmt::format("merge_garden_{}_story", std::max<size_t>(1, things_))));
}

void MergeWholeGardenView::Close() {
  // If the player leaves early, the rest of the chain must not draw or close once more. Draw()
  // then brings a half-grown thing to its full size.
  growth_.Kill();
  Draw();
  DialogExtention::Fade(*object, false);
}

}  // namespace game
