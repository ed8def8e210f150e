/*
 * Runs the window of the mushroom bed: it turns a stroke of the finger into a path of slots, hands
 * that path to GameLogicController to be swept, and shows what the rules report back. State flows
 * one way: events such as MushroomBorn and MushroomHarvested are passed on to the MushroomItem of
 * their slot, while Update asks the rules each frame for times, hints and the end of the day.
 * path_ is the stroke's shared state; LeadOver changes it, ShowPath draws it, and PickPath or
 * DropPath empties it. ShowStart builds the slots, and CloseStart pays the gold out before it
 * clears it.
 */
#include "game/minigames/merge/mushroom/MushRoomMainGameDialog.h"

#include <cmath>

#include "engine/ui/Canvas.h"
#include "engine/ui/ViewBuilder.h"
#include "game/config/language/LanguageHelper.h"
#include "game/minigames/hub/CollectModule.h"
#include "game/minigames/merge/framework/GameObjectUtil.h"
#include "game/minigames/merge/mushroom/EquipDialog.h"
#include "game/minigames/merge/mushroom/EquipmentManager.h"
#include "game/minigames/merge/mushroom/GameLogicController.h"
#include "game/minigames/merge/mushroom/HandbookModel.h"
#include "game/minigames/merge/mushroom/MushBookDialog.h"
#include "game/scene/GamePlayScenes.h"
#include "game/scene/hud/TheUI.h"
#include "game/shell/GameManager.h"
#include "game/shell/time/DateUtil.h"
#include "game/tasks/tutorial/GuideEvents.h"
#include "game/tasks/tutorial/GuideModule.h"
#include "game/tasks/tutorial/GuideType.h"
#include "game/ui/CloudMaskUI.h"
#include "game/ui/UILayerConst.h"
#include "game/ui/audio/SoundModule.h"
#include "game/ui/bubbles/CommonInfoBubble.h"
#include "game/ui/general/UGMAnimUtil.h"
#include "game/ui/tips/EventTipMessage.h"

namespace game {

VIEW(MushroomTopPanel, View)
VIEW(NewMushPopUp, View)
VIEW(MushRoomMainGameDialog, UI::Dialog)

namespace {

constexpr std::string_view kMusic = "Assets/halcyraartresource/Sound/Mushroom/05 The fairy forest.wav.mp3";

int Coins() { return MushroomValues::CoinsOf(Run::Get<ItemManager>().GetItemNum()); }
GameLogicController& Rules() { return Run::Get<GameLogicController>(); }
// The first case that fits wins: a finished day hides the rest, then comes a bed with nothing to
// pick. There a negative next means that no time can be told, so the text without one is taken.
std::string_view HintFor(bool canPick, int next) {
  if (!Rules().IsCanReward()) return "mushroom_tomorrow";
  if (!canPick) return next < 0 ? "mushroom_growing" : "mushroom_ready_in";
  return Rules().IsGrowing() ? "mushroom_spread" : "mushroom_hint";
}

}  // namespace

// --- The gold ---

void MushroomTopPanel::Start() {
  Listen<MushroomGoldChange>([this] { RefreshUI(); });
  Listen<MushroomBorn>([this] { RefreshNote(); });
  Listen<MushroomGrowth>([this] { RefreshNote(); });
  Listen<MushroomHarvested>([this] { RefreshNote(); });
  Listen<MushroomsLoaded>([this] { RefreshNote(); });
  // Set outright, so that opening the window shows the sum at once. RefreshUI counts on from this
  // value later.
  shownCoins_ = Coins();
  txt_goldNum->Set(std::to_string(shownCoins_));
  RefreshNote();
}

void MushroomTopPanel::RefreshUI() {
  count_.Kill();
  // Each step keeps the number it shows in shownCoins_. If more gold comes in while the count from
  // 10 to 20 stands at 14, the old tween is killed and the new one goes on from 14 without a jump.
  const auto step = [this](const int& now) { txt_goldNum->Set(std::to_string(shownCoins_ = now)); };
  count_ = Tween::Value<int>(this, shownCoins_, Coins(), 0.5f, step);
}

// The server may know better, and a new day may begin.
void MushroomTopPanel::Update() {
  const int left = Rules().GetPicksLeft();
  // shownLeft_ starts at -1, so a first count of 0 or more is written on the first frame. After
  // that the text is set again just when the number changes.
  if (std::exchange(shownLeft_, left) == left) return;
  txt_today->Set(LanguageHelper::Format("mushroom_today", left));
  RefreshNote();
}

void MushroomTopPanel::RefreshNote() {
  const bool isOver = !Rules().IsCanReward();
  // The note has two reasons: the day has no more rewards, or nothing grows any longer. When both
  // hold, the text about the day's limit is the one shown.
  maxGoldNum->SetActive(isOver || !Rules().IsGrowing());
  txt_maxGoldNum->Set(LanguageHelper::Text(isOver ? "Upper_harvest_limit" : "Maximum_profit_reached"));
}

void NewMushPopUp::SetInfo(const MushroomConf& kind) {
  mushroomImage->sprite = kind.Icon;
  nameText->Set(LanguageHelper::Text(kind.Name));
  shadowImage->color = MushroomValues::GetShadowColorByRarity(kind.Rarity);
  bgImage->color = MushroomValues::GetSBgColorByRarity(kind.Rarity);
}

// --- Opening ---

void MushRoomMainGameDialog::ShowDialog() {
  // The first bed is dealt only once the server's values are in; dealt earlier, it could stand in
  // for a bed that is still on its way. Without a bed after this, the player gets a toast and no
  // window.
  if (GameManager::CollectModule().isMushroomLoaded) Rules().InitFirstData();
  if (!Rules().HasBed()) return Toast("mushroom_coming");
  Forget(Run::Get<TheUI>().GetCloudUI().Pass([] { UI::Show<MushRoomMainGameDialog>(); }));
}

void MushRoomMainGameDialog::Dismiss() {
  // The window may be gone by the time the clouds call back, so the lambda holds a Ref and tests
  // it before closing.
  Forget(Run::Get<TheUI>().GetCloudUI().Pass([dialog = Ref(this)] {
    if (dialog) dialog->Close();
  }));
}

void MushRoomMainGameDialog::ShowStart() {
  CollectModule& hub = GameManager::CollectModule();
  hub.SyncMushroomData();
  MushroomValues::SendGetMushroomRewardCount();  // a new day may have begun
  subscriptions_ += Run::Get<TheUI>().CameraMovePlayerUIAmin();
  subscriptions_ += Run::Get<GamePlayScenes>().windows.Take();
  // The handlers look the item up when an event comes, not now, since mushroomItems_ is still
  // empty until BuildSlots further down. GetItem would throw for an event that came before that.
  const auto at = [this](int slot) { return GetItem(slot); };
  Listen<MushroomBorn>([at](const MushroomBorn& event) { at(event.slot)->PlayBorn(); });
  Listen<MushroomGrowth>([at](const MushroomGrowth& event) { at(event.slot)->PlayGrowth(); });
  Listen<MushroomWithered>([at](const MushroomWithered& event) { at(event.slot)->PlayWithered(); });
  Listen<MushroomHarvested>([at](const MushroomHarvested& event) { at(event.slot)->Collect(event.place); });
  Listen<MushroomsLoaded>([this] { ShowAll(); });
  Listen<UnlockNewMushroom>([this](const UnlockNewMushroom& event) { ShowNewMushroom(event.kind); });
  Listen<MushroomGoldChange>([this] { RefreshEquipRedPoint(); });
  ListenToGuide();
  btn_recoverEnergy->onClick.Add([this] {
    Rules().RecoverEnergy();
    CommonBaseBubble::Open<CommonInfoBubble>(
        *btn_recoverEnergy->object,
        {LanguageHelper::Text("mushroom_power"), LanguageHelper::Text("mushroom_power_info")});
  });
  btn_equip->onClick.Add([] { EquipDialog::ShowDialog(); });
  btn_book->onClick.Add([] { MushBookDialog::ShowDialog(); });
  btn_dayEnd->onClick.Add([this] { dayEnd->SetActive(false); });

  dayEnd->SetActive(false);
  popUp->SetActive(false);
  // pathStep is the pattern from which ShowPath makes its lines. It stays hidden itself, and its
  // copies are switched on one by one.
  pathStep->SetActive(false);
  ShowPath();
  // Has to be done before the first Update, because ShowHint reads from the red point whether
  // something can be bought.
  RefreshEquipRedPoint();
  RefreshBook();
  BuildSlots();
  GameManager::SoundModule().PlayMusic(kMusic);
  CollectModule::UpdateFps(CollectModule::FpsType::Fps60);
  GuideModule& guide = GameManager::GuideModule();
  if (guide.IsGuideUnDo(GuideTypeMushroom)) guide.PlayGuide(GuideTypeMushroom, true);
}

// Rows of nine. Lower ones lie over those behind them.
void MushRoomMainGameDialog::BuildSlots() {
  constexpr int kColumns = 9;
  // The panel is divided into nine columns and three rows, so 27 slots fill it.
  const Vec2 cell = Box::Of(slotPanel.Get())->Size() / Vec2(kColumns, 3);
  for (int slot = 0; slot < std::ssize(Rules().GetMushroomModelDic()); ++slot) {
    Box* place = Box::Create(fmt::format("Slot{}", slot + 1), slotPanel, cell);
    // Nothing grows in a perfect row.
    const Vec2 astray(float(slot * 37 % 17) - 8, float(slot * 23 % 13) - 6);
    place->Hang({0, 1}, Vec2(slot % kColumns, -(slot / kColumns)) * cell + astray, cell);
    auto* item = Run::Get<Views>().Open<MushroomItem>(place->object);
    item->Init(slot, *collectBucket);
    mushroomItems_.emplace_back(item);
  }
  path->SetAsLastSibling();
  // What the path has brought is read above what flies to the bucket.
  pathGold->object->GetOrAdd<Canvas>()->order = UILayerConst::GuideLayerLow;
}

// A slot outside the bed throws; a negative one becomes a huge size_t and is caught by at() as
// well.
MushroomItem* MushRoomMainGameDialog::GetItem(int slot) const { return mushroomItems_.at(size_t(slot)); }

// The server's values have come anew.
void MushRoomMainGameDialog::ShowAll() {
  if (!Rules().HasBed()) return;
  // Items that are flying skip this and catch up when they land.
  for (const Ref<MushroomItem>& item : mushroomItems_) item->SetUI();
}

// While the tutorial speaks of the harvest, the bucket is seen above its veil.
void MushRoomMainGameDialog::ListenToGuide() {
  // A Canvas of its own gives an object its own drawing order, whatever its parent has. Taking
  // that Canvas away again, as putBack does, returns the object to the order of its parent.
  const auto lift = [](Object& object, int order) { object.GetOrAdd<Canvas>()->order = order; };
  const auto putBack = [this] {
    for (const Ref<Object>& object : {popUp, collectBucket})
      if (auto* canvas = object->Get<Canvas>()) object->Remove(canvas);
  };
  Listen<EventGuideStart>([this, lift, putBack](const EventGuideStart& step) {
    constexpr int kFirst = 0, kLast = 4;  // these speak of something else
    bubbleGreenPoint->SetActive(false);
    // What the step before has lifted is put back first, so the bucket does not stay raised in a
    // step that leaves it down, such as subId 4 after subId 3.
    putBack();
    lift(*popUp, UILayerConst::HighLayer);
    if (step.id != GuideTypeMushroom || (step.subId != kFirst && step.subId != kLast))
      lift(*collectBucket, UILayerConst::GuideLayerLowestDown);
  });
  Listen<EventGuideEnd>([this, putBack] {
    bubbleGreenPoint->SetActive(true);
    putBack();
  });
  // A skipped tutorial has an event of its own, and has to undo the same things as one that was
  // played to its end.
  Listen<EventSkipGuideEnd>([this, putBack] {
    bubbleGreenPoint->SetActive(true);
    putBack();
  });
}

// --- Each frame ---

void MushRoomMainGameDialog::Update() {
  ShowTimes();
  // The end of the day waits until the last mushrooms have landed, so that its panel does not
  // cover them in flight.
  const bool isOver = !Rules().IsCanReward() && !IsAnyFlying();
  // isDayOver_ changes here alone, so the panel opens once when the day ends. If the player closes
  // it, it stays closed until the state turns again.
  if (std::exchange(isDayOver_, isOver) != isOver) ShowDayEnd();
  // Withered mushrooms count as well, as they can still be swept away.
  const bool canPick = Rules().IsHaveMaturity() || Rules().GetWitheredMushroomNum() > 0;
  ShowHint(canPick);
  bookRedPoint->SetActive(Run::Get<HandbookModel>().CheckHasNewMushroom());
}

// What to do now, or when to come back. Coins that are taken home buy no equipment any more.
void MushRoomMainGameDialog::ShowHint(bool canPick) {
  const int next = canPick ? 0 : Rules().GetTimeToNext();
  // Equipment that can be paid for comes before all other hints.
  const bool canBuy = equipRedPoint->ActiveSelf();
  const std::pair hint(canBuy ? "mushroom_equipment_price" : HintFor(canPick, next), next);
  // Key and seconds are compared together, so the text is formatted again only when one of them
  // changes and not on every frame.
  if (std::exchange(shownHint_, hint) != hint)
    hintText->Set(LanguageHelper::Format(hint.first, DateUtil::Duration(next)));
}

Phrase MushRoomMainGameDialog::ReasonToComeBack() {
  // The nearest reason comes first: a new kind already in the bed, then the kind that the handbook
  // unlocks next. With nothing left to unlock, the plain text about tomorrow remains.
  if (Rules().IsNewKindGrowing()) return LanguageHelper::Text("mushroom_day_new");
  const HandbookModel& handbook = Run::Get<HandbookModel>();
  const UnlockConf* next = handbook.GetNextKind();
  if (!next) return LanguageHelper::Text("mushroom_tomorrow");
  // The table has to hold the kind that NeedMushroomId names, since its name is read without a
  // test. RefreshBook relies on the same.
  const MushroomConf* needed = Run::Get<MushRoomConfDataManager>().FindMushroom(next->NeedMushroomId);
  return LanguageHelper::Format("mushroom_day_next", handbook.GetMissingNum(*next),
                                LanguageHelper::Text(needed->Name));
}

// What the day has brought, until the next one begins.
void MushRoomMainGameDialog::ShowDayEnd() {
  // Runs on both changes: it also hides the panel when a new day begins, and then leaves the texts
  // alone.
  dayEnd->SetActive(isDayOver_);
  if (!isDayOver_) return;
  const MushroomMarks& marks = GameManager::CollectModule().marks;
  dayCoins->Set(LanguageHelper::Format("mushroom_day_coins", MushroomValues::CoinsOf(marks.gold),
                                       MushroomValues::CoinsOf(marks.bestDay)));
  dayRow->Set(LanguageHelper::Format("mushroom_day_row", marks.longest, marks.longestEver));
  dayNext->Set(ReasonToComeBack());
  UGMAnimUtil::PopIn(*dayEnd, 0);
}

std::string MushRoomMainGameDialog::GetTimeString(float seconds) {
  // Rounded to whole minutes: 1500 seconds give 25, and anything under half a minute gives 0.
  return fmt::format("{}min", std::nearbyint(seconds / 60));
}

void MushRoomMainGameDialog::ShowTimes() {
  constexpr int kHour = 3600;  // seconds
  // The countdown is for a bed that is fully grown, has not withered altogether, and has less than
  // an hour left.
  const bool isWithering =
      !Rules().IsGrowing() && !Rules().IsAllWither() && Rules().GetCountDownTime() < kHour;
  const int left = isWithering ? Rules().GetCountDownTime() : -1;
  // The second test is needed on the first frame: shownCountDown_ and left may both be -1 then,
  // and a countdown that the layout left visible would never be hidden.
  if (std::exchange(shownCountDown_, left) != left || countDown->ActiveSelf() != isWithering) {
    countDown->SetActive(isWithering);
    countDownTimeText->Set(LanguageHelper::Format("mushroom_wither_in", DateUtil::Duration(left)));
  }
  // Cut to whole seconds, so slider and text are touched at most once a second while the energy
  // runs down.
  const int energyLeft = int(Rules().GetEnergyRemainedTime());
  if (std::exchange(shownEnergy_, energyLeft) != energyLeft) {
    energy->max = float(GameLogicController::kEnergySeconds);
    energy->value = float(energyLeft);
    // Nobody can read thousands of minutes.
    energy->text =
        energyLeft < kHour ? Phrase(GetTimeString(float(energyLeft))) : DateUtil::Duration(energyLeft);
  }
}

bool MushRoomMainGameDialog::IsAnyFlying() const {
  return std::ranges::any_of(mushroomItems_, [](const Ref<MushroomItem>& item) { return item->IsFlying(); });
}

// --- Sweeping ---

void MushRoomMainGameDialog::OnDrag(const PointerEvent& event) {
  LeadOver(event.position - event.delta, event.position);
  // After LeadOver, as ShowPath in there may have switched the sum on. Far from the bed it
  // disappears, which tells the player that letting go now picks nothing.
  pathGold->object->SetActive(!path_.empty() && !IsFarOff(event.position));
}

void MushRoomMainGameDialog::EndStroke(const PointerEvent& event) {
  // Reached once for each stroke, by OnPointerUp after a tap or by OnEndDrag after a drag. Once
  // the path is dropped, PickPath finds it empty and returns.
  if (IsFarOff(event.position)) DropPath();
  PickPath();
}

// What lies between two places of a quick finger counts, too. Sweeping back takes the last step back.
void MushRoomMainGameDialog::LeadOver(Vec2 from, Vec2 to) {
  // One end over the bed is enough, so a quick stroke that enters or leaves it still counts.
  if (!IsOverBed(from) && !IsOverBed(to)) return;
  std::vector<std::pair<float, int>> touched;  // how far along, and the place
  for (int slot = 0; slot < std::ssize(mushroomItems_); ++slot)
    if (const auto along = GetItem(slot)->TouchedAt(from, to)) touched.emplace_back(*along, slot);
  // Puts the places in the order in which the finger crossed them, not in that of their slots;
  // CanGoOn is asked step by step and depends on this.
  std::ranges::sort(touched);
  for (const auto& [along, slot] : touched) {
    // Touching the place before the last one takes the last away: with 3, 4, 5 chosen, coming back
    // to 4 leaves 3, 4. The first place cannot be taken back like this, so the path never becomes
    // empty here.
    if (path_.size() > 1 && slot == path_[path_.size() - 2]) {
      GetItem(path_.back())->Choose(false);
      path_.pop_back();
    } else if (!GetItem(slot)->IsFlying() && Rules().CanGoOn(path_, slot)) {
      path_.push_back(slot);
      GetItem(slot)->Choose(true);
    } else {
      continue;
    }
    // The pitch follows the length of the path, from 0 for its first place, and falls again when a
    // step is taken back.
    MushroomItem::Play("mushroom.mp3", 0.6f, SoundModule::PitchOf(int(path_.size()) - 1));
    ShowPath();
  }
  pathGold->GetBox().MoveTo(to);
}

void MushRoomMainGameDialog::DropPath() {
  // path_ is emptied before the loop, so the ShowPath that follows removes the lines and hides the
  // sum.
  for (const int slot : std::exchange(path_, {})) GetItem(slot)->Choose(false);
  ShowPath();
}

void MushRoomMainGameDialog::PickPath() {
  constexpr size_t kLong = 8;
  constexpr float kHigh = 90, kSeconds = 1.1f;
  // Copied first, because DropPath empties path_. Dropping also ends the highlight of the places
  // before they are swept.
  const std::vector<int> picked = path_;
  DropPath();
  if (picked.empty()) return;
  Object* note = pathGold->object;
  const auto end = [note] { note->SetActive(false); };
  note->SetActive(true);
  // Asked before Sweep, while the mushrooms on these places are still there to be counted.
  const int gold = Rules().GoldOf(picked);
  if (picked.size() >= kLong) {
    MushroomItem::Play("festival_progReached.wav", 0.8f);
    pathGold->Set(LanguageHelper::Format("mushroom_long_path", picked.size(), MushroomValues::CoinsOf(gold)));
    note->SetLocalScale(0.5f);
    note->SetPosition(GameObjectUtil::MiddleOf(*slotPanel));
    Tween::Chain(note, {Tween::Scale(note, 1.5f, 0.3f, {.ease = Ease::OutBack}), Tween::Pause(kSeconds)},
                 {.onComplete = end});
  } else {
    // A short path sets no text: ShowPath returns before writing when the path is empty, so the
    // sum of the last step is still on the label as it rises.
    Tween::MoveInWorld(note, note->Position() + Vec3(0, kHigh, 0), kSeconds, {.onComplete = end});
  }
  Rules().Sweep(picked);
  // Comes after Sweep, as the harvest may have changed what the handbook counts.
  RefreshBook();
  // A second sweep during the cheer lets it run on instead of starting it again.
  if (character->Playing() != "Happy")
    character->Play("Happy", {.onEnd = [this] { character->Play("Idle"); }});
}

bool MushRoomMainGameDialog::IsOverBed(Vec2 point) const {
  // Asks what lies under the finger and not merely where the panel is, so a stroke over something
  // that covers the bed is not taken for one over the bed.
  const Object* touched = Run::Get<Canvases>().Touched(point);
  return touched && touched->IsChildOf(slotPanel.Get());
}

bool MushRoomMainGameDialog::IsFarOff(Vec2 point) const {
  const Rect bed = Box::Of(slotPanel.Get())->OnScreen();
  // Within the bed the nearest point is the point itself and the distance is 0. With a bed 900
  // high the margin is 100: a finger 80 below the edge still picks, one 120 below does not.
  const Vec2 nearest = glm::clamp(point, Vec2(bed.x, bed.y), Vec2(bed.Right(), bed.Top()));
  return glm::distance(point, nearest) > bed.height / 9;
}

// A line from each step to the next, and at the finger what they bring.
void MushRoomMainGameDialog::ShowPath() {
  for (Object* step : path->Children())
    if (step != pathStep.Get()) step->DestroyNow();
  const auto middleOf = [this](int slot) {
    return Vec2(path->ToLocal(GameObjectUtil::MiddleOf(*GetItem(slot)->object)));
  };
  // Starts at the second place, so a single one has no line.
  for (size_t step = 1; step < path_.size(); ++step) {
    const Vec2 from = middleOf(path_[step - 1]), way = middleOf(path_[step]) - from;
    Object* line = Object::Instantiate(*pathStep, path);
    line->SetActive(true);
    line->SetLocalRotation(glm::angleAxis(std::atan2(way.y, way.x), Vec3(0, 0, 1)));
    Box* box = Box::Of(line);
    box->SetPosition(from + way / 2.f);
    // The line is longer than its way by its own thickness, half of it at each end, so that two
    // lines meet without a gap at a corner. For a way of (30, 40) and a thickness of 10 it is 60
    // long, with its middle at (15, 20) from the start.
    box->SetSize({glm::length(way) + box->Size().y, box->Size().y});
  }
  // The label may still be rising from the last harvest. Left alone, that tween would pull it away
  // from the finger and hide it at its end, in the middle of the new stroke.
  Tween::KillAll(pathGold->object);
  pathGold->object->SetActive(!path_.empty());
  if (path_.empty()) return;  // what it has brought is still read while it rises
  // Grows with the path: 0.85 for one place, 1.05 for five, and no more than 1.5, which is reached
  // at fourteen.
  pathGold->object->SetLocalScale(std::min(0.8f + 0.05f * float(path_.size()), 1.5f));
  pathGold->Set(fmt::format("+{}", MushroomValues::CoinsOf(Rules().GoldOf(path_))));
}

// --- Events ---

void MushRoomMainGameDialog::ShowNewMushroom(int kind) {
  const MushroomConf* conf = Run::Get<MushRoomConfDataManager>().FindMushroom(kind);
  if (!conf) return;
  MushroomItem::Play("festival_progReached.wav", 0.5f);
  popUp->SetActive(true);
  newMushPopUp->SetInfo(*conf);
  Object* note = newMushPopUp->object;
  note->SetLocalScale(0);
  // If two kinds are found in quick succession, the end of the first chain must not switch the
  // panel off while the second is shown.
  note_.Kill();
  note_ = Tween::Chain(
      note,
      {Tween::Scale(note, 1, 0.3f, {.ease = Ease::OutBack}), Tween::Pause(2), Tween::Scale(note, 0, 0.2f)},
      {.onComplete = [this] { popUp->SetActive(false); }});
}

void MushRoomMainGameDialog::RefreshEquipRedPoint() {
  const int cost = Run::Get<EquipmentManager>().GetLowestUpgradeCost();
  // The comparison is made in gold, the text below is in coins. A cost of 0 or less hides both the
  // point and the goal.
  equipRedPoint->SetActive(cost > 0 && Run::Get<ItemManager>().GetItemNum() >= cost);
  equipGoal->object->SetActive(cost > 0);
  equipGoal->Set(fmt::format("{}/{}", Coins(), MushroomValues::CoinsOf(cost)));
}

void MushRoomMainGameDialog::RefreshBook() {
  const auto [found, all] = MushBookDialog::Found();
  bookGoal->Set(fmt::format("{}/{}", found, all));
  const HandbookModel& handbook = Run::Get<HandbookModel>();
  const UnlockConf* next = handbook.GetNextKind();
  goal->SetActive(next != nullptr);
  if (!next) return;
  goalKind->sprite = Run::Get<MushRoomConfDataManager>().FindMushroom(next->NeedMushroomId)->Icon;
  goalText->Set(LanguageHelper::Format("mushroom_goal", handbook.GetMissingNum(*next)));
}

// --- Leaving ---

void MushRoomMainGameDialog::CloseStart() {
  auto& items = Run::Get<ItemManager>();
  // Has to come before ClearItem, which empties the gold that is paid out here.
  GameManager::CollectModule().PayOut(items.GetItemNum());
  items.ClearItem();
  MushroomValues::SendGetMushroomRewardCount();
  GameManager::SoundModule().PlayMusic(SoundModule::BgPath);
  CollectModule::RestoreDefaultFps();
}

}  // namespace game
