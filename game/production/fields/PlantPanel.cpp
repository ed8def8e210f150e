/*
 * Fills a strip with crops and turns a drag out of it into a planting stroke. Press remembers the
 * touched seed in pressed_, Take begins the drag if that seed is unlocked, and Release forgets it
 * and closes the window if plots were worked. ShowSeeds runs on opening and again when player data
 * or task button info changes, so stock and hint keep up. Step(), one cell with its gap, is the
 * measure for both the strip's width and the leafing.
 */
#include "game/production/fields/PlantPanel.h"

#include "engine/core/Log.h"
#include "engine/core/Run.h"
#include "game/config/ConfigModule.h"
#include "game/config/language/LanguageHelper.h"
#include "game/events/GoldenPassModule.h"
#include "game/map/edit/BuildManager.h"
#include "game/player/NewPlayerData.h"
#include "game/player/PlayerDataChangeEvent.h"
#include "game/player/catalogue/ItemArt.h"
#include "game/player/catalogue/ItemInfo.h"
#include "game/player/level/LevelInfo.h"
#include "game/player/level/UnlockControlModule.h"
#include "game/production/ProductModule.h"
#include "game/production/ProductionGuide.h"
#include "game/rules/ItemIds.h"
#include "game/scene/PlayerControlsMouse.h"
#include "game/scene/world/Plant.h"
#include "game/scene/world/Soil.h"
#include "game/shell/GameManager.h"
#include "game/tasks/NeededItems.h"
#include "game/tasks/TaskModule.h"
#include "game/tasks/TaskTitles.h"
#include "game/tasks/UpDataTaskButtonInfo.h"
#include "game/tasks/tutorial/GuideModule.h"

namespace game {

WIDGET(PlantButton)
VIEW(PlantPanel, UIFrame)

namespace {

constexpr int kLeast = 3, kFitting = 5;  // seeds for which the strip has room
constexpr int kLeafed = 3;               // that an arrow moves them by

bool MaySow(const PlantButton& seed) {
  return GameManager::UnlockControlModule().buildRedPoint.IsUnlocked(seed.ItemId());
}

// So many plots a stroke sows. The last coins end it, and not the shop. By the morning an order takes only so
// many: the other fields are for this evening, unless the player goes on.
int PlotsFor(int crop) {
  // A crop without costs keeps INT_MAX, so its stroke has no end of its own. Otherwise the
  // scarcest item decides: 50 of something that costs 8 a plot give 50 / 8 = 6 plots. The max(1,
  // ...) keeps a cost of zero from being a divisor.
  int plots = INT_MAX;
  for (const ItemConf& cost : ItemInfo::GetItemCostList(crop))
    plots = std::min(plots, GameManager::PlayerData().GetItemNum(cost.id) / std::max(1, cost.num));
  // Zero means no limit from orders, not zero plots. With 6 plots payable and 4 runs wanted the
  // stroke ends after 4; with none wanted it goes on to 6.
  const int wanted = ItemInfo::TakesANight(crop) ? NeededItems::OfAll().RunsWanted(crop) : 0;
  return wanted > 0 ? std::min(plots, wanted) : plots;
}

// The strip opens where the player has left it.
struct LastStrip {
  // Held by Run and not by the panel, so it doesn't hang on the life of one window: CloseStart
  // writes it and the next ShowStart reads it.
  Vec2 offset{0};
};

}  // namespace

// --- A seed ---

void PlantButton::Show(int itemId, const NeededItems& needs) {
  itemId_ = itemId;
  const bool isLocked = !GameManager::UnlockControlModule().buildRedPoint.IsUnlocked(itemId);
  plantSprite->sprite = ItemArt::GetItemSprite(itemId);
  const std::vector<ItemConf>& cost = ItemInfo::GetItemCostList(itemId);
  // Locked comes first, so a locked crop looks locked whether or not it has a price.
  look->SetCurrentState(isLocked ? "Locked" : cost.empty() ? "Free" : "Priced");
  // back() must not be called on an empty list, so a free crop skips this.
  if (!cost.empty()) priceText->Set(std::to_string(cost.back().num));
  timeText->Set(ProductUIBubble::TimeOf(itemId));
  levelText->Set(LanguageHelper::Format("level_lv", LevelInfo::GetUnlockLevelNum(itemId)));
  stockText->Set(needs.CountOf(itemId, GameManager::PlayerData().GetItemNum(itemId)));
  ProductionGuide::PointAt(*object, itemId);
}

void PlantButton::OnPointerDown(const PointerEvent& event) {
  if (!PlayerControlsMouse::IsDoubleTouch()) object->GetInParent<PlantPanel>()->Press(*this, event.time);
}
void PlantButton::Take(const PointerEvent& event) { object->GetInParent<PlantPanel>()->Take(event); }

// --- The strip ---

std::vector<int> PlantPanel::Seeds() {
  std::vector<int> crops;
  for (const ItemConfData& item :
       GameManager::ConfigModule().newConfigTable.itemConfigData->productConfig.detailList) {
    if (item.type == ItemUseingType::AgriculturalPdt && ItemArt::IsExistPrefab(item.id))
      crops.push_back(item.id);
  }
  return ProductModule::UpToNextLocked(std::move(crops));
}

bool PlantPanel::IsFor(const Soil& plot) const { return !plot.plant; }

void PlantPanel::Awake() {
  PlantBaseDialog::Awake();
  leftButton->onClick.Add([this] { Leaf(-kLeafed); });
  rightButton->onClick.Add([this] { Leaf(kLeafed); });
}

void PlantPanel::ShowStart() {
  const std::vector<int> all = Seeds();
  // Has to come before the base's ShowStart: that starts ComeUp, which notes the panel's position
  // and puts it back later, so a shift made afterwards could be lost.
  AdjustPanelWidth(static_cast<int>(all.size()));
  PlantBaseDialog::ShowStart();
  buffCrop->SetActive(!GameManager::GuideModule().IsInGuide() && GoldenPass().isBuy);
  ShowSeeds();
  Listen<PlayerDataChangeEvent>([this] { ShowSeeds(); });
  Listen<UpDataTaskButtonInfo>([this] { ShowSeeds(); });
  const int wanted = GameManager::TaskModule().arrowInfo;
  // Zero means that no task points at a seed. The strip is filled by now, which both the offset
  // and the index below rely on.
  if (wanted == 0) return seeds->SetOffset(Run::Get<LastStrip>().offset);
  const auto found = std::ranges::find(all, wanted);
  if (found == all.end()) return LogError("植物面板错误滑动");
  // Keeps CloseStart from storing an offset that the task chose in place of the one where the
  // player left the strip.
  isLed_ = true;
  seeds->ScrollTo(static_cast<int>(found - all.begin()));
}

void PlantPanel::ShowSeeds() {
  seeds.Show(Seeds(), [needs = NeededItems::ToMake()](PlantButton& seed, int id) { seed.Show(id, needs); });
  // The first crop speaks for the whole strip here, and front() needs Seeds() to hold at least
  // one.
  const Phrase haste = ProductUIBubble::HasteOf(Seeds().front(), kPlowland);
  // Seeds are paid from what the player saves.
  const auto& goals = GameManager::TaskModule().TaskConditionInfos;
  const auto goal = std::ranges::find_if(goals, TaskTitles::LacksCoins);
  hint->Set(!haste.empty()        ? haste
            : goal != goals.end() ? TaskTitles::Savings(*goal)
                                  : LanguageHelper::Text("production_drag_seed"));
}

void PlantPanel::CloseStart() {
  if (!isLed_) Run::Get<LastStrip>().offset = seeds->Offset();
}

void PlantPanel::AdjustPanelWidth(int count) {
  Box &panel = *Box::Of(maskBg), &list = *Box::Of(seeds->object);
  // The tutorial gets room for a single seed. Otherwise 2 crops still get room for 3, and 9 get
  // room for 5 and are leafed through.
  const int shown = GameManager::GuideModule().IsInGuide() ? 1 : std::clamp(count, kLeast, kFitting);
  // The last cell has no gap after it: with cells of 100 and gaps of 10, three seeds take 3 * 110
  // - 10 = 320.
  list.SetSize({Step() * float(shown) - seeds->spacing.x, list.Size().y});
  // From five crops on the panel keeps its size and place. Below that it moves left by half the
  // width of the missing cells: with a step of 110, three seeds give -110 and four give -55.
  if (count >= kFitting) return;
  panel.SetSize({count == kFitting - 1 ? 800 : 700, panel.Size().y});
  // The strip grows to the right: who has learned where a seed is finds it there after each new level.
  if (shown > 1) panel.SetPosition({-Step() * float(kFitting - shown) / 2, panel.Position().y});
}

void PlantPanel::Leaf(int by) {
  // A quick second tap goes on from where the first one leads.
  const float from = leafing_.Running() ? leafsTo_ : seeds->Offset().x;
  // Rounds to a whole cell first, so a strip left between two cells is straightened. With a step
  // of 110 and an offset of 250, the right arrow gives (2 + 3) * 110 = 550; if the range ends at
  // 450 it stops there, between cells.
  leafsTo_ = std::clamp((std::round(from / Step()) + float(by)) * Step(), 0.f, seeds->Range().x);
  // Two tweens must not write the same offset, so the old one goes first.
  leafing_.Kill();
  leafing_ = Tween::To<&ScrollView::Offset, &ScrollView::SetOffset>(seeds.Get(), {leafsTo_, 0}, 0.25f);
}

void PlantPanel::Update() {
  const bool canLeaf = seeds->Count() > kFitting;
  // The margin of 1 hides an arrow when the strip is as good as at its end, where an exact
  // comparison could leave it showing.
  leftButton->object->SetActive(canLeaf && seeds->Offset().x > 1);
  rightButton->object->SetActive(canLeaf && seeds->Offset().x < seeds->Range().x - 1);
  PlantBaseDialog::Update();
}

// --- A finger on a seed ---

void PlantPanel::Press(PlantButton& seed, double time) {
  GuideModule& guide = GameManager::GuideModule();
  guide.HideGuideAnimation();
  if (guide.IsInGuide()) guide.ResumeGuideObjScale(*seed.object, 1);
  // While this is set, a click on the map doesn't close the window, and the base's Update watches
  // for the finger to be lifted and then calls Release.
  isPressed_ = true;
  pressed_ = &seed;
  // A locked seed doesn't grow under the finger, and Take refuses it, but its info is still told
  // of the press.
  if (MaySow(seed)) seed.plantSprite->object->SetLocalScale(1.2f);
  info->Press(*seed.object, seed.ItemId(), kPlowland, time);
}

void PlantPanel::Take(const PointerEvent& event) {
  if (!pressed_ || !MaySow(*pressed_)) return;
  Run::Get<BuildManager>().plantingUnitId = pressed_->ItemId();
  // Position minus delta is where the finger was before this event, so the drag starts from there
  // and not from where it has already got to.
  drag_.Begin(FieldDrag::Kind::Planting, pressed_->plantSprite->sprite, event.position - event.delta,
              pressed_->object, maskBg.Get());
  // Counted anew for each drag, since the one before may have spent what the seeds cost.
  drag_.EndAfter(PlotsFor(pressed_->ItemId()));
}

void PlantPanel::Release() {
  isPressed_ = false;
  if (pressed_) pressed_->plantSprite->object->SetLocalScale(1);
  GuideModule& guide = GameManager::GuideModule();
  // Needs both the seed and the state of the drag, so it comes before pressed_ is cleared and
  // before Drop.
  if (pressed_ && drag_.IsActive() && guide.IsInGuide()) guide.SetGuideObjScale(*pressed_->object, 1);
  pressed_ = nullptr;
  if (drag_.Drop()) Close();
}

}  // namespace game
