/*
 * Fills the card of a caught fish and moves its picture. ShowStart reads the fish and the coins
 * from dialogContext, takes the length from CollectModule's caught and schedules TakeFish, which
 * flies the icon to its place on the card. Wriggle swings the icon meanwhile with a tween of its
 * own. CloseStart passes the same items on to PlayerData.
 */
#include "game/minigames/hub/fishing/FishDialog.h"

#include "engine/animation/Tween.h"
#include "engine/core/Run.h"
#include "game/config/ConfigModule.h"
#include "game/config/NewConfigTable.h"
#include "game/config/language/LanguageHelper.h"
#include "game/config/records/GamePlayConfig.h"
#include "game/minigames/hub/CollectModule.h"
#include "game/minigames/hub/fishing/Bobber.h"
#include "game/minigames/hub/fishing/GoFishPanel.h"
#include "game/player/NewPlayerData.h"
#include "game/player/ResourcesAddEvent.h"
#include "game/player/bars/ResourceAnimController.h"
#include "game/player/catalogue/ItemArt.h"
#include "game/player/catalogue/ItemInfo.h"
#include "game/player/level/LevelInfo.h"
#include "game/rules/ItemIds.h"
#include "game/shell/GameManager.h"
#include "game/tasks/NeededItems.h"

namespace game {

VIEW(FishDialog, UI::Dialog)

namespace {

constexpr float kOpen = 0.1f;  // seconds until the card can be seen

struct Grade {
  std::array<int, 3> fish;
  std::string_view key;
  uint32_t color;
  Celebration::Size joy;
};
// Fish 30406 is in the second row, so it gets fish_grade_2, the colour 0x2FAAFC and large rays. A
// fish in none of the rows leaves the grade and the rays as they were.
constexpr Grade kGrades[] = {{{30006, 30106, 30206}, "fish_grade_1", 0x62C513, Celebration::Size::Medium},
                             {{30306, 30406, 30506}, "fish_grade_2", 0x2FAAFC, Celebration::Size::Large},
                             {{30606, 30706, 30806}, "fish_grade_3", 0xCB5EEF, Celebration::Size::Large},
                             {{30906, 31006, 31106}, "fish_grade_4", 0xF97C0D, Celebration::Size::Large}};

}  // namespace

bool FishDialog::IsCanCloseByClickMask() const { return !Run::Get<Bobber>().IsResting(); }

void FishDialog::ShowStart() {
  confirmBtn->onClick.Add([this] { Close(); });
  int coins = 0;
  // The coins have to stand before the fish in the list: the sentence in fishInfo is made when the
  // fish is met, with the amount read so far.
  for (const ItemConf& fish : dialogContext.commonItems) {
    if (fish.id == kCoinKey) {
      coins = fish.num;
      continue;
    }
    const Phrase name = LanguageHelper::Text(ItemInfo::GetItemNameById(fish.id));
    icon->sprite = ItemArt::GetItemSprite(fish.id);
    fishName->Set(name);
    fishInfo->Set(LanguageHelper::Format("fish_success_text", name, coins));
    // The first entry is read after the check for an empty list, so a fish without a yield falls
    // through to fish_wanted.
    const std::vector<ItemConf>& yield = ItemInfo::GetItemRewardList(fish.id);
    // Whoever waits for it comes first. Before there is a fish farm, others will want it.
    fishWorth->Set(NeededItems::OfAll().IsLacking(fish.id) ? LanguageHelper::Text("fish_ordered")
                   : LevelInfo::IsUnLock(kFishMeat) && !yield.empty()
                       ? LanguageHelper::Format("fish_worth", yield.front().num)
                       : LanguageHelper::Text("fish_wanted"));
    for (const Grade& entry : kGrades) {
      if (std::ranges::count(entry.fish, fish.id) == 0) continue;
      grade->Set(LanguageHelper::Text(entry.key));
      grade->color = Color::Hex(entry.color);
      rays->SetSize(entry.joy);
    }
  }
  ShowSize(GameManager::CollectModule().caught);
  // Scaled to nothing rather than moved, since TakeFish reads the icon's position as the place to
  // land on.
  icon->object->SetLocalScale(0);
  Invoke(kOpen, [this] { TakeFish(); });
  Wriggle(7);
}

void FishDialog::ShowSize(const HookedFish& fish) {
  const auto centimetres = [](int length) { return fmt::format("{:.1f}", float(length) / 10); };
  // Lengths are in tenths of a centimetre: 123 is shown as 12.3. A longest of 0 marks a kind not
  // caught before, and its text goes before that of a record.
  const bool isNew = fish.longest == 0, isRecord = fish.IsRecord();
  const std::string length = centimetres(fish.length);
  fishSize->Set(isNew      ? LanguageHelper::Format("fish_new_kind", length)
                : isRecord ? LanguageHelper::Format("fish_new_record", length)
                           : LanguageHelper::Format("fish_length", length, centimetres(fish.longest)));
  if (isRecord) fishSize->color = Color::Hex(0xF97C0D);
  const auto& all = GameManager::ConfigModule().newConfigTable.gamePlayConfig->fishShowConfig.fishInfo;
  fishKinds->object->SetActive(isNew);
  // The count in fish dates from before this catch, so a new kind adds itself: with 4 known, it
  // shows 5.
  fishKinds->Set(LanguageHelper::Format("fish_kinds", fish.kinds + (isNew ? 1 : 0), all.size()));
}

// Out of the angler's arms.
void FishDialog::TakeFish() {
  constexpr float kFlight = 0.35f, kSmall = 0.3f, kArc = 60;
  Object* fish = icon->object;
  // Read before the icon is moved, as this is where the flight ends. If Bobber holds no fish, the
  // icon hops and grows on the spot.
  const Vec3 place = fish->LocalPosition();
  if (const std::optional<Vec2> held = Run::Get<Bobber>().TakeFish())
    fish->SetLocalPosition(fish->Parent()->ToLocal({*held, 0}));
  fish->SetLocalScale(kSmall);
  Tween::Together(fish, {Tween::Jump(fish, place, kArc, 1, kFlight),
                         Tween::Scale(fish, 1, kFlight, {.ease = Ease::OutBack})});
}

// A fish out of water.
void FishDialog::Wriggle(float degrees) {
  // Every swing starts the next to the other side when it ends: 7 degrees, then -7, then 7 again,
  // 0.22 seconds each.
  Tween::Rotate(icon->object, FromEuler({0, 0, degrees}), 0.22f,
                {.ease = Ease::InOutSine, .onComplete = [this, degrees] { Wriggle(-degrees); }});
}

void FishDialog::CloseStart() {
  const GoFishPanel* panel = GoFishPanel::Get();
  for (const ItemConf& item : dialogContext.commonItems) {
    const bool isFish = item.id != kCoinKey;
    // The landing place has to be known before the resources are added. Items go one by one
    // because the fish starts from its picture and the coins from the text that names them.
    if (isFish && panel) Run::Get<ResourceAnimController>().LandAt(item.id, *panel->stashButton->object);
    GameManager::PlayerData().AddPlayerResources({.itemList = {item},
                                                  .addData = AddData::Done,
                                                  .startObject = (isFish ? icon->object : fishInfo->object)});
  }
}

}  // namespace game
