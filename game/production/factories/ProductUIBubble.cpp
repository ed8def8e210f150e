/*
 * Shows what a recipe, crop or animal needs, gives and takes in time, in a bubble beside the thing
 * pressed. Press opens it or marks it for closing, Show fills it in and sizes it, and PopUpBeside
 * places it and lets it grow. LateUpdate then decides, from how the finger is held, moved or
 * lifted, whether it stays. The group's `takesTouches` holds that state: false while the first
 * press lasts, true once the bubble stays open by itself.
 */
#include "game/production/factories/ProductUIBubble.h"

#include "engine/animation/Tween.h"
#include "engine/core/Clock.h"
#include "engine/core/Run.h"
#include "engine/ui/Box.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Group.h"
#include "engine/ui/Seen.h"
#include "game/config/language/LanguageHelper.h"
#include "game/events/BuffModule.h"
#include "game/events/CareerMasterModule.h"
#include "game/events/GoldenPassModule.h"
#include "game/events/LeagueMatchModule.h"
#include "game/items/ItemCells.h"
#include "game/player/catalogue/ItemArt.h"
#include "game/player/catalogue/ItemInfo.h"
#include "game/player/level/LevelInfo.h"
#include "game/player/warehouse/CheckStashModule.h"
#include "game/production/BuildTimeManager.h"
#include "game/production/ProductModule.h"
#include "game/production/looks/ProductAnimator.h"
#include "game/scene/PlayerControlsMouse.h"
#include "game/shell/time/DateUtil.h"
#include "game/ui/Const.h"
#include "game/ui/OpenThings.h"
#include "game/ui/audio/SoundModule.h"

namespace game {

WIDGET(ProductNeed)
VIEW(ProductUIBubble, View)

namespace {

constexpr float kWidth = 420, kHeight = 280;  // with up to two needs
constexpr float kNeeds = 140, kLine = 36;     // those, and its notes, are there when it has any

// A crop has its name alone. If the building shows another item than the one asked for, the count
// is that of the first cost, so such an item must have one.
Phrase TitleOf(int itemId, int unitId) {
  if (unitId == kPlowland) return ItemInfo::GetNameByUnitId(itemId);
  const int shown = ProductAnimator::GetShownItem(unitId, itemId);
  // Of feed, as much as one animal eats.
  const int count = shown == itemId ? ProductModule::GetProductNumber(itemId)
                                    : ItemInfo::GetItemCostList(itemId).front().num;
  return ItemInfo::GetNameByUnitId(shown) + fmt::format(" x{}", count);
}

// How many more the player has to make before its mastery can rise. Empty before the first, and at the top.
Phrase MasteryOf(int itemId) {
  const CareerMasterModule::Standing standing =
      GameManager::CareerMasterModule().CheckCareerMasterInfo(itemId);
  if (standing.count == 0 || standing.isMax) return {};
  // With 30 made and 50 needed, it says 20.
  return standing.IsUpgrade() ? LanguageHelper::Text("mastery_can_rise")
                              : LanguageHelper::Format("mastery_next", standing.need - standing.count);
}

}  // namespace

std::vector<ProductUIBubble::Need> ProductUIBubble::NeedsOf(int itemId, int unitId) {
  // An animal shows the reward that it gives instead of what it costs. One without rewards falls
  // through to its costs.
  if (ProductAnimator::IsAnimal(unitId) && !ItemInfo::GetItemRewardList(itemId).empty())
    return {{ProductModule::GetProductImage(unitId, itemId),
             std::to_string(ItemInfo::GetItemRewardList(itemId).front().num)}};
  std::vector<Need> all;
  for (const ItemConf& cost : ItemInfo::GetItemCostList(itemId)) {
    const int held = GameManager::CheckStashModule().GetItemNum(cost.id);
    // A field shows the plain cost, elsewhere it is what the player holds against what is needed.
    all.push_back({ItemArt::GetItemSprite(cost.id), unitId == kPlowland
                                                        ? Phrase(std::to_string(cost.num))
                                                        : HeldOfNeeded(held, cost.num, "#D13803")});
  }
  return all;
}

Phrase ProductUIBubble::HasteOf(int itemId, int unitId) {
  const BuffModule& buffs = GameManager::BuffModule();
  const Pace pace = buffs.GetPace();
  const bool isCrop = unitId == kPlowland;
  const Boosts::Worker worker = pace.WorkerAt(itemId);
  // Their order is the order in the text. Several kinds of help from workers still make one
  // reason.
  const std::pair<bool, std::string_view> reasons[] = {
      {buffs.GetProductDecreaseFixedTime(itemId, BuffType::CropSpeedUp) > 0, "haste_soil"},
      {worker.skill > 0 || buffs.HelperOf(itemId).rate > 0 || pace.CommonPercent(unitId) > 0,
       "haste_workers"},
      {isCrop && GameManager::GoldenPassModule().GetBuffValue(int(BuffType::CropSpeedUp)) > 0, "haste_pass"}};
  Phrase all;
  for (const auto& [isOne, key] : reasons)
    if (isOne) all += (all.empty() ? Phrase() : Phrase(" + ")) + LanguageHelper::Text(key);
  return all.empty() ? all : Phrase::Colored(Const::TextGreenColor, LanguageHelper::Format("haste", all));
}

Phrase ProductUIBubble::TimeOf(int itemId) {
  const BuffModule& buffs = GameManager::BuffModule();
  // The helper's rate is in percent of speed, not of time: at a rate of 20, 3600 seconds become
  // 3600 * 100 / 120 = 3000.
  const int seconds = buffs.GetItemProductTime(itemId) * 100 / (100 + buffs.HelperOf(itemId).rate);
  const int usual = ItemInfo::GetItemBuildTimeById(itemId);
  // The usual time picks the wording, so that a boost doesn't change it. Hours are rounded to the
  // nearest: 27000 seconds, 7.5 hours, give 28800 / 3600 = 8, and one second less gives 7.
  const Phrase time = usual < kForTheNight ? DateUtil::Duration(seconds)
                                           : LanguageHelper::Format("night_time", (seconds + 1800) / 3600);
  return seconds < usual ? Phrase::Colored(Const::TextGreenColor, time) : time;
}

void ProductUIBubble::Press(const Object& target, int itemId, int unitId, double time) {
  constexpr double kToRead = 2;  // seconds
  const bool isOpen = object->Active() && itemId_ == itemId;
  // A second tap closes it, unless that came before it was seen.
  const auto& seen = Run::Get<Seen>();
  const bool closes = isOpen && seen.IsSeen(*object, time, seen.LastPress());
  // With 0, the time to read is already over, so LateUpdate closes the bubble once this press
  // ends.
  isReadAt_ = closes ? 0 : Run::Get<Clock>().Time() + kToRead;
  object->Get<Group>()->takesTouches = false;
  // Pressed again for the same item, it isn't filled in or popped up anew.
  if (!isOpen) Show(target, itemId, unitId);
}

void ProductUIBubble::Close() {
  // Without this, the sound and the growing that still wait in the chain would come after it has
  // closed.
  Tween::KillAll(object);
  object->SetActive(false);
}

// While the first press is held in place, the bubble just waits. If the finger moves away, it
// closes, as a drag has begun. If it is lifted, the time decides: pressed at second 10, a release
// at 10.2 was a tap and the bubble stays, while one at 12.5 came after it could be read, and
// closes it. Once it stays, the next release closes it.
void ProductUIBubble::LateUpdate() {
  // When another window hides its own, it goes too: what has a canvas doesn't fade with what is around it.
  const Object* window = object->Parent()->GetInParent<Canvas>()->object;
  if (const Group* group = window->Get<Group>(); group && !group->takesTouches) return Close();
  const auto& pointer = Run::Get<PlayerControlsMouse>();
  // A reference, so setting it below also makes the bubble catch the touches.
  bool& stays = object->Get<Group>()->takesTouches;
  // The press that closes it reaches nothing behind it, even if the finger rolls.
  if (stays ? !pointer.WasReleased() : pointer.IsHeld() && pointer.IsInPlace()) return;
  if (stays || !pointer.IsInPlace() || Run::Get<Clock>().Time() > isReadAt_) return Close();
  stays = true;
  Run::Get<OpenThings>().Add(*object, {.onBack = [this] { Close(); }});
}

void ProductUIBubble::Show(const Object& target, int itemId, int unitId) {
  itemId_ = itemId;
  // It lies over its window, so that a second tap reaches nothing that it has covered: see Seen.h.
  const Canvas& window = *object->Parent()->GetInParent<Canvas>();
  Canvas& canvas = *object->GetOrAdd<Canvas>();
  canvas.order = window.order;
  canvas.rank = window.rank + 1;
  object->SetActive(true);
  nameText->Set(TitleOf(itemId, unitId));
  const bool isUnlocked = LevelInfo::IsUnLock(itemId);
  look->SetCurrentState(isUnlocked ? "Open" : "Locked");
  unlockText->Set(LanguageHelper::Format("building_unlocklevel", LevelInfo::GetItemUnLockLevelById(itemId)));
  timeText->Set(TimeOf(itemId));
  Phrase notes;
  float noteLines = 0;
  // Who holds a recipe down may expect that to make it.
  const Phrase way = BuildTimeManager::IsFactory(unitId)
                         ? Phrase::Colored("#4A3347", LanguageHelper::Text("production_drag_recipe"))
                         : Phrase();
  for (const Phrase& note : {way, HasteOf(itemId, unitId), MasteryOf(itemId)}) {
    if (!isUnlocked || note.empty()) continue;
    notes += (notes.empty() ? Phrase() : Phrase("\n")) + note;
    // Counts one line for each note, so a note that wraps would need more room than it gets.
    ++noteLines;
  }
  notesText->Set(notes);
  notesText->GetBox().SetSize({notesText->GetBox().Size().x, noteLines * kLine});
  // The windows of factories and pens count with what is left after the work that they have begun.
  const int held = unitId == kPlowland ? GameManager::PlayerData().GetItemNum(itemId)
                                       : GameManager::CheckStashModule().GetItemNum(itemId);
  inventoryText->Set(LanguageHelper::Format("owned", held));
  inventoryText->object->SetActive(!ProductAnimator::IsAnimal(unitId));
  ShowLeague(itemId);

  // For a locked recipe the needs stay hidden, as its notes do.
  const std::vector<Need> all = isUnlocked ? NeedsOf(itemId, unitId) : std::vector<Need>();
  const float count = float(all.size());
  Box& box = *Box::Of(object);
  // Reads the league's panel, so ShowLeague has to run before this.
  const bool isLow = isUnlocked && all.empty() && !leagueMatchPanel->ActiveSelf();
  // With cells 90 wide, 4 needs give 420 + 2 * 90 = 600, and two notes make it 280 + 2 * 36 = 352
  // high. Without needs and league, one note leaves 280 - 140 + 36 = 176.
  box.SetSize({kWidth + needs->cell.x * std::max(count - 2, 0.f),
               kHeight - (isLow ? kNeeds : 0) + noteLines * kLine});
  Box::Of(needs->object)->SetSize(needs->cell * Vec2(count, 1));
  needs.Show(all, &Need::sprite, [](ProductNeed& row, const Need& need) {
    row.icon->sprite = need.sprite;
    row.countText->Set(need.count);
  });
  PopUpBeside(target);
}

void ProductUIBubble::ShowLeague(int itemId) {
  const std::vector<ItemConf>& scores = ItemInfo::GetItemLeagueScore(itemId);
  // The test for emptiness comes first, and also guards `front()` below.
  const bool counts =
      !scores.empty() && GameManager::LeagueMatchModule().CheckItemShowRotationLeagueMatchScore(itemId);
  leagueMatchPanel->SetActive(counts);
  if (!counts) return;
  leagueIcon->sprite = GameManager::LeagueMatchModule().GetRotationLeagueMatchPath();
  leagueScore->Set(std::to_string(scores.front().num));
}

void ProductUIBubble::PopUpBeside(const Object& target) {
  constexpr float kGap = 1.3f, kTail = 80;  // the first in sizes of the target
  constexpr float kLater = 0.3f;            // seconds, in which a drag has begun
  Box& box = *Box::Of(object);
  // Points from the pivot to the bubble's middle, so the pivot decides on which side it opens. A
  // pivot of (0, 0.5) gives (0.5, 0): beside a target 100 wide, the bubble's left edge lies 0.5 *
  // 100 * 1.3 = 65 right of the target's middle, and its tail points left by 40.
  const Vec2 way = Vec2(0.5f) - box.Pivot();
  const Rect explained = Box::Of(&target)->OnScreen();
  box.MoveTo(explained.Center() + way * explained.Size() * kGap);
  object->Get<Image>()->pointsAt = -way * kTail;
  // A bubble that is shown for another item may still be popping up for the last one.
  Tween::KillAll(object);
  object->SetLocalScale({0, 0, 1});
  // It stays at size 0 during the pause. If the finger moves in that time, LateUpdate closes it,
  // and it is neither seen nor heard.
  Tween::Chain(object,
               {Tween::Pause(kLater), Tween::Call([] { GameManager::SoundModule().PlayBubbleSound(); }),
                Tween::Scale(object, 1, 0.3f, {.ease = Ease::OutBack})});
}

}  // namespace game
