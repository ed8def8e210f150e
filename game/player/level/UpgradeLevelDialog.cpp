/*
 * Opens the congratulations, or extends them if they are open already, and runs their animation.
 * ShowStart settles the starting level and then launches two coroutines side by side: Rise brings
 * in the board, and Celebrate fills in the texts and unlocks and reveals them. Both wait for the
 * windows to come to rest and then count on kLanding, so that the board gives way just as the star
 * lands. A further level stops and restarts Celebrate alone, through filling_.
 */
#include "game/player/level/UpgradeLevelDialog.h"

#include "engine/animation/Tween.h"
#include "engine/core/Lookup.h"
#include "engine/core/Run.h"
#include "engine/core/TaskSource.h"
#include "game/config/language/LanguageHelper.h"
#include "game/map/edit/BuildEdit.h"
#include "game/player/NewPlayerData.h"
#include "game/player/bars/ResourceAnimController.h"
#include "game/player/bars/ResourceBar.h"
#include "game/player/catalogue/ItemInfo.h"
#include "game/player/level/LevelInfo.h"
#include "game/player/level/LevelModule.h"
#include "game/production/ProductModule.h"
#include "game/rules/MergeItem.h"
#include "game/shell/GameManager.h"
#include "game/tasks/tutorial/GuideModule.h"
#include "game/tasks/tutorial/GuideType.h"
#include "game/ui/UIModule.h"
#include "game/ui/WindowMotion.h"
#include "game/ui/general/UGMAnimUtil.h"
#include "game/ui/widgets/CenterFew.h"
#include "game/ui/widgets/FitRow.h"

namespace game {

VIEW(UpgradeLevelDialog, UI::Dialog, "Level/UpgradeLevelDialog")

namespace {

constexpr float kLanding = 0.5f;   // seconds until the new star has landed
constexpr float kBetween = 0.06f;  // and from one unlock to the next
constexpr size_t kInSight = 6;     // the others turn over unseen

// Capped, so that a player beyond the highest configured level is shown as being at that one.
int ShownLevel() { return std::min(GameManager::PlayerData().Level(), LevelInfo::GetMaxLevel()); }

}  // namespace

void UpgradeLevelDialog::ShowDialog(NewLevels levels) {
  UIModule& ui = GameManager::UIModule();
  if (auto* open = ui.FindDialog<UpgradeLevelDialog>()) {
    // Only the gifts are taken over; the open window keeps its own starting level. Opened for 4 to
    // 5, it shows 4 to 6 once level 6 has come.
    std::ranges::move(levels.gifts, std::back_inserter(open->dialogContext.gifts));
    // The running Celebrate has to end before the next one begins, or both would work on the same
    // texts and cells. The new token is taken after the stop for that reason.
    open->filling_.Stop();
    return Forget(open->Celebrate(open->filling_.Token()));
  }
  const GuideModule& guide = GameManager::GuideModule();
  // The tutorial about the harbor needs the screen to itself.
  if (guide.IsGuideUnDo(GuideTypeForHarbor) && !guide.IsGuideUnDo(GuideTypeForAgriculture)) {
    if (BuildEdit* edit = ui.FindFrame<BuildEdit>()) edit->Cancel();
    ui.CloseAllUIDialogAndFrame();
  }
  UI::Show<UpgradeLevelDialog>(std::move(levels));
}

void UpgradeLevelDialog::Awake() {
  confirm->onClick.Add([this] { Finish(); });
  // The arrows jump to the very ends of the row, not page by page.
  leftButton->onClick.Add([this] { unlocks->SetOffset(Vec2(0)); });
  rightButton->onClick.Add([this] { unlocks->SetOffset(unlocks->Range()); });
}

void UpgradeLevelDialog::ShowStart() {
  int& before = dialogContext.before;
  // At level 8 a 0 becomes 7. It is written back into the context, and before Celebrate starts,
  // because the texts, the unlocks and the gains all count from it.
  if (before == 0) before = ShownLevel() - 1;
  Forget(Rise(Life()));
  Forget(Celebrate(filling_.Token()));
}

Task<> UpgradeLevelDialog::Rise(std::stop_token stop) {
  Box* board = Box::Of(panel.Get());
  const Vec2 place = board->Position();
  constexpr float kStar = 290;  // so far it stands above the board, and is below the screen, too
  // Done before the wait, so that the board isn't seen in its place too early. One that is 700
  // high starts 990 lower.
  board->SetPosition(place - Vec2(0, board->Size().y + kStar));
  co_await WindowMotion::AllCame(stop);
  // One after the other, also in slow frames: else it would stay where it was as the star landed.
  constexpr float kRises = 0.4f;
  constexpr Vec3 kGives(0, -22, 0);  // under the star
  // The rise takes 0.4 seconds and the pause the remaining 0.1, so the punch begins at 0.5, when
  // the star lands.
  Tween::Chain(panel,
               {Tween::To<&Box::Position, &Box::SetPosition>(board, place, kRises, {.ease = Ease::OutCubic}),
                Tween::Pause(kLanding - kRises), Tween::PunchPosition(panel, kGives, 0.4f, 2)});
}

void UpgradeLevelDialog::OnDestroy() {
  filling_.Stop();  // the game may be left in the middle of it
  UI::Dialog::OnDestroy();
}

void UpgradeLevelDialog::Update() {
  // One unit of slack at either end: with a range of 300, the left arrow shows above 1 and the
  // right one below 299. If everything fits, the range is 0 and both are hidden.
  leftButton->object->SetActive(unlocks->Offset().x > 1);
  rightButton->object->SetActive(unlocks->Offset().x < unlocks->Range().x - 1);
}

Task<> UpgradeLevelDialog::Celebrate(std::stop_token stop) {
  title->Set(LanguageHelper::Format("level_levelup_title", ShownLevel()));
  oldLevel->Set(std::to_string(dialogContext.before));
  newLevel->Set(std::to_string(ShownLevel()));
  // The window may be open already with everything revealed, so the new level and, further down,
  // the outcome are hidden again before the next run.
  ShowLevel(false);
  const int after = ShownLevel() + 1, best = LevelModule::GreatestOf(after);
  next->object->SetActive(best != 0);
  next->Set(LanguageHelper::Format("level_next", after, ItemInfo::GetNameByUnitId(best),
                                   ItemInfo::PurposeOf(best)));
  outcome->SetActive(false);
  std::vector<int> ids;
  // All levels go into one list, so something that two of them bring appears once. From 4 to 6
  // these are levels 5 and 6.
  for (int level = dialogContext.before + 1; level <= ShownLevel(); ++level)
    LevelModule::AddGridItems(ids, level);
  FillRow(std::move(ids));
  co_await WindowMotion::AllCame(stop);
  // Ends at the first index without a cell. The third cell turns after 0.5 + 2 * 0.06 = 0.62
  // seconds.
  for (int i = 0; UnlockItem* cell = unlocks[i]; ++i) cell->TurnOver(kLanding + kBetween * float(i));
  // The new star comes out of the badge that has just filled up.
  const auto* badge = Run::Get<ResourceAnimController>().GetResourceBar(ResourceProgressBarType::LevelBar);
  celebration->Begin(*star, Celebration::SizeOf(Celebration::Deed::Level),
                     badge ? Box::Of(badge->number->object)->OnScreen().Center() : Vec2(0));
  co_await Delay(kLanding, stop);
  ShowLevel(true);
  // Three unlocks take 0.18 seconds; ten take 0.36 rather than 0.6, as only the first six are
  // waited for.
  co_await Delay(kBetween * float(std::min<size_t>(unlocks->Count(), kInSight)), stop);
  outcome->SetActive(true);
  ShowGains();
  UGMAnimUtil::PopIn(*confirm->object, 0);
}

void UpgradeLevelDialog::ShowLevel(bool isNew) {
  oldLevel->object->SetActive(!isNew);
  for (Object* news : {newLevel->object, title->object}) {
    news->SetActive(isNew);
    if (isNew) UGMAnimUtil::PopIn(*news, 0);
  }
}

void UpgradeLevelDialog::ShowGains() {
  std::vector<ItemConf> all;
  for (int level = dialogContext.before + 1; level <= ShownLevel(); ++level)
    std::ranges::copy(LevelInfo::GetRewards(level), std::back_inserter(all));
  // The cells show the configured rewards of the levels, not the gifts in the context. Merging
  // gives one cell to an item that several levels grant.
  gains.Show(MergeItem(all), &CommonRewardItem::SetRewardItemInfo);
  FitRow(*gains, {.room = 1240});
  constexpr float kBetweenGains = 0.1f;
  for (int shown = 0; Object * cell : gains->object->Children())
    UGMAnimUtil::PopIn(*cell, kBetweenGains * float(shown++));
}

void UpgradeLevelDialog::FillRow(std::vector<int> ids) {
  // One more than fits isn't worth an arrow: they all become a bit smaller.
  constexpr float kSmallest = 0.8f;
  Box& row = unlocks->GetBox();
  // Size times scale undoes an earlier call, which set the size to room / scale. So the room stays
  // the same when the row is filled again.
  const float room = row.Size().x * row.object->LocalScale().x;
  const float needed = (unlocks->cell.x + unlocks->spacing.x) * float(ids.size()) - unlocks->spacing.x;
  // With a room of 1000, cells of 200 and gaps of 20, five cells need 1080 and shrink to about
  // 0.93. Six need 1300, and since 80% of that is 1040, they keep their full size and the row
  // scrolls.
  const float scale = room < needed * kSmallest ? 1 : std::min(1.f, room / needed);
  row.object->SetLocalScale(scale);
  row.SetSize({room / scale, row.Size().y});
  CenterFew(*unlocks, ids.size());
  unlocks.Show(std::move(ids),
               [this](UnlockItem& cell, int id) { cell.SetData(id, dialogContext.before, ShownLevel()); });
}

// Each gift leaves its cell, which goes with it.
void UpgradeLevelDialog::CloseStart() {
  // Taking the gifts out of the context keeps them from being sent twice.
  for (const auto [id, count] : MergeItem(std::exchange(dialogContext.gifts, {}))) {
    const std::vector<CommonRewardItem*> cells = gains.All();
    const auto cell =
        std::ranges::find(cells, Topic(id), [](const auto* one) { return Box::Of(one->object)->about; });
    // A gift that has no cell of its own flies from the row as a whole.
    GameManager::productModule().NpAccelerateAddRes(
        {{id, count}}, cell == cells.end() ? gains->object : (*cell)->itemIcon->object, false);
    if (cell != cells.end()) (*cell)->object->SetLocalScale(0);
  }
}

void UpgradeLevelDialog::Finish() {
  Close();
  GameManager::GuideModule().PlayGuide3DArrow();
}

}  // namespace game
